#include "engine/draw/LineRenderer.h"

#include "engine/draw/Atlas.h"

REGISTER_COMPONENT(LineRenderer);

void LineRenderer::Describe(Fields& f) {
    Renderer::Describe(f);
    f("points", points);
    f("isLocal", isLocal);
    f("startWidth", startWidth);
    f("endWidth", endWidth);
    f("startColor", startColor);
    f("endColor", endColor);
    f("glows", glows);
    f("sprite", name_);
}

void LineRenderer::Created() { SetSprite(std::string(name_)); }

void LineRenderer::SetSprite(std::string_view name) {
    name_ = name;
    sprite_ = name.empty() ? nullptr : &FindSprite(name);
}

void LineRenderer::Draw(DrawList& list) {
    if (points.size() < 2) return;
    float length = 0;
    for (size_t i = 1; i < points.size(); ++i) length += Distance(points[i - 1], points[i]);
    if (length <= 0) return;

    const Affine toPixels = isLocal ? list.View() * transform().ToWorld() : list.View();
    const Rect uv = sprite_ ? sprite_->uv : Rect{0, 0, 1, 1};
    Vertex* v = list.AddQuads(sprite_ ? sprite_->texture : 0, points.size() - 1);
    float walked = 0;
    // Neighbouring pieces share their corners, so that bends have no gaps.
    for (size_t i = 0; i < points.size(); ++i) {
        if (i > 0) walked += Distance(points[i - 1], points[i]);
        const Vec2 before = i > 0 ? (points[i] - points[i - 1]).Normalized() : Vec2{};
        const Vec2 after = i + 1 < points.size() ? (points[i + 1] - points[i]).Normalized() : Vec2{};
        const Vec2 along = (before + after).Normalized();
        const float t = walked / length;
        // A bend is wider across; very sharp ones are cut off.
        const float across = std::max(0.5f, std::abs(Dot(along, before == Vec2{} ? after : before)));
        const Vec2 side = Vec2{-along.y, along.x} * (Lerp(startWidth, endWidth, t) / 2 / across);
        const uint32_t color = list.Packed(Lerp(startColor, endColor, t), glows);
        const Vec2 left = toPixels * (points[i] + side), right = toPixels * (points[i] - side);
        const float u = uv.x + uv.width * t;
        if (i > 0) {
            v[1].Set(left, color, {u, uv.y});
            v[2].Set(right, color, {u, uv.yMax()});
            v += 4;
        }
        if (i + 1 < points.size()) {
            v[0].Set(left, color, {u, uv.y});
            v[3].Set(right, color, {u, uv.yMax()});
        }
    }
}

/*
 * Draws a line through points as one batch of quads, its width and colour changing from start to
 * end with the distance walked. Draw measures the whole length first, then passes the points once:
 * each point closes the piece before it and opens the piece after it. A sprite gives one strip of
 * quads per piece, a plain line three, of which the outer two fade out.
 */
#include "engine/draw/LineRenderer.h"

#include <span>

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

void LineRenderer::Created() {
    // A copy, so that the view does not point into the string that SetSprite overwrites.
    SetSprite(std::string(name_));
}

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
    const Rect uv = sprite_ ? Shown(*sprite_).uv : Rect{0, 0, 1, 1};
    // Across the line: a plain one fades over a pixel on both sides, which makes its edges smooth.
    const float pixel = 1 / std::max(1e-6f, std::sqrt(std::abs(toPixels.Determinant())));
    struct Row {
        float half, pixels, alpha, v;
    };
    constexpr Row TEXTURED[] = {{1, 0, 1, 0}, {-1, 0, 1, 1}};
    // With a width of 0.1 and a pixel of 0.02 the rows lie at 0.06, 0.04, -0.04 and -0.06, with
    // alphas 0, 1, 1 and 0.
    constexpr Row SMOOTH[] = {{1, 0.5f, 0, 0}, {1, -0.5f, 1, 0}, {-1, 0.5f, 1, 1}, {-1, -0.5f, 0, 1}};
    const std::span<const Row> rows = sprite_ ? std::span<const Row>(TEXTURED) : std::span<const Row>(SMOOTH);
    const size_t strips = rows.size() - 1;

    Vertex* v = list.AddQuads(sprite_ ? sprite_->texture : 0, (points.size() - 1) * strips);
    float walked = 0;
    // Neighbouring pieces share their corners, so that bends have no gaps.
    for (size_t i = 0; i < points.size(); ++i) {
        if (i > 0) walked += Distance(points[i - 1], points[i]);
        const Vec2 before = i > 0 ? (points[i] - points[i - 1]).Normalized() : Vec2{};
        const Vec2 after = i + 1 < points.size() ? (points[i + 1] - points[i]).Normalized() : Vec2{};
        // Halfway between both directions. At a right angle its dot product with either is 0.71,
        // so side grows to 1.41; the 0.5 caps it at 2.
        const Vec2 along = (before + after).Normalized();
        const float t = walked / length;
        // A bend is wider across; very sharp ones are cut off.
        const Vec2 side =
            Vec2{-along.y, along.x} / std::max(0.5f, std::abs(Dot(along, before == Vec2{} ? after : before)));
        const float half = std::max(Lerp(startWidth, endWidth, t) / 2, pixel / 2);
        const Color color = Lerp(startColor, endColor, t);
        const auto set = [&](Vertex& vertex, const Row& row) {
            vertex.Set(toPixels * (points[i] + side * (half * row.half + pixel * row.pixels)),
                       list.Packed(color.WithAlpha(color.a * row.alpha), glows),
                       {uv.x + uv.width * t, uv.y + uv.height * row.v});
        };
        // v stands at the piece that ends here: corners 1 and 2 are its end, 0 and 3 its start.
        // The last point opens no piece, which keeps the writes within the room asked for.
        if (i > 0) {
            for (size_t s = 0; s < strips; ++s) {
                set(v[s * 4 + 1], rows[s]);
                set(v[s * 4 + 2], rows[s + 1]);
            }
            v += strips * 4;
        }
        if (i + 1 < points.size())
            for (size_t s = 0; s < strips; ++s) {
                set(v[s * 4], rows[s]);
                set(v[s * 4 + 3], rows[s + 1]);
            }
    }
}

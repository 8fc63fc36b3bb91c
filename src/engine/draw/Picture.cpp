/*
 * Builds one frame in a DrawList: first the painters with an order below 0, then the renderers
 * through the main camera, then the remaining painters. Painters are sorted as they are added,
 * while the renderers are gathered and sorted anew in each frame. Each painter and each renderer
 * draws inside Guarded, so one that throws loses only its own part. Without a main camera the
 * painters still draw.
 */
#include "engine/draw/Picture.h"

#include <cmath>

#include "engine/core/World.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Group.h"
#include "engine/draw/Renderer.h"

namespace {

Vec2 lastPixels;

struct Painter {
    int order;
    std::function<void(DrawList&)> paint;
};
std::vector<Painter>& Painters() {
    static std::vector<Painter> painters;
    return painters;
}

struct Entry {
    int order;
    float z;
    uint64_t serial;
    Renderer* renderer;
    void (Renderer::*draw)(DrawList&);
    // The larger z sorts first, so that nearer things are painted over it. The serial settles
    // ties, because std::sort alone could swap equal entries from frame to frame.
    bool operator<(const Entry& other) const {
        if (order != other.order) return order < other.order;
        if (z != other.z) return z > other.z;
        return serial < other.serial;
    }
};

void DrawWorld(DrawList& list) {
    static std::vector<Entry> entries;
    entries.clear();
    for (Renderer* renderer : Renderer::All()) {
        if (!renderer->IsActive() || renderer->IsInInterface()) continue;
        entries.push_back(
            {renderer->order, renderer->transform().Depth(), renderer->Serial(), renderer, &Renderer::Draw});
        if (renderer->hasGround)
            entries.push_back(
                {renderer->order, Renderer::GROUND_DEPTH, renderer->Serial(), renderer, &Renderer::DrawGround});
    }
    std::sort(entries.begin(), entries.end());
    for (const Entry& entry : entries)
        Picture::Guarded(list, entry.renderer->object().Name(),
                         [&] { entry.renderer->DrawFaded(list, GroupAlpha(entry.renderer->object()), entry.draw); });
}

}  // namespace

namespace Picture {

void AddPainter(int order, std::function<void(DrawList&)> paint) {
    auto& painters = Painters();
    // Goes before the first larger order, so painters of equal order draw in the order they were
    // added.
    const auto place =
        std::find_if(painters.begin(), painters.end(), [&](const Painter& p) { return p.order > order; });
    painters.insert(place, {order, std::move(paint)});
}

Vec2 CanvasSize(Vec2 pixels) {
    // The tighter side decides: 2400 x 1080 pixels give min(1.25, 1) = 1 and a canvas of 2400 x
    // 1080.
    const float perUnit = std::min(pixels.x / 1920, pixels.y / 1080);
    return perUnit > 0 ? pixels / perUnit : Vec2{1920, 1080};
}

Vec2 FilledPart(Vec2 pixels) {
    constexpr float LONGEST = 2.4f;
    return {std::min(pixels.x, std::round(pixels.y * LONGEST)), pixels.y};
}

Vec2 LastPixels() {
    return lastPixels;
}

void Draw(DrawList& list, Vec2 pixels) {
    lastPixels = pixels;
    list.Begin(pixels);
    const float perUnit = pixels.x / CanvasSize(pixels).x;
    // Turns y round: canvas y 0 falls on the lower edge, at pixels.y.
    const Affine canvas{perUnit, 0, 0, -perUnit, 0, pixels.y};
    const std::vector<Painter>& painters = Painters();
    // Shared by both calls of paint, so the second goes on where the first stopped.
    size_t next = 0;
    const auto paint = [&](const auto& isDue) {
        for (; next < painters.size() && isDue(painters[next]); ++next) {
            list.PushView(canvas);
            Guarded(list, "painter", [&] { painters[next].paint(list); });
            list.PopView();
        }
    };
    paint([](const Painter& painter) { return painter.order < 0; });
    if (const Ref<Camera> camera = Camera::Main()) {
        list.background = camera->background;
        list.PushView(canvas * camera->WorldToScreen());
        DrawWorld(list);
        list.PopView();
    }
    paint([](const Painter&) { return true; });
}

}  // namespace Picture

/*
 * Keeps the list of living canvases and a version number that rises when their order or state
 * changes, which tells the element list that it is out of date. A canvas at the top of the tree
 * takes the size of the screen; one in the world is drawn through a renderer on its object. Masks
 * open and close a clip or a soft group around what is below them.
 */
#include "engine/ui/Canvas.h"

#include "engine/core/Input.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/draw/Atlas.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/Textures.h"
#include "engine/ui/Elements.h"

REGISTER_COMPONENT(Canvas);
REGISTER_COMPONENT(SafeArea);
REGISTER_COMPONENT(Mask);

namespace {
std::vector<Canvas*> canvases;
// Starts at 1, so that the combined version in Elements::Now differs from its initial 0 and the
// first call collects.
uint32_t version = 1;

// White that fades out over the first and last tenth of its longer side.
Sprite SoftEdges(int width, int height) {
    const int length = width * height;
    std::vector<uint8_t> pixels;
    for (int i = 0; i < length; ++i) {
        // One running index is enough because one side is 1 long. Of 64 pixels, pixel 0 gets 0.5 /
        // 64 * 10 = 0.08 before easing; pixel 6 is past 1 and full.
        const float toEdge = (float(std::min(i, length - 1 - i)) + 0.5f) / float(length);
        pixels.insert(pixels.end(), 4, uint8_t(255 * ApplyEase(Ease::InOutSine, Clamp01(toEdge * 10))));
    }
    Sprite sprite;
    sprite.texture = Textures::Create(width, height, pixels.data());
    sprite.size = {float(width), float(height)};
    return sprite;
}

// Puts a canvas that stands in the world among the things that are drawn there.
class CanvasRenderer : public Renderer {
public:
    void Draw(DrawList& list) override {
        if (const Ref<Canvas> canvas = Get<Canvas>(); canvas && canvas->IsEnabled())
            Elements::Now().DrawInWorld(list, *canvas);
    }
};
}  // namespace

const std::vector<Canvas*>& Canvas::All() {
    return canvases;
}
uint32_t Canvas::Version() {
    return version;
}

void Canvas::Describe(Fields& f) {
    int order = order_;
    f("order", order);
    // Through a copy, so that the version rises only if the order really changed.
    SetOrder(order);
    f("inWorld", inWorld_);
}

void Canvas::Created() {
    canvases.push_back(this);
    if (inWorld_) object().GetOrAdd<CanvasRenderer>();
    FitToScreen();
}

void Canvas::Enabled() {
    // A nested canvas is lifted out only while it is enabled, so switching it regroups the
    // elements.
    ++version;
}
void Canvas::Disabled() {
    ++version;
}

void Canvas::Destroyed() {
    std::erase(canvases, this);
    ++version;
}

void Canvas::SetOrder(int order) {
    if (order == order_) return;
    order_ = order;
    ++version;
}

void Canvas::FitToScreen() {
    if (inWorld_ || object().Parent()) return;
    const Vec2 screen = Input::ScreenSize();
    rect().SetSize(screen);
    rect().SetAnchoredPosition(screen / 2);
}

Vec2 Canvas::FromScreen(Vec2 point) const {
    if (!inWorld_) return point;
    const Ref<Camera> camera = Camera::Main();
    return camera ? camera->ToWorld(point).xy() : point;
}

void SafeArea::Fit() {
    const Vec2 screen = Input::ScreenSize();
    const Rect safe = Input::SafeArea();
    if (screen.x <= 0 || screen.y <= 0) return;
    // With 96 of 1920 units hidden on both sides, the anchors run from 0.05 to 0.95.
    const Vec2 min{safe.x / screen.x, safe.y / screen.y}, max{safe.xMax() / screen.x, safe.yMax() / screen.y};
    const bool isNew = rect().AnchorMin() != min || rect().AnchorMax() != max;
    if (isNew) rect().SetAnchors(min, max);
    rect().SetSizeDelta({});
    if (!isNew) return;
    using Text::Of;
    Log::Info("New safe area applied to " + object().Name() + ": x=" + Of(safe.x) + ", y=" + Of(safe.y) + ", w=" +
              Of(safe.width) + ", h=" + Of(safe.height) + " on full extents w=" + Of(screen.x) + ", h=" + Of(screen.y));
}

std::span<const EnumName> EnumNames<MaskEdge>::All() {
    static constexpr EnumName NAMES[] = {{"Sharp", 0}, {"SoftSides", 1}, {"SoftEnds", 2}};
    return NAMES;
}

void Mask::Describe(Fields& f) {
    f("edge", edge);
    f("sprite", sprite);
}

void Mask::Join(Element& element) {
    element.mask = this;
}

const Sprite* Mask::Shape() const {
    if (!sprite.empty()) return &FindSprite(sprite);
    // Made at the first call that gets here, even for a sharp mask, so textures must be creatable
    // by then.
    static const Sprite sides = SoftEdges(64, 1), ends = SoftEdges(1, 64);
    return edge == MaskEdge::SoftSides ? &sides : edge == MaskEdge::SoftEnds ? &ends : nullptr;
}

void Mask::Begin(DrawList& list, const Affine& place) const {
    const Rect area = rect().Local();
    // The view is needed just while the area is given in local units; what is below brings its own
    // place.
    list.PushView(list.View() * place);
    if (const Sprite* shape = Shape())
        list.BeginGroup(1, shape, area);
    else
        list.PushClip(area);
    list.PopView();
}

void Mask::End(DrawList& list) const {
    // Must find the same kind of shape as Begin did, so edge and sprite have to stay unchanged
    // between the two.
    if (Shape())
        list.EndGroup();
    else
        list.PopClip();
}

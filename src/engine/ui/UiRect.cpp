/*
 * Works out a rectangle's size and local position from its parent's size, the anchors and its own
 * offsets, and writes the position into the transform. Adopt first takes over what others wrote
 * there, then Place computes and writes, and a changed size passes on to the placed children.
 * Until the first Place the setters only store their values, so fields can be loaded in peace.
 */
#include "engine/ui/UiRect.h"

REGISTER_COMPONENT(UiRect);

namespace {
struct Preset {
    std::string_view name;
    Vec2 min, max;
};
constexpr float HALF = 0.5f;
// Indexed by the number of Anchor, so the rows must keep the enum's order.
constexpr Preset PRESETS[] = {
    {"Own", {}, {}},
    {"TopLeft", {0, 1}, {0, 1}},
    {"Top", {HALF, 1}, {HALF, 1}},
    {"TopRight", {1, 1}, {1, 1}},
    {"Left", {0, HALF}, {0, HALF}},
    {"Center", {HALF, HALF}, {HALF, HALF}},
    {"Right", {1, HALF}, {1, HALF}},
    {"BottomLeft", {0, 0}, {0, 0}},
    {"Bottom", {HALF, 0}, {HALF, 0}},
    {"BottomRight", {1, 0}, {1, 0}},
    {"Stretch", {0, 0}, {1, 1}},
    {"StretchTop", {0, 1}, {1, 1}},
    {"StretchMiddle", {0, HALF}, {1, HALF}},
    {"StretchBottom", {0, 0}, {1, 0}},
    {"StretchLeft", {0, 0}, {0, 1}},
    {"StretchCenter", {HALF, 0}, {HALF, 1}},
    {"StretchRight", {1, 0}, {1, 1}},
};
constexpr Vec2 Times(Vec2 a, Vec2 b) {
    return {a.x * b.x, a.y * b.y};
}
}  // namespace

std::span<const EnumName> EnumNames<Anchor>::All() {
    static const auto names = [] {
        std::array<EnumName, std::size(PRESETS)> all;
        for (size_t i = 0; i < all.size(); ++i) all[i] = {PRESETS[i].name, int(i)};
        return all;
    }();
    return names;
}

Vec2 PivotOf(Anchor anchor) {
    // The middle of the two anchors: StretchTop gives ((0, 1) + (1, 1)) / 2 = (0.5, 1).
    return (PRESETS[size_t(anchor)].min + PRESETS[size_t(anchor)].max) * 0.5f;
}

void UiRect::Describe(Fields& f) {
    Anchor anchor = Anchor::Own;
    f("anchor", anchor);
    // The preset comes first, so anchors and pivot named on their own below can override it.
    if (anchor != Anchor::Own) SetAnchor(anchor);
    f("anchorMin", anchorMin_);
    f("anchorMax", anchorMax_);
    f("pivot", pivot_);
    // A foreign move must be taken in before the position is read; afterwards it would be added to
    // a newly loaded one.
    if (isPlaced_) Adopt();
    f("position", anchored_);
    f("size", sizeDelta_);
    f("inLayout", inLayout_);
    if (isPlaced_) Place();
}

void UiRect::Created() {
    Place();
}

void UiRect::ParentChanged(Keep keep) {
    if (!isPlaced_) return;
    if (keep == Keep::Local) Adopt();
    FindParent();
    // Works backwards from where the transform stands under the new parent: local x 30 with the
    // anchor point at 50 gives an anchored x of -20. Setting placed_ too keeps Adopt from counting
    // the move again.
    if (keep == Keep::World) {
        const Vec2 now = transform().LocalPosition().xy();
        anchored_ = now - AnchorPoint();
        placed_ = now;
    }
    Place();
}

void UiRect::SetAnchor(Anchor anchor) {
    SetPivot(PivotOf(anchor));
    SetAnchors(PRESETS[size_t(anchor)].min, PRESETS[size_t(anchor)].max);
}

void UiRect::SetAnchors(Vec2 min, Vec2 max) {
    if (isPlaced_) Adopt();
    anchorMin_ = min;
    anchorMax_ = max;
    if (isPlaced_) Place();
}

void UiRect::SetPivot(Vec2 pivot) {
    if (isPlaced_) Adopt();
    pivot_ = pivot;
    if (!isPlaced_) return;
    Place();
    PlaceChildren();  // they count from the pivot
}

Vec2 UiRect::AnchoredPosition() const {
    if (isPlaced_) Adopt();
    return anchored_;
}

void UiRect::SetAnchoredPosition(Vec2 position) {
    // AnchoredPosition() adopts a foreign move first; otherwise Place would add it to the new
    // position.
    if (isPlaced_ && AnchoredPosition() == position) return;
    anchored_ = position;
    if (isPlaced_) Place();
}

Vec2 UiRect::Size() const {
    // Worked out on demand: a child that is placed before its parent makes the parent place itself
    // here, and so on upwards.
    if (!isPlaced_ || object().Parent().get() != parentObject_) Place();
    return size_;
}

void UiRect::SetSize(Vec2 size) {
    // Only the difference goes into the delta: a width of 300 with delta -20, set to 350, gets
    // delta 30.
    if (const Vec2 now = Size(); now != size) SetSizeDelta(sizeDelta_ + size - now);
}

void UiRect::SetSizeDelta(Vec2 delta) {
    if (delta == sizeDelta_) return;
    sizeDelta_ = delta;
    if (isPlaced_) Place();
}

Rect UiRect::Local() const {
    const Vec2 size = Size();
    return {-pivot_.x * size.x, -pivot_.y * size.y, size.x, size.y};
}

std::array<Vec2, 4> UiRect::WorldCorners() const {
    const Rect r = Local();
    const Affine& world = transform().ToWorld();
    return {world * Vec2{r.x, r.y}, world * Vec2{r.x, r.yMax()}, world * Vec2{r.xMax(), r.yMax()},
            world * Vec2{r.xMax(), r.y}};
}

bool UiRect::Contains(Vec2 world) const {
    const Rect rect = Local();
    const Affine& place = transform().ToWorld();
    // A transform scaled to zero has no inverse, so such a rectangle contains no point.
    return place.Determinant() != 0 && rect.Contains(place.Inverse() * world);
}

void UiRect::FindParent() const {
    parentObject_ = object().Parent().get();
    parent_ = parentObject_ != nullptr ? parentObject_->Get<UiRect>() : nullptr;
}

// From the parent's pivot to the point that the anchored position counts from.
Vec2 UiRect::AnchorPoint() const {
    const UiRect* parent = parent_.get();
    if (parent == nullptr) return {};
    // Anchors 0 and 1 with pivot 0.25 give the fraction 0.25; in a parent 200 wide with its pivot
    // at 0.5 the point lies at 200 * (0.25 - 0.5) = -50.
    const Vec2 fraction = anchorMin_ + Times(anchorMax_ - anchorMin_, pivot_);
    return Times(parent->Size(), fraction - parent->pivot_);
}

// Others may have moved the transform: a tween, a layout of their own, a drag.
void UiRect::Adopt() const {
    // placed_ is the position last written, so any difference came from outside: written 10, found
    // 25, anchored_ grows by 15.
    const Vec2 now = transform().LocalPosition().xy();
    if (now == placed_) return;
    anchored_ += now - placed_;
    placed_ = now;
}

void UiRect::Place() const {
    if (isPlaced_) Adopt();
    if (!isPlaced_ || object().Parent().get() != parentObject_) FindParent();
    const UiRect* parent = parent_.get();
    // Anchors 0 and 1 in a parent 320 wide with delta -20 give 300. Without a parent rectangle, or
    // with both anchors on one point, the delta is the whole size.
    const Vec2 size = (parent ? Times(parent->Size(), anchorMax_ - anchorMin_) : Vec2{}) + sizeDelta_;
    const Vec2 position = AnchorPoint() + anchored_;
    const bool isNew = !isPlaced_, resized = size != size_;
    size_ = size;
    isPlaced_ = true;
    if (isNew || position != placed_) {
        placed_ = position;
        transform().SetLocalPosition({position, transform().LocalPosition().z});
    }
    // Children depend on this size but not on this position, so a mere move ends here.
    if (!resized) return;
    ++sizeVersion;
    PlaceChildren();
}

void UiRect::PlaceChildren() const {
    for (Object* child : object().Children())
        if (const UiRect* rect = child->Get<UiRect>().get(); rect && rect->isPlaced_) rect->Place();
}

uint32_t UiRect::sizeVersion = 1;

Tween UiRect::MoveTo(Vec2 anchored, float seconds) {
    return Tween::Value(
        this, [this] { return AnchoredPosition(); }, anchored, seconds,
        [this](Vec2 value) { SetAnchoredPosition(value); });
}

Tween UiRect::SizeTo(Vec2 size, float seconds) {
    return Tween::Value(
        this, [this] { return Size(); }, size, seconds, [this](Vec2 value) { SetSize(value); });
}

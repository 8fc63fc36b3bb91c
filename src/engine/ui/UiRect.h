// A rectangle of the interface. It hangs between two anchors (fractions of the parent's rectangle); its transform is
// kept in step, and what others write into the transform moves the rectangle.
#pragma once

#include <array>
#include <span>

#include "engine/core/Object.h"
#include "engine/core/Tween.h"

enum class Anchor {
    Own,
    TopLeft,
    Top,
    TopRight,
    Left,
    Center,
    Right,
    BottomLeft,
    Bottom,
    BottomRight,
    Stretch,
    StretchTop,
    StretchMiddle,
    StretchBottom,
    StretchLeft,
    StretchCenter,
    StretchRight
};
template <>
struct EnumNames<Anchor> {
    static std::span<const EnumName> All();
};
Vec2 PivotOf(Anchor anchor);  // as fractions from the lower left

class UiRect : public Component {
public:
    void Describe(Fields& f) override;
    void Created() override;
    void ParentChanged(Keep keep) override;

    // Anchors and pivot at once, by name.
    void SetAnchor(Anchor anchor);
    // The anchored position keeps its number, so the rectangle moves.
    void SetAnchors(Vec2 min, Vec2 max);
    Vec2 AnchorMin() const { return anchorMin_; }
    Vec2 AnchorMax() const { return anchorMax_; }
    void SetPivot(Vec2 pivot);
    Vec2 Pivot() const { return pivot_; }

    // From the anchor (between the two anchors: at the pivot's fraction) to the pivot.
    Vec2 AnchoredPosition() const;
    void SetAnchoredPosition(Vec2 position);
    void SetAnchoredX(float x) { SetAnchoredPosition({x, AnchoredPosition().y}); }
    void SetAnchoredY(float y) { SetAnchoredPosition({AnchoredPosition().x, y}); }

    Vec2 Size() const;
    void SetSize(Vec2 size);
    void SetWidth(float width) { SetSize({width, Size().y}); }
    void SetHeight(float height) { SetSize({Size().x, height}); }
    // What the size is more than the distance of the anchors.
    Vec2 SizeDelta() const { return sizeDelta_; }
    void SetSizeDelta(Vec2 delta);

    Rect Local() const;                        // around the pivot
    std::array<Vec2, 4> WorldCorners() const;  // lower left, upper left, upper right, lower right
    bool Contains(Vec2 world) const;
    // Layouts and fitters arrange this one; off: it keeps its own place among them.
    bool InLayout() const { return inLayout_; }
    void SetInLayout(bool on) { inLayout_ = on; }

    // Changes with every size, anywhere: layouts look again then.
    static uint32_t SizeVersion() { return sizeVersion; }
    static void ContentChanged() { ++sizeVersion; }

    Tween MoveTo(Vec2 anchored, float seconds);
    Tween SizeTo(Vec2 size, float seconds);

private:
    static uint32_t sizeVersion;
    void Place() const;
    void PlaceChildren() const;
    void Adopt() const;
    void FindParent() const;
    Vec2 AnchorPoint() const;

    Vec2 anchorMin_{0.5f, 0.5f}, anchorMax_{0.5f, 0.5f}, pivot_{0.5f, 0.5f};
    Vec2 sizeDelta_{100, 100};
    bool inLayout_ = true;
    mutable Vec2 anchored_;
    // What was worked out last. The parent is looked up again when the object hangs elsewhere.
    mutable Vec2 size_, placed_;
    mutable Object* parentObject_ = nullptr;
    mutable Ref<UiRect> parent_;
    mutable bool isPlaced_ = false;
};

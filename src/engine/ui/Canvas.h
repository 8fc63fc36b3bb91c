// The ground that interface elements stand on. At the top of a tree it fills the screen: 1920 x 1080 units, more on
// wider or taller screens. On an element of another canvas it lifts that element, with all below it, onto its own
// drawing layer: it stays in its place in the tree, but is drawn and touched by the order given here, and no outer mask
// cuts it.
#pragma once

#include "engine/ui/Graphic.h"

class Canvas : public UiPart {
public:
    void Describe(Fields& f) override;
    void Created() override;
    void Enabled() override;
    void Disabled() override;
    void Destroyed() override;

    int Order() const { return order_; }
    void SetOrder(int order);
    // Stands in the world where its object stands, at its scale, and is drawn among the things there.
    bool IsInWorld() const { return inWorld_; }
    void SetInWorld(bool on) { inWorld_ = on; }  // before it is first active

    // From the screen to the plane that the elements stand in.
    Vec2 FromScreen(Vec2 point) const;
    void FitToScreen();

    static const std::vector<Canvas*>& All();
    static uint32_t Version();  // changes with what the order of drawing depends on

private:
    int order_ = 0;
    bool inWorld_ = false;
};

// Keeps its rectangle within the part of the screen that no notch or round corner hides.
class SafeArea : public UiPart {
public:
    void Enabled() override { Fit(); }
    void LateUpdate(float) override { Fit(); }

private:
    void Fit();
};

// What is below is seen and touched only within this rectangle. A soft one costs more: what it holds is drawn apart
// first.
enum class MaskEdge { Sharp, SoftSides, SoftEnds };  // sides: left and right; ends: above and below
template <>
struct EnumNames<MaskEdge> {
    static std::span<const EnumName> All();
};

class Mask : public UiPart {
public:
    void Describe(Fields& f) override;
    void Join(Element& element) override;
    void Begin(DrawList& list, const Affine& place) const;
    void End(DrawList& list) const;

    MaskEdge edge = MaskEdge::Sharp;
    std::string sprite;  // stretched over the rectangle; its alpha says how much is seen

private:
    const Sprite* Shape() const;  // none: sharp
};

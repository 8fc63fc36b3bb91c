// Places the children of a rectangle in a row, a column or a grid, by their order in the tree. Inactive and dying
// children have no place. Once a layout is switched off, its children stay where they are.
#pragma once

#include "engine/ui/Graphic.h"

struct Margins {
    float left = 0, top = 0, right = 0, bottom = 0;
};

class Layout : public UiPart {
public:
    void Describe(Fields& f) override;
    void Join(Element& element) override;
    void Enabled() override { UiRect::ContentChanged(); }
    Vec2 ContentSize() const override;

    void ArrangeNow();

    Anchor align = Anchor::TopLeft;  // where the whole stands when there is more room than it needs
    float spacing = 0;
    Margins padding;  // in scene data [left, top, right, bottom]

    // All that has changed, inner ones first. Part of every frame.
    static void ArrangeAll();
    // This rectangle and all below it at once, for those who need the places now.
    static void Rebuild(Object& object);

protected:
    // Places the children when told to; returns the size of them all, without the padding.
    virtual Vec2 Arrange(const std::vector<UiRect*>& children, bool place) const = 0;
    Vec2 FreeSize() const;
    // The upper left corner of the content in the rectangle's own units.
    Vec2 CornerOf(Vec2 content) const;
    static void Put(UiRect& child, Vec2 upperLeft);

private:
    const std::vector<UiRect*>& Children() const;
    mutable std::vector<UiRect*> children_;
};

// Children side by side. "share" divides the free length among them, "stretch" gives them all of the other side.
class RowLayout : public Layout {
public:
    void Describe(Fields& f) override;
    bool share = false, stretch = false, reversed = false;

protected:
    enum Axis { Horizontal, Vertical };
    explicit RowLayout(Axis axis) : axis_(axis) {}
    Vec2 Arrange(const std::vector<UiRect*>& children, bool place) const override;

private:
    Axis axis_;
};
class HorizontalLayout : public RowLayout {
public:
    HorizontalLayout() : RowLayout(Horizontal) {}
};
class VerticalLayout : public RowLayout {
public:
    VerticalLayout() : RowLayout(Vertical) {}
};

// Cells of one size, row by row from the upper left.
class GridLayout : public Layout {
public:
    void Describe(Fields& f) override;
    Vec2 cell{100, 100};
    float lineSpacing = 0;
    int columns = 0;  // 0: as many as fit

protected:
    Vec2 Arrange(const std::vector<UiRect*>& children, bool place) const override;
};

// Gives the rectangle the size of its content: of a label's text, a picture, or the children of a layout.
class ContentFitter : public UiPart {
public:
    void Describe(Fields& f) override;
    void Join(Element& element) override;
    void Enabled() override { UiRect::ContentChanged(); }
    void FitNow();

    bool width = true, height = true;
    Vec2 extra;  // on top of the content
};

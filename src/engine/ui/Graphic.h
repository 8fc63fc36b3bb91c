// What every widget is: a component on a rectangle. And what is drawn: images and labels.
#pragma once

#include "engine/draw/DrawList.h"
#include "engine/ui/UiRect.h"

struct Element;

class UiPart : public Component {
public:
    UiRect& rect() const;  // made when the object has none
    // Writes itself into the list of elements that the canvas draws and the pointer searches.
    virtual void Join(Element&) {}
    // The size that the content needs; layouts and fitters ask for it.
    virtual Vec2 ContentSize() const { return {}; }

private:
    mutable Ref<UiRect> rect_;
};

class Graphic : public UiPart {
public:
    void Describe(Fields& f) override;
    void Created() override { rect(); }
    void Join(Element& element) override;

    virtual void Draw(DrawList& list, const Affine& place) = 0;

    Color color;  // may leave 0 to 1 while it changes; cut when drawn
    bool takesTouches = true;

    float Alpha() const { return color.a; }
    void SetAlpha(float alpha) { color.a = alpha; }
    Tween FadeTo(float alpha, float seconds);
    Tween ColorTo(Color to, float seconds);
};

/*
 * Gives interface components their rectangle, found or added at first use and then kept, and lets
 * drawn ones enter themselves in the element list and tween their own color field.
 */
#include "engine/ui/Graphic.h"

#include "engine/ui/Elements.h"

UiRect& UiPart::rect() const {
    if (!rect_) rect_ = object().GetOrAdd<UiRect>();
    return *rect_;
}

void Graphic::Describe(Fields& f) {
    f("color", color);
    f("takesTouches", takesTouches);
}

void Graphic::Join(Element& element) {
    element.graphic = this;
}

Tween Graphic::FadeTo(float alpha, float seconds) {
    return Tween::Field(this, color.a, alpha, seconds);
}

Tween Graphic::ColorTo(Color to, float seconds) {
    return Tween::Field(this, color, to, seconds);
}

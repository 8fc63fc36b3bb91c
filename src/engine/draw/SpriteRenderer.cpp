/*
 * Draws one named sprite, either at its own size or stretched to a given one, and holds on to it
 * while it is in use.
 */
#include "engine/draw/SpriteRenderer.h"

#include "engine/draw/Atlas.h"

REGISTER_COMPONENT(SpriteRenderer);

void SpriteRenderer::Describe(Fields& f) {
    Renderer::Describe(f);
    f("sprite", name_);
    f("color", color);
    f("glows", glows);
    f("size", size);
}

void SpriteRenderer::Created() {
    SetSprite(std::string(name_));
}

void SpriteRenderer::SetSprite(std::string_view name) {
    // A name without a sprite goes on, which Created needs: it passes the name already stored.
    if (sprite_ && name == name_) return;
    name_ = name;
    sprite_ = name.empty() ? nullptr : HoldSprite(name);
}

void SpriteRenderer::Draw(DrawList& list) {
    if (sprite_ == nullptr) return;
    if (size == Vec2{}) return list.Add(*sprite_, SpritePlace(), color, glows);
    // The pivot keeps its share of the picture: 10 of 40 becomes 25 of 100.
    const Vec2 pivot{sprite_->pivot.x / sprite_->size.x * size.x, sprite_->pivot.y / sprite_->size.y * size.y};
    list.AddSliced(*sprite_, SpritePlace() * Affine{1, 0, 0, 1, -pivot.x, -pivot.y}, size, color);
}

Tween SpriteRenderer::ColorTo(Color to, float seconds) {
    return Tween::Field(this, color, to, seconds);
}

Tween SpriteRenderer::AlphaTo(float to, float seconds) {
    return Tween::Field(this, color.a, to, seconds);
}

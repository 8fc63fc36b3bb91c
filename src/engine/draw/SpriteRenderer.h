// A picture in the world.
#pragma once

#include <memory>
#include <string>

#include "engine/core/Tween.h"
#include "engine/draw/Renderer.h"

class SpriteRenderer : public Renderer {
public:
    Color color;
    bool glows = false;
    Vec2 size;  // in design pixels, stretched in nine slices; zero: as drawn

    void SetSprite(std::string_view name);  // none: draws nothing
    const std::string& SpriteName() const { return name_; }
    const Sprite* GetSprite() const { return sprite_.get(); }

    void Describe(Fields& f) override;
    void Created() override;
    void Draw(DrawList& list) override;

    Tween ColorTo(Color to, float seconds);
    Tween AlphaTo(float to, float seconds);

private:
    std::string name_;
    std::shared_ptr<const Sprite> sprite_;
};

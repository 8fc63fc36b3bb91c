// A line through points: ropes, beams, trails.
#pragma once

#include <string>

#include "engine/draw/Renderer.h"

class LineRenderer : public Renderer {
public:
    std::vector<Vec2> points;  // in the world, or from the object when local
    bool isLocal = false;
    float startWidth = 0.1f, endWidth = 0.1f;
    Color startColor, endColor;
    bool glows = false;

    void SetSprite(std::string_view name);  // stretched along the whole line, its left end at the start; none: plain

    void Describe(Fields& f) override;
    void Created() override;
    void Draw(DrawList& list) override;

private:
    std::string name_;
    const Sprite* sprite_ = nullptr;
};

// Whatever shows itself in the world: sprites, skeletons, particles, lines, canvases that stand there. Drawn by order,
// then by world z (smaller is nearer), then in the order in which they were made.
#pragma once

#include "engine/core/Object.h"
#include "engine/draw/DrawList.h"

class Renderer : public Component {
public:
    Renderer();
    ~Renderer() override;

    int order = 0;
    Color tint;               // over all that it draws: a unit flashes red when it is hit
    bool fadesAsOne = false;  // half transparent it must not show its parts through each other
    // The interface writes the tree version here when it draws this one itself, in its place in the tree.
    uint32_t drawnByCanvas = 0;

    void Describe(Fields& f) override;
    // The list's view is the world, or the canvas that draws this one.
    virtual void Draw(DrawList& list) = 0;
    // What lies on the ground, under everyone's feet: rings, fires, craters. In the world it is drawn at a depth of its
    // own, behind all that stands there and before the field.
    static constexpr float GROUND_DEPTH = 10;
    virtual void DrawGround(DrawList& list) {}
    bool hasGround = false;
    // Once a frame while active, after updates and tweens: poses and particles move on.
    virtual void Animate(float dt) {}
    // Draws with its tint, and as much of it as the groups above it let see.
    void DrawFaded(DrawList& list, float alpha, void (Renderer::*draw)(DrawList&) = &Renderer::Draw);

    bool IsInInterface() const;
    // From a sprite's design pixels to the list's view; in the interface these are the same units.
    Affine SpritePlace() const;

    uint64_t Serial() const { return serial_; }
    static const std::vector<Renderer*>& All();

private:
    size_t index_;  // in All
    uint64_t serial_;
};

constexpr Affine DESIGN_PIXEL{0.01f, 0, 0, 0.01f, 0, 0};  // a hundred of them are a world unit

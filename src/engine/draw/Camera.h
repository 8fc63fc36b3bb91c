// Looks at the world. Screen points are in canvas units: 1920 x 1080, more on wider or taller screens, origin lower
// left.
#pragma once

#include "engine/core/Object.h"

class Camera : public Component {
public:
    Camera();
    ~Camera() override;

    float size = 5.4f;  // half the height of what it shows, in world units
    Color background = Color::Hex(0x1c1233);

    // The active one that was made last; none while there is none.
    static Ref<Camera> Main();

    void Describe(Fields& f) override;
    Vec2 ToScreen(Vec3 world) const { return WorldToScreen() * world.xy(); }
    Vec3 ToWorld(Vec2 screen, float z = 0) const { return {WorldToScreen().Inverse() * screen, z}; }
    // 0 to 1 across what it shows.
    Vec2 ToViewport(Vec3 world) const;
    Vec3 FromViewport(Vec2 viewport, float z = 0) const;
    Affine WorldToScreen() const;
};

// Fades everything below it, in the interface and in the world, and says whether that can be used and touched.
#pragma once

#include "engine/core/Object.h"
#include "engine/core/Tween.h"

class Group final : public Component {
public:
    float alpha = 1;
    bool interactable = true;   // buttons below it work
    bool blocksTouches = true;  // off: touches go through to what lies behind

    Tween FadeTo(float to, float seconds);

    void Describe(Fields& f) override;
};

// The alpha of the object's own group and of all above it, multiplied.
float GroupAlpha(const Object& object);

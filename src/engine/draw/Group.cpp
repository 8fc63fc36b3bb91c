/*
 * Works out how far an object is faded by walking up its parents: 0.5 inside 0.5 gives 0.25, no
 * group gives 1.
 */
#include "engine/draw/Group.h"

#include <typeinfo>

REGISTER_COMPONENT(Group);

void Group::Describe(Fields& f) {
    f("alpha", alpha);
    f("interactable", interactable);
    f("blocksTouches", blocksTouches);
}

Tween Group::FadeTo(float to, float seconds) {
    return Tween::Field(this, alpha, to, seconds);
}

float GroupAlpha(const Object& object) {
    float alpha = 1;
    for (const Object* o = &object; o != nullptr; o = o->Parent().get())
        for (const auto& part : o->Components()) {
            const Component& component = *part;
            // Group is final, so comparing exact types misses none.
            if (typeid(component) == typeid(Group)) alpha *= Clamp01(static_cast<const Group&>(component).alpha);
        }
    return alpha;
}

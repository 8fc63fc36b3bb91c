// What pages, panels and dialogs do to come and go.
#pragma once

#include "engine/draw/Group.h"
#include "engine/ui/UiRect.h"

constexpr float PARKED_Y = 10000;  // out of sight and out of reach, while its updates go on

inline void SetLocalY(Object& object, float y) {
    const Vec3 at = object.transform.LocalPosition();
    object.transform.SetLocalPosition({at.x, y, at.z});
}

// Things slide in from two thirds of this rectangle's height below their place.
inline float SlideStartY(const UiRect& rect) {
    return -rect.Size().y / 1.5f;
}

// Of the time of such a slide, which ends slowly: then it stands still for the eye, and can be touched.
constexpr float SLIDE_SHARE = 0.7f;

inline void SetTouchable(Group& group, bool isTouchable) {
    group.interactable = group.blocksTouches = isTouchable;
}

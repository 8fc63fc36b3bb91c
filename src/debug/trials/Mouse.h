// The mouse's button in this frame, and where it is on the screen.
#pragma once

#include "engine/core/Input.h"

inline std::optional<Vec2> MouseThat(Touch::Phase phase) {
    for (const Touch& touch : Input::Touches())
        if (touch.finger == 0 && touch.phase == phase) return touch.position;
    return std::nullopt;
}

// The one screen without a window of this process. Drawings that are loaded belong to it, so it is never given back.
#pragma once

#include <memory>

#include "engine/platform/Screen.h"

inline Screen& SharedScreen(Vec2 size) {
    static auto& shared = *new std::unique_ptr<Screen>;
    if (shared == nullptr || shared->Pixels() != size) {
        shared.reset();
        shared = std::make_unique<Screen>(Screen::Offscreen, size);
    }
    return *shared;
}

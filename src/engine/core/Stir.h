// Whether something moves that has an end: what flies, opens or counts is noted in each of its frames. Scenery, which
// goes round for ever, is not; what players look at while they wait notes itself.
#pragma once

#include <cstdint>

#include "engine/core/World.h"

namespace Stir {
inline uint64_t lastFrame = 0;

inline void Note() {
    lastFrame = World::Frame();
}
inline bool IsRecent() {
    constexpr uint64_t FRAMES = 30;  // what follows it is often a routine, and begins a little later
    return World::Frame() < lastFrame + FRAMES;
}
}  // namespace Stir

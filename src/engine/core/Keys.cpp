/*
 * Keeps released tool keys as bits: Release marks them as pending, and World's Input stage shows
 * them for one frame.
 */
#include "engine/core/Keys.h"

#include <utility>

#include "engine/core/World.h"

static unsigned pending = 0, released = 0;  // a bit for each key

bool Keys::WasReleased(ToolKey key) {
    return released >> int(key) & 1;
}

void Keys::Release(ToolKey key) {
    pending |= 1u << int(key);
}

static const bool registered = [] {
    World::AddStage(World::Stage::Input, [](float) { released = std::exchange(pending, 0); });
    return true;
}();

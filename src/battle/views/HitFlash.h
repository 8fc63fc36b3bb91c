// Red for a moment: what was hit.
#pragma once

#include "engine/draw/Renderer.h"

inline void FlashRed(Renderer& renderer) {
    constexpr Color RED{1, 0.6f, 0.52f, 1};
    constexpr float SECONDS = 0.08f;
    if (renderer.tint == RED) return;  // a flash that is on its way is not prolonged
    renderer.tint = RED;
    renderer.object().After(SECONDS, [&renderer] { renderer.tint = {}; });
}

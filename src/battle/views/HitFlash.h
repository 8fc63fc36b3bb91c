// Red for a moment: what was hit.
#pragma once

#include "engine/draw/SkeletonRenderer.h"

// Shine: light on top. On a structure, whose parts lie behind each other, it would look like glass.
inline void FlashRed(SkeletonRenderer& renderer, Color shine = {0, 0, 0, 0}) {
    constexpr Color RED{1, 0.8f, 0.75f, 1};  // deeper, and a blue one would seem to change sides
    constexpr float SECONDS = 0.08f;
    if (renderer.tint == RED) return;  // a flash that is on its way is not prolonged
    renderer.tint = RED;
    renderer.shine = shine;
    renderer.object().After(SECONDS, [&renderer] {
        renderer.tint = {};
        renderer.shine.a = 0;
    });
}

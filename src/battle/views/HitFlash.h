// Red for a moment: what was hit.
#pragma once

#include "engine/draw/SkeletonRenderer.h"

inline void FlashRed(SkeletonRenderer& renderer) {
    constexpr Color RED{1, 0.6f, 0.52f, 1}, SHINE{0.4f, 0.2f, 0.16f, 1};
    constexpr float SECONDS = 0.08f;
    if (renderer.tint == RED) return;  // a flash that is on its way is not prolonged
    renderer.tint = RED;
    renderer.shine = SHINE;
    renderer.object().After(SECONDS, [&renderer] {
        renderer.tint = {};
        renderer.shine.a = 0;
    });
}

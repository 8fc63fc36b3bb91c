// Short forms for scene objects.
#pragma once

#include <cmath>

#include "engine/core/Object.h"

namespace ExtensionHelper {

// One axis; the others stay exactly as they are.
inline void SetPositionX(Transform& t, float x) {
    t.SetPosition({x, t.Position().y, t.Position().z});
}
inline void SetPositionY(Transform& t, float y) {
    t.SetPosition({t.Position().x, y, t.Position().z});
}
inline void SetPositionZ(Transform& t, float z) {
    t.SetPosition({t.Position().x, t.Position().y, z});
}
inline void SetLocalPositionX(Transform& t, float x) {
    t.SetLocalPosition({x, t.LocalPosition().y, t.LocalPosition().z});
}
inline void SetLocalPositionY(Transform& t, float y) {
    t.SetLocalPosition({t.LocalPosition().x, y, t.LocalPosition().z});
}
inline void SetLocalPositionZ(Transform& t, float z) {
    t.SetLocalPosition({t.LocalPosition().x, t.LocalPosition().y, z});
}
inline void SetLocalScaleX(Transform& t, float x) {
    t.SetLocalScale({x, t.LocalScale().y, t.LocalScale().z});
}
inline void SetLocalScaleY(Transform& t, float y) {
    t.SetLocalScale({t.LocalScale().x, y, t.LocalScale().z});
}
inline void SetLocalScaleZ(Transform& t, float z) {
    t.SetLocalScale({t.LocalScale().x, t.LocalScale().y, z});
}
inline void SetEulerZ(Transform& t, float degrees) {
    t.SetAngle(degrees);
}

// Turns a thing of the battle into the direction in which it moves on this player's screen. The guest sees the field
// mirrored; a peer that took over as host keeps seeing it as before, although its simulation runs the other way round.
inline void FlipFollowClientDirection(Transform& t, float directionX, Vec3 worldScale, bool isFakingHost) {
    const float side = (directionX < 0) != isFakingHost ? -1.0f : 1.0f;
    SetLocalScaleX(t, std::abs(t.LocalScale().x) * side * worldScale.x);
}

}  // namespace ExtensionHelper

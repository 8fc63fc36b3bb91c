// What screens often do with their objects. CopyToClipboard is in NativeDialog.h.
#pragma once

#include <span>

#include "engine/draw/Effect.h"
#include "engine/ui/UiRect.h"

class BoxShape;

namespace FBUtils {

inline void SetActiveIfNot(Object& obj, bool active) {
    obj.SetActive(active);
}

inline void DisableIfActive(Object& obj) {
    if (obj.IsActive()) obj.SetActive(false);
}

// Direct children first, then depth first; none when there is none.
inline Ref<Object> findChildRecursively(const Object& parent, std::string_view name) {
    return parent.FindBelow(name);
}

template <class T>
Ref<T> addMissingComponent(Object& obj) {
    return obj.GetOrAdd<T>();
}

// All that are one, derived types too.
template <class T>
void removeComponents(Object& obj, bool removeInChildren) {
    for (const Ref<T>& each : removeInChildren ? obj.GetAllInChildren<T>(Inactive::Included) : obj.GetAll<T>())
        each->Remove();
}

// The parent is empty at once, so a list can be filled anew in the same breath.
void destroyChildren(Object& parent);
void destroyChildrenIfActive(Object& parent);  // the inactive ones live on, without a parent

inline void resetParticleWithChild(Effect& effect) {
    effect.Restart(Below::Included);
}

// The rectangle hangs on another place of its parent; its pivot stays.
void SetAnchor(UiRect& source, Anchor allign, float offsetX, float offsetY);
void SetPivot(UiRect& source, Anchor preset);  // a corner, an edge or the middle; a stretched one changes nothing

// Upright. Our camera's rays are parallel: what faces it needs no turn about the vertical, wherever it stands.
inline void faceToMainCamera(Transform& parent) {
    parent.SetAngle(0);
}

bool PointInOABB(Vec2 point, const BoxShape& box);  // in the world; its border is outside

// Depths count from the first point's; a point at depth 0 stays there.
void NormalizeTrail(std::span<Vec3> trail);

bool isValidUrl(std::string_view url);
bool playVideo(const std::string& url);  // in the device's own player; says whether that took it

}  // namespace FBUtils

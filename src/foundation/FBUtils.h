// What screens often do with their objects. CopyToClipboard is in NativeDialog.h.
#pragma once

#include "engine/draw/Effect.h"
#include "engine/ui/UiRect.h"

namespace FBUtils {

inline void SetActiveIfNot(Object& obj, bool active) {
    obj.SetActive(active);
}

// Direct children first, then depth first; none when there is none.
inline Ref<Object> findChildRecursively(const Object& parent, std::string_view name) {
    return parent.FindBelow(name);
}

template <class T>
Ref<T> addMissingComponent(Object& obj) {
    return obj.GetOrAdd<T>();
}

// The parent is empty at once, so a list can be filled anew in the same breath.
void destroyChildren(Object& parent);

inline void resetParticleWithChild(Effect& effect) {
    effect.Restart(Below::Included);
}

// The rectangle hangs on another place of its parent; its pivot stays.
void SetAnchor(UiRect& source, Anchor allign, float offsetX, float offsetY);

}  // namespace FBUtils

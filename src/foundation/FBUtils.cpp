#include "foundation/FBUtils.h"

#include <vector>

namespace FBUtils {

void destroyChildren(Object& parent) {
    std::vector<Ref<Object>> children;
    for (size_t i = 0; i < parent.ChildCount(); ++i) children.push_back(parent.Child(i));
    parent.DetachChildren();
    for (const Ref<Object>& child : children) child->Destroy();
}

void SetAnchor(UiRect& source, Anchor allign, float offsetX, float offsetY) {
    const Vec2 pivot = source.Pivot();
    source.SetAnchor(allign);
    source.SetPivot(pivot);
    source.SetAnchoredPosition({offsetX, offsetY});
}

}  // namespace FBUtils

/*
 * Helpers for scene objects, UI rectangles, trails and links; each works on what it is given and
 * keeps no state between calls.
 */
#include "foundation/FBUtils.h"

#include <vector>

#include "engine/core/Device.h"
#include "engine/scene/Shapes.h"

namespace FBUtils {

// The children are noted before DetachChildren empties the list they are read from. It releases
// the inactive ones too, even when they are not destroyed.
static void Empty(Object& parent, Inactive inactive) {
    std::vector<Ref<Object>> children;
    for (Object* child : parent.Children())
        if (inactive == Inactive::Included || child->IsActive()) children.push_back(child);
    parent.DetachChildren();
    for (const Ref<Object>& child : children) child->Destroy();
}

void destroyChildren(Object& parent) {
    Empty(parent, Inactive::Included);
}

void destroyChildrenIfActive(Object& parent) {
    Empty(parent, Inactive::LeftOut);
}

// The pivot is read first and written back after the anchor, so a preset cannot change it.
// Anchor::Own keeps the present anchor and only moves the rectangle.
void SetAnchor(UiRect& source, Anchor allign, float offsetX, float offsetY) {
    const Vec2 pivot = source.Pivot();
    if (allign != Anchor::Own) source.SetAnchor(allign);
    source.SetPivot(pivot);
    source.SetAnchoredPosition({offsetX, offsetY});
}

void SetPivot(UiRect& source, Anchor preset) {
    if (preset >= Anchor::TopLeft && preset <= Anchor::BottomRight) source.SetPivot(PivotOf(preset));
}

bool PointInOABB(Vec2 point, const BoxShape& box) {
    // Measured along the box's own axes, so a turned box works too. A width of 2 reaches from -1
    // to 1, both excluded.
    const Vec2 fromMiddle = box.transform().ToLocal(point) - box.offset;
    return std::abs(fromMiddle.x) < box.size.x / 2 && std::abs(fromMiddle.y) < box.size.y / 2;
}

void NormalizeTrail(std::span<Vec3> trail) {
    if (trail.empty()) return;
    // Copied, because the loop sets the first point itself to 0: depths 5, 0, 7 become 0, 0, 2.
    const float first = trail.front().z;
    for (Vec3& point : trail)
        if (point.z != 0) point.z -= first;
}

// The scheme may stand anywhere in the text here, while playVideo wants it at the start.
bool isValidUrl(std::string_view url) {
    return url.find("http://") != url.npos || url.find("https://") != url.npos;
}

bool playVideo(const std::string& url) {
    return (url.starts_with("http://") || url.starts_with("https://")) && Device::Get().OpenLink(url);
}

}  // namespace FBUtils

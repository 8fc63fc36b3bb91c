#include "foundation/VerticalSoftMaskObjectManager.h"

#include <algorithm>

#include "engine/ui/Canvas.h"

REGISTER_COMPONENT(VerticalSoftMaskObjectManager);

// A text fades in over half its height as it rises from the lower edge, and is gone at once at the upper one.
static float AlphaWithin(const UiRect& area, const UiRect& text) {
    const auto outer = area.WorldCorners(), inner = text.WorldCorners();
    const float bottom = inner[0].y, top = inner[1].y, risen = bottom - outer[0].y;
    if (risen <= 0 || top >= outer[1].y) return 0;
    const float half = std::abs(top - bottom) / 2;
    return risen > half ? 1 : risen / half;
}

void VerticalSoftMaskObjectManager::Initialize(std::string_view maskAlpha, UiRect& maskScalingAreaRectTransform,
                                               Object& beginChild) {
    MaskScalingAreaRectTransform = &maskScalingAreaRectTransform;
    const Ref<Mask> mask = maskScalingAreaRectTransform.object().GetOrAdd<Mask>();
    mask->edge = MaskEdge::SoftEnds;
    mask->sprite = maskAlpha;
    TxtObjects = beginChild.GetAllInChildren<Label>(Inactive::Included);
    std::erase_if(TxtObjects, [](const Ref<Label>& text) { return bool(text->Get<Mask>()); });
}

void VerticalSoftMaskObjectManager::Update(float) {
    if (!MaskScalingAreaRectTransform) return;
    for (const Ref<Label>& text : TxtObjects)
        if (text) text->SetAlpha(AlphaWithin(*MaskScalingAreaRectTransform, text->rect()));
}

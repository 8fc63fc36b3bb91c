// Lets a column melt away at the ends of the area in which it is seen: pictures by a mask, texts as a whole.
#pragma once

#include <string_view>
#include <vector>

#include "engine/ui/Label.h"
#include "foundation/VellGameObject.h"

class VerticalSoftMaskObjectManager : public VellGameObject {
public:
    // The column lies below the area. Without a sprite the mask has the usual soft ends.
    void Initialize(std::string_view maskAlpha, UiRect& maskScalingAreaRectTransform, Object& beginChild);
    void Update(float dt) override;

private:
    Ref<UiRect> MaskScalingAreaRectTransform;
    std::vector<Ref<Label>> TxtObjects;
};

// A unit that stands on its object, in one skin, as large as its room allows. Template "SkinPreview".
#pragma once

#include "engine/core/Object.h"
#include "foundation/Enums.h"

class SkeletonRenderer;

class ShopGoldenAvatarPreviewController : public Component {
public:
    void Describe(Fields& f) override;
    void Initialized(SOLDIER_CLASS unit);

private:
    void FitIntoRoom();

    Ref<SkeletonRenderer> SkeletonAnimation_, rider_;
    std::string look_ = "blue+golden";
    Vec2 room_{260, 300};
    float largestScale_ = 1.3f;
};

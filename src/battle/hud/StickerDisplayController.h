// The bubble in which one side's stickers appear.
#pragma once

#include <optional>

#include "battle/hud/StickerHelper.h"
#include "engine/draw/SkeletonRenderer.h"
#include "engine/ui/Image.h"

class StickerDisplayController : public Component {
public:
    void Show(const Sticker& sticker);  // after the present one has gone

    void Describe(Fields& f) override;
    void Start() override;

private:
    void Place(const Sticker& sticker);
    void ShowSticker();
    void HideSticker();

    Ref<SkeletonRenderer> picture_;
    Ref<Image> bubble_;
    float textInset_ = 0;  // keeps every text clear of the button at the screen's edge
    Vec3 place_, size_;    // of the picture
    Tween motion_;
    uint32_t stay_ = 0;
    bool isShowing_ = false;
    std::optional<Sticker> next_;
};

// One offer's button in the strip of the start-battle page. Templates: assets/templates/shop/offers/strip.
#pragma once

#include <string_view>

#include "engine/core/Object.h"

class Image;
class Label;

class MenuPromotionController : public Component {
public:
    enum enumPromotionId {
        PROMOTION_ID_STARTER,
        PROMOTION_ID_AVATAR,
        PROMOTION_ID_COIN,
        PROMOTION_ID_GEM,
        PROMOTION_ID_LANDPACK,
        PROMOTION_ID_LEVELPACK
    };

    Ref<Label> timeText, saleOffText;
    Ref<Image> iconImage;
    enumPromotionId proId = PROMOTION_ID_STARTER;

    void Describe(Fields& f) override;

    // An empty text hides the plate that it stands on. The icon is a sprite's name.
    void Initialized(enumPromotionId id, std::string_view timeTxt, std::string_view saleTxt, std::string_view icon);
    void SetTimeRemain(std::string_view text);
    void SetSaleOffText(std::string_view text);
    void OnButtonTouch();
};

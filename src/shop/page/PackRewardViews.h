// The tiles with which a pack's slot lists what is in it.
#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

// Cards of one rarity.
class CardItemController : public Component {
public:
    Ref<Image> cardImg;
    Ref<Label> valueText, cardType;

    void Describe(Fields& f) override;
};

// Coins or gems.
class CurentCItemConrtoller : public Component {
public:
    Ref<Image> icon;
    Ref<Label> valueText;

    void Describe(Fields& f) override;
};

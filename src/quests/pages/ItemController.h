// A bonus of coins or gems with its icon, as offers show it. Template "BonusAmount".
#pragma once

#include "engine/core/Object.h"

class Image;
class Label;

class ItemController : public Component {
public:
    enum class ItemType { ITEM_TYPE_COIN = 0, ITEM_TYPE_GEM = 1 };

    Ref<Image> itemImg;
    Ref<Label> valueText, valueOutlineText;
    int value = 0;
    ItemType itemType = ItemType::ITEM_TYPE_COIN;

    void Describe(Fields& f) override;
    void Initialized(const ItemController& item);
    void Refresh();  // gems show valueText outlined, without its sign
};

// A heap of coins or gems, or a chest, on a slot: name, picture, amount and price. The picture glitters, and rays turn
// behind the largest. Templates: "ShopGoodsSlot", and whatever else names these parts.
#pragma once

#include <string_view>

#include "engine/core/Object.h"

class Image;
class Label;
class PriceButton;
struct Sprite;
struct TradingShopItem;

class GoodsView : public Component {
public:
    Ref<PriceButton> CostTxt;
    Ref<Image> IllustrationImg;

    void Describe(Fields& f) override;

    void Show(std::string_view name, const Sprite* picture, bool isHighlighted);
    // The heaps come in six sizes, from 0; any other has no picture.
    void ShowHeap(std::string_view name, std::string_view heap, int size, int amount);
    void ShowTrade(const TradingShopItem& item);

private:
    Ref<Label> ItemNameTxt, ValueTxt;
    Ref<Object> TreasureHighlightEffect_;
    bool isCloseUp_ = false;
};

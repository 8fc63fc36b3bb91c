/*
 * Draws one ware for the slots that share this view. ShowTrade picks the heap and the amount,
 * ShowHeap works out the sprite and its scale, and Show sets name, picture and highlight. Only
 * ShowTrade sets the price, so callers of the other two fill CostTxt themselves.
 */
#include "shop/page/GoodsView.h"

#include "app/widgets/PriceButton.h"
#include "design/ResourceManager.h"
#include "engine/core/Text.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/VellUtil.h"
#include "shop/rules/ShopItems.h"
#include "shop/rules/WarePictures.h"

REGISTER_COMPONENT(GoodsView);

void GoodsView::Describe(Fields& f) {
    f("ItemNameTxt", ItemNameTxt, Needed);
    f("ValueTxt", ValueTxt, Needed);
    f("CostTxt", CostTxt, Needed);
    f("IllustrationImg", IllustrationImg, Needed);
    f("highlight", TreasureHighlightEffect_, Needed);
    f("closeUp", isCloseUp_);
}

void GoodsView::Show(std::string_view name, const Sprite* picture, bool isHighlighted) {
    ItemNameTxt->SetText(Text::Upper(name));
    IllustrationImg->SetSprite(picture);
    // Without a picture the image is switched off, and a later call with one switches it on again.
    IllustrationImg->SetEnabled(picture != nullptr);
    TreasureHighlightEffect_->SetActive(isHighlighted);
}

void GoodsView::ShowHeap(std::string_view name, std::string_view heap, int size, int amount) {
    constexpr int SIZES = 6, FIRST_LARGE = 3;
    const bool isDrawn = size >= 0 && size < SIZES;
    // Sizes count from 0 and sprites from 1: size 2 of "shop_coin_" is "shop_coin_3".
    std::string sprite = std::string(heap) + std::to_string(size + 1);
    if (isCloseUp_) sprite = WarePictures::CloseUp(sprite);
    Show(name, isDrawn ? ResourceManager::GetSpriteMenuShopCoinGems(sprite) : nullptr, isDrawn && size >= FIRST_LARGE);
    // Crowns and flames make the dearest tall: fitted into the same frame, they would look the smallest.
    constexpr float SCALES[SIZES] = {0.84f, 0.9f, 0.96f, 1, 1, 1.32f};
    // Testing isDrawn first keeps a size such as -1 or 6 from reading outside SCALES.
    const float scale = isDrawn && !isCloseUp_ ? SCALES[size] : 1;
    // Set even when it is 1, or a view used again would keep the scale of its last heap.
    IllustrationImg->transform().SetLocalScale({scale, scale, 1});
    ValueTxt->SetText(VellUtil::ConvertMoney(amount, ',', true));
}

// Talent stones come in the gems' pictures.
void GoodsView::ShowTrade(const TradingShopItem& item) {
    const int amount = item.CoinValue >= 1 ? item.CoinValue : item.TalentStoneValue;
    // Relies on the ids of all coin heaps lying below HANDFUL_OF_TALENT_STONES. Each kind then
    // counts its sizes from its own handful.
    if (item.ShopItemID < userdata::HANDFUL_OF_TALENT_STONES)
        ShowHeap(item.Name, "shop_coin_", item.ShopItemID - userdata::HANDFUL_OF_COINS, amount);
    else
        ShowHeap(item.Name, "shop_gem_", item.ShopItemID - userdata::HANDFUL_OF_TALENT_STONES, amount);
    CostTxt->ShowGems(item.Price);
}

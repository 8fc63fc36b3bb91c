/*
 * Shows one order and passes the player's choice to the store. All that it displays comes from the
 * terms kept with the order, with names and pictures looked up from them. It does not close itself
 * on either choice: the store's answer comes back through StoreScreens, which closes it.
 */
#include "shop/store/StoreSheet.h"

#include <algorithm>

#include "app/audio/AudioController.h"
#include "app/widgets/PriceButton.h"
#include "app/widgets/RewardView.h"
#include "battle/hud/StickerHelper.h"
#include "design/Chests.h"
#include "design/ResourceManager.h"
#include "engine/draw/SkeletonRenderer.h"
#include "engine/ui/Label.h"
#include "foundation/VellUtil.h"
#include "shop/rules/Catalogue.h"
#include "shop/rules/IAPManagerController.h"
#include "shop/rules/OrderTerms.h"
#include "shop/rules/WarePictures.h"

REGISTER_COMPONENT(StoreSheet);

void StoreSheet::Describe(Fields& f) {
    Popup::Describe(f);
    f("name", name_, Needed);
    f("goods", goods_, Needed);
    f("sticker", sticker_, Needed);
    f("price", price_, Needed);
    f.Operation("Pay", [] { IAPManagerController::Instance->Store->Pay(); });
}

void StoreSheet::Show(const StoreOrder& order) {
    // The order must carry terms that can be read; there is no fallback here.
    const userdata::OrderTerms terms = OrderTerms::In(order).value();
    name_->SetText(ShowGoods(terms));
    // The price as promised in the order, not looked up anew.
    price_->ShowText(terms.price());
}

std::string StoreSheet::ShowGoods(const userdata::OrderTerms& terms) {
    // Stickers are tried first, then packs; whatever is left counts as gems.
    if (terms.stickerset() > 0) {
        const STICKER_SET set{terms.stickerset()};
        // Only stickers swap the two views; the other branches count on goods_ being visible from
        // the start.
        goods_->object().SetActive(false);
        sticker_->object().SetActive(true);
        StickerHelper::ShowStill(*sticker_, StickerHelper::GetDefaultSticker(set));
        const std::vector<StickerShopItem> sold = DesignHelper::GetDesignAllShopStickerItems();
        const auto ware = std::ranges::find(sold, set, &StickerShopItem::StickerSetID);
        // A set that the shop no longer lists is shown without a name.
        return ware == sold.end() ? "" : ware->Name;
    }
    if (terms.has_soldpack()) {
        const int look = terms.soldpack().chesttypeid();
        goods_->ShowPicture(ResourceManager::GetSprite(WarePictures::CloseUp(ResourceManager::ChestName(look))),
                            DesignHelper::GetRewardChestNameFromID(look));
        return DesignHelper::GetLocalizeText(terms.name());
    }
    // OfGems searches for English words, so the terms must hold the table's name; it is translated
    // only for the label.
    goods_->ShowPicture(ResourceManager::GetSprite(WarePictures::CloseUp(WarePictures::OfGems(terms.name()))),
                        VellUtil::ConvertMoney(terms.gems()));
    return DesignHelper::LocalizeGemPackName(terms.name());
}

void StoreSheet::Cancel() {
    AudioController::Instance->PlaySound(AudioClipDefines::Instance->EFECT_TAP_ON_BUTTON_CANCEL, 1);
    // If no question is open any more, the store ignores this.
    IAPManagerController::Instance->Store->Cancel();
}

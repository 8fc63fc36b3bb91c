#include "shop/store/StoreSheet.h"

#include "app/audio/AudioController.h"
#include "app/widgets/PriceButton.h"
#include "app/widgets/RewardView.h"
#include "battle/hud/StickerHelper.h"
#include "design/Lookup.h"
#include "design/ResourceManager.h"
#include "design/ShopTables.h"
#include "engine/draw/SkeletonRenderer.h"
#include "engine/ui/Label.h"
#include "foundation/VellUtil.h"
#include "shop/rules/Catalogue.h"
#include "shop/rules/IAPManagerController.h"
#include "shop/rules/Offers.h"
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
    name_->SetText(ShowProduct(order));
    price_->ShowText(StorePurchaseService::PriceText(order.productId));
}

std::string StoreSheet::ShowProduct(const StoreOrder& order) {
    using namespace design;
    const std::string_view id = order.productId;
    for (const StickerShopItem& set : DesignHelper::GetDesignAllShopStickerItems()) {
        if (set.IDInStore != id) continue;
        goods_->object().SetActive(false);
        sticker_->object().SetActive(true);
        StickerHelper::ShowStill(*sticker_, StickerHelper::GetDefaultSticker(set.StickerSetID));
        return set.Name;
    }

    const auto showPack = [&](std::string_view name, std::string_view treasure) {
        Random any;
        const int look =
            DesignHelper::GetDesignChestInfo(DesignHelper::ConvertChestNameToId(treasure), 0, any)._chest_type_id;
        goods_->ShowPicture(ResourceManager::GetSprite(WarePictures::CloseUp(ResourceManager::ChestName(look))),
                            DesignHelper::GetRewardChestNameFromID(look));
        return DesignHelper::GetLocalizeText(name);
    };
    if (const auto* pack = FirstRow(&promo_land_pack::id_store, id))
        return showPack(pack->pack_name, pack->treasure_id);
    if (const auto* pack = FirstRow(&promo_exp_offer::id_store, id)) return showPack(pack->name, pack->treasure_id);

    const iap& gems = *FirstRow(&iap::id_store, id);
    const auto offer = IAPManagerController::GemOfferOf(order);
    const int amount = offer ? DesignHelper::GetDesignGemPromotionIAPItem(*offer).Value : gems.value;
    goods_->ShowPicture(ResourceManager::GetSprite(WarePictures::CloseUp(WarePictures::OfGems(gems.name))),
                        VellUtil::ConvertMoney(amount));
    return DesignHelper::LocalizeGemPackName(gems.name);
}

void StoreSheet::Cancel() {
    AudioController::Instance->PlaySound(AudioClipDefines::Instance->EFECT_TAP_ON_BUTTON_CANCEL, 1);
    IAPManagerController::Instance->Store->Cancel();
}

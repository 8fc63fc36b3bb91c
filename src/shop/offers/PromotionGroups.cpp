/*
 * Fills in the time left and the saving on the stalls of the coin and gem promotions. The shared
 * base writes the time and builds the strip button's face, while each stall names its offer and
 * its picture. The saving is written when a slot is added, and Face later reads it back from the
 * label, so the slot must come first.
 */
#include "shop/offers/PromotionGroups.h"

#include "engine/core/Text.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/LocalizeService.h"
#include "menu/MenuController.h"
#include "shop/offers/CoinPromotionSlots.h"
#include "shop/offers/ShopGemPromotionItemSlot.h"
#include "shop/offers/ShopOffers.h"
#include "shop/rules/Offers.h"
#include "shop/rules/ShopCoinPromotionController.h"
#include "shop/rules/ShopGemPromotionController.h"

REGISTER_COMPONENT(ShopPromotionCoinController);
REGISTER_COMPONENT(ShopPromotionGemController);

void PromotionGroup::Describe(Fields& f) {
    ShopOfferGroupGUI::Describe(f);
    f("TimeText", TimeText, Needed);
    f("SaleText", SaleText, Needed);
}

void PromotionGroup::ShowTime() {
    // Offer() goes through MenuController, so the menu is tested before it is called; without a
    // menu the time is empty.
    TimeText->SetText(MenuController::Instance ? std::string_view(Offer().GetTimeString()) : "");
}

// There is no such test here: a face can be asked for only while the menu exists.
ShopOfferGroupGUI::ButtonFace PromotionGroup::FaceWith(const std::string& sprite) const {
    return {.time = Offer().GetTimeString(), .sale = SaleText->Text(), .sprite = sprite};
}

void ShopPromotionCoinController::OnSlotAdded() {
    // The coin item brings its sale text ready-made, whereas the gem stall builds one from a
    // percentage.
    SaleText->SetText(SlotAs<ShopCoinPromotionItemSlot>().Item.SaleText);
}

ShopOfferGroupGUI::ButtonFace ShopPromotionCoinController::Face() const {
    return FaceWith(SlotAs<ShopCoinPromotionItemSlot>().view.IllustrationImg->SpriteName());
}

const TimedOffer& ShopPromotionCoinController::Offer() const {
    return *MenuController::Instance->Offers->ShopCoinPromotionController_GO;
}

void ShopPromotionGemController::OnSlotAdded() {
    const ShopGemPromotionItemSlot& slot = SlotAs<ShopGemPromotionItemSlot>();
    const std::string percent = Text::Of(slot.Item.SalePercent);
    // A first purchase words the percentage as extra value, through "offer_gems_value"; later ones
    // word it as a sale. The choice is made when the slot is added.
    SaleText->SetText(slot.IsFirstPurchase()
                          ? Text::Fill(LocalizeService::Instance->GetText("offer_gems_value"), {percent})
                          : DesignHelper::SaleTextOf(percent));
}

ShopOfferGroupGUI::ButtonFace ShopPromotionGemController::Face() const {
    return FaceWith(SlotAs<ShopGemPromotionItemSlot>().IllustrationImg->SpriteName());
}

const TimedOffer& ShopPromotionGemController::Offer() const {
    return *MenuController::Instance->Offers->ShopGemPromotionController_GO;
}

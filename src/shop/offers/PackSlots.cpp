/*
 * Fills the slots of the land pack and the level pack from their shop items, and sells them
 * through the store. PackSlot does what both share: names, chest, price, the time left and the
 * touch; each slot's Refresh calls ShowPack first and then adds its own bonuses, rewards and
 * extras. The groups build the face of their strip button from what the slot's view already shows,
 * so a slot has to be refreshed before Face is asked.
 */
#include "shop/offers/PackSlots.h"

#include "app/audio/AudioController.h"
#include "design/ResourceManager.h"
#include "dialogs/DialogController.h"
#include "engine/core/Text.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/LocalizeService.h"
#include "menu/MenuController.h"
#include "shop/offers/PackView.h"
#include "shop/offers/ShopOffers.h"
#include "shop/rules/IAPManagerController.h"
#include "shop/rules/Offers.h"
#include "shop/rules/PackOffers.h"

REGISTER_COMPONENT(ShopPromotionLandPackSlot);
REGISTER_COMPONENT(ShopPromotionLevelPackSlot);
REGISTER_COMPONENT(ShopPromotionLandPackController);
REGISTER_COMPONENT(ShopPromotionLevelPackController);

template <class Pack>
void PackSlot<Pack>::Describe(Fields& f) {
    ShopSlotOf<Pack>::Describe(f);
    f("view", view, Needed);
    f.Operation("OnTouchEvent", [this] { OnTouchEvent(); });
}

template <class Pack>
void PackSlot<Pack>::ShowPack() {
    // The base class depends on Pack, so its members are reached through this.
    const Pack& pack = this->Item;
    view->ShowNames(pack.name(), pack.chestname());
    view->ShowChest(pack.chesttypeid());
    // Without a dollar price the label keeps the text that it had.
    if (pack.dollaprice() > 0)
        view->PriceTxt->SetText(IAPManagerController::PriceText(pack.idstore(), pack.dollaprice()));
    ShowTime();
}

// Runs each frame from Update. With no offer, as outside the menu, the time is left empty.
template <class Pack>
void PackSlot<Pack>::ShowTime() {
    const Ref<TimedOffer> offer = Offer();
    view->TimeText->SetText(offer ? std::string_view(offer->GetTimeString()) : "");
}

// This just asks the store to start the purchase; the slot itself changes nothing here.
template <class Pack>
void PackSlot<Pack>::OnTouchEvent() {
    AudioController::Instance->PlayButtonSound();
    IAPManagerController::Instance->BuyProduct(GetStoreId());
}

// The slot is not refreshed, so the sold pack stays as it was while its bonuses rise.
template <class Pack>
void PackSlot<Pack>::OnConfirmBuyItem() {
    DialogController::Instance->SelectedPackPosition = this->transform().Position().xy();
    view->LetBonusesRise();
}

// The template's bodies are in this file, so both kinds are instantiated here for units that see
// the header alone.
template class PackSlot<userdata::PromotionLandPackShopItem>;
template class PackSlot<userdata::PromotionLevelPackShopItem>;

// ---- land pack ----

void ShopPromotionLandPackSlot::Describe(Fields& f) {
    PackSlot::Describe(f);
    f("land", land_, Needed);
}

void ShopPromotionLandPackSlot::Refresh(bool) {
    ShowPack();
    // This pack shows no gem bonus; a count of 0 adds none.
    view->ShowBonuses(Item.rewardcoin(), 0);
    view->ShowRewards({Item.rewarditems().begin(), Item.rewarditems().end()}, PackView::Counts::Short);
    land_->SetSprite(ResourceManager::GetMiniMapIcon(MINI_MAP(Item.landrequire())));
}

Ref<TimedOffer> ShopPromotionLandPackSlot::Offer() const {
    return MenuController::Instance ? MenuController::Instance->Offers->ShopPromotionLandPackController_GO : nullptr;
}

ShopOfferGroupGUI::ButtonFace ShopPromotionLandPackController::Face() const {
    const PackView& view = *SlotAs<ShopPromotionLandPackSlot>().view;
    // In the order time, sale, sprite. A land pack names no saving.
    return {view.TimeText->Text(), "", view.TreasureIconImg->SpriteName()};
}

// ---- level pack ----

void ShopPromotionLevelPackSlot::Refresh(bool) {
    ShowPack();
    view->ShowBonuses(Item.rewardcoin(), Item.rewardgem());
    view->ShowRewards({Item.rewarditems().begin(), Item.rewarditems().end()}, PackView::Counts::Plain);
    // PackView does not insist on PriceOldTxt and SaleText, but this slot writes to them, so its
    // template must bind both.
    if (Item.dollaprice() > 0) view->PriceOldTxt->SetText(OldPrice());

    // The share paid is cut to a whole number: 4.99 against a worth of 20 is 24.95, so 24, and the
    // sale text gets 76. Without a worth the share is 100 and the saving 0.
    const int paid = Item.worthprice() > 0 ? int(Item.dollaprice() * 100 / Item.worthprice()) : 100;
    view->SaleText->SetText(DesignHelper::SaleTextOf(std::to_string(100 - paid)));
}

// Its percentage is rounded the other way than that of the sale text.
std::string ShopPromotionLevelPackSlot::OldPrice() const {
    // The same 4.99 against 20 gives 100 - 24.95 = 75.05 here, cut to 75.
    const int discount = Item.worthprice() > 0 ? int(100 - Item.dollaprice() / Item.worthprice() * 100) : 0;
    // The store's own price text needs a discount of at least 1 and a known price; failing either,
    // the worth is written in dollars.
    if (discount >= 1 && StorePurchaseService::WholePrice(GetStoreId()) > 0)
        return StorePurchaseService::PriceTextBeforeDiscount(GetStoreId(), discount);
    return "$ " + Text::Of(Item.worthprice());
}

Ref<TimedOffer> ShopPromotionLevelPackSlot::Offer() const {
    return MenuController::Instance ? MenuController::Instance->Offers->ShopPromotionLevelPackController_GO : nullptr;
}

ShopOfferGroupGUI::ButtonFace ShopPromotionLevelPackController::Face() const {
    const PackView& view = *SlotAs<ShopPromotionLevelPackSlot>().view;
    return {view.TimeText->Text(), view.SaleText->Text(), view.TreasureIconImg->SpriteName()};
}

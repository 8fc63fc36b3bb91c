/*
 * Sells a golden skin and shows its unit on a stage beside the normal one. The group passes the
 * slot's unit to both figures when the slot is added, and sends touches on the stage to the slot.
 * A touch leads to the purchase dialog, or during the lesson straight to the gift; both ways end
 * in OnConfirmBuyItem, which redraws the slot and takes the offer's button off the strip.
 */
#include "shop/offers/ShopAvatarSlot.h"

#include "app/audio/AudioController.h"
#include "app/widgets/CardView.h"
#include "app/widgets/PriceButton.h"
#include "cards/rules/CardTexts.h"
#include "design/DesignTexts.h"
#include "design/ResourceManager.h"
#include "dialogs/DialogController.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "menu/MenuController.h"
#include "menu/MenuLesson.h"
#include "profile/PlayerData.h"
#include "shop/offers/MenuPromotionManager.h"
#include "shop/offers/ShopGoldenAvatarPreviewController.h"
#include "shop/rules/ShopGoldenCardController.h"

REGISTER_COMPONENT(ShopGoldenAvatarsGroupController);
REGISTER_COMPONENT(ShopAvatarSlot);

void ShopGoldenAvatarsGroupController::Describe(Fields& f) {
    ShopOfferGroupGUI::Describe(f);
    f("NormalAnimGraphic", NormalAnimGraphic, Needed);
    f("GoldenAnimGraphic", GoldenAnimGraphic, Needed);
    // The touch is passed on as a click on the slot's own button, so stage and slot share one
    // path.
    f.Operation("OnStageTouch", [this] { SlotAs<ShopAvatarSlot>().Get<Button>()->Click(); });
}

void ShopGoldenAvatarsGroupController::OnSlotAdded() {
    Refresh(SlotAs<ShopAvatarSlot>().Item.Kind.SoldierClass);
}

// Both figures get the same unit; what sets normal and golden apart is not decided here.
void ShopGoldenAvatarsGroupController::Refresh(SOLDIER_CLASS unit) {
    NormalAnimGraphic->Initialized(unit);
    GoldenAnimGraphic->Initialized(unit);
}

ShopOfferGroupGUI::ButtonFace ShopGoldenAvatarsGroupController::Face() const {
    const SOLDIER_CLASS unit = SlotAs<ShopAvatarSlot>().Item.Kind.SoldierClass;
    // Time and sale stay empty: this offer's button shows just the golden picture.
    return {"", "", ResourceManager::GetSpriteName(unit, false, false, SOLDIER_SKIN_TYPE::Golden)};
}

void ShopAvatarSlot::Describe(Fields& f) {
    f("IconImg", IconImg, Needed);
    f("NameTxt", NameTxt, Needed);
    f("DescTxt", DescTxt, Needed);
    f("SparkleEffect", SparkleEffect, Needed);
    f("OwnedPnl", OwnedPnl, Needed);
    f("BottomPnl", BottomPnl, Needed);
    f("MainBtn", MainBtn, Needed);
    f.Operation("OnTouchEvent", [this] { OnTouchEvent(); });
}

// Sold out means that the player owns this golden skin, however it was gained.
bool ShopAvatarSlot::IsOutOfStock() const {
    return PlayerData::Instance->IsUnlockGoldenSkin(Item.Kind.SoldierRace, Item.Kind.SoldierClass);
}

void ShopAvatarSlot::Refresh(bool) {
    NameTxt->SetText(DesignHelper::GetUnitName(Item.Kind.SoldierClass));
    DescTxt->SetText(CardTexts::Rarity(Item.Kind));
    IconImg->Show({Item.Kind.SoldierRace, Item.Kind.SoldierClass, SOLDIER_SKIN_TYPE::Golden});
    // A price below 1 counts as free.
    if (Item.Price < 1)
        BottomPnl->ShowFree();
    else
        BottomPnl->ShowGems(Item.Price);

    // Ownership is read anew at each refresh, and price, button and sparkle all give way to the
    // owned panel.
    const bool isOwned = IsOutOfStock();
    OwnedPnl->SetActive(isOwned);
    BottomPnl->object().SetActive(!isOwned);
    MainBtn->SetInteractable(!isOwned);
    SparkleEffect->SetActive(!isOwned);
}

void ShopAvatarSlot::OnTouchEvent() {
    // The lesson's gift skips the dialog. TakeGift comes before OnConfirmBuyItem, because the
    // refresh in there reads from PlayerData whether the skin is owned.
    if (MenuLesson::Instance->WantsGoldenSkinTaken()) {
        ShopGoldenCardController::TakeGift(Item);
        MenuLesson::Instance->GoldenSkinTaken();
        return OnConfirmBuyItem();
    }
    AudioController::Instance->PlayButtonSound();
    // The dialog may outlive the slot, so the callback holds a Ref and tests it before use.
    const auto onBought = [slot = Ref<ShopAvatarSlot>(this)] {
        if (slot) slot->OnConfirmBuyItem();
    };
    DialogController::Instance->Show(Purchase{Item, {}, onBought});
}

void ShopAvatarSlot::OnConfirmBuyItem() {
    Refresh(false);
    // Does nothing if the offer has no button in the strip.
    MenuController::Instance->menuPromotionManager->RemovePromotion(MenuPromotionController::PROMOTION_ID_AVATAR);
}

/*
 * Fills the slots of chests, coins, gems and stickers, and turns a tap into an order. Refresh
 * copies name, picture and price out of the record. Taps on chests and coins open a dialog with a
 * Purchase, while gems and stickers go straight to the till by their store id. Only the sticker
 * slot changes once its purchase is confirmed, through ShowOwned.
 */
#include "shop/page/GoodsSlots.h"

#include "app/audio/AudioController.h"
#include "app/widgets/PriceButton.h"
#include "battle/hud/StickerHelper.h"
#include "design/ResourceManager.h"
#include "dialogs/DialogController.h"
#include "dialogs/DialogQueueManagerController.h"
#include "engine/core/Text.h"
#include "engine/draw/SkeletonRenderer.h"
#include "engine/scene/Template.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "menu/MenuGUIController.h"
#include "shop/bought/FloatingBoughtItem.h"
#include "shop/page/GoodsView.h"
#include "shop/rules/IAPManagerController.h"

REGISTER_COMPONENT(ShopRoyalChestItemSlot);
REGISTER_COMPONENT(ShopPremiumTradingItemSlot);
REGISTER_COMPONENT(ShopPremiumItemSlot);
REGISTER_COMPONENT(ShopStickerSlot);

// ---- chests ----

void ShopRoyalChestItemSlot::Refresh(bool) {
    GoodsView& view = *Get<GoodsView>();
    // No amount is set for a chest, and only the royal one gets the highlight.
    view.Show(Item.Name, ResourceManager::GetChestIconFromAtlas(Item.ChestTypeId),
              Item.ShopItemID == userdata::ROYAL_CHEST);
    view.CostTxt->ShowGems(Item.Price);
}

void ShopRoyalChestItemSlot::OnTriggerEvent() {
    // A tap is dropped while the dialog queue is busy, before the sound, so the player hears no
    // click for a dialog that does not open.
    if (!DialogQueueManagerController::IsFree()) return;
    AudioController::Instance->PlayButtonSound();
    DialogController::Instance->Show(Purchase{Item, Item.RewardItems});
}

// ---- coins ----

void ShopPremiumTradingItemSlot::Refresh(bool) {
    Get<GoodsView>()->ShowTrade(Item);
}

void ShopPremiumTradingItemSlot::OnTriggerEvent() {
    DialogController& dialogs = *DialogController::Instance;
    if (!DialogQueueManagerController::IsFree()) return;
    // Noted only after the queue has been found free, so that a dropped tap does not move the
    // position, and before Show, so that the dialog can use it.
    dialogs.SelectedPackPosition = transform().Position().xy();
    AudioController::Instance->PlayButtonSound();
    dialogs.Show(Purchase{Item});
}

// ---- gems ----

void ShopPremiumItemSlot::Describe(Fields& f) {
    // The base binds OnTriggerEvent. Without this call a tap on the slot would reach nothing.
    GoodsSlotOf::Describe(f);
    f("glitter", glitter_, Needed);
    f("sackGlitter", sackGlitter_, Needed);
}

void ShopPremiumItemSlot::Refresh(bool) {
    GoodsView& view = *Get<GoodsView>();
    // The ids of the gem packs have to run upwards from HANDFUL_OF_GEMS without a gap: the one
    // three above it is size 3, drawn as "shop_gem_4".
    view.ShowHeap(Item.Name, "shop_gem_", Item.ShopItemID - userdata::HANDFUL_OF_GEMS, Item.Value);
    view.CostTxt->ShowText(IAPManagerController::PriceText(Item.IDInStore, Item.Price));
    const bool isSack = Item.ShopItemID == userdata::SACK_OF_GEMS;
    // Exactly one of the two glitters is on, and both are set so that a slot given another record
    // changes over.
    glitter_->SetActive(!isSack);
    sackGlitter_->SetActive(isSack);
}

void ShopPremiumItemSlot::OnTriggerEvent() {
    Log::Info("<>=+### Buy Premium Pack: " + std::to_string(Item.Value));
    AudioController::Instance->PlayButtonSound();
    IAPManagerController::Instance->selectedPackPosition = transform().Position().xy();
    IAPManagerController::Instance->BuyProduct(Item.IDInStore);
}

// ---- stickers ----

void ShopStickerSlot::Describe(Fields& f) {
    f("IconImg", IconImg, Needed);
    f("NameTxt", NameTxt, Needed);
    f("PriceTxt", PriceTxt, Needed);
    f("OwnedPnl", OwnedPnl, Needed);
    f("BottomPnl", BottomPnl, Needed);
    f("MainBtn", MainBtn, Needed);
    f("floatingIcon", floatingIcon_, Needed);
    f.Operation("OnTouchEvent", [this] { OnTouchEvent(); });
}

void ShopStickerSlot::Refresh(bool) {
    NameTxt->SetText(Text::Upper(Item.Name));
    PriceTxt->ShowText(IAPManagerController::PriceText(Item.IDInStore, Item.Price));
    StickerHelper::ShowStill(*IconImg, StickerHelper::GetDefaultSticker(Item.StickerSetID));
    // Passes the present state back in, so a refresh does not offer an owned set for sale again.
    ShowOwned(IsOutOfStock_);
}

// The one place that sets the flag, so IsOutOfStock, the two panels and the button always agree.
void ShopStickerSlot::ShowOwned(bool isOwned) {
    IsOutOfStock_ = isOwned;
    OwnedPnl->SetActive(isOwned);
    BottomPnl->SetActive(!isOwned);
    MainBtn->SetInteractable(!isOwned);
}

void ShopStickerSlot::OnTouchEvent() {
    AudioController::Instance->PlayButtonSound();
    IAPManagerController::Instance->BuyProduct(Item.IDInStore);
}

void ShopStickerSlot::OnConfirmBuyItem() {
    // Comes before the early return: the set shows as owned even when the sound and the floating
    // icon are left out.
    ShowOwned(true);
    if (!MenuGUI().CheckActiveTab(TAB_GUI::SHOP) || !IsActive()) return;  // it has come late
    AudioController::Instance->PlaySound(AudioClipDefines::Instance->EFECT_TAP_ON_BUTTON_SHOP_BUY, 1);
    const Ref<FloatingBoughtItem> icon = Instantiate(floatingIcon_)->Get<FloatingBoughtItem>();
    // The floating copy starts from the slot icon's rectangle and plays the same default sticker
    // that Refresh shows still.
    StickerHelper::Play(icon->AssignSkeleton(*IconImg->Get<UiRect>()),
                        StickerHelper::GetDefaultSticker(Item.StickerSetID));
    icon->StartAnimation();
    MenuGUI().RefreshTopGUI();
}

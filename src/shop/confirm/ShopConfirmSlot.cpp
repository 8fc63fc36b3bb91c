/*
 * Finds the parts that the slots share, lets a press through to OnConfirmBuyItem, and offers the
 * endings for it: sold, refused or gone. Whether OwnedPnl is active is itself the record of the
 * sale: ShowOwned writes it and IsSold reads it.
 */
#include "shop/confirm/ShopConfirmSlot.h"

#include "app/audio/AudioController.h"
#include "app/widgets/PriceButton.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "foundation/LocalizeService.h"
#include "foundation/NativeDialog.h"
#include "menu/MenuGUIController.h"

void ShopConfirmSlot::Created() {
    VellGameObject::Created();
    NameTxt = object().Find("Title/Caption")->Get<Label>();
    BottomPnl = object().FindBelow("BottomPnl");
    OwnedPnl = object().FindBelow("OwnedPnl");
    PurchaseTxt = OwnedPnl->FindBelow("Caption")->Get<Label>();
    // The price button must stay the first child of BottomPnl, as it is found by position and not
    // by name.
    MainBtn = BottomPnl->Child(0)->Get<PriceButton>();
    MainBtn->Get<Button>()->clicked.Add(this, &ShopConfirmSlot::OnTouchEvent);
}

void ShopConfirmSlot::OnTouchEvent() {
    if (IsSold()) return;
    if (DialogController::Instance->CheckIDialogActive(DIALOG_MENU_GUI::CONFIRM_BUY_SHOP_ITEM_DIALOG))
        OnConfirmBuyItem();
}

void ShopConfirmSlot::ShowOwned(bool isOwned) {
    OwnedPnl->SetActive(isOwned);
    BottomPnl->SetActive(!isOwned);
}

void ShopConfirmSlot::ShowSold() {
    AudioController::Instance->PlaySound(AudioClipDefines::Instance->EFECT_TAP_ON_BUTTON_SHOP_BUY, 1);
    ShowOwned(true);
    Tween::Scale(OwnedPnl, 1, 0.25f).From(1.6f).Ease(Ease::OutBack);
    MenuGUI().RefreshTopGUI();
    // BuyCallback is emptied before the call, so a callback that leads back here cannot run a
    // second time.
    if (const Callback callback = std::exchange(BuyCallback, {})) callback();
}

void ShopConfirmSlot::Refuse(Shortage currency) {
    AudioController::Instance->PlayButtonSound();
    DialogController::Instance->ShowNotEnoughNotify(currency);
}

void ShopConfirmSlot::CloseAsGone() {
    AudioController::Instance->PlayButtonSound();
    NativeDialog::Toast(LocalizeService::Instance->GetText("shop_offer_over"));
    DialogController::Instance->HideDialog({}, true);
}

// What all slots of the confirm dialog share: a title, a buy button, and the stamp that takes its place.
// Their templates extend "ConfirmSlot"; ConfirmBuyShopItemDialog::AssignData has a case for each.
//
//     void Mine::OnConfirmBuyItem() {
//         if (!MyRules::Buy(Item)) return Refuse(Shortage::GEM);
//         ShowSold();
//     }
#pragma once

#include "dialogs/DialogController.h"

class Label;
class PriceButton;

class ShopConfirmSlot : public VellGameObject {
public:
    using Callback = std::function<void()>;
    using Shortage = DialogNavigationEnum;

    Ref<PriceButton> MainBtn;

    void Created() override;  // finds the parts that the template "ConfirmSlot" brings
    void OnTouchEvent();      // the buy button: does nothing once sold, or while the dialog is not in front
    bool IsSold() const { return OwnedPnl->IsActiveSelf(); }

protected:
    virtual void OnConfirmBuyItem() = 0;

    void ShowOwned(bool isOwned);    // the stamp, or the button
    void ShowSold();                 // the sound, the stamp, the purses, and BuyCallback, once
    void Refuse(Shortage currency);  // the notice; BuyCallback stays for a second try
    void CloseAsGone();              // the thing is no longer on sale: says so

    Ref<Label> NameTxt, PurchaseTxt;  // the title; the stamp's word
    Ref<Object> BottomPnl, OwnedPnl;
    Callback BuyCallback;
};

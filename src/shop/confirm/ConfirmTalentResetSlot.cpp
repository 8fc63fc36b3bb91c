#include "shop/confirm/ConfirmTalentResetSlot.h"

#include "app/widgets/CardView.h"
#include "app/widgets/PriceButton.h"
#include "cards/rules/TalentChoice.h"

REGISTER_COMPONENT(ConfirmTalentResetSlot);

void ConfirmTalentResetSlot::Describe(Fields& f) {
    f("card", card_, Needed);
}

void ConfirmTalentResetSlot::Initialize(const TalentReset& reset, const Callback& callback) {
    BuyCallback = callback;
    card_->Show(reset.card);
    MainBtn->ShowGems(reset.price);
}

void ConfirmTalentResetSlot::OnConfirmBuyItem() {
    if (TalentChoice::Reset(card_->Card()) != CardPurchase::Done) return Refuse(Shortage::GEM);
    ShowSold();
    DialogController::Instance->HideDialog({}, true);
}

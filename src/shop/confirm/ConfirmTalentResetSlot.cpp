/*
 * Passes the shown card and the price on the button to the talent rules, and closes the dialog
 * when they answer that it is done or that the price has changed.
 */
#include "shop/confirm/ConfirmTalentResetSlot.h"

#include "app/widgets/CardView.h"
#include "app/widgets/PriceButton.h"
#include "cards/detail/CharacterDetailDialogController.h"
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
    const Payment payment = TalentChoice::Reset(card_->Card(), MainBtn->Price());
    // Any other answer leaves the dialog open. Repriced gets past this line too, but without the
    // stamp, and BuyCallback is not run because ShowSold is what runs it.
    if (payment != Payment::Done && payment != Payment::Repriced) return Refuse(Shortage::GEM);
    if (payment == Payment::Done) ShowSold();
    DialogController& dialogs = *DialogController::Instance;
    dialogs.HideDialog({}, true);
    if (payment == Payment::Repriced)
        dialogs.GetDialog<CharacterDetailDialogController>(DIALOG_MENU_GUI::DETAIL_INFO_DIALOG)->ShowNewPrices();
}

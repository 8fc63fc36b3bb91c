/*
 * Offers a whole talent tree in two separate pieces: a button in one of three states, and a dialog
 * that asks before buying. The button passes its price and its list of entries to the talent
 * panel, which does the paying. The dialog knows nothing of the panel and runs the callback that
 * came with its tree.
 */
#include "cards/detail/TalentTreeOffer.h"

#include "cards/detail/TalentDetailGUIController.h"
#include "dialogs/DialogController.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

REGISTER_COMPONENT(TalentBranchGUIButton);
REGISTER_COMPONENT(ConfirmUnlockTalentTreeDialog);

using enum TALENT_BRANCH_BUTTON_STATE;

void TalentBranchGUIButton::Describe(Fields& f) {
    f("TalentBranches", TalentBranches, Needed);
    f("GUIButton", GUIButton, Needed);
    f("BgImg", BgImg, Needed);
    f("SelectedImg", SelectedImg, Needed);
    f("BuyImg", BuyImg, Needed);
    f("PriceTxt", PriceTxt, Needed);
    f("NormalSprite", NormalSprite, Needed);
    f("SelectedSprite", SelectedSprite, Needed);
    f("DisableSprite", DisableSprite, Needed);
    f.Operation("OnBuyNewTreeTalent", [this] { OnBuyNewTreeTalent(); });
}

void TalentBranchGUIButton::Initialize(TalentDetailGUIController& talentGUIController) {
    TalentGUIController_ = &talentGUIController;
}

void TalentBranchGUIButton::SetState(TALENT_BRANCH_BUTTON_STATE state) {
    State_ = state;
    RefreshButton();
}

void TalentBranchGUIButton::RefreshButton() {
    // A locked button stays tappable, because that tap is what buys the tree.
    GUIButton->SetInteractable(State_ != SELECTED);
    BgImg->SetSprite(State_ == NORMAL ? NormalSprite : State_ == SELECTED ? SelectedSprite : DisableSprite);
    BuyImg->SetActive(State_ == LOCKED);
    SelectedImg->SetActive(State_ == SELECTED);
    // The price is written only while locked, so AssignData has to come before SetState(LOCKED),
    // or RefreshButton be called again.
    if (State_ == LOCKED) PriceTxt->SetText(std::to_string(Price_));
}

void TalentBranchGUIButton::OnBuyNewTreeTalent() {
    TalentBranchIndices tree{};
    // Bounded by the shorter of the two: surplus numbers in the list are left out, and with a list
    // of two the entries from the third on stay 0.
    std::copy_n(TalentBranches.begin(), std::min(TalentBranches.size(), tree.size()), tree.begin());
    TalentGUIController_->OnUnlockNewTalentTree(Price_, tree);
}

// ---- the question ----

void ConfirmUnlockTalentTreeDialog::Describe(Fields& f) {
    IDialogGUIPanel::Describe(f);
    f("TalentTreeIconImg", TalentTreeIconImg, Needed);
    f("BtnPriceTxt", BtnPriceTxt, Needed);
    f.Operation("OnBtnBuyTouch", [this] { OnBtnBuyTouch(); });
    f.Operation("OnBtnCancelTouch", [this] { OnBtnCancelTouch(); });
}

void ConfirmUnlockTalentTreeDialog::Assign(const TalentTree& tree) {
    TalentTreeIconImg->SetSprite(tree.picture);
    TalentTreeIconImg->SetNativeSize();
    BtnPriceTxt->SetText(std::to_string(tree.price));
    BoughtCallback_ = tree.buy;
}

void ConfirmUnlockTalentTreeDialog::HideDialog(const Callback& callback, bool isAnim) {
    IDialogGUIPanel::HideDialog(callback, isAnim);
    // Dropped on any way of closing, so a closed dialog keeps nothing that could still buy.
    BoughtCallback_ = nullptr;
}

void ConfirmUnlockTalentTreeDialog::OnBtnBuyTouch() {
    // Taken out before it runs, so a second tap while the dialog closes buys nothing. The local
    // copy also stays alive if the callback itself closes the dialogs and so clears the field.
    if (const Callback buy = std::exchange(BoughtCallback_, nullptr)) buy();
    OnBtnCancelTouch();
}

void ConfirmUnlockTalentTreeDialog::OnBtnCancelTouch() {
    DialogController::Instance->HideDialog({}, true);
}

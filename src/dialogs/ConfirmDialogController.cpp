/*
 * Asks the player to confirm one of several things, chosen by the question's navigation: going to
 * the shop for gems or coins, or starting a battle with full chests. Assign fills in the texts,
 * icons and size; PrepareShowDialog resets what the last closing left behind, and ShowDialog lets
 * the panel grow. Both ways of closing shrink it again, and isAnswered_ keeps a press during that
 * time from counting twice.
 */
#include "dialogs/ConfirmDialogController.h"

#include "app/audio/AudioController.h"
#include "dialogs/DialogController.h"
#include "foundation/LocalizeService.h"
#include "menu/MenuGUIController.h"

REGISTER_COMPONENT(ConfirmDialogController);

using Navigation = DialogNavigationEnum;

void ConfirmDialogController::Describe(Fields& f) {
    IDialogGUIPanel::Describe(f);
    f("TitleTxt", TitleTxt, Needed);
    f("NotEnoughResoucesTxt", NotEnoughResoucesTxt, Needed);
    f("DetailTxt", DetailTxt, Needed);
    f("gemIcon", gemIcon, Needed);
    f("coinIcon", coinIcon, Needed);
    f("chestIcon", chestIcon_, Needed);
    f.Operation("OnBtnYes", [this] {
        AudioController::Instance->PlayButtonSound();
        OnBtnYes();
    });
    // The No button goes through DialogController, not straight to this class's OnBtnNo.
    f.Operation("OnBtnNo", [] { DialogController::Instance->OnTouchBlackScreenExit(); });
}

void ConfirmDialogController::Created() {
    IDialogGUIPanel::Created();
    // Read before any Assign can resize the panel; later the size might be that of an earlier
    // question.
    usualSize_ = C_RectTransform->SizeDelta();
}

void ConfirmDialogController::Assign(const Question& question) {
    navigation_ = question.navigation;
    const bool isBattle = navigation_ == Navigation::START_BATTLE_FULL_CHEST;
    const LocalizeService& texts = *LocalizeService::Instance;
    TitleTxt->SetText(isBattle ? question.title : texts.GetText("warning_title_2"));
    DetailTxt->SetText(question.detail);
    DetailTxt->object().SetActive(isBattle);
    NotEnoughResoucesTxt->SetText(texts.GetText("WARNING_BUY_MORE_GEM_COIN"));
    NotEnoughResoucesTxt->object().SetActive(!isBattle);
    gemIcon->SetActive(navigation_ == Navigation::GEM);
    coinIcon->SetActive(navigation_ == Navigation::COIN);
    chestIcon_->SetActive(isBattle);
    // A question without a size returns to the usual one, so a special size doesn't carry over to
    // the next question.
    const Vec2 size = question.size.value_or(usualSize_);
    ResizeDialog(size.x, size.y);
}

void ConfirmDialogController::PrepareShowDialog() {
    // Without this reset, a dialog shown a second time would ignore both answers.
    isAnswered_ = false;
    Tween::DropAll(transform());
    // Shrink ends at scale 0, so a reused panel would otherwise stay invisible when shown without
    // the growing tween.
    transform().SetLocalScale({1, 1, 1});
}

void ConfirmDialogController::ShowDialog(const Callback& callback, bool isAnim) {
    IDialogGUIPanel::ShowDialog(callback, isAnim);
    Tween::Scale(&object(), 1, 0.15f).From(0).Delay(0.05f).Ease(Ease::OutBack);
}

void ConfirmDialogController::HideDialog(const Callback& callback, bool isAnim) {
    isAnswered_ = true;
    const Tween shrinking = Shrink();
    // Jumps to the end of the shrinking when no animation is wanted.
    if (!isAnim) shrinking.Complete();
    IDialogGUIPanel::HideDialog(callback, isAnim);
}

Tween ConfirmDialogController::Shrink() {
    // Drops the growing tween first, so that two tweens don't pull the scale in opposite
    // directions.
    Tween::DropAll(transform());
    return Tween::Scale(&object(), 0, 0.2f).Ease(Ease::InQuart);
}

void ConfirmDialogController::OnBtnYes() {
    if (isAnswered_) return;
    MenuGUI().HideAllDialog(true);
    if (navigation_ == Navigation::GEM) return MenuGUI().ShowInShop(MenuGUIController::Currency::Gems);
    if (navigation_ == Navigation::COIN) return MenuGUI().ShowInShop(MenuGUIController::Currency::Coins);
    DialogController::Instance->BattleConfirmed();
}

void ConfirmDialogController::OnBtnNo() {
    // Sets the flag and tests its old value in one step, so only the first press starts the
    // shrinking.
    if (std::exchange(isAnswered_, true)) return;
    Shrink().Then([this] {
        // The dialog may have been closed by other means during the 0.2 seconds of shrinking, so
        // it is hidden only if still active.
        if (DialogController::Instance->CheckIDialogActive(DialogID)) MenuGUI().HideDialog(false);
    });
}

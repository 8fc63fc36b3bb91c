/*
 * Runs the buttons of a replay by means of two flags and a speed. The handlers change these and
 * call ShowButtons, which derives the time scale and the visible buttons from them. Closing asks
 * first while the battle is undecided, and leaves at once after that. The back key takes the same
 * paths as the buttons.
 */
#include "battle/hud/GUIButtonReviewController.h"

#include "app/audio/AudioController.h"
#include "battle/client/GameManagerController.h"
#include "battle/hud/GUIController.h"
#include "battle/hud/ReplayBattleController.h"
#include "engine/core/Input.h"
#include "engine/core/World.h"
#include "engine/ui/Pointer.h"

REGISTER_COMPONENT(GUIButtonReviewController);

constexpr float DIALOG_SECONDS = 0.25f;

void GUIButtonReviewController::Describe(Fields& f) {
    f("play", play_, Needed);
    f("pause", pause_, Needed);
    f("speedX1", speedX1_, Needed);
    f("speedX2", speedX2_, Needed);
    f("dialog", dialog_, Needed);
    f("dialogBody", dialogBody_, Needed);
    f.Operation("Play", [this] { OnPlayBtnTouch(); });
    f.Operation("Pause", [this] { OnPauseBtnTouch(); });
    f.Operation("Speed", [this] { OnSpeedBtnTouch(); });
    f.Operation("Close", [this] { OnCloseBtnTouch(); });
    f.Operation("Stay", [this] { OnReviewDialogExitCancelTouch(); });
    f.Operation("Leave", [this] { OnReviewDialogExitOkTouch(); });
}

void GUIButtonReviewController::Start() {
    ShowButtons();
}

static bool IsDecided() {
    return GameManagerController::Instance && Game().IsCompleteBattle();
}

// The battle stands still while it is paused, and while the dialog asks. Its end runs on: that takes the buttons away,
// and nothing would end the pause.
void GUIButtonReviewController::ShowButtons() {
    // Either flag alone stops time. The chosen speed is kept apart from the pause, so a replay
    // paused at double speed goes on at double speed.
    if (!IsDecided()) World::SetTimeScale(isPaused_ || isAsking_ ? 0 : speed_);
    play_->SetActive(isPaused_);
    pause_->SetActive(!isPaused_);
    speedX1_->SetActive(speed_ == 1);
    speedX2_->SetActive(speed_ != 1);
}

void GUIButtonReviewController::OnPlayBtnTouch() {
    AudioController::Instance->PlayButtonSound();
    isPaused_ = false;
    ShowButtons();
}

void GUIButtonReviewController::OnPauseBtnTouch() {
    AudioController::Instance->PlayButtonSound();
    isPaused_ = true;
    ShowButtons();
}

void GUIButtonReviewController::OnSpeedBtnTouch() {
    // The speed cannot be changed during a pause.
    if (isPaused_) return;
    speed_ = speed_ == 1 ? 2 : 1;
    ShowButtons();
}

void GUIButtonReviewController::OnCloseBtnTouch() {
    if (isAsking_) return;
    AudioController::Instance->PlayButtonSound();
    // The flag is set before the early exit below, so a second press finds it and does nothing
    // while the scene is being left.
    isAsking_ = true;
    if (IsDecided()) return ReplayBattleController::Instance->ExitScene();  // the question would hide the result
    ShowButtons();
    dialog_->interactable = dialog_->blocksTouches = true;
    // Time has just been stopped by ShowButtons, so the dialog has to move by unscaled time or it
    // would never appear.
    dialog_->FadeTo(1, DIALOG_SECONDS).Ease(Ease::Linear).Unscaled();
    dialogBody_->transform.SetLocalScale({0, 0, 1});
    Tween::Scale(dialogBody_, 1, DIALOG_SECONDS).Ease(Ease::OutBack).Unscaled();
}

void GUIButtonReviewController::OnReviewDialogExitCancelTouch() {
    AudioController::Instance->PlayButtonSound();
    // The pause flag is left alone: a replay that was paused before the question stays paused
    // after it.
    isAsking_ = false;
    Pointer::TellClosed();
    ShowButtons();
    // Touches pass through from now on, before the fade is over.
    dialog_->interactable = dialog_->blocksTouches = false;
    dialog_->FadeTo(0, DIALOG_SECONDS).Ease(Ease::Linear).Unscaled();
    Tween::Scale(dialogBody_, 0, DIALOG_SECONDS).Ease(Ease::InQuart).Unscaled();
}

void GUIButtonReviewController::OnReviewDialogExitOkTouch() {
    AudioController::Instance->PlayButtonSound();
    // The dialog takes no second answer but still blocks touches, so the buttons behind it stay
    // out of reach while the scene is left.
    dialog_->interactable = false;
    ReplayBattleController::Instance->ExitScene();
}

void GUIButtonReviewController::Update(float) {
    // Other states are left to GUIController, which in turn does nothing on the back key during a
    // replay.
    if (!Input::BackPressed() || GUIController::Instance->GetStateGUI() != StateGUIBattle::REPLAY) return;
    if (isAsking_)
        OnReviewDialogExitCancelTouch();
    else
        OnCloseBtnTouch();
}

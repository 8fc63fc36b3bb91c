/*
 * Slides a menu pop-up in from below while it fades in, and takes it away downwards again. Showing
 * and hiding share one sequence, which each drops before it builds its own, so a half-finished
 * animation does not run on against the next. PrepareShowDialog must come before HideDialog, which
 * hands the menu's blocking panel back in the state found at the start.
 */
#include "dialogs/FreeBaseDialog.h"

#include "foundation/Panels.h"
#include "menu/MenuGUIController.h"

void FreeBaseDialog::Describe(Fields& f) {
    f("DeactivePnl", DeactivePnl);
    f("OriginPosition", OriginPosition);
    f("AnimationOpenSpeed", AnimationOpenSpeed);
}

void FreeBaseDialog::Initialize() {
    CanvasGroupComponent = object().GetOrAdd<Group>();
}

void FreeBaseDialog::PrepareShowDialog() {
    // Read before the panel is taken away, since HideDialog restores this value.
    PreMenuDeactiveDialogActivate_ = MenuGUI().DeActivePnl->IsActiveSelf();
    MenuGUI().DisplayDeActiveDialog(false);
}

void FreeBaseDialog::SetActiveDialogGUI(bool isActive) {
    object().SetActive(true);
    SetLocalY(object(), isActive ? OriginPosition.y : PARKED_Y);
    SetState(isActive ? State::Open : State::Away);
}

void FreeBaseDialog::ShowDialog(const Callback& callback, bool isAnim) {
    ShowSequence_.Drop();
    PrepareShowDialog();
    SetActiveDialogGUI(true);
    CanvasGroupComponent->alpha = 0;
    SetLocalY(object(), SlideStartY(*C_RectTransform));
    ShowSequence_ = Sequence()
                        .Append(CanvasGroupComponent->FadeTo(1, AnimationOpenSpeed).Ease(Ease::Linear))
                        .Join(Tween::LocalMoveY(&object(), 0, 0.98f * AnimationOpenSpeed).Ease(Ease::OutQuart))
                        .Start()
                        .Then(callback);
    if (!isAnim) ShowSequence_.Complete();
    ParkBlocker();
}

void FreeBaseDialog::HideDialog(const Callback& callback, bool isAnim) {
    MenuGUI().DisplayDeActiveDialog(PreMenuDeactiveDialogActivate_);
    ShowSequence_.Drop();
    CanvasGroupComponent->alpha = 1;
    // Both ways of hiding end here; alpha returns to 1 because the fade has left it at 0.
    const auto end = [this, callback] {
        SetActiveDialogGUI(false);
        CanvasGroupComponent->alpha = 1;
        ParkBlocker();
        if (callback) callback();
    };
    if (!isAnim) return end();
    SetState(State::Leaving);
    const float belowY = SlideStartY(*C_RectTransform);
    // One after the other, unlike the joined tweens of showing: at a speed of 0.2 the slide takes
    // 0.196 seconds and the fade another 0.2.
    ShowSequence_ = Sequence()
                        .Append(Tween::LocalMoveY(&object(), belowY, 0.98f * AnimationOpenSpeed).Ease(Ease::InBack))
                        .Append(CanvasGroupComponent->FadeTo(0, AnimationOpenSpeed).Ease(Ease::Linear))
                        .Start()
                        .Then(end);
}

// Within the dialog, so that it stays away when that moves.
void FreeBaseDialog::ParkBlocker() {
    if (DeactivePnl) SetLocalY(DeactivePnl->object(), PARKED_Y);
}

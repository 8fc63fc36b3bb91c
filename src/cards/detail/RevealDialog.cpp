/*
 * Runs the reveal as a chain: a group's entrance ends, OnGroupShown is called, a short wait
 * follows, and NextState brings in the next group or finishes. A tap completes the entrance or
 * cuts the wait short, so it takes the same path as time does. The derived class has to start the
 * chain with state 1.
 */
#include "cards/detail/RevealDialog.h"

#include "engine/core/Object.h"
#include "engine/draw/Group.h"
#include "engine/ui/Pointer.h"

void RevealDialog::Describe(Fields& f) {
    IDialogGUIPanel::Describe(f);
    f("SkipBtn", SkipBtn, Needed);
    f("closeHint", closeHint_, Needed);
    f("animationSpeed", animationSpeed);
    f("WaitToShow", WaitToShow);
    f.Operation("OnTouchSkip", [this] { OnTouchSkip(); });
}

void RevealDialog::PrepareShowDialog() {
    currentState = 0;
    isReadyToSkip_ = false;
    closeHint_->SetActive(false);
}

void RevealDialog::ShowDialog(const Callback& callback, bool isAnim) {
    IDialogGUIPanel::ShowDialog(callback, isAnim);
    SkipBtn->SetActive(true);
}

void RevealDialog::HideDialog(const Callback& callback, bool isAnim) {
    IDialogGUIPanel::HideDialog(callback, isAnim);
    // Dropped, not completed: completion would run the callback and carry the reveal on.
    tween1.Drop();
    StopRoutines(*this);
    SkipBtn->SetActive(false);
}

void RevealDialog::ShowPartlyInfoGroup(int state) {
    currentState = state;
    tween1 = EnterGroup(state).Then([this] {
        OnGroupShown(currentState);
        // A last group without a pause goes straight to Finish.
        if (currentState == groupCount_ && !pausesAfterLast_) return NextState();
        waitShowCoroutine = StartRoutine(*this, WaitShow());
    });
}

Routine RevealDialog::WaitShow() {
    co_await Seconds{WaitToShow};
    NextState();
}

void RevealDialog::NextState() {
    // When a tap comes before the wait is over, the old wait must not call NextState a second
    // time.
    waitShowCoroutine.Stop();
    if (currentState < groupCount_) return ShowPartlyInfoGroup(currentState + 1);
    Finish();
}

void RevealDialog::Finish() {
    isReadyToSkip_ = true;
    Pointer::TellMoving(object(), 0);  // the tap that has skipped the rest may be one of two
    SkipBtn->SetActive(false);
    closeHint_->SetActive(true);
}

void RevealDialog::FadeBonus(const Object& tile) {
    constexpr float READ_SECONDS = 2;
    tile.Find("Bonus")->Get<Group>()->FadeTo(0, 0.4f).Delay(READ_SECONDS).Of(*this);
}

void RevealDialog::OnTouchSkip() {
    if (tween1.IsRunning())
        tween1.Complete();
    else if (waitShowCoroutine.IsRunning())
        NextState();
}

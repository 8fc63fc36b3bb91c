/*
 * Runs the login calendar dialog: it builds the day slots, lets today's reward be claimed, and
 * counts down to the next one. LoginCalendar holds the rules, and this code asks it again whenever
 * the display has to change. While a reward is available the claim button shows; otherwise the
 * back button shows and a routine writes the remaining time into today's slot. When that routine
 * sees the next reward become available, it switches the dialog back to claiming.
 */
#include "quests/calendar/DailyRewardDialogController.h"

#include "app/audio/AudioController.h"
#include "design/Quests.h"
#include "engine/scene/Template.h"
#include "foundation/Panels.h"
#include "foundation/TimeService.h"
#include "menu/MenuController.h"
#include "menu/MenuGUIController.h"
#include "profile/Player.h"
#include "profile/ProfileTimers.h"
#include "quests/calendar/DailyRewardDialogSlot.h"
#include "quests/rules/LoginCalendar.h"

REGISTER_COMPONENT(DailyRewardDialogController);

void DailyRewardDialogController::Describe(Fields& f) {
    IDialogGUIPanel::Describe(f);
    f("ClaimBtn", ClaimBtn, Needed);
    f("BackBtn", BackBtn, Needed);
    f("RewardGroup", RewardGroup, Needed);
    f("closeButton", closeButton_, Needed);
    f("slot", slot_, Needed);
    f.Operation("OnTrigger", [this] { OnTrigger(); });
}

void DailyRewardDialogController::Assign(const Calendar& calendar) {
    closeButton_->SetActive(!calendar.isHideCloseBtn);
    // The list is emptied before the old slots are destroyed, so RewardSlots_ never holds a
    // destroyed one.
    for (const Ref<DailyRewardDialogSlot>& slot : std::exchange(RewardSlots_, {})) slot->object().Destroy();
    for (const design::Daily_Reward& day : DesignHelper::GetDesignAllDailyReward()) {
        RewardSlots_.push_back(Instantiate(slot_, RewardGroup)->Get<DailyRewardDialogSlot>());
        RewardSlots_.back()->Initialize(int(RewardSlots_.size()) - 1, day);
    }
    RefreshSlots();
    LoginCalendar::IsAvailable() ? DisplayClaimState(false) : DisplayCloseState(false);
    // Enabled also calls this, but with no slots yet it does nothing, so the countdown has to be
    // started here once they exist.
    RefreshTime();
}

void DailyRewardDialogController::HideDialog(const Callback& callback, bool isAnim) {
    IDialogGUIPanel::HideDialog(callback, isAnim);
    if (!closeButton_->IsActiveSelf()) LoginCalendar::EndTurn();  // it had opened by itself
    countdown_.Stop();
}

bool DailyRewardDialogController::IsReadyToSkip() const {
    return closeButton_->IsActiveSelf() || !LoginCalendar::IsAvailable();
}

void DailyRewardDialogController::OnTrigger() {
    // Read before the claim, so the effect plays on the slot that was claimed even if the index
    // moves on.
    const int today = LoginCalendar::TodayIndex();
    if (!LoginCalendar::Claim(today)) return;
    AudioController::Instance->PlaySound(AudioClipDefines::Instance->EFFECT_COLLECT_ACHIEVEMENT, 0.5f);
    MenuGUI().RefreshTopGUI();
    RefreshSlots();
    RewardSlots_.at(size_t(today))->ShowEarningRewardEffect();
    DisplayCloseState(true);
    RefreshTime();
    MenuController::Instance->DailyCountdownManager_GO->StartCountDown();
}

void DailyRewardDialogController::RefreshSlots() {
    for (const Ref<DailyRewardDialogSlot>& slot : RewardSlots_) slot->RefreshSlot();
}

void DailyRewardDialogController::RefreshTime() {
    countdown_.Stop();
    // Stopping first keeps a single countdown alive, however often the dialog is enabled or
    // refreshed.
    if (RewardSlots_.empty() || !object().IsActive() || LoginCalendar::IsAvailable()) return;
    countdown_ = StartRoutine(*this, UpdateTime());
}

Routine DailyRewardDialogController::UpdateTime() {
    while (!LoginCalendar::IsAvailable()) {
        const int due = Player().dailydatedaybegintimedata();
        RewardSlots_.at(size_t(LoginCalendar::TodayIndex()))
            ->UpdateCountDownText(TimeService::TimeDurationToString(-TimeService::GetTotalSecondsFromNow(due)));
        co_await Seconds{1};
    }
    // Also takes the countdown text off the slot and brings its day number back.
    RefreshSlots();
    DisplayClaimState(true);
}

void DailyRewardDialogController::SwapButtons(Ref<Group> shown, Ref<Group> hidden, bool isAnim) {
    for (const Ref<Group>& button : {shown, hidden}) {
        // Earlier fades go first; otherwise the end of an old fade-in could make a button
        // touchable that is now being hidden.
        Tween::DropAll(*button);
        SetTouchable(*button, false);
    }
    const Tween out = hidden->FadeTo(0, 0.3f).From(1).Ease(Ease::Linear);
    const Tween in = shown->FadeTo(1, 0.3f).From(0).Ease(Ease::Linear).Then([shown] { SetTouchable(*shown, true); });
    if (isAnim) return;
    // Without animation both fades jump to their ends, which is also what makes the shown button
    // touchable.
    out.Complete();
    in.Complete();
}

// The login calendar: a slot for each day, made when it is shown. The menu opens it once a day.
#pragma once

#include "dialogs/DialogContents.h"
#include "engine/core/Routine.h"

class DailyRewardDialogSlot;

class DailyRewardDialogController : public DialogOf<Calendar> {
public:
    void Describe(Fields& f) override;
    void Assign(const Calendar& calendar) override;
    void Enabled() override { RefreshTime(); }
    void HideDialog(const Callback& callback, bool isAnim) override;
    bool IsReadyToSkip() const override;  // not past a reward, when the calendar has opened by itself

    void OnTrigger();  // claims today's reward

private:
    void RefreshTime();
    Routine UpdateTime();
    void RefreshSlots();
    void DisplayClaimState(bool isAnim) { SwapButtons(ClaimBtn, BackBtn, isAnim); }
    void DisplayCloseState(bool isAnim) { SwapButtons(BackBtn, ClaimBtn, isAnim); }
    void SwapButtons(Ref<Group> shown, Ref<Group> hidden, bool isAnim);

    Ref<Group> ClaimBtn, BackBtn;
    Ref<Object> RewardGroup, closeButton_;
    const Template* slot_ = nullptr;
    std::vector<Ref<DailyRewardDialogSlot>> RewardSlots_;  // by day
    RoutineHandle countdown_;
};

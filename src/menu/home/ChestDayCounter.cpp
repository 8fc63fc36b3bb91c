/*
 * One refresh writes both the number of chests left today and, at zero, the time until the new
 * day. It runs when the clock reports a renewed chest, when a won chest is shown, and in every
 * frame while the waiting panel is up. The explanation is a separate group that fades in and out
 * over a mask.
 */
#include "menu/home/ChestDayCounter.h"

#include "engine/draw/Group.h"
#include "engine/ui/Label.h"
#include "foundation/GameSetting.h"
#include "foundation/OutOf.h"
#include "foundation/TimeService.h"
#include "menu/rules/DailyChests.h"
#include "profile/ProfileTimers.h"

REGISTER_COMPONENT(ChestDayCounter);

void ChestDayCounter::Describe(Fields& f) {
    f("BattleNotifyChestTxt", BattleNotifyChestTxt, Needed);
    f("BattleNotifyChestContentCanvasGroup", BattleNotifyChestContentCanvasGroup, Needed);
    f("InvisibleMaskObject", InvisibleMaskObject, Needed);
    f("TimeWatingPnl", TimeWatingPnl, Needed);
    f("TimeWatingTxt", TimeWatingTxt, Needed);
    f.Operation("OnButtonBattleChestMoreInfo", [this] { OnButtonBattleChestMoreInfo(); });
    f.Operation("OnExitPopup", [this] { OnExitPopup(); });
}

void ChestDayCounter::Initialize(BreakWallChestCountdownManager& clock) {
    clock.ChestRenewed.Add(this, &ChestDayCounter::RefreshBattleChestInfo);
}

void ChestDayCounter::Update(float) {
    // The panel doubles as the state: a refresh that finds chests again hides it and so ends the
    // refresh in every frame.
    if (TimeWatingPnl->IsActiveSelf()) RefreshBattleChestInfo();
}

void ChestDayCounter::RefreshBattleChestInfo() {
    const int left = WinningChestDay::ChestsLeft();
    // Pads 1 to 9 to two digits, so 3 reads "03", while 0 stays "0".
    const std::string number = (left > 0 && left < 10 ? "0" : "") + std::to_string(left);
    BattleNotifyChestTxt->SetText(OutOf("<color=#74CDF9FF>" + number + "</color>",
                                        std::to_string(GAME_SETTING::MAX_WINNING_CHEST_REWARD_PER_DAY)));
    TimeWatingPnl->SetActive(left == 0);
    if (left == 0) TimeWatingTxt->SetText(TimeService::HoursDurationToString(WinningChestDay::SecondsToNewDay()));
}

void ChestDayCounter::FadePopup(bool isShown) {
    Tween::DropAll(*BattleNotifyChestContentCanvasGroup);
    BattleNotifyChestContentCanvasGroup->FadeTo(isShown ? 1 : 0, 0.25f).Ease(Ease::OutQuart);
    InvisibleMaskObject->SetActive(isShown);
}

void ChestDayCounter::HidePopup() {
    OnExitPopup();
    // Jumps to the end of the fade just started.
    Tween::CompleteAll(*BattleNotifyChestContentCanvasGroup);
}

/*
 * Steps through the cycle of winning chests by hand and shows where the player stands in it. The
 * two draw buttons let the profile decide on a chest first and then place it; the others set the
 * cycle, the count or the day's tally directly. The count and the cycle belong together, because a
 * count that reaches the cycle's length opens the next cycle.
 */
#include "debug/cheats/CheatDialogController.h"
#include "debug/rules/CheatedProfile.h"
#include "foundation/GameSetting.h"
#include "menu/MenuGUIController.h"
#include "menu/home/StartBattleTabGUINew.h"
#include "menu/rules/Payout.h"

using cheats::File, cheats::Profile;

REGISTER_COMPONENT(GameWinningChestCheatSlotController);

namespace {

void PlaceDrawnChest() {
    // A negative slot means that no chest was placed, so the home tab is left alone.
    if (const int slot = Payout::PlaceChest(); slot >= 0) StartBattleTabGUINew::Instance->ShowWonChest(slot);
}

void OnButtonNextChest() {
    Profile().CheckWinningChestReward();
    PlaceDrawnChest();
}

void OnButtonGetChest() {
    Profile().CheckWinningChestRewardNotCount();
    PlaceDrawnChest();
}

void OnButtonResetCycle() {
    Profile().ResetCurrentWinningChestCycle();
}

void BeginNextCycle() {
    // Alternates between two cycles: 0 becomes 1, and 1 or anything above it goes back to 0.
    cheats::SetChestCycle(File().currentwinningchestcycleid() >= 1 ? 0 : File().currentwinningchestcycleid() + 1);
}

void OnButtonAddCycle() {
    BeginNextCycle();
    // Runs after the cycle has changed, so the count is held to the length now in force: a count
    // of 9 in a cycle of 6 becomes 6.
    cheats::SetChestCount(std::min(File().currentwinningchestcount(), File().currentmaxwinningchestincycle()));
    Profile().SavePlayerData(true, true);
}

void OnButtonResetDay() {
    cheats::ForgetChestsOfDay();
    Profile().SavePlayerData(true, true);
}

void OnBtnResetCurrentCount() {
    cheats::SetChestCount(0);
    Profile().SavePlayerData(true, true);
}

void SetCount(int count) {
    cheats::SetChestCount(count);
    MenuGUI().RefreshTopGUI();
}

void OnButtonAddCount() {
    const int count = File().currentwinningchestcount() + 1;
    // Decided before BeginNextCycle, against the length of the cycle being left. With a length of
    // 10, a count of 8 becomes 9, while 9 would reach 10 and so starts the next cycle at 0.
    const bool isCycleOver = count >= File().currentmaxwinningchestincycle();
    if (isCycleOver) BeginNextCycle();
    SetCount(isCycleOver ? 0 : count);
}

void OnButtonReduceCount() {
    // Stops at 0 and does not step back into the previous cycle.
    SetCount(std::max(0, File().currentwinningchestcount() - 1));
}

}  // namespace

void GameWinningChestCheatSlotController::Created() {
    CheatPanel::Created();
    AddHeading("Winning chests");
    AddRow("Draw a chest",
           {Cheat("Counted", "Counted", OnButtonNextChest), Cheat("Uncounted", "Uncounted", OnButtonGetChest)});
    CycleIdTxt = AddRow("Cycle", {Cheat("Reset", "Reset", OnButtonResetCycle), Cheat("More", "+", OnButtonAddCycle)});
    MaxCountInCycleTxt = AddRow("Its length");
    CurrentCountTxt = AddRow("Count", {Cheat("Reset", "Reset", OnBtnResetCurrentCount),
                                       Cheat("Less", "-", OnButtonReduceCount), Cheat("More", "+", OnButtonAddCount)});
    CountThisDayTxt = AddRow("Today", {Cheat("Reset", "Reset", OnButtonResetDay)});
    MaxCountPerDayTxt = AddRow("A day at most");
}

void GameWinningChestCheatSlotController::Refresh() {
    CycleIdTxt->SetText(std::to_string(File().currentwinningchestcycleid()));
    MaxCountInCycleTxt->SetText(std::to_string(File().currentmaxwinningchestincycle()));
    CurrentCountTxt->SetText(std::to_string(File().currentwinningchestcount()));
    CountThisDayTxt->SetText(std::to_string(File().currentwinningchestrewardthisday()));
    MaxCountPerDayTxt->SetText(std::to_string(GAME_SETTING::MAX_WINNING_CHEST_REWARD_PER_DAY));
}

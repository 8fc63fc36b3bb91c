/*
 * Collects rewards that the profile already holds ready: chests, quest points and achievement
 * gems. An errand first asks the game's own state whether there is something to collect, and
 * returns false before touching the screen if not. Otherwise it notes a figure, touches its way to
 * the button and waits until the profile has moved past that figure. The figure therefore has to
 * be read before the touch that pays out.
 */
#include "menu/chests/WinningChestController.h"
#include "menu/chests/WinningChestSlotController.h"
#include "menu/home/StartBattleTabGUINew.h"
#include "menu/rules/DailyChests.h"
#include "profile/PlayerData.h"
#include "quests/rules/AchievementManagerController.h"
#include "quests/rules/DailyQuestController.h"
#include "robot/Errands.h"

namespace Errands {

// The first match in list order wins. Null means that no slot is in that state, so callers test
// the result before using it.
static Ref<WinningChestSlotController> ChestThatIs(WinningChestSlotState state) {
    for (const auto& slot : StartBattleTabGUINew::Instance->WinningChestGUIController->WinningChestItemList)
        if (slot->State() == state) return slot;
    return nullptr;
}

// Every chest holds coins.
static void TouchForCoins(Driver& game, const std::string& target) {
    // Only a gain is asked for, not an amount: from 100 coins, 101 is enough.
    const int coins = Player().coin();
    Touch(game, target);
    Expect(game, "the coins of " + target, [&] { return Player().coin() > coins; });
}

bool OpenChest(Driver& game, Random&) {
    const auto slot = ChestThatIs(WinningChestSlotState::READY);
    if (slot) TouchForCoins(game, slot->object().Name());
    return bool(slot);
}

bool HurryChest(Driver& game, Random&) {
    const auto slot = ChestThatIs(WinningChestSlotState::COUNT_DOWN);
    // A price equal to the purse is still affordable: 12 gems pay for 12.
    if (!slot || slot->Chest().Price() > Player().money()) return false;
    Touch(game, slot->object().Name());
    // The coins are counted from here, after the slot has been touched, so only the purchase
    // itself can meet the expectation.
    TouchForCoins(game, "Footer/Buy");
    return true;
}

bool OpenStarChest(Driver& game, Random&) {
    if (!StarChest::IsFull() || StarChest::IsUsedUp()) return false;
    TouchForCoins(game, "StarChest");
    return true;
}

bool ClaimQuest(Driver& game, Random&) {
    using Quests = DailyQuestController;
    if (std::ranges::count(Player().currentdailyquestitemdata(), Quests::Quest::FINISH, &Quests::Quest::state) == 0)
        return false;
    const int points = Quests::ActPoints();
    Touch(game, "DailyQuestBtn");
    Touch(game, "DailyQuestPanel/Claim");
    Expect(game, "the quest's points", [&] { return Quests::ActPoints() > points; });
    return true;
}

bool OpenQuestChest(Driver& game, Random&) {
    using Chest = DailyQuestController::Chest;
    const auto ready = [] {
        return std::ranges::count(Player().currentdailyquestchests(), Chest::READY, &Chest::state);
    };
    const auto before = ready();
    if (before == 0) return false;
    Touch(game, "TabTournament");
    Touch(game, "ShowDailyQuests");
    Touch(game, "QuestsPage/OpenChest");
    // Compares counts, not one particular chest: with two ready before, one left ready ends the
    // wait.
    Expect(game, "the quests' chest to open", [&] { return ready() < before; });
    return true;
}

bool ClaimAchievement(Driver& game, Random&) {
    if (AchievementManagerController::Instance->GetTotalCanGetRewardAchievement() == 0) return false;
    const int gems = Player().money();
    Touch(game, "TabTournament");
    Touch(game, "ShowAchievements");
    Touch(game, "AchievementList/Claim");
    Expect(game, "the achievement's gems", [&] { return Player().money() > gems; });
    return true;
}

}  // namespace Errands

/*
 * Changes a few fields of the player's profile at a time. Present values are read through File(),
 * new ones are written through ChangeProfile(), and values that belong together, such as a chest
 * cycle and its maximum, are set in the same call.
 */
#include "debug/rules/CheatedProfile.h"

#include "ai/AIManager.h"
#include "design/Cards.h"
#include "design/Chests.h"
#include "foundation/TimeService.h"
#include "profile/ChangeProfile.h"
#include "save/StoredCard.h"

void cheats::OwnAllCards() {
    auto& owned = *ChangeProfile().mutable_equippedskintypes();
    // Emptied first, so that a card owned before does not end up in the list twice.
    owned.DeleteSubrange(0, owned.size());
    for (const CharacterSoldierKind& card : ALL_AVAILABLE_CHARACTER_CARDS::CHARACTERS) WriteCard(card, *owned.Add());
}

void cheats::OnButtonAddWinCount() {
    ChangeProfile().set_continuouswincount(File().continuouswincount() + 1);
}

void cheats::OnButtonReduceWinCount() {
    constexpr int LOW = AIManager::AI_WIN_CONTINUOUS_COUNT_DROP_LIMIT;
    constexpr int HIGH = AIManager::AI_WIN_CONTINUOUS_COUNT_DROP_LIMIT_2;
    const int count = std::max(0, File().continuouswincount() - 1);
    ChangeProfile().set_continuouswincount(count);
    // Chosen from the count after the reduction: HIGH is tried first, then LOW, and a count under
    // both gives 0.
    ChangeProfile().set_currentaidroplimit(count >= HIGH ? HIGH : count >= LOW ? LOW : 0);
}

void cheats::ForgetStarChests() {
    ChangeProfile().set_breakwallchestrewardedcount(0);
}

void cheats::EndGoldenDay() {
    // With its start a day earlier, a period counted from there ends a day sooner.
    ChangeProfile().set_shopcardgoldenbegincounttime(TimeService::AddDays(File().shopcardgoldenbegincounttime(), -1));
}

void cheats::SetChestCycle(int cycle) {
    ChangeProfile().set_currentwinningchestcycleid(cycle);
    ChangeProfile().set_currentmaxwinningchestincycle(DesignHelper::GetDesignMaxWinningChestInCycle(cycle));
}

void cheats::SetChestCount(int count) {
    ChangeProfile().set_currentwinningchestcount(count);
}

void cheats::ForgetChestsOfDay() {
    ChangeProfile().set_currentwinningchestrewardthisday(0);
    ChangeProfile().set_currentdaybegincountwinningchestreward(PlayerData::GetWinningChestThreshHold());
}

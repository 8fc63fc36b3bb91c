#include "menu/rules/DailyChests.h"

#include <algorithm>

#include "engine/draw/Text.h"
#include "foundation/GameSetting.h"
#include "foundation/LocalizeService.h"
#include "foundation/TimeService.h"
#include "online/RemoteConfigController.h"
#include "profile/ChangeProfile.h"
#include "profile/Player.h"

static int SecondsUntil(int stamp) {
    return std::max(0, -TimeService::GetTotalSecondsFromNow(stamp));
}
static ChestDesignInfo RollStarChest(Random& chance) {
    return DesignHelper::GetDesignBreakWallChestRewardChestID(int(PlayerData::Instance->GetCurrentMap()), chance);
}

int StarChest::Stars() {
    return Player().breakwallchestcurrentstep();
}
int StarChest::StarsNeeded() {
    return Player().breakwallchestmaxstep();
}
bool StarChest::IsFull() {
    return StarsNeeded() > 0 && Stars() >= StarsNeeded();
}
bool StarChest::IsUsedUp() {
    return Player().breakwallchestrewardedcount() >= RemoteConfigController::GetMaxStarChestPerDay();
}
int StarChest::SecondsToNewDay() {
    return SecondsUntil(Player().breakwallchestdateremain());
}

int StarChest::Type() {
    if (Player().breakwallchestrewardid() < 0)
        ChangeProfile().set_breakwallchestrewardid(RollStarChest(Random::Shared())._chest_type_id);
    return Player().breakwallchestrewardid();
}

int StarChest::AddStars(int stars) {
    const int fitting = std::min(stars, StarsNeeded() - Stars());
    ChangeProfile().set_breakwallchestcurrentstep(Stars() + fitting);
    return std::max(0, fitting);
}

std::optional<ChestDesignInfo> StarChest::Open(Random& chance) {
    if (!IsFull()) return std::nullopt;
    ChestDesignInfo chest = RollStarChest(chance);
    if (chest._reward_item_list.empty()) return std::nullopt;
    userdata::SavedPlayerData& player = ChangeProfile();
    player.set_breakwallchestcurrentstep(0);
    player.set_breakwallchestrewardid(chest._chest_type_id);
    player.set_breakwallchestrewardedcount(player.breakwallchestrewardedcount() + 1);
    player.set_breakwallchestisrecievereward(true);
    return chest;
}

int WinningChestDay::ChestsLeft() {
    PlayerData::Instance->CheckWinningChestRewardThisDay();
    return std::max(0, GAME_SETTING::MAX_WINNING_CHEST_REWARD_PER_DAY - Player().currentwinningchestrewardthisday());
}

int WinningChestDay::SecondsToNewDay() {
    const int end = Player().currentdaybegincountwinningchestreward();
    if (end != Player().breakwallchestdateremain())
        ChangeProfile().set_currentdaybegincountwinningchestreward(Player().breakwallchestdateremain());
    return SecondsUntil(end);
}

int WinningChestDay::GetRemainTime(int timestart) {
    const int start = timestart < 1 ? Player().currentdaybegincountwinningchestreward() : timestart;
    return TimeService::DAY_SECONDS - TimeService::GetTotalSecondsFromNow(start);
}

std::string WinningChestDay::GetRemainTimeStringNewFormat(int offsetTime) {
    const std::string text = TimeService::TimeDurationToString(offsetTime);
    return LocalizeService::Instance->GetCurrentGameLanguage() == "fa" ? DisplayOrder(text) : text;
}

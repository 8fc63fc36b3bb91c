#include "profile/GameDay.h"

#include <algorithm>

#include "foundation/TimeService.h"
#include "profile/PlayerData.h"

namespace {

constexpr int DAY = TimeService::DAY_SECONDS, SHORTEST_DAY = 20 * TimeService::HOUR_SECONDS;
constexpr int DAYS_TO_MIDNIGHT = 4;  // after so many all journeys are forgotten

// What was renewed last knows the day for all: quests are looked at every few minutes only, deals in the shop.
int LastEnd(const userdata::SavedPlayerData& player) {
    return std::max({TimeService::AddSeconds(player.timebegindailyquest(), int64_t(player.dailyquestsecondstoend())),
                     TimeService::AddSeconds(player.dailydatedaybegintimedata(), 1),  // of the login reward
                     player.timebeginshowdailydealiap(), player.breakwallchestdateremain(),
                     player.currentdaybegincountwinningchestreward()});
}

int DayAfter(int end) {
    const int nearestMidnight = (end + DAY + DAY / 2) / DAY * DAY;
    return std::max(nearestMidnight, end + SHORTEST_DAY);
}

}  // namespace

int GameDay::End() {
    const int now = TimeService::GetCurrentTimeStamp(), midnight = TimeService::GetNextDaysMidnight(1);
    const userdata::SavedPlayerData* const player =
        PlayerData::Instance ? PlayerData::Instance->PlayerDataFile : nullptr;
    if (player == nullptr) return midnight;  // a new player's first one
    int end = LastEnd(*player);
    if (end < now - DAYS_TO_MIDNIGHT * DAY) return midnight;
    while (end <= now) end = DayAfter(end);
    return end;
}

bool GameDay::IsOver(int end) {
    return !TimeService::IsAwaitingServer() && TimeService::GetCurrentTimeStamp() >= end;
}

#include "profile/StoredTimes.h"

#include <algorithm>

#include "foundation/TimeService.h"

namespace {

using Player = userdata::SavedPlayerData;

struct Time {
    int (Player::*read)() const;
    void (Player::*write)(int);
};
#define TIME(field) \
    { &Player::field, &Player::set_##field }
constexpr Time ENDS_OF_DAY[] = {TIME(timebeginshowdailydealiap), TIME(currentdaybegincountwinningchestreward),
                                TIME(breakwallchestdateremain)};
constexpr Time BEGINNINGS[] = {TIME(lastesttimegivestamina), TIME(timebegincoinpromotionstate),
                               TIME(shopcardgoldenbegincounttime), TIME(timebeginforfirstpromo)};
#undef TIME

class Clock {
public:
    explicit Clock(SaveHistory& history) {
        const int64_t now = TimeService::UnixNow(), zone = TimeService::ConvertTimeStamp(now) - now;
        const int64_t before = std::exchange(history.zone, zone);
        if (history.lastSave > 0) moved_ = zone - before;
    }

    // 0 stands for "never".
    int Beginning(int stamp) { return stamp <= 0 ? stamp : AtMost(now_, TimeService::AddSeconds(stamp, moved_)); }
    int EndOfDay(int stamp) { return AtMost(midnight_, stamp); }

    std::vector<std::string> Told() const {
        std::vector<std::string> told;
        if (moved_ != 0)
            told.push_back("running times moved by " + std::to_string(moved_) + " s to this place's clock");
        if (fromFuture_ > 0)
            told.push_back(std::to_string(fromFuture_) + " times lay in the future: the clock has been ahead");
        return told;
    }

private:
    int AtMost(int latest, int stamp) {
        fromFuture_ += stamp > latest;
        return std::min(stamp, latest);
    }

    const int now_ = TimeService::GetCurrentTimeStamp(), midnight_ = TimeService::GetNextDaysMidnight(1);
    int64_t moved_ = 0;
    int fromFuture_ = 0;
};

// Quests end at midnight by the wall, wherever it stands.
void RepairQuestDay(Player& player, Clock& clock) {
    const int end =
        clock.EndOfDay(TimeService::AddSeconds(player.timebegindailyquest(), int64_t(player.dailyquestsecondstoend())));
    const int begin = std::min(player.timebegindailyquest(), TimeService::GetCurrentTimeStamp());
    player.set_timebegindailyquest(begin);
    player.set_dailyquestsecondstoend(float(int64_t{end} - begin));
}

}  // namespace

std::vector<std::string> RepairTimes(Player& player, SaveHistory& history) {
    Clock clock(history);
    for (const Time& end : ENDS_OF_DAY) (player.*end.write)(clock.EndOfDay((player.*end.read)()));
    for (const Time& begin : BEGINNINGS) (player.*begin.write)(clock.Beginning((player.*begin.read)()));
    // The login reward waits until the second before midnight.
    player.set_dailydatedaybegintimedata(clock.EndOfDay(player.dailydatedaybegintimedata()));
    RepairQuestDay(player, clock);

    for (int& shown : *player.mutable_coinpromotionlastshowtimes()) shown = clock.Beginning(shown);
    for (userdata::WinningChestItemData& chest : *player.mutable_currentwinningchestitems())
        chest.set_timestartdeploy(clock.Beginning(chest.timestartdeploy()));
    const auto begin = [&](auto& offer) { offer.set_begintimecount(clock.Beginning(offer.begintimecount())); };
    begin(*player.mutable_currentpromotionlandpackshopitem());
    begin(*player.mutable_currentpromotionlevelpackshopitem());
    userdata::GemPromotionItemData& gems = *player.mutable_currentgempromotionitem();
    gems.set_timebegincount(clock.Beginning(gems.timebegincount()));
    return clock.Told();
}

#include "profile/StoredTimes.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <ctime>

#include "FreshProfile.h"
#include "foundation/TimeService.h"

namespace {

constexpr int DAY = TimeService::DAY_SECONDS, HOUR = TimeService::HOUR_SECONDS;

class Zone {
public:
    explicit Zone(const char* name) { Use(name); }
    ~Zone() { Use("UTC"); }
    static void Use(const char* name) {
        ::setenv("TZ", name, 1);
        ::tzset();
    }
};

// All that waits for the clock in a kingdom: seconds until the day ends, and since things have begun.
struct Waits {
    int deals, chests, starChest, login, quests, openingChest, landPack, levelPack, gemOffer, coinOffer, stamina;
    bool operator==(const Waits&) const = default;
};
Waits Look(const userdata::SavedPlayerData& player) {
    const auto since = [](int stamp) { return TimeService::GetTotalSecondsFromNow(stamp); };
    return {-since(player.timebeginshowdailydealiap()),
            -since(player.currentdaybegincountwinningchestreward()),
            -since(player.breakwallchestdateremain()),
            -since(player.dailydatedaybegintimedata()),
            -since(player.timebegindailyquest() + int(player.dailyquestsecondstoend())),
            since(player.currentwinningchestitems(0).timestartdeploy()),
            since(player.currentpromotionlandpackshopitem().begintimecount()),
            since(player.currentpromotionlevelpackshopitem().begintimecount()),
            since(player.currentgempromotionitem().timebegincount()),
            since(player.timebegincoinpromotionstate()),
            since(player.lastesttimegivestamina())};
}

void BeginEverythingNow(userdata::SavedPlayerData& player) {
    const int now = TimeService::GetCurrentTimeStamp(), midnight = TimeService::GetNextDaysMidnight(1);
    player.set_timebeginshowdailydealiap(midnight);
    player.set_currentdaybegincountwinningchestreward(midnight);
    player.set_breakwallchestdateremain(midnight);
    player.set_dailydatedaybegintimedata(midnight);
    player.set_timebegindailyquest(now);
    player.set_dailyquestsecondstoend(float(midnight - now));
    player.mutable_currentwinningchestitems(0)->set_timestartdeploy(now);
    player.mutable_currentpromotionlandpackshopitem()->set_begintimecount(now);
    player.mutable_currentpromotionlevelpackshopitem()->set_begintimecount(now);
    player.mutable_currentgempromotionitem()->set_timebegincount(now);
    player.set_timebegincoinpromotionstate(now);
    player.set_lastesttimegivestamina(now);
    SaveHistory::OfProfile().NoteSave(player);
}

constexpr int64_t MORNING = 1'800'003'600;  // in Greenwich: 9:00

}  // namespace

TEST(StoredTimes, AClockThatWasAheadStopsNothing) {
    const Zone greenwich("UTC");
    int64_t clock = MORNING + 400 * int64_t{DAY};
    World::SetNow([&] { return clock; });
    const FreshProfile player;
    BeginEverythingNow(*player.operator->());
    clock = MORNING;
    EXPECT_FALSE(RepairTimes(*player.operator->(), SaveHistory::OfProfile()).empty());
    const int toMidnight = TimeService::GetNextDaysMidnight(1) - TimeService::GetCurrentTimeStamp();
    EXPECT_EQ(Look(*player.operator->()),
              (Waits{toMidnight, toMidnight, toMidnight, toMidnight, toMidnight, 0, 0, 0, 0, 0, 0}));
    EXPECT_TRUE(RepairTimes(*player.operator->(), SaveHistory::OfProfile()).empty());
}

TEST(StoredTimes, RunningTimesTravelWithTheDevice) {
    for (const char* there : {"America/Los_Angeles", "Pacific/Auckland", "Asia/Tokyo"}) {
        const Zone home("Asia/Tokyo");
        int64_t clock = MORNING;
        World::SetNow([&] { return clock; });
        const FreshProfile player;
        BeginEverythingNow(*player.operator->());
        clock += 3 * HOUR;
        Zone::Use(there);
        RepairTimes(*player.operator->(), SaveHistory::OfProfile());
        const Waits waits = Look(*player.operator->());
        EXPECT_EQ(waits.openingChest, 3 * HOUR) << there;
        EXPECT_EQ(waits.landPack, 3 * HOUR) << there;
        EXPECT_EQ(waits.gemOffer, 3 * HOUR) << there;
        EXPECT_EQ(waits.stamina, 3 * HOUR) << there;
        EXPECT_LE(waits.deals, DAY) << there;
        EXPECT_LE(waits.quests, DAY) << there;
    }
}

/*
 * Checks how the stamps in a profile follow the device when its clock is corrected or its zone
 * changes, and where a game day ends. BeginEverythingNow stamps a profile and notes the save, the
 * test moves the clock or the zone, FollowClock compares this with the SaveHistory and shifts the
 * stamps, and Look reads them back as waits. The save has to be noted before the move, or there is
 * nothing to compare with. Stamps from TimeService count local seconds, so without a shift a
 * flight would change the waits.
 */
#include "profile/StoredTimes.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <ctime>

#include "FreshProfile.h"
#include "engine/core/Device.h"
#include "engine/core/HandClock.h"
#include "foundation/TimeService.h"
#include "profile/GameDay.h"

namespace {

constexpr int DAY = TimeService::DAY_SECONDS, HOUR = TimeService::HOUR_SECONDS;
constexpr int64_t TICKS_A_SECOND = 10'000'000;

// The zone belongs to the whole process. Use may change it again while the object lives; the
// destructor still ends in UTC, so no test hands its zone to the next.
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
    // Look fills these by position, so the order here and there must match. The first five are
    // seconds still to wait, the others seconds gone by.
    int deals, chests, starChest, login, quests, openingChest, landPack, levelPack, gemOffer, coinOffer, stamina;
    int64_t firstWin;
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
            since(player.lastesttimegivestamina()),
            TimeService::UnixNow() - player.lasttimefirstwininday() / TICKS_A_SECOND};
}

void BeginEverythingNow(userdata::SavedPlayerData& player) {
    const int now = TimeService::GetCurrentTimeStamp(), midnight = TimeService::GetNextDaysMidnight(1);
    player.set_timebeginshowdailydealiap(midnight);
    player.set_currentdaybegincountwinningchestreward(midnight);
    player.set_breakwallchestdateremain(midnight);
    player.set_dailydatedaybegintimedata(midnight);
    player.set_timebegindailyquest(now);
    // The quest day has no stored end, only a beginning and a length. A float holds whole seconds
    // exactly up to 2^24, far more than a day.
    player.set_dailyquestsecondstoend(float(midnight - now));
    player.mutable_currentwinningchestitems(0)->set_timestartdeploy(now);
    player.mutable_currentpromotionlandpackshopitem()->set_begintimecount(now);
    player.mutable_currentpromotionlevelpackshopitem()->set_begintimecount(now);
    player.mutable_currentgempromotionitem()->set_timebegincount(now);
    player.set_timebegincoinpromotionstate(now);
    player.set_lastesttimegivestamina(now);
    player.set_lasttimefirstwininday(TimeService::UnixNow() * TICKS_A_SECOND);
    SaveHistory::OfProfile().NoteSave(player);
}

constexpr int64_t MORNING = 1'800'003'600;  // in Greenwich: 9:00

}  // namespace

TEST(StoredTimes, AClockThatIsPutRightChangesNothing) {
    const Zone greenwich("UTC");
    // Whole days keep the time of day at 9:00, so the wait until midnight is 15 hours both before
    // and after the correction.
    for (const int days : {-400, -1, 1, 400}) {
        HandClock clock(MORNING);
        // SetWallOnly is a correction and lets no time pass; Set, used further down, stands for
        // time that really went by.
        clock.SetWallOnly(MORNING + days * int64_t{DAY});
        const FreshProfile player;
        BeginEverythingNow(*player.operator->());
        const Waits before = Look(*player.operator->());
        clock.SetWallOnly(MORNING);
        EXPECT_FALSE(FollowClock(*player.operator->(), SaveHistory::OfProfile()).told.empty()) << days;
        EXPECT_EQ(Look(*player.operator->()), before) << days;
        // The first call has brought the history up to date. Otherwise the same shift would be
        // made twice.
        EXPECT_TRUE(FollowClock(*player.operator->(), SaveHistory::OfProfile()).told.empty()) << days;
    }
}

TEST(StoredTimes, RunningTimesTravelWithTheDevice) {
    for (const char* there : {"America/Los_Angeles", "Pacific/Auckland", "Asia/Tokyo"}) {
        const Zone home("Asia/Tokyo");
        HandClock clock(MORNING);
        const FreshProfile player;
        BeginEverythingNow(*player.operator->());
        // It is 18:00 in Tokyo, so the day has 6 hours left, and 3 after the flight, wherever it
        // lands.
        const Waits atHome = Look(*player.operator->());
        clock.Set(MORNING + 3 * HOUR);
        Zone::Use(there);
        FollowClock(*player.operator->(), SaveHistory::OfProfile());
        const Waits waits = Look(*player.operator->());
        EXPECT_EQ(waits.openingChest, 3 * HOUR) << there;
        EXPECT_EQ(waits.landPack, 3 * HOUR) << there;
        EXPECT_EQ(waits.gemOffer, 3 * HOUR) << there;
        EXPECT_EQ(waits.stamina, 3 * HOUR) << there;
        EXPECT_EQ(waits.deals, atHome.deals - 3 * HOUR) << there;
        EXPECT_EQ(waits.quests, atHome.quests - 3 * HOUR) << there;
    }
}

// A clock that is trimmed by seconds moves nothing, and yet no trimming is ever forgotten.
TEST(StoredTimes, ManySmallStepsAreOneJump) {
    const Zone greenwich("UTC");
    HandClock clock(MORNING);
    const FreshProfile player;
    BeginEverythingNow(*player.operator->());
    // Sixty steps make 600 seconds, yet the chest may never show 60 of them. So a difference too
    // small to act on has to stay in the history until the sum is large enough.
    for (int step = 1; step <= 60; ++step) {
        clock.SetWallOnly(World::Now() + 10);
        FollowClock(*player.operator->(), SaveHistory::OfProfile());
        EXPECT_LT(Look(*player.operator->()).openingChest, 60) << step;
    }
}

TEST(StoredTimes, WhatComesFromNowhereStopsNothing) {
    const Zone greenwich("UTC");
    const HandClock clock(MORNING);
    const FreshProfile player;
    BeginEverythingNow(*player.operator->());
    const Waits sound = Look(*player.operator->());
    player->set_breakwallchestdateremain(INT32_MAX);
    // With this beginning the sum in Look would overflow an int, so Look is asked only after
    // FollowClock has replaced it.
    player->set_timebegindailyquest(INT32_MAX - 1);
    player->mutable_currentwinningchestitems(0)->set_timestartdeploy(INT32_MAX);
    FollowClock(*player.operator->(), SaveHistory::OfProfile());
    EXPECT_EQ(Look(*player.operator->()), sound);
}

TEST(StoredTimes, AnEarlierVersionsSaveTravelsToo) {
    const Zone home("Asia/Tokyo");
    HandClock clock(MORNING);
    const FreshProfile player;
    BeginEverythingNow(*player.operator->());
    SaveHistory earlier = SaveHistory::FromText(std::to_string(MORNING) + " " + std::to_string(9 * HOUR) + " 7 8 @id");
    EXPECT_EQ(earlier.account, "id");
    clock.Set(MORNING + 3 * HOUR);
    Zone::Use("UTC");
    // The stamp was made at 18:00 local time and it is now 12:00. Moved back 9 hours, the stamp
    // reads 9:00, which leaves the 3 hours that really passed.
    EXPECT_EQ(FollowClock(*player.operator->(), earlier).seconds, -9 * HOUR);
    EXPECT_EQ(Look(*player.operator->()).openingChest, 3 * HOUR);

    const SaveHistory back = SaveHistory::FromText(earlier.ToFile());
    EXPECT_EQ(back.account, "id");
    EXPECT_EQ(back.clocks.sinceBoot, earlier.clocks.sinceBoot);
    EXPECT_EQ(back.clocks.boot, Device::Get().BootId());
    EXPECT_EQ(earlier.ToText().find('#'), std::string::npos) << "the cloud needs no count of this machine";
}

// Each of the five looks at its own moment: somebody may close the game in between, and travel.
TEST(GameDay, IsTheSameForAllWhoeverBeginsItFirst) {
    const Zone greenwich("UTC");
    HandClock clock(MORNING);
    const FreshProfile player;
    BeginEverythingNow(*player.operator->());
    // 15 hours after 9:00 is midnight, and 60 seconds more make it 0:01 of a new day, which only
    // the star chest begins before the flight.
    clock.Set(World::Now() + 15 * HOUR + 60);
    player->set_breakwallchestdateremain(GameDay::End());
    // In a TZ string of this form the sign is reversed: HERE+8 lies 8 hours west of Greenwich.
    Zone::Use("HERE+8");
    FollowClock(*player.operator->(), SaveHistory::OfProfile());
    EXPECT_EQ(GameDay::End(), player->breakwallchestdateremain());
}

// All between whole hours, at each hour of the day.
TEST(GameDay, LastsTwentyHoursAtLeastAfterEveryFlight) {
    const auto use = [](int east) {
        Zone::Use(("HERE" + std::string(east < 0 ? "+" : "-") + std::to_string(std::abs(east))).c_str());
    };
    const Zone greenwich("UTC");
    HandClock clock(MORNING);
    const FreshProfile player;
    player->set_timebeginshowdailydealiap(0);
    player->set_currentdaybegincountwinningchestreward(0);
    player->set_dailydatedaybegintimedata(0);
    const auto beginDay = [&] {
        const int now = TimeService::GetCurrentTimeStamp(), end = GameDay::End();
        player->set_timebegindailyquest(now);
        player->set_dailyquestsecondstoend(float(end - now));
        return end - now;
    };
    int longest = 0, shortest = DAY, off[4] = {};
    for (int from = -11; from <= 14; ++from)
        for (int to = -11; to <= 14; ++to)
            for (int hour = 0; hour < 24; ++hour) {
                use(from);
                clock.Set(MORNING);
                SaveHistory history;
                const int midnight = TimeService::GetNextDaysMidnight(0);
                player->set_timebegindailyquest(midnight);
                player->set_dailyquestsecondstoend(DAY);
                clock.Set(World::Now() + midnight + hour * HOUR - TimeService::GetCurrentTimeStamp());
                // This call gives the empty history its starting clock and zone. Only then can the
                // call after the flight tell how far to move the stamps.
                FollowClock(*player.operator->(), history);
                use(to);
                FollowClock(*player.operator->(), history);
                for (int& hours : off) {
                    const int end = player->timebegindailyquest() + int(player->dailyquestsecondstoend());
                    clock.Set(World::Now() + end - TimeService::GetCurrentTimeStamp());
                    // Stamps are local seconds, so this is the hour on the local clock. The
                    // distance is taken to the nearer midnight: 21:00 counts as 3, not 21.
                    const int inDay = end % DAY / HOUR;
                    hours = std::max(hours, std::min(inDay, 24 - inDay));
                    const int length = beginDay();
                    longest = std::max(longest, length);
                    shortest = std::min(shortest, length);
                }
            }
    EXPECT_EQ(shortest, 20 * HOUR);
    EXPECT_EQ(longest, 36 * HOUR);
    // The numbers fit days of 20 hours that each end 4 hours earlier: from 11:00 to 7:00, then to
    // 3:00, from where 21 hours reach midnight. From noon, 36 hours reach it at once.
    EXPECT_EQ(std::vector(off, off + 4), (std::vector{12, 7, 3, 0})) << "hours from midnight, day by day";
}

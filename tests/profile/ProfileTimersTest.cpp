/*
 * Runs the profile's timers against a clock that the test moves by hand. The fixture puts a live
 * profile into the World; each test starts one timer and lets time pass, either by Wait, which
 * steps the frames, or by a jump of now_. A jump alone runs no frame, so a Wait has to follow
 * before a timer can react.
 */
#include "profile/ProfileTimers.h"

#include <gtest/gtest.h>

#include "engine/core/Files.h"
#include "engine/core/World.h"
#include "foundation/TimeService.h"
#include "profile/ChangeProfile.h"

namespace {

class ProfileTimers : public testing::Test {
protected:
    ProfileTimers() {
        World::SetNow([this] { return now_; });
        Object::Create("profile")->Add<PlayerData>()->Initialize();
    }
    // This runs before the members go, so the world is cleared while now_ and the scratch folder
    // still exist.
    ~ProfileTimers() override { World::Clear(); }
    userdata::SavedPlayerData& Player() { return ChangeProfile(); }
    void Wait(int seconds) {
        for (; seconds > 0; --seconds) {
            ++now_;
            for (int frame = 0; frame < 60; ++frame) World::Step();
        }
    }

    Files::ScratchFolder folder_;
    int64_t now_ = 1'800'000'000;
    int rewardsShown_ = 0, toNextStamina_ = 0;
};

}  // namespace

TEST_F(ProfileTimers, LoginRewardComesOnceADay) {
    EXPECT_TRUE(DailyCountdownManager::CheckNewDailyBonusAvaible());
    const int midnight = TimeService::GetNextDaysMidnight(1);
    Player().set_dailydatedaybegintimedata(DailyCountdownManager::GetDailyDateThrehold());
    const Ref<DailyCountdownManager> timer = Object::Create("timer")->Add<DailyCountdownManager>();
    timer->RewardDue.Add([this] { ++rewardsShown_; });
    timer->StartCountDown();
    // A second start must not add a second countdown: the reward is still counted once at the end.
    timer->StartCountDown();
    // Leaves three seconds to midnight. Wait(2) stops one second short of it, and Wait(3) ends two
    // seconds past it.
    now_ += midnight - TimeService::GetCurrentTimeStamp() - 3;
    Wait(2);
    EXPECT_EQ(rewardsShown_, 0) << "not in the last hour of the same day";
    Wait(3);
    EXPECT_EQ(rewardsShown_, 1);
}

TEST_F(ProfileTimers, StaminaComesBack) {
    Player().set_maxremainstaminaforenterbattle(5);
    Player().set_remainstaminaforenterbattle(1);
    Player().set_lastesttimegivestamina(TimeService::GetCurrentTimeStamp() - 9 * 60);
    const Ref<StaminaBattleController> timer = Object::Create("timer")->Add<StaminaBattleController>();
    timer->NextStaminaIn.Add([this](int minutes, int seconds) { toNextStamina_ = minutes * 60 + seconds; });
    timer->StartStaminaBattleControllerUpdate();
    // Nine minutes hold two whole steps of four, so 1 becomes 3.
    EXPECT_EQ(Player().remainstaminaforenterbattle(), 3) << "one in four minutes";
    Wait(10);
    // The ninth minute is not carried over: ten seconds later, 230 of a full 240 seconds remain.
    EXPECT_EQ(toNextStamina_, 4 * 60 - 10);
    // A whole day would bring 360, but the maximum of 5 holds.
    now_ += TimeService::DAY_SECONDS;
    Wait(2);
    EXPECT_EQ(Player().remainstaminaforenterbattle(), 5);
}

TEST_F(ProfileTimers, StarChestIsNewEachDay) {
    const Ref<BreakWallChestCountdownManager> timer = Object::Create("timer")->Add<BreakWallChestCountdownManager>();
    timer->StartCountDown();
    Wait(2);
    EXPECT_EQ(Player().breakwallchestrewardid(), 5);
    Player().set_breakwallchestcurrentstep(7);
    Wait(2);
    EXPECT_EQ(Player().breakwallchestcurrentstep(), 7);
    now_ += TimeService::DAY_SECONDS;
    Wait(2);
    EXPECT_EQ(Player().breakwallchestcurrentstep(), 0);
    EXPECT_GT(Player().breakwallchestdateremain(), TimeService::GetCurrentTimeStamp());
}

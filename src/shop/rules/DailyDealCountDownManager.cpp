/*
 * Renews the daily deals when their day is over and brings their end and the star chest's end to
 * one moment. CatchUp does this once before the deals are shown, then a routine calls Poll every
 * second, and both work on the times in the profile.
 */
#include "shop/rules/DailyDealCountDownManager.h"

#include "foundation/TimeService.h"
#include "profile/ChangeProfile.h"
#include "profile/GameDay.h"
#include "profile/ProfileTimers.h"
#include "shop/rules/DailyDeals.h"

REGISTER_COMPONENT(DailyDealCountDownManager);

namespace {

int EndOfDeals() {
    return PlayerData::Instance->PlayerDataFile->timebeginshowdailydealiap();
}
int EndOfStarChest() {
    return PlayerData::Instance->PlayerDataFile->breakwallchestdateremain();
}

// A star chest that is due is left to its own countdown, which renews it and arrives at the same midnight.
void EndBothDaysAt(int end) {
    // Equal ends return early, so the profile is not saved again at every poll.
    if (EndOfDeals() == EndOfStarChest() || BreakWallChestCountdownManager::CheckResetBreakWallChest()) return;
    ChangeProfile().set_timebeginshowdailydealiap(end);
    ChangeProfile().set_breakwallchestdateremain(end);
    PlayerData::Instance->SavePlayerData(true, false);
}

}  // namespace

bool DailyDealCountDownManager::CheckResetDailyDeal() {
    return GameDay::IsOver(EndOfDeals());
}

bool DailyDealCountDownManager::CatchUp(Random& chance) {
    if (TimeService::IsAwaitingServer()) return false;
    // A profile without a single usable deal also starts a new day, even if the old one still
    // runs.
    if (CheckResetDailyDeal() || DailyDeals::OnOffer().empty())
        DailyDeals::BeginDay(chance);
    else
        EndBothDaysAt(EndOfStarChest());
    return true;
}

void DailyDealCountDownManager::Poll(Random& chance) {
    if (CheckResetDailyDeal()) {
        DailyDeals::BeginDay(chance);
        Renewed();
    }
    // Takes the later end, so neither countdown is cut short.
    EndBothDaysAt(std::max(EndOfDeals(), EndOfStarChest()));
    SecondPassed();
}

void DailyDealCountDownManager::StartCountDown() {
    // Stopping first keeps a second start from leaving two routines polling.
    StopCountdown();
    countdown_ = StartRoutine(*this, CountDown());
}

Routine DailyDealCountDownManager::CountDown() {
    co_await NextFrame{};
    for (;;) {
        Poll(Random::Shared());
        co_await Seconds{1};
    }
}

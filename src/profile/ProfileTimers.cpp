#include "profile/ProfileTimers.h"

#include "design/Chests.h"
#include "design/Progression.h"
#include "foundation/TimeService.h"
#include "profile/ChangeProfile.h"
#include "profile/GameDay.h"
#include "profile/Player.h"

REGISTER_COMPONENT(DailyCountdownManager);
REGISTER_COMPONENT(StaminaBattleController);
REGISTER_COMPONENT(BreakWallChestCountdownManager);

bool DailyCountdownManager::CheckNewDailyBonusAvaible() {
    return GameDay::IsOver(TimeService::AddSeconds(Player().dailydatedaybegintimedata(), 1));
}
int DailyCountdownManager::GetDailyDateThrehold() {
    return GameDay::End() - 1;
}

void DailyCountdownManager::StartCountDown() {
    StopCountdown();
    countdown_ = StartRoutine(*this, WaitForReward());
}
Routine DailyCountdownManager::WaitForReward() {
    while (!CheckNewDailyBonusAvaible()) co_await Seconds{1};
    RewardDue();
}

void StaminaBattleController::StartStaminaBattleControllerUpdate() {
    if (!update_.IsRunning()) update_ = StartRoutine(*this, RefillEverySecond());
}
Routine StaminaBattleController::RefillEverySecond() {
    for (;;) {
        Refill();
        co_await Seconds{1};
    }
}
void StaminaBattleController::Refill() {
    const int period = DesignHelper::GetDesignStaminaRefillMinutes() * TimeService::MINUTE_SECONDS;
    const int waited = TimeService::GetTotalSecondsFromNow(Player().lastesttimegivestamina());
    if (Player().remainstaminaforenterbattle() != Player().maxremainstaminaforenterbattle()) {
        const int left = period - waited % period;
        NextStaminaIn(left / TimeService::MINUTE_SECONDS, left % TimeService::MINUTE_SECONDS);
    }
    if (waited < period) return;
    PlayerData::Instance->RefillStamina(waited / period);
    Refilled(Player().remainstaminaforenterbattle(), Player().maxremainstaminaforenterbattle());
}

bool BreakWallChestCountdownManager::CheckResetBreakWallChest() {
    return GameDay::IsOver(Player().breakwallchestdateremain());
}
int BreakWallChestCountdownManager::GetBreakWallChestDateThrehold() {
    return GameDay::End();
}

void BreakWallChestCountdownManager::StartCountDown() {
    StopCountdown();
    countdown_ = StartRoutine(*this, ResetWhenDue());
}
Routine BreakWallChestCountdownManager::ResetWhenDue() {
    co_await NextFrame{};
    for (;;) {
        if (CheckResetBreakWallChest()) ResetBreakWallChest();
        SecondPassed();
        co_await Seconds{1};
    }
}
void BreakWallChestCountdownManager::ResetBreakWallChest() {
    const int arena = static_cast<int>(PlayerData::Instance->GetCurrentMap());
    userdata::SavedPlayerData& player = ChangeProfile();
    player.set_breakwallchestrewardid(
        DesignHelper::GetDesignBreakWallChestRewardChestID(arena, Random::Shared())._chest_type_id);
    player.set_breakwallchestdateremain(GetBreakWallChestDateThrehold());
    player.set_breakwallchestcurrentstep(0);
    player.set_breakwallchestmaxstep(DesignHelper::GetDesignBreakWallMaxStep());
    player.set_breakwallchestrewardedcount(0);
    player.set_breakwallchestisrecievereward(false);
    ChestRenewed();
}

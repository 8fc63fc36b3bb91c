// What the profile receives as time goes by. Each looks once a second while it runs.
#pragma once

#include "engine/core/Event.h"
#include "engine/core/Routine.h"
#include "foundation/VellGameObject.h"

// The daily login reward.
class DailyCountdownManager : public VellGameObject {
public:
    Event<> RewardDue;  // once after each StartCountDown

    static bool CheckNewDailyBonusAvaible();
    static int GetDailyDateThrehold();  // from when on the next reward may be taken, after one was taken today

    void StartCountDown();
    void StopCountdown() { countdown_.Stop(); }

private:
    Routine WaitForReward();
    RoutineHandle countdown_;
};

// The stamina for entering battles comes back by and by.
class StaminaBattleController : public VellGameObject {
public:
    Event<int, int> NextStaminaIn;  // minutes and seconds, while it is not full
    Event<int, int> Refilled;       // the stamina and its maximum

    void StartStaminaBattleControllerUpdate();
    static bool CheckEnoughStaminaForBattle() { return true; }  // no battle costs any

private:
    void Refill();
    Routine RefillEverySecond();
    RoutineHandle update_;
};

// A new star chest each day.
class BreakWallChestCountdownManager : public VellGameObject {
public:
    Event<> ChestRenewed;
    Event<> SecondPassed;  // for who shows the time that is left

    static bool CheckResetBreakWallChest();
    static int GetBreakWallChestDateThrehold();

    void StartCountDown();
    void StopCountdown() { countdown_.Stop(); }

private:
    void ResetBreakWallChest();
    Routine ResetWhenDue();
    RoutineHandle countdown_;
};

// What the profile receives as time goes by. Each looks once a second while it runs.
#pragma once

#include "engine/core/Routine.h"
#include "foundation/VellGameObject.h"

// The daily login reward.
class DailyCountdownManager : public VellGameObject {
public:
    static bool CheckNewDailyBonusAvaible();
    static int GetDailyDateThrehold();  // from when on the next reward may be taken, after one was taken today

    void StartCountDown();  // shows the reward once it is due
    void StopCountdown() { countdown_.Stop(); }

private:
    Routine WaitForReward();
    RoutineHandle countdown_;
};

// The stamina for entering battles comes back by and by.
class StaminaBattleController : public VellGameObject {
public:
    void StartStaminaBattleControllerUpdate();
    static bool CheckEnoughStaminaForBattle() { return true; }  // no battle costs any yet

private:
    static void Refill();
    Routine RefillEverySecond();
    RoutineHandle update_;
};

// A new star chest each day.
class BreakWallChestCountdownManager : public VellGameObject {
public:
    static bool CheckResetBreakWallChest();
    static int GetBreakWallChestDateThrehold();

    void StartCountDown();
    void StopCountdown() { countdown_.Stop(); }

private:
    static void ResetBreakWallChest();
    Routine ResetWhenDue();
    RoutineHandle countdown_;
};

// Ends the day of the daily deals, together with that of the star chest.
#pragma once

#include "engine/core/Event.h"
#include "engine/core/Random.h"
#include "engine/core/Routine.h"
#include "foundation/VellGameObject.h"

class DailyDealCountDownManager : public VellGameObject {
public:
    Event<> SecondPassed;  // for who shows the time that is left
    Event<> Renewed;       // by Poll: the profile holds a new day's deals

    static bool CheckResetDailyDeal();

    // Before the deals are first shown. False: a new day seems to have come, but the server has yet to say what time it
    // is, so ask again.
    static bool CatchUp(Random& chance);
    void Poll(Random& chance);

    void StartCountDown();  // polls once a second
    void StopCountdown() { countdown_.Stop(); }

private:
    Routine CountDown();
    RoutineHandle countdown_;
};

// An offer that comes and goes by the clock. Its state is in the profile; it looks at that again and again, and tells
// what is to be shown. In the menu they hang on Menu/Timers, where ShopOffers starts them and listens; a test puts one
// on any object and calls ReadTimings and Poll by hand.
#pragma once

#include <string>
#include <string_view>

#include "engine/core/Event.h"
#include "engine/core/Object.h"
#include "engine/core/Random.h"
#include "engine/core/Routine.h"

class TimedOffer : public Component {
public:
    // Told when the profile has the new state.
    Event<> Published, Withdrawn;
    Event<const std::string&> TimeLeft;  // at every poll of an offer on sale
    Random* chance = &Random::Shared();

    void StartUpdateCoroutine();  // reads the timings and polls from now on; called again, it begins anew
    void StopUpdateCoroutine() { UpdateCoroutine_.Stop(); }

    virtual void ReadTimings() {}  // from the remote settings
    void Poll();
    // The server's settings have yet to come. Until then none ends that may have been prolonged.
    static bool AreSettingsAwaited();
    virtual int GetTimeAvailable() const { return 0; }             // seconds; 0 or less: it is over
    const std::string& GetTimeString() const { return timeText; }  // "Ends in 23:59:10"

protected:
    virtual void Check() = 0;
    static bool IsTutorialPast(int mainStep);
    static int SecondsLeft(int beginStamp, int minutes);
    struct Timing {
        std::string_view name;
        int minutes;
    };
    // Takes the seconds between two polls, and logs them with the others.
    void UseTimings(std::string_view offer, std::initializer_list<Timing> timings, float updateDuration);

    bool CountDown();  // brings the text up to date and tells it. False: the time is up
    void Publish();    // with its first text
    void Withdraw();

private:
    Routine UpdateCoroutine();

    bool areTimingsFetched_ = false;
    float UpdateDuration = 0.1f;
    RoutineHandle UpdateCoroutine_;
    std::string timeText;
    int secondsInText_ = 0;
};

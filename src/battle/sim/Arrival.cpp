/*
 * Decides how a squad comes onto the field and how long that takes. The constructor picks the way
 * from race, class and lesson, then the seconds that follow the clock; only falling squads draw
 * from the generator, once for each soldier. SecondsUntilMarch adds the clock for the ways that
 * have one.
 */
#include "battle/sim/Arrival.h"

#include <algorithm>

#include "design/Ser_Soldier.h"
#include "engine/core/Random.h"

constexpr float LATEST_FALL = 0.2f, AFTER_FALL = 0.3f, CENTAURUS_AFTER_FALL = 0.8f;
constexpr float AFTER_RISE = 0.1f, SPREAD = 1.02f, METEOR = 1.1f;

static Arrival::Way WayOf(const Ser_Soldier& record, bool isLesson) {
    using enum Arrival::Way;
    // Race goes before class: a titan comes as a meteor whatever its class, in a lesson too.
    if (record.Race == SOLDIER_RACE::Titan) return Meteor;
    switch (record.JobClass) {
        case SOLDIER_CLASS::BowMan: return OnPost;
        case SOLDIER_CLASS::TreantMinion:
        case SOLDIER_CLASS::NecromancerMinion: return isLesson ? Fall : Rise;
        case SOLDIER_CLASS::BombShipMinion: return isLesson ? Fall : Spread;
        default: return Fall;
    }
}

static float SecondsToLand(SOLDIER_CLASS soldierClass, float lastFall, bool isLesson) {
    if (isLesson) return lastFall + AFTER_FALL;
    if (soldierClass == SOLDIER_CLASS::Bandit) return 0;  // its fire begins while it still falls
    return lastFall + (soldierClass == SOLDIER_CLASS::Centaurus ? CENTAURUS_AFTER_FALL : AFTER_FALL);
}

Arrival::Arrival(const Ser_Soldier& record, size_t soldiers, Random& chance, bool isLesson)
    : way(WayOf(record, isLesson)) {
    switch (way) {
        case Way::OnPost: secondsToReport = AFTER_FALL; break;
        case Way::Rise: secondsToReport = record.RaiseFrameTimes + AFTER_RISE; break;
        case Way::Spread: secondsToReport = SPREAD; break;
        case Way::Meteor: secondsToReport = METEOR; break;
        case Way::Fall: {
            float lastFall = 0;
            // The latest to fall sets the time: delays of 0.05 and 0.18 give 0.18 + 0.3 = 0.48
            // seconds by default.
            for (size_t i = 0; i < soldiers; ++i)
                lastFall = std::max(lastFall, fallDelays.emplace_back(chance.Real(0, LATEST_FALL)));
            secondsToReport = SecondsToLand(record.JobClass, lastFall, isLesson);
        }
    }
}

float Arrival::ClockSeconds(const Ser_Soldier& record) {
    return record.Deploy_Time;
}

float Arrival::SecondsUntilMarch(const Ser_Soldier& record) const {
    // A Spread with a Deploy_Time of 1 marches after 0.5 + 1 + 1.02 = 2.52 seconds, a meteor after
    // just 1.1.
    const bool hasClock = way != Way::Meteor && way != Way::OnPost;
    return (hasClock ? CLOCK_APPEARS + ClockSeconds(record) : 0) + secondsToReport;
}

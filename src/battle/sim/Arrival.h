// How a squad comes onto the field, and how long that takes. It marches only after a view has reported the end of it,
// so these times are rules: the views and the headless peer both take them from here.
#pragma once

#include <vector>

class Random;
struct Ser_Soldier;

struct Arrival {
    enum class Way { OnPost, Fall, Rise, Spread, Meteor };
    static constexpr float CLOCK_APPEARS = 0.5f;  // seconds before it begins to run

    Arrival(const Ser_Soldier& record, size_t soldiers, Random& chance, bool isLesson);

    Way way = Way::Fall;
    std::vector<float> fallDelays;  // of each soldier, if they fall
    float secondsToReport = 0;      // after the clock has run out

    static float ClockSeconds(const Ser_Soldier& record);
    float SecondsUntilMarch(const Ser_Soldier& record) const;  // from the deploy on
};

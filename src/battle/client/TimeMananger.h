// The battle clock.
#pragma once

#include <string>

class TimeMananger {
public:
    bool Running = false;
    float BattleTime = 0;  // seconds

    void StartRunning() { Running = true; }
    void StopRunning() { Running = false; }
    // The whole clock is replaced, so the time goes back to 0 whether or not it is to run on.
    void Reset(bool isRunning) { *this = {.Running = isRunning}; }
    void UpdateTime(float updateTime) {
        if (Running) BattleTime += updateTime;
    }
    std::string GetFullTime() const;  // "01:05"; minutes are never cut
};

// The battle clock.
#pragma once

#include <string>

class TimeMananger {
public:
    float BattleTime = 0;  // seconds

    void StartRunning() { running_ = true; }
    void StopRunning() { running_ = false; }
    void UpdateTime(float updateTime) { if (running_) BattleTime += updateTime; }
    std::string GetFullTime() const;

private:
    bool running_ = false;
};

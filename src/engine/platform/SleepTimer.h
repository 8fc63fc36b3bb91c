// Says how long the screen has to be kept from going dark.
#pragma once

class SleepTimer {
public:
    void SetTimeout(double seconds) { timeout_ = seconds; }
    void NoteInput() { idle_ = 0; }
    void Pass(double seconds) { idle_ += seconds; }
    double Idle() const { return idle_; }  // seconds since the last touch
    bool KeepsAwake() const { return idle_ < timeout_; }

private:
    double timeout_ = 0, idle_ = 0;
};

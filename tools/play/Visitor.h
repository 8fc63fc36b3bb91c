// Somebody who plays the game by touches alone for a long while, and counts what goes wrong.
#pragma once

#include <deque>
#include <map>
#include <set>

#include "Driver.h"
#include "engine/core/Random.h"

struct Visit {
    int days = 0, battles = 0, errors = 0, stuck = 0;
    std::map<std::string, int> errands;  // how often the robot has done each

    bool IsClean() const { return errors == 0 && stuck == 0; }
    std::string Line() const;
};

// Takes the lessons, then comes back twice a day and runs its errands. Prints a line a day.
enum class RobotStays { AllDays, UntilEveryErrandIsDone };
Visit PlayAsRobot(const DriverOptions& options, int days, RobotStays stays = RobotStays::AllDays);
// Random taps, drags, back keys, jumps of the calendar and restarts: half from a new profile, half from a rich one.
Visit PlayAsMonkey(const DriverOptions& options, int actions);

class Visitor {
public:
    Visitor(const DriverOptions& options, Visit& visit);
    ~Visitor();

protected:
    void Note(const std::string& action);  // the last few are told with a fault
    void CountErrors();
    void Stuck(const std::string& where);  // tells, leaves a picture and starts again
    void Error(const std::string& what);
    void Leave(bool isKilled);  // then checks the stored profile
    void StartAgain(bool isKilled);

    Driver game;
    Random chance;
    Visit& visit;

private:
    void Tell(const std::string& fault);

    std::deque<std::string> lastActions_;
    std::set<std::string> told_;
    size_t errorsCounted_ = 0;
    uint32_t sceneListener_;
};

// Plays the real game without a window, as a player would: by touches at the places where things are. Time and calendar
// move only when it says so. What cannot be done throws a Driver::Failure, and so does an error that the game logs.
//
//     Driver game;                   // on an empty data folder of its own
//     game.StartIn("Menu");          // or Start(): from the logo
//     game.WaitFor("Settings");
//     game.Tap("Settings");
//     game.ExpectText("SettingsDialog", "Music");
//
// A target is the name of an active object; "Row/Claim" is a Claim anywhere below a Row, "Row#3" the third Row,
// "text:Battle!" a label that reads so, "960,540" a point of the canvas from its lower left corner. Of several that
// fit, the first that a finger reaches is meant.
#pragma once

#include <filesystem>
#include <functional>
#include <memory>
#include <mutex>
#include <optional>
#include <stdexcept>
#include <string>
#include <vector>

#include "engine/core/Files.h"
#include "engine/core/HandClock.h"
#include "engine/core/Log.h"
#include "engine/core/Object.h"

class Screen;

struct DriverOptions {
    std::filesystem::path data;  // empty: a folder that goes with the driver
    std::filesystem::path pictures = ".";
    Vec2 size{1920, 1080};  // in pixels
    Vec2 notch{};           // units that are hidden on the left and on the right
    std::string language = "en";
    uint64_t seed = 1;
    int64_t now = 1799056800;  // a Monday, ten in the morning (UTC)
    bool mayLogErrors = false;
    bool showsLog = false;
    bool skipsPopUp = false;     // the level pack does not show itself when the menu starts
    bool skipsCalendar = false;  // nor does the login calendar
    int composesEvery = 0;  // frames: the picture is put together, though not drawn, so that its faults are logged too
};

// Who lives on while the game is put away.
class Outsider : public Component {};

class Driver {
public:
    struct Failure : std::runtime_error {
        using std::runtime_error::runtime_error;
    };
    explicit Driver(DriverOptions options = {});
    ~Driver();

    void Start();                            // from the game's first scene
    void StartIn(const std::string& scene);  // all services at once, then that scene; none: only the services
    void Quit();                             // as if the window were closed
    void Kill();                             // the disk stays as the saves that were asked for leave it
    void Restart();                          // Quit, unless it has ended, and begin as the last time
    bool IsRunning() const { return isRunning_; }

    void Step(int frames = 1);
    void Wait(float seconds);
    void WaitUntil(const std::function<bool()>& test, const std::string& what, float atMost = 30);
    void WaitFor(const std::string& target, float atMost = 30);  // seen, at rest, and reached if it is a button
    void WaitGone(const std::string& target, float atMost = 30);
    void MoveCalendar(int64_t seconds);                 // so much time passes; back: the device's clock is set
    void SetClock(int64_t seconds);                     // the device's clock is put forward or back, and no time passes
    void RestartMachine() { clock_.RestartMachine(); }  // while the game isn't running
    void Background(double seconds);                    // the game is put away for so long
    void Hang(double seconds);                          // it stands still, on a device that is busy

    void Tap(const std::string& target);
    void TapAt(Vec2 point);
    void Drag(const std::string& from, const std::string& to, float seconds = 0.4f);
    void DragAt(Vec2 from, Vec2 to, float seconds = 0.4f);
    // A drag in its steps.
    void Press(Vec2 point);
    void MoveTo(Vec2 point, float seconds = 0.4f);
    void Release();
    void ScrollTo(const std::string& target);  // drags its scroll view until a finger reaches it
    void Type(const std::string& text);        // "\n" is the enter key, "\b" erases
    void Back();

    Ref<Object> Find(const std::string& target) const;  // what is seen; none otherwise
    bool CanTap(const std::string& target) const;
    Vec2 Place(const std::string& target) const;          // its middle, also when it is covered
    Vec2 TouchPlace(const std::string& target) const;     // where a finger reaches it
    std::string TextOf(const std::string& target) const;  // of all labels seen on and below it, a line each
    void ExpectText(const std::string& target, const std::string& part) const;  // no target: the whole screen
    std::filesystem::path Picture(const std::string& name);
    Screen& screen() const;

    std::vector<std::string> Errors() const;  // that the game has logged
    DriverOptions options;

private:
    void Begin();
    void End();
    void TellScreen() const;
    void ComposeWhenDue();
    void ThrowNewError();

    std::optional<Files::ScratchFolder> scratch_;
    std::filesystem::path dataBefore_;
    mutable std::mutex errorsLock_;  // the thread that saves logs, too
    std::vector<std::string> errors_;
    size_t errorsTold_ = 0;
    Log::SinkGuard log_;
    HandClock clock_;
    std::optional<std::string> firstScene_;
    Vec2 finger_;
    int starts_ = 0, framesUncomposed_ = 0;
    bool isRunning_ = false;
};

// The window with everything that comes in through it, and the loop that plays the game's frames.
//
// The mouse is a finger, Escape the back key. F3 switches debug drawing, F11 the full screen, F12 saves a screenshot
// where the game was started.
#pragma once

#include <map>
#include <optional>

#include "engine/core/Device.h"
#include "engine/platform/FrameClock.h"
#include "engine/platform/Screen.h"
#include "engine/platform/SleepTimer.h"

union SDL_Event;

class App : private Device::Backend {
public:
    App(Screen::Kind kind, Vec2 pixels);
    ~App() override;

    // Plays until the game or the player quits, at most so many seconds when there is a limit.
    void Run(double seconds = 0);

    // As on a phone whose sides are not wholly seen: so much of the canvas is left free there, on the left and the
    // right.
    void SetNotch(float width);

    // By hand: a frame without waiting for its time, and the picture of what is there now.
    void Step();
    Bitmap Picture();
    Screen& screen() { return screen_; }

    // In a window of the system's own, before and after the game's; returns when the player has read it.
    static void Tell(const std::string& title, const std::string& message);

private:
    void Draw();
    bool IsPictureDue();
    void Take(const SDL_Event& event);
    void TakeKey(const SDL_Event& event);
    void TakeWindow(const SDL_Event& event);
    void TakeFinger(const SDL_Event& event);
    void LoseTouches();
    void Pause(bool paused);
    void TellScreen();
    void HoldOffScreenSaver(double secondsPassed);
    Vec2 ToCanvas(float x, float y) const;  // from points of the window
    Vec2 PartToCanvas(Vec2 part) const;     // 0,0 is the window's upper left corner, 1,1 the lower right one
    void SaveScreenshot();

    std::string Clipboard() override;
    void SetClipboard(const std::string& text) override;
    bool OpenLink(const std::string& address) override;
    std::string Language() override;
    std::string Name() override;
    std::string System() override;
    int Cores() override;
    int Megabytes() override;
    float Dpi() override;
    double SecondsSinceBoot() override;
    std::string BootId() override { return bootId_; }
    void SetSleepTimeout(float seconds) override { sleep_.SetTimeout(seconds); }
    void SetWatched(bool isWatched) override { isWatched_ = isWatched; }

    Screen screen_;
    DrawList list_;
    FrameClock clock_;
    SleepTimer sleep_;
    Vec2 pixels_;  // that the game was told
    float notch_ = 0;
    std::map<int64_t, int> fingers_;  // the platform's numbers to ours, which begin at 1 and are used again
    bool focused_ = true, isWatched_ = false;
    int framesUndrawn_ = 0;
    std::optional<double> frameSinceBoot_;  // all who ask during one frame are told the same
    const std::string bootId_;
    bool paused_ = false, typing_ = false, mayGoBack_ = false, saveNext_ = false;
};

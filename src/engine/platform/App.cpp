/*
 * Carries what SDL reports to the game and plays the game's frames in real time. Each turn of Run
 * first empties the event queue through Take and its helpers, then sets aside time slept or
 * paused, then plays the steps that are due and shows at most one picture for them. The handlers
 * leave their results in flags such as paused_, focused_ and saveNext_, which the loop reads
 * later. pixels_ is the window size last told to Input. Touches and clicks are converted with it,
 * so TellScreen has to come before them.
 */
#include "engine/platform/App.h"

#include <SDL.h>

#include <algorithm>
#include <csignal>
#include <ctime>
#include <fstream>
#include <random>
#include <utility>

#include "engine/core/Input.h"
#include "engine/core/Keys.h"
#include "engine/core/Log.h"
#include "engine/core/Settings.h"
#include "engine/core/Stir.h"
#include "engine/draw/DebugDraw.h"
#include "engine/draw/Picture.h"
#include "engine/platform/QuietErrors.h"
#include "engine/platform/SoundDevice.h"

// A signal handler may do very little, so it only sets this flag; Run looks at it on each turn and
// quits from there.
static volatile std::sig_atomic_t isTerminalClosed = 0;

static double SecondsOf(clockid_t clock) {
    timespec time{};
    clock_gettime(clock, &time);
    return double(time.tv_sec) + double(time.tv_nsec) / 1e9;
}

// The one clock stands still while the machine sleeps, the other does not.
static double SecondsAsleep() {
    return SecondsOf(CLOCK_BOOTTIME) - SecondsOf(CLOCK_MONOTONIC);
}

// Where the system doesn't tell, each run counts as a boot of its own.
static std::string IdOfThisBoot() {
    std::ifstream file("/proc/sys/kernel/random/boot_id");
    std::string id;
    // Reading also fails when the file could not be opened, so this one test covers both cases.
    if (!(file >> id)) id = std::to_string(std::random_device{}());
    return id;
}

App::App(Screen::Kind kind, Vec2 pixels) : screen_(kind, pixels), bootId_(IdOfThisBoot()) {
    // Otherwise SDL would make mouse events from touches and touches from the mouse, and one press
    // would arrive twice under two finger numbers.
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");
    // SDL can begin with text input switched on. Step acts only when typing_ changes, so both have
    // to start as off.
    SDL_StopTextInput();
    // Who started the game with nohup wants it to stay.
    if (std::signal(SIGHUP, SIG_IGN) != SIG_IGN) std::signal(SIGHUP, [](int) { isTerminalClosed = 1; });
    Device::Set(this);
    TellScreen();
}

// The backend is withdrawn while the members it answers from still exist.
App::~App() {
    Device::Set(nullptr);
}

// Works without an App: the box has no parent window, and SDL allows it before anything is
// initialised.
void App::Tell(const std::string& title, const std::string& message) {
    const QuietErrors quiet;
    SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_INFORMATION, title.c_str(), message.c_str(), nullptr);
}

// A limit of zero or less means none. Time spent paused counts towards the limit, because start
// never moves.
void App::Run(double seconds) {
    const double perSecond = double(SDL_GetPerformanceFrequency());
    const auto now = [&] { return double(SDL_GetPerformanceCounter()) / perSecond; };
    const double start = now();
    double last = start, asleep = SecondsAsleep();
    while (!World::IsQuitting() && (seconds <= 0 || now() - start < seconds)) {
        SDL_Event event;
        while (SDL_PollEvent(&event)) Take(event);
        if (isTerminalClosed) World::Quit();
        // Only the growth since the last turn counts: with asleep at 100 and the clocks now 130
        // apart, slept is 30 and asleep becomes 130, so the next turn finds 0.
        const double slept = SecondsAsleep() - asleep;
        asleep += slept;
        LostTime::seconds += slept;
        // A sleep may come without any event, so the game is led through a pause and back, which
        // drops touches and saves the settings. When already paused this must not run, as the
        // second call would end that pause.
        if (slept > 1 && !paused_) {
            Pause(true);
            Pause(false);
        }
        if (paused_) {
            // Without a place to put it, the event stays in the queue for the next turn's polling.
            // The limit of 100 ms keeps the checks above running.
            SDL_WaitEventTimeout(nullptr, 100);
            const double paused = now() - last;
            HoldOffScreenSaver(paused);
            LostTime::seconds += paused;
            // Paused time is booked as lost and skipped here, so that the first turn afterwards
            // does not try to catch up on it.
            last += paused;
            continue;
        }
        const double time = now();
        // With nothing left over, 0.055 s gives three steps and keeps 0.005 s for later. All three
        // share one picture.
        const int frames = clock_.FramesAfter(time - last);
        HoldOffScreenSaver(time - last);
        SoundDevice::Pass(time - last);
        last = time;
        for (int i = 0; i < frames && !World::IsQuitting(); ++i) Step();
        // IsPictureDue counts its calls, so it must be asked only on turns that played a step. A
        // turn without a picture sleeps until the next frame instead.
        if (frames > 0 && IsPictureDue())
            Draw();
        else
            SDL_Delay(Uint32(clock_.UntilNext() * 1000));
    }
}

// Ten pictures a second are enough for a window that only lies there, and thirty for a menu in which only the scenery
// moves. The next touch brings back sixty.
bool App::IsPictureDue() {
    constexpr double REST_BEGINS = 5;
    const bool isAtRest = sleep_.Idle() > REST_BEGINS && !Stir::IsRecent();
    // Being watched outweighs a lost focus, and that outweighs rest. At 6, five calls are refused
    // and the sixth draws: ten pictures out of sixty frames.
    const int framesAPicture = isWatched_ ? 1 : !focused_ ? 6 : isAtRest ? 2 : 1;
    if (++framesUndrawn_ < framesAPicture) return false;
    framesUndrawn_ = 0;
    return true;
}

void App::Step() {
    // typing_ mirrors what SDL was last told, so the calls are made only when the game's wish
    // changes.
    if (Input::IsTextAskedFor() != typing_) {
        typing_ = !typing_;
        typing_ ? SDL_StartTextInput() : SDL_StopTextInput();
    }
    TellScreen();
    // Held for the whole step, so that SecondsSinceBoot gives one answer throughout; outside of a
    // step it reads the clock.
    frameSinceBoot_ = SecondsOf(CLOCK_BOOTTIME);
    World::Step();
    frameSinceBoot_.reset();
}

void App::Draw() {
    const Vec2 pixels = screen_.Pixels();
    // A minimised window reports no pixels. A screenshot asked for meanwhile stays pending until a
    // picture is drawn.
    if (pixels.x < 1 || pixels.y < 1) return;
    ::Picture::Draw(list_, ::Picture::FilledPart(pixels));
    screen_.Draw(list_);
    // Has to happen before Present, after which the drawn pixels need no longer be there to read.
    if (std::exchange(saveNext_, false)) SaveScreenshot();
    screen_.Present();
}

// Draws without asking whether a picture is due, and plays no step. Reading comes before Present
// here too.
Bitmap App::Picture() {
    ::Picture::Draw(list_, ::Picture::FilledPart(screen_.Pixels()));
    screen_.Draw(list_);
    Bitmap image = screen_.Read();
    screen_.Present();
    return image;
}

void App::TellScreen() {
    const Vec2 pixels = screen_.Pixels();
    // A window without pixels keeps the last known size, so positions can still be converted.
    if (pixels == pixels_ || pixels.x < 1 || pixels.y < 1) return;
    pixels_ = pixels;
    const Vec2 canvas = ::Picture::CanvasSize(::Picture::FilledPart(pixels));
    // A notch of 60 on a canvas 1600 wide leaves 1480 in the middle, from 60 to 1540.
    Input::SetScreen(canvas, {notch_, 0, canvas.x - 2 * notch_, canvas.y});
}

void App::HoldOffScreenSaver(double secondsPassed) {
    sleep_.Pass(secondsPassed);
    // SDL is asked for the present state instead of keeping a copy, and is called only when that
    // differs from what the timer wants.
    const bool isHeldOff = !SDL_IsScreenSaverEnabled();
    if (sleep_.KeepsAwake() != isHeldOff) isHeldOff ? SDL_EnableScreenSaver() : SDL_DisableScreenSaver();
}

void App::SetNotch(float width) {
    notch_ = width;
    // Forgetting the size makes TellScreen see a change; with the same size it would return before
    // passing on the new notch.
    pixels_ = {};
    TellScreen();
}

// Mouse positions come in window points, which can be larger than pixels. Dividing by the size in
// the same points gives a share that fits both.
Vec2 App::ToCanvas(float x, float y) const {
    int width = 1, height = 1;
    SDL_GetWindowSize(screen_.window(), &width, &height);
    return PartToCanvas({x / float(std::max(1, width)), y / float(std::max(1, height))});
}

Vec2 App::PartToCanvas(Vec2 part) const {
    const Vec2 filled = ::Picture::FilledPart(pixels_), canvas = ::Picture::CanvasSize(filled);
    // With 2000 pixels of which 1600 are filled, a part of 0.9 becomes 0.4 * 2000 / 1600 + 0.5 =
    // 1, the canvas's right edge. Points on the side bands fall outside of the canvas. The height
    // is only turned over, since y points up there.
    const float across = filled.x > 0 ? ((part.x - 0.5f) * pixels_.x / filled.x) + 0.5f : part.x;
    return {across * canvas.x, (1 - part.y) * canvas.y};
}

static bool IsByPlayer(const SDL_Event& event) {
    constexpr Uint32 KINDS[] = {SDL_KEYDOWN,    SDL_MOUSEMOTION, SDL_MOUSEBUTTONDOWN,
                                SDL_MOUSEWHEEL, SDL_FINGERDOWN,  SDL_FINGERMOTION};
    return std::ranges::find(KINDS, event.type) != std::end(KINDS);
}

void App::Take(const SDL_Event& event) {
    if (IsByPlayer(event)) sleep_.NoteInput();
    switch (event.type) {
        case SDL_QUIT:
        case SDL_APP_TERMINATING: World::Quit(); break;
        case SDL_APP_LOWMEMORY: World::TellLowMemory(); break;
        case SDL_APP_WILLENTERBACKGROUND: Pause(true); break;
        case SDL_APP_DIDENTERFOREGROUND: Pause(false); break;
        case SDL_AUDIODEVICEREMOVED:
            // Lost microphones do not concern the sound output.
            if (!event.adevice.iscapture) SoundDevice::Lose(event.adevice.which);
            break;
        case SDL_WINDOWEVENT: TakeWindow(event); break;
        case SDL_KEYDOWN:
        case SDL_KEYUP: TakeKey(event); break;
        case SDL_TEXTINPUT: Input::Type({Typing::Text, event.text.text}); break;
        case SDL_MOUSEWHEEL: Input::TurnWheel(event.wheel.preciseY); break;
        case SDL_MOUSEMOTION: {
            const Vec2 position = ToCanvas(float(event.motion.x), float(event.motion.y));
            Input::HoverAt(position);
            // The mouse hovers all the time but is finger 0 only while its left button is held.
            if (event.motion.state & SDL_BUTTON_LMASK) Input::FingerMoved(0, position);
            break;
        }
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP: {
            if (event.button.button != SDL_BUTTON_LEFT) break;
            const Vec2 position = ToCanvas(float(event.button.x), float(event.button.y));
            const bool isDown = event.type == SDL_MOUSEBUTTONDOWN;
            SDL_CaptureMouse(isDown ? SDL_TRUE : SDL_FALSE);  // a finger that ends outside of the window ends here too
            isDown ? Input::FingerDown(0, position) : Input::FingerUp(0, position);
            break;
        }
        case SDL_FINGERDOWN:
        case SDL_FINGERMOTION:
        case SDL_FINGERUP: TakeFinger(event); break;
        default: break;
    }
}

void App::TakeFinger(const SDL_Event& event) {
    // An unknown finger gets an entry of 0 here, which means no number yet, as 0 belongs to the
    // mouse. It then takes the lowest free one: with 1 and 3 in use, 2.
    int& finger = fingers_[event.tfinger.fingerId];
    if (finger == 0) {
        const auto isTaken = [&](int number) {
            return std::any_of(fingers_.begin(), fingers_.end(),
                               [&](const auto& other) { return other.second == number; });
        };
        int number = 1;
        while (isTaken(number)) ++number;
        finger = number;
    }
    const Vec2 position = PartToCanvas({event.tfinger.x, event.tfinger.y});
    if (event.type == SDL_FINGERDOWN) Input::FingerDown(finger, position);
    if (event.type == SDL_FINGERMOTION) Input::FingerMoved(finger, position);
    if (event.type == SDL_FINGERUP) {
        Input::FingerUp(finger, position);
        // finger refers into this entry, so it must not be used after the erasing.
        fingers_.erase(event.tfinger.fingerId);
    }
}

void App::TakeKey(const SDL_Event& event) {
    const SDL_Keycode key = event.key.keysym.sym;
    const bool isDown = event.type == SDL_KEYDOWN, isBack = key == SDLK_ESCAPE || key == SDLK_AC_BACK;
    // What ends the typing does not go back as well.
    if (isDown && isBack) mayGoBack_ = !typing_;
    // While typing, a pressed key does nothing but edit, so F3, F11 and F12 have no effect.
    // Releases go on below, and a tool key let go now is still reported.
    if (typing_ && isDown) {
        struct Edit {
            SDL_Keycode code;
            Typing::Key key;
        };
        constexpr Edit EDITS[] = {
            {SDLK_BACKSPACE, Typing::Backspace}, {SDLK_DELETE, Typing::Delete},  {SDLK_LEFT, Typing::Left},
            {SDLK_RIGHT, Typing::Right},         {SDLK_HOME, Typing::Home},      {SDLK_END, Typing::End},
            {SDLK_RETURN, Typing::Enter},        {SDLK_KP_ENTER, Typing::Enter}, {SDLK_TAB, Typing::Tab},
            {SDLK_ESCAPE, Typing::Escape},       {SDLK_AC_BACK, Typing::Escape}};
        for (const Edit& edit : EDITS)
            if (edit.code == key) Input::Type({edit.key, {}});
        if (key == SDLK_v && (event.key.keysym.mod & KMOD_CTRL)) Input::Type({Typing::Text, Clipboard()});
        return;
    }
    // The back key acts when it is let go, as it does on phones.
    if (!isDown && isBack && std::exchange(mayGoBack_, false)) Input::PressBack();
    constexpr std::pair<SDL_Keycode, ToolKey> TOOL_KEYS[] = {{SDLK_UP, ToolKey::Up},
                                                             {SDLK_DOWN, ToolKey::Down},
                                                             {SDLK_LEFT, ToolKey::Left},
                                                             {SDLK_RIGHT, ToolKey::Right},
                                                             {SDLK_F1, ToolKey::Console}};
    for (const auto& [code, toolKey] : TOOL_KEYS)
        if (!isDown && code == key) Keys::Release(toolKey);
    // Repeats of a held key would switch the full screen back and forth.
    if (!isDown || event.key.repeat) return;
    if (key == SDLK_F11) {
        const bool isFull = SDL_GetWindowFlags(screen_.window()) & SDL_WINDOW_FULLSCREEN_DESKTOP;
        SDL_SetWindowFullscreen(screen_.window(), isFull ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP);
    }
    if (key == SDLK_F3) DebugDraw::Show("all", !DebugDraw::IsShown("all"));
    if (key == SDLK_F12) saveNext_ = true;
}

void App::TakeWindow(const SDL_Event& event) {
    switch (event.window.event) {
        case SDL_WINDOWEVENT_FOCUS_GAINED:
            focused_ = true;
            World::TellFocus(true);
            break;
        case SDL_WINDOWEVENT_FOCUS_LOST:
            focused_ = false;
            // Losing the focus does not pause: steps go on, only touches end and pictures become
            // rarer.
            LoseTouches();
            World::TellFocus(false);
            break;
        case SDL_WINDOWEVENT_LEAVE: Input::HoverAt({}); break;
        case SDL_WINDOWEVENT_MINIMIZED: Pause(true); break;
        case SDL_WINDOWEVENT_RESTORED:
        // A minimised window may come back maximised, so both end the pause.
        case SDL_WINDOWEVENT_MAXIMIZED: Pause(false); break;
        default: break;
    }
}

// Nobody will tell how they end.
void App::LoseTouches() {
    Input::CancelTouches();
    fingers_.clear();
}

void App::Pause(bool paused) {
    // Pauses are not counted: a second one in a row is ignored, and a single false ends them all.
    if (std::exchange(paused_, paused) == paused) return;
    if (paused) LoseTouches();
    World::TellPaused(paused);
    SoundDevice::Pause(paused);
    // A phone may end a game in the background without a word.
    if (paused) Settings::Save();
}

void App::SaveScreenshot() {
    char name[64];
    const std::time_t now = std::time(nullptr);
    // The name is exact to the second, so a second picture within it replaces the first.
    std::strftime(name, sizeof name, "crestfall-%Y%m%d-%H%M%S.png", std::localtime(&now));
    if (screen_.Read().Save(name))
        Log::Info(std::string("screenshot saved: ") + name);
    else
        Log::Warning(std::string("the screenshot could not be written: ") + name);
}

std::string App::Clipboard() {
    char* text = SDL_GetClipboardText();
    // The text is copied before SDL's own is freed, and null becomes an empty string.
    std::string copy = text ? text : "";
    SDL_free(text);
    return copy;
}

void App::SetClipboard(const std::string& text) {
    SDL_SetClipboardText(text.c_str());
}

bool App::OpenLink(const std::string& address) {
    // Nothing but web pages and mail: other kinds of address could start programs.
    const bool isAllowed =
        address.starts_with("https://") || address.starts_with("http://") || address.starts_with("mailto:");
    return isAllowed && SDL_OpenURL(address.c_str()) == 0;
}

std::string App::Language() {
    std::string language = "en";
    if (SDL_Locale* locales = SDL_GetPreferredLocales()) {
        // The first locale is the one the user prefers most. Its text lies in the block freed
        // below, so it is copied first.
        if (locales[0].language) language = locales[0].language;
        SDL_free(locales);
    }
    return language;
}

std::string App::Name() {
    return "Computer";
}

std::string App::System() {
    return SDL_GetPlatform();
}

int App::Cores() {
    return SDL_GetCPUCount();
}

int App::Megabytes() {
    return SDL_GetSystemRAM();
}

float App::Dpi() {
    float dpi = 0;
    SDL_GetDisplayDPI(SDL_GetWindowDisplayIndex(screen_.window()), nullptr, &dpi, nullptr);
    // Turns dots per inch into canvas units per inch: 320 dpi on 3200 pixels with a canvas 1600
    // wide gives 160. When SDL does not know, the result is 0.
    return dpi * ::Picture::CanvasSize(pixels_).x / std::max(1.0f, float(pixels_.x));
}

double App::SecondsSinceBoot() {
    return frameSinceBoot_ ? *frameSinceBoot_ : SecondsOf(CLOCK_BOOTTIME);
}

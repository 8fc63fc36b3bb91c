/*
 * Plays the game from inside its own process, frame by frame, on a clock that the driver holds.
 * Start or StartIn sets a game going, and Step then advances it; waiting, tapping, dragging and
 * typing all come down to input followed by Step. Targets are given as names that Sight looks up
 * or, for touches, as points on the canvas. What goes wrong is thrown as Failure, including error
 * lines that the game logs, which are gathered by a listener and raised by the next Step. Quit
 * ends a game with its savings, Kill without them.
 */
#include "Driver.h"

#include <cstdio>

#include "SharedScreen.h"
#include "Sight.h"
#include "engine/core/Input.h"
#include "engine/core/LostTime.h"
#include "engine/core/Random.h"
#include "engine/core/Settings.h"
#include "engine/core/World.h"
#include "engine/draw/Picture.h"
#include "engine/scene/Pool.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/ScrollView.h"
#include "foundation/LocalizeService.h"
#include "foundation/PlayerSceneData.h"
#include "foundation/StoredSettings.h"
#include "profile/GameDataHelper.h"
#include "profile/PlayerData.h"
#include "startup/Services.h"

namespace fs = std::filesystem;

namespace {

// Rounds to the nearest frame, so a time shorter than half a frame gives none.
int FramesOf(float seconds) {
    return int(std::lround(seconds / FRAME_SECONDS));
}

// Reads "120,45.5" as a point and anything else as a name. Text after the second number is
// ignored, so a name that begins like a pair of numbers counts as a point.
std::optional<Vec2> AsPoint(const std::string& target) {
    Vec2 point;
    return std::sscanf(target.c_str(), "%f,%f", &point.x, &point.y) == 2 ? std::optional(point) : std::nullopt;
}

void Empty(const fs::path& folder) {
    // The entries are listed in full before the first is removed, because a directory iterator
    // promises nothing about entries that change under it. The folder itself stays.
    for (const fs::directory_entry& entry : std::vector(fs::directory_iterator(folder), {})) fs::remove_all(entry);
}

// A thread that stores a battle may rename a file just while it is copied: then the copy begins again.
void Snapshot(const fs::path& from, const fs::path& to) {
    std::error_code error;
    for (int attempt = 0; attempt < 100; ++attempt) {
        // A broken attempt leaves files behind, and fs::copy without an overwrite option reports
        // an error for a file that already exists.
        Empty(to);
        fs::copy(from, to, fs::copy_options::recursive, error);
        if (!error) return;
    }
    throw Driver::Failure("the data folder cannot be copied: " + error.message());
}

}  // namespace

// The data folder in use is remembered before another takes its place, so that the destructor can
// put it back.
Driver::Driver(DriverOptions given)
    : options(std::move(given)),
      dataBefore_(Files::DataFolder()),
      log_([this](LogLevel level, std::string_view line) {
          // Errors are only gathered here. Throwing would unwind through the game code that logged
          // the line; ThrowNewError does it later, between frames. The lock is there because a
          // line may come from another thread.
          if (level == LogLevel::Error) {
              const std::lock_guard lock(errorsLock_);
              errors_.emplace_back(line);
          }
          if (options.showsLog) std::fprintf(stderr, "%.*s\n", int(line.size()), line.data());
      }),
      clock_(options.now) {
    MayNeedSharedScreen();
    if (options.data.empty())
        scratch_.emplace();
    else
        Files::UseDataFolder(options.data);
    // The settings in memory belong to the folder used before.
    Settings::Reload();
    if (options.language.empty()) return;
    Settings::Set(PLAYER_PREF::AppLanguage, options.language);
    Settings::Set(PLAYER_PREF::AppLanguageSelectType, int(LocalizeService::LanguageSelectType::CUSTOM));
    Settings::Save();
}

Driver::~Driver() {
    // Must come first: Quit still saves the settings, and they belong in this driver's folder and
    // not in the one restored below.
    Quit();
    scratch_.reset();
    Files::UseDataFolder(dataBefore_);
    Settings::Reload();
    Log::SetEnabled(true);
}

// Common start of Start and StartIn; a game still running is quit first. The shared random numbers
// get a seed one higher at each start, so a restart differs from the start before it, yet the same
// series of starts can be repeated. The scene's seed stays the same.
void Driver::Begin() {
    Quit();
    isRunning_ = true;
    Random::Shared() = Random(options.seed + uint64_t(starts_++));
    PLAYER_SCENE_DATA::setup.seed = options.seed;
    TellScreen();
}

Screen& Driver::screen() const {
    return SharedScreen(options.size);
}

void Driver::TellScreen() const {
    const Vec2 canvas = ::Picture::CanvasSize(::Picture::FilledPart(options.size));
    // The notch holds the left and the right margin. A canvas 1000 wide with a notch of 40 and 20
    // leaves a free part that begins at 40 and is 940 wide.
    Input::SetScreen(canvas, {options.notch.x, 0, canvas.x - options.notch.x - options.notch.y, canvas.y});
}

void Driver::Start() {
    Begin();
    // Tells Restart to go through Start again and not into a single scene.
    firstScene_.reset();
    StartGame();
    Step();
}

// With an empty name the services start but no scene is loaded. The name is kept even then, so
// Restart comes back here.
void Driver::StartIn(const std::string& scene) {
    Begin();
    firstScene_ = scene;
    StartServices();
    if (!scene.empty()) Scenes::Load(scene);
    Step();
}

void Driver::End() {
    // The time is read before the world is cleared and set again afterwards, so the next game goes
    // on from the moment this one ended.
    const int64_t now = World::Now();
    World::Clear();
    Pool::Clear();
    ForgetHandOvers();
    clock_.Set(now);
    isRunning_ = false;
}

// Does nothing when no game runs, which lets Begin, Step and the destructor call it freely. The
// settings are saved after End, so what ending objects change in them is stored too.
void Driver::Quit() {
    if (!isRunning_) return;
    World::Quit();
    End();
    Settings::Save();
}

// Ends the game as if its process had been killed. The data folder is copied, the world is taken
// down, and then the copy replaces whatever the ending objects have written.
void Driver::Kill() {
    if (!isRunning_) return;
    GameDataHelper::Finish();
    // Objects that end still write; a killed process does not.
    const fs::path data = Files::DataFolder();
    const Files::ScratchFolder kept;
    // Set again after the second folder is made, so that the writes during End go to the real
    // folder and leave the copy alone.
    Files::UseDataFolder(data);
    Snapshot(data, kept.path);
    End();
    // Comes before the emptying, so that a save begun during End cannot land on the restored
    // files.
    GameDataHelper::Finish();
    Empty(data);
    fs::copy(kept.path, data, fs::copy_options::recursive);
    // Drops changes to the settings that were made in memory but had not reached the disk.
    Settings::Reload();
}

void Driver::Restart() {
    if (firstScene_)
        StartIn(std::string(*firstScene_));
    else
        Start();
}

void Driver::ComposeWhenDue() {
    // Zero turns composing off; with 3, every third frame is composed, counted across calls of
    // Step. The list is dropped afterwards, so the drawing code runs without anything reaching the
    // screen.
    if (options.composesEvery == 0 || ++framesUncomposed_ < options.composesEvery) return;
    framesUncomposed_ = 0;
    DrawList list;
    ::Picture::Draw(list, ::Picture::FilledPart(options.size));
}

std::vector<std::string> Driver::Errors() const {
    const std::lock_guard lock(errorsLock_);
    return errors_;
}

void Driver::ThrowNewError() {
    const std::lock_guard lock(errorsLock_);
    // Marks all errors so far as told and names the first new one. With two told and five
    // gathered, the third is thrown and the next call is silent until a sixth arrives. Errors
    // still returns the whole list.
    const size_t told = std::exchange(errorsTold_, errors_.size());
    if (told < errors_.size() && !options.mayLogErrors) throw Failure("the game logged: " + errors_[told]);
}

// Calling this without a running game is a failure, but a game that quits during the call is not:
// the remaining frames are dropped and the call returns.
void Driver::Step(int frames) {
    for (int frame = 0; frame < frames; ++frame) {
        if (!isRunning_) throw Failure("the game is not running");
        // Set again before every frame, since the player data may appear or be replaced while the
        // game runs.
        if (options.skipsPopUp && PlayerData::Instance) PlayerData::Instance->hasShowOffer = true;
        if (options.skipsCalendar && PlayerData::Instance) PlayerData::Instance->calendarRestsUntil = INT32_MAX;
        World::Step();
        ComposeWhenDue();
        if (World::IsQuitting()) Quit();
        // After Quit, so that errors logged while the game ends are raised as well.
        ThrowNewError();
        if (!isRunning_) return;
    }
}

void Driver::Wait(float seconds) {
    Step(FramesOf(seconds));
}

// Tests before it steps, so a condition that already holds costs no frame. A limit of two frames
// allows three tests.
void Driver::WaitUntil(const std::function<bool()>& test, const std::string& what, float atMost) {
    for (int frames = FramesOf(atMost); !test(); --frames) {
        if (frames <= 0) throw Failure("waited in vain for " + what);
        Step();
    }
}

// Waits until the target is in sight and at rest: two tests in a row must find it, with its middle
// moved by less than 2 in x and y together. A move of 1 and 0.5 passes. Something that handles
// clicks must also be reachable by touch.
void Driver::WaitFor(const std::string& target, float atMost) {
    std::optional<Vec2> last;
    const auto isThere = [&] {
        const Ref<Object> object = Find(target);
        // Clears the last place on every test, so a target that vanishes or gets covered in
        // between has to prove its rest anew.
        const std::optional<Vec2> before = std::exchange(last, std::nullopt);
        if (!object || (Pointer::FindHandler(object, PointerKind::Click) && !Sight::Reach(*object))) return false;
        last = Sight::Middle(*object);
        return before && std::abs(before->x - last->x) + std::abs(before->y - last->y) < 2;
    };
    WaitUntil(isThere, target, atMost);
}

void Driver::WaitGone(const std::string& target, float atMost) {
    WaitUntil([&] { return !Find(target); }, target + " to go", atMost);
}

void Driver::MoveCalendar(int64_t seconds) {
    // Time forward moves the clock through Set; time back goes through SetWallOnly.
    seconds < 0 ? SetClock(seconds) : clock_.Set(World::Now() + seconds);
}

void Driver::SetClock(int64_t seconds) {
    clock_.SetWallOnly(World::Now() + seconds);
}

// Lets time pass without stepping the world; only the Outsider component, if there is one, is
// updated in slices of a frame. The lost time gets the full value, while the calendar moves by
// whole seconds: 2.5 moves it by 2.
void Driver::Hang(double seconds) {
    const Ref<Outsider> outsider = World::FindComponent<Outsider>();
    for (double passed = 0; outsider && passed < seconds; passed += FRAME_SECONDS) outsider->Update(FRAME_SECONDS);
    LostTime::seconds += seconds;
    MoveCalendar(int64_t(seconds));
}

// Focus and pause are given back in the reverse order of their loss. The last Step lets the game
// react to its return.
void Driver::Background(double seconds) {
    Input::CancelTouches();
    World::TellFocus(false);
    World::TellPaused(true);
    Hang(seconds);
    World::TellPaused(false);
    World::TellFocus(true);
    Step();
}

void Driver::Tap(const std::string& target) {
    Vec2 place = TouchPlace(target);
    // He who aims at a thing has seen that it is there.
    for (int frames = 60; frames > 0 && !AsPoint(target) && Pointer::Ignores(place); --frames) {
        Step();
        // The target may have moved meanwhile. CanTap is asked first because TouchPlace throws for
        // a target that is covered for a moment.
        if (CanTap(target)) place = TouchPlace(target);
    }
    TapAt(place);
}

void Driver::TapAt(Vec2 point) {
    Press(point);
    Release();
}

void Driver::Drag(const std::string& from, const std::string& to, float seconds) {
    // The start must take a touch; the end only has to be in sight.
    DragAt(TouchPlace(from), Place(to), seconds);
}

void Driver::DragAt(Vec2 from, Vec2 to, float seconds) {
    Press(from);
    MoveTo(to, seconds);
    Release();
}

void Driver::Press(Vec2 point) {
    // Kept because MoveTo starts from it and Release lifts the finger there.
    finger_ = point;
    Input::FingerDown(0, point);
    Step(2);
}

void Driver::MoveTo(Vec2 point, float seconds) {
    const Vec2 from = finger_;
    // At least one frame, so that even a move of no duration arrives. With three frames the finger
    // stands at one third, two thirds and exactly at the point.
    const int frames = std::max(1, FramesOf(seconds));
    for (int frame = 1; frame <= frames; ++frame) {
        finger_ = Lerp(from, point, float(frame) / float(frames));
        Input::FingerMoved(0, finger_);
        Step();
    }
}

void Driver::Release() {
    Input::FingerUp(0, finger_);
    Step(2);
}

void Driver::ScrollTo(const std::string& target) {
    for (int drags = 0; drags < 60; ++drags) {
        std::vector<Ref<Object>> named = Sight::Named(target);
        if (named.empty()) named = Sight::Named(target, Inactive::Included);  // the shop switches off what is far out
        if (named.empty()) break;
        const Ref<ScrollView> view = named.front()->GetInParents<ScrollView>();
        if (!view) break;
        const Vec2 from = Sight::Middle(view->object()), at = Sight::Middle(*named.front());
        const Rect window = view->rect().Local();
        // Drags from the middle of the view by at most a third of its size, so the finger stays
        // inside. In a view 600 high, a target 400 away is brought 200 nearer, and the next round
        // does the rest. An axis that the view does not scroll stays at 0.
        const Vec2 way{view->horizontal ? std::clamp(from.x - at.x, -window.width / 3, window.width / 3) : 0,
                       view->vertical ? std::clamp(from.y - at.y, -window.height / 3, window.height / 3) : 0};
        const bool isInside = std::abs(from.x - at.x) < window.width / 2 && std::abs(from.y - at.y) < window.height / 2;
        if (isInside && CanTap(target)) return;
        Press(from);
        MoveTo(from + way, 0.15f);
        Wait(0.3f);  // a finger that has come to rest leaves nothing gliding
        Release();
        Wait(0.4f);
    }
    throw Failure("cannot scroll to " + target);
}

void Driver::Type(const std::string& text) {
    for (size_t begin = 0; begin < text.size();) {
        // Splits the text at line breaks and backspaces, which are sent as keys. "ab", a backspace
        // and a line break give one text and two keys, all sent before the game takes its next
        // frame.
        const size_t key = std::min(text.find_first_of("\n\b", begin), text.size());
        if (key > begin) Input::Type({Typing::Text, text.substr(begin, key - begin)});
        if (key < text.size()) Input::Type({text[key] == '\n' ? Typing::Enter : Typing::Backspace, {}});
        begin = key + 1;
    }
    Step(2);
}

void Driver::Back() {
    Input::PressBack();
    Step(2);
}

// Prefers an object that a touch can reach. If there is none, the first visible one is returned
// although it is covered, and null if nothing of that name is in sight.
Ref<Object> Driver::Find(const std::string& target) const {
    Ref<Object> covered;
    for (const Ref<Object>& object : Sight::Named(target)) {
        if (!Sight::IsSeen(*object)) continue;
        if (Sight::Reach(*object)) return object;
        if (!covered) covered = object;
    }
    return covered;
}

bool Driver::CanTap(const std::string& target) const {
    return std::ranges::any_of(Sight::Named(target), [](const auto& object) { return bool(Sight::Reach(*object)); });
}

Vec2 Driver::Place(const std::string& target) const {
    if (const auto point = AsPoint(target)) return *point;
    const Ref<Object> object = Find(target);
    if (!object) throw Failure(target + " is not to be seen");
    return Sight::Middle(*object);
}

// Unlike Place, insists on a spot where a touch arrives, which need not be the middle. The failure
// names what lies over the first object of that name, if anything does.
Vec2 Driver::TouchPlace(const std::string& target) const {
    if (const auto point = AsPoint(target)) return *point;
    const std::vector<Ref<Object>> named = Sight::Named(target);
    if (named.empty()) throw Failure("there is no " + target);
    for (const Ref<Object>& object : named)
        if (const auto point = Sight::Reach(*object)) return *point;
    const Ref<Object> top = Pointer::TopAt(Sight::Middle(*named.front()));
    throw Failure(target + (top ? " is covered by " + Sight::PathOf(*top) : " is off the screen or takes no touches"));
}

std::string Driver::TextOf(const std::string& target) const {
    if (const Ref<Object> object = Find(target)) return Sight::TextBelow(*object);
    if (!target.empty()) throw Failure(target + " is not to be seen");
    // Reached only with an empty target for which Find gives nothing: then the texts below all
    // roots are joined, one line break after each.
    std::string text;
    for (const Object* root : World::Roots())
        if (const std::string below = Sight::TextBelow(*root); !below.empty()) text += below + "\n";
    return text;
}

void Driver::ExpectText(const std::string& target, const std::string& part) const {
    const std::string text = TextOf(target);
    if (text.find(part) == std::string::npos) throw Failure("expected \"" + part + "\", but it reads:\n" + text);
}

fs::path Driver::Picture(const std::string& name) {
    DrawList list;
    ::Picture::Draw(list, ::Picture::FilledPart(screen().Pixels()));
    screen().Draw(list);
    // Read before Present hands the image on. No frame is stepped, so taking a picture does not
    // advance the game.
    const Bitmap picture = screen().Read();
    screen().Present();
    const fs::path file = options.pictures / (name + ".png");
    // The name may contain folders: "menu/shop" makes the folder menu if it is not there yet.
    fs::create_directories(file.parent_path());
    if (!picture.Save(file)) throw Failure(file.string() + " cannot be written");
    return file;
}

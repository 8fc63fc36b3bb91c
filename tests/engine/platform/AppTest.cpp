// What comes in through the window, without one.
#include "engine/platform/App.h"

#include <SDL.h>
#include <gtest/gtest.h>

#include "engine/core/Input.h"
#include "engine/core/LostTime.h"
#include "engine/core/World.h"
#include "engine/draw/Picture.h"

namespace {
// Notes in each frame what the game would see.
struct Witness : Component {
    // Grows by a word for each thing noticed and is never cleared, so the tests compare the whole
    // story in order, with a space after each entry.
    std::string seen;
    void Update(float) override {
        if (Input::BackPressed()) seen += "back ";
        for (const Typing& typing : Input::Typed()) {
            seen += "key ";
            // Escape ends the typing from within the frame, so that the same key press could still
            // be taken for a step back if the two were not kept apart.
            if (typing.key == Typing::Escape) Input::AskForText(false);
        }
        for (const Touch& touch : Input::Touches())
            if (touch.phase != Touch::Still) seen += "touch" + std::to_string(touch.phase) + " ";
    }
};

class AppTest : public testing::Test {
protected:
    AppTest() : witness(Object::Create("witness")->Add<Witness>()) {}
    // The body runs before the members are destroyed, so the objects go while the app still lives.
    ~AppTest() override { World::Clear(); }

    void Key(SDL_Keycode code, bool isDown) {
        SDL_Event event{};
        event.type = isDown ? SDL_KEYDOWN : SDL_KEYUP;
        event.key.keysym.sym = code;
        Send(event);
    }
    void Send(SDL_Event& event) {
        SDL_PushEvent(&event);
        PassFrames();
    }
    // Not by time: a busy machine may let it pass without a frame.
    void PassFrames() {
        // Two frames by count: begun at frame 7, it runs on until frame 9. A world that is
        // quitting ends the wait, too.
        for (const uint64_t first = World::Frame(); World::Frame() < first + 2 && !World::IsQuitting();) app.Run(0.05);
    }

    // Members are built in this order, so the app is there before the witness is created.
    App app{Screen::Offscreen, {192, 108}};
    Ref<Witness> witness;
};
}  // namespace

// By it a duel knows that the other player has not been too fast.
TEST_F(AppTest, TimeInTheBackgroundIsLost) {
    const double before = LostTime::seconds;
    SDL_Event event{};
    event.type = SDL_APP_WILLENTERBACKGROUND;
    // Pushed directly, since Send would pass frames before the measured run.
    SDL_PushEvent(&event);
    app.Run(0.5);
    EXPECT_GE(LostTime::seconds - before, 0.4);
}

TEST_F(AppTest, TheKeyThatEndsTheTypingDoesNotGoBack) {
    Key(SDLK_ESCAPE, true);
    Key(SDLK_ESCAPE, false);
    EXPECT_EQ(witness->seen, "back ");
    Input::AskForText(true);
    PassFrames();
    Key(SDLK_ESCAPE, true);
    Key(SDLK_ESCAPE, false);
    EXPECT_EQ(witness->seen, "back key ");
}

TEST_F(AppTest, ATouchEndsWhenTheWindowIsLeftForAnother) {
    SDL_Event event{};
    event.type = SDL_MOUSEBUTTONDOWN;
    event.button.button = SDL_BUTTON_LEFT;
    Send(event);
    // SDL_Event is a union: without clearing, the button's data would be read as the window's.
    event = {};
    event.type = SDL_WINDOWEVENT;
    event.window.event = SDL_WINDOWEVENT_FOCUS_LOST;
    Send(event);
    EXPECT_EQ(witness->seen,
              "touch" + std::to_string(Touch::Began) + " touch" + std::to_string(Touch::Cancelled) + " ");
}

TEST_F(AppTest, AWindowOfSizeZeroIsEndured) {
    DrawList list;
    Picture::Draw(list, {0, 0});
    EXPECT_EQ(Picture::CanvasSize({0, 0}), (Vec2{1920, 1080}));
}

TEST_F(AppTest, AVeryLongWindowHasBandsBesideItsPicture) {
    SDL_SetWindowSize(app.screen().window(), 432, 108);
    app.Step();
    SDL_Event event{};
    event.type = SDL_MOUSEMOTION;
    // At 108 pixels of height a picture of 2590 by 1080 is 259 wide, which leaves 86 pixels on the
    // left. The mouse stands on that edge, so x is about 0; one pixel is ten units, hence the
    // tolerance.
    event.motion.x = (432 - 259) / 2;
    Send(event);
    EXPECT_EQ(Input::ScreenSize(), (Vec2{2590, 1080}));
    EXPECT_NEAR(Input::Hover()->x, 0, 10);
}

// Small pictures, drawn without a display and read back pixel by pixel.
#include <gtest/gtest.h>

#include "engine/core/Input.h"
#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Group.h"
#include "engine/draw/Picture.h"
#include "engine/draw/Renderer.h"
#include "engine/platform/Screen.h"

namespace {

// A square of the world in one colour.
class Square : public Renderer {
public:
    Square(float side, Color color) : side(side), color(color) {}
    float side;
    Color color;
    bool fails = false;
    void Draw(DrawList& list) override {
        list.AddRect({-side / 2, -side / 2, side, side}, transform().ToWorld(), color);
        // Fails on purpose after the square is in the list and with a view pushed that is never
        // popped, so whoever calls Draw has to undo the view as well as catch the exception.
        if (fails) {
            list.PushView({});
            throw std::runtime_error("no picture");
        }
    }
};

constexpr Color RED{1, 0, 0, 1}, GREEN{0, 1, 0, 1}, BLUE{0, 0, 1, 1};

// Draws the renderers of the World through one camera onto an offscreen screen of 192 by 108
// pixels. The input screen is ten times as large, which At makes up for when it looks up a pixel.
class PictureTest : public testing::Test {
protected:
    void SetUp() override {
        Input::SetScreen({1920, 1080}, {0, 0, 1920, 1080});
        World::Step();
        camera = Object::Create("camera")->Add<Camera>();
        // Black where nothing is drawn, so "000000" in a test means that nothing is seen there.
        camera->background = {0, 0, 0, 1};
    }
    void TearDown() override { World::Clear(); }

    Ref<Square> Add(float side, Color color, Vec3 position = {}, Ref<Object> parent = nullptr) {
        const Ref<Object> object = Object::Create("square", parent);
        object->transform.SetLocalPosition(position);
        return object->Add<Square>(side, color);
    }
    // The colour at a point of the world, as text: "ff0000".
    std::string At(Vec2 world) {
        // Each call makes the whole picture anew from the present state of the World, so a test
        // can change something and ask again. The pixels are read before Present.
        Picture::Draw(list, screen.Pixels());
        screen.Draw(list);
        const Bitmap image = screen.Read();
        screen.Present();
        // From the 1920 by 1080 of the input screen to the 192 by 108 of the picture.
        const Vec2 point = camera->ToScreen(world) / 10;
        // The y of the screen and the rows of the image run in opposite directions: the middle of
        // the world is at (96, 54), which is row 108 - 1 - 54 = 53.
        const uint8_t* pixel = image.At(int(point.x), image.height - 1 - int(point.y));
        char text[8];
        std::snprintf(text, sizeof text, "%02x%02x%02x", pixel[0], pixel[1], pixel[2]);
        return text;
    }

    Screen screen{Screen::Offscreen, {192, 108}};
    DrawList list;
    Ref<Camera> camera;
};

TEST_F(PictureTest, NearerThingsCoverFartherOnesUnlessTheOrderSaysOtherwise) {
    // The drawing order decides first, then z, then which was added later. Each step below changes
    // one thing and turns the winner round, so a picture left over from the step before could not
    // pass.
    const Ref<Square> first = Add(2, RED), second = Add(2, GREEN);
    EXPECT_EQ(At({}), "00ff00") << "equal: the later one on top";
    first->transform().SetLocalPosition({0, 0, -1});
    EXPECT_EQ(At({}), "ff0000") << "smaller z is nearer";
    second->order = 1;
    EXPECT_EQ(At({}), "00ff00") << "the drawing order comes before z";
    second->object().SetActive(false);
    EXPECT_EQ(At({}), "ff0000");
}

TEST_F(PictureTest, GroupsFadeAllBelowThem) {
    const Ref<Object> outer = Object::Create("outer"), unit = Object::Create("unit", outer);
    const Ref<Group> group = unit->Add<Group>();
    Add(2, RED, {}, unit);
    // Alphas multiply down the tree: 0.5 * 255 rounds to 128, which is 80 in hex, and 0.5 * 0.5 *
    // 255 to 64, which is 40. The outer group works through an object that has no renderer of its
    // own.
    group->alpha = 0.5f;
    EXPECT_EQ(At({}), "800000");
    outer->Add<Group>()->alpha = 0.5f;
    EXPECT_EQ(At({}), "400000");
    group->alpha = 0;
    EXPECT_EQ(At({}), "000000");
}

TEST_F(PictureTest, AGroupUnderAMaskShowsOnlyWhatTheMaskCovers) {
    // The left half of the mask is clear.
    const uint8_t pixels[] = {0, 0, 0, 0, 255, 255, 255, 255};
    const Sprite mask{Textures::Create(2, 1, pixels), {0, 0, 1, 1}, {2, 1}, {}};
    list.Begin(screen.Pixels());
    // The mask of two pixels is stretched over an area 100 wide, so its edge lies at x 50; the
    // points 5 and 95 are read far from it.
    list.BeginGroup(1, &mask, {0, 0, 100, 50});
    list.AddRect({0, 0, 192, 108}, {}, RED);
    // Two that overlap fade as one picture.
    list.PushTint({1, 1, 1, 0.5f});
    // The tint is pushed before the group begins, so it fades the finished group. Two greens in it
    // cover the red by half together and leave 127; faded singly they would leave a quarter, about
    // 64.
    list.BeginGroup(1);
    list.AddRect({0, 0, 192, 20}, {}, GREEN);
    list.AddRect({0, 0, 192, 20}, {}, GREEN);
    list.EndGroup();
    list.PopTint();
    list.EndGroup();
    screen.Draw(list);
    const Bitmap image = screen.Read();
    const auto red = [&](int x, int y) { return int(image.At(x, y)[0]); };
    EXPECT_EQ(red(5, 40), 0) << "masked";
    EXPECT_EQ(red(95, 40), 255) << "seen";
    EXPECT_NEAR(red(95, 10), 127, 1) << "under the half transparent group";
    EXPECT_EQ(red(120, 40), 0) << "outside of the mask's area";
}

TEST_F(PictureTest, AGroupWithinOneForWhichTheSharedTextureHasNoRoomIsDrawnAllTheSame) {
    const Rect whole{0, 0, 192, 108};
    list.Begin(screen.Pixels());
    for (const Color ground : {RED, BLUE}) {
        list.BeginGroup(0.5f);
        list.AddRect(whole, {}, ground);
        list.BeginGroup(1);
        list.AddRect({100, 0, 50, 108}, {}, GREEN);
        list.EndGroup();
        list.EndGroup();
    }
    screen.Draw(list);
    const Bitmap image = screen.Read();
    const auto colour = [&](int x) { return std::vector<int>(image.At(x, 50), image.At(x, 50) + 3); };
    // Red at half is 128, and blue at half over it leaves 64 red and 128 blue.
    EXPECT_EQ(colour(20), (std::vector{64, 0, 128}));
    // The ground of the second shines through its group, as its parts fade one by one.
    EXPECT_EQ(colour(120), (std::vector{0, 160, 64}));
}

TEST_F(PictureTest, OneThatFailsSpoilsNothingElse) {
    int errors = 0;
    // Counts only errors; lines of other levels add nothing.
    const Log::SinkGuard sink([&](LogLevel level, std::string_view) { errors += level == LogLevel::Error; });
    // The failing square has the larger z, so it is drawn before the blue one, which would suffer
    // from a view left behind. Blue reaches 0.5 from the middle and red 1, so at 0.8 only red is
    // seen, drawn before the exception.
    Add(2, RED, {0, 0, 1})->fails = true;
    Add(1, BLUE);
    EXPECT_EQ(At({}), "0000ff");
    EXPECT_EQ(At({0.8f, 0}), "ff0000");
    EXPECT_GT(errors, 0);
}

TEST_F(PictureTest, CameraPointsReadBack) {
    camera->transform().SetLocalPosition({3, -2, -10});
    camera->size = 7;
    const Vec3 point{-1.5f, 4, 0};
    EXPECT_NEAR(Distance(point, camera->ToWorld(camera->ToScreen(point))), 0, 1e-4f);
    // The camera's own position is the middle of its viewport, whatever its size.
    EXPECT_EQ(camera->ToViewport({3, -2}), (Vec2{0.5f, 0.5f}));
    camera->object().SetActive(false);
    // With its only camera inactive the World has no main one.
    EXPECT_FALSE(Camera::Main());
}

}  // namespace

// A screen without a window, and a finger.
#pragma once

#include <gtest/gtest.h>

#include "engine/core/Input.h"
#include "engine/core/World.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"

// Gives each test a fresh world with a 1920 by 1080 screen and an empty canvas. The finger methods
// step the world after each event, so no two events of finger 0 share a frame.
class UiTest : public testing::Test {
protected:
    void SetUp() override {
        Input::SetScreen({1920, 1080}, {0, 0, 1920, 1080});
        World::Step();
        canvas = Object::Create("Canvas");
        canvas->Add<Canvas>();
    }
    void TearDown() override { World::Clear(); }

    // A box with its lower left corner at the given place of its parent.
    Ref<Object> Box(std::string_view name, Rect area, Ref<Object> parent = nullptr) {
        const Ref<Object> box = Object::Create(name, parent ? parent : canvas);
        const Ref<Image> image = box->Add<Image>();
        // The anchor comes first because the place counts from it. It moves the pivot as well,
        // which makes the place that of the lower left corner.
        image->rect().SetAnchor(Anchor::BottomLeft);
        image->rect().SetSize({area.width, area.height});
        image->rect().SetAnchoredPosition({area.x, area.y});
        return box;
    }

    void Down(Vec2 at) { Input::FingerDown(0, at), World::Step(); }
    void Move(Vec2 at) { Input::FingerMoved(0, at), World::Step(); }
    void Up(Vec2 at) { Input::FingerUp(0, at), World::Step(); }
    void Tap(Vec2 at) { Down(at), Up(at); }
    // Fewer steps make a faster finger over the same way. From 200 to 400 in 5 steps it stops at
    // 240, 280, 320, 360 and 400, and is lifted there.
    void Drag(Vec2 from, Vec2 to, int steps = 5) {
        Down(from);
        for (int i = 1; i <= steps; ++i) Move(from + (to - from) * (float(i) / float(steps)));
        Up(to);
    }
    static void Run(float seconds) {
        // Frame times are summed as floats, so the count may be off by a frame. Leave some slack
        // in the seconds.
        for (float t = 0; t < seconds; t += FRAME_SECONDS) World::Step();
    }

    Ref<Object> canvas;
};

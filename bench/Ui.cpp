/*
 * Measures frames of a screen with 100 images and 100 labels: the time with one box moving, the
 * time when an object also comes and goes before each frame, and the allocations of a frame. The
 * three benches share one fixture, which builds the tree, steps and draws it, and clears the world
 * when it is destroyed.
 */
#include "Bench.h"
#include "engine/core/Input.h"
#include "engine/core/World.h"
#include "engine/draw/DrawList.h"
#include "engine/draw/Picture.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

namespace {
// Half pictures in nine slices, half words; one of them moves.
class Elements200 {
public:
    Elements200() {
        Input::SetScreen({1920, 1080}, {0, 0, 1920, 1080});
        const Ref<Object> canvas = Object::Create("Canvas");
        canvas->Add<Canvas>();
        for (int i = 0; i < 100; ++i) {
            const Ref<Object> box = Object::Create("box", canvas);
            const Ref<Image> image = box->Add<Image>();
            image->SetSprite("btn_blue");
            image->rect().SetAnchor(Anchor::BottomLeft);
            image->rect().SetSize({180, 90});
            // Ten boxes to a row: box 37 stands at (1330, 300).
            image->rect().SetAnchoredPosition({float(i % 10) * 190, float(i / 10) * 100});
            Object::Create("words", box)->Add<Label>()->SetText("Level " + std::to_string(i));
            // Overwritten in each round, so box 99 is the one that moves.
            moving = box;
        }
        // What the first frames set up stays out of the figures.
        for (int i = 0; i < 10; ++i) Step();
    }
    ~Elements200() { World::Clear(); }
    void Step() {
        // The position follows the frame's number, so that there is a change to work on: frame 19
        // gives x = 109, frame 20 gives 100.
        moving->transform.SetLocalPosition({100 + float(World::Frame() % 10), 100, 0});
        World::Step();
        Picture::Draw(list, {1920, 1080});
    }

    DrawList list;
    Ref<Object> moving;
};
}  // namespace

BENCH(ui_200_elements_ms, "ms") {
    Elements200 screen;
    return Median(200, [&] { screen.Step(); });
}

// In a battle objects come and go all the time, and the list of elements is collected anew.
BENCH(ui_changing_tree_ms, "ms") {
    Elements200 screen;
    return Median(200, [&] {
        Object::Create("arrow")->Destroy();
        screen.Step();
    });
}

BENCH(ui_allocations, "per_frame") {
    Elements200 screen;
    const size_t before = Allocations();
    for (int i = 0; i < 100; ++i) screen.Step();
    return double(Allocations() - before) / 100;
}

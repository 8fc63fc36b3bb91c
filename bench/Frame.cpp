// A full field at 1920 x 1080: 100 animated skeletons of 14 parts, 300 particles, 200 interface elements.
#include "Bench.h"
#include "SharedScreen.h"
#include "engine/core/Random.h"
#include "engine/core/World.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Particles.h"
#include "engine/draw/Picture.h"
#include "engine/draw/SkeletonRenderer.h"
#include "engine/platform/App.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/UiRect.h"

namespace {

// Builds the whole scene from a fixed seed, so that positions and start times are the same in each
// run.
void Fill() {
    Random chance(7);
    const auto anywhere = [&](Ref<Object> object) {
        // The third coordinate is random too, so the objects lie at different depths.
        object->transform.SetLocalPosition({chance.Real(-9, 9), chance.Real(-5, 5), chance.Unit()});
    };
    Object::Create("Camera")->Add<Camera>();
    constexpr const char* UNITS[] = {"swordman", "axe", "huntress", "skeleton"};
    for (int i = 0; i < 100; ++i) {
        const Ref<Object> object = Object::Create("Unit");
        anywhere(object);
        const Ref<SkeletonRenderer> figure = object->Add<SkeletonRenderer>();
        // Halving the index first gives each kind both colours: 0 is a blue swordman, 1 a red one,
        // 2 a blue axe.
        figure->Show(UNITS[i / 2 % 4], i % 2 ? "red" : "blue");
        figure->SetAnimation(i % 3 ? "anim_run" : "anim_attack_1", true).trackTime = chance.Unit();
    }
    for (int i = 0; i < 10; ++i) {
        const Ref<Object> object = Object::Create("Sparks");
        anywhere(object);
        const Ref<Particles> sparks = object->Add<Particles>();
        sparks->SetSprite("coin_icon");
        sparks->rate = 60;
        // Ten emitters with at most 30 particles make the 300 of the full field.
        sparks->maxParticles = 30;
        sparks->speed = {1, 2};
    }
    const Ref<Object> canvas = Object::Create("Canvas");
    canvas->Add<Canvas>();
    for (int i = 0; i < 200; ++i) {
        const Ref<Object> object = Object::Create("Element", canvas);
        const Ref<UiRect> rect = object->Add<UiRect>();
        rect->SetSize({120, 60});
        rect->SetAnchoredPosition({chance.Real(-900, 900), chance.Real(-500, 500)});
        // Pictures and texts alternate, a hundred of each.
        if (i % 2)
            object->Add<Image>()->SetSprite("btn_blue");
        else
            object->Add<Label>()->SetText("Label " + std::to_string(i));
    }
}

// Both times are medians in milliseconds: "update" goes up to the submitted draw list, "total"
// also includes showing the picture. Allocations are a mean for each frame.
struct Figures {
    double update = 0, total = 0, allocations = 0;
};

const Figures& Measure() {
    // The scene is built and measured once, for whichever benchmark asks first; the others read
    // the kept figures.
    static const Figures figures = [] {
        Screen& screen = SharedScreen({1920, 1080});
        DrawList list;
        Fill();
        constexpr int WARM = 120, FRAMES = 300;
        std::vector<double> updates, totals;
        size_t before = 0;
        // Both vectors get their room before the counting starts, so the samples themselves cause
        // no allocations in it.
        updates.reserve(FRAMES);
        totals.reserve(FRAMES);
        for (int i = 0; i < WARM + FRAMES; ++i) {
            // Taken at the start of frame 120, so what the warm-up allocates isn't counted.
            if (i == WARM) before = Allocations();
            const double update = Milliseconds([&] {
                World::Step();
                Picture::Draw(list, screen.Pixels());
            });
            // Submitting and showing are timed apart, because waiting in Present would hide
            // changes in the game's own work. With 3 ms for the update, 1 for submitting and 8 for
            // showing, the figures are 4 and 12.
            const double submit = Milliseconds([&] { screen.Draw(list); });
            const double show = Milliseconds([&] { screen.Present(); });
            if (i < WARM) continue;
            updates.push_back(update + submit);
            totals.push_back(update + submit + show);
        }
        Figures result;
        result.allocations = double(Allocations() - before) / FRAMES;
        result.update = Middle(std::move(updates));
        result.total = Middle(std::move(totals));
        // The world is shared by the process; without this the full field would burden whatever is
        // measured next.
        World::Clear();
        return result;
    }();
    return figures;
}

BENCH(frame_update_ms, "ms") {
    return Measure().update;
}
BENCH(frame_total_ms, "ms") {
    return Measure().total;
}
BENCH(frame_allocations, "allocations") {
    return Measure().allocations;
}

}  // namespace

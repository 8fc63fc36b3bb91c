// The card tab with all cards owned, while a finger scrolls it back and forth: one core's time for a frame.
#include <cmath>

#include "Bench.h"
#include "Script.h"
#include "engine/core/Input.h"
#include "engine/core/World.h"
#include "engine/draw/Picture.h"
#include "engine/platform/Screen.h"

namespace {

// Times are in milliseconds; the slowest is the 99th percentile and the allocations are a mean for
// each frame.
struct Figures {
    double frame = 0, slowest = 0, allocations = 0;
};

Figures Scroll() {
    constexpr int FRAMES = 400, WARM_UP = 120;
    Driver game;
    Screen& screen = game.screen();
    Script::Run(game, "menu; collect 32; scene Menu; wait TabCard; tap TabCard; wait 1");
    game.Press({1700, 300});
    DrawList list;
    std::vector<double> frames;
    // Reserved ahead, so that collecting the samples adds nothing to the counted allocations.
    frames.reserve(FRAMES);
    size_t before = 0;
    // Negative indices are the warm-up: these 120 frames scroll as well but are neither recorded
    // nor counted.
    for (int i = -WARM_UP; i < FRAMES; ++i) {
        if (i == 0) before = Allocations();
        // Swings x between 500 and 1700, a full swing in about 126 frames. The first value is
        // about 1676, near the press at 1700, so the finger doesn't start with a jump.
        Input::FingerMoved(0, {1100 + 600 * std::cos(float(i) / 20), 300});
        const double frame = CoreMilliseconds([&] {
            World::Step();
            Picture::Draw(list, screen.Pixels());
            screen.Draw(list);
        });
        screen.Present();
        if (i >= 0) frames.push_back(frame);
    }
    const double allocations = double(Allocations() - before) / FRAMES;
    std::ranges::sort(frames);
    // Of 400 sorted frames these are the indices 200 and 396.
    return {frames[FRAMES / 2], frames[FRAMES * 99 / 100], allocations};
}

const Figures& Measure() {
    // One scroll serves all three benchmarks, whichever of them asks first.
    static const Figures figures = Scroll();
    return figures;
}

BENCH(cards_scroll_frame_ms, "ms") {
    return Measure().frame;
}
BENCH(cards_scroll_frame_p99_ms, "ms") {
    return Measure().slowest;
}
BENCH(cards_scroll_frame_allocations, "allocations") {
    return Measure().allocations;
}

}  // namespace

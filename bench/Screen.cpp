// The battle on screen at 1920 x 1080 with 60 units that fight and march: simulation, views, interface and what they
// draw.
#include <span>

#include "Bench.h"
#include "SharedScreen.h"
#include "battle/client/ClientKingdom.h"
#include "battle/client/ClientTeamSoldier.h"
#include "battle/client/GameManagerController.h"
#include "battle/client/KingdomManagerClient.h"
#include "battle/net/NetworkServerController.h"
#include "battle/net/PipeCommandController.h"
#include "battle/sim/HeadlessBattle.h"
#include "engine/core/Files.h"
#include "engine/core/World.h"
#include "engine/draw/Picture.h"
#include "engine/platform/App.h"
#include "engine/scene/Scenes.h"
#include "foundation/PlayerSceneData.h"
#include "foundation/StoredSettings.h"
#include "startup/Services.h"

namespace {

constexpr int UNITS = 60, ENDLESS = 100'000'000;  // the most hit points that the views believe

// The most common kinds, and those with the most parts, shots and effects.
constexpr SOLDIER_CLASS COMMON[] = {SOLDIER_CLASS::Swordman, SOLDIER_CLASS::Giant, SOLDIER_CLASS::Rider,
                                    SOLDIER_CLASS::Gunner,   SOLDIER_CLASS::Axe,   SOLDIER_CLASS::Huntress};
constexpr SOLDIER_CLASS LAVISH[] = {SOLDIER_CLASS::Dragon,     SOLDIER_CLASS::BombShip, SOLDIER_CLASS::WingsRider,
                                    SOLDIER_CLASS::Helicopter, SOLDIER_CLASS::Fletcher, SOLDIER_CLASS::Centaurus};

// Half of them fight in the middle, the others are on their way; nobody falls.
void FillField(std::span<const SOLDIER_CLASS> kinds) {
    GameManagerController& game = *GameManagerController::Instance;
    HostServerGameManager& match = *game.NetworkServer_GC->HostGameManager();
    // A fixed seed, so that each run puts the units in the same places.
    Random random(1);
    int placed = 0;
    // A command can bring a team of several soldiers, so the loop ends at UNITS or a little above.
    for (int i = 0; placed < UNITS; ++i) {
        // Sides alternate while the kind and the distance change every second turn, so both sides
        // get the same army. Turns 0 and 1 put the first kind 0.4 from the middle, turns 2 and 3
        // the second kind 2 to 3.5 away. As both lists have six kinds, those at even places in a
        // list always fight and the others always march.
        ServerKingdom& side = *match.ServerKingdoms[size_t(i % 2)];
        const float direction = side.IsHome() ? -1.0f : 1.0f, x = i % 4 < 2 ? 0.4f : random.Real(2, 3.5f);
        const SOLDIER_CLASS kind = kinds[size_t(i) / 2 % kinds.size()];
        match.UseSpawnCommand(side.ClientID, RaceOf(kind), kind, 1, 1, {direction * x, random.Real(-2, 2.4f)});
        placed += int(side.AllTeams().back()->AllSoldiers().size());
    }
    for (const std::unique_ptr<ServerKingdom>& side : match.ServerKingdoms) {
        for (const std::unique_ptr<ServerPillar>& pillar : side->Pillars)
            pillar->SetPillarProperties(PILLAR_STATE::LIVE, ENDLESS, 0, 0);
        // Reaches only the soldiers that exist now, so it has to come after the placing.
        for (const std::unique_ptr<ServerTeamSoldier>& team : side->AllTeams())
            for (const auto& soldier : team->AllSoldiers()) {
                soldier->Design_Data.Hp = ENDLESS;
                soldier->SetCurrentHp(ENDLESS);
            }
    }
}

// `frame` and `slowest` are milliseconds of simulation and drawing, `total` also has the
// presenting in it. `allocations` is the mean for one frame, `toField` is in seconds and `memory`
// in megabytes.
struct Figures {
    double frame = 0, slowest = 0, total = 0, allocations = 0, toField = 0, memory = 0;
};

// Plays one whole match from the start: wait for both kingdoms, let 8 seconds pass, fill the
// field, let 8 more pass for the units to meet, then draw and measure 900 frames.
Figures Play(std::span<const SOLDIER_CLASS> kinds) {
    Figures result;
    DrawList list;
    // Taken before the screen and the services are set up, so their time counts in `toField`.
    const auto begin = std::chrono::steady_clock::now();
    Screen& screen = SharedScreen({1920, 1080});
    StartServices();
    PLAYER_SCENE_DATA::setup.seed = 1;
    Scenes::Load("GameScene");
    const auto frame = [&](auto measured) {
        double work = 0;
        const double total = Milliseconds([&] {
            // The inner clock leaves out Present, the outer one has it, so the two figures show
            // what presenting adds.
            work = CoreMilliseconds([&] {
                World::Step();
                Picture::Draw(list, screen.Pixels());
                screen.Draw(list);
            });
            screen.Present();
        });
        measured(work, total);
    };
    const auto play = [&](float seconds) {
        // The count is cut to a whole number of frames: 0.1 seconds are 6.
        for (int i = 0; i < int(seconds * 60); ++i) frame([](double, double) {});
    };
    // The first picture with both kingdoms on it.
    while (!GameManagerController::Instance || !GameManagerController::Instance->Client_GC->EnemyKingdom())
        play(FRAME_SECONDS * 1.01f);
    // With a frame of a sixtieth of a second, the factor makes 1.01 frames, cut to 1. Without it,
    // rounding could give 0, and the loop above would wait for ever without a step.
    play(FRAME_SECONDS * 1.01f);
    result.toField = std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count();

    // Not drawn, to be there sooner.
    const auto pass = [](int seconds) {
        for (int i = 0; i < seconds * 60; ++i) World::Step();
    };
    pass(8);
    FillField(kinds);
    pass(8);
    play(0.1f);
    // Read after a few drawn frames, so that what drawing needs is there, and before the lists of
    // results are made.
    result.memory = ResidentMegabytes();
    play(1);
    constexpr int FRAMES = 900;
    std::vector<double> works, totals;
    // Room for all results is made before the allocations are counted, so that push_back adds none
    // of its own to the figure.
    works.reserve(FRAMES);
    totals.reserve(FRAMES);
    const size_t before = Allocations();
    for (int i = 0; i < FRAMES; ++i)
        frame([&](double work, double total) {
            works.push_back(work);
            totals.push_back(total);
        });
    result.allocations = double(Allocations() - before) / FRAMES;
    std::ranges::sort(works);
    std::ranges::sort(totals);
    // The lists are sorted: place 450 is the median, and place 891 has only 8 slower frames behind
    // it. `slowest` is thus the 99th percentile and not the maximum.
    result.frame = works[FRAMES / 2];
    result.slowest = works[FRAMES * 99 / 100];
    result.total = totals[FRAMES / 2];
    World::Clear();
    return result;
}

// The first bench that asks plays the match, the others read the same figures.
const Figures& Measure() {
    static const Figures figures = Play(COMMON);
    return figures;
}
const Figures& MeasureLavish() {
    static const Figures figures = Play(LAVISH);
    return figures;
}

BENCH(start_to_field_s, "s") {
    return Measure().toField;
}
BENCH(screen_frame_ms, "ms") {
    return Measure().frame;
}
BENCH(screen_frame_p99_ms, "ms") {
    return Measure().slowest;
}
BENCH(screen_frame_total_ms, "ms") {
    return Measure().total;
}
BENCH(screen_frame_allocations, "allocations") {
    return Measure().allocations;
}
BENCH(screen_memory_mb, "MB") {
    return Measure().memory;
}
BENCH(lavish_frame_ms, "ms") {
    return MeasureLavish().frame;
}
BENCH(lavish_frame_p99_ms, "ms") {
    return MeasureLavish().slowest;
}

}  // namespace

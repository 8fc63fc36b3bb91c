// A whole battle at 1920 x 1080, as a player comes to it: from the menu, between two of the strongest AIs, until its
// result has been shown. Nothing of it has been drawn before.
#include "Bench.h"
#include "MenuTour.h"
#include "app/loading/LoadingController.h"
#include "battle/client/GameManagerController.h"
#include "engine/core/World.h"
#include "engine/draw/Picture.h"
#include "engine/platform/Screen.h"
#include "foundation/PlayerSceneData.h"
#include "foundation/StoredSettings.h"

namespace {

struct Figures {
    double worst = 0, memory = 0;
};

Figures Play() {
    constexpr int FRAMES_A_PICTURE = 8;  // the software renderer would take minutes for all of them
    constexpr float RESULT_SECONDS = 8;
    Figures figures;
    Driver game;
    game.screen();  // a player's game has it before anything else, too
    DrawList list;
    int frames = 0;
    const auto step = [&] {
        const bool isSeen = ++frames % FRAMES_A_PICTURE == 0;
        const double time = CoreMilliseconds([&] {
            World::Step();
            Picture::Draw(list, game.screen().Pixels());
            if (isSeen) game.screen().Draw(list);
        });
        if (isSeen) game.screen().Present();
        return time;
    };
    MenuTour::StartInMenu(game);
    for (int frame = 0; frame < 120; ++frame) step();
    PLAYER_SCENE_DATA::setup.mode = GAME_MODE::OFFLINE;
    PLAYER_SCENE_DATA::IS_PLAYED_BY_ITSELF = true;
    PLAYER_SCENE_DATA::AI_LEVEL_FROM_CHEAT = 60;
    PLAYER_SCENE_DATA::setup.seed = 3;
    LoadingController::Instance->LoadingScene(SCENE_NAME::GAMEPLAY);
    // Until the curtain rises.
    do step();
    while (!GameManagerController::Instance || !GameManagerController::Instance->HasStartBattle());
    const auto play = [&] {
        figures.worst = std::max(figures.worst, step());
        if (frames % 60 == 0) figures.memory = std::max(figures.memory, ResidentMegabytes());
    };
    while (!GameManagerController::Instance->IsCompleteBattle()) play();
    for (int frame = 0; frame < int(RESULT_SECONDS * 60); ++frame) play();
    PLAYER_SCENE_DATA::IS_PLAYED_BY_ITSELF = false;
    PLAYER_SCENE_DATA::AI_LEVEL_FROM_CHEAT = 0;
    return figures;
}

const Figures& Measure() {
    static const Figures figures = Play();
    return figures;
}

BENCH(battle_worst_frame_ms, "ms") {
    return Measure().worst;
}
BENCH(battle_memory_mb, "MB") {
    return Measure().memory;
}

}  // namespace

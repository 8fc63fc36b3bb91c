// The menu at 1920 x 1080: every tab and every dialog that it has, each for the first time; then a battle and back.
#include <thread>

#include "Bench.h"
#include "MenuTour.h"
#include "Script.h"
#include "app/loading/LoadingController.h"
#include "battle/client/GameManagerController.h"
#include "battle/client/KingdomManagerClient.h"
#include "battle/net/PipeCommandController.h"
#include "dialogs/DialogController.h"
#include "engine/core/World.h"
#include "engine/draw/Picture.h"
#include "engine/platform/Screen.h"
#include "engine/ui/ScrollView.h"
#include "foundation/PlayerSceneData.h"
#include "foundation/StoredSettings.h"
#include "menu/Matchmaking.h"
#include "menu/MenuController.h"
#include "menu/MenuGUIController.h"
#include "shop/page/ShopTabGUI.h"

namespace {

// The frame times are in milliseconds, the median and the longest one; memory is in megabytes and
// stays 0 where a walk doesn't measure it.
struct Figures {
    double frame = 0, worst = 0, memory = 0;
};

// Drives the real game through the menu. Play draws the frames and collects their times in
// frames_, which the walks read at their end; LoadMenu empties it, so a walk has to load the menu
// before what it wants to measure.
class Tour {
public:
    Figures Walk() {
        MenuTour::StartInMenu(game_);
        LoadMenu();
        VisitTabs();
        VisitDialogs();
        // Taken before the battle, whose frames go into the same vector. Middle works on a copy,
        // so the maximum still sees all the samples.
        Figures figures{Middle(frames_), std::ranges::max(frames_)};
        FightAndReturn();
        figures.memory = ResidentMegabytes();
        return figures;
    }

    // With every offer on sale: it opens, and is scrolled from end to end.
    Figures WalkShop() {
        MenuTour::StartInMenu(game_);
        Script::Run(game_, "all_offers", "bench");
        LoadMenu();
        Play(1, [] { MenuGUI().SelectShopTab(); });
        // The calls with 0.02 seconds draw one frame each, so the scroll adds 240 samples to the
        // 60 of the opening, and the last step reaches exactly 1.
        constexpr int STEPS = 240;
        for (int step = 1; step <= STEPS; ++step)
            Play(0.02f, [step] { ShopTabGUI::Instance->ShopScrollRect->SetHorizontal(float(step) / STEPS); });
        return {Middle(frames_), std::ranges::max(frames_)};
    }

    // From the touch on "watch" to the first picture with both kingdoms, in seconds.
    double OpenReplay() {
        // There has to be a recorded battle first: one is played by itself to its end, then the
        // menu is loaded, and only from there does the clock run.
        MenuTour::StartInMenu(game_);
        PLAYER_SCENE_DATA::setup.mode = GAME_MODE::OFFLINE;
        PLAYER_SCENE_DATA::IS_PLAYED_BY_ITSELF = true;
        PLAYER_SCENE_DATA::setup.seed = 3;
        LoadingController::Instance->LoadingScene(SCENE_NAME::GAMEPLAY);
        do game_.Step(1);
        while (!GameManagerController::Instance || !GameManagerController::Instance->IsCompleteBattle());
        // The replay needs the battle saved, so the menu isn't loaded before that is done.
        GameManagerController::Instance->PipeCommand_GC->WaitForSave();
        LoadMenu();
        const double milliseconds = Milliseconds([] {
            MenuController::Instance->PlayPreviousVideo(1);
            do {
                // The end of the frame is fixed before the step, so the step's own time counts
                // towards it and a step that takes longer isn't followed by a sleep. The result is
                // real time, sleeps included.
                const auto next = std::chrono::steady_clock::now() + std::chrono::duration<double>(FRAME_SECONDS);
                World::Step();
                std::this_thread::sleep_until(next);  // other threads read meanwhile, as on a device
            } while (!GameManagerController::Instance || !GameManagerController::Instance->Client_GC->EnemyKingdom());
        });
        // A static setting, set back so that later battles in this process aren't played by
        // themselves because of it.
        PLAYER_SCENE_DATA::IS_PLAYED_BY_ITSELF = false;
        return milliseconds / 1000;
    }

private:
    void LoadMenu() {
        LoadingController::Instance->LoadingScene(SCENE_NAME::MENU);
        // Frames are drawn while waiting and not only stepped, until the overlay is gone.
        while (LoadingController::Instance->IsOverlayActive()) {
            Play(0.02f);
            game_.Step(4);
        }
        frames_.clear();  // these were behind the loading screen
    }

    void Play(float seconds, const std::function<void()>& first = {}) {
        // The product is cut to a whole number: 0.5 seconds are 30 frames, 0.02 are 1.2 and so
        // one. Below a sixtieth of a second nothing is drawn and the action isn't run either.
        for (int frame = 0; frame < int(seconds * 60); ++frame) {
            frames_.push_back(CoreMilliseconds([&] {
                // Runs inside the clock of the first frame, so the cost of opening a tab or dialog
                // shows up in the worst frame.
                if (frame == 0 && first) first();
                World::Step();
                Picture::Draw(list_, game_.screen().Pixels());
                game_.screen().Draw(list_);
            }));
            // Outside the clock: the figure is the work of a frame, not the showing of it.
            game_.screen().Present();
        }
    }

    void VisitTabs() {
        // Two seconds are 120 frames for each tab, the first of them with the switch itself.
        for (int tab = 0; tab < int(MenuGUI().MenuSelectTabs.size()); ++tab)
            Play(2, [tab] { MenuGUI().SelectTab(tab, true); });
    }

    void VisitDialogs() {
        for (const Ref<IDialogGUIPanel>& dialog : MenuGUI().DialogPnl->Dialogs) {
            Play(1, [&] { MenuTour::ShowDialog(dialog->DialogID); });
            Matchmaking::Instance->CancelFindingMatch();  // the search would lead away from here
            Play(0.5f, [] { MenuGUI().HideAllDialog(true); });
        }
        // The number of purchases isn't known here, so they are tried from 0 until one isn't
        // shown. With three of them the numbers 0 to 3 are tried, and the frames of the last try
        // are samples too.
        bool isShown = true;
        for (size_t number = 0; isShown; ++number) {
            Play(1, [&] { isShown = MenuTour::ShowPurchase(number); });
            Play(0.5f, [] { MenuGUI().HideAllDialog(true); });
        }
    }

    void FightAndReturn() {
        PLAYER_SCENE_DATA::setup.mode = GAME_MODE::OFFLINE;
        PLAYER_SCENE_DATA::IS_PLAYED_BY_ITSELF = true;
        LoadingController::Instance->LoadingScene(SCENE_NAME::GAMEPLAY);
        // Looks into the battle forty times and draws one frame each time, so that the memory read
        // afterwards includes what drawing a battle needs.
        for (int look = 0; look < 40; ++look) {
            game_.Wait(5);
            Play(0.02f);
        }
        LoadingController::Instance->LoadingScene(SCENE_NAME::MENU);
        game_.Wait(5);
        Play(0.1f);
    }

    Driver game_;
    DrawList list_;
    std::vector<double> frames_;
};

const Figures& Measure() {
    // One walk serves the three figures; it is long, and a second one would no longer show the
    // tabs and dialogs for the first time.
    static const Figures figures = Tour().Walk();
    return figures;
}

const Figures& MeasureShop() {
    static const Figures figures = Tour().WalkShop();
    return figures;
}

BENCH(menu_frame_ms, "ms") {
    return Measure().frame;
}
BENCH(menu_worst_frame_ms, "ms") {
    return Measure().worst;
}
BENCH(whole_game_memory_mb, "MB") {
    return Measure().memory;
}
BENCH(replay_open_s, "s") {
    // Uses a Tour of its own and isn't kept, since only this benchmark needs the result.
    return Tour().OpenReplay();
}
BENCH(shop_frame_ms, "ms") {
    return MeasureShop().frame;
}
BENCH(shop_worst_frame_ms, "ms") {
    return MeasureShop().worst;
}

}  // namespace

// A call, another window or a machine that sleeps may come in any frame. EVERY_FRAME=1 tries them all, else those in
// which a scene is new.
#include <gtest/gtest.h>

#include "MenuTour.h"
#include "Script.h"
#include "battle/client/GameManagerController.h"
#include "engine/core/World.h"
#include "menu/MenuController.h"
#include "profile/PlayerData.h"

TEST(Absence, AMomentAwayAfterEachFrameHarmsNothing) {
    Driver game;
    MenuTour::StartInMenu(game);
    Ref<Object> newest;
    const auto blinkUntil = [&](const char* what, const std::function<bool()>& isThere) {
        const bool tries = std::getenv("EVERY_FRAME") != nullptr;
        for (int frame = 0, age = 0; frame < 60 * 60; ++frame, ++age) {
            if (isThere()) return;
            const Ref<Object> scene = World::Roots().empty() ? nullptr : World::Roots().back();
            // A new last root sets the age back to 0, so the frames of a new scene are tried from
            // its first one on.
            if (std::exchange(newest, scene) != scene) age = 0;
            // Without EVERY_FRAME the absences fall on ages 0, 1 and 2 and then on each thirtieth
            // frame, 30, 60 and so on. The others are plain steps.
            tries || age < 3 || age % 30 == 0 ? game.Background(0) : game.Step();
        }
        throw Driver::Failure(std::string("waited in vain for ") + what);
    };
    const auto isInMenu = [&] { return MenuController::Instance && game.CanTap("FightBtn"); };

    game.Start();
    blinkUntil("the menu", isInMenu);
    for (const char* button : {"FightBtn", "TrainingBtn"}) {
        game.Tap(button);
        blinkUntil("the battle", [&] { return GameManagerController::Instance && game.CanTap("Pause"); });
        // The condition is asked once before each frame, so counting its calls counts frames: it
        // turns true at the 601st call, after 600 frames.
        int frames = 0;
        blinkUntil("its first seconds", [&] { return ++frames > 10 * 60; });
        ASSERT_TRUE(GameManagerController::Instance && !Game().IsCompleteBattle()) << "nobody has left it";
        // Ends the battle by force, so that the way through its end to the menu is tried too
        // without playing it out.
        Game().Exit.ForceEndGameFromMenu(-1);
        blinkUntil("its end", [&] { return game.CanTap("Buttons/Continue"); });
        game.Tap("Buttons/Continue");
        blinkUntil("the menu again", isInMenu);
    }
}

TEST(Absence, CostsNothingBeforeTheFirstCardCanBePlayed) {
    Driver game;
    Script::Run(game, "menu; veteran 900; tap FightBtn; wait 5; away 11; wait FightBtn; wait 5");
    EXPECT_EQ(PlayerData::Instance->PlayerDataFile->trophyexp(), 900);
}

// A call, another window or a machine that sleeps may come in any frame.
#include <gtest/gtest.h>

#include "MenuTour.h"
#include "battle/client/GameManagerController.h"
#include "menu/MenuController.h"

TEST(Absence, AMomentAwayAfterEachFrameHarmsNothing) {
    Driver game;
    MenuTour::StartInMenu(game);
    const auto blinkUntil = [&](const char* what, const std::function<bool()>& isThere) {
        for (int frame = 0; frame < 60 * 60; ++frame) {
            if (isThere()) return;
            game.Background(0);
        }
        throw Driver::Failure(std::string("waited in vain for ") + what);
    };
    const auto isInMenu = [&] { return MenuController::Instance && game.CanTap("FightBtn"); };

    game.Start();
    blinkUntil("the menu", isInMenu);
    for (const char* button : {"FightBtn", "TrainingBtn"}) {
        game.Tap(button);
        blinkUntil("the battle", [&] { return GameManagerController::Instance && game.CanTap("Pause"); });
        int frames = 0;
        blinkUntil("its first seconds", [&] { return ++frames > 10 * 60; });
        ASSERT_TRUE(GameManagerController::Instance && !Game().IsCompleteBattle) << "nobody has left it";
        Game().ForceEndGameFromMenu(-1);
        blinkUntil("its end", [&] { return game.CanTap("Buttons/Continue"); });
        game.Tap("Buttons/Continue");
        blinkUntil("the menu again", isInMenu);
    }
}

/*
 * Runs whole games from short scripts and checks what a failing step reports, what a killed game
 * leaves behind and that play goes on after a long time in the menu. Each test makes a Driver of
 * its own and passes it to Script::Run with the steps as text. The game stays in that Driver
 * between scripts, so a later script or a direct call goes on where the one before ended.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "Script.h"
#include "battle/client/GameManagerController.h"
#include "engine/core/Settings.h"
#include "engine/core/World.h"

using testing::HasSubstr;

TEST(Driver, AFailedStepNamesItsLineAndLeavesAPicture) {
    struct Case {
        const char *steps, *complaint;
    };
    constexpr Case CASES[] = {
        {"tap Nothing", "script:2: tap Nothing: there is no Nothing"},
        {"tap Pause; wait Continue; tap Pause", "Pause is covered by"},
        {"tap Continue", "script:2: tap Continue:"},
        {"expect \"Keep fighting?\"", "expected \"Keep fighting?\""},
        {"wait Continue 1", "waited in vain"},
        {"scene Nowhere", "the game logged"},
    };
    for (const Case& c : CASES) {
        const Files::ScratchFolder pictures;
        Driver game;
        game.options.pictures = pictures.path;
        game.options.size = {320, 180};
        EXPECT_THAT([&] { Script::Run(game, std::string("start GameScene; wait 8\n") + c.steps); },
                    testing::ThrowsMessage<Driver::Failure>(HasSubstr(c.complaint)));
        EXPECT_TRUE(std::filesystem::exists(pictures.path / "failed.png")) << c.steps;
    }
}

TEST(Driver, AKilledGameWritesNothingMoreAndTheCalendarGoesOn) {
    Driver game;
    Script::Run(game, "start GameScene; wait 8; tap Pause; wait Continue; expect \"Keep fighting?\"; calendar 2d");
    Settings::Set("mark", 1);
    game.Restart();
    Settings::Set("mark", 2);
    game.Kill();
    game.Restart();
    // The 2 was set after the restart and right before the kill, so only the 1 may have been kept.
    EXPECT_EQ(Settings::Int("mark"), 1);
    EXPECT_NEAR(double(World::Now() - game.options.now), 2 * 86400 + 8, 2);
}

TEST(Driver, ARivalComesAlsoAfterALongTimeInTheMenuAndTheGameCanBeKilledThen) {
    Driver game;
    Script::Run(game, "menu; purse 77 1000; wait 20; rival hosts; wait 8");
    EXPECT_TRUE(GameManagerController::Instance->IsOnline());
    Script::Run(game, "kill; restart; wait FightBtn; expect GemBtn 77");
}

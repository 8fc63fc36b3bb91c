/*
 * Sends a robot and a monkey through the whole game and expects a clean visit from both. The last
 * test checks GoHome itself: it has to get out of an ordinary dialog and has to fail in one that
 * is blocked.
 */
#include <gtest/gtest.h>

#include "MenuTour.h"
#include "Visitor.h"
#include "WayHome.h"
#include "dialogs/DialogController.h"

TEST(WholeGame, ARobotRunsEveryErrandInItsFirstDays) {
    const Visit visit = PlayAsRobot({}, 12, RobotStays::UntilEveryErrandIsDone);  // which offers come is luck
    EXPECT_TRUE(visit.IsClean()) << visit.Line();
    EXPECT_FALSE(visit.errands.empty());
    for (const auto& [errand, times] : visit.errands) EXPECT_GT(times, 0) << errand << " was never done";
}

TEST(WholeGame, AMonkeyBreaksNothing) {
    const Visit visit = PlayAsMonkey({}, 600);
    EXPECT_TRUE(visit.IsClean()) << visit.Line();
}

TEST(WholeGame, ADialogThatTakesNoTouchesCountsAsBeingStuck) {
    Driver game;
    MenuTour::StartInMenu(game);
    game.Tap("SettingBtn");
    EXPECT_NO_THROW(GoHome(game));
    game.Tap("SettingBtn");
    game.Wait(1);
    // The same dialog was left without trouble above, so the failure can only come from the panel
    // switched on here.
    DialogController::Instance->SetDeactivePanelActive(true);
    EXPECT_THROW(GoHome(game), Driver::Failure);
}

/*
 * Loads the gallery scene for each test and drives one widget of it, found by its object's name. A
 * widget is given a value and then asked what it shows or answers, which depends on the calendar,
 * on the profile's purses or on the design's limits.
 */
#include <gtest/gtest.h>

#include "Driver.h"
#include "app/widgets/Countdown.h"
#include "app/widgets/PieceBar.h"
#include "app/widgets/PriceButton.h"
#include "design/Cards.h"
#include "foundation/TimeService.h"
#include "profile/ChangeProfile.h"

namespace {
struct SharedWidgets : testing::Test {
    SharedWidgets() {
        game.StartIn("WidgetGallery");
        game.Step(2);
    }
    Driver game;
};
}  // namespace

TEST_F(SharedWidgets, ACountdownFollowsTheCalendarAndEndsOnce) {
    Countdown& countdown = *game.Find("Countdown")->Get<Countdown>();
    int ends = 0;
    countdown.ended.Add([&] { ++ends; });
    // 90030 s are 86400 + 3600 + 30, shown as "1d 1h". Moving on by 82800 leaves 7230, then 7200
    // more leaves 30, and the last 500 run past the end.
    countdown.CountTo(TimeService::GetCurrentTimeStamp() + 90030);
    const std::pair<int, const char*> STEPS[] = {{0, "1d 1h"}, {82800, "2h 0m"}, {7200, "30s"}, {500, "0s"}};
    for (const auto& [seconds, text] : STEPS) {
        EXPECT_EQ(ends, 0);
        game.MoveCalendar(seconds);
        game.Step(3);
        game.ExpectText("Countdown", text);
    }
    EXPECT_EQ(ends, 1);
}

TEST_F(SharedWidgets, APriceIsTooDearOnlyAboveItsOwnPurse) {
    PriceButton& price = *game.Find("PriceButton")->Get<PriceButton>();
    ChangeProfile().set_coin(100);
    ChangeProfile().set_money(5);
    price.ShowCoins(100);
    EXPECT_FALSE(price.IsTooDear());
    // Six is one more than the money set above, though the 100 coins would cover it.
    price.ShowGems(6);
    EXPECT_TRUE(price.IsTooDear());
    price.ShowFree();
    EXPECT_FALSE(price.IsTooDear());
}

TEST_F(SharedWidgets, PiecesAreReadyFromTheNeededCountOnButNeverAtTheTop) {
    PieceBar& bar = *game.Find("Pieces")->Get<PieceBar>();
    CharacterSoldierKind card{SOLDIER_RACE::Human, SOLDIER_CLASS::Swordman};
    const int needed = DesignHelper::GetDesignSoldierMaxCardPieces(card);
    const int top = DesignHelper::GetDesignSoldierMaxLevelCardUpgrade(card);
    for (const auto& [level, pieces, isReady] :
         {std::tuple{1, needed - 1, false}, {1, needed, true}, {top, 9999, false}}) {
        card.CardUpgradeLevel = level;
        card.CurrentOwnedCardPieces = pieces;
        bar.Show(card);
        EXPECT_EQ(bar.IsReady(), isReady) << level << " " << pieces;
    }
    // Reads what the last round showed, so the top level must stay last in the list.
    game.ExpectText("Pieces", "Max");
}

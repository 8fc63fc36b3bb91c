/*
 * Plays the level and land packs and the pop-up offer through the real menu, from the first sight
 * of a pack to the chest that opens after payment. The scripts move the calendar, pay in the store
 * and restart the game, and the checks then compare the screen with the saved profile. Goods are
 * booked to the profile before the chest is opened, so purses are read on both sides of that
 * moment. Loading the menu again stays within the same run, while a restart begins a new one, and
 * the pop-up depends on that difference.
 */
#include <gtest/gtest.h>

#include "Script.h"
#include "app/loading/LoadingController.h"
#include "foundation/Enums.h"
#include "menu/MenuGUIController.h"
#include "profile/ChangeProfile.h"

class PackScreens : public testing::Test {
protected:
    void Do(const char* steps) { Script::Run(game, steps); }
    static const userdata::SavedPlayerData& Player() { return *PlayerData::Instance->PlayerDataFile; }

    Driver game;
};

TEST_F(PackScreens, TheLevelPackShowsWhatItHoldsCostsAndSaves) {
    Do("menu; tab shop; wait LevelPackSlot/BuyPack");
    for (const char* text : {"BEGINNER PACK", "LIGHTNING CHEST", "X98", "1.99", "6.86", "-72%", "Ends in 15:59"})
        game.ExpectText("LevelPackSlot", text);
    // The countdown has just begun at 15:59, so 16 hours reach past its end.
    Do("calendar 16h; gone LevelPackGroup 1");
}

TEST_F(PackScreens, ABoughtLandPackGivesWayToItsChestAndToTheNextPack) {
    Do("menu; pack land 2; tab shop; wait LandPackSlot/BuyPack");
    Do("tap LandPackSlot/BuyPack; wait StorePay; tap StorePay; wait 0.5");
    game.ExpectText("LandPackSlot", "ADVENTURER PACK");
    // The same product is ordered again right after it was paid for, and the store must not offer
    // to take money a second time.
    Do("order cf_promo_land_2; wait 0.05");
    EXPECT_FALSE(game.CanTap("StorePay")) << "it is sold once";

    // Read after payment and before the chest opens, so that coins added by the opening itself
    // would show up as a difference.
    const int64_t coins = Player().coin();
    Do("wait TapToOpen 2; wait 5; stall 0");
    EXPECT_EQ(Player().coin(), coins) << "the dialog only reveals";
    EXPECT_EQ(Player().currentpromotionlandpackshopitem().name(), "traveler pack");
    game.ExpectText("LandPackSlot", "TRAVELLER PACK");
    // The next pack takes over the place of the sold one, so a second group would be a leftover.
    EXPECT_FALSE(game.Find("LandPackGroup#2"));
}

TEST_F(PackScreens, ANewLandEndsThePause) {
    Do("menu; pack land 1; tab shop; calendar 24h; gone LandPackGroup 1");
    // The new land is reported after the pack has gone, and loading the menu again brings the pack
    // back.
    PlayerData::Instance->UpdateUnlockMap(1284);
    Do("load Menu; wait 4");
    EXPECT_EQ(Player().currentpromotionlandpackshopitem().currentstate(), 2);
}

TEST_F(PackScreens, ThePopUpComesOnceInARunAndSells) {
    Do("menu; pop_up");
    const int64_t coins = Player().coin();
    // Stands in for a battle just won. The bonus is written to the profile, and the next load of
    // the menu has to pay it out.
    ChangeProfile().set_bonustrophy(1);
    ChangeProfile().set_bonuscoin(30);
    Do("load Menu; wait SkipOffer; wait 1");
    EXPECT_EQ(Player().coin(), coins + 30) << "what a battle has brought comes before anything is for sale";
    game.DragAt({960, 800}, {960, 300}, 0.1f);
    EXPECT_TRUE(MenuGUI().CheckActiveTab(TAB_GUI::START_BATTLE)) << "a swipe does not reach the page under it";
    Do("back; gone SkipOffer 1");
    // The second load in the same run shows nothing, although the offer was only dismissed and not
    // bought.
    Do("load Menu; wait 4");
    EXPECT_FALSE(game.Find("SkipOffer"));

    const int64_t gems = Player().money();
    Do("restart; wait OfferPlace/BuyPack; tap OfferPlace/BuyPack; wait StorePay; tap StorePay; wait TapToOpen 2");
    EXPECT_FALSE(game.Find("SkipOffer"));
    EXPECT_EQ(Player().money(), gems + 100);
    Do("restart; wait 2");
    EXPECT_FALSE(game.Find("SkipOffer"));
}

TEST_F(PackScreens, APackThatComesAfterItsOfferWaitsForTheOpenDialog) {
    // The payment arrives late, and by then the profile dialog is open. The gems are credited
    // regardless, but the chest waits until that dialog is closed.
    Do("menu; wait 1; store late 2; order cf_promo_exp_1; wait StorePay; tap StorePay; calendar 20h; dialog profile");
    const int64_t gems = Player().money();
    game.Wait(4);
    EXPECT_EQ(Player().money(), gems + 100);
    EXPECT_FALSE(game.Find("TapToOpen"));
    Do("back; wait TapToOpen 3");
}

TEST_F(PackScreens, WhoGoesIntoABattleBeforeTheChestHasOpenedSeesItAfterwards) {
    // The battle starts 0.3 seconds after payment, before the chest has had its turn.
    Do("menu; order cf_promo_exp_1; wait StorePay; tap StorePay; wait 0.3; tap FightBtn; decide win");
    Do("wait Buttons/Continue; tap Buttons/Continue; wait TapToOpen");
}

TEST_F(PackScreens, ThePopUpGoesWithItsPack) {
    // Here the pack ends while the pop-up is on the screen. In the next test it ends before the
    // game is started again.
    Do("menu; pop_up; restart; wait SkipOffer; calendar 16h; gone SkipOffer 1");
}

TEST_F(PackScreens, APackThatIsOverDoesNotShowItself) {
    Do("menu; pop_up; restart; wait SkipOffer; calendar 16h; restart; wait 3");
    EXPECT_FALSE(game.Find("SkipOffer"));
}

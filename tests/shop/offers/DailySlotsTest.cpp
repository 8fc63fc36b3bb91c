// The daily deals and the golden card, bought by touches.
#include <gtest/gtest.h>

#include "MenuTour.h"
#include "Pupil.h"
#include "Script.h"
#include "engine/draw/SkeletonRenderer.h"
#include "foundation/TutorialSteps.h"
#include "menu/MenuLesson.h"
#include "profile/ChangeProfile.h"
#include "shop/rules/Catalogue.h"
#include "shop/rules/DailyDeals.h"

namespace {

class DailySlots : public testing::Test {
protected:
    static userdata::SavedPlayerData& Player() { return ChangeProfile(); }
    // Numbers count from 1 like the names Deal1 to Deal4, while the profile counts from 0. The
    // copy does not follow later changes, so each check fetches its deal anew.
    static DailyDeals::Deal Deal(int number) { return Player().dailydealslotdatas(number - 1); }
    // Both purses together, so that a check need not know in which of them a deal pays or is paid.
    static int64_t Wealth() { return Player().coin() + Player().money(); }
    void Do(const std::string& steps) { Script::Run(game, steps); }

    Driver game;
};

TEST_F(DailySlots, TheGiftComesOnceADayAlsoWhileTheShopIsOpen) {
    MenuTour::StartInMenu(game);
    Do("no_level_packs");
    const int64_t before = Wealth();
    Do("tab shop; wait Deal1; expect Deal4 \"From level 5\"; expect \"New cards in\"; tap Deal1; wait ItemPnl/Buy");
    // The game is killed right after the tap, so the gift has to be on disk by then to show as
    // Collected after the restart.
    Do("tap ItemPnl/Buy; kill; restart; wait 1; tab shop; wait 1; expect Deal1 Collected");
    EXPECT_EQ(Wealth(), before + Deal(1).value());
    // Neither a collected gift nor a deal that still waits for level 5 may open the panel.
    Do("tap Deal1; tap Deal4; wait 0.5");
    EXPECT_FALSE(game.Find("ItemPnl"));
    Player().set_level(5);
    Do("tab battle; wait 1; tab shop; wait 1; tap Deal4; wait ItemPnl/Buy; back; gone ItemPnl");

    // Jumps exactly to the end of the deals' day while the shop is open. Three seconds later
    // 23:59:57 are left, which the page shows as 23 h 59 min.
    game.MoveCalendar(DailyDeals::SecondsLeft());
    Do("wait 3; expect \"in 23 h 59 min\"; expect Deal1 Free");
    // A second object of this name would mean that the new day's slot was put beside the old one.
    EXPECT_FALSE(game.Find("Deal1#2"));
    Do("tap Deal1; wait ItemPnl/Buy");
}

TEST_F(DailySlots, TheChestIsSoldOnceAlsoAfterARefusal) {
    MenuTour::StartInMenu(game);
    Do("no_level_packs");
    // With an empty purse the tap on Buy leads to ConfirmDialog. Going back leaves the panel under
    // it open, so the next purchase starts there without another tap on Deal2.
    Do("purse 0 0; tab shop; wait Deal2; tap Deal2; wait ItemPnl/Buy; tap ItemPnl/Buy; wait ConfirmDialog; back");
    EXPECT_FALSE(DailyDeals::IsBought(Deal(2)));
    Do("purse 90000 90000; wait ItemPnl/Buy; tap ItemPnl/Buy; wait 1; expect Deal2 Bought");
    Do("kill; restart; wait 1; tab shop; wait 1; expect Deal2 Bought");
}

TEST_F(DailySlots, AQuestionLeftOpenOverMidnightSellsNothing) {
    // The purse is full, so a lack of coins is not what keeps the sale from happening.
    MenuTour::StartInMenu(game, [] { Player().set_coin(100000); });
    Do("no_level_packs");
    for (const std::string slot : {"Deal2", "Deal3"}) {
        const int64_t before = Wealth();
        Do("tab shop; wait " + slot + "; tap " + slot + "; wait ItemPnl/Buy");
        // The day ends while the panel still asks about yesterday's deal. The tap that follows has
        // to close the panel without taking anything.
        game.MoveCalendar(DailyDeals::SecondsLeft());
        Do("wait 1.5; tap ItemPnl/Buy; gone ItemPnl");
        EXPECT_EQ(Wealth(), before) << slot;
        // Deal reads the profile after the change of day, so this also shows that the old answer
        // was not booked on one of the new deals.
        EXPECT_FALSE(DailyDeals::IsBought(Deal(2)) || DailyDeals::IsBought(Deal(3))) << slot;
    }
}

TEST_F(DailySlots, AGoldenSkinIsPaidWornAndTakenOffTheStrip) {
    MenuTour::StartInMenu(game);
    Do("golden Swordman; wait 1");
    EXPECT_TRUE(game.Find("PromotionButtonAvatar"));
    const int price = DesignHelper::GetDesignShopGoldenAvatarSkinItem().Price;
    // One gem short, so that the single gem gained further down is just enough and the purse ends
    // at exactly 0.
    Player().set_money(price - 1);
    Do("tab shop; wait GoldenAvatarSlot; tap Stage; wait ItemPnl/Buy; tap ItemPnl/Buy; wait ConfirmDialog; back");
    EXPECT_EQ(Player().money(), price - 1);
    Do("gain gems 1; wait ItemPnl/Buy; tap ItemPnl/Buy; wait 1; back; wait 1; expect GoldenAvatarSlot Bought");
    Do("tab battle; wait 1");
    // The banner goes with the purchase, but the slot stays in the shop marked as Bought until the
    // game is started again.
    EXPECT_FALSE(game.Find("PromotionButtonAvatar"));
    Do("kill; restart; wait 1; tab shop; wait 1");
    EXPECT_FALSE(game.Find("GoldenAvatarSlot"));
    EXPECT_EQ(Player().money(), 0);
    EXPECT_EQ(PlayerData::Instance->GetSoldierSkinType(SOLDIER_RACE::Human, SOLDIER_CLASS::Swordman),
              SOLDIER_SKIN_TYPE::Golden);
}

TEST_F(DailySlots, EveryUnitStandsWithinTheHall) {
    MenuTour::StartInMenu(game);
    Do("tab shop; wait 1");
    for (const AvatarShopItem& skin : DesignHelper::GetDesignAllShopAvatarSkinItem()) {
        const std::string unit(NameOf(skin.Kind.SoldierClass));
        Do("golden " + unit + "; wait 0.1; stall 0");
        const Vec2 hall = game.Place("Stage"), half = game.Find("Stage")->Get<UiRect>()->Size() / 2;
        for (const Ref<SkeletonRenderer>& figure : game.Find("Stage")->GetAllInChildren<SkeletonRenderer>()) {
            const Rect body = figure->Bounds();
            // A figure that is not drawn yet could have empty bounds, and those would pass the two
            // checks below.
            EXPECT_GT(body.height, 50) << unit;
            // The distance between the centres plus half the body must stay below half the hall. A
            // body 200 wide that stands 40 off the centre reaches 140, which fits a hall with a
            // half width of 300.
            EXPECT_LT(std::abs(body.Center().x - hall.x) + body.width / 2, half.x) << unit;
            EXPECT_LT(std::abs(body.Center().y - hall.y) + body.height / 2, half.y) << unit;
        }
    }
}

TEST_F(DailySlots, TheLessonLeadsFromTheStripToTheFreeSkinAndToItsEnd) {
    Pupil::StartAt(game, TUTORIAL_MAIN_STEP::MENU_2);
    Pupil::WaitForTask(game);
    const int gems = Player().money(), skins = Player().unlockgoldenskintypes_size();
    Do("golden_lesson; wait 1");
    for (const std::string task : {"PromotionButtonAvatar", "GoldenAvatarSlot", "TabCard"}) {
        // An assertion that ends the test, since doing a task other than the expected one would
        // lead the later steps astray.
        ASSERT_EQ(Pupil::WaitForTask(game), task);
        Pupil::Do(game, task);
    }
    Pupil::FollowUntil(game, TUTORIAL_MAIN_STEP::BATTLE_4);
    // The skin of the lesson is a present: one more is unlocked and no gem is spent.
    EXPECT_EQ(Player().money(), gems);
    EXPECT_EQ(Player().unlockgoldenskintypes_size(), skins + 1);
    game.Wait(1);
    EXPECT_FALSE(MenuLesson::Instance->IsLeading());
}

}  // namespace

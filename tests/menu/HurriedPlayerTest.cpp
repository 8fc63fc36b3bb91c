// No order of taps locks the menu: after any flurry of taps, strokes and back keys, whatever else happens meanwhile,
// the back key leads home, and there everything works. HURRIED_ROUNDS=2000 tries for longer.
#include <gtest/gtest.h>

#include "MenuTour.h"
#include "Script.h"
#include "Sight.h"
#include "app/loading/LoadingController.h"
#include "dialogs/DialogController.h"
#include "engine/core/Random.h"
#include "foundation/LocalizeService.h"
#include "foundation/NativeDialog.h"
#include "foundation/VellUtil.h"
#include "menu/Matchmaking.h"
#include "menu/MenuController.h"
#include "menu/MenuGUIController.h"
#include "menu/home/StartBattleTabGUINew.h"
#include "menu/rules/Payout.h"
#include "profile/PlayerData.h"
#include "profile/ProfileOnDisk.h"

namespace {

// Flurry acts at random and notes its steps in story, GoHome then closes what is left open, and
// the two Expect methods look at the menu, which they take to be at rest by then.
struct HurriedPlayer : testing::Test {
    HurriedPlayer() {
        Script::Run(game, "menu; collect 20; fill_deck; chest; wait 2");
        PlayerData::Instance->AddCoin(100000);
        PlayerData::Instance->AddGems(5000);
        MenuGUI().RefreshTopGUI();
    }

    // The order of the conditions matters: the instances are looked at once the game is known to
    // run and the menu to exist. A loading overlay counts as having left, even while the menu
    // still exists.
    bool HasLeftMenu() const {
        return !game.IsRunning() || !MenuController::Instance || LoadingController::Instance->IsOverlayActive();
    }

    // Half of the taps are aimed at what was there a moment ago.
    void Flurry() {
        std::vector<std::pair<std::string, Vec2>> places;
        for (int steps = chance.Int(3, 16); steps > 0 && !HasLeftMenu(); --steps) {
            // Int leaves out its upper bound, so this looks anew in one step out of two; otherwise
            // the places of an earlier step serve again, though what stood there may be gone.
            if (places.empty() || chance.Int(0, 2) == 0) places = Look();
            // Of the 22 equal rolls, 20 and 21 are events, 0 to 2 the back key, 3 a swipe, 4 to 7
            // double taps and 8 to 19 single ones. With no place to tap, rolls up to 19 press the
            // back key, so the index below stays in range.
            const int roll = chance.Int(0, 22);
            if (roll > 19) {
                LetSomethingHappen();
            } else if (roll < 3 || places.empty()) {
                story += "back; ";
                game.Back();
            } else if (roll < 4) {
                story += "swipe; ";
                game.DragAt({270, 500}, {270, chance.Int(0, 2) == 0 ? 100.0f : 900.0f}, 0.1f);
            } else {
                const auto& [name, place] = places[size_t(chance.Int(0, int(places.size())))];
                for (int taps = roll < 8 ? 2 : 1; taps > 0 && !HasLeftMenu(); --taps) {
                    story += "tap " + name + "; ";
                    game.TapAt(place);
                }
            }
            // One pause in three takes 10 to 29 frames, the others 0 to 4. With 0 the next action
            // comes before the game has moved on.
            const int frames = chance.Int(0, 3) == 0 ? chance.Int(10, 30) : chance.Int(0, 5);
            story += std::to_string(frames) + " frames\n";
            if (game.IsRunning()) game.Step(frames);
        }
    }

    void LetSomethingHappen() {
        constexpr const char* EVENTS[] = {"spoils 30 30 2", "spoils 110 0 3", "spoils 0 0 12",
                                          "calendar 3h",    "calendar 1d",    "quest 1 4 12",
                                          "achieve 7 0 15", "gain coins 500", "find Dragon 1",
                                          "all_offers",     "offline 3",      "upgradable Swordman 8 410"};
        const char* const event = EVENTS[chance.Int(0, int(std::size(EVENTS)))];
        story += std::string(event) + "; ";
        Script::Run(game, event);
    }

    static std::vector<std::pair<std::string, Vec2>> Look() {
        std::vector<std::pair<std::string, Vec2>> places;
        for (const Ref<Object>& object : Sight::Touchable())
            places.emplace_back(Sight::PathOf(*object), *Sight::Reach(*object));
        return places;
    }

    // The back key's question about quitting says that there is nothing left to close. A chest is tapped away.
    bool GoHome() {
        // Sixty tries of at least 0.6 seconds give the menu 36 seconds or more to come to rest;
        // after that it counts as locked.
        for (int tries = 0; tries < 60; ++tries) {
            game.Wait(0.6f);
            if (HasLeftMenu()) return true;
            if (!NativeDialog::IsOpen() &&
                MenuGUI().DialogPnl->IsADialogBeingActive(DIALOG_MENU_GUI::CLAIM_REWARD_DIALOG)) {
                game.TapAt({960, 540});
                continue;
            }
            // A question left open by the flurry proves nothing: this press merely closes it, and
            // the loop goes on. Home is reached when there was no question before the press and
            // there is one after it; the second press then takes that question away again.
            const bool wasAsked = NativeDialog::IsOpen();
            game.Back();
            if (wasAsked || !NativeDialog::IsOpen()) continue;
            game.Back();
            game.Wait(2);  // what is still being counted may open a dialog
            if (HasLeftMenu() || !MenuGUI().DialogPnl->IsDialogActive()) return true;
        }
        return false;
    }

    void ExpectAllToWork() {
        game.TapAt({620, 1050});  // on nothing: the tip of the day's chests goes with the next tap
        game.Wait(0.5f);
        EXPECT_FALSE(MenuGUI().DialogPnl->IsActive);
        EXPECT_FALSE(Matchmaking::Instance->IsSearchingBattle());
        EXPECT_TRUE(StartBattleTabGUINew::Instance->AllowsSwipe());
        for (const char* button : {"FightBtn", "SettingBtn", "AvatarBtn", "CoinBtn", "GemBtn", "DailyQuestBtn",
                                   "TabCard", "TabShop", "TabTournament"})
            EXPECT_TRUE(game.CanTap(button)) << button;
    }

    // Once all that a battle brought has been paid and counted.
    void ExpectTrueNumbers() {
        game.Wait(10);
        if (!GoHome() || HasLeftMenu()) return;
        const userdata::SavedPlayerData& player = *PlayerData::Instance->PlayerDataFile;
        EXPECT_FALSE(Payout::IsPending());
        game.ExpectText("CoinBtn", VellUtil::ConvertMoney(player.coin(), ',', false));
        game.ExpectText("GemBtn", VellUtil::ConvertMoney(player.money(), ',', false));
        game.ExpectText("RankCard", VellUtil::ConvertMoney(player.trophyexp(), ',', false));
        if (PlayerData::Instance->IsOnDisk() && PlayerData::Instance->OnDisk())  // nothing has changed behind its back
            EXPECT_EQ(PlayerData::Instance->OnDisk()->player.SerializeAsString(), player.SerializeAsString());
        const std::string empty =
            LocalizeService::Instance->GetText("chest_win_a_battle");  // a tap may change languages
        // Checked both ways: a slot in state 0 must show the empty text, and a slot in another
        // state must not.
        for (int slot = 0; slot < player.currentwinningchestitems_size(); ++slot)
            EXPECT_EQ(game.TextOf("ChestSlot" + std::to_string(slot)) == empty,
                      player.currentwinningchestitems(slot).state() == 0);
    }

    Driver game;
    // The fixed seed makes a failure repeatable. One generator serves the whole run, so a round
    // comes out the same when the rounds before it have been played too.
    Random chance{5};
    std::string story;
};

TEST_F(HurriedPlayer, NeverLocksTheMenu) {
    const char* const asked = std::getenv("HURRIED_ROUNDS");
    for (int round = 0; round < (asked ? std::atoi(asked) : 40); ++round) {
        story.clear();
        Flurry();
        EXPECT_TRUE(HasLeftMenu() || GoHome());
        if (HasLeftMenu()) {
            game.Restart();
            game.Wait(1);
        } else {
            ExpectAllToWork();
            if (round % 8 == 0) ExpectTrueNumbers();
        }
        // Stops at the first round that fails, while story still holds just that round.
        ASSERT_FALSE(HasFailure()) << "round " << round << ":\n" << story;
    }
}

}  // namespace

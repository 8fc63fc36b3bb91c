// Taps and strokes belong to what was seen when they began, and the menu follows what happens while it is open.
#include <gtest/gtest.h>

#include "Script.h"
#include "battle/net/KingdomJoin.h"
#include "cards/collection/CardTabGUIControllerNew.h"
#include "cards/collection/ScrollRectCardDesk.h"
#include "dialogs/DialogQueueManagerController.h"
#include "engine/core/Device.h"
#include "engine/ui/Pointer.h"
#include "foundation/LocalizeService.h"
#include "foundation/NativeDialog.h"
#include "menu/MenuGUIController.h"
#include "menu/rules/BattleEntry.h"
#include "profile/PlayerData.h"
#include "quests/rules/AchievementManagerController.h"

namespace {

// Tests play a script up to the moment in question, then tap at fixed places or at places read
// beforehand, and mostly ask IsFree whether that began anything.
struct QuickFingers : testing::Test {
    QuickFingers() { Play("menu; wait 1"); }
    void Play(const std::string& steps) { Script::Run(game, steps); }
    // No dialog, no question and no search has begun.
    static bool IsFree() { return DialogQueueManagerController::IsFree(); }
    void TapTwice(Vec2 place) {
        game.TapAt(place);
        game.TapAt(place);
        game.Wait(1);
    }
    Driver game;
};

TEST_F(QuickFingers, WhoTapsHisWayThroughAChestEndsOnThePageBehindIt) {
    constexpr Vec2 BATTLE{1650, 34}, ARENA{960, 540};
    struct Case {
        Vec2 place;
        float pause;
        int tooMany;  // that begin nothing; who taps slowly looks
    };
    // A quick tapper gets three surplus taps that must begin nothing, one who pauses 0.8 seconds
    // gets one. IsFree is asked before each of them and once after the last.
    constexpr Case CASES[] = {{BATTLE, 0.3f, 3}, {ARENA, 0.1f, 3}, {BATTLE, 0.8f, 1}, {BATTLE, 0.2f, 3}};
    for (const Case& c : CASES) {
        SCOPED_TRACE(c.pause);
        Play("chest; calendar 13h; wait 2; tap ChestSlot0; wait 1");
        for (int taps = 0; taps < 80 && !IsFree(); ++taps) {
            game.TapAt(c.place);
            game.Wait(c.pause);
        }
        for (int taps = 0; taps < c.tooMany; ++taps) {
            ASSERT_TRUE(IsFree()) << taps;
            game.TapAt(c.place);
            game.Wait(c.pause);
        }
        ASSERT_TRUE(IsFree());
    }
    // He presses on, and soon means the button that he sees.
    float seconds = 0;
    // A tap and its pause count as 0.25 seconds. The button must answer by the third one, at 0.75;
    // a fourth would bring 1.0 and fail.
    for (; IsFree() && seconds < 2; seconds += 0.25f) {
        game.TapAt(BATTLE);
        game.Wait(0.18f);
    }
    EXPECT_LE(seconds, 0.8f) << "after the three that were too many";
}

TEST_F(QuickFingers, OneReadyChestAfterTheOtherOpensForWhoTapsWhereHeIsToldTo) {
    for (int slot = 0; slot < 4; ++slot) Play("chest; calendar 13h; wait 2");
    for (int slot = 0; slot < 4; ++slot) {
        game.TapAt(game.TouchPlace("ChestSlot" + std::to_string(slot) + "/Ready/Word"));
        game.Wait(2);
        ASSERT_FALSE(IsFree()) << slot;
        // Starts in the middle and moves to the hint as soon as there is one; when the hint goes,
        // the taps stay where it last was.
        for (Vec2 place{960, 540}; !IsFree(); game.Wait(0.5f)) {
            if (game.Find("ChestHint")) place = game.Place("ChestHint");
            game.TapAt(place);
        }
    }
}

TEST_F(QuickFingers, ASecondTapDoesNotFallThroughWhatTheFirstHasClosed) {
    Play("tap RankingBtn; wait 2");
    TapTwice({1866, 884});  // its close button, over the player's profile
    EXPECT_TRUE(IsFree());
    Play("back; wait 1");
    TapTwice(game.TouchPlace("NativeDialog/No"));  // over the arena
    EXPECT_TRUE(IsFree());
    // The counterpart to the checks above: with nothing just closed, a double tap on the avatar
    // must open something.
    TapTwice(game.TouchPlace("AvatarBtn"));
    EXPECT_FALSE(IsFree()) << "now he means what he sees";
}

TEST_F(QuickFingers, AnHonestTapIsTakenAsSoonAsTheDialogIsGone) {
    // Read while nothing covers the button; the tap is then aimed there 0.2 seconds after the
    // close, without looking again.
    const Vec2 ranking = game.TouchPlace("RankingBtn");
    for (const char* const dialog : {"SettingBtn", "AvatarBtn"}) {
        Play(std::string("tap ") + dialog + "; wait 1; tap Close; wait 0.2");
        game.TapAt(ranking);
        game.Wait(1);
        EXPECT_FALSE(game.CanTap("FightBtn")) << "the rankings are open, after " << dialog;
        Play("back; wait 1");
    }
}

TEST_F(QuickFingers, ADoubleClickOpensAndPressesNothingInWhatHasOpened) {
    // The order matters. The last two buttons are inside the setting dialog, so the back key is
    // left out after that one has opened, and a single back from the language list leads to it
    // again.
    constexpr std::pair<const char*, const char*> OPENERS[] = {{"AvatarBtn", "ProfileDialog"},
                                                               {"SettingBtn", "SettingDialog"},
                                                               {"SettingDialog/LanguageBtn", "German"},
                                                               {"SettingDialog/SecureLoginBtn", "LoginDialog"}};
    for (const auto& [opener, opened] : OPENERS) {
        const Vec2 place = game.TouchPlace(opener);
        game.TapAt(place);
        game.Wait(0.2f);
        game.TapAt(place);
        game.Wait(1);
        EXPECT_TRUE(game.Find(opened)) << opener;
        if (std::string_view("SettingDialog") != opened) Play("back; wait 1");
    }
}

TEST_F(QuickFingers, AStrokeBelongsToTheListUnderIt) {
    Play("collect 32");
    struct Case {
        const char *name, *tab;
        Vec2 from, to;
        int shown;
    };
    // The direction with the longer way decides: 800 across and 205 along the height stay with the
    // cards, while 20 across and 250 along the height are no matter for a sideways list and change
    // the tab.
    constexpr Case CASES[] = {
        {"a list that can move", "quests", {960, 250}, {960, 500}, MenuGUIController::QUESTS_TAB},
        {"sideways, in an arc", "cards", {1500, 200}, {700, 405}, MenuGUIController::CARDS_TAB},
        {"downwards, in an arc", "cards", {1500, 450}, {900, 240}, MenuGUIController::CARDS_TAB},
        {"across a list that moves sideways", "cards", {1500, 150}, {1480, 400}, MenuGUIController::START_BATTLE_TAB},
    };
    const auto stroke = [this](Vec2 from, Vec2 to) {
        game.DragAt(from, to, 0.12f);
        game.Wait(0.3f);
    };
    for (const Case& c : CASES) {
        Play("tab " + std::string(c.tab) + "; wait 1");
        stroke(c.from, c.to);
        EXPECT_EQ(MenuGUI().SelectedIndex(), c.shown) << c.name;
    }
    Play("tab quests; wait 1");
    // Strokes that follow each other by 0.3 seconds count as one scroll, even when the list has
    // reached its end. After two seconds of rest the same stroke changes the tab.
    for (int strokes = 0; strokes < 25; ++strokes) stroke({960, 250}, {960, 500});
    EXPECT_EQ(MenuGUI().SelectedIndex(), MenuGUIController::QUESTS_TAB) << "he scrolls on past the end";
    game.Wait(2);
    stroke({960, 250}, {960, 500});
    EXPECT_EQ(MenuGUI().SelectedIndex(), MenuGUIController::SHOP_TAB) << "he has seen the end";
}

TEST_F(QuickFingers, TheBackKeyClosesWhatIsOpenFirst) {
    Play("tap ChestDayBtn; wait 0.5; back; wait 0.5");
    EXPECT_TRUE(IsFree());
    Play("collect 32; fill_deck; tab cards; wait 1");
    CardTabGUIControllerNew& cards = *CardTabGUIControllerNew::Instance;
    // With the deck full, the last card of the collection has to wait for a slot. The first back
    // key ends that waiting and keeps the tab open, the second changes the tab.
    cards.Use(*cards.ScrollViewSlots.back());
    ASSERT_TRUE(cards.CardWaitingForSlot());
    game.Back();
    EXPECT_FALSE(cards.CardWaitingForSlot());
    EXPECT_TRUE(MenuGUI().CheckActiveTab(TAB_GUI::CARDS));
    game.Back();
    EXPECT_TRUE(MenuGUI().CheckActiveTab(TAB_GUI::START_BATTLE));
}

TEST_F(QuickFingers, AChangeOfLanguageTakesTheVictoryCryAlongAndIgnoresTheBackKey) {
    LocalizeService::Instance->ChangeLanguage("de", LocalizeService::LanguageSelectType::CUSTOM);
    // Presses the back key before each of up to 60 frames, right after the language was chosen; a
    // press that got through could end in quitting.
    for (int tries = 0; tries < 60 && game.IsRunning(); ++tries) {
        game.Back();
        game.Step();
    }
    ASSERT_TRUE(game.IsRunning());
    EXPECT_TRUE(BattleEntry::JoinOfPlayer({}, "me", true).announce.ends_with("gefürchtet"));
}

TEST_F(QuickFingers, AnAchievementReachedInTheMenuIsCountedOnItsTab) {
    Play("purse 205 0");
    // Read beforehand, because what counts is that the label changes, within a single frame, and
    // not which number it shows.
    const std::string before = game.TextOf("TabTournament");
    PlayerData::Instance->AddGems(5);
    game.Step();
    EXPECT_NE(game.TextOf("TabTournament"), before);
}

TEST_F(QuickFingers, ATrainingCountsOnceItIsFoughtToItsEnd) {
    const auto battles = [] {
        return AchievementManagerController::GetAchievementData(ACHIEVEMENT::EXPERIENCED_WARLORD).currentprocesscount();
    };
    // Given up first, so that the count is seen to stay at 0; the second training has its enemy
    // castle razed and makes it 1.
    Play("tap TrainingBtn; wait Pause 20; wait 1; tap Pause; wait 1; tap GiveUp; wait Buttons/Continue 20");
    EXPECT_EQ(battles(), 0);
    Play(
        "tap Buttons/Continue; wait TrainingBtn 20; wait 1; tap TrainingBtn; fight 8; raze enemy castle; "
        "wait Buttons/Continue 20");
    EXPECT_EQ(battles(), 1);
}

TEST(DragThreshold, FollowsTheScreenFromTheStart) {
    // Declared before the driver, so that the resolution is in place when the game starts, and
    // still there when the driver is destroyed, since locals go in reverse order.
    struct SmallScreen : Device::Backend {
        SmallScreen() { Device::Set(this); }
        ~SmallScreen() override { Device::Set(nullptr); }
        float Dpi() override { return 420; }
    } screen;
    Driver game;
    Script::Run(game, "menu");
    EXPECT_EQ(Pointer::DragThreshold(), 26);
}

}  // namespace

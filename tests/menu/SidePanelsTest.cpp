// The rankings and the battle log.
#include <gtest/gtest.h>

#include "MenuTour.h"
#include "Script.h"
#include "dialogs/DialogController.h"
#include "engine/ui/Image.h"
#include "engine/ui/ScrollView.h"
#include "foundation/LocalizeService.h"
#include "foundation/PlayerSceneData.h"
#include "menu/MenuWithServer.h"
#include "menu/rules/BattleAge.h"
#include "online/ServerConnection.h"
#include "online/link/DirectRoute.h"
#include "profile/PlayerData.h"
#include "save/BattleFolders.h"

namespace {

class SidePanels : public testing::Test {
protected:
    void SetUp() override { MenuTour::StartInMenu(game); }
    void Play(const std::string& steps) { Script::Run(game, steps); }
    // Needs the panel to be in the scene, since it goes straight on from what Find returns.
    Ref<Object> Rows(const std::string& panel) { return game.Find(panel)->FindBelow("Rows"); }

    Driver game;
};

TEST_F(SidePanels, TheOwnRowFollowsTheBestTwentyOrStandsAmongThem) {
    Play("rivals 25; veteran 200; account login; tap AsDevice; wait 6; tap RankingBtn; wait 2");
    const Ref<Object> rows = Rows("RankingPanel");
    // Twenty rows for the best and one for himself at index 20, as place 25 is not among them.
    // With 3700 trophies he is second: his row is at index 1 and the extra one is gone.
    EXPECT_EQ(rows->ChildCount(), 21u);
    Play("expect RankingRow#1 3,750; expect Own/Position 25");
    EXPECT_EQ(rows->Child(20)->Get<Image>()->SpriteName(), "panel_row_gold");
    EXPECT_FALSE(game.Find("LoginNote"));

    Play("back; wait 1; veteran 3700; submit; wait 1; tap RankingBtn; wait 2; expect Own/Position 2");
    EXPECT_EQ(rows->ChildCount(), 20u);
    EXPECT_EQ(rows->Child(1)->Get<Image>()->SpriteName(), "panel_row_gold");
}

TEST_F(SidePanels, PlaceAndNameAreRightWheneverTheRankingsOpen) {
    // Opened and closed once so that the second opening has an earlier answer behind it; place 2
    // must be shown again. The third opening comes after the change of name and must show it.
    Play("rivals 5; veteran 620; account login; tap AsDevice; wait 6; submit; wait 1; tap RankingBtn; wait 2; back");
    Play("wait 1; tap RankingBtn; wait 2; expect Own/Position 2; back; wait 1");
    Play("tap AvatarBtn; wait 1; tap NameInput; erase 16; type Lucky; enter; wait 1; back; wait 1; tap RankingBtn");
    Play("wait 2; expect RankingRow#2 Lucky; expect Own/Position 2");
}

TEST_F(SidePanels, TheTournamentShowsTheLevelsOfTheRankAndTheBestPlayers) {
    Play("tournament; wait 1; expect TournamentDialog/Own/Place N/A; wait TournamentDialog/Best/NobodyYet");
    Play("tap TournamentDialog/Close; wait 1; rivals 11; veteran 1420; account login; tap AsDevice; wait 6; submit");
    Play("wait 1; tournament; wait 1; expect Own/Place 3; expect Levels/Second 1300-1600; expect RankingRow#1 1,650");
    const Ref<Object> rows = Rows("TournamentDialog");
    ASSERT_EQ(rows->ChildCount(), 12u);
    // Eleven rivals and himself make twelve rows. Place 3 is index 2, and the comparison also
    // fails if another row is gold.
    for (size_t i = 0; i < 12; ++i)
        EXPECT_EQ(rows->Child(i)->Get<Image>()->SpriteName() == "panel_row_gold", i == 2) << i;
}

TEST_F(SidePanels, AnEmptyBoardSaysSoAndIsAskedForAgain) {
    Play("tap RankingBtn; wait 2");
    EXPECT_TRUE(game.Find("NobodyYet"));
    EXPECT_TRUE(game.Find("LoginNote"));
    // The rivals come after an empty answer, so the three rows show that this answer was not kept
    // for the next opening.
    Play("back; wait 1; rivals 3; tap RankingBtn; wait 2");
    EXPECT_FALSE(game.Find("NobodyYet"));
    EXPECT_EQ(Rows("RankingPanel")->ChildCount(), 3u);
}

TEST(Rankings, AFetchThatFailsSaysSoAndIsMadeAgain) {
    MenuWithServer menu;
    auto& [folder, route, game] = menu;

    route->trouble.failures = 1000;
    Script::Run(game, "tap RankingBtn; wait 3");
    EXPECT_TRUE(game.Find("NoAnswer"));
    route->trouble.failures = 0;
    Script::Run(game, "back; wait 1; tap RankingBtn; wait 3");
    EXPECT_FALSE(game.Find("NoAnswer"));
    EXPECT_TRUE(game.Find("NobodyYet"));
}

TEST(Rankings, WhileTheyAreOpenTheyAskUntilTheServerAnswers) {
    MenuWithServer menu;
    auto& [folder, route, game] = menu;
    // One request fails, the next succeeds. The panel stays open and nobody taps, so the change
    // from NoAnswer to NobodyYet comes from its own asking again.
    route->trouble.failures = 1;
    Script::Run(game, "tap RankingBtn; wait 1");
    EXPECT_TRUE(game.Find("NoAnswer"));
    game.Wait(5.5f);
    EXPECT_TRUE(game.Find("NobodyYet")) << "a fault of the server";

    Script::Run(game, "back; wait 1");
    // The delay keeps the request on its way for long enough that the break can hit it before the
    // answer.
    route->trouble.delay = 0.1f;
    Script::Run(game, "tap RankingBtn; wait 0.1");
    route->Break();
    game.Wait(2.5f);
    EXPECT_FALSE(game.Find("NoAnswer"));
    EXPECT_TRUE(game.Find("NobodyYet")) << "a broken line";
}

TEST_F(SidePanels, AListThatIsReadStaysWhereItIsWhenMoreAnswersCome) {
    Play("rivals 25; distant 2.8; wait 30; wait RankingBtn 60; tap RankingBtn; wait 8");
    // Holding the first row tells whether the list is rebuilt: the reference would turn false if
    // the row were destroyed. The position alone could not show that.
    const Ref<Object> rows = Rows("RankingPanel"), first = rows->Child(0);
    const Ref<ScrollView> list = rows->GetInParents<ScrollView>();
    list->SetVertical(0.4f);
    Play("wait 10");
    EXPECT_TRUE(first);
    EXPECT_NEAR(list->Position().y, 0.4f, 0.05f);
}

TEST_F(SidePanels, TheTrackIsFilledAsFarAsTheTrophies) {
    Play("veteran 1150; tap RankingBtn; wait 1");
    const Ref<Object> nodes = game.Find("RankingPanel")->FindBelow("Nodes");
    ASSERT_EQ(nodes->ChildCount(), 25u);
    const auto fill = [&](size_t node) { return nodes->Child(node)->Find("Bar/Fill")->Get<Image>()->Amount(); };
    EXPECT_EQ(fill(5), 1);
    // 1150 is 150 of the 300 trophies on this stretch, exactly half. The bars before and after it
    // are full and empty.
    EXPECT_EQ(fill(6), 0.5f);  // 1000 to 1300
    EXPECT_EQ(fill(7), 0);

    // One trophy below the next rank, and in the last: the own level is the one that shines.
    for (const auto& [trophies, level] : {std::pair{999, 5}, {10000500, 24}}) {
        Play("restart; wait 1; veteran " + std::to_string(trophies) + "; tap RankingBtn; wait 1");
        const Object& own = *game.Find("RankingPanel")->FindBelow("Nodes")->Child(size_t(level));
        EXPECT_TRUE(own.Find("Light")->IsActiveSelf()) << trophies;
    }
}

TEST_F(SidePanels, TheLogShowsTheNewestFirstAndStandsABentRecord) {
    Play("tap BattleLogBtn; wait NoBattles; fought 3");
    userdata::SavedBattleData commands;
    userdata::SavedBattleResultData bent;
    bent.set_clientscores(99);
    bent.set_homeclientscores(-4);
    for (const int number : {1, 0, 777, 1, 1}) {
        bent.add_clientraces(number);
        bent.add_clientclasses(2 * number);
    }
    // Four skins against five races and classes, and numbers such as 777: the log has to cope with
    // lists of unequal length and show its four rows all the same.
    for (const int skin : {55, 0, 0, 0}) bent.add_clientskintypes(skin);
    BattleFolders(Files::DataFolder()).Save(commands, bent, nullptr);

    Play("restart; wait 1; tap BattleLogBtn; wait 1; expect BattleLogRow#1/Mine (WIN); expect BattleLogRow#1 Rowena");
    Play("expect BattleLogRow#3/Enemy (WIN)");
    EXPECT_FALSE(game.Find("BattleLogRow#1/Enemy/Won"));
    const Ref<Object> rows = Rows("BattleLogPanel");
    ASSERT_EQ(rows->ChildCount(), 4u);
    EXPECT_EQ(rows->Child(0)->Find("Sides/Mine/Cards")->ChildCount(), 8u);
    EXPECT_EQ(rows->Child(3)->Find("Sides/Enemy/Cards")->ChildCount(), 1u);
}

TEST_F(SidePanels, BattlesGrowOlderWhileTheMenuStaysOpen) {
    Play("fought 1; restart; wait 1; tap BattleLogBtn; wait 1; expect BattleLogRow \"seconds ago\"");
    // The panel is open when the clock moves, so the row has to renew its text by itself.
    Play("calendar 3h; wait 0.1; expect BattleLogRow \"3h ago\"");
}

TEST_F(SidePanels, AReplayLeadsBackToTheLogWhereItWasScrolled) {
    Play("fought 6");
    // These settings outlive the game; the flag is put back before the restart, or later battles
    // would play themselves too.
    PLAYER_SCENE_DATA::IS_PLAYED_BY_ITSELF = true;
    PLAYER_SCENE_DATA::setup.seed = 1;
    PLAYER_SCENE_DATA::setup.mode = GAME_MODE::OFFLINE;
    Play("load GameScene");
    // The six battles were put there by script; the seventh appears when the one now playing has
    // ended and been written. It is the newest, so row 1 leads to replay 7.
    game.WaitUntil([] { return BattleFolders(Files::DataFolder()).LoadDataBattleResults().size() == 7; }, "a record",
                   600);
    PLAYER_SCENE_DATA::IS_PLAYED_BY_ITSELF = false;
    Play("kill; restart; wait 8");
    while (DialogController::Instance->IsDialogActive()) Play("back; wait 3");

    Play("tap BattleLogBtn; wait 1");
    Rows("BattleLogPanel")->GetInParents<ScrollView>()->SetVertical(0.9f);
    Play("tap BattleLogRow#1/WatchBtn; wait 8");
    EXPECT_EQ(PLAYER_SCENE_DATA::REPLAY_BATTLE_ID, 7);
    Play("back; wait 0.5; tap text:Yes; wait BattleLogPanel/Close");
    EXPECT_NEAR(Rows("BattleLogPanel")->GetInParents<ScrollView>()->Position().y, 0.9f, 0.001f);
}

TEST(BattleAge, EachLanguageHasItsForms) {
    // FOUGHT is noon in UTC, so a local time less than twelve hours off still gives the same day.
    constexpr int MINUTE = 60, HOUR = 3600, DAY = 86400, FOUGHT = 1615118400;
    struct Case {
        const char* language;
        int age;
        const char* text;
    };
    // Ages below zero count as 0, minutes begin at 61 seconds, and the date takes over at 8 days:
    // an hour earlier it is still 7 d 23 h. The spaces are part of the texts, as the comparison is
    // exact.
    constexpr Case CASES[] = {
        {"en", -30, "0 seconds ago"},
        {"en", 60, "0 seconds ago"},
        {"en", 61, " 1 min ago"},
        {"en", DAY, "1 d ago"},
        {"en", 2 * DAY + 3 * HOUR + 5 * MINUTE, "2 d 3 h  5 min ago"},
        {"en", 8 * DAY - HOUR, "7 d 23 h  ago"},
        {"en", 8 * DAY, "3/7/2021"},
        {"fr", 2 * HOUR + 5 * MINUTE, "Il y a 2 h 5 min"},
        {"de", 40, "vor 40 Sekunden"},
        {"de", HOUR, "vor  1 Std."},
        {"kr", DAY + 5 * MINUTE, "1일 5분 전"},
    };
    Driver game;
    game.StartIn("");
    for (const Case& c : CASES) {
        LocalizeService::Instance->ChangeLanguage(c.language, LocalizeService::LanguageSelectType::CUSTOM);
        EXPECT_EQ(GetDatetimeString(FOUGHT, FOUGHT + c.age), c.text);
    }
}

}  // namespace

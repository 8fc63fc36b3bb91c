// What a battle brings, from the castle's fall to the opened chest.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "MenuTour.h"
#include "Script.h"
#include "Sight.h"
#include "app/audio/AudioController.h"
#include "battle/client/ClientKingdom.h"
#include "battle/client/GameManagerController.h"
#include "battle/client/KingdomManagerClient.h"
#include "battle/hud/GUIController.h"
#include "battle/hud/StatisticsController.h"
#include "battle/hud/results/StatisticsGUIController.h"
#include "design/Cards.h"
#include "design/ChestTables.h"
#include "design/EditedTables.h"
#include "design/Progression.h"
#include "design/ShopTables.h"
#include "dialogs/DialogController.h"
#include "engine/core/Random.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/Template.h"
#include "foundation/PlayerSceneData.h"
#include "menu/rules/ChestOpening.h"
#include "menu/rules/Settlement.h"
#include "menu/rules/WinningChest.h"
#include "profile/ChangeProfile.h"
#include "profile/RewardCards.h"
#include "quests/rules/DailyQuestController.h"
#include "save/StoredCard.h"
#include "shop/rules/Catalogue.h"

namespace {

userdata::SavedPlayerData& Player() {
    return ChangeProfile();
}

struct Fortune {
    int64_t coins = Player().coin(), gems = Player().money();
    int trophies = Player().trophyexp(), stars = Player().breakwallchestcurrentstep(), wins = Player().totalwin();
    int chests =
        int(std::ranges::count_if(Player().currentwinningchestitems(), [](auto& c) { return c.state() != 0; }));
    int pieces = [] {
        int sum = 0;
        for (const auto& card : Player().equippedskintypes()) sum += 1 + card.currentownedcardpieces();
        return sum;
    }();
};

void StartWithTrophies(Driver& game) {
    MenuTour::StartInMenu(game, [] { PlayerData::Instance->AddTrophyExp(100, false); });
}

constexpr const char* TO_BATTLE = "tap FightBtn; wait Pause 60; wait 8";

}  // namespace

TEST(Results, RewardsFollowTheKindOfBattle) {
    const BattleRewardDesignData row = (Driver().StartIn(""), DesignHelper::GetDesignBattleRewardData(0));
    struct Case {
        const char* name;
        Settlement::Outcome outcome;
        bool isWithoutReward, isTraining;
        int trophies, coins, stars;
        bool hasChest, movesStreak;
    };
    const Case cases[] = {
        {"win", {true, 3, false, false}, false, false, row.LevelWinningTrophy_2, row.LevelWinningCoin_2, 3, true, true},
        {"underdog",
         {true, 3, true, false},
         false,
         false,
         row.LevelWinningTrophy_1,
         row.LevelWinningCoin_1,
         3,
         true,
         true},
        {"loss",
         {false, 1, false, false},
         false,
         false,
         -row.LevelLosingTrophy_2,
         row.LevelLosingCoin_2,
         1,
         false,
         true},
        {"underdog loses",
         {false, 1, true, false},
         false,
         false,
         -row.LevelLosingTrophy_1,
         row.LevelLosingCoin_1,
         1,
         false,
         true},
        {"opponent gone", {true, 3, false, true}, false, false, row.LevelWinningTrophy_2, 0, 0, true, true},
        {"friendly", {true, 3, false, false}, true, false, 0, 0, 0, false, true},
        {"training",
         {true, 3, false, false},
         true,
         true,
         0,
         DesignHelper::GetDesignTrainningBattleRewardCoin(true),
         0,
         false,
         false},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        Driver game;
        game.StartIn("");
        Player().set_currenttutorialstep(100);
        Player().set_continuouswincount(10);
        Player().set_trophyexp(100);
        Player().set_bonuscoin(7);  // left unpaid by an earlier battle
        Settlement::Count({.isWithoutReward = c.isWithoutReward, .isTraining = c.isTraining}, c.outcome);
        EXPECT_EQ(Player().bonustrophy(), c.trophies);
        EXPECT_EQ(Player().bonuscoin(), 7 + c.coins);
        EXPECT_EQ(Player().bonuswallbreaks(), c.stars);
        EXPECT_EQ(Player().has_bonuswinningchestitemdata(), c.hasChest);
        EXPECT_EQ(Player().continuouswincount() != 10, c.movesStreak);
    }
}

TEST(Results, NobodyLosesTrophiesThatHeHasNot) {
    for (const int owned : {0, 5, 500}) {
        Driver game;
        game.StartIn("");
        Player().set_trophyexp(owned);
        const int lost = -Settlement::Count({}, {.isWin = false}).trophies;
        EXPECT_EQ(lost, std::min(owned, DesignHelper::GetDesignBattleRewardData(0).LevelLosingTrophy_2));
    }
}

TEST(Results, WhoStaysAwayIsToldWhyAndATrainingCostsNothing) {
    for (const char* const button : {"FightBtn", "TrainingBtn"}) {
        Driver game;
        Script::Run(game, "menu; veteran 200; tap " + std::string(button) +
                              "; fight 15; away 11; wait 1; expect \"You were away too long\"; wait FightBtn 20");
        EXPECT_EQ(Player().trophyexp() < 200, std::string_view(button) == "FightBtn");
    }
}

TEST(Results, CoinsAreCountedWhenTheLoadingScreenHasGone) {
    Driver game;
    StartWithTrophies(game);
    const std::string before = game.TextOf("CoinBtn");
    Script::Run(game, "tap FightBtn; decide win; wait Buttons/Continue 20; tap Buttons/Continue; wait FightBtn 20");
    EXPECT_EQ(game.TextOf("CoinBtn"), before);
    game.Wait(3);
    EXPECT_NE(game.TextOf("CoinBtn"), before);
}

TEST(Results, AVictoryIsPaidOnceWheneverTheGameIsKilled) {
    const int stride = std::getenv("EVERY_FRAME") ? 1 : 173;
    for (int frames = 0; frames < 22 * 60; frames += stride) {
        SCOPED_TRACE(frames);
        Driver game;
        StartWithTrophies(game);
        const Fortune before;
        Script::Run(game, "tap FightBtn; decide win; decide win");
        const int trophies = Player().bonustrophy(), coins = Player().bonuscoin();
        ASSERT_GT(trophies, 0);
        for (int frame = 0; frame < frames; ++frame) frame == 7 * 60 ? game.Tap("Buttons/Continue") : game.Step();
        game.Kill();
        game.Restart();
        game.Wait(12);
        const Fortune after;
        EXPECT_EQ(after.trophies - before.trophies, trophies);
        EXPECT_EQ(after.coins - before.coins, coins);
        EXPECT_EQ(after.stars - before.stars, 3);
        EXPECT_EQ(after.chests, 1);
        EXPECT_EQ(after.wins, 1);
    }
}

TEST(Results, OnlyWhoLeavesAnOpenBattleIsFined) {
    struct Case {
        const char* name;
        std::string steps;
        int sign;  // of the change in trophies
    };
    const Case cases[] = {
        {"closes the window", TO_BATTLE + std::string("; quit"), -1},
        {"stays away", TO_BATTLE + std::string("; away 10; wait FightBtn"), -1},
        {"gives up", TO_BATTLE + std::string("; tap Pause; wait GiveUp; tap GiveUp; wait 8"), -1},
        {"looks away, then wins", TO_BATTLE + std::string("; away 9; decide win"), 1},
        {"leaves the end screen", "tap FightBtn; decide win; wait 5; away 60; wait FightBtn", 1},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        Driver game;
        StartWithTrophies(game);
        Script::Run(game, c.steps + "; restart; wait 8");
        const BattleRewardDesignData row = DesignHelper::GetDesignBattleRewardData(0);
        const int change = Player().trophyexp() - 100;
        if (c.sign > 0)
            EXPECT_THAT(change, testing::AnyOf(row.LevelWinningTrophy_1, row.LevelWinningTrophy_2));
        else
            EXPECT_THAT(-change, testing::AnyOf(row.LevelLosingTrophy_1, row.LevelLosingTrophy_2));
    }
}

TEST(Results, NoFireIsHeardInTheMenuAfterAnAbsence) {
    Driver game;
    Script::Run(game, std::string("menu; ") + TO_BATTLE);
    AudioController::Instance->PlayCastleBreakFireLoopSound(2);
    const auto busy = [] {
        return std::ranges::count_if(AudioController::Instance->AudioSources(),
                                     [](const auto& channel) { return channel->IsPlaying(); });
    };
    ASSERT_GT(busy(), 0);
    Script::Run(game, "away 10; wait FightBtn; wait 10");
    EXPECT_EQ(busy(), 0);
}

TEST(Results, AFallenCastleThatIsNotHisOwnIsAWinWhichIsWorthMoreToTheWeaker) {
    const EditedTables worthMore({{"Drop", 0, "plus_trophy_1", "30"}});
    for (const bool isWeaker : {false, true}) {
        Driver game;
        Script::Run(game, std::string("menu; ") + TO_BATTLE);
        KingdomManagerClient& sides = *GameManagerController::Instance->Client_GC;
        sides.HomeKingdom()->KingdomTrophyScore = 500;
        sides.EnemyKingdom()->KingdomTrophyScore = isWeaker ? 501 : 499;
        sides.EndGameProcess("nobody", 0, "", 3, false);
        EXPECT_EQ(Player().totalwin(), 1);
        EXPECT_EQ(Player().bonustrophy(), isWeaker ? 30 : 25);
    }
}

// Else a device that lies there would seem to have come further than the account.
TEST(Results, ABattleIsPlayedAlsoWhileTheHandsRestButNotItsEndScreen) {
    Driver game;
    const auto secondsPlayed = [&](float seconds) {
        PlayerData::Instance->SavePlayerData(true);
        const int64_t before = Player().totalplayedtimeticks();
        game.Wait(seconds);
        PlayerData::Instance->SavePlayerData(true);
        return double(Player().totalplayedtimeticks() - before) / 1e7;
    };
    Script::Run(game, std::string("menu; ") + TO_BATTLE + "; wait 1");
    EXPECT_NEAR(secondsPlayed(30), 30, 0.1);
    Script::Run(game, "decide win; wait Buttons/Continue 20");
    EXPECT_LT(secondsPlayed(60), 16);
}

TEST(Results, AReplayLeavesTheProfileAlone) {
    Driver game;
    StartWithTrophies(game);
    Script::Run(game, TO_BATTLE + std::string("; decide win; wait 1"));
    const int pending = Player().bonustrophy();
    Script::Run(game, "scene ReplayScene; wait WatchAgain 60; wait 2");
    EXPECT_FALSE(game.Find("Rewards/Trophies"));
    EXPECT_EQ(Player().bonustrophy(), pending);
    EXPECT_EQ(Player().totalwin(), 1);
    Script::Run(game, "tap ShowStatistics; wait 1; wait HomeStatistics/Slot_1; back; wait 0.5");
    Script::Run(game, "tap CloseReplay; wait 1");
    EXPECT_EQ(Scenes::Current(), "Menu");
}

TEST(Results, QuestNoticesDoNotHideTheStatistics) {
    Driver game;
    Script::Run(game, std::string("menu; ") + TO_BATTLE + "; decide win; wait ShowStatistics 20");
    DailyQuestController& quests = *DailyQuestController::Instance;
    for (const int index : {0, 1, 2}) quests.AddQuestProgress(quests.QuestAt(index), 1);
    Script::Run(game, "tap ShowStatistics; wait 0.1");
    EXPECT_FALSE(game.Find("QuestNotice"));
    Script::Run(game, "wait 8; tap HideStatistics; wait 0.5");
    EXPECT_TRUE(game.Find("QuestNotice"));
    EXPECT_FALSE(quests.listNotifyQuest.empty());
}

TEST(Results, TheFirstVictoryWaitsForWhoReadsItsStatistics) {
    Driver game;
    Script::Run(game,
                "lesson 0; asked; decide win; wait ShowStatistics; tap ShowStatistics; wait 8; tap HideStatistics; "
                "wait Continue");
    game.WaitGone("Continue", 5);
}

TEST(Results, TheStatisticsPanelHidesRowsWithoutACard) {
    Driver game;
    Script::Run(game, std::string("menu; ") + TO_BATTLE + "; decide win");
    const auto panel = Instantiate(Template::Find("StatisticsPanel"), &GUIController::Instance->object())
                           ->Get<StatisticsGUIController>();
    panel->AssignData(StatisticsController::Instance->GetFullStatisticData());
    panel->DisplayGUI(false, {});
    game.Step(2);
    game.ExpectText("Own", "Victory!");
    game.ExpectText("Other", "Defeat");
    EXPECT_EQ(Sight::Named("Own/Row").size(), 5u);
}

TEST(WinningChests, PricesFollowTheStoredTime) {
    Driver game;
    Script::Run(game, "menu; chest");
    const WinningChest chest(0, Random::Shared());
    ASSERT_EQ(chest.GetTimeWating(), 3 * 3600);
    for (const auto& [secondsLeft, price] : {std::pair{3 * 3600, 18}, {61 * 60, 7}, {60, 1}, {59, 0}, {-500, 0}}) {
        game.MoveCalendar(chest.GetRemainTime(-1) - secondsLeft);
        EXPECT_EQ(chest.Price(), price) << secondsLeft;
        EXPECT_EQ(chest.IsReady(), price == 0) << secondsLeft;
    }
}

TEST(WinningChests, TooFewGemsOpenNothing) {
    Driver game;
    Script::Run(game, "menu; chest");
    Player().set_money(17);
    Script::Run(game, "tap ChestSlot0; wait Footer/Buy; tap Footer/Buy; wait ConfirmDialog");
    EXPECT_EQ(Fortune().gems, 17);
    EXPECT_EQ(Fortune().chests, 1);
}

TEST(WinningChests, AChestIsGrantedWholeWheneverTheGameIsKilled) {
    for (const bool isBought : {false, true})
        for (int taps = 0; taps < 40; taps += std::getenv("EVERY_FRAME") ? 1 : 13) {
            SCOPED_TRACE(taps);
            Driver game;
            Script::Run(game, isBought ? "menu; chest; tap ChestSlot0; wait Footer/Buy"
                                       : "menu; chest; quit; calendar 4h; restart; wait 1");
            const Fortune before;
            const int coins = Player().currentwinningchestitems(0).rewardcoin();
            game.Tap(isBought ? "Footer/Buy" : "ChestSlot0");
            const Fortune opened;
            for (int tap = 0; tap < taps; ++tap, game.Step(9)) game.TapAt({600, 900});
            if (taps >= 39) {
                EXPECT_FALSE(game.Find("OpenChest"));
            }
            game.Kill();
            game.Restart();
            const Fortune after;
            EXPECT_EQ(after.chests, 0);
            EXPECT_EQ(after.coins, before.coins + coins);
            EXPECT_EQ(after.gems, before.gems - (isBought ? 18 : 0));
            EXPECT_GT(after.pieces, before.pieces);
            EXPECT_EQ(after.pieces, opened.pieces);
        }
}

TEST(WinningChests, AChestInAnUnknownStateStartsItsTimer) {
    Driver game;
    Script::Run(game, "menu; chest");
    Player().mutable_currentwinningchestitems(0)->set_state(9);
    Script::Run(game, "tab cards; wait 1; tab battle; wait 1");
    EXPECT_EQ(Player().currentwinningchestitems(0).state(), int(WinningChestSlotState::COUNT_DOWN));
}

TEST(WinningChests, EveryKindOfChestOpensToItsEnd) {
    Driver game;
    Script::Run(game, "menu");
    userdata::RewardItem coins;
    coins.set_id(coins.COIN);
    coins.set_value(30);
    for (int type = 0; type < int(design::Rows<design::chest_list>().size()); ++type) {
        ChestOpening::Grant({type, {coins}, 0});
        game.Wait(1);
        for (int tap = 0; tap < 20 && game.Find("OpenChest"); ++tap, game.Wait(0.5f)) game.Tap("OpenChest");
        ASSERT_FALSE(game.Find("OpenChest")) << type;
    }
}

// Whichever was opened before it.
TEST(WinningChests, AChestBringsTheCardsOfTheLandThatItsQuestionNames) {
    Driver game;
    Script::Run(game, "menu; chest; arena 4; purse 90000 90000; wait 1");
    DialogController& dialogs = *DialogController::Instance;
    const auto landsOfNext = [&] {
        Player().clear_waitingnews();
        Script::Run(game, "wait Footer/Buy; tap Footer/Buy");
        std::set<int> lands;
        for (const auto& reward : Player().waitingnews(0).rewards())
            if (const CharacterSoldierKind card = ReadCard(reward.item().soldierkind());
                card.SoldierRace != SOLDIER_RACE::NoneRace)
                lands.insert(DesignHelper::GetDesignSoldierLandId(card.SoldierRace, card.SoldierClass));
        Player().clear_waitingnews();
        dialogs.HideAllDialog({}, false);
        return lands;
    };
    Player().mutable_currentwinningchestitems(0)->set_landid(0);
    game.Tap("ChestSlot0");
    EXPECT_THAT(landsOfNext(), testing::ElementsAre(0)) << "won in the first arena";
    Player().mutable_dailydealslotdatas(GAME_SETTING::DAILY_DEAL_OFFER_CHEST_SLOT_INDEX)->set_landid(0);
    MenuTour::ShowPurchase(5);
    EXPECT_THAT(landsOfNext(), testing::ElementsAre(0)) << "on offer since then";

    const RoyalChestShopItem royal = DesignHelper::GetDesignAllShopRoyalChestItems(Random::Shared()).back();
    std::set<int> lands;
    for (int count = 0; count < 8; ++count) {
        dialogs.Show(Purchase{royal, royal.RewardItems});
        lands.merge(landsOfNext());
    }
    EXPECT_GT(lands.size(), 1u) << "bought in the fourth";
}

TEST(WinningChests, NoPieceIsLostOrMadeInTheDraw) {
    Driver game;
    game.StartIn("");
    Random chance(5);
    for (int land = 0; land < 4; ++land)
        for (int id = 0; id < DesignHelper::CHEST_COUNT; ++id) {
            const RewardItems items = DesignHelper::GetDesignChestInfo(id, land, chance)._reward_item_list;
            int designed = 0;
            for (const userdata::RewardItem& item : items)
                designed += DesignHelper::RarityOfPieces(item.id()) ? item.value() : 0;
            const Fortune before;
            ChestOpening::Grant({0, items, land}, chance);
            EXPECT_EQ(Fortune().pieces - before.pieces, designed) << "chest " << id << " in land " << land;
        }
}

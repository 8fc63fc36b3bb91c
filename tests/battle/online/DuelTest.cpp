// The real game against a player without a screen, through the rooms of a server inside this process.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "Checkout.h"
#include "MenuTour.h"
#include "Rival.h"
#include "app/loading/LoadingController.h"
#include "battle/client/ClientKingdom.h"
#include "battle/client/ClientPillar.h"
#include "battle/client/ClientTeamSoldier.h"
#include "battle/client/ClientWall.h"
#include "battle/client/GameManagerController.h"
#include "battle/client/KingdomManagerClient.h"
#include "battle/hud/StickerHelper.h"
#include "battle/net/CommandText.h"
#include "battle/net/RoomSearch.h"
#include "battle/online/NetworkManager.h"
#include "battle/views/ClientSoldier.h"
#include "dialogs/DialogController.h"
#include "dialogs/DialogQueueManagerController.h"
#include "dialogs/Popup.h"
#include "dialogs/system/ServerMsgDialog.h"
#include "engine/core/Device.h"
#include "engine/core/World.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/Label.h"
#include "foundation/PlayerSceneData.h"
#include "foundation/StoredSettings.h"
#include "foundation/TimeService.h"
#include "menu/Matchmaking.h"
#include "online/ServerConnection.h"
#include "online/ServerNotices.h"
#include "online/link/Link.h"
#include "profile/ChangeProfile.h"
#include "save/BattleFolders.h"

namespace {

constexpr int TROPHIES = 200;
constexpr const char* NAME = "Lady Wren";

struct Seats {
    bool gameCreates, gameHosts;
};
constexpr Seats ALL_SEATS[] = {{true, true}, {true, false}, {false, true}, {false, false}};

class Duel {
public:
    explicit Duel(Seats seats) : seats_(seats) {
        for (const char* band : {"low", "medium", "high"})
            server->Operate({"set", "Find_match_bot_" + std::string(band) + "_level", "0"});
        ServerConnection::route = route;
        MenuTour::StartInMenu(game, [] {
            ChangeProfile().set_trophyexp(TROPHIES);
            ChangeProfile().set_playername(NAME);
        });
        rival = Rival::Come(server, !seats.gameHosts);
    }
    ~Duel() { ServerConnection::route = nullptr; }

    void Search() {
        if (!seats_.gameCreates) {
            rival->Search();
            game.WaitUntil([&] { return rival->IsInRoom(); }, "the rival's room");
        }
        PressBattle();
        if (!seats_.gameCreates) return;
        game.WaitUntil([] { return NetworkManager::Instance->IsHost(); }, "the game's room");
        rival->Search();
    }
    void PressBattle() {
        game.Tap("FightBtn");
        const auto isShown = [] {
            return DialogController::Instance->IsADialogBeingActive(DIALOG_MENU_GUI::SEARCH_BATTLE_DIALOG);
        };
        game.WaitUntil(isShown, "the search");
    }
    void WaitForFight(float atMost = 30) {
        const auto fights = [] {
            return GameManagerController::Instance && Battle().HasStartBattle() && Home().StaminaManager.Running;
        };
        game.WaitUntil(fights, "the fight", atMost);
    }
    void Begin() {
        Search();
        WaitForFight();
        ASSERT_TRUE(Battle().IsOnline());
        ASSERT_EQ(GameManagerController::GetIsHost(), seats_.gameHosts);
    }
    // It deploys, and has not cost a trophy.
    void ExpectToFightTheAI() {
        WaitForFight();
        const int squads = Enemy().TeamCount;
        game.WaitUntil([&] { return Enemy().TeamCount > squads; }, "a squad of the AI", 40);
        EXPECT_FALSE(Battle().IsOnline() || Battle().IsCompleteBattle());
        EXPECT_EQ(PlayerData::Instance->PlayerDataFile->trophyexp(), TROPHIES);
    }
    // Both have seen the same end, and the room is told.
    void ExpectOneEnd() {
        game.WaitUntil([&] { return Battle().IsCompleteBattle() && rival->peer->End(); }, "the end", 5);
        const bool hasWon = rival->peer->End()->winner == Home().ClientID;
        EXPECT_EQ(Enemy().Pillars[0]->IBattleObjectIsDead(), hasWon);
        EXPECT_EQ(Home().Scores, hasWon ? rival->peer->End()->winnerScore : rival->peer->End()->loserScore);
        rival->scoreOfLeaver.reset();
        game.WaitUntil([&] { return rival->scoreOfLeaver.has_value(); }, "the game to leave the room", 5);
        EXPECT_EQ(rival->scoreOfLeaver, hasWon ? 1 : -1);
    }
    void OpenReplay() {
        game.Wait(0.5f);
        Battle().PipeCommand_GC->WaitForSave();
        PLAYER_SCENE_DATA::REPLAY_BATTLE_ID =
            BattleFolders(Files::DataFolder()).LoadDataBattleResults().at(0).savegameid();
        Battle().NetworkServer_GC->StopConnecting();
        Scenes::Load(SCENE_NAME::REPLAY);
        game.Wait(1);
    }
    void ExpectTheReplayToEndAlike() {
        const auto end = [] { return std::tuple(Home().Scores, Enemy().Scores, Home().Level); };
        const auto played = end();
        const int squads = Enemy().TeamCount;
        OpenReplay();
        game.WaitUntil([] { return Battle().IsCompleteBattle(); }, "the replay's end", 900);
        EXPECT_EQ(end(), played);
        EXPECT_NEAR(Enemy().TeamCount, squads, 1) << "one that arrives with the castle's fall may be missing";
    }

    static GameManagerController& Battle() { return *GameManagerController::Instance; }
    static ClientKingdom& Home() { return *Battle().Client_GC->HomeKingdom(); }
    static ClientKingdom& Enemy() { return *Battle().Client_GC->EnemyKingdom(); }

    Files::ScratchFolder folder;
    std::shared_ptr<online::LocalServer> server =
        std::make_shared<online::LocalServer>(folder.path, online::LocalServer::Pace::Stepped);
    std::shared_ptr<online::DirectRoute> route = std::make_shared<online::DirectRoute>(server);
    Driver game;
    Ref<Rival> rival;
    std::vector<std::string> dropped;

private:
    const Log::SinkGuard sink_{[this](LogLevel level, std::string_view line) {
        EXPECT_NE(level, LogLevel::Error) << line;
        if (line.starts_with("battle: dropped")) dropped.emplace_back(line);
    }};
    const Seats seats_;
};

std::string NameOf(Seats seats) {
    return std::string(seats.gameCreates ? "creates" : "joins") + (seats.gameHosts ? " and hosts" : " as guest");
}

}  // namespace

TEST(Duel, OverASlowLineBothSeeOneBattleAndNoHonestMoveIsRefused) {
    for (const Seats seats : {Seats{true, false}, Seats{false, true}}) {
        SCOPED_TRACE(NameOf(seats));
        Duel duel(seats);
        duel.route->trouble = {.delay = 0.15f, .jitter = 0.05f};
        duel.rival->deploys = true;
        duel.rival->playerLevel = 7;
        ChangeProfile().set_level(7);
        duel.Begin();
        FightByHand(duel.game, 900);
        EXPECT_GT(Duel::Home().Level, 1);
        duel.ExpectOneEnd();
        duel.game.WaitFor("Buttons/Continue");
        duel.game.ExpectText("Band/Home/Name", NAME);
        EXPECT_THAT(duel.dropped, testing::IsEmpty());
        duel.ExpectTheReplayToEndAlike();
    }
}

TEST(Duel, TwoWhoSearchInTheSameInstantMeet) {
    Duel duel({true, true});
    Matchmaking::Instance->StartFindingMatchProcessing();
    duel.rival->Search();
    duel.WaitForFight();
    EXPECT_EQ(Duel::Enemy().KingdomName, "Rival");
}

// They would see other prices and hit points than their host.
TEST(Duel, WhoHasPlayedSinceBeforeAPublishMeetsNewcomersByTheNewTables) {
    Duel duel({true, true});
    namespace fs = std::filesystem;
    const fs::path tables = duel.folder.path / "tables";
    fs::copy(fs::path(SOURCES) / "assets/tables", tables);
    std::string castles = Files::Read(tables / "Main_Base.tsv").value();
    castles.replace(castles.find("\t1400\t"), 6, "\t2800\t");
    ASSERT_TRUE(Files::Write(tables / "Main_Base.tsv", castles));
    const std::string before = NetworkManager::RoomsVersion();
    ASSERT_TRUE(duel.server->Operate({"publish", tables}).Ok());
    duel.Begin();
    EXPECT_NE(NetworkManager::RoomsVersion(), before);
    EXPECT_GE(Duel::Enemy().Pillars[0]->GetPillarProperties().currentHp, 2800);
}

TEST(Duel, WhoStaysAloneMeetsTheAI) {
    Duel duel({true, true});
    Matchmaking::Instance->StartFindingMatchProcessing();
    duel.game.Wait(2.9f);
    EXPECT_FALSE(LoadingController::Instance->IsOverlayActive());
    duel.game.Wait(0.4f);
    EXPECT_TRUE(LoadingController::Instance->IsOverlayActive() || GameManagerController::Instance);
    duel.ExpectToFightTheAI();
}

namespace {
struct PasserBy : online::RoomReports {
    explicit PasserBy(const Duel& duel)
        : link(std::make_shared<online::DirectRoute>(duel.server), "a-passer-by", duel.folder.path / "passer-by"),
          rooms(link, *this) {
        rooms.Connect(NetworkManager::RoomsVersion());
    }
    void OnConnectedToMaster() override { rooms.JoinRandomRoom(std::string(RoomSearch::LOBBY), ""); }
    void OnJoinedRoom() override { isInRoom = true; }

    online::Link link;
    online::RoomClient rooms;
    bool isInRoom = false;
};
}  // namespace

TEST(Duel, WhoEntersTheRoomAndLeavesAtOnceDoesNotEndTheSearch) {
    Duel duel({true, true});
    Matchmaking::Instance->StartFindingMatchProcessing();
    duel.game.WaitUntil([] { return NetworkManager::Instance->IsHost(); }, "the game's room");
    {
        PasserBy passerBy(duel);
        const auto hasEntered = [&] { return passerBy.rooms.Update(), passerBy.isInRoom; };
        duel.game.WaitUntil(hasEntered, "the passer-by");
    }
    duel.game.Wait(1);
    duel.rival->Search();
    duel.WaitForFight();
    EXPECT_TRUE(Duel::Battle().IsOnline());
}

TEST(Duel, WhoMeetsTheAIInPlaceOfASilentRivalLeavesHisRoom) {
    Duel duel({true, true});
    duel.rival->goesUpTo = Rival::Stage::Searching;
    duel.Search();
    duel.game.WaitUntil([] { return LoadingController::Instance->IsOverlayActive(); }, "the AI", 10);
    duel.game.Wait(0.2f);
    EXPECT_TRUE(duel.rival->scoreOfLeaver.has_value());
    duel.ExpectToFightTheAI();
}

TEST(Duel, ACancelledSearchLeavesNoRoomBehind) {
    Duel duel({true, true});
    Matchmaking::Instance->StartFindingMatchProcessing();
    duel.game.Wait(1);
    Matchmaking::Instance->CancelFindingMatch();
    duel.game.Wait(0.2f);
    duel.rival->Search();
    duel.game.Wait(8);
    EXPECT_TRUE(duel.rival->IsRoomCreator());
    ASSERT_EQ(Scenes::Current(), SCENE_NAME::MENU);
    Matchmaking::Instance->StartFindingMatchProcessing();
    duel.WaitForFight();
    EXPECT_TRUE(Duel::Battle().IsOnline());
}

// ---- somebody goes ----

namespace {
struct Mishap {
    const char* name;
    void (*happen)(Duel&);
};
const Mishap MISHAPS[] = {
    {"RivalKilled", [](Duel& duel) { duel.rival->route->trouble.isGone = true; }},
    {"RivalClaimsAWin", [](Duel& duel) { duel.rival->Leave(1); }},
    {"RivalHangs", [](Duel& duel) { duel.rival->goesUpTo = std::min(duel.rival->Reached(), Rival::Stage::Loaded); }},
    {"ServerKilled", [](Duel& duel) { duel.route->trouble.isGone = duel.rival->route->trouble.isGone = true; }},
    {"LineCut", [](Duel& duel) { duel.route->trouble.isSilent = true; }},
};
struct DuelMishap : testing::TestWithParam<Mishap> {};
}  // namespace

// From the search over loading and the joins to the start screen and the fight. DUEL_SWEEP=1 tries every frame.
TEST_P(DuelMishap, AtAnyStageWhoStaysFightsOnAndIsNotFined) {
    std::vector<int> moments = {2, 7, 11, 16, 24, 34, 120, 600};
    const bool sweeps = std::getenv("DUEL_SWEEP") != nullptr;
    for (int frame = 0; sweeps && frame < 60; ++frame) moments.push_back(frame);
    size_t turn = 0;
    for (const int frames : moments) {
        for (int i = 0; i < (sweeps ? 4 : 1); ++i) {
            const Seats seats = ALL_SEATS[turn++ % 4];
            SCOPED_TRACE(NameOf(seats) + ", after frames: " + std::to_string(frames));
            Duel duel(seats);
            duel.Search();
            duel.game.Step(frames);
            GetParam().happen(duel);
            const auto isAlone = [] {
                return GameManagerController::Instance && Duel::Battle().HasStartBattle() && !Duel::Battle().IsOnline();
            };
            ASSERT_NO_THROW(duel.game.WaitUntil(isAlone, "the AI", 23));
            ASSERT_NO_THROW(duel.ExpectToFightTheAI());
        }
    }
}
INSTANTIATE_TEST_SUITE_P(, DuelMishap, testing::ValuesIn(MISHAPS), [](const auto& row) { return row.param.name; });

namespace {
struct NoNetwork : Device::Backend {
    NoNetwork() { Device::Set(this); }
    ~NoNetwork() override { Device::Set(nullptr); }
    bool HasNetwork() override { return false; }
};
}  // namespace

// A ban ends the search while it can be ended; once somebody is found it waits, as a lost network does.
TEST(Duel, NoNoticeComesBetweenAFoundPersonAndTheBattle) {
    size_t turn = 0;
    int battles = 0;
    for (const char* mishap : {"ban", "outage"})
        for (const int frames : {0, 6, 10, 14, 18, 22, 30, 60}) {
            const Seats seats = ALL_SEATS[turn++ % 4];
            const bool isBan = mishap == std::string_view("ban");
            SCOPED_TRACE(mishap + (" " + std::to_string(frames)) + " frames on: " + NameOf(seats));
            Duel duel(seats);
            duel.Search();
            duel.game.Step(frames);
            std::optional<NoNetwork> noNetwork;
            if (isBan) {
                ServerNotices::Instance->IsBanned = true;
                ChangeProfile().set_isbanned(true);
                ChangeProfile().set_timefreefromban(TimeService::GetCurrentTimeStampUTC() + 3600);
            } else {
                noNetwork.emplace();
            }
            const auto isFighting = [] {
                return GameManagerController::Instance &&
                       Duel::Battle().CurrentPhase() >= GameManagerController::Phase::Fighting;
            };
            for (int frame = 0; frame < 1200 && !isFighting(); ++frame) {
                duel.game.Step();
                if (DialogQueueManagerController::Now() != DialogQueueManagerController::Moment::Menu)
                    ASSERT_FALSE(Popup::Front());
            }
            battles += isFighting();
            if (!isBan) EXPECT_TRUE(isFighting());
            if (!isFighting()) EXPECT_TRUE(ServerMsgDialog::Instance->IsShowing());
            if (!isFighting() || !isBan) continue;
            Duel::Battle().Exit.BackToMainMenu(false);
            duel.game.WaitUntil([] { return ServerMsgDialog::Instance->IsShowing(); }, "the ban", 20);
        }
    EXPECT_GT(battles, 10);
}

TEST(Duel, WhatHappensAfterTheEndChangesNothing) {
    for (const Mishap& mishap : MISHAPS) {
        SCOPED_TRACE(mishap.name);
        Duel duel({true, false});
        duel.Begin();
        Duel::Battle().Client_GC->EndGameProcess(Duel::Home().ClientID, 0, Duel::Enemy().ClientID, 3);
        mishap.happen(duel);
        duel.game.Wait(8);
        EXPECT_FALSE(GameManagerController::GetIsHost());
        EXPECT_EQ(Duel::Enemy().Scores, 3);
        const Ref<NetworkManager> old = NetworkManager::Instance;
        Duel::Battle().Exit.ResetGame();
        duel.game.Wait(1);
        EXPECT_EQ(Scenes::Current(), SCENE_NAME::MENU);
        EXPECT_TRUE(NetworkManager::Instance && !old) << "the menu has a connection of its own";
    }
}

TEST(Duel, WhoQuitsLosesAndTheOtherOneHasWonLikeAnybody) {
    const auto player = []() -> const userdata::SavedPlayerData& { return *PlayerData::Instance->PlayerDataFile; };
    for (const bool gameHosts : {true, false}) {
        Duel duel({!gameHosts, gameHosts});
        duel.Begin();
        duel.rival->Leave(-1);
        duel.game.Wait(0.2f);
        EXPECT_TRUE(Duel::Battle().IsCompleteBattle());
        EXPECT_EQ(Duel::Home().Scores, 3);
        const Ref<Object> notice = World::Find("NativeToast");
        ASSERT_TRUE(notice);
        EXPECT_EQ(notice->GetInChildren<Label>()->Text(), "Rival has left the battle.");
        EXPECT_GT(duel.game.Place("NativeToast/Plate").y, 700) << "it covers no card";
        EXPECT_GT(player().bonustrophy(), 0);
        EXPECT_GT(player().bonuscoin(), 0);
        EXPECT_EQ(player().bonuswallbreaks(), 3);
        duel.ExpectTheReplayToEndAlike();
    }
    for (const bool gameHosts : {true, false}) {
        Duel duel({!gameHosts, gameHosts});
        duel.Begin();
        Duel::Enemy().GetWall()->Die();
        Duel::Battle().Exit.ForceEndGameFromMenu(0);
        duel.game.Wait(0.2f);
        EXPECT_EQ(duel.rival->scoreOfLeaver, -1) << "the other one does not wait";
        EXPECT_EQ(player().bonuswallbreaks(), 1) << "what he has won stays his";
        duel.ExpectTheReplayToEndAlike();
    }
    for (const bool gameHosts : {true, false}) {
        Duel duel({!gameHosts, gameHosts});
        duel.Search();
        duel.game.WaitUntil([] { return GameManagerController::Instance && Duel::Battle().HasStartBattle(); }, "both");
        duel.rival->Leave(-1);
        duel.ExpectToFightTheAI();
    }
    Duel duel({true, true});
    duel.Begin();
    World::Quit();
    for (int frame = 0; frame < 10; ++frame) World::Step();
    EXPECT_EQ(duel.rival->scoreOfLeaver, -1);
}

TEST(Duel, AfterATakeoverTheBattleEndsAndItsReplayToo) {
    for (const bool gameHosts : {true, false}) {
        Duel duel({true, gameHosts});
        duel.rival->deploys = true;
        duel.Begin();
        FightByHand(duel.game, 30);
        duel.rival->route->trouble.isGone = true;
        FightByHand(duel.game, 900);
        ASSERT_TRUE(Duel::Battle().IsCompleteBattle() && !Duel::Battle().IsOnline());
        duel.ExpectTheReplayToEndAlike();
    }
}

// Bars, units and buildings of each second, also after the host is lost.
TEST(Duel, AGuestsReplayShowsWhatHeHasSeen) {
    struct Moment {
        std::vector<float> bars;  // both meters, all buildings
        std::map<std::array<int, 3>, Vec2> units;
    };
    const auto look = [] {
        Moment seen;
        for (const ClientKingdom* side : {&Duel::Home(), &Duel::Enemy()}) {
            seen.bars.push_back(side->StaminaManager.GetCurrentStamina());
            for (const Ref<ClientPillar>& pillar : side->Pillars)
                seen.bars.push_back(float(pillar->GetPillarProperties().currentHp) / 1000);
            for (const Ref<ClientTeamSoldier>& team : side->Army)
                for (const Ref<ClientSoldier>& soldier : team->Soldiers)
                    seen.units[{side->KingdomID, team->TeamID, soldier->SoldierID}] = soldier->Place();
        }
        return seen;
    };
    const auto time = [] { return Duel::Battle().Client_GC->BattleTimeManager.BattleTime; };
    Duel duel({true, false});
    duel.rival->deploys = true;
    duel.Begin();
    std::map<float, Moment> battle;
    for (int second = 0; second < 120 && !Duel::Battle().IsCompleteBattle(); ++second) {
        duel.rival->route->trouble.isGone = second > 60;
        FightByHand(duel.game, 1);
        battle[time()] = look();
    }
    battle.erase(std::prev(battle.end()));  // squads still arrive in it
    Duel::Battle().Exit.ForceEndGameFromMenu(0);
    duel.OpenReplay();
    const int seconds = int(battle.size());
    int compared = 0;
    std::array<int, 6> secondsOff{};
    for (; !Duel::Battle().IsCompleteBattle(); duel.game.Step()) {
        if (battle.empty() || time() < battle.begin()->first - FRAME_SECONDS / 2) continue;
        const Moment now = look(), then = battle.extract(battle.begin()).mapped();
        for (size_t bar = 0; bar < secondsOff.size(); ++bar)
            secondsOff[bar] += std::abs(now.bars[bar] - then.bars[bar]) > 0.3f;
        int others = 0;
        for (const auto& [unit, place] : then.units)
            others += !now.units.contains(unit) || (now.units.at(unit) - place).Length() > 0.7f;
        EXPECT_LE(others, 4) << time() << ": a squad that arrives, or falls, in this moment";
        ++compared;
    }
    EXPECT_EQ(compared, seconds);
    EXPECT_THAT(secondsOff, testing::Each(testing::Le(5)))
        << "who pays in this very moment, or while he waits for his host, is soon alike again";
}

TEST(Duel, ALineThatComesBackInTimeHasLostNothing) {
    for (const bool gameHosts : {true, false}) {
        SCOPED_TRACE(gameHosts);
        Duel duel({true, gameHosts});
        duel.rival->deploys = true;
        duel.Begin();
        for (online::DirectRoute* route : {duel.route.get(), duel.rival->route.get()}) {
            FightByHand(duel.game, 15);
            route->trouble.isSilent = true;
            FightByHand(duel.game, 1.5f);
            route->trouble.isSilent = false;
            route->Break();
        }
        duel.game.Wait(15);
        ASSERT_TRUE(Duel::Battle().IsOnline());
        duel.rival->deploys = false;
        duel.game.Wait(0.5f);
        const size_t here = Duel::Battle().PipeCommand_GC->Record().CommandCount();
        const size_t there = duel.rival->peer->pipe.Record().CommandCount();
        EXPECT_NEAR(double(here), double(there), 10) << "but for what is on its way";
        EXPECT_THAT(duel.dropped, testing::IsEmpty());
    }
}

// A change of network, a lift, a tunnel: closed or silent, and new lines refused meanwhile.
TEST(Duel, ALineThatIsAwayForSomeSecondsCostsNoMoreThanThat) {
    using Trouble = online::DirectRoute::Trouble;
    struct Outage {
        const char* name;
        bool Trouble::*kind;
    };
    for (const Outage& outage : {Outage{"closed", &Trouble::isGone}, Outage{"silent", &Trouble::isSilent}})
        for (const bool gameHosts : {true, false}) {
            Duel duel({true, gameHosts});
            duel.rival->deploys = true;
            duel.Begin();
            for (const float seconds : {0.05f, 0.3f, 1.0f, 3.0f, 4.0f})
                for (online::DirectRoute* route : {duel.route.get(), duel.rival->route.get()}) {
                    FightByHand(duel.game, 5);
                    route->trouble.*outage.kind = true;
                    FightByHand(duel.game, seconds);
                    route->trouble.*outage.kind = false;
                    route->Break();  // what was sent meanwhile is lost
                    FightByHand(duel.game, 8);
                    ASSERT_TRUE(Duel::Battle().IsOnline())
                        << outage.name << " for " << seconds << " s, " << (gameHosts ? "host" : "guest") << ", "
                        << (route == duel.route.get() ? "own line" : "the other's");
                }
            EXPECT_THAT(duel.dropped, testing::IsEmpty());
        }
}

// Of either player or of both, who may share one. LOST_LINES=100 plays so many duels.
TEST(Duel, WhateverLinesAreLostItEndsAsOneBattle) {
    using Trouble = online::DirectRoute::Trouble;
    constexpr float LONGEST = 3.5f;
    const char* const count = std::getenv("LOST_LINES");
    for (int number = 0; number < (count != nullptr ? std::atoi(count) : 2); ++number) {
        SCOPED_TRACE(number);
        Random chance{uint64_t(number)};
        Duel duel(ALL_SEATS[number % 4]);
        ChangeProfile().set_level(chance.Int(1, 14));
        duel.rival->playerLevel = chance.Int(1, 14);
        duel.rival->deploys = true;
        duel.Begin();
        while (!Duel::Battle().IsCompleteBattle()) {
            FightByHand(duel.game, chance.Real(8, 20));
            const std::array routes{duel.route.get(), duel.rival->route.get()};
            bool Trouble::*const kind = chance.Int(0, 2) == 0 ? &Trouble::isGone : &Trouble::isSilent;
            const int whose = chance.Int(0, 3);
            for (int side = 0; side < 2; ++side) routes[size_t(side)]->trouble.*kind = whose != side;
            FightByHand(duel.game, chance.Real(0, LONGEST));
            for (online::DirectRoute* route : routes)
                if (std::exchange(route->trouble.*kind, false)) route->Break();
            ASSERT_TRUE(Duel::Battle().IsCompleteBattle() || Duel::Battle().IsOnline());
        }
        duel.ExpectOneEnd();
        EXPECT_THAT(duel.dropped, testing::IsEmpty());
    }
}

namespace {
// Where this guest sees the units of both sides, against where his host's match has them.
struct Eyes {
    explicit Eyes(const Duel& duel) : match(*duel.rival->peer->network.HostGameManager()) {}

    float FurthestOff() {
        float furthest = 0;
        for (const ClientKingdom* side : {&Duel::Home(), &Duel::Enemy()})
            for (const Ref<ClientTeamSoldier>& team : side->Army)
                for (const Ref<ClientSoldier>& soldier : team->Soldiers)
                    if (const std::optional<Vec2> truth = TruePlace(side->ClientID, *soldier);
                        truth && !team->standsOnWall)
                        furthest = std::max(furthest, Distance(soldier->Place(), *truth));
        return furthest;
    }
    std::optional<Vec2> TruePlace(const std::string& clientID, const ClientSoldier& seen) const {
        for (const ServerTeamSoldier* team : match.GetKingdom(clientID)->TeamSoldiers)
            for (const ServerSoldier* soldier : team->Soldiers)
                if (soldier->TeamID == seen.TeamID && soldier->SoldierID == seen.SoldierID)
                    return Vec2{-soldier->GetPosition().x, soldier->GetPosition().y};
        return std::nullopt;
    }
    const HostServerGameManager& match;
};
}  // namespace

// A call, or a message on his phone.
TEST(Duel, WhileTheHostIsAwayHisGuestSeesTheBattleStandStill) {
    Duel duel({true, false});
    duel.rival->deploys = true;
    duel.Begin();
    const TimeMananger& clock = Duel::Battle().Client_GC->BattleTimeManager;
    const auto hostsSeconds = [&] { return float(duel.rival->peer->network.KeyFrameIndex()) / 60; };
    const float apart = hostsSeconds() - clock.BattleTime;
    float furthest = 0, furthestAsleep = 0;
    for (int absence = 0; absence < 3; ++absence) {
        FightByHand(duel.game, 13);
        duel.rival->sleeps = true;
        for (int frame = 0; frame < 8 * 60; ++frame) {
            duel.game.Step();
            furthestAsleep = std::max(furthestAsleep, Eyes(duel).FurthestOff());
        }
        duel.rival->sleeps = false;
        duel.game.Wait(4);
        furthest = std::max(furthest, Eyes(duel).FurthestOff());
        EXPECT_NEAR(hostsSeconds() - clock.BattleTime, apart, 0.3f);
    }
    EXPECT_LT(furthestAsleep, 1.5f);
    EXPECT_TRUE(Duel::Battle().IsOnline());

    for (int frame = 0; frame < 20 * 60; ++frame) {  // ten pictures a second: a sixth of the time is forgotten
        duel.rival->sleeps = frame % 6 == 0;
        duel.game.Step();
    }
    EXPECT_NEAR(hostsSeconds() - clock.BattleTime, apart, 0.4f);
}

TEST(Duel, AHostWhoNamesAFarFrameDoesNotHurryHisGuest) {
    Duel duel({true, false});
    duel.Begin();
    const TimeMananger& clock = Duel::Battle().Client_GC->BattleTimeManager;
    const float before = clock.BattleTime;
    duel.rival->OnPhotonSendMessage("2 15000000 54 7 8 0 0 0");
    duel.game.Wait(20);
    EXPECT_THAT(duel.dropped, testing::IsEmpty());
    EXPECT_LT(clock.BattleTime - before, 20 + 13);
}

// A message on his phone; the other one plays on.
TEST(Duel, WhoLooksAwayAsTheFightBeginsComesBackIntoIt) {
    struct Absence {
        float seconds, begins;  // after the start screen has come
    };
    for (const Absence absence : {Absence{1, 4.7f}, {2, 4.5f}, {3, 4}, {5, 3}, {9, 4.9f}})
        for (const bool gameLeaves : {true, false})
            for (const bool gameHosts : {true, false}) {
                SCOPED_TRACE(std::string(gameLeaves ? "the game" : "the other") + " is away for " +
                             std::to_string(absence.seconds) + " s, and the game " +
                             (gameHosts ? "hosts" : "is guest"));
                Duel duel({true, gameHosts});
                duel.rival->deploys = true;
                duel.Search();
                const auto hasStarted = [] {
                    return GameManagerController::Instance && Duel::Battle().HasStartBattle();
                };
                duel.game.WaitUntil(hasStarted, "the start screen");
                duel.game.Wait(absence.begins);
                if (gameLeaves) {
                    duel.game.Background(absence.seconds);
                } else {
                    duel.rival->sleeps = true;
                    FightByHand(duel.game, absence.seconds);
                    duel.rival->sleeps = false;
                }
                FightByHand(duel.game, 30);
                EXPECT_TRUE(Duel::Battle().IsOnline());
                EXPECT_THAT(duel.dropped, testing::IsEmpty());
            }
}

TEST(Duel, AnEndWithoutALineIsToldAfterwards) {
    for (const bool gameIsAway : {true, false}) {
        SCOPED_TRACE(gameIsAway);
        Duel duel({true, true});
        duel.Begin();
        online::DirectRoute& lost = gameIsAway ? *duel.route : *duel.rival->route;
        lost.trouble.isGone = true;
        duel.game.Wait(0.2f);
        Duel::Battle().Exit.ForceEndGameFromMenu(0);
        duel.game.Wait(3);
        EXPECT_NE(duel.rival->scoreOfLeaver, -1);
        lost.trouble.isGone = false;
        duel.game.Wait(1.5f);
        EXPECT_EQ(duel.rival->scoreOfLeaver, -1);
    }
}

// Who has lost would else fight on against the AI, and might win as well.
TEST(Duel, AWinnerStaysForALoserWhoseLineIsDeadUnnoticed) {
    Duel duel({true, true});
    duel.Begin();
    const auto castle = [] { return Duel::Enemy().Pillars[0]->GetPillarProperties().currentHp; };
    for (const int whole = castle(); castle() > whole / 4;) FightByHand(duel.game, 1);
    online::DirectRoute& lost = *duel.rival->route;
    const auto comesBack = [&] {
        lost.trouble.isSilent = false;
        lost.Break();
        duel.game.Wait(1);
    };
    for (; !Duel::Battle().IsCompleteBattle(); comesBack()) {
        lost.trouble.isSilent = true;
        FightByHand(duel.game, 3);
        if (Duel::Battle().IsCompleteBattle()) duel.game.Wait(4);
    }
    EXPECT_TRUE(duel.rival->peer->End());
}

// A host plays on while his guest can neither see nor answer.
TEST(Duel, WhoStaysAwayAgainAndAgainIsNotWaitedForAnyLonger) {
    Duel duel({true, false});
    duel.Begin();
    float seconds = 0;
    for (; Duel::Battle().IsOnline() && seconds < 60; seconds += 5.2f) {
        duel.rival->route->trouble.isGone = true;
        duel.game.Wait(4.5f);
        duel.rival->route->trouble.isGone = false;
        duel.game.Wait(0.7f);
    }
    EXPECT_GT(seconds, 10);
    EXPECT_LT(seconds, 25);
}

// The server drops whoever sends too much.
TEST(Duel, WhoLosesHisLineAgainAndAgainDoesNotHaveTheOtherThrownOut) {
    Duel duel({true, true});
    duel.rival->deploys = true;
    duel.Begin();
    FightByHand(duel.game, 15);
    duel.rival->forgets = 500;
    for (int time = 0; time < 60 && !Duel::Battle().IsCompleteBattle(); ++time) {
        duel.rival->route->Break();
        duel.game.Wait(0.4f);
        ASSERT_TRUE(Duel::Battle().IsOnline()) << time;
    }
}

// What a guest says comes back to him, and a control letter takes six.
TEST(Duel, AGuestOfManyWordsDoesNotHaveTheHostThrownOut) {
    Duel duel({true, true});
    duel.Begin();
    std::string line = "1 9 7 5 0";
    for (int i = 0; i < 50; ++i) line += " " + std::string(1000, '\1');
    for (int i = 0; i < 3; ++i) duel.rival->OnPhotonSendMessage(line);
    duel.game.Wait(2);
    EXPECT_TRUE(Duel::Battle().IsOnline());
    EXPECT_THAT(duel.dropped, testing::SizeIs(3));
}

namespace {
using Lie = std::vector<std::pair<COMMAND_ID, std::vector<std::string>>>;
// In one batch, so often.
void TellAsHost(Duel& duel, const Lie& lie, int times) {
    PipeCommand batch{int32_t(duel.rival->peer->network.KeyFrameIndex()), {}};
    const std::string own = std::to_string(NetworkManager::Instance->IdentifyID());
    for (int i = 0; i < times; ++i)
        for (const auto& [id, values] : lie) {
            std::vector<Parameter> told;
            for (const std::string& value : values) told.push_back(value == "ME" ? own : value);
            batch.CommandListInFrame.Add(id, told);
        }
    std::string line = "3 ";
    CommandText::AppendBatch(line, batch);
    duel.rival->OnPhotonSendMessage(line);
}
}  // namespace

// He takes part, but tells what cannot be.
TEST(Duel, AHostWhoLiesIsAsGoodAsGone) {
    using enum COMMAND_ID;
    const Lie lies[] = {{{CLIENT_SET_PILLAR_MAIN_DESTROYED, {"ME", "0", "7", "3"}}},
                        {{CLIENT_SET_PILLAR_INJURE_STATE, {"ME", "0", "1400", "True", "0", "1", "0", "1400"}},
                         {CLIENT_SET_PILLAR_DESTROYED, {"ME", "0"}},
                         {CLIENT_SET_PILLAR_MAIN_DESTROYED, {"ME", "0", "7", "2"}}},
                        {{CLIENT_SET_TEAM_START_DEPLOY, {"7", "0", "9", "1", "2", "1", "1", "-1", "0", "0"}}}};
    for (const Lie& lie : lies) {
        SCOPED_TRACE(NameOf(lie[0].first));
        Duel duel({true, false});
        duel.Begin();
        const int squads = Duel::Enemy().TeamCount;
        TellAsHost(duel, lie, 100);
        duel.game.Wait(0.2f);
        EXPECT_EQ(Duel::Home().Pillars[0]->GetPillarProperties().currentHp, 1400);
        EXPECT_FALSE(Duel::Battle().IsOnline() || Duel::Battle().IsCompleteBattle());
        EXPECT_LT(Duel::Enemy().TeamCount, squads + 10);
        duel.ExpectToFightTheAI();
    }
}

TEST(Duel, AHostWhoLiesAndNeverBeginsIsReplacedAtOnce) {
    Duel duel({true, false});
    duel.Search();
    const auto bothHaveJoined = [] {
        return GameManagerController::Instance && Duel::Battle().Client_GC->EnemyKingdom();
    };
    duel.game.WaitUntil(bothHaveJoined, "the joins");
    ASSERT_FALSE(Duel::Battle().HasStartBattle());
    duel.rival->sleeps = true;
    TellAsHost(duel, {{COMMAND_ID::CLIENT_SET_PILLAR_DESTROYED, {"ME", "0"}}}, 1);
    const auto isAlone = [] {
        return GameManagerController::Instance && Duel::Battle().HasStartBattle() && !Duel::Battle().IsOnline();
    };
    duel.game.WaitUntil(isAlone, "the AI", 5);
    duel.ExpectToFightTheAI();
}

TEST(Duel, AnIdentityThatNobodyCanHaveBringsTheAIAtOnce) {
    for (const bool isCopy : {true, false}) {
        Duel duel({true, true});
        duel.rival->goesUpTo = Rival::Stage::Met;
        duel.Search();
        duel.game.Step(10);
        const int own = NetworkManager::Instance->IdentifyID();
        duel.rival->OnPhotonSendMessage(PeerIdentity{isCopy ? own : 7, isCopy ? 20 : 0}.Write());
        const auto isAlone = [] {
            return GameManagerController::Instance && Duel::Battle().HasStartBattle() && !Duel::Battle().IsOnline();
        };
        duel.game.WaitUntil(isAlone, "the AI", 8);
    }
}

// ---- beside the battle ----

TEST(Duel, AGuestsSquadIsThereAtOnceAndTheSignShowsASlowLine) {
    Duel duel({true, false});
    duel.Begin();
    duel.game.Wait(3);
    EXPECT_FALSE(duel.game.Find("BadConnection"));
    duel.route->trouble.delay = 0.4f;
    const float stamina = Duel::Home().StaminaManager.GetCurrentStamina();
    const size_t children = Duel::Home().object().ChildCount();
    duel.game.Drag("Hand/Cards/First", "700,560", 0.2f);
    duel.game.Step(2);
    EXPECT_LT(Duel::Home().StaminaManager.GetCurrentStamina(), stamina - 1);
    EXPECT_EQ(Duel::Home().object().ChildCount(), children + 1);

    duel.game.Wait(4);
    EXPECT_TRUE(duel.game.Find("BadConnection"));
    duel.route->trouble.delay = 0;
    duel.game.Wait(4);
    EXPECT_FALSE(duel.game.Find("BadConnection"));
}

// Late news make a unit catch up; the eye must not see it leap.
TEST(Duel, OverASlowLineTheGuestsUnitsMoveAsEvenlyAsAHosts) {
    const auto shareOfLeaps = [](bool gameHosts) {
        constexpr float LEAP = 0.1f;  // in one frame: a tenth of a unit's height, six times a march
        Duel duel({true, gameHosts});
        duel.route->trouble = {.delay = 0.15f, .jitter = 0.05f};
        duel.rival->deploys = true;
        duel.Begin();
        std::map<std::tuple<bool, int, int>, Vec2> before;
        int steps = 0, leaps = 0;
        for (int frame = 0; frame < 50 * 60; ++frame) {
            if (frame % 240 == 0) duel.game.Drag("Hand/Cards/First", "700,560", 0.2f), before.clear();
            duel.game.Step();
            for (const ClientKingdom* side : {&Duel::Home(), &Duel::Enemy()})
                for (const Ref<ClientTeamSoldier>& team : side->Army)
                    for (const Ref<ClientSoldier>& soldier : team->Soldiers) {
                        if (!team->HasArrived() || team->TeamID < 2 || soldier->IBattleObjectIsDead()) continue;
                        const Vec2 place = soldier->transform().Position().xy();
                        Vec2& last =
                            before.try_emplace({side == &Duel::Home(), team->TeamID, soldier->SoldierID}, place)
                                .first->second;
                        ++steps;
                        leaps += Distance(std::exchange(last, place), place) > LEAP;
                    }
        }
        EXPECT_GT(steps, 5000);
        return float(leaps) / float(steps);
    };
    EXPECT_LT(shareOfLeaps(false), shareOfLeaps(true) + 0.001f);
}

TEST(Duel, StickersCross) {
    Duel duel({true, true});
    duel.Begin();
    const Sticker sticker{STICKER_SET::Text, "hi"};
    Duel::Battle().SendPlayerSticker(sticker);
    std::string shown;
    NetworkManager::Instance->StickerArrived.Add([&](int, const std::string& name) { shown = name; });
    duel.rival->OnPhotonSendSticker(int(sticker.SetID), "hello");
    duel.game.Wait(0.2f);
    EXPECT_EQ(duel.rival->sticker, sticker.AnimNameID);
    EXPECT_EQ(shown, "hello");
}

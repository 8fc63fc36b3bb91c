/*
 * Plays battles frame by frame and holds what the client shows against what the match decides. A
 * test opens the scene with a seed, lets it run for some seconds, often puts in commands of its
 * own or a host played by GuestBattle, and then compares places, hit points, scores or the
 * profile. Match, client and services are reached through shared instances, so references into a
 * battle end with it. Where a test plays several battles, it mostly clears the world and starts
 * the services again in between, because SetUp runs only once per test.
 */
#include "BattleScene.h"

#include <malloc.h>
#include <sqlite3.h>

#include <map>

#include "GuestBattle.h"
#include "battle/client/AIOpponent.h"
#include "battle/client/ClientPillar.h"
#include "battle/hud/GUIController.h"
#include "battle/hud/PopUpDialogController.h"
#include "battle/hud/StatisticsController.h"
#include "design/SoldierData.h"
#include "design/Structures.h"
#include "engine/core/Device.h"
#include "engine/core/Log.h"
#include "engine/ui/Label.h"
#include "foundation/PlayerSceneData.h"
#include "foundation/TutorialSteps.h"
#include "profile/ChangeProfile.h"
#include "quests/rules/AchievementManagerController.h"
#include "quests/rules/DailyQuestController.h"

namespace {

// The views hear of everything a few frames late, and walk by themselves in between.
constexpr float FARTHEST_APART = 0.25f;
// At 60 frames a second this allows 3.6 units per second.
constexpr float LARGEST_STEP = 0.06f;  // of a frame

}  // namespace

// The ASSERT leaves only this helper and not the test that calls it, so a caller that goes on to
// use the view has to check it again.
static void ExpectNear(const ServerSoldier& soldier, const Ref<ClientSoldier>& view, int second) {
    ASSERT_TRUE(view) << NameOf(soldier.JobClass) << " has no view after " << second << " s";
    EXPECT_LT(Distance(view->Place(), soldier.GetPosition().xy()), FARTHEST_APART)
        << NameOf(soldier.JobClass) << " " << NameOf(soldier.State()) << " after " << second << " s";
}

TEST_F(BattleScene, ViewsShowWhatTheMatchDecides) {
    Open(4);
    int compared = 0;
    for (int second = 0; second < 90 && !Game().IsCompleteBattle(); ++second) {
        // The second is split into 54 and 6 frames. The hit points noted between the two are the
        // oldest that a view may still show at the end.
        RunFor(0.9f);
        std::map<const ServerSoldier*, int> before;
        ForEachFighter([&](const ServerSoldier& soldier, const Ref<ClientSoldier>&) {
            before[&soldier] = soldier.GetCurrentHP();
        });
        RunFor(0.1f);
        ForEachFighter([&](const ServerSoldier& soldier, const Ref<ClientSoldier>& view) {
            ExpectNear(soldier, view, second);
            if (!view || !before.contains(&soldier)) return;
            // Hit points may fall or rise within the six frames, so the two values are put in
            // order first. With 200 before and 150 now, a view may show anything from 150 to 200.
            const auto [lowest, highest] = std::minmax({before[&soldier], soldier.GetCurrentHP()});
            EXPECT_TRUE(lowest <= view->GetCurrentHp() && view->GetCurrentHp() <= highest)
                << NameOf(soldier.JobClass) << " shows " << view->GetCurrentHp() << " hit points, not " << highest
                << " to " << lowest;
            ++compared;
        });
    }
    // Soldiers without an earlier value are skipped above, so the count proves that enough of them
    // were really compared.
    EXPECT_GT(compared, 300);
}

TEST_F(BattleScene, SoldiersDoNotJump) {
    for (const uint64_t seed : {3, 5, 8}) {
        Open(seed);
        std::map<const ClientSoldier*, Vec2> before;
        for (int frame = 0; frame < 60 * 80 && !Game().IsCompleteBattle(); ++frame) {
            World::Step();
            std::map<const ClientSoldier*, Vec2> now;
            for (const Ref<ClientKingdom>& kingdom :
                 {Game().Client_GC->HomeKingdom(), Game().Client_GC->EnemyKingdom()}) {
                // The enemy's kingdom may not be there yet in the first frames.
                if (!kingdom) continue;
                for (const Ref<ClientTeamSoldier>& team : kingdom->Army)
                    for (const Ref<ClientSoldier>& soldier : team->Soldiers) {
                        // A soldier being deployed is not noted, so his first place after it has
                        // nothing to be measured against and may be anywhere.
                        if (soldier->State == SOLDIER_STATE::DEPLOY) continue;
                        const Vec2 place = soldier->transform().Position().xy();
                        if (before.contains(soldier.get()))
                            EXPECT_LT(Distance(place, before[soldier.get()]), LARGEST_STEP)
                                << NameOf(soldier->JobClass) << " " << NameOf(soldier->State) << " in frame " << frame
                                << " of " << seed;
                        now[soldier.get()] = place;
                    }
            }
            // Only places of this very frame are kept. A view that was absent for a frame starts
            // anew and is not measured against an old place.
            before.swap(now);
        }
    }
}

// Its squads are no longer updated then, but what they had still to do comes.
TEST_F(BattleScene, SquadsHoldNobodyWhoIsGoneWhenTheBattleIsOver) {
    for (const float second : {20, 35, 50}) {
        Open(6);
        RunFor(second);
        // The battle is cut off at three different times, and the five seconds after it leave time
        // for whatever was still under way.
        Game().Exit.ForceEndGameFromMenu(0);
        RunFor(5);
        for (const ClientKingdom* kingdom : {&Home(), &Enemy()})
            for (const Ref<ClientTeamSoldier>& team : kingdom->Army)
                for (const Ref<ClientSoldier>& soldier : team->Soldiers)
                    EXPECT_TRUE(soldier) << "one of " << NameOf(team->TeamBestJob) << " after " << second << " s";
    }
}

// The host may still have had something for him in the same batch.
TEST_F(BattleScene, TheDeadAreNotCalledBack) {
    Open(6);
    RunFor(35);
    // Held as Refs, which turn empty when their object goes, because the commands below may remove
    // the soldier and his squad with him.
    const Ref<ClientTeamSoldier> team = Home().Army.back();
    const Ref<ClientSoldier> soldier = team->Soldiers.front();
    CommandList batch;
    batch.Add(COMMAND_ID::CLIENT_SET_SOLDIER_DEATH_STATE, {soldier->ClientID, soldier->TeamID, soldier->SoldierID});
    batch.Add(COMMAND_ID::CLIENT_SET_TEAM_FIGHTING_STATE, {soldier->ClientID, soldier->TeamID});
    batch.Add(COMMAND_ID::CLIENT_SET_SOLDIER_FIND_STATE, {soldier->ClientID, soldier->TeamID, soldier->SoldierID});
    for (const Command command : batch) Game().OnExecuteCommands(0, command);
    World::Step();
    // Holds in both cases: the squad is gone altogether, or it lives on without him.
    EXPECT_FALSE(team && std::ranges::count(team->Soldiers, soldier) > 0);
}

// A blow's daze is over before the druid's rope.
TEST_F(BattleScene, TiedUnitsStayWhereTheyAre) {
    Open(6);
    RunFor(35);
    // With the game disabled the soldier gets no orders from the battle, and the walks below are
    // driven by the test's own calls of UpdateSoldier.
    Game().SetEnabled(false);
    ClientSoldier& soldier = *Home().Army.back()->Soldiers.front();
    for (const BUFF_EFFECT_TYPE buff : {BUFF_EFFECT_TYPE::DEBUFF_STUNNING, BUFF_EFFECT_TYPE::DEBUFF_BEAST_STUNNING})
        soldier.StartBuffEffect(buff, {});
    RunFor(1);
    const Vec2 place = soldier.Place();
    soldier.RemoveBuffEffect(BUFF_EFFECT_TYPE::DEBUFF_BEAST_STUNNING);
    // Sends the soldier to a point one unit to the right, updates him for 30 frames and returns
    // how far he got from his first place. Both calls measure from the same place, so the first
    // must not have moved him.
    const auto walk = [&] {
        soldier.SetTarget({place + Vec2{1, 0}, 0}, {}, {});
        for (int frame = 0; frame < 30; ++frame) soldier.UpdateSoldier(FRAME_SECONDS);
        return Distance(soldier.Place(), place);
    };
    // One of the two effects is still on him here. Only when the second is taken away too may he
    // walk.
    EXPECT_LT(walk(), 0.01f);
    soldier.RemoveBuffEffect(BUFF_EFFECT_TYPE::DEBUFF_STUNNING);
    EXPECT_GT(walk(), 0.1f);
}

TEST_F(BattleScene, WhoFallsInTheLastMomentDoesNotCheer) {
    Open(6);
    RunFor(35);
    const Ref<ClientSoldier> soldier = Home().Army.back()->Soldiers.front();
    // He must be past his deployment, or the check for the cheer below would not say anything
    // about a soldier on the field.
    ASSERT_NE(soldier->State, SOLDIER_STATE::DEPLOY);
    Game().Exit.ForceEndGameFromMenu(-1);
    EXPECT_TRUE(soldier->CheckIsPlayingAnimation(SOLDIER_ANIMATION_NAME::VICTORY));
    CommandList list;
    list.Add(COMMAND_ID::CLIENT_SET_SOLDIER_DEATH_STATE, {soldier->ClientID, soldier->TeamID, soldier->SoldierID});
    for (const Command command : list) Game().OnExecuteCommands(0, command);
    // The view may be gone already or still be falling, and in neither case may it cheer. Three
    // seconds later it has to be gone.
    EXPECT_FALSE(soldier && soldier->CheckIsPlayingAnimation(SOLDIER_ANIMATION_NAME::VICTORY));
    RunFor(3);
    EXPECT_FALSE(soldier) << "it has left the field";
}

// Its view goes when it has burst, perhaps before the host's word.
TEST_F(BattleScene, EachBatThatBurstsAtAWallBringsItsSouls) {
    PLAYER_SCENE_DATA::IS_PLAYED_BY_ITSELF = false;
    // Five flocks at 18 points each make 90, the exact sum expected at the end of both rounds. A
    // flock that counted twice or not at all would show.
    constexpr int FLOCKS = 5, WORTH = 18;
    for (const bool isGuest : {true, false}) {
        Open(1);
        KingdomJoin join = GuestBattle::UsualHost();
        join.cards = DeckOf("BombBat Giant Skeleton Swordman");
        const std::unique_ptr<GuestBattle> online(isGuest ? new GuestBattle{join} : nullptr);
        if (isGuest) online->Start(true);
        // Time has to pass through the GuestBattle when there is one, so that the host moves on as
        // well. Without one the scene runs alone.
        const auto pass = [&](float seconds) { isGuest ? online->RunFor(seconds) : RunFor(seconds); };
        pass(isGuest ? 16 : 10);
        // Stops the opponent's own deployments, so that the points come from the flocks sent
        // below.
        if (!isGuest) AIOpponent::Instance->SetEnabled(false);
        for (int flock = 0; flock < FLOCKS; ++flock) {
            if (isGuest)
                online->host.Deploy(join.cards[0], {-0.3f, 0.3f});
            else
                Game().NetworkServer_GC->ExecuteInput(
                    COMMAND_ID::SPAWN_ARMY, {Enemy().ClientID, 0, SOLDIER_RACE::Undead, SOLDIER_CLASS::BombBat, 1, 1,
                                             0.3f, 0.3f, 0.0f, -1, -1});
            // Flocks follow each other at 9.4 s, and after the last one another 12 s are given for
            // its bats to arrive and its souls to be counted.
            pass(9.4f);
        }
        pass(12);
        EXPECT_EQ(Home().UpgradeManager.CurrentPointUpgrade, FLOCKS * WORTH) << (isGuest ? "guest" : "alone");
        World::Clear();
        StartServices();
    }
}

TEST_F(BattleScene, TheOpponentsMindIsShownOnlyOnDemand) {
    Open(4);
    RunFor(7);
    const Label& label = *World::Find("DebugAIText")->Get<Label>();
    EXPECT_EQ(label.Text(), "");
    // The flag is read while the battle runs, so one frame after it is set the text has to be
    // there.
    AIOpponent::Instance->IsShowAICheatInfos = true;
    World::Step();
    EXPECT_TRUE(label.Text().starts_with("AI LEVEL: ")) << label.Text();
}

// A guest sees the same battle mirrored: his own side on the left.
TEST_F(BattleScene, GuestSeesItsOwnSideOnTheLeft) {
    PLAYER_SCENE_DATA::IS_PLAYED_BY_ITSELF = false;
    for (const bool isHostFirst : {true, false}) {
        Open(2);
        GuestBattle battle;
        battle.Start(isHostFirst);
        ASSERT_TRUE(battle.host.Deploy(battle.host.Player().cards[0], {-1.5f, 1}));
        battle.RunFor(1.7f);

        EXPECT_FALSE(GameManagerController::GetIsHost());
        EXPECT_EQ(Home().ClientID, "8");
        // Home is on the left although the guest is the match's right side, so the x of what the
        // host tells is turned round. His squad, sent to -1.5, is seen on the right and still
        // beyond 0.3 after 1.7 s.
        EXPECT_LT(Home().Pillars[0]->transform().Position().x, -7);
        EXPECT_GT(Enemy().Pillars[0]->transform().Position().x, 7);
        const ClientTeamSoldier& squad = *Enemy().Army.back();
        ASSERT_EQ(squad.TeamBestJob, SOLDIER_CLASS::Swordman);
        EXPECT_GT(squad.transform().Position().x, 0.3f) << "the host's squad comes from the right";
        EXPECT_GT(Enemy().Army[0]->transform().Position().x, 4) << "its archers stand on their wall";
        // A negative x scale turns the picture round.
        EXPECT_LT(squad.Soldiers.front()->transform().Scale().x, 0) << "and looks to the left";

        // The posts on the walls are not quite the same on both sides.
        const ClientSoldier& archer = *Home().Army[0]->Soldiers.front();
        const Vec3 post = archer.transform().Position();
        // Waits up to 30 s for his first attack. The place is then compared exactly with the one
        // from before, since even a small correction towards the host's post would be a step off
        // his own.
        for (int second = 0; second < 30 && archer.State != SOLDIER_STATE::ATTACK; ++second) battle.RunFor(1);
        EXPECT_EQ(archer.State, SOLDIER_STATE::ATTACK);
        EXPECT_EQ(archer.transform().Position().xy(), post.xy()) << "an archer stays on his post";
        World::Clear();
        StartServices();
    }
}

TEST_F(BattleScene, GuestGoesOnAgainstAnAIWhenTheHostIsGone) {
    PLAYER_SCENE_DATA::IS_PLAYED_BY_ITSELF = false;
    Open(2);
    {
        // The block ends the GuestBattle right after the switch. From there on the match that this
        // client now hosts has to carry the battle alone.
        GuestBattle battle;
        battle.Start(true);
        ASSERT_TRUE(battle.host.Deploy(battle.host.Player().cards[0], {-1.5f, 1}));
        battle.RunFor(3);
        Game().SwitchOnlineBattleToOffline();
    }
    EXPECT_TRUE(GameManagerController::GetIsHost());
    // Shows that the new match took over the squads on the field and did not begin with an empty
    // one.
    EXPECT_EQ(Match().GetKingdom("7")->TeamSoldiers.size(), 3u) << "two archers and the squad on its way";
    int compared = 0;
    for (int second = 0; second < 40; ++second) {
        RunFor(1);
        ForEachFighter([&](const ServerSoldier& soldier, const Ref<ClientSoldier>& view) {
            ExpectNear(soldier, view, second);
            ++compared;
        });
        if (const Ref<Object> clock = World::Find("DeployClockController")) {
            EXPECT_GT(clock->transform.Scale().x, 0) << "the field stays mirrored, its clocks are not";
        }
    }
    EXPECT_GT(compared, 200);
    EXPECT_GT(Enemy().TeamCount, 4) << "the AI plays on";
    while (!Game().IsCompleteBattle()) World::Step();
}

TEST_F(BattleScene, AGuestHasEverySoldierWhereTheMatchHasHim) {
    PLAYER_SCENE_DATA::IS_PLAYED_BY_ITSELF = false;
    Open(2);
    GuestBattle battle;
    battle.Start(true);
    ASSERT_TRUE(battle.host.Deploy(battle.host.Player().cards[2], {-1.5f, 1}));
    Game().SendCommand(COMMAND_ID::SPAWN_ARMY,
                       {"8", 0, SOLDIER_RACE::Human, SOLDIER_CLASS::Swordman, 1, 1, 1.5f, 1.0f, 0.0f});
    int compared = 0;
    for (int second = 0; second < 8; ++second) {
        battle.RunFor(1);
        for (const ClientKingdom* side : {&Home(), &Enemy()})
            for (const ServerTeamSoldier* team :
                 battle.host.network.HostGameManager()->GetKingdom(side->ClientID)->TeamSoldiers)
                for (const ServerSoldier* soldier : team->Soldiers) {
                    const Ref<ClientSoldier> view = side->GetSoldierFromKingdom(team->TeamID, soldier->SoldierID);
                    // Archers are left out because their posts differ a little between the two
                    // sides.
                    if (!view || soldier->JobClass == SOLDIER_CLASS::BowMan) continue;
                    // Turns the host's x round, so that a squad at -1.5 in his match is expected
                    // at 1.5 here. After the first second the two have to agree to a thousandth,
                    // later the usual lag is allowed.
                    const Vec2 mirrored{-soldier->GetPosition().x, soldier->GetPosition().y};
                    EXPECT_LT(Distance(view->Place(), mirrored), second == 0 ? 0.001f : FARTHEST_APART)
                        << NameOf(soldier->JobClass) << " after " << second;
                    ++compared;
                }
    }
    EXPECT_GT(compared, 40);
}

TEST_F(BattleScene, ATakeoverKeepsTalentsAndTheCannonsLevel) {
    Open(2);
    KingdomJoin talented = GuestBattle::UsualHost();
    talented.cards[0].TalentBranchSelectedIndices = {0, 2, 2};  // one soldier more, each
    GuestBattle battle{talented};
    battle.Start(true);
    CommandList told;
    // The level reaches the guest only as a command. After the switch his own match must have
    // built the cannon from it, with the damage of level 2.
    told.Add(COMMAND_ID::CLIENT_SET_UPGRADE, {"7", 2});
    Game().OnExecuteCommands(0, told[0]);
    Game().SwitchOnlineBattleToOffline();
    EXPECT_EQ(Match().GetKingdom("7")->Cannon->Damage, DesignHelper::GetDesignPillarMain(2, 1).AttackPower);

    const CharacterSoldierKind& card = talented.cards[0];
    Game().NetworkServer_GC->ExecuteInput(
        COMMAND_ID::SPAWN_ARMY, {"7", 0, card.SoldierRace, card.SoldierClass, 2, 1, 1.5f, 1.0f, 0.0f, -1, -1});
    RunFor(0.2f);
    const size_t seen = Enemy().Army.back()->Soldiers.size();
    // Two talents with one soldier each are added to the size in the design. The next line asks
    // the same of the match, so that view and match cannot both be wrong in different ways.
    EXPECT_EQ(seen, DesignHelper::GetDesignSoldierData({card.SoldierRace, card.SoldierClass}).Size + 2u);
    EXPECT_EQ(Match().GetKingdom("7")->TeamSoldiers.back()->Soldiers.size(), seen);
}

TEST_F(BattleScene, SpellsGoOnAfterATakeover) {
    PLAYER_SCENE_DATA::IS_PLAYED_BY_ITSELF = false;
    for (const size_t card : {3, 4, 5}) {
        Open(2);
        GuestBattle battle;
        battle.Start(true);
        Game().SendCommand(COMMAND_ID::SPAWN_ARMY,
                           {"8", 0, SOLDIER_RACE::Human, SOLDIER_CLASS::Giant, 1, 1, 1.0f, 0.5f, 0.0f});
        battle.RunFor(4);
        // Fills up the host's stamina, so that the spell can be paid whatever he has spent before.
        battle.host.Stamina().SetCurrentStamina(10);
        const SOLDIER_CLASS kind = battle.host.Player().cards[card].SoldierClass;
        // This refers to the host's own match. The GuestBattle therefore has to live until the end
        // of the round, past the switch, unlike in the tests that end it at once.
        const ServerKingdom& hosts = *battle.host.network.HostGameManager()->GetKingdom("7");
        const Vec3 giant = hosts.Host().GetKingdom("8")->TeamSoldiers.back()->Position();
        ASSERT_TRUE(battle.host.Deploy(battle.host.Player().cards[card], giant.xy() - Vec2{1, 0}, 2, 0));
        battle.RunFor(0.5f);
        const Ref<ClientTeamSoldier> view = Enemy().Army.back();
        ASSERT_EQ(view->TeamBestJob, kind);
        if (kind != SOLDIER_CLASS::TheDeath) {
            while (!view->HasArrived()) battle.RunFor(0.1f);
            battle.RunFor(1.5f);
        }

        // The lost host plays on unseen, and says how it would have gone.
        Game().SwitchOnlineBattleToOffline();
        // Both are the last squad of the same kingdom, one in the host's match and one in the
        // match taken over. The clone can be looked up only after the switch.
        const ServerTeamSoldier &original = *hosts.AllTeams().back(),
                                &clone = *Match().GetKingdom("7")->AllTeams().back();
        const ServerSoldier& victim = *Match().GetKingdom("8")->TeamSoldiers.back()->Soldiers.front();
        int framesApart = 0;
        for (int frame = 0; frame < 20 * 60 && clone.State() != TEAM_STATE::DEATH; ++frame) {
            // A little more than a sixtieth of a second, so that rounding cannot leave it just
            // short of a frame.
            battle.RunFor(1.01f / 60);
            // Adds one for each frame after which the original is dead, until the clone is dead
            // too. The sum is how much later the clone ends, and it has to stay under half a
            // second.
            framesApart += original.State() == TEAM_STATE::DEATH;
        }
        EXPECT_EQ(clone.State(), TEAM_STATE::DEATH) << NameOf(kind);
        EXPECT_LT(framesApart, 30) << NameOf(kind);
        if (kind == SOLDIER_CLASS::TheDeath) EXPECT_LT(victim.GetCurrentHP(), victim.GetMaxHp() - 100);
        World::Clear();
        StartServices();
    }
}

TEST_F(BattleScene, WhoIsNotCrushedHasWon) {
    for (const bool isCrushedKnown : {true, false}) {
        Open(1);
        RunFor(8);
        CommandList list;
        // The second round names a kingdom that nobody has. The own side is not the one named, so
        // it wins with three points in both rounds.
        list.Add(COMMAND_ID::CLIENT_SET_PILLAR_MAIN_DESTROYED,
                 {isCrushedKnown ? Enemy().ClientID : std::string("nobody"), 1, "nobody", 3});
        Game().OnExecuteCommands(0, list[0]);
        EXPECT_TRUE(Game().IsCompleteBattle());
        EXPECT_EQ(Home().Scores, 3);
    }
}

TEST_F(BattleScene, DamagedCommandDropsAlone) {
    Open(1);
    RunFor(8);
    std::vector<std::string> warnings;
    // Catches the log's lines until the end of the test, so that the warnings can be counted.
    const Log::SinkGuard sink([&](LogLevel, std::string_view line) { warnings.emplace_back(line); });
    CommandList list;
    const std::string& enemy = Enemy().ClientID;
    const int level = Enemy().Level;
    list.Add(COMMAND_ID::CLIENT_SET_TEAM_START_DEPLOY, {enemy, 0, 90, 2, "2x", 1, 1, 3.0f, 0.0f, 0.0f});
    list.Add(COMMAND_ID::CLIENT_SET_TEAM_START_DEPLOY, {enemy, 0, 91, 2, 777, 1, 1, 3.0f, 0.0f, 0.0f});
    list.Add(COMMAND_ID::CLIENT_SET_TEAM_START_DEPLOY, {enemy, 0, 92, 1, 2, 1, 1, "nan", 0.0f, 0.0f});
    list.Add(COMMAND_ID::CLIENT_SET_TEAM_START_DEPLOY, {enemy, 0, "x", 1, 2, 1, 1, 3.0f, 0.0f, 0.0f});
    list.Add(COMMAND_ID::CLIENT_SET_PILLAR_INJURE_STATE, {enemy, 7, 10, true, 1, 2, 5, 10});
    list.Add(COMMAND_ID::CLIENT_SET_SOLDIER_INJURE_STATE, {enemy, 0, -4, 1, true, 1, 2, -1, 5, 10});
    list.Add(COMMAND_ID::CLIENT_SET_UPGRADE, {"nobody", 2});
    list.Add(COMMAND_ID::NEW_KINGDOM_JOIN, {"5", 1, false, "Half", 0, "", 1, 0, "000", 10});
    // The only good command comes last: its effect shows that the eight before it did not stop the
    // work. It sets level 2, which is one above the level noted before.
    list.Add(COMMAND_ID::CLIENT_SET_UPGRADE, {enemy, 2});
    const size_t squads = Enemy().Army.size();
    for (const Command command : list) Game().OnExecuteCommands(0, command);
    EXPECT_EQ(Enemy().Army.size(), squads);
    EXPECT_EQ(Game().Client_GC->RemoteKingdoms.size(), 1u);
    EXPECT_EQ(Enemy().Level, level + 1) << "the good one after them counts";
    // Eight commands are dropped, but only five of them with a warning.
    EXPECT_EQ(warnings.size(), 5u);
}

// Objects, tweens, routines, pooled views: whatever stays behind takes memory.
TEST_F(BattleScene, BattlesLeaveNothingBehind) {
    size_t inUse = 0;
    for (int battle = 0; battle < 8; ++battle) {
        // Each battle is a step of the tutorial, in which the opponent is slow.
        ChangeProfile().set_currenttutorialstep(TUTORIAL_MAIN_STEP::BATTLE_5);
        Open(1);
        while (!Game().IsCompleteBattle()) World::Step();
        EXPECT_GT(Home().TeamCount + Enemy().TeamCount, 10) << "squads were deployed";
        // Lets the end of the battle play on before the scene is left, so that what it starts is
        // part of the measure.
        RunFor(8);
        Scenes::Load("Gallery");
        World::Step();
        World::Step();
        EXPECT_FALSE(GameManagerController::Instance);
        PlayerData::Instance->WaitForDisk();  // a save on its way holds a copy of the profile
        // The cache of the own server's store fills with the events of battles, up to its fixed size.
        const size_t now = mallinfo2().uordblks - size_t(sqlite3_memory_used());
        // The profile grows, in blocks: what counts is the sum.
        if (battle == 1) inUse = now;
        // Measured from the second battle on, when whatever is loaded once is already there. Six
        // battles lie between 1 and 7, so 12,000 bytes each allow 72,000 in all.
        if (battle == 7) EXPECT_LT(now, inUse + 6 * 12'000);
    }
}

TEST_F(BattleScene, StandsStillBehindTheNewsOfALostPlayer) {
    ChangeProfile().set_currenttutorialstep(TUTORIAL_MAIN_STEP::COMPLETED);
    for (const bool isOwnLoss : {true, false}) {
        Open(1);
        RunFor(8);
        if (isOwnLoss)
            Game().Exit.OnPlayerDisconnect();
        else
            Game().Exit.OnOtherPlayerDisconnect();
        // The index must be the same a second later: the match does not go on while the news is
        // open. Only the press on OK leads further, to the menu or to the win.
        const uint32_t frame = Game().NetworkServer_GC->KeyFrameIndex();
        RunFor(1);
        EXPECT_EQ(Game().NetworkServer_GC->KeyFrameIndex(), frame);
        World::Find("PopUpDialog")->Get<PopUpDialogController>()->OnBtnOkPress();
        RunFor(1);
        if (isOwnLoss)
            EXPECT_EQ(Scenes::Current(), "Menu");
        else
            EXPECT_EQ(Home().Scores, 3);
    }
}

TEST_F(BattleScene, WhatAFallenSquadsLastShotDoesIsItsOwn) {
    Open(6);
    RunFor(35);
    const auto record = [](SOLDIER_CLASS card) {
        return StatisticsController::Instance->FindPlayerUnitStatistic(card);
    };
    // Looks for a squad in the field whose card has a record in the statistics. Archers on the
    // wall are passed over.
    const auto squad = std::ranges::find_if(
        Home().Army, [&](const auto& team) { return !team->standsOnWall && record(team->TeamBestJob) != nullptr; });
    ASSERT_NE(squad, Home().Army.end());
    // Card and number are copied now, because the squad leaves the army below and the iterator
    // must not be used after that.
    const SOLDIER_CLASS card = (*squad)->TeamBestJob;
    const int id = (*squad)->TeamID;
    const auto tell = [](COMMAND_ID command, std::initializer_list<Parameter> values) {
        CommandList list;
        list.Add(command, values);
        Game().OnExecuteCommands(0, list[0]);
    };
    tell(COMMAND_ID::CLIENT_SET_TEAM_DEATH_STATE, {Home().ClientID, id});
    World::Step();
    ASSERT_FALSE(Home().GetTeamSoldierFromKingdom(id));
    const float damage = record(card)->dmgbuilding();
    const int kills = record(card)->killenemynumber();
    // The squad is no longer in the kingdom, so its number alone has to lead to the card's record.
    // Damage must grow by exactly 448 and kills by one.
    tell(COMMAND_ID::CLIENT_STATISTICS_DMG_BUILDING, {Home().ClientID, id, 0, 448});
    tell(COMMAND_ID::CLIENT_STATISTICS_KILL_SOLDIER, {Home().ClientID, id, 0, -1});
    EXPECT_EQ(record(card)->dmgbuilding(), damage + 448);
    EXPECT_EQ(record(card)->killenemynumber(), kills + 1);
}

// The own side rises at once, the match a moment later.
TEST_F(BattleScene, AHitInTheMomentOfTheOwnRiseIsShownAsWhatItIs) {
    PLAYER_SCENE_DATA::IS_PLAYED_BY_ITSELF = false;
    Open(1);
    RunFor(8);
    // Spawned in the match itself and not by a card, so neither stamina nor hand matter. Three
    // seconds later its view has to be there.
    Match().UseSpawnCommand(Home().ClientID, SOLDIER_RACE::Human, SOLDIER_CLASS::Giant, 1, 1, {-6, 0, 0});
    RunFor(3);
    const ServerTeamSoldier& team = *Match().GetKingdom(Home().ClientID)->TeamSoldiers.back();
    ServerSoldier& giant = *team.Soldiers.front();
    const Ref<ClientSoldier> view = Home().GetSoldierFromKingdom(team.TeamID, giant.SoldierID);
    ASSERT_TRUE(view);
    GUIController::Instance->OnUpgradeBtnPress();
    // The hit falls between the press on the button and the match's own rise, so the client
    // already counts with level 2 while the match still takes the 300 off at level 1.
    giant.Injure(300, {});
    // Time enough for the match to rise too. After that both must show exactly the same hit
    // points.
    RunFor(0.5f);
    ASSERT_EQ(Match().GetKingdom(Home().ClientID)->Level, 2);
    EXPECT_EQ(view->GetCurrentHp(), giant.GetCurrentHP());
}

TEST_F(BattleScene, ACancelledBattleCostsNoTrophies) {
    userdata::SavedPlayerData& player = ChangeProfile();
    player.set_currenttutorialstep(TUTORIAL_MAIN_STEP::COMPLETED);
    // Gives the player something to lose, or a loss could not be seen.
    player.set_trophyexp(500);
    for (const bool isCancelled : {true, false}) {
        Open(1);
        RunFor(8);
        // Trophies are held in two fields, and only their sum tells whether any were lost. It is
        // read anew in each round.
        const int before = player.trophyexp() + player.bonustrophy();
        Game().Exit.BackToMainMenu(isCancelled);
        // Leaving takes some frames, so it is given up to ten seconds, and the profile is looked
        // at only when the battle is gone.
        for (int frame = 0; frame < 10 * 60 && GameManagerController::Instance; ++frame) World::Step();
        ASSERT_FALSE(GameManagerController::Instance);
        EXPECT_EQ(player.trophyexp() + player.bonustrophy() < before, !isCancelled);
    }
}

TEST_F(BattleScene, ItsEndReadsNothingOfTheNextBattle) {
    const auto headHunter = [] {
        return AchievementManagerController::GetAchievementData(ACHIEVEMENT::HEAD_HUNTER).currentprocesscount();
    };
    Open(1);
    RunFor(8);
    const int before = headHunter();
    // Replaces the setup while this battle still runs, as a choice of the next one would. Had its
    // end read the mode or the deck from here, it would find a replay without cards.
    PLAYER_SCENE_DATA::setup = {.mode = GAME_MODE::REPLAY, .deck = {}, .isTraining = true};
    Game().Exit.ForceEndGameFromMenu(-1);
    EXPECT_EQ(headHunter(), before + 1);
    // The eighth card comes from the fixture's deck, which the setup above has emptied.
    EXPECT_EQ(DailyQuestController::Instance->CurrentEquippedChars[7].SoldierClass, SOLDIER_CLASS::Treant);
}

TEST_F(BattleScene, WhoStaysAwayTooLongHasLeftIt) {
    // Stands in for the device, with a clock and a network that the test sets by hand. It
    // registers itself when made and takes itself out when destroyed, so it serves for the whole
    // test.
    struct Phone : Device::Backend {
        Phone() { Device::Set(this); }
        ~Phone() override { Device::Set(nullptr); }
        double SecondsSinceBoot() override { return seconds; }
        bool HasNetwork() override { return hasNetwork; }
        double seconds = 1000;
        bool hasNetwork = true;
    } phone;
    struct Case {
        const char* name;
        double seconds;
        bool hasNetwork;
        GAME_MODE mode;
        bool isOver;
    };
    constexpr Case CASES[] = {{"a short call", 9.5, true, GAME_MODE::OFFLINE, false},
                              {"as long as allowed", 10, true, GAME_MODE::OFFLINE, true},
                              {"back without a network", 3, false, GAME_MODE::OFFLINE, false},
                              {"a replay waits", 600, false, GAME_MODE::REPLAY, false}};
    for (const Case& c : CASES) {
        PLAYER_SCENE_DATA::setup.mode = c.mode;
        Open(1);
        RunFor(1);
        // A return without a pause before it must not be taken for an absence since the start.
        World::TellPaused(false);
        EXPECT_FALSE(Game().IsCompleteBattle()) << "nobody was away";
        World::TellPaused(true);
        // Were the first pause to count, the short call would last 109.5 s instead of 9.5 and end
        // the battle.
        phone.seconds += 100;
        World::TellPaused(true);  // told twice: the later time counts
        phone.seconds += c.seconds;
        phone.hasNetwork = c.hasNetwork;
        World::TellPaused(false);
        EXPECT_EQ(Game().IsCompleteBattle(), c.isOver) << c.name;
        // The next case opens its battle with a network again, whatever this one had.
        phone.hasNetwork = true;
        World::Clear();  // and the menu that was on its way
        StartServices();
    }
}

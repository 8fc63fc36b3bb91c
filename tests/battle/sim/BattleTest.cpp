// What a player notices in a battle, and what two machines must agree on.
#include <gtest/gtest.h>

#include "battle/net/CommandText.h"
#include "battle/sim/HeadlessBattle.h"

namespace {

struct Told {
    std::vector<std::string> lines;

    explicit Told(HeadlessBattle& battle) {
        battle.peer.onCommand = [this](int32_t, const Command& command) {
            lines.push_back(CommandText::Readable(command));
        };
    }
    int Count(std::string_view beginning) const {
        return int(
            std::count_if(lines.begin(), lines.end(), [&](const std::string& l) { return l.starts_with(beginning); }));
    }
    std::string First(std::string_view beginning) const {
        for (const std::string& line : lines)
            if (line.starts_with(beginning)) return line;
        return {};
    }
};

constexpr Attacker NOBODY;
Attacker AttackerOf(HeadlessBattle& battle, Side side) {
    Attacker attacker;
    attacker.clientID = battle.Kingdom(side).ClientID;
    return attacker;
}

struct Played {
    uint64_t hash;
    std::vector<std::string> stream;
};
Played PlayRandomBattle(uint64_t seed) {
    Random chance(seed);
    const Deck left = RandomDeck(chance), right = RandomDeck(chance);
    HeadlessBattle battle({.seed = seed, .decks = {left, right}});
    const Told told(battle);
    battle.StartFight();
    CarelessPlayer one(Side::Left, seed), two(Side::Right, seed + 1);
    while (!battle.IsOver() && battle.Seconds() < 15 * 60) {
        one.Step(battle);
        two.Step(battle);
        battle.Step();
        battle.Match().CheckLinks();
    }
    EXPECT_TRUE(battle.IsOver()) << "seed " << seed;
    return {battle.Match().StateHash(), told.lines};
}

}  // namespace

TEST(Battle, RandomOnesEndAndKeepTheirLinks) {
    for (uint64_t seed = 1; seed <= 30; ++seed) PlayRandomBattle(seed);
}

TEST(Battle, TheSameSeedIsTheSameBattle) {
    const Played first = PlayRandomBattle(77), second = PlayRandomBattle(77);
    EXPECT_EQ(first.stream, second.stream);
    EXPECT_EQ(first.hash, second.hash);
    EXPECT_NE(first.hash, PlayRandomBattle(78).hash);
}

// Points to the next level and the time to land are others in a lesson.
TEST(Battle, ALessonAndAnOrdinaryBattleRunSideBySide) {
    struct Fight {
        HeadlessBattle battle;
        CarelessPlayer left{Side::Left, 1}, right{Side::Right, 2};

        explicit Fight(GAME_MODE mode)
            : battle({.seed = 1, .decks = {DeckOf("Bandit"), DeckOf("Swordman")}, .mode = mode}) {
            battle.StartFight();
        }
        void Step() {
            left.Step(battle);
            right.Step(battle);
            battle.Step();
        }
        uint64_t Hash() const { return battle.Match().StateHash(); }
    };
    constexpr int FRAMES = 60 * 60;
    Fight lesson(GAME_MODE::TUTORIAL), ordinary(GAME_MODE::ONLINE);
    for (int frame = 0; frame < FRAMES; ++frame) {
        lesson.Step();
        ordinary.Step();
    }
    EXPECT_NE(lesson.Hash(), ordinary.Hash());
    for (const auto& [mode, together] : {std::pair(GAME_MODE::TUTORIAL, &lesson), {GAME_MODE::ONLINE, &ordinary}}) {
        Fight alone(mode);
        for (int frame = 0; frame < FRAMES; ++frame) alone.Step();
        EXPECT_EQ(together->Hash(), alone.Hash()) << NameOf(mode);
    }
}

TEST(Battle, ADeployedSquadArrivesMarchesThroughTheGateAndFights) {
    HeadlessBattle battle({.seed = 3, .decks = {DeckOf("Swordman"), {}}});
    battle.StartFight();
    const Told told(battle);
    const float before = battle.Stamina(Side::Left);
    ASSERT_TRUE(battle.Deploy(Side::Left, battle.Card(Side::Left, 0), {-6, -1.5f}));  // behind its own wall
    EXPECT_LT(battle.Stamina(Side::Left), before);
    battle.RunFor(0.5f);
    const ServerTeamSoldier& squad = *battle.Kingdom(Side::Left).TeamSoldiers.back();
    EXPECT_EQ(squad.TeamID, 2) << "the wall's archers are 0 and 1";
    EXPECT_EQ(squad.State(), TEAM_STATE::DEPLOY);
    while (squad.State() == TEAM_STATE::DEPLOY) battle.Step();
    EXPECT_EQ(squad.State(), TEAM_STATE::MARCHING);
    EXPECT_EQ(squad.Position().x, -6);
    while (squad.Position().x < -4.24f) battle.Step();
    EXPECT_NEAR(squad.Position().y, ServerTeamSoldier::ROAD_LINE_2, 0.45f) << "through the gate, not the fence";
    while (squad.State() == TEAM_STATE::MARCHING) battle.Step();
    battle.RunFor(2);
    EXPECT_EQ(told.Count("CLIENT_SET_TEAM_FIGHTING_STATE 1 2"), 1);
    EXPECT_GT(told.Count("CLIENT_SET_PILLAR_INJURE_STATE 2 1"), 0) << "the wall is what it meets first";
}

// A wall has three parts, and the first soldier of a squad chooses.
TEST(Battle, ASquadTellsOfItsNewWayWhenItsFirstSoldiersFall) {
    HeadlessBattle battle({.seed = 1, .decks = {}});
    battle.StartFight();
    Vec2 told;
    battle.peer.onCommand = [&](int32_t, const Command& command) {
        if (command.CommandID == COMMAND_ID::CLIENT_SET_TEAM_TARGET) told = {command.Float(2), command.Float(3)};
    };
    const ServerTeamSoldier& squad = battle.Place(Side::Left, SOLDIER_CLASS::Skeleton, {-0.6f, 1.6f});
    battle.RunFor(1);
    const Vec2 before = told;
    battle.DismissArchers();
    const ServerPillar& wall = battle.Kingdom(Side::Right).GetWallPillar();
    for (ServerSoldier* soldier : squad.Soldiers)
        if (soldier->GetNearestPillarWallPos(wall).xy() == before) soldier->SetDeath();
    battle.RunFor(2);
    ASSERT_EQ(squad.State(), TEAM_STATE::MARCHING);
    EXPECT_NE(told, before);
    EXPECT_EQ(told, squad.Soldiers.front()->GetNearestPillarWallPos(wall).xy());
}

TEST(Battle, FlyersGoStraight) {
    HeadlessBattle battle({.seed = 3, .decks = {}});
    battle.StartFight();
    const ServerTeamSoldier& squad = battle.Place(Side::Left, SOLDIER_CLASS::Balloon, {-6, -1.5f});
    while (squad.Position().x < -4.24f) battle.Step();
    EXPECT_LT(squad.Position().y, 0.0f);
}

TEST(Battle, WallThenCastleMakeThreeStarsAndEndTheBattle) {
    struct Case {
        bool wallFirst;
        int stars;
    };
    for (const Case& c : {Case{true, 3}, {false, 2}}) {
        HeadlessBattle battle({.seed = 1, .decks = {}});
        battle.StartFight();
        battle.RunFor(1);
        const Told told(battle);
        ServerKingdom& losing = battle.Kingdom(Side::Right);
        if (c.wallFirst) {
            losing.GetWallPillar().Injure(100000, AttackerOf(battle, Side::Left));
            for (const ServerTeamSoldier* archers : losing.TeamSoldiers) EXPECT_EQ(archers->State(), TEAM_STATE::DEATH);
            EXPECT_FALSE(battle.Match().IsCompleteBattle);
        }
        losing.GetMainPillar().Injure(100000, AttackerOf(battle, Side::Left));
        // A ball is still in flight: the winner's castle stands.
        ServerPillar& winning = battle.Kingdom(Side::Left).GetMainPillar();
        winning.Injure(100000, AttackerOf(battle, Side::Right));
        EXPECT_EQ(winning.GetCurrentHp(), winning.GetMaxHp());
        battle.RunFor(0.2f);
        ASSERT_TRUE(battle.IsOver());
        EXPECT_EQ(battle.peer.End()->winner, "1");
        EXPECT_EQ(battle.peer.End()->winnerScore, c.stars);
        EXPECT_EQ(told.Count("CLIENT_SET_PILLAR_MAIN_DESTROYED"), 1);
        const uint64_t end = battle.Match().StateHash();
        battle.RunFor(1);
        EXPECT_EQ(battle.Match().StateHash(), end);
    }
}

TEST(Battle, AHitTellsItsStoryInOrder) {
    HeadlessBattle battle({.seed = 1, .decks = {}});
    battle.StartFight();
    ServerTeamSoldier& squad = battle.Place(Side::Right, SOLDIER_CLASS::Giant, {1, 0});
    battle.RunFor(0.2f);
    const Told told(battle);
    ServerSoldier& giant = *squad.Soldiers[0];
    giant.Injure(giant.GetCurrentHP() + 50, NOBODY);
    giant.Injure(10, NOBODY);  // already dead
    battle.RunFor(0.2f);
    std::vector<std::string> words;
    for (const std::string& line : told.lines)
        if (const std::string word = line.substr(0, line.find(' '));
            word.find("INJURE") != word.npos || word.find("DEATH") != word.npos || word.find("KILL") != word.npos)
            words.push_back(word);
    EXPECT_EQ(words, (std::vector<std::string>{"CLIENT_SET_SOLDIER_INJURE_STATE", "CLIENT_SET_SOLDIER_DEATH_STATE",
                                               "CLIENT_SET_TEAM_DEATH_STATE", "CLIENT_STATISTICS_KILL_SOLDIER"}));
}

TEST(Battle, NobodyStrikesBackAtItsOwnSide) {
    HeadlessBattle battle({.seed = 1, .decks = {}});
    battle.StartFight();
    ServerSoldier& hurt = *battle.Place(Side::Left, SOLDIER_CLASS::Giant, {-2, 0}).Soldiers[0];
    const ServerSoldier& friendOfIt = *battle.Place(Side::Left, SOLDIER_CLASS::Giant, {-2, 0}).Soldiers[0];
    hurt.Injure(1, {true, friendOfIt.Race, friendOfIt.JobClass, friendOfIt.ClientID, friendOfIt.TeamID, 0, -1});
    EXPECT_EQ(hurt.GetEnemyTarget(), nullptr);
}

TEST(Battle, TheCannonWorksOnceItsWallIsHurt) {
    HeadlessBattle battle({.seed = 1, .decks = {}});
    battle.StartFight();
    battle.RunFor(0.5f);
    ServerKingdom& defender = battle.Kingdom(Side::Right);
    ServerSoldier& target = *battle.Place(Side::Left, SOLDIER_CLASS::Giant, {5, 1}).Soldiers[0];
    target.Speed = target.Design_Data.Speed = 0;
    target.AttackSpeed = 1e9f;  // it must not hurt the wall itself
    for (const ServerTeamSoldier* team : defender.TeamSoldiers)
        for (ServerSoldier* archer : team->Soldiers) archer->SetDeath();
    battle.RunFor(4);
    EXPECT_EQ(target.GetCurrentHP(), target.GetMaxHp());
    defender.GetWallPillar().Injure(1, NOBODY);
    const Told told(battle);
    battle.RunFor(4);
    EXPECT_EQ(told.Count("CLIENT_SET_CANNON_BALL_ATTACK_STATE 2 1"), 1);
    EXPECT_LT(target.GetCurrentHP(), target.GetMaxHp());
}

TEST(Battle, TheCannonHitsOneTheNearest) {
    HeadlessBattle battle({.seed = 1, .decks = {}});
    battle.StartFight();
    battle.DismissArchers();
    ServerKingdom& defender = battle.Kingdom(Side::Right);
    std::vector<ServerSoldier*> enemies;  // one further away, the nearest, and one beside that
    for (const Vec2 place : {Vec2{4.6f, 1}, {5.7f, 1}, {5.6f, 1.1f}}) {
        ServerSoldier& enemy = *battle.Place(Side::Left, SOLDIER_CLASS::Giant, place).Soldiers[0];
        enemy.Speed = enemy.Design_Data.Speed = 0;
        enemy.AttackSpeed = 1e9f;
        enemies.push_back(&enemy);
    }
    defender.GetWallPillar().Injure(1, NOBODY);
    const auto isHurt = [](const ServerSoldier* enemy) { return enemy->GetCurrentHP() < enemy->GetMaxHp(); };
    while (battle.Seconds() < 30 && std::ranges::none_of(enemies, isHurt)) battle.Step();
    for (const ServerSoldier* enemy : enemies)
        EXPECT_EQ(isHurt(enemy), enemy == enemies[1]) << "at " << enemy->GetPosition().x;
}

TEST(Battle, TheCannonLetsGoOfWhoHasLeftItsReach) {
    HeadlessBattle battle({.seed = 1, .decks = {}});
    battle.StartFight();
    battle.DismissArchers();
    std::vector<ServerSoldier*> enemies;
    for (const Vec2 place : {Vec2{5.7f, 1}, {5.2f, 1}}) {
        ServerSoldier& enemy = *battle.Place(Side::Left, SOLDIER_CLASS::Giant, place).Soldiers[0];
        enemy.Speed = enemy.Design_Data.Speed = 0;
        enemy.AttackSpeed = 1e9f;
        enemies.push_back(&enemy);
    }
    battle.Kingdom(Side::Right).GetWallPillar().Injure(1, NOBODY);
    const auto isHurt = [](const ServerSoldier* enemy) { return enemy->GetCurrentHP() < enemy->GetMaxHp(); };
    while (battle.Seconds() < 30 && !isHurt(enemies[0])) battle.Step();
    ASSERT_FALSE(isHurt(enemies[1]));
    enemies[0]->SetLocalPosition({-9, 0});
    battle.RunFor(10);
    EXPECT_TRUE(isHurt(enemies[1]));
}

TEST(Battle, ALevelUpThawsNobody) {
    HeadlessBattle battle({.seed = 1, .decks = {}});
    battle.StartFight();
    ServerSoldier& giant = *battle.Place(Side::Left, SOLDIER_CLASS::Giant, {-3, 0}).Soldiers[0];
    giant.AddBuff({.Buff_Type = BUFF_EFFECT_TYPE::DEBUFF_SLOW,
                   .Duration = 60,
                   .AttackSpeedBonusPercent = -40,
                   .SpeedBonusPercent = -60},
                  {});
    battle.Kingdom(Side::Left).Upgrade();
    ASSERT_EQ(giant.Design_Data.Level, 2);
    EXPECT_NEAR(giant.Speed, 0.4f * giant.Design_Data.Speed, 0.001f);
    EXPECT_NEAR(giant.AttackTimeScale, 0.6f, 0.001f);
    battle.RunFor(1);
    EXPECT_TRUE(giant.IsHaveBuff(BUFF_EFFECT_TYPE::DEBUFF_SLOW));
}

TEST(Battle, ALevelUpKeepsTheShareOfHitPointsAndCarriesPointsOver) {
    HeadlessBattle battle({.seed = 1, .decks = {}});
    battle.StartFight();
    ServerKingdom& kingdom = battle.Kingdom(Side::Right);
    ServerSoldier& giant = *battle.Place(Side::Right, SOLDIER_CLASS::Giant, {3, 1}).Soldiers[0];
    giant.SetCurrentHp(giant.GetMaxHp() / 2);
    const int oldMaximum = giant.GetMaxHp(), needed = kingdom.UpgradeManager.PointUpgrade;
    kingdom.UpgradeManager.AddUpgradePoint(needed + 7);
    EXPECT_TRUE(battle.CanUpgrade(Side::Right));
    battle.Upgrade(Side::Right);
    EXPECT_EQ(kingdom.Level, 2);
    EXPECT_EQ(kingdom.UpgradeManager.CurrentPointUpgrade, 7);
    EXPECT_GT(giant.GetMaxHp(), oldMaximum);
    EXPECT_NEAR(giant.GetCurrentHP(), giant.GetMaxHp() / 2, 1);
    EXPECT_EQ(giant.State(), SOLDIER_STATE::MARCHING);
    for (int i = 0; i < 3; ++i) battle.Upgrade(Side::Right);
    EXPECT_EQ(kingdom.Level, GAME_SETTING::MAX_LEVEL);
}

// Its player let it go before he heard of the level-up.
TEST(Battle, ASquadThatMeetsALevelUpOnItsWayRisesWithIt) {
    HeadlessBattle battle({.seed = 1, .decks = {DeckOf("Giant"), {}}});
    battle.StartFight();
    battle.RunFor(5);
    battle.Upgrade(Side::Left);
    ASSERT_TRUE(battle.Deploy(Side::Left, battle.Card(Side::Left, 0), {-2, 0.5f}));
    battle.RunFor(0.5f);
    const ServerKingdom& kingdom = battle.Kingdom(Side::Left);
    ASSERT_EQ(kingdom.Level, 2);
    EXPECT_EQ(kingdom.TeamSoldiers.back()->Soldiers[0]->Design_Data.Level, 2);
}

TEST(Battle, ALevelUpWeakensNobody) {
    HeadlessBattle battle({.seed = 1, .decks = {DeckOf("Swordman:9"), {}}, .playerLevels = {10, 1}});
    battle.StartFight();
    for (const SOLDIER_CLASS kind : {SOLDIER_CLASS::ThornbarkSmall, SOLDIER_CLASS::Swordman}) {
        ServerSoldier& unit = *battle.Place(Side::Left, kind, {-3, 0}, 1, 9).Soldiers[0];
        const int hp = unit.GetMaxHp(), damage = unit.Damage;
        unit.AddBuff({BUFF_EFFECT_TYPE::BOMBSHIP_GROUND_BURNING_DAMAGE, 9}, {});  // it was burnt just now
        battle.Kingdom(Side::Left).Upgrade();
        EXPECT_GT(unit.GetMaxHp(), hp) << NameOf(kind);
        EXPECT_GT(unit.Damage, damage) << NameOf(kind);
    }
}

TEST(Battle, AStunnedRoundBeginsAnew) {
    HeadlessBattle battle({.seed = 1, .decks = {}});
    battle.StartFight();
    ServerSoldier& fighter = *battle.Place(Side::Left, SOLDIER_CLASS::Gladiator, {0, 0.5f}).Soldiers[0];
    ServerSoldier& victim = *battle.Place(Side::Right, SOLDIER_CLASS::Giant, {0.4f, 0.5f}).Soldiers[0];
    victim.Speed = victim.Design_Data.Speed = 0;
    while (fighter.GetTimeToAttack() < fighter.AttackSpeed + fighter.Design_Data.AttackDealDamageFrameIndex / 2)
        battle.Step();
    BuffEffect stun;
    stun.Buff_Type = BUFF_EFFECT_TYPE::DEBUFF_TITAN_STUNNING;
    stun.Duration = 1;
    fighter.AddBuff(stun, {});
    stun.Duration = 50;
    fighter.AddBuff(stun, {});  // a second one of its type is dropped
    const int hp = victim.GetCurrentHP();
    battle.RunFor(0.9f);
    EXPECT_EQ(fighter.GetTimeToAttack(), fighter.AttackSpeed);
    EXPECT_EQ(victim.GetCurrentHP(), hp);
    battle.RunFor(0.2f + fighter.Design_Data.AttackDealDamageFrameIndex);
    EXPECT_LT(victim.GetCurrentHP(), hp);
}

TEST(Battle, AfterATakeoverSquadsMarchAtTheirPaceAndFightersFightOn) {
    for (const float secondsFighting : {0.0f, 5.0f}) {
        HeadlessBattle battle({.seed = 1, .decks = {}});
        battle.StartFight();
        ServerTeamSoldier& squad = battle.Place(Side::Left, SOLDIER_CLASS::Giant, {-3, 0.5f});
        const ServerSoldier& giant = *squad.Soldiers[0];
        squad.SetTeamProperties({giant.GetMaxHp() / 2}, {giant.GetLocalPosition()}, {9, secondsFighting});
        EXPECT_EQ(squad.State(), secondsFighting > 0 ? TEAM_STATE::FIGHTING : TEAM_STATE::MARCHING);
        const float start = giant.GetPosition().x;
        battle.RunFor(2);
        EXPECT_NEAR(giant.GetPosition().x, start + 2 * giant.Speed, 0.02f) << secondsFighting;
        EXPECT_EQ(giant.GetCurrentHP(), giant.GetMaxHp() / 2);
    }
}

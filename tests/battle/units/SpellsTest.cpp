/*
 * Plays single spells and a spawned titan in small duels and checks whom they slow, shove, hurt or
 * kill. The duels place their soldiers first, keep references to them, let the battle run for some
 * seconds and then read buffs, positions and lost health from those same objects. Many expected
 * values come from the spell's own record, so they follow when its balance changes. Timing is part
 * of what is checked: a run may stop shortly before or after the moment at which an effect should
 * start or end.
 */
#include <gtest/gtest.h>

#include "Duel.h"
#include "battle/units/Portal.h"
#include "battle/units/TitanSpawnController.h"
#include "design/DesignHelper.h"

using enum BUFF_EFFECT_TYPE;

TEST(FrozenField, SlowsDownWhoIsInItAsLongAsItLasts) {
    Duel duel;
    const ServerSoldier& inside = duel.PlaceDummy(0.5f, 0, SOLDIER_CLASS::Gunner);
    const ServerSoldier& flying = duel.PlaceFlyingDummy(0.5f);
    const ServerSoldier& outside = duel.PlaceDummy(3, 0, SOLDIER_CLASS::Gunner);
    const ServerSoldier& field = duel.Place(Side::Left, SOLDIER_CLASS::FrozenField, 0);
    // Stops half a second before the field's time is up; the later run of one second ends half a
    // second after it, so both sides of the end are looked at.
    duel.RunFor(field.Design_Data.Lifetime - 0.5f);
    EXPECT_TRUE(inside.IsHaveBuff(DEBUFF_FROZEN_SLOW));
    EXPECT_TRUE(flying.IsHaveBuff(DEBUFF_FROZEN_SLOW));
    EXPECT_FALSE(outside.IsHaveBuff(DEBUFF_FROZEN_SLOW));
    duel.RunFor(1);
    EXPECT_TRUE(field.IBattleObjectIsDead());
    EXPECT_FALSE(inside.IsHaveBuff(DEBUFF_FROZEN_SLOW));
    EXPECT_EQ(Duel::Lost(inside), 0);
}

TEST(FrozenField, SlowsByWhatItsRecordSays) {
    Duel duel;
    const ServerSoldier& walker = duel.Place(Side::Right, SOLDIER_CLASS::Giant, 0.5f);
    // The plain speed has to be read before the field is placed, because the slowdown changes
    // Speed itself.
    const float speed = walker.Speed;
    const Ser_Soldier& record = duel.Place(Side::Left, SOLDIER_CLASS::FrozenField, 0).Design_Data;
    ASSERT_TRUE(duel.RunUntil([&] { return walker.IsHaveBuff(DEBUFF_FROZEN_SLOW); }, 3));
    EXPECT_LT(record.Speed_Buff, 0);
    // Speed_Buff is a negative percentage: with -30 a walker of speed 2 goes on at 2 * 0.7 = 1.4.
    EXPECT_NEAR(walker.Speed, speed * (1 + record.Speed_Buff / 100), 0.0001f);
}

TEST(FrozenField, WhoHoversBesideItDoesNotKeepItFromThoseWhoCrossIt) {
    for (const float aside : {0.0f, 1.5f}) {
        Duel duel;
        ServerSoldier& hovers = duel.PlaceFlyingDummy(0, aside);
        const ServerSoldier& field = duel.Place(Side::Left, SOLDIER_CLASS::FrozenField, 0);
        duel.RunFor(1);
        EXPECT_EQ(field.State() == SOLDIER_STATE::ATTACK, hovers.IsHaveBuff(DEBUFF_FROZEN_SLOW)) << aside;
        const ServerSoldier& walker = duel.PlaceDummy(0.5f);
        duel.RunFor(0.5f);
        EXPECT_TRUE(walker.IsHaveBuff(DEBUFF_FROZEN_SLOW)) << aside;
        duel.RunFor(field.Design_Data.Lifetime);
        EXPECT_TRUE(field.IBattleObjectIsDead()) << aside;
    }
}

// No card brings one, so it is built here and updated by hand.
TEST(Portal, StaysHalfAMinuteAndSlowsAlsoWhoIsSlow) {
    Duel duel;
    ServerSoldier& slow = duel.PlaceDummy(0);
    slow.AddBuff({DEBUFF_SLOW, 60}, {});
    Portal portal;
    portal.Initialize(DesignHelper::GetDesignSoldierData({SOLDIER_RACE::Spell, SOLDIER_CLASS::Portal}),
                      duel.Place(Side::Left, SOLDIER_CLASS::Balloon, 0).GetTeamSoldier());
    portal.OnDeployCompleted();
    EXPECT_FALSE(slow.IsHaveBuff(DEBUFF_FROZEN_SLOW));
    portal.StartFindEnemy(false);
    float seconds = 0;
    // The duel stands still here and the portal alone gets time, 0.1 seconds a step. The limit of
    // 60 ends the loop if the portal does not die, and the check of the seconds then fails.
    for (; !portal.IBattleObjectIsDead() && seconds < 60; seconds += 0.1f) portal.UpdateSoldier(0.1f);
    EXPECT_TRUE(slow.IsHaveBuff(DEBUFF_FROZEN_SLOW));
    EXPECT_NEAR(seconds, 30, 0.2);
}

TEST(DefendingWave, ShovesEnemiesOnTheGroundBackToItsEnd) {
    for (const int cardLevel : {1, 2}) {
        Duel duel;
        const ServerSoldier& before = duel.PlaceDummy(0.5f);
        const ServerSoldier& behind = duel.PlaceDummy(-0.5f);
        const ServerSoldier& flying = duel.PlaceFlyingDummy(0.5f);
        const ServerSoldier& away = duel.PlaceDummy(4, 0.2f);
        const ServerSoldier& wave =
            *duel.battle.Place(Side::Left, SOLDIER_CLASS::DefendingWave, {0, 0}, 1, cardLevel).AllSoldiers().front();
        duel.RunFor(5);
        EXPECT_TRUE(wave.IBattleObjectIsDead());
        // The wave starts at 0, so its Range is also the x at which the pushed soldier should end.
        // The other three are compared exactly, since they must not have moved at all.
        EXPECT_NEAR(before.GetPosition().x, wave.Range, 0.3f) << cardLevel;
        EXPECT_EQ(behind.GetPosition().x, -0.5f) << cardLevel;
        EXPECT_EQ(flying.GetPosition().x, 0.5f) << cardLevel;
        EXPECT_EQ(away.GetPosition().x, 4) << cardLevel;
    }
}

TEST(CannonBall, HitsWhereItLandsThenRollsOnBurning) {
    Duel duel;
    const ServerSoldier& hit = duel.PlaceDummy(0);
    const ServerSoldier& flying = duel.PlaceFlyingDummy(0.3f);
    const ServerSoldier& ball = duel.Place(Side::Left, SOLDIER_CLASS::CannonBall, 0);
    duel.RunFor(0.5f);
    // After half a second the loss is exactly one blow, so no burning may have been added yet;
    // that follows in the next two seconds, as five hits or more.
    EXPECT_EQ(Duel::Lost(hit), ball.Damage);
    EXPECT_EQ(Duel::Lost(flying), ball.Damage);
    EXPECT_GE(duel.WatchHits(hit, 2).size(), 5u);
}

TEST(CannonBall, HurtsBuildingsLessAndEndsAlsoOnEmptyGround) {
    Duel duel;
    const float wallX = duel.EnemyWall().Position.x;
    const ServerSoldier& atWall = duel.Place(Side::Left, SOLDIER_CLASS::CannonBall, wallX, 0.5f);
    const ServerSoldier& onEmptyGround = duel.Place(Side::Left, SOLDIER_CLASS::CannonBall, -2);
    duel.RunFor(0.5f);
    // SpecialDamge is the percentage of Damage that a building takes: 200 with 40 gives 80.
    EXPECT_EQ(Duel::Lost(duel.EnemyWall()), atWall.Damage * atWall.Design_Data.SpecialDamge / 100);
    duel.RunFor(5.2f);
    EXPECT_TRUE(atWall.IBattleObjectIsDead());
    EXPECT_TRUE(onEmptyGround.IBattleObjectIsDead());
}

TEST(TheDeath, FinishesOffTheWeakAndFadesWithoutItsVictim) {
    struct Case {
        const char* name;
        int hp, maxHp;
        bool diesBefore;
        int hpAfter;
    };
    // The spell takes 400. From 601 of 2000 that leaves 201, but at 600, which is 30 percent of
    // the maximum, the victim dies although 200 would be left. In the last row the victim dies
    // first, and its untouched 1000 show that the spell did not strike.
    const Case cases[] = {{"healthy", 1000, 1000, false, 600},
                          {"just strong enough", 601, 2000, false, 201},
                          {"weak", 600, 2000, false, 0},
                          {"gone", 1000, 1000, true, 1000}};
    for (const Case& c : cases) {
        Duel duel;
        ServerSoldier& victim = duel.PlaceDummy(1);
        // Stands nearer to the spell than the victim, and must still be spared.
        const ServerSoldier& other = duel.PlaceDummy(0.2f);
        victim.Design_Data.Hp = c.maxHp;
        victim.SetCurrentHp(c.hp);
        ServerTeamSoldier& spell = *duel.battle.Kingdom(Side::Left)
                                        .AddNewArmy(SOLDIER_RACE::Spell, SOLDIER_CLASS::TheDeath, 1, 1, {0, 0, 0},
                                                    victim.TeamID, victim.SoldierID);
        spell.SetMarchingState();
        if (c.diesBefore) victim.SetDeath();
        duel.RunFor(4);
        EXPECT_EQ(victim.GetCurrentHP(), c.hpAfter) << c.name;
        EXPECT_EQ(Duel::Lost(other), 0) << c.name;
        EXPECT_TRUE(spell.AllSoldiers().front()->IBattleObjectIsDead()) << c.name;
    }
}

TEST(TitanSpawner, BringsTheTitanOfTheArena) {
    Duel duel;
    TitanSpawnController spawner(duel.battle.peer.network);
    spawner.SpawnTitan(MINI_MAP::ICE, std::string(HeadlessBattle::CLIENT_IDS[0]), {-2, 0}, 3);
    duel.RunFor(3);
    const ServerKingdom& kingdom = duel.battle.Kingdom(Side::Left);
    ASSERT_EQ(kingdom.TeamSoldiers.size(), 1u);
    EXPECT_EQ(kingdom.TeamSoldiers.front()->TeamClass, SOLDIER_CLASS::Frostmaw);
    EXPECT_NE(kingdom.TeamSoldiers.front()->State(), TEAM_STATE::DEPLOY);
}

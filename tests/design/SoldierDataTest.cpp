/*
 * Builds units, castles and walls through DesignHelper and compares them with numbers from the
 * shipped tables. A unit comes from its race and class together, then its level, card level and
 * talents are applied. Talents are either passed in or read from the player's profile, and a
 * summoned minion takes those of its summoner. The later tests look at card upgrades, stun
 * exceptions and structures by themselves, mainly at levels beyond what the tables hold.
 */
#include "design/SoldierData.h"

#include <gmock/gmock.h>

#include "../profile/FreshProfile.h"

#include "design/DesignHelper.h"

namespace {

using enum SOLDIER_RACE;
using C = SOLDIER_CLASS;
using testing::ElementsAre;

// The first talent branch is fixed at 0. The true makes the builder use the talents given here;
// with false it reads them from the player's profile, as the test of the minions does.
Ser_Soldier Unit(SOLDIER_RACE race, C unit, int level = 1, int cardLevel = 1, int talent2 = 0, int talent3 = 0) {
    return DesignHelper::GetDesignSoldierData(race, unit, level, cardLevel, 0, talent2, talent3, true, -1);
}

// One value of each unit whose builder does something that the others don't, as the designers meant it.
TEST(SoldierData, EveryUnitHasItsOwnValues) {
    // The values are floats so that whole and fractional ones fit in one list. The name is what a
    // failure prints.
    struct Case {
        const char* name;
        float value, expected;
    };
    // Level n reads row n - 1 of the unit's table: the giant at level 2 has the 1760 hit points of
    // row 1.
    const Ser_Soldier swordman = Unit(Human, C::Swordman), giant = Unit(Human, C::Giant, 2),
                      priest = Unit(Human, C::Priest), gladiator = Unit(Human, C::Gladiator),
                      helicopter = Unit(Human, C::Helicopter, 3), bandit = Unit(Human, C::Bandit),
                      balloon = Unit(Human, C::Balloon), centaur = Unit(Elf, C::Centaurus),
                      treant = Unit(Elf, C::Treant), druid = Unit(Elf, C::Druid), grove = Unit(Elf, C::Grove),
                      minion = Unit(Elf, C::TreantMinion), beast = Unit(Orc, C::Beast),
                      shaman = Unit(Orc, C::Shaman, 3), wings = Unit(Orc, C::WingsRider),
                      rocket = Unit(Orc, C::Bazooka), bones = Unit(Undead, C::NecromancerMinion),
                      bat = Unit(Undead, C::BombShipMinion), ship = Unit(Undead, C::BombShip),
                      dragon = Unit(Undead, C::Dragon), core = Unit(Undead, C::Core), voidling = Unit(Undead, C::Void),
                      prism = Unit(Undead, C::Prism), freeze = Unit(Spell, C::FrozenField),
                      ball = Unit(Spell, C::CannonBall), death = Unit(Spell, C::TheDeath, 5),
                      wave = Unit(Spell, C::DefendingWave), portal = Unit(Spell, C::Portal),
                      ballista = Unit(Tower, C::BallistaTower), archer = Unit(NoneRace, C::BowMan),
                      titan = Unit(Titan, C::Frostmaw, 3);
    const Case cases[] = {
        {"swordman range", swordman.Range, 0.5f},
        {"swordman speed", swordman.Speed, 1.2f},
        {"swordman body", swordman.PhysicsBodySizeRadius, 0.1f},
        {"swordman reward", float(swordman.UpgradePointReward), 3},
        {"giant hit points", float(giant.Hp), 1760},
        {"giant pause", giant.Attack_Speed, -0.45f},
        {"priest finds nobody", priest.RangeFind, 0},
        {"priest area", priest.Area_Attack_Radius, 0.85f},
        {"gladiator reads the infantry", float(gladiator.Hp), 500},
        {"helicopter area", helicopter.Area_Attack_Radius, 0.1f},
        {"helicopter burning", helicopter.Burning_Damage_Range, 1.5f},
        {"bandit stun", bandit.Stuning_Damage_Range, 1.8f},
        {"balloon bomb", balloon.RangeBomb, 0.4f},
        {"centaur buff", centaur.Speed_Buff, 200},
        {"treant cooldown", treant.Cooldown, 5},
        {"druid stun", druid.StunTime, 1.5f},
        {"grove card", float(grove.Hp), 130},
        {"grove minion", float(minion.Hp), 60},
        {"minion is free", float(minion.Cost), 0},
        {"beast hits around itself", float(beast.Area_Damage), 77},
        {"beast hits nobody alone", float(beast.MinDamage), 0},
        {"shaman weakens", shaman.Attack_Buff, -60},
        {"wings rider flying", float(wings.Hp), 110},
        {"wings rider fallen", float(DesignHelper::GetDesignWingsRiderFalldownHP(1)), 100},
        {"rocket ammo", float(rocket.MaxNumAmmo), 4},
        {"skeletons in a summoning", float(bones.Size), 4},
        {"bats of a ship", float(bat.Size), 4},
        {"bats deploy", bat.Deploy_Time, 0.15f},
        {"ship's bats", float(ship.SubSize), 4},
        {"dragon area", dragon.AoeDamageRange, 3},
        {"core width", core.Burning_Damage_Range_Width, 4.2f},
        {"void duration", voidling.Duration, 2},
        {"prism hook", prism.RangeFind, 2.8f},
        {"freeze slows", freeze.Speed_Buff, -25},
        {"ball range", ball.Range, 2.25f},
        {"death caps its level", float(death.MinDamage), 484},
        {"wave duration", wave.Duration, 1},
        {"portal range", portal.RangeBack, 1},
        {"ballista damage", float(ballista.MinDamage), 40},
        {"ballista back range", ballista.RangeBack, 2.5f},
        {"archer range", archer.Range, 4.2f},
        {"archer finds", archer.RangeFind, 4.35f},
        {"titan of level 3", float(titan.Hp), 1650},
    };
    // The floats are compared exactly, so a builder has to pass on a table's number without
    // arithmetic that rounds differently. The whole numbers here are small enough for a float to
    // hold them without loss.
    for (const Case& c : cases) EXPECT_EQ(c.value, c.expected) << c.name;

    EXPECT_EQ(swordman.Race, Human);
    // Titans are asked for by the race Titan, but their data carries NoneRace. Code that looks at
    // Race can't tell them by it.
    EXPECT_EQ(titan.Race, NoneRace);
    EXPECT_EQ(swordman.pathToLoadBluePrefab, "Prefabs/Chars/Human/Blue/Swordman");
    EXPECT_EQ(Unit(Titan, C::ThornbarkSmall).pathToLoadRedPrefab, "Prefabs/Chars/Titan/Red/Thornbark_small");
    EXPECT_EQ(ball.pathToLoadBluePrefab, "Prefabs/Chars/Tower/CannonBall/Red/CannonBallSpell");
    EXPECT_TRUE(swordman.Target_Types.Contains(SOLDIER_TYPE::TOWER));
    EXPECT_FALSE(swordman.Target_Types.Contains(SOLDIER_TYPE::AIR));
    // The portal attacks nobody, which shows as an empty set of targets.
    EXPECT_EQ(portal.Target_Types.size(), 0u);
}

TEST(SoldierData, UnknownPairsAndLevels) {
    // A race and class that don't belong together still give a soldier. It keeps the race and
    // stands, but has no hit points, so callers get no exception to notice the mistake by.
    const Ser_Soldier stranger = Unit(Human, C::Angel);
    EXPECT_EQ(stranger.Race, Human);
    EXPECT_EQ(stranger.State, SOLDIER_STATE::STAND);
    EXPECT_EQ(stranger.Hp, 0);
    // Too low a level is raised to 1, while one above the table throws. TheDeath is different: it
    // accepts level 5 in the test above and caps it.
    EXPECT_EQ(Unit(Human, C::Swordman, -5).Level, 1);
    EXPECT_THROW(Unit(Human, C::Swordman, 4), std::out_of_range);
    EXPECT_EQ(Unit(Spell, C::BallistaTower, 1, 2).CardUpgradeData.AddHitPoint, 60) << "upgrades go by class alone";
}

TEST(SoldierData, TalentsChangeTheChosenBranches) {
    // Index 1 in the second branch makes the giant faster by 0.3, and index 2 in the third makes
    // it cheaper by 1.
    const Ser_Soldier plain = Unit(Human, C::Giant), talented = Unit(Human, C::Giant, 1, 1, 1, 2);
    EXPECT_EQ(talented.Speed, plain.Speed + 0.3f);
    EXPECT_EQ(talented.Cost, plain.Cost - 1);
    // The indices -1 and 3 bring the same lower cost as 1 and 2, so an index past the expected
    // ones doesn't throw.
    EXPECT_EQ(Unit(Human, C::Giant, 1, 1, -1, 3).Cost, plain.Cost - 1);
    // Written as the subtraction because -0.05f could differ from its result in the last bit.
    EXPECT_EQ(Unit(Human, C::Cavalry, 1, 1, 2).Attack_Speed, 0.1f - 0.15f);
    // Spells have no talents, so the indices passed are ignored and the pointer stays null. Check
    // it before use.
    EXPECT_EQ(Unit(Spell, C::CannonBall, 1, 1, 1, 1).TalentDesign, nullptr);
    EXPECT_EQ(talented.TalentDesign->SoldierKind.TalentBranchSelectedIndices, (TalentBranchIndices{0, 1, 2}));
}

TEST(SoldierData, MinionsFightWithTheTalentsOfWhoSummonsThem) {
    EXPECT_EQ(Unit(Elf, C::TreantMinion).Size, 3);
    EXPECT_EQ(Unit(Elf, C::TreantMinion, 1, 1, 1, 2).Size, 5) << "both of the Treant's branches bring one more";
    // Building the minion from the finished Treant must agree with building it by race and class:
    // 3 at first, and one more for each of the two branches.
    EXPECT_EQ(DesignHelper::GetDesignSoldierClassTreantMinion(1, Unit(Elf, C::Treant, 1, 1, 1, 2)).Size, 5);

    // Has to exist before PlayerData::Instance is used below.
    const FreshProfile player;
    PlayerData::Instance->UnlockCharacterCardPiece({Elf, C::Treant}, 1);
    PlayerData::Instance->UnlockTalentTreeForSoldier(Elf, C::Treant, {0, 1, 0});
    // The zeros passed here are ignored because of the false. The profile has only the middle
    // branch at 1, so the size is 3 + 1.
    EXPECT_EQ(DesignHelper::GetDesignSoldierData(Elf, C::TreantMinion, 1, 1, 0, 0, 0, false, -1).Size, 4);
}

TEST(SoldierData, CardUpgradesAddUp) {
    struct Case {
        const char* name;
        SOLDIER_RACE race;
        C unit;
        int cardLevel, playerLevel;
        CharacterCardUpgradeData expected;
    };
    // Fields that aren't named stay at their defaults, meaning that nothing is added. Upgrades sum
    // up the steps above level 1: the swordman gets 28 hit points from 4 steps at level 5 and 84
    // from 12 steps at level 13, where the level is capped. The gunner keeps level 12 although
    // nothing is added for it. A titan goes by the player's level and not by its card's, with -1
    // counted as level 1, and a minion stays at level 1 whatever is passed.
    const Case cases[] = {
        {"level 1", Human, C::Swordman, 1, -1, {.Level = 1}},
        {"level 5", Human, C::Swordman, 5, -1, {.Level = 5, .AddHitPoint = 28, .AddDamage = 16}},
        {"above the highest", Human, C::Swordman, 20, -1, {.Level = 13, .AddHitPoint = 84, .AddDamage = 48}},
        {"beyond the table", Human, C::Gunner, 12, -1, {.Level = 12}},
        {"level 0", Human, C::Gunner, 0, -1, {.Level = 0}},
        {"cannon ball",
         Spell,
         C::CannonBall,
         3,
         -1,
         {.Level = 3, .AddDamage = 64, .AddAreaDamage = 64, .AddDamagePerSecond = 2}},
        {"freeze", Spell, C::FrozenField, 3, -1, {.Level = 3, .ReduceAtkSpeed = -16}},
        {"titan", Titan, C::Thornbark, 9, 4, {.Level = 4, .AddHitPoint = 720, .AddDamage = 54}},
        {"titan of nobody", Titan, C::Thornbark, 9, -1, {.Level = 1}},
        {"titan beyond the levels", Titan, C::Thornbark, 1, 14, {.Level = 14}},
        {"minion", Elf, C::TreantMinion, 9, 4, {.Level = 1}},
    };
    for (const Case& c : cases)
        EXPECT_EQ(DesignHelper::GetDesignSoldierCardUpgradeDataAtLevel({c.race, c.unit}, c.cardLevel, c.playerLevel),
                  c.expected)
            << c.name;
    // This is the step of level 4 alone. The titan above has 720 at the same level because the
    // steps of levels 2, 3 and 4 are summed, 240 each on average.
    EXPECT_EQ(DesignHelper::GetDesignCertainRaceTitanCardUpgradeDataAtLevel(4).AddHitPoint, 240);
    EXPECT_EQ(DesignHelper::GetDesignCertainRaceTitanCardUpgradeDataAtLevel(-3),
              (CharacterCardUpgradeData{.Level = 1}));
}

TEST(SoldierData, StunsLeaveSomeAlone) {
    // The matcher checks the order too, so reordering the list in the tables fails here.
    EXPECT_THAT(DesignHelper::GetDesignSoldiersNotAffectBeastStunEffect(1),
                ElementsAre(C::Beast, C::Treant, C::Centaurus, C::Necromancer, C::Giant, C::BallistaTower, C::Bazooka));
    // Names are split at semicolons and matched without regard to case or surrounding spaces.
    // Empty and unknown parts are dropped, but a name given twice stays twice.
    EXPECT_THAT(DesignHelper::GetSoldierClassesFromList("Axe;;nobody; AXE "), ElementsAre(C::Axe, C::Axe));
}

TEST(Structures, CastleAndWall) {
    const Ser_Pillar castle = DesignHelper::GetDesignPillarMain(7, 12), wall = DesignHelper::GetDesignPillarWall(2, 2);
    EXPECT_EQ(castle.MaxHp, 1700);
    EXPECT_EQ(castle.Range, 3.85f);
    // The base gains 310 hit points for each level above the first: 11 * 310 = 3410 at level 12.
    // Level 40 stops at 12 steps, which makes 3720.
    EXPECT_EQ(castle.AddMainBaseHp, 3410);
    EXPECT_EQ(DesignHelper::GetDesignPillarMain(0, 40).AddMainBaseHp, 3720) << "all that the table has";
    EXPECT_EQ(wall.TowerHP, 1300);
    EXPECT_EQ(wall.AddMainTowerHp, 162);
    EXPECT_EQ(wall.TownerUpgradePointReward, 50);
    EXPECT_EQ(DesignHelper::GetDesignOverall(2).MaxStamina, 10);
    EXPECT_EQ(DesignHelper::GetDesignOverall(5).MaxStamina, 8);
    EXPECT_EQ(DesignHelper::GetDesignOverall(5).StaminaOneRound, 1.8f);
    EXPECT_EQ(DesignHelper::GetTitanTimeBeginSpawn(), 100);
    EXPECT_EQ(DesignHelper::GetDesignUpgradePointPerSoul().max, 10);
}

}  // namespace

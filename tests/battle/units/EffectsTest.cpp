// What units leave behind on others and on the ground.
#include <algorithm>

#include <gtest/gtest.h>

#include "Duel.h"

using enum BUFF_EFFECT_TYPE;

// The first shot finds the target free, so it roots without taking any health. Damage from the hit
// itself is expected from the second druid, whose shot meets a target already rooted.
TEST(Druid, RootsAndBurnsAndOnlyARootedUnitFeelsTheHit) {
    Duel duel;
    const ServerSoldier& target = duel.PlaceDummy(2);
    const ServerSoldier& druid = duel.Place(Side::Left, SOLDIER_CLASS::Druid, 0);
    // RunUntil tests before it steps, so the battle stands still at the first tick on which the
    // roots are seen, and the zero loss is checked at that very moment.
    ASSERT_TRUE(duel.RunUntil([&] { return target.IsHaveBuff(DEBUFF_STUNNING); }));
    EXPECT_EQ(Duel::Lost(target), 0);
    duel.Place(Side::Left, SOLDIER_CLASS::Druid, 0, 0.2f);  // its shot lands while the first one's roots hold
    // Health is counted in whole points, so the burn per second is cut to an int before it is
    // compared with the losses.
    const int burn = static_cast<int>(druid.Design_Data.Reduce_Damage_Per_Second);
    std::vector<int> hits;
    for (const Duel::Hit& hit : duel.WatchHits(target, 1.4f)) hits.push_back(hit.damage);
    // The order matters as much as the sums: two burns from the first shot, the second druid's
    // hit, then a further burn. A burn and a hit falling on the same tick would show up as one
    // larger number.
    EXPECT_EQ(hits, (std::vector{burn, burn, druid.Damage, burn}));
}

TEST(Shaman, WeakensAllAroundItsTarget) {
    Duel duel;
    const ServerSoldier& target = duel.PlaceDummy(2);
    const ServerSoldier& beside = duel.PlaceDummy(2.4f);
    const ServerSoldier& away = duel.PlaceDummy(4);
    // Read before the shaman comes, because the weakening changes the Damage field itself.
    const int damage = beside.Damage;
    duel.Place(Side::Left, SOLDIER_CLASS::Shaman, 0);
    ASSERT_TRUE(duel.RunUntil([&] { return Duel::Lost(target) > 0; }));
    // The dummy at 2.4 is 0.4 from the target and is weakened with it; the one at 4 is 2 away and
    // keeps its full damage. The half is an integer division, so 25 would become 12.
    EXPECT_EQ(target.Damage, damage / 2);
    EXPECT_EQ(beside.Damage, damage / 2);
    EXPECT_EQ(away.Damage, damage);
}

TEST(Shaman, CannotWeakenWhatAVoidHasMarked) {
    Duel duel;
    ServerSoldier& target = duel.PlaceDummy(2);
    duel.Place(Side::Left, SOLDIER_CLASS::Void, 0);
    // The void's mark is itself a DEBUFF_ATTACK_DOWN. The shaman is placed after it has been seen,
    // so the order of the two effects is certain.
    ASSERT_TRUE(duel.RunUntil([&] { return target.IsHaveBuff(DEBUFF_ATTACK_DOWN); }));
    duel.Place(Side::Left, SOLDIER_CLASS::Shaman, 0);
    // A refused effect gives no event to wait for, so a fixed time is run instead.
    duel.RunFor(1.5f);
    // MinDamage of the unit's own record is the unweakened value: neither the mark nor the shaman
    // may have lowered Damage.
    EXPECT_EQ(target.Damage, target.Design_Data.MinDamage);
}

// All three stand within 0.7 of the beast and close together, so what separates them is their kind
// and not their distance.
TEST(Beast, StunsAllButTheStrong) {
    Duel duel;
    const ServerSoldier& soldier = duel.PlaceDummy(0.5f);
    const ServerSoldier& giant = duel.PlaceDummy(0.6f, 0, SOLDIER_CLASS::Giant);
    const ServerSoldier& titan = duel.PlaceDummy(0.7f, 0, SOLDIER_CLASS::Thornbark);
    duel.Place(Side::Left, SOLDIER_CLASS::Beast, 0);
    ASSERT_TRUE(duel.RunUntil([&] { return Duel::Lost(soldier) > 0; }));
    EXPECT_TRUE(soldier.IsHaveBuff(DEBUFF_BEAST_STUNNING));
    EXPECT_FALSE(giant.IsHaveBuff(DEBUFF_BEAST_STUNNING));
    EXPECT_FALSE(titan.IsHaveBuff(DEBUFF_BEAST_STUNNING));
}

// The prism is the one that travels: it starts at 0 and must end within 0.15 of the unit at 2.5,
// which has no speed of its own.
TEST(Prism, HooksAUnitOutOfReachAndStunsAllAroundTheLanding) {
    Duel duel;
    const ServerSoldier& hooked = duel.PlaceDummy(2.5f);
    const ServerSoldier& beside = duel.PlaceDummy(3.3f);
    const ServerSoldier& prism = duel.Place(Side::Left, SOLDIER_CLASS::Prism, 0);
    ASSERT_TRUE(duel.RunUntil([&] { return Duel::Lost(hooked) > 0; }, 4));
    EXPECT_NEAR(prism.GetPosition().x, 2.5f, 0.15f);
    // The hooked unit pays twice, while the one 0.8 further on is struck once and stunned by the
    // landing.
    EXPECT_EQ(Duel::Lost(hooked), 2 * prism.Damage);
    EXPECT_EQ(Duel::Lost(beside), prism.Damage);
    EXPECT_TRUE(beside.IsHaveBuff(DEBUFF_TITAN_STUNNING));
}

TEST(Dragon, ItsLightningJumpsOnAndGrowsWeaker) {
    Duel duel;
    std::vector<const ServerSoldier*> row;
    // Seven dummies 0.2 apart, from 2 to 3.2, so that the next victim is close to the last one.
    for (int i = 0; i < 7; ++i) row.push_back(&duel.PlaceDummy(2 + 0.2f * static_cast<float>(i)));
    const ServerSoldier& dragon = duel.Place(Side::Left, SOLDIER_CLASS::Dragon, 0);
    ASSERT_TRUE(duel.RunUntil([&] { return Duel::Lost(*row[0]) > 0; }));
    // Gives the lightning time to jump along the row. It has to stay shorter than the pause before
    // the dragon's next strike, or the first dummy would have lost more than one Damage.
    duel.RunFor(1);
    EXPECT_EQ(Duel::Lost(*row[0]), dragon.Damage);
    EXPECT_EQ(Duel::Lost(*row[1]), dragon.Damage / 2);
    // Multiplied before it is divided: with integers 3 / 10 alone would be 0, whereas a Damage of
    // 25 gives 75 / 10 = 7.
    for (int i = 2; i < 5; ++i) EXPECT_EQ(Duel::Lost(*row[static_cast<size_t>(i)]), dragon.Damage * 3 / 10) << i;
}

TEST(Dragon, WhoDiesOfASparkWasNotKilledByHisOwnSide) {
    Duel duel;
    duel.PlaceDummy(2);
    ServerSoldier& beside = duel.PlaceDummy(2.2f);
    // One point of health is left, so that the weakened spark is enough to kill, while the
    // dragon's aim goes to the nearer dummy at 2.
    beside.SetCurrentHp(1);
    int ownKills = 0;
    // Set before the dragon is placed, so no report is missed. It counts kill reports whose
    // argument 0 is the client of the victim's own side; the comparison adds 1 or 0.
    duel.battle.peer.onCommand = [&](int32_t, const Command& command) {
        ownKills += command.CommandID == COMMAND_ID::CLIENT_STATISTICS_KILL_SOLDIER && command.Is(0, beside.ClientID);
    };
    duel.Place(Side::Left, SOLDIER_CLASS::Dragon, 0);
    ASSERT_TRUE(duel.RunUntil([&] { return beside.IBattleObjectIsDead(); }));
    // A report might follow the death by some ticks, so the battle runs on a little before the
    // count is checked.
    duel.RunFor(0.2f);
    EXPECT_EQ(ownKills, 0);
}

// The dummy at 1.2 draws the attack, and the pair at besideX shows what the fire does to somebody
// on the ground and to a flyer at the same spot.
TEST(Units, FiresBurnWhoStandsInThemAndGoOutWithTheirOwner) {
    struct Case {
        SOLDIER_CLASS kind;
        float besideX;  // out of the blast, in the fire
    };
    using enum SOLDIER_CLASS;
    for (const Case& c : {Case{BombShip, 2.2f}, Case{Helicopter, 2.2f}, Case{Core, 1.6f}, Case{Bandit, 0.6f}}) {
        Duel duel;
        const ServerSoldier& beside = duel.PlaceDummy(c.besideX);
        const ServerSoldier& flying = duel.PlaceFlyingDummy(c.besideX);
        duel.PlaceDummy(1.2f);
        ServerSoldier& owner = duel.Place(Side::Left, c.kind, 0);
        // WatchHits records a tick with a loss as one entry, so this asks for at least five
        // separate burns in five seconds and not for one big blow.
        EXPECT_GE(duel.WatchHits(beside, 5).size(), 5u) << NameOf(c.kind);
        // Fire does not touch flyers, hence 0 for three of the kinds; the bandit's one Damage
        // comes from its landing.
        EXPECT_EQ(Duel::Lost(flying), c.kind == Bandit ? owner.Damage : 0) << NameOf(c.kind);  // its landing hits all
        owner.SetDeath();
        // WatchHits starts from the loss reached so far, so earlier burns do not count; an empty
        // list means that the fire went out along with its owner.
        EXPECT_TRUE(duel.WatchHits(beside, 1).empty()) << NameOf(c.kind);
    }
}

TEST(Bandit, NobodyAimsAtItUntilItHasLanded) {
    Duel duel;
    // A real gladiator and not a dummy, since a dummy never hits and the bandit's unhurt state
    // would then prove nothing.
    ServerSoldier& enemy = duel.Place(Side::Right, SOLDIER_CLASS::Gladiator, 0.6f);
    const ServerSoldier& bandit = duel.Place(Side::Left, SOLDIER_CLASS::Bandit, 0);
    duel.RunFor(1.3f);
    EXPECT_EQ(Duel::Lost(bandit), 0);
    // Now 1.45 seconds after its arrival: the bandit comes down between the two checks, and its
    // landing stuns the gladiator.
    duel.RunFor(0.15f);
    EXPECT_TRUE(enemy.IsHaveBuff(DEBUFF_TITAN_STUNNING));
    // The stun has to wear off first, so the gladiator gets up to five seconds to strike.
    EXPECT_TRUE(duel.RunUntil([&] { return Duel::Lost(bandit) > 0; }, 5));
}

TEST(Centaurus, MakesItsWholeSideFasterForAWhile) {
    Duel duel;
    const ServerSoldier& ally = duel.Place(Side::Left, SOLDIER_CLASS::Gunner, -3);
    const float speed = ally.Speed;
    const ServerSoldier& centaur = duel.Place(Side::Left, SOLDIER_CLASS::Centaurus, -2);
    // No Step lies between placing the centaur and this check: the speed-up takes hold on arrival,
    // also for an ally one unit behind it.
    EXPECT_GT(ally.Speed, speed);
    duel.RunFor(centaur.Design_Data.Duration + 0.1f);
    // An exact comparison of floats: the old speed must come back to the last bit, so a small
    // rounding error left by undoing the bonus would fail here.
    EXPECT_EQ(ally.Speed, speed);
}

TEST(BombBat, ItsDeathIsAnExplosionThatSlowsDown) {
    using enum SOLDIER_CLASS;
    for (const SOLDIER_CLASS kind : {BombBat, BombShipMinion}) {
        Duel duel;
        const ServerSoldier& enemy = duel.PlaceDummy(0.3f);
        ServerSoldier& bat = duel.Place(Side::Left, kind, 0);
        // The first deadly blow starts the burst instead of killing; the second must not cut it
        // short, so the bat still lives right after both.
        bat.Injure(1000, {});
        bat.Injure(1000, {});
        EXPECT_FALSE(bat.IBattleObjectIsDead()) << NameOf(kind);
        // Long enough for the burst to finish: by now the bat is dead, and the enemy at 0.3 has
        // been struck once and slowed.
        duel.RunFor(0.4f);
        EXPECT_TRUE(bat.IBattleObjectIsDead()) << NameOf(kind);
        EXPECT_EQ(Duel::Lost(enemy), bat.Damage) << NameOf(kind);
        EXPECT_TRUE(enemy.IsHaveBuff(DEBUFF_SLOW)) << NameOf(kind);
    }
}

// It would count as somebody's kill.
TEST(BombBat, NobodyHurtsItWhileItBursts) {
    Duel duel;
    const ServerSoldier& enemy = duel.PlaceDummy(0.3f);
    ServerSoldier& bat = duel.Place(Side::Left, SOLDIER_CLASS::BombBat, 0);
    // The blast takes effect before the bat is marked dead. The test stops in that gap, and the
    // next assertion makes sure it is really there.
    ASSERT_TRUE(duel.RunUntil([&] { return Duel::Lost(enemy) > 0; }));
    ASSERT_FALSE(bat.IBattleObjectIsDead());
    bat.Injure(1000, enemy.AsAttacker());
    EXPECT_EQ(Duel::Lost(bat), 0);
}

TEST(BombBat, AFlockSpreadsOverTheEnemy) {
    Duel duel;
    const ServerSoldier* const enemies[] = {&duel.PlaceDummy(2), &duel.PlaceDummy(2.4f, 0.4f),
                                            &duel.PlaceDummy(2.4f, -0.4f)};
    ServerTeamSoldier& flock = duel.battle.Place(Side::Left, SOLDIER_CLASS::BombBat, {0.5f, 0});
    // As many bats as enemies: only then can everybody be the target of exactly one bat.
    ASSERT_EQ(flock.Soldiers.size(), std::size(enemies));
    std::vector<const IServerBattleObject*> targets;
    // The result is not looked at. The list is cleared on every tick, so it holds the choices of a
    // single moment; if three bats never had a target together, the counts below fail.
    duel.RunUntil(
        [&] {
            targets.clear();
            for (const ServerSoldier* bat : flock.Soldiers)
                if (bat->GetEnemyTarget() != nullptr) targets.push_back(bat->GetEnemyTarget());
            return targets.size() == std::size(enemies);
        },
        3);
    for (const ServerSoldier* enemy : enemies) EXPECT_EQ(std::count(targets.begin(), targets.end(), enemy), 1);
}

// Also when somebody who strikes many at once kills it.
TEST(BombShip, ItsBatsComeWhenItFalls) {
    Duel duel;
    const ServerSoldier& enemy = duel.PlaceDummy(0.8f);
    ServerSoldier& ship = duel.Place(Side::Left, SOLDIER_CLASS::BombShip, 0);
    duel.RunFor(1);
    // With one point left, the blow with which the enemy titan lands is bound to kill the ship.
    // That blow falls during Place, so the death is asserted without a Step.
    ship.SetCurrentHp(1);
    duel.Place(Side::Right, SOLDIER_CLASS::Frostmaw, 0.3f);
    ASSERT_TRUE(ship.IBattleObjectIsDead());
    duel.RunFor(0.1f);
    // The newest squad is at the back, and the assertion on its class makes sure that it is the
    // bats.
    const ServerTeamSoldier& flock = *duel.battle.Kingdom(Side::Left).AllTeams().back();
    ASSERT_EQ(flock.TeamClass, SOLDIER_CLASS::BombShipMinion);
    EXPECT_EQ(flock.TotalSoldierInTeam, ship.Design_Data.SubSize);
    // The ship may already have hurt the enemy during its first second, so the bats' hit is
    // measured from the loss at this point.
    const int lost = Duel::Lost(enemy), damage = flock.Soldiers[0]->Damage;
    EXPECT_TRUE(duel.RunUntil([&] { return Duel::Lost(enemy) >= lost + damage; }, 5));
}

// A deadly blow starts a fall that lasts more than 0.4 and at most 0.5 seconds; the rider counts
// as alive until it ends.
TEST(WingsRider, FallsBeforeItDies) {
    Duel duel;
    ServerSoldier& rider = duel.Place(Side::Left, SOLDIER_CLASS::WingsRider, 0);
    rider.Injure(1000, {});
    duel.RunFor(0.4f);
    EXPECT_FALSE(rider.IBattleObjectIsDead());
    duel.RunFor(0.1f);
    EXPECT_TRUE(rider.IBattleObjectIsDead());
}

TEST(WingsRider, HealedInItsFallItFightsOnOnFoot) {
    Duel duel;
    const ServerSoldier& enemy = duel.PlaceDummy(2);
    ServerSoldier& rider = duel.Place(Side::Left, SOLDIER_CLASS::WingsRider, 0);
    rider.Injure(1000, {});
    // Healing has to come while the rider is still falling; here no time passes between the blow
    // and the cure.
    rider.AddHp(10);
    EXPECT_TRUE(duel.RunUntil([&] { return Duel::Lost(enemy) > 0; }, 5));
    // On foot there is no second fall: the same blow now kills at once, without a Step.
    rider.Injure(1000, {});
    EXPECT_TRUE(rider.IBattleObjectIsDead());
}

TEST(WingsRider, OnFootItIsFreeOfWhatHeldItAndOneOfTheHorde) {
    Duel duel;
    ServerSoldier& rider = duel.Place(Side::Left, SOLDIER_CLASS::WingsRider, 0);
    const ServerSoldier& horde = duel.Place(Side::Left, SOLDIER_CLASS::Horde, 0);
    const int damage = rider.Damage;
    // Both effects would last 60 seconds and no time passes here, so if they are gone it is the
    // change to fighting on foot that removed them.
    rider.AddBuff({DEBUFF_STUNNING, 60}, {});
    rider.AddBuff({.Buff_Type = DEBUFF_ATTACK_DOWN, .Duration = 60, .AttackBonusPercent = -50}, {});
    ASSERT_LT(rider.Damage, damage);
    rider.Injure(1000, {});
    rider.AddHp(10);
    EXPECT_EQ(rider.Damage, damage);
    EXPECT_FALSE(rider.IsHaveBuff(DEBUFF_STUNNING));
    // The upgrade hands out new numbers by kind. Equal health afterwards shows that the rider now
    // gets those of the Horde and no longer its own.
    duel.battle.Kingdom(Side::Left).Upgrade();
    EXPECT_EQ(rider.GetMaxHp(), horde.GetMaxHp());
}

TEST(Summoners, CallUpMinionsAgainAndAgain) {
    using enum SOLDIER_CLASS;
    struct Case {
        SOLDIER_CLASS kind, minion;
        float x;
    };
    // The treant goes for buildings and so starts further ahead, at 3; the necromancer starts at
    // 0, close to the dummy.
    for (const Case& c : {Case{Treant, TreantMinion, 3}, Case{Necromancer, NecromancerMinion, 0}}) {
        Duel duel;
        duel.PlaceDummy(0.8f);
        const ServerSoldier& summoner = duel.Place(Side::Left, c.kind, c.x, 0.5f);
        int squads = 0;
        duel.battle.peer.onCommand = [&](int32_t, const Command& command) {
            // Argument 4 of the deploy command is the class of the squad, so the summoner's own
            // arrival is not counted.
            if (command.CommandID == COMMAND_ID::CLIENT_SET_TEAM_START_DEPLOY)
                squads += command.Enum<SOLDIER_CLASS>(4) == c.minion;
        };
        // Three cooldowns and four seconds to spare: a Cooldown of 5 would give 19 seconds. The
        // bounds of 2 and 4 leave room for the time until the first call, yet catch a summoner
        // that calls once or without pause.
        duel.RunFor(3 * summoner.Design_Data.Cooldown + 4);
        EXPECT_GE(squads, 2) << NameOf(c.kind);
        EXPECT_LE(squads, 4) << NameOf(c.kind);
    }
}

TEST(Summoners, ALevelUpDoesNotChangeTheirPace) {
    Duel duel;
    duel.PlaceDummy(0.8f);
    ServerSoldier& necromancer = duel.Place(Side::Left, SOLDIER_CLASS::Necromancer, 0);
    const float cooldown = necromancer.Design_Data.Cooldown;
    Ser_Soldier slower = necromancer.Design_Data;
    slower.Cooldown = 1000;
    // The new record differs in nothing but a Cooldown of 1000. If the upgrade took it over, no
    // minions could appear within the old cooldown plus four seconds.
    necromancer.Upgrade(slower);
    EXPECT_TRUE(duel.RunUntil([&] { return duel.battle.Kingdom(Side::Left).TeamSoldiers.size() > 1; }, cooldown + 4));
}

TEST(Titans, LandWithABlowThatStuns) {
    Duel duel;
    const ServerSoldier& near = duel.PlaceDummy(0.6f);
    const ServerSoldier& flying = duel.PlaceFlyingDummy(-0.6f);
    const ServerSoldier& away = duel.PlaceDummy(2);
    const ServerSoldier& titan = duel.Place(Side::Left, SOLDIER_CLASS::Frostmaw, 0);
    // Checked with no Step after Place: the landing strikes and stuns on arrival, all around and
    // in the air too, but not as far as 2.
    for (const ServerSoldier* enemy : {&near, &flying}) {
        EXPECT_EQ(Duel::Lost(*enemy), titan.Damage);
        EXPECT_TRUE(enemy->IsHaveBuff(DEBUFF_TITAN_STUNNING));
    }
    EXPECT_EQ(Duel::Lost(away), 0);
    // Its hits reach those around the target, but only of the target's type.
    ASSERT_TRUE(duel.RunUntil([&] { return Duel::Lost(near) > titan.Damage; }));
    EXPECT_EQ(Duel::Lost(flying), titan.Damage);
}

TEST(Effects, SummoningNeitherCostsNorEarnsStamina) {
    for (const SOLDIER_CLASS summoner : {SOLDIER_CLASS::Necromancer, SOLDIER_CLASS::Treant}) {
        Duel duel;
        ServerKingdom& kingdom = duel.battle.Kingdom(Side::Right);
        kingdom.EquippedKinds[0] = {RaceOf(summoner), summoner, {}, {1, 1, 1}};
        // Without this stamina would refill over the 20 seconds, and a cost or a gain could be
        // hidden by it.
        kingdom.StaminaManager.StopRunning();
        kingdom.StaminaManager.SetCurrentStamina(2);
        duel.battle.Place(Side::Right, summoner, {4, 0.5f}, 3);
        duel.RunFor(20);
        // Makes sure that minions did come; without them the unchanged stamina would say nothing.
        EXPECT_GT(kingdom.TeamCount, 3) << NameOf(summoner);
        EXPECT_EQ(kingdom.StaminaManager.GetCurrentStamina(), 2) << NameOf(summoner);
    }
}

TEST(Effects, WhoDiesOnArrivalStaysDead) {
    // Bats burst first, and riders fall.
    for (const SOLDIER_CLASS kind :
         {SOLDIER_CLASS::Giant, SOLDIER_CLASS::Swordman, SOLDIER_CLASS::BombBat, SOLDIER_CLASS::WingsRider}) {
        Duel duel;
        // Spawned by command and not through Place, so that the squad is still arriving and its
        // first soldier can be killed before the deployment is complete.
        duel.battle.Match().UseSpawnCommand("1", RaceOf(kind), kind, 1, 1, {-2, 0});
        ServerTeamSoldier& squad = *duel.battle.Kingdom(Side::Left).TeamSoldiers.back();
        ServerSoldier& first = *squad.Soldiers.front();
        first.Injure(100'000, {});
        // Completing the deployment sets the squad going; it must not bring back the soldier that
        // has died in the meantime.
        duel.battle.peer.network.ExecuteInput(COMMAND_ID::DEPLOY_COMPLETE, {"1", squad.TeamID});
        duel.RunFor(1);
        EXPECT_TRUE(first.IBattleObjectIsDead()) << NameOf(kind);
        // A squad of one dies with its soldier, whereas a larger one marches on with the rest.
        EXPECT_EQ(squad.State(), squad.TotalSoldierInTeam == 1 ? TEAM_STATE::DEATH : TEAM_STATE::MARCHING);
    }
}

TEST(Effects, AWingedRiderIsWorthHisPointsOnce) {
    Duel duel;
    duel.RunFor(1);
    const UpgradeObject& points = duel.battle.Kingdom(Side::Right).UpgradeManager;
    const int before = points.CurrentPointUpgrade;
    int worth = 0;
    // The blow is dealt twice over in effect, as a fall and then as a death, but the reward may be
    // paid once. The sum covers the whole squad, however many riders it has.
    for (ServerSoldier* rider : duel.battle.Place(Side::Left, SOLDIER_CLASS::WingsRider, {-2, 0}).Soldiers) {
        worth += rider->Design_Data.UpgradePointReward;
        rider->Injure(100'000, {});
    }
    // Well beyond the fall of half a second, so that a second payment at the real death would be
    // seen.
    duel.RunFor(2);
    EXPECT_EQ(points.CurrentPointUpgrade - before, worth);
}

TEST(Effects, BurstingBatsCanBeHeldAndOnlyMinionsSearchAgain) {
    for (const SOLDIER_CLASS kind : {SOLDIER_CLASS::BombBat, SOLDIER_CLASS::BombShipMinion}) {
        Duel duel;
        ServerSoldier& bat = duel.Place(Side::Left, kind, 0);
        bat.GetTeamSoldier().SetFightState(false);
        bat.Injure(100'000, {});
        bat.AddBuff({BUFF_EFFECT_TYPE::DEBUFF_BEAST_STUNNING, 3}, {});
        // A free bat is done bursting within 0.4 seconds. This one is stunned for 3, so at 2.5 it
        // must still be in the middle of its attack.
        duel.RunFor(2.5f);
        EXPECT_EQ(bat.State(), SOLDIER_STATE::ATTACK) << NameOf(kind);
        bat.OnLoseEnemyTarget();
        // Losing the target in the middle of the burst sends the minion back to searching, while
        // the ordinary bat carries on.
        EXPECT_EQ(bat.State(), kind == SOLDIER_CLASS::BombBat ? SOLDIER_STATE::ATTACK : SOLDIER_STATE::FIND);
    }
}

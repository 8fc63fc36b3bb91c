// Whom a unit hits, and how hard.
#include <gtest/gtest.h>

#include "Duel.h"
#include "battle/units/BallistaTower.h"
#include "design/DesignHelper.h"

// Five units in fixed places, so that one round shows the shape of an attack: single, in front,
// all around, or in the air too. The zeros count as much as the ones, for all losses are compared
// exactly.
TEST(Units, OneRoundReaches) {
    struct Case {
        SOLDIER_CLASS kind;
        int target, beside, behind, flying;  // times the unit's damage
    };
    using enum SOLDIER_CLASS;
    const Case cases[] = {
        {Swordman, 1, 0, 0, 0},
        {Lancer, 1, 0, 0, 0},
        {Gladiator, 1, 0, 0, 0},
        {Skeleton, 1, 0, 0, 0},
        {NecromancerMinion, 1, 0, 0, 0},
        {Necromancer, 1, 0, 0, 0},
        {Void, 1, 0, 0, 0},
        {Prism, 1, 0, 0, 0},
        {Centaurus, 1, 1, 0, 0},  // all in front of it
        {Axe, 1, 1, 1, 0},        // all around on the ground
        {Beast, 2, 1, 1, 0},      // the target is one of those around it
        {BombBat, 1, 1, 1, 1},    // it explodes
        {BombShipMinion, 1, 1, 1, 1},
    };
    for (const Case& c : cases) {
        Duel duel;
        // At 0.4 this is the nearest of the four, which makes it the one the unit picks; the
        // others are there to be hit or spared.
        const ServerSoldier& target = duel.PlaceDummy(0.4f);
        const ServerSoldier& beside = duel.PlaceDummy(0.5f, 0.15f);
        const ServerSoldier& behind = duel.PlaceDummy(-0.5f);
        const ServerSoldier& flying = duel.PlaceFlyingDummy(0.55f);
        const ServerSoldier& unit = duel.Place(Side::Left, c.kind, 0);
        // Stops at the first tick with a loss, before a second round could double the numbers.
        ASSERT_TRUE(duel.RunUntil([&] { return Duel::Lost(target) > 0; })) << NameOf(c.kind);
        // The beast is measured by DamageArea, as its blow takes effect around it; its target
        // loses that twice.
        const int damage = c.kind == Beast ? unit.DamageArea : unit.Damage;
        EXPECT_EQ(Duel::Lost(target), c.target * damage) << NameOf(c.kind);
        EXPECT_EQ(Duel::Lost(beside), c.beside * damage) << NameOf(c.kind);
        EXPECT_EQ(Duel::Lost(behind), c.behind * damage) << NameOf(c.kind);
        EXPECT_EQ(Duel::Lost(flying), c.flying * damage) << NameOf(c.kind);
    }
}

TEST(Units, SomeOnlyWantBuildings) {
    using enum SOLDIER_CLASS;
    for (const SOLDIER_CLASS kind : {Giant, Rider, Treant, TreantMinion, Grove, Balloon}) {
        Duel duel;
        const ServerSoldier& inTheWay = duel.PlaceDummy(3);
        // It starts 0.3 from the dummy in x and 0.5 in y, near enough to be tempted, and has to
        // reach the wall without ever having hurt it.
        duel.Place(Side::Left, kind, 2.7f, 0.5f);
        EXPECT_TRUE(duel.RunUntil([&] { return Duel::Lost(duel.EnemyWall()) > 0; })) << NameOf(kind);
        EXPECT_EQ(Duel::Lost(inTheWay), 0) << NameOf(kind);
    }
}

TEST(Units, AShotAtAGroupReaches) {
    struct Case {
        SOLDIER_CLASS kind;
        int target, beside;
    };
    using enum SOLDIER_CLASS;
    const Case cases[] = {{Gunner, 1, 0},   {Angel, 1, 0},    {Horde, 1, 0},  {WingsRider, 1, 0},
                          {Huntress, 1, 0}, {Spearman, 1, 0}, {Priest, 1, 1}, {Bazooka, 1, 1}};
    for (const Case& c : cases) {
        Duel duel;
        const ServerSoldier& target = duel.PlaceDummy(1.8f);
        // About 0.36 from the target, which is within the spread of the priest's light and the
        // bazooka's rocket; a shot at one unit leaves it alone.
        const ServerSoldier& beside = duel.PlaceDummy(2.1f, 0.2f);
        const ServerSoldier& unit = duel.Place(Side::Left, c.kind, 0);
        ASSERT_TRUE(duel.RunUntil([&] { return Duel::Lost(target) > 0; })) << NameOf(c.kind);
        EXPECT_EQ(Duel::Lost(target), c.target * unit.Damage) << NameOf(c.kind);
        EXPECT_EQ(Duel::Lost(beside), c.beside * unit.Damage) << NameOf(c.kind);
    }
}

TEST(Units, ShootersAtAWallNoticeWhoComesNear) {
    using enum SOLDIER_CLASS;
    for (const SOLDIER_CLASS kind :
         {Gunner, Angel, Horde, WingsRider, Priest, Huntress, Fletcher, Dragon, Druid, Shaman}) {
        Duel duel;
        duel.Place(Side::Left, kind, 2.5f, 0.5f);
        ASSERT_TRUE(duel.RunUntil([&] { return Duel::Lost(duel.EnemyWall()) > 0; })) << NameOf(kind);
        // The visitor appears after the wall has been hit, so the unit already has a target and
        // must drop it for the newcomer within six seconds.
        const ServerSoldier& visitor = duel.PlaceDummy(3, 0.5f);
        EXPECT_TRUE(duel.RunUntil([&] { return Duel::Lost(visitor) > 0; }, 6)) << NameOf(kind);
    }
}

// Around the fences, whether their wall stands or not.
TEST(Units, FromEveryCornerTheyReachABuilding) {
    using enum SOLDIER_CLASS;
    // Six kinds, two sides, five corners and a wall up or down make 120 battles, each fresh, so no
    // damage carries over.
    for (const SOLDIER_CLASS kind : {Gladiator, Huntress, Core, Prism, Treant, Balloon})
        for (const Side side : {Side::Left, Side::Right})
            for (const Vec2 corner : {Vec2{-6.9f, 2.2f}, {-6.9f, -1.8f}, {-4.3f, 2.2f}, {3.4f, 2.2f}, {3.4f, -1.8f}})
                for (const bool wallStands : {true, false}) {
                    Duel duel;
                    const ServerKingdom& enemy = duel.battle.Kingdom(side == Side::Left ? Side::Right : Side::Left);
                    // The cannon still fires but does no harm, so that the walker is not shot down
                    // on its way.
                    enemy.Cannon->Damage = 0;
                    if (!wallStands) enemy.GetWallPillar().Injure(1'000'000, {});
                    // With its wall gone the kingdom's main building becomes the goal.
                    const ServerPillar& goal = wallStands ? enemy.GetWallPillar() : enemy.GetMainPillar();
                    // Corners are written for the left side and mirrored in x for the right: -6.9
                    // becomes 6.9, and y stays.
                    duel.Place(side, kind, side == Side::Left ? corner.x : -corner.x, corner.y);
                    // The loss so far is the starting point, so damage the goal already has is not
                    // taken for a hit.
                    const int lost = Duel::Lost(goal);
                    // Up to 90 seconds instead of the usual 20, because some corners lie a whole
                    // field away from the goal.
                    EXPECT_TRUE(duel.RunUntil([&] { return Duel::Lost(goal) > lost; }, 90))
                        << NameOf(kind) << " from " << corner.x << " " << corner.y << ", side " << int(side);
                }
}

TEST(Bowman, ItsArrowsFlyAMoment) {
    // Not a Duel, since that dismisses the wall archers and one of them is the subject here.
    HeadlessBattle battle({});
    battle.StartFight();
    const ServerSoldier& archer = *battle.Kingdom(Side::Right).TeamSoldiers[0]->Soldiers[0];
    std::optional<double> aimsSince;
    battle.peer.onCommand = [&](int32_t, const Command& command) {
        if (command.CommandID == COMMAND_ID::CLIENT_SET_SOILDER_ATTACK_STATE && command.Int(1) == archer.TeamID)
            aimsSince = aimsSince.value_or(battle.Seconds());
    };
    const ServerSoldier& enemy =
        *battle.Place(Side::Left, SOLDIER_CLASS::Giant, archer.GetPosition().xy() - Vec2{2, 1}).Soldiers[0];
    // With the cannon harmless, the giant's first loss has to come from an arrow.
    battle.Kingdom(Side::Right).Cannon->Damage = 0;
    while (battle.Seconds() < 60 && Duel::Lost(enemy) == 0) battle.Step();
    // The subtraction below reads the optional, which is undefined while it is empty, so the test
    // ends here if the archer never took aim.
    ASSERT_TRUE(aimsSince);
    // From taking aim to the loss: the moment of release, which the record gives in seconds, plus
    // 0.2 of flight. A release at 0.5 would mean a hit at about 0.7.
    EXPECT_NEAR(battle.Seconds() - *aimsSince, archer.Design_Data.AttackDealDamageFrameIndex + 0.2, 0.06);
}

TEST(Priest, ItsLightSpreadsAlsoWhereTheTargetHasDied) {
    Duel duel;
    ServerSoldier& target = duel.PlaceDummy(1.8f);
    const ServerSoldier& beside = duel.PlaceDummy(2.1f, 0.2f);
    const ServerSoldier& priest = duel.Place(Side::Left, SOLDIER_CLASS::Priest, 0);
    const float shot = priest.AttackSpeed + priest.Design_Data.AttackDealDamageFrameIndex;
    // Waits until just after the light has left the priest. Earlier the shot would never start
    // without its target, and later it would already have landed.
    ASSERT_TRUE(duel.RunUntil([&] { return priest.GetTimeToAttack() > shot + 0.02f; }));
    target.SetDeath();
    duel.RunFor(0.3f);
    // SetDeath takes no health, so a loss here would mean that the light struck the dead target.
    EXPECT_EQ(Duel::Lost(target), 0);
    EXPECT_EQ(Duel::Lost(beside), priest.Damage);
}

TEST(Core, ReachesOverAFenceWhoNeverComes) {
    Duel duel;
    // A dummy has no speed, so waiting for it to come round is no use: the core has to get at it
    // from its own side.
    const ServerSoldier& enemy = duel.PlaceDummy(-3.4f, 1.8f);
    duel.Place(Side::Left, SOLDIER_CLASS::Core, -5.2f, 0.5f);
    EXPECT_TRUE(duel.RunUntil([&] { return Duel::Lost(enemy) > 0; }));
}

TEST(Cavalry, ItsFirstHitAfterARideIsTheHardest) {
    Duel duel;
    const ServerSoldier& target = duel.PlaceDummy(2);
    const int damage = duel.Place(Side::Left, SOLDIER_CLASS::Cavalry, 0).Damage;
    const std::vector<Duel::Hit> hits = duel.WatchHits(target, 8);
    ASSERT_GE(hits.size(), 3u);
    // Half as much again, in integers: a Damage of 25 gives 75 / 2 = 37. The next two hits are
    // plain, so the bonus is spent at once.
    EXPECT_EQ(hits[0].damage, damage * 3 / 2);
    EXPECT_EQ(hits[1].damage, damage);
    EXPECT_EQ(hits[2].damage, damage);
}

TEST(Balloon, ItsBombsAlsoHitWhoStandsAtTheBuilding) {
    Duel duel;
    const Vec2 wall = duel.EnemyWall().Position.xy();
    // The balloon goes for buildings alone, so what the guard loses, 0.3 in front of the wall,
    // comes from the bomb meant for the wall.
    const ServerSoldier& guard = duel.PlaceDummy(wall.x - 0.3f, wall.y);
    const ServerSoldier& balloon = duel.Place(Side::Left, SOLDIER_CLASS::Balloon, wall.x - 1.5f, wall.y);
    ASSERT_TRUE(duel.RunUntil([&] { return Duel::Lost(duel.EnemyWall()) > 0; }));
    EXPECT_EQ(Duel::Lost(guard), balloon.Damage);
}

TEST(Bandit, SwingsAtAllBeforeItOnceItHasLanded) {
    Duel duel;
    const ServerSoldier& target = duel.PlaceDummy(0.4f);
    const ServerSoldier& beside = duel.PlaceDummy(0.5f, 0.1f);
    const ServerSoldier& bandit = duel.Place(Side::Left, SOLDIER_CLASS::Bandit, 0);
    duel.RunFor(2 * bandit.Design_Data.Duration);  // its fire goes out
    // The landing and the fire have already hurt both dummies, so the swing is measured as the
    // difference from here.
    const int before = Duel::Lost(target), besideBefore = Duel::Lost(beside);
    ASSERT_TRUE(duel.RunUntil([&] { return Duel::Lost(target) > before; }));
    EXPECT_EQ(Duel::Lost(target) - before, bandit.Damage);
    EXPECT_EQ(Duel::Lost(beside) - besideBefore, bandit.Damage);
}

TEST(Void, EachHitOnTheSameTargetIsHarder) {
    Duel duel;
    const ServerSoldier& target = duel.PlaceDummy(1);
    const ServerSoldier& unit = duel.Place(Side::Left, SOLDIER_CLASS::Void, 0);
    // Kept as a float so that the rounding comes after the multiplication. With a Damage of 25 and
    // an increase of 10 it is 2.5, and the four hits are 25, 27, 30 and 32.
    const float more = static_cast<float>(unit.Design_Data.DamageStackOnSoldierIncrease * unit.Damage) / 100;
    const std::vector<Duel::Hit> hits = duel.WatchHits(target, 6);
    ASSERT_GE(hits.size(), 4u);
    for (size_t i = 0; i < 4; ++i)
        EXPECT_EQ(hits[i].damage, unit.Damage + static_cast<int>(more * static_cast<float>(i)));
}

TEST(Fletcher, SpreadsItsArrowsOverAGroup) {
    Duel duel;
    const ServerSoldier* const group[] = {&duel.PlaceDummy(3), &duel.PlaceDummy(3.3f, 0.3f),
                                          &duel.PlaceDummy(3.3f, -0.3f)};
    const int damage = duel.Place(Side::Left, SOLDIER_CLASS::Fletcher, 0).Damage;
    duel.RunUntil([&] { return Duel::Lost(*group[0]) > 0; });
    // Three arrows for three enemies: one each, and all have landed by the tick on which the first
    // of them is hurt.
    for (const ServerSoldier* enemy : group) EXPECT_EQ(Duel::Lost(*enemy), damage);
}

TEST(Fletcher, WastesNoArrowOnASpell) {
    for (const SOLDIER_CLASS spell : {SOLDIER_CLASS::FrozenField, SOLDIER_CLASS::CannonBall}) {
        Duel duel;
        const ServerSoldier* const group[] = {&duel.PlaceDummy(3), &duel.PlaceDummy(3.6f)};
        // The spell lies between the two dummies, where it would be a natural third target for a
        // volley of three.
        duel.Place(Side::Right, spell, 3.1f);
        const int damage = duel.Place(Side::Left, SOLDIER_CLASS::Fletcher, 0).Damage;
        duel.RunUntil([&] { return Duel::Lost(*group[0]) > 0; });
        duel.RunFor(0.2f);
        // Which dummy gets two arrows is left open, so the sum is checked: an arrow lost on the
        // spell would make it 2 * damage.
        EXPECT_EQ(Duel::Lost(*group[0]) + Duel::Lost(*group[1]), 3 * damage) << NameOf(spell);
    }
}

TEST(Fletcher, ALonelyTargetGetsAllThreeArrows) {
    Duel duel;
    const ServerSoldier& target = duel.PlaceDummy(3);
    const int damage = duel.Place(Side::Left, SOLDIER_CLASS::Fletcher, 0).Damage;
    duel.RunUntil([&] { return Duel::Lost(target) > 0; });
    // Nothing is held back for want of other targets, and all three arrows have landed on the
    // first tick with a loss.
    EXPECT_EQ(Duel::Lost(target), 3 * damage);
}

TEST(Bazooka, ReloadsAfterItsLastRocket) {
    Duel duel;
    const ServerSoldier& target = duel.PlaceDummy(2);
    const Ser_Soldier record = duel.Place(Side::Left, SOLDIER_CLASS::Bazooka, 0).Design_Data;
    const std::vector<Duel::Hit> hits = duel.WatchHits(target, 20);
    const size_t magazine = static_cast<size_t>(record.MaxNumAmmo);
    // hits[magazine] is the first rocket after the reload, so there must be at least one more hit
    // than the magazine holds.
    ASSERT_GT(hits.size(), magazine);
    const double between = hits[1].seconds - hits[0].seconds;
    // A magazine of n rockets has n - 1 gaps. With 4 rockets one second apart, the fourth lands 3
    // seconds after the first.
    EXPECT_NEAR(hits[magazine - 1].seconds - hits[0].seconds, between * static_cast<double>(magazine - 1), 0.1);
    // The reload comes on top of two ordinary pauses: with one second between rockets and a
    // ReloadTime of 3, the next magazine begins 5 seconds after the last rocket.
    EXPECT_NEAR(hits[magazine].seconds - hits[magazine - 1].seconds, 2 * between + record.ReloadTime, 0.1);
}

TEST(Spearman, GoesBerserkUntilItsStockIsUsedUp) {
    Duel duel;
    const size_t stock =
        static_cast<size_t>(duel.Place(Side::Left, SOLDIER_CLASS::Spearman, 0).Design_Data.NumberShoots);
    // The spearman stands without a target at first; the dummy is placed after this half second.
    duel.RunFor(0.5f);
    const std::vector<Duel::Hit> hits = duel.WatchHits(duel.PlaceDummy(3), 12);
    ASSERT_GT(hits.size(), stock);
    // Needs hit >= 1, since hit - 1 on an unsigned 0 would wrap around to a huge index.
    const auto pauseBefore = [&](size_t hit) { return hits[hit].seconds - hits[hit - 1].seconds; };
    // Begins at 2, leaving the first pause unjudged. With a stock of 5, hits 2 to 4 must follow
    // within 0.4 seconds, and hit 5 must take longer than 0.8.
    for (size_t hit = 2; hit < stock; ++hit) EXPECT_LT(pauseBefore(hit), 0.4) << hit;
    EXPECT_GT(pauseBefore(stock), 0.8);
}

TEST(BallistaTower, ItsBoltPiercesAllOnItsWay) {
    Duel duel;
    const ServerSoldier& target = duel.PlaceDummy(1);
    const ServerSoldier& second = duel.PlaceDummy(2.5f);
    const ServerSoldier& archer = duel.PlaceDummy(3, 0, SOLDIER_CLASS::Huntress);  // who can be struck from afar
    const ServerSoldier& aside = duel.PlaceDummy(2, 1.5f);
    // It is right on the line of the bolt, so it is spared for flying and not for its place; the
    // dummy before it is spared for standing 1.5 aside.
    const ServerSoldier& flying = duel.PlaceFlyingDummy(2);
    const int damage = duel.Place(Side::Left, SOLDIER_CLASS::BallistaTower, 0).Damage;
    // Waiting for the second dummy and not for the target gives the bolt time to travel past the
    // first one.
    duel.RunUntil([&] { return Duel::Lost(second) > 0; });
    EXPECT_EQ(Duel::Lost(target), damage);
    EXPECT_EQ(Duel::Lost(second), damage);
    EXPECT_EQ(Duel::Lost(archer), damage);
    EXPECT_EQ(Duel::Lost(aside), 0);
    EXPECT_EQ(Duel::Lost(flying), 0);
}

TEST(BallistaTower, CanStrikeTheBuildingsAtItsTargetWithoutABolt) {
    Duel duel;
    const ServerPillar& wall = duel.EnemyWall();
    ServerSoldier& target = duel.PlaceDummy(wall.Position.x + 1, wall.Position.y);
    ServerSoldier& tower = duel.Place(Side::Left, SOLDIER_CLASS::BallistaTower, wall.Position.x - 6, wall.Position.y);
    // The target is set by hand and the check called directly, so the wall's loss depends on this
    // one call and not on when the tower would have fired.
    tower.SetTeamTarget(&target);
    // The cast is unchecked and holds because Place was asked for a BallistaTower. The target is 7
    // away from the tower, with the wall one unit before it.
    static_cast<BallistaTower&>(tower).CheckAttackForPillars(duel.battle.Kingdom(Side::Right).Pillars, 7);
    duel.RunFor(0.05f);
    EXPECT_EQ(Duel::Lost(wall), 0);  // a tenth of a second for each unit between it and the target
    duel.RunFor(0.1f);
    // One unit lies between wall and target, so the blow is due after 0.1 seconds: not yet at
    // 0.05, but done at 0.15. It is three tenths of Damage, cut to an int: 25 would give 7.
    EXPECT_EQ(Duel::Lost(wall), int(tower.Damage * 0.3f));
}

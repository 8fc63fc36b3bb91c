// Castles, walls and cannons as players see them, on a field where the match stands still.
#include "BattleScene.h"
#include "app/audio/AudioController.h"
#include "battle/client/BackgroundController.h"
#include "battle/client/ClientCannon.h"
#include "battle/client/ClientCastle.h"
#include "battle/client/ClientWall.h"
#include "battle/client/FieldController.h"
#include "battle/client/PillarDamageEffect.h"
#include "battle/client/SmallLife.h"
#include "battle/client/StructureLevelUp.h"
#include "battle/client/SunShine.h"
#include "battle/hud/GUIController.h"
#include "battle/views/DruidMagicRope.h"
#include "battle/views/Projectile.h"
#include "design/DesignHelper.h"
#include "engine/core/Log.h"
#include "engine/scene/Template.h"
#include "foundation/GameSetting.h"

// Opens a battle, lets it run for a second and then disables its controller. World::Step still
// moves animations, effects and routines, but the match itself stands still, so a test has to call
// Injure, Upgrade, UpdatePillar or UpdateCannon by hand and sees no other blows in between.
class Structures : public BattleScene {
protected:
    void SetUp() override {
        BattleScene::SetUp();
        PLAYER_SCENE_DATA::IS_PLAYED_BY_ITSELF = false;
        Open(1);
        RunFor(1);
        Game().SetEnabled(false);
    }
    static ClientWall& Wall(ClientKingdom& of) { return *of.GetWall(); }
    static ClientCastle& Castle(ClientKingdom& of) { return *of.GetMainCastle(); }
    // The view is told what is left, not how much was taken: 0.74 sends 740 of 1000 hit points.
    // The 1000 stands in for the real maximum, so the thresholds can be tested without the design
    // tables.
    static void Hit(ClientPillar& pillar, float partLeft) {
        constexpr int MAX_HP = 1000;
        pillar.Injure(10, int(partLeft * MAX_HP), MAX_HP, SOLDIER_RACE::Human, SOLDIER_CLASS::Swordman);
    }
    static PillarDamageEffectController& FenceFire() {
        return *Game().Field_GC->GetInChildren<BackgroundController>()->LeftFenceDamageEffect;
    }
    // One unit at this distance from the wall, as if it were marching.
    static Ref<ClientTeamSoldier> Place(ClientKingdom& kingdom, SOLDIER_CLASS kind, Vec2 fromWall) {
        // Measured from the home wall for either kingdom, so an enemy can be put behind that wall
        // as well.
        const Vec3 wall = Wall(Home()).transform().Position();
        kingdom.AddNewTeam(SOLDIER_RACE::Human, kind, 1, 1, {wall.xy() + fromWall, 0});
        // The new team is taken from the end of the army, where AddNewTeam has put it.
        const Ref<ClientTeamSoldier> team = kingdom.Army.back();
        team->State = TEAM_STATE::MARCHING;
        // Puts each soldier on the exact spot, whatever place in the formation it was given. The
        // gate cases depend on tenths of a unit.
        for (const Ref<ClientSoldier>& soldier : team->Soldiers)
            soldier->transform().SetPosition({wall.xy() + fromWall, 0});
        return team;
    }
    static std::string Pose(const SkeletonRenderer& skeleton) {
        return std::string(skeleton.skeleton.Current()->Name());
    }
};

// The own side has risen by then, the match has not.
TEST_F(BattleScene, ABlowDuringALevelUpLeavesWhatIsLeftInTheMatch) {
    PLAYER_SCENE_DATA::IS_PLAYED_BY_ITSELF = false;
    Open(1);
    RunFor(1);
    const ServerKingdom& ofMatch = *Match().GetKingdom(Home().ClientID);
    GUIController::Instance->OnUpgradeBtnPress();
    // Strikes the pillars of the match directly, while the view has already risen to the next
    // level. Half a second later both must hold the same hit points, so the view has to accept the
    // number of the match instead of keeping one it worked out for its new level.
    for (const auto& pillar : ofMatch.Pillars) pillar->Injure(500, {});
    RunFor(0.5f);
    for (size_t i = 0; i < Home().Pillars.size(); ++i)
        EXPECT_EQ(Home().Pillars[i]->GetPillarProperties().currentHp, ofMatch.Pillars[i]->GetCurrentHp()) << i;
}

TEST_F(BattleScene, BuildingsAreAsStrongToTheViewAsInTheMatch) {
    ChangeProfile().set_level(9);  // which adds to all of them
    Open(1);
    RunFor(1);
    ServerKingdom& ofMatch = *Match().GetKingdom(Home().ClientID);
    // Level 1 is compared as the battle opened. From level 2 on both sides rise together before
    // each comparison, so a difference shows at the level where it begins.
    for (int level = 1; level <= GAME_SETTING::MAX_LEVEL; ++level) {
        if (level > 1) Home().Upgrade(), ofMatch.Upgrade();
        EXPECT_EQ(Home().Cannon->Damage, ofMatch.Cannon->Damage) << level;
        for (const size_t building : {0, 1})
            EXPECT_EQ(Home().Pillars[building]->MaxHp, ofMatch.Pillars[building]->MaxHp) << level;
    }
    // The equalities above would also hold if both sides forgot the addition for the player's
    // level. A cannon stronger than its design value rules that out.
    EXPECT_GT(Home().Cannon->Damage, DesignHelper::GetDesignPillarMain(GAME_SETTING::MAX_LEVEL, 9).AttackPower);
}

TEST_F(Structures, SmokeAndBurnFromTheirPartsOfHitPoints) {
    struct Case {
        float wallLeft;
        bool smokes, fenceBurns;
    };
    // The hits go to the same wall one after another, so the parts have to fall. Both limits are
    // strict: 750 of 1000 hit points do not smoke yet and 740 do, 450 leave the fence alone and
    // 440 set it on fire.
    for (const Case& c : {Case{0.76f, false, false},
                          {0.75f, false, false},
                          {0.74f, true, false},
                          {0.45f, true, false},
                          {0.44f, true, true}}) {
        Hit(Wall(Home()), c.wallLeft);
        EXPECT_EQ(Wall(Home()).PillarDamageEffect->IsPlaying, c.smokes) << c.wallLeft;
        EXPECT_EQ(FenceFire().IsPlaying, c.fenceBurns) << c.wallLeft;
    }
    for (const Ref<FireOnPillarController>& effect : Wall(Home()).PillarDamageEffect->EffectList) {
        EXPECT_TRUE(effect->Smoke->IsPlaying());
        EXPECT_FALSE(effect->Fire->IsPlaying()) << "the wall itself only smokes";
    }

    PillarDamageEffectController& fires = *Castle(Home()).Get<PillarDamageEffectController>();
    // The castle's limit is strict too: at exactly half nothing burns, at 0.49 it does.
    Hit(Castle(Home()), 0.5f);
    EXPECT_FALSE(fires.IsPlaying);
    Hit(Castle(Home()), 0.49f);
    EXPECT_TRUE(fires.IsPlaying);
    // The size is remembered while the fire burns. If the next hit lit it again, the size could
    // change.
    const Vec3 size = fires.EffectList.front()->transform().LocalScale();
    Hit(Castle(Home()), 0.2f);
    EXPECT_EQ(fires.EffectList.front()->transform().LocalScale(), size) << "a burning fire is not lit anew";
    EXPECT_EQ(Pose(*Castle(Home()).Get<SkeletonRenderer>()), PILLAR_ANIMATION_NAME::NEAR_ITS_END);
}

TEST_F(Structures, GateOpensForItsOwnSquadsOnly) {
    struct Case {
        const char* who;
        bool isOwn;
        SOLDIER_CLASS kind;
        Vec2 fromWall;
        bool opens;
    };
    // The first case opens the gate, and each later one differs from it in a single point.
    // Together they show how far the gate looks: half a unit behind the wall is near enough and
    // 0.8 is not, 1.9 above is still in reach and 2.1 is not.
    const Case CASES[] = {
        {"on its way out", true, SOLDIER_CLASS::Gunner, {-0.5f, 0}, true},
        {"far above", true, SOLDIER_CLASS::Gunner, {-0.5f, 1.9f}, true},
        {"too far above", true, SOLDIER_CLASS::Gunner, {-0.5f, 2.1f}, false},
        {"not there yet", true, SOLDIER_CLASS::Gunner, {-0.8f, 0}, false},
        {"outside already", true, SOLDIER_CLASS::Gunner, {0.3f, 0}, false},
        {"flies over it", true, SOLDIER_CLASS::Balloon, {-0.5f, 0}, false},
        {"an enemy", false, SOLDIER_CLASS::Gunner, {-0.5f, 0}, false},
    };
    ClientWall& wall = Wall(Home());
    for (const Case& c : CASES) {
        const Ref<ClientTeamSoldier> team = Place(c.isOwn ? Home() : Enemy(), c.kind, c.fromWall);
        wall.UpdatePillar(FRAME_SECONDS);
        // One update only starts the movement, so any state but CLOSE counts as opening.
        EXPECT_EQ(wall.Gate() != ClientWall::GATE_STATE::CLOSE, c.opens) << c.who;
        (c.isOwn ? Home() : Enemy()).RemoveTeamFromKingdom(team->TeamID);
        // Eighty frames are a third more than a second. World::Step moves the animation and
        // UpdatePillar moves the state on, so the gate needs both to shut before the next case.
        for (int frame = 0; frame < 80; ++frame) {
            World::Step();
            wall.UpdatePillar(FRAME_SECONDS);
        }
        EXPECT_EQ(wall.Gate(), ClientWall::GATE_STATE::CLOSE) << "shut again after: " << c.who;
    }

    const Ref<ClientTeamSoldier> guest = Place(Home(), SOLDIER_CLASS::Gunner, {-0.5f, 0});
    wall.UpdatePillar(FRAME_SECONDS);
    RunFor(1);
    Home().RemoveTeamFromKingdom(guest->TeamID);
    // A balloon does not open the gate, as the cases above show, and this one is already outside.
    // Yet a gate that stands open must not shut on it.
    Place(Home(), SOLDIER_CLASS::Balloon, {0.5f, 0});
    wall.UpdatePillar(FRAME_SECONDS);
    EXPECT_EQ(wall.Gate(), ClientWall::GATE_STATE::OPEN) << "whoever is in the way holds it open";
}

TEST_F(Structures, ShakenGateComesBackToItsPlace) {
    ClientWall& wall = Wall(Enemy());
    const Ref<Object> gate = &wall.Gate_SkeletonAnimation->object();
    const Vec3 place = gate->transform.LocalPosition();
    // The second shake begins before the first is over. If it took a displaced gate for the
    // resting place, the gate would end up beside its old position and the last check would fail.
    wall.ShakeGate(1);
    wall.ShakeGate(0.5f);
    World::Step();
    World::Step();
    EXPECT_NE(gate->transform.LocalPosition(), place);
    RunFor(0.2f);
    EXPECT_EQ(gate->transform.LocalPosition(), place);
}

TEST_F(Structures, WallFallsAndLeavesBurningRuins) {
    ClientWall& wall = Wall(Enemy());
    const Ref<SpriteRenderer> fence = Game().Field_GC->GetInChildren<FenceLevelUp>()->FenceBottomRed;
    // Starts the smoke, so that there is something for Die to put out.
    Hit(wall, 0.3f);
    // The fence is still being built up to its next level when the wall falls. That animation must
    // not put a whole fence back over the ruin.
    Game().Field_GC->LevelUpFenceAnim(2, false);
    RunFor(0.1f);
    wall.Die();
    EXPECT_TRUE(wall.IBattleObjectIsDead());
    EXPECT_FALSE(wall.PillarDamageEffect->IsPlaying);
    // One second after the hit the broken column is still opaque. Half a second later it has gone,
    // and the ash and the fires have taken its place.
    RunFor(0.9f);
    EXPECT_EQ(wall.UpColumn_SkeletonAnimation->color.a, 1) << "its collapse is seen";
    RunFor(0.5f);
    EXPECT_EQ(wall.UpColumn_SkeletonAnimation->color.a, 0);
    EXPECT_FALSE(wall.DownColumn_SkeletonAnimation->IsActive());
    EXPECT_FALSE(wall.Gate_SkeletonAnimation->IsActive());
    for (const Ref<SpriteRenderer>& ash : {wall.AshUp, wall.AshBottom})
        EXPECT_TRUE(ash->IsActive() && ash->color.a == 1);
    for (const Ref<FireOnPillarController>& effect : wall.BreakingPillarDamageEffect->EffectList)
        EXPECT_TRUE(effect->IsActive() && effect->Fire->IsPlaying());
    EXPECT_EQ(fence->SpriteName(), "fence_ruin_long") << "no new level builds it up again";
    EXPECT_EQ(fence->color, CUSTOME_COLOR::FenceBreak);
    // A blow can arrive after the fall. It must not start the effects of a standing wall again.
    Hit(wall, 0);
    EXPECT_FALSE(wall.PillarDamageEffect->IsPlaying) << "a late hit lights no smoke on what is gone";
}

TEST_F(Structures, EachBattleSoundsLikeTheFirst) {
    // Taken once and used through both rounds, so the controller has to outlive the scenes that
    // are loaded in between.
    const AudioController& audio = *AudioController::Instance;
    // Looks for looping sounds alone, such as the one of a smoking wall. A short sound that is
    // still ringing out does not count.
    const auto isHeard = [&] {
        return std::ranges::any_of(audio.AudioSources(), [](const Ref<SoundChannel>& channel) {
            return channel->IsPlaying() && channel->Loops();
        });
    };
    // A battle can be left after its end, when the music has faded to zero, or in the middle,
    // while the loops still play. The next battle must begin with no old loop and with its own
    // music at an audible volume in both cases.
    for (const bool isPlayedToItsEnd : {true, false}) {
        Hit(Wall(Home()), 0.3f);
        RunFor(1);
        EXPECT_TRUE(isHeard());
        if (isPlayedToItsEnd) {
            Game().Exit.ForceEndGameFromMenu(0);
            RunFor(4);
            EXPECT_EQ(audio.MusicSource().Volume(), 0);
        }
        Game().Exit.BackToMainMenu(false);
        RunFor(1);
        Scenes::Load("GameScene");
        RunFor(8);
        EXPECT_FALSE(isHeard()) << "to its end: " << isPlayedToItsEnd;
        EXPECT_EQ(audio.MusicSource().GetClip(), AudioClipDefines::Instance->BG_INGAME_LEVEL_1);
        EXPECT_GT(audio.MusicSource().Volume(), 0.3f);
    }
}

TEST_F(Structures, CastleTakesQueenAndCannonWithIt) {
    ClientCastle& castle = Castle(Enemy());
    Enemy().Upgrade();  // a new cannon is on its way
    castle.Die();
    // Read straight after Die, with no step between: queen and cannon vanish in that very call. It
    // can't be checked later, as the cannon destroys itself and its reference becomes empty.
    EXPECT_EQ(castle.Queen->QueenSkeleton->color.a, 0);
    EXPECT_EQ(Enemy().Cannon->BodySkeleton->color.a, 0);
    EXPECT_EQ(Enemy().Cannon->State, CANNON_STATE::DEATH);
    RunFor(1.5f);
    EXPECT_FALSE(Enemy().Cannon) << "it destroys itself";
    RunFor(1.5f);
    EXPECT_EQ(Pose(*castle.Get<SkeletonRenderer>()), PILLAR_ANIMATION_NAME::BREAK) << "the ruin stays";
}

TEST_F(Structures, RiseWithTheirKingdom) {
    ClientCastle& castle = Castle(Enemy());
    ClientWall& wall = Wall(Enemy());
    const int before = castle.MaxHp;
    // Leaves half of the hit points, so that each rise can be checked against half of the new
    // maximum.
    castle.Injure(1, before / 2, before, SOLDIER_RACE::Human, SOLDIER_CLASS::Swordman);
    const Ref<SpriteRenderer> fence = Game().Field_GC->GetInChildren<FenceLevelUp>()->FenceBottomRed;
    const float facing = fence->transform().LocalScale().x;
    for (const int level : {2, 3}) {
        Enemy().Upgrade();
        // Hit points are whole numbers: half of 1001 would be 500. A tolerance of two takes up
        // such rounding over both rises.
        EXPECT_NEAR(castle.GetPillarProperties().currentHp, castle.MaxHp / 2, 2)
            << "the part that is left stays the same";
        EXPECT_GT(castle.MaxHp, before);
        RunFor(1);
        const std::string look = "red+lv" + std::to_string(level);
        // The parts are fetched again for each level, because a rise brings a new cannon and a
        // reference to the old one would not do.
        for (const SkeletonRenderer* part :
             {castle.Get<SkeletonRenderer>().get(), wall.UpColumn_SkeletonAnimation.get(),
              wall.DownColumn_SkeletonAnimation.get(), Enemy().Cannon->BodySkeleton.get()}) {
            EXPECT_EQ(part->Look(), look) << part->SkeletonName();
            EXPECT_EQ(part->color.a, 1) << part->SkeletonName();
        }
        // The fence of the red side is expected to have "blue" in its sprite name as well. What
        // changes is its direction, which the last line checks through the sign of its scale.
        EXPECT_EQ(fence->SpriteName(), "wall_grassland_castle_blue_lv0" + std::to_string(level));
    }
    EXPECT_EQ(fence->transform().LocalScale().x, -facing);
}

TEST_F(Structures, CannonShootsOnceARound) {
    ClientCannon& cannon = *Home().Cannon;
    constexpr float REST = 1, ROUND = 1.5f, FUSE = 0.5f;
    // Gives the cannon known times instead of those of the design tables. An order at 0 fires at
    // 0.5, when the fuse is through. The round ends at 1.5 and the rest at 2.5, so the second ball
    // leaves at 3.0. The checks below look at 0.4, 0.6, 2.4 and 3.2 seconds.
    cannon.Initialize(Home().ClientID, cannon.transform().Position(), REST);
    cannon.AssignData(10, REST, 5, 1, ROUND, FUSE);
    const Ref<ClientTeamSoldier> target = Place(Enemy(), SOLDIER_CLASS::Gunner, {2, 0});
    // They stay in the air while the battle stands still.
    const auto ballsAfter = [&](float seconds) {
        for (float time = 0; time < seconds; time += FRAME_SECONDS) cannon.UpdateCannon(FRAME_SECONDS);
        // A ball is recognised by an active renderer whose parent is named CannonBall. The count
        // covers all balls so far, not those of the last interval.
        return std::ranges::count_if(Renderer::All(), [](const Renderer* renderer) {
            const Ref<Object> above = renderer->object().Parent();
            return renderer->IsActive() && above && above->Name() == "CannonBall";
        });
    };
    EXPECT_EQ(ballsAfter(5), 0) << "nobody to shoot at";
    cannon.SetAttackState(target->Soldiers.front());
    EXPECT_EQ(ballsAfter(0.4f), 0) << "the fuse burns";
    EXPECT_EQ(ballsAfter(0.2f), 1);
    EXPECT_EQ(ballsAfter(1.8f), 1) << "the rest of the round, and a rest";
    EXPECT_EQ(ballsAfter(0.8f), 2);
    // Removed during the second round. Five more seconds would be enough for a third shot if the
    // cannon still held on to its target.
    Enemy().RemoveTeamFromKingdom(target->TeamID);
    EXPECT_EQ(ballsAfter(5), 2) << "none at who has left the field";
}

TEST_F(Structures, ACannonMovesWithoutAnOrder) {
    ClientCannon& cannon = *Home().Cannon;
    cannon.Attack();
    EXPECT_EQ(Pose(*cannon.BodySkeleton), "anim_shoot_3");
    // Starting the routine leaves the pose as it is. The standing animation begins with the next
    // step of the world, on body and wheels alike.
    StartRoutine(cannon, cannon.SetDelayAnimation(ClientCannon::STAND_ANIM, true));
    EXPECT_EQ(Pose(*cannon.BodySkeleton), "anim_shoot_3");
    World::Step();
    EXPECT_EQ(Pose(*cannon.BodySkeleton), "anim_stand_cannon_body");
    EXPECT_EQ(Pose(*cannon.FootSkeleton), "anim_stand_wheel");
    cannon.Death();
    // Called by itself, Death leaves the cannon in STOP, whereas the fall of its castle leaves it
    // in DEATH. It is destroyed within a second and a half either way.
    EXPECT_EQ(cannon.State, CANNON_STATE::STOP);
    RunFor(1.5f);
    EXPECT_FALSE(Home().Cannon);
}

TEST_F(Structures, ALevelsLightGoesOutAtOnce) {
    LevelUpSpineEff& light = *Castle(Home()).GetInChildren<LevelUpSpineEff>();
    // A reference to the live colour, so each check below reads the present value without fetching
    // it again.
    const float& alpha = light.Get<SkeletonRenderer>()->color.a;
    light.PlaySpineAnimation("light_castle", false);
    RunFor(0.1f);
    EXPECT_EQ(alpha, 1);
    // The light goes out in the call itself, without a step of the world. Playing it again must
    // show it at once, with nothing left over from the reset.
    light.ResetSpineAnimation();
    EXPECT_EQ(alpha, 0);
    light.PlaySpineAnimation("light_castle", false);
    EXPECT_EQ(alpha, 1);
    RunFor(3);
    EXPECT_EQ(alpha, 0) << "it has played";
}

TEST_F(Structures, AStoppedButterflyStaysAndFliesItsWayAnew) {
    Butterfly& butterfly = *Game().Field_GC->GetInChildren<Butterfly>();
    const auto flyFor = [&butterfly](float seconds) {
        RunFor(seconds);
        return butterfly.transform().Position().xy();
    };
    butterfly.PlayButterflyAnimation();  // over the flight that it is on
    // The two flights are evaluated from left to right: first the starting point without any time
    // passing, then the place two seconds later.
    const Vec2 start = flyFor(0), later = flyFor(2);
    EXPECT_GT(Distance(start, later), 0.3f);
    butterfly.StopButterflyAnimation();
    EXPECT_EQ(flyFor(1), later);
    butterfly.PlayButterflyAnimation();
    // Two seconds after the new start it is where it was two seconds after the first one. Had it
    // flown on from where it stopped, it would be somewhere else.
    EXPECT_LT(Distance(flyFor(2), later), 0.01f);
}

TEST_F(Structures, TheSunGoesOnWithoutItsDeletedRays) {
    const Ref<Object> weather = Instantiate(Template::Find("SunshineWeather"));
    RunFor(0.1f);
    ASSERT_TRUE(weather->GetInChildren<Sunshine>());
    // The manager stays alive after its rays are deleted, so its next update has to cope with
    // having none.
    weather->Get<SunShineManager>()->DeleteSunshineGroup();
    EXPECT_NO_THROW(weather->Get<SunShineManager>()->UpdateSunShineManager(0.1f));
    EXPECT_FALSE(weather->GetInChildren<Sunshine>());
}

TEST_F(Structures, ARopeThatTiesAnewIsNotHidden) {
    const Ref<Object> made = Pool::Take("DruidMagicRope_BLUE");
    DruidMagicRope& rope = *made->Get<DruidMagicRope>();
    const float& alpha = made->Get<SkeletonRenderer>()->color.a;
    // The first round shows that the delay hides the rope within 0.3 seconds. In the second one
    // the rope ties again while that delay is running, so ShowTieAnim has to call it off, or the
    // rope in use would disappear.
    rope.DelayHidden();
    RunFor(0.3f);
    EXPECT_EQ(alpha, 0);
    rope.DelayHidden();
    rope.ShowTieAnim();
    RunFor(0.3f);
    EXPECT_EQ(alpha, 1);
}

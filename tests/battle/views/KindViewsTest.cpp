// What the views of single kinds do in their own way.
#include <map>

#include "EmptyField.h"
#include "app/audio/AudioController.h"
#include "battle/client/ClientCannon.h"
#include "battle/client/ClientPillar.h"
#include "battle/sim/HeadlessBattle.h"
#include "battle/views/DruidMagicRope.h"
#include "battle/views/HealthDisplay.h"
#include "battle/views/Projectile.h"
#include "battle/views/TwoPointBeam.h"
#include "engine/draw/Renderer.h"
#include "foundation/PlayerSceneData.h"

namespace {

// Drives the views without a fight in the match: tests put soldiers on the field, call their
// states directly or send commands through Tell, and look at objects, animations and positions.
class KindViews : public EmptyField {
protected:
    // Runs a single command at once, as if it had come from the match. The three IDs that name the
    // soldier go in front of the further parameters, so more holds just what follows them.
    static void Tell(COMMAND_ID id, const ClientSoldier& soldier, std::vector<Parameter> more = {}) {
        more.insert(more.begin(), {soldier.ClientID, soldier.TeamID, soldier.SoldierID});
        CommandList list;
        list.Add(id, more);
        Game().OnExecuteCommands(0, list[0]);
    }
    static void Kill(const ClientSoldier& soldier) { Tell(COMMAND_ID::CLIENT_SET_SOLDIER_DEATH_STATE, soldier); }
    static std::string_view Playing(const SkeletonRenderer& skeleton) { return skeleton.skeleton.Current()->Name(); }
};

}  // namespace

TEST_F(KindViews, TitansEndTheirDeathByThemselves) {
    using enum SOLDIER_CLASS;
    for (const SOLDIER_CLASS kind :
         {Thornbark, ThornbarkSmall, Frostmaw, FrostmawSmall, Gravebone, GraveboneSmall, Emberhorn, EmberhornSmall}) {
        const Ref<ClientSoldier> titan = Put(Home(), kind);
        Kill(*titan);
        // No command removes the titan. The Ref itself is asked, which turns false once the
        // soldier is gone.
        RunFor(1.98f);
        EXPECT_FALSE(titan) << NameOf(kind);
    }
}

TEST_F(KindViews, ADragonLiesThereForASecond) {
    for (const bool isKilled : {true, false}) {
        const Ref<ClientSoldier> dragon = Put(Home(), SOLDIER_CLASS::Dragon);
        // Killed by a command or beaten through Lose, the dragon has to lie there equally long.
        isKilled ? Kill(*dragon) : dragon->Lose();
        // Lets the death animation begin before its length is read.
        World::Step();
        // With an animation of 1.5 seconds the dragon is still there after 2.4 and gone after 2.6.
        RunFor(dragon->GetSpineSkeleton().skeleton.Current()->Length() + 0.9f);
        EXPECT_TRUE(dragon) << isKilled;
        RunFor(0.2f);
        EXPECT_FALSE(dragon) << isKilled;
    }
}

TEST_F(KindViews, BatsBurstAheadOfTheirBodies) {
    using enum SOLDIER_CLASS;
    const struct {
        SOLDIER_CLASS bat, target;  // none: the wall
        float ahead;
    } cases[] = {{BombBat, NoneClass, 1.5f}, {BombBat, Giant, 1}, {BombBat, Dragon, 0}, {BombShipMinion, Giant, 0.5f}};
    for (const auto& [kind, target, ahead] : cases) {
        const Ref<ClientSoldier> bat = Put(Home(), kind, {-1, 1});
        bat->SetAttackState(target == NoneClass ? BattleTarget(Enemy().Pillars[1]) : BattleTarget(Put(Enemy(), target)),
                            bat->Place(), false, 0);
        // Taken before the death animation, which might move the body that the distance is
        // measured from.
        const float body = bat->transform().ToWorld(bat->BodyPoint().xy()).x;
        bat->PlayOnDeathAnim(true);
        EXPECT_NEAR(World::Find("BombShipEMPExplosion")->transform.Position().x - body, ahead, 0.01f) << NameOf(target);
        // The burst is looked up by name, so the last one has to be gone first.
        RunFor(3);
    }
}

TEST_F(KindViews, BatsBurstOnWhomTheyHit) {
    using enum SOLDIER_CLASS;
    for (const SOLDIER_CLASS kind : {BombBat, BombShipMinion})
        for (const float side : {1.0f, -1.0f}) {
            const Ref<ClientSoldier> victim = Put(Enemy(), Giant, {side, 1}), bat = Put(Home(), kind, {0, 1});
            bat->SetAttackState(victim, bat->Place(), false, 0);
            Ref<Object> burst;
            for (int frame = 0; frame < 60 && !burst; ++frame) {
                World::Step();
                burst = World::Find("BombShipEMPExplosion");
            }
            // Stops here if no burst came within 60 frames, since the next check reads its place.
            ASSERT_TRUE(burst) << NameOf(kind);
            EXPECT_LT(Distance(burst->transform.Position().xy(), victim->Place()), 0.7f) << NameOf(kind);
            RunFor(3);
            Enemy().RemoveTeamFromKingdom(victim->TeamID);
        }
}

TEST_F(KindViews, BushesGrowOnlyWhenATreantCallsSomebody) {
    for (const bool calls : {true, false}) {
        const Ref<ClientSoldier> treant = Put(Home(), SOLDIER_CLASS::Treant);
        // The skill has to grow the bushes; the attack animation, played without the skill, must
        // not.
        if (calls)
            treant->StartSkill({});
        else
            treant->SetPlayAnimation(SOLDIER_ANIMATION_NAME::ATTACK_2, false);
        bool hasGrown = false;
        for (int frame = 0; frame < 3 * 60; ++frame) {
            World::Step();
            // Remembers a growth seen in some frame, even if it is over when the loop ends.
            hasGrown |= treant->object().Find("Summoning")->Get<Effect>()->IsAlive();
        }
        EXPECT_EQ(hasGrown, calls);
        Home().RemoveTeamFromKingdom(treant->TeamID);
    }
}

TEST_F(KindViews, ATreantMarchesAtItsOwnSize) {
    const Ref<ClientSoldier> treant = Put(Home(), SOLDIER_CLASS::Treant);
    // Wrong in size and mirrored: marching must bring back the size of 1 but keep the sign, which
    // is the direction the treant looks in.
    treant->transform().SetLocalScale({-1.3f, 1.3f, 1});
    treant->SetMarchingState();
    EXPECT_EQ(treant->transform().LocalScale().xy(), (Vec2{-1, 1}));
}

TEST_F(KindViews, TheNearArrowsOfAVolleyAreNotSeen) {
    const Ref<ClientSoldier> huntress = Put(Home(), SOLDIER_CLASS::Huntress);
    // The limit lies somewhere between 0.45 and 0.55, and each side of it gets one arrow.
    for (const auto& [distance, alpha] : {std::pair{0.45f, 0.0f}, {0.55f, 1.0f}}) {
        huntress->ShotArrowToTargetPositions(huntress->transform().Position().xy() + Vec2{distance, 0});
        EXPECT_EQ(World::Find("HuntressArrow_BLUE")->GetInChildren<ClipEffect>()->skeleton.FindBone("core")->alpha,
                  alpha)
            << distance;
        RunFor(1);
    }
}

TEST_F(KindViews, ArchersTurnAfterTheirTargetBetweenTwoShots) {
    const auto isLookingLeft = [](const ClientSoldier& archer) { return archer.transform().Scale().x < 0; };
    const auto& squads = Home().Army;
    // The archers on the wall are there without Put and are found by the class of a squad's first
    // soldier.
    const auto onTheWall = std::ranges::find(squads, SOLDIER_CLASS::BowMan,
                                             [](const auto& squad) { return squad->Soldiers.front()->JobClass; });
    ASSERT_NE(onTheWall, squads.end());
    for (const Ref<ClientSoldier>& archer : {(*onTheWall)->Soldiers.front(), Put(Home(), SOLDIER_CLASS::Huntress)}) {
        const Vec2 post = archer->Place();
        const Ref<ClientSoldier> target = Put(Enemy(), SOLDIER_CLASS::Giant, post + Vec2{1, 0});
        archer->SetAttackState(target, post, false, 0);
        RunFor(0.5f);
        EXPECT_FALSE(isLookingLeft(*archer)) << NameOf(archer->JobClass);
        target->Ground()->transform.SetPosition(post - Vec2{1, 0});
        // The giant was moved behind the archer. The end of the attack makes the archer turn at
        // once; no step of the world lies between.
        Tell(COMMAND_ID::CLIENT_SET_SOLDIER_DONE_ATTACK, *archer);
        EXPECT_TRUE(isLookingLeft(*archer)) << NameOf(archer->JobClass);
    }
}

TEST_F(KindViews, HowTheyAttackDependsOnWhereTheirTargetIs) {
    using enum SOLDIER_CLASS;
    const struct {
        SOLDIER_CLASS unit, target;
        Vec2 place;  // of the target, from the unit
        std::string_view attack;
    } cases[] = {
        {BallistaTower, Giant, {2, -0.19f}, "anim_attack"},
        {BallistaTower, Giant, {2, -0.25f}, "anim_attack_down"},
        {BallistaTower, Giant, {2, 0.25f}, "anim_attack_up"},
        {Fletcher, Giant, {1.8f, 0}, "anim_attack_1"},
        {Fletcher, Giant, {2.2f, 0}, "anim_attack_2"},
        {Fletcher, Giant, {1, -2.5f}, "anim_attack_3"},
        {Angel, Balloon, {1, 0}, "anim_attack_1"},
        {Angel, Giant, {1, 0}, "anim_attack_2"},
    };
    for (const auto& [kind, targetKind, place, attack] : cases) {
        // The target's place is given from the unit at (-1, 0): {2, -0.19} puts it at (1, -0.19).
        // The tower still shoots straight at -0.19 and aims lower at -0.25, and the fletcher
        // changes its attack between 1.8 and 2.2.
        const Ref<ClientSoldier> unit = Put(Home(), kind, {-1, 0}),
                                 target = Put(Enemy(), targetKind, Vec2{-1, 0} + place);
        unit->SetAttackState(target, unit->Place(), false, 0);
        const auto playing = [unit] { return Playing(unit->GetSpineSkeleton()); };
        for (int frame = 0; frame < 5 * 60 && !playing().starts_with("anim_attack"); ++frame) World::Step();
        EXPECT_EQ(playing(), attack) << NameOf(kind) << " at " << NameOf(targetKind);
        Home().RemoveTeamFromKingdom(unit->TeamID);
        Enemy().RemoveTeamFromKingdom(target->TeamID);
    }
}

TEST_F(KindViews, AStraightThrowHardlyRises) {
    for (const bool isFlat : {true, false}) {
        const Ref<Projectile> axe = Launch("ThrowerAxeWithIllusion", {0, 1}, {3, 1}, 0.4f, true);
        if (isFlat) axe->FlyFlat();
        RunFor(0.2f);
        // Both ends lie at height 1, so a flat throw may rise by 0.05 and a curved one must rise
        // further.
        EXPECT_EQ(axe->transform().Position().y <= 1.05f, isFlat);
        RunFor(1);
    }
}

TEST_F(KindViews, ANearSpellBallFliesStraightAndRollsBeforeItsFire) {
    ClientCannon& cannon = *Home().Cannon;
    // Read before the shot, as the start of the line whose middle the ball has to pass half a
    // second later.
    const Vec2 muzzle = cannon.BulleyeSpell->transform.Position().xy();
    const Vec2 target{cannon.BodySkeleton->transform().Position().x + 1, 0};
    cannon.SetAttackSpellCannonBall(target);
    const Ref<Object> ball = World::Find("CannonBallSpellRed");
    RunFor(0.5f);
    EXPECT_LT(Distance(ball->transform.Position().xy(), (muzzle + target) / 2), 0.1f);
    RunFor(1.5f);
    EXPECT_LT(ball->transform.Position().z, World::Find("Ground_burning_CannonSpell")->transform.Position().z);
}

// Whatever it was hit by or helped with.
TEST_F(KindViews, NothingThatAFlyerWoreStaysInTheAir) {
    using enum BUFF_EFFECT_TYPE;
    for (const SOLDIER_CLASS kind : {SOLDIER_CLASS::Balloon, SOLDIER_CLASS::Dragon}) {
        const Ref<ClientSoldier> flyer = Put(Enemy(), kind);
        const size_t bare = flyer->object().Children().size();
        for (const BUFF_EFFECT_TYPE buff : {DEBUFF_FROZEN_SLOW, DEBUFF_SLOW, BUFF_SPEED, DEBUFF_ATTACK_DOWN,
                                            DEBUFF_TITAN_STUNNING, DRAGON_ELECTRIC_LIGHT})
            flyer->StartBuffEffect(buff, {});
        // Six buffs bring seven objects, so at least one of them brings more than one. A new
        // object on one of these buffs changes this number.
        EXPECT_EQ(flyer->object().Children().size(), bare + 7) << NameOf(kind);
        Kill(*flyer);
        World::Step();
        World::Step();
        EXPECT_EQ(flyer->object().Children().size(), bare) << NameOf(kind);
        RunFor(3);
    }
}

TEST_F(KindViews, SignsStandSideBySideInTheirOrder) {
    const Ref<ClientSoldier> unit = Put(Home(), SOLDIER_CLASS::Giant);
    using enum BUFF_EFFECT_TYPE;
    for (const BUFF_EFFECT_TYPE buff : {BUFF_SPEED, DEBUFF_TITAN_STUNNING, DEBUFF_ATTACK_DOWN})
        unit->StartBuffEffect(buff, {});
    // Measured from the middle of the soldier and rounded to hundredths, so that they can be
    // compared exactly. A sign that is not worn is left out, which makes the list shorter.
    const auto distances = [unit] {
        std::vector<float> all;
        for (const char* sign : {"BuffMoveSpeedIcon", "StunEffect", "AttackDownBuffAvatar"})
            if (const Ref<Object> worn = unit->object().Find(sign))
                all.push_back(std::round(100 * (worn->transform.Position().x - unit->Place().x)) / 100);
        return all;
    };
    const std::vector<float> all = distances();
    ASSERT_EQ(all.size(), 3u);
    EXPECT_GT(all[1] - all[0], 0.25f);
    EXPECT_EQ(all[1], 0);
    EXPECT_EQ(all[2], -all[0]);
    unit->Face(-1);
    EXPECT_EQ(distances(), all) << "also when it turns";
    unit->RemoveBuffEffect(DEBUFF_TITAN_STUNNING);
    // Two signs share the middle between them: -0.4, 0 and 0.4 become -0.2 and 0.2.
    EXPECT_EQ(distances(), (std::vector{all[0] / 2, all[2] / 2})) << "they close up";
}

// A castle's number and a bar would be a flicker of mirror writing.
TEST_F(KindViews, BarsReadFromLeftToRightFromTheirFirstPicture) {
    for (ClientKingdom* side : {&Home(), &Enemy()}) {
        const Ref<HealthDisplay> bar = Put(*side, SOLDIER_CLASS::Giant)->GetInChildren<HealthDisplay>();
        bar->UpdateHealthCoreByTween(0.25f, true, false);
        bar->Animate(1);  // it has run down
        DrawList list;
        list.Begin({4000, 4000});
        list.PushView({100, 0, 0, 100, 2000, 2000});
        bar->Draw(list);
        const auto isFurtherLeft = [](const Vertex& a, const Vertex& b) { return a.position.x < b.position.x; };
        const auto [left, right] = std::ranges::minmax_element(list.Vertices(), isFurtherLeft);
        const Vertex& endOfFill = list.Vertices().back();  // what is left is drawn last
        // A quarter is left, so the fill must end left of 40 percent of the width: from 1900 to
        // 2100 that is 1980. On a mirrored bar the fill would lie at the right end and fail, which
        // is why both sides are looked at.
        EXPECT_LT(endOfFill.position.x, Lerp(left->position.x, right->position.x, 0.4f)) << side->ClientID;
    }
}

TEST_F(KindViews, ASquadCallsWithOneVoice) {
    AudioController& audio = *AudioController::Instance;
    const auto voices = [&] {
        return std::ranges::count_if(audio.AudioSources(), [](const Ref<SoundChannel>& channel) {
            return channel->IsPlaying() && channel->GetClip()->Name() == "DEPLOY_SKELETON_ARMY";
        });
    };
    RunFor(3);  // all is silent
    Put(Home(), SOLDIER_CLASS::Skeleton);
    // The whole squad is deployed, yet just one channel may play the call.
    for (const Ref<ClientSoldier>& soldier : Home().Army.back()->Soldiers) soldier->SetDeployState();
    EXPECT_EQ(voices(), 1);
}

TEST_F(KindViews, SpiritAndCoreAreDrawnOverTheGround) {
    for (const SOLDIER_CLASS kind : {SOLDIER_CLASS::TheDeath, SOLDIER_CLASS::Core}) {
        const Ref<ClientSoldier> soldier = Put(Home(), kind);
        soldier->SetZLayerForSoldier();
        EXPECT_NEAR(soldier->transform().Position().z, -6.4f, 0.05f) << NameOf(kind);
    }
}

TEST_F(KindViews, OnlyItsArcherAnswersAVolley) {
    const std::vector<Parameter> points{2.0f, 1.0f, 3.0f};
    // The same command with the same points goes to both. The priest must shoot nothing, though he
    // has a projectile of his own.
    Tell(COMMAND_ID::CLIENT_SET_SOLDIER_FETCHER_TARGETS, *Put(Home(), SOLDIER_CLASS::Priest), points);
    EXPECT_FALSE(World::Find("PriestAttackEff"));
    Tell(COMMAND_ID::CLIENT_SET_SOLDIER_FETCHER_TARGETS, *Put(Home(), SOLDIER_CLASS::Fletcher), points);
    EXPECT_TRUE(World::Find("FletcherArrow"));
}

TEST_F(KindViews, ARocketLeavesNoFire) {
    const Ref<ClientSoldier> bazooka = Put(Home(), SOLDIER_CLASS::Bazooka, {-1, 1});
    bazooka->SetAttackState(Put(Enemy(), SOLDIER_CLASS::Giant), bazooka->Place(), false, 1);
    int framesOfFire = 0;
    for (int frame = 0; frame < 8 * 60; ++frame) {
        World::Step();
        // Counts a frame once, whether one or both are there. Between 11 and 44 frames are
        // allowed, less than three quarters of a second, so a fire that goes on burning fails.
        framesOfFire += World::Find("RocketFlash") || World::Find("Ground_burning");
    }
    EXPECT_GT(framesOfFire, 10);
    EXPECT_LT(framesOfFire, 45);
}

TEST_F(KindViews, AHealingRingComesAndGoes) {
    const Ref<ClientSoldier> giant = Put(Home(), SOLDIER_CLASS::Giant);
    giant->BuffHp(7);
    // A soldier from Put begins without health in the view, so the sum is the healing alone.
    EXPECT_EQ(giant->GetCurrentHp(), 7);
    EXPECT_TRUE(giant->object().Find("HealingHpEff"));
    RunFor(1.2f);
    EXPECT_FALSE(giant->object().Find("HealingHpEff"));
}

// Lightning that goes on from one victim to the next.
TEST_F(KindViews, SparksFlyWhenTheLightningHasArrived) {
    const Ref<ClientSoldier> first = Put(Enemy(), SOLDIER_CLASS::Giant, {0, 1}),
                             next = Put(Enemy(), SOLDIER_CLASS::Giant, {1.5f, 1});
    const auto sparks = [next] { return bool(next->object().Find("DragonStunEffect")); };
    const auto beam = [] { return World::FindComponent<TwoPointElectricLight>(); };
    // Strikes next as if the lightning came from first, whose IDs go in as the parent.
    const auto strike = [&] {
        ClientSoldier::BuffSource source{{SOLDIER_RACE::Undead, SOLDIER_CLASS::Dragon, 1, 1}, ""};
        // The source takes the client as a number, so the ClientID must be one; stoi throws
        // otherwise.
        source.parentClientId = std::stoi(first->ClientID);
        source.parentTeamId = first->TeamID;
        source.parentSoldierId = first->SoldierID;
        next->StartBuffEffect(BUFF_EFFECT_TYPE::DRAGON_ELECTRIC_LIGHT, source);
    };
    strike();
    // The beam is there at once, the sparks follow within 0.07 seconds. Later the beam ends by
    // itself, while the sparks stay until the buff is taken away.
    EXPECT_TRUE(beam());
    EXPECT_FALSE(sparks());
    RunFor(0.07f);
    EXPECT_TRUE(sparks());
    RunFor(0.5f);
    EXPECT_FALSE(beam());
    EXPECT_TRUE(sparks());
    next->RemoveBuffEffect(BUFF_EFFECT_TYPE::DRAGON_ELECTRIC_LIGHT);
    EXPECT_FALSE(sparks());

    // Now the victim dies while the beam is still there, and the beam must go with it.
    strike();
    Kill(*next);
    World::Step();
    EXPECT_FALSE(beam()) << "strikes the dead";
}

TEST_F(KindViews, TheSameRootsTieAgain) {
    const Ref<ClientSoldier> giant = Put(Home(), SOLDIER_CLASS::Giant);
    const auto tie = [giant] {
        giant->StartBuffEffect(BUFF_EFFECT_TYPE::DEBUFF_STUNNING,
                               {{SOLDIER_RACE::Elf, SOLDIER_CLASS::Druid, 1, 1}, ""});
    };
    const auto letGo = [giant] { giant->RemoveBuffEffect(BUFF_EFFECT_TYPE::DEBUFF_STUNNING); };
    tie();
    RunFor(1);
    // The same rope is kept for the rest of the test, so the later checks see whether it is used
    // again and not replaced.
    const Ref<SkeletonRenderer> roots = giant->GetInChildren<DruidMagicRope>()->Get<SkeletonRenderer>();
    EXPECT_EQ(Playing(*roots), "anim_idle");
    // A second tie while the roots hold must not start the animation anew.
    tie();
    EXPECT_EQ(Playing(*roots), "anim_idle") << "they held already";
    letGo();
    RunFor(0.1f);
    // Ties again after 0.1 seconds, while the roots may still be fading; they must start with the
    // tying and end up fully visible.
    tie();
    EXPECT_EQ(Playing(*roots), "anim_tie");
    RunFor(1);
    EXPECT_EQ(roots->color.a, 1);
    letGo();
    RunFor(0.3f);
    EXPECT_EQ(roots->color.a, 0);
}

TEST_F(KindViews, WhoLosesItsTargetStandsAndGoesWhereItWasSent) {
    const Ref<ClientSoldier> giant = Put(Home(), SOLDIER_CLASS::Giant, {0, 1});
    // Sent to the left but drawn to an enemy on the right: x grows while it has the target, and
    // shrinks after it lost it.
    giant->SetTarget({-1, 1}, {}, Put(Enemy(), SOLDIER_CLASS::Giant, {2, 1}));
    RunFor(0.5f);
    const float x = giant->Place().x;
    EXPECT_GT(x, 0.05f);
    giant->OnLoseEnemyTarget();
    EXPECT_EQ(giant->State, SOLDIER_STATE::FIND);
    EXPECT_EQ(Playing(giant->GetSpineSkeleton()), SOLDIER_ANIMATION_NAME::STAND);
    RunFor(0.5f);
    EXPECT_LT(giant->Place().x, x - 0.05f);
}

// In his fire, and while he calls the dead.
TEST_F(KindViews, BanditsAndNecromancersHoldStill) {
    for (const SOLDIER_CLASS kind : {SOLDIER_CLASS::Bandit, SOLDIER_CLASS::Necromancer}) {
        const bool isBandit = kind == SOLDIER_CLASS::Bandit;
        const Ref<ClientSoldier> unit = Put(Home(), kind, {-1, 1});
        isBandit ? unit->OnDeployStateDone() : unit->StartSkill({});
        unit->SetTarget({2, 1}, {}, {});
        // The bandit stands still for his own Duration; the necromancer for as long as his skill
        // lasts, which is about a second here because EndSkill is called then.
        const float x = unit->Place().x, hold = isBandit ? unit->Design_Data.Duration : 1;
        RunFor(hold - 0.1f);
        EXPECT_EQ(unit->Place().x, x) << NameOf(kind);
        if (!isBandit) unit->EndSkill({});
        RunFor(0.5f);
        EXPECT_GT(unit->Place().x, x + 0.05f) << NameOf(kind);
        EXPECT_EQ(Playing(unit->GetSpineSkeleton()), SOLDIER_ANIMATION_NAME::RUN) << NameOf(kind);
    }
}

TEST_F(KindViews, ASpearmanThrowsHisChainAndWaitsForTheNext) {
    const Ref<ClientSoldier> spearman = Put(Home(), SOLDIER_CLASS::Spearman, {-1, 1});
    spearman->SetAttackState(Put(Enemy(), SOLDIER_CLASS::Giant, {0.5f, 1}), spearman->Place(), false, 0);
    // Each round lasts three seconds and begins with the report that an attack is done, which may
    // start the next throw. Throws are counted where a projectile appears after a frame without
    // one; two in the air at once would count as one.
    const auto throws = [spearman](int rounds) {
        int axes = 0;
        bool isFlying = false;
        for (int frame = 0; frame < rounds * 3 * 60; ++frame) {
            if (frame % (3 * 60) == 0) spearman->OnServerSoldierDoneAttack();
            World::Step();
            const bool wasFlying = std::exchange(isFlying, bool(World::FindComponent<Projectile>()));
            axes += isFlying && !wasFlying;
        }
        return axes;
    };
    const int chain = spearman->Design_Data.NumberShoots;
    // Two rounds more than the chain has throws: with 3 in the chain, five reports still bring 3
    // axes.
    EXPECT_EQ(throws(chain + 2), chain);
    spearman->ResetChainsShot();
    // A reset allows a new chain. One throw of it is used here, and after EndSkill no further one
    // may follow.
    EXPECT_EQ(throws(1), 1);
    spearman->StartSkill({});
    spearman->EndSkill({});
    EXPECT_EQ(throws(1), 0) << "his rage is over, and no new chain has begun";
}

TEST_F(KindViews, ABazookaWithoutRocketsReloadsFirst) {
    const Ref<ClientSoldier> bazooka = Put(Home(), SOLDIER_CLASS::Bazooka, {-1, 1});
    bazooka->SetAttackState(Put(Enemy(), SOLDIER_CLASS::Giant), bazooka->Place(), false, 0);
    const auto isReloading = [bazooka] { return Playing(bazooka->GetSpineSkeleton()) == "anim_reload"; };
    while (!isReloading()) World::Step();
    // Measures the reload in steps of 1/60 second; the allowed 0.05 are three steps.
    float seconds = 0;
    for (; isReloading(); World::Step()) seconds += 1 / 60.0f;
    EXPECT_NEAR(seconds, bazooka->Design_Data.ReloadTime, 0.05f);
    // No rocket may be in the air when the reload ends; the shot comes after the next report and
    // one Attack_Speed.
    EXPECT_FALSE(World::FindComponent<Projectile>());
    bazooka->OnServerSoldierDoneAttack();
    RunFor(bazooka->Design_Data.Attack_Speed + 0.1f);
    EXPECT_EQ(Playing(bazooka->GetSpineSkeleton()), SOLDIER_ANIMATION_NAME::ATTACK_2);
}

TEST_F(KindViews, WhoIsPushedBackSlidesAndKeepsLookingAhead) {
    const Ref<ClientSoldier> giant = Put(Home(), SOLDIER_CLASS::Giant, {1, 1});
    // The position alone moves nothing, the buff from the wave has to come with it.
    giant->SetPushbackPosition({0, 1});
    RunFor(0.5f);
    EXPECT_EQ(giant->Place().x, 1);
    const ClientSoldier::BuffSource wave{{SOLDIER_RACE::Spell, SOLDIER_CLASS::DefendingWave, 1, 1}, ""};
    giant->StartBuffEffect(BUFF_EFFECT_TYPE::DEBUFF_PUSH_BACK, wave);
    RunFor(0.5f);
    // It has slid by 0.4 in half a second and is still on the way to 0, so removing the buff must
    // stop it where it is.
    EXPECT_NEAR(giant->Place().x, 0.6f, 0.03f);
    EXPECT_GT(giant->transform().Scale().x, 0);
    giant->RemoveBuffEffect(BUFF_EFFECT_TYPE::DEBUFF_PUSH_BACK);
    RunFor(0.5f);
    EXPECT_NEAR(giant->Place().x, 0.6f, 0.03f);
}

TEST_F(KindViews, MagicBallsShrinkToHalfAndTheNextOneIsWholeAgain) {
    for (const std::string_view ball : {"PriestAttackEff", "ShamanAttackEff"})
        for (int i = 0; i < 2; ++i) {
            const Ref<Projectile> shot = Launch(ball, {0, 1}, {2, 1}, 0.5f, false);
            EXPECT_EQ(shot->transform().LocalScale().x, 1) << ball;
            float last = 1;
            // Reads the size before the step, so last is the size just before the landing and not
            // what follows it.
            for (; !shot->HasLanded(); World::Step()) last = shot->transform().LocalScale().x;
            EXPECT_NEAR(last, 0.5f, 0.03f) << ball;
            RunFor(2);
            EXPECT_FALSE(shot) << ball;
        }
}

TEST_F(KindViews, ACannonStandsAfterALevelUp) {
    // A shot is under way when the cannon is upgraded, and the body must be back at rest a second
    // later.
    Home().Cannon->SetAttackSpellCannonBall({1, 1});
    Home().Upgrade();
    RunFor(1);
    EXPECT_EQ(Playing(*Home().Cannon->BodySkeleton), "anim_stand_cannon_body");
}

TEST_F(KindViews, ARiderPaysOnceAndNobodyInALessonThatGivesNoPoints) {
    const Ref<ClientSoldier> rider = Put(Enemy(), SOLDIER_CLASS::WingsRider);
    const int worth = rider->Design_Data.UpgradePointReward;
    Kill(*rider);
    // The first death does not finish the rider: he stands there and has to be killed again.
    EXPECT_EQ(Playing(rider->GetSpineSkeleton()), "anim_stand");
    RunFor(0.45f);
    Kill(*rider);
    RunFor(4);
    // Two deaths, one reward. The points may need a while to arrive, so four seconds pass before
    // they are read.
    EXPECT_EQ(Home().UpgradeManager.CurrentPointUpgrade, worth);

    Game().Setup.mode = GAME_MODE::TUTORIAL;
    Kill(*Put(Enemy(), SOLDIER_CLASS::Giant));
    RunFor(4);
    EXPECT_EQ(Home().UpgradeManager.CurrentPointUpgrade, worth);
}

TEST_F(KindViews, ARiderSplashesThroughTheRiverOnceHeHasFallen) {
    const Ref<ClientSoldier> rider = Put(Home(), SOLDIER_CLASS::WingsRider, {0, 1});
    // Marches for one step and tells whether the feet splash. It is asked once before and once
    // after the rider's first death.
    const auto splashes = [rider] {
        rider->SetMarchingState();
        World::Step();
        return rider->object().Find("Water_footstep")->IsActive();
    };
    EXPECT_FALSE(splashes());
    Kill(*rider);
    EXPECT_TRUE(splashes());
}

TEST_F(KindViews, OnlyFeetSplashThroughTheRiver) {
    using enum SOLDIER_CLASS;
    for (const SOLDIER_CLASS kind : {Giant, Core, Dragon, TheDeath, DefendingWave, FrozenField, BallistaTower}) {
        const Ref<ClientSoldier> soldier = Put(Home(), kind);
        soldier->SetMarchingState();
        World::Step();
        // The object has to exist on the others too, since it is read without a check; it stays
        // inactive there.
        EXPECT_EQ(soldier->object().Find("Water_footstep")->IsActive(), kind == Giant) << NameOf(kind);
    }
}

TEST_F(KindViews, WhatFloatsOverARiderIsAboveHisHead) {
    const Ref<ClientSoldier> rider = Put(Home(), SOLDIER_CLASS::WingsRider);
    World::Step();
    rider->StartBuffEffect(BUFF_EFFECT_TYPE::DEBUFF_ATTACK_DOWN, {});
    EXPECT_GT(rider->object().Find("AttackDownBuffAvatar")->transform.Position().y,
              rider->GetInChildren<HealthDisplay>(Inactive::Included)->transform().Position().y);
}

TEST_F(KindViews, ASquadAnswersByItsFirstLivingSoldier) {
    Put(Home(), SOLDIER_CLASS::Swordman);
    ClientTeamSoldier& squad = *Home().Army.back();
    World::Step();
    // Just the last soldier becomes a flyer, so the type of the squad tells which soldier it was
    // taken from.
    squad.Soldiers.back()->SoldierType = SOLDIER_TYPE::AIR;
    for (const Ref<ClientSoldier>& soldier : squad.Soldiers)
        if (soldier != squad.Soldiers.back()) Kill(*soldier);
    squad.RefreshTeamType();
    EXPECT_EQ(squad.TeamType, SOLDIER_TYPE::AIR);
    EXPECT_GT(squad.GetSoldierMeshRendererSize().y, 0.2f);
    Kill(*squad.Soldiers.back());
    // With nobody alive the size is zero.
    EXPECT_EQ(squad.GetSoldierMeshRendererSize(), Vec2{});
}

/*
 * Keeps the picture of a wall in step with the battle: it sets the columns and the gate in place,
 * lets the gate move for passing soldiers, and shows damage, collapse and new levels. Each live
 * update measures the soldiers of the wall's own kingdom against the gate and may start an
 * animation; the listener added in Created then settles gate_ when that animation ends. Injure
 * compares hit points with two thresholds read in Initialize. Death stops the damage effect of the
 * standing wall and leaves the collapse to a routine.
 */
#include "battle/client/ClientWall.h"

#include <cmath>

#include "app/audio/AudioController.h"
#include "battle/client/CameraShake.h"
#include "battle/client/ClientKingdom.h"
#include "battle/client/ClientTeamSoldier.h"
#include "battle/client/FieldController.h"
#include "battle/client/GameManagerController.h"
#include "battle/client/PillarDamageEffect.h"
#include "battle/client/StructureLevelUp.h"
#include "battle/views/ClientSoldier.h"
#include "battle/views/HitFlash.h"
#include "design/Structures.h"
#include "foundation/PreDefinePosition.h"

REGISTER_COMPONENT(ClientWall);

using Places = PRE_DEFINE_POSITION;

// Near the gate, in world units.
constexpr float GATE_REACH_X = 0.75f, OPENS_WITHIN_Y = 2, STAYS_OPEN_WITHIN_Y = 1.7f;
// As drawn: an archer stands above the foot of his column, the gate's middle above that of the two feet.
constexpr float ARCHER_ABOVE_FOOT = 0.972f, GATE_ABOVE_MIDDLE = 0.583f;
constexpr Vec3 EMITTER_SCALE{2, 2, 2};
constexpr float SMOKE_ALPHA = 0.75f, SECONDS_OF_WALL_SHAKING = 0.35f;

void ClientWall::Describe(Fields& f) {
    f("gate", Gate_SkeletonAnimation, Needed);
    f("upColumn", UpColumn_SkeletonAnimation, Needed);
    f("downColumn", DownColumn_SkeletonAnimation, Needed);
    f("damage", PillarDamageEffect, Needed);
    f("breakingDamage", BreakingPillarDamageEffect, Needed);
    f("breakExplosion", BreakExplosion, Needed);
    f("ashUp", AshUp, Needed);
    f("ashBottom", AshBottom, Needed);
}

// The listener on completed is what takes gate_ out of ANIMATING after a move. Without it the gate
// would stay as it is after its first move, for UpdatePillarLive has no branch for that state.
void ClientWall::Created() {
    ClientPillar::Created();
    levelUp_ = Get<WallLevelUp>();
    levelUpLights_ = object().GetAllInChildren<LevelUpSpineEff>();
    Gate_SkeletonAnimation->skeleton.completed.Add(this, &ClientWall::Gate_State_End);
}

void ClientWall::Initialize(const Ser_Pillar& pillarData) {
    ClientPillar::Initialize(pillarData);
    gate_ = GATE_STATE::CLOSE;
    Gate_SkeletonAnimation->SetAnimation(GATE_ANIMATION_NAME::STAND, false);
    UpColumn_SkeletonAnimation->SetAnimation(COLUMN_ANIMATION_NAME::UP_STAND, false);
    DownColumn_SkeletonAnimation->SetAnimation(COLUMN_ANIMATION_NAME::DOWN_STAND, false);
    // Reads this object's position and its side, so both must be settled before this call.
    PlaceParts();
    percentToDisplaySmoke_ = DesignHelper::GetDesignHpPercentWallDisplaySmoke();
    percentToDisplayFire_ = DesignHelper::GetDesignHpPercentWallDisplayFire();
    PillarDamageEffect->Initialize();
    PillarDamageEffect->SetEffectScale(EMITTER_SCALE);
    PillarDamageEffect->SetEffectSmokeAlpha(SMOKE_ALPHA);
    BreakingPillarDamageEffect->Initialize();
    BreakingPillarDamageEffect->SetEffectScale(EMITTER_SCALE);
    // The ashes are there from the start but unseen, until Death sets both colours anew.
    AshUp->color.a = AshBottom->color.a = 0;
}

// Below the archers' posts, which are not the same on both sides; each part with the depth of its own foot.
void ClientWall::PlaceParts() {
    const float x = transform().Position().x;
    const float up = (IsHome() ? Places::BLUE_BOW_MAN_UP_POS_Y : Places::RED_BOW_MAN_UP_POS_Y) - ARCHER_ABOVE_FOOT;
    const float down =
        (IsHome() ? Places::BLUE_BOW_MAN_DOWN_POS_Y : Places::RED_BOW_MAN_DOWN_POS_Y) - ARCHER_ABOVE_FOOT;
    // With archers at heights 2 and -1 the feet are at 1.028 and -1.972, their middle at -0.472,
    // and the gate at 0.111.
    const float gate = (up + down) / 2 + GATE_ABOVE_MIDDLE;
    UpColumn_SkeletonAnimation->transform().SetPosition({x, up, DepthAt(up)});
    DownColumn_SkeletonAnimation->transform().SetPosition({x, down, DepthAt(down)});
    AshBottom->object().Parent()->transform.SetPosition({x, down, DepthAt(down)});
    // The leaves hang in a frame of their own, in which they can be shaken.
    Gate_SkeletonAnimation->object().Parent()->transform.SetPosition({x, gate, DepthAt(gate)});
    // A local position, so it is measured inside the frame and does not depend on where the frame
    // was just put. ShakeGate brings the leaves back to it.
    gateOriginPosition_ = Gate_SkeletonAnimation->transform().LocalPosition();
}

// ---- the gate ----

template <class Test>
bool ClientWall::AnySoldier(Test test) const {
    // Looks only at the wall's own army and stops at the first soldier who passes the test.
    // Without a kingdom nobody passes.
    const Ref<ClientKingdom> kingdom = Kingdom();
    if (!kingdom) return false;
    for (const Ref<ClientTeamSoldier>& team : kingdom->Army) {
        // Archers on the wall stand close to the gate all the time and would hold it open; squads
        // that deploy or merely stand are left out as well.
        if (team->standsOnWall || team->State == TEAM_STATE::DEPLOY || team->State == TEAM_STATE::STAND) continue;
        for (const Ref<ClientSoldier>& soldier : team->Soldiers)
            if (test(*soldier, transform().Position().xy() - soldier->transform().Position().xy())) return true;
    }
    return false;
}

void ClientWall::UpdatePillarLive(float updateTime) {
    if (gate_ == GATE_STATE::CLOSE) {
        const bool isHome = IsHome();
        // The vector runs from the soldier to the wall, so its sign tells the side he is on. With
        // a home wall at x = -5, a soldier at -5.5 gives 0.5 and opens the gate; one at -4.5 gives
        // -0.5 and does not. For the other side the signs are reversed. Flyers need no gate.
        const auto wantsOut = [isHome](const ClientSoldier& soldier, Vec2 toWall) {
            return soldier.SoldierType != SOLDIER_TYPE::AIR && std::abs(toWall.x) < GATE_REACH_X &&
                   std::abs(toWall.y) < OPENS_WITHIN_Y && (isHome ? toWall.x > 0 : toWall.x < 0);
        };
        if (AnySoldier(wantsOut)) MoveGate(GATE_ANIMATION_NAME::OPEN);
    } else if (gate_ == GATE_STATE::OPEN) {
        // Here the side does not matter, so that the gate does not close on a soldier who has just
        // stepped through.
        const auto isInTheWay = [](const ClientSoldier&, Vec2 toWall) {
            return std::abs(toWall.x) < GATE_REACH_X && std::abs(toWall.y) < STAYS_OPEN_WITHIN_Y;
        };
        if (!AnySoldier(isInTheWay)) MoveGate(GATE_ANIMATION_NAME::CLOSE);
    }
    ClientPillar::UpdatePillarLive(updateTime);
}

void ClientWall::MoveGate(std::string_view animation) {
    // While this state lasts, UpdatePillarLive starts nothing, so the animation is not begun again
    // at each update.
    gate_ = GATE_STATE::ANIMATING;
    Gate_SkeletonAnimation->SetAnimation(animation, false);
}

// Other animations end here too, such as STAND and BREAK; they leave gate_ as it was.
void ClientWall::Gate_State_End(const TrackEntry& entry) {
    if (entry.Name() == GATE_ANIMATION_NAME::OPEN) gate_ = GATE_STATE::OPEN;
    if (entry.Name() == GATE_ANIMATION_NAME::CLOSE) gate_ = GATE_STATE::CLOSE;
}

void ClientWall::ShakeGate(float strength) {
    constexpr Vec2 PLACES[] = {
        {-0.035f, 0.03f}, {-0.05f, -0.025f}, {0.025f, 0.026f}, {-0.05f, -0.019f}, {0.04f, 0.012f}};
    constexpr float STEP_SECONDS = 0.01f;
    // A blow during a shake is dropped; a second sequence would pull at the same leaves. One shake
    // takes five steps of 0.01 seconds, 0.05 in all.
    if (shake_.IsRunning()) return;
    const Ref<Object> gate = &Gate_SkeletonAnimation->object();
    Sequence steps;
    for (const Vec2 place : PLACES)
        steps.Append(Tween::LocalMove(gate, {place * strength, gateOriginPosition_.z}, STEP_SECONDS));
    // The last step ends away from the resting place, hence the return. The callback holds its own
    // copies of the gate and the place and does not need the wall.
    shake_ = steps.Start().Then([gate, origin = gateOriginPosition_] { gate->transform.SetLocalPosition(origin); });
}

// ---- hits and fall ----

void ClientWall::Injure(int attackPower, int currentHp, int maxHp, SOLDIER_RACE enemyRace, SOLDIER_CLASS enemyClass) {
    ClientPillar::Injure(attackPower, currentHp, maxHp, enemyRace, enemyClass);
    for (const Ref<SkeletonRenderer>& part :
         {Gate_SkeletonAnimation, UpColumn_SkeletonAnimation, DownColumn_SkeletonAnimation})
        FlashRed(*part);
    // With a smoke threshold of 0.5, a fire threshold of 0.25 and 1000 hit points at most, 500
    // shows nothing yet, 499 smokes, 250 still only smokes and 249 burns.
    if (State == PILLAR_STATE::DEATH || float(currentHp) >= percentToDisplaySmoke_ * float(maxHp)) return;
    // The wall itself only smokes; what burns is the fence beside it.
    PillarDamageEffect->ShowDamageEffect(true, true, false);
    const bool isBurning = float(currentHp) < percentToDisplayFire_ * float(maxHp);
    AudioController::Instance->PlayCastleBreakFireLoopSound(isBurning ? 2 : 1);
    if (!isBurning) return;
    FieldController& field = *GameManagerController::Instance->Field_GC;
    field.PlayFenceDamageEffect(IsHome());
    field.SetFenceColorBreak(IsHome(), false);
    // Only a column that does not show HURT yet is switched; otherwise each further hit would
    // start the loop from its beginning.
    for (const Ref<SkeletonRenderer>& column : {UpColumn_SkeletonAnimation, DownColumn_SkeletonAnimation})
        if (const TrackEntry* shown = column->skeleton.Current(); shown && shown->Name() != COLUMN_ANIMATION_NAME::HURT)
            column->SetAnimation(COLUMN_ANIMATION_NAME::HURT, true);
}

void ClientWall::Death() {
    AshUp->color = AshBottom->color = {};
    AudioController::Instance->PlaySound(AudioClipDefines::Instance->EFFECT_DESTROY_TOWER, 1);
    BreakExplosion->Play();
    PillarDamageEffect->StopDamageEffect();
    GameManagerController::Instance->Field_GC->SetFenceColorBreak(IsHome(), true);
    StartRoutine(*this, OnDeathCoroutine());
    BreakingPillarDamageEffect->ShowDamageEffect(true, false, false);
    // The wall falls without a tremor where there is no camera shake.
    if (CameraShake::instance) CameraShake::instance->ShakeCamera(SECONDS_OF_WALL_SHAKING);
}

// Takes 1.2 seconds: one for the collapse, then 0.2 for the fade.
Routine ClientWall::OnDeathCoroutine() {
    constexpr float COLLAPSE_SECONDS = 1, FADE_SECONDS = 0.2f;
    Gate_SkeletonAnimation->SetAnimation(GATE_ANIMATION_NAME::BREAK, false);
    UpColumn_SkeletonAnimation->SetAnimation(COLUMN_ANIMATION_NAME::UP_BREAK, false);
    DownColumn_SkeletonAnimation->SetAnimation(COLUMN_ANIMATION_NAME::DOWN_BREAK, false);
    co_await Seconds{COLLAPSE_SECONDS};
    for (SkeletonRenderer* part :
         {Gate_SkeletonAnimation.get(), UpColumn_SkeletonAnimation.get(), DownColumn_SkeletonAnimation.get()})
        part->AlphaTo(0, FADE_SECONDS).Ease(Ease::Linear);
    // The parts must have faded before clearUnecessary switches them off, or they would vanish at
    // once.
    co_await Seconds{FADE_SECONDS};
    clearUnecessary();
}

// The ashes and what burns on them lie below the upper column.
void ClientWall::clearUnecessary() {
    // Goes through direct children only. The upper column has faded by now, but its object stays
    // active for the sake of what hangs below it.
    for (size_t i = 0; i < object().ChildCount(); ++i)
        if (const Ref<Object> part = object().Child(i); part != &UpColumn_SkeletonAnimation->object())
            part->SetActive(false);
}

// ---- levels ----

void ClientWall::ShowLevelUpEffect() {
    for (const Ref<LevelUpSpineEff>& light : levelUpLights_) {
        light->PlaySpineAnimation("light_gate", false);
        light->Sparkle();
    }
}

void ClientWall::Upgrade(int level, int playerLevel) {
    const Ser_Pillar next = DesignHelper::GetDesignPillarWall(level, playerLevel);
    RaiseMaxHp(HitPointsOf(next));
    // The new maximum is set before the lights and the new look, and before the archers' text
    // below, which is given currentHp_.
    ShowLevelUpEffect();
    levelUp_->LeveUpWalls(IsHome(), level, Arena(), true);
    for (const Ref<ClientTeamSoldier>& team : Kingdom()->Army)
        if (team->standsOnWall && !team->Soldiers.empty()) team->Soldiers.front()->UpgradeHpText(currentHp_);
}

void ClientWall::RefreshSpinePillar() {
    // Shows the look of level 1; the last argument is false here and true in Upgrade.
    levelUp_->LeveUpWalls(IsHome(), 1, Arena(), false);
}

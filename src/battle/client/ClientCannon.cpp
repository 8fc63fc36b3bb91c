/*
 * Plays the cannon's shots, wounds and fall on the screen. SetAttackState and SetFindingState set
 * the state and the target, and UpdateCannon runs the clock of a shot only in ATTACK: rest,
 * movement, ball, end. A spell's shot goes past that clock and takes its ball from the pool at
 * once. SetDeathState starts the losing animation, and its end, reported to State_End, removes the
 * object.
 */
#include "battle/client/ClientCannon.h"

#include <cmath>

#include "app/audio/AudioController.h"
#include "battle/client/FieldController.h"
#include "battle/client/GameManagerController.h"
#include "battle/client/StructureLevelUp.h"
#include "battle/sim/ServerCannon.h"
#include "battle/views/Aiming.h"
#include "battle/views/ClientCannonBallSpellSprite.h"
#include "battle/views/HitFlash.h"
#include "battle/views/Projectile.h"
#include "engine/scene/Pool.h"
#include "foundation/PoolingName.h"

REGISTER_COMPONENT(ClientCannon);

constexpr std::string_view BODY_LOSE_ANIM_NAME = "anim_lose_cannon_body";
constexpr float HASTE_OF_SPELLS = 8;
constexpr float HIGH_ON_THE_FIELD = 1;  // as high as the muzzle, where no arc is needed
// The z of an ordinary ball at both ends of its flight.
constexpr float BEFORE_ALL = -4.5f;

void ClientCannon::Describe(Fields& f) {
    f("body", BodySkeleton, Needed);
    f("foot", FootSkeleton, Needed);
    f("muzzle", Bulleye, Needed);
    f("spellMuzzle", BulleyeSpell, Needed);
}

void ClientCannon::Created() {
    VellGameObject::Created();
    levelUp_ = Get<CannonLevelUp>();
    BodySkeleton->skeleton.completed.Add(this, &ClientCannon::State_End);
}

void ClientCannon::Initialize(const std::string& clientID, Vec3 position, float attackSpeed) {
    ClientID = clientID;
    transform().SetPosition(position);
    // On the right half it is turned over to face the other side.
    if (position.x > 0) transform().SetLocalScale({-1, 1, 1});
    isAttackOnce_ = isShooted_ = false;
    State = CANNON_STATE::STOP;
    // The clock starts with its rest already served, so the first update in ATTACK begins a shot
    // without waiting.
    timeToAttack_ = attackSpeed;  // ready to shoot
    SetAnimation(STAND_ANIM, true, 1);
}

void ClientCannon::AssignData(int damage, float attackSpeed, float attackRadius, float explosionAOE,
                              float maxTimeAttack, float timeAttackDealDamage) {
    Upgrade(damage, attackSpeed, attackRadius, explosionAOE);
    MaxTimeAttack = maxTimeAttack;
    TimeAttackDealDamage = timeAttackDealDamage;
}

void ClientCannon::Upgrade(int damage, float attackSpeed, float attackRadius, float explosionAOE) {
    Damage = damage;
    AttackSpeed = attackSpeed;
    AttackRadius = attackRadius;
    ExplosionAOE = explosionAOE;
}

// Barrel and wheels always move together.
void ClientCannon::SetAnimation(ANIM animIndex, bool isLoop, float timeScale) {
    // Both tables follow the order of ANIM. Only the barrel takes the time scale, so a spell's
    // haste leaves the wheels at their own pace; it is set on every call, so the haste does not
    // linger.
    constexpr std::string_view BODY[] = {BODY_LOSE_ANIM_NAME, "anim_shoot_3", "anim_stand_cannon_body"};
    constexpr std::string_view FOOT[] = {"anim_lose_wheel", "anim_wheel", "anim_stand_wheel"};
    BodySkeleton->SetAnimation(BODY[animIndex], isLoop);
    BodySkeleton->timeScale = timeScale;
    FootSkeleton->SetAnimation(FOOT[animIndex], isLoop);
}

Routine ClientCannon::SetDelayAnimation(ANIM animIndex, bool isLoop) {
    co_await NextFrame{};
    SetAnimation(animIndex, isLoop, 1);
}

// ---- shots ----

void ClientCannon::SetFindingState() {
    State = CANNON_STATE::FINDING;
    EnemyTarget_ = {};
}

void ClientCannon::SetAttackState(const BattleTarget& target) {
    State = CANNON_STATE::ATTACK;
    EnemyTarget_ = target;
}

void ClientCannon::UpdateCannon(float updateTime) {
    if (State != CANNON_STATE::ATTACK) return;
    // The clock stands still outside ATTACK and is not reset by a new target, so an interrupted
    // shot goes on from where it stopped.
    timeToAttack_ += updateTime;
    if (timeToAttack_ < AttackSpeed) return;
    // One step at most per call. With AttackSpeed 2, TimeAttackDealDamage 0.5 and MaxTimeAttack 1,
    // the movement starts at 2, the ball leaves at 2.5 and the clock returns to 0 at 3. After a
    // long frame the ball still goes first and the reset waits for the next call.
    // TimeAttackDealDamage has to be below MaxTimeAttack, or the reset can come before the ball.
    if (!isAttackOnce_) {
        isAttackOnce_ = true;
        Attack();
    } else if (timeToAttack_ >= AttackSpeed + TimeAttackDealDamage && !isShooted_) {
        isShooted_ = true;
        Fire();
        AudioController::Instance->PlaySound(AudioClipDefines::Instance->ATK_BASE, 1);
    } else if (timeToAttack_ >= AttackSpeed + MaxTimeAttack) {
        timeToAttack_ = 0;
        isAttackOnce_ = isShooted_ = false;
    }
}

void ClientCannon::Fire() {
    // Aimed when the ball leaves, not when the movement began, so it goes to where the target is
    // now.
    const Ref<Object> target = EnemyTarget_ ? EnemyTarget_->GetTransform() : nullptr;
    if (!target) return;  // it has left the field while the fuse burned
    const Vec2 place = target->transform.Position().xy();
    const bool isLongDistance = IsFar(place);
    const bool isDirectly = place.y >= HIGH_ON_THE_FIELD;
    // Height decides before distance: a target at y 1 or above gets the direct flight, however far
    // it is. Below that, far targets get the long flight with an arc and near ones the short
    // flight.
    const float seconds = isDirectly       ? ServerCannon::CANNON_BALL_FLY_DIRECTLY_DURATION
                          : isLongDistance ? ServerCannon::CANNON_BALL_FLY_DURATION
                                           : ServerCannon::CANNON_BALL_FLY_INSTANT_DURATION;
    const Ref<Projectile> ball =
        Launch("CannonBall", {Bulleye->transform.Position().xy(), BEFORE_ALL}, {PointOnBody(EnemyTarget_), BEFORE_ALL},
               seconds, isLongDistance && !isDirectly);
    if (ball && !isLongDistance) ball->HideArrowSprite();  // only where it lands is seen
}

void ClientCannon::SetAttackSpellCannonBall(Vec3 position) {
    // Takes the cannon out of ATTACK, so ordinary shots pause until SetAttackState is called
    // again.
    State = CANNON_STATE::SPELL_ATTACK;
    SetAnimation(ATTACK_ANIM, false, HASTE_OF_SPELLS);
    const bool isHome = GameManagerController::GetIsHome(ClientID);
    // The pool names the ball by whom it hits.
    const Ref<Object> taken =
        Pool::Take(isHome ? POOLING_NAME::CANNON_BALL_SPELL_RED : POOLING_NAME::CANNON_BALL_SPELL_BLUE);
    // Without a ball the movement still plays, but nothing flies.
    if (!taken) return;
    // The host's x is turned to this player's view: with a flip of -1, 3 becomes -3. Height is the
    // same for both.
    const Vec3 target{position.x * GameManagerController::GetFlipFromWorld().x, position.y};
    const Ref<ClientCannonBallSpellSprite> ball = taken->Get<ClientCannonBallSpellSprite>();
    ball->InitializeSpell(BulleyeSpell->transform.Position(), target, SecondsOfSpell(target.xy()), IsFar(target.xy()),
                          isHome ? 1 : -1);
    ball->Fire();
}

bool ClientCannon::IsFar(Vec2 target) const {
    // Only the distance along x counts, measured from the barrel's own place.
    return std::abs(BodySkeleton->transform().Position().x - target.x) > ServerCannon::DISTANCE_TO_SHOT_CANNON_BALL;
}

float ClientCannon::SecondsOfSpell(Vec2 target) const {
    // The same order of choice as in Fire, with the durations of spells.
    if (target.y >= HIGH_ON_THE_FIELD) return ServerCannon::SPELL_CANNON_BALL_FLY_DIRECTLY_DURATION;
    return IsFar(target) ? ServerCannon::SPELL_CANNON_BALL_FLY_DURATION
                         : ServerCannon::SPELL_CANNON_BALL_FLY_INSTANT_DURATION;
}

// ---- hits, levels, the end ----

void ClientCannon::PlayInjureAnimation() {
    FlashRed(*BodySkeleton);
    FlashRed(*FootSkeleton);
}

void ClientCannon::SetOpacity(float alpha) {
    BodySkeleton->color.a = FootSkeleton->color.a = alpha;
}

void ClientCannon::LevelUpCannon(int level) {
    const MINI_MAP arena = GameManagerController::Instance->Field_GC->GetMiniMapID(ClientID);
    // Level 1 is the look that ClientCastle sets at the start, so the last argument is true only
    // from level 2 on.
    levelUp_->LevelUpCannon(GameManagerController::GetIsHome(ClientID), level, arena, level > 1);
}

void ClientCannon::SetDeathState() {
    StopRoutines(*levelUp_);  // a new level's look that was on its way
    // A tween still running could go on changing the parts after the castle has set their opacity
    // to 0.
    for (const Ref<SkeletonRenderer>& part : {BodySkeleton, FootSkeleton}) Tween::DropAll(*part);
    Death();
    State = CANNON_STATE::DEATH;
}

void ClientCannon::State_End(const TrackEntry& entry) {
    // Other animations report their end here as well; only the losing one removes the cannon, a
    // moment later.
    if (entry.Name() == BODY_LOSE_ANIM_NAME) DestroyVellGameObject(0.1f);
}

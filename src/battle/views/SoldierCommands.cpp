// What the host's commands do to a soldier's view, and its animations.
#include <cmath>

#include "app/audio/AudioController.h"
#include "battle/client/BattleReports.h"
#include "battle/client/ClientPillar.h"
#include "battle/views/BuffHpController.h"
#include "battle/views/ClientSoldier.h"
#include "battle/views/HitFlash.h"
#include "battle/views/ParticleSystemAutoDestroy.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"

using Animation = SOLDIER_ANIMATION_NAME;

// Seconds that SetDeathState waits before it removes the unit itself, should State_Complete not
// have done so by then.
constexpr float LONGEST_DEATH = 2;
// Seconds between blows. Above this the unit stands between two attacks; at or below it
// State_Complete leaves the finished attack on the track for the next one to replace.
constexpr float SHORTEST_PERIOD_WITH_REST = 0.11f;
// A shorter range than this counts as fighting hand to hand, the only case in which State_Event
// lets stone chips fly.
constexpr float ARMS_LENGTH = 1;
constexpr float CORRECTION = 0.05f;  // seconds; also the distance from which on it is worth one
constexpr float FASTEST_SLIDE = 2;   // a second, which nobody sees as a jump

static AudioController& Audio() {
    return *AudioController::Instance;
}
static const AudioClipDefines& Sounds() {
    return *AudioClipDefines::Instance;
}

// ---- animation ----

bool ClientSoldier::CheckIsPlayingAnimation(std::string_view name) const {
    const TrackEntry* const entry = skeleton_->skeleton.Current();
    return entry != nullptr && entry->Name() == name;
}

// Attacks and runs follow the unit's own rates; whatever else is played, deaths included, keeps
// its drawn speed. The fade in Begin counts on that, since it reckons with the unscaled length.
float ClientSoldier::PaceOf(std::string_view animation) const {
    return Animation::IsAttack(animation) ? attackTimeScale_ : animation == Animation::RUN ? speedScale_ : 1;
}

// A run that is already playing is left alone, or each repeated order would start its cycle anew.
// Victory refuses every later animation that comes through here; only SetPlayAnimationImmediately
// or a cleared track gets past it.
void ClientSoldier::SetPlayAnimation(std::string_view name, bool isLoop) {
    if (name == Animation::RUN && CheckIsPlayingAnimation(Animation::RUN)) return;
    if (CheckIsPlayingAnimation(Animation::VICTORY)) return;
    Begin(skeleton_->SetAnimation(name, isLoop), name);
}

// Cuts straight to the animation, even out of a victory. The two deaths are tried under their
// other names first; a figure that has no such animation at all is logged and destroyed, as it
// would otherwise never reach the end of the animation that removes it.
void ClientSoldier::SetPlayAnimationImmediately(std::string_view name, bool isLoop) {
    const auto isDrawn = [this](std::string_view animation) { return skeleton_->skeleton.HasAnimation(animation); };
    if (name == Animation::DEATH && !isDrawn(name)) name = Animation::DEATH_ELSEWHERE;
    if (name == Animation::DEATH_2 && !isDrawn(name)) name = Animation::DEATH_2_ELSEWHERE;
    if (!isDrawn(name)) {
        Log::Error("[ClientSoldier]" + object().Name() + " Animation not fault: " + std::string(name));
        return DestroySoldier();
    }
    TrackEntry& entry = skeleton_->SetAnimation(name, isLoop);
    // No blending with the animation before. This has to be set on the new entry, so it comes
    // after SetAnimation.
    entry.mixDuration = 0;
    Begin(entry, name);
}

// Soldiers of a squad neither march nor blink as one.
void ClientSoldier::OutOfStep(TrackEntry& entry) const {
    constexpr float BETWEEN_NEIGHBOURS = 0.38f;  // of a round
    // Each step in SoldierID + TeamID shifts the start by 0.38 of a round, and fmod drops whole
    // rounds: a sum of 1 starts at 0.38, a sum of 3 at 1.14, which is 0.14. Negative sums count as
    // 0, because fmod would keep their sign and give a time before the start.
    entry.trackTime = entry.Length() * std::fmod(BETWEEN_NEIGHBOURS * float(std::max(SoldierID + TeamID, 0)), 1.0f);
}

// Both ways of playing an animation end here. Pace belongs to the entry, so it is set anew each
// time. Only loops are shifted: a blow or a death that began in its middle would lose its first
// part.
void ClientSoldier::Begin(TrackEntry& entry, std::string_view name) {
    entry.timeScale = PaceOf(name);
    if (entry.loop) OutOfStep(entry);
    if (!Animation::IsDeath(name)) return;
    if (Race == SOLDIER_RACE::Titan) Audio().PlaySound(Sounds().TITAN_ROAR, 1);
    // Its last moment, in which the drawing sinks into the ground, is hidden by dust.
    constexpr float FADE = 0.3f, BEFORE_ITS_END = 0.32f, DUST_SIZE = 0.8f, BEFORE_IT = 0.01f;
    // The fade starts 0.32 s before the end and takes 0.3 s, so a death of 1 s fades from 0.68 to
    // 0.98, just before State_Complete destroys the unit. For a death shorter than 0.32 s the
    // delay is held at 0.
    skeleton_->AlphaTo(0, FADE)
        .Ease(Ease::Linear)
        .Delay(std::max(0.0f, entry.Length() - BEFORE_ITS_END))
        .OnStart([this] {
            // Read when the fade begins, not when the death does, so the dust rises where the body
            // has come to lie. Its x is the middle of the drawing, which may have fallen to one
            // side of the feet.
            const Vec3 feet = transform().Position();
            const Vec3 body{skeleton_->Bounds().Center().x, feet.y, feet.z - BEFORE_IT};
            if (IsOnFoot()) PlayEffect("smoke_hero_down", body, DUST_SIZE * Bulk());
        });
}

// Loops come here after every round, which gives a running titan one breath a round. For attacks
// and deaths, which are played once, this is where the next step is chosen: rest or removal.
void ClientSoldier::State_Complete(const TrackEntry& entry) {
    const std::string_view name = entry.Name();
    if (Animation::IsAttack(name)) {
        // The next attack cuts off a quick unit's last one.
        if (Design_Data.Attack_Speed - Design_Data.CardUpgradeData.ReduceAtkSpeed > SHORTEST_PERIOD_WITH_REST)
            SetPlayAnimation(Animation::STAND, true);
    } else if (Animation::IsDeath(name)) {
        if (Race == SOLDIER_RACE::Titan) Audio().PlaySound(Sounds().TITAN_FALL, 1);
        DestroySoldier();
    } else if (name == Animation::RUN && Race == SOLDIER_RACE::Titan) {
        Audio().PlaySound(Sounds().TITAN_BREAH, 1);
    }
}

// The blow lands at a moment marked in the animation, not when the attack begins. The target may
// be lost in between; then the sound is still heard, but no arrow flies and no chips do.
void ClientSoldier::State_Event(const TrackEntry&, std::string_view event) {
    if (event != EVENT_SPINE_ANIMATION_NAME::DEAL_DAMAGE) return;
    if (JobClass == SOLDIER_CLASS::BowMan)
        Audio().PlaySound(Sounds().ATK_TOWER, 1);
    else
        Audio().PlaySoldierAtkSound(Race, JobClass);
    if (!EnemyTarget_) return;
    ShotArrow();
    if (const Ref<ClientPillar> structure = EnemyTarget_.As<ClientPillar>();
        structure && Design_Data.Range < ARMS_LENGTH)
        HitStone(*structure);
}

// Chips fly where a blade meets a wall; units that are hit spark by themselves.
void ClientSoldier::HitStone(const ClientPillar& structure) const {
    // The chips appear on the side of the structure that faces the soldier, at the soldier's own
    // height. With a wall at x = 5 and a soldier at x = 3 that is 5 - 0.25 = 4.75; a main pillar
    // uses its bound range instead of the 0.25.
    constexpr float SHOULDER = 0.4f, IN_FRONT = 0.3f, HALF_A_WALL = 0.25f;
    const Vec3 place = transform().Position();
    const float x = structure.transform().Position().x,
                depth = structure.IsMainPillar ? structure.GetBoundRange() : HALF_A_WALL;
    PlayEffect("stone_spark", {x + (place.x < x ? -depth : depth), place.y + SHOULDER, place.z - IN_FRONT});
}

// Played once, not looped, so that State_Complete can bring the unit back to standing. Units with
// a fixed order of blows override this.
void ClientSoldier::Attack() {
    SetPlayAnimation(Random::Shared().Int(0, 10) <= 4 ? Animation::ATTACK_2 : Animation::ATTACK_1, false);
}

// ---- states ----

void ClientSoldier::SetDeployState() {
    State = SOLDIER_STATE::DEPLOY;
    if (SoldierID == 0) Audio().PlaySoldierDeploySound(Race, JobClass);  // one voice for the squad
    // Switched both ways, since PlayOnDeathAnim turns the particles off and a view without the
    // golden skin must not show them.
    if (goldenParticles_) goldenParticles_->SetActive(skinType_ == SOLDIER_SKIN_TYPE::Golden);
}

void ClientSoldier::SetMarchingState() {
    // The death fade and FadeAway bring alpha down to 0; a unit that marches or looks for a target
    // has to be visible again.
    skeleton_->color.a = 1;
    State = SOLDIER_STATE::MARCHING;
}

// Changes the state but leaves the animation as it is; SetFindState is the same with a change to
// standing.
void ClientSoldier::LookForTarget() {
    skeleton_->color.a = 1;
    State = SOLDIER_STATE::FIND;
}

void ClientSoldier::SetFindState() {
    LookForTarget();
    SetPlayAnimation(Animation::STAND, true);
}

// Marks the unit as dead and runs its bar down to 0, but starts no animation: that is
// PlayOnDeathAnim's part. From here on Injure leaves the bar alone.
void ClientSoldier::SetDeathState() {
    State = SOLDIER_STATE::DEATH;
    UpdateHealthCoreByTween(0, MaxHp(), true, true);
    // An animation that never ends must not keep a dead unit on the field.
    object().After(LONGEST_DEATH, [this] {
        // The state is asked again because the unit may have left DEATH during the two seconds,
        // and then it must stay.
        if (State == SOLDIER_STATE::DEATH) DestroySoldier();
    });
}

// ---- targets ----

void ClientSoldier::SetTarget(Vec3 targetPosition, Vec2 offsetTargetPosition, const BattleTarget& target) {
    // A unit on its way to a target is in FIND too; there is no separate state for the approach.
    State = SOLDIER_STATE::FIND;
    const Vec2 toTarget = targetPosition.xy() - Place();
    // Length is dropped and only the direction kept: from (1, 0) to (4, 4) is (3, 4), of length 5,
    // which gives (0.6, 0.8).
    directionToTarget_ = toTarget.Normalized();
    targetPosition_ = targetPosition;
    EnemyTarget_ = target;
    enemyOffsetPosition_ = offsetTargetPosition;
    Face(directionToTarget_.x);
    // A unit that already stands on the spot has no way to run and keeps its present animation.
    if (toTarget != Vec2{}) SetPlayAnimation(Animation::RUN, true);
}

// Forgets the target and the attack under way, but touches neither state nor animation.
// OnLoseEnemyTarget is the counterpart that makes the unit stand and look around.
void ClientSoldier::SetOnLoseTarget() {
    isAttackOnce_ = false;
    timeToAttack_ = 0;
    EnemyTarget_ = {};
}

void ClientSoldier::OnLoseEnemyTarget() {
    EnemyTarget_ = {};
    SetFindState();
}

// Turns to another soldier without a change of state, animation or offset. The new target is read
// at once, so it must not be null.
void ClientSoldier::ChangeTarget(Ref<ClientSoldier> newTarget) {
    EnemyTarget_ = newTarget;
    targetPosition_ = newTarget->Place();
    directionToTarget_ = (targetPosition_.xy() - Place()).Normalized();
}

// Takes up the fighting position but strikes no blow yet. Clearing the direction ends the
// approach, and the unit then slides to where the host has it.
void ClientSoldier::SetAttackState(const BattleTarget& target, Vec3 soldierPosition, bool isHookAttack,
                                   int currentNumBullet) {
    isHookAttack_ = isHookAttack;
    EnemyTarget_ = target;
    currentNumBullet_ = currentNumBullet;
    State = SOLDIER_STATE::ATTACK;
    directionToTarget_ = {};
    FaceTarget();
    SetZLayerForSoldier();
    // Gaps up to 0.05 are ignored. A larger one is closed at no more than 2 a second: 1 takes 0.5
    // s, while 0.08 would take 0.04 s and is stretched to 0.05. The ground object keeps its own z.
    if (const float distance = Distance(Place(), soldierPosition.xy()); distance > CORRECTION)
        Tween::Position(Ground(), {soldierPosition.xy(), Ground()->transform.Position().z},
                        std::max(CORRECTION, distance / FASTEST_SLIDE))
            .Ease(Ease::Linear);
    // Only a run is stopped; a blow that is still being played may finish.
    if (CheckIsPlayingAnimation(Animation::RUN)) SetPlayAnimation(Animation::STAND, true);
}

// Clears the same two fields as SetOnLoseTarget, but the target stays for the next blow.
void ClientSoldier::OnServerSoldierDoneAttack() {
    timeToAttack_ = 0;
    isAttackOnce_ = false;
}

// Both values are left unused; the call only renews the drawing order.
void ClientSoldier::SetPositionAndVelocity(Vec3, Vec3) {
    SetZLayerForSoldier();
}

// Only notes the destination and raises the flag; nothing moves in this call.
void ClientSoldier::SetPushbackPosition(Vec3 position) {
    pushBackDes_ = position;
    isPushBack_ = true;
}

// ---- hits ----

int ClientSoldier::FromHost(int hp) const {
    // Before the first hit no maximum of the host is known; the value is then taken as it is,
    // which also keeps the division below from a zero.
    if (lastServerMaxHP_ == MaxHp() || lastServerMaxHP_ <= 0) return hp;
    // Keeps the share of health rather than the number: 50 of the host's 100 becomes 60 where this
    // view's maximum is 120.
    return int(std::nearbyint(float(hp) / float(lastServerMaxHP_) * float(MaxHp())));
}

// No maximum comes with this call, so the value is scaled by the one that the last SetAttackInjure
// brought.
void ClientSoldier::RefreshHp(int currentHp) {
    currentHp_ = FromHost(currentHp);
    UpdateHealthCoreByTween(currentHp_, MaxHp(), true, true);
}

void ClientSoldier::BuffHp(int currentHp) {
    constexpr Vec3 BEHIND_ITS_FEET{0, 0, 0.1f};
    if (Race == SOLDIER_RACE::Spell) return;
    RefreshHp(currentHp);
    // The bar is already up to date here; without a ring only the glow is missing.
    if (const Ref<Object> ring = Wear(BuffHpController::HEALING_PREFAB_NAME, BEHIND_ITS_FEET))
        ring->Get<BuffHpController>()->PlayHealingEffect();
}

void ClientSoldier::SetAttackInjure(int power, bool, SOLDIER_RACE race, SOLDIER_CLASS soldierClass, int currentHp,
                                    int maxHp) {
    // Must come before FromHost, which divides by it.
    lastServerMaxHP_ = maxHp;
    currentHp_ = FromHost(currentHp);
    BattleReports::Hit(*this, {race, soldierClass}, power);
    Injure();
}

// Brings no new health: the blow is shown and the bar drawn again from the value known last.
void ClientSoldier::IBattleObjectInjure(int) {
    Injure();
}

void ClientSoldier::Injure() {
    InjureAnimation();
    // A dead unit's bar is on its way to 0, and a late hit must not lift it again.
    if (State != SOLDIER_STATE::DEATH) UpdateHealthCoreByTween(currentHp_, MaxHp(), true, true);
}

void ClientSoldier::InjureAnimation() {
    constexpr Color SHINE{0.42f, 0.27f, 0.22f, 1};
    constexpr float PRESSED_BY_A_BLOW = 0.09f, SPREAD = 0.12f, CHEST = 0.12f, IN_FRONT = 0.05f;
    if (skeleton_->shine.a > 0) return;  // hits that follow at once are one blow
    FlashRed(*skeleton_, SHINE);
    skeleton_->Press(PRESSED_BY_A_BLOW);
    Random& random = Random::Shared();
    // The spark lands up to 0.12 to either side of the body point and between 0 and 0.24 above it,
    // so that repeated blows do not all hit one spot.
    const Vec2 place = transform().ToWorld(BodyPoint().xy()) +
                       Vec2{random.Real(-SPREAD, SPREAD), CHEST + random.Real(-SPREAD, SPREAD)};
    PlayEffect("hit_spark", {place, transform().Position().z - IN_FRONT});
}

// ---- the end ----

void ClientSoldier::PlayOnDeathAnim(bool) {
    if (goldenParticles_) goldenParticles_->SetActive(false);
    if (waterFootStep_) waterFootStep_->SetActive(false);
    if (CheckIsPlayingAnimation(Animation::VICTORY)) skeleton_->skeleton.ClearTrack();  // which lets nothing else begin
    OnDeath();
}

void ClientSoldier::OnDeath() {
    InjureAnimation();
    SetDeathAnimation();
    while (!BuffedList_.empty()) RemoveBuffEffect(BuffedList_.back().Buff_Type);  // and what it wore for them
    // Taken off by its name, whether or not a buff in the list stood for it.
    TakeOff(BUFF_EFFECT_PREFAB_NAME::DRAGON_ATTACK_ELECTTRIC_NAME);
}

// Goes the immediate way, so the fall begins without blending and finds its animation under either
// name.
void ClientSoldier::SetDeathAnimation() {
    Audio().PlaySoldierDieSound(Race, JobClass);
    SetPlayAnimationImmediately(Animation::DEATH, false);
}

// The other fall goes through SetPlayAnimation, which a victory would refuse; PlayOnDeathAnim has
// cleared the track by then.
void ClientSoldier::FallOnItsBack() {
    Audio().PlaySoldierDieSound(Race, JobClass);
    SetPlayAnimation(Animation::DEATH_2, false);
}

// An end without a death animation: no State_Complete follows, so a timer removes the unit, 0.1 s
// after it has become invisible.
void ClientSoldier::FadeAway() {
    constexpr float FADE = 0.5f, GONE = 0.6f;
    skeleton_->AlphaTo(0, FADE).Ease(Ease::Linear);
    object().After(GONE, [this] { DestroySoldier(); });
}

void ClientSoldier::Victory() {
    SetPlayAnimation(Animation::VICTORY, true);
    TakeOff(BUFF_EFFECT_PREFAB_NAME::SLOW_DOWN_DEBUFF_NAME);
    TakeOff(BUFF_EFFECT_PREFAB_NAME::DRAGON_ATTACK_ELECTTRIC_NAME);
    RemoveBuffEffect(BUFF_EFFECT_TYPE::DRAGON_ELECTRIC_LIGHT);
    RemoveBuffEffect(BUFF_EFFECT_TYPE::PRISM_HOOK_EFFECT);
}

// Leaves the field like a fallen unit, through the fade in Begin and the removal in
// State_Complete, but without the cry and without the DEATH state.
void ClientSoldier::Lose() {
    SetPlayAnimation(Animation::DEATH, false);
}

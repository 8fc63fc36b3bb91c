/*
 * Shows one soldier of the match on this player's screen. Initialize fills it from the host's
 * record, UpdateSoldier then runs the handler of the current State each frame, and Reset clears it
 * for the pool. Movement is applied to Ground(), while facing, leaning and depth are applied to
 * the soldier's own transform. The attack timer, target and stun flags are shared by the handlers,
 * and ImportNetworkData can overwrite state, hit points and target from a snapshot.
 */
#include "battle/views/ClientSoldier.h"

#include "battle/client/CameraFixSize.h"
#include "battle/client/ClientKingdom.h"
#include "battle/client/ClientPillar.h"
#include "battle/client/ClientTeamSoldier.h"
#include "battle/client/GameManagerController.h"
#include "battle/client/KingdomManagerClient.h"
#include "battle/net/StateSnapshot.h"
#include "battle/views/HealthDisplay.h"
#include "battle/views/ParticleSystemAutoDestroy.h"
#include "battle/views/PoolingSystemHelper.h"
#include "battle/views/TwoPointBeam.h"
#include "design/SoldierData.h"
#include "foundation/ExtensionHelper.h"
#include "foundation/PreDefinePosition.h"

REGISTER_COMPONENT(ClientSoldier);

using Places = PRE_DEFINE_POSITION;

constexpr float ARRIVED = 0.01f;
constexpr float BLUE_BAR_LOWERED = 0.2f, RED_BAR_LOWERED = 0.3f;  // on very wide screens
constexpr float OFF_ITS_PLACE = 0.06f;
// One and a half frames at 60 per second, or 0.025 seconds.
constexpr float LATE_HITS_ARE_TOLD_AFTER = 1.5f / 60;

// ---- its life ----

void ClientSoldier::Describe(Fields& f) {
    f("ropePosition", Debuff_Rope_Position);
    f("ropeScale", DruidRopeScale);
    f("muzzle", Bulleye);
    f("isDrawnLookingLeft", isDrawnLookingLeft);
}

void ClientSoldier::Created() {
    VellGameObject::Created();
    skeleton_ = FindSkeleton();
    skeleton_->skeleton.ended.Add(this, &ClientSoldier::State_End);
    skeleton_->skeleton.completed.Add(this, &ClientSoldier::State_Complete);
    skeleton_->skeleton.keyed.Add(this, &ClientSoldier::State_Event);
    healthDisplay_ = GetInChildren<HealthDisplay>(Inactive::Included);
    if (healthDisplay_) {
        // Remembered before the bar is lowered for wide screens, so BarPlace works from the place
        // given in the prefab.
        HealethDisplayControllerPosition = healthDisplay_->transform().LocalPosition();
        if (CameraFixSize::IsScreenVeryWide()) {
            const float lowered = skeleton_->Look().starts_with("red") ? RED_BAR_LOWERED : BLUE_BAR_LOWERED;
            healthDisplay_->transform().SetLocalPosition(HealethDisplayControllerPosition - Vec3{0, lowered, 0});
        }
    }
    originalLocalScale_ = transform().LocalScale();
    waterFootStep_ = object().Find("Water_footstep");
    goldenParticles_ = object().Find("GoldSparkle");
}

void ClientSoldier::Enabled() {
    // No blending, or the soldier would glide out of whatever pose it had before.
    skeleton_->SetAnimation(SOLDIER_ANIMATION_NAME::STAND, true).mixDuration = 0;
}

void ClientSoldier::StandOn(Ref<Object> ground, Vec2 elbowRoom) {
    ground_ = ground;
    object().SetParent(ground);
    transform().SetLocalPosition(elbowRoom);
}

void ClientSoldier::LeaveSquad() {
    // Keeping the world placement stops the soldier from jumping when its parent goes.
    object().SetParent(nullptr, Keep::World);
    ground_ = nullptr;
}

void ClientSoldier::Initialize(const Ser_Soldier& soldierData, Ref<ClientTeamSoldier> team) {
    team_ = team;
    Design_Data = soldierData;
    ClientID = soldierData.ClientID;
    KingdomID = soldierData.KingdomID;
    TeamID = soldierData.TeamID;
    SoldierID = soldierData.SoldierID;
    Race = soldierData.Race;
    JobClass = soldierData.JobClass;
    SoldierType = soldierData.SoldierType;
    State = SOLDIER_STATE::STAND;
    // Moves the ground, not the soldier, so the offset given in StandOn is kept.
    Ground()->transform.SetLocalPosition({soldierData.PositionX, soldierData.PositionY, soldierData.PositionZ});
    Face(GameManagerController::GetIsHome(ClientID) ? 1 : -1);

    const CharacterCardUpgradeData& card = soldierData.CardUpgradeData;
    // The card's bonuses are applied once here; the handlers use attackSpeed_ and speed_, not the
    // raw design values.
    attackSpeed_ = soldierData.Attack_Speed - card.ReduceAtkSpeed;
    speed_ = soldierData.Speed + float(card.AddMoveSpeed);
    attackTimeScale_ = speedScale_ = 1;
    // The timer starts full, so the first blow falls as soon as the soldier enters ATTACK.
    timeToAttack_ = attackSpeed_;
    currentHp_ = MaxHp();
    RiseAtTheHost();
    // Its own place is the goal until another is set, so a soldier in FIND without a target stays
    // where it is. Must come after the ground has been placed.
    targetPosition_ = Place();
    InitializeHealthDisplay();
    if (TrackEntry* const stand = skeleton_->skeleton.Current()) OutOfStep(*stand);
}

void ClientSoldier::DestroySoldier() {
    Reset();
    PoolingSystemHelper::ReturnToPool(&object());
}

// What it wears goes back to the pools with it.
void ClientSoldier::Reset() {
    State = SOLDIER_STATE::STAND;
    // The squad must forget this soldier before team_ is cleared, or its list would keep a view
    // that is back in the pool.
    if (team_) std::erase(team_->Soldiers, this);
    team_ = nullptr;
    ground_ = nullptr;
    EnemyTarget_ = {};
    BuffedList_.clear();
    isStunning_ = isPushBack_ = isCastSkill_ = isAttackOnce_ = isHookAttack_ = false;
    currentNumBullet_ = 0;
    directionToTarget_ = {};
    rope_ = nullptr;
    if (electricLight_) electricLight_->Stop();
    skeleton_->SetEnabled(true);
    skeleton_->color = {};
    skeleton_->tint = {};
    skeleton_->shine.a = 0;
    skeleton_->height = 0;
    skeleton_->skeleton.ClearTrack();
    if (healthDisplay_) healthDisplay_->Reset();
    if (waterFootStep_) waterFootStep_->SetActive(false);
    if (goldenParticles_) goldenParticles_->SetActive(false);
    // Tweens still running would go on changing the pooled object, and with it the next soldier
    // that uses it.
    Tween::DropAll(transform());
    Tween::DropAll(*skeleton_);
    transform().SetLocalAngle(0);
    if (healthDisplay_) healthDisplay_->transform().SetLocalAngle(0);
}

// ---- every frame ----

void ClientSoldier::UpdateSoldier(float updateTime) {
    skeleton_->timeScale = updateTime > 0 ? 1.0f : 0.0f;  // a guest's views wait for their host
    // Outside ATTACK the timer refills but stops at attackSpeed_, so waiting never stores up more
    // than one blow. In ATTACK, UpdateSoldierAttack counts it instead; counting in both places
    // would double the pace.
    if (!isStunning_ && State != SOLDIER_STATE::DEPLOY && State != SOLDIER_STATE::ATTACK)
        timeToAttack_ = std::min(attackSpeed_, timeToAttack_ + attackTimeScale_ * updateTime);
    switch (State) {
        case SOLDIER_STATE::MARCHING: UpdateSoldierMarching(updateTime); break;
        case SOLDIER_STATE::STAND: UpdateSoldierStand(updateTime); break;
        case SOLDIER_STATE::DEPLOY: break;
        case SOLDIER_STATE::FIND:
            if (!isStunning_) UpdateSoldierFind(updateTime);
            break;
        case SOLDIER_STATE::ATTACK:
            if (!isStunning_) UpdateSoldierAttack(updateTime);
            break;
        case SOLDIER_STATE::DEATH: UpdateSoldierDeath(updateTime); break;
    }
    // A push shows only while the soldier is also stunned, which is when the FIND and ATTACK
    // handlers are held back. The two movements therefore never compete.
    if (isStunning_ && isPushBack_) SlideBack(updateTime);
    UpdateWaterStepFoot();
    UpdateDragonLightEffect();
}

void ClientSoldier::UpdateSoldierMarching(float) {
    // The squad's direction is only read here for facing; without a sideways direction the soldier
    // keeps the way it looks.
    if (!team_ || team_->Direction.x == 0) return;
    Face(team_->Direction.x);
    SetZLayerForSoldier();
}

void ClientSoldier::UpdateSoldierFind(float updateTime) {
    // The last known goal serves when the target is missing or dead. A living soldier is followed
    // to where its view stands now; for a structure the goal stays targetPosition_, plus the
    // offset.
    Vec2 goal = targetPosition_.xy();
    if (EnemyTarget_ && !EnemyTarget_->IBattleObjectIsDead()) {
        // Structures stand still: the host has said at which part of them it aims.
        if (const Ref<ClientSoldier> enemy = EnemyTarget_.As<ClientSoldier>()) goal = enemy->Place();
        goal += enemyOffsetPosition_;
    }
    if (StepTowards(goal, updateTime * speed_)) Face(directionToTarget_.x);
    SetZLayerForSoldier();
}

void ClientSoldier::UpdateSoldierAttack(float updateTime) {
    timeToAttack_ += attackTimeScale_ * updateTime;
    // isAttackOnce_ allows a single blow per order: the timer runs on past attackSpeed_, but
    // nothing in this method clears the flag.
    if (timeToAttack_ < attackSpeed_ || isAttackOnce_) return;
    isAttackOnce_ = true;
    FaceTarget();
    Attack();
}

// Moves the ground towards the goal and tells whether it was still on its way before this step.
// With 2 to go and a step of 0.5 it covers a quarter of the distance. Within ARRIVED it lands
// exactly on the goal, which also avoids dividing by a distance of zero. The z stays as it was.
bool ClientSoldier::StepTowards(Vec2 goal, float step) {
    Transform& ground = Ground()->transform;
    const Vec3 from = ground.Position();
    const float distance = Distance(from.xy(), goal);
    const bool isOnItsWay = distance > ARRIVED;
    ground.SetPosition({isOnItsWay ? Lerp(from.xy(), goal, step / distance) : goal, from.z});
    return isOnItsWay;
}

// Pushed units keep looking where they looked.
void ClientSoldier::SlideBack(float updateTime) {
    // The push is given in the host's coordinates, so its x is flipped for a guest. Place() is
    // already in this screen's coordinates.
    const Vec2 goal{pushBackDes_.x * GameManagerController::GetFlipFromWorld().x, pushBackDes_.y};
    const float from = Place().x;
    const bool isSliding = StepTowards(goal, updateTime * PUSHED_SPEED);
    // Facing against the slide, the soldier looks towards the side the push came from.
    if (isSliding) Face(from - goal.x);
    SetZLayerForSoldier();
    // Leans back, away from the push, and its heels raise dust.
    constexpr float LEAN = 15, LEAN_SPEED = 120, BETWEEN_PUFFS = 0.15f, PUFF_SIZE = 0.36f;
    const float looksAhead = (transform().LocalScale().x < 0) != isDrawnLookingLeft ? -1.0f : 1.0f;
    const float lean = isSliding ? LEAN * looksAhead : 0, now = transform().LocalAngle();
    // Turns by at most 120 degrees a second, so the full lean of 15 takes 0.125 seconds, and so
    // does standing up again.
    const float leansBy = now + std::clamp(lean - now, -LEAN_SPEED * updateTime, LEAN_SPEED * updateTime);
    transform().SetLocalAngle(leansBy);
    // The bar hangs on the leaning soldier and is turned back to stay level. Under a mirrored
    // parent a rotation appears reversed, so there the sign is the other way round.
    const float levels = std::copysign(1.0f, -transform().LocalScale().x);
    if (healthDisplay_) healthDisplay_->transform().SetLocalAngle(leansBy * levels);
    // One puff for each line crossed on a grid of 0.15: going from x 0.29 to 0.31 passes from cell
    // 1 to cell 2 and raises dust, whatever the frame rate.
    if (isSliding && std::floor(from / BETWEEN_PUFFS) != std::floor(Place().x / BETWEEN_PUFFS))
        PlayEffect("smoke_hero_down", transform().Position(), PUFF_SIZE * Bulk());
}

void ClientSoldier::UpdateWaterStepFoot() {
    if (!waterFootStep_ || !IsOnFoot()) return;
    const bool isWalking = State == SOLDIER_STATE::FIND || State == SOLDIER_STATE::MARCHING;
    const float x = transform().Position().x;
    waterFootStep_->SetActive(isWalking && x >= Places::RIVER_MIN_X && x <= Places::RIVER_MAX_X);
}

// ---- where it stands and looks ----

// On a guest's screen all that it hangs on is mirrored already.
void ClientSoldier::Face(float direction) {
    const bool mustBeMirrored = (direction < 0) != isDrawnLookingLeft;
    // Reads the world scale, which includes mirrored parents, but flips the local one, as that is
    // the soldier's own share. A direction of 0 counts as right.
    const bool isMirrored = transform().Scale().x < 0;
    if (isMirrored == mustBeMirrored) return;
    ExtensionHelper::SetLocalScaleX(transform(), -transform().LocalScale().x);
    ArrangeSigns();
}

void ClientSoldier::TakeOwnSize() {
    // Drops any enlargement but keeps the sign, since that holds the facing.
    transform().SetLocalScale({std::copysign(1.0f, transform().LocalScale().x), 1, 1});
}

void ClientSoldier::FaceTarget() {
    if (EnemyTarget_) Face(EnemyTarget_->Place().x - Place().x);
}

void ClientSoldier::SetZLayerForSoldier() {
    const float z = DepthAt(transform().Position().y) + (IsHighAbove() ? Places::AIR_SOLDIER_OFFSET : 0);
    ExtensionHelper::SetPositionZ(transform(), z);
}

Vec3 ClientSoldier::GetAttackModelCenterPos() const {
    return transform().Position() + Vec3{0, Design_Data.BoundRange, 0};
}

Vec2 ClientSoldier::Muzzle() const {
    const std::optional<Vec2> muzzle = skeleton_->BonePosition(Bulleye);
    // A skeleton without the named bone shoots from the middle of the body.
    return muzzle ? skeleton_->transform().ToWorld(*muzzle) : transform().ToWorld(BodyPoint().xy());
}

// A unit stops as soon as its target is in reach, which its view may not quite be.
float ClientSoldier::DistanceToTarget() const {
    return Distance(Place(), EnemyTarget_->Place()) - OFF_ITS_PLACE;
}

float ClientSoldier::SecondsToHit(float flight) const {
    const TrackEntry* const attack = skeleton_->skeleton.Current();
    const float left =
        attack != nullptr ? (Design_Data.AttackDealDamageFrameIndex - attack->trackTime) / attackTimeScale_ : 0;
    return std::max(0.0f, left) + (flight > 0 ? flight + LATE_HITS_ARE_TOLD_AFTER : 0);
}

std::string ClientSoldier::OfItsSide(std::string_view templateName) const {
    return std::string(templateName) + (GameManagerController::GetIsHome(ClientID) ? "_BLUE" : "_RED");
}

// ---- hit points ----

Vec2 ClientSoldier::BarPlace() const {
    const Vec2 place = HealethDisplayControllerPosition.xy();
    const Ref<Object> owner = healthDisplay_ ? healthDisplay_->object().Parent() : nullptr;
    // When the bar hangs on a child instead of the soldier itself, that child's offset is added to
    // bring the place into the soldier's space.
    return owner && owner != &object() ? place + owner->transform.LocalPosition().xy() : place;
}

void ClientSoldier::InitializeHealthDisplay() {
    if (healthDisplay_) healthDisplay_->Initialize(currentHp_);
}

void ClientSoldier::UpdateHealthCoreByTween(int currentHP, int maxHP, bool isDisplay, bool isDisplayEffect) {
    if (!healthDisplay_ || Race == SOLDIER_RACE::Spell) return;
    if (currentHP > maxHP) maxHP = lastServerMaxHP_;
    // A maximum of 0 or less leaves the bar unchanged, as no share can be worked out from it.
    if (maxHP > 0) healthDisplay_->UpdateHealthCoreByTween(float(currentHP) / float(maxHP), isDisplay, isDisplayEffect);
}

// ---- the whole state ----

Ser_Soldier ClientSoldier::ExportData() const {
    // Starts from the design record, so fields not overwritten below keep the values given at
    // Initialize. The x and y come from Place(), but z is the soldier's drawn depth.
    Ser_Soldier record = Design_Data;
    record.ClientID = ClientID;
    record.KingdomID = KingdomID;
    record.TeamID = TeamID;
    record.SoldierID = SoldierID;
    record.JobClass = JobClass;
    record.State = State;
    record.PositionX = Place().x;
    record.PositionY = Place().y;
    record.PositionZ = transform().Position().z;
    return record;
}

void ClientSoldier::ImportNetworkData(const SoldierJSONData& data) {
    const Vec3 flip = GameManagerController::GetFlipFromWorld();
    State = static_cast<SOLDIER_STATE>(data.State);
    currentHp_ = data.CurrentHP;
    // Only an attacking soldier is put at the sent place, as it no longer walks there. Positions
    // come in hundredths: 250 means 2.5, with x flipped for a guest.
    if (State == SOLDIER_STATE::ATTACK)
        Ground()->transform.SetPosition({float(data.PositionX) / 100 * flip.x, float(data.PositionY) / 100});
    SetZLayerForSoldier();
    directionToTarget_ =
        Vec3{float(data.DirectionX) * flip.x, float(data.DirectionY), float(data.DirectionZ)}.Normalized();
    const Ref<ClientKingdom> enemy = GameManagerController::Instance->Client_GC->GetKingdom(data.EnemyTargetClientID);
    // The sent direction stands when the enemy kingdom is not found, and the former target is
    // kept.
    if (!enemy) return;
    const int pillar = data.EnemyTargetPillarID;
    // A negative pillar number means that the target is a soldier. A number past the end of the
    // list leaves the target as it was.
    if (pillar < 0)
        EnemyTarget_ = enemy->GetSoldierFromKingdom(data.EnemyTargetTeamID, data.EnemyTargetSoldierID);
    else if (size_t(pillar) < enemy->Pillars.size())
        EnemyTarget_ = enemy->Pillars[size_t(pillar)];
    // With a target at hand, the direction is worked out from the places on this screen and
    // replaces the sent one.
    if (EnemyTarget_) directionToTarget_ = (EnemyTarget_->Place() - Place()).Normalized();
}

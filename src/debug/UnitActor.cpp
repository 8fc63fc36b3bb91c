/*
 * Plays a single role in a loop by telling a soldier's view directly what a match would have told
 * it. Play() clears the stage and Begin() sets up the unit with whatever it attacks; from then on
 * Update() moves the clock, refreshes the views and hands over to Act(), or to Fight() for
 * attacks. When the unit has died, Update() waits and calls Begin() again. time_ is the clock of
 * acts and pauses, round_ that of attacks.
 */
#include "debug/UnitActor.h"

#include "battle/client/ClientPillar.h"
#include "battle/sim/HeadlessBattle.h"
#include "battle/views/Aiming.h"
#include "battle/views/ClientSoldier.h"
#include "battle/views/PoolingSystemHelper.h"
#include "design/DesignHelper.h"

REGISTER_COMPONENT(UnitActor);

constexpr float PAUSE = 0.6f;             // between two lives
constexpr float BEGINS = 0.5f, ENDS = 3;  // of what is done to it
constexpr float WALK = 1.5f;
// The least distance to a target, for units whose range is nearly nothing.
constexpr float CLOSE = 0.35f;
constexpr float SHORTEST_ROUND = 0.8f;  // some have none: they fight once

void UnitActor::Play(const Role& role) {
    Clear();
    role_ = role;
    Begin();
}

// May be called with nothing on stage. The target is reset as well, so that it does not outlive
// the enemy it points to.
void UnitActor::Clear() {
    if (unit_) unit_->DestroySoldier();
    if (enemy_) enemy_->DestroySoldier();
    unit_ = enemy_ = nullptr;
    target_ = {};
}

// Gives null when the pool has no object for the class or the object has no ClientSoldier. An
// enemy is made here too, so it wears the role's skin.
Ref<ClientSoldier> UnitActor::Enter(SOLDIER_CLASS unit, bool isRed, Vec2 place) const {
    // The pool asks whether the unit is blue, hence the negation.
    const Ref<Object> taken = PoolingSystemHelper::GetSoldierObjectFromPool(unit, !isRed);
    const Ref<ClientSoldier> view = taken ? taken->Get<ClientSoldier>() : nullptr;
    if (!view) return nullptr;
    Ser_Soldier record = DesignHelper::GetDesignSoldierData(RaceOf(unit), unit, 1, 1, 0, 0, 0, false, -1);
    record.ClientID = isRed ? "2" : "1";
    record.PositionX = place.x;
    record.PositionY = place.y;
    view->Initialize(record, nullptr);
    view->ChangeSkin(role_.skin);
    view->SetZLayerForSoldier();
    view->SetMarchingState();
    view->SettleDown();
    return view;
}

void UnitActor::Begin() {
    time_ = round_ = 0;
    hasHit_ = hasActed_ = false;
    const float side = role_.isRed ? -1.0f : 1.0f;
    unit_ = Enter(role_.unit, role_.isRed, role_.place);
    // Update() then tries again each time PAUSE has passed.
    if (!unit_) return;
    // Nine tenths of the range keeps the target safely within it. A range of 2 and a bound of 0.3
    // give 1.8 + 0.3 = 2.1; a range of 0.1 is raised to CLOSE first.
    const float reach = std::max(CLOSE, unit_->Design_Data.Range * 0.9f) + unit_->GetBoundRange();
    if (role_.act == UNIT_ACT::AttackUnit || role_.act == UNIT_ACT::AttackFlyer) {
        const SOLDIER_CLASS enemy = role_.act == UNIT_ACT::AttackFlyer ? SOLDIER_CLASS::Angel : SOLDIER_CLASS::Swordman;
        // An enemy that outlived the last unit stays and is fought again.
        if (!enemy_) enemy_ = Enter(enemy, !role_.isRed, role_.place + Vec2{side * reach, 0});
        target_ = enemy_;
    }
    if (const Ref<ClientPillar> structure = role_.act == UNIT_ACT::AttackWall     ? role_.wall
                                            : role_.act == UNIT_ACT::AttackCastle ? role_.castle
                                                                                  : nullptr) {
        target_ = structure;
        // The unit stands on its own side of the structure, whatever the x of its role. With a
        // reach of 2.1, a structure at 6 with a bound of 1 puts a blue unit at 3.4; mirrored at
        // -6, it puts a red one at -3.4.
        const float x = structure->transform().Position().x - side * (reach + structure->GetBoundRange() * 0.5f);
        unit_->transform().SetPosition({x, role_.place.y, 0});
        // Moving the unit has set its z to 0, so its layer is set once more.
        unit_->SetZLayerForSoldier();
    }
    // The first round begins with its waiting time already over, so the unit strikes soon after it
    // appears.
    round_ = unit_->Design_Data.Attack_Speed;
    if (IsAttack()) unit_->SetAttackState(target_, unit_->transform().Position(), false, 3);
    if (role_.act == UNIT_ACT::Deploy) unit_->SetDeployState();
}

// As squads do with their dead.
void UnitActor::UpdateView(Ref<ClientSoldier>& view, float dt) {
    if (!view) return;
    if (!view->IBattleObjectIsDead()) return view->UpdateSoldier(dt);
    const Ref<ClientSoldier> dead = view;
    // Let go before the death is played, so that neither Update() nor Clear() touches this view
    // again.
    view = nullptr;
    dead->PlayOnDeathAnim(true);
    // Starting below zero gives the death a second more: the next life begins after 1 + PAUSE =
    // 1.6 seconds.
    time_ = -1;
}

void UnitActor::Update(float dt) {
    time_ += dt;
    UpdateView(unit_, dt);
    UpdateView(enemy_, dt);
    // Asked after the views were updated, since UpdateView() may just have let go of the unit.
    if (unit_) return Act(dt);
    if (time_ > PAUSE) Begin();
}

void UnitActor::Act(float dt) {
    if (IsAttack()) return Fight(dt);
    // Runs an action at the first frame at or after "from"; hasActed_ then holds it back until
    // forAWhile() or Begin() resets it.
    const auto once = [&](float from, auto action) {
        if (hasActed_ || time_ < from) return;
        hasActed_ = true;
        action();
    };
    // Begins at 0.5 seconds, ends at 3 and sets the clock back to zero, so the effect is on for
    // 2.5 seconds of every 3.
    const auto forAWhile = [&](auto begin, auto end) {
        once(BEGINS, begin);
        if (time_ < ENDS) return;
        end();
        time_ = 0;
        hasActed_ = false;
    };
    const auto buff = [&](BUFF_EFFECT_TYPE type, SOLDIER_CLASS giver) {
        forAWhile(
            [&] {
                unit_->StartBuffEffect(type, {{RaceOf(giver), giver, 1, 1}, ""});
            },
            [&] { unit_->RemoveBuffEffect(type); });
    };
    using enum BUFF_EFFECT_TYPE;
    switch (role_.act) {
        case UNIT_ACT::Walk:
            once(0, [&] { unit_->SetTarget(role_.place + Vec2{role_.isRed ? -WALK : WALK, 0}, {}, {}); });
            // The last 0.02 are forgiven, so a unit that stops just short still counts as arrived.
            // It is put back at the start without a new target, since hasActed_ stays true.
            if (std::abs(unit_->transform().Position().x - role_.place.x) < WALK - 0.02f) return;
            unit_->transform().SetPosition({role_.place, unit_->transform().Position().z});
            return;
        case UNIT_ACT::Skill:
            return forAWhile([&] { unit_->StartSkill(unit_->transform().Position()); },
                             [&] { unit_->EndSkill(unit_->transform().Position()); });
        case UNIT_ACT::Deploy:
            return once(BEGINS * 2, [&] {
                unit_->OnDeployStateDone();
                unit_->SetMarchingState();
            });
        case UNIT_ACT::Bound: return buff(DEBUFF_STUNNING, SOLDIER_CLASS::Druid);
        case UNIT_ACT::Tossed: return buff(DEBUFF_TITAN_STUNNING, SOLDIER_CLASS::Beast);
        case UNIT_ACT::Slowed: return buff(DEBUFF_SLOW, SOLDIER_CLASS::BombBat);
        case UNIT_ACT::Frozen: return buff(DEBUFF_FROZEN_SLOW, SOLDIER_CLASS::FrozenField);
        case UNIT_ACT::Weakened: return buff(DEBUFF_ATTACK_DOWN, SOLDIER_CLASS::Shaman);
        case UNIT_ACT::Hurried: return buff(BUFF_SPEED, SOLDIER_CLASS::Centaurus);
        case UNIT_ACT::Electrified: return buff(DRAGON_ELECTRIC_LIGHT, SOLDIER_CLASS::Dragon);
        // Passes a copy, so the view does not read from the very record that it may be replacing.
        case UNIT_ACT::LevelUp: return forAWhile([&] { unit_->Upgrade(Ser_Soldier(unit_->Design_Data)); }, [] {});
        case UNIT_ACT::Victory: return once(0, [&] { unit_->Victory(); });
        // Only the state is set here. UpdateView() notices the death at the next frame, and
        // Update() then brings the next life.
        case UNIT_ACT::Death: return once(BEGINS, [&] { unit_->SetDeathState(); });
        default: return;
    }
}

// A round as the host counts it.
void UnitActor::Fight(float dt) {
    if (!target_) {
        // Without a target both sides are cleared and a fresh pair is set up.
        Clear();
        return Begin();
    }
    const Ser_Soldier& record = unit_->Design_Data;
    round_ += dt;
    // A round is the wait, then the swing. With a wait of 1.5, a hit at 0.4 and 1 second of swing,
    // the hit falls at 1.9 and the round ends at 2.5. The first round starts at 1.5 and so takes
    // only 1 second.
    if (!hasHit_ && round_ >= record.Attack_Speed + record.AttackDealDamageFrameIndex) {
        hasHit_ = true;
        if (record.JobClass == SOLDIER_CLASS::Fletcher)
            unit_->ShotArrowToTargetPositions(PointOnBody(target_));
        else
            target_->IBattleObjectInjure(0);
    }
    // Waits for the hit as well, so that a round cannot end without one, even where the hit comes
    // later than the swing's end.
    if (!hasHit_ || round_ < record.Attack_Speed + std::max(record.AttackFrames, SHORTEST_ROUND)) return;
    round_ = 0;
    hasHit_ = false;
    unit_->OnServerSoldierDoneAttack();
}

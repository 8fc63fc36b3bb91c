/*
 * Runs a unit that closes gaps with a hook. When the ordinary search leaves it in the find state,
 * it searches again at sight range, and the attack that follows throws the hook instead of
 * hitting. From then on Current_Hook_Enemy_ takes over the find updates: they wait out the throw,
 * pull the unit to its victim and end in a stunning blow.
 */
#include "battle/units/Prism.h"

#include "battle/sim/HostServerGameManager.h"
#include "battle/sim/UnitFactory.h"
#include "design/DesignHelper.h"

static const UnitKind<Prism> kindPrism{SOLDIER_RACE::Undead, SOLDIER_CLASS::Prism};

constexpr float LANDING_DISTANCE = 0.1f;

void Prism::Initialize(const Ser_Soldier& soldierData, ServerTeamSoldier& teamController) {
    ServerSoldier::Initialize(soldierData, teamController);
    immune_ = {DesignHelper::GetDesignSoldiersNotAffectPrismStunEffect(soldierData.Level)};
}

void Prism::UpdateSoldier(float updateTime) {
    ServerSoldier::UpdateSoldier(updateTime);
    // Ten steps a second, each healing Regen_hp / 1000 of the hit points left, cut to a whole
    // number: 5 / 1000 * 700 = 3.5 heals 3.
    regeneration_.Update(*this, updateTime);
}

void Prism::UpdateSoldierFind(float updateTime) {
    if (Current_Hook_Enemy_ != nullptr) {
        PullToHook(updateTime);
        return;
    }
    // Cleared first, so that an attack begun by the ordinary search is a plain hit.
    Is_Hook_Attack_ = false;
    ServerSoldier::UpdateSoldierFind(updateTime);
    if (State() == SOLDIER_STATE::FIND) LookForHookTarget();
}

// The hook reaches as far as the Prism sees.
void Prism::LookForHookTarget() {
    const float ownRange = Range;
    // Widened just for this search. A return added before the restoring line would leave the unit
    // with its sight range as attack range.
    Range = Design_Data.RangeFind;
    IServerBattleObject* const enemy = FindTargetEnemy();
    if (enemy != nullptr && enemy->AsSoldier() != nullptr && CheckIntoAttackRange(enemy)) {
        Is_Hook_Attack_ = true;
        EnterAttack(*enemy);
    }
    Range = ownRange;
}

void Prism::Attack() {
    if (!Is_Hook_Attack_) {
        HitTarget();
        return;
    }
    Is_Hook_Attack_ = false;
    OnHookAttack();
}

void Prism::OnHookAttack() {
    ServerSoldier* const enemy = EnemyTarget_->AsSoldier();
    // Buildings cannot be hooked, and one hook is out at a time.
    if (Current_Hook_Enemy_ != nullptr || enemy == nullptr) {
        OnLoseEnemyTarget();
        return;
    }
    Current_Hook_Enemy_ = enemy;
    // The throw time serves twice: as the delay of EndThrow, and as a countdown that PullToHook
    // lowers in find updates.
    Hook_Waiting_To_Move_Time_ = Design_Data.Hook_Throw_Time;
    Later(Design_Data.Hook_Throw_Time, [this] { EndThrow(); });
}

void Prism::EndThrow() {
    if (IBattleObjectIsDead()) return;
    OnLoseEnemyTarget();
    if (Current_Hook_Enemy_ == nullptr) return;
    // Set after the loss, which would otherwise undo it.
    EnemyTarget_ = Current_Hook_Enemy_;
    EnemyOffsetPosition_ = GetSoldierOffsetPos(*Current_Hook_Enemy_);
    TellTarget(*Current_Hook_Enemy_);
}

void Prism::PullToHook(float updateTime) {
    if (Hook_Waiting_To_Move_Time_ > 0) {
        Hook_Waiting_To_Move_Time_ -= updateTime;
        return;
    }
    // A victim that dies on the way cancels the landing blow, and the next find update searches as
    // usual.
    if (Current_Hook_Enemy_->IBattleObjectIsDead()) {
        Current_Hook_Enemy_ = nullptr;
        OnLoseEnemyTarget();
        TellTargetPoint();
        return;
    }
    // Read anew at each update, so the pull follows a victim that moves.
    const Vec3 there = Current_Hook_Enemy_->GetPosition();
    if (Distance(GetPosition(), there) > LANDING_DISTANCE) {
        UpdateSoldierToPosition(there, Speed * Design_Data.Hook_Speed_Multiply, updateTime);
        return;
    }
    // Besides this hit the hooked unit takes the landing's too.
    Current_Hook_Enemy_->Injure(Damage, AsAttacker());
    Current_Hook_Enemy_ = nullptr;
    OnDropAndStuningEnemy();
}

void Prism::OnDropAndStuningEnemy() {
    const Vec3 centre = GetPosition();
    ForEachEnemy([&](ServerSoldier& enemy) {
        if (!CheckIntoAreaRangeCustom(centre, Design_Data.Stuning_Damage_Range, enemy)) return;
        // Immune units escape the stun but not the damage.
        AddStunningDebuffToUnit(enemy);
        enemy.Injure(Damage, AsAttacker());
    });
}

void Prism::AddStunningDebuffToUnit(ServerSoldier& soldier) const {
    if (immune_.IsSoldierNotAffectStunEffect(soldier)) return;
    soldier.AddBuff({BUFF_EFFECT_TYPE::DEBUFF_TITAN_STUNNING, Design_Data.Duration}, AsBuffGiver());
}

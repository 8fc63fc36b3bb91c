/*
 * Runs an arrival in two phases. First the unit lights a fire where it stands, and a flag holds
 * back its ordinary update; after a delay the landing hurts and stuns the enemies around it and
 * clears the flag. From then on it fights with a forward swing. The fire is updated in both
 * phases.
 */
#include "battle/units/Bandit.h"

#include "battle/sim/UnitFactory.h"
#include "battle/units/BurningGround.h"
#include "battle/units/Strikes.h"
#include "design/DesignHelper.h"

static const UnitKind<Bandit> kindBandit{SOLDIER_RACE::Human, SOLDIER_CLASS::Bandit};

void Bandit::Initialize(const Ser_Soldier& soldierData, ServerTeamSoldier& teamController) {
    ServerSoldier::Initialize(soldierData, teamController);
    immune_ = {DesignHelper::GetDesignSoldiersNotAffectBanditStunEffect(soldierData.Level)};
}

void Bandit::OnDeployCompleted() {
    StartBurning(Design_Data.Duration - LANDS_BEFORE_FIRE_ENDS);
}

void Bandit::Resume(const SquadProgress& progress) {
    // Only the rest of the delay is waited for: with a Duration of 2 and 0.5 seconds since
    // arrival, 1.4 remain. With nothing left the landing counts as done, and neither fire nor blow
    // is repeated.
    const float secondsToLand = Design_Data.Duration - LANDS_BEFORE_FIRE_ENDS - progress.secondsSinceArrival;
    if (secondsToLand > 0) StartBurning(secondsToLand);
}

void Bandit::StartBurning(float secondsToLand) {
    BuffedList.push_back(MakeGroundBurning(*this, GetPosition()));
    SetBurning(true);
    Later(secondsToLand, [this] {
        OnDropAndStuningEnemy();
        SetBurning(false);
    });
}

void Bandit::SetBurning(bool isBurning) {
    Is_In_Burning_State_ = isBurning;
    // Whether others may aim at the unit hangs on the flag, so the kingdom has to hear of both
    // changes.
    FindMykingdom().TargetsChanged();
}

void Bandit::UpdateSoldier(float updateTime) {
    if (!Is_In_Burning_State_) ServerSoldier::UpdateSoldier(updateTime);
    UpdateGroundBurning(*this, {}, updateTime);
}

void Bandit::OnDropAndStuningEnemy() {
    const Vec3 centre = GetPosition();
    ForEachEnemy([&](ServerSoldier& enemy) {
        if (!CheckIntoAreaRangeCustom(centre, Design_Data.Stuning_Damage_Range, enemy)) return;
        enemy.Injure(Damage, AsAttacker());
        AddStunningDebuffToUnit(enemy);
    });
}

void Bandit::AddStunningDebuffToUnit(ServerSoldier& soldier) const {
    // Immunity spares a unit the stun only; the damage has already been dealt.
    if (immune_.IsSoldierNotAffectStunEffect(soldier)) return;
    soldier.AddBuff({BUFF_EFFECT_TYPE::DEBUFF_TITAN_STUNNING, Design_Data.StunTime}, AsBuffGiver());
}

void Bandit::Attack() {
    SwingForward(*this);
}

/*
 * Fires from a magazine. While rounds are left the base class drives the attacks, and each one
 * spends a round at launch and strikes 0.2 seconds later. With none left, the same attack clock
 * measures the reload instead.
 */
#include "battle/units/Bazooka.h"

#include "battle/sim/UnitFactory.h"
#include "battle/units/Strikes.h"

static const UnitKind<Bazooka> kindBazooka{SOLDIER_RACE::Orc, SOLDIER_CLASS::Bazooka};

constexpr float ROCKET_FLY_DURATION = 0.2f;

void Bazooka::Initialize(const Ser_Soldier& soldierData, ServerTeamSoldier& teamController) {
    ServerSoldier::Initialize(soldierData, teamController);
    CurrentNumBullet_ = soldierData.MaxNumAmmo;
}

void Bazooka::UpdateSoldierAttack(float updateTime) {
    if (CurrentNumBullet_ > 0) {
        ServerSoldier::UpdateSoldierAttack(updateTime);
    } else {
        UpdateReloading(updateTime);
    }
}

// The round of the last rocket runs out, then ReloadTime passes with one empty round.
void Bazooka::UpdateReloading(float updateTime) {
    TimeToAttack_ += AttackTimeScale * updateTime;
    if (TimeToAttack_ < AttackSpeed + Design_Data.AttackFrames * AttackTimeScale) return;
    TimeToAttack_ = 0;
    IsAttackOnce_ = false;
    DoneAttackRound();
    // The clock comes round twice per reload, and the second time fills the magazine. With a time
    // scale of 1, a ReloadTime of 3 and a round of 1.5 seconds, it starts at -3 and the rockets
    // are back 4.5 seconds later.
    if (On_Reload_) {
        CurrentNumBullet_ = Design_Data.MaxNumAmmo;
    } else {
        TimeToAttack_ = -Design_Data.ReloadTime;
    }
    On_Reload_ = !On_Reload_;
}

// Nothing turns it away from its reloading.
void Bazooka::OnLoseEnemyTarget() {
    if (CurrentNumBullet_ > 0) ServerSoldier::OnLoseEnemyTarget();
}

void Bazooka::Attack() {
    --CurrentNumBullet_;
    Later(ROCKET_FLY_DURATION, [this] { BazookaAttack(); });
}

void Bazooka::BazookaAttack() {
    // The round is already spent, so a target lost during the flight wastes the rocket. Otherwise
    // the blast is centred where the target stands now, not where it stood at launch.
    if (EnemyTarget_ == nullptr) return;
    HitTarget();
    SplashAround(*this, AsAttacker(), EnemyTarget_->GetPosition());
}

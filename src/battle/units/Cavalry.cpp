/*
 * The way ridden is reckoned as speed times time in each marching or searching update, and the
 * next strike spends it all, whether or not it sufficed for the stronger hit.
 */
#include "battle/units/Cavalry.h"

#include "battle/sim/UnitFactory.h"

static const UnitKind<Cavalry> kindCavalry{SOLDIER_RACE::Human, SOLDIER_CLASS::Cavalry};

constexpr float DISTANCE_FIRST_ATTACK = 0.3f;
constexpr float CHARGE_DAMAGE = 1.5f;

void Cavalry::UpdateSoldierMarching(float updateTime) {
    DistanceAllowFirstAttack_ += Speed * updateTime;
}

void Cavalry::UpdateSoldierFind(float updateTime) {
    ServerSoldier::UpdateSoldierFind(updateTime);
    DistanceAllowFirstAttack_ += Speed * updateTime;
}

void Cavalry::Attack() {
    // Damage is raised for this one hit and then put back, or the bonus would pile up. The cast
    // drops fractions: 25 becomes 37.
    const int plainDamage = Damage;
    if (DistanceAllowFirstAttack_ >= DISTANCE_FIRST_ATTACK) Damage = static_cast<int>(Damage * CHARGE_DAMAGE);
    DistanceAllowFirstAttack_ = 0;
    HitTarget();
    Damage = plainDamage;
}

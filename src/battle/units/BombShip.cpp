/*
 * Bombs its target, burns the enemies on the ground around the impact, and leaves a fire there
 * unless the target flies. Those fires lie in the ship's own buff list and are worked off after
 * its base update.
 */
#include "battle/units/BombShip.h"

#include "battle/sim/HostServerGameManager.h"
#include "battle/sim/UnitFactory.h"
#include "battle/units/BurningGround.h"

static const UnitKind<BombShip> kindBombShip{SOLDIER_RACE::Undead, SOLDIER_CLASS::BombShip};

void BombShip::UpdateSoldier(float updateTime) {
    ServerSoldier::UpdateSoldier(updateTime);
    // Default rules: the fire is a circle, does not miss, and burns buildings with its full
    // damage.
    UpdateGroundBurning(*this, {}, updateTime);
}

void BombShip::Attack() {
    const Vec3 impact = EnemyTarget_->GetPosition();
    HitTarget();
    if (EnemyTarget_->GetSoldierType() != SOLDIER_TYPE::AIR) BuffedList.push_back(MakeGroundBurning(*this, impact));
    ForEachEnemyOnGround(*this, [&](ServerSoldier& enemy) {
        if (CheckCanAttackTargetSoldier(enemy, EnemyTarget_) && CheckTargetIntoAreaRange(impact, enemy))
            Burn(*this, enemy, DamageArea, Design_Data.Burning_Damage_Duration_Unit);
    });
}

void BombShip::CheckDeathState() {
    // The state before and after the base check is compared, so that the bats are let out only by
    // the call in which the ship dies, not by later ones.
    const bool hasLived = !IBattleObjectIsDead();
    ServerSoldier::CheckDeathState();
    if (!hasLived || !IBattleObjectIsDead()) return;
    // A moment later: who has struck it may be walking the squads.
    Later(0, [this] {
        // The battle can end between the death and this call.
        if (Host().IsCompleteBattle) return;
        Host().UseSpawnCommand(ClientID, Race, SOLDIER_CLASS::BombShipMinion, Design_Data.Level,
                               Design_Data.CardUpgradeData.Level, GetPosition());
    });
}

/*
 * Spreads a flock over the enemy and slows down what its bats hit when they burst. Each search
 * stores its pick in chosen_, and other bats of the same class read it through IsAnyOfFlock so as
 * to pick someone else. The burst deals with the target first and then with the other enemies
 * around the bat, giving both the damage and the slowing.
 */
#include "battle/units/BombBat.h"

#include "battle/sim/UnitFactory.h"
#include "battle/units/Strikes.h"

namespace {

// Whatever makes it search again does so even while it bursts.
class BombShipMinion : public BombBat {
    void StartFindEnemy(bool isSendToClient) override { ServerSoldier::StartFindEnemy(isSendToClient); }
};

}  // namespace

static const UnitKind<BombBat> BOMB_BAT{SOLDIER_RACE::Undead, SOLDIER_CLASS::BombBat};
static const UnitKind<BombShipMinion> BOMB_SHIP_MINION{SOLDIER_RACE::Undead, SOLDIER_CLASS::BombShipMinion};

IServerBattleObject* BombBat::GetNearestEnemyTarget() {
    // Cleared before the search, so that finding nothing, or a building, leaves no old claim that
    // would keep the flock away from an enemy.
    chosen_ = nullptr;
    IServerBattleObject* const nearest = ServerSoldier::GetNearestEnemyTarget();
    if (nearest == nullptr || nearest->AsSoldier() == nullptr) return nearest;

    ServerSoldier* target = nearest->AsSoldier();
    // A bat with no other of its kind nearby stays with the nearest enemy. So does one for which
    // no neighbour qualifies.
    if (IsAnyOfFlock([](const BombBat&) { return true; }))
        if (ServerSoldier* const neighbour = GetNeighborOfEnemy(*target)) target = neighbour;
    chosen_ = target;
    return target;
}

// The first enemy near the nearest one that is not slow yet and that no bat of the flock has chosen.
ServerSoldier* BombBat::GetNeighborOfEnemy(const ServerSoldier& nearest) {
    ServerSoldier* neighbour = nullptr;
    // The nearest enemy is not ruled out here: if it is neither slowed nor chosen, it can be the
    // result itself. Once one is found, the remaining calls do nothing.
    ForEachEnemyNear(nearest.GetPosition(), Design_Data.RangeFind, [&](ServerSoldier& enemy) {
        if (neighbour != nullptr || enemy.IBattleObjectIsDead()) return;
        if (!CheckIntoAreaRangeCustom(nearest.GetPosition(), Design_Data.RangeFind, enemy)) return;
        if (enemy.IsHaveBuff(BUFF_EFFECT_TYPE::DEBUFF_SLOW) || enemy.IsHaveBuff(BUFF_EFFECT_TYPE::DEBUFF_FROZEN_SLOW))
            return;
        // chosen_ is only compared as an address and never followed, so it may outlast the enemy
        // it points to.
        if (!IsAnyOfFlock([&](const BombBat& bat) { return bat.chosen_ == &enemy; })) neighbour = &enemy;
    });
    return neighbour;
}

template <class Test>
bool BombBat::IsAnyOfFlock(Test test) const {
    for (const ServerTeamSoldier* team : FindMykingdom().TeamSoldiers) {
        if (team->TeamClass != JobClass) continue;
        for (const ServerSoldier* bat : team->Soldiers) {
            // The claim of a dead bat no longer counts, which frees its enemy for the others.
            if (bat == this || bat->IBattleObjectIsDead()) continue;
            if (!CheckIntoAreaRangeCustom(GetPosition(), Design_Data.RangeFind, *bat)) continue;
            // The cast relies on the class check above: both classes registered here are a BombBat
            // or derived from it.
            if (test(static_cast<const BombBat&>(*bat))) return true;
        }
    }
    return false;
}

void BombBat::Suicide() {
    // The area pass below leaves out whoever was the target at this moment, even one that was
    // already dead and took no hit.
    const IServerBattleObject* const target = EnemyTarget_;
    if (HasLivingTarget()) {
        HitTarget();
        if (ServerSoldier* const soldier = EnemyTarget_->AsSoldier()) AddMoveSpeedDownEffectToUnit(*soldier);
    }
    const Vec3 centre = GetPosition();
    ForEachEnemyOnField(*this, [&](ServerSoldier& enemy) {
        if (&enemy == target || !CheckTargetIntoAreaRange(centre, enemy)) return;
        enemy.Injure(Damage, AsAttacker());
        AddMoveSpeedDownEffectToUnit(enemy);
    });
}

void BombBat::AddMoveSpeedDownEffectToUnit(ServerSoldier& soldier) const {
    soldier.AddBuff({.Buff_Type = BUFF_EFFECT_TYPE::DEBUFF_SLOW,
                     .Duration = Design_Data.Duration,
                     .AttackSpeedBonusPercent = Design_Data.Attack_Speed_Buff,
                     .SpeedBonusPercent = Design_Data.Speed_Buff},
                    AsBuffGiver());
}

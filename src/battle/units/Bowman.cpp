#include "battle/units/Bowman.h"

#include "battle/sim/UnitFactory.h"

static const UnitKind<Bowman> kindBowman{SOLDIER_RACE::NoneRace, SOLDIER_CLASS::BowMan};

constexpr float TIME_TO_COME_TARGET = 0.2f;

void Bowman::UpdateSoldierFind(float) {
    // It cannot walk: who is in sight but out of reach must not keep it from others.
    Design_Data.RangeFind = Range;
    if (!HasLivingTarget()) EnemyTarget_ = GetNearestEnemyTarget();
    if (EnemyTarget_ == nullptr || EnemyTarget_->AsSoldier() == nullptr || !CheckIntoAttackRange(EnemyTarget_)) {
        EnemyTarget_ = nullptr;
        return;
    }
    ChangeFromFindToAttackState();
    TellAttackState(*EnemyTarget_);
}

void Bowman::Attack() {
    const IServerBattleObject* const aimedAt = EnemyTarget_;
    Later(TIME_TO_COME_TARGET, [this, aimedAt] {
        if (!IsStillTarget(aimedAt)) return;
        // The wall gets the honour.
        Attacker wall = AsAttacker();
        wall.race = SOLDIER_RACE::NoneRace;
        wall.soldierClass = SOLDIER_CLASS::NoneClass;
        wall.pillarID = WALL_PILLAR_ID;
        EnemyTarget_->IBattleObjectInjure(Damage, wall);
    });
}

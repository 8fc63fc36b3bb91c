/*
 * Ends each attack round by letting go of a building. One kind uses this as it is, the other also
 * widens the area of its shots.
 */
#include "battle/units/RestlessShooter.h"

#include "battle/sim/UnitFactory.h"

namespace {

class Gunner : public RestlessShooter {
    // Wider by his range.
    bool CheckTargetIntoAreaRange(Vec3 droppedPosition, const IServerBattleObject& target) const override {
        const Vec3 position = target.GetPosition();
        // With an area radius of 1, a bound range of 0.5 and a Range of 4, units up to 5.5 from
        // the impact are reached, if in lane.
        return Distance(position, droppedPosition) <= Design_Data.Area_Attack_Radius + target.GetBoundRange() + Range &&
               IsInLane(position.y);
    }
};

}  // namespace

static const UnitKind<Gunner> GUNNER{SOLDIER_RACE::Human, SOLDIER_CLASS::Gunner};
static const UnitKind<RestlessShooter> ANGEL{SOLDIER_RACE::Elf, SOLDIER_CLASS::Angel};

void RestlessShooter::DoneAttackRound() {
    ServerSoldier::DoneAttackRound();
    if (EnemyTarget_ != nullptr && EnemyTarget_->AsPillar() != nullptr) OnLoseEnemyTarget();
}

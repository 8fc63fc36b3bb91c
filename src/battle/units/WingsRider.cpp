/*
 * Gives the rider two lives in one unit. The first time its hit points run out, CheckDeathState
 * starts a fall instead of a death; when the fall ends it checks again, and the rider either dies
 * or, if healed meanwhile, fights on unmounted. IsRising_ never becomes true again, so the next
 * loss of all hit points is final.
 */
#include "battle/units/WingsRider.h"

#include <algorithm>

#include "battle/sim/UnitFactory.h"
#include "battle/units/FlightTime.h"
#include "design/DesignHelper.h"

static const UnitKind<WingsRider> kindWingsRider{SOLDIER_RACE::Orc, SOLDIER_CLASS::WingsRider};

constexpr float FALLING_DOWN_TIME = 0.45f;

void WingsRider::Attack() {
    Later(FLIGHT_TIME::HARPOON.Over(Distance(GetPosition(), EnemyTarget_->GetPosition())), [this] { HitTarget(); });
}

void WingsRider::CheckDeathState() {
    // The falling flag keeps further hits from ending the fall early.
    if (IBattleObjectIsDead() || IsFallingDown_ || CurrentHp_ > 0) return;
    if (!IsRising_) {
        SetDeath();
        return;
    }
    // For a rider in the saddle the views play the fall.
    Tell(COMMAND_ID::CLIENT_SET_SOLDIER_DEATH_STATE);
    IsRising_ = false;
    FallDown();
}

void WingsRider::FallDown() {
    IsFallingDown_ = true;
    std::erase_if(BuffedList, [](const BuffEffect& buff) {
        return buff.Buff_Type == BUFF_EFFECT_TYPE::DEBUFF_STUNNING ||
               buff.Buff_Type == BUFF_EFFECT_TYPE::DEBUFF_ATTACK_DOWN;
    });
    // Must follow the erasure, so that the states are worked out from the buffs that remain.
    UpdateBuffToStates();
    IsAttackOnce_ = false;
    TimeToAttack_ = 0;
    EnemyTarget_ = nullptr;
    SetCurrentState(SOLDIER_STATE::STAND);
    Later(FALLING_DOWN_TIME, [this] {
        // Cleared before the check, which would otherwise return at once and leave the rider
        // without a death.
        IsFallingDown_ = false;
        CheckDeathState();
        if (!IBattleObjectIsDead()) StartFindEnemy(true);  // healed during the fall
    });
}

// On foot it is one of the horde.
void WingsRider::Upgrade(const Ser_Soldier& upgradeData) {
    if (IsRising_) {
        ServerSoldier::Upgrade(upgradeData);
        return;
    }
    const TalentBranchIndices talents = Design_Data.TalentDesign != nullptr
                                            ? Design_Data.TalentDesign->SoldierKind.TalentBranchSelectedIndices
                                            : TalentBranchIndices{};
    ServerSoldier::Upgrade(DesignHelper::GetDesignSoldierData(SOLDIER_RACE::Orc, SOLDIER_CLASS::Horde,
                                                              upgradeData.Level, upgradeData.CardUpgradeData.Level,
                                                              talents[0], talents[1], talents[2], true, -1));
}

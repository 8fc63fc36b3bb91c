/*
 * Damage comes only after the lightning's flight: Attack sets the delay, and OnArrowDropped hits
 * whatever is the target by then. A soldier that is struck gets the chain as a buff, while any
 * other target is let go after the one hit.
 */
#include "battle/units/Dragon.h"

#include "battle/sim/UnitFactory.h"
#include "battle/units/FlightTime.h"

static const UnitKind<Dragon> kindDragon{SOLDIER_RACE::Undead, SOLDIER_CLASS::Dragon};

constexpr float FIRST_LINK_DURATION = 1;

void Dragon::Attack() {
    // The views start the next cycle of their animation at the strike, not at the round's end.
    Tell(COMMAND_ID::CLIENT_SET_SOLDIER_DONE_ATTACK);
    // The delay is fixed by the distance at the strike: 1.5 away means 0.2 seconds, more than 2
    // means 0.3.
    Later(FLIGHT_TIME::LIGHTNING.Over(Distance(GetPosition(), EnemyTarget_->GetPosition())),
          [this] { OnArrowDropped(); });
}

void Dragon::OnArrowDropped() {
    // The target can be lost during the flight, and then the bolt is lost too.
    if (EnemyTarget_ == nullptr) return;
    HitTarget();
    ServerSoldier* const soldier = EnemyTarget_->AsSoldier();
    if (soldier == nullptr) {
        OnLoseEnemyTarget();
    } else {
        StartChain(*soldier);
    }
}

// The chain runs by itself, from carrier to carrier.
void Dragon::StartChain(ServerSoldier& soldier) const {
    // The buff takes along the damage as it is now, and its total and current durations start out
    // equal.
    soldier.AddBuff({.Buff_Type = BUFF_EFFECT_TYPE::DRAGON_ELECTRIC_LIGHT,
                     .Duration = FIRST_LINK_DURATION,
                     .DragonCurrentAttackDamage = static_cast<float>(Damage),
                     .DragonBurningPos = soldier.GetPosition(),
                     .DragonBurningRange = Design_Data.AoeDamageRange,
                     .DragonMaxAoeTargets = Design_Data.Dragon_Max_Aoe_Targets,
                     .DragonTotalDuration = Design_Data.Dragon_chain_duration,
                     .DragonCurrentDuration = Design_Data.Dragon_chain_duration,
                     .DragonChainDelay = Design_Data.Dragon_chain_delay},
                    AsBuffGiver());
}

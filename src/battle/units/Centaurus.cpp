/*
 * Its strikes are left to SwingForward, while its arrival hands a timed speed buff to the soldiers
 * of its own kingdom.
 */
#include "battle/units/Centaurus.h"

#include "battle/sim/UnitFactory.h"
#include "battle/units/Strikes.h"

static const UnitKind<Centaurus> kindCentaurus{SOLDIER_RACE::Elf, SOLDIER_CLASS::Centaurus};

void Centaurus::Attack() {
    SwingForward(*this);
}

void Centaurus::OnDeployCompleted() {
    // It runs once, on arrival, over the squads listed then: one that joins later gets nothing
    // from it, nor does one that stands on the wall.
    for (const ServerTeamSoldier* team : FindMykingdom().TeamSoldiers) {
        if (team->standsOnWall) continue;
        for (ServerSoldier* ally : team->Soldiers) AddBuffMoveSpeedEffectToUnit(*ally);
    }
}

void Centaurus::AddBuffMoveSpeedEffectToUnit(ServerSoldier& soldier) const {
    soldier.AddBuff({.Buff_Type = BUFF_EFFECT_TYPE::BUFF_SPEED,
                     .Duration = Design_Data.Duration,
                     .SpeedBonusPercent = Design_Data.Speed_Buff},
                    AsBuffGiver());
}

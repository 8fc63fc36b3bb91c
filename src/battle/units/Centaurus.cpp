#include "battle/units/Centaurus.h"

#include "battle/sim/UnitFactory.h"
#include "battle/units/Strikes.h"

static const UnitKind<Centaurus> KIND{SOLDIER_RACE::Elf, SOLDIER_CLASS::Centaurus};

void Centaurus::Attack() { SwingForward(*this); }

void Centaurus::OnDeployCompleted() {
    BuffEffect haste;
    haste.Buff_Type = BUFF_EFFECT_TYPE::BUFF_SPEED;
    haste.SpeedBonusPercent = Design_Data.Speed_Buff;
    haste.Duration = Design_Data.Duration;
    haste.TimeToUpdate = 2 * Design_Data.Duration;
    for (const ServerTeamSoldier* team : FindMykingdom().TeamSoldiers) {
        if (team->TeamBestJob == SOLDIER_CLASS::BowMan) continue;
        for (ServerSoldier* ally : team->Soldiers)
            if (!ally->IBattleObjectIsDead()) ally->AddBuff(haste, AsBuffGiver());
    }
}

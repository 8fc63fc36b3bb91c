// Its blow stuns all enemies on the ground around it.
#pragma once

#include "battle/units/StunImmunity.h"

class Beast : public ServerSoldier {
public:
    void Initialize(const Ser_Soldier& soldierData, ServerTeamSoldier& teamController) override;
    void Attack() override;

private:
    void Strike(ServerSoldier& soldier);
    void AddStunningDebuffToUnit(ServerSoldier& soldier) const;
    bool CheckIntoSoldierAoeDamageRange(const ServerSoldier& soldier) const;

    StunImmunity immune_;
};

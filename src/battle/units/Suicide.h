// Units that strike once and end with it. One whose hit points run out before strikes all the same: its death becomes
// the strike, and nothing stops it any more.
#pragma once

#include "battle/sim/ServerSoldier.h"

class SuicideUnit : public ServerSoldier {
public:
    void UpdateSoldierAttack(float updateTime) override;
    void Attack() override;
    void Injure(int power, const Attacker& attacker) override;
    void CheckDeathState() override;
    void StartFindEnemy(bool isSendToClient) override;

protected:
    virtual void Suicide() = 0;

private:
    bool IsInSuicideState_ = false;
};

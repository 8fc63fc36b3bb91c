// Units and spells that strike once and end with it.
#pragma once

#include "battle/sim/ServerSoldier.h"

class SingleStrikeUnit : public ServerSoldier {
public:
    void UpdateSoldierAttack(float updateTime) override;
};

// Strikes all the same when its hit points run out before: its death becomes the strike, and nothing stops it any more.
class SuicideUnit : public SingleStrikeUnit {
public:
    void Attack() override;
    void Injure(int power, const Attacker& attacker) override;
    void CheckDeathState() override;
    void StartFindEnemy(bool isSendToClient) override;

protected:
    virtual void Suicide() = 0;

private:
    bool IsInSuicideState_ = false;
};

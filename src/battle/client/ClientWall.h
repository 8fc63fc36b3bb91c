// The wall: two columns and a gate that opens for its own side's squads.
#pragma once

#include "battle/client/ClientPillar.h"

class ClientWall : public ClientPillar {
public:
    void Initialize(const Ser_Pillar& pillarData) override;
    void Injure(int attackPower, int currentHp, int maxHp, SOLDIER_RACE enemyRace, SOLDIER_CLASS enemyClass) override;
    void Upgrade(int level, int playerLevel) override;
    void RefreshSpinePillar() override;
    void ShakeGate(float strength);  // a heavy blow

protected:
    void UpdatePillarLive(float updateTime) override;
    void Death() override;
    void ShowLevelUpEffect() override;
};

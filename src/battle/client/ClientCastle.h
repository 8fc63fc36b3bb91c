// The castle with its queen: its fall ends the battle.
#pragma once

#include "battle/client/ClientPillar.h"

class ClientQueen : public VellGameObject {
public:
    void Initialize(const std::string& clientID, MINI_MAP miniMap);
    void PlayOrderAnimation();
    void PlayWinAnimation(bool isLoop);
    void PlayLoseAnimation();
    void PlayInjureAnimation();
};

class ClientCastle : public ClientPillar {
public:
    Ref<ClientQueen> Queen;
    Rect BoundBox() const;  // its footprint, for the rules of placement

    void Initialize(const Ser_Pillar& pillarData) override;
    void UpdatePillar(float updateTime) override;
    void Injure(int attackPower, int currentHp, int maxHp, SOLDIER_RACE enemyRace, SOLDIER_CLASS enemyClass) override;
    void Upgrade(int level, int playerLevel) override;
    void RefreshSpinePillar() override;

protected:
    void Death() override;
    void ShowLevelUpEffect() override;
};

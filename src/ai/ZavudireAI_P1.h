// An older opponent: it answers the enemy's best class from a fixed list.
#pragma once

#include <span>

#include "ai/OlderAI.h"

class ZavudireAI_P1 : public OlderAI {
public:
    void UpdateAI(float updateTime) override;

private:
    int GetNumberEnemy() const;
    SOLDIER_CLASS GetEnemyBestClass() const;
    static std::span<const CharacterSoldierKind> GetAvaibleUnits(SOLDIER_CLASS classID);
    Vec2 GetAvaiableDeployPosition(SOLDIER_CLASS enemyClass) const;
    void SpawnUnitAttack();
    void SpawnUnitAgainstEnemy(SOLDIER_CLASS enemyBestJobClass);

    int SelectedIndex_ = -1;
};

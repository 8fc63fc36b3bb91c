// Older opponents, to measure others against: ./tool battle --left ai:30:P1
#pragma once

#include <span>

#include "ai/ZavudireAI.h"

// Shared by them: a deck against the player's, and level-ups after a while of thinking.
class OlderAI : public ZavudireAI {
public:
    void AwakeInitialize(AIManager& manager, int aiLevel) override;
    void InitWithSlot(const Cards& kinds) override { EquippedSlots = kinds; }

protected:
    bool CheckDelayForUpgrade() const;
    void HandleUpgrade(float updateTime);
    int CostOf(const CharacterSoldierKind& card) const;

private:
    static constexpr float MAX_DELAY_UPGRADE = 14;  // seconds
    float DelayUpgradeTime = MAX_DELAY_UPGRADE;
};

// Answers the enemy's best class from a fixed list.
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

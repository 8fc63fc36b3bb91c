// What the older opponents share: a deck against the player's, and level-ups after a while of thinking. They are there
// to measure others against: ./tool battle --left ai:30:P1
#pragma once

#include "ai/ZavudireAI.h"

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

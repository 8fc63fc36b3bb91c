/*
 * Gives the older opponents their deck and the pace of their level-ups. CheckDelayForUpgrade only
 * looks, while HandleUpgrade runs the timer and pays.
 */
#include "ai/OlderAI.h"

#include "ai/AIManager.h"
#include "ai/AITeams.h"
#include "battle/sim/HostServerGameManager.h"
#include "foundation/GameSetting.h"

void OlderAI::AwakeInitialize(AIManager& manager, int aiLevel) {
    ZavudireAI::AwakeInitialize(manager, aiLevel);
    EquippedSlots = DesignHelper::GetDesignAITeamFollowLand(manager.Player(), aiLevel, manager.Chance());
    // Replaces the levels just drawn for aiLevel, so every card starts at 1 whatever the AI's
    // level.
    for (CharacterSoldierKind& card : EquippedSlots) card.CardUpgradeLevel = 1;
}

// By points, like everybody: no cooldown ever runs, and by that alone it would wait for good.
bool OlderAI::CheckDelayForUpgrade() const {
    return Kingdom().Level < GAME_SETTING::MAX_LEVEL && Kingdom().UpgradeManager.ReadyToUpgradeOnlyPoint();
}

void OlderAI::HandleUpgrade(float updateTime) {
    DelayUpgradeTime -= updateTime;
    if (DelayUpgradeTime > 0) return;
    DelayUpgradeTime = MAX_DELAY_UPGRADE;
    // Paid before the upgrade is tried, so the caller should have seen CheckDelayForUpgrade hold
    // first.
    Manager().SpendStamina(Kingdom().UpgradeManager.EnergyUpgrade);
    UpgradeKingdom();
}

int OlderAI::CostOf(const CharacterSoldierKind& card) const {
    return AIManager::GetSoldierDesign(card, Kingdom().Level).Cost;
}

// What the profile asks of the screens above it, and tells them. Whoever can answer overrides what it knows and puts
// itself in place while it exists; without one nothing happens.
#pragma once

#include <optional>

#include "foundation/CharacterSoldierKind.h"

// The open menu.
class ProfileScreens {
public:
    virtual ~ProfileScreens() = default;

    virtual std::optional<int> SelectedDeckIndex() { return std::nullopt; }  // while the card tab exists
    virtual void RefreshCardTabNotify() {}
    virtual void ShowArenaInfo(MINI_MAP arena) {}  // the player has moved there
    virtual void AddPromotionLandPackItem() {}
    virtual void RemoveStarterPromotion() {}
    virtual void ShowDailyRewardDialog() {}
    virtual void UpdateStaminaGUI(int stamina, int maxStamina) {}
    virtual void UpdateNextEnergyTimeText(int minute, int second) {}
    virtual void RefreshBreakWallChestGift() {}
    virtual void RefreshBreakWallChestInfo() {}

    static ProfileScreens& Get();
    static void Set(ProfileScreens* screens);  // none: the menu is closed
};

// Achievements and daily quests.
class ProgressReports {
public:
    virtual ~ProgressReports() = default;

    virtual void ReportIncreaseGem(int bonusNumber, int playerGemNumber) {}
    virtual void ReportSpendGem(int spentGem) {}
    virtual void ReportRecieveNewUnit(const CharacterSoldierKind& kind) {}
    virtual void ReportDailyQuestCollectTrophy(int value) {}

    static ProgressReports& Get();
    static void Set(ProgressReports* reports);
};

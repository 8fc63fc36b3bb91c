// The plain form of the kingdom's panel, for a battle screen without the bar of souls: the points that the next level
// takes, and the time until it may come. Template "KingdomButton".
#pragma once

#include "battle/hud/GUIController.h"

class Button;

class GUIUpgrade : public VellGameObject {
public:
    void Initialize() { StartRunning(); }
    void UpdateGUI(const GUIController::UpgradeState& state);
    void StartRunning() { isRunning_ = true; }
    void StopRunning() { isRunning_ = false; }  // the highest level is reached

    void Describe(Fields& f) override;

private:
    void DisplayUpgradePnl(bool isReady);
    void EnableButton(bool isEnabled);
    void OnUpgradeBtnPress();

    Ref<Object> UpgradeReadyPnl, UpgradeProcessPnl;  // the first one holds the alert
    Ref<Label> CooldownUpgradeTxt, NextToUpgradeTxt, NextToUpgradeTxt2;
    Ref<Button> UpgradeBtn;
    Ref<Image> UpgradeDisableImg;
    bool isRunning_ = false;
};

/*
 * Turns the upgrade state it is given into one of two panels, and asks for the upgrade as soon as
 * it is possible. UpdateGUI does all of this on each call; isRunning_ decides whether there is a
 * next level to show at all.
 */
#include "battle/hud/GUIUpgrade.h"

#include "engine/ui/Button.h"
#include "foundation/LocalizeService.h"

REGISTER_COMPONENT(GUIUpgrade);

void GUIUpgrade::Describe(Fields& f) {
    f("ready", UpgradeReadyPnl, Needed);
    f("waiting", UpgradeProcessPnl, Needed);
    f("cooldown", CooldownUpgradeTxt, Needed);
    f("points", NextToUpgradeTxt, Needed);
    f("pointsWhenReady", NextToUpgradeTxt2, Needed);
    f("button", UpgradeBtn, Needed);
    f("cover", UpgradeDisableImg, Needed);
    f.Operation("OnUpgradeBtnPress", [this] { OnUpgradeBtnPress(); });
}

void GUIUpgrade::UpdateGUI(const GUIController::UpgradeState& state) {
    // Time and points are separate conditions: with the time up but points lacking, the ready
    // panel shows while its button stays covered.
    const bool isReady = isRunning_ && state.isReadyUpgrade;
    DisplayUpgradePnl(isReady);
    const std::string points = isRunning_ ? std::to_string(state.pointNextUpgrade) : "--";
    NextToUpgradeTxt->SetText(points);
    NextToUpgradeTxt2->SetText(points);
    CooldownUpgradeTxt->SetText(isRunning_ ? state.CooldownText() : LocalizeService::Instance->GetText("MAX"));
    EnableButton(isReady && state.hasAllPoints);
    // An enabled button is pressed at once, without waiting for a touch. The press disables it
    // again, so the next request needs another update.
    if (UpgradeBtn->IsInteractable()) OnUpgradeBtnPress();
}

void GUIUpgrade::DisplayUpgradePnl(bool isReady) {
    UpgradeReadyPnl->SetActive(isReady);
    UpgradeProcessPnl->SetActive(!isReady);
}

void GUIUpgrade::EnableButton(bool isEnabled) {
    UpgradeBtn->SetInteractable(isEnabled);
    UpgradeDisableImg->SetAlpha(isEnabled ? 0 : 1);
}

void GUIUpgrade::OnUpgradeBtnPress() {
    EnableButton(false);  // a touch before the next update would raise the kingdom twice
    GUIController::Instance->OnUpgradeBtnPress();
}

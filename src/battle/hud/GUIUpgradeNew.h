// The kingdom's way to its next level: souls of beaten enemies fly here and fill the bar; full, the kingdom rises by
// itself.
#pragma once

#include <vector>

#include "battle/hud/GUIController.h"
#include "engine/draw/Effect.h"
#include "engine/draw/SkeletonRenderer.h"

class UpgradePointItemController;

class GUIUpgradeNew : public VellGameObject {
public:
    void Initialize(std::string_view clientID);
    void SetUpgradeManagerObject(UpgradeObject* upgradeObject) { upgradeManager_ = upgradeObject; }
    void UpdateGUI(const GUIController::UpgradeState& state);
    void PlayUpgradePointItemEffect(int numPoint, Vec2 beginPos);  // in canvas units
    void AddUpgradePoint(int numPoint) { currentAddPoint_ += numPoint; }
    void ShowUpgrade() { isToEmpty_ = true; }  // the kingdom has risen
    void StartRunning() { isRunning_ = true; }
    void StopRunning() { isRunning_ = false; }

    void Describe(Fields& f) override;

private:
    void InitUpgradePointItemPool();
    void UpgradeProgressBar();
    void FillToPoints(float seconds);
    void Empty();
    void ShowTexts(const GUIController::UpgradeState& state);
    void SetAlertLevelUp(bool isAlert);
    void AlertRan(const TrackEntry& entry);
    void SetActiveIconEffect(bool isShow);
    void SetFlagAnimLevel(int level);

    Ref<Image> fill_, icon_, light_;  // the light rides on top of the fill
    Ref<SkeletonRenderer> flag_, alert_;
    Ref<Object> CooldownUpgradeTitleTxt, NextToCostTitleTxt;  // while it must wait; while souls alone are wanted
    Ref<Object> cooldownView_;
    Ref<Label> cooldownText_;
    Ref<Effect> burst_;
    Ref<UiRect> itemParent_;
    const Template* item_ = nullptr;
    int poolSize_ = 20;

    std::vector<Ref<UpgradePointItemController>> items_;
    UpgradeObject* upgradeManager_ = nullptr;
    int level_ = 0;
    int currentAddPoint_ = 0;  // have arrived, and wait for the bar
    float emptyLightY_ = 0;
    bool isRunning_ = false, isAlerting_ = false;
    bool isToEmpty_ = false;  // as soon as the last souls are seen to have filled it
    bool wasReady_ = false;   // no time is shown before it has been ready once
    Tween filling_;
};

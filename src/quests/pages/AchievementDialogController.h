// The achievements as a dialog. Template "AchievementDialog"; the menu does not hold one.
#pragma once

#include "dialogs/IDialogGUIPanel.h"

class AchievementGUISlotController;

class AchievementDialogController : public IDialogGUIPanel {
public:
    void Describe(Fields& f) override;
    void Initialize() override;
    void AssignData(const std::any&) override;

    void SetEnableDeactivePnl(bool isActive) { DeactivePnl->SetActive(isActive); }  // it cannot be closed meanwhile
    void OnBtnCloseBtnTouch();

private:
    void CreateAchievementSlots();
    void RefreshAchievementSlots();
    void SortAchievementSlots();
    void OnClaimRewardAchievementCallback(int achievementID);

    Ref<UiRect> QuestScrollViewSlotContent;
    const Template* row_ = nullptr;
    Ref<Object> DeactivePnl;
    std::vector<Ref<AchievementGUISlotController>> AchievementGUISlots_;  // from the top
};

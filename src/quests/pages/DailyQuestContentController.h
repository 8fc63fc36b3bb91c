// Today's quests below their bar of chests. It follows the profile by itself; the menu has two of it.
#pragma once

#include "quests/pages/DailyQuestAndAchievementContentGUI.h"

class Countdown;
class DailyQuestChestController;
class DailyQuestItemController;

class DailyQuestContentController : public DailyQuestAndAchievementContentGUI {
public:
    void Describe(Fields& f) override;
    void Initialize() override;
    void LateUpdate(float) override;

    void Refresh();
    void HoldOrder(float seconds);  // no row changes its place meanwhile

protected:
    void OnPrepareOpen() override;

private:
    void ReInit();
    void SetRefresh() { isStale_ = true; }
    void SortDailyQuestSlots();

    Ref<DailyQuestChestController> DailyQuestChestCtl;
    Ref<UiRect> ItemsContentPnl;
    const Template* row_ = nullptr;
    Ref<Countdown> dayLeft_;
    std::vector<Ref<DailyQuestItemController>> DailyQuestItems_;  // from the top
    int holds_ = 0, dayEnd_ = 0;
    bool isStale_ = false;
};

// All achievements in one list: what can be claimed first, what is complete last.
#pragma once

#include "design/Quests.h"
#include "engine/core/Routine.h"
#include "quests/pages/DailyQuestAndAchievementContentGUI.h"

class ListView;

class AchievementContentController : public DailyQuestAndAchievementContentGUI {
public:
    static float SortKey(const Achievement& achievement);

    void Describe(Fields& f) override;
    void Initialize() override;

    void Refresh();
    void RefreshAchievementSlots(bool force) { force ? Refresh() : RefreshIn(0.5f); }
    Routine ScrollRefresh();  // a row down, and back to the top

protected:
    void OnPrepareOpen() override;

private:
    void RefreshIn(float seconds);  // in place of one that is waiting
    void OnSaved() { RefreshIn(0.2f); }
    void OnTargetPassed();

    Ref<ListView> scroller;
    std::vector<Achievement> dataLarge;  // from the top
    uint32_t refresh_ = 0;
};

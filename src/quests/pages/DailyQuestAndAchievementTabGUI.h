// The tab "Quests": two pages, and a toggle for each.
#pragma once

#include "menu/tabs/TabGUI.h"

// Holds the two pages of a tab side by side and remembers which one is current, starting with the
// achievements. A page's ContentId is also the index of its toggle, so the enum values and the
// order of the toggles must stay in step.
class AchievementContentController;
class DailyQuestContentController;
class Label;
class Toggle;

class DailyQuestAndAchievementTabGUI : public TabGUI {
public:
    enum class DAILYQUESTANDACHIEVEMENT_CONTENTID { DAILYQUEST = 0, ACHIEVEMENT = 1 };  // also its toggle's place
    using ContentId = DAILYQUESTANDACHIEVEMENT_CONTENTID;

    // The members bear the names of their classes, so the leading :: is needed to reach the type.
    Ref<::DailyQuestContentController> DailyQuestContentController;
    Ref<::AchievementContentController> AchievementContentController;
    ContentId CurrentContentID = ContentId::ACHIEVEMENT;

    void Describe(Fields& f) override;
    void Initialize() override;
    int BadgeNumber() const override;
    void OnTabSelectChanged(int tabId);

protected:
    void OnPrepareOpen() override;

private:
    static int ReadyOn(ContentId page);  // what can be claimed there
    void ShowPage(ContentId page);
    void ShowCaptions();
    void CheckOtherTab();

    std::vector<Ref<Toggle>> DailyQuestAndAchievementTabBtns;
    Ref<Label> DailyQuestTabButtonTxt, AchievementTabButtonTxt;
    Color TabButtonTxtInactiveColor{184 / 255.f, 184 / 255.f, 184 / 255.f, 1};
};

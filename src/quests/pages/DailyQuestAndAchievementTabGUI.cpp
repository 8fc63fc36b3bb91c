#include "quests/pages/DailyQuestAndAchievementTabGUI.h"

#include "app/audio/AudioController.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "menu/MenuController.h"
#include "quests/pages/AchievementContentController.h"
#include "quests/pages/DailyQuestContentController.h"
#include "quests/rules/AchievementManagerController.h"

REGISTER_COMPONENT(DailyQuestAndAchievementTabGUI);

void DailyQuestAndAchievementTabGUI::Describe(Fields& f) {
    TabGUI::Describe(f);
    f("DailyQuestContentController", DailyQuestContentController, Needed);
    f("AchievementContentController", AchievementContentController, Needed);
    f("DailyQuestAndAchievementTabBtns", DailyQuestAndAchievementTabBtns, Needed);
    f("DailyQuestTabButtonTxt", DailyQuestTabButtonTxt, Needed);
    f("AchievementTabButtonTxt", AchievementTabButtonTxt, Needed);
    f.Operation("OnDailyQuestToggle", [this] { OnTabSelectChanged(int(ContentId::DAILYQUEST)); });
    f.Operation("OnAchievementToggle", [this] { OnTabSelectChanged(int(ContentId::ACHIEVEMENT)); });
}

void DailyQuestAndAchievementTabGUI::Initialize() {
    TabGUI::Initialize();
    AchievementContentController->Initialize();
    DailyQuestContentController->Initialize();
    if (CurrentContentID == ContentId::DAILYQUEST) DailyQuestContentController->Open({}, false);
    ShowCaptions();
    IsInit = true;
    object().After(0.2f, [this] { CheckOtherTab(); });
}

void DailyQuestAndAchievementTabGUI::CheckOtherTab() {
    MenuController::Instance->CheckTabGUIInit();
}

int DailyQuestAndAchievementTabGUI::BadgeNumber() const {
    return AchievementManagerController::Instance->GetTotalCanGetRewardAchievement();
}

void DailyQuestAndAchievementTabGUI::OnTabSelectChanged(int tabId) {
    if (!DailyQuestAndAchievementTabBtns.at(size_t(tabId))->IsOn() || ContentId(tabId) == CurrentContentID) return;
    CurrentContentID = ContentId(tabId);
    AudioController::Instance->PlayButtonSound();
    if (CurrentContentID == ContentId::ACHIEVEMENT) {
        DailyQuestContentController->Close({}, false);
        AchievementContentController->Open({}, true);
    } else {
        DailyQuestContentController->Open({}, true);
        AchievementContentController->Close({}, false);
    }
    ShowCaptions();
}

void DailyQuestAndAchievementTabGUI::OnPrepareOpen() {
    if (CurrentContentID == ContentId::ACHIEVEMENT) AchievementContentController->Open({}, true);
}

void DailyQuestAndAchievementTabGUI::ShowCaptions() {
    const bool isDaily = CurrentContentID == ContentId::DAILYQUEST;
    DailyQuestTabButtonTxt->color = isDaily ? Color{} : TabButtonTxtInactiveColor;
    AchievementTabButtonTxt->color = isDaily ? TabButtonTxtInactiveColor : Color{};
}

/*
 * Switches one menu tab between the daily quests and the achievements, and counts what can be
 * claimed on both for the badge. CurrentContentID says which page is in front; ShowPage sets it,
 * opens one page, closes the other and recolours the captions. A page change comes from the
 * player's toggle or from OnPrepareOpen, which turns to the other page when just that one has
 * something to claim.
 */
#include "quests/pages/DailyQuestAndAchievementTabGUI.h"

#include "app/audio/AudioController.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "menu/MenuController.h"
#include "quests/pages/AchievementContentController.h"
#include "quests/pages/DailyQuestContentController.h"
#include "quests/rules/AchievementManagerController.h"
#include "quests/rules/DailyQuestController.h"

REGISTER_COMPONENT(DailyQuestAndAchievementTabGUI);

using ContentId = DailyQuestAndAchievementTabGUI::ContentId;

static ContentId OtherThan(ContentId page) {
    return page == ContentId::ACHIEVEMENT ? ContentId::DAILYQUEST : ContentId::ACHIEVEMENT;
}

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
    // Has to follow the pages' own Initialize, which leaves them hidden. If the achievements are
    // current, OnPrepareOpen opens them instead.
    if (CurrentContentID == ContentId::DAILYQUEST) DailyQuestContentController->Open({}, false);
    ShowCaptions();
    IsInit = true;
    object().After(0.2f, [this] { CheckOtherTab(); });
}

void DailyQuestAndAchievementTabGUI::CheckOtherTab() {
    MenuController::Instance->CheckTabGUIInit();
}

int DailyQuestAndAchievementTabGUI::ReadyOn(ContentId page) {
    return page == ContentId::ACHIEVEMENT ? AchievementManagerController::Instance->GetTotalCanGetRewardAchievement()
                                          : DailyQuestController::Instance->GetAllDailyQuestReadyItems();
}

// Two quests and one achievement ready to claim make 3.
int DailyQuestAndAchievementTabGUI::BadgeNumber() const {
    return ReadyOn(ContentId::DAILYQUEST) + ReadyOn(ContentId::ACHIEVEMENT);
}

void DailyQuestAndAchievementTabGUI::OnTabSelectChanged(int tabId) {
    // A toggle also reports being switched off, and that is ignored, as is a press on the page
    // already shown. The ContentId values index the buttons, so the two orders must match.
    if (!DailyQuestAndAchievementTabBtns.at(size_t(tabId))->IsOn() || ContentId(tabId) == CurrentContentID) return;
    AudioController::Instance->PlayButtonSound();
    ShowPage(ContentId(tabId));
}

void DailyQuestAndAchievementTabGUI::ShowPage(ContentId page) {
    // Set first, because both the branch below and ShowCaptions read it.
    CurrentContentID = page;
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
    const ContentId other = OtherThan(CurrentContentID);
    // With no quest ready and two achievements to claim, the tab opens on the achievements. If
    // both pages have something, or neither does, the current one stays.
    if (ReadyOn(CurrentContentID) == 0 && ReadyOn(other) > 0) {  // the badge has spoken of that page
        ShowPage(other);
        // Brings the toggle in line with the page that ShowPage has just opened.
        return DailyQuestAndAchievementTabBtns.at(size_t(other))->SetQuietly(true);
    }
    if (CurrentContentID == ContentId::ACHIEVEMENT) AchievementContentController->Open({}, true);
}

void DailyQuestAndAchievementTabGUI::ShowCaptions() {
    // The captions depend on CurrentContentID alone, so this may be called again at any time after
    // it changes.
    const bool isDaily = CurrentContentID == ContentId::DAILYQUEST;
    DailyQuestTabButtonTxt->color = isDaily ? Color{} : TabButtonTxtInactiveColor;
    AchievementTabButtonTxt->color = isDaily ? TabButtonTxtInactiveColor : Color{};
}

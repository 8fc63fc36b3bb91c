/*
 * Fills the scrolling achievements page from a sorted list of copies. Refresh fetches the copies
 * anew by id, sorts them and tells the scroller how many there are; the scroller then asks for
 * rows by index. A passed target refreshes at once, while saves and finished claim effects go
 * through a short delay that gathers several into one.
 */
#include "quests/pages/AchievementContentController.h"

#include "engine/ui/ListView.h"
#include "menu/MenuGUIController.h"
#include "quests/pages/AchievementGUISlotController.h"
#include "quests/rules/AchievementManagerController.h"

REGISTER_COMPONENT(AchievementContentController);

// Complete and rewarded gives -10, past the target 20, exactly on it 10, anything else its
// fraction: 30 of 40 gives 0.75. The division is reached only with the count below the target, so
// a target of 0 with a count of 0 gives 10 instead.
float AchievementContentController::SortKey(const Achievement& achievement) {
    if (achievement.StarLevel >= ACHIEVEMENT::MAX_LEVEL && achievement.GotReward) return -10;
    if (achievement.ProcessCount == achievement.MaxRequireProcess) return 10;
    if (achievement.ProcessCount > achievement.MaxRequireProcess) return 20;
    return float(achievement.ProcessCount) / float(achievement.MaxRequireProcess);
}

void AchievementContentController::Describe(Fields& f) {
    StartBattleContentGUI::Describe(f);
    f("scroller", scroller, Needed);
}

void AchievementContentController::Initialize() {
    AchievementManagerController& achievements = *AchievementManagerController::Instance;
    achievements.Saved.Add(this, &AchievementContentController::OnSaved);
    achievements.TargetPassed.Add(this, &AchievementContentController::OnTargetPassed);
    dataLarge.clear();
    for (const int id : achievements.ListedAchievements()) dataLarge.push_back(achievements.GetAchievement(id));
    scroller->fill = [this](Object& row, int index) {
        row.Get<AchievementGUISlotController>()->SetData(this, dataLarge.at(size_t(index)));
    };
    Refresh();
    IsInit = true;
    DailyQuestAndAchievementContentGUI::Initialize();
}

void AchievementContentController::OnPrepareOpen() {
    Refresh();
    scroller->ShowRow(0);
}

void AchievementContentController::Refresh() {
    for (Achievement& row : dataLarge) row = AchievementManagerController::Instance->GetAchievement(row.AchievementID);
    SortByExchange(dataLarge, SortKey);
    scroller->SetCount(int(dataLarge.size()));
}

Routine AchievementContentController::ScrollRefresh() {
    for (const int row : {1, 0}) {
        co_await NextFrame{};
        scroller->ShowRow(row);
    }
}

void AchievementContentController::RefreshIn(float seconds) {
    // Each call starts the wait over: saves at 0 and 0.1 seconds lead to one refresh at 0.3.
    object().CancelAfter(refresh_);
    refresh_ = object().After(seconds, [this] { Refresh(); });
}

void AchievementContentController::OnTargetPassed() {
    MenuGUI().RefreshAchievementTab();
    Refresh();
}

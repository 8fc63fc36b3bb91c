/*
 * Shows the achievements as rows of a dialog, without the recycling list that the page uses. The
 * rows are made once and kept; AssignData then returns the content to its origin, brings the rows
 * up to date and sorts them. Rows have no page here, so news of a claim reaches the dialog through
 * their Claimed event.
 */
#include "quests/pages/AchievementDialogController.h"

#include "engine/scene/Template.h"
#include "menu/MenuGUIController.h"
#include "quests/pages/AchievementContentController.h"
#include "quests/pages/AchievementGUISlotController.h"
#include "quests/rules/AchievementManagerController.h"

REGISTER_COMPONENT(AchievementDialogController);

using Slot = AchievementGUISlotController;

static Achievement Current(int achievementID) {
    return AchievementManagerController::Instance->GetAchievement(achievementID);
}

void AchievementDialogController::Describe(Fields& f) {
    IDialogGUIPanel::Describe(f);
    f("QuestScrollViewSlotContent", QuestScrollViewSlotContent, Needed);
    f("row", row_, Needed);
    f("DeactivePnl", DeactivePnl, Needed);
    f.Operation("OnBtnCloseBtnTouch", [this] { OnBtnCloseBtnTouch(); });
}

void AchievementDialogController::Initialize() {
    SetEnableDeactivePnl(false);
    // A second Initialize keeps the rows, which avoids duplicates and double subscriptions to
    // Claimed.
    if (AchievementGUISlots_.empty()) CreateAchievementSlots();
    AssignData({});
}

void AchievementDialogController::CreateAchievementSlots() {
    for (const int id : AchievementManagerController::ListedAchievements()) {
        const Ref<Slot> slot = Instantiate(row_, &QuestScrollViewSlotContent->object())->Get<Slot>();
        // This also gives the slot its AchievementID, by which later refreshing and sorting look
        // it up.
        slot->SetData(nullptr, Current(id));
        slot->Claimed.Add(this, &AchievementDialogController::OnClaimRewardAchievementCallback);
        AchievementGUISlots_.push_back(slot);
    }
}

void AchievementDialogController::AssignData(const std::any&) {
    QuestScrollViewSlotContent->SetAnchoredPosition({});
    RefreshAchievementSlots();
    SortAchievementSlots();
}

void AchievementDialogController::RefreshAchievementSlots() {
    for (const Ref<Slot>& slot : AchievementGUISlots_) slot->SetData(nullptr, Current(slot->AchievementID));
}

// Uses the page's own key, so both lists follow the same order. The keys come from current
// achievements and not from what the rows display.
void AchievementDialogController::SortAchievementSlots() {
    SortByExchange(AchievementGUISlots_, [](const Ref<Slot>& slot) {
        return AchievementContentController::SortKey(Current(slot->AchievementID));
    });
    // Sorting the vector moves nothing on screen; the sibling order does.
    for (size_t i = 0; i < AchievementGUISlots_.size(); ++i) AchievementGUISlots_[i]->object().SetSiblingIndex(i);
}

// The gems that were paid count for the gems held.
void AchievementDialogController::OnClaimRewardAchievementCallback(int achievementID) {
    // The claimed row is passed over, as it refreshes itself when its effect ends. Nothing is
    // sorted here, so rows keep their places until the next AssignData.
    for (const Ref<Slot>& slot : AchievementGUISlots_)
        if (slot->AchievementID == ACHIEVEMENT::THE_WEALTHY && slot->AchievementID != achievementID)
            slot->SetData(nullptr, Current(slot->AchievementID));
}

void AchievementDialogController::OnBtnCloseBtnTouch() {
    if (!DeactivePnl->IsActiveSelf()) MenuGUI().HideDialog(true);
}

/*
 * Builds one row for each quest that isn't idle and keeps rows, order and chest bar in line with
 * the quest controller. A new draw rebuilds all rows at once, while a change only marks the page
 * stale, and LateUpdate then refreshes it once however many changes the frame had. Sorting is put
 * off while a claimed row plays its effect.
 */
#include "quests/pages/DailyQuestContentController.h"

#include "app/widgets/Countdown.h"
#include "engine/scene/Template.h"
#include "quests/pages/DailyQuestChestController.h"
#include "quests/pages/DailyQuestItemController.h"
#include "quests/rules/DailyQuestController.h"

REGISTER_COMPONENT(DailyQuestContentController);

using Quest = DailyQuestController::Quest;

// A finished quest gets 10 and a claimed one -10, well outside the share of a running one, where 3
// of 4 gives 0.75.
static float SortValue(const Ref<DailyQuestItemController>& row) {
    const Quest& quest = row->GetItemData();
    if (quest.state() == Quest::REWARDED) return -10;
    if (quest.state() == Quest::FINISH) return 10;
    return float(quest.currentvalue()) / float(std::max(1, quest.requestvalue()));
}

void DailyQuestContentController::Describe(Fields& f) {
    StartBattleContentGUI::Describe(f);
    f("DailyQuestChestCtl", DailyQuestChestCtl, Needed);
    f("ItemsContentPnl", ItemsContentPnl, Needed);
    f("row", row_, Needed);
    f("dayLeft", dayLeft_, Needed);
}

void DailyQuestContentController::Initialize() {
    DailyQuestController& quests = *DailyQuestController::Instance;
    quests.Initialize();
    quests.Drawn.Add(this, &DailyQuestContentController::ReInit);
    quests.Changed.Add(this, &DailyQuestContentController::SetRefresh);
    quests.ActPointsAdded.Add(DailyQuestChestCtl.get(), &DailyQuestChestController::AddActionPoint);
    // When the countdown runs out, the controller checks for a new day, and Drawn brings any new
    // quests back here.
    dayLeft_->ended.Add(&quests, &DailyQuestController::CheckRefreshDailyQuestItem);
    ReInit();
    IsInit = true;
    DailyQuestAndAchievementContentGUI::Initialize();
}

void DailyQuestContentController::ReInit() {
    for (const Ref<DailyQuestItemController>& row : std::exchange(DailyQuestItems_, {})) row->object().Destroy();
    for (int i = 0; i < DailyQuestController::MaxDailyQuestItem; ++i) {
        // An idle place gets no row, so a row's position can differ from its quest's index. Each
        // row therefore keeps i, which also stays right after sorting.
        if (DailyQuestController::QuestAt(i).state() == Quest::IDLE) continue;
        const Ref<Object> row = Instantiate(row_, &ItemsContentPnl->object());
        row->SetName("Quest" + std::to_string(i));
        DailyQuestItems_.push_back(row->Get<DailyQuestItemController>());
        DailyQuestItems_.back()->Initialized(i);
    }
    SortDailyQuestSlots();
    DailyQuestChestCtl->Initialized();
}

void DailyQuestContentController::LateUpdate(float) {
    const int end = DailyQuestController::EndOfDay();
    // The countdown is set only when the end of the day has changed, not in every frame.
    if (std::exchange(dayEnd_, end) != end) dayLeft_->CountTo(end);
    if (isStale_) Refresh();
}

void DailyQuestContentController::OnPrepareOpen() {
    Refresh();
    ItemsContentPnl->SetAnchoredY(0);
}

void DailyQuestContentController::Refresh() {
    isStale_ = false;
    SortDailyQuestSlots();
    for (const Ref<DailyQuestItemController>& row : DailyQuestItems_) row->RefreshItem();
    DailyQuestChestCtl->RefreshItems();
}

// Holds are counted, not timed together: if a second row is claimed before the first hold ends,
// the order stays until both are over. The last one marks the page stale, and the next LateUpdate
// sorts.
void DailyQuestContentController::HoldOrder(float seconds) {
    ++holds_;
    object().After(seconds, [this] {
        if (--holds_ == 0) SetRefresh();
    });
}

void DailyQuestContentController::SortDailyQuestSlots() {
    if (holds_ > 0) return;
    SortByExchange(DailyQuestItems_, SortValue);
    // The sorted vector alone moves nothing on screen; the sibling index puts each row in its
    // place.
    for (size_t i = 0; i < DailyQuestItems_.size(); ++i) DailyQuestItems_[i]->object().SetSiblingIndex(i);
}

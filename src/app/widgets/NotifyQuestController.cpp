/*
 * Shows the quest controller's waiting notices one at a time in a banner that slides in, fills its
 * bar and slides out. Show reads the front notice but leaves it queued; the end of Hide removes it
 * and calls Show for the next. A notice interrupted before it counts as read stays at the front
 * and is shown again.
 */
#include "app/widgets/NotifyQuestController.h"

#include "app/audio/AudioController.h"
#include "app/widgets/ProgressBar.h"
#include "engine/ui/Label.h"
#include "foundation/LocalizeService.h"
#include "quests/rules/DailyQuestController.h"

REGISTER_COMPONENT(NotifyQuestController);

constexpr float HIDDEN_Y = 100;
constexpr float SLIDE_SECONDS = 0.4f, FILL_SECONDS = 0.25f, HIDE_AFTER = 1.65f;

void NotifyQuestController::Describe(Fields& f) {
    f("questName", questName, Needed);
    f("progress", progress, Needed);
    f("isAskedForEach", isAskedForEach_);
    f("shownY", shownY_);
}

void NotifyQuestController::Show(bool force) {
    DailyQuestController& quests = *DailyQuestController::Instance;
    if (quests.listNotifyQuest.empty()) quests.needShowNotifyQuest = false;
    // Force overrides only the flag: an empty queue, or quests that are not counting, still shows
    // nothing.
    if (quests.listNotifyQuest.empty() || !(force || quests.needShowNotifyQuest)) return;
    if (!quests.IsCounting()) return;
    const DailyQuestController::NotifyQuest& notice = quests.listNotifyQuest.front();
    notifyShowing = true;
    isRead_ = isMissed_ = false;
    const std::string title = "dailyquest_title_id_" + std::to_string(notice.id);
    const LocalizeService& texts = *LocalizeService::Instance;
    questName->SetText(texts.HasText(title) ? texts.GetText(title) : notice.name);
    progress->Show(notice.value, notice.maxValue);
    const AudioClipDefines& clips = *AudioClipDefines::Instance;
    const bool isReached = notice.target >= notice.maxValue;
    AudioController::Instance->PlaySound(
        isReached ? clips.EFFECT_COMPLETE_ACHIEVEMENT : clips.EFFECT_DAILY_QUEST_NOTIFY, 1);
    show_.Drop();
    ending_ = object().After(HIDE_AFTER, [this] { Hide(false); });
    // Counts as read once the slide and the fill are over: 0.4 + 0.25 = 0.65 seconds, one second
    // before the banner leaves at 1.65.
    reading_ = object().After(SLIDE_SECONDS + FILL_SECONDS, [this] { isRead_ = true; });
    // The numbers are copied, because the notice is a reference into a queue that may change
    // before the slide ends.
    show_ = SlideTo(shownY_).Then(
        [this, value = notice.target, goal = notice.maxValue] { progress->Show(value, goal, FILL_SECONDS); });
}

void NotifyQuestController::GiveWay() {
    if (!notifyShowing) return;
    isMissed_ |= !isRead_;
    Hide(false);
}

void NotifyQuestController::Pause(bool isPaused) {
    if (isPaused) GiveWay();
    isAskedForEach_ = isPaused;
    object().SetActive(!isPaused);
    if (!isPaused && !notifyShowing) Show(false);
}

void NotifyQuestController::Hide(bool clearAll) {
    // A second call during the slide out is ignored, so the first call's clearAll decides.
    if (hide_.IsRunning()) return;
    show_.Drop();
    object().CancelAfter(reading_);
    // A timer left running could cut the next banner short, since its callback hides whatever is
    // showing by then.
    object().CancelAfter(ending_);
    hide_ = SlideTo(HIDDEN_Y).Then([this, clearAll] {
        notifyShowing = false;
        if (clearAll) return DailyQuestController::Instance->RemoveAllQuestProgress();
        if (!isMissed_) DailyQuestController::Instance->RemoveQuestProgress(0);
        // With isAskedForEach_ set, the chain stops here and the next notice waits for an outside
        // call to Show.
        if (!isAskedForEach_) Show(false);
    });
}

void NotifyQuestController::NotifyDisable() {
    DailyQuestController::Instance->needShowNotifyQuest = false;
    if (!notifyShowing) return Hide(true);
    DailyQuestController::Instance->RemoveAllQuestProgress();
    Hide(false);
}

Tween NotifyQuestController::SlideTo(float y) {
    return Get<UiRect>()->MoveTo({Get<UiRect>()->AnchoredPosition().x, y}, SLIDE_SECONDS).Ease(Ease::OutQuart);
}

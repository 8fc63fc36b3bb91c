// The four ways into a battle, up to the search dialog.
#include "app/audio/AudioController.h"
#include "dialogs/DialogController.h"
#include "dialogs/DialogQueueManagerController.h"
#include "engine/core/Random.h"
#include "engine/ui/Image.h"
#include "foundation/LocalizeService.h"
#include "foundation/NativeDialog.h"
#include "foundation/PlayerSceneData.h"
#include "menu/Matchmaking.h"
#include "menu/MenuController.h"
#include "menu/MenuGUIController.h"
#include "menu/MenuLesson.h"
#include "menu/home/MapContentManager.h"
#include "menu/home/StartBattleTabGUINew.h"
#include "profile/PlayerData.h"

using BattleEntry::Kind, BattleEntry::Road;

constexpr float FADE_SECONDS = 0.15f, CANCEL_SECONDS = 0.3f;

static void PlayLoadingMusic() {
    AudioController::Instance->PlayMusic(AudioClipDefines::Instance->BG_INGAME_LOADING, true, 0.01f, 0.2f);
}

// Both chest warnings go out under the same navigation value and differ just in their texts.
static void Warn(std::string_view titleKey, std::string_view textKey) {
    const LocalizeService& texts = *LocalizeService::Instance;
    MenuGUI().DialogPnl->Show(Question{DialogNavigationEnum::START_BATTLE_FULL_CHEST, texts.GetText(titleKey),
                                       texts.GetText(textKey), Vec2{900, 600}});
}

void StartBattleTabGUINew::DescribeBattleButtons(Fields& f) {
    f("FightBtn", FightBtn, Needed);
    f("SearchBtnPnl", SearchBtnPnl, Needed);
    f("DeactiveCanvasGroup", DeactiveCanvasGroup, Needed);
    f("DeactiveScrollview", DeactiveScrollview, Needed);
    f("CancelBtn", CancelBtn, Needed);
    f("SearchingBattleTxt", SearchingBattleTxt, Needed);
    f.Operation("OnBtnStarBattleOnlinePressed", [this] { OnBtnStarBattleOnlinePressed(); });
    f.Operation("OnBtnStartBattleOnlinePressedWithoutCheckStamina",
                [this] { OnBtnStartBattleOnlinePressedWithoutCheckStamina(); });
    f.Operation("OnBtnStartBattleOfflinePressed", [this] { OnBtnStartBattleOfflinePressed(); });
    f.Operation("OnBtnTrainningBattlePressed", [this] { OnBtnTrainningBattlePressed(); });
    f.Operation("OnBtnCancelSearchingTouch", [this] { OnBtnCancelSearchingTouch(); });
}

// Goes through the ordinary button once more with both chest checks off, so no warning can stop
// it. The tests for open dialogs and for the deck still apply.
void StartBattleTabGUINew::OnBattleConfirmed() {
    StartBattleCheckChest = StartBattleCheckDayChest = false;
    OnBtnStarBattleOnlinePressed();
}

void StartBattleTabGUINew::OnBtnStarBattleOnlinePressed() {
    if (!DialogQueueManagerController::IsFree()) return;
    AudioController::Instance->PlaySound(AudioClipDefines::Instance->EFFECT_TAP_ON_BUTTON_SEARCH, 1);
    // A refused deck is reported before any chest warning, as there is no battle to warn about.
    if (!BattleEntry::CanJoin()) {
        const LocalizeService& texts = *LocalizeService::Instance;
        return NativeDialog::Alert(texts.GetText("profile_deck"), texts.GetText("deck_refused"), texts.GetText("OK"));
    }
    // True means a warning is on the screen and this press ends here.
    if (WarnOfChests()) return;
    StartBattleCheckChest = StartBattleCheckDayChest = false;

    // The lesson goes straight to its own scene, practice meets the computer, and just the last
    // road searches for an opponent. Both of the first two also tell MenuLesson of the press.
    switch (BattleEntry::CurrentRoad()) {
        case Road::Lesson:
            MenuController::Instance->GotoTutorialGameScene();
            return MenuLesson::Instance->FindMatchPressed();
        case Road::Practice: MenuLesson::Instance->FindMatchPressed(); return FightAI(Kind::Offline);
        case Road::Search: PlayLoadingMusic(); return BeginSearch(Kind::Ranked);
    }
}

// Each warning is given once on a visit to the menu.
bool StartBattleTabGUINew::WarnOfChests() {
    const PlayerData& profile = *PlayerData::Instance;
    // At most one warning is given for a press. If the daily limit is reached and the slots are
    // full too, the first press warns of the limit, and a later press, if the first was not
    // confirmed, warns of the slots.
    if (!checkOutOfChest_ && StartBattleCheckDayChest && profile.CheckMaxWinningChestRewardPerDay()) {
        Warn("warning_title_3", "warning_text_3");
        // Assigns and returns in one step: the warning is marked as given, and the caller gets
        // true.
        return checkOutOfChest_ = true;
    }
    if (!checkFullChest_ && StartBattleCheckChest && profile.IsCurrentWinningChestSlotsFull()) {
        Warn("warning_title_1", "warning_text_1");
        return checkFullChest_ = true;
    }
    return false;
}

// Searches for a friendly battle without the deck test or the chest warnings of the ranked button.
void StartBattleTabGUINew::OnBtnStartBattleOnlinePressedWithoutCheckStamina() {
    if (!DialogQueueManagerController::IsFree()) return;
    PlayLoadingMusic();
    if (BattleEntry::CurrentRoad() == Road::Lesson) return MenuController::Instance->GotoTutorialGameScene();
    BeginSearch(Kind::Friendly);
    Matchmaking::Instance->StartFindingMatchProcessing();
}

// Differs from the training button below just in the kind of battle that is prepared.
void StartBattleTabGUINew::OnBtnStartBattleOfflinePressed() {
    if (!DialogQueueManagerController::IsFree()) return;
    if (BattleEntry::CurrentRoad() == Road::Lesson) return MenuController::Instance->GotoTutorialGameScene();
    PlayLoadingMusic();
    FightAI(Kind::Offline);
}

void StartBattleTabGUINew::OnBtnTrainningBattlePressed() {
    if (!DialogQueueManagerController::IsFree()) return;
    if (BattleEntry::CurrentRoad() == Road::Lesson) return MenuController::Instance->GotoTutorialGameScene();
    PlayLoadingMusic();
    FightAI(Kind::Training);
}

void StartBattleTabGUINew::FightAI(Kind kind) {
    // The setup lies in data shared between scenes, so each call replaces the one before it. It is
    // filled before the match is started.
    PLAYER_SCENE_DATA::setup = BattleEntry::Prepare(kind, Random::Shared());
    Matchmaking::Instance->PlayOfflineMode(false);
}

void StartBattleTabGUINew::BeginSearch(Kind kind) {
    PLAYER_SCENE_DATA::setup = BattleEntry::Prepare(kind, Random::Shared());
    Matchmaking::Instance->Begin();
    MenuController::Instance->SetMainListTouchable(false);
    // Stops an opening still pending from an earlier search, so that no more than one can show the
    // dialog.
    searchStart_.Stop();
    searchStart_ = StartRoutine(*MenuController::Instance, StartSearchingBattle());  // outlives a change of tabs
}

Routine StartBattleTabGUINew::StartSearchingBattle() {
    // For this tenth of a second a search is running without its dialog. OnSearchEnded has to tell
    // that case apart.
    co_await Seconds{0.1f};
    AudioController::Instance->PlaySound(AudioClipDefines::Instance->EFFECT_FIGHT_FIND_MATCH, 1);
    MenuGUI().DialogPnl->ShowSearchBattleDialog(true);
}

void StartBattleTabGUINew::OnSearchEnded() {
    // Read before Stop, which would wipe out the answer. A search that ends after 0.05 seconds
    // never opened its dialog, so the page is left as it is; one that ends after 2 seconds fades
    // the maps back in.
    const bool wasAboutToOpen = searchStart_.IsRunning();
    searchStart_.Stop();
    if (!wasAboutToOpen) DisplaySelectMapPanel(true);
}

// ---- a search that is shown on the page itself ----

void StartBattleTabGUINew::OnBtnCancelSearchingTouch() {
    // EndSearch is called just when the cancel button is showing. If it refuses, the page and the
    // music stay as they are.
    if (!CancelBtn->object().IsActiveSelf() || !Matchmaking::Instance->EndSearch()) return;
    StartRoutine(*this, CancelSearchingBattle());
    AudioController::Instance->PlayMusic(AudioClipDefines::Instance->BG_INGAME_MAIN_MENU, true, 2, 0.25f);
}

Routine StartBattleTabGUINew::CancelSearchingBattle() {
    co_await NextFrame{};
    Object& cover = DeactiveScrollview->object();
    // The cover goes to the last place among its siblings for the animation and returns to the
    // first at the end.
    cover.SetSiblingIndex(cover.Parent()->ChildCount() - 1);
    Tween::Scale(&MapSlotManager_GC->object(), 1, CANCEL_SECONDS).Ease(Ease::InExpo);
    FightBtn->ColorTo(Color{}, CANCEL_SECONDS).Ease(Ease::OutExpo);
    DeactiveCanvasGroup->FadeTo(0, CANCEL_SECONDS).From(1).Ease(Ease::InExpo);
    for (const Ref<UiRect>& part : std::array<Ref<UiRect>, 2>{CancelBtn, SearchingBattleTxt}) {
        // The resting place is read before the move begins. Each part drops by 400, is put back
        // there and hidden, so the next search finds it where it belongs. The callback takes
        // copies because the loop is over by the time it runs.
        const Vec2 rest = part->AnchoredPosition();
        part->MoveTo({rest.x, rest.y - 400}, CANCEL_SECONDS).Ease(Ease::InBack).Then([part, rest] {
            part->SetAnchoredPosition(rest);
            part->object().SetActive(false);
        });
    }
    // As long as the tweens above, so touches come back and the group is hidden only when they
    // have played.
    co_await Seconds{CANCEL_SECONDS};
    MenuGUI().LeftTabDeactivePnl->takesTouches = DeactiveScrollview->takesTouches = false;
    DeactiveCanvasGroup->object().SetActive(false);
    // Each goes to the end in turn, so under a common parent they finish in this order.
    for (Object* part : {&DeactiveCanvasGroup->object(), &CancelBtn->object(), &SearchingBattleTxt->object()})
        part->SetSiblingIndex(part->Parent()->ChildCount() - 1);
    // The cover is put at 0 after the maps, so under a common parent it comes first and the maps
    // second.
    MapSlotManager_GC->object().SetSiblingIndex(0);
    cover.SetSiblingIndex(0);
}

void StartBattleTabGUINew::DisplaySelectMapPanel(bool isDisplay) {
    // An unfinished fade would go on writing the same alpha and colour as the new one.
    MapSlotManagerCanvasGroupTween_.Drop();
    const auto show = [this](float part) {
        MapSlotManager_GC->CanvasGroupComponent->alpha = part;
        // All four channels follow the fade, so halfway through each of them is 0.5.
        FightBtn->color = {part, part, part, part};
    };
    MapSlotManagerCanvasGroupTween_ =
        Tween::Value(isDisplay ? 0 : 1, isDisplay ? 1 : 0, FADE_SECONDS, show).Of(*this).Ease(Ease::InCubic);
    // The plane fades the opposite way in the same time: as the maps go from 0 to 1, it goes from
    // 1 to 0.
    DisplayDeactivePlane(!isDisplay);
}

void StartBattleTabGUINew::DisplayDeactivePlane(bool display) {
    // Activated for both directions, because a fade out has to be seen as well.
    DeactiveCanvasGroup->object().SetActive(true);
    Tween::DropAll(*DeactiveCanvasGroup);
    // Starts from the far end whatever the alpha was, so a call during another fade jumps there
    // first.
    DeactiveCanvasGroup->FadeTo(display ? 1 : 0, FADE_SECONDS).From(display ? 0 : 1).Ease(Ease::InCubic);
}

/*
 * Builds the menu's first page, keeps it in step with the profile and the quests, and moves its
 * parts aside for one side panel at a time. Initialize builds the contents and registers the
 * listeners, and FinishInitializing reports the page ready a frame later. The open and close hooks
 * start and stop what runs only while the page is open: arena effects, the chest countdown and the
 * payout routine. openPanel_ and contentShowing carry the side panel state, which swiping, the
 * back key and the quest badge all depend on.
 */
#include "menu/home/StartBattleTabGUINew.h"

#include "app/audio/AudioController.h"
#include "app/device/CleanUpService.h"
#include "design/ResourceManager.h"
#include "dialogs/DialogController.h"
#include "dialogs/DialogQueueManagerController.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Pointer.h"
#include "foundation/Guarded.h"
#include "foundation/PlayerSceneData.h"
#include "foundation/VellUtil.h"
#include "menu/Matchmaking.h"
#include "menu/MenuController.h"
#include "menu/MenuGUIController.h"
#include "menu/MenuLesson.h"
#include "menu/chests/WinningChestController.h"
#include "menu/home/ChestDayCounter.h"
#include "menu/home/MapContentManager.h"
#include "menu/home/StarChestPanel.h"
#include "menu/home/TomeBookBonusController.h"
#include "menu/log/ActivityContentController.h"
#include "menu/rules/Identity.h"
#include "menu/rules/MenuEntry.h"
#include "online/RemoteConfigController.h"
#include "profile/PlayerData.h"
#include "profile/ProfileTimers.h"
#include "quests/rules/DailyQuestController.h"
#include "shop/offers/ShopOffers.h"

REGISTER_COMPONENT(StartBattleTabGUINew);

using enum StartBattleContentID;

// A panel that cannot be set up is missing; the rest of the page can be played.
template <class Panel, class Work>
static void SetUp(const Ref<Panel>& panel, Work work) {
    if (!Guarded(panel->object().Name(), [&] { work(*panel); })) panel->object().SetActive(false);
}

static void OpenDialog(DIALOG_MENU_GUI id) {
    // While the dialog queue is busy the touch is dropped, without even a sound.
    if (!DialogQueueManagerController::IsFree()) return;
    AudioController::Instance->PlayButtonSound();
    MenuGUI().DialogPnl->DisplayDiaLogByID(id, true);
}

void StartBattleTabGUINew::Describe(Fields& f) {
    TabGUI::Describe(f);
    DescribeBattleButtons(f);
    f("MapSlotManager_GC", MapSlotManager_GC, Needed);
    f("CenterContentTransform", CenterContentTransform, Needed);
    f("WinningChestGUIController", WinningChestGUIController, Needed);
    f("starChest", starChest, Needed);
    f("dayCounter", dayCounter_, Needed);
    f("tomeBoard", tomeBoard, Needed);
    f("eventButton", eventButton_, Needed);
    f("sidePanels", sidePanelHolder_, Needed);
    f("PlayerNameTxt", PlayerNameTxt, Needed);
    f("AnnounceTxt", AnnounceTxt, Needed);
    f("TrophyTxt", TrophyTxt, Needed);
    f("trophyCup", trophyCup_, Needed);
    f("RankAvatarProfileImg", RankAvatarProfileImg, Needed);
    f("TutAvatarProfileHighlightImg", TutAvatarProfileHighlightImg_);
    f("MovingLeftPnl", MovingLeftPnl, Needed);
    f("MovingRightPnl", MovingRightPnl, Needed);
    f("MovingTopPnl", MovingTopPnl, Needed);
    f("MovingBottomPnl", MovingBottomPnl, Needed);
    f("MovingLeftTarget", MovingLeftTarget);
    f("MovingRightTarget", MovingRightTarget);
    f("MovingTopTarget", MovingTopTarget);
    f("MovingBottomTarget", MovingBottomTarget);
    f("DailyQuestBtnPnl", DailyQuestBtnPnl, Needed);
    f("NotificationCanvasGroup", NotificationCanvasGroup, Needed);
    f("NotificationNumTxt", NotificationNumTxt, Needed);

    f.Operation("OnBtnDailyQuestTouch", [this] { OpenSidePanel(DAILY_QUEST); });
    f.Operation("OnBtnRankingTouch", [this] { OpenSidePanel(RANKING); });
    f.Operation("OnBtnActivityLogTouch", [this] { OpenSidePanel(ACTIVITY); });
    f.Operation("OnBtnDailyQuestExitTouch", [this] { CloseSidePanel(DAILY_QUEST); });
    f.Operation("OnBtnRankingExitTouch", [this] { CloseSidePanel(RANKING); });
    f.Operation("OnBtnActivityExitTouch", [this] { CloseSidePanel(ACTIVITY); });
    f.Operation("OnBtnAvatarInfoTouch", [] { OpenDialog(DIALOG_MENU_GUI::PROFILE_DIALOG); });
    f.Operation("OnBtnAchievementTouch", [] { AudioController::Instance->PlayButtonSound(); });
    f.Operation("OnBtnEventRewardTouch", [] { OpenDialog(DIALOG_MENU_GUI::ULTIMATE_THANK_YOU_DIALOG); });
}

// ---- its life ----

void StartBattleTabGUINew::Created() {
    TabGUI::Created();
    Instance = this;
    // Inactive panels are looked up too. Each is filed under its own ContentID, so the ids have to
    // stay within the three places of the array, and a second panel with the same id would replace
    // the first. A place without a panel stays empty, which the users of sidePanels_ check for.
    for (const auto& panel : sidePanelHolder_->GetAllInChildren<StartBattleContentGUI>(Inactive::Included))
        sidePanels_[size_t(panel->ContentID)] = panel;
}

void StartBattleTabGUINew::Destroyed() {
    TabGUI::Destroyed();
    // Either service may be gone before the page is, so both are checked before the listeners are
    // removed by the keys that Initialize kept.
    if (DailyQuestController::Instance) {
        DailyQuestController::Instance->Changed.Remove(questsChanged_);
        DailyQuestController::Instance->Drawn.Remove(questsDrawn_);
    }
    if (PlayerData::Instance) PlayerData::Instance->ThankYouRewardClaimed.Remove(giftClaimed_);
}

void StartBattleTabGUINew::Initialize() {
    // Stays false until FinishInitializing has run, a frame after the contents are built.
    IsInit = false;
    object().SetActive(true);
    TabGUI::Initialize();
    GAME_SETTING::IS_FAKE_ONLINE = false;
    BuildContents();
    questsChanged_ = DailyQuestController::Instance->Changed.Add(this, &StartBattleTabGUINew::OnQuestsChanged);
    // A new set of quests may be drawn while the menu stands open. The login is then reported
    // again, without waiting for the page to be opened.
    questsDrawn_ = DailyQuestController::Instance->Drawn.Add(this, &StartBattleTabGUINew::ReportLogin);
    MenuGUI().DialogPnl->BattleConfirmed.Add(this, &StartBattleTabGUINew::OnBattleConfirmed);
    Matchmaking::Instance->Ended.Add(this, &StartBattleTabGUINew::OnSearchEnded);
    giftClaimed_ = PlayerData::Instance->ThankYouRewardClaimed.Add(this, &StartBattleTabGUINew::RefreshEventButton);
    StartRoutine(*this, FinishInitializing());
}

// The search that hides the page goes on.
void StartBattleTabGUINew::OnTablesTaken() {
    // Builds the parts again without going through Initialize, so the page's own listeners are not
    // added a second time.
    BuildContents();
    OnPrepareOpen();
}

void StartBattleTabGUINew::BuildContents() {
    // The star chest and the day counter are of different types but follow the same countdown
    // manager, so one generic function sets up both.
    const auto follow = [](auto& part) {
        part.Initialize(*MenuController::Instance->BreakWallChestCountdownManager_GO);
    };
    SetUp(starChest, follow);
    SetUp(dayCounter_, follow);
    SetUp(MapSlotManager_GC, [](auto& arenas) { arenas.Initialize(); });
    SetUp(tomeBoard, [](auto& board) { board.Initialize(); });
    SetUp(WinningChestGUIController, [](auto& chests) { chests.Init(); });
    // The rank has no panel to switch off, so a failure here is only caught and the build goes on.
    Guarded("rank", [this] { RefreshRankInfo(); });
    for (const Ref<StartBattleContentGUI>& panel : sidePanels_) {
        if (!panel) continue;
        // Each side panel is made active, initialized and then closed without animation. One that
        // fails is switched off by SetUp, and the others are still built.
        panel->IsInit = false;
        panel->object().SetActive(true);
        SetUp(panel, [](auto& side) {
            side.Initialize();
            side.Close({}, false);
        });
    }
    // Runs after the panels are built: it forgets the open one and puts the page's own parts back
    // in their places at once.
    CloseContent();
}

// The menu closes every page once while it builds them, which would end what the side panels have begun.
Routine StartBattleTabGUINew::FinishInitializing() {
    co_await NextFrame{};
    MenuController::Instance->Offers->StartPolling();
    // Set before the menu is asked to check its pages, so that this one counts as ready in that
    // check.
    IsInit = true;
    MenuController::Instance->CheckTabGUIInit();
}

void StartBattleTabGUINew::OnPrepareOpen() {
    RefreshRankInfo();  // whoever left while trophies were counted is spared the rest
    SetUp(MapSlotManager_GC, [](auto& arenas) { arenas.ResetMapScrollViewPosition(); });
    SetUp(WinningChestGUIController, [](auto& chests) { chests.LoadCurrentWinningChestSlot(); });
    SetUp(dayCounter_, [](auto& counter) {
        counter.RefreshBattleChestInfo();
        counter.HidePopup();
    });
    SetUp(tomeBoard, [](auto& board) { board.RefreshTrophyInformation(); });
    RefreshEventButton();
}

void StartBattleTabGUINew::OnEndOpen() {
    RefreshDailyQuestNotification();
    StartUpdateCoroutine();
    // The shaking starts only on an active panel, so the chest is asked once more when the page
    // has opened.
    SetUp(starChest, [](auto& chest) { chest.RefreshBreakWallChestGift(); });
}

void StartBattleTabGUINew::OnOpen() {
    DeactiveCanvasGroup->object().SetActive(false);
    // The arena effects and the chest countdown started here are stopped in OnClose. Whatever is
    // added to one of the two needs its counterpart in the other.
    MapSlotManager_GC->SetPlayEffects(true);
    MenuController::Instance->BreakWallChestCountdownManager_GO->StartCountDown();
    Log::Info("Application target framerate: " + std::to_string(CleanUpService::TargetFrameRate()));
    MenuLesson::Instance->StartBattleTabOpened(SearchBtnPnl);
    MenuGUI().RefreshCardTabNotify();
    AutoDisplayBattleLog();
    // Reported at each opening, in addition to each new draw of quests.
    ReportLogin();
}

void StartBattleTabGUINew::OnQuestsChanged() {
    RefreshDailyQuestNotification();
    MenuGUI().RefreshAchievementTab();
}

void StartBattleTabGUINew::ReportLogin() {
    DailyQuestController::Instance->ReportDailyQuestLogin();
}

void StartBattleTabGUINew::OnClose() {
    MapSlotManager_GC->SetPlayEffects(false);
    MenuController::Instance->BreakWallChestCountdownManager_GO->StopCountdown();
    StopUpdateCoroutine();
    // Puts an open side panel away without a sound, so the page comes back with its own parts in
    // place.
    CloseContent();
    dayCounter_->OnExitPopup();
}

bool StartBattleTabGUINew::AllowsSwipe() const {
    return contentShowing && !tomeBoard->IsOpen();
}

bool StartBattleTabGUINew::OnBackKey() {
    // Closes one thing per press, the side panel first, then the tome board, then the chest
    // explanation. False says that nothing was closed here. During a menu lesson an open side
    // panel stays, and the press is not used up.
    if (!contentShowing) {
        if (MenuEntry::IsMenuLesson()) return false;
        CloseContent();
    } else if (tomeBoard->IsOpen()) {
        tomeBoard->OnHiddenTouch();
    } else if (dayCounter_->IsExplaining()) {
        dayCounter_->OnExitPopup();
    } else {
        return false;
    }
    return true;
}

// ---- what it shows of the profile ----

void StartBattleTabGUINew::OnProfileCorrected() {
    RefreshRankInfo();
    RefreshMap();
}

void StartBattleTabGUINew::RefreshRankInfo() {
    const userdata::SavedPlayerData& player = *PlayerData::Instance->PlayerDataFile;
    PlayerNameTxt->SetText(player.playername());
    // A running trophy count writes this label itself. Setting the final number here would make it
    // jump ahead, so the label is left alone until the count is over.
    if (!trophyCount_.IsRunning()) TrophyTxt->SetText(VellUtil::ConvertMoney(player.trophyexp()));
    RankAvatarProfileImg->SetSprite(ResourceManager::GetRankMedalFromAtlas(player.rankid(), player.ranklevel()));
    SetAnnouceText(Identity::AnnouncerLine());
}

void StartBattleTabGUINew::SetAnnouceText(std::string_view text) {
    AnnounceTxt->SetText(text);
}

void StartBattleTabGUINew::RefreshMap() {
    MapSlotManager_GC->Refresh();
}

void StartBattleTabGUINew::RefreshEventButton() {
    // Needs a running event and a gift not yet claimed. The claim listener set in Initialize calls
    // this again, so the button goes as soon as the gift is taken.
    eventButton_->SetActive(RemoteConfigController::GetActiveUltimateRewardEvent() &&
                            !PlayerData::Instance->PlayerDataFile->isclaimedultimatethankyoureward());
}

// ---- side panels ----

void StartBattleTabGUINew::OpenSidePanel(StartBattleContentID id) {
    const Ref<StartBattleContentGUI> panel = SidePanel(id);
    // One side panel at a time: a second touch is ignored until the first panel is closed. The
    // ranking also has to be initialized, while the other panels open without that check.
    if (!panel || openPanel_ || (id == RANKING && !panel->IsInit)) return;
    AudioController::Instance->PlayButtonSound();
    openPanel_ = panel;
    panel->Open({}, true);
    HideContent(false);
}

void StartBattleTabGUINew::CloseSidePanel(StartBattleContentID id) {
    // An exit button closes only its own panel. If another one is open, or none, the touch does
    // nothing.
    if (!openPanel_ || openPanel_->ContentID != id) return;
    AudioController::Instance->PlaySound(AudioClipDefines::Instance->EFECT_TAP_ON_BUTTON_CANCEL, 1);
    // openPanel_ is emptied before Close runs, so whatever Close sets off already finds no panel
    // open.
    std::exchange(openPanel_, nullptr)->Close({}, true);
    Pointer::TellClosed();
    ShowContent(false);
}

void StartBattleTabGUINew::CloseContent() {
    openPanel_ = nullptr;
    // Goes by what is active and not by openPanel_, so a panel left active in some other way is
    // closed as well.
    for (const Ref<StartBattleContentGUI>& panel : sidePanels_)
        if (panel && panel->IsActive) panel->Close({}, false);
    ShowContent(false);
}

void StartBattleTabGUINew::AutoDisplayBattleLog() {
    if (!PLAYER_SCENE_DATA::SHOW_BATTLE_LOG_IN_MENU) return;
    // The log belongs to this page, so the menu is brought here first if another tab is showing.
    if (!MenuGUI().CheckActiveTab(TabID)) MenuGUI().SelectStartBattleTab();
    StartRoutine(*this, OpenBattleLogWhenReady());
}

Routine StartBattleTabGUINew::OpenBattleLogWhenReady() {
    while (SidePanel(ACTIVITY) && !SidePanel(ACTIVITY)->IsInit) co_await NextFrame{};
    // A page without this panel skips the wait above. Opening then does nothing, the cast gives
    // null, and the flag is still cleared.
    OpenSidePanel(ACTIVITY);
    if (auto* log = dynamic_cast<ActivityContentController*>(SidePanel(ACTIVITY).get()))
        log->SetBattleLogScrollViewOffsetToIndexChild(PLAYER_SCENE_DATA::BATTLE_LOG_SCROLLVIEW_OFFSET);
    // Cleared last. If the routine is cut off while it waits, the flag still stands and the next
    // opening of the page tries again.
    PLAYER_SCENE_DATA::SHOW_BATTLE_LOG_IN_MENU = false;
}

void StartBattleTabGUINew::MoveContent(bool isShown, bool isAnim) {
    // Each part has its rest at zero and leaves along one axis. With the default targets the left
    // part goes to (-300, 0) and the top part to (0, 1920).
    const std::pair<Ref<UiRect>, Vec2> parts[] = {{MovingLeftPnl, {MovingLeftTarget, 0}},
                                                  {MovingRightPnl, {MovingRightTarget, 0}},
                                                  {MovingTopPnl, {0, MovingTopTarget}},
                                                  {MovingBottomPnl, {0, MovingBottomTarget}}};
    for (const auto& [part, away] : parts) {
        const Tween move = part->MoveTo(isShown ? Vec2{} : away, 0.1f).Ease(isShown ? Ease::OutQuad : Ease::InQuad);
        // Without animation the same move is made and completed at once, so both ways end in the
        // same place.
        if (!isAnim) move.Complete();
    }
    // Has to be set before the badge is refreshed below, because that reads it.
    contentShowing = isShown;
    starChest->StopSparks();
    RefreshDailyQuestNotification();
}

// ---- the button of the daily quests ----

void StartBattleTabGUINew::RefreshDailyQuestNotification() {
    // While a side panel is open the count is taken as 0, which hides the badge and stops the
    // button's punching. Closing the panel comes through here again and brings them back.
    const int ready = contentShowing ? DailyQuestController::Instance->GetAllDailyQuestReadyItems() : 0;
    ready > 0 ? ShowNotification(ready) : StopNotification();
}

void StartBattleTabGUINew::ShowNotification(int num) {
    if (!object().IsActive()) return;
    NotificationNumTxt->SetText(std::to_string(num));
    NotificationCanvasGroup->alpha = 1;
    Object& badge = NotificationCanvasGroup->object();
    // The badge's swelling loops without end, so it is started only if none is running. The
    // punching of the button is restarted on each call.
    if (!Tween::AnyOn(badge.transform))
        Tween::Scale(&badge, 1.1f, 0.75f).From(1).Ease(Ease::Linear).Loops(-1, Loop::BackAndForth);
    PunchDailyQuestCoroutine.Stop();
    PunchDailyQuestCoroutine = StartRoutine(*this, PunchButton(DailyQuestBtnPnl));
}

Routine StartBattleTabGUINew::PunchButton(Ref<Object> target) {
    for (;;) {
        // Finishes the last punch, so the next one starts from the resting scale. Punches that
        // overlap would leave the button at a wrong size.
        Tween::CompleteAll(target->transform);
        Tween::PunchScale(target, {punchScale, punchScale, punchScale}, punchDuration, vibration, elascity);
        co_await Seconds{delayInterval};
        co_await NextFrame{};
    }
}

void StartBattleTabGUINew::StopNotification() {
    // The endless swelling is dropped, since it has no end to be completed to. The badge may stop
    // at any size, but it is hidden below and the next swelling starts from 1 again.
    Tween::DropAll(NotificationCanvasGroup->transform());
    PunchDailyQuestCoroutine.Stop();
    // The punch does have an end, and completing it gives the button its normal size back. The
    // routine is stopped first so that it cannot begin another.
    Tween::CompleteAll(DailyQuestBtnPnl->transform);
    NotificationCanvasGroup->alpha = 0;
}

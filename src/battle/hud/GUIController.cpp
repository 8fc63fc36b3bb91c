/*
 * Joins the parts of the battle screen and passes what happens in the battle on to them. One state
 * decides what the back key does, and once it is RESULT it does not change again. The screen opens
 * under a waiting cover, which the start animation takes away, and closes by fading out the play
 * area behind the result. The two players have the same set of parts, held in two Side objects.
 * Replays and lessons choose their state when the screen is created and go without the pause and
 * sticker buttons.
 */
#include "battle/hud/GUIController.h"

#include <algorithm>

#include "app/audio/AudioController.h"
#include "app/loading/LoadingController.h"
#include "battle/client/ClientKingdom.h"
#include "battle/client/GameManagerController.h"
#include "battle/client/KingdomManagerClient.h"
#include "battle/hud/BattleLesson.h"
#include "battle/hud/GUIStarController.h"
#include "battle/hud/GUIStartBattleManager.h"
#include "battle/hud/GUIUpgrade.h"
#include "battle/hud/GUIUpgradeNew.h"
#include "battle/hud/LevelUpGUI.h"
#include "battle/hud/PopUpDialogController.h"
#include "battle/hud/StickerGUIController.h"
#include "battle/hud/TutorialHand.h"
#include "battle/hud/results/GUIEndBattle.h"
#include "battle/online/NetworkManager.h"
#include "design/Ranks.h"
#include "design/ResourceManager.h"
#include "engine/core/Heap.h"
#include "engine/core/Input.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/draw/Group.h"
#include "engine/draw/SkeletonRenderer.h"
#include "engine/scene/Template.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Rehearsal.h"
#include "foundation/EventSystemService.h"
#include "foundation/LocalizeService.h"
#include "foundation/NativeDialog.h"
#include "foundation/PlayerSceneData.h"
#include "foundation/VellUtil.h"

REGISTER_COMPONENT(GUIController);

constexpr size_t LONGEST_ENEMY_NAME = 10;
constexpr float NARROW_SCREEN_SCALE = 0.8f, NARROW_SCREEN_PLATES = 1.5f;
constexpr float PAUSE_IN_SECONDS = 0.15f, PAUSE_OUT_SECONDS = 0.2f, PAUSE_SMALLEST = 0.85f;
constexpr float DOTS_SECONDS = 1;
constexpr float SETTING_UP = 0.7f, OTHER_IS_LATE = 2.5f, UNTIL_THE_CLASH = 0.8f;  // seconds
constexpr std::string_view CARDS_EVENT = "TUT_CAN_TOUCH_CARDS";

static void SetShown(const Ref<Object>& object, bool isShown) {
    // Optional parts may be missing from a layout, so an empty reference is passed over.
    if (object) object->SetActive(isShown);
}

static void AskToQuit() {
    const auto text = [](const char* key) { return LocalizeService::Instance->GetText(key); };
    NativeDialog::Confirm(text("CONFIRM_SURE"), text("Quit_game"), text("YES"), text("NO"), [](bool yes) {
        if (yes) EventSystemService::AppQuit();
    });
}

// ---- life ----

void GUIController::Side::Describe(Fields& f) {
    // The parts that are not marked as needed may be absent, and the methods of Side test for them
    // before use.
    f("name", name, Needed);
    f("flag", flag, Needed);
    f("medal", medal);
    f("hand", hand, Needed);
    f("stamina", stamina, Needed);
    f("levelUp", levelUp);
    f("upgrade", upgrade);
    f("plainUpgrade", plainUpgrade);
}

void GUIController::Describe(Fields& f) {
    f("player", player, Needed);
    f("enemy", enemy, Needed);
    f("gameplay", gameplay_, Needed);
    f("pausePanel", pausePanel_);
    f("pauseButton", pauseButton_);
    f("stickers", StickerGUI_GC);
    f("stickerButton", stickerButton_);
    f("startBattle", startBattle_, Needed);
    f("stars", stars_, Needed);
    f("endBattle", endBattle_, Needed);
    f("tutorialHand", tutHand_);
    f("battleTime", battleTime_, Needed);
    f("nextCardPanel", nextCardPanel_);
    f("waitingCover", waitingCover_);
    f("waitingDots", dots_);
    f("waitingWords", waitingWords_);
    f("coverWayBack", coverWayBack_);
    f("secondsToWait", secondsToWait_);
    f("narrowScreenParts", narrowScreenParts_);
    f("startPlates", startPlates_);
    f.Operation("Pause", [this] { PauseBtnClick(); });
    f.Operation("Stickers", [this] { OnStickerChatTouch(); });
    f.Operation("Resume", [this] { ResumeBtnClick(); });
    f.Operation("GiveUp", [this] { ExitGameBtnClick(); });
    f.Operation("QuitGame", [] { EventSystemService::AppQuit(); });
    f.Operation("Leave", [] { Game().Exit.BackToMainMenu(false); });
}

void GUIController::Created() {
    ScaleGUIForIpadResolution();
    // Other classes reach the screen through this pointer, and Destroyed clears it again.
    Instance = this;
    const BattleSetup& battle = PLAYER_SCENE_DATA::setup;  // the screen can also stand by itself
    if (battle.IsReplay()) WatchOnly();
    if (isWatchOnly_ || battle.IsLesson()) {
        SetShown(pauseButton_, false);
        SetShown(stickerButton_, false);
    }
    // What follows is for lessons alone: they have their own state and wait for the event that
    // frees the cards.
    if (!battle.IsLesson()) return;
    state_ = StateGUIBattle::TUTORIAL;
    EventSystemService::Instance->AddListener(nullptr, CARDS_EVENT, this, &GUIController::OnTutorialCanTouchCards);
}

void GUIController::WatchOnly() {
    isWatchOnly_ = true;
    state_ = StateGUIBattle::REPLAY;
    // The whole play area stops taking touches, but both hands are shown, so a viewer sees the
    // cards of either player.
    gameplay_->blocksTouches = gameplay_->interactable = false;
    for (const Side* side : {&player, &enemy}) side->hand->object().SetActive(true);
}

void GUIController::Start() {
    SetShown(waitingCover_, true);
    // Nobody sees how the field is set up, unless the other player is late.
    const bool isLesson = PLAYER_SCENE_DATA::setup.IsLesson();
    if (LoadingController::Instance) LoadingController::Instance->StayFor(isLesson ? SETTING_UP : OTHER_IS_LATE);
    if (waitingWords_ && isLesson) waitingWords_->SetText(LocalizeService::Instance->GetText("battle_get_ready"));
    const bool isPersian = LocalizeService::Instance && LocalizeService::Instance->GetCurrentGameLanguage() == "fa";
    // The typing repeats without end, so its handle is kept for StopWaitingDots to drop. In
    // Persian the dots are not typed.
    if (dots_ && !isPersian) dotsTyping_ = dots_->TypeTo("...", DOTS_SECONDS).Ease(Ease::Linear).Loops(-1);
}

void GUIController::Destroyed() {
    // Another screen may have taken the place already, and its pointer must not be cleared.
    if (Instance == this) Instance = nullptr;
}

void GUIController::Update(float dt) {
    UpdateWaitingCover(dt);
    if (Input::BackPressed()) OnBackKey();
}

void GUIController::ScaleGUIForIpadResolution() {
    if (!VellUtil::Is4x3Resolution()) return;
    // The scale is multiplied and not set, so running this twice would shrink the parts twice.
    for (const Ref<UiRect>& part : narrowScreenParts_)
        part->transform().SetLocalScale(part->transform().LocalScale() * NARROW_SCREEN_SCALE);
    // A plate at 300 moves to 200, closer to its anchor.
    for (const Ref<UiRect>& plate : startPlates_)
        plate->SetAnchoredX(plate->AnchoredPosition().x / NARROW_SCREEN_PLATES);
}

void GUIController::showPopUpDialog(const std::string& text, std::function<void()> btnOkPress) {
    const auto dialog = Instantiate(Template::Find("PopUpDialog"), &object())->Get<PopUpDialogController>();
    dialog->Initialize(text, std::move(btnOkPress));
    dialog->PrepareDialog();
    dialog->ShowDialog(true, nullptr);
}

// ---- waiting for the other player ----

void GUIController::UpdateWaitingCover(float dt) {
    // A negative count marks that the wait has been dealt with, so the part below runs once and
    // not in each later frame.
    if (!waitingCover_ || !waitingCover_->IsActive() || coverShownSeconds_ < 0) return;
    coverShownSeconds_ += dt;
    if (coverShownSeconds_ < secondsToWait_) return;
    coverShownSeconds_ = -1;
    // In an online battle a positive answer about the last timeout takes the cover away. In the
    // other cases the player is offered the way back and the cover stays.
    if (Game().IsOnline() && NetworkManager::Instance && NetworkManager::Instance->CheckLastTimeOut(true))
        return HideWaitingCover();
    SetShown(coverWayBack_, true);
}

void GUIController::HideWaitingCover(float delay) {
    constexpr float SECONDS = 0.3f;
    StopWaitingDots();
    if (!waitingCover_) return;
    const Ref<Group> cover = waitingCover_->Get<Group>();
    // The alpha is restored once the cover is inactive, so it would be opaque if it were switched
    // on again. Nothing is seen of that now.
    cover->FadeTo(0, SECONDS).Delay(delay).Then([cover] {
        cover->object().SetActive(false);
        cover->alpha = 1;
    });
}

void GUIController::StopWaitingDots() {
    // The typing is dropped before the text is emptied, or its next step would write the dots
    // again.
    dotsTyping_.Drop();
    if (dots_) dots_->SetText("");
}

// ---- the back key, pause, giving up ----

void GUIController::OnBackKey() {
    Log::Info("MODE: " + std::string(NameOf(Game().Setup.mode)));
    // The open panel comes before the state, so the back key closes it first.
    if (isPause_) return ResumeBtnClick();
    switch (state_) {
        case StateGUIBattle::RESULT:
            // The statistics are a step inside the result: if they were open, the key has done its
            // work by leaving them.
            if (endBattle_->LeaveStatistics()) return;
            return AskToQuit();
        case StateGUIBattle::NONE: return AskToQuit();
        case StateGUIBattle::BATTLE: return PauseBtnClick();
        case StateGUIBattle::TUTORIAL:
            if (BattleLesson::Current) BattleLesson::Current->OnBackKey();
            return;
        case StateGUIBattle::PAUSE:
        case StateGUIBattle::REPLAY: return;
    }
}

void GUIController::SetState(StateGUIBattle to) {
    if (state_ == StateGUIBattle::RESULT) return;  // what is decided neither begins nor goes on
    state_ = to;
    // The battle can end behind the open panel, which then has to make way for the result.
    if (to == StateGUIBattle::RESULT && isPause_) ShowPausePanel(false);
}

void GUIController::ShowPausePanel(bool isShow) {
    // A layout without a panel never counts as paused, since the flag is set below.
    if (!pausePanel_) return;
    isPause_ = isShow;
    isShow ? Pointer::TellMoving(pausePanel_->object(), 0) : Pointer::TellClosed();
    // A quick change of mind can come while the last fade is running, and the two would pull the
    // alpha in opposite directions.
    Tween::DropAll(*pausePanel_);
    // Nothing behind it is touched from the first frame on, and nothing on it after the last.
    pausePanel_->blocksTouches = pausePanel_->interactable = isShow;
    pausePanel_->FadeTo(isShow ? 1 : 0, isShow ? PAUSE_IN_SECONDS : PAUSE_OUT_SECONDS);
    const Ref<Object> board = pausePanel_->object().Find("Board");
    // The board springs up from 0.85 of its size when it opens. On closing it just fades with the
    // panel.
    if (isShow && board) Tween::Scale(board, 1, PAUSE_IN_SECONDS).From(PAUSE_SMALLEST).Ease(Ease::OutBack);
}

// The battle goes on behind it.
void GUIController::PauseBtnClick() {
    if (isPause_ || state_ == StateGUIBattle::RESULT) return;
    AudioController::Instance->PlayButtonSound();
    Input::CancelTouches();  // a squad that is held goes back: its place cannot be seen any more
    ShowPausePanel(true);
    SetState(StateGUIBattle::PAUSE);
}

void GUIController::ResumeBtnClick() {
    AudioController::Instance->PlayButtonSound();
    ShowPausePanel(false);
    SetState(StateGUIBattle::BATTLE);
}

void GUIController::ExitGameBtnClick() {
    AudioController::Instance->PlayButtonSound();
    // The battle is ended first, and then the panel is closed without setting the state back to
    // BATTLE as resuming does.
    Game().Exit.ForceEndGameFromMenu(0);
    ShowPausePanel(false);
}

// ---- the two players ----

GUIController::Side& GUIController::SideOf(const ClientKingdom& kingdom) {
    // Kingdom 0 belongs to the player's side of the screen, and any other number to the enemy's.
    return kingdom.KingdomID == 0 ? player : enemy;
}

void GUIController::Side::ShowRank(int trophy) {
    // The trophies are turned into a rank and a level within it, and the medal picture depends on
    // both.
    const DesignHelper::RankInfo rank = DesignHelper::GetDesignRankInfoFromTrophyExp(trophy);
    if (medal) medal->SetSprite(ResourceManager::GetRankMedalFromAtlas(rank.rankId, rank.rankLevel));
}

void GUIController::SetPlayerNameTxt(const std::string& name) {
    player.name->SetText(name);
}
void GUIController::SetPlayerLevelTxt(int level) {
    ShowLevelOn(*player.flag, level);
}
void GUIController::SetEnemyLevelTxt(int level) {
    ShowLevelOn(*enemy.flag, level);
}
void GUIController::SetPlayerRankImg(int trophy) {
    player.ShowRank(trophy);
}
void GUIController::SetEnemyRankImg(int trophy) {
    enemy.ShowRank(trophy);
}

void GUIController::SetEnemyNameTxt(const std::string& name) {
    // A name of nine letters is shown whole, while one of twelve is cut to its first ten and three
    // dots.
    if (Text::CountLetters(name) < LONGEST_ENEMY_NAME) return enemy.name->SetText(name);
    enemy.name->SetText(std::string(Text::FirstLetters(name, LONGEST_ENEMY_NAME)) + "...");
}

// ---- hands and stamina ----

// A fifth card: one that can come next.
void GUIController::ToggleNextCardPnl() {
    SetShown(nextCardPanel_, Game().Client_GC->HomeKingdom()->SoldierClasses.at(4) != SOLDIER_CLASS::NoneClass);
}

void GUIController::Side::DisplayConsumedAreaGUIStamina(int consumedEnergy) {
    if (const Ref<GUIStaminaType2> bar = GetGUIStaminaType2()) bar->DisplayConsumeArea(consumedEnergy);
}

void GUIController::Side::HideConsumedAreaGUIStamina() {
    if (const Ref<GUIStaminaType2> bar = GetGUIStaminaType2()) bar->HideConsumeArea();
}

void GUIController::UpdateBattleTime(const std::string& time) {
    battleTime_->SetText(time);
}

// ---- levels of the kingdom ----

void GUIController::ShowLevelOn(SkeletonRenderer& flag, int level) {
    // Levels 2 and 3 have their own looping animations, and any other level gets the first one.
    flag.SetAnimation(level == 3 ? "animation3" : level == 2 ? "animation2" : "animation", true);
}

void GUIController::Side::InitializeUpgradeGUI(std::string_view clientID) {
    if (upgrade) upgrade->Initialize(clientID);
    if (plainUpgrade) plainUpgrade->Initialize();
}

void GUIController::SetUpgradeManagerOjbect(UpgradeObject* upgradeObject) {
    // Just the player's side is given the upgrade object. The enemy's panel is fed by
    // UpdateUpgradeGUI alone.
    if (player.upgrade) player.upgrade->SetUpgradeManagerObject(upgradeObject);
}

void GUIController::Side::UpdateUpgradeGUI(const UpgradeState& state) {
    if (upgrade) upgrade->UpdateGUI(state);
    if (plainUpgrade) plainUpgrade->UpdateGUI(state);
}

// Minutes and seconds are each rounded by themselves.
std::string GUIController::UpgradeState::CooldownText() const {
    // A time that has run below zero is shown as 00:00. With 65.4 seconds left the text is
    // "01:05".
    const float seconds = std::max(cooldownTime, 0.0f);
    const auto twoDigits = [](int number) { return (number < 10 ? "0" : "") + std::to_string(number); };
    return twoDigits(int(seconds / 60)) + ":" + twoDigits(int(std::nearbyint(std::fmod(seconds, 60.0f))));
}

void GUIController::SetPlayUpgradePointItemEffect(int numPoint, Vec2 beginPos) {
    if (player.upgrade) player.upgrade->PlayUpgradePointItemEffect(numPoint, beginPos);
}

void GUIController::Side::ShowLevelUpEffect() {
    if (levelUp) levelUp->ShowLevelUpAnimation();
}

void GUIController::Side::SetRunningUpgradeGUI(bool isRunning) {
    // A side may have either kind of panel, both or none, so each is tested by itself.
    if (upgrade) isRunning ? upgrade->StartRunning() : upgrade->StopRunning();
    if (plainUpgrade) isRunning ? plainUpgrade->StartRunning() : plainUpgrade->StopRunning();
}

void GUIController::Side::ShowKingdomRisen(int level) {
    // The full panel shows the rise itself. The flag changes here only when a side has neither
    // kind of panel.
    if (upgrade)
        upgrade->ShowUpgrade();
    else if (!plainUpgrade)
        ShowLevelOn(*flag, level);
}

// The own side rises at once, without waiting for the host.
void GUIController::OnUpgradeBtnPress() {
    // In a replay the upgrades come from the recorded battle, so a press must neither send a
    // command nor raise the kingdom.
    if (isWatchOnly_) return;
    Game().SendCommand(COMMAND_ID::KINGDOM_UPGRADE, {Game().Client_GC->GetClientID()});
    Game().Client_GC->HomeKingdom()->Upgrade();
}

// ---- the start ----

void GUIController::InitializeStartBattleAnim() {
    startBattle_->Initialize();
}
void GUIController::SetStartBattleHomeName(const std::string& name) {
    startBattle_->SetHomeName(name);
}
void GUIController::SetStartBattleHomeSlogan(const std::string& slogan) {
    startBattle_->SetHomeSlogan(slogan);
}
void GUIController::SetStartBattleVisitorName(const std::string& name) {
    startBattle_->SetVisitorName(name);
}
void GUIController::SetStartBattleVisitorSlogan(const std::string& slogan) {
    startBattle_->SetVisitorSlogan(slogan);
}

void GUIController::PlayStartBattleAnim(std::function<void()> whenOver) {
    // A replay has to stay in its own state, because its buttons check for that before they answer
    // the back key.
    if (!isWatchOnly_) SetState(StateGUIBattle::NONE);
    Log::Info("<>===### GUICONTROLLER PlayStartBattle ##---> ");
    // The start screen begins in the dark: what lies over it goes when the swords come.
    const bool isLoading = LoadingController::Instance && LoadingController::Instance->StayFor(UNTIL_THE_CLASH);
    // If the loading screen still covers everything, the waiting cover can vanish at once without
    // being seen. Otherwise it waits 0.8 seconds and then fades for 0.3.
    isLoading ? SetShown(waitingCover_, false) : HideWaitingCover(UNTIL_THE_CLASH);
    // Both hands are dealt while the start animation plays, and not after it.
    for (const Side* side : {&player, &enemy}) side->hand->DealOut();
    startBattle_->PlayStartBattleAnim(std::move(whenOver));
}

void GUIController::PlayStartBattleForTutorialAnim(std::function<void()> whenOver) {
    startBattle_->PlayStartBattleForTutorialAnim(std::move(whenOver));
    // No delay is given here, so the cover begins to fade at once, unlike in a normal start.
    HideWaitingCover();
}

// ---- lessons ----

void GUIController::DisplayTutHandAnimation(bool isDisplay) {
    if (!tutHand_) return;
    // The target comes from the lesson, so without one the hand is hidden even when it is asked to
    // show.
    if (!isDisplay || BattleLesson::Current == nullptr) return tutHand_->Hide();
    // The hand gets two points: where the lesson's card is, and where the lesson wants it dropped.
    tutHand_->Show(player.hand->GetTutCard()->transform().Position().xy(),
                   BattleLesson::Current->GetGUIDeployMarkPostion());
}

void GUIController::ShowUpgradeTutHandAnim(bool isDisplay) {
    if (!tutHand_) return;
    // The plain panel is preferred when both are present. With neither of them there is nothing to
    // point at, and the hand is hidden.
    const Ref<UiRect> panel = player.plainUpgrade ? player.plainUpgrade->Get<UiRect>()
                              : player.upgrade    ? player.upgrade->Get<UiRect>()
                                                  : nullptr;
    if (!isDisplay || !panel) return tutHand_->Hide();
    // The centre is computed in the panel's own space and then converted, so it holds wherever the
    // panel is placed or scaled.
    tutHand_->Tap(panel->transform().ToWorld(panel->Local().Center()));
}

void GUIController::DisplayHighlightCardTutorial(bool isDisplay) {
    player.hand->HighlightCardForTutorial(isDisplay);
}

// ---- stickers ----

void GUIController::OnStickerChatTouch() {
    // A touch while the group is open does nothing and makes no sound.
    if (!StickerGUI_GC || StickerGUI_GC->IsStickerGroupActive()) return;
    AudioController::Instance->PlayButtonSound();
    StickerGUI_GC->ShowStickerGroup();
}

void GUIController::HideStickers() {
    if (StickerGUI_GC) StickerGUI_GC->HideStickerGroup();
}

void GUIController::ShowPlayerSticker(const Sticker& sticker) {
    // The own sticker is shown at once, then remembered in the history and sent to the other
    // player. This needs the sticker part to be present.
    StickerGUI_GC->DisplayStickerDisplay(true, sticker);
    StickerHelper::AddStickerToHistories(sticker);
    Game().SendPlayerSticker(sticker);
}

void GUIController::ShowEnemySticker(const Sticker& sticker) {
    // A sticker can arrive from outside when this screen has no sticker part, and it is then
    // ignored.
    if (StickerGUI_GC) StickerGUI_GC->DisplayStickerDisplay(false, sticker);
}

// ---- stars and the end ----

void GUIController::DrawUnseen() {
    // The banners are loaded before the rehearsal so that it can include them, and the memory is
    // given back last, when both are done with it.
    endBattle_->LoadBanners();
    Rehearse(object());
    Heap::GiveBack();  // what all of that was unpacked in
}

void GUIController::InitializeGUIStars() {
    stars_->Initialize();
}

void GUIController::PlayGettingStarEffect(bool isHome, bool isMainPillar, Vec2 beginPos) {
    stars_->PlayGettingStarAnim(isHome, isMainPillar, beginPos);
}

GUIEndBattle& GUIController::EndScreen() const {
    return *endBattle_;
}

void GUIController::PlayEndBattleAnim() {
    // The state goes first: it closes an open pause panel, and from then on no late call can bring
    // the battle state back.
    SetState(StateGUIBattle::RESULT);
    startBattle_->object().SetActive(false);  // somebody may have left before the first blow
    endBattle_->PlayAnimEndBattle();
    HideStickers();
    stars_->FadeOutGUIWhenEndBattle(0.2f);
    // The play area is gone after 0.15 + 0.21 = 0.36 seconds. It is then switched off, since a
    // transparent group could still take touches.
    gameplay_->FadeTo(0, 0.21f).Delay(0.15f).Then([this] { gameplay_->object().SetActive(false); });
    // The stickers fade in step with the play area but are not switched off afterwards.
    if (StickerGUI_GC) StickerGUI_GC->Get<Group>()->FadeTo(0, 0.21f).Delay(0.15f);
}

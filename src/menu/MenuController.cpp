#include "menu/MenuController.h"

#include "app/audio/AudioController.h"
#include "app/loading/LoadingController.h"
#include "battle/hud/ReplayBattleController.h"
#include "design/GameDesignScriptableObject.h"
#include "design/UnitNames.h"
#include "dialogs/DialogController.h"
#include "dialogs/DialogQueueManagerController.h"
#include "engine/core/Text.h"
#include "foundation/LocalizeService.h"
#include "foundation/NativeDialog.h"
#include "foundation/Panels.h"
#include "foundation/PlayerSceneData.h"
#include "foundation/StoredSettings.h"
#include "foundation/TutorialSteps.h"
#include "menu/MenuGUIController.h"
#include "menu/MenuLesson.h"
#include "menu/rules/MenuEntry.h"
#include "menu/rules/Settlement.h"
#include "menu/top/MenuTopPanelController.h"
#include "online/AnalyticGoogleController.h"
#include "online/AuthenticationController.h"
#include "online/CloudSave.h"
#include "online/FirebaseModuleManagerController.h"
#include "online/RealtimeDatabaseController.h"
#include "online/RemoteConfigController.h"
#include "online/VertifyFirebaseController.h"
#include "profile/PlayerData.h"
#include "profile/ProfileTimers.h"
#include "quests/rules/LoginCalendar.h"
#include "shop/offers/MenuPromotionManager.h"
#include "shop/offers/ShopOffers.h"
#include "shop/page/ShopTabGUI.h"

REGISTER_COMPONENT(MenuController);

void MenuController::Describe(Fields& f) {
    f("MenuGUI", MenuGUI, Needed);
    f("DailyCountdownManager_GO", DailyCountdownManager_GO, Needed);
    f("BreakWallChestCountdownManager_GO", BreakWallChestCountdownManager_GO, Needed);
    f("StaminaBattle_GC", StaminaBattle_GC, Needed);
    f("Offers", Offers, Needed);
    f("menuPromotionManager", menuPromotionManager, Needed);
    f("MainCanvasList", MainCanvasList);
}

void MenuController::Start() {
    MenuTopPanelController* const top = MenuGUI->TopGUIPanel_GC.get();
    StaminaBattle_GC->Refilled.Add(top, &MenuTopPanelController::UpdateStaminaGUI);
    StaminaBattle_GC->NextStaminaIn.Add(top, &MenuTopPanelController::UpdateNextEnergyTimeText);
    DailyCountdownManager_GO->RewardDue.Add([] {
        if (!LoginCalendar::IsTurn()) return;
        // Several days may wait behind another page: they are one calendar.
        DialogQueueManagerController::Instance->Add(Calendar::ID, [] {
            if (LoginCalendar::IsTurn()) DialogController::Instance->Show(Calendar{.isHideCloseBtn = true}, true);
        });
    });
    menuCovered_ = LoadingController::Instance->MenuCovered.Add(this, &MenuController::DrawUnseen);
    languageChosen_ = LocalizeService::Instance->LanguageChosen.Add(this, &MenuController::Restart);
    arenaChanged_ = PlayerData::Instance->ArenaChanged.Add(this, &MenuController::OnArenaChanged);
    cardMarked_ = PlayerData::Instance->CardMarked.Add(MenuGUI.get(), &MenuGUIController::RefreshCardTabNotify);
    if (GameDesignScriptableObject::Instance)
        tablesTaken_ =
            GameDesignScriptableObject::Instance->Taken.Add(MenuGUI.get(), &MenuGUIController::OnTablesTaken);
    Restart();
}

void MenuController::Destroyed() {
    PutRehearsedAway();
    if (GameDesignScriptableObject::Instance) GameDesignScriptableObject::Instance->Taken.Remove(tablesTaken_);
    if (LoadingController::Instance) LoadingController::Instance->MenuCovered.Remove(menuCovered_);
    if (LocalizeService::Instance) LocalizeService::Instance->LanguageChosen.Remove(languageChosen_);
    if (!PlayerData::Instance) return;
    PlayerData::Instance->ArenaChanged.Remove(arenaChanged_);
    PlayerData::Instance->CardMarked.Remove(cardMarked_);
}

static void TellOfLeftBattle() {
    const int lost = Settlement::TakeUnseenLoss();
    if (lost == 0) return;
    NativeDialog::Toast(Text::Fill(LocalizeService::Instance->GetText("battle_left"), {std::to_string(lost)}));
    DialogQueueManagerController::Instance->HoldNews(NativeDialog::TOAST_SECONDS);
}

void MenuController::Restart() {
    PlayerData_GC = PlayerData::Instance;
    MenuGUI->DisplayDeActiveDialog(true);
    MenuEntry::CountDay();

    if (MenuEntry::IsFirstLessonDue()) {
        AnalyticGoogleController::LogEventTutorial(1, "Enter battle 1");
        AudioController::Instance->PlayMusic(AudioClipDefines::Instance->BG_INGAME_LOADING, false, 0.01f, 0.2f);
        return GotoTutorialGameScene();
    }
    AudioController::Instance->PlayMusic(AudioClipDefines::Instance->BG_INGAME_MAIN_MENU, false, 0.2f, 0.25f);
    PLAYER_SCENE_DATA::setup.mode = MenuEntry::IsMenuLesson() ? GAME_MODE::TUTORIAL : GAME_MODE::OFFLINE;
    MenuLesson::Instance->Begin();
    MenuGUI->Initialize();
    StaminaBattle_GC->StartStaminaBattleControllerUpdate();
    DailyCountdownManager_GO->StartCountDown();
    DialogQueueManagerController::Instance->WhenInMenu(TellOfLeftBattle);
    OfferLandPack();
    // The game ended while an earlier level was celebrated. One that still waits for that brings the next itself.
    if (PlayerData_GC->CheckCanIncreaseLevel(0) && !PlayerData_GC->HasNews(userdata::News::LEVEL_UP))
        MenuGUI->TopGUIPanel_GC->TakeNextLevel();
}

// When an arena is reached for the first time: it may have been in a battle.
void MenuController::OfferLandPack() {
    if (PlayerData_GC->HasNews(userdata::News::NEW_ARENA) &&
        PlayerData_GC->CheckMapNewUnlock(PlayerData_GC->GetCurrentMap()))
        MenuGUI->GetTabShopGUI()->AddPromotionLandPackItem(false);
}

// A computer that sleeps tells of it only afterwards, so each frame may be the last one before.
void MenuController::Update(float) {
    Current_Seconds_Enter_Background_ = Device::Get().SecondsSinceBoot();
}

void MenuController::Paused(bool paused) {
    Log::Info(std::string("<>==## PauseStatus: ") + (paused ? "True" : "False"));
    const double away = Device::Get().SecondsSinceBoot() - Current_Seconds_Enter_Background_;
    if (!paused && IsOnBackground_ && away >= STAY_MENU_DURATION * 60) {
        CloudSave::Instance->TakeUp();
        LoadingController::Instance->RestartGame();
    }
    IsOnBackground_ = paused;
}

void MenuController::SwitchOffInActiveMenuTab(TAB_GUI tabID) {
    switchOff_.Stop();
    switchOff_ = StartRoutine(*this, SwitchOffOthers(tabID));
}

Routine MenuController::SwitchOffOthers(TAB_GUI tabID) {
    for (size_t i = 0; i < MenuGUI->TabGUIContents.size(); ++i) {
        TabGUI& page = *MenuGUI->TabGUIContents[i];
        if (page.TabID == tabID) continue;
        page.CanvasGroupTab->alpha = 0;
        const bool isSpared = page.TabID == TAB_GUI::SHOP || page.TabID == TAB_GUI::START_BATTLE;
        if (page.IsInit && page.CanBeTurnedOff && !isSpared) page.object().SetActive(false);
        co_await NextFrame{};
    }
}

void MenuController::CheckTabGUIInit() {
    AllTabMenuInit = std::ranges::all_of(MenuGUI->TabGUIContents, [](const Ref<TabGUI>& page) { return page->IsInit; });
}

void MenuController::SetMainListCanvasActive(bool active) {
    constexpr float FADE_SECONDS = 0.15f;
    for (const Ref<Group>& part : MainCanvasList) {
        Tween::DropAll(*part);
        active ? void(part->alpha = 1) : void(part->FadeTo(0, FADE_SECONDS));
    }
    SetMainListTouchable(active);
}

void MenuController::SetMainListTouchable(bool isTouchable) {
    for (const Ref<Group>& part : MainCanvasList) SetTouchable(*part, isTouchable);
}

void MenuController::GotoTutorialGameScene() {
    MenuEntry::PrepareLesson();
    LoadingController::Instance->LoadingScene(SCENE_NAME::TUT_GAMEPLAY);
    for (const BattleSetup::Slot& slot : std::span(PLAYER_SCENE_DATA::SLOTS).first(4))
        AnalyticGoogleController::LogEventHeroBattle(PlayerData_GC->PlayerDataFile->level(), slot.race,
                                                     slot.soldierClass);
}

void MenuController::PlayPreviousVideo(int replayIndex) {
    PLAYER_SCENE_DATA::REPLAY_BATTLE_ID = replayIndex;
    PLAYER_SCENE_DATA::setup.mode = GAME_MODE::REPLAY;
    ReplayBattleController::Prepare(replayIndex);
    LoadingController::Instance->LoadingScene(SCENE_NAME::REPLAY);
}

void MenuController::ProcessGainXP() {
    if (GAME_SETTING::GAME_MODE == GAME_MODE::TUTORIAL) return OnVertifyFirebaseProcessingComplete();
    if (std::exchange(hasVerified_, true)) return;
    VertifyFirebaseController::Instance->StartVertify([menu = Ref(this)](bool isSuccess) {
        if (menu) menu->VerifyFirebaseCallback(isSuccess);
    });
}

// The profile itself is kept in step with the cloud by CloudSave.
void MenuController::VerifyFirebaseCallback(bool isSuccess) {
    if (!isSuccess) return;
    if (const std::string user = AuthenticationController::SignedInId(); !user.empty())
        FirebaseModuleManagerController::Instance->RealtimeDatabase_GC->CheckDataBaseExist(
            user, PlayerData_GC->PlayerDataFile->playername());
    OnVertifyFirebaseProcessingComplete();
}

void MenuController::OnVertifyFirebaseProcessingComplete() {
    MenuGUI->DisplayDeActiveDialog(false);
}

void MenuController::DoneShowLevelUpProcess() {
    MenuGUI->TopGUIPanel_GC->AnimateTextTopPanelAfterLevelUp(*PlayerData_GC,
                                                             [gui = MenuGUI] { gui->IsNeedSynData = true; });
}

void MenuController::CallCheckShowRate() {
    if (GAME_SETTING::GAME_MODE == GAME_MODE::TUTORIAL) return;
    MenuEntry::TakeRatingTurn(RemoteConfigController::GetTriggerRate());
}

void MenuController::UpdateRotationUnitsFromServer() {
    std::vector<CharacterSoldierKind> units;
    for (const std::string& name : RemoteConfigController::GetRotationHeroes())
        if (const auto unit = DesignHelper::ConvertDesignNameToClassName(name);
            unit.SoldierClass != SOLDIER_CLASS::NoneClass)
            units.push_back(unit);
    if (!PlayerData_GC->CompareWithNewRotationHeroes(units)) return;
    PlayerData_GC->AddNews(userdata::News::NEW_HEROES);
    PlayerData_GC->UpdateNewRotationHeroes(units);
}

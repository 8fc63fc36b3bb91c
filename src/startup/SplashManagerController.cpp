/*
 * Runs the splash screen from its start to its removal. LoadStages gives the cloud save a moment,
 * runs the profile stages one per frame, lets a player without a kingdom settle a conflict with
 * his account, and loads the next scene in the background. PassConsentGate then waits for the
 * consent and for open dialogs, and fades the screen out. The object survives scene loads because
 * it has to cover the menu or the lesson while they come in. next_ carries the load between the
 * steps: BeginNextScene fills and holds it, LoadStages releases it.
 */
#include "startup/SplashManagerController.h"

#include "app/device/CheckQuality.h"
#include "app/loading/LoadingController.h"
#include "app/loading/LoadingFace.h"
#include "dialogs/Popup.h"
#include "dialogs/account/OnlineScreens.h"
#include "dialogs/system/StorageNotices.h"
#include "engine/core/World.h"
#include "engine/draw/Group.h"
#include "engine/ui/Rehearsal.h"
#include "foundation/LocalizeService.h"
#include "foundation/StoredSettings.h"
#include "menu/MenuController.h"
#include "menu/rules/MenuEntry.h"
#include "online/AuthenticationController.h"
#include "online/CloudSave.h"
#include "online/FirebaseModuleManagerController.h"
#include "online/ServerNotices.h"
#include "online/UserReportController.h"
#include "profile/PlayerData.h"
#include "startup/GDPRController.h"

REGISTER_COMPONENT(SplashManagerController);

void SplashManagerController::Describe(Fields& f) {
    f("CanvasGroup_CP", CanvasGroup_CP, Needed);
    f("Back_GC", Back_GC, Needed);
    f("face", face_, Needed);
    f.Operation("SupportTouch", [this] { SupportTouch(); });
}

void SplashManagerController::Start() {
    // A new splash screen replaces one that is still there, and cancels its load first, so that
    // the old scene does not come in later.
    if (Instance) {
        Instance->next_.Cancel();
        Instance->object().Destroy();
    }
    Instance = this;
    LoadingController::Instance->splash = &object();
    object().SurviveSceneLoads();
    face_->Begin(LocalizeService::Instance->GetText("LOADING"));
    StartRoutine(*this, LoadStages());
}

void SplashManagerController::SupportTouch() {
    UserReportController::GetInstance()->ReportMail();
}

Routine SplashManagerController::LoadStages() {
    struct Stage {
        int percent;
        void (SplashManagerController::*work)();
    };
    // The number is shown after the work, so 11 means that the profile stage has returned. The
    // stage without work only moves the display.
    static constexpr Stage STAGES[] = {{5, &SplashManagerController::ListenToCloud},
                                       {10, nullptr},
                                       {11, &SplashManagerController::LoadProfile},
                                       {15, &SplashManagerController::LoadDecks},
                                       {16, &SplashManagerController::RefreshSignIn}};
    co_await Seconds{0.1f};
    // Who has gone on playing on another device finds that here at once.
    constexpr float LONGEST_WAIT = 2;
    const double begin = World::RealTime();
    while (CloudSave::Instance->IsFirstTry() && World::RealTime() < begin + LONGEST_WAIT) co_await NextFrame{};
    // Has to come before the stages, because LoadProfile reads the player's data there.
    if (CloudSave::Instance->IsBehind()) CloudSave::Instance->useDataRemote();
    for (const Stage& stage : STAGES) {
        RunStage(stage.percent, stage.work);
        co_await NextFrame{};
    }
    // Who has lost his kingdom may have it in his account: a new one begins only if he wants that.
    while (MenuEntry::IsFirstLessonDue() && CloudSave::Instance->IsFirstTry()) co_await NextFrame{};
    // The notice of damage is closed before the choice is offered, so that the two do not lie over
    // each other.
    if (MenuEntry::IsFirstLessonDue() && CloudSave::Instance->IsConflictPopupActive()) {
        StorageNotices::Instance->TellOfDamage();
        while (StorageNotices::Instance->IsTelling()) co_await NextFrame{};
        OnlineScreens::Instance->AskWhichToKeep();
        while (CloudSave::Instance->IsConflictPopupActive()) co_await NextFrame{};
    }
    RunStage(99, &SplashManagerController::BeginNextScene);
    co_await NextFrame{};
    // The load is held, so 0.9 counts as ready; the rest follows only after Hold(false).
    while (next_.Progress() < 0.9f) {
        // Maps the progress to the range from 20 up to 83: at 0.5 it shows 55.
        face_->ShowPercent(int(20 + 70 * next_.Progress()));
        co_await NextFrame{};
    }
    face_->ShowPercent(100);
    next_.Hold(false);
    while (!next_.IsDone()) co_await NextFrame{};
    StartRoutine(*this, PassConsentGate());
}

// One that fails does not stop the others.
void SplashManagerController::RunStage(int percent, void (SplashManagerController::*work)()) {
    // A failure is logged and marked on the screen: if the profile stage throws, "11e%" stands
    // there and the next stage still runs.
    try {
        if (work != nullptr) (this->*work)();
        face_->ShowPercent(percent);
    } catch (...) {
        LogFailure("splash screen");
        face_->PercentTxt->SetText(std::to_string(percent) + "e%");
    }
}

void SplashManagerController::ListenToCloud() {
    CloudSave::Instance->InitFirebaseListener();
}

void SplashManagerController::LoadProfile() {
    PlayerData::Instance->LoadPlayerData();
    // IsNewPlayer is asked only after the profile has been loaded.
    if (PlayerData::Instance->IsNewPlayer()) CheckQuality::Instance->StartCheckingDeviceRating();
}

void SplashManagerController::LoadDecks() {
    PlayerData::Instance->InitializePlayerDeckData();
}

void SplashManagerController::RefreshSignIn() {
    FirebaseModuleManagerController::Instance->Authentication_GC->RefreshStateAuthChange();
}

void SplashManagerController::BeginNextScene() {
    // Asked once and kept, so that the scene chosen below agrees with the preparation, whatever
    // PrepareLesson changes.
    const bool isLesson = MenuEntry::IsFirstLessonDue();
    if (isLesson) MenuEntry::PrepareLesson();
    next_ = Scenes::LoadInBackground(isLesson ? SCENE_NAME::TUT_GAMEPLAY : SCENE_NAME::MENU);
    next_.Hold();
    AskForNotices();
}

void SplashManagerController::AskForNotices() {
    ServerNotices::Instance->CheckBanThisUser();
    ServerNotices::Instance->CheckResetTrophyThisUser();
}

Routine SplashManagerController::PassConsentGate() {
    constexpr float FADE_SECONDS = 0.5f, FIRST_LESSON_WAITS = 3, WAITS = 1;
    const bool isFirstLesson = MenuEntry::IsFirstLessonDue();
    // The same total as the waits below: 4 seconds before a first lesson, 1 before the menu.
    face_->EndIn(isFirstLesson ? FIRST_LESSON_WAITS + WAITS : WAITS);
    if (isFirstLesson) co_await Seconds{FIRST_LESSON_WAITS};
    if (!AuthenticationController::SignedInId().empty()) Log::Info("FIREBASE USER: signed in");
    co_await Seconds{WAITS};
    if (MenuController::Instance) Rehearse(MenuController::Instance->object());
    if (GDPRController::IsPassedGDPR())
        GDPRController::instance->Hide();
    else
        GDPRController::instance->PlayIn([this](bool) { isShowedGDPR = true; });
    // isShowedGDPR is already set when this loop ends after a shown screen, because PlayIn runs
    // its callback in the same step that opens the button to touches.
    do co_await NextFrame{};
    while (!GDPRController::IsPassedGDPR());
    StorageNotices::Instance->TellOfDamage();
    // He may still be writing to support.
    while (StorageNotices::Instance->IsTelling() || Popup::IsAnyInSight()) co_await NextFrame{};

    face_->End();
    if (isShowedGDPR)
        Back_GC->alpha = 0;  // it was covered
    else
        co_await Seconds{0.1f};
    CanvasGroup_CP->FadeTo(0, FADE_SECONDS);
    // The object must outlive its own fade: it goes after 0.5 seconds if the consent screen was
    // shown, otherwise after 0.6.
    object().Destroy(isShowedGDPR ? FADE_SECONDS : FADE_SECONDS + 0.1f);
}

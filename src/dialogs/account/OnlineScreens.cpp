#include "dialogs/account/OnlineScreens.h"

#include "app/loading/LoadingController.h"
#include "dialogs/DialogQueueManagerController.h"
#include "dialogs/account/ConflictPopup.h"
#include "dialogs/account/SignInSheet.h"
#include "dialogs/system/LoadingSystemService.h"
#include "dialogs/system/VersionUpdateDialog.h"
#include "engine/core/World.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/Template.h"
#include "foundation/EventSystemService.h"
#include "foundation/LocalizeService.h"
#include "foundation/NativeDialog.h"
#include "foundation/StoredSettings.h"
#include "online/AuthenticationController.h"
#include "online/CloudFiles.h"
#include "online/FirebaseModuleManagerController.h"
#include "online/PlatformAccounts.h"
#include "online/ServerConnection.h"
#include "online/UserReportController.h"
#include "online/VertifyFirebaseController.h"

REGISTER_COMPONENT(OnlineScreens);

static void ShowWait(bool isWaiting, float atMost, const char* key, bool isUnseen) {
    if (!isWaiting) return LoadingSystemService::Instance->HideMiniLoading();
    LoadingSystemService::Instance->ShowMiniLoading(atMost, LocalizeService::Instance->GetText(key), isUnseen);
}

void OnlineScreens::Initialize() {
    CloudSave::Instance->Reading.Add(this, &OnlineScreens::ShowReading);
    CloudSave::Instance->ConflictOver.Add(this, &OnlineScreens::CloseConflictPopup);
    CloudSave::Instance->ConflictFound.Add([this](const CloudSave::Conflict& conflict) {
        if (conflict.isKept) return CloseConflictPopup();  // another question, which comes in its turn
        if (conflictPopup_) conflictPopup_->Show(conflict);
    });
    FacebookManagerController::Instance->LoginWanted.Add(this, &OnlineScreens::ShowSignInSheet);
    VertifyFirebaseController::Instance->UpdateNeeded.Add([this] { isUpdateDue_ = true; });
    UserReportController::Instance->Preparing.Add(this, &OnlineScreens::ShowPreparingReport);
    UserReportController::Instance->MessageWanted.Add([] {
        if (!Popup::IsAnyInSight()) Instantiate(Template::Find("SupportSheet"));
    });
    EventSystemService::Instance->AddListener(nullptr, AuthenticationController::FIREBASE_LOGIN_COMPLETE, this,
                                              &OnlineScreens::ShowSignedIn);
    EventSystemService::Instance->AddListener(nullptr, AuthenticationController::FIREBASE_LOGOUT, this,
                                              &OnlineScreens::OnSignedOut);
    SingleService::Initialize();
}

// Until one of these is answered, nothing goes on: they wait for the menu.
void OnlineScreens::Update(float) {
    if (CloudSave::Instance->IsConflictPopupActive() && !conflictPopup_ && !NativeDialog::IsOpen() &&
        DialogQueueManagerController::MayInterrupt())
        CloudSave::Instance->IsBehind() ? FollowAccount() : AskWhichToKeep();
    if (!isUpdateDue_ || !DialogQueueManagerController::MayInterrupt()) return;
    isUpdateDue_ = false;
    VersionUpdateDialog::Instance->ShowDialog();
}

// Where two people play at the same time, each would make the other one's game begin again, for ever: the third time
// in a minute, it says why, and waits for him.
void OnlineScreens::FollowAccount() {
    constexpr double OFTEN = 60;
    const LocalizeService& texts = *LocalizeService::Instance;
    const double before = std::exchange(followedBefore_, std::exchange(followed_, World::RealTime()));
    if (World::RealTime() > before + OFTEN) return TakeCloudProfile();
    NativeDialog::Alert(texts.GetText("storage_title"), texts.GetText("played_elsewhere"), texts.GetText("OK"), [this] {
        if (CloudSave::Instance->IsBehind()) TakeCloudProfile();  // it may have come to a question
    });
}

void OnlineScreens::AskWhichToKeep() {
    if (!CloudSave::Instance->IsConflictPopupActive()) return;
    conflictPopup_ = Instantiate(Template::Find("ConflictPopup"))->Get<ConflictPopup>();
    conflictPopup_->Show(*CloudSave::Instance->OpenConflict());
}

void OnlineScreens::CloseConflictPopup() {
    if (conflictPopup_) conflictPopup_->Close();
}

void OnlineScreens::TakeCloudProfile() {
    const std::optional<CloudSave::Conflict>& conflict = CloudSave::Instance->OpenConflict();
    const char* const waitText = conflict && conflict->isAtSignIn ? "wait_login" : "Load_data";
    if (CloudSave::Instance->useDataRemote()) StartRoutine(*this, loadDataRemote(waitText));
}

void OnlineScreens::useDataRemote(const std::string& firebaseUserId, const UserFirebaseSaveData& dataRemote) {
    if (CloudSave::Instance->useDataRemote(firebaseUserId, dataRemote))
        StartRoutine(*this, loadDataRemote("Load_data"));
}

void OnlineScreens::CompareSaveFiles() {
    GameDataHelper::CheckCompareVersionData([screens = Ref(this)](bool isAdopted) {
        if (isAdopted && screens) StartRoutine(*screens, screens->loadDataRemote("Load_data"));
    });
}

// Nothing can be touched between the change of profile and the new start.
Routine OnlineScreens::loadDataRemote(const char* waitText) {
    constexpr int FRAMES = 3;
    ShowWait(true, 5, waitText, false);
    for (int frame = 0; frame < FRAMES; ++frame) co_await NextFrame{};
    LoadingSystemService::Instance->HideMiniLoading();
    LoadingController::Instance->RestartGame();
}

void OnlineScreens::ShowSignInSheet() {
    LoadingSystemService::Instance->HideMiniLoading();
    if (!signInSheet_ || !signInSheet_->IsOpen())
        signInSheet_ = Instantiate(Template::Find("SignInSheet"))->Get<SignInSheet>();
}

// A battle is not held up.
void OnlineScreens::ShowReading(bool isReading) {
    using enum DialogQueueManagerController::Moment;
    const DialogQueueManagerController::Moment now = DialogQueueManagerController::Now();
    if (isReading && (now == Battle || now == Search)) return;
    ShowWait(isReading, 15, CloudSave::Instance->IsTakenUp() ? "Load_data" : "wait_login", now == Loading);
}

void OnlineScreens::ShowPreparingReport(bool isPreparing) {
    ShowWait(isPreparing, 10, "report_preparing", false);
}

void OnlineScreens::OnSignedOut(const std::string&) {
    greeted_.clear();
}

// Once, and not for a sign-in that was only remembered.
void OnlineScreens::ShowSignedIn(const std::string& userId) {
    const AUTHENTICATION_METHOD method = FirebaseModuleManagerController::Instance->Authentication_GC->Method();
    if (!userId.empty() && method != AUTHENTICATION_METHOD::None && std::exchange(greeted_, userId) != userId)
        NativeDialog::Toast(LocalizeService::Instance->GetText(ServerConnection::OwnServer() ? "connection_text_5_here"
                                                                                             : "connection_text_5"));
}

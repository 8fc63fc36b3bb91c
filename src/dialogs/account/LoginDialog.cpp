#include "dialogs/account/LoginDialog.h"

#include "app/audio/AudioController.h"
#include "engine/ui/Button.h"
#include "foundation/Panels.h"
#include "menu/MenuGUIController.h"
#include "online/AuthenticationController.h"
#include "online/FirebaseModuleManagerController.h"
#include "online/PlatformAccounts.h"
#include "online/RealtimeDatabaseController.h"
#include "profile/AccountNotes.h"
#include "profile/PlayerData.h"

REGISTER_COMPONENT(LoginDialog);

static FirebaseModuleManagerController& Backend() {
    return *FirebaseModuleManagerController::Instance;
}

void LoginDialog::Describe(Fields& f) {
    FreeBaseDialog::Describe(f);
    f("ExitBtn", ExitBtn, Needed);
    f("AnonymousBtn", AnonymousBtn, Needed);
    f("secureWords", secureWords_, Needed);
    f("recoveryWords", recoveryWords_, Needed);
    f.Operation("OnFBLoginTouch", [this] { OnFBLoginTouch(); });
    f.Operation("OnGoogleLoginTouch", [this] { OnGoogleLoginTouch(); });
    f.Operation("OnGuestLoginTouch", [this] { OnGuestLoginTouch(); });
    f.Operation("OnCloseButtonTouch", [this] { OnCloseButtonTouch(); });
}

void LoginDialog::Initialize() {
    FreeBaseDialog::Initialize();
    AnonymousBtn->SetInteractable(true);
}

void LoginDialog::ShowDialog(const Callback& callback, bool isAnim) {
    secureWords_->SetActive(!isRecovery_);
    recoveryWords_->SetActive(isRecovery_);
    AnonymousBtn->object().SetActive(AuthenticationController::SignedInId().empty());
    SetWaiting(false);
    FreeBaseDialog::ShowDialog(callback, isAnim);
}

void LoginDialog::HideDialog(const Callback& callback, bool isAnim) {
    FreeBaseDialog::HideDialog(callback, isAnim);
    AnonymousBtn->SetInteractable(true);
    ExitBtn->SetInteractable(true);
}

void LoginDialog::LockAnonymousBtn() {
    AnonymousBtn->SetInteractable(false);
}

void LoginDialog::Cancel() {
    ExitBtn->Click();
}

void LoginDialog::SetWaiting(bool isWaiting) {
    SetLocalY(DeactivePnl->object(), isWaiting ? 0 : PARKED_Y);
    ExitBtn->SetInteractable(!isWaiting);
}

// The sign-in goes on when the menu is left meanwhile.
void LoginDialog::SignIn(AUTHENTICATION_METHOD method) {
    const auto ended = [dialog = Ref<LoginDialog>(this)](bool isSuccess, AUTHENTICATION_METHOD) {
        if (!dialog || !dialog->IsOpen()) return;
        if (isSuccess) return dialog->HideDialog({}, true);
        dialog->SetWaiting(false);
    };
    Backend().Authentication_GC->FirebaseSignIn(ended, method);
}

void LoginDialog::OnFBLoginTouch() {
    AudioController::Instance->PlayButtonSound();
    SetWaiting(true);
    HideDialog({}, true);
    const auto signIn = [](bool isLoggedIn) {
        if (isLoggedIn) Backend().Authentication_GC->FirebaseSignIn({}, AUTHENTICATION_METHOD::Facebook);
    };
    // Who looks for an earlier kingdom wants another account than the one he is in.
    if (!isRecovery_ && FacebookManagerController::Instance->IsLoggedIn()) return signIn(true);
    FacebookManagerController::Instance->LoginFacebook(signIn, isRecovery_);
}

void LoginDialog::OnGoogleLoginTouch() {
    AudioController::Instance->PlayButtonSound();
    SetWaiting(true);
    GoogleplayGameServiceController& device = *GoogleplayGameServiceController::Instance;
    if (device.IsLoggedIn()) return SignIn(AUTHENTICATION_METHOD::GooglePlayGame);
    device.SignInToGoogleplay([dialog = Ref<LoginDialog>(this)](bool isLoggedIn) {
        if (!dialog) return;
        if (isLoggedIn) return dialog->SignIn(AUTHENTICATION_METHOD::GooglePlayGame);
        dialog->SetWaiting(false);
    });
}

void LoginDialog::OnGuestLoginTouch() {
    AudioController::Instance->PlayButtonSound();
    HideDialog({}, true);
}

void LoginDialog::OnCloseButtonTouch() {
    AudioController::Instance->PlaySound(AudioClipDefines::Instance->EFECT_TAP_ON_BUTTON_CANCEL, 1);
    HideDialog({}, true);
}

void LoginDialog::onFirebaseUseLogIn(const std::string& userId) {
    const std::optional<online::User>& user = Backend().Authentication_GC->User;
    if (!user || user->id != userId || user->isAnonymous) return;
    PlayerData& profile = *PlayerData::Instance;
    profile.SetAuthenticationMethod(userdata::AUTHENTICATION_METHOD(Backend().Authentication_GC->Method()));
    AccountNotes::SetUser(userId);
    Backend().RealtimeDatabase_GC->CreateDataForDatabase(userId, profile.PlayerDataFile->playername());
    MenuGUI().ShowLoginSuccessDialog([dialog = Ref<LoginDialog>(this)] {
        if (dialog) dialog->LoginCompleted(true);
    });
}

/*
 * Shows who is signed in and starts the ways of signing in. RefreshSecureDialogPnl fills the
 * widgets; it runs on the login-complete event and whenever the settings dialog prepares to show.
 * The Facebook button signs in to Facebook first if needed and then to Firebase, while the secure
 * and the recovery button open the same LoginDialog with a different flag. The button handlers do
 * not touch the labels themselves.
 */
#include "dialogs/settings/AccountSection.h"

#include "app/audio/AudioController.h"
#include "dialogs/account/LoginDialog.h"
#include "dialogs/system/LoadingSystemService.h"
#include "engine/ui/Label.h"
#include "foundation/EventSystemService.h"
#include "foundation/LocalizeService.h"
#include "foundation/NativeDialog.h"
#include "menu/MenuGUIController.h"
#include "online/AuthenticationController.h"
#include "online/CloudSave.h"
#include "online/FirebaseModuleManagerController.h"
#include "online/PlatformAccounts.h"
#include "profile/PlayerData.h"

REGISTER_COMPONENT(AccountSection);

constexpr float LOGIN_SECONDS = 30;

static void ShowLogin(bool isRecovery) {
    AudioController::Instance->PlayButtonSound();
    auto& dialog = dynamic_cast<LoginDialog&>(*MenuGUI().LoginDialog_GO);
    // A dialog that is already open keeps the mode it was opened with; a second tap must not
    // switch it between login and recovery.
    if (dialog.IsOpen()) return;
    dialog.object().SetActive(true);
    dialog.SetThisDialogIsLinkCredential(isRecovery);
    dialog.ShowDialog({}, true);
}

static void Copy(const Label& code) {
    // An empty label leaves the clipboard as it was, which matters because CSCodeTxt can be empty
    // while nobody is signed in.
    if (!code.Text().empty()) FBUtils::CopyToClipboard(code.Text());
}

static void SignInWithAccount() {
    FirebaseModuleManagerController::Instance->Authentication_GC->FirebaseSignIn({}, AUTHENTICATION_METHOD::Facebook);
}

void AccountSection::Describe(Fields& f) {
    f("SignedInCG", SignedInCG, Needed);
    f("NotSignedInCG", NotSignedInCG, Needed);
    f("accountName", accountName_, Needed);
    f("CSCodeTxt", CSCodeTxt, Needed);
    f("DeviceIdText", DeviceIdText, Needed);
    f.Operation("OnFacebookLoginTouch", [this] { OnFacebookLoginTouch(); });
    f.Operation("OnShowSecureLoginTouch", [] { ShowLogin(false); });
    f.Operation("OnRecoveryLoginTouch", [] { ShowLogin(true); });
    f.Operation("SignOut", [] {
        AudioController::Instance->PlayButtonSound();
        CloudSave::Instance->cancelConflict();
    });
    f.Operation("OnButtonFirebaseCodeClicked", [this] { Copy(*CSCodeTxt); });
    f.Operation("OnButtonDeviceCodeClicked", [this] { Copy(*DeviceIdText); });
}

void AccountSection::Created() {
    // Without the event service there is no subscription, and the section is then refreshed only
    // from outside, as SettingDialogController::PrepareShowDialog does.
    if (!EventSystemService::Instance) return;
    EventSystemService::Instance->AddListener(PlayerData::Instance.get(),
                                              AuthenticationController::FIREBASE_LOGIN_COMPLETE, this,
                                              &AccountSection::RefreshSecureDialogPnl);
}

void AccountSection::RefreshSecureDialogPnl(const std::string& FirebaseUserID) {
    // The id that the profile holds may be one of another server.
    const std::string current = AuthenticationController::SignedInId();
    // Both ids must be there. With "abc" in the profile but no current id, the player counts as
    // signed out and the code label is emptied; with an empty profile id and a current "xyz", he
    // also counts as signed out, but the label shows "xyz".
    const bool isSignedIn = !FirebaseUserID.empty() && !current.empty();
    SignedInCG->SetActive(isSignedIn);
    NotSignedInCG->SetActive(!isSignedIn);
    if (isSignedIn) ShowAccountName();
    CSCodeTxt->SetText(isSignedIn ? FirebaseUserID : current);
    DeviceIdText->SetText(PlayerData::GetDeviceId());
}

// The device's own identity has no name.
void AccountSection::ShowAccountName() {
    const std::string& name = FirebaseModuleManagerController::Instance->Authentication_GC->User->name;
    accountName_->SetText(name.empty() ? LocalizeService::Instance->GetText("sign_in_as_device") : name);
}

void AccountSection::OnFacebookLoginTouch() {
    AudioController::Instance->PlayButtonSound();
    // A Facebook session that still holds goes straight to Firebase, without the loading cover.
    if (FacebookManagerController::Instance->IsLoggedIn()) return SignInWithAccount();
    LoadingSystemService::Instance->ShowMiniLoading(LOGIN_SECONDS, LocalizeService::Instance->GetText("wait_login"),
                                                    false);
    FacebookManagerController::Instance->LoginFacebook([](bool isSuccess) {
        Log::Info(isSuccess ? "Login Facebook successfull call Firebase Sign In!" : "Login Facebook Error!!!!");
        // On success the cover stays up while Firebase signs in; only a failure takes it down
        // here. If nothing else hides it, its time-out of 30 seconds does.
        isSuccess ? SignInWithAccount() : LoadingSystemService::Instance->HideMiniLoading();
    });
}

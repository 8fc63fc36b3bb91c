#include "online/PlatformAccounts.h"

#include "engine/core/Settings.h"
#include "foundation/StoredSettings.h"
#include "online/link/Link.h"
#include "profile/PlayerData.h"

REGISTER_COMPONENT(FacebookManagerController);
REGISTER_COMPONENT(GoogleplayGameServiceController);

using online::Error;

void FacebookManagerController::LoginFacebook(LoginDone callback, bool hasAccount) {
    hasAccount_ = hasAccount || Settings::Int(PLAYER_PREF::HasAccount) == 1;
    SetLoginCallback(std::move(callback));
    if (LoginWanted.Count() == 0) return Cancel();
    LoginWanted();
}

void FacebookManagerController::Submit(const std::string& name, const std::string& password, bool isNewAccount) {
    if (name.size() < online::SHORTEST_NAME || name.size() > online::LONGEST_NAME) return Answered(Error::BadName);
    if (password.size() < online::SHORTEST_PASSWORD) return Answered(Error::WeakPassword);
    online::Link* const link = online::Link::Current;
    if (link == nullptr) return Answered(Error::Unreachable);
    link->LogInSocial(name, password, isNewAccount,
                      [this, attempt = ++attempt_](const online::Result<online::SocialLogin>& login) {
                          if (attempt != attempt_) return;
                          if (login.Ok()) AccessToken = login.value.token;
                          Answered(login.error);
                          if (login.Ok()) AuthCallback(true);
                      });
}

void FacebookManagerController::Cancel() {
    ++attempt_;
    Log::Info("<>==### User cancelled login");
    AuthCallback(false);
}

void FacebookManagerController::AuthCallback(bool isSuccess) {
    isLoggedIn_ |= isSuccess;
    if (isSuccess) {
        Settings::Set(PLAYER_PREF::HasAccount, 1);
        Settings::Save();
    }
    if (const LoginDone callback = std::exchange(LoginCallbackMethod_, nullptr)) callback(isSuccess);
}

// The link proves the identity to the server by itself, with the device's secret.
void GoogleplayGameServiceController::SignInToGoogleplay(const std::function<void(bool)>& callback) {
    isLoggedIn_ = !PlayerData::GetDeviceId().empty();
    if (callback) callback(isLoggedIn_);
}

const char* TextKeyOfSignInError(Error error) {
    switch (error) {
        case Error::Unreachable:
        case Error::TimedOut: return "sign_in_unreachable";
        case Error::WrongPassword: return "sign_in_wrong_password";
        case Error::NameTaken: return "sign_in_name_taken";
        case Error::BadName: return "sign_in_bad_name";
        case Error::WeakPassword: return "sign_in_weak_password";
        case Error::TooMany: return "sign_in_too_many";
        default: return "sign_in_failed";
    }
}

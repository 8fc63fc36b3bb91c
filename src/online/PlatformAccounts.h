// The two identities with which a player can sign in (AuthenticationController.h).
#pragma once

#include <functional>
#include <string>

#include "engine/core/Event.h"
#include "foundation/GameService.h"
#include "online/link/Result.h"

// An account with a name and a password. It lives on our server, and carries a profile from one device to the next.
class FacebookManagerController : public SingleService<FacebookManagerController> {
public:
    using LoginDone = std::function<void(bool isSuccess)>;

    std::string AccessToken;  // of the last login

    bool IsLoggedIn() const { return isLoggedIn_; }
    void LoginFacebook(LoginDone callback, bool hasAccount = false);  // asks the player
    bool MayHaveAccount() const { return hasAccount_; }               // he says so, or has signed in on this device
    void SetLoginCallback(LoginDone callback) { LoginCallbackMethod_ = std::move(callback); }
    void LogOut() { isLoggedIn_ = false; }

    // For the sheet that asks. After a refusal the player may try again.
    Event<> LoginWanted;
    Event<online::Error> Answered;
    void Submit(const std::string& name, const std::string& password, bool isNewAccount);
    void Cancel();

private:
    void AuthCallback(bool isSuccess);

    LoginDone LoginCallbackMethod_;
    int attempt_ = 0;  // the answer to an earlier one is of no interest
    bool isLoggedIn_ = false, hasAccount_ = false;
};

// The device's own identity. It needs no password, and stays with the device.
class GoogleplayGameServiceController : public SingleService<GoogleplayGameServiceController> {
public:
    bool IsLoggedIn() const { return isLoggedIn_; }
    void SignInToGoogleplay(const std::function<void(bool isSuccess)>& callback);

private:
    bool isLoggedIn_ = false;
};

const char* TextKeyOfSignInError(online::Error error);

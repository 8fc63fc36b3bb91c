#include "online/AuthenticationController.h"

#include "engine/core/Log.h"
#include "foundation/EventSystemService.h"
#include "foundation/LocalizeService.h"
#include "foundation/NativeDialog.h"
#include "online/CloudSave.h"
#include "online/FirebaseModuleManagerController.h"
#include "online/PlatformAccounts.h"

REGISTER_COMPONENT(AuthenticationController);

using online::Credential;
using Kind = Credential::Kind;

static AUTHENTICATION_METHOD MethodOf(Kind kind) {
    switch (kind) {
        case Kind::Anonymous: return AUTHENTICATION_METHOD::Anonymous;
        case Kind::Device: return AUTHENTICATION_METHOD::GooglePlayGame;
        case Kind::Social: return AUTHENTICATION_METHOD::Facebook;
        case Kind::Email:
        case Kind::NewEmail: return AUTHENTICATION_METHOD::EmailPassword;
    }
    return AUTHENTICATION_METHOD::None;
}

std::string AuthenticationController::SignedInId() {
    const auto& backend = FirebaseModuleManagerController::Instance;
    return backend && backend->Authentication_GC->IsFirebaseLoggedIn() ? backend->Authentication_GC->User->id : "";
}

void AuthenticationController::Initialize() {
    Auth = online::Link::Current;
    userChanged_ = Auth->UserChanged.Add(this, &AuthenticationController::AuthStateChanged);
    AuthStateChanged();
}

void AuthenticationController::RefreshStateAuthChange() {
    if (Auth) AuthStateChanged();
}

void AuthenticationController::RemoveListener() {
    if (Auth) Auth->UserChanged.Remove(userChanged_);
}

void AuthenticationController::AuthStateChanged() {
    if (Auth->CurrentUser() == User) return;
    const std::optional<online::User> before = std::exchange(User, Auth->CurrentUser());
    method_ = AUTHENTICATION_METHOD::None;
    Log::Info(std::string("<>===### Auth state change: ") + (User ? "signed in" : "signed out"));
    EventSystemService::Instance->DispatchAll(User ? FIREBASE_LOGIN : FIREBASE_LOGOUT, (User ? User : before)->id);
}

void AuthenticationController::SignIn(const Credential& credential, SignInDone callback) {
    const AUTHENTICATION_METHOD method = MethodOf(credential.kind);
    const auto finish = [this, method, callback](const online::Result<online::User>& user) {
        if (user.Ok()) {
            method_ = method;
            Log::Info("<>===### User signed in successfully: " + user.value.name + " (" + user.value.id + ")");
        } else {
            Log::Warning("<>===### Sign in " + std::string(NameOf(method)) + " error: " + user.message);
            NativeDialog::Toast(LocalizeService::Instance->GetText(TextKeyOfSignInError(user.error)));
        }
        if (callback) callback(user.Ok(), method);
    };
    if (CloudSave::Instance) CloudSave::Instance->SayFarewell();
    if (Auth)
        Auth->SignIn(credential, finish);
    else
        finish({{online::Error::Unreachable, "the game has started without its server"}});
}

void AuthenticationController::FirebaseSignIn(SignInDone callback, AUTHENTICATION_METHOD method) {
    if (method == AUTHENTICATION_METHOD::Facebook)
        FacebookSignIn(FacebookManagerController::Instance->AccessToken, std::move(callback));
    else if (method == AUTHENTICATION_METHOD::GooglePlayGame)
        GoogleSignIn(std::move(callback));
    else if (method == AUTHENTICATION_METHOD::Anonymous)
        AnonymousSignIn(std::move(callback));
}

void AuthenticationController::AnonymousSignIn(SignInDone callback) {
    SignIn({Kind::Anonymous}, std::move(callback));
}

void AuthenticationController::FacebookSignIn(const std::string& accessToken, SignInDone callback) {
    SignIn({Kind::Social, "", accessToken}, [callback](bool isSuccess, AUTHENTICATION_METHOD method) {
        if (!isSuccess) FacebookManagerController::Instance->LogOut();  // the token may have run out
        if (callback) callback(isSuccess, method);
    });
}

void AuthenticationController::GoogleSignIn(SignInDone callback) {
    SignIn({Kind::Device}, std::move(callback));
}

void AuthenticationController::CreateUserWithEmailPassword(const std::string& email, const std::string& password,
                                                           SignInDone callback) {
    SignIn({Kind::NewEmail, email, password}, std::move(callback));
}

void AuthenticationController::EmailPasswordSignIn(const std::string& email, const std::string& password,
                                                   SignInDone callback) {
    SignIn({Kind::Email, email, password}, std::move(callback));
}

void AuthenticationController::ReAuthentication() {
    if (!IsFirebaseLoggedIn()) return;
    Auth->RefreshSession([](const online::Status& status) {
        if (CheckLogTaskCompletion(status)) Log::Info("<>===### the session is renewed");
    });
}

void AuthenticationController::SignOut() {
    if (Auth == nullptr) return;
    if (CloudSave::Instance) CloudSave::Instance->SayFarewell();
    Auth->SignOut();
    AuthStateChanged();
}

void AuthenticationController::FirebaseLinkCredential(MethodLinkDone callback, AUTHENTICATION_METHOD method) {
    Log::Info("<>==### LINK CREDENTIAL: " + std::string(NameOf(method)));
    const auto passOn = [callback, method](bool isSuccess, const online::Status& operation) {
        if (callback) callback(isSuccess, method, operation);
    };
    if (method == AUTHENTICATION_METHOD::Facebook)
        LinkWithFacebookCredential(FacebookManagerController::Instance->AccessToken, passOn);
    else if (method == AUTHENTICATION_METHOD::GooglePlayGame)
        LinkWithGoogleCredential(passOn);
}

void AuthenticationController::LinkWithFacebookCredential(const std::string& accessToken, LinkDone callback) {
    LinkCredential(Credential{Kind::Social, "", accessToken}, std::move(callback));
}

void AuthenticationController::LinkWithGoogleCredential(LinkDone callback) {
    LinkCredential(Credential{Kind::Device}, std::move(callback));
}

void AuthenticationController::LinkWithEmailPasswordCredential(const std::string& email, const std::string& password,
                                                               LinkDone callback) {
    LinkCredential(Credential{Kind::Email, email, password}, std::move(callback));
}

void AuthenticationController::LinkCredential(const std::optional<Credential>& credential, LinkDone callback) {
    if (!IsFirebaseLoggedIn()) Log::Info("<>==### LINK CREDENTIAL CURRENT USER IS NULL");
    if (Auth == nullptr || !credential) {
        if (callback) callback(false, {online::Error::Cancelled, "nothing to link"});
        return;
    }
    const auto finish = [this, callback,
                         method = MethodOf(credential->kind)](const online::Result<online::User>& user) {
        const bool isSuccess = CheckLogTaskCompletion(user);
        Log::Info(std::string("<>==### LINK CREDENTIAL: ") + (isSuccess ? "done" : "failed"));
        if (isSuccess) {
            User = Auth->CurrentUser();  // the same one, but no longer anonymous
            method_ = method;
        }
        if (callback) callback(isSuccess, user);
    };
    if (User)
        Auth->LinkCredential(*credential, finish);
    else
        Auth->SignIn(*credential, finish);
}

bool AuthenticationController::CheckLogTaskCompletion(const online::Status& operation) {
    if (operation.error == online::Error::Cancelled)
        Log::Info("<>===### canceled.");
    else if (!operation.Ok())
        Log::Error(std::string(NameOf(operation.error)) + ": " + operation.message);
    return operation.Ok();
}

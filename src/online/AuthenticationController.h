// Who is signed in. Changes are told on the event bus, each with the user's id. The cloud copy answers a sign-in and
// ends it with FIREBASE_LOGIN_COMPLETE (CloudSave.h).
#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/core/Object.h"
#include "foundation/Enums.h"
#include "online/link/Link.h"

class AuthenticationController : public Component {
public:
    static constexpr const char* FIREBASE_LOGIN = "FIREBASE_LOGIN";
    static constexpr const char* FIREBASE_LOGOUT = "FIREBASE_LOGOUT";
    static constexpr const char* FIREBASE_LOGIN_COMPLETE = "FIREBASE_LOGIN_COMPLETE";  // empty id: backed out

    // Each is called once, and may be empty.
    using SignInDone = std::function<void(bool isSuccess, AUTHENTICATION_METHOD)>;
    using LinkDone = std::function<void(bool isSuccess, const online::Status&)>;
    using MethodLinkDone = std::function<void(bool isSuccess, AUTHENTICATION_METHOD, const online::Status&)>;

    std::optional<online::User> User;

    static std::string SignedInId();  // empty: nobody. Needs no service
    bool IsFirebaseLoggedIn() const { return Auth != nullptr && User.has_value(); }
    AUTHENTICATION_METHOD Method() const { return method_; }  // None: remembered from an earlier run

    void Initialize();
    void RefreshStateAuthChange();
    void RemoveListener();

    // Anonymous, GooglePlayGame, or Facebook after its own login (PlatformAccounts.h). A failure is shown in a toast.
    void FirebaseSignIn(SignInDone callback, AUTHENTICATION_METHOD method);
    void AnonymousSignIn(SignInDone callback);
    void FacebookSignIn(const std::string& accessToken, SignInDone callback);
    void GoogleSignIn(SignInDone callback);
    void CreateUserWithEmailPassword(const std::string& email, const std::string& password, SignInDone callback);
    void EmailPasswordSignIn(const std::string& email, const std::string& password, SignInDone callback);
    void ReAuthentication();
    void SignOut();

    // A further way into the account of who is signed in. With nobody signed in, it signs in.
    void FirebaseLinkCredential(MethodLinkDone callback, AUTHENTICATION_METHOD method);
    void LinkWithFacebookCredential(const std::string& accessToken, LinkDone callback);
    void LinkWithGoogleCredential(LinkDone callback);
    void LinkWithEmailPasswordCredential(const std::string& email, const std::string& password, LinkDone callback);
    void LinkCredential(const std::optional<online::Credential>& credential, LinkDone callback);

private:
    void AuthStateChanged();
    void SignIn(const online::Credential& credential, SignInDone callback);
    static bool CheckLogTaskCompletion(const online::Status& operation);

    online::Link* Auth = nullptr;
    ListenerKey userChanged_ = 0;
    AUTHENTICATION_METHOD method_ = AUTHENTICATION_METHOD::None;
};

// The ways to sign in: with an account, as this device, or not at all. The settings open it.
#pragma once

#include <string>

#include "dialogs/FreeBaseDialog.h"
#include "engine/core/Event.h"
#include "foundation/Enums.h"

class Button;

class LoginDialog : public FreeBaseDialog {
public:
    Event<bool> LoginCompleted;  // by onFirebaseUseLogIn, for the settings

    void Describe(Fields& f) override;
    void Cancel() override;
    void Initialize() override;
    void ShowDialog(const Callback& callback, bool isAnim) override;
    void HideDialog(const Callback& callback, bool isAnim) override;

    void SetThisDialogIsLinkCredential(bool isTrue) { isRecovery_ = isTrue; }
    void LockAnonymousBtn();

    void OnFBLoginTouch();
    void OnGoogleLoginTouch();
    void OnGuestLoginTouch();
    void OnCloseButtonTouch();
    // Ends a sign-in without the cloud copy.
    void onFirebaseUseLogIn(const std::string& userId);

private:
    void SetWaiting(bool isWaiting);
    void SignIn(AUTHENTICATION_METHOD method);

    Ref<Button> ExitBtn, AnonymousBtn;
    Ref<Object> secureWords_, recoveryWords_;
    bool isRecovery_ = false;
};

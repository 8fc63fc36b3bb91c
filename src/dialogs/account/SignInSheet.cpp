#include "dialogs/account/SignInSheet.h"

#include "app/audio/AudioController.h"
#include "engine/ui/Button.h"
#include "engine/ui/InputField.h"
#include "foundation/LocalizeService.h"
#include "online/PlatformAccounts.h"

REGISTER_COMPONENT(SignInSheet);

using online::Error;

void SignInSheet::Describe(Fields& f) {
    Popup::Describe(f);
    f("name", name_, Needed);
    f("password", password_, Needed);
    f("newAccount", newAccount_, Needed);
    f("submit", submit_, Needed);
    f("submitText", submitText_, Needed);
    f("message", message_, Needed);
    f("spinner", spinner_, Needed);
    f.Operation("Submit", [this] { Submit(); });
}

void SignInSheet::Start() {
    FacebookManagerController::Instance->Answered.Add(this, &SignInSheet::ShowAnswer);
    newAccount_->changed.Add([this](bool isOn) {
        AudioController::Instance->PlayButtonSound();
        ShowKind(isOn);
    });
    // A frame later: the field that takes the enter key lets go of the keyboard after it has told us.
    name_->submitted.Add([this](const std::string&) { object().After(0, [this] { password_->Focus(); }); });
    password_->submitted.Add([this](const std::string&) { submit_->Click(); });
    name_->tabbed.Add([this] { password_->Focus(); });
    password_->tabbed.Add([this] { name_->Focus(); });
    newAccount_->SetQuietly(!FacebookManagerController::Instance->MayHaveAccount());
    ShowKind(newAccount_->IsOn());
    name_->Focus();
}

void SignInSheet::ShowKind(bool isNewAccount) {
    submitText_->SetText(LocalizeService::Instance->GetText(isNewAccount ? "sign_in_create" : "sign_in"));
    ShowMessage(isNewAccount ? "sign_in_new_hint" : "sign_in_hint", false);
}

void SignInSheet::Submit() {
    AudioController::Instance->PlayButtonSound();
    SetWaiting(true);
    ShowMessage("wait_login", false);
    FacebookManagerController::Instance->Submit(name_->Text(), password_->Text(), newAccount_->IsOn());
}

void SignInSheet::ShowAnswer(Error error) {
    if (error == Error::None) return Close();
    SetWaiting(false);
    ShowMessage(TextKeyOfSignInError(error), true);
    AudioController::Instance->PlaySound(AudioClipDefines::Instance->EFECT_TAP_ON_BUTTON_CANCEL, 1);
    Tween::CompleteAll(message_->transform());
    Tween::PunchScale(&message_->object(), {0.08f, 0.08f, 0}, 0.3f);
    const Ref<InputField> wrong = error == Error::BadName || error == Error::NameTaken ? name_ : password_;
    object().After(0, [wrong] { wrong->Focus(); });
}

void SignInSheet::ShowMessage(const char* key, bool isRefusal) {
    constexpr Color BROWN{0.35f, 0.23f, 0.16f, 1}, RED{0.8f, 0.13f, 0.13f, 1};
    message_->SetText(LocalizeService::Instance->GetText(key));
    message_->color = isRefusal ? RED : BROWN;
}

void SignInSheet::SetWaiting(bool isWaiting) {
    submit_->SetInteractable(!isWaiting);
    name_->interactable = password_->interactable = !isWaiting;
    spinner_->SetActive(isWaiting);
}

void SignInSheet::Cancel() {
    AudioController::Instance->PlaySound(AudioClipDefines::Instance->EFECT_TAP_ON_BUTTON_CANCEL, 1);
    Close();
    FacebookManagerController::Instance->Cancel();
}

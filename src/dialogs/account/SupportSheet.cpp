#include "dialogs/account/SupportSheet.h"

#include "app/audio/AudioController.h"
#include "engine/ui/Button.h"
#include "engine/ui/InputField.h"
#include "online/UserReportController.h"

REGISTER_COMPONENT(SupportSheet);

void SupportSheet::Describe(Fields& f) {
    Popup::Describe(f);
    f("message", message_, Needed);
    f("send", send_, Needed);
    f.Operation("Send", [this] { Send(); });
}

void SupportSheet::Start() {
    send_->SetInteractable(false);
    message_->changed.Add(
        [this](const std::string& text) { send_->SetInteractable(text.find_first_not_of(' ') != std::string::npos); });
    message_->Focus();
}

void SupportSheet::Send() {
    AudioController::Instance->PlayButtonSound();
    UserReportController::Instance->Send(message_->Text());
    Close();
}

void SupportSheet::Cancel() {
    AudioController::Instance->PlaySound(AudioClipDefines::Instance->EFECT_TAP_ON_BUTTON_CANCEL, 1);
    Close();
}

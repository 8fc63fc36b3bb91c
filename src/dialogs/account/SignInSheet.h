// Asks for the name and the password of an account, or of a new one.
#pragma once

#include <string>

#include "dialogs/Popup.h"
#include "online/link/Result.h"

class Button;
class InputField;
class Label;
class Toggle;

class SignInSheet : public Sheet {
public:
    void Describe(Fields& f) override;
    void Start() override;
    void Cancel() override;

private:
    void ShowKind(bool isNewAccount);
    void Submit();
    void ShowAnswer(online::Error error);
    void ShowMessage(const char* key, bool isRefusal);
    void SetWaiting(bool isWaiting);

    Ref<InputField> name_, password_;
    Ref<Toggle> newAccount_;
    Ref<Button> submit_;
    Ref<Label> submitText_, message_;
    Ref<Object> spinner_;
};

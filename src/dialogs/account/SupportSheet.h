// Takes what the player wants to tell support, where no mail program does.
#pragma once

#include "dialogs/Popup.h"

class Button;
class InputField;

class SupportSheet : public Sheet {
public:
    void Describe(Fields& f) override;
    void Start() override;
    void Cancel() override;

private:
    void Send();

    Ref<InputField> message_;
    Ref<Button> send_;
};

// Shows a number and asks for it. Nothing in play opens it, and what is typed is not compared.
#pragma once

#include "dialogs/Popup.h"

class InputField;
class Label;

class CapchaPopup : public Sheet {
public:
    static Ref<CapchaPopup> Open();

    void Describe(Fields& f) override;
    void Cancel() override { Close(); }

private:
    Ref<Label> ContentPinShow;
    Ref<InputField> MainInputField;
};

/*
 * Makes the popup from its template, writes a random number into it and focuses the input field.
 */
#include "dialogs/account/CapchaPopup.h"

#include "engine/core/Random.h"
#include "engine/scene/Template.h"
#include "engine/ui/InputField.h"

REGISTER_COMPONENT(CapchaPopup);

Ref<CapchaPopup> CapchaPopup::Open() {
    const Ref<CapchaPopup> popup = Instantiate(Template::Find("CapchaPopup"))->Get<CapchaPopup>();
    // Drawn from 10000 upwards, so that it has five digits without padding.
    popup->ContentPinShow->SetText(std::to_string(Random::Shared().Int(10000, 99999)));
    popup->MainInputField->Focus();
    return popup;
}

void CapchaPopup::Describe(Fields& f) {
    Popup::Describe(f);
    f("ContentPinShow", ContentPinShow, Needed);
    f("MainInputField", MainInputField, Needed);
    f.Operation("OnCancelClick", [this] { Close(); });
    f.Operation("OnConfirmClick", [this] { Close(); });
}

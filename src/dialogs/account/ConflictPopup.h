// The account holds another profile than this device: both side by side, and the player keeps one or backs out.
#pragma once

#include "dialogs/Popup.h"
#include "online/CloudSave.h"

class Button;
class Label;

class ConflictPopup : public Sheet {
public:
    void Describe(Fields& f) override;
    void Cancel() override { OnButtonCancel(); }
    void Withdraw() override { Close(); }  // it asks again in the next menu

    void Show(const CloudSave::Conflict& conflict);  // again, when one of the two has changed
    void OnButtonCancel();
    void OnButtonLocal();
    void OnButtonRemote();

private:
    Ref<Label> contentText;
    Ref<Object> localKingdom_, remoteKingdom_;
    Ref<Button> buttonLocal, buttonRemote;
};

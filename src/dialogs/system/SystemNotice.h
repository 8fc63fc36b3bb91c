// What the notices that cover any scene have in common: a title, a text and one button.
#pragma once

#include "dialogs/Popup.h"
#include "engine/ui/Label.h"

class SystemNotice : public Popup {
public:
    void Describe(Fields& f) override;
    void Cancel() override;  // it has to be answered: asks to quit

protected:
    void OnGone() override;

    Ref<Label> TitleTxt, DescTxt, BtnTxt;
};

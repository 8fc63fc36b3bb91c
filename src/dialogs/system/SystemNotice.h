// What the notices that cover any scene have in common: a box with a title, a text and one button.
#pragma once

#include "engine/ui/Label.h"

class SystemNotice : public Component {
public:
    void Describe(Fields& f) override;

protected:
    void PopIn(float delay);
    void PopOut(float seconds, Ease ease);  // and switches it off

    Ref<Object> SubPnl;
    Ref<Label> TitleTxt, DescTxt, BtnTxt;
};

// A blinking title that announces a titan. Template "TitanWarning".
#pragma once

#include "engine/draw/Group.h"
#include "foundation/VellGameObject.h"

class TitanAppearanceWarningGUI : public VellGameObject {
public:
    void PlayWarning();  // until it is stopped
    void StopWarning();

    void Describe(Fields& f) override { f("fade", AnimTime); }
    void Created() override;

private:
    Ref<Group> TitanWarningTitleCG;
    float AnimTime = 0.2f;
};

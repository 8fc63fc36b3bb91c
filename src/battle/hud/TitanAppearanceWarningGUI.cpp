/*
 * Blinks a title by fading its group between 0.8 and 1 until StopWarning fades it out from
 * wherever it stands.
 */
#include "battle/hud/TitanAppearanceWarningGUI.h"

REGISTER_COMPONENT(TitanAppearanceWarningGUI);

constexpr float WARNING_AT_ITS_FAINTEST = 0.8f;

void TitanAppearanceWarningGUI::Created() {
    TitanWarningTitleCG = Get<Group>();
    TitanWarningTitleCG->alpha = 0;
}

void TitanAppearanceWarningGUI::PlayWarning() {
    // The blinking has no end of its own, so old fades must be dropped before a new one starts.
    Tween::DropAll(*TitanWarningTitleCG);
    TitanWarningTitleCG->alpha = WARNING_AT_ITS_FAINTEST;
    TitanWarningTitleCG->FadeTo(1, AnimTime).Ease(Ease::Linear).Loops(-1, Loop::BackAndForth);
}

void TitanAppearanceWarningGUI::StopWarning() {
    Tween::DropAll(*TitanWarningTitleCG);
    TitanWarningTitleCG->FadeTo(0, AnimTime).Ease(Ease::Linear);
}

/*
 * Shows and steps the count of wins in a row, and lets a typed number set the AI level. The field
 * and the switch share one path: both end in OnInputFieldChange, which stores the level and sets
 * the switch to match.
 */
#include "debug/cheats/CheatDialogController.h"
#include "debug/rules/CheatedProfile.h"
#include "engine/core/Text.h"
#include "engine/scene/Template.h"
#include "engine/ui/Button.h"
#include "engine/ui/InputField.h"
#include "foundation/PlayerSceneData.h"

REGISTER_COMPONENT(GameAICheatSlotController);

void GameAICheatSlotController::Created() {
    CheatPanel::Created();
    AddHeading("AI");
    WinCountTxt = AddRow("Win count", {Cheat("Less", "-", cheats::OnButtonReduceWinCount),
                                       Cheat("More", "+", cheats::OnButtonAddWinCount)});
    const Ref<Object> row = Instantiate(Template::Find("AILevelRow"), &object());
    // Inactive children are searched too, so the row may come with its field or switch hidden.
    AILevelInput = row->GetInChildren<InputField>(Inactive::Included);
    UseAILevelToggle = row->GetInChildren<Toggle>(Inactive::Included);
    AILevelInput->changed.Add(this, &GameAICheatSlotController::OnInputFieldChange);
    UseAILevelToggle->changed.Add(this, &GameAICheatSlotController::OnAILevelToggleChange);
}

void GameAICheatSlotController::Refresh() {
    WinCountTxt->SetText(std::to_string(cheats::File().continuouswincount()));
}

void GameAICheatSlotController::OnAILevelToggleChange(bool isOn) {
    if (isOn) OnInputFieldChange(AILevelInput->Text());
}

void GameAICheatSlotController::OnInputFieldChange(const std::string& text) {
    // An emptied field keeps the last level, so clearing it to type a new number logs no error.
    if (text.empty()) return;
    const std::optional<int> level = Text::ToInt(text);
    // "7" stores 7 and turns the switch on; "abc" stores 0, turns it off and logs the error.
    PLAYER_SCENE_DATA::AI_LEVEL_FROM_CHEAT = level.value_or(0);
    // Set quietly, since an announced change would lead back here through OnAILevelToggleChange.
    UseAILevelToggle->SetQuietly(level.has_value());
    if (!level) Log::Error("Ai level input parsing error: \"" + text + "\" is no whole number");
}

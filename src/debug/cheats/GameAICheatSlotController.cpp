#include "ai/AIManager.h"
#include "debug/cheats/CheatDialogController.h"
#include "engine/core/Text.h"
#include "engine/scene/Template.h"
#include "engine/ui/Button.h"
#include "engine/ui/InputField.h"
#include "foundation/PlayerSceneData.h"
#include "profile/PlayerData.h"

REGISTER_COMPONENT(GameAICheatSlotController);

static void OnButtonAddWinCount() {
    userdata::SavedPlayerData& file = *PlayerData::Instance->PlayerDataFile;
    file.set_continuouswincount(file.continuouswincount() + 1);
    PlayerData::Instance->SavePlayerData(false, true);
}

static void OnButtonReduceWinCount() {
    constexpr int LOW = AIManager::AI_WIN_CONTINUOUS_COUNT_DROP_LIMIT;
    constexpr int HIGH = AIManager::AI_WIN_CONTINUOUS_COUNT_DROP_LIMIT_2;
    userdata::SavedPlayerData& file = *PlayerData::Instance->PlayerDataFile;
    const int count = std::max(0, file.continuouswincount() - 1);
    file.set_continuouswincount(count);
    file.set_currentaidroplimit(count >= HIGH ? HIGH : count >= LOW ? LOW : 0);
    PlayerData::Instance->SavePlayerData(false, true);
}

void GameAICheatSlotController::Created() {
    CheatPanel::Created();
    AddHeading("AI");
    WinCountTxt =
        AddRow("Win count", {Cheat("Less", "-", OnButtonReduceWinCount), Cheat("More", "+", OnButtonAddWinCount)});
    const Ref<Object> row = Instantiate(Template::Find("AILevelRow"), &object());
    AILevelInput = row->GetInChildren<InputField>(Inactive::Included);
    UseAILevelToggle = row->GetInChildren<Toggle>(Inactive::Included);
    AILevelInput->changed.Add(this, &GameAICheatSlotController::OnInputFieldChange);
    UseAILevelToggle->changed.Add(this, &GameAICheatSlotController::OnAILevelToggleChange);
}

void GameAICheatSlotController::Refresh() {
    WinCountTxt->SetText(std::to_string(PlayerData::Instance->PlayerDataFile->continuouswincount()));
}

void GameAICheatSlotController::OnAILevelToggleChange(bool isOn) {
    if (isOn) OnInputFieldChange(AILevelInput->Text());
}

void GameAICheatSlotController::OnInputFieldChange(const std::string& text) {
    if (text.empty()) return;
    const std::optional<int> level = Text::ToInt(text);
    PLAYER_SCENE_DATA::AI_LEVEL_FROM_CHEAT = level.value_or(0);
    UseAILevelToggle->SetQuietly(level.has_value());
    if (!level) Log::Error("Ai level input parsing error: \"" + text + "\" is no whole number");
}

// The profile, laid open: three panels that show its numbers and change them.
#pragma once

#include "debug/DebugPanel.h"
#include "dialogs/IDialogGUIPanel.h"

class InputField;
class Toggle;

// Ties a panel's buttons to its numbers: an action made by Cheat changes the data and then calls
// Refresh, so a subclass only has to write its labels there.
class CheatPanel : public DebugPanel {
public:
    virtual void Refresh() = 0;

protected:
    // A button after which the panel is drawn anew.
    Action Cheat(const char* name, const char* caption, void (*change)()) {
        // The panel is tested after change() and not before, because the change itself may bring
        // about the panel's removal.
        return {name, caption, [self = Ref<CheatPanel>(this), change] {
                    change();
                    if (self) self->Refresh();
                }};
    }
};

// The labels are empty until Created has built the rows, so Refresh must come after it.
class GameCheatSlotController : public CheatPanel {
public:
    void Created() override;
    void Refresh() override;

private:
    Ref<Label> LevelTxt, LandTxt, RankTxt, RankLvlTxt, CoinTxt, GemTxt, TrophyExpTxt;
    Ref<Label> StarChestCountTxt, StarCountTxt, GoldenAvatarDayTxt;
};

class GameWinningChestCheatSlotController : public CheatPanel {
public:
    void Created() override;
    void Refresh() override;

private:
    Ref<Label> CycleIdTxt, MaxCountInCycleTxt, CurrentCountTxt, CountThisDayTxt, MaxCountPerDayTxt;
};

// Besides its buttons this panel takes typed input. Its two listeners look after the AI level and
// the switch, while Refresh writes the win count alone.
class GameAICheatSlotController : public CheatPanel {
public:
    void Created() override;
    void Refresh() override;

private:
    void OnAILevelToggleChange(bool isOn);
    void OnInputFieldChange(const std::string& text);

    Ref<Label> WinCountTxt;
    Ref<InputField> AILevelInput;
    Ref<Toggle> UseAILevelToggle;
};

class CheatDialogController : public IDialogGUIPanel {
public:
    void Describe(Fields& f) override;
    void PrepareShowDialog() override;
    void ShowDialog(const Callback& callback, bool isAnim) override;

private:
    Ref<GameCheatSlotController> GameCheatSlot;
    Ref<GameWinningChestCheatSlotController> GameCheatWinningChestSlot;
    Ref<GameAICheatSlotController> GameAICheatSlot;
};

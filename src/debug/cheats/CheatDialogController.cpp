/*
 * Keeps the cheat dialog's three panels in step with the profile and provides the button that
 * opens it. The panels are bound in Describe as needed fields, and the refreshes then use them
 * without a check.
 */
#include "debug/cheats/CheatDialogController.h"

#include "dialogs/DialogController.h"
#include "engine/ui/Pointer.h"

REGISTER_COMPONENT(CheatDialogController);

void CheatDialogController::Describe(Fields& f) {
    IDialogGUIPanel::Describe(f);
    f("GameCheatSlot", GameCheatSlot, Needed);
    f("GameCheatWinningChestSlot", GameCheatWinningChestSlot, Needed);
    f("GameAICheatSlot", GameAICheatSlot, Needed);
}

void CheatDialogController::PrepareShowDialog() {
    GameCheatSlot->Refresh();
    GameCheatWinningChestSlot->Refresh();
    GameAICheatSlot->Refresh();
}

void CheatDialogController::ShowDialog(const Callback& callback, bool isAnim) {
    IDialogGUIPanel::ShowDialog(callback, isAnim);
    GameCheatSlot->Refresh();
}

// The way in: three taps within one window of time.
class CheatButtonController : public Component, public PointerHandler {
public:
    void Describe(Fields& f) override { f("ClickResetTime", ClickResetTime); }
    bool Handles(PointerKind kind) const override { return kind == PointerKind::Click; }
    void OnPointer(PointerEvent&) override { OnPointerClick(); }

    // The windows follow one another whether or not anyone clicks. Two clicks at the end of one
    // window and a third in the next therefore leave the count at 1, and nothing opens.
    void Update(float dt) override {
        if (CurrentClickResetTime < ClickResetTime) {
            CurrentClickResetTime += dt;
            return;
        }
        CurrentClickCount = 0;
        CurrentClickResetTime = 0;
    }

private:
    void OnPointerClick() {
        DialogController& dialogs = *DialogController::Instance;
        // The count stays at 3 or more until the window ends, so a further click passes the first
        // test again; the second keeps an open dialog from being displayed twice.
        if (++CurrentClickCount >= 3 && !dialogs.CheckIDialogActive(DIALOG_MENU_GUI::CHEAT_DIALOG))
            dialogs.DisplayDiaLogByID(DIALOG_MENU_GUI::CHEAT_DIALOG, true);
    }

    float ClickResetTime = 500, CurrentClickResetTime = 0;
    int CurrentClickCount = 0;
};
REGISTER_COMPONENT(CheatButtonController);

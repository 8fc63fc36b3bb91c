// News of cards that everybody may play for some days. Closing it leads to the cards.
#include "dialogs/IDialogGUIPanel.h"
#include "menu/MenuGUIController.h"

namespace {

class RotationUnitDialogController : public IDialogGUIPanel {
    void HideDialog(const Callback& callback, bool isAnim) override {
        MenuGUI().SelectCardTab();
        IDialogGUIPanel::HideDialog(callback, isAnim);
    }
};

REGISTER_COMPONENT(RotationUnitDialogController);

}  // namespace

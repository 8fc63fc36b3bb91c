/*
 * Gives the menu's dialogs their default behaviour, which subclasses override where they need
 * more. Showing and hiding have no animation of their own here and answer the callback at once, so
 * whoever waits for it can go on. Closing goes through DialogController rather than switching the
 * object off directly.
 */
#include "dialogs/IDialogGUIPanel.h"

#include "dialogs/DialogController.h"
#include "dialogs/DialogQueueManagerController.h"
#include "foundation/Panels.h"

REGISTER_COMPONENT(IDialogGUIPanel);

void IDialogGUIPanel::Describe(Fields& f) {
    f("DialogID", DialogID, Needed);
    f("backdrop", backdrop);
    f("hidesPage", hidesPage);
    f("seconds", seconds);
    f("slides", slides);
    f("vanishes", vanishes);
    f("fillsScreen", fillsScreen);
    f("closesSilently", closesSilently);
    f("OriginPosition", OriginPosition);
    f.Operation("Close", [this] { DialogController::Instance->Dismiss(*this); });
}

void IDialogGUIPanel::Created() {
    VellGameObject::Created();
    CanvasGroupComponent = object().GetOrAdd<Group>();
}

void IDialogGUIPanel::ShowDialog(const Callback& callback, bool) {
    if (callback) callback();
}

void IDialogGUIPanel::HideDialog(const Callback& callback, bool) {
    // An override must run the callback in the end too, or the caller's next step does not happen.
    if (callback) callback();
}

void IDialogGUIPanel::SetActiveDialogGUI(bool isActive) {
    object().SetActive(isActive);
    // Only on the way in: a dialog that is switched off keeps its last height.
    if (isActive) SetLocalY(object(), OriginPosition.y);
    IsActive = isActive;
}

bool IDialogGUIPanel::MayOpen() const {
    using enum DialogQueueManagerController::Moment;
    const DialogQueueManagerController::Moment now = DialogQueueManagerController::Now();
    return now != Search && now != Loading;
}

void IDialogGUIPanel::OnTouchOutside() {
    DialogController::Instance->HideDialog({}, true);
}

void IDialogGUIPanel::HandleAndroidBackkey() {
    Log::Info("Handle android backkey touch");
}

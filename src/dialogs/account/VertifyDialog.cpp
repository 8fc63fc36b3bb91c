#include "dialogs/account/VertifyDialog.h"

REGISTER_COMPONENT(VertifyDialog);

void VertifyDialog::ShowRefreshDialog(const Callback& callback, bool isAnim) {
    if (!IsActive()) return ShowDialog(callback, isAnim);
    if (callback) callback();
}

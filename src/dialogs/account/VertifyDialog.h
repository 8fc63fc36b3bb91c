// Says that the connection is being checked.
#pragma once

#include "dialogs/FreeBaseDialog.h"

class VertifyDialog : public FreeBaseDialog {
public:
    void ShowRefreshDialog(const Callback& callback, bool isAnim);  // when it is shown already: only the callback
};

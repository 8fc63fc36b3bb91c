// This version of the game is too old. There is no way past it but to the store, and coming back ends the game.
#pragma once

#include "dialogs/system/SystemNotice.h"

class VersionUpdateDialog : public SystemNotice {
public:
    static inline Ref<VersionUpdateDialog> Instance;

    void Describe(Fields& f) override;
    void FocusChanged(bool focused) override;
    void Withdraw() override {}  // no way past it

    void Initialized();
    void ShowDialog();
    void HideDialog() { PopOut({0, 0.1f, Ease::InQuart}); }
    void OnUpdateBtnTouch();

private:
    bool IsOnRedirect = false;
};

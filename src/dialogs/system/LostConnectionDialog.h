// Stays while the device has no network. After a short outage the game goes on; after a long one, or a retry, it
// starts anew.
#pragma once

#include "dialogs/system/SystemNotice.h"
#include "engine/ui/Button.h"

class LostConnectionDialog : public SystemNotice {
public:
    static inline Ref<LostConnectionDialog> Instance;

    void Describe(Fields& f) override;
    void Update(float dt) override;
    void Cancel() override {}
    void Withdraw() override { HideDialog(); }

    void Initialized();
    void ShowDialog();
    void HideDialog();
    void OnRetryBtnTouch();
    bool isOpenning() const { return IsOpen(); }

private:
    void StopRetry();
    void OnNetworkBack(bool fromButton);

    Ref<Button> RetryButton;
    Ref<Object> RetryingPanel;
    float RetryTimeOut = 5, SplashBackTime = 60;
    float retryingTime = -1;  // that is left
    double offlineTime = 0;   // since when
};

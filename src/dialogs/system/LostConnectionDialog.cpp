/*
 * Watches the network while the notice is open. ShowDialog notes the time, and Update then checks
 * the connection each frame until it is back or the player has left the menu. A retry contacts
 * nothing by itself: it opens a span of RetryTimeOut seconds in which the network's return
 * restarts the game.
 */
#include "dialogs/system/LostConnectionDialog.h"

#include "app/loading/LoadingController.h"
#include "app/loading/LoadingFace.h"
#include "dialogs/DialogQueueManagerController.h"
#include "engine/core/Text.h"
#include "engine/core/World.h"
#include "foundation/LocalizeService.h"
#include "foundation/VellUtil.h"

REGISTER_COMPONENT(LostConnectionDialog);

static bool IsInMenu() {
    return DialogQueueManagerController::Now() == DialogQueueManagerController::Moment::Menu;
}

void LostConnectionDialog::Describe(Fields& f) {
    SystemNotice::Describe(f);
    f("RetryButton", RetryButton, Needed);
    f("RetryingPanel", RetryingPanel, Needed);
    f("RetryTimeOut", RetryTimeOut);
    f("SplashBackTime", SplashBackTime);
    f.Operation("OnRetryBtnTouch", [this] { OnRetryBtnTouch(); });
}

void LostConnectionDialog::Initialized() {
    Instance = this;
    object().SetActive(false);
}

void LostConnectionDialog::ShowDialog() {
    PopIn({0, 0.15f, Ease::OutBack});
    offlineTime = World::RealTime();
    TitleTxt->SetText(LocalizeService::Instance->GetText("connection_text_1"));
    DescTxt->SetText(LocalizeService::Instance->GetText("connection_text_2"));
    StopRetry();
}

void LostConnectionDialog::HideDialog() {
    StopRetry();
    PopOut({0, 0.15f, Ease::OutQuad});
}

void LostConnectionDialog::OnRetryBtnTouch() {
    if (!IsOpen()) return;
    retryingTime = RetryTimeOut;
    RetryButton->SetInteractable(false);
    StartDots(*BtnTxt, 0.75f);
    RetryingPanel->SetActive(true);
}

void LostConnectionDialog::StopRetry() {
    // A negative time means that no retry is running; Update tests for more than 0.
    retryingTime = -1;
    RetryButton->SetInteractable(true);
    StopDots(*BtnTxt);
    BtnTxt->SetText(Text::Upper(LocalizeService::Instance->GetText("retry")));
    RetryingPanel->SetActive(false);
}

void LostConnectionDialog::Update(float dt) {
    if (!IsOpen()) return;
    if (!IsInMenu()) return HideDialog();  // nothing else needs the network
    // Read before the countdown, so a network that returns in the retry's last frame still counts
    // as retried.
    const bool isRetrying = retryingTime > 0;
    if (VellUtil::CheckInternetConnection()) return OnNetworkBack(isRetrying);
    if (isRetrying && (retryingTime -= dt) <= 0) StopRetry();
}

void LostConnectionDialog::OnNetworkBack(bool fromButton) {
    // Hiding resets retryingTime to -1, which is why the caller passes fromButton instead of
    // having it read here.
    HideDialog();
    // With the default of 60, an outage from second 100 to 130 lets the game go on, while one that
    // lasts to 160 restarts it. After a retry the length does not matter.
    if (fromButton || World::RealTime() - offlineTime >= SplashBackTime) LoadingController::Instance->RestartGame();
}

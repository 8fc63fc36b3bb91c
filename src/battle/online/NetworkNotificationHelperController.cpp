/*
 * Averages the ping over windows of about a second and shows or hides a notice by the result.
 * Initialize must run first, as it creates the notice that Show switches on.
 */
#include "battle/online/NetworkNotificationHelperController.h"

#include "engine/scene/Template.h"

REGISTER_COMPONENT(NetworkNotificationHelperController);

constexpr float AVERAGE_PING_TIME = 1;

void NetworkNotificationHelperController::Describe(Fields& f) {
    f("notice", template_, Needed);
    f("LIMIT_TO_SHOW", LIMIT_TO_SHOW);
}

void NetworkNotificationHelperController::Initialize(Object& parent) {
    notice_ = Instantiate(template_, &parent);
    notice_->SetSiblingIndex(1);  // over the hand and the plates, under all that covers them
    Hide();
}

void NetworkNotificationHelperController::UpdateNetworkNotification(float dt, int ping) {
    ++TotalFrames_;
    TimePing_ += dt;
    TotalPingOnTime_ += ping;
    if (TimePing_ < AVERAGE_PING_TIME) return;
    // The mean is taken per call and in whole numbers: with a limit of 200, a total of 6029 over
    // 30 calls gives 200 and hides the notice, 6030 shows it.
    if (LIMIT_TO_SHOW > 0 && TotalPingOnTime_ / TotalFrames_ > LIMIT_TO_SHOW)
        Show();
    else
        Hide();
    TimePing_ = 0;
    TotalPingOnTime_ = TotalFrames_ = 0;
}

void NetworkNotificationHelperController::Show() {
    notice_->SetActive(true);
}

void NetworkNotificationHelperController::Hide() {
    if (notice_) notice_->SetActive(false);
}

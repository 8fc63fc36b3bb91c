// The sign of a bad connection, laid over the battle's interface while the ping of the last second was too high.
#pragma once

#include "foundation/VellGameObject.h"

class NetworkNotificationHelperController : public VellGameObject {
public:
    void Describe(Fields& f) override;
    void Initialize(Object& parent);
    void UpdateNetworkNotification(float dt, int ping);
    void Show();
    void Hide();

private:
    const Template* template_ = nullptr;
    Ref<Object> notice_;
    int LIMIT_TO_SHOW = 0;  // milliseconds; 0: never
    float TimePing_ = 0;
    int TotalFrames_ = 0;
    int64_t TotalPingOnTime_ = 0;
};

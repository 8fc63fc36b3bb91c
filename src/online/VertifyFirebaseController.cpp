#include "online/VertifyFirebaseController.h"

#include "foundation/GameSetting.h"
#include "online/RemoteConfigController.h"
#include "online/link/Link.h"

REGISTER_COMPONENT(VertifyFirebaseController);

void VertifyFirebaseController::StartVertify(std::function<void(bool)> completeCallback) {
    Callback_ = std::move(completeCallback);
    online::Link* const link = online::Link::Current;
    if (link == nullptr) return Judge(false);
    link->Get("/health", [this, check = ++check_](const online::HttpAnswer& answer) {
        if (check == check_) Judge(answer.Ok() && !answer.body.empty());
    });
}

void VertifyFirebaseController::Judge(bool hasAnswered) {
    const std::function<void(bool)> callback = std::exchange(Callback_, nullptr);
    const int newest = RemoteConfigController::GetNewestVersion();
    const bool isOld = GAME_SETTING::LASTEST_VERSION < newest;
    if (!hasAnswered) {
        Log::Warning("<>=### Lost Connection Dialog: ");
        ConnectionLost();
    } else if (isOld) {
        Log::Info("<>=### Remote Need upgrade: " + std::to_string(newest));
        UpdateNeeded();
    }
    if (callback) callback(hasAnswered && !isOld);
}

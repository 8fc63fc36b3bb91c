/*
 * Decides whether the game may go on: it asks the server for a sign of life, then compares this
 * game's version with the newest one in the remote settings and with the version of the profile's
 * file.
 */
#include "online/VertifyFirebaseController.h"

#include "foundation/GameSetting.h"
#include "online/RemoteConfigController.h"
#include "online/ServerConnection.h"
#include "online/link/Link.h"
#include "profile/PlayerData.h"
#include "profile/ProfileRepair.h"

REGISTER_COMPONENT(VertifyFirebaseController);

void VertifyFirebaseController::StartVertify(std::function<void(bool)> completeCallback) {
    Callback_ = std::move(completeCallback);
    online::Link* const link = online::Link::Current;
    const bool isNeeded = !ServerConnection::IsAlone();
    if (link == nullptr) return Judge(!isNeeded);
    // A new start raises check_, so an answer that belongs to check 3 is dropped once check 4
    // runs.
    link->Get("/health", [this, isNeeded, check = ++check_](const online::HttpAnswer& answer) {
        if (check == check_) Judge(!isNeeded || (answer.Ok() && !answer.body.empty()));
    });
}

void VertifyFirebaseController::Judge(bool hasAnswered) {
    // Emptied before anyone is told, so that a callback may itself start the next check.
    const std::function<void(bool)> callback = std::exchange(Callback_, nullptr);
    const int newest = RemoteConfigController::GetNewestVersion();
    const bool hasNewerProfile = PlayerData::Instance && IsOfLaterVersion(PlayerData::Instance->PlayerStuffDataFile);
    const bool isOld = GAME_SETTING::LASTEST_VERSION < newest || hasNewerProfile;
    if (!hasAnswered && !hasNewerProfile) {
        Log::Warning("<>=### Lost Connection Dialog: ");
    } else if (isOld) {
        Log::Info("<>=### Remote Need upgrade: " + std::to_string(newest));
        UpdateNeeded();
    }
    if (callback) callback(hasAnswered && !isOld);
}

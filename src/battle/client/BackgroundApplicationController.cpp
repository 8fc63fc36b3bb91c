/*
 * Returns to the menu when the app comes back after too long in the background. Update keeps the
 * time of the latest foreground frame, and the resume measures from it against the limit that
 * Start has read. Start also switches the object off for replays and lessons.
 */
#include "battle/client/BackgroundApplicationController.h"

#include "battle/client/GameManagerController.h"
#include "engine/core/Device.h"
#include "engine/core/Text.h"
#include "online/RemoteConfigController.h"

REGISTER_COMPONENT(BackgroundApplicationController);

void BackgroundApplicationController::Start() {
    object().SetActive(!Game().Setup.IsReplay() && !Game().Setup.IsLesson());
    STAY_BATTLE_DURATION = RemoteConfigController::GetPhotonSettingMaxTimeSleepInterrupt();
    BackgroundDateTime = Device::Get().SecondsSinceBoot();
}

// A machine that has slept says so only afterwards.
void BackgroundApplicationController::Update(float) {
    if (!IsOnBackground) BackgroundDateTime = Device::Get().SecondsSinceBoot();
}

void BackgroundApplicationController::OnApplicationBackground(bool isGotoBackground) {
    if (!GameManagerController::Instance->NetworkServer_GC) return;  // the scene has not had its first frame
    if (isGotoBackground)
        Log::Info(std::string("BackgroundApplicationController IsOnBackground: ") +
                  (IsOnBackground ? "True" : "False"));
    const double now = Device::Get().SecondsSinceBoot();
    // The exchange yields the former state. The first notice of going away therefore ends here and
    // keeps the last frame's time; a resume passes only if the app was away.
    if (!std::exchange(IsOnBackground, isGotoBackground)) return;
    if (isGotoBackground) {
        BackgroundDateTime = now;
        return;
    }
    const float seconds = float(now - BackgroundDateTime);
    Log::Info("<>==### ON RESUME: " + Text::Of(seconds) + " " + Text::Of(STAY_BATTLE_DURATION));
    if (seconds >= STAY_BATTLE_DURATION) Game().Exit.ReturnToMenuFromGoToBackgroundState();
}

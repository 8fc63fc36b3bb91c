/*
 * Scores the device by cores and memory, logs the scores and turns their average into the player's
 * graphics setting. A stored flag divides StartCheckingDeviceRating: the logging before it happens
 * on each call, the events and the choice after it only until the flag is set.
 */
#include "app/device/CheckQuality.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Device.h"
#include "engine/core/Settings.h"
#include "engine/core/Text.h"
#include "foundation/StoredSettings.h"
#include "online/AnalyticGoogleController.h"
#include "profile/PlayerData.h"

REGISTER_COMPONENT(CheckQuality);

// A point for every doubling: two cores and two gigabytes make 3. Graphics are taken to match the two.
DeviceRating DeviceRating::OfThisDevice() {
    // Half a unit is the least that counts and gives 1, the bottom of the range; eight units give
    // 5, the top. Six gigabytes make about 4.6.
    const auto score = [](float amount) { return std::clamp(2 + std::log2(std::max(amount, 0.5f)), 1.0f, 5.0f); };
    const float chip = score(float(Device::Get().Cores())), memory = score(float(Device::Get().Megabytes()) / 1024);
    const float both = (chip + memory) / 2;
    return {both, chip, memory, both, chip, both};
}

void CheckQuality::Created() {
    // A newcomer takes over, and the whole object of the earlier instance goes.
    if (Instance) Instance->object().Destroy();
    Instance = this;
}

void CheckQuality::StartCheckingDeviceRating(const DeviceRating& rating) {
    constexpr float LOW_END = 3.1f;
    const struct {
        const char *line, *event;
        float value;
    } scores[] = {
        {"Average score: ", "DeviceAverageScore", rating.average},
        {"Chip score: ", "DeviceChipScore", rating.chip},
        {"Memory score: ", "DeviceMemoryScore", rating.memory},
        {"GFX score: ", "DeviceGFXScore", rating.gfx},
        {"Scan Chip score: ", "DeviceScanChipScore", rating.scanChip},
        {"Scan GFX score: ", "DeviceScanGFXScore", rating.scanGfx},
    };
    for (const auto& score : scores) Log::Info(score.line + Text::Of(score.value));
    if (Settings::Int(PLAYER_PREF::LogEventScore) == 1) return;

    for (const auto& score : scores) AnalyticGoogleController::LogEvent(score.event, "score", double(score.value));
    Settings::Set(PLAYER_PREF::LogEventScore, 1);
    Settings::Save();
    // Two cores with two gigabytes average 3 and count as low; four cores with the same memory
    // average 3.5 and do not.
    isLowEndDevice_ = rating.average <= LOW_END;
    Log::Info(isLowEndDevice_ ? "LowQuality" : "NormalQuality");
    PlayerData::Instance->SetHighQuality(!isLowEndDevice_);
    PlayerData::Instance->SavePlayerData();
}

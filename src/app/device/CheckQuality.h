// Chooses between rich and light graphics, once for an installation. From then on the player's setting holds.
#pragma once

#include "engine/core/Object.h"

// Each from 1 to 5.
struct DeviceRating {
    float average, chip, memory, gfx, scanChip, scanGfx;

    static DeviceRating OfThisDevice();
};

class CheckQuality : public Component {
public:
    static inline Ref<CheckQuality> Instance;

    void Created() override;

    void StartCheckingDeviceRating(const DeviceRating& rating = DeviceRating::OfThisDevice());
    bool IsLowEndDevice() const { return isLowEndDevice_; }

private:
    bool isLowEndDevice_ = false;
};

/*
 * Holds the backend in use, which is never null, and gives the default one its boot time and boot
 * number from HandClock.
 */
#include "engine/core/Device.h"

#include "engine/core/HandClock.h"
#include "engine/core/World.h"

namespace {
Device::Backend defaults;
// Not owned: a backend must outlive its use here.
Device::Backend* current = &defaults;
}  // namespace

Device::Backend& Device::Get() {
    return *current;
}

void Device::Set(Backend* backend) {
    current = backend ? backend : &defaults;
}

double Device::Backend::SecondsSinceBoot() {
    return double(World::Now() - HandClock::SetBy());
}

std::string Device::Backend::BootId() {
    return std::to_string(HandClock::Boots());
}

#include "engine/core/Device.h"

namespace {
Device::Backend defaults;
Device::Backend* current = &defaults;
}  // namespace

Device::Backend& Device::Get() {
    return *current;
}

void Device::Set(Backend* backend) {
    current = backend ? backend : &defaults;
}

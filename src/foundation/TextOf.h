#pragma once

#include "foundation/LocalizeService.h"

// What the player reads for this key.
inline const std::string& TextOf(std::string_view key) {
    return LocalizeService::Instance->GetText(key);
}

// The tables name their wares in English; these say it in the player's language.
#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace DesignHelper {

// In any case of letters. A name that they do not know stays as it is.
std::string GetLocalizeText(std::string_view text);  // whatever an offer may hold
std::string LocalizeGemPackName(std::string_view name);
std::string LocalizeChestName(std::string_view name);

// Letter for letter.
std::optional<std::string> LocalizeCoinPackName(std::string_view name);
std::optional<std::string> LocalizeStickerName(std::string_view name);

}  // namespace DesignHelper

// Which pile shows a pack. Empty: none is known.
#pragma once

#include <string_view>

namespace WarePictures {
std::string_view OfGems(std::string_view engName);
std::string_view OfCoins(int realShopId);        // the pack's id in the table iap
std::string_view OfGift(std::string_view name);  // of a daily deal, in any case of letters
}  // namespace WarePictures

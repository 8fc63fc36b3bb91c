// Which pile shows a pack. Empty: none is known.
#pragma once

#include <string>
#include <string_view>

namespace WarePictures {
std::string_view OfGems(std::string_view engName);
std::string_view OfCoins(int realShopId);        // the pack's id in the table iap
std::string_view OfGift(std::string_view name);  // of a daily deal, in any case of letters
std::string CloseUp(std::string_view picture);   // of a pile or a chest: stays sharp when it fills a dialog
}  // namespace WarePictures

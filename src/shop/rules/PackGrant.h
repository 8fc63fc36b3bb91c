// What a land pack or a level pack promises, and brings when the store delivers it: wherever the player is, and also
// after the offer has ended.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "menu/rules/ChestOpening.h"

// All of it is the player's already; the menu only shows it.
struct BoughtPack {
    userdata::SHOP_ITEM_ID kind{};  // PROMOTION_LAND_PACK or PROMOTION_LEVEL_PACK
    std::string productId;
    int coins = 0, gems = 0;  // the bonuses beside the chest
    int chestTypeId = 0;
    std::vector<ChestOpening::Reward> chest;
};

namespace PackGrant {

bool IsOwned(std::string_view productId);  // a pack is sold once

// What the player is promised who orders it now. None: no pack has this id.
std::optional<userdata::OrderTerms> TermsOf(std::string_view productId, Random& chance);
// Pays the bonuses, opens the chest, marks the pack as owned and ends its offer, all in one forced save.
BoughtPack Grant(std::string_view productId, const userdata::OrderTerms& terms, Random& chance);

}  // namespace PackGrant

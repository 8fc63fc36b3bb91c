// What is promised to who pays money. The terms are written down when the store asks him, and the order carries them:
// the goods are granted from there, whatever the tables and the offers have become meanwhile.
#pragma once

#include <optional>
#include <string_view>

#include "save/userdata.pb.h"
#include "shop/rules/StorePurchaseService.h"

namespace OrderTerms {

// As of now. None: nobody sells this.
std::optional<userdata::OrderTerms> Of(std::string_view productId);
userdata::OrderTerms Of(const userdata::GemPromotionItemData& offer);

// An order of an earlier version does not carry them, and gets those of now.
std::optional<userdata::OrderTerms> In(const StoreOrder& order);

}  // namespace OrderTerms

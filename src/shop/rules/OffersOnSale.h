// What the profile has on sale now, for the shop page to show. It only reads: the offers' own rules start and end them.
#pragma once

#include <optional>

#include "shop/rules/ShopItems.h"

namespace OffersOnSale {

std::optional<AvatarShopItem> GoldenAvatar();
// An offer that isShown already stays until its rules take it back, whatever the time.
const userdata::PromotionLandPackShopItem* LandPack(bool isShown);
const userdata::PromotionLevelPackShopItem* LevelPack(bool isShown);

}  // namespace OffersOnSale

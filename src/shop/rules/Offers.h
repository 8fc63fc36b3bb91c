// What the timed offers may offer this player. When they come and go is the business of shop/rules.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "design/Chests.h"
#include "shop/rules/ShopItems.h"

namespace DesignHelper {

// Daily deals: the candidates for the gift and for the chest, and one deal for each slot of card pieces.
using DailyDeals = std::vector<userdata::DailyDealShopItem>;
DailyDeals GetDesignAllAvailableDailyDealFreeOfferItems(int userLevel);
DailyDeals GetDesignAllAvailableDailyDealChestOfferItems(std::string_view currentTreasure, MINI_MAP currentMapId,
                                                         Random& chance);
DailyDeals GetDesignAllAvailableDailyDealCardPieceItems(Random& chance);
ChestDesignInfo GetDesignDailyDealChestOfferRewardItem(Random& chance);  // rolls the chest of the player's saved deal
int GetDesignDailyDealChestID(std::string_view chestName);               // in gacha_chest; 0: unknown

// Packs, not yet started (CurrentState -1). A level pack comes with its chest rolled, a land pack without.
std::vector<userdata::PromotionLandPackShopItem> GetDesignAllAvailablePromotionLandPackItems(int currentLandId);
std::vector<userdata::PromotionLevelPackShopItem> GetDesignAllAvailablePromotionLevelPackItems(int currentLevel,
                                                                                               int currentLandId,
                                                                                               Random& chance);
// A pack's chest, each part bound to another card of the player's land.
ChestDesignInfo GetDesignPromotionLandPackRewardItem(std::string_view treasureId, int currentLandId, Random& chance);
inline ChestDesignInfo GetDesignPromotionLevelPackRewardItem(std::string_view treasureId, int currentLandId,
                                                             Random& chance) {
    return GetDesignPromotionLandPackRewardItem(treasureId, currentLandId, chance);
}
// Product ids in the store. The names are crossed: the first gives the land packs', the second the level packs'.
std::vector<std::string> GetDesignLevelPackiAPStoreIDs();
std::vector<std::string> GetDesignLandPackiAPStoreIDs();

// The first coin promotion that fits the player. The current one may come again waitingMinutes after it has ended.
struct NextCoinPromotion {
    int id = -1;            // -1: none fits
    int promotionRate = 0;  // percent
};
NextCoinPromotion GetNextCoinPromotionShopId(int currentId, int now, int waitingMinutes, Random& chance);
CoinPromotionShopItem GetDesignCoinPromotionInfo(int currentId, int currentSaleOffRate);  // empty: no such offer
std::string SaleTextOf(std::string_view percent);  // "-30%", as the language is read

// Gem promotions form a chain, which forks by whether the last one was bought.
int GetDesignMinLevelBeginGemPromotion();
struct GemPromotionCycleInfo {
    int gemid = -1;  // below 0: this link has no offer
    int waitingdays = 1;
};
GemPromotionCycleInfo GetDesignGemPromotionCycleInfo(int cycleid);
// A step below 0 begins at cycleId; any other goes on from there, as after a purchase if state is 1.
userdata::GemPromotionItemData GetDesignNextGemPromotionItem(int cycleId, int step, int state);
InAppPurchaseShopItem GetDesignGemPromotionIAPItem(const userdata::GemPromotionItemData& promotionItem);  // or empty

int GetDesignTimeAutoScrollNextItem();  // seconds for which the menu shows one offer's button

}  // namespace DesignHelper

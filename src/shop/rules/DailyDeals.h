// The shop's deals of one day: a gift, a chest, and pieces of one card of each rarity. They stand in the profile, each
// kind in its own place. Screens keep copies, and a copy counts for as long as the profile holds the same offer.
#pragma once

#include <vector>

#include "design/Chests.h"
#include "save/userdata.pb.h"

namespace DailyDeals {

using Deal = userdata::DailyDealShopItem;

// DAILY_DEAL_NONE: there is nothing to offer.
Deal GetNewDailyDealFreeOfferItem(Random& chance);
Deal GetNewDailyDealOfferChestItem(Random& chance);  // never the chest that is on offer now
std::vector<Deal> GetNewDailyDealCardPieceItems(Random& chance);

void BeginDay(Random& chance);  // new deals until the next midnight, in one save
int SecondsLeft();

std::vector<Deal> OnOffer();  // in the order of the page, bought ones too
int PlaceOf(const Deal& deal);
bool IsFree(const Deal& deal);
bool IsLocked(const Deal& deal);  // by the player's level
bool IsBought(const Deal& deal);

// What today's chest holds if it is bought now. Its look is noted in the deal.
RewardItems RollChest(Deal& deal, Random& chance);

// Only Done has changed the profile. Gone: bought already, locked, or replaced by a new day's deal.
enum class Outcome { Done, TooDear, Gone };
Outcome Buy(const Deal& deal);       // the gift or card pieces: pays, grants and saves
Outcome BuyChest(const Deal& deal);  // only pays and marks it: opening the chest, in the same frame, saves

}  // namespace DailyDeals

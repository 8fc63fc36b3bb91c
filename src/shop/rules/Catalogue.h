// The shop's wares, in the order in which it shows them. Read afresh at every call.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "design/WareNames.h"
#include "engine/core/Random.h"
#include "shop/rules/ShopItems.h"

namespace DesignHelper {

std::vector<InAppPurchaseShopItem> GetDesignAllIAP();
std::vector<TradingShopItem> GetDesignAllShopCoinItems();  // the first two are the daily gifts, at price 0
std::vector<TradingShopItem> GetDesignAllShopTalentStoneItems();
std::vector<RoyalChestShopItem> GetDesignAllShopRoyalChestItems(Random& chance);  // for the player's land
std::vector<StickerShopItem> GetDesignAllShopStickerItems();
std::vector<MapShopItem> GetDesignAllMapItems();

std::vector<AvatarShopItem> GetDesignAllShopAvatarSkinItem();
CharacterSoldierKind ConvertSoldierKindFromIAPDesign(userdata::SHOP_ITEM_ID shopItemID);  // the empty card: no skin
AvatarShopItem GetDesignShopGoldenAvatarSkinItem();  // of the player's golden card of the day
// For nothing: that of a first card, if the draw finds one that the player lacks. Else a record with only the last
// skin's card, which is what every new player gets.
AvatarShopItem GetDesignShopGoldenAvatarSkinItemForTutorial(Random& chance);

std::vector<TomeBookShopItem> GetDesignAllShopXpItems();
std::vector<TomeBookShopItem> GetDesignAllShopTrophyItems();
TomeBookShopItem GetDesignShopXpItem(XP_TOME_BOOK id);
TomeBookShopItem GetDesignShopTrophyItem(TROPHY_TOME_BOOK id);
std::vector<TreasureTomeBookShopItem> GetDesignAllShopTreasureBookItems();

// By product id in the store. The packs' ids stand in Offers.h.
std::vector<std::string> GetDesignAllIAPStoreIDs();
int GetDesignGemByIapID(std::string_view iapID);            // 0: unknown
float GetFullPriceOfGems(int gems);                         // at which they are always on sale; 0: not so many
std::string GetDesignPriceByIapID(std::string_view iapID);  // "2.99" or "2,99"; empty: unknown

// The coins or gems of a ware whose `id` is written as text.
struct CurrencyGift {
    int value = 0;
    std::string_view realName;
    userdata::DAILY_DEAL_ITEM_TYPE type{};
};
std::optional<CurrencyGift> GetDesignIapCoinGemValueFromId(std::string_view id);
int GetDesignIapCoinsValueFromName(std::string_view iapName);  // 0: no coin pack

}  // namespace DesignHelper

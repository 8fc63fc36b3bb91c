// What the shop's slots and dialogs hand to each other: plain values, of which each keeps its own copy.
// Name is what the player reads, EngName the table's word, by which pictures are chosen. A whole Price is in gems; a
// float one is the designed price in dollars, shown when the store names none.
#pragma once

#include <string>
#include <vector>

#include "foundation/CharacterSoldierKind.h"
#include "save/userdata.pb.h"

// A gem pack, or the gem promotion's offer.
struct InAppPurchaseShopItem {
    userdata::SHOP_ITEM_ID ShopItemID{};
    std::string IDInStore;
    std::string Name;
    float Price = 0;
    int Value = 0;          // gems
    float SalePercent = 0;  // a first purchase: the factor of its gems; a sale: the percent taken off
    float ValueOld = 0;     // a first purchase: the gems without the factor; a sale: the price less the percent
    std::string EngName;
};

// Coins or talent stones, never both.
struct TradingShopItem {
    userdata::SHOP_ITEM_ID ShopItemID{};
    std::string Name;
    int Price = 0;
    int CoinValue = 0;
    int TalentStoneValue = 0;
};

struct CoinPromotionShopItem {
    userdata::SHOP_ITEM_ID ShopItemID{};
    std::string Name;
    std::string EngName;
    int Price = 0;
    int CoinValue = 0;
    int RealShopId = 0;  // the pack's `id` in the table iap
    std::string SaleText;
    int PriceOld = 0;
};

struct RoyalChestShopItem {
    userdata::SHOP_ITEM_ID ShopItemID{};
    std::string Name;
    std::string EngName;
    int Price = 0;
    int CoinValue = 0;  // not filled: the coins are among the rewards
    int ChestTypeId = 0;
    std::vector<userdata::RewardItem> RewardItems;  // rolled with the record, without cards
};

struct StickerShopItem {
    userdata::SHOP_ITEM_ID ShopItemID{};
    STICKER_SET StickerSetID{};
    std::string Name;
    std::string IDInStore;
    float Price = 0;
};

// A golden skin. GOLDEN_CARD_NONE, with the empty card: none is on offer.
struct AvatarShopItem {
    userdata::SHOP_ITEM_ID ShopItemID{};
    CharacterSoldierKind Kind;
    std::string Name;
    int Price = 0;
    std::string Value;
};

struct TomeBookShopItem {
    userdata::SHOP_ITEM_ID ShopItemID{};
    std::string Name;
    int Price = 0;
    int Value = 0;
};

// A chest of tome books.
struct TreasureTomeBookShopItem {
    userdata::SHOP_ITEM_ID ShopItemID{};
    bool IsXp = false;
    std::string Name;
    int Price = 0;
    std::string Value;
};

struct MapShopItem {
    userdata::SHOP_ITEM_ID ShopItemID{};
    MINI_MAP ID{};
    std::string Name;
    int GemCost = 0;
};

// A single card for sale. The daily deals themselves travel as userdata::DailyDealShopItem.
struct DailyDealCardShopItem {
    userdata::SHOP_ITEM_ID ShopItemID{};
    CharacterSoldierKind Kind;
    std::string Name;
    int Price = 0;
    std::string Value;
};

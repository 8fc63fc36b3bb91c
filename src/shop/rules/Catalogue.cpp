/*
 * Turns rows of the design table into the item records that the shop shows, and answers lookups by
 * store id, row id, name or gem count. A list over neighbouring rows goes through one template
 * that walks from a first to a last row and numbers the items alongside, so the order of rows and
 * the order of item ids must agree. Golden skins also need a card, which a table in the same order
 * supplies. Nothing is cached: each list is built anew and belongs to the caller, and royal chests
 * roll their contents in the process.
 */
#include "shop/rules/Catalogue.h"

#include <algorithm>
#include <cmath>
#include <locale>

#include "design/Chests.h"
#include "design/Lookup.h"
#include "design/ShopTables.h"
#include "engine/core/Text.h"
#include "profile/PlayerData.h"
#include "save/StoredCard.h"

using design::iap;
using userdata::SHOP_ITEM_ID;
using Position = design::IAP_DESIGN_INDEX_ID;

namespace {

using enum SOLDIER_RACE;
using enum SOLDIER_CLASS;

// In the order of their rows and of their item ids.
constexpr CharacterSoldierKind GOLDEN_SKINS[] = {
    {Human, Swordman}, {Orc, Axe},         {Human, Cavalry},  {Human, Giant},   {Elf, Huntress},
    {Human, Lancer},   {Human, Gladiator}, {Undead, BombBat}, {Human, Gunner},  {Elf, Druid},
    {Orc, Rider},      {Undead, Skeleton}, {Orc, Horde},      {Human, Balloon}, {Human, Priest},
    {Orc, WingsRider}, {Undead, Fletcher}, {Orc, Shaman},     {Elf, Grove},     {Undead, Necromancer},
    {Orc, Spearman},   {Undead, Dragon},   {Elf, Treant},     {Elf, Angel},     {Elf, Centaurus},
    {Orc, Beast},      {Undead, BombShip},
};
// Makes a new skin row without a card, or a card without a row, fail to compile. It compares only
// the counts, so a card put in the wrong place still passes and would shift skins onto other
// soldiers.
static_assert(std::size(GOLDEN_SKINS) == Position::GOLDEN_BOOM_SHIP_AVATAR - Position::GOLDEN_SWORDMAN_AVATAR + 1);

// The position is a row index, not a shop item id. Callers pass Position constants or rows between
// two of them. The reference points into the table, so the callers copy what their items must
// keep.
const iap& Ware(int position) {
    return design::Rows<iap>()[position];
}

// A tie goes to the even number.
int GemPrice(const iap& ware) {
    // In the default rounding mode 2.5 gives 2 and 3.5 gives 4. A plain cast would cut 4.99 down
    // to 4, where this gives 5.
    return static_cast<int>(std::lrint(ware.price));
}

// Neighbouring rows, whose item ids follow each other too.
template <class Make>
auto Family(int first, int last, SHOP_ITEM_ID firstId, Make make) {
    // The element type is whatever the maker returns. The call inside decltype is never run.
    std::vector<decltype(make(firstId, iap{}))> items;
    // The last row is included. The id moves in step with the row: the third row, at first + 2,
    // gets firstId + 2. A row inserted in the middle therefore needs an item id inserted at the
    // same place.
    for (int position = first; position <= last; ++position)
        items.push_back(make(SHOP_ITEM_ID(firstId + position - first), Ware(position)));
    return items;
}

// The maker for both kinds of tome, which differ only in the rows and ids handed to Family.
TomeBookShopItem Book(SHOP_ITEM_ID id, const iap& ware) {
    return {id, std::string(ware.name), GemPrice(ware), ware.value};
}

// Searches a freshly built list, so the match can be moved out of it instead of copied. A card
// without a golden skin gives nullopt, which both callers replace with a record of their own.
std::optional<AvatarShopItem> GoldenSkinOf(const CharacterSoldierKind& card) {
    for (AvatarShopItem& skin : DesignHelper::GetDesignAllShopAvatarSkinItem())
        if (skin.Kind.IsSameCard(card)) return std::move(skin);
    return std::nullopt;
}

// The empty card is never owned: drawing an empty slot ends the search.
CharacterSoldierKind DrawCardWithoutGoldenSkin(Random& chance) {
    constexpr CharacterSoldierKind FIRST_DECK[] = {
        {Human, Swordman}, {Elf, Huntress}, {Human, Cavalry}, {Human, Giant}, {}, {}};
    // Bounds the search, since a draw that hits the Giant or an owned skin is simply repeated and
    // still uses up one try.
    constexpr int MOST_DRAWS = 51;
    for (int draw = 0; draw < MOST_DRAWS; ++draw) {
        // The upper bound of Int is exclusive, so the index runs from 0 to 5. Two of these six
        // slots are the empty card.
        const CharacterSoldierKind& card = FIRST_DECK[chance.Int(0, std::size(FIRST_DECK))];
        if (card.SoldierClass == Giant) continue;
        if (!PlayerData::Instance->IsUnlockGoldenSkin(card.SoldierRace, card.SoldierClass)) return card;
    }
    // Reached only when no draw hit an empty slot or a missing skin. The caller gets the same
    // empty card as from an empty slot.
    return {};
}

// The empty locale name asks for the user's own settings, not for the program's current global
// locale. The constructor throws runtime_error when that locale can't be built, and the price is
// then written with a point.
char DecimalPointOfDevice() {
    try {
        return std::use_facet<std::numpunct<char>>(std::locale("")).decimal_point();
    } catch (const std::runtime_error&) {
        return '.';  // the device names a locale that it does not have
    }
}

}  // namespace

namespace DesignHelper {

// The price stays as the table has it, with its fraction, because it is not an amount of gems. The
// untranslated name travels along with the translated one.
std::vector<InAppPurchaseShopItem> GetDesignAllIAP() {
    return Family(Position::HANDFUL_OF_GEMS, Position::MEGA_CHEST_OF_GEMS, userdata::HANDFUL_OF_GEMS,
                  [](SHOP_ITEM_ID id, const iap& ware) {
                      return InAppPurchaseShopItem{.ShopItemID = id,
                                                   .IDInStore = std::string(ware.id_store),
                                                   .Name = LocalizeGemPackName(ware.name),
                                                   .Price = ware.price,
                                                   .Value = ware.value,
                                                   .EngName = std::string(ware.name)};
                  });
}

std::vector<TradingShopItem> GetDesignAllShopCoinItems() {
    return Family(
        Position::HANDFUL_OF_COINS, Position::MEGA_CHEST_OF_COINS, userdata::HANDFUL_OF_COINS,
        [](SHOP_ITEM_ID id, const iap& ware) {
            // The last two numbers are coins, then talent stones. Here the stones are 0, and the
            // stone packs fill the same two fields the other way round. A pack without a
            // translation gets an empty name.
            return TradingShopItem{id, LocalizeCoinPackName(ware.name).value_or(""), GemPrice(ware), ware.value, 0};
        });
}

std::vector<TradingShopItem> GetDesignAllShopTalentStoneItems() {
    return Family(Position::HANDFUL_OF_TALENT_STONES, Position::MEGA_CHEST_OF_TALENT_STONES,
                  userdata::HANDFUL_OF_TALENT_STONES, [](SHOP_ITEM_ID id, const iap& ware) {
                      return TradingShopItem{id, std::string(ware.name), GemPrice(ware), 0, ware.value};
                  });
}

// The contents are rolled from the given chance at every call, so two calls can give different
// rewards for the same chest. A caller that has shown a list must grant from that list and not ask
// again.
std::vector<RoyalChestShopItem> GetDesignAllShopRoyalChestItems(Random& chance) {
    const int land = static_cast<int>(PlayerData::Instance->GetCurrentMap());
    std::vector<RoyalChestShopItem> items;
    for (const int position : Position::ROYAL_CHESTS) {
        const iap& ware = Ware(position);
        ChestDesignInfo chest = GetDesignChestInfo(ConvertChestNameToId(ware.name), land, chance);
        // These chests all carry the same ShopItemID, so only ChestTypeId can tell one from
        // another.
        items.push_back({.ShopItemID = userdata::ROYAL_CHEST,
                         .Name = GetRewardChestNameFromID(chest._chest_type_id),
                         .EngName = std::string(GetRewardUnlocalizeChestNameFromID(chest._chest_type_id)),
                         .Price = GemPrice(ware),
                         .ChestTypeId = chest._chest_type_id,
                         .RewardItems = std::move(chest._reward_item_list)});
    }
    return items;
}

std::vector<StickerShopItem> GetDesignAllShopStickerItems() {
    // Row, item id and set are paired by hand here, so these rows need not be neighbours as they
    // must be for Family.
    const auto item = [](int position, SHOP_ITEM_ID id, STICKER_SET set) {
        const iap& ware = Ware(position);
        return StickerShopItem{id, set, LocalizeStickerName(ware.name).value_or(""), std::string(ware.id_store),
                               ware.price};
    };
    return {item(Position::AXE_STICKER, userdata::STICKER_SET_AXE, STICKER_SET::StickerAxe),
            item(Position::QUEEN_STICKER, userdata::STICKER_SET_QUEEN, STICKER_SET::StickerQueen),
            item(Position::TREANT_STICKER, userdata::STICKER_SET_TREANT, STICKER_SET::StickerTreant)};
}

std::vector<MapShopItem> GetDesignAllMapItems() {
    const auto item = [](int position, SHOP_ITEM_ID id, MINI_MAP land) {
        return MapShopItem{id, land, std::string(Ware(position).name), GemPrice(Ware(position))};
    };
    return {item(Position::FROZEN_ISLAND, userdata::MAP_FROZEN_LAND, MINI_MAP::ICE),
            item(Position::OUTPOST, userdata::MAP_OUTPOST, MINI_MAP::MARSH),
            item(Position::FIRELAND, userdata::MAP_FIRELAND, MINI_MAP::VOLCANO)};
}

std::vector<AvatarShopItem> GetDesignAllShopAvatarSkinItem() {
    return Family(Position::GOLDEN_SWORDMAN_AVATAR, Position::GOLDEN_BOOM_SHIP_AVATAR,
                  userdata::GOLDEN_SWORDMAN_AVATAR_SKIN, [](SHOP_ITEM_ID id, const iap& ware) {
                      // The card is looked up by item id, which ties this list to the order of
                      // GOLDEN_SKINS.
                      return AvatarShopItem{id, ConvertSoldierKindFromIAPDesign(id), std::string(ware.name),
                                            GemPrice(ware), std::to_string(ware.value)};
                  });
}

// The distance from the first skin's id is the index into the card table: the first id + 2 gives
// 2, the Human Cavalry. Ids before the first skin or past the last one give the empty card.
CharacterSoldierKind ConvertSoldierKindFromIAPDesign(SHOP_ITEM_ID shopItemID) {
    const int skin = shopItemID - userdata::GOLDEN_SWORDMAN_AVATAR_SKIN;
    return skin >= 0 && skin < std::ssize(GOLDEN_SKINS) ? GOLDEN_SKINS[skin] : CharacterSoldierKind{};
}

AvatarShopItem GetDesignShopGoldenAvatarSkinItem() {
    const userdata::SavedPlayerData& player = *PlayerData::Instance->PlayerDataFile;
    const int day = player.shopcardgoldencurrentdaycount();
    AvatarShopItem none;
    none.ShopItemID = userdata::GOLDEN_CARD_NONE;
    // The day is an index into the saved cards, so with 7 of them only 0 to 6 are valid. A card in
    // range that has no golden skin ends in the same "none" record.
    if (day < 0 || day >= player.shopcardgoldenitems_size()) return none;
    return GoldenSkinOf(ReadCard(player.shopcardgoldenitems(day))).value_or(none);
}

AvatarShopItem GetDesignShopGoldenAvatarSkinItemForTutorial(Random& chance) {
    AvatarShopItem fallback;
    // Only the card is filled in; the other fields keep their defaults, apart from the price set
    // below.
    fallback.Kind = ConvertSoldierKindFromIAPDesign(userdata::GOLDEN_BOOM_SHIP_AVATAR_SKIN);
    AvatarShopItem gift = GoldenSkinOf(DrawCardWithoutGoldenSkin(chance)).value_or(fallback);
    gift.Price = 0;
    return gift;
}

std::vector<TomeBookShopItem> GetDesignAllShopXpItems() {
    return Family(Position::TOME_OF_KNOWLEDGE_1, Position::TOME_OF_KNOWLEDGE_5, userdata::TOME_OF_KNOWLEDGE_1, Book);
}
std::vector<TomeBookShopItem> GetDesignAllShopTrophyItems() {
    return Family(Position::TOME_OF_GLORY_1, Position::TOME_OF_GLORY_5, userdata::TOME_OF_GLORY_1, Book);
}
// The book's enum value is its index in the list, so 0 is the first tome. A value beyond the list
// throws std::out_of_range.
TomeBookShopItem GetDesignShopXpItem(XP_TOME_BOOK id) {
    return GetDesignAllShopXpItems().at(static_cast<size_t>(id));
}
TomeBookShopItem GetDesignShopTrophyItem(TROPHY_TOME_BOOK id) {
    return GetDesignAllShopTrophyItems().at(static_cast<size_t>(id));
}

std::vector<TreasureTomeBookShopItem> GetDesignAllShopTreasureBookItems() {
    return Family(Position::TREASURE_OF_KNOWLEDGE, Position::TREASURE_OF_GLORY, userdata::TREASURE_OF_KNOWLEDGE,
                  [](SHOP_ITEM_ID id, const iap& ware) {
                      // The flag tells the knowledge book from the glory book. It compares the
                      // row's id with a position, so it relies on the two being equal for that
                      // row.
                      return TreasureTomeBookShopItem{id, ware.id == Position::TREASURE_OF_KNOWLEDGE,
                                                      std::string(ware.name), GemPrice(ware),
                                                      std::to_string(ware.value)};
                  });
}

std::vector<std::string> GetDesignAllIAPStoreIDs() {
    std::vector<std::string> products;
    for (const int position : Position::STORE_PRODUCTS) products.emplace_back(Ware(position).id_store);
    return products;
}

int GetDesignGemByIapID(std::string_view iapID) {
    const iap* ware = design::FirstRow(&iap::id_store, iapID);
    return ware != nullptr ? ware->value : 0;
}

// Needs the exact gem count of a pack: an amount between two packs gives 0, not the price of the
// nearest one.
float GetFullPriceOfGems(int gems) {
    for (int position = Position::HANDFUL_OF_GEMS; position <= Position::MEGA_CHEST_OF_GEMS; ++position)
        if (Ware(position).value == gems) return Ware(position).price;
    return 0;
}

std::string GetDesignPriceByIapID(std::string_view iapID) {
    const iap* ware = design::FirstRow(&iap::id_store, iapID);
    if (ware == nullptr) return {};
    std::string price = Text::Of(ware->price);
    // The replacement counts on the number being written with a point first, whatever the device's
    // settings are.
    std::ranges::replace(price, '.', DecimalPointOfDevice());
    return price;
}

// The families are searched in turn and the first match decides the currency. The row's id is
// turned into text, not the text into a number, so malformed input matches nothing and "07" does
// not find 7. The name in the result is a view that owns no text.
std::optional<CurrencyGift> GetDesignIapCoinGemValueFromId(std::string_view id) {
    const struct {
        int first, last;
        userdata::DAILY_DEAL_ITEM_TYPE type;
    } families[] = {{Position::HANDFUL_OF_COINS, Position::MEGA_CHEST_OF_COINS, userdata::COINS},
                    {Position::FIRST_GEM_GIFT, Position::LAST_GEM_GIFT, userdata::GEMS}};
    for (const auto& [first, last, type] : families)
        for (int position = first; position <= last; ++position)
            if (const iap& ware = Ware(position); std::to_string(ware.id) == id)
                return CurrencyGift{ware.value, ware.name, type};
    return std::nullopt;
}

int GetDesignIapCoinsValueFromName(std::string_view iapName) {
    // Compares the untranslated table name, so a name from the shop list, which is translated, is
    // the wrong key.
    for (int position = Position::HANDFUL_OF_COINS; position <= Position::MEGA_CHEST_OF_COINS; ++position)
        if (Ware(position).name == iapName) return Ware(position).value;
    return 0;
}

}  // namespace DesignHelper

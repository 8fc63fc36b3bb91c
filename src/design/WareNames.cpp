/*
 * Maps the English names of packs, stickers and chests to text keys and returns the text for the
 * player's language. Each public function picks the lists it searches and one of two ways to
 * compare: InAnyCase ignores case and hands an unknown name back, while Exactly wants every letter
 * equal and reports a miss as nullopt. The lists are constant, so a new ware needs only a new line
 * in the right one.
 */
#include "design/WareNames.h"

#include <span>

#include "engine/core/Text.h"
#include "foundation/LocalizeService.h"

namespace {

struct Name {
    std::string_view english;
    const char* key;
};
using Names = std::span<const Name>;

// clang-format off
constexpr Name GEM_PACKS[] = {
    {"Handful of Gems",        "HANDFUL_OF_GEM"},
    {"Bundle of Gems",         "purchase_description_22"},
    {"Sack of Gems",           "purchase_description_23"},
    {"Box of Gems",            "purchase_description_24"},
    {"Chest of Gems",          "purchase_description_25"},
    {"Mega Chest of Gems",     "purchase_description_26"},
    {"pile of gem",            "iap_pack_8"},
    {"bag of gem",             "BAG_OF_GEM"},
};
// Keep the capitals as the tables write them: LocalizeCoinPackName compares letter for letter,
// though GetLocalizeText would accept any case.
constexpr Name COIN_PACKS[] = {
    {"Handful of Coins",       "purchase_description_16"},
    {"Bundle of Coins",        "purchase_description_17"},
    {"Sack of Coins",          "purchase_description_18"},
    {"Box of Coins",           "purchase_description_19"},
    {"Chest of Coins",         "purchase_description_20"},
    {"Mega Chest of Coins",    "purchase_description_21"},
};
// The same holds here, since LocalizeStickerName compares exactly too.
constexpr Name STICKERS[] = {
    {"Axe Sticker",            "purchase_description_13"},
    {"Treant Sticker",         "purchase_description_14"},
    {"Queen Sticker",          "purchase_description_15"},
};
constexpr Name PROMOTION_PACKS[] = {
    {"beginner pack",          "purchase_description_2"},
    {"traveler pack",          "iap_pack_1"},
    {"adventurer pack",        "iap_pack_2"},
    {"discoverer pack",        "iap_pack_3"},
    {"exp hunter pack",        "iap_pack_5"},
    {"commander pack",         "iap_pack_6"},
    {"hero pack",              "iap_pack_7"},
};
constexpr Name OFFERED_CHESTS[] = {
    {"lightning chest",        "purchase_description_9"},
    {"fortune chest",          "purchase_description_10"},
    {"king's chest",           "purchase_description_11"},
    {"legendary king's chest", "legendary_kings_chest"},
    {"free chest",             "open_chest_free"},
    {"silver chest",           "open_chest_silver"},
    {"gold chest",             "open_chest_gold"},
    {"magical chest",          "open_chest_magical"},
    {"super magical chest",    "open_chest_super_magic"},
    {"epic chest",             "open_chest_epic"},
    {"immortal chest",         "open_chest_immortal"},
};
// Only LocalizeChestName searches this list, so GetLocalizeText returns "wooden chest" unchanged.
// The last entry lets a chest that is already named by its key find its text.
constexpr Name OTHER_CHESTS[] = {
    {"wooden chest",           "WOODEN_CHEST"},
    {"giant chest",            "open_chest_giant"},
    {"golden chest",           "open_chest_gold"},
    {"open_chest_super_magic", "open_chest_super_magic"},
};
// clang-format on

std::optional<std::string> Exactly(std::string_view english, Names names) {
    for (const Name& name : names)
        if (name.english == english) return LocalizeService::Instance->GetText(name.key);
    return std::nullopt;
}

// Lowers both sides, so list entries may be written in any case. Lists are searched in the order
// given and the first match wins, which matters if two lists ever share a name.
std::string InAnyCase(std::string_view english, std::initializer_list<Names> lists) {
    const std::string wanted = Text::Lower(english);
    for (const Names names : lists)
        for (const Name& name : names)
            if (Text::Lower(name.english) == wanted) return LocalizeService::Instance->GetText(name.key);
    // Returns the caller's own spelling, not the lowered copy.
    return std::string(english);
}

}  // namespace

namespace DesignHelper {

std::string GetLocalizeText(std::string_view text) {
    return InAnyCase(text, {GEM_PACKS, COIN_PACKS, STICKERS, PROMOTION_PACKS, OFFERED_CHESTS});
}
std::string LocalizeGemPackName(std::string_view name) {
    return InAnyCase(name, {GEM_PACKS});
}
std::string LocalizeChestName(std::string_view name) {
    return InAnyCase(name, {OFFERED_CHESTS, OTHER_CHESTS});
}
std::optional<std::string> LocalizeCoinPackName(std::string_view name) {
    return Exactly(name, COIN_PACKS);
}
// The optional lets a caller tell an unknown sticker from a translated one and choose its own
// fallback.
std::optional<std::string> LocalizeStickerName(std::string_view name) {
    return Exactly(name, STICKERS);
}

}  // namespace DesignHelper

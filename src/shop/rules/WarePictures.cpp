/*
 * Chooses sprite names for goods: gem packs by words within their English name, coin packs by
 * table id, gifts by their whole name. What matches nothing gives an empty name, which CloseUp
 * passes on as empty.
 */
#include "shop/rules/WarePictures.h"

#include <utility>

#include "engine/core/Text.h"
#include "foundation/AssetNames.h"

std::string_view WarePictures::OfGems(std::string_view engName) {
    using Sprites = SPRITE_NAME_RESOURCE;
    // The first match wins, and "Mega Chest of Gems" contains "Chest of Gems", so the mega chest
    // has to stand before the plain one.
    constexpr std::pair<std::string_view, std::string_view> PILES[] = {
        {"Handful of Gems", Sprites::PREMIUM_GEMS_1},    {"Bundle of Gems", Sprites::PREMIUM_GEMS_2},
        {"Sack of Gems", Sprites::PREMIUM_GEMS_3},       {"Box of Gems", Sprites::PREMIUM_GEMS_4},
        {"Mega Chest of Gems", Sprites::PREMIUM_GEMS_6}, {"Chest of Gems", Sprites::PREMIUM_GEMS_5},
    };
    for (const auto& [words, sprite] : PILES)
        if (engName.find(words) != engName.npos) return sprite;
    return {};
}

std::string_view WarePictures::OfCoins(int realShopId) {
    switch (realShopId) {
        case 54: return SPRITE_NAME_RESOURCE::PREMIUM_TRADING_HANDFUL_OF_COINS;
        case 55: return SPRITE_NAME_RESOURCE::PREMIUM_TRADING_BUNDLE_OF_COINS;
        case 56: return SPRITE_NAME_RESOURCE::PREMIUM_TRADING_SACK_OF_COINS;
        case 57: return SPRITE_NAME_RESOURCE::PREMIUM_TRADING_BOX_OF_COINS;
        case 58: return SPRITE_NAME_RESOURCE::PREMIUM_TRADING_CHEST_OF_COINS;
        case 59: return SPRITE_NAME_RESOURCE::PREMIUM_TRADING_MEGA_CHEST_OF_COINS;
        // The ids are fixed here, so a coin pack with a new id has no picture until it gets a
        // case.
        default: return {};
    }
}

std::string_view WarePictures::OfGift(std::string_view name) {
    using Sprites = SPRITE_NAME_RESOURCE;
    constexpr std::pair<std::string_view, std::string_view> GIFTS[] = {
        {"handful of coins", Sprites::PREMIUM_TRADING_HANDFUL_OF_COINS},
        {"bundle of coins", Sprites::PREMIUM_TRADING_BUNDLE_OF_COINS},
        {"sack of coins", Sprites::PREMIUM_TRADING_SACK_OF_COINS},
        {"box of coins", Sprites::PREMIUM_TRADING_BOX_OF_COINS},
        {"chest of coins", Sprites::PREMIUM_TRADING_CHEST_OF_COINS},
        {"mega chest of coins", Sprites::PREMIUM_TRADING_MEGA_CHEST_OF_COINS},
        {"pile of gem", Sprites::FREE_GEMS_1},
        {"bag of gem", Sprites::FREE_GEMS_2},
    };
    // The words above must stay in small letters, as only the wanted name is lowered. Whole names
    // are compared here, so the order of the rows does not matter.
    const std::string wanted = Text::Lower(name);
    for (const auto& [words, sprite] : GIFTS)
        if (words == wanted) return sprite;
    return {};
}

std::string WarePictures::CloseUp(std::string_view picture) {
    // An empty name must not become a bare "_large", which would look like a real picture to the
    // caller.
    return picture.empty() ? "" : std::string(picture) + "_large";
}

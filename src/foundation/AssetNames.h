// Names of templates and drawings that the code asks for itself, and the announcer's lines.
#pragma once

#include <array>
#include <string_view>

struct GAME_PATH {
    static constexpr std::string_view KINGDOM_PREFAB_PATH = "Prefabs/Kingdoms/Kingdom";
    static constexpr std::string_view TEAM_PREFAB_PATH = "Prefabs/Kingdoms/TeamSoldier";
    static constexpr std::string_view WATER_FOOT_PREFAB_PATH = "Prefabs/Effects/Particle/Water_footstep";
};

struct SPRITE_NAME_RESOURCE {
    using Names = std::array<std::string_view, 6>;

    static constexpr std::string_view FREE_GEMS_1 = "shop_free_gem_1", FREE_GEMS_2 = "shop_free_gem_2";
    // Packs, smallest first. Talent stones come in the gems' pictures.
    static constexpr Names PREMIUM_GEMS = {"shop_gem_1", "shop_gem_2", "shop_gem_3", "shop_gem_4", "shop_gem_5", "shop_gem_6"};
    static constexpr Names PREMIUM_TRADING_COINS = {"shop_coin_1", "shop_coin_2", "shop_coin_3",
                                                    "shop_coin_4", "shop_coin_5", "shop_coin_6"};
    static constexpr Names PREMIUM_TRADING_TALENT_STONES = PREMIUM_GEMS;
    // By rarity, common first.
    static constexpr std::array<std::string_view, 4> SHOP_CONFIRM_CARDS = {
        "shop_confirm_card_common", "shop_confirm_card_rare", "shop_confirm_card_epic", "shop_confirm_card_immortal"};
    static constexpr std::string_view USED_STICKER = "clock";
    // By arena.
    static constexpr std::array<std::string_view, 5> SPLASH_SCREENS = {
        "SplashScreen_Default_mini", "SplashScreen_Iceberg_mini", "SplashScreen_Marshland_mini",
        "SplashScreen_Vocalno_mini", "SplashScreen_SpaceTown_mini"};
};

// The profile stores the chosen line itself: these texts never change.
struct ANNOUNCER_TEXT {
    static constexpr std::string_view ANNOUNCER_TEXT_1 = "I am the best!";
    static constexpr std::string_view ANNOUNCER_TEXT_2 = "You think you can beat me ?";
    static constexpr std::string_view ANNOUNCER_TEXT_3 = "Victory is mine";
};

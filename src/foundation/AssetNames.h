// Names of templates and drawings that the code asks for itself, and the announcer's lines.
#pragma once

#include <string_view>

// Paths as views of string literals, so using one copies nothing. The compiler cannot tell whether
// a template of that name exists; renaming one means changing its text here too.
struct GAME_PATH {
    static constexpr std::string_view KINGDOM_PREFAB_PATH = "Prefabs/Kingdoms/Kingdom";
    static constexpr std::string_view TEAM_PREFAB_PATH = "Prefabs/Kingdoms/TeamSoldier";
    static constexpr std::string_view WATER_FOOT_PREFAB_PATH = "Prefabs/Effects/Particle/Water_footstep";
};

// Several constants can share one picture, so goods cannot be told apart by these names:
// PREMIUM_GEMS_3 and PREMIUM_TRADING_SACK_OF_TALENT_STONE are both "shop_gem_3".
struct SPRITE_NAME_RESOURCE {
    using Name = std::string_view;
    static constexpr Name FREE_GEMS_1 = "shop_free_gem_1", FREE_GEMS_2 = "shop_free_gem_2";
    static constexpr Name PREMIUM_GEMS_1 = "shop_gem_1", PREMIUM_GEMS_2 = "shop_gem_2", PREMIUM_GEMS_3 = "shop_gem_3",
                          PREMIUM_GEMS_4 = "shop_gem_4", PREMIUM_GEMS_5 = "shop_gem_5", PREMIUM_GEMS_6 = "shop_gem_6";
    // Coins have drawings of their own, numbered 1 to 6 from the handful to the mega chest.
    static constexpr Name PREMIUM_TRADING_HANDFUL_OF_COINS = "shop_coin_1";
    static constexpr Name PREMIUM_TRADING_BUNDLE_OF_COINS = "shop_coin_2";
    static constexpr Name PREMIUM_TRADING_SACK_OF_COINS = "shop_coin_3";
    static constexpr Name PREMIUM_TRADING_BOX_OF_COINS = "shop_coin_4";
    static constexpr Name PREMIUM_TRADING_CHEST_OF_COINS = "shop_coin_5";
    static constexpr Name PREMIUM_TRADING_MEGA_CHEST_OF_COINS = "shop_coin_6";
    // They come in the gems' pictures.
    static constexpr Name PREMIUM_TRADING_HANDFUL_OF_TALENT_STONE = PREMIUM_GEMS_1;
    // An alias: a new text for PREMIUM_GEMS_2 changes this picture as well. The gem constants must
    // stay declared above their aliases.
    static constexpr Name PREMIUM_TRADING_BUNDLE_OF_TALENT_STONE = PREMIUM_GEMS_2;
    static constexpr Name PREMIUM_TRADING_SACK_OF_TALENT_STONE = PREMIUM_GEMS_3;
    static constexpr Name PREMIUM_TRADING_BOX_OF_TALENT_STONE = PREMIUM_GEMS_4;
    static constexpr Name PREMIUM_TRADING_CHEST_OF_TALENT_STONE = PREMIUM_GEMS_5;
    static constexpr Name PREMIUM_TRADING_MEGA_CHEST_OF_TALENT_STONE = PREMIUM_GEMS_6;
    // One for each value of SOLDIER_RARITY_TYPE; a further rarity would need its own.
    static constexpr Name SHOP_CONFIRM_CARD_COMMON = "shop_confirm_card_common";
    static constexpr Name SHOP_CONFIRM_CARD_RARE = "shop_confirm_card_rare";
    static constexpr Name SHOP_CONFIRM_CARD_EPIC = "shop_confirm_card_epic";
    static constexpr Name SHOP_CONFIRM_CARD_IMMORTAL = "shop_confirm_card_immortal";
    // The text does not follow the constant's name, so a search for the drawing has to look for
    // "clock".
    static constexpr Name USED_STICKER = "clock";
    // One for each arena.
    static constexpr Name SPLASH_SCREEN_DEFAULT = "SplashScreen_Default_mini";
    static constexpr Name SPLASH_SCREEN_ICEBERG = "SplashScreen_Iceberg_mini";
    static constexpr Name SPLASH_SCREEN_MARSHLAND = "SplashScreen_Marshland_mini";
    // The spelling is part of the name and can change only together with the drawing's.
    static constexpr Name SPLASH_SCREEN_VOCALNO = "SplashScreen_Vocalno_mini";
    static constexpr Name SPLASH_SCREEN_SPACETOWN = "SplashScreen_SpaceTown_mini";
};

// The profile stores the chosen line itself: these texts never change.
struct ANNOUNCER_TEXT {
    static constexpr std::string_view ANNOUNCER_TEXT_1 = "I am the best!";
    // The space before the question mark belongs to the stored text too.
    static constexpr std::string_view ANNOUNCER_TEXT_2 = "You think you can beat me ?";
    static constexpr std::string_view ANNOUNCER_TEXT_3 = "Victory is mine";
};

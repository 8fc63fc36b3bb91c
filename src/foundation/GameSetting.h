// Limits and switches that the whole game reads.
#pragma once

#include <string_view>

#include "engine/core/Math.h"
#include "foundation/Enums.h"

struct GAME_SETTING {
    static constexpr int MAX_LEVEL = 3;  // of the kingdom in a battle, and of talents
    static constexpr int MAX_PLAYER_LEVEL = 13;
    static constexpr int CARD_UPGRADE_MAX_LEVEL = 13;
    static constexpr int MAX_RANK_LEVEL = 9;
    static constexpr int MAX_SAVE_USED_STICKER = 6;

    inline static ::GAME_MODE GAME_MODE = ::GAME_MODE::ONLINE;  // of the battle being started or played
    inline static bool IS_FAKE_ONLINE = false;                  // an AI stands in for an online opponent
    static constexpr bool IS_USE_POOLING_SYSTEM = true;

    static constexpr int LASTEST_VERSION = 3;  // of design data and save files

    static constexpr std::string_view ULTIMATE_THANK_YOU_CODE = "CF5839";
    static constexpr SOLDIER_RACE ULTIMATE_THANKYOU_SOLDIER_RACE = SOLDIER_RACE::Human;
    static constexpr SOLDIER_CLASS ULTIMATE_THANKYOU_SOLDIER_CLASS = SOLDIER_CLASS::Giant;
    static constexpr SOLDIER_SKIN_TYPE ULTIMATE_THANKYOU_SOLDIER_SKIN_TYPE = SOLDIER_SKIN_TYPE::Ultimate;

    static constexpr int NUMBER_BATTLES_TO_UPLOAD_TO_STORAGE = 3;
    static constexpr int TOTAL_BATTLE_TO_RATING_GAME = 10;

    static constexpr std::string_view FACEBOOK_LINK = "https://crestfall.example/fans";
    static constexpr std::string_view COMMUNITY_LINK = "https://crestfall.example/community";
    static constexpr std::string_view PLAY_STORE_URL = "https://crestfall.example/get";
    static constexpr std::string_view TWITTER_LINK = "https://crestfall.example/news";

    static constexpr int MAX_WINNING_CHEST_ITEMS = 4;
    static constexpr int MAX_WINNING_CHEST_REWARD_PER_DAY = 20;

    static constexpr int MAX_DAILY_DEAL_SLOT = 6;
    static constexpr int DAILY_DEAL_FREE_OFFER_SLOT_INDEX = 0;
    static constexpr int DAILY_DEAL_OFFER_CHEST_SLOT_INDEX = 1;
    static constexpr int DAILY_DEAL_OFFER_CARD_COMMON_SLOT_INDEX = 2;
    static constexpr int DAILY_DEAL_OFFER_CARD_RARE_SLOT_INDEX = 3;
    static constexpr int DAILY_DEAL_OFFER_CARD_EPIC_SLOT_INDEX = 4;
    static constexpr int DAILY_DEAL_OFFER_CARD_IMMORTAL_SLOT_INDEX = 5;
    static constexpr int SHOP_CARD_GOLDEN_MAX_ITEM_IN_CYCLE = 10;

    static constexpr int DEFAULT_WIDTH = 1920;
    static constexpr int DEFAULT_HEIGHT = 1080;
};

// Tags of the objects in a unit's preview clip.
struct GAME_TAG {
    static constexpr std::string_view REVIEW_UNIT = "ReviewUnit";
    static constexpr std::string_view REVIEW_DUMMY = "ReviewDummy";
    static constexpr std::string_view REVIEW_LAND = "ReviewLand";
};

// Tints of damaged structures.
struct CUSTOME_COLOR {
    static constexpr Color FenceBreak{0.32f, 0.219f, 0.145f, 1};
    static constexpr Color FenceWallSmoking{0.57f, 0.57f, 0.57f, 1};
    static constexpr Color WallBreak{0.5f, 0.5f, 0.5f, 1};
};

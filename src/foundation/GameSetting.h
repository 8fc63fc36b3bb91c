// Limits and switches that the whole game reads.
#pragma once

#include <string_view>

#include "engine/core/Math.h"
#include "foundation/Enums.h"

namespace GAME_SETTING {
constexpr int MAX_LEVEL = 3;  // of the kingdom in a battle, and of talents
constexpr int MAX_PLAYER_LEVEL = 13;
constexpr int CARD_UPGRADE_MAX_LEVEL = 13;
constexpr int MAX_RANK_LEVEL = 9;
constexpr int MAX_SAVE_USED_STICKER = 6;

constexpr bool IS_USE_POOLING_SYSTEM = true;

constexpr int LASTEST_VERSION = 3;  // of design data and save files

constexpr std::string_view ULTIMATE_THANK_YOU_CODE = "CF5839";
constexpr SOLDIER_RACE ULTIMATE_THANKYOU_SOLDIER_RACE = SOLDIER_RACE::Human;
constexpr SOLDIER_CLASS ULTIMATE_THANKYOU_SOLDIER_CLASS = SOLDIER_CLASS::Giant;
constexpr SOLDIER_SKIN_TYPE ULTIMATE_THANKYOU_SOLDIER_SKIN_TYPE = SOLDIER_SKIN_TYPE::Ultimate;

constexpr int NUMBER_BATTLES_TO_UPLOAD_TO_STORAGE = 3;
constexpr int TOTAL_BATTLE_TO_RATING_GAME = 10;

constexpr std::string_view FACEBOOK_LINK = "https://crestfall.example/fans";
constexpr std::string_view COMMUNITY_LINK = "https://crestfall.example/community";
constexpr std::string_view PLAY_STORE_URL = "https://crestfall.example/get";
constexpr std::string_view TWITTER_LINK = "https://crestfall.example/news";

constexpr int MAX_WINNING_CHEST_ITEMS = 4;
constexpr int MAX_WINNING_CHEST_REWARD_PER_DAY = 20;

constexpr int DEFAULT_WIDTH = 1920;
constexpr int DEFAULT_HEIGHT = 1080;
}  // namespace GAME_SETTING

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

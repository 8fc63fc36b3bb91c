// What the operator can set from afar ("./tool server set KEY VALUE"), and what holds until then.
#pragma once

#include <string_view>

#include "foundation/GameSetting.h"

// Pairs the name under which the server sends a value with the value that holds while none has
// come. REMOTE_SETTINGS is one table of kind, constant, key and optional fallback; it is expanded
// below through SETTING, which turns each row into a constexpr object in RemoteConfigConstant.
// These objects hold no fetched data: RemoteConfigController.cpp hands them to its Read overloads,
// which look the key up among the fetched texts and otherwise answer with the value kept here. The
// kind given in a row therefore also decides how the text is parsed.
template <class Value>
struct RemoteSetting {
    // Looked up exactly as spelled, capitals included, so "Low_level" and "low_level" would be two
    // settings; a misspelt key finds nothing and the fallback holds without a warning. The
    // constant's own name plays no part in the lookup. A key that begins with "Promo_" is also
    // stored on the device for the next start, so a new offer timing needs that prefix. The view
    // points at a string literal and stays valid for the whole run, which lets
    // GetWaitingBattleTimeInRegions hand it on.
    std::string_view key;
    // Used when the key was not fetched and, except where a getter names another value, when the
    // fetched text is not of this kind. The braces give a row without a third entry a zero or an
    // empty text: "wait_time_jp" falls back to 0 and "url_policy" to "". FIND_MATCH_WAIT's
    // fallback is also part of a sum in GetFindMatchInfos, so changing that 3 shifts the search
    // time-out for each longer wait.
    Value otherwise{};
};

// clang-format off
#define REMOTE_SETTINGS(SETTING) \
    SETTING(Int,   GAME_VERSION,                    "GameVersion", GAME_SETTING::LASTEST_VERSION) \
    SETTING(Words, GAME_URL_UPDATE,                 "GameUrlUpdate", GAME_SETTING::PLAY_STORE_URL) \
    SETTING(Words, url_term_of_service,             "url_terms_of_service") \
    SETTING(Words, url_policy,                      "url_policy") \
    SETTING(Int,   ULTIMATE_REWARD_EVENT,           "event_ultimate_thanks_enable", 0) \
    SETTING(Int,   TRIGGER_RATE_1,                  "TriggerRate1", 10) \
    SETTING(Int,   TRIGGER_RATE_2,                  "TriggerRate2", 10) \
    SETTING(Flag,  FORCE_RESET_TROPHY_EXP_CHEAT_USER, "Force_Reset_TrophyExp_Cheat_User", false) \
    \
    SETTING(Words, HERO_ROTATION_1, "HeroRotation1", "NONE") \
    SETTING(Words, HERO_ROTATION_2, "HeroRotation2", "NONE") \
    SETTING(Words, HERO_ROTATION_3, "HeroRotation3", "NONE") \
    SETTING(Words, HERO_ROTATION_4, "HeroRotation4", "NONE") \
    \
    /* The word of the day, for the daily quest that asks for it. */ \
    SETTING(Words, CODE_SUNDAY,    "code_sunday",    "crown7") \
    SETTING(Words, CODE_MONDAY,    "code_monday",    "moat1") \
    SETTING(Words, CODE_TUESDAY,   "code_tuesday",   "tower2") \
    SETTING(Words, CODE_WEDNESDAY, "code_wednesday", "wall3") \
    SETTING(Words, CODE_THURSDAY,  "code_thursday",  "titan4") \
    SETTING(Words, CODE_FRIDAY,    "code_friday",    "flag5") \
    SETTING(Words, CODE_SATURDAY,  "code_saturday",  "siege6") \
    \
    /* Chests. */ \
    SETTING(Int, TREASURE_2_COIN,        "treasure_2_coin", 0) \
    SETTING(Int, TREASURE_2_COMMON,      "treasure_2_common", 0) \
    SETTING(Int, TREASURE_2_RARE,        "treasure_2_rare", 0) \
    SETTING(Int, TREASURE_3_COIN,        "treasure_3_coin", 0) \
    SETTING(Int, TREASURE_3_COMMON,      "treasure_3_common", 0) \
    SETTING(Int, TREASURE_3_RARE,        "treasure_3_rare", 0) \
    SETTING(Int, MAX_STAR_CHEST_PER_DAY, "star_chest_per_day", 3) \
    \
    /* Rooms. Times are seconds. */ \
    SETTING(Words, PHOTON_SERVER_ID,                     "PhotonSerVerID") \
    SETTING(Words, PHOTON_SETTING_BEST_REGIONS,          "Photon_Setting_Zone", "us") \
    SETTING(Words, PHOTON_COUNTRY_RESTRICT,              "Photon_Country_Restrict") \
    SETTING(Real,  PHOTON_MAX_TIME_ALLOW_INTERRUPT,      "Photon_Max_Time_Allow_Interrupt", 10) \
    SETTING(Real,  PHOTON_MAX_TIME_SLEEP_INTERRUPT,      "Photon_Max_Time_Sleep_Interrupt", 10) \
    SETTING(Int,   PHOTON_WAITING_FIND_BATTLE_TIME_US,   "wait_time_us", 30) \
    SETTING(Int,   PHOTON_WAITING_FIND_BATTLE_TIME_EU,   "wait_time_eu", 30) \
    SETTING(Int,   PHOTON_WAITING_FIND_BATTLE_TIME_ASIA, "wait_time_asia", 30) \
    /* Of these only the names are used. */ \
    SETTING(Int,   PHOTON_WAITING_FIND_BATTLE_TIME_JP,   "wait_time_jp") \
    SETTING(Int,   PHOTON_WAITING_FIND_BATTLE_TIME_AU,   "wait_time_au") \
    SETTING(Int,   PHOTON_WAITING_FIND_BATTLE_TIME_USW,  "wait_time_usw") \
    SETTING(Int,   PHOTON_WAITING_FIND_BATTLE_TIME_SA,   "wait_time_sa") \
    SETTING(Int,   PHOTON_WAITING_FIND_BATTLE_TIME_CAE,  "wait_time_cae") \
    SETTING(Int,   PHOTON_WAITING_FIND_BATTLE_TIME_KR,   "wait_time_kr") \
    SETTING(Int,   PHOTON_WAITING_FIND_BATTLE_TIME_IN,   "wait_time_in") \
    \
    /* The search for an opponent, in three bands of player levels. */ \
    SETTING(Int, PLAYER_LEVEL_OFFSET_FIND_MATCH,           "UserFindLevelHigherLower", 3) \
    SETTING(Int, BOT_TROPHIES_MIN,                         "trophies_min", -25) \
    SETTING(Int, BOT_TROPHIES_MAX,                         "trophies_max", 25) \
    SETTING(Int, FIND_MATCH_TIME_OUT,                      "time_out", 30) \
    SETTING(Int, FIND_MATCH_WAIT,                          "Find_match_wait", 3)  /* seconds alone in a room */ \
    SETTING(Int, FIND_MATCH_FOLLOW_LEVEL_PERCENT,          "Find_match_depend_level", 50) \
    SETTING(Int, ROOM_COUNT_ENABLE_MATCHING_CONDITION,     "RoomCountEnableMatchingCondition", 10) \
    SETTING(Int, FIND_MATCH_LEVEL_LOW_MAX,                 "Low_level", 4) \
    SETTING(Int, FIND_MATCH_LEVEL_NORMAL_MAX,              "Medium_level", 9) \
    SETTING(Int, FIND_MATCH_LEVEL_HIGH_MAX,                "high_level", 13) \
    SETTING(Int, FIND_MATCH_LEVEL_LOW_TIME_OUT,            "Find_match_time_out_low_level", 5) \
    SETTING(Int, FIND_MATCH_LEVEL_NORMAL_TIME_OUT,         "Find_match_time_out_medium_level", 5) \
    SETTING(Int, FIND_MATCH_LEVEL_HIGH_TIME_OUT,           "Find_match_time_out_high_level", 5) \
    SETTING(Int, FIND_MATCH_LEVEL_LOW_AI_PERCENT,          "Find_match_bot_low_level", 35) \
    SETTING(Int, FIND_MATCH_LEVEL_NORMAL_AI_PERCENT,       "Find_match_bot_medium_level", 20) \
    SETTING(Int, FIND_MATCH_LEVEL_HIGH_AI_PERCENT,         "Find_match_bot_high_level", 10) \
    SETTING(Int, FIND_MATCH_LEVEL_LOW_LEVEL_OFFSET,        "Find_match_low_level", 2) \
    SETTING(Int, FIND_MATCH_LEVEL_NORMAL_LEVEL_OFFSET,     "Find_match_medium_level", 3) \
    SETTING(Int, FIND_MATCH_LEVEL_HIGH_LEVEL_OFFSET,       "Find_match_high_level", 4) \
    SETTING(Int, FIND_MATCH_LEVEL_LOW_RANK_TIER_OFFSET,    "Find_match_low_range_tier", 100) \
    SETTING(Int, FIND_MATCH_LEVEL_NORMAL_RANK_TIER_OFFSET, "Find_match_medium_range_tier", 100) \
    SETTING(Int, FIND_MATCH_LEVEL_HIGH_RANK_TIER_OFFSET,   "Find_match_high_range_tier", 100) \
    \
    /* Offers. Whole numbers are minutes; an update duration is the seconds between two checks. */ \
    SETTING(Int,  DAILY_DEAL_REFRESH_MINUTES,                     "Promo_Daily_Deal_Refresh_Minutes", 1440) \
    SETTING(Int,  PROMO_COIN_WaitingMinutesForNextCoinPromotion,  "Promo_Coin_WaitingMinutesForNextCoinPromotion", 240) \
    SETTING(Int,  PROMO_COIN_ItemAvailableMinutes,                "Promo_Coin_ItemAvailableMinutes", 1440) \
    SETTING(Int,  PROMO_COIN_WaitingMinutesForFirstCoinPromotion, "Promo_Coin_WaitingMinutesForFirstCoinPromotion", 0) \
    SETTING(Int,  PROMO_COIN_WaitingMinutesForItemAvailable,      "Promo_Coin_WaitingMinutesForItemAvailable", 2880) \
    SETTING(Real, PROMO_COIN_UpdateDuration,                      "Promo_Coin_UpdateDuration", 0.1f) \
    SETTING(Int,  PROMO_GEM_WaitingMinutesForNextGemPromotion,    "Promo_Gem_WaitingMinutesForNextGemPromotion", 240) \
    SETTING(Int,  PROMO_GEM_WaitingMinutesForFirstGemPromotion,   "Promo_Gem_WaitingMinutesForFirstGemPromotion", 1440) \
    SETTING(Int,  PROMO_GEM_ReduceTimeAvailable,                  "Promo_Gem_ReduceTimeAvailable", 0) \
    SETTING(Int,  PROMO_GEM_ReduceWaitingDuration,                "Promo_Gem_ReduceWaitingDuration", 0) \
    SETTING(Real, PROMO_GEM_UpdateDuration,                       "Promo_Gem_UpdateDuration", 0.1f) \
    SETTING(Int,  PROMO_LEVEL_PACK_TimeWaitingForNewPack,         "Promo_Level_Pack_TimeWaitingForNewPack", 4) \
    SETTING(Int,  PROMO_LEVEL_PACK_ReduceTimeAvailable,           "Promo_Level_Pack_ReduceTimeAvailable", 0) \
    SETTING(Real, PROMO_LEVEL_PACK_UpdateDuration,                "Promo_Level_Pack_UpdateDuration", 0.1f) \
    SETTING(Int,  PROMO_LAND_PACK_ReduceTimeAvailable,            "Promo_Land_Pack_ReduceTimeAvailable", 0) \
    SETTING(Int,  PROMO_LAND_PACK_ReduceWaitingDuration,          "Promo_Land_Pack_ReduceWaitingDuration", 0) \
    SETTING(Real, PROMO_LAND_PACK_UpdateDuration,                 "Promo_Land_Pack_UpdateDuration", 0.1f)
// clang-format on

namespace RemoteConfigConstant {
using Int = RemoteSetting<int>;
using Real = RemoteSetting<float>;
using Flag = RemoteSetting<bool>;
using Words = RemoteSetting<std::string_view>;

// Puts the rest of a row between braces, key first and fallback second, so the order of the
// members of RemoteSetting must not change. The variadic part is what lets a row leave the
// fallback out. Braces also refuse a narrowing value: 10 is accepted for a Real because the
// constant fits a float exactly, while 0.5 in an Int row does not compile. Constexpr at namespace
// level gives each source file its own copy, so several of them can include this header without
// clashing definitions.
#define SETTING(Kind, NAME, ...) constexpr Kind NAME{__VA_ARGS__};
// The four aliases above must come first, since the rows name their kind as Int, Real, Flag or
// Words. Remarks inside the table have to be of the slash-star form: its lines are joined by
// backslashes before comments are removed, so a double slash would swallow the rows after it.
// SETTING is undefined straight afterwards, which leaves the name free for another expansion of
// the same table.
REMOTE_SETTINGS(SETTING)
#undef SETTING
}  // namespace RemoteConfigConstant

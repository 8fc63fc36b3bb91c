// What the operator can set from afar ("./tool server set KEY VALUE"), and what holds until then.
#pragma once

#include <string_view>

#include "foundation/GameSetting.h"

template <class Value>
struct RemoteSetting {
    std::string_view key;
    Value otherwise{};
};

// clang-format off
namespace RemoteConfigConstant {
using Int = RemoteSetting<int>;
using Real = RemoteSetting<float>;
using Flag = RemoteSetting<bool>;
using Words = RemoteSetting<std::string_view>;

constexpr Int   GAME_VERSION                    {"GameVersion", GAME_SETTING::LASTEST_VERSION};
constexpr Words GAME_URL_UPDATE                 {"GameUrlUpdate", GAME_SETTING::PLAY_STORE_URL};
constexpr Words url_term_of_service             {"url_terms_of_service"};
constexpr Words url_policy                      {"url_policy"};
constexpr Int   ULTIMATE_REWARD_EVENT           {"event_ultimate_thanks_enable", 0};
constexpr Int   TRIGGER_RATE_1                  {"TriggerRate1", 10};
constexpr Int   TRIGGER_RATE_2                  {"TriggerRate2", 10};
constexpr Flag  FORCE_RESET_TROPHY_EXP_CHEAT_USER {"Force_Reset_TrophyExp_Cheat_User", false};

constexpr Words HERO_ROTATION_1 {"HeroRotation1", "NONE"};
constexpr Words HERO_ROTATION_2 {"HeroRotation2", "NONE"};
constexpr Words HERO_ROTATION_3 {"HeroRotation3", "NONE"};
constexpr Words HERO_ROTATION_4 {"HeroRotation4", "NONE"};

// The word of the day, for the daily quest that asks for it.
constexpr Words CODE_SUNDAY    {"code_sunday",    "crown7"};
constexpr Words CODE_MONDAY    {"code_monday",    "moat1"};
constexpr Words CODE_TUESDAY   {"code_tuesday",   "tower2"};
constexpr Words CODE_WEDNESDAY {"code_wednesday", "wall3"};
constexpr Words CODE_THURSDAY  {"code_thursday",  "titan4"};
constexpr Words CODE_FRIDAY    {"code_friday",    "flag5"};
constexpr Words CODE_SATURDAY  {"code_saturday",  "siege6"};

// Chests.
constexpr Int TREASURE_2_COIN        {"treasure_2_coin", 0};
constexpr Int TREASURE_2_COMMON      {"treasure_2_common", 0};
constexpr Int TREASURE_2_RARE        {"treasure_2_rare", 0};
constexpr Int TREASURE_3_COIN        {"treasure_3_coin", 0};
constexpr Int TREASURE_3_COMMON      {"treasure_3_common", 0};
constexpr Int TREASURE_3_RARE        {"treasure_3_rare", 0};
constexpr Int MAX_STAR_CHEST_PER_DAY {"star_chest_per_day", 3};

// Rooms. Times are seconds.
constexpr Words PHOTON_SERVER_ID                     {"PhotonSerVerID"};
constexpr Words PHOTON_SETTING_BEST_REGIONS          {"Photon_Setting_Zone", "us"};
constexpr Words PHOTON_COUNTRY_RESTRICT              {"Photon_Country_Restrict"};
constexpr Real  PHOTON_MAX_TIME_ALLOW_INTERRUPT      {"Photon_Max_Time_Allow_Interrupt", 10};
constexpr Real  PHOTON_MAX_TIME_SLEEP_INTERRUPT      {"Photon_Max_Time_Sleep_Interrupt", 10};
constexpr Int   PHOTON_WAITING_FIND_BATTLE_TIME_US   {"wait_time_us", 30};
constexpr Int   PHOTON_WAITING_FIND_BATTLE_TIME_EU   {"wait_time_eu", 30};
constexpr Int   PHOTON_WAITING_FIND_BATTLE_TIME_ASIA {"wait_time_asia", 30};
// Of these only the names are used.
constexpr Int   PHOTON_WAITING_FIND_BATTLE_TIME_JP   {"wait_time_jp"};
constexpr Int   PHOTON_WAITING_FIND_BATTLE_TIME_AU   {"wait_time_au"};
constexpr Int   PHOTON_WAITING_FIND_BATTLE_TIME_USW  {"wait_time_usw"};
constexpr Int   PHOTON_WAITING_FIND_BATTLE_TIME_SA   {"wait_time_sa"};
constexpr Int   PHOTON_WAITING_FIND_BATTLE_TIME_CAE  {"wait_time_cae"};
constexpr Int   PHOTON_WAITING_FIND_BATTLE_TIME_KR   {"wait_time_kr"};
constexpr Int   PHOTON_WAITING_FIND_BATTLE_TIME_IN   {"wait_time_in"};

// The search for an opponent, in three bands of player levels.
constexpr Int PLAYER_LEVEL_OFFSET_FIND_MATCH           {"UserFindLevelHigherLower", 3};
constexpr Int BOT_TROPHIES_MIN                         {"trophies_min", -25};
constexpr Int BOT_TROPHIES_MAX                         {"trophies_max", 25};
constexpr Int FIND_MATCH_TIME_OUT                      {"time_out", 30};
constexpr Int FIND_MATCH_WAIT                          {"Find_match_wait", 3};  // seconds alone in a room
constexpr Int FIND_MATCH_FOLLOW_LEVEL_PERCENT          {"Find_match_depend_level", 50};
constexpr Int ROOM_COUNT_ENABLE_MATCHING_CONDITION     {"RoomCountEnableMatchingCondition", 10};
constexpr Int FIND_MATCH_LEVEL_LOW_MAX                 {"Low_level", 4};
constexpr Int FIND_MATCH_LEVEL_NORMAL_MAX              {"Medium_level", 9};
constexpr Int FIND_MATCH_LEVEL_HIGH_MAX                {"high_level", 13};
constexpr Int FIND_MATCH_LEVEL_LOW_TIME_OUT            {"Find_match_time_out_low_level", 5};
constexpr Int FIND_MATCH_LEVEL_NORMAL_TIME_OUT         {"Find_match_time_out_medium_level", 5};
constexpr Int FIND_MATCH_LEVEL_HIGH_TIME_OUT           {"Find_match_time_out_high_level", 5};
constexpr Int FIND_MATCH_LEVEL_LOW_AI_PERCENT          {"Find_match_bot_low_level", 35};
constexpr Int FIND_MATCH_LEVEL_NORMAL_AI_PERCENT       {"Find_match_bot_medium_level", 20};
constexpr Int FIND_MATCH_LEVEL_HIGH_AI_PERCENT         {"Find_match_bot_high_level", 10};
constexpr Int FIND_MATCH_LEVEL_LOW_LEVEL_OFFSET        {"Find_match_low_level", 2};
constexpr Int FIND_MATCH_LEVEL_NORMAL_LEVEL_OFFSET     {"Find_match_medium_level", 3};
constexpr Int FIND_MATCH_LEVEL_HIGH_LEVEL_OFFSET       {"Find_match_high_level", 4};
constexpr Int FIND_MATCH_LEVEL_LOW_RANK_TIER_OFFSET    {"Find_match_low_range_tier", 100};
constexpr Int FIND_MATCH_LEVEL_NORMAL_RANK_TIER_OFFSET {"Find_match_medium_range_tier", 100};
constexpr Int FIND_MATCH_LEVEL_HIGH_RANK_TIER_OFFSET   {"Find_match_high_range_tier", 100};

// Offers. Whole numbers are minutes; an update duration is the seconds between two checks.
constexpr Int  DAILY_DEAL_REFRESH_MINUTES                     {"Promo_Daily_Deal_Refresh_Minutes", 1440};
constexpr Int  PROMO_COIN_WaitingMinutesForNextCoinPromotion  {"Promo_Coin_WaitingMinutesForNextCoinPromotion", 240};
constexpr Int  PROMO_COIN_ItemAvailableMinutes                {"Promo_Coin_ItemAvailableMinutes", 1440};
constexpr Int  PROMO_COIN_WaitingMinutesForFirstCoinPromotion {"Promo_Coin_WaitingMinutesForFirstCoinPromotion", 0};
constexpr Int  PROMO_COIN_WaitingMinutesForItemAvailable      {"Promo_Coin_WaitingMinutesForItemAvailable", 2880};
constexpr Real PROMO_COIN_UpdateDuration                      {"Promo_Coin_UpdateDuration", 0.1f};
constexpr Int  PROMO_GEM_WaitingMinutesForNextGemPromotion    {"Promo_Gem_WaitingMinutesForNextGemPromotion", 240};
constexpr Int  PROMO_GEM_WaitingMinutesForFirstGemPromotion   {"Promo_Gem_WaitingMinutesForFirstGemPromotion", 1440};
constexpr Int  PROMO_GEM_ReduceTimeAvailable                  {"Promo_Gem_ReduceTimeAvailable", 0};
constexpr Int  PROMO_GEM_ReduceWaitingDuration                {"Promo_Gem_ReduceWaitingDuration", 0};
constexpr Real PROMO_GEM_UpdateDuration                       {"Promo_Gem_UpdateDuration", 0.1f};
constexpr Int  PROMO_LEVEL_PACK_TimeWaitingForNewPack         {"Promo_Level_Pack_TimeWaitingForNewPack", 4};
constexpr Int  PROMO_LEVEL_PACK_ReduceTimeAvailable           {"Promo_Level_Pack_ReduceTimeAvailable", 0};
constexpr Real PROMO_LEVEL_PACK_UpdateDuration                {"Promo_Level_Pack_UpdateDuration", 0.1f};
constexpr Int  PROMO_LAND_PACK_ReduceTimeAvailable            {"Promo_Land_Pack_ReduceTimeAvailable", 0};
constexpr Int  PROMO_LAND_PACK_ReduceWaitingDuration          {"Promo_Land_Pack_ReduceWaitingDuration", 0};
constexpr Real PROMO_LAND_PACK_UpdateDuration                 {"Promo_Land_Pack_UpdateDuration", 0.1f};
}  // namespace RemoteConfigConstant
// clang-format on

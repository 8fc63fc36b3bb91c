/*
 * Keeps the fetched settings as plain texts in one map and parses them anew each time a getter is
 * called. Created brings back the offer timings stored by an earlier run, Initialize starts a
 * fetch, and a successful answer goes through Activate, which replaces the map and stores the
 * timings again. The static getters reach that map through
 * FirebaseModuleManagerController::Instance and use the constant's fallback when the controller or
 * the key is missing. A failed fetch leaves the map as it was and is repeated when the link
 * reports a change and is reachable.
 */
#include "online/RemoteConfigController.h"

#include <algorithm>
#include <cmath>
#include <iomanip>
#include <sstream>

#include "design/Chests.h"
#include "engine/core/Log.h"
#include "engine/core/Settings.h"
#include "engine/core/Text.h"
#include "engine/core/World.h"
#include "foundation/TimeService.h"
#include "online/FirebaseModuleManagerController.h"
#include "online/RemoteConfigConstant.h"
#include "online/link/Link.h"
#include "profile/PlayerData.h"

REGISTER_COMPONENT(RemoteConfigController);

using namespace RemoteConfigConstant;

namespace {

constexpr const char* OFFER_TIMINGS = "OfferTimings";  // stored setting: each name and value in quotation marks
// Decides which values outlive the run. It covers the daily deal too, whose key is
// "Promo_Daily_Deal_Refresh_Minutes".
constexpr std::string_view TIMING_PREFIX = "Promo_";

// The pointer leads into the controller's map and holds only until Activate replaces it, so the
// Read overloads use it at once and return values of their own.
const std::string* FetchedText(std::string_view key) {
    const auto& backend = FirebaseModuleManagerController::Instance;
    return backend && backend->RemoteConfig_GC ? backend->RemoteConfig_GC->Fetched(key) : nullptr;
}

// A text that is not of the setting's kind counts as not set.
int Read(const Int& setting) {
    const std::string* text = FetchedText(setting.key);
    return text ? Text::ToInt(*text, setting.otherwise) : setting.otherwise;
}
bool Read(const Flag& setting) {
    const std::string* text = FetchedText(setting.key);
    // The second argument is the answer for a text that ToBool cannot read: "1" gives true, "0"
    // gives false, and other text gives the fallback.
    return text ? Text::ToBool(*text, *text == "1" || (*text != "0" && setting.otherwise)) : setting.otherwise;
}
// An empty text from the server counts as set and hides the fallback.
std::string Read(const Words& setting) {
    const std::string* text = FetchedText(setting.key);
    return text ? *text : std::string(setting.otherwise);
}
// Keeps two cases apart: a missing key gives the setting's fallback, a text that is no finite
// number gives "unreadable". Infinity and NaN are refused because they would upset sums and
// comparisons of times.
float Read(const Real& setting, float unreadable) {
    const std::string* text = FetchedText(setting.key);
    if (text == nullptr) return setting.otherwise;
    if (const std::optional<float> value = Text::ToFloat(*text); value && std::isfinite(*value)) return *value;
    Log::Once(LogLevel::Warning, "remote setting " + std::string(setting.key) + " is no number");
    return unreadable;
}
float Read(const Real& setting) {
    return Read(setting, setting.otherwise);
}

// Ids other than these two get no bonus, whatever the server sends.
int TreasureBonus(std::string_view treasureId, const Int& ofSecond, const Int& ofThird) {
    if (treasureId == "treasure_2") return Read(ofSecond);
    if (treasureId == "treasure_3") return Read(ofThird);
    return 0;
}

// Lets getters work before a profile is loaded. The blank is protobuf's shared default message, so
// the reference stays valid.
const userdata::SavedPlayerData& PlayerOrBlank() {
    const bool isLoaded = PlayerData::Instance && PlayerData::Instance->PlayerDataFile;
    return isLoaded ? *PlayerData::Instance->PlayerDataFile : userdata::SavedPlayerData::default_instance();
}

// Monday comes first and Sunday last; GetDailyQuestCode computes its index from this order.
constexpr std::pair<std::string_view, Words> DAY_CODES[] = {
    {"Monday", CODE_MONDAY}, {"Tuesday", CODE_TUESDAY},   {"Wednesday", CODE_WEDNESDAY}, {"Thursday", CODE_THURSDAY},
    {"Friday", CODE_FRIDAY}, {"Saturday", CODE_SATURDAY}, {"Sunday", CODE_SUNDAY}};

// Holds settings, not their values, so a band always reads what is in force now. The four are of
// one type: a swapped pair in the tables below would still compile.
struct LevelBand {
    Int aiPercent, timeOut, levelOffset, trophyOffset;
};
constexpr LevelBand LOW{FIND_MATCH_LEVEL_LOW_AI_PERCENT, FIND_MATCH_LEVEL_LOW_TIME_OUT,
                        FIND_MATCH_LEVEL_LOW_LEVEL_OFFSET, FIND_MATCH_LEVEL_LOW_RANK_TIER_OFFSET};
constexpr LevelBand MEDIUM{FIND_MATCH_LEVEL_NORMAL_AI_PERCENT, FIND_MATCH_LEVEL_NORMAL_TIME_OUT,
                           FIND_MATCH_LEVEL_NORMAL_LEVEL_OFFSET, FIND_MATCH_LEVEL_NORMAL_RANK_TIER_OFFSET};
constexpr LevelBand HIGH{FIND_MATCH_LEVEL_HIGH_AI_PERCENT, FIND_MATCH_LEVEL_HIGH_TIME_OUT,
                         FIND_MATCH_LEVEL_HIGH_LEVEL_OFFSET, FIND_MATCH_LEVEL_HIGH_RANK_TIER_OFFSET};

}  // namespace

void RemoteConfigController::Created() {
    DesignHelper::GetChestBonus = [](std::string_view chest) {
        return DesignHelper::ChestBonus{GetTreasureAddCoin(chest), GetTreasureAddCommon(chest),
                                        GetTreasureAddRare(chest)};
    };
    // Must come before the first fetch is answered, or old timings would overwrite newer ones.
    RecallTimings();
}

void RemoteConfigController::Initialize() {
    Log::Info("RemoteConfig configured and ready!");
    // Added before the fetch starts, so that a change of the line during it is noticed.
    online::Link::Current->ReachabilityChanged.Add(this, &RemoteConfigController::FetchAgain);
    FetchData();
}

void RemoteConfigController::FetchData() {
    Log::Info("<>===### Fetching data...");
    // Cleared before the request goes out: FetchAgain then starts no second fetch beside it, and
    // an answer that came at once would not have its failure wiped.
    hasFetchFailed_ = false;
    online::Link::Current->FetchSettings([this](const FetchedSettings& fetched) { FetchComplete(fetched); });
}

void RemoteConfigController::FetchComplete(const FetchedSettings& fetched) {
    IsFetchThrotted = fetched.error == online::Error::TooMany;
    // Being throttled counts as a failure too, so FetchAgain may try again later.
    hasFetchFailed_ = !fetched.Ok();
    if (IsFetchThrotted) return Log::Warning("<>===### Fetch throttled: " + fetched.message);
    if (!fetched.Ok()) return Log::Warning("<>===### Fetch encountered an error. " + fetched.message);
    Log::Info("<>===### Fetch completed successfully!");
    // Copied pair by pair because Values has another comparator and is thus another map type.
    Activate({fetched.value.begin(), fetched.value.end()});
}

void RemoteConfigController::FetchAgain() {
    if (hasFetchFailed_ && online::Link::Current->IsReachable()) FetchData();
}

bool RemoteConfigController::AreTimingsAwaited() const {
    if (IsFetchSuccessful) return false;
    const online::Link* const link = online::Link::Current;
    // With nothing stored, the answer is yes even after a failed fetch. With stored timings it is
    // yes only while a fetch may still succeed.
    return !Settings::Has(OFFER_TIMINGS) || (!hasFetchFailed_ && link != nullptr && link->MayBeReachable());
}

void RemoteConfigController::RecallTimings() {
    std::istringstream words(Settings::Text(OFFER_TIMINGS));
    // Reading stops at the first incomplete pair. Quoting keeps spaces and quotation marks inside
    // a value intact.
    for (std::string key, value; words >> std::quoted(key) >> std::quoted(value);) values_[key] = value;
}

void RemoteConfigController::RememberTimings() const {
    std::ostringstream words;
    for (const auto& [key, value] : values_)
        if (key.starts_with(TIMING_PREFIX)) words << std::quoted(key) << ' ' << std::quoted(value) << ' ';
    Settings::Set(OFFER_TIMINGS, words.str());
    Settings::Save();
}

// Replaces the map instead of merging, so a recalled timing that the server no longer sends
// returns to its fallback.
void RemoteConfigController::Activate(Values values) {
    values_ = std::move(values);
    IsFetchSuccessful = true;
    IsFetchThrotted = false;
    // Reads values_, hence after the assignment.
    RememberTimings();
    Log::Info("<>===### Remote data loaded and ready (last fetch time " + std::to_string(World::Now()) + ").");
    DisplayData();
}

void RemoteConfigController::DisplayData() const {
    Log::Info("<>===### Current Data");
    // Shows values through Read or the getters, so the log has what is in force, fallbacks
    // included.
    const auto show = [](std::string_view label, const std::string& value) {
        Log::Info("<>===### " + std::string(label) + ": " + value);
    };
    for (const Words& setting : {PHOTON_SERVER_ID, GAME_URL_UPDATE, PHOTON_SETTING_BEST_REGIONS})
        show(setting.key, Read(setting));
    for (const Int& setting :
         {GAME_VERSION, PLAYER_LEVEL_OFFSET_FIND_MATCH, BOT_TROPHIES_MIN, BOT_TROPHIES_MAX,
          PHOTON_WAITING_FIND_BATTLE_TIME_US, PHOTON_WAITING_FIND_BATTLE_TIME_EU, PHOTON_WAITING_FIND_BATTLE_TIME_ASIA,
          TREASURE_2_COIN, TREASURE_2_COMMON, TREASURE_2_RARE, TREASURE_3_COIN, TREASURE_3_COMMON, TREASURE_3_RARE,
          MAX_STAR_CHEST_PER_DAY, FIND_MATCH_TIME_OUT})
        show(setting.key, std::to_string(Read(setting)));
    show(ULTIMATE_REWARD_EVENT.key, GetActiveUltimateRewardEvent() ? "True" : "False");
    show(PHOTON_MAX_TIME_ALLOW_INTERRUPT.key, Text::Of(GetPhotonSettingMaxTimeAllowInterrupt()));
    show(PHOTON_MAX_TIME_SLEEP_INTERRUPT.key, Text::Of(GetPhotonSettingMaxTimeSleepInterrupt()));
    for (const auto& [day, code] : DAY_CODES) show("Code " + std::string(day), Read(code));
}

// Also finds timings recalled from the device. The transparent comparator allows the search
// without building a string.
const std::string* RemoteConfigController::Fetched(std::string_view key) const {
    const auto found = values_.find(key);
    return found == values_.end() ? nullptr : &found->second;
}

int RemoteConfigController::GetNewestVersion() {
    return Read(GAME_VERSION);
}
std::string RemoteConfigController::GetUpdateVersionUrl() {
    return Read(GAME_URL_UPDATE);
}
bool RemoteConfigController::GetActiveUltimateRewardEvent() {
    return Read(ULTIMATE_REWARD_EVENT) > 0;
}
int RemoteConfigController::GetTriggerRate() {
    // A negative rate becomes 0, which callers take as not set.
    return std::max(0, Read(PlayerOrBlank().isfirstshowrate() ? TRIGGER_RATE_1 : TRIGGER_RATE_2));
}
bool RemoteConfigController::IsNeedForceResetTrophyExpCheatUser() {
    return Read(FORCE_RESET_TROPHY_EXP_CHEAT_USER);
}
std::array<std::string, 4> RemoteConfigController::GetRotationHeroes() {
    return {Read(HERO_ROTATION_1), Read(HERO_ROTATION_2), Read(HERO_ROTATION_3), Read(HERO_ROTATION_4)};
}

std::string RemoteConfigController::GetDailyQuestCode() {
    const int sinceSunday = TimeService::ToDateTime(TimeService::GetDeviceTimeStamp()).weekday;
    // Turns days since Sunday into an index from Monday: Sunday 0 gives 6, Monday 1 gives 0,
    // Saturday 6 gives 5.
    return Read(DAY_CODES[(sinceSunday + 6) % 7].second);
}

int RemoteConfigController::GetTreasureAddCoin(std::string_view treasureId) {
    return TreasureBonus(treasureId, TREASURE_2_COIN, TREASURE_3_COIN);
}
int RemoteConfigController::GetTreasureAddCommon(std::string_view treasureId) {
    return TreasureBonus(treasureId, TREASURE_2_COMMON, TREASURE_3_COMMON);
}
int RemoteConfigController::GetTreasureAddRare(std::string_view treasureId) {
    return TreasureBonus(treasureId, TREASURE_2_RARE, TREASURE_3_RARE);
}
int RemoteConfigController::GetMaxStarChestPerDay() {
    return Read(MAX_STAR_CHEST_PER_DAY);
}

RemoteConfigController::FindMatchInfos RemoteConfigController::GetFindMatchInfos() {
    const int level = PlayerOrBlank().level();
    // Upper bounds are included. With the fallbacks 4 and 9, level 4 is LOW, 5 to 9 MEDIUM, and 10
    // or more HIGH.
    const LevelBand& band = level <= Read(FIND_MATCH_LEVEL_LOW_MAX)      ? LOW
                            : level <= Read(FIND_MATCH_LEVEL_NORMAL_MAX) ? MEDIUM
                                                                         : HIGH;
    const int secondsAlone = std::clamp(Read(FIND_MATCH_WAIT), 1, 60);
    // The time-out grows by the seconds alone beyond the built-in 3, so that a longer wait does
    // not eat up the search: with a time-out of 5, a wait of 10 gives 5 + 7 = 12, and a wait of 1
    // still gives 5.
    return {.aiPecent = Read(band.aiPercent),
            .findFollowLevelPercent = Read(FIND_MATCH_FOLLOW_LEVEL_PERCENT),
            .onlineTimeOut = Read(band.timeOut) + std::max(0, secondsAlone - FIND_MATCH_WAIT.otherwise),
            .max_level_offset = Read(band.levelOffset),
            .max_trophy_offset = Read(band.trophyOffset),
            .room_count_enable_matching_condition = Read(ROOM_COUNT_ENABLE_MATCHING_CONDITION),
            .secondsAlone = secondsAlone,
            .photon_country_restrict = Read(PHOTON_COUNTRY_RESTRICT)};
}

RemoteConfigController::BotTrophiesRange RemoteConfigController::GetBotTrophiesRange() {
    return {Read(BOT_TROPHIES_MIN), Read(BOT_TROPHIES_MAX)};
}
int RemoteConfigController::GetOffsetLevel() {
    return Read(PLAYER_LEVEL_OFFSET_FIND_MATCH);
}
int RemoteConfigController::GetFindMatchTimeOut() {
    return Read(FIND_MATCH_TIME_OUT);
}

std::array<RemoteConfigController::RegionWait, 3> RemoteConfigController::GetWaitingBattleTimeInRegions() {
    const auto wait = [](const Int& setting) { return RegionWait{setting.key, float(Read(setting))}; };
    return {wait(PHOTON_WAITING_FIND_BATTLE_TIME_US), wait(PHOTON_WAITING_FIND_BATTLE_TIME_EU),
            wait(PHOTON_WAITING_FIND_BATTLE_TIME_ASIA)};
}

std::vector<std::string> RemoteConfigController::GetPhotonSettingBestRegion() {
    // Starts with one empty entry so that back() is valid. "us;eu" gives two regions, an empty
    // text gives one empty region.
    std::vector<std::string> regions(1);
    for (const char letter : Read(PHOTON_SETTING_BEST_REGIONS)) {
        if (letter == ';')
            regions.emplace_back();
        else
            regions.back() += letter;
    }
    return regions;
}

float RemoteConfigController::GetPhotonSettingMaxTimeAllowInterrupt() {
    // A missing key gives 10 seconds, but an unreadable text gives 1.
    return Read(PHOTON_MAX_TIME_ALLOW_INTERRUPT, 1);
}
float RemoteConfigController::GetPhotonSettingMaxTimeSleepInterrupt() {
    return Read(PHOTON_MAX_TIME_SLEEP_INTERRUPT);
}

int RemoteConfigController::GetDailyDealInfos() {
    return Read(DAILY_DEAL_REFRESH_MINUTES);
}
RemoteConfigController::CoinPromotionInfos RemoteConfigController::GetCoinPromotionInfos() {
    // Filled by position in the struct's order, which differs from the order of the table; the
    // four whole numbers could be swapped unnoticed.
    return {Read(PROMO_COIN_WaitingMinutesForItemAvailable), Read(PROMO_COIN_ItemAvailableMinutes),
            Read(PROMO_COIN_WaitingMinutesForNextCoinPromotion), Read(PROMO_COIN_WaitingMinutesForFirstCoinPromotion),
            Read(PROMO_COIN_UpdateDuration)};
}
RemoteConfigController::GemPromotionInfos RemoteConfigController::GetGemPromotionInfos() {
    return {Read(PROMO_GEM_WaitingMinutesForNextGemPromotion), Read(PROMO_GEM_WaitingMinutesForFirstGemPromotion),
            Read(PROMO_GEM_ReduceTimeAvailable), Read(PROMO_GEM_ReduceWaitingDuration), Read(PROMO_GEM_UpdateDuration)};
}
RemoteConfigController::LevelPackPromotionInfos RemoteConfigController::GetLevelPackPromotionInfos() {
    return {Read(PROMO_LEVEL_PACK_TimeWaitingForNewPack), Read(PROMO_LEVEL_PACK_ReduceTimeAvailable),
            Read(PROMO_LEVEL_PACK_UpdateDuration)};
}
RemoteConfigController::LandPackPromotionInfos RemoteConfigController::GetLandPackPromotionInfos() {
    return {Read(PROMO_LAND_PACK_ReduceTimeAvailable), Read(PROMO_LAND_PACK_ReduceWaitingDuration),
            Read(PROMO_LAND_PACK_UpdateDuration)};
}

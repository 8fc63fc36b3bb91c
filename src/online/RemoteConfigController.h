// Settings that the operator can change from afar. Every getter answers at once, with the built-in value until the
// server has sent another, and needs no service:
//
//     const int limit = RemoteConfigController::GetMaxStarChestPerDay();
//
// The timings of offers are remembered for the next start: an offer lasts as long as the player has been told, also
// without a server.
#pragma once

#include <array>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Object.h"
#include "online/link/Result.h"

class RemoteConfigController : public Component {
public:
    using Values = std::map<std::string, std::string, std::less<>>;

    bool IsFetchSuccessful = false, IsFetchThrotted = false;

    void Created() override;
    void Initialize();               // fetches them; once more when the line breaks meanwhile
    void Activate(Values values);    // as if the server had sent them
    bool AreTimingsAwaited() const;  // of offers: none are known, or others may come at any moment

    static int GetNewestVersion();
    static std::string GetUpdateVersionUrl();
    static bool GetActiveUltimateRewardEvent();
    static int GetTriggerRate();  // battles between two requests for a rating; 0: not set
    static bool IsNeedForceResetTrophyExpCheatUser();
    static std::array<std::string, 4> GetRotationHeroes();  // design names; "NONE"
    static std::string GetDailyQuestCode();                 // of the weekday that the device's own clock shows

    static int GetTreasureAddCoin(std::string_view treasureId);  // "treasure_2"
    static int GetTreasureAddCommon(std::string_view treasureId);
    static int GetTreasureAddRare(std::string_view treasureId);
    static int GetMaxStarChestPerDay();

    struct FindMatchInfos {
        int aiPecent, findFollowLevelPercent, onlineTimeOut, max_level_offset, max_trophy_offset;
        int room_count_enable_matching_condition;
        int secondsAlone;                     // in a room of one's own, before the AI comes
        std::string photon_country_restrict;  // separated by commas
    };
    struct BotTrophiesRange {
        int minTrophyOffset, maxTrophyOffset;  // both included
    };
    struct RegionWait {
        std::string_view region;  // "wait_time_us"
        float seconds;
    };
    static FindMatchInfos GetFindMatchInfos();  // for the player's level
    static BotTrophiesRange GetBotTrophiesRange();
    static int GetOffsetLevel();
    static int GetFindMatchTimeOut();
    static std::array<RegionWait, 3> GetWaitingBattleTimeInRegions();
    static std::vector<std::string> GetPhotonSettingBestRegion();
    static float GetPhotonSettingMaxTimeAllowInterrupt();
    static float GetPhotonSettingMaxTimeSleepInterrupt();

    // Whole numbers are minutes; UpdateDuration is the seconds between two checks.
    struct CoinPromotionInfos {
        int WaitingMinutesForItemAvailable, ItemAvailableMinutes;
        int WaitingMinutesForNextCoinPromotion, WaitingMinutesForFirstCoinPromotion;
        float UpdateDuration;
    };
    struct GemPromotionInfos {
        int WaitingMinutesForNextGemPromotion, WaitingMinutesForFirstGemPromotion;
        int ReduceTimeAvailable, ReduceWaitingDuration;
        float UpdateDuration;
    };
    struct LevelPackPromotionInfos {
        int TimeWaitingForNewPack, ReduceTimeAvailable;
        float UpdateDuration;
    };
    struct LandPackPromotionInfos {
        int ReduceTimeAvailable, ReduceWaitingDuration;
        float UpdateDuration;
    };
    static int GetDailyDealInfos();  // minutes until new deals
    static CoinPromotionInfos GetCoinPromotionInfos();
    static GemPromotionInfos GetGemPromotionInfos();
    static LevelPackPromotionInfos GetLevelPackPromotionInfos();
    static LandPackPromotionInfos GetLandPackPromotionInfos();

    const std::string* Fetched(std::string_view key) const;  // null: the server has not set it

private:
    using FetchedSettings = online::Result<std::map<std::string, std::string>>;
    void FetchData();
    void FetchComplete(const FetchedSettings& fetched);
    void FetchAgain();
    void DisplayData() const;
    void RecallTimings();
    void RememberTimings() const;

    Values values_;
    bool hasFetchFailed_ = false;
};

// The records of the server's database. Each lies at "GROUP/user id".
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace RealtimeDatabaseContants {
constexpr const char* USER_GROUP_NAME = "USERS";
constexpr const char* LEADERBOARD_GROUP_NAME = "LEADERBOARDS";
constexpr const char* LEADERBOARD_GROUP_NAME_ANTI_HACK = "LEADERBOARDS_ANTIHACK";
constexpr const char* BANNED_USER = "BANNED_USER";
constexpr const char* FORCE_SET_TROPHY = "FORCE_SET_TROPHY";
constexpr const char* GIFT_USER = "GIFT_USER";

constexpr const char* USER_ID_NODE_NAME = "UserID";
constexpr const char* USER_NODE_NAME = "PlayerName";
constexpr const char* LEADERBOARD_SCORE_NAME = "Score";
constexpr const char* COUNT_IAP = "CountIAP";
}  // namespace RealtimeDatabaseContants

// FromJson: nothing when the text is no such record.

struct PlayerDatabaseNode {
    std::string UserID, PlayerName, StorageUrl;
    std::string LastTimePlaying = TimeText();
    std::string AuthenticationType = "None";
    std::vector<std::string> BattleLogIDs = {};

    static std::string TimeText();  // now, in UTC: "2026-03-01 14:05 PM"
    static std::optional<PlayerDatabaseNode> FromJson(std::string_view json);
    std::string ToJson() const;
};

struct LeaderboardDatabaseNode {
    std::string UserID = {}, PlayerName = {};
    int Score = 0;     // trophies
    int CountIAP = 0;  // purchases in the store

    static std::optional<LeaderboardDatabaseNode> FromJson(std::string_view json);
    std::string ToJson() const;
};

struct LeaderboardOrderingClass {  // the highest first
    bool operator()(const LeaderboardDatabaseNode& a, const LeaderboardDatabaseNode& b) const {
        return a.Score > b.Score;
    }
};

// The operator's notices.
struct PlayerBannedNode {
    int FreeTime = 0;  // Unix time
    std::string Reason;

    static std::optional<PlayerBannedNode> FromJson(std::string_view json);
};

struct ForceSetTrophyNode {
    std::string UserID;
    int Score = 0;

    static std::optional<ForceSetTrophyNode> FromJson(std::string_view json);
};

struct ServerGiftNode {
    int add_coin = 0, add_gem = 0;
    std::string gift_uid;

    static std::optional<ServerGiftNode> FromJson(std::string_view json);
};

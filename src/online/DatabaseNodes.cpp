#include "online/DatabaseNodes.h"

#include <cstdio>

#include "engine/core/World.h"
#include "foundation/OthersWords.h"
#include "foundation/TimeService.h"
#include "online/JsonRecord.h"

using namespace RealtimeDatabaseContants;
using online::JsonRecord;

// For what goes onto the screen or into the profile.
static std::string Shortened(const std::optional<std::string>& text, size_t letters) {
    return text ? std::string(Text::FirstLetters(*text, letters)) : "";
}
constexpr size_t LONGEST_WORD = 128, LONGEST_REASON = 500;

std::string PlayerDatabaseNode::TimeText() {
    const DateTime now = TimeService::ToDateTime(TimeService::AddSeconds(0, World::Now()));
    char text[64];
    std::snprintf(text, sizeof text, "%04d-%02d-%02d %02d:%02d %s", now.year, now.month, now.day, now.hour, now.minute,
                  now.hour < 12 ? "AM" : "PM");
    return text;
}

std::optional<PlayerDatabaseNode> PlayerDatabaseNode::FromJson(std::string_view json) {
    const JsonRecord record(json);
    if (!record.HasFields()) return std::nullopt;
    const auto words = [&](const char* key) { return record.Words(key).value_or(""); };
    PlayerDatabaseNode node{words(USER_ID_NODE_NAME), words(USER_NODE_NAME), words("StorageUrl"),
                            words("LastTimePlaying"), words("AuthenticationType")};
    if (const nlohmann::json* ids = record.Find("BattleLogIDs"))
        for (const nlohmann::json& id : *ids)
            if (id.is_string()) node.BattleLogIDs.push_back(id.get<std::string>());
    return node;
}

std::string PlayerDatabaseNode::ToJson() const {
    return online::Written({{USER_ID_NODE_NAME, UserID},
                            {USER_NODE_NAME, PlayerName},
                            {"StorageUrl", StorageUrl},
                            {"LastTimePlaying", LastTimePlaying},
                            {"AuthenticationType", AuthenticationType},
                            {"BattleLogIDs", BattleLogIDs}});
}

std::optional<LeaderboardDatabaseNode> LeaderboardDatabaseNode::FromJson(std::string_view json) {
    const JsonRecord record(json);
    const std::optional<std::string> id = record.Words(USER_ID_NODE_NAME), name = record.Words(USER_NODE_NAME);
    const std::optional<int> score = record.Int(LEADERBOARD_SCORE_NAME);
    if (!id || !name || !score) return std::nullopt;
    return LeaderboardDatabaseNode{*id, OthersWords::Shown(*name), *score, record.Int(COUNT_IAP).value_or(0)};
}

std::string LeaderboardDatabaseNode::ToJson() const {
    return online::Written({{USER_ID_NODE_NAME, UserID},
                            {USER_NODE_NAME, OthersWords::Shown(PlayerName)},
                            {LEADERBOARD_SCORE_NAME, Score},
                            {COUNT_IAP, CountIAP}});
}

std::optional<PlayerBannedNode> PlayerBannedNode::FromJson(std::string_view json) {
    const JsonRecord record(json);
    if (!record.HasFields()) return std::nullopt;
    return PlayerBannedNode{record.Int("FreeTime").value_or(0), Shortened(record.Words("Reason"), LONGEST_REASON)};
}

// One without a score must not take the player's trophies.
std::optional<ForceSetTrophyNode> ForceSetTrophyNode::FromJson(std::string_view json) {
    const JsonRecord record(json);
    const std::optional<int> score = record.Int(LEADERBOARD_SCORE_NAME);
    if (!score) return std::nullopt;
    return ForceSetTrophyNode{record.Words(USER_ID_NODE_NAME).value_or(""), *score};
}

std::optional<ServerGiftNode> ServerGiftNode::FromJson(std::string_view json) {
    const JsonRecord record(json);
    if (!record.HasFields()) return std::nullopt;
    return ServerGiftNode{record.Int("add_coin").value_or(0), record.Int("add_gem").value_or(0),
                          Shortened(record.Words("gift_uid"), LONGEST_WORD)};
}

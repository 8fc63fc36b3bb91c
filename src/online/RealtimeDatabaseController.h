// The leaderboard, the operator's notices and the directory of players. Callbacks come on the main thread, at once or
// in a later frame: capture Refs.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Object.h"
#include "online/DatabaseNodes.h"
#include "save/userdata.pb.h"

class RealtimeDatabaseController : public Component {
public:
    using TopList = std::optional<std::vector<LeaderboardDatabaseNode>>;  // nothing: not to be had
    template <class Node>
    using NodeRead = std::function<void(bool isRead, const std::optional<Node>&)>;

    bool IsReadyToUse = false;
    bool NeedUpdateLeaderBoard = false;  // CurrentRank is stale. The rankings clear it
    int CurrentRank = -1;

    void Initialize();

    // Only for a player who is signed in. His trophies need nobody to submit them: the rankings follow his account.
    void SubmitScoreToLeaderBoard(int score, const char* group = RealtimeDatabaseContants::LEADERBOARD_GROUP_NAME);
    void GetLeaderboard(std::function<void(const TopList&)> callback);  // the best 20, the highest first
    void GetLeaderBoardRank(std::function<void(int rank)> callback);    // from 1; -1: none, or beyond 999
    void RemoveBannedUserFromLeaderBoard();

    // At once and after each change. Another call moves the listener; the first callback stays.
    void CheckBannedUserAsync(const std::string& userId, NodeRead<PlayerBannedNode> callback);
    void CheckResetTrophyUserAsync(const std::string& userId, NodeRead<ForceSetTrophyNode> callback);
    void CheckGiftFromServerAsync(const std::string& userId, NodeRead<ServerGiftNode> callback);  // once

    void CheckDataBaseExist(const std::string& userID,
                            const std::string& playerName);  // makes the node if it is missing
    void CreateDataForDatabase(const std::string& userID, const std::string& playerName);
    void CreateNewPlayerNode(const std::string& userID, const std::string& playerName);
    void GetDataBaseAsync(const std::string& userID, NodeRead<PlayerDatabaseNode> callback);

private:
    void OnSafe(const userdata::SavedPlayerData& saved, bool isInAccount);
    void CorrectEntry();
    void ForgetEntry(const std::string& userId);
    void SendWhatWasLost();
    void CountBetterPlayers(const std::string& userId, int score, std::function<void(int)> callback);

    NodeRead<PlayerBannedNode> callbackBan;
    NodeRead<ForceSetTrophyNode> callbackSetTrophy;
    LeaderboardDatabaseNode listed_;  // the player's entry, as far as is known; without a UserID: not at all
    std::optional<uint32_t> banListener_, trophyListener_, directoryListener_;
};

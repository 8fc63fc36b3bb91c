#include "online/RealtimeDatabaseController.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "foundation/EventSystemService.h"
#include "online/AuthenticationController.h"
#include "online/CloudSave.h"
#include "online/ServerNotices.h"
#include "online/link/Link.h"
#include "profile/Player.h"
#include "profile/PlayerData.h"

REGISTER_COMPONENT(RealtimeDatabaseController);

using namespace RealtimeDatabaseContants;
using Children = online::Result<std::vector<online::Child>>;
using Value = online::Result<online::Json>;
template <class Node>
using NodeRead = RealtimeDatabaseController::NodeRead<Node>;

namespace {

constexpr int TOP_LIST_SIZE = 20, MOST_COUNTED = 1000;

online::Link& Database() {
    return *online::Link::Current;
}

std::string PathOf(const char* group, const std::string& userId) {
    return group + ("/" + userId);
}

void ListenAnew(std::optional<uint32_t>& listener, const std::string& place, online::Answer<online::Json> heard) {
    if (listener) Database().StopListening(*listener);
    listener = Database().Listen(place, std::move(heard));
}

// A refusal says nothing about the notice.
template <class Node>
online::Answer<online::Json> Reporter(const NodeRead<Node>& callback) {
    return [callback](const Value& heard) {
        if (!heard.Ok()) return Log::Warning("a notice cannot be read: " + heard.message);
        Log::Info("value changed " + heard.value.value_or("null").substr(0, 200));
        callback(true, heard.value ? Node::FromJson(*heard.value) : std::nullopt);
    };
}

template <class Node>
void ReadChild(const char* group, const std::string& key, NodeRead<Node> callback) {
    Database().Find({.group = group, .equalToKey = key}, [callback](const Children& found) {
        const bool isThere = found.Ok() && !found.value.empty();
        callback(found.Ok(), isThere ? Node::FromJson(found.value.front().json) : std::nullopt);
    });
}

std::vector<LeaderboardDatabaseNode> BestFirst(const std::vector<online::Child>& ascending) {
    std::vector<LeaderboardDatabaseNode> all, list;
    for (const online::Child& child : ascending)
        if (auto entry = LeaderboardDatabaseNode::FromJson(child.json)) all.push_back(*std::move(entry));
    std::stable_sort(all.begin(), all.end(), LeaderboardOrderingClass());
    for (LeaderboardDatabaseNode& entry : all) {
        if (list.size() == TOP_LIST_SIZE) break;
        if (std::ranges::count(list, entry.UserID, &LeaderboardDatabaseNode::UserID) == 0)
            list.push_back(std::move(entry));
    }
    return list;
}

// Of equal scores the smaller key stands higher, as in the top list.
int RankAmong(const std::vector<online::Child>& atLeastAsGood, const std::string& userId, int score) {
    return 1 + int(std::ranges::count_if(atLeastAsGood, [&](const online::Child& other) {
               const auto entry = LeaderboardDatabaseNode::FromJson(other.json);
               return entry && other.key != userId && (entry->Score > score || other.key < userId);
           }));
}

}  // namespace

void RealtimeDatabaseController::Initialize() {
    NeedUpdateLeaderBoard = IsReadyToUse = true;
    CurrentRank = -1;
    CloudSave::Instance->Safe.Add(this, &RealtimeDatabaseController::OnSafe);
    Database().ReachabilityChanged.Add(this, &RealtimeDatabaseController::SendWhatWasLost);
    EventSystemService::Instance->AddListener(nullptr, AuthenticationController::FIREBASE_LOGIN_COMPLETE, this,
                                              &RealtimeDatabaseController::ForgetEntry);
}

// Another player, or one who has played on another device.
void RealtimeDatabaseController::ForgetEntry(const std::string&) {
    listed_ = {};
}

// Whatever moves the trophies is told to the rankings here, once the account has it. So a device without which the
// account has gone on says nothing, and what was lost on its way is sent with the next save.
void RealtimeDatabaseController::OnSafe(const userdata::SavedPlayerData&, bool isInAccount) {
    const std::string id = AuthenticationController::SignedInId();
    if (!isInAccount || id.empty()) return;
    if (!listed_.UserID.empty()) return CorrectEntry();
    Database().Read(PathOf(LEADERBOARD_GROUP_NAME, id), [this, id](const Value& own) {
        if (!own.Ok()) return;
        listed_ = LeaderboardDatabaseNode::FromJson(own.value.value_or("")).value_or(LeaderboardDatabaseNode{id, ""});
        CorrectEntry();
    });
}

// Who has no trophies needs no entry. A ban takes it away.
void RealtimeDatabaseController::CorrectEntry() {
    if (ServerNotices::IsBannedUser()) return void(listed_ = {});
    const int trophies = Player().trophyexp();
    const bool isRight = listed_.Score == trophies && (trophies == 0 || listed_.PlayerName == Player().playername());
    if (!isRight) SubmitScoreToLeaderBoard(trophies);
}

void RealtimeDatabaseController::SendWhatWasLost() {
    if (Database().IsReachable() && listed_.UserID.empty()) CloudSave::Instance->syncDataToFirebase();
}

void RealtimeDatabaseController::SubmitScoreToLeaderBoard(int score, const char* group) {
    const std::string id = AuthenticationController::SignedInId();
    if (!IsReadyToUse || !CloudSave::Instance->IsSettled()) return;
    const LeaderboardDatabaseNode entry{id, Player().playername(), score, Player().listpurchasesuccess_size()};
    if (std::string_view(group) == LEADERBOARD_GROUP_NAME) listed_ = entry;
    Database().Write(PathOf(group, id), entry.ToJson(), [this, id](const online::Status& written) {
        if (!written.Ok()) {
            listed_ = {};
            Log::Error("Could not find user id " + id + " from leaderboard table");
            return Log::Error("[SUBMIT TROPHY] - ERROR!!: " + written.message);
        }
        NeedUpdateLeaderBoard = true;
        Log::Info("[SUBMIT TROPHY] - SUCCESS!!: ");
    });
}

void RealtimeDatabaseController::GetLeaderboard(std::function<void(const TopList&)> callback) {
    if (!IsReadyToUse) return callback(std::nullopt);
    const online::Query best{
        .group = LEADERBOARD_GROUP_NAME, .orderByChild = LEADERBOARD_SCORE_NAME, .last = TOP_LIST_SIZE};
    Database().Find(best, [callback](const Children& found) {
        if (!found.Ok()) Log::Error("Get leaderboard rank error " + found.message);
        callback(found.Ok() ? TopList(BestFirst(found.value)) : std::nullopt);
    });
}

void RealtimeDatabaseController::GetLeaderBoardRank(std::function<void(int)> callback) {
    if (!IsReadyToUse || Player().firebaseuserid().empty()) return callback(-1);
    if (!NeedUpdateLeaderBoard) return callback(CurrentRank);
    CurrentRank = -1;
    const std::string id = Player().firebaseuserid();
    Database().Read(PathOf(LEADERBOARD_GROUP_NAME, id), [this, id, callback](const Value& own) {
        if (!own.Ok()) {
            Log::Error("Could not find user id " + id + " from leaderboard table");
            return callback(-1);
        }
        const auto entry = LeaderboardDatabaseNode::FromJson(own.value.value_or(""));
        CountBetterPlayers(id, entry ? entry->Score : Player().trophyexp(), callback);
    });
}

void RealtimeDatabaseController::CountBetterPlayers(const std::string& userId, int score,
                                                    std::function<void(int)> callback) {
    const online::Query atLeastAsGood{.group = LEADERBOARD_GROUP_NAME,
                                      .orderByChild = LEADERBOARD_SCORE_NAME,
                                      .startAt = score,
                                      .first = MOST_COUNTED};
    Database().Find(atLeastAsGood, [this, userId, score, callback](const Children& found) {
        if (!found.Ok()) Log::Error("Get leaderboard rank error " + found.message);
        CurrentRank = found.Ok() && found.value.size() < MOST_COUNTED ? RankAmong(found.value, userId, score) : -1;
        callback(CurrentRank);
    });
}

void RealtimeDatabaseController::RemoveBannedUserFromLeaderBoard() {
    if (!IsReadyToUse || Player().firebaseuserid().empty()) return;
    PlayerData::Instance->ForceSetTrophy(0);
    listed_ = {Player().firebaseuserid(), ""};
    ServerNotices::Instance->RemoveUserFromLeaderBoard(Player().firebaseuserid());
}

void RealtimeDatabaseController::CheckBannedUserAsync(const std::string& userId, NodeRead<PlayerBannedNode> callback) {
    if (!callbackBan) callbackBan = std::move(callback);
    if (IsReadyToUse) ListenAnew(banListener_, PathOf(BANNED_USER, userId), Reporter(callbackBan));
}

void RealtimeDatabaseController::CheckResetTrophyUserAsync(const std::string& userId,
                                                           NodeRead<ForceSetTrophyNode> callback) {
    if (!callbackSetTrophy) callbackSetTrophy = std::move(callback);
    if (IsReadyToUse) ListenAnew(trophyListener_, PathOf(FORCE_SET_TROPHY, userId), Reporter(callbackSetTrophy));
}

void RealtimeDatabaseController::CheckGiftFromServerAsync(const std::string& userId,
                                                          NodeRead<ServerGiftNode> callback) {
    if (!IsReadyToUse) return callback(false, std::nullopt);
    ReadChild(GIFT_USER, userId, std::move(callback));
}

void RealtimeDatabaseController::GetDataBaseAsync(const std::string& userID, NodeRead<PlayerDatabaseNode> callback) {
    if (!IsReadyToUse) return callback(false, std::nullopt);
    ReadChild(USER_GROUP_NAME, userID, std::move(callback));
}

void RealtimeDatabaseController::CreateNewPlayerNode(const std::string& userID, const std::string& playerName) {
    if (!IsReadyToUse) return;
    Database().Write(PathOf(USER_GROUP_NAME, userID), PlayerDatabaseNode{userID, playerName, "..."}.ToJson(), nullptr);
}

void RealtimeDatabaseController::CheckDataBaseExist(const std::string& userID, const std::string& playerName) {
    GetDataBaseAsync(userID, [this, userID, playerName](bool isRead, const std::optional<PlayerDatabaseNode>& node) {
        if (!isRead) return Log::Error("<>===### CheckDataBaseExist task faulted");
        if (!node) CreateNewPlayerNode(userID, playerName);
    });
}

void RealtimeDatabaseController::CreateDataForDatabase(const std::string& userID, const std::string& playerName) {
    const auto method = AUTHENTICATION_METHOD(PlayerData::Instance->PlayerStuffDataFile->authenticationmethod());
    if (method == AUTHENTICATION_METHOD::None || method == AUTHENTICATION_METHOD::Anonymous || !IsReadyToUse)
        return CreateNewPlayerNode(userID, playerName);
    const auto HandleValueChanged = [this, userID](const Value& heard) {
        if (!heard.Ok()) return Log::Error("<>===### " + heard.message);
        if (!heard.value && userID == AuthenticationController::SignedInId())
            CreateNewPlayerNode(userID, Player().playername());
    };
    ListenAnew(directoryListener_, PathOf(USER_GROUP_NAME, userID), HandleValueChanged);
}

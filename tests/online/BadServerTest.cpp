// A server that is gone, slow or lying holds nothing up and does the profile no harm.
#include "Devices.h"
#include "engine/core/Random.h"
#include "foundation/TimeService.h"
#include "online/RealtimeDatabaseController.h"
#include "online/RemoteConfigController.h"
#include "online/VertifyFirebaseController.h"
#include "profile/ProfileRepair.h"

namespace {

using Trouble = online::DirectRoute::Trouble;

// CRESTFALL_FUZZ=100 makes the runs a hundred times as long.
int Rounds(int usual) {
    const char* const times = std::getenv("CRESTFALL_FUZZ");
    return usual * (times ? std::atoi(times) : 1);
}

void Mutate(std::string& bytes, Random& chance) {
    constexpr const char* PIECES[] = {"null", "[",  "]",     "{",           "}",       "\"",
                                      ",",    "-1", "1e400", "99999999999", "\\ud800", "\xff"};
    for (int changes = chance.Int(1, 4); changes > 0 && !bytes.empty(); --changes) {
        const size_t at = size_t(chance.Int(0, int(bytes.size())));
        switch (chance.Int(0, 8)) {
            case 0: bytes.erase(at, size_t(chance.Int(1, 40))); break;
            case 1: bytes.insert(at, PIECES[chance.Int(0, int(std::size(PIECES)))]); break;
            case 2: bytes[at] = char(chance.Int(0, 256)); break;
            default: bytes[at] = std::isdigit(uint8_t(bytes[at])) ? char('0' + chance.Int(0, 10)) : bytes[at];
        }
    }
}

class BadServer : public Devices {
protected:
    BadServer() {
        Start("phone");
        Player().set_coin(1234);
        Profile().ForceSetTrophy(321);
        SignIn("rowena", true);
        id = UserId();
    }
    // How many of its three questions have been answered, in whatever way.
    std::shared_ptr<int> AskAround() {
        const auto answers = std::make_shared<int>(0);
        Backend().RealtimeDatabase_GC->SubmitScoreToLeaderBoard(321);
        Backend().RealtimeDatabase_GC->GetLeaderboard([answers](const auto&) { ++*answers; });
        Backend().RealtimeDatabase_GC->GetLeaderBoardRank([answers](int) { ++*answers; });
        VertifyFirebaseController::Instance->StartVertify([answers](bool) { ++*answers; });
        Profile().SavePlayerData(true);
        return answers;
    }
    void ExpectUnharmed() {
        EXPECT_EQ(Player().coin(), 1234);
        EXPECT_EQ(Player().trophyexp(), 321);
        EXPECT_EQ(Player().firebaseuserid(), id);
    }
    std::string id;
};

TEST_F(BadServer, EveryQuestionEndsAndTheProfileStays) {
    const std::pair<const char*, Trouble> troubles[] = {
        {"gone", {.isGone = true, .tamper = {}}},
        {"silent", {.isSilent = true, .tamper = {}}},
        {"slow", {.delay = 1.5f, .jitter = 0.4f, .tamper = {}}},
        {"very slow", {.delay = 30, .tamper = {}}},
        {"failing", {.failures = 1000, .tamper = {}}},
        {"talking nonsense", {.tamper = [](std::string& bytes) { bytes.assign(bytes.size(), '\xff'); }}},
    };
    for (const auto& [name, trouble] : troubles)
        for (const bool isFromTheStart : {true, false}) {
            SCOPED_TRACE(name + std::string(isFromTheStart ? " from the start" : " later"));
            Start("phone", isFromTheStart ? trouble : Trouble{});
            route->trouble = trouble;
            const auto answers = AskAround();
            Wait(40);
            EXPECT_EQ(*answers, 3);
            EXPECT_EQ(RemoteConfigController::GetMaxStarChestPerDay(), 3);
            EXPECT_NEAR(TimeService::GetCurrentTimeStamp(), TimeService::GetDeviceTimeStamp(), 60);
            ExpectUnharmed();
        }
    Start("phone");
    EXPECT_FALSE(CloudSave::Instance->IsConflictPopupActive());
    ExpectUnharmed();
}

// Players are shown errors, and the connection has said in one line what is wrong.
TEST_F(BadServer, AStartWithoutItIsNoError) {
    const Log::SinkGuard errors{
        [](LogLevel level, std::string_view line) { EXPECT_NE(level, LogLevel::Error) << line; }};
    Start("phone", {.isGone = true, .tamper = {}});
    TimeService::GetServerTime();
}

// Reading megabytes of JSON would take many frames.
TEST_F(BadServer, RecordsBeyondAnyHonestSizeAreNotRead) {
    const std::string blanks(600'000, ' '), copy = UserFirebaseSaveData::CreateLocal().ToJson();
    EXPECT_TRUE(UserFirebaseSaveData::FromJson(copy + blanks.substr(300'000)));
    EXPECT_FALSE(UserFirebaseSaveData::FromJson(copy + blanks));
    server->SetValue("FORCE_SET_TROPHY/" + id, ("{\"UserID\":\"" + id + "\",\"Score\":0}") + blanks.substr(580'000));
    Settle();
    ExpectUnharmed();
}

TEST_F(BadServer, FuzzedMessagesChangeNoProfile) {
    Random chance(5);
    for (int round = 0; round < Rounds(40); ++round) {
        Start("phone", {.tamper = [&chance](std::string& bytes) {
                  if (chance.Int(0, 4) == 0) Mutate(bytes, chance);
              }});
        AskAround();
        Settle();
        ASSERT_EQ(Player().coin(), 1234);
        ASSERT_EQ(Player().trophyexp(), 321);
    }
    Stop();
}

TEST_F(BadServer, FuzzedRecordsAreRefusedOrMadeSound) {
    const std::string copy = server->Value("USER_DATA/" + id).value();
    const std::string small = R"({"UserID":"a","PlayerName":"b","Score":5,"CountIAP":1,"FreeTime":9,"Reason":"c",)"
                              R"("add_coin":5,"add_gem":6,"gift_uid":"d","BattleLogIDs":["e"]})";
    Random chance(6);
    int adopted = 0;
    for (int round = 0; round < Rounds(150); ++round) {
        std::string json = small;
        Mutate(json, chance);
        PlayerDatabaseNode::FromJson(json);
        PlayerBannedNode::FromJson(json);
        ForceSetTrophyNode::FromJson(json);
        ServerGiftNode::FromJson(json);
        if (const auto entry = LeaderboardDatabaseNode::FromJson(json)) {
            EXPECT_EQ(LeaderboardDatabaseNode::FromJson(entry->ToJson()).value().Score, entry->Score);
        }

        Mutate(json = copy, chance);
        const std::optional<UserFirebaseSaveData> remote = UserFirebaseSaveData::FromJson(json);
        if (!remote) continue;
        ++adopted;
        Profile().Adopt(remote->MainData, remote->StuffData, remote->DeckData);
        userdata::PlayerDecks decks = *Profile().PlayerDecksData;
        EXPECT_TRUE(Repair(Player()).empty() && Repair(decks).empty());
    }
    EXPECT_GT(adopted, 10);
    EXPECT_FALSE(UserFirebaseSaveData::FromJson(std::string(200'000, '[') + std::string(200'000, ']')));
}

}  // namespace

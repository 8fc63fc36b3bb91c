#include "online/ServerNotices.h"

#include "Devices.h"
#include "online/RealtimeDatabaseController.h"

namespace {

class Notices : public Devices {
protected:
    Notices() {
        Start("phone");
        id = Profile().GetValidUserUID();
    }
    static ServerNotices& Heard() { return *ServerNotices::Instance; }
    std::string id;
};

TEST_F(Notices, ABanArrivesAtOnceAndGoesOnlyWhenItHasRunOut) {
    Operate({"ban", id, "--hours", "2", "--reason", "rude stickers"});
    Settle();
    EXPECT_TRUE(Heard().IsBanned);
    EXPECT_EQ(Player().banreason(), "rude stickers");
    EXPECT_EQ(Player().timefreefromban(), now + 7200);
    Heard().DeleteBanFromServer();
    Start("phone");
    EXPECT_TRUE(Heard().IsBanned);

    now += 7201;
    Start("phone");
    EXPECT_FALSE(Heard().IsBanned);
    EXPECT_EQ(Player().banreason(), ServerNotices::BAN_HAS_RUN_OUT);
    Heard().DeleteBanFromServer();
    Settle();
    EXPECT_FALSE(server->Value("BANNED_USER/" + id));
    EXPECT_EQ(Player().banreason(), "");
}

TEST_F(Notices, TheyFollowThePlayerIntoAnAccount) {
    SignIn("rowena", true);
    Operate({"ban", UserId(), "--hours", "1", "--reason", "x"});
    Operate({"trophies", UserId(), "700"});
    Settle();
    EXPECT_TRUE(Heard().IsBanned);
    EXPECT_EQ(Player().trophyexp(), 700);

    Stop();
    server = std::make_shared<online::LocalServer>(folder.path / "another", online::LocalServer::Pace::Stepped);
    Start("phone");
    Operate({"trophies", id, "50"});
    Settle();
    EXPECT_EQ(Player().trophyexp(), 50) << "a server that does not know the account reaches the device";
}

TEST_F(Notices, ATrophyCountIsAppliedOnceEvenIfItsDeletionFails) {
    Operate({"trophies", id, "2500"});
    Settle();
    EXPECT_TRUE(Heard().IsForceResetTrophy);
    EXPECT_EQ(Player().trophyexp(), 2500);
    EXPECT_GT(Player().rankid(), 0);
    route->trouble.isGone = true;
    Heard().DeleteResetTrophyFromServer();
    Profile().AddTrophyExp(30, false);
    Settle();
    ASSERT_TRUE(server->Value("FORCE_SET_TROPHY/" + id));

    Start("phone");
    EXPECT_EQ(Player().trophyexp(), 2530);
    EXPECT_FALSE(server->Value("FORCE_SET_TROPHY/" + id));
    Operate({"trophies", id, "2500"});
    Settle();
    EXPECT_EQ(Player().trophyexp(), 2500) << "the same count once more is a new notice";
}

TEST_F(Notices, ATrophyCountForAnotherOrWithoutAScoreChangesNothing) {
    Profile().ForceSetTrophy(400);
    for (const std::string& json : {std::string(R"({"UserID":"another","Score":0})"), R"({"UserID":")" + id + R"("})",
                                    R"({"UserID":")" + id + R"(","Score":1e99})"}) {
        server->SetValue("FORCE_SET_TROPHY/" + id, json);
        Settle();
        EXPECT_EQ(Player().trophyexp(), 400) << json;
    }
}

TEST_F(Notices, AGiftIsPaidOnceWhereverTheGameIsKilled) {
    const int coins = Player().coin(), gems = Player().money();
    Operate({"gift", id, "--coins", "500", "--gems", "7"});
    Start("phone");
    Kill();
    Start("phone");
    EXPECT_EQ(Player().waitingnews_size(), 1) << "the menu still tells of it";
    Heard().DeleteReceivedGiftFromServer();
    Settle();
    EXPECT_FALSE(server->Value("GIFT_USER/" + id));
    Kill();
    Start("phone");
    EXPECT_EQ(Player().coin(), coins + 500);
    EXPECT_EQ(Player().money(), gems + 7);
}

TEST_F(Notices, AGiftStaysOnTheServerUntilItIsOnTheDiskAndANewerOneStaysForGood) {
    const int gems = Player().money();
    server->SetValue("GIFT_USER/" + id, R"({"add_coin":500,"add_gem":-5,"gift_uid":"first"})");
    Profile().StopSaving();
    Heard().CheckAndAddGiftFromServer();
    Settle();
    EXPECT_EQ(Player().money(), gems);
    Heard().DeleteReceivedGiftFromServer();
    Settle();
    EXPECT_TRUE(server->Value("GIFT_USER/" + id));

    Start("phone");
    EXPECT_TRUE(Profile().HasNews(userdata::News::GIFT));
    Operate({"gift", id, "--coins", "1", "--replace"});
    Heard().DeleteReceivedGiftFromServer();
    Settle();
    EXPECT_TRUE(server->Value("GIFT_USER/" + id));
}

class Leaderboard : public Devices {
protected:
    std::string id;
    static RealtimeDatabaseController& Database() { return *Backend().RealtimeDatabase_GC; }
    void Enter(const std::string& id, const std::string& name, int score) {
        server->SetValue("LEADERBOARDS/" + id, LeaderboardDatabaseNode{id, name, score, 0}.ToJson());
    }
    RealtimeDatabaseController::TopList Top() {
        RealtimeDatabaseController::TopList top;
        Database().GetLeaderboard([&](const auto& list) { top = list; });
        Settle();
        return top;
    }
    int Rank() {
        int rank = 0;
        Database().GetLeaderBoardRank([&](int place) { rank = place; });
        Settle();
        return rank;
    }
};

TEST_F(Leaderboard, TheRankIsTheRowInTheTopList) {
    Start("phone");
    EXPECT_EQ(Top().value().size(), 0u);
    EXPECT_EQ(Rank(), -1);
    SignIn("rowena", true);
    for (int i = 0; i < 30; ++i) Enter("other" + std::to_string(i), "same name", 100 + i * 10);
    Enter("-", "tied before", 355);
    Enter("zzzzzzzz", "tied behind", 355);
    Profile().ForceSetTrophy(385);
    EXPECT_EQ(Rank(), 2) << "without an entry the profile's trophies count";

    Database().SubmitScoreToLeaderBoard(355);
    const std::vector<LeaderboardDatabaseNode> top = Top().value();
    ASSERT_EQ(top.size(), 20u);
    EXPECT_EQ(top[0].Score, 390);
    EXPECT_EQ(top[5].UserID, UserId());
    EXPECT_EQ(Rank(), 6);

    Database().NeedUpdateLeaderBoard = false;
    for (int i = 0; i < 1000; ++i) Enter("better" + std::to_string(i), "x", 1000);
    EXPECT_EQ(Rank(), 6) << "kept until it is called stale";
    Database().NeedUpdateLeaderBoard = true;
    EXPECT_EQ(Rank(), -1);

    Database().RemoveBannedUserFromLeaderBoard();
    Settle();
    EXPECT_FALSE(server->Value("LEADERBOARDS/" + UserId()));
    EXPECT_EQ(Player().trophyexp(), 0);
}

// As a battle does it: nobody submits anything.
TEST_F(Leaderboard, ItSaysWhatTheAccountHas) {
    const auto have = [this](int trophies) {
        Profile().ForceSetTrophy(trophies);
        Profile().SavePlayerData(true);
        Settle();
    };
    const auto listed = [this] {
        const std::string entry = server->Value("LEADERBOARDS/" + id).value_or("");
        const auto node = LeaderboardDatabaseNode::FromJson(entry);
        return node ? node->Score : -1;
    };
    Start("phone");
    SignIn("newcomer", true);
    id = UserId();
    EXPECT_EQ(listed(), -1) << "who has no trophies needs no entry";

    Start("tablet");
    have(80);
    SignIn("rowena", true);
    id = UserId();
    EXPECT_EQ(listed(), 80) << "won before the first sign-in";
    have(60);
    EXPECT_EQ(listed(), 60);

    route->trouble.isGone = true;
    route->Break();
    have(90);
    Kill();
    Start("tablet");
    EXPECT_EQ(listed(), 90) << "the line was gone, and then the game";

    route->trouble.delay = 0.05f;
    const ListenerKey cut = CloudSave::Instance->Safe.Add([this](const auto&, bool) {
        route->trouble.isGone = true;
        route->Break();
    });
    have(110);
    EXPECT_EQ(listed(), 90) << "the account has it, the entry was lost on its way";
    CloudSave::Instance->Safe.Remove(cut);
    route->trouble.isGone = false;
    Wait(30);
    EXPECT_EQ(listed(), 110);
}

TEST_F(Leaderboard, AfterABanThePlayerIsListedAgain) {
    Start("phone");
    SignIn("rowena", true);
    Profile().ForceSetTrophy(80);
    Profile().SavePlayerData(true);
    Settle();
    const std::string place = "LEADERBOARDS/" + UserId();
    ASSERT_TRUE(server->Value(place));
    Operate({"ban", UserId()});
    Profile().SavePlayerData(true);
    Settle();
    EXPECT_FALSE(server->Value(place));

    Operate({"ban", UserId(), "--lift"});
    Settle();
    Profile().SavePlayerData(true);
    Settle();
    EXPECT_TRUE(server->Value(place));
}

TEST_F(Leaderboard, ADeviceThatTheAccountHasLeftBehindSaysNothing) {
    Start("tablet");
    SignIn("rowena", true);
    Start("phone");
    SignIn("rowena", false);
    ASSERT_TRUE(CloudSave::Instance->useDataRemote());
    Start("phone");
    Profile().ForceSetTrophy(400);
    Profile().SavePlayerData(true);
    Settle();
    const std::optional<std::string> entry = server->Value("LEADERBOARDS/" + UserId());
    ASSERT_NE(entry.value_or("").find("400"), std::string::npos);

    Start("tablet", {.isGone = true, .tamper = {}});
    Profile().ForceSetTrophy(20);
    Profile().SavePlayerData(true);
    route->trouble.isGone = false;
    Wait(30);
    Database().SubmitScoreToLeaderBoard(20);
    Settle();
    EXPECT_EQ(server->Value("LEADERBOARDS/" + UserId()), entry);
}

TEST_F(Leaderboard, AmongEqualsTheRankIsTheRowToo) {
    Start("phone");
    SignIn("rowena", true);
    for (int i = 0; i < 30; ++i) Enter((i < 9 ? "a" : "zz") + std::to_string(i), "other", 100);
    Database().SubmitScoreToLeaderBoard(100);
    EXPECT_EQ(Top().value().at(9).UserID, UserId());
    EXPECT_EQ(Rank(), 10);
}

TEST_F(Leaderboard, ANameIsEnteredAsOthersSeeIt) {
    Start("phone");
    SignIn("rowena", true);
    ChangeProfile().set_playername("\u202aRowena\u202c");  // as some keyboards write it
    Database().SubmitScoreToLeaderBoard(100);
    EXPECT_EQ(Top().value().at(0).PlayerName, "Rowena");
}

TEST_F(Leaderboard, BrokenEntriesAreLeftOutAndAFailureIsNoEmptyList) {
    Start("phone");
    server->SetValue("LEADERBOARDS/a", R"({"UserID":"a","Score":5})");
    server->SetValue("LEADERBOARDS/b", R"({"UserID":"b","PlayerName":"B","Score":7,"CountIAP":"many"})");
    ASSERT_EQ(Top().value().size(), 1u);
    route->trouble.failures = 1;
    EXPECT_FALSE(Top());
}

TEST_F(Leaderboard, TheDirectoryGetsANodeOnlyWhenItHasNone) {
    Start("phone");
    SignIn("rowena", true);
    Database().CheckDataBaseExist(UserId(), "First");
    Settle();
    Database().CheckDataBaseExist(UserId(), "Second");
    Database().CreateDataForDatabase(UserId(), "Third");
    Settle();
    EXPECT_EQ(server->Value("USERS/" + UserId()),
              R"({"UserID":")" + UserId() + R"(","PlayerName":"First","StorageUrl":"...",)" +
                  R"("LastTimePlaying":"2027-01-04 10:00 AM","AuthenticationType":"None","BattleLogIDs":[]})");
}

}  // namespace

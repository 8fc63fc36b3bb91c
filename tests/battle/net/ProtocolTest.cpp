#include <gtest/gtest.h>

#include "TwoPeers.h"
#include "battle/net/StateSnapshot.h"
#include "battle/sim/HeadlessBattle.h"
#include "engine/core/Files.h"
#include "save/BattleFolders.h"

TEST(Protocol, ExactlyOnePeerIsElectedHost) {
    struct Case {
        int pingA, idA, pingB, idB;
        bool firstHosts;
    };
    for (const Case& c : {Case{45, 1, 60, 2, true}, {60, 1, 45, 2, false}, {9, 1, 9, 2, true}, {9, 5, 9, 2, false}}) {
        TwoPeers peers({c.idA, c.pingA}, {c.idB, c.pingB});
        peers.RunFor(0.1f);
        EXPECT_EQ(peers.first.network.Role() == NETWORK_ROLE::HOST, c.firstHosts);
        EXPECT_EQ(peers.second.network.Role() == NETWORK_ROLE::HOST, !c.firstHosts);
    }
}

TEST(Protocol, BothPeersSeeTheSameBattle) {
    TwoPeers peers({11, 20}, {22, 30});
    peers.RunFor(7);
    ASSERT_TRUE(peers.first.HasStarted() && peers.second.HasStarted());
    EXPECT_TRUE(peers.first.Deploy(peers.first.Player().cards[0], {-1, 0.5f}));
    EXPECT_TRUE(peers.second.Deploy(peers.second.Player().cards[0], {1, 0.5f}));
    peers.RunFor(25);
    // The guest lags a few frames; what it has seen must be the same.
    ASSERT_GT(peers.seenBySecond.size(), 200u);
    peers.seenByFirst.resize(std::min(peers.seenByFirst.size(), peers.seenBySecond.size()));
    peers.seenBySecond.resize(peers.seenByFirst.size());
    EXPECT_EQ(peers.seenByFirst, peers.seenBySecond);
    const auto fights = [](const std::string& line) {
        return line.find("CLIENT_SET_SOLDIER_INJURE_STATE") != line.npos;
    };
    EXPECT_TRUE(std::any_of(peers.seenByFirst.begin(), peers.seenByFirst.end(), fights));
}

TEST(Protocol, TheWholeStateTravelsAsText) {
    HeadlessBattle battle({.seed = 1, .decks = {DeckOf("Swordman"), DeckOf("Giant")}});
    battle.StartFight();
    const ServerTeamSoldier& squad = battle.Place(Side::Left, SOLDIER_CLASS::Swordman, {-3.257f, 0.5f});
    const std::optional<std::string> text = WriteState(battle.Match());
    ASSERT_TRUE(text);
    EXPECT_EQ(text->find(' '), text->npos);
    const std::optional<KingdomManagerJSONData> state = ReadState(*text);
    ASSERT_TRUE(state);
    const int left = battle.Kingdom(Side::Left).KingdomID;
    const KingdomJSONData& kingdom = state->Kingdoms[size_t(left)];
    ASSERT_EQ(kingdom.TeamSoldiers.size(), 3u);
    EXPECT_EQ(kingdom.TeamSoldiers[2]->PositionX, -325);
    EXPECT_EQ(kingdom.TeamSoldiers[2]->soldiers.size(), squad.Soldiers.size());
    EXPECT_EQ(kingdom.Pillars[0].CurrentHp, battle.Kingdom(Side::Left).GetMainPillar().GetCurrentHp());
    squad.Soldiers[0]->SetCurrentHp(40000);
    EXPECT_FALSE(WriteState(battle.Match())) << "does not fit into its field";
}

// ---- pipe and record ----

TEST(Pipe, CommandsJoinTheWaitingBatchWhateverTheirFrame) {
    PipeCommandController pipe;
    EXPECT_EQ(pipe.TakeBatch(), nullptr);
    pipe.AddCommand(10, COMMAND_ID::READY, {"1"});
    pipe.AddCommand(12, COMMAND_ID::READY, {"2"});
    const std::unique_ptr<PipeCommand> batch = pipe.TakeBatch();
    EXPECT_EQ(batch->FrameIndex, 10);
    EXPECT_EQ(batch->CommandListInFrame.Size(), 2u);
}

TEST(Pipe, BattlesAreStoredInOrderAndTheNewestSevenStay) {
    const Files::ScratchFolder scratch;
    const BattleFolders folders(scratch.path);
    for (int battle = 1; battle <= 9; ++battle) {
        PipeCommandController pipe;
        // Frame 3 comes back after five others: a batch of its own, put in its place when stored.
        for (const int frame : {3, 4, 5, 6, 7, 8, 3, 8})
            pipe.AddCommandToBattleData(frame, COMMAND_ID::READY, {std::to_string(frame)});
        pipe.SetClientIDsToData("1", "2", true, 100, 90);
        pipe.SaveBattleData(folders, nullptr);  // and the player leaves at once
    }
    const std::vector<userdata::SavedBattleResultData> results = folders.LoadDataBattleResults();
    EXPECT_EQ(results.size(), 7u);
    EXPECT_FALSE(folders.LoadDataCommandById(2));
    PipeCommandController loaded;
    ASSERT_TRUE(loaded.LoadPipeList(folders, 9));
    const std::vector<float> frames(loaded.BattleData.battledataindex().begin(),
                                    loaded.BattleData.battledataindex().end());
    EXPECT_EQ(frames, (std::vector<float>{3, 3, 4, 5, 6, 7, 8}));
    EXPECT_EQ(loaded.BattleData.battledata(6), R"({"F":8,"C":[{"C":1,"P":["8"]},{"C":1,"P":["8"]}]})");
    EXPECT_FALSE(loaded.LoadPipeList(folders, 1));
}

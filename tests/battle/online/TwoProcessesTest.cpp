// Two real games and a real server, each a process of its own, over sockets.
#include <gtest/gtest.h>

#include "engine/core/Files.h"
#include "server/testing/ServerProcess.h"

TEST(TwoProcesses, PlayOneBattleFromMenuToMenu) {
    const Files::ScratchFolder folder;
    const std::string store = folder.path / "server";
    ASSERT_EQ(server::ServerProcess::Operate({"set", "Find_match_bot_low_level", "0", "--data", store}), 0);
    server::ServerProcess realm({"--data", store});

    // Both press the button in the same frame; one of them looks away as the fight begins, and soon stops playing.
    const auto script = [&](int side, const std::string& fight) {
        return std::vector<std::string>{PLAY_PROGRAM,
                                        "--seed",
                                        std::to_string(side + 1),
                                        "--pictures",
                                        folder.path,
                                        "--do",
                                        "beside " + realm.address + " " + (folder.path / "frames").string() + " " +
                                            std::to_string(side) + "; wait 0.5; tap FightBtn; wait 1.5; pace 8; " +
                                            fight + "; outcome; wait Continue; tap Continue; wait FightBtn"};
    };
    server::Process winner(script(0, "fight")), loser(script(1, "fight 0; wait 4.5; away 3; fight 8"));

    const std::string roles = winner.ReadLine() + loser.ReadLine();
    EXPECT_TRUE(roles == "hostguest" || roles == "guesthost") << roles;
    const std::string winnersOwn = winner.ReadLine(), winnersEnemy = winner.ReadLine();
    EXPECT_EQ(loser.ReadLine(), winnersEnemy);
    EXPECT_EQ(loser.ReadLine(), winnersOwn);
    EXPECT_TRUE(winnersOwn.starts_with("3 stars")) << winnersOwn;
    EXPECT_NE(winnersEnemy.find("castle 0,"), std::string::npos) << winnersEnemy;
    EXPECT_EQ(winner.End(0), 0);
    EXPECT_EQ(loser.End(0), 0);
}

// Nobody is asked, and neither game begins again while somebody is in the middle of something.
TEST(TwoProcesses, OfTwoDevicesInOneAccountTheOneThatIsTouchedHasTheKingdom) {
    const Files::ScratchFolder folder;
    server::ServerProcess realm({"--data", folder.path / "server"});
    const auto device = [&](int side, const std::string& script) {
        return std::vector<std::string>{PLAY_PROGRAM, "--pictures", folder.path, "--do",
                                        "beside " + realm.address + " " + (folder.path / "frames").string() + " " +
                                            std::to_string(side) + "; pace 8; " + script};
    };
    const std::string account = R"(account login; tap WithAccount; wait SubmitAccount; type rowena; enter; wait 0.1;
                                   type "my secret word"; )";
    server::Process phone(device(0, account + R"(enter; wait 15; tap TabShop; wait 1; wait FightBtn
                                                 tab shop; purse 500 4321; wait 15; wait ShopPage 0.1; wait 10)")),
        tablet(device(1, "wait 6; " + account + R"(tap OldAccount; tap SubmitAccount; wait TakeRemote; tap TakeRemote
                                                   wait 1; wait FightBtn; tab cards; wait 20; wait CardsPage 0.1
                                                   tap TabBattle; wait 1; wait FightBtn; expect CoinBtn 4,321)"));
    EXPECT_EQ(phone.End(0), 0);
    EXPECT_EQ(tablet.End(0), 0);
}

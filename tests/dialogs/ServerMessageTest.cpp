#include <gtest/gtest.h>

#include "Script.h"
#include "dialogs/system/ServerMsgDialog.h"
#include "profile/PlayerData.h"

namespace {
struct ServerMessage : testing::Test {
    ServerMessage() { Play("menu; quit; start; wait SplashScreen; gone SplashScreen"); }
    void Play(const std::string& script) { Script::Run(game, script); }
    Driver game;
};

TEST_F(ServerMessage, ABanCountsDownAndAGiftWaitsForItsEnd) {
    const int coins = PlayerData::Instance->PlayerDataFile->coin();
    Play("operator ban ME --hours 1 --reason Rudeness; operator gift ME --coins 100; restart; wait ServerMessageOk");
    game.Wait(2);
    game.ExpectText("ServerMessage", "Rudeness");
    game.ExpectText("ServerMessage", "59 : 5");
    Play("away 10m; away 10m; away 10m; away 10m; away 10m; away 10m; wait 2");
    EXPECT_FALSE(PlayerData::Instance->PlayerDataFile->isbanned());
    game.ExpectText("ServerMessage", "100 coins");
    Play("tap ServerMessageOk; wait 1");
    EXPECT_FALSE(ServerMsgDialog::Instance->IsShowing());
    EXPECT_EQ(PlayerData::Instance->PlayerDataFile->coin(), coins + 100);
}

TEST_F(ServerMessage, TheButtonOfABanEndsTheGame) {
    Play("operator ban ME --hours 72 --reason Rudeness; wait ServerMessageOk; tap ServerMessageOk");
    EXPECT_FALSE(game.IsRunning());
}
}  // namespace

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

TEST(RussianGift, IsCountedAsRussiansCount) {
    Driver game({.language = "ru"});
    Script::Run(game, "menu");
    struct Case {
        int coins, gems;
        const char* told;
    };
    constexpr Case CASES[] = {{500, 1, "500 монет 1 самоцвет"},
                              {21, 2, "21 монету 2 самоцвета"},
                              {13, 11, "13 монет 11 самоцветов"},
                              {1104, 112, "1104 монеты 112 самоцветов"}};
    for (const Case& c : CASES) {
        userdata::News gift;
        const auto add = [&gift](userdata::RewardItem::RewardItemID id, int value) {
            userdata::RewardItem& item = *gift.add_rewards()->mutable_item();
            item.set_id(id);
            item.set_value(value);
        };
        add(userdata::RewardItem::COIN, c.coins);
        add(userdata::RewardItem::GEM, c.gems);
        ServerMsgDialog::Instance->ShowDialog(ServerMsgDialog::MSG_TYPE::GIFT_USER, &gift);
        game.Wait(0.5f);
        game.ExpectText("ServerMessage", c.told);
        ServerMsgDialog::Instance->HideDialog();
        game.Wait(0.5f);
    }
}
}  // namespace

#include <gtest/gtest.h>

#include "MenuTour.h"
#include "Script.h"
#include "app/loading/LoadingController.h"
#include "dialogs/account/OnlineScreens.h"
#include "engine/core/Files.h"
#include "engine/core/Input.h"
#include "engine/core/Settings.h"
#include "foundation/NativeDialog.h"
#include "foundation/TimeService.h"
#include "menu/MenuWithServer.h"
#include "online/AuthenticationController.h"
#include "online/CloudSave.h"
#include "online/ServerConnection.h"
#include "online/UserFirebaseSaveData.h"
#include "online/link/DirectRoute.h"
#include "profile/PlayerData.h"
#include "server/store/Sql.h"

namespace {

constexpr const char* MAKE_ACCOUNT = R"(
    menu; account login; tap WithAccount; wait SubmitAccount
    type rowena; enter; wait 0.1; type "my secret word"; enter; wait 1
)";

const userdata::SavedPlayerData& Player() {
    return *PlayerData::Instance->PlayerDataFile;
}

// With the kingdom that this device has saved to the account.
void GoOnElsewhere(Driver& game, int coins) {
    const std::string place = "USER_DATA/" + AuthenticationController::SignedInId();
    PlayerData::Instance->WaitForDisk();
    game.Wait(1);  // the upload follows
    UserFirebaseSaveData copy = UserFirebaseSaveData::FromJson(Script::OwnServer().Value(place).value()).value();
    copy.MainData.set_coin(coins);
    std::string history = copy.History.ToText();
    copy.History = SaveHistory::FromText(history.insert(history.find(" @"), " " + std::to_string(coins) + " 1"));
    Script::OwnServer().SetValue(place, copy.ToJson());
}

TEST(AccountDialogs, ThePasswordIsNeverSeenAndTheOtherKingdomCanBeTaken) {
    Driver game;
    Script::Run(game, R"(menu; account login; tap WithAccount; tap AccountPassword; type "geheim ü")");
    EXPECT_NE(game.TextOf("AccountPassword").find("********"), std::string::npos);
    Script::Run(game, "back; wait 1; kill");

    Script::Run(game, MAKE_ACCOUNT);
    EXPECT_NE(Player().firebaseuserid(), "");
    Script::Run(game, R"(elsewhere 7 1850; kill; restart; wait TakeRemote; expect "level 7"; tap TakeRemote)");
    game.Wait(0.1f);
    EXPECT_TRUE(LoadingController::Instance->IsOverlayActive()) << "the game begins again";
    game.Wait(8);
    EXPECT_EQ(Player().level(), 7);
    Script::Run(game, "restart; wait 1");
    EXPECT_FALSE(game.Find("TakeRemote"));
    EXPECT_EQ(Player().playername(), "Rowena");
}

TEST(AccountDialogs, WhatHasHappenedElsewhereIsToldToWhoeverTakesTheDeviceUp) {
    Driver game;
    Script::Run(game, MAKE_ACCOUNT);
    Script::Run(game, "elsewhere 7 1850; wait 60");
    EXPECT_FALSE(game.Find("TakeRemote")) << "nobody is there";
    Script::Run(game, "tap TabShop; wait TakeRemote; elsewhere 9 1850; wait 1; expect RemoteKingdom 9; back; wait 1");

    Script::Run(game, "account login; tap AsDevice; wait 4; elsewhere 8 1850; wait 1; away 20m; wait TakeRemote 9");
}

// Each would make the other one's game begin again, for ever.
TEST(AccountDialogs, WhereTwoPlayAtOnceTheThirdNewBeginningInAMinuteWaitsForTheirWord) {
    Driver game;
    Script::Run(game, MAKE_ACCOUNT);
    for (int time = 0; time < 3; ++time) {
        GoOnElsewhere(game, 7000 + time);
        Script::Run(game, "wait 1; tap TabShop; wait 0.5");
        EXPECT_EQ(LoadingController::Instance->IsOverlayActive(), time < 2) << time;
        EXPECT_FALSE(game.Find("NativeToast")) << "he has been told of his account";
        if (time == 2) Script::Run(game, R"(expect "another device"; tap text:OK)");
        Script::Run(game, "wait 1; wait FightBtn");
        EXPECT_EQ(Player().coin(), 7000 + time);
    }
}

TEST(AccountDialogs, WhoReadsANoticeFirstIsNotAskedAboutTheTimeThatItTook) {
    Driver game;
    Script::Run(game, MAKE_ACCOUNT);
    GoOnElsewhere(game, 7000);
    game.Wait(1);
    NativeDialog::Alert("", "A long story.", "OK");
    for (int touch = 0; touch < 12; ++touch) {
        Input::FingerDown(0, {3, 3});
        game.Step();
        Input::FingerUp(0, {3, 3});
        game.Wait(5);
    }
    PlayerData::Instance->SavePlayerData(true);  // as when stamina comes back
    Script::Run(game, "tap text:OK; wait 2; wait FightBtn");
    EXPECT_EQ(Player().coin(), 7000);
}

// Else it costs nothing to who goes on with another device.
TEST(AccountDialogs, WhoClosesTheGameInABattleHasLostItInHisAccount) {
    const Files::ScratchFolder folder;
    const auto server = std::make_shared<online::LocalServer>(folder.path, online::LocalServer::Pace::Stepped);
    ServerConnection::route = std::make_shared<online::DirectRoute>(server);
    Driver game;
    Script::Run(game, MAKE_ACCOUNT);
    ServerConnection::route = nullptr;
    const std::string place = "USER_DATA/" + AuthenticationController::SignedInId();
    Script::Run(game, "veteran 110; tap FightBtn; wait HandCard 60; wait 8");
    game.Quit();
    EXPECT_EQ(UserFirebaseSaveData::FromJson(server->Value(place).value())->MainData.trophyexp(), 90);
}

TEST(AccountDialogs, TheKingdomInPlayIsThisDevicesWhateverTheClockWas) {
    Driver game;
    Script::Run(game, MAKE_ACCOUNT);
    const std::string place = "USER_DATA/" + AuthenticationController::SignedInId();
    Script::Run(game, "elsewhere 7 1850");
    CloudSave::Instance->cancelConflict();
    UserFirebaseSaveData copy = UserFirebaseSaveData::FromJson(Script::OwnServer().Value(place).value()).value();
    copy.SaveTimestamp += TimeService::DAY_SECONDS;
    Script::OwnServer().SetValue(place, copy.ToJson());
    Script::Run(game, R"(wait 1; account login; tap WithAccount; wait SubmitAccount; type rowena; enter; wait 0.1
                         type "my secret word"; tap OldAccount; tap SubmitAccount; wait TakeRemote
                         expect LocalKingdom "Playing now"; expect RemoteKingdom "Played:")");
}

TEST(AccountDialogs, WhoHasLostHisSaveFindsHisKingdomBeforeTheFirstLesson) {
    Driver game;
    Script::Run(game, MAKE_ACCOUNT);
    const std::string name = Player().playername();
    Script::Run(game, R"(
        restart; wait 2; kill; spoil playerdata playerdata.previous; start
        wait NativeDialog; expect playerdata.unreadable1; tap text:OK; wait TakeRemote; tap TakeRemote; wait FightBtn
    )");
    EXPECT_EQ(Player().playername(), name);
}

TEST(AccountDialogs, WhoIsSignedOutWithoutHisDoingIsTold) {
    const std::function<void()> MISHAPS[] = {
        [] { std::filesystem::remove(Files::DataFolder() / "device-secret"); },
        [] { server::SqliteStorage(Files::DataFolder() / "server").connect()->RunScript("DELETE FROM devices"); },
    };
    Driver game;
    Script::Run(game, MAKE_ACCOUNT);
    for (const auto& mishap : MISHAPS) {
        game.Quit();
        mishap();
        Script::Run(game, R"(start; wait NativeDialog; expect "This device was signed out"; tap text:OK; wait 1)");
        Script::Run(game, "account login; tap AsDevice; wait 4");
    }
}

TEST(AccountDialogs, TheBackKeyBacksOutOfAConflictAndTheDialogWorksAgain) {
    Driver game;
    Script::Run(game, MAKE_ACCOUNT);
    Script::Run(game, "elsewhere 7 1850; kill; restart; wait TakeRemote; back; wait 1");
    EXPECT_FALSE(game.Find("TakeRemote"));
    EXPECT_EQ(AuthenticationController::SignedInId(), "");
    EXPECT_EQ(Player().level(), 1);

    Script::Run(game, "account login; tap AsDevice; wait 4");
    EXPECT_NE(AuthenticationController::SignedInId(), "");
    EXPECT_FALSE(game.CanTap("AsDevice"));
    Script::Run(game, "account recover; tap LoginDialog/Close; wait 1");
    EXPECT_FALSE(game.CanTap("AsDevice"));
}

TEST(AccountDialogs, AnotherAccountCanBeReachedFromTheOneThatIsSignedIn) {
    Driver game;
    Script::Run(game, MAKE_ACCOUNT);
    const std::string rowena = AuthenticationController::SignedInId();
    Script::Run(game, R"(
        tap SettingBtn; wait 1; tap SignOutBtn; wait 4; back; wait 1; account login; tap WithAccount; wait SubmitAccount
        type bella; enter; wait 0.1; type "another word"; enter; wait 0.5; expect "Name or password is wrong."
        tap NewAccount; tap SubmitAccount; wait 3
        tap SettingBtn; wait 1; expect bella; tap OtherAccountBtn; wait WithAccount
    )");
    EXPECT_FALSE(game.CanTap("PlayAsGuest")) << "he is none";
    Script::Run(game,
                R"(tap WithAccount; wait SubmitAccount; type rowena; enter; wait 0.1; type "my secret word"; enter)");
    game.Wait(3);
    EXPECT_EQ(AuthenticationController::SignedInId(), rowena);
}

TEST(AccountDialogs, AfterASignInThatFailsThePlayerMayTryAgain) {
    MenuWithServer menu;
    auto& [folder, route, game] = menu;
    route->trouble.failures = 1000;
    Script::Run(game, "account login; tap AsDevice; wait 3");
    EXPECT_EQ(AuthenticationController::SignedInId(), "");
    route->trouble.failures = 0;
    Script::Run(game, "tap AsDevice; wait 4");
    EXPECT_NE(AuthenticationController::SignedInId(), "");
}

TEST(AccountDialogs, APackThatArrivesBeforeTheChoiceIsRevealedOnceToTheKingdomThatStays) {
    Driver game;
    Script::Run(game, MAKE_ACCOUNT);
    Script::Run(game, "store after_restart; order cf_promo_exp_1; wait StorePay; tap StorePay; elsewhere 7 1850");
    Settings::Save();  // the consent
    Script::Run(game, "kill; start; wait TakeRemote; tap TakeRemote; wait 3; gone SplashScreen");
    PlayerData::Instance->WaitForDisk();  // the goods follow a save, and a busy disk is slower than a test's seconds
    Script::Run(game, "wait TapToOpen");
    int chests = 0;
    for (int tap = 0; tap < 30 && game.Find("OpenChest"); ++tap, game.Wait(1.2f)) {
        chests += bool(game.Find("TapToOpen"));
        game.Tap("OpenChest");
    }
    EXPECT_EQ(chests, 1);
    EXPECT_EQ(Player().level(), 7);
    EXPECT_EQ(Player().promotionlevelpackowneditems_size(), 1);
}

TEST(AccountDialogs, ACopyThatTakesTheProfilesPlaceKeepsItsTagAndBeginsTheGameAgain) {
    Driver game;
    Script::Run(game, MAKE_ACCOUNT);
    UserFirebaseSaveData copy = UserFirebaseSaveData::CreateLocal();
    copy.MainData.set_coin(4321);
    copy.MainData.set_hashsave("1_2_3");
    OnlineScreens::Instance->useDataRemote(Player().firebaseuserid(), copy);
    Script::Run(game, R"(expect "Loading your kingdom"; wait 8)");
    EXPECT_EQ(Player().coin(), 4321);
    Script::Run(game, "restart; wait 1");
    EXPECT_FALSE(game.Find("TakeRemote")) << "the account holds the same copy";
    EXPECT_EQ(Player().hashsave(), "1_2_3");
}

}  // namespace

// Settings, profile, rating and the thank-you event, as a player uses them.
#include <gtest/gtest.h>

#include "MenuTour.h"
#include "Script.h"
#include "app/audio/AudioController.h"
#include "dialogs/DialogController.h"
#include "engine/core/Device.h"
#include "engine/core/Settings.h"
#include "engine/ui/InputField.h"
#include "foundation/StoredSettings.h"
#include "online/AuthenticationController.h"
#include "online/ServerConnection.h"
#include "online/link/DirectRoute.h"
#include "online/link/Link.h"
#include "profile/ChangeProfile.h"

namespace {

struct Browser : Device::Backend {
    Browser() { Device::Set(this); }
    ~Browser() override { Device::Set(nullptr); }
    bool OpenLink(const std::string& address) override { return opened.push_back(address), true; }
    std::vector<std::string> opened;
};

class PlayerDialogs : public testing::Test {
protected:
    void SetUp() override { MenuTour::StartInMenu(game); }
    void Play(const std::string& steps) { Script::Run(game, steps); }
    static const userdata::SavedPlayerData& Player() { return *PlayerData::Instance->PlayerDataFile; }

    Driver game;
};

TEST_F(PlayerDialogs, SwitchesAndLanguageOutlastARestart) {
    const bool wasHigh = PlayerData::IsHighQuality();
    Play("tap SettingBtn; wait 1; tap SoundToggle; tap MusicToggle; tap QualityBtn; wait 1.5; restart; wait 1");
    EXPECT_TRUE(PlayerData::IsSoundMute());
    EXPECT_TRUE(PlayerData::IsMusicMute());
    EXPECT_NE(PlayerData::IsHighQuality(), wasHigh);
    EXPECT_EQ(Settings::Int(PLAYER_PREF::IsMuteLogoSound), 1);

    Play("tap SettingBtn; wait 1; tap MusicToggle");
    EXPECT_EQ(AudioController::Instance->MusicSource().Volume(), AudioController::Instance->MUSIC_VOLUME);
    Play("tap LanguageBtn; wait 0.5; tap German; wait 15");
    Play(R"(tap SettingBtn; wait 1; expect LanguageBtn "Sprache: Deutsch")");
    EXPECT_FALSE(PlayerData::IsMusicMute());
}

TEST_F(PlayerDialogs, TheBackKeyLeavesTheCreditsThenTheSettings) {
    Play("tap SettingBtn; wait 1; tap CreditBtn; wait 3; back; wait 0.5");
    EXPECT_TRUE(game.CanTap("QualityBtn"));
    Play("back; wait 0.5");
    EXPECT_FALSE(game.Find("QualityBtn"));
    EXPECT_FALSE(DialogController::Instance->IsActive);
}

TEST_F(PlayerDialogs, WhatOpensWhileTheSettingsSlideAwayStays) {
    Play("tap SettingBtn; wait 1; tap SettingDialog/Close; dialog profile; wait 1");
    EXPECT_TRUE(game.CanTap("DrawAnnouncerBtn"));
    Play("back; wait 1; tap SettingBtn; wait 1; back; dialog setting; wait 1");
    EXPECT_TRUE(game.CanTap("CreditBtn"));
    Play("tap TabCard; wait 1");
    EXPECT_FALSE(game.Find("CreditBtn"));
}

TEST_F(PlayerDialogs, TheTabThatIsOpenLeadsOutOfTheSettingsAndThenRestsAgain) {
    Play("tap SettingBtn; wait 1; tap TabBattle; wait 1");
    EXPECT_TRUE(game.CanTap("FightBtn"));
    EXPECT_FALSE(game.CanTap("TabBattle"));
}

TEST_F(PlayerDialogs, ANewRankIsCelebratedWhenTheLoadingScreenHasGone) {
    ChangeProfile().set_bonustrophy(200);
    Play("load Menu; wait 1; gone LoadingOverlay");
    game.WaitUntil([&] { return bool(game.Find("RankUpDialog/Light")); }, "the new rank", 2);
    EXPECT_LT(game.Find("RankUpDialog/Light")->transform.LocalScale().x, 0.6f);
    game.Wait(1.5f);
    EXPECT_GT(game.Find("RankUpDialog/Light")->transform.LocalScale().x, 0.9f);
}

TEST_F(PlayerDialogs, SigningInTurnsTheDeviceCodeIntoTheSupportCode) {
    Play("tap SettingBtn; wait 1; tap DeviceCode/Copy");
    EXPECT_EQ(Device::Get().Clipboard(), PlayerData::GetDeviceId());
    Play("tap SecureLoginBtn; wait AsDevice; tap AsDevice; wait 6; tap SupportCode/Copy");
    EXPECT_EQ(Device::Get().Clipboard(), Player().firebaseuserid());
    Play(R"(expect AccountName "This device"; tap SignOutBtn; wait 1; expect SecureLoginBtn "Sign in")");
    EXPECT_EQ(AuthenticationController::SignedInId(), "");
}

TEST_F(PlayerDialogs, SupportTakesAMessageWhereNoMailAddressIsSet) {
    Play(R"(tap SettingBtn; wait 1; tap SupportBtn; wait 0.5; type "My dragon is gone."; tap SendSupport; wait 2)");
    EXPECT_FALSE(game.Find("SupportSheet"));
    const std::string reports = ServerConnection::OwnServer()->Operate({"reports"}).value;
    const size_t begin = reports.find('\t') + 1;
    const std::string name = reports.substr(begin, reports.find('\t', begin) - begin);
    EXPECT_NE(ServerConnection::OwnServer()->Operate({"reports", name}).value.find("My dragon is gone."),
              std::string::npos);
}

TEST_F(PlayerDialogs, TwoRenamesAndWhatIsNoNewNameCostsNone) {
    const auto rename = [&](const std::string& name) {
        game.Tap("NameInput");
        game.Find("NameInput")->Get<InputField>()->SetText(name);
    };
    Play("tap AvatarBtn; wait 1; tap NameInput; enter; wait 0.1");
    EXPECT_EQ(Player().changenametimes(), 0);

    rename("Sir Bob");
    EXPECT_EQ(game.TextOf("Player/Name").substr(0, 7), "Sir Bob");
    Play(R"(enter; wait 0.1; expect TopPanel "Sir Bob")");
    EXPECT_EQ(Player().playername(), "Sir Bob");

    for (const char* end : {"back", "tap ProfileDialog/Close", "tap 60,540"}) {
        rename("half a na");
        Play(std::string(end) + "; wait 1");
        EXPECT_EQ(Player().playername(), "Sir Bob") << end;
        Play("tap AvatarBtn; wait 1; expect Player/Name \"Sir Bob\"");
    }
    rename("half a na");
    Input::Type({Typing::Escape, {}});
    Play(R"(wait 0.1; expect Player/Name "Sir Bob")");
    for (const char* blank : {"", "  "}) {
        rename(blank);
        Play(R"(enter; wait 0.1; expect Player/Name "Sir Bob")");
    }
    EXPECT_EQ(Player().changenametimes(), 1);

    rename("a name that is far too long");
    Play("enter; wait 0.1; back; wait 1; tap AvatarBtn; wait 1");
    EXPECT_EQ(Player().playername(), "a name that is f");
    EXPECT_FALSE(game.Find("NameInput"));
}

TEST_F(PlayerDialogs, TheProfileShowsTheFirstDeckAndStoresTheAnnouncer) {
    PlayerData::Instance->SetActiveDeck(1);
    EQUIPPMENT_SLOTS::SOLDIER_CLASSES[1][0] = SOLDIER_CLASS::NoneClass;
    Play("veteran 1284; tap AvatarBtn; wait 1; expect Deck/Average 3.2; expect Deck/Card1 Swordsman");
    Play("drag 1300,300 1300,850 1; wait 1");
    EXPECT_TRUE(game.Find("MostUsed/Card2"));
    EXPECT_FALSE(game.Find("MostUsed/Card3"));

    for (int i = 0; i < 40 && Player().winnerannouncerindex() != 2; ++i) game.Tap("DrawAnnouncerBtn");
    EXPECT_EQ(Player().winnerannouncer(), "{0}, breaker of walls");
    Play("wait 0.5; expect Announcer/Line \"SILVER\u00A0I, BREAKER OF WALLS\"; back; wait 1; expect RankCard BREAKER");
}

TEST_F(PlayerDialogs, FewStarsAskWhatIsWrongAndManyLeadToTheStore) {
    Browser browser;
    Settings::Set("Link.Store", "https://store.example/game");

    Play("dialog rating; wait 1; tap RateLaterBtn; wait 1");
    EXPECT_FALSE(Player().isratedgame());
    Play("dialog rating; wait 1; tap Star3; wait SendFeedbackBtn; tap SendFeedbackBtn; wait 2.2");
    EXPECT_TRUE(Player().isratedgame());
    EXPECT_TRUE(browser.opened.empty());
    EXPECT_FALSE(DialogController::Instance->IsDialogActive());

    Play("dialog rating; wait 1; tap Star4; wait 1.4");
    EXPECT_EQ(browser.opened.size(), 1u);
    EXPECT_TRUE(DialogController::Instance->IsDialogActive());
    game.Wait(0.3f);
    EXPECT_FALSE(DialogController::Instance->IsDialogActive());
}

TEST(Feedback, IsPostedWithTheScoreAndWithoutBlanksAround) {
    struct FormService : online::DirectRoute {
        using DirectRoute::DirectRoute;
        void Fetch(online::HttpRequest request, online::HttpDone done) override {
            if (request.url != "https://forms.example/game") return DirectRoute::Fetch(request, done);
            posted += request.form;
        }
        std::string posted;
    };
    const Files::ScratchFolder folder;
    const auto service = std::make_shared<FormService>(
        std::make_shared<online::LocalServer>(folder.path, online::LocalServer::Pace::Stepped));
    Driver game;
    ServerConnection::route = service;
    MenuTour::StartInMenu(game);
    ServerConnection::route = nullptr;
    Settings::Set("Link.Feedback", "https://forms.example/game");
    ChangeProfile().set_playername("BOB");

    Script::Run(game,
                R"(dialog rating; wait 1; tap Star3; wait 1; tap FeedbackInput; type " a&b "; tap SendFeedbackBtn)");
    EXPECT_EQ(service->posted, "entry.1=" + online::UrlEncoded(PlayerData::Instance->PlayerDataFile->playerid()) +
                                   "&entry.2=BOB&entry.3=&entry.4=3&entry.5=a%26b");
}

TEST_F(PlayerDialogs, AnOldVersionLeadsToTheStoreAndEndsWhenThePlayerIsBack) {
    Browser browser;
    Settings::Set("Link.Store", "https://store.example/game");
    Play("notice update; wait UpdateButton; away 5");
    EXPECT_FALSE(game.CanTap("FightBtn"));
    Play("tap UpdateButton");
    EXPECT_EQ(browser.opened.size(), 1u);
    Play("away 5");
    EXPECT_FALSE(game.IsRunning());
}

TEST_F(PlayerDialogs, OnlyTheCodeGivesTheSkinAndOnlyOnce) {
    const int skins = Player().unlockultimateskintypes_size();
    Play(R"(dialog ultimate_thank_you; wait 1; tap CodeInput; type "cf5839 "; enter; wait 0.1; tap 1190,166)");
    EXPECT_FALSE(Player().isclaimedultimatethankyoureward());

    Play("tap 1190,286; erase 1; enter; wait 0.1; tap 1190,166; tap 1190,166; wait 1; kill; restart; wait 1");
    EXPECT_EQ(Player().unlockultimateskintypes_size(), skins + 1);
    Play("dialog ultimate_thank_you; wait 1; tap CodeInput; type CF5839; enter; wait 0.1; tap 1190,166");
    EXPECT_EQ(Player().unlockultimateskintypes_size(), skins + 1);
}

}  // namespace

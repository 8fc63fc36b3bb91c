// Clock, remote settings, design data, events, reports and reminders.
#include <gmock/gmock.h>

#include <thread>
#include "Checkout.h"

#include "Devices.h"
#include "design/GameDesignScriptableObject.h"
#include "design/TextTables.h"
#include "engine/core/Device.h"
#include "engine/core/Settings.h"
#include "foundation/NativeService.h"
#include "foundation/StoredSettings.h"
#include "foundation/TimeService.h"
#include "online/AnalyticGoogleController.h"
#include "online/Captcha.h"
#include "online/FirebaseStorageController.h"
#include "online/LocalNotify.h"
#include "online/RemoteConfigController.h"
#include "online/SaveReport.h"
#include "online/UserReportController.h"
#include "online/VertifyFirebaseController.h"
#include "save/Record.h"
#include "server/store/Store.h"

namespace fs = std::filesystem;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

struct Services : Devices, Device::Backend {
    using Devices::Backend;
    Services() { Device::Set(this); }
    ~Services() override { Device::Set(nullptr); }
    bool OpenLink(const std::string& address) override {
        opened.push_back(address);
        return true;
    }
    double SecondsSinceBoot() override { return World::RealTime(); }  // whoever sets the calendar
    std::vector<std::string> opened;
};

TEST(Durations, HaveTheirForms) {
    Object::Create("Texts")->Add<LocalizeService>()->Initialize();
    EXPECT_EQ(TimeService::TimeDurationToString(3599), "59 : 59");
    EXPECT_EQ(TimeService::TimeDurationToString(97449), "27:04:09");
    EXPECT_EQ(TimeService::TimeDurationToStringDay(59), "00 : 59");
    EXPECT_EQ(TimeService::TimeDurationToStringDay(86400), "1 day 00:00:00");
    EXPECT_EQ(TimeService::TimeDurationToStringDay(172800), "2 days 00:00:00");
    EXPECT_EQ(TimeService::HoursDurationToString(9), "0h 0m 09s");
    EXPECT_EQ(TimeService::HoursDurationToString(249), "0h 04m 09s");
    EXPECT_EQ(TimeService::HoursDurationToString(3600), "01h 00m 00s");
}

TEST(Stamps, AreTheSameForAllReadersOfAFrame) {
    World::SetNow(nullptr);
    int first = 0, second = 1;
    World::Post([&] {
        using namespace std::chrono;
        first = TimeService::GetCurrentTimeStamp();
        std::this_thread::sleep_until(ceil<seconds>(system_clock::now()) + 5ms);
        second = TimeService::GetCurrentTimeStamp();
    });
    World::Step();
    EXPECT_EQ(first, second);
    EXPECT_NE(TimeService::GetCurrentTimeStamp(), first);
}

TEST_F(Services, TheServersClockIgnoresTheDevicesAndIsAskedOncePerPeriod) {
    Start("phone");
    const int begin = TimeService::GetCurrentTimeStamp();
    int answers = 0;
    std::string lie = "soon";
    route->trouble.tamper = [&](std::string& body) {
        if (body == std::to_string(now)) body = lie, ++answers;
    };
    now += 5 * TimeService::DAY_SECONDS;
    Wait(200);
    lie = "1000";
    Wait(180);
    EXPECT_EQ(answers, 2);
    EXPECT_NEAR(TimeService::GetCurrentTimeStamp(), begin + 380, 1);

    TimeService::UseDeviceClock(true);
    EXPECT_EQ(TimeService::GetTotalDaysFromNow(begin - 10), 5);
    Start("phone");
    EXPECT_FALSE(TimeService::HasServerTime());
    TimeService::UseDeviceClock(false);
    Settle();
    EXPECT_TRUE(TimeService::HasServerTime());
}

TEST_F(Services, RemoteSettingsReplaceTheBuiltInOnes) {
    Operate({"set", "Low_level", "2"});
    Operate({"set", "Find_match_bot_medium_level", "77"});
    Operate({"set", "Find_match_wait", "20"});
    Operate({"set", "Promo_Gem_UpdateDuration", "2.5"});
    ::server::Store earlier(::server::SqliteStorage(folder.path / "server").connect());  // it took any value
    earlier.PutSetting("star_chest_per_day", "many");
    earlier.PutSetting("Promo_Coin_UpdateDuration", "2,5");
    Operate({"set", "Photon_Setting_Zone", "eu;;us"});
    Start("phone");
    for (const auto& [level, aiPercent] : {std::pair{2, 35}, {3, 77}, {9, 77}, {10, 10}}) {
        Player().set_level(level);
        EXPECT_EQ(RemoteConfigController::GetFindMatchInfos().aiPecent, aiPercent) << level;
    }
    EXPECT_EQ(RemoteConfigController::GetFindMatchInfos().secondsAlone, 20);
    EXPECT_EQ(RemoteConfigController::GetFindMatchInfos().onlineTimeOut, 22) << "the search lasts as long";
    EXPECT_EQ(RemoteConfigController::GetMaxStarChestPerDay(), 3);
    EXPECT_EQ(RemoteConfigController::GetGemPromotionInfos().UpdateDuration, 2.5f);
    EXPECT_EQ(RemoteConfigController::GetCoinPromotionInfos().UpdateDuration, 0.1f);
    EXPECT_THAT(RemoteConfigController::GetPhotonSettingBestRegion(), ElementsAre("eu", "", "us"));
}

TEST_F(Services, RemoteSettingsComeThoughTheLineHasBrokenMeanwhile) {
    Operate({"set", "star_chest_per_day", "7"});
    Start("phone", {.delay = 0.3f, .tamper = {}});
    ASSERT_EQ(RemoteConfigController::GetMaxStarChestPerDay(), 3) << "still on their way";
    route->Break();
    Wait(10);
    EXPECT_EQ(RemoteConfigController::GetMaxStarChestPerDay(), 7);
}

TEST_F(Services, TheCodeOfTheDayGoesByTheDevicesWeekday) {
    const char* const DAYS[] = {"monday", "tuesday", "wednesday", "thursday", "friday", "saturday", "sunday"};
    for (const std::string day : DAYS) Operate({"set", "code_" + day, day});
    Start("phone");  // on a Monday
    for (const char* day : DAYS) {
        EXPECT_EQ(RemoteConfigController::GetDailyQuestCode(), day);
        now += TimeService::DAY_SECONDS;
    }
}

TEST_F(Services, TheCheckTellsALostConnectionFromAnOldVersion) {
    const auto check = [this] {
        std::string heard;
        VertifyFirebaseController& checker = *VertifyFirebaseController::Instance;
        checker.UpdateNeeded.Add([&] { heard += "old"; });
        checker.StartVertify();
        checker.StartVertify([&](bool isSuccess) { heard += isSuccess ? "well" : "not"; });
        Settle();
        return heard;
    };
    Start("phone");
    EXPECT_EQ(check(), "well");
    Operate({"set", "GameVersion", "4"});
    Start("phone");
    EXPECT_EQ(check(), "oldnot");
    Start("phone", {.isGone = true, .tamper = {}});
    EXPECT_FALSE(NativeService::NetworkConnectivity());
    EXPECT_EQ(check(), "not");
}

TEST_F(Services, PublishedTablesArriveAndAreThereAtTheNextStart) {
    const fs::path tables = folder.path / "tables", file = tables / "notification.tsv";
    fs::copy(fs::path(SOURCES) / "assets/tables", tables);
    const auto rows = [] {
        if (GameDesignScriptableObject::Instance) GameDesignScriptableObject::Instance->TakeWaiting();
        return design::Rows<design::notification>().size();
    };
    const size_t shipped = rows();
    const auto putBack = [this] {
        Operate({"publish", (fs::path(SOURCES) / "assets/tables").string()});
        Start("other");
    };
    Files::Write(file, Files::Read(file).value() + "9\tnew\tnew\n");
    Operate({"publish", tables.string()});

    const std::string manifest = server->File("DESIGNS/3/gdab.manifest").value();
    server->SetFile("DESIGNS/3/gdab.manifest", R"({"sha256":"00"})");
    Start("phone");
    EXPECT_EQ(rows(), shipped);
    server->SetFile("DESIGNS/3/gdab.manifest", manifest);
    Start("phone");
    EXPECT_EQ(rows(), shipped + 1);
    putBack();
    ASSERT_EQ(rows(), shipped);
    Start("phone", {.isGone = true, .tamper = {}});
    EXPECT_EQ(rows(), shipped + 1);
    putBack();
}

TEST_F(Services, OwnFilesComeBackAndAMissingOneIsNoFailure) {
    using Download = FirebaseStorageController::Download;
    Start("phone");
    SignIn("rowena", true);
    FirebaseStorageController& storage = *Backend().Storage_GC;
    std::vector<Download> results;
    std::string text;
    storage.UploadDataWithBytes(UserId(), "note", "grüß dich", [](bool, const std::string&) {});
    storage.DownloadDataWithBytes(UserId(), "note", [&](bool, const std::string& read) { text = read; });
    for (const auto& [user, name] : {std::pair{UserId(), "note"}, {UserId(), "none"}, {"another", "note"}})
        storage.DownloadSaveFile(user, name, folder.path / "copy", [&](Download d, auto&) { results.push_back(d); });
    Settle();
    EXPECT_EQ(text, "grüß dich");
    EXPECT_THAT(results, ElementsAre(Download::Done, Download::NotThere, Download::Failed));
}

TEST_F(Services, EventsReachTheOperator) {
    Start("phone");
    Settings::Set(PLAYER_PREF::IsPassedGDPR, 0);
    AnalyticGoogleController::LogEventBattleInfo("GRAND MASTER", 3, true, false);
    Wait(30);
    EXPECT_THAT(server->Operate({"events"}).value, Not(HasSubstr("GRAND_MASTER")))
        << "the player has agreed to nothing";
    Settings::Set(PLAYER_PREF::IsPassedGDPR, 1);
    AnalyticGoogleController::LogEventHeroIfno("GOLD", SOLDIER_RACE::Human, SOLDIER_CLASS::Giant, false, 0);
    AnalyticGoogleController::LogEventShopIAP("pack", 2);
    Wait(30);
    const std::string events = server->Operate({"events"}).value;
    for (const char* sent :
         {"AA_BATTLE_VS_BOT", "Battle_3", "GRAND_MASTER", "AA_BATTLE_RANK_HERO", "Boulder", "AA_IAP"})
        EXPECT_THAT(events, HasSubstr(sent));
    EXPECT_THAT(events, Not(HasSubstr("_WIN")));
    EXPECT_THAT(events, Not(HasSubstr("_USAGE")));
    AnalyticGoogleController::LogEventHeroIfno("GOLD", SOLDIER_RACE::Human, SOLDIER_CLASS::Giant, false, 0.2);
    Wait(30);
    EXPECT_THAT(server->Operate({"events"}).value, HasSubstr("_USAGE"));
    EXPECT_TRUE(Player().isspender());
}

TEST_F(Services, AReportCanBeReadBackAndItsMailIsEscaped) {
    Start("phone");
    Player().set_coin(200);  // its bytes are no text
    UserReportController::Instance->ReportMail("help@crestfall.example");
    Settle();
    ASSERT_EQ(opened.size(), 1u);
    const std::string& mail = opened[0];
    EXPECT_TRUE(mail.starts_with("mailto:help@crestfall.example?subject=%5BCrestfall-UserReport%5D%20"));
    EXPECT_EQ(mail.find_first_of(" \n\"#+"), std::string::npos);
    const size_t begin = mail.find("DownloadURL%3D") + 14;
    const std::string name = mail.substr(begin, mail.find('%', begin) - begin);
    Files::Write(folder.path / "report", server->File("USER_REPORT/" + name).value());
    ASSERT_TRUE(SaveReport::ReadTestData(folder.path / "report"));
    EXPECT_EQ(Files::Read(folder.path / "main_test.bin"), EncodeRecord(Player()));

    route->trouble.delay = 40;
    UserReportController::Instance->ReportMail("help@crestfall.example");
    Wait(16);
    EXPECT_EQ(opened.size(), 2u);
    Wait(90);
    EXPECT_EQ(opened.size(), 2u);
}

TEST_F(Services, RemindersArePlannedAtTheEndAndWithdrawnAtTheStart) {
    const auto delaysAfterQuitting = [this] {
        LocalNotify::Instance->Quitting();
        std::vector<int64_t> delays;
        for (const auto& notification : FileNotifyBridge::Stored()) delays.push_back(notification.time - now);
        return delays;
    };
    Start("phone", {.isGone = true, .tamper = {}});
    EXPECT_THAT(delaysAfterQuitting(), ElementsAre(259200, 300));

    Player().set_breakwallchestrewardedcount(3);
    Player().set_breakwallchestdateremain(TimeService::GetCurrentTimeStamp() + 900);
    userdata::WinningChestItemData& chest = *Player().mutable_currentwinningchestitems(1);
    chest.set_chestid(1);  // takes three hours
    chest.set_state(int(WinningChestSlotState::COUNT_DOWN));
    chest.set_timestartdeploy(TimeService::GetCurrentTimeStamp());
    now += 5;
    EXPECT_THAT(delaysAfterQuitting(), ElementsAre(895, 10795, 259200));
    now += TimeService::DAY_SECONDS;
    EXPECT_THAT(delaysAfterQuitting(), ElementsAre(259200)) << "what is over is not announced";
    Start("phone");
    EXPECT_TRUE(FileNotifyBridge::Stored().empty());
}

TEST(Captcha, ACodeIsGoodForOneTry) {
    CaptchaResult result{Captcha::GenerateCaptchaCode(6), "abc"};
    const std::string code = result.CaptchaCode;
    EXPECT_EQ(code.find_first_not_of(Captcha::Letters), std::string::npos);
    EXPECT_TRUE(Captcha::ValidateCaptchaCode(code, result));
    EXPECT_FALSE(Captcha::ValidateCaptchaCode(code, result));
    EXPECT_FALSE(Captcha::ValidateCaptchaCode("", result));
    EXPECT_EQ(result.CaptchBase64Data(), "YWJj");
}

}  // namespace

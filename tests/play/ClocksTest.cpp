// What can happen to a clock, played from the first scene to the menu. Each situation begins on a Monday at ten, and
// goes on at noon of three more days. Whatever the clocks do, a player gets each day's things once a day, and a chest
// of 24 hours takes 24 hours. A new situation is one line of words:
//
//     clock TIME     the device's clock is set by so much
//     zone HOURS     the device's clock goes by a place so far east of Greenwich; one more hour: summer time begins
//     start, quit    of the game, from its first scene to the menu
//     play TIME      so much passes in the game; "sleep": while the device sleeps; "pass": while nobody plays
//     reboot         the device starts anew
//     server IS      here, late (it answers after 20 s), silent, gone; "server TIME": its clock is wrong by so much
#include <gtest/gtest.h>

#include <cstdlib>
#include <cstring>
#include <ctime>
#include <sstream>

#include "Driver.h"
#include "Script.h"
#include "engine/core/Settings.h"
#include "engine/core/World.h"
#include "foundation/StoredSettings.h"
#include "foundation/TimeService.h"
#include "foundation/TutorialSteps.h"
#include "menu/MenuController.h"
#include "menu/rules/DailyChests.h"
#include "menu/rules/WinningChest.h"
#include "online/ServerConnection.h"
#include "online/link/DirectRoute.h"
#include "profile/ChangeProfile.h"
#include "quests/rules/DailyQuestController.h"
#include "quests/rules/LoginCalendar.h"
#include "shop/offers/ShopOffers.h"
#include "shop/rules/DailyDealCountDownManager.h"
#include "shop/rules/DailyDeals.h"

namespace {

constexpr int HOUR = TimeService::HOUR_SECONDS, DAY = TimeService::DAY_SECONDS;

struct Situation {
    const char *name, *words;
    // What cannot be helped: once the device was restarted without a server to ask, nothing has counted on.
    int daysTooMany = 0, hoursFaster = 0, hoursSlower = 0;
};

class Life {
public:
    explicit Life(bool isAlone) : isAlone_(isAlone) { Zone(0); }
    ~Life() {
        game_.Quit();
        ServerConnection::route = nullptr;
        Zone(0);
    }

    void Play(const std::string& words) {
        std::istringstream line(words);
        for (std::string word, value; line >> word;) {
            if (word != "start" && word != "quit" && word != "reboot") line >> value;
            Do(word, value);
            if (!game_.IsRunning()) continue;
            game_.Step();
            Look();
        }
    }
    // In the first night the device lies asleep with the game in it, in the next the game is closed, then it stays
    // open.
    void PlayDays(int days) {
        for (int day = 1; day <= days; ++day) {
            const int64_t toNoon = MONDAY + day * DAY + 2 * HOUR - True();
            if (day % 3 == 1) Do("sleep", std::to_string(toNoon));
            if (day % 3 == 2) Do("quit", "");
            if (day % 3 != 1) game_.MoveCalendar(toNoon);
            if (!game_.IsRunning()) Do("start", "");
            game_.Wait(1);
            Look();
        }
    }

    // One of each a day.
    int MostDays() const { return std::max({logins_, gifts_, quests_, starChests_, chests_}); }
    int LeastDays() const { return std::min({logins_, gifts_, quests_, starChests_, chests_}); }
    int secondsFaster = 0, secondsSlower = 0;  // of the chest, at worst

private:
    static constexpr int64_t MONDAY = 1799056800;
    static int64_t True() { return World::Now() - HandClock::SetBy(); }
    static userdata::SavedPlayerData& Player() { return ChangeProfile(); }
    static int64_t Seconds(const std::string& text) { return int64_t(Words{{text}}.Seconds(0)); }

    static void Zone(int east) {
        const std::string zone = "HERE" + std::string(east < 0 ? "+" : "-") + std::to_string(std::abs(east));
        ::setenv("TZ", zone.c_str(), 1);
        ::tzset();
    }

    void Do(const std::string& word, const std::string& value) {
        if (word == "clock") return game_.SetClock(Seconds(value));
        if (word == "zone") return Zone(std::atoi(value.c_str()));
        if (word == "start") return Start();
        if (word == "quit") return game_.Quit();
        if (word == "reboot") return game_.RestartMachine();
        if (word == "pass") return game_.MoveCalendar(Seconds(value));
        if (word == "play") {
            game_.MoveCalendar(Seconds(value));
            return game_.Wait(3);
        }
        if (word == "sleep") {
            game_.Background(Seconds(value));
            return WaitForMenu();
        }
        ASSERT_EQ(word, "server");
        isLate_ = value == "late";
        trouble_.isSilent = value == "silent";
        trouble_.isGone = value == "gone" || isLate_;
        if (value.find_first_of("0123456789") != value.npos) serverIsWrongBy_ = Seconds(value);
        if (route_) route_->trouble = trouble_;
    }

    void Start() {
        if (!wasHere_) TakeLessons();
        if (!isAlone_) {
            route_ = std::make_shared<online::DirectRoute>(server_);
            route_->trouble = trouble_;
        }
        ServerConnection::route = route_;
        game_.Start();
        WaitForMenu();
        if (!isLate_) return;
        Look();
        game_.Wait(10);
        route_->trouble.isGone = false;
        game_.Wait(20);
    }
    void TakeLessons() {
        wasHere_ = true;
        game_.StartIn("");
        Settings::Set(PLAYER_PREF::IsPassedGDPR, 1);
        Player().set_currenttutorialstep(TUTORIAL_MAIN_STEP::COMPLETED);
        Player().set_currentdailyquestactpoint(0);
        game_.Quit();
    }
    void WaitForMenu() {
        game_.Wait(0.5f);  // after a long sleep the game begins anew
        game_.WaitUntil([] { return MenuController::Instance && MenuController::Instance->AllTabMenuInit; }, "the menu",
                        60);
        game_.Wait(1);
    }

    // Takes all that there is, as often as it is there.
    void Look() {
        if (LoginCalendar::Claim(LoginCalendar::TodayIndex())) ++logins_;
        MenuController::Instance->Offers->DailyDealCountdownManager_GO->Poll(Random::Shared());
        const DailyDeals::Deal gift = Player().dailydealslotdatas(0);
        if (DailyDeals::Buy(gift) == DailyDeals::Outcome::Done) ++gifts_;
        DailyQuestController::Instance->CheckRefreshDailyQuestItem();
        if (DailyQuestController::ActPoints() == 0) ++quests_;
        Player().set_currentdailyquestactpoint(1);
        if (Player().breakwallchestrewardedcount() == 0) ++starChests_;
        Player().set_breakwallchestrewardedcount(1);
        if (WinningChestDay::ChestsLeft() > 0) ++chests_;
        Player().set_currentwinningchestrewardthisday(GAME_SETTING::MAX_WINNING_CHEST_REWARD_PER_DAY);
        LookAtChest();
    }
    void LookAtChest() {
        WinningChest chest(0, Random::Shared());
        if (chestBegan_ != 0) {
            const int due = int(chestBegan_ + DAY - True()), left = chest.GetRemainTime(-1);
            secondsFaster = std::max(secondsFaster, due - left);
            secondsSlower = std::max(secondsSlower, left - due);
            if (due > 0) return;
        }
        userdata::WinningChestItemData record;
        record.set_tutorialchestid(-1);
        record.set_state(int(WinningChestSlotState::WAITING));
        while (chest.GetTimeWating() != DAY) {
            ASSERT_LT(record.chestid(), 20) << "no chest takes a day";
            record.set_chestid(record.chestid() + 1);
            PlayerData::Instance->SetNewCurrentWinningChestSlotData(0, record);
            chest = WinningChest(0, Random::Shared());
        }
        record.set_chestid(chest.Record().chestid());
        PlayerData::Instance->SetNewCurrentWinningChestSlotData(0, record);
        chest.StartTimer();
        chestBegan_ = True();
    }

    const bool isAlone_;
    bool wasHere_ = false, isLate_ = false;
    Driver game_{{.now = MONDAY, .mayLogErrors = true, .skipsPopUp = true, .skipsCalendar = true}};
    int64_t serverIsWrongBy_ = 0, chestBegan_ = 0;
    const Files::ScratchFolder folder_;
    const std::shared_ptr<online::LocalServer> server_ = std::make_shared<online::LocalServer>(
        folder_.path, online::LocalServer::Pace::Stepped, [this] { return True() + serverIsWrongBy_; });
    std::shared_ptr<online::DirectRoute> route_;
    online::DirectRoute::Trouble trouble_;
    int logins_ = 0, gifts_ = 0, quests_ = 0, starChests_ = 0, chests_ = 0;
};

void PlayAll(bool isAlone, std::initializer_list<Situation> situations) {
    constexpr int DAYS = 4, MINUTE = 60;
    for (const Situation& situation : situations) {
        if (const char* const only = std::getenv("CLOCKS"); only && !std::strstr(situation.name, only)) continue;
        Life life(isAlone);
        life.Play(situation.words);
        life.PlayDays(DAYS - 1);
        EXPECT_LE(life.MostDays(), DAYS + situation.daysTooMany) << situation.name;
        EXPECT_GE(life.LeastDays(), DAYS) << situation.name;
        EXPECT_LE(life.secondsFaster, situation.hoursFaster * HOUR + MINUTE) << situation.name;
        EXPECT_LE(life.secondsSlower, situation.hoursSlower * HOUR + MINUTE) << situation.name;
    }
}

TEST(Clocks, OfADeviceOnAServer) {
    PlayAll(false, {{"nothing special", "start play 3h"},
                    {"the clock is a day ahead", "clock 1d start play 3h"},
                    {"the clock is a day behind", "clock -1d start play 3h"},
                    {"the clock is 20 years behind", "clock -7300d start play 3h"},
                    {"set ahead while playing", "start play 1h clock 1d play 1h"},
                    {"set behind while playing", "start play 1h clock -1d play 1h"},
                    {"set ahead while away", "start quit pass 3h clock 1d start"},
                    {"set behind while away", "start quit pass 3h clock -1d start"},
                    {"set to 1970 and back, three times",
                     "start quit clock -20823d start quit clock 20823d start quit clock -20823d start quit "
                     "clock 20823d start quit clock -20823d start play 1h clock 20823d play 1h"},
                    {"set to 2040 and back, three times",
                     "start quit clock 5000d start quit clock -5000d start quit clock 5000d start quit "
                     "clock -5000d start quit clock 5000d start play 1h clock -5000d play 1h"},
                    {"set 400 days ahead while away, then right", "start quit clock 400d start quit clock -400d start"},
                    {"set ahead, and the phone restarted", "start quit pass 3h clock 1d reboot start"},
                    {"set behind, and the phone restarted", "start quit pass 3h clock -1d reboot start"},
                    {"a day ahead since ever, and the phone restarted", "clock 1d start quit pass 3h reboot start"},
                    {"a day behind since ever, and the phone restarted", "clock -1d start quit pass 3h reboot start"}});
}

TEST(Clocks, OfADeviceThatTravels) {
    PlayAll(false, {{"flown 14 hours east", "start quit pass 3h zone 14 start"},
                    {"flown 11 hours west", "start quit pass 3h zone -11 start"},
                    {"the zone changes east while playing", "start play 1h zone 9 play 1h"},
                    {"the zone changes west while playing", "start play 1h zone -9 play 1h"},
                    {"the zone changes while asleep", "start zone 9 sleep 3h"},
                    {"east and west three times",
                     "start quit zone 14 start quit zone -11 start quit zone 14 start quit zone -11 "
                     "start quit zone 14 start quit zone -11 start"},
                    {"summer time begins while asleep", "start zone 1 sleep 3h"},
                    {"summer time begins while away", "start quit zone 1 pass 3h start"},
                    {"winter time begins while asleep", "zone 1 start zone 0 sleep 3h"},
                    {"winter time begins while away", "zone 1 start quit zone 0 pass 3h start"},
                    // A new player's first day ends at the next midnight.
                    {"an hour before midnight", "zone 13 start play 30m", 1},
                    {"midnight passes while playing", "zone 13 start play 2h", 1},
                    {"an hour after midnight", "zone -9 start play 3h", 1}});
}

TEST(Clocks, WithAServerThatIsHardToReach) {
    PlayAll(
        false,
        {{"sleep without a network", "start server gone sleep 4h server here play 1m"},
         {"ten minutes of sleep, the network comes back late", "start server gone sleep 10m server here play 1m"},
         {"the server is late", "start quit pass 3h server late start"},
         {"the server is late, the clock ahead", "clock 1d start quit pass 3h server late start"},
         {"the server is late, the clock set ahead", "start quit pass 3h clock 1d server late start"},
         {"the server is late, the clock set behind", "start quit pass 3h clock -1d server late start"},
         {"the server is silent", "start quit pass 3h server silent start play 1h"},
         {"the server is silent, the clock set ahead", "start quit pass 3h clock 1d server silent start server here"},
         {"the server is silent, the clock set behind", "start quit pass 3h clock -1d server silent start server here"},
         {"the server is silent for days", "start quit pass 3h server silent start play 1h"}});
}

TEST(Clocks, OutOfReachOfTheServer) {
    PlayAll(false,
            {{"out of reach for days", "start quit pass 3h server gone start play 1h"},
             {"out of reach, the clock ahead since ever",
              "clock 1d start quit pass 3h server gone start server here play 1m"},
             {"out of reach, the clock behind since ever",
              "clock -1d start quit pass 3h server gone start server here play 1m"},
             {"out of reach, set ahead, and the phone restarted",
              "start quit pass 3h clock 1d reboot server gone start", 1, 24},
             {"out of reach, set behind, and the phone restarted",
              "start quit pass 3h clock -1d reboot server gone start", 0, 0, 3},
             {"out of reach, a day ahead since ever, and the phone restarted",
              "clock 1d start quit pass 3h reboot server gone start server here play 1m"},
             {"out of reach, a day behind since ever, and the phone restarted",
              "clock -1d start quit pass 3h reboot server gone start server here play 1m"},
             {"set behind out of reach, and the phone restarted",
              "start server gone quit clock -1d start quit pass 3h reboot server here start"},
             {"out of reach and set ahead, three times",
              "start server gone quit clock 1d start quit clock 1d start quit clock 1d start"},
             {"the server is a day ahead for a while", "start play 1h server 1d play 10m server 0 play 10m"},
             {"the server is a day ahead at a start", "start quit pass 1h server 1d start play 1h server 0 play 10m"}});
}

TEST(Clocks, OfWhoPlaysAlone) {
    PlayAll(true, {{"nothing special", "start play 3h"},
                   {"the clock is a day ahead", "clock 1d start play 3h"},
                   {"the clock is a day behind", "clock -1d start play 3h"},
                   {"set ahead while away", "start quit pass 3h clock 1d start"},
                   {"set behind while away", "start quit pass 3h clock -1d start"},
                   {"a day ahead, put right while away", "clock 1d start quit pass 3h clock -1d start"},
                   {"a day behind, put right while away", "clock -1d start quit pass 3h clock 1d start"},
                   {"a day ahead, put right while playing", "clock 1d start play 10m clock -1d play 10m"},
                   {"a day behind, put right while playing", "clock -1d start play 10m clock 1d play 10m"},
                   {"400 days ahead, put right while away", "clock 400d start quit pass 3h clock -400d start"},
                   {"20 years behind, put right while away", "clock -7300d start quit pass 3h clock 7300d start"},
                   {"in 1970 since ever", "clock -20823d start play 3h"},
                   {"in 2040 since ever", "clock 5000d start play 3h"},
                   {"set to 1970 and back while playing", "start play 1h clock -20823d play 1h clock 20823d play 1h"},
                   {"set to 2040 and back while playing", "start play 1h clock 5000d play 1h clock -5000d play 1h"},
                   {"ahead and back three times",
                    "start quit clock 1d start quit clock -1d start quit clock 1d start quit "
                    "clock -1d start quit clock 1d start quit clock -1d start"},
                   {"set ahead, and the machine restarted", "start quit pass 3h clock 1d reboot start", 1, 24},
                   {"set behind, and the machine restarted", "start quit pass 3h clock -1d reboot start", 0, 0, 3},
                   {"restarted in 1970, until the network tells the time",
                    "start quit pass 3h clock -20823d reboot start clock 20823d play 1m", 0, 0, 3},
                   {"2037 begins while playing", "clock 3649d start play 20h"},
                   {"flown 14 hours east", "start quit pass 3h zone 14 start"},
                   {"flown 11 hours west", "start quit pass 3h zone -11 start"},
                   {"east and west three times",
                    "start quit zone 14 start quit zone -11 start quit zone 14 start quit zone -11 "
                    "start quit zone 14 start quit zone -11 start"},
                   {"the zone changes while playing", "start play 1h zone 9 play 1h"},
                   {"summer time begins while asleep", "start zone 1 sleep 3h"},
                   {"winter time begins while away", "zone 1 start quit zone 0 pass 3h start"}});
}

}  // namespace

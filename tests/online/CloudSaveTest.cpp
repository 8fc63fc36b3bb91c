#include "online/CloudSave.h"

#include "../profile/FullDisk.h"
#include "Devices.h"
#include "design/Tables.h"
#include "foundation/StoredSettings.h"
#include "foundation/TimeService.h"
#include "menu/rules/Settlement.h"
#include "online/CloudFiles.h"
#include "online/KeptKingdoms.h"
#include "profile/ChangeProfile.h"
#include "profile/GameDataHelper.h"
#include "quests/rules/DailyQuestController.h"
#include "shop/rules/IAPManagerController.h"

namespace fs = std::filesystem;

namespace {

class Cloud : public Devices {
protected:
    // A kingdom that is known by its coins, with three different decks and the last one chosen.
    void Play(int coins, SOLDIER_CLASS leader) {
        Player().set_coin(coins);
        for (int deck = 0; deck < 3; ++deck) {
            EQUIPPMENT_SLOTS::SOLDIER_RACES[deck][5 + deck] = SOLDIER_RACE::Human;
            EQUIPPMENT_SLOTS::SOLDIER_CLASSES[deck][5 + deck] = leader;
        }
        Profile().SetActiveDeck(2);
        Profile().SavePlayerData(true);
        Settle();
    }
    void ExpectKingdom(const UserFirebaseSaveData& save, int coins, SOLDIER_CLASS leader) {
        EXPECT_EQ(save.MainData.coin(), coins);
        EXPECT_EQ(save.DeckData.deckactiveindex(), 2);
        for (int deck = 0; deck < 3; ++deck)
            EXPECT_EQ(save.DeckData.decks(deck).classes(5 + deck), int(leader)) << deck;
    }
    UserFirebaseSaveData Copy() { return UserFirebaseSaveData::FromJson(server->Value(Place()).value()).value(); }
    std::string Place() { return "USER_DATA/" + id; }
    static bool IsAsking() { return CloudSave::Instance->IsConflictPopupActive(); }

    static void OpenTill() { Object::Create("till")->Add<IAPManagerController>()->Initialize(); }
    void Buy(const char* product) {
        IAPManagerController::Instance->BuyProduct(product);
        IAPManagerController::Instance->Store->Pay();
        Settle();
    }
    void SignOut() {
        Backend().Authentication_GC->SignOut();
        FacebookManagerController::Instance->LogOut();
        Settle();
    }
    void PhoneSignsIn() {
        Start("phone");
        Play(1111, SOLDIER_CLASS::Priest);
        SignIn("rowena", true);
        id = UserId();
    }
    void TabletIsAsked() {
        PhoneSignsIn();
        Start("tablet");
        Play(2222, SOLDIER_CLASS::Lancer);
        SignIn("rowena", false);
        ASSERT_TRUE(IsAsking());
    }
    // The kingdom of the phone, played on elsewhere.
    std::string PlayedOnATablet(int coins) {
        UserFirebaseSaveData copy = Copy();
        copy.SaveDeviceId = "a-tablet";
        copy.MainData.set_coin(coins);
        std::string history = copy.History.ToText();
        copy.History = SaveHistory::FromText(history.insert(history.find(" @"), " " + std::to_string(++run) + " 1"));
        return copy.ToJson();
    }
    std::string id;
    int run = 1234;
};

TEST_F(Cloud, TheFirstSignInUploadsAndTheSameDeviceIsNeverAsked) {
    PhoneSignsIn();
    EXPECT_FALSE(IsAsking());
    ExpectKingdom(Copy(), 1111, SOLDIER_CLASS::Priest);
    EXPECT_EQ(Player().firebaseuserid(), id);
    EXPECT_EQ(int(Profile().PlayerStuffDataFile->authenticationmethod()), int(AUTHENTICATION_METHOD::Facebook));
    Settings::Reload();
    EXPECT_EQ(Settings::Int(PLAYER_PREF::HasAccount), 1) << "also after a crash";

    Start("phone");
    EXPECT_EQ(UserId(), id);
    EXPECT_FALSE(IsAsking());
    Play(1500, SOLDIER_CLASS::Priest);
    EXPECT_EQ(Copy().MainData.coin(), 1500);
}

TEST_F(Cloud, NoticesReachTheProfileThatThePlayerChooses) {
    TabletIsAsked();
    CloudSave::Instance->KeepLocal();
    Settle();
    Operate({"gift", id, "--coins", "500"});
    Operate({"trophies", id, "700"});
    Kill();

    Start("phone");
    ASSERT_TRUE(IsAsking());
    ServerNotices& notices = *ServerNotices::Instance;
    EXPECT_FALSE(Profile().HasNews(userdata::News::GIFT) || notices.IsForceResetTrophy) << "the menu would delete them";
    ASSERT_TRUE(CloudSave::Instance->useDataRemote());
    Settle();
    EXPECT_EQ(Player().coin(), 2222 + 500);
    EXPECT_EQ(Player().trophyexp(), 700);
    EXPECT_TRUE(Profile().HasNews(userdata::News::GIFT) && notices.IsForceResetTrophy);
}

TEST_F(Cloud, AFreshOrderReachesTheProfileThatThePlayerChoosesOnce) {
    const struct {
        const char* device;
        bool isKilledWhileAsked, takesCopy, signsInTheNextDay;
    } cases[] = {{"a", false, true, false}, {"b", true, true, false}, {"c", false, false, false},
                 {"d", true, false, false}, {"e", false, true, true}, {"f", true, true, true},
                 {"g", false, false, true}, {"h", true, false, true}};
    PhoneSignsIn();
    for (const auto& c : cases) {
        SCOPED_TRACE(c.device);
        Start(c.device);
        const int gems = c.takesCopy ? Copy().MainData.money() : Player().money();
        OpenTill();
        Buy("cf_gem_1");
        if (c.signsInTheNextDay) {
            Start(c.device);
            OpenTill();
            Settle();
        }
        SignIn("rowena", false);
        if (c.isKilledWhileAsked) {
            Kill();
            Start(c.device);
            OpenTill();
            Settle();
        }
        ASSERT_TRUE(IsAsking());
        c.takesCopy ? void(CloudSave::Instance->useDataRemote()) : CloudSave::Instance->KeepLocal();
        Settle();
        EXPECT_EQ(Player().money(), gems + 500);
        EXPECT_EQ(Copy().MainData.money(), gems + 500);
        EXPECT_TRUE(IAPManagerController::Instance->Store->Unconfirmed().empty());
    }
}

// The server refuses the upload with the goods: a tablet has saved meanwhile.
TEST_F(Cloud, WhatTheAccountHasNotGotYetFollowsIntoItsKingdom) {
    PhoneSignsIn();
    OpenTill();
    const int gems = Player().money(), coins = Player().coin();
    server->SetValue(Place(), PlayedOnATablet(coins));
    Operate({"gift", id, "--coins", "30"});
    ServerNotices::Instance->CheckAndAddGiftFromServer();
    Buy("cf_gem_1");
    Wait(20);
    Touch();
    ASSERT_TRUE(IsAsking());
    ServerNotices::Instance->DeleteReceivedGiftFromServer();
    Settle();
    EXPECT_TRUE(server->Value("GIFT_USER/" + id));
    CloudSave::Instance->useDataRemote();
    Settle();
    EXPECT_EQ(Player().money(), gems + 500);
    Start("phone");
    EXPECT_EQ(Player().coin(), coins + 30);
    ServerNotices::Instance->DeleteReceivedGiftFromServer();
    Settle();
    EXPECT_FALSE(server->Value("GIFT_USER/" + id));
    EXPECT_EQ(Copy().MainData.money(), gems + 500);
}

TEST_F(Cloud, OnePaymentPaysInOneAccount) {
    Start("tablet");
    SignIn("bram", true);
    PhoneSignsIn();
    OpenTill();
    const int gems = Player().money();
    SignOut();
    Buy("cf_gem_1");
    SignIn("bram", false);
    ASSERT_TRUE(IsAsking());
    CloudSave::Instance->useDataRemote();
    Settle();
    EXPECT_EQ(Player().money(), gems);
    SignOut();
    SignIn("rowena", false);
    ASSERT_TRUE(IsAsking());
    CloudSave::Instance->useDataRemote();
    Settle();
    EXPECT_EQ(Player().money(), gems + 500);
    EXPECT_EQ(Copy().MainData.money(), gems + 500);
}

// The disk is slow: the kingdom that got the goods is replaced before it was saved with them.
TEST_F(Cloud, GoodsThatNeverReachedTheDiskFollowIntoTheChosenKingdom) {
    TabletIsAsked();
    OpenTill();
    const int gems = Copy().MainData.money();
    IAPManagerController::Instance->Store->Delivered.Add([](const StoreOrder&) {
        if (IsAsking()) CloudSave::Instance->useDataRemote();
    });
    Buy("cf_gem_1");
    EXPECT_EQ(Player().coin(), 1111);
    EXPECT_EQ(Copy().MainData.money(), gems + 500);
}

TEST_F(Cloud, OldOrdersOfWhoNeverSignsInAreForgotten) {
    for (const char* product : {"cf_gem_1", "cf_gem_2"}) {
        Start("phone");
        OpenTill();
        Buy(product);
        const std::vector<GrantedOrder>& waiting = IAPManagerController::Instance->Store->Granted();
        ASSERT_EQ(waiting.size(), 1u);
        EXPECT_EQ(waiting[0].productId, product);
        now += 8 * TimeService::DAY_SECONDS;
    }
}

TEST_F(Cloud, AReplacedKingdomIsOfferedAgainAtTheNextSignIn) {
    const auto signInAgain = [&] {
        SignOut();
        SignIn("rowena", false);
    };
    PhoneSignsIn();
    Player().set_level(9);
    Play(1111, SOLDIER_CLASS::Priest);
    Start("tablet");
    Play(2222, SOLDIER_CLASS::Lancer);
    SignIn("rowena", false);
    CloudSave::Instance->KeepLocal();  // the wrong button
    Settle();
    Start("tablet");
    EXPECT_FALSE(IsAsking());
    for (int time = 0; time < 2; ++time) {
        signInAgain();
        ASSERT_TRUE(IsAsking() && CloudSave::Instance->OpenConflict()->isKept);
        EXPECT_EQ(CloudSave::Instance->OpenConflict()->dataRemote->Level, 9);
        if (time == 0) CloudSave::Instance->KeepLocal();  // once more: it is further, so he is asked until he has it
        Settle();
    }
    CloudSave::Instance->useDataRemote();
    Settle();
    ExpectKingdom(Copy(), 1111, SOLDIER_CLASS::Priest);
    for (const bool isAsked : {true, false}) {  // the lesser one is offered once
        signInAgain();
        EXPECT_EQ(IsAsking(), isAsked);
        if (IsAsking()) CloudSave::Instance->KeepLocal();
        Settle();
        EXPECT_EQ(Player().level(), 9);
    }
}

TEST_F(Cloud, OnASharedDeviceAReplacedKingdomIsOfferedToItsOwner) {
    const char* const BROTHERS[] = {"adam", "bram", "carl", "dirk"};
    for (const char* brother : BROTHERS) {
        Start(brother);
        Play(100, SOLDIER_CLASS::Lancer);
        SignIn(brother, true);
    }
    PhoneSignsIn();
    Player().set_level(9);
    Play(1111, SOLDIER_CLASS::Priest);
    Start("tablet");
    SignIn("rowena", false);
    CloudSave::Instance->KeepLocal();  // the wrong button
    Settle();
    for (const char* brother : BROTHERS) {
        SignOut();
        SignIn(brother, false);
        ASSERT_TRUE(IsAsking() && CloudSave::Instance->useDataRemote());
        Settle();
        EXPECT_FALSE(IsAsking()) << brother;
    }
    SignOut();
    SignIn("rowena", false);
    ASSERT_TRUE(IsAsking() && CloudSave::Instance->useDataRemote());
    Settle();
    ASSERT_TRUE(IsAsking() && CloudSave::Instance->OpenConflict()->isKept);
    EXPECT_EQ(CloudSave::Instance->OpenConflict()->dataRemote->Level, 9);
    CloudSave::Instance->useDataRemote();
    Settle();
    ExpectKingdom(Copy(), 1111, SOLDIER_CLASS::Priest);
}

TEST_F(Cloud, WhoChangesDevicesByTurnsIsNotAsked) {
    PhoneSignsIn();
    TabletIsAsked();
    CloudSave::Instance->useDataRemote();
    Settle();
    int coins = 5000;
    for (const char* device : {"phone", "tablet", "phone", "tablet"}) {
        Start(device);
        ASSERT_TRUE(CloudSave::Instance->IsBehind()) << device;
        CloudSave::Instance->useDataRemote();
        Settle();
        if (coins > 5000) EXPECT_EQ(Player().coin(), coins);
        WaitPlaying(40);
        Play(++coins, SOLDIER_CLASS::Priest);
    }
    Start("phone", {.isGone = true});
    WaitPlaying(70);
    Play(7777, SOLDIER_CLASS::Priest);
    Start("phone");
    EXPECT_TRUE(IsAsking() && !CloudSave::Instance->IsBehind()) << "here, too, he has gone on playing";
}

TEST_F(Cloud, WhoTakesUpADeviceAfterMonthsIsNotAsked) {
    TabletIsAsked();
    for (const char* device : {"tablet", "phone"}) {
        Start(device);
        CloudSave::Instance->useDataRemote();
        Settle();
    }
    for (size_t start = 0; start < 2 * SaveHistory::MARKS_KEPT; ++start) {
        Start("phone");
        ASSERT_FALSE(IsAsking()) << start;
    }
    Start("tablet");
    EXPECT_TRUE(CloudSave::Instance->IsBehind());
}

TEST_F(Cloud, TheAccountIsNeverAheadOfTheDisk) {
    PhoneSignsIn();
    Play(2000, SOLDIER_CLASS::Priest);
    route->trouble.failures = 1;
    Player().set_playername("Saved");
    Profile().SavePlayerData(true);
    Settle(2);
    Player().set_coin(3000);
    CloudSave::Instance->syncDataToFirebase();
    for (int frame = 0; frame < 10; ++frame) World::Step();
    EXPECT_EQ(Copy().MainData.coin(), 2000);
}

TEST_F(Cloud, NothingIsOverwrittenWhileThePlayerChooses) {
    TabletIsAsked();
    Play(3333, SOLDIER_CLASS::Lancer);
    World::TellFocus(false);
    Wait(16);
    World::TellPaused(true);
    Settle();
    ExpectKingdom(Copy(), 1111, SOLDIER_CLASS::Priest);

    Kill();
    Start("tablet");
    EXPECT_TRUE(IsAsking());
    ExpectKingdom(Copy(), 1111, SOLDIER_CLASS::Priest);
}

TEST_F(Cloud, KeepingTheDevicesProfileReplacesTheCopy) {
    TabletIsAsked();
    CloudSave::Instance->KeepLocal();
    Settle();
    ExpectKingdom(Copy(), 2222, SOLDIER_CLASS::Lancer);
    Start("tablet");
    EXPECT_FALSE(IsAsking());
    Start("phone");
    EXPECT_TRUE(IsAsking());
}

// The newest copy may hold what exists nowhere else.
TEST_F(Cloud, ANewerCopyIsNotOverwrittenUnasked) {
    const fs::path phone = folder.path / "phone", kept = folder.path / "kept", second = folder.path / "second";
    const std::pair<const char*, std::function<std::string()>> cases[] = {
        {"an older folder is put back",
         [&] {
             fs::remove_all(phone);
             fs::copy(kept, phone, fs::copy_options::recursive);
             return "phone";
         }},
        {"the folder was copied to a second computer",
         [&] {
             fs::copy(kept, second, fs::copy_options::recursive);
             return "second";
         }},
        {"the newest save is damaged", [&] {
             fs::resize_file(phone / "playerdata", 99);
             return "phone";
         }}};
    PhoneSignsIn();
    for (const auto& [name, happens] : cases) {
        SCOPED_TRACE(name);
        Start("phone");
        Play(5000, SOLDIER_CLASS::Priest);
        ASSERT_FALSE(IsAsking());
        Stop();
        fs::remove_all(kept);
        fs::copy(phone, kept, fs::copy_options::recursive);
        Start("phone");
        Wait(20);
        Play(9000, SOLDIER_CLASS::Priest);
        Kill();

        Start(happens());
        EXPECT_TRUE(IsAsking());
        Play(5001, SOLDIER_CLASS::Priest);
        EXPECT_EQ(Copy().MainData.coin(), 9000);
        CloudSave::Instance->useDataRemote();
        Settle();
        EXPECT_EQ(Player().coin(), 9000);
        Stop();
        if (!fs::exists(second)) continue;
        fs::remove_all(phone);
        fs::rename(second, phone);
    }
}

TEST_F(Cloud, WhatWasPlayedElsewhereMeanwhileIsNotOverwrittenUnasked) {
    const std::pair<const char*, std::function<void(const std::string& newer)>> cases[] = {
        {"this one slept",
         [&](const std::string& newer) {
             World::TellPaused(true);
             Settle();
             route->Break();
             server->SetValue(Place(), newer);
             World::TellPaused(false);
         }},
        {"this one had no network",
         [&](const std::string& newer) {
             route->trouble.isGone = true;
             Settle();
             server->SetValue(Place(), newer);
             Play(1300, SOLDIER_CLASS::Priest);
             route->trouble.isGone = false;
         }},
        {"both play",
         [&](const std::string& newer) {
             server->SetValue(Place(), newer);
             Settle();
         }},
        {"both save in the same moment", [&](const std::string& newer) { server->SetValue(Place(), newer); }},
        {"this one ends in that moment", [&](const std::string& newer) {
             server->SetValue(Place(), newer);
             Player().set_coin(1300);
             Profile().Quitting();
             Start("phone");
         }}};
    PhoneSignsIn();
    for (const auto& [name, happens] : cases) {
        SCOPED_TRACE(name);
        Start("phone");
        Play(1111, SOLDIER_CLASS::Priest);
        ASSERT_FALSE(IsAsking());
        happens(PlayedOnATablet(7777));
        for (int second = 0; second < 20; ++second) {
            Player().set_coin(1400 + second);
            Profile().SavePlayerData(true);
            Wait(1);
        }
        Touch();
        EXPECT_TRUE(IsAsking());
        EXPECT_EQ(Copy().MainData.coin(), 7777);
        CloudSave::Instance->KeepLocal();
        Settle();
        EXPECT_EQ(Copy().MainData.coin(), 1419);
    }
}

// Its menu is open, and saves by itself, for hours.
TEST_F(Cloud, ADeviceThatLiesThereWhileAnotherIsPlayedRestsUntilItIsTouched) {
    PhoneSignsIn();
    for (const int coins : {7000, 8000}) {
        SCOPED_TRACE(coins);
        for (int save = 0; save < 3; ++save) {
            server->SetValue(Place(), PlayedOnATablet(coins + save));
            Wait(save == 0 ? 70 : 20);
            World::TellFocus(false);
            World::TellPaused(true);
            World::TellPaused(false);
            Settle();
            EXPECT_FALSE(IsAsking());
            EXPECT_EQ(Copy().MainData.coin(), coins + save);
        }
        if (coins == 8000) Start("phone");
        Input::FingerDown(0, {});
        Input::FingerUp(0, {});
        World::Step();
        World::Step();
        if (coins == 7000)
            EXPECT_EQ(Input::Touches()[0].phase, Touch::Cancelled) << "it was meant for a kingdom that has gone on";
        Settle();
        ASSERT_TRUE(CloudSave::Instance->IsBehind());
        CloudSave::Instance->useDataRemote();
        Settle();
        EXPECT_EQ(Player().coin(), coins + 2);
        EXPECT_EQ(Copy().SaveDeviceId, PlayerData::GetDeviceId()) << "the tablet has to hear of it";
    }
}

TEST_F(Cloud, WhoHasOnlyLookedAroundIsNotAskedWhenHeComesBackFromAnotherDevice) {
    PhoneSignsIn();
    for (int second = 0; second < 50; ++second) {
        Touch();
        Wait(1);
    }
    server->SetValue(Place(), PlayedOnATablet(7777));
    Wait(60);
    Profile().SavePlayerData(true, false);  // stamina comes back
    Touch();
    ASSERT_TRUE(IsAsking());
    EXPECT_TRUE(CloudSave::Instance->IsBehind());
}

// Else he begins a battle with a kingdom that has gone on, and has to choose after it.
TEST_F(Cloud, WhoTakesADeviceUpOnASlowLineNeedNotTouchItTwice) {
    PhoneSignsIn();
    for (const float delay : {4, 1}) {
        SCOPED_TRACE(delay);
        World::TellPaused(true);
        server->SetValue(Place(), PlayedOnATablet(7777));
        route->trouble.delay = delay;
        World::TellPaused(false);
        Touch();
        Wait(15);
        EXPECT_EQ(CloudSave::Instance->IsBehind(), delay == 1) << "nobody may be there any more";
        route->trouble = {};
        Touch();
        Wait(5);
        ASSERT_TRUE(CloudSave::Instance->useDataRemote());
        Settle();
    }
}

// A look away, a short loss of the line: the next battles must not be missing in the account.
TEST_F(Cloud, EverySaveOfABattleArrivesWhateverHappensToTheLine) {
    PhoneSignsIn();
    const design::KeepTables isFighting;
    World::TellPaused(true);
    World::TellPaused(false);
    Play(2000, SOLDIER_CLASS::Priest);
    EXPECT_EQ(Copy().MainData.coin(), 2000);

    route->trouble.delay = 0.1f;
    Play(3000, SOLDIER_CLASS::Priest);
    Player().set_coin(4000);
    Profile().SavePlayerData(true);
    Settle(3);
    route->trouble.isGone = true;  // the upload is cut on its way
    Wait(3);
    EXPECT_EQ(Copy().MainData.coin(), 3000);
    route->trouble = {};
    Wait(20);
    EXPECT_EQ(Copy().MainData.coin(), 4000);
}

// In the menu, for a while without a line, and then it has slept.
TEST_F(Cloud, ADeviceThatOnlyLayThereHasNothingToAskAbout) {
    PhoneSignsIn();
    WaitPlaying(40);
    Profile().SavePlayerData(true);
    Settle();
    const std::string newer = PlayedOnATablet(7777);
    route->trouble.isGone = true;
    Wait(45);
    World::TellPaused(true);
    server->SetValue(Place(), newer);
    World::TellPaused(false);
    route->trouble.isGone = false;
    Wait(20);
    Touch();
    EXPECT_TRUE(CloudSave::Instance->IsBehind());
}

// The other device was not even started anew meanwhile, and has come further.
TEST_F(Cloud, WhoPlaysOnWithoutALineIsAskedAlsoAboutAKingdomThatHasComeFurther) {
    TabletIsAsked();
    UserFirebaseSaveData copy = Copy();
    route->trouble.isGone = true;
    ASSERT_TRUE(CloudSave::Instance->useDataRemote());
    WaitPlaying(70);
    Play(3000, SOLDIER_CLASS::Lancer);
    const int64_t further = copy.MainData.totalplayedtimeticks() + 600 * 10'000'000LL;
    copy.MainData.set_totalplayedtimeticks(further);
    const std::string history = copy.History.ToText();
    const size_t account = history.find(" @"), played = history.rfind(' ', account - 1) + 1;
    copy.History = SaveHistory::FromText(history.substr(0, played) + std::to_string(further) + history.substr(account));
    server->SetValue(Place(), copy.ToJson());
    route->trouble = {};
    Wait(20);
    Touch();
    EXPECT_TRUE(IsAsking() && !CloudSave::Instance->IsBehind());
}

TEST_F(Cloud, WhoFightsOnAndOnIsAskedBetweenTwoBattles) {
    PhoneSignsIn();
    {
        const design::KeepTables isFighting;
        server->SetValue(Place(), PlayedOnATablet(7777));
        WaitPlaying(180);
        Play(1300, SOLDIER_CLASS::Priest);
    }
    Wait(1);
    Touch();
    EXPECT_TRUE(IsAsking() && !CloudSave::Instance->IsBehind());
}

// Its end is all that the account lacks: seconds, but trophies and a chest.
TEST_F(Cloud, AWonBattleIsNotDroppedUnasked) {
    PhoneSignsIn();
    for (const bool isOver : {false, true}) {
        SCOPED_TRACE(isOver);
        Play(1111, SOLDIER_CLASS::Priest);
        {
            const design::KeepTables isFighting;
            server->SetValue(Place(), PlayedOnATablet(7777));
            WaitPlaying(10);
            if (isOver) Settlement::Close();
            Settle();
        }
        Start("phone");
        ASSERT_TRUE(IsAsking());
        EXPECT_EQ(CloudSave::Instance->IsBehind(), !isOver);
        CloudSave::Instance->useDataRemote();
        Settle();
        EXPECT_EQ(KeptKingdoms::Of(id).size(), size_t(isOver));
    }
}

// Its late save would meet that of the device that is taken up now.
TEST_F(Cloud, ADeviceThatWasPutDownSendsNothingMore) {
    PhoneSignsIn();
    Wait(60);
    for (int second = 0; second < 5; ++second) {
        Touch();
        Wait(1);
    }
    Wait(5);
    const std::string copy = server->Value(Place()).value();
    Wait(60);
    EXPECT_EQ(server->Value(Place()).value(), copy);
}

TEST_F(Cloud, APackThatFollowsBringsNoQuestionAndHoldsTheCardsThatWereSeen) {
    PhoneSignsIn();
    Object::Create("quests")->Add<DailyQuestController>();
    OpenTill();
    const auto cards = [] {
        std::string all;
        for (const auto& card : Player().equippedskintypes())
            all += std::to_string(card.soldierrace()) + "/" + std::to_string(card.soldierclass()) + "x" +
                   std::to_string(card.currentownedcardpieces()) + " ";
        return all;
    };
    std::string seen;
    {
        const design::KeepTables isFighting;
        server->SetValue(Place(), PlayedOnATablet(7777));
        Settle();
        Buy("cf_promo_exp_1");
        seen = cards();
    }
    Touch();
    ASSERT_TRUE(IsAsking() && CloudSave::Instance->IsBehind());
    ASSERT_TRUE(CloudSave::Instance->useDataRemote());
    Settle();
    Wait(5);
    EXPECT_EQ(cards(), seen);
}

// He has played elsewhere since; only stamina has come back here.
TEST_F(Cloud, AKingdomThatHasSleptIsNotTheLastPlayed) {
    PhoneSignsIn();
    route->trouble.isGone = true;
    Settlement::Close();
    Settle();
    const int64_t played = now;
    for (int minute = 0; minute < 5; ++minute, now += 60) Wait(60);  // then its screen goes dark
    Settle();
    for (int time = 0; time < 2; ++time) {
        World::TellPaused(true);
        now += 600;
        World::TellPaused(false);
        Settle();
        Profile().SaveAtEndOfFrame(false);
    }
    server->SetValue(Place(), PlayedOnATablet(7777));
    Settle();
    route->trouble = {};
    Wait(130);
    Touch();
    ASSERT_TRUE(IsAsking() && !CloudSave::Instance->IsBehind());
    EXPECT_NEAR(double(CloudSave::Instance->OpenConflict()->dataLocal.SaveTimestamp),
                double(TimeService::ConvertTimeStamp(played)), 5);
}

// He has taken it up here, looked around without a line, and played elsewhere since.
TEST_F(Cloud, AKingdomThatWasOnlyTakenUpIsNotTheLastPlayed) {
    PhoneSignsIn();
    UserFirebaseSaveData copy = UserFirebaseSaveData::FromJson(PlayedOnATablet(7777)).value();
    copy.History.lastSave -= 3600;
    server->SetValue(Place(), copy.ToJson());
    Settle();
    Touch();
    ASSERT_TRUE(CloudSave::Instance->IsBehind() && CloudSave::Instance->useDataRemote());
    Settle();
    route->trouble.isGone = true;
    WaitPlaying(70);
    server->SetValue(Place(), PlayedOnATablet(8888));
    route->trouble = {};
    Wait(20);
    Touch();
    ASSERT_TRUE(IsAsking() && !CloudSave::Instance->IsBehind());
    const CloudSave::Conflict& asked = *CloudSave::Instance->OpenConflict();
    EXPECT_LT(asked.dataLocal.SaveTimestamp, asked.dataRemote->SaveTimestamp);
}

TEST_F(Cloud, TheAnswerIsAboutTheKingdomAsItIsByThen) {
    TabletIsAsked();
    server->SetValue(Place(), PlayedOnATablet(9999));
    Settle();
    CloudSave::Instance->KeepLocal();
    Settle();
    EXPECT_EQ(Copy().MainData.coin(), 2222);
    EXPECT_EQ(KeptKingdoms::Of(id).front().MainData.coin(), 9999);
}

TEST_F(Cloud, WhatWasPaidForOrGivenOutlivesTheChoiceMadeOnAnotherDevice) {
    PhoneSignsIn();
    OpenTill();
    const int gems = Player().money();
    const std::string before = PlayedOnATablet(5000);
    Operate({"gift", id, "--coins", "30"});
    ServerNotices::Instance->CheckAndAddGiftFromServer();
    Settle();
    ServerNotices::Instance->DeleteReceivedGiftFromServer();
    Buy("cf_gem_1");
    ASSERT_EQ(Copy().MainData.money(), gems + 500);
    ASSERT_FALSE(server->Value("GIFT_USER/" + id));
    server->SetValue(Place(), before);
    Settle();
    Touch();
    ASSERT_TRUE(CloudSave::Instance->IsBehind());
    CloudSave::Instance->useDataRemote();
    Settle();
    EXPECT_EQ(Copy().MainData.coin(), 5030);
    EXPECT_EQ(Copy().MainData.money(), gems + 500);
}

TEST_F(Cloud, AGuestsGiftDoesNotFollowIntoTheAccountsThatHeVisits) {
    PhoneSignsIn();
    Start("tablet");
    Operate({"gift", PlayerData::GetDeviceId(), "--coins", "30"});
    ServerNotices::Instance->CheckAndAddGiftFromServer();
    Settle();
    SignIn("rowena", false);
    ASSERT_TRUE(IsAsking());
    CloudSave::Instance->useDataRemote();
    Settle();
    SignOut();
    EXPECT_EQ(Player().coin(), 1111);
    SignIn("rowena", false);
    EXPECT_EQ(Player().coin(), 1111);
}

TEST_F(Cloud, NoKingdomIsReplacedBeforeItsCopyIsOnTheDisk) {
    TabletIsAsked();
    {
        const FullDisk full;
        CloudSave::Instance->KeepLocal();
        EXPECT_FALSE(CloudSave::Instance->useDataRemote());
        Settle();
        EXPECT_TRUE(IsAsking());
    }
    Wait(20);
    EXPECT_EQ(Copy().MainData.coin(), 1111);
    EXPECT_EQ(Player().coin(), 2222);
    CloudSave::Instance->KeepLocal();
    Settle();
    EXPECT_EQ(Copy().MainData.coin(), 2222);
    EXPECT_EQ(KeptKingdoms::Of(id).front().MainData.coin(), 1111);
}

TEST_F(Cloud, ClosingTheQuestionLeavesTheAccountsKingdomInIt) {
    Start("other");
    Play(3333, SOLDIER_CLASS::Lancer);
    SignIn("bram", true);
    PhoneSignsIn();
    const auto signInAs = [&](const char* name) {
        Backend().Authentication_GC->SignOut();
        FacebookManagerController::Instance->LogOut();
        Settle();
        SignIn(name, false);
    };
    signInAs("bram");
    ASSERT_TRUE(IsAsking());
    CloudSave::Instance->useDataRemote();
    Settle();
    for (int time = 0; time < 3; ++time) {
        signInAs("rowena");
        ASSERT_TRUE(IsAsking()) << time;
        CloudSave::Instance->cancelConflict();
        Settle();
    }
    EXPECT_EQ(Copy().MainData.coin(), 1111);
}

TEST_F(Cloud, WhoSwitchesAccountsAtOnceFindsHisKingdomInTheFirst) {
    const auto signIn = [&](const std::string& name, bool isNew) {
        AuthenticationController& authentication = *Backend().Authentication_GC;
        const std::string address = name + "@crestfall.example";
        if (isNew)
            authentication.CreateUserWithEmailPassword(address, "a good password", {});
        else
            authentication.EmailPasswordSignIn(address, "a good password", {});
    };
    Start("tablet");
    Play(3333, SOLDIER_CLASS::Lancer);
    signIn("bram", true);
    Settle();
    for (const bool isUploadLost : {false, true}) {
        SCOPED_TRACE(isUploadLost);
        const std::string name = isUploadLost ? "rowena" : "robin";
        Start(name);
        Play(1111, SOLDIER_CLASS::Priest);
        signIn(name, true);
        while (!CloudSave::Instance->IsSettled()) World::Step();
        id = UserId();
        route->trouble.failures = isUploadLost;
        signIn("bram", false);
        Settle();
        ASSERT_TRUE(IsAsking());
        CloudSave::Instance->useDataRemote();
        Settle();
        EXPECT_EQ(Player().coin(), 3333);
        EXPECT_EQ(server->Value(Place()).has_value(), !isUploadLost);

        signIn(name, false);
        Settle();
        ASSERT_TRUE(IsAsking());
        ASSERT_TRUE(CloudSave::Instance->useDataRemote());
        Settle();
        EXPECT_EQ(Player().coin(), 1111);
        EXPECT_EQ(Copy().MainData.coin(), 1111);
    }
}

TEST_F(Cloud, WhoSignsOutFindsAllOfHisKingdomInTheAccount) {
    Start("tablet");
    Play(3333, SOLDIER_CLASS::Lancer);
    SignIn("bram", true);
    PhoneSignsIn();
    for (const bool isOffline : {false, true}) {
        SCOPED_TRACE(isOffline);
        const int coins = isOffline ? 6666 : 5555;
        route->trouble.isGone = isOffline;
        Settle();
        Player().set_coin(coins);
        CloudSave::Instance->cancelConflict();
        Settle();
        route->trouble.isGone = false;
        Wait(20);
        for (const auto& [name, theirs] : {std::pair{"bram", 3333}, std::pair{"rowena", coins}}) {
            SignIn(name, false);
            ASSERT_TRUE(IsAsking()) << name;
            ASSERT_TRUE(CloudSave::Instance->useDataRemote());
            Settle();
            EXPECT_EQ(Player().coin(), theirs);
            if (theirs != coins) CloudSave::Instance->cancelConflict();
        }
    }
}

TEST_F(Cloud, WhoPlaysOnTwoServersHasOneKingdomAndIsNotAsked) {
    const std::shared_ptr<online::LocalServer> own = server,
                                               friends = std::make_shared<online::LocalServer>(
                                                   folder.path / "friend", online::LocalServer::Pace::Stepped);
    for (int visit = 0; visit < 6; ++visit) {
        server = visit % 2 == 0 ? own : friends;
        Start("phone");
        if (visit < 2) SignIn("rowena", true);
        ASSERT_FALSE(UserId().empty());
        EXPECT_FALSE(IsAsking()) << "visit " << visit;
        id = UserId();
        Play(2000 + visit, SOLDIER_CLASS::Priest);
        EXPECT_EQ(Copy().MainData.coin(), 2000 + visit);
    }
}

TEST_F(Cloud, TheReplacedKingdomIsKept) {
    const auto coinsKept = [] {
        const auto kept = Files::Read(Files::DataFolder() / KeptKingdoms::NEWEST);
        return UserFirebaseSaveData::FromJson(kept.value()).value().MainData.coin();
    };
    TabletIsAsked();
    CloudSave::Instance->KeepLocal();
    Settle();
    EXPECT_EQ(coinsKept(), 1111);
    Start("phone");
    ASSERT_TRUE(IsAsking());
    ASSERT_TRUE(CloudSave::Instance->useDataRemote());
    Profile().WaitForDisk();
    EXPECT_EQ(coinsKept(), 1111);
    Kill();  // before the upload
    Start("phone");
    EXPECT_FALSE(IsAsking()) << "both are the same kingdom";
    EXPECT_EQ(Player().coin(), 2222);
}

TEST_F(Cloud, TakingTheCopyBringsAllThreeDecks) {
    TabletIsAsked();
    EXPECT_TRUE(CloudSave::Instance->useDataRemote());
    Settle();
    Start("tablet");
    EXPECT_FALSE(IsAsking());
    ExpectKingdom(UserFirebaseSaveData::CreateLocal(), 1111, SOLDIER_CLASS::Priest);
    ExpectKingdom(Copy(), 1111, SOLDIER_CLASS::Priest);
    EXPECT_EQ(Copy().SaveDeviceId, PlayerData::GetDeviceId());
    EXPECT_EQ(PLAYER_SCENE_DATA::SLOTS[7].soldierClass, SOLDIER_CLASS::Priest);
}

TEST_F(Cloud, BackingOutLeavesBothAsTheyWere) {
    TabletIsAsked();
    CloudSave::Instance->cancelConflict();
    Play(2223, SOLDIER_CLASS::Lancer);
    EXPECT_FALSE(FacebookManagerController::Instance->IsLoggedIn());
    Start("tablet");
    EXPECT_EQ(UserId(), "");
    EXPECT_EQ(Profile().GetValidUserUID(), PlayerData::GetDeviceId());
    ExpectKingdom(UserFirebaseSaveData::CreateLocal(), 2223, SOLDIER_CLASS::Lancer);
    ExpectKingdom(Copy(), 1111, SOLDIER_CLASS::Priest);
}

TEST_F(Cloud, AFreshProfileNeverWipesTheCopy) {
    PhoneSignsIn();
    Profile().ResetPlayerData();
    Settle();
    EXPECT_TRUE(IsAsking());
    Start("phone");
    EXPECT_TRUE(IsAsking());
    ExpectKingdom(Copy(), 1111, SOLDIER_CLASS::Priest);
}

TEST_F(Cloud, ACopyThatIsNoProfileIsNeitherAdoptedNorOverwrittenUnasked) {
    PhoneSignsIn();
    std::string wrongByte = server->Value(Place()).value();
    wrongByte.insert(wrongByte.find("MainDataRaw\":[") + 14, "256,");
    Stop();
    for (const std::string& json : {std::string("{\"Level\":"), std::string("[1]"), wrongByte,
                                    std::string(R"({"MainDataRaw":[],"StuffDataRaw":[],"DeckDataRaw":[]})")}) {
        server->SetValue(Place(), json);
        Start("phone");
        EXPECT_TRUE(IsAsking()) << json.substr(0, 60);
        EXPECT_FALSE(CloudSave::Instance->useDataRemote());
        Play(1111, SOLDIER_CLASS::Priest);
        EXPECT_EQ(server->Value(Place()), json);
    }
    CloudSave::Instance->KeepLocal();
    Settle();
    EXPECT_EQ(Copy().MainData.coin(), 1111);
}

TEST_F(Cloud, AFailedReadKeepsTheLinkAndIsTriedAgain) {
    PhoneSignsIn();
    const std::string tag = Player().hashsave();
    route->trouble.failures = 1000;
    EventSystemService::Instance->DispatchAll(AuthenticationController::FIREBASE_LOGIN, id);
    Settle();
    route->trouble.failures = 0;
    Play(1200, SOLDIER_CLASS::Priest);
    EXPECT_EQ(Copy().MainData.coin(), 1111);
    EXPECT_EQ(Player().firebaseuserid(), id);
    Wait(6);
    EXPECT_EQ(Copy().MainData.coin(), 1200);
    EXPECT_EQ(Player().hashsave(), tag);
}

TEST_F(Cloud, TheLastOfSeveralQuickSavesArrives) {
    PhoneSignsIn();
    route->trouble.delay = 1;
    for (const int coins : {1, 2, 3}) Play(coins, SOLDIER_CLASS::Priest);
    Wait(20);
    EXPECT_EQ(Copy().MainData.coin(), 3);

    const std::string copy = server->Value(Place()).value();
    Profile().RefillStamina(1);
    Wait(20);
    EXPECT_TRUE(server->Value(Place()) == copy) << "the account need not hear of what time alone brings";
}

TEST_F(Cloud, TheSaveOfAGameThatEndsArrives) {
    PhoneSignsIn();
    Player().set_coin(77);
    Profile().Quitting();
    Start("tablet");
    EXPECT_EQ(Copy().MainData.coin(), 77);
}

TEST_F(Cloud, TheWayOfSigningInIsStored) {
    Start("phone");
    std::optional<bool> outcome;
    const auto note = [&](bool isSuccess, AUTHENTICATION_METHOD) { outcome = isSuccess; };
    Backend().Authentication_GC->FacebookSignIn("no token of ours", note);
    Settle();
    EXPECT_EQ(outcome, false);
    Backend().Authentication_GC->FirebaseSignIn(note, AUTHENTICATION_METHOD::GooglePlayGame);
    Settle();
    EXPECT_EQ(outcome, true);
    Start("phone");
    EXPECT_EQ(int(Profile().PlayerStuffDataFile->authenticationmethod()), int(AUTHENTICATION_METHOD::GooglePlayGame));
}

TEST_F(Cloud, ALinkedAddressLeadsIntoTheSameAccount) {
    Start("phone");
    Backend().Authentication_GC->AnonymousSignIn({});
    Settle();
    id = UserId();
    bool isLinked = false;
    Backend().Authentication_GC->LinkWithEmailPasswordCredential("r@crestfall.example", "a good password",
                                                                 [&](bool isDone, auto&) { isLinked = isDone; });
    Settle();
    EXPECT_TRUE(isLinked);
    EXPECT_FALSE(Backend().Authentication_GC->User->isAnonymous);
    Start("tablet");
    Backend().Authentication_GC->EmailPasswordSignIn("r@crestfall.example", "a good password", {});
    Settle();
    EXPECT_EQ(UserId(), id);
}

TEST_F(Cloud, TheThreeFilesTravelThroughTheStorage) {
    PhoneSignsIn();
    std::optional<bool> outcome;
    const auto run = [&](Routine routine) {
        outcome.reset();
        StartGlobalRoutine(std::move(routine));
        Settle();
        return outcome;
    };
    const auto note = [&](bool isSuccess) { outcome = isSuccess; };
    EXPECT_EQ(run(GameDataHelper::DownloadPlayerFilesFromServerCoroutine(note)), false);
    route->trouble.failures = 1;
    EXPECT_EQ(run(GameDataHelper::UploadPlayerDataFilesToServerCoroutine(note)), false);
    EXPECT_EQ(run(GameDataHelper::UploadPlayerDataFilesToServerCoroutine(note)), true);
    int64_t storedXp = 0;
    run(GameDataHelper::DownloadCheckfileFromServerCoroutine([&](int, int64_t syncXp) { storedXp = syncXp; }));
    EXPECT_EQ(storedXp, Profile().PlayerStuffDataFile->syncxp());
    Play(5, SOLDIER_CLASS::Lancer);
    EXPECT_EQ(run(GameDataHelper::DownloadPlayerFilesFromServerCoroutine(note)), true);
    ExpectKingdom(UserFirebaseSaveData::CreateLocal(), 1111, SOLDIER_CLASS::Priest);
}

TEST_F(Cloud, OfTheProfileAndTheStoredFilesTheOneThatHasComeFurtherStays) {
    PhoneSignsIn();
    std::optional<bool> isAdopted;
    const auto compare = [&] {
        isAdopted.reset();
        GameDataHelper::CheckCompareVersionData([&](bool adopted) { isAdopted = adopted; });
        Settle();
        return isAdopted;
    };
    EXPECT_EQ(compare(), false) << "nothing is stored yet: ours is";
    Play(5, SOLDIER_CLASS::Lancer);
    Profile().AddSyncXp(-1);
    route->trouble.failures = 1;
    EXPECT_EQ(compare(), false);
    EXPECT_EQ(Player().coin(), 5) << "nobody knows what is stored";
    EXPECT_EQ(compare(), true);
    EXPECT_EQ(Player().coin(), 1111);

    Profile().IncreaseSyncXp();
    Play(7, SOLDIER_CLASS::Lancer);
    EXPECT_EQ(compare(), false);
    Profile().AddSyncXp(-1);
    Play(8, SOLDIER_CLASS::Lancer);
    EXPECT_EQ(compare(), true);
    EXPECT_EQ(Player().coin(), 7);
}

// Once its kingdom has been put into a second account, that one's own must not get the goods as well.
TEST_F(Cloud, APaymentDoesNotFollowIntoASecondAccountsOwnKingdom) {
    Start("tablet");
    Play(3333, SOLDIER_CLASS::Priest);
    SignIn("bram", true);
    PhoneSignsIn();
    OpenTill();
    const int gems = Player().money();
    Buy("cf_gem_1");
    for (const bool isReplaced : {true, false}) {
        SignOut();
        SignIn("bram", false);
        ASSERT_TRUE(IsAsking());
        isReplaced ? CloudSave::Instance->KeepLocal() : void(CloudSave::Instance->useDataRemote());
        Settle();
    }
    EXPECT_EQ(Player().coin(), 3333);
    EXPECT_EQ(Player().money(), gems);
}

// As the menu does after a long sleep.
TEST_F(Cloud, WhoWakesWithoutALineIsInTheAccountSoonAfterItIsBackAndIsAskedNothing) {
    TabletIsAsked();
    CloudSave::Instance->useDataRemote();
    Settle();
    route->trouble.isGone = true;
    Wait(10);
    World::TellPaused(true);
    World::TellPaused(false);
    CloudSave::Instance->TakeUp();
    Wait(300);
    Play(5555, SOLDIER_CLASS::Priest);
    route->trouble.isGone = false;
    Wait(30);
    EXPECT_FALSE(IsAsking());
    EXPECT_EQ(Copy().MainData.coin(), 5555);
}

TEST_F(Cloud, AKingdomOfANewerVersionEndsTheQuestion) {
    TabletIsAsked();
    UserFirebaseSaveData newer = UserFirebaseSaveData::FromJson(PlayedOnATablet(9999)).value();
    newer.StuffData.set_gameversion(GAME_SETTING::LASTEST_VERSION + 1);
    server->SetValue(Place(), newer.ToJson());
    Settle();
    CloudSave::Instance->KeepLocal();
    Settle();
    EXPECT_EQ(Copy().MainData.coin(), 9999);
}

}  // namespace

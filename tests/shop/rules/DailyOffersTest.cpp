// The daily deals and the golden card of the day, without a screen.
#include <map>
#include <set>

#include "../../design/EditedTables.h"
#include "../../design/NewPlayer.h"
#include "cards/rules/Decks.h"
#include "design/Cards.h"
#include "foundation/TimeService.h"
#include "foundation/TutorialSteps.h"
#include "online/ServerConnection.h"
#include "online/link/DirectRoute.h"
#include "quests/rules/DailyQuestController.h"
#include "save/StoredCard.h"
#include "shop/rules/Catalogue.h"
#include "shop/rules/DailyDealCountDownManager.h"
#include "shop/rules/DailyDeals.h"
#include "shop/rules/IAPManagerController.h"
#include "shop/rules/ShopGoldenCardController.h"

namespace {

class DailyOffers : public NewPlayer {
protected:
    using Deal = DailyDeals::Deal;
    using Outcome = DailyDeals::Outcome;
    static constexpr int HOUR = TimeService::HOUR_SECONDS, DAY = TimeService::DAY_SECONDS;
    enum { GIFT, CHEST, COMMON, RARE };

    DailyOffers() {
        World::SetNow([this] { return now_; });
        Object::Create("quests")->Add<DailyQuestController>()->Initialize();
        Object::Create("till")->Add<IAPManagerController>()->Initialize();
        Player().set_timebeginshowdailydealiap(Midnight());
        Player().set_breakwallchestdateremain(Midnight());
        Player().set_shopcardgoldenbegincounttime(TimeService::GetCurrentTimeStamp() - DAY);
    }
    ~DailyOffers() override { World::SetNow({}); }
    static int Midnight() { return TimeService::GetNextDaysMidnight(1); }
    static Deal At(int place) { return Player().dailydealslotdatas(place); }
    void GoTo(int stamp) { now_ += stamp - TimeService::GetCurrentTimeStamp(); }

    void OpenGoldenGates() {
        Player().set_currenttutorialstep(TUTORIAL_MAIN_STEP::BATTLE_6);
        for (const AvatarShopItem& skin : DesignHelper::GetDesignAllShopAvatarSkinItem())
            if (PlayerData::Instance->GetNumSoldierUnlocked() < 10)
                PlayerData::Instance->UnlockCharacterCardPiece(skin.Kind, 1);
        Player().mutable_unlockgoldenskintypes()->DeleteSubrange(0, Player().unlockgoldenskintypes_size());
    }
    SOLDIER_CLASS NextGoldenCard() {
        golden_->Poll();
        now_ += DAY;
        return ReadCard(Player().shopcardgoldenitems(Player().shopcardgoldencurrentdaycount())).SoldierClass;
    }

    int64_t now_ = 1'800'000'000;
    Ref<DailyDealCountDownManager> timer_ = Object::Create("deals")->Add<DailyDealCountDownManager>();
    Ref<ShopGoldenCardController> golden_ = Object::Create("golden")->Add<ShopGoldenCardController>();
};

TEST_F(DailyOffers, TheGiftIsDrawnByWeight) {
    const auto weigh = [](const char* first, const char* second, const char* third) {
        const std::string table = "daily_deal_free_offer";
        return std::vector<CellEdit>{{table, 0, "appear_rate", first},
                                     {table, 1, "appear_rate", second},
                                     {table, 5, "appear_rate", third},
                                     {table, 6, "appear_rate", "0"}};
    };
    {
        const EditedTables tables(weigh("1", "0", "3"));
        std::map<int, int> timesByWeight;
        for (int i = 0; i < 4000; ++i) ++timesByWeight[DailyDeals::GetNewDailyDealFreeOfferItem(chance).appearrate()];
        EXPECT_EQ(timesByWeight.size(), 2u);
        EXPECT_NEAR(timesByWeight[1], 1000, 100);
    }
    const EditedTables tables(weigh("0", "0", "0"));
    DailyDeals::BeginDay(chance);
    EXPECT_EQ(DailyDeals::PlaceOf(DailyDeals::OnOffer().front()), CHEST);
}

TEST_F(DailyOffers, TheMenuFindsANewDayByItsOwnThreshold) {
    struct Case {
        const char* name;
        int toMidnight, starChestAfterMidnight;
        bool isNewDay;
    };
    for (const Case& c : {Case{"the last second", 1, 0, false},
                          {"midnight", 0, 0, true},
                          {"days later", -3 * DAY, 0, true},
                          {"the star chest was first", -HOUR, DAY, true},
                          {"the star chest is late", HOUR, -DAY, false}}) {
        now_ += 2 * DAY;
        DailyDeals::BeginDay(chance);
        ASSERT_EQ(DailyDeals::Buy(At(GIFT)), Outcome::Done);
        const std::string chest = At(CHEST).name();
        Player().set_breakwallchestdateremain(Midnight() + c.starChestAfterMidnight);
        GoTo(Midnight() - c.toMidnight);
        EXPECT_TRUE(DailyDealCountDownManager::CatchUp(chance));
        EXPECT_EQ(!DailyDeals::IsBought(At(GIFT)), c.isNewDay) << c.name;
        EXPECT_EQ(At(CHEST).name() != chest, c.isNewDay) << c.name;
        EXPECT_EQ(Player().timebeginshowdailydealiap(), Midnight()) << c.name;
    }
}

TEST_F(DailyOffers, MidnightReplacesTheDealsOnceAndLeavesTheStarChestItsNewDay) {
    int renewals = 0;
    timer_->Renewed.Add([&] { ++renewals; });
    DailyDealCountDownManager::CatchUp(chance);
    ASSERT_EQ(DailyDeals::OnOffer().size(), 6u) << "a new player has deals on the first day";
    const Deal oldChest = At(CHEST);
    const int midnight = Midnight();
    for (const int second : {-1, 0, 1}) {
        GoTo(midnight + second);
        timer_->Poll(chance);
        EXPECT_EQ(renewals, second >= 0);
    }
    PlayerData::Instance->WaitForDisk();
    EXPECT_TRUE(PlayerData::Instance->IsOnDisk());
    EXPECT_EQ(Player().breakwallchestdateremain(), midnight);

    Player().set_coin(100000);
    Player().set_money(100000);
    EXPECT_EQ(DailyDeals::BuyChest(oldChest), Outcome::Gone);
    EXPECT_FALSE(DailyDeals::IsBought(At(CHEST)));

    for (const int later : {-HOUR, HOUR}) {
        Player().set_breakwallchestdateremain(Midnight() + later);
        timer_->Poll(chance);
        EXPECT_EQ(Player().breakwallchestdateremain(), Midnight() + std::max(0, later));
        EXPECT_EQ(Player().timebeginshowdailydealiap(), Midnight() + std::max(0, later));
    }
}

TEST_F(DailyOffers, NoDayBeginsBeforeTheServerHasToldTheTime) {
    DailyDeals::BeginDay(chance);
    now_ += DAY;
    const Files::ScratchFolder folder;
    ServerConnection::route = std::make_shared<online::DirectRoute>(
        std::make_shared<online::LocalServer>(folder.path, online::LocalServer::Pace::Stepped));
    Object::Create("server")->Add<ServerConnection>()->Initialize();
    ServerConnection::route = nullptr;
    Object::Create("time")->Add<TimeService>()->Initialize();
    EXPECT_FALSE(DailyDealCountDownManager::CatchUp(chance));
    timer_->Poll(chance);
    EXPECT_EQ(DailyDeals::SecondsLeft(), 0);

    for (int frame = 0; frame < 10; ++frame) World::Step();
    EXPECT_TRUE(DailyDealCountDownManager::CatchUp(chance));
    EXPECT_GT(DailyDeals::SecondsLeft(), 0);
}

TEST_F(DailyOffers, PiecesAreSoldOnceToWhoHasTheLevelAndTheCoins) {
    DailyDeals::BeginDay(chance);
    const Deal deal = At(COMMON);
    const CharacterSoldierKind card = ReadCard(deal.soldierkind());
    PlayerData::Instance->UnlockCharacterCardPiece(card, 1);
    const auto pieces = [&] {
        return PlayerData::Instance->GetCurrentNumBoughtPieceOfSolder(card.SoldierRace, card.SoldierClass);
    };
    const int before = pieces();
    Player().set_coin(deal.coinprice() - 1);
    EXPECT_EQ(DailyDeals::Buy(deal), Outcome::TooDear);
    EXPECT_FALSE(DailyDeals::IsBought(deal));
    Player().set_coin(deal.coinprice());
    EXPECT_EQ(DailyDeals::Buy(deal), Outcome::Done);
    EXPECT_EQ(Player().coin(), 0);

    Player().set_coin(100000);
    EXPECT_EQ(DailyDeals::Buy(deal), Outcome::Gone);
    EXPECT_EQ(DailyDeals::Buy(At(RARE)), Outcome::Gone);
    EXPECT_EQ(Player().coin(), 100000);
    EXPECT_EQ(pieces(), before + deal.value());
    Player().set_level(At(RARE).requirelevel());
    EXPECT_EQ(DailyDeals::Buy(At(RARE)), Outcome::Done);
}

TEST_F(DailyOffers, TheGoldenDayWaitsForTutorialCardsAndClock) {
    const auto dayAfterPoll = [&] {
        golden_->Poll();
        return Player().shopcardgoldencurrentdaycount();
    };
    Player().set_currenttutorialstep(TUTORIAL_MAIN_STEP::COMPLETED);
    EXPECT_EQ(dayAfterPoll(), -1) << "too few cards";
    OpenGoldenGates();
    Player().set_currenttutorialstep(TUTORIAL_MAIN_STEP::BATTLE_5);
    EXPECT_EQ(dayAfterPoll(), -1);
    OpenGoldenGates();
    EXPECT_EQ(dayAfterPoll(), 0);
    now_ += DAY - 1;
    EXPECT_EQ(dayAfterPoll(), 0);
    for (const int day : {1, 2, 3, 4, 5, 6, 7, 8, 0}) {
        now_ += day == 1 ? 1 : 30 * DAY;
        EXPECT_EQ(dayAfterPoll(), day);
        EXPECT_EQ(dayAfterPoll(), day);
    }
}

TEST_F(DailyOffers, GoldenCardsAreFavouritesFirstThenThoseOfTheDeck) {
    using enum SOLDIER_RACE;
    using enum SOLDIER_CLASS;
    OpenGoldenGates();
    const CharacterSoldierKind favourites[] = {{Spell, FrozenField}, {Orc, Bazooka}, {Elf, Angel},  {Undead, Dragon},
                                               {Elf, Treant},        {Orc, Beast},   {Orc, Shaman}, {Elf, Grove}};
    int picks = 20;
    for (const CharacterSoldierKind& card : favourites)
        for (int i = --picks; i > 0; --i)
            PlayerData::Instance->IncreaseNumPickOfSoldier(card.SoldierRace, card.SoldierClass);
    WriteCard({Elf, Angel}, *Player().add_unlockgoldenskintypes());

    const Deck deck = Decks::Active();
    for (const SOLDIER_CLASS card : {Dragon, Treant, Beast, Shaman}) EXPECT_EQ(NextGoldenCard(), card);
    for (size_t slot = 0; slot < 5; ++slot) EXPECT_EQ(NextGoldenCard(), deck[slot].SoldierClass);

    WriteCard({Undead, Dragon}, *Player().add_unlockgoldenskintypes());
    Decks::Swap(0, 1);
    for (const SOLDIER_CLASS card : {Treant, Beast, Shaman, Grove, deck[0].SoldierClass})
        EXPECT_EQ(NextGoldenCard(), card) << "the deck's days keep their cards";
}

}  // namespace

/*
 * Runs the coin and gem promotions against the clock, from the conditions for a first showing
 * through its end, the wait, the purchase and the next offer. Each fixture holds its promotion in
 * a Watched, so isShown is what a screen would have heard, and IsShownAfter passes time, polls and
 * reads it. What has to survive a restart is kept in the player's profile, while the retrigger
 * flags hold back the next showing until Restart sets them. One test polls all four timed offers
 * together while the remote settings are still on their way.
 */
#include "OfferWorld.h"
#include "engine/core/Files.h"
#include "online/ServerConnection.h"
#include "online/link/DirectRoute.h"
#include "shop/rules/Offers.h"
#include "shop/rules/OffersOnSale.h"
#include "shop/rules/PackOffers.h"
#include "shop/rules/ShopCoinPromotionController.h"
#include "shop/rules/ShopGemPromotionController.h"

namespace {

class CoinPromotion : public OfferWorld {
protected:
    using Coins = ShopCoinPromotionController;
    // An empty purse counts as short of coins, so a test that says nothing about coins gets its
    // offer.
    CoinPromotion() { player->set_coin(0); }
    bool IsShownAfter(int seconds) {
        Pass(seconds);
        coins->Poll();
        return coins.isShown;
    }
    Watched<Coins> coins{chance};
};

// Until BATTLE_6 the promotion stays in INIT. Afterwards it rests in IDLE until the purse is low
// enough, and the limit is inclusive: 201 coins are too many, 200 are not.
TEST_F(CoinPromotion, WaitsForTheTutorialAndForAPlayerShortOfCoins) {
    player->set_currenttutorialstep(TUTORIAL_MAIN_STEP::BATTLE_5);
    EXPECT_FALSE(IsShownAfter(DAY));
    EXPECT_EQ(player->currentcoinpromotionstate(), Coins::INIT);

    player->set_currenttutorialstep(TUTORIAL_MAIN_STEP::BATTLE_6);
    player->set_coin(201);
    EXPECT_FALSE(IsShownAfter(0));
    EXPECT_EQ(player->currentcoinpromotionstate(), Coins::IDLE);

    player->set_coin(200);
    PlayerData::Instance->RetriggerCoinPromotion = false;  // holds back only those after the first
    EXPECT_TRUE(IsShownAfter(0));
}

// The day ends exactly at 24 hours. With less than an hour left the text changes from hours,
// minutes and seconds to minutes and seconds.
TEST_F(CoinPromotion, LastsADayAndSaysHowLong) {
    ASSERT_TRUE(IsShownAfter(0));
    EXPECT_EQ(coins->GetTimeString(), "Ends in 24:00:00");
    EXPECT_TRUE(IsShownAfter(DAY - 1));
    EXPECT_EQ(coins->GetTimeString(), "Ends in 00 : 01");
    EXPECT_FALSE(IsShownAfter(1));
    EXPECT_EQ(coins->GetTimeString(), "00h 00m 00s");
    EXPECT_FALSE(Coins::OnSale());
}

TEST_F(CoinPromotion, AnotherPackComesAfterFourHoursTheSameAfterTwoDaysAndNoneWithoutARestart) {
    ASSERT_TRUE(IsShownAfter(0));
    ASSERT_FALSE(IsShownAfter(DAY));
    // Two days count from the end of the showing, the moment of the poll before.
    EXPECT_FALSE(IsShownAfter(2 * DAY - 1));
    EXPECT_TRUE(IsShownAfter(1));
    EXPECT_EQ(player->currentcoinpromotionid(), 0);

    ASSERT_FALSE(IsShownAfter(DAY));
    // 300 trophies open pack 1. A different pack has to wait just four hours, so it comes long
    // before pack 0 could return.
    player->set_trophyexp(300);
    EXPECT_FALSE(IsShownAfter(4 * HOUR - 1));
    EXPECT_TRUE(IsShownAfter(1));
    EXPECT_EQ(player->currentcoinpromotionid(), 1);

    PlayerData::Instance->RetriggerCoinPromotion = false;
    ASSERT_FALSE(IsShownAfter(DAY));
    // Even a month doesn't help while the flag is false. After Restart the offer comes without
    // further time, as the wait is long over.
    EXPECT_FALSE(IsShownAfter(30 * DAY));
    Restart();
    EXPECT_TRUE(IsShownAfter(0));
}

// Buy compares the item with what is on sale now. A price that differs or an offer already sold
// gives Over, and too few gems give TooDear; neither touches the purse.
TEST_F(CoinPromotion, IsSoldOnceAndOnlyAtThePriceThatWasShown) {
    ASSERT_TRUE(IsShownAfter(0));
    const CoinPromotionShopItem item = *Coins::OnSale();
    player->set_money(item.Price - 1);
    EXPECT_EQ(coins->Buy(item), Coins::Sale::TooDear);

    player->set_money(item.Price);
    CoinPromotionShopItem older = item;
    // One gem cheaper, so the purse would be enough; the refusal must come from the price that no
    // longer matches.
    --older.Price;
    EXPECT_EQ(coins->Buy(older), Coins::Sale::Over);
    EXPECT_EQ(player->coin(), 0);

    Pass(HOUR);
    EXPECT_EQ(coins->Buy(item), Coins::Sale::Bought);
    EXPECT_EQ(player->money(), 0);
    // The purchase counts as the end of the showing, an hour after it began, so the wait starts
    // from there.
    EXPECT_EQ(player->coinpromotionlastshowtimes(0), TimeService::GetCurrentTimeStamp());
    EXPECT_FALSE(coins.isShown);

    // Enough gems for a second one, to show that the sale is over and the purse is not the reason.
    player->set_money(item.Price);
    EXPECT_EQ(coins->Buy(item), Coins::Sale::Over);
    EXPECT_EQ(player->coin(), 1000);
}

TEST_F(CoinPromotion, LastsWithoutAServerAsLongAsThePlayerHasBeenTold) {
    remote->Activate({{"Promo_Coin_ItemAvailableMinutes", "4320"}});
    ASSERT_TRUE(IsShownAfter(0));
    // Takes the place of the controller that knew the 4320 minutes. The new one has received no
    // settings, so the three days must come from what was kept at publication.
    FirebaseModuleManagerController::Instance->RemoteConfig_GC =
        Object::Create("next start")->Add<RemoteConfigController>();
    coins->ReadTimings();
    EXPECT_TRUE(IsShownAfter(3 * DAY - 1));
    EXPECT_FALSE(IsShownAfter(1));
}

// The operator has prolonged them all, and the server takes its time to say so.
TEST_F(OfferWorld, AnOfferOutlastsAStartThatStillWaitsForTheSettings) {
    const Files::ScratchFolder folder;
    // Pace::Stepped keeps the server's answers from coming at once, so the settings are still
    // awaited when the offers are polled.
    ServerConnection::route = std::make_shared<online::DirectRoute>(
        std::make_shared<online::LocalServer>(folder.path, online::LocalServer::Pace::Stepped));
    Object::Create("server")->Add<ServerConnection>()->Initialize();
    // The route is static. Cleared here, it does not reach the tests that run after this one.
    ServerConnection::route = nullptr;
    PlayerData::Instance->SetCurrentMap(MINI_MAP::ICE);
    player->set_level(2), player->set_coin(0);
    Watched<ShopCoinPromotionController> coins{chance};
    Watched<ShopGemPromotionController> gems{chance};
    Watched<LandPackOffer> land{chance};
    Watched<LevelPackOffer> level{chance};
    const auto areShown = [&] {
        for (TimedOffer* offer :
             std::initializer_list<TimedOffer*>{&*coins.offer, &*gems.offer, &*land.offer, &*level.offer})
            offer->Poll();
        return std::array{coins.isShown, gems.isShown, land.isShown, level.isShown};
    };
    constexpr std::array ALL{true, true, true, true}, NONE{false, false, false, false};
    // Gem offers begin on the second day, so all four can be on show only after a day has passed.
    Pass(DAY);
    ASSERT_EQ(areShown(), ALL);

    remote->IsFetchSuccessful = false;
    // Reads the timings again as a start would, now with the settings unfetched.
    for (TimedOffer* offer :
         std::initializer_list<TimedOffer*>{&*coins.offer, &*gems.offer, &*land.offer, &*level.offer})
        offer->ReadTimings();
    // Longer than the usual 24 hours, and than the 16 of a level pack. The offers stay because the
    // settings might have prolonged them.
    Pass(30 * HOUR);
    EXPECT_EQ(areShown(), ALL);
    EXPECT_TRUE(OffersOnSale::LandPack(false) && OffersOnSale::LevelPack(false));
    // Coins and gems get 4320 minutes in all, which is 72 hours. The packs get a negative
    // reduction: 2880 minutes more make 72 hours for the land pack and 64 for the level pack.
    remote->Activate({{"Promo_Coin_ItemAvailableMinutes", "4320"},
                      {"Promo_Gem_ReduceTimeAvailable", "4320"},
                      {"Promo_Land_Pack_ReduceTimeAvailable", "-2880"},
                      {"Promo_Level_Pack_ReduceTimeAvailable", "-2880"}});
    EXPECT_EQ(areShown(), ALL);
    EXPECT_TRUE(OffersOnSale::LandPack(false) && OffersOnSale::LevelPack(false));
    // 30 and 42 hours make 72, the longest of the four lengths, so every offer has reached its
    // end.
    Pass(42 * HOUR);
    EXPECT_EQ(areShown(), NONE);
}

class GemPromotion : public OfferWorld {
protected:
    using Gems = ShopGemPromotionController;
    // Level 2 is the lowest that gets gem offers, so the tests begin with that condition met.
    GemPromotion() { player->set_level(2), player->set_money(0); }
    bool IsShownAfter(int seconds) {
        Pass(seconds);
        gems->Poll();
        return gems.isShown;
    }
    // Returns a copy, so an order taken from it stays the same when the profile moves on to the
    // next offer.
    userdata::GemPromotionItemData Offer() const { return player->currentgempromotionitem(); }
    Watched<Gems> gems{chance};
};

// Both conditions must hold. At level 1 the full day is not enough, and at level 2 the offer comes
// without waiting any longer.
TEST_F(GemPromotion, BeginsOnTheSecondDayAndAtTheSecondLevel) {
    EXPECT_FALSE(IsShownAfter(DAY - 1));
    player->set_level(1);
    EXPECT_FALSE(IsShownAfter(1));
    player->set_level(2);
    EXPECT_TRUE(IsShownAfter(0));
}

// Each row follows from isBought in the row before: a purchase leads on to the next regular
// product, a refusal to a reduced one. A second refusal in a row goes back to the start, cf_gem_1.
TEST_F(GemPromotion, TheChainForksByWhetherTheLastOfferWasBought) {
    struct Link {
        const char* product;
        int gems;
        bool isBought;
    };
    constexpr Link CHAIN[] = {{"cf_gem_1", 750, true},         {"cf_gem_2", 1800, false},
                              {"cf_hdeal_gem_2", 1200, true},  {"cf_gem_3", 3750, false},
                              {"cf_hdeal_gem_2", 1200, false}, {"cf_gem_1", 750, false}};
    Pass(DAY);
    for (const Link& link : CHAIN) {
        Restart();
        ASSERT_TRUE(IsShownAfter(0)) << link.product;
        // Cleared during the showing, so that nothing follows a purchase until the next round
        // calls Restart.
        PlayerData::Instance->RetriggerGemPromotion = false;
        EXPECT_EQ(Gems::OnSale()->IDInStore, link.product);
        EXPECT_EQ(Gems::OnSale()->Value, link.gems);
        if (link.isBought) {
            EXPECT_EQ(DeliverGems(Offer()), link.gems);
            gems->SetRemoveCurrentGemPromotionItem();
            EXPECT_FALSE(IsShownAfter(HOUR)) << "not before a restart";
            continue;
        }
        EXPECT_TRUE(IsShownAfter(DAY - 1));
        EXPECT_FALSE(IsShownAfter(1));
        // The flag is set again first, so the four hours are the only thing that can still hold
        // the offer back.
        Restart();
        EXPECT_FALSE(IsShownAfter(4 * HOUR - 1));
        // Completes the four hours without a poll; the first check of the next round sees the new
        // offer.
        Pass(1);
    }
    // The two rows that were bought, 1950 gems together. Offers that ran out have paid nothing.
    EXPECT_EQ(player->money(), 750 + 1200);
    const auto& used = player->currentgempromotionfirstpurchaseitems();
    EXPECT_EQ(std::vector(used.begin(), used.end()), (std::vector{1, 2, 3, 72, -1, -1}));
}

// Between order and delivery the offer runs out and its successor goes on sale. The delivery must
// pay the 750 gems of the first and must not count as a purchase of the second.
TEST_F(GemPromotion, ALateDeliveryBringsWhatWasOrderedAndLeavesTheNextOfferOnSale) {
    ASSERT_TRUE(IsShownAfter(DAY));
    const userdata::GemPromotionItemData ordered = Offer();
    ASSERT_FALSE(IsShownAfter(DAY));
    ASSERT_TRUE(IsShownAfter(4 * HOUR));

    EXPECT_EQ(DeliverGems(ordered), 750);
    // Removes the current item only if it was bought, so the offer that followed stays on show.
    gems->SetRemoveCurrentGemPromotionItem();
    EXPECT_TRUE(IsShownAfter(0));
    EXPECT_EQ(Gems::OnSale()->IDInStore, "cf_hdeal_gem_1");
}

}  // namespace

// The till and the store, without a screen.
#include <numeric>

#include <gtest/gtest.h>

#include "../../profile/FreshProfile.h"
#include "design/BorrowedTables.h"
#include "design/EditedTables.h"
#include "design/Progression.h"
#include "engine/core/HandClock.h"
#include "profile/GameDataHelper.h"
#include "quests/rules/DailyQuestController.h"
#include "shop/rules/Catalogue.h"
#include "shop/rules/IAPManagerController.h"
#include "shop/rules/Offers.h"
#include "shop/rules/OrderTerms.h"

namespace {

// Runs purchases through the till and its store. Buy places an order and pays for it, Wait steps
// the world so that deliveries, saves and confirmations can happen, and Reopen replaces the till
// as a restart would. The profile stays in memory across Reopen, while open orders come back from
// the store_orders file. An order is closed when the goods are in a profile that has reached the
// disk, which is why Wait ends by waiting for it.
class Till : public testing::Test {
protected:
    Till() { Open(); }

    void Open() {
        till = Object::Create("till")->Add<IAPManagerController>();
        till->Initialize();
    }
    // The old till has to be gone before the new one is made, so that two never serve the same
    // orders.
    void Reopen() {
        till->object().Destroy();
        Open();
    }
    void Buy(std::string_view product) {
        // Only places the order. It is Pay or Cancel on the store that answers for the player.
        till->BuyProduct(product);
        till->Store->Pay();
    }
    static void Wait(float seconds) {
        // Sixty frames make a second, so 0.1 seconds are 6 frames. Wait(0) runs no frame and just
        // lets the disk finish.
        for (int frame = 0; frame < seconds * 60; ++frame) World::Step();
        PlayerData::Instance->WaitForDisk();
    }

    // Asks for exactly one copy, so a book delivered twice fails as well.
    static bool HasBook(const auto& books, int level) {
        return std::ranges::any_of(books, [&](const auto& book) { return book.id() == level && book.number() == 1; });
    }

    FreshProfile player;
    Ref<IAPManagerController> till;
};

// Every sale is tried with one coin or gem too few and then with the exact price. The refusal
// comes first, because the goods must still be absent at that point.
TEST_F(Till, SellsForExactlyThePriceAndNotForLess) {
    constexpr CharacterSoldierKind DRAGON{SOLDIER_RACE::Undead, SOLDIER_CLASS::Dragon};
    const PlayerData& profile = *PlayerData::Instance;
    player->set_maxremainstaminaforenterbattle(30);
    // Seven points short of 30, which matches the price of 7 gems in the stamina row.
    player->set_remainstaminaforenterbattle(23);
    const int stones = player->talentstone();
    bool isNew = false;
    const struct {
        const char* name;
        bool isForCoins;
        int price;
        // hasGoods may be empty. For such rows the test relies on the return value, the purse and
        // the sync count.
        std::function<bool()> buy, hasGoods;
    } cases[] = {
        {"land", false, DesignHelper::GetDesignMapMoney(MINI_MAP::ICE), [&] { return till->BuyMap(MINI_MAP::ICE); },
         [&] { return profile.IsMapUnlocked(MINI_MAP::ICE); }},
        {"xp book", false, 9, [&] { return till->BuyXpTomeBook(XP_TOME_BOOK(1), 9); },
         [&] { return HasBook(player->playerxptomebookremain(), 1); }},
        {"trophy book", false, 9, [&] { return till->BuyTrophyTomeBook(TROPHY_TOME_BOOK(2), 9); },
         [&] { return HasBook(player->playertrophytomebookremain(), 2); }},
        {"skin", false, 50, [&] { return till->BuyGoldenAvatar(50, DRAGON); },
         [&] { return profile.IsUnlockGoldenSkin(DRAGON.SoldierRace, DRAGON.SoldierClass); }},
        {"stickers", false, 5, [&] { return till->BuyStickerSet(5, STICKER_SET::StickerQueen); },
         [&] { return std::ranges::count(player->unlockablestickersets(), userdata::STICKER_QUEEN) == 1; }},
        {"stamina", false, 7, [&] { return till->BuyFullStamina(); },
         [&] { return player->remainstaminaforenterbattle() == 30; }},
        {"coins", false, 500, [&] { return till->BuyTradingCoin(500, 70); }, [&] { return player->coin() == 70; }},
        {"stones", false, 8, [&] { return till->BuyTradingTalentStone(8, 3); },
         [&] { return player->talentstone() == stones + 3; }},
        {"pieces", true, 12,
         [&] { return till->BuySoldierPiece(3, 4, DRAGON.SoldierRace, DRAGON.SoldierClass, isNew); },
         [&] { return isNew && profile.IsUnlockCard(DRAGON); }},
        {"chest of books", false, 4, [&] { return till->BuyTreasureTomeBook(4); }, {}},
        {"chest for gems", false, 4, [&] { return till->BuyDailyDealOfferChestItemByGem(4); }, {}},
        {"chest for coins", true, 4, [&] { return till->BuyDailyDealOfferChestItemByCoin(4); }, {}},
        {"deal", true, 4, [&] { return till->BuyDailyDealCardPieceItem(4); }, {}},
    };
    for (const auto& c : cases)
        for (const bool isEnough : {false, true}) {
            SCOPED_TRACE(c.name);
            // isEnough counts as 0 or 1 here, so the purse holds the price or one less.
            const int purse = c.price - !isEnough;
            // The other currency is 0, so a sale that asks for the wrong one can't go through.
            player->set_money(c.isForCoins ? 0 : purse);
            player->set_coin(c.isForCoins ? purse : 0);
            const int64_t sync = profile.PlayerStuffDataFile->syncxp();
            EXPECT_EQ(c.buy(), isEnough);
            EXPECT_EQ(c.isForCoins ? player->coin() : player->money(), isEnough ? 0 : purse);
            EXPECT_EQ(c.hasGoods ? c.hasGoods() : isEnough, isEnough);
            // A sale raises the sync count by exactly one, a refusal leaves it alone.
            EXPECT_EQ(profile.PlayerStuffDataFile->syncxp(), sync + isEnough);
        }

    player->set_money(49);
    EXPECT_FALSE(till->BuyGoldenAvatar(50, DRAGON)) << "owned, but the purse is asked first";
    // The skin is owned by now: the call succeeds and takes nothing, as the 49 gems at the end
    // show.
    EXPECT_TRUE(till->BuyGoldenAvatar(49, DRAGON));
    // A negative price must be refused, since subtracting it would add gems to the purse.
    EXPECT_FALSE(till->BuyTradingCoin(-5, 1));
    // 65536 times 65536 is 2 to the power of 32, which becomes 0 in 32 bits. The empty coin purse
    // could pay that, so the product has to be checked in a wider type.
    EXPECT_FALSE(till->BuySoldierPiece(1 << 16, 1 << 16, DRAGON.SoldierRace, DRAGON.SoldierClass, isNew));
    EXPECT_EQ(player->money(), 49);
}

// Each kind of trouble is checked at three moments: after 6 frames, after 3 more seconds and after
// a restart. The 2 second delay falls between the first two.
TEST_F(Till, WhatIsPaidForArrivesOnce) {
    const struct {
        const char* name;
        StorePurchaseService::Trouble trouble;
        int soon, later, afterRestart;  // gems
    } cases[] = {
        {"at once", {}, 500, 500, 500},
        {"fails", {.fails = true}, 0, 0, 0},
        {"late", {.delay = 2}, 0, 500, 500},
        {"twice", {.deliversTwice = true}, 500, 500, 500},
        {"after a restart", {.waitsForRestart = true}, 0, 0, 500},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        player->set_money(0);
        // Set again for every row, because the Reopen of the row before brought a new till.
        till->Store->trouble = c.trouble;
        Buy("cf_gem_1");
        Wait(0.1f);
        EXPECT_EQ(player->money(), c.soon);
        Wait(3);
        EXPECT_EQ(player->money(), c.later);
        Reopen();
        Wait(0.1f);
        EXPECT_EQ(player->money(), c.afterRestart);
        // Failed orders are closed as well; nothing may stay behind for the next row.
        EXPECT_TRUE(till->Store->Unconfirmed().empty());
    }
    // Five rows, of which one fails. The order that was delivered twice counts once.
    EXPECT_EQ(player->listpurchasesuccess_size(), 4);
}

// One unreadable line must not stop the order after it, and must not be lost either.
TEST_F(Till, ADamagedOrderIsKeptForWhoCanReadIt) {
    till->Store->trouble.waitsForRestart = true;
    Buy("cf_gem_1");
    Buy("cf_gem_2");
    const std::filesystem::path book = Files::DataFolder() / "store_orders";
    std::string lines = Files::Read(book).value();
    lines[0] = 'x';
    // The damaged line including its line break, to be found again unchanged.
    const std::string damaged = lines.substr(0, lines.find('\n') + 1);
    Files::Write(book, lines);
    // The damage may be logged as an error here, so the log is silenced for the rest of the test.
    const Log::SinkGuard quiet([](LogLevel, std::string_view) {});
    Reopen();
    Wait(0.1f);
    EXPECT_TRUE(till->Store->Unconfirmed().empty());
    EXPECT_THAT(Files::Read(book).value(), testing::StartsWith(damaged));
}

// The store may be told that an order is done once a save that contains the grant is on the disk.
// A save that was begun before the grant does not count, even if it succeeds afterwards.
TEST_F(Till, AnOlderSaveConfirmsNothing) {
    PlayerData& profile = *PlayerData::Instance;
    // Lets any earlier save finish, so the one started below is the save the test is about.
    Wait(0);
    till->BuyProduct("cf_gem_1");
    till->Store->Pay();
    profile.SavePlayerData(true);
    GameDataHelper::Finish();  // this one is through, and the profile has yet to hear of it

    const std::filesystem::path obstacle = Files::DataFolder() / "save.ready";  // a folder's name: the disk refuses
    Files::Write(obstacle, "");
    const Log::SinkGuard quiet([](LogLevel, std::string_view) {});
    for (int frame = 0; frame < 5; ++frame) World::Step();
    Wait(0.1f);
    // The goods are granted in memory and the order is noted, yet the store still holds it open
    // because that note has not been saved.
    EXPECT_EQ(player->grantedorders_size(), 1);
    EXPECT_EQ(till->Store->Unconfirmed().size(), 1u);

    std::filesystem::remove(obstacle);
    // Leaves time for the save to be tried again now that the way is free.
    Wait(16);
    EXPECT_TRUE(till->Store->Unconfirmed().empty());
}

// The attempts are 0.6 seconds apart and delivery takes 1 second. The second attempt meets an
// order on its way, the third and fourth meet a sticker set that is owned.
TEST_F(Till, NothingIsOrderedTwiceThatIsOwnedOrOnItsWay) {
    const int64_t sync = PlayerData::Instance->PlayerStuffDataFile->syncxp();
    till->Store->trouble.delay = 1;
    for (int attempt = 0; attempt < 4; ++attempt, Wait(0.6f)) Buy("cf_treant_sticker");
    Wait(2);
    EXPECT_EQ(player->listpurchasesuccess_size(), 1);
    EXPECT_EQ(std::ranges::count(player->unlockablestickersets(), userdata::STICKER_TREANT), 1);
    // The one delivery moves the sync count by two; the three refused attempts add nothing.
    EXPECT_EQ(PlayerData::Instance->PlayerStuffDataFile->syncxp(), sync + 2);
}

// A callback belongs to the order placed after it was set. Cancelling drops it, so buying the same
// product again without a new callback calls nobody.
TEST_F(Till, TheCallbackHearsOfItsOwnOrderOnly) {
    int calls = 0;
    const auto listen = [&] { till->SetBuyCallBack([&](bool) { ++calls; }); };
    listen();
    till->BuyProduct("cf_gem_1");
    till->Store->Cancel();
    Buy("cf_gem_1");
    Wait(0.1f);
    EXPECT_EQ(calls, 0) << "cancelled";

    till->Store->trouble.delay = 1;
    Buy("cf_gem_0");
    // The delay applies to orders placed from now on: cf_gem_0 still comes after 1 second,
    // cf_gem_1 after 2.
    till->Store->trouble.delay = 2;
    listen();
    Buy("cf_gem_1");
    // Falls between the two deliveries, at 1.5 seconds.
    Wait(1.5f);
    EXPECT_EQ(calls, 0) << "an earlier order has come";
    Wait(1);
    EXPECT_EQ(calls, 1);
}

// A payment may take days, and the tables and offers of those days are others.
TEST_F(Till, ThePlayerGetsWhatHeWasPromised) {
    constexpr const char* PRODUCTS[] = {"cf_gem_1", "cf_promo_land_3", "cf_promo_exp_1"};
    // Adds gems, coins and chest items into one number, since the test compares totals and needs
    // no split by kind.
    const auto promised = [](const userdata::OrderTerms& terms) {
        return std::accumulate(terms.soldpack().chest().begin(), terms.soldpack().chest().end(),
                               terms.gems() + terms.coins(),
                               [](int sum, const userdata::RewardItem& item) { return sum + item.value(); });
    };
    const auto owned = [&] {
        // A new card uses up its first piece, which is then missing from currentownedcardpieces.
        // Counting each card as one piece makes the sum comparable with what the chests promised.
        int pieces = player->equippedskintypes_size();  // the first piece is the card
        for (const auto& card : player->equippedskintypes()) pieces += card.currentownedcardpieces();
        return player->money() + player->coin() + pieces;
    };
    Object::Create("quests")->Add<DailyQuestController>();
    till->Store->trouble.waitsForRestart = true;
    int expected = owned();
    // Asking passes the order with its terms while the player is being asked, so expected is built
    // from the promise and not from the tables.
    const ListenerKey key =
        till->Store->Asking.Add([&](const StoreOrder& order) { expected += promised(OrderTerms::In(order).value()); });
    for (const char* product : PRODUCTS) Buy(product);
    till->Store->Asking.Remove(key);
    // Makes sure that the promises were really added up. Without this, a listener that was never
    // called would let the last comparison pass with nothing delivered.
    EXPECT_GT(expected, owned() + 10000);
    // Changed after the orders and before their delivery: fewer gems, a land pack whose product id
    // is gone, and another sum of coins. None of it may show in what arrives.
    const EditedTables later({{"iap", 1, "value", "400"},
                              {"promo_land_pack", 2, "id_store", "cf_promo_land_9"},
                              {"promo_exp_offer", 0, "coin", "7"}});
    Reopen();
    Wait(0.2f);
    EXPECT_EQ(owned(), expected);
    EXPECT_TRUE(till->Store->Unconfirmed().empty());
}

// While borrowed tables are in place the till holds deliveries back, even over a full second. Once
// they are returned, the order goes through within a few frames.
TEST_F(Till, WhatArrivesDuringAReplayWithOlderTablesWaitsForItsEnd) {
    // Looked up before the tables are borrowed, so it is the amount of the usual ones.
    const int before = player->money(), gems = DesignHelper::GetDesignGemByIapID("cf_gem_1");
    auto older = design::BorrowedTables::Take(ShippedWith({}));
    Buy("cf_gem_1");
    Wait(1);
    EXPECT_EQ(player->money(), before);
    older.reset();
    Wait(0.1f);
    EXPECT_EQ(player->money(), before + gems);
}

TEST_F(Till, AnUnknownProductBringsNothingAndStaysOpen) {
    // The till goes first, so that the file written next is what the new one reads at its start.
    till->object().Destroy();
    // One order for a product the shop does not know, two lines that can't be read as orders, the
    // second because 9x is no number, and one good order at the end.
    Files::Write(Files::DataFolder() / "store_orders",
                 "7 :Y2Zfb2dyZV9zdGlja2Vy :\nnonsense\n9x :Y2ZfZ2VtXzA= :\n8 :Y2ZfZ2VtXzA= :\n");
    const int gems = player->money(), sets = player->unlockablestickersets_size();
    Open();
    int timesTold = 0;
    // The new till has its own event, so the listener is added after Open and before the first
    // frame.
    till->UnknownOrderKept.Add([&] { ++timesTold; });
    Wait(0.1f);
    // The good order comes through although it stands last, behind the unknown and the unreadable
    // ones.
    EXPECT_EQ(player->money(), gems + 80);
    EXPECT_EQ(player->unlockablestickersets_size(), sets);
    EXPECT_EQ(player->listpurchasesuccess_size(), 1);
    EXPECT_EQ(timesTold, 1);
    // The unknown product stays open as an order. The 9x line is not counted among them, but its
    // text is still in the file.
    ASSERT_EQ(till->Store->Unconfirmed().size(), 1u);
    EXPECT_EQ(till->Store->Unconfirmed()[0].productId, "cf_ogre_sticker");
    EXPECT_THAT(Files::Read(Files::DataFolder() / "store_orders").value(), testing::HasSubstr("9x :Y2ZfZ2VtXzA= :"));
}

// Every product id in the three tables needs a price in the store, or an offer would stand there
// without one.
TEST_F(Till, TheStoreKnowsThePricesThatTheOffersShow) {
    using Store = StorePurchaseService;
    for (const auto& products : {DesignHelper::GetDesignAllIAPStoreIDs(), DesignHelper::GetDesignLevelPackiAPStoreIDs(),
                                 DesignHelper::GetDesignLandPackiAPStoreIDs()})
        for (const std::string& product : products) EXPECT_GT(Store::WholePrice(product), 0) << product;
    EXPECT_EQ(Store::PriceText("cf_promo_land_2"), "$5.99");
    // 50 percent off means that the price before was double: 4.99 becomes 9.98.
    EXPECT_EQ(Store::PriceTextBeforeDiscount("cf_promo_exp_3", 50), "$9.98");
    EXPECT_EQ(Store::PriceTextBeforeDiscount("cf_hdeal_gem_4", 50), "$49.99") << "as the same gems cost beside it";
    EXPECT_EQ(IAPManagerController::PriceText("cf_reward_x2", 2.5f), "$ 2.5");
}

// Day, month and year without separators. At 23:30 in Greenwich it is already the 6th further
// east, so a local date would give another text there.
TEST_F(Till, ThePurchaseLogNamesTheDayInGreenwich) {
    const HandClock clock(1772753400);  // 5 March 2026, 23:30
    EXPECT_EQ(IAPManagerController::CreateLogIAP("cf_gem_1"), "cf_gem_1-05032026");
}

}  // namespace

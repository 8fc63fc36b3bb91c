/*
 * Checks the functions that choose and price what the shop offers: daily deals, card pieces,
 * packs, and the coin and gem promotions. They are called directly on a new player's profile, with
 * no offer objects or polling between. Choices made by chance are drawn many times and collected
 * in a set or list, so that a test sees both that every expected result turns up and that nothing
 * else does. Where a rule depends on a table value, EditedTables replaces that value from its
 * declaration on.
 */
#include "profile/ChangeProfile.h"
#include "shop/rules/Offers.h"

#include <set>

#include <gmock/gmock.h>

#include "design/Cards.h"
#include "design/EditedTables.h"
#include "design/NewPlayer.h"
#include "profile/RewardCards.h"
#include "save/StoredCard.h"

using namespace DesignHelper;
using Offers = NewPlayer;

// The order counts as well as the content, because the vectors are compared element by element.
TEST_F(Offers, GiftsAreCoinsOrGems) {
    std::vector<std::pair<int, int>> gifts;
    for (const auto& deal : GetDesignAllAvailableDailyDealFreeOfferItems(13))
        gifts.emplace_back(deal.type(), deal.value());
    EXPECT_EQ(gifts, (decltype(gifts){
                         {userdata::COINS, 20}, {userdata::COINS, 60}, {userdata::GEMS, 5}, {userdata::GEMS, 8}}));
    EXPECT_TRUE(GetDesignAllAvailableDailyDealFreeOfferItems(0).empty());
}

// The price depends on the land: treasure_9 costs 5400 coins in HOLLY and 9500 in ICE. With 50
// coins and 300 gems that chest is offered for gems alone, with 20000 coins and no gems for coins
// alone. An empty purse still gets an offer, in either currency.
TEST_F(Offers, TheChestOfTheDayFitsThePurse) {
    using Prices = std::set<std::tuple<std::string, int, int>>;
    const struct {
        int coins, gems;
        // The chest that is on offer now. It does not come again at once: with treasure_2 current,
        // only treasure_9 is drawn.
        const char* current;
        MINI_MAP land;
        Prices prices;
    } cases[] = {
        {50, 300, "", MINI_MAP::HOLLY, {{"treasure_2", 50, 0}, {"treasure_9", 0, 300}}},
        {20000, 0, "treasure_8", MINI_MAP::ICE, {{"treasure_2", 85, 0}, {"treasure_9", 9500, 0}}},
        {0, 0, "treasure_2", MINI_MAP::HOLLY, {{"treasure_9", 5400, 0}, {"treasure_9", 0, 300}}},
        {99999, 9999, "", MINI_MAP::SPACETOWN, {}},
    };
    for (const auto& c : cases) {
        Player().set_coin(c.coins);
        Player().set_money(c.gems);
        // A set, so thirty draws shrink to the distinct offers. An offer that never came up would
        // fail the comparison just as a wrong one would.
        Prices seen;
        for (int day = 0; day < 30; ++day)
            for (const auto& deal : GetDesignAllAvailableDailyDealChestOfferItems(c.current, c.land, chance))
                seen.emplace(deal.name(), deal.coinprice(), deal.gemprice());
        EXPECT_EQ(seen, c.prices) << c.coins << " coins";
    }
}

// A caller has to expect -1 as the chest type when the profile holds no deals.
TEST_F(Offers, AProfileWithoutDealsHasTheEmptyChest) {
    Player().clear_dailydealslotdatas();
    EXPECT_EQ(GetDesignDailyDealChestOfferRewardItem(chance)._chest_type_id, -1);
}

// The four deals are ordered by rarity, so the index of a deal is also the rarity of its card.
TEST_F(Offers, PiecesOfTheDayFollowTheLand) {
    PlayerData::Instance->SetCurrentMap(MINI_MAP::SPACETOWN);
    std::set<int> amounts;
    for (int day = 0; day < 200; ++day) {
        const DailyDeals deals = GetDesignAllAvailableDailyDealCardPieceItems(chance);
        ASSERT_EQ(deals.size(), 4u);
        for (int rarity = 0; rarity < 4; ++rarity) {
            const CharacterSoldierKind card = ReadCard(deals[size_t(rarity)].soldierkind());
            ASSERT_EQ(GetDesignSoldierRarityType(card.SoldierRace, card.SoldierClass), rarity);
        }
        // Ten coins a piece in the first slot: 20 pieces cost 200 coins and 39 cost 390.
        ASSERT_EQ(deals[0].coinprice(), 10 * deals[0].value());
        amounts.insert(deals[0].value());
    }
    // The smallest and largest amounts are compared exactly, so both ends of the range must have
    // been drawn within the 200 days.
    EXPECT_EQ(std::pair(*amounts.begin(), *amounts.rbegin()), std::pair(20, 39));
}

// Each card drawn is handed back in picked, so the next call has to find another one, until
// NoneClass says that none is left.
TEST_F(Offers, APickerRunsThroughTheCardsOfTheLand) {
    for (const bool onlyOwned : {false, true}) {
        // Set for each round, because the picker clears it, as the last check of the round shows.
        Player().set_needradomcardatnewmap(true);
        Cards picked;
        // The limit ends the loop even if the picker repeats itself; the comparison below then
        // fails instead of the test hanging.
        while (picked.size() < 40) {
            const CharacterSoldierKind card = GetRandomRewardCommonSolderPiece(picked, 0, onlyOwned, chance);
            if (card.SoldierClass == SOLDIER_CLASS::NoneClass) break;
            picked.push_back(card);
        }
        // What the picker should have run through: commons of land 0 and, with onlyOwned, just
        // those that are unlocked. The order is left to chance and is not compared.
        Cards expected = ALL_AVAILABLE_CHARACTER_CARDS::GetAllCommonCharacter();
        std::erase_if(expected, [&](const CharacterSoldierKind& card) {
            return GetDesignSoldierLandId(card.SoldierRace, card.SoldierClass) > 0 ||
                   (onlyOwned && !PlayerData::Instance->IsUnlockCard(card));
        });
        EXPECT_THAT(picked, testing::UnorderedElementsAreArray(expected));
        EXPECT_FALSE(Player().needradomcardatnewmap());
    }
}

// A card at level 13 has no more use for pieces. While one card can still use them, every draw
// goes to it; once all are finished, the picker gives finished cards again.
TEST_F(Offers, PiecesGoToCardsThatCanUseThem) {
    Cards commons = ALL_AVAILABLE_CHARACTER_CARDS::GetAllCommonCharacter();
    std::erase_if(commons, [](const auto& c) { return GetDesignSoldierLandId(c.SoldierRace, c.SoldierClass) > 0; });
    // The piece comes first because it unlocks the card; without it FindCard would have no card to
    // raise to level 13.
    const auto finish = [](const CharacterSoldierKind& card) {
        PlayerData::Instance->UnlockCharacterCardPiece(card, 1);
        ChangePart(*PlayerData::Instance->FindCard(card.SoldierRace, card.SoldierClass)).set_cardupgradelevel(13);
    };
    // Starts at 1, so commons[0] remains the one card that can use pieces.
    for (size_t i = 1; i < commons.size(); ++i) finish(commons[i]);
    for (int draw = 0; draw < 100; ++draw)
        EXPECT_TRUE(GetRandomRewardCommonSolderPiece({}, 0, false, chance).IsSameCard(commons[0]));
    // Draws with commons[0] already picked. As long as that card is unfinished the answer is
    // NoneClass, not one of the finished cards.
    const auto drawAnother = [&] {
        return GetRandomRewardCommonSolderPiece({commons.data(), 1}, 0, false, chance).SoldierClass;
    };
    EXPECT_EQ(drawAnother(), SOLDIER_CLASS::NoneClass) << "a chest then gives it twice";
    finish(commons[0]);
    EXPECT_NE(drawAnother(), SOLDIER_CLASS::NoneClass);
}

// Pieces that find no card would be paid for and lost.
TEST_F(Offers, EveryPartOfAPackGoesToACardOfItsOwn) {
    for (int land = 0; land < 4; ++land) {
        PlayerData::Instance->SetCurrentMap(MINI_MAP(land));
        std::set<std::string> chests;
        // Packs may share a chest. The set makes sure that each chest is opened once for a land.
        for (const auto& pack : GetDesignAllAvailablePromotionLandPackItems(land)) chests.insert(pack.rewardtreasure());
        for (int level = 1; level <= 13; ++level)
            chests.insert(GetDesignAllAvailablePromotionLevelPackItems(level, land, chance).at(0).rewardtreasure());
        for (const std::string& chest : chests) {
            // NONE_CLASS is in the set from the start, so a reward without a card can't be
            // inserted. Insertion must therefore succeed exactly for rewards that are pieces:
            // pieces without a card, or for a class already in this pack, fail here, and so would
            // coins that name a card.
            std::set<int> cards = {userdata::NONE_CLASS};
            for (const auto& reward : GetDesignPromotionLandPackRewardItem(chest, land, chance)._reward_item_list)
                EXPECT_EQ(cards.insert(reward.soldierkind().soldierclass()).second,
                          RarityOfPieces(reward.id()).has_value())
                    << chest << " in land " << land << ", reward " << reward.id();
        }
    }
}

// A level pack is ruled out in two ways: it is the current one, or its id is among those owned.
TEST_F(Offers, ALevelPackIsNotOfferedTwice) {
    // at(0) throws on an empty list, so the test can't go on without a pack.
    const auto pack = GetDesignAllAvailablePromotionLevelPackItems(7, 0, chance).at(0);
    EXPECT_EQ(std::tuple(pack.promotionid(), pack.currentstate(), pack.chestname()),
              std::tuple(2, -1, "fortune chest"));
    *Player().mutable_currentpromotionlevelpackshopitem() = pack;
    EXPECT_TRUE(GetDesignAllAvailablePromotionLevelPackItems(9, 0, chance).empty());
    Player().add_promotionlevelpackowneditems(3);
    EXPECT_TRUE(GetDesignAllAvailablePromotionLevelPackItems(10, 0, chance).empty());
}

// A pack needs enough trophies and a purse that is low enough, and the pack shown last has to wait
// before it returns. At 500 trophies, 950 coins still bring pack 1 and 951 bring nothing.
TEST_F(Offers, CoinsGoOnSaleForThoseWhoLackThem) {
    constexpr int ENDED = 1000, WAIT = 2880;
    // Pack 1 ended at second 1000. With a wait of 2880 minutes, which is 172800 seconds, it may
    // return at second 173800 and not one second sooner.
    Player().set_coinpromotionlastshowtimes(1, ENDED);
    // In order: trophies, coins, current pack, seconds since pack 1 ended, expected next pack. -1
    // stands for no pack.
    const std::array<int, 5> cases[] = {{500, 950, -1, 0, 1},
                                        {500, 951, -1, 0, -1},
                                        {150, 0, -1, 0, -1},
                                        {200, 0, 1, WAIT * 60 - 1, -1},
                                        {200, 0, 1, WAIT * 60, 1}};
    for (const auto& [trophies, coins, current, seconds, next] : cases) {
        Player().set_trophyexp(trophies);
        Player().set_coin(coins);
        EXPECT_EQ(GetNextCoinPromotionShopId(current, ENDED + seconds, WAIT, chance).id, next)
            << trophies << " " << seconds;
    }
    const EditedTables tables({{"iap", 54, "price", "90"}});
    // 33 percent off 90 leaves 60.3, and the price is the whole number 60.
    const CoinPromotionShopItem sale = GetDesignCoinPromotionInfo(0, 33);
    EXPECT_EQ(std::tuple(sale.Price, sale.PriceOld, sale.SaleText, sale.RealShopId), std::tuple(60, 90, "-33%", 56));
    // An id without a sale gives an item worth 0 coins, which a caller can test for.
    EXPECT_EQ(GetDesignCoinPromotionInfo(4, 33).CoinValue, 0);
}

// The last argument tells whether the previous offer was bought: from the same place in the cycle,
// 0 leads to the reduced cf_hdeal_gem_1 and 1 leads on to cycle 1.
TEST_F(Offers, TheGemChainForksByPurchase) {
    const InAppPurchaseShopItem first = GetDesignGemPromotionIAPItem(GetDesignNextGemPromotionItem(0, -1, 1));
    EXPECT_EQ(std::tuple(first.IDInStore, first.Value, first.ValueOld), std::tuple("cf_gem_1", 750, 500.f));
    const InAppPurchaseShopItem sale = GetDesignGemPromotionIAPItem(GetDesignNextGemPromotionItem(0, 0, 0));
    EXPECT_EQ(std::tuple(sale.IDInStore, sale.Value, sale.SalePercent), std::tuple("cf_hdeal_gem_1", 500, 40.f));
    EXPECT_EQ(GetDesignNextGemPromotionItem(0, 0, 1).cycleid(), 1);
    // A saved cycle beyond the end of the table starts again at the first one.
    EXPECT_EQ(GetDesignNextGemPromotionItem(25, 0, 1).cycleid(), 0) << "saved under a longer table";

    // Declared here and not at the top, since the checks above need the unedited cycle. With -1 as
    // offer_1 in rows 1 and 2, the chain passes over both and goes from row 0 to gem 4.
    const EditedTables tables({{"gem_offer_cycle", 1, "offer_1", "-1"}, {"gem_offer_cycle", 2, "offer_1", "-1"}});
    EXPECT_EQ(GetDesignNextGemPromotionItem(0, 0, 1).gemid(), 4);
    EXPECT_EQ(GetDesignNextGemPromotionItem(1, -1, 1).gemid(), 72);
}

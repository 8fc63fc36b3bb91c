#include "shop/rules/Catalogue.h"

#include <set>

#include <gmock/gmock.h>

#include "design/EditedTables.h"
#include "design/NewPlayer.h"
#include "save/StoredCard.h"

using namespace DesignHelper;
using testing::ElementsAre;
using Catalogue = NewPlayer;

TEST_F(Catalogue, PositionsIdsAndItemsMeet) {
    const EditedTables tables({{"iap", 54, "price", "61"},
                               {"iap", 14, "price", "161"},
                               {"iap", 88, "price", "501"},
                               {"iap", 51, "price", "3.49"}});
    const TradingShopItem sack = GetDesignAllShopCoinItems().at(2);
    EXPECT_EQ(std::tuple(sack.ShopItemID, sack.CoinValue, sack.Price), std::tuple(userdata::SACK_OF_COINS, 1000, 61));
    const TradingShopItem stones = GetDesignAllShopTalentStoneItems().back();
    EXPECT_EQ(std::tuple(stones.ShopItemID, stones.TalentStoneValue, stones.CoinValue),
              std::tuple(userdata::MEGA_CHEST_OF_TALENT_STONES, 4200, 0));
    const StickerShopItem queen = GetDesignAllShopStickerItems().at(1);
    EXPECT_EQ(std::tuple(queen.StickerSetID, queen.IDInStore),
              std::tuple(STICKER_SET::StickerQueen, "cf_queen_sticker"));
    EXPECT_EQ(GetDesignShopTrophyItem(TROPHY_TOME_BOOK::TrophyLevel4).Price, 161);
    const RoyalChestShopItem immortal = GetDesignAllShopRoyalChestItems(chance).at(3);
    EXPECT_EQ(std::tuple(immortal.EngName, immortal.Price, immortal.RewardItems.size()),
              std::tuple("immortal chest", 501, 1u));
    EXPECT_EQ(GetDesignGemByIapID("cf_gem_1.2"), 500);
    EXPECT_EQ(GetDesignGemByIapID("CF_GEM_1"), 0);
    EXPECT_THAT(GetDesignPriceByIapID("cf_reward_x2"), testing::AnyOf("3.49", "3,49"));
    EXPECT_EQ(GetLocalizeText("Pile Of Gem"), LocalizeService::Instance->GetText("iap_pack_8"));
    EXPECT_EQ(GetLocalizeText("Travaler Pack"), "Travaler Pack");
}

TEST_F(Catalogue, HalfAGemGoesToTheEvenPrice) {
    const EditedTables tables({{"iap", 6, "price", "2.5"}, {"iap", 7, "price", "3.5"}});
    EXPECT_EQ(GetDesignAllShopXpItems()[0].Price, 2);
    EXPECT_EQ(GetDesignAllShopXpItems()[1].Price, 4);
}

TEST_F(Catalogue, GoldenSkins) {
    const auto offerFor = [](const CharacterSoldierKind& card) {
        Player().set_shopcardgoldencurrentdaycount(2);
        WriteCard(card, *Player().mutable_shopcardgoldenitems(2));
        return GetDesignShopGoldenAvatarSkinItem();
    };
    EXPECT_EQ(GetDesignShopGoldenAvatarSkinItem().ShopItemID, userdata::GOLDEN_CARD_NONE) << "before the first day";
    EXPECT_EQ(offerFor({SOLDIER_RACE::Human, SOLDIER_CLASS::Priest}).Name, "Golden Sorceress");
    EXPECT_EQ(offerFor({SOLDIER_RACE::Orc, SOLDIER_CLASS::Bazooka}).ShopItemID, userdata::GOLDEN_CARD_NONE);

    const auto tutorialGifts = [&] {
        std::set<SOLDIER_CLASS> gifts;
        for (int draw = 0; draw < 100; ++draw) {
            const AvatarShopItem gift = GetDesignShopGoldenAvatarSkinItemForTutorial(chance);
            EXPECT_EQ(gift.Price, 0);
            gifts.insert(gift.Kind.SoldierClass);
        }
        return gifts;
    };
    using enum SOLDIER_CLASS;
    EXPECT_THAT(tutorialGifts(), ElementsAre(BombShip));
    Player().clear_unlockgoldenskintypes();
    EXPECT_THAT(tutorialGifts(), ElementsAre(Swordman, Cavalry, Huntress, BombShip));
}

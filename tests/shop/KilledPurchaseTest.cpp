// Stopped at any frame of any purchase, the player has the price or the goods: never both, never neither.
#include <gtest/gtest.h>

#include "Script.h"
#include "shop/Belongings.h"

namespace {

struct KilledPurchaseCase {
    const char* name;
    const char* steps;   // from the start to where only the last tap is missing
    const char* button;  // "StorePay": the price is outside the profile, so the goods have to come
};

#define RICH_IN_THE_SHOP "menu; purse 9000 90000; tab shop; wait 1; "
constexpr KilledPurchaseCase KILLED_PURCHASES[] = {
    {"RoyalChest", RICH_IN_THE_SHOP "scroll ShopRoyalChestItemSlot; tap ShopRoyalChestItemSlot", "Footer/Buy"},
    {"Coins", RICH_IN_THE_SHOP "scroll ShopPremiumTradingItemSlot; tap ShopPremiumTradingItemSlot", "Footer/Buy"},
    {"DailyGift", RICH_IN_THE_SHOP "scroll Deal1; tap Deal1", "Footer/Buy"},
    {"DailyChest", RICH_IN_THE_SHOP "scroll Deal2; tap Deal2", "Footer/Buy"},
    {"DailyPieces", RICH_IN_THE_SHOP "scroll Deal3; tap Deal3", "Footer/Buy"},
    {"GoldenSkin", RICH_IN_THE_SHOP "golden Cavalry; wait 0.5; scroll GoldenAvatarSlot; tap GoldenAvatarSlot",
     "Footer/Buy"},
    {"Gems", "menu; order cf_gem_2", "StorePay"},
    {"CoinOffer", RICH_IN_THE_SHOP "coin_offer 1 50; stall 0; tap CoinPromotionSlot", "Footer/Buy"},
    {"GemOffer", RICH_IN_THE_SHOP "gem_offer 0; stall 0; tap GemPromotionSlot", "StorePay"},
    {"GemsTwiceAndLate", "menu; store twice; store late 0.2; order cf_gem_2", "StorePay"},
    {"LandPack", "menu; pack land 2; tab shop; wait 1; tap LandPackSlot/BuyPack", "StorePay"},
    {"LevelPackTwice", "menu; store twice; pack level 4; order cf_promo_exp_2", "StorePay"},
    {"LevelPackInItsPopUp", "menu; pop_up; restart; wait SkipOffer; tap OfferPlace/BuyPack", "StorePay"},
    {"Stickers", "menu; order cf_queen_sticker", "StorePay"},
};

class KilledPurchase : public testing::TestWithParam<KilledPurchaseCase> {
protected:
    // Below 0: before the tap. With losesSaves nothing reaches the profile's files from the tap on.
    static Belongings After(int frames, bool losesSaves = false) {
        Driver game;
        Script::Run(game, GetParam().steps);
        game.WaitFor(GetParam().button);
        PlayerData::Instance->SavePlayerData(true);
        if (losesSaves) PlayerData::Instance->StopSaving();
        if (frames >= 0) game.Tap(GetParam().button);
        game.Step(std::max(0, frames));
        game.Kill();
        game.Restart();
        game.Step(5);
        EXPECT_GE(Belongings().gems, 0);
        EXPECT_GE(Belongings().coins, 0);
        return {};
    }
};

TEST_P(KilledPurchase, LeavesThePriceOrTheGoods) {
    constexpr int ALL_OVER = 120;
    const Belongings before = After(-1), bought = After(ALL_OVER);
    ASSERT_NE(bought, before);
    for (int frames = 0; frames < ALL_OVER; frames += std::getenv("EVERY_FRAME") ? 1 : ALL_OVER)
        EXPECT_EQ(After(frames), bought) << "killed " << frames << " frames after the tap";
    EXPECT_EQ(After(30, true), std::string_view(GetParam().button) == "StorePay" ? bought : before);
}

INSTANTIATE_TEST_SUITE_P(Shop, KilledPurchase, testing::ValuesIn(KILLED_PURCHASES),
                         [](const auto& info) { return info.param.name; });

}  // namespace

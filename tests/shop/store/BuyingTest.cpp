// What is always on sale, bought with a finger.
#include <gtest/gtest.h>

#include "Script.h"
#include "dialogs/DialogController.h"
#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/scene/Template.h"
#include "engine/ui/Label.h"
#include "shop/Belongings.h"
#include "shop/bought/FloatingBoughtItem.h"
#include "shop/page/GoodsSlots.h"
#include "shop/rules/Catalogue.h"

namespace {

void TapShopSlot(Driver& game, const std::string& slot) {
    game.ScrollTo(slot);
    game.Tap(slot);
    game.Wait(0.5f);
}

userdata::RewardItem PlainReward(int id, int value) {
    userdata::RewardItem item;
    item.set_id(id);
    item.set_value(value);
    return item;
}

TEST(Buying, CoinsCostExactlyTheirPriceAndASecondTapNothing) {
    Driver game;
    Script::Run(game, "menu; tab shop; wait 1");
    const TradingShopItem pack = DesignHelper::GetDesignAllShopCoinItems().at(2);
    // purse sets gems, then coins. One gem short of the price must lead to ConfirmDialog and bring
    // no coins.
    Script::Run(game, "purse " + std::to_string(pack.Price - 1) + " 0");
    TapShopSlot(game, "ShopPremiumTradingItemSlot");
    Script::Run(game, "tap Footer/Buy; wait ConfirmDialog; back; wait 1");
    EXPECT_EQ(Belongings().coins, 0);

    // Twice the price makes a second charge visible: one purchase leaves exactly Price gems, two
    // would leave 0.
    Script::Run(game, "purse " + std::to_string(2 * pack.Price) + " 0");
    // The place is looked up once, because the second tap must land there even if the first has
    // removed the button.
    const Vec2 button = game.TouchPlace("Footer/Buy");
    game.TapAt(button);
    game.TapAt(button);
    game.Wait(4);
    EXPECT_EQ(Belongings().gems, pack.Price);
    EXPECT_EQ(Belongings().coins, pack.CoinValue);
    EXPECT_FALSE(DialogController::Instance->IsDialogActive());
    game.ExpectText("TopPanel", game.TextOf("ShopPremiumTradingItemSlot/Amount"));
}

TEST(Buying, AChestBringsWhatItsPreviewNames) {
    using Item = userdata::RewardItem;
    Driver game;
    Script::Run(game, "menu; purse 0 0; arena 2; wait 1");
    DialogController& dialogs = *DialogController::Instance;
    dialogs.HideAllDialog({}, false);
    RoyalChestShopItem chest;
    chest.Price = 40;
    chest.ChestTypeId = 7;
    // The preview adds up rewards of a kind: 100 and 50 coins read 150, and 12 common with 2 epic
    // pieces read X14. Without rare pieces there must be no Rarities/Rare.
    chest.RewardItems = {PlainReward(Item::COIN, 100), PlainReward(Item::COIN, 50),
                         PlainReward(Item::CHARACTER_PIECE_COMMON, 12), PlainReward(Item::CHARACTER_PIECE_EPIC, 2)};
    int calls = 0;
    dialogs.Show(Purchase{chest, chest.RewardItems, [&] { ++calls; }});
    Script::Run(game, R"(wait Footer/Buy; expect CoinCount 150; expect CardCount X14; expect Rarities/Epic X2
                         expect Board/Kind "EPIC ARENA 1 - 3")");
    EXPECT_FALSE(game.Find("Rarities/Rare"));

    Script::Run(game, "tap Footer/Buy; wait ConfirmDialog; back; wait 1; purse 100 0");
    // Taken after the refused attempt, so the difference in pieces comes from the paid purchase
    // alone.
    const Belongings before;
    Script::Run(game, "tap Footer/Buy; wait 1.5");
    // Taps until OpenChest is gone, however many taps that takes, but 20 times at most, so that a
    // stuck chest cannot hang the test.
    for (int tap = 0; tap < 20 && game.Find("OpenChest"); ++tap, game.Wait(0.5f)) game.Tap("OpenChest");
    EXPECT_EQ(Belongings().gems, 60);
    EXPECT_EQ(Belongings().coins, 150);
    EXPECT_EQ(Belongings().pieces, before.pieces + 14);
    EXPECT_EQ(calls, 1);
    EXPECT_TRUE(game.Find("Footer/OwnedPnl"));
    EXPECT_FALSE(game.Find("Footer/Buy"));

    // A chest shown without rewards must not be charged for: the 60 gems left from the first
    // purchase stay.
    dialogs.HideAllDialog({}, false);
    dialogs.Show(Purchase{chest});
    Script::Run(game, "wait Footer/Buy; tap Footer/Buy; wait 1");
    EXPECT_EQ(Belongings().gems, 60) << "an empty chest";
}

TEST(Buying, TheStoreSaysThatItChargesNothingAndTakesNoForAnAnswer) {
    Driver game;
    Script::Run(game, "menu; purse 0 0; tab shop; wait 1");
    TapShopSlot(game, "ShopPremiumItemSlot");
    Script::Run(game, R"(expect StoreSheet "No money is charged"; expect StorePay $0.99; back; wait 0.3
                         store fails; tap ShopPremiumItemSlot; wait StorePay; tap StorePay; wait 0.5
                         expect "did not go through"; store well)");
    // Zero covers both ways out: the sheet left with back and the payment that failed.
    EXPECT_EQ(Belongings().gems, 0);
    Script::Run(game, "tap ShopPremiumItemSlot; wait StorePay; tap StorePay; wait 4; expect TopPanel 80");
    EXPECT_EQ(Belongings().gems, 80);
}

TEST(Buying, GemsThatComeInABattleAreSafeAtOnceAndShownAfterIt) {
    Driver game;
    Script::Run(game, "menu; purse 0 0; store late 25; order cf_gem_1; wait StorePay; tap StorePay; wait 0.5");
    // The delivery comes 25 seconds late, so a wait of 26 puts it inside the battle.
    Script::Run(game, "tap FightBtn; wait 26");
    // Without a DialogController the menu is not back yet, so the gems counted next were credited
    // before the notice could be shown.
    ASSERT_FALSE(DialogController::Instance);
    EXPECT_EQ(Belongings().gems, 500);
    Script::Run(game,
                R"(decide win; wait Buttons/Continue; tap Buttons/Continue; wait "text:Your purchase has arrived!")");
}

TEST(Buying, ABoughtStickerSetFloatsUpAndIsNotSoldAgain) {
    Driver game;
    Script::Run(game, "menu; tab shop; wait 1");
    TapShopSlot(game, "ShopStickerSlot");
    const Ref<ShopStickerSlot> slot = game.Find("ShopStickerSlot")->Get<ShopStickerSlot>();
    Script::Run(game, "tap StorePay; wait 0.5");
    EXPECT_TRUE(slot->IsOutOfStock());
    const Ref<FloatingBoughtItem> icon = World::FindComponent<FloatingBoughtItem>();
    ASSERT_TRUE(icon);
    // Half a second after the payment the icon is still fully visible. After another 1.1 seconds
    // its Ref is empty, because the object is gone.
    EXPECT_EQ(icon->Get<Group>()->alpha, 1);
    game.Wait(1.1f);
    EXPECT_FALSE(icon);
    game.TapAt(game.Place("ShopStickerSlot"));
    EXPECT_FALSE(game.Find("StoreSheet"));
}

TEST(Buying, ASetIsCountedOnceWheneverItComes) {
    // A set may come late, after a restart or two times over. In each case the purchase must be
    // neither lost nor counted twice.
    for (const std::string how : {"late 3", "after_restart", "twice"}) {
        Driver game;
        int counted = 0;
        Log::SetEnabled(true);
        // Declared after game, so the sink is removed before the game goes. It stays in place
        // across the restart and adds one for each line that holds AA_BUY_ITEM.
        const Log::SinkGuard sink(
            [&](LogLevel, std::string_view line) { counted += line.find("AA_BUY_ITEM") != line.npos; });
        Script::Run(game, "menu; store " + how + "; tab shop; wait 1");
        TapShopSlot(game, "ShopStickerSlot");
        Script::Run(game, "tap StorePay; wait 0.3; tab battle; wait 5; restart; wait 3");
        EXPECT_EQ(counted, 1) << how;
    }
}

TEST(Buying, FloatingTextsNameWhatWasPaidOrGained) {
    Driver game;
    Script::Run(game, "menu");
    Label& source = *game.Find("FightBtn")->GetInChildren<Label>();
    // The sign depends on kind and currency: gems spent read -80, a price not in gems reads -$ 80,
    // and a bonus has no sign.
    const struct {
        const char *kind, *reads;
        bool isGem;
    } cases[] = {{"FloatingTextBoughtItem", "-80", true},
                 {"FloatingTextBoughtItem", "-$ 80", false},
                 {"FloatingTextBonusItem", "80", true}};
    for (const auto& c : cases) {
        const Ref<FloatingTextBoughtItem> text = Instantiate(Template::Find(c.kind))->Get<FloatingTextBoughtItem>();
        text->AssignData("80", source, c.isGem);
        // The height is read before the animation starts. After 0.675 seconds the text must be 40
        // units higher, give or take 2.
        const float from = text->transform().Position().y;
        text->StartAnimation();
        game.Wait(0.675f);
        EXPECT_EQ(text->object().GetInChildren<Label>()->Text(), c.reads);
        EXPECT_NEAR(text->transform().Position().y - from, 40, 2);
    }
}

}  // namespace

/*
 * Checks how the shop page is built and kept in order: which stalls it has, where they stand,
 * which are switched on and how it scrolls. The tests open the real menu, change the profile or
 * the offers and then read the stalls from the tree of objects, where the order of the children is
 * the order on the page. That order is compared with the page's own list of groups and with the
 * buttons on the strip. Changes to the profile show up partly at once and partly after a restart,
 * so the restarts in the scripts are part of what is tested.
 */
#include <gtest/gtest.h>

#include "MenuTour.h"
#include "Script.h"
#include "engine/ui/ScrollView.h"
#include "menu/MenuController.h"
#include "menu/MenuGUIController.h"
#include "profile/ChangeProfile.h"
#include "shop/offers/MenuPromotionManager.h"
#include "shop/page/ShopTabGUI.h"
#include "shop/rules/Catalogue.h"
#include "shop/rules/PackOffers.h"

namespace {

struct ShopPage : testing::Test {
    using enum SHOP_GROUP;
    using Ids = std::vector<SHOP_GROUP>;

    static ShopTabGUI& Shop() { return *ShopTabGUI::Instance; }
    static userdata::SavedPlayerData& Player() { return ChangeProfile(); }
    // Only for groups that are known to be on the page, since the result is dereferenced
    // unchecked. Where a group may be missing, the tests ask GetShopItemGroup themselves.
    static ShopItemGroupGUI& GroupOf(SHOP_GROUP id) { return *Shop().GetShopItemGroup(id); }
    // Includes stalls that are switched off, because they still keep their room and their place in
    // the order.
    static std::vector<Ref<ShopItemGroupGUI>> Street() {
        return Shop().ShopItemContent->object().GetAllInChildren<ShopItemGroupGUI>(Inactive::Included);
    }
    static Ids Order() {
        Ids ids;
        for (const auto& group : Street()) ids.push_back(group->ID);
        return ids;
    }
    static size_t StripButtons() {
        return MenuController::Instance->menuPromotionManager->object()
            .GetAllInChildren<MenuPromotionController>(Inactive::Included)
            .size();
    }
    // Corner 0 lies on the left edge and corner 2, opposite to it, on the right.
    static float Left(const UiRect& rect) { return rect.WorldCorners()[0].x; }
    static float Right(const UiRect& rect) { return rect.WorldCorners()[2].x; }
    static void ExpectSideBySide() {
        // The first gap is measured from the edge of the content and the others from the stall
        // before. A gap may be between 50 and 90 wide, so an overlap and a hole left by a removed
        // stall both fail.
        float end = Left(*Shop().ShopItemContent);
        for (const auto& group : Street()) {
            EXPECT_NEAR(Left(*group->C_RectTransform) - end, 70, 20) << "before group " << int(group->ID);
            end = Right(*group->C_RectTransform);
        }
    }

    // The prepare function is handed to StartInMenu, for tests that need a changed profile when
    // the page is built.
    void Open(const std::function<void()>& prepare = {}) {
        MenuTour::StartInMenu(game, prepare);
        Do("tab shop; wait 1");
    }
    void Do(const std::string& steps) { Script::Run(game, steps, "test"); }

    Driver game;
};

TEST_F(ShopPage, OffersStandInFrontOnceEachAlsoAfterARestartAndAChangeOfLanguage) {
    Open();
    Do("all_offers");
    const Ids plain{DAILY_DEAL, ROYAL_CHEST, PREMIUM_TRADING, PREMIUM, STICKER};
    const Ids offers{PROMOTION_LEVEL_PACK, PROMOTION_LAND_PACK, PROMOTION_GEM, PROMOTION_COIN, GOLDEN_AVATAR_SKIN};
    const auto expectWholePage = [&](const char* when) {
        SCOPED_TRACE(when);
        const Ids order = Order();
        // Ends this check at a wrong size, because the next lines reach five places into the list.
        ASSERT_EQ(order.size(), 10u);
        // The five offers may stand in any order among themselves, but they take the first five
        // places. The plain stalls behind them have a fixed order.
        EXPECT_TRUE(std::is_permutation(offers.begin(), offers.end(), order.begin()));
        EXPECT_EQ(Ids(order.begin() + 5, order.end()), plain);
        EXPECT_EQ(Shop().ItemGroups.size(), 10u);
        for (const SHOP_GROUP id : offers) EXPECT_EQ(GroupOf(id).ShopGroupItem->object().ChildCount(), 1u) << int(id);
        EXPECT_EQ(GroupOf(PREMIUM_TRADING).ShopItems.size(), 4u) << "without the two gifts";
        EXPECT_EQ(StripButtons(), 5u);
        ExpectSideBySide();
    };
    expectWholePage("as they came");

    // Adds offers that are already there. The page must replace or keep them, so the count stays
    // at ten.
    Shop().AddCoinPromotionItem(true);
    Shop().AddGemPromotionItem(true);
    Shop().AddPromotionLandPackItem(true);
    Shop().AddPromotionLevelPackItem(true);
    Shop().ReInitGoldenAvatarSkinItems();
    game.Wait(0.2f);
    expectWholePage("put there again");

    Do("restart; wait TabShop; wait 1");
    expectWholePage("after a restart");

    MenuController::Instance->Restart();
    // Four frames in, the page is still being built. The second start must not leave stalls of the
    // first behind.
    game.Step(4);  // and once more in the middle of the build
    MenuController::Instance->Restart();
    game.Wait(1);
    expectWholePage("built anew");
}

TEST_F(ShopPage, OwnedStickerSetsAreNotSold) {
    // The first set is owned before the page is built, so the first slot must show the second set.
    Open([] { PlayerData::Instance->UnlockStickerSet(DesignHelper::GetDesignAllShopStickerItems()[0].StickerSetID); });
    const auto sets = DesignHelper::GetDesignAllShopStickerItems();
    ASSERT_EQ(GroupOf(STICKER).ShopItems.size(), sets.size() - 1);
    EXPECT_EQ(GroupOf(STICKER).ShopItems[0]->GetInfomation<StickerShopItem>().IDInStore, sets[1].IDInStore);

    for (const StickerShopItem& set : sets) PlayerData::Instance->UnlockStickerSet(set.StickerSetID);
    Do("restart; wait TabShop; wait 1");
    // With no set left to sell, the whole stall is missing and does not stand there empty.
    EXPECT_EQ(std::ranges::count(Order(), STICKER), 0);
}

TEST_F(ShopPage, ThePursesLeadToTheirStallsAndFarOnesAreSwitchedOff) {
    MenuTour::StartInMenu(game);
    Do("all_offers");
    for (const auto& group : Street()) EXPECT_FALSE(group->object().IsActive()) << "the shop is closed";

    // The third way starts from a page moved by the finger. The fourth taps the other purse while
    // the page is still scrolling, and the later tap has to win.
    constexpr std::pair<const char*, SHOP_GROUP> WAYS[] = {
        {"tap GemBtn", PREMIUM},
        {"tap CoinBtn", PREMIUM_TRADING},
        {"drag 1500,500 500,500; wait 1; tap CoinBtn", PREMIUM_TRADING},
        {"tap GemBtn; wait 0.2; tap CoinBtn", PREMIUM_TRADING},
    };
    for (const auto& [way, id] : WAYS) {
        SCOPED_TRACE(way);
        Do(way);
        game.Wait(1);
        const UiRect &stall = *GroupOf(id).C_RectTransform, &window = Shop().ShopScrollRect->rect();
        // Left plus right is twice the centre, so the tolerance of 2 allows the stall to be 1 off
        // the middle of the window.
        EXPECT_NEAR(Left(stall) + Right(stall), Left(window) + Right(window), 2);
        EXPECT_TRUE(stall.object().IsActive());
        EXPECT_FALSE(Street().front()->object().IsActive());
    }

    // The gap closes, and those that are switched off keep their room. Nothing moves under the finger.
    const float seenAt = Left(*GroupOf(PREMIUM_TRADING).C_RectTransform);
    // The coin offer stands in front of the stall being looked at. Its removal shortens the
    // content, so the scroll position has to be corrected for the stall to stay where it was seen.
    Shop().RemoveCoinPromotionItem();
    game.Wait(0.5f);
    EXPECT_NEAR(Left(*GroupOf(PREMIUM_TRADING).C_RectTransform), seenAt, 1);
    EXPECT_EQ(StripButtons(), 4u);
    ExpectSideBySide();

    // Goes from the right end to the left with one frame at each place, so a stall has to be
    // switched on in the very frame in which it comes into view.
    for (float position = 1; position >= 0; position -= 0.05f) {
        Shop().ShopScrollRect->SetHorizontal(position);
        game.Step();
        const UiRect& window = Shop().ShopScrollRect->rect();
        for (const auto& group : Street()) {
            const UiRect& stall = *group->C_RectTransform;
            // Seen means that the two overlap, if only by an edge strip. A stall from 900 to 1300
            // is seen in a window that ends at 1000. Stalls out of sight may be on or off here.
            const bool isSeen = Right(stall) > Left(window) && Left(stall) < Right(window);
            EXPECT_TRUE(!isSeen || group->object().IsActive()) << int(group->ID) << " at " << position;
        }
    }
}

TEST_F(ShopPage, ScrollingTakesItsTimeAndLandsExactly) {
    Open();
    Shop().ScrollHorizontalToItems(1);
    // Halfway after 15 frames and at the end after 32. The last check asks for exactly 1, so the
    // movement must not stop just short of it.
    game.Step(15);
    EXPECT_NEAR(Shop().ShopScrollRect->Position().x, 0.5f, 0.04f);
    game.Step(17);
    EXPECT_EQ(Shop().ShopScrollRect->Position().x, 1);

    Shop().ScrollToTalentStoneItems();
    // The page has no such stall, and the request must leave it where it is.
    Shop().ScrollToGroup(MAP);
    game.Wait(1);
    EXPECT_EQ(Shop().ShopScrollRect->Position().x, 1);
}

TEST_F(ShopPage, ANewArenaFillsTheRoyalChests) {
    Open();
    // Fetches the group and its slot anew on each call, so it still works if the stall has been
    // filled again in between.
    const auto coins = [] {
        int sum = 0;
        for (const auto& reward : GroupOf(ROYAL_CHEST).ShopItems[0]->GetInfomation<RoyalChestShopItem>().RewardItems)
            sum += reward.id() == userdata::RewardItem::COIN ? reward.value() : 0;
        return sum;
    };
    const int before = coins();
    PlayerData::Instance->AddTrophyExp(450, false);
    // No restart comes between the trophies and this check, so the open page has to follow by
    // itself.
    EXPECT_GT(coins(), before);
}

TEST_F(ShopPage, ANewLandEndsTheLandPacksCoolDownButTheMenusStartDoesNot) {
    Open();
    Do("pack land 0");
    Player().mutable_currentpromotionlandpackshopitem()->set_currentstate(PACK_STATE::COOL_DOWN);
    Player().set_landpacktimenextshow(100);
    // The pack is cooling down, and a new start of the menu alone must not bring it back.
    Do("restart; wait TabShop; wait 1");
    EXPECT_FALSE(Shop().GetShopItemGroup(PROMOTION_LAND_PACK));

    PlayerData::Instance->UpdateUnlockMap(700);
    Do("restart; wait 2");
    // Ends the test if the stall is missing, because GroupOf would dereference null further down.
    ASSERT_TRUE(Shop().GetShopItemGroup(PROMOTION_LAND_PACK));
    EXPECT_EQ(Player().currentpromotionlandpackshopitem().currentstate(), PACK_STATE::SHOWING_AGAIN);

    const Ref<IShopItemElement> slot = GroupOf(PROMOTION_LAND_PACK).ShopItems.at(0);
    // With false an offer that is already shown stays untouched, down to the same slot object.
    Shop().AddPromotionLandPackItem(false);
    EXPECT_EQ(GroupOf(PROMOTION_LAND_PACK).ShopItems.at(0), slot);
    // A plain gem product is none of the page's packs, so the page reports that the purchase was
    // not its own.
    EXPECT_FALSE(Shop().IapPurchaseSuccess("cf_gem_0"));
    EXPECT_FALSE(Shop().IapPurchaseSuccess(""));
}

TEST_F(ShopPage, AGroupLetsGoOfASlotAtOnceAndOfItsObjectLater) {
    Open();
    ShopItemGroupGUI& gems = GroupOf(PREMIUM);
    // A copy of the list, so the references can still be asked after the group has dropped its
    // slots.
    const auto slots = gems.ShopItems;
    const Ref<IShopItemElement> foreign = GroupOf(ROYAL_CHEST).ShopItems[0];
    // Asking a slot for another kind of item than it holds throws and does not return a wrong
    // value.
    EXPECT_THROW(foreign->GetInfomation<InAppPurchaseShopItem>(), std::bad_cast);

    // A slot of another group is ignored. The second call removes by reference and the third by
    // index, which by then still means slots[0].
    gems.RemoveItem(foreign);
    gems.RemoveItem(slots[1]);
    gems.RemoveItem(0);
    EXPECT_EQ(gems.ShopItems, std::vector(slots.begin() + 2, slots.end()));
    // A reference turns false once its object is gone. The slot removed by index is gone at once,
    // while the one removed by reference lives on for up to a quarter of a second.
    EXPECT_FALSE(slots[0]);
    EXPECT_TRUE(slots[1]);
    game.Wait(0.25f);
    EXPECT_FALSE(slots[1]);
    EXPECT_TRUE(foreign);
}

}  // namespace

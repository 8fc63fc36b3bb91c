// The strip of offers, and the coin and gem promotions from their banner to the purse.
#include <gtest/gtest.h>

#include "MenuTour.h"
#include "Script.h"
#include "dialogs/DialogController.h"
#include "engine/scene/Template.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "menu/MenuController.h"
#include "menu/MenuGUIController.h"
#include "profile/ChangeProfile.h"
#include "shop/offers/MenuPromotionManager.h"
#include "shop/page/ShopTabGUI.h"
#include "shop/rules/IAPManagerController.h"
#include "shop/rules/Offers.h"

namespace {

class Promotions : public testing::Test {
protected:
    using Banner = MenuPromotionController;

    Promotions() {
        MenuTour::StartInMenu(game, [] { PlayerData::Instance->hasShowOffer = true; });
    }
    static userdata::SavedPlayerData& Player() { return ChangeProfile(); }
    static MenuPromotionManager& Strip() { return *MenuController::Instance->menuPromotionManager; }
    // A negative index means that the strip has no such banner.
    static bool HasBanner(Banner::enumPromotionId id) { return Strip().GetItemIndexByID(id, false) >= 0; }
    static void ClearStrip() {
        // Walks the ids from 0 to PROMOTION_ID_LEVELPACK and also asks for banners that are not
        // there. An id added behind that one would not be cleared.
        for (int id = 0; id <= Banner::PROMOTION_ID_LEVELPACK; ++id)
            Strip().RemovePromotion(Banner::enumPromotionId(id));
    }
    // Puts a bare banner on the strip with no offer behind it, so the strip can be tested apart
    // from the shop. needFirst places it in front of those already there.
    static void AddBanner(Banner::enumPromotionId id, bool needFirst = false) {
        const Ref<Banner> banner = Instantiate(Template::Find("PromotionButton"))->Get<Banner>();
        banner->Initialized(id, "", "", "gift");
        Strip().AddPromotion(banner, needFirst);
    }
    void Play(const std::string& steps) { Script::Run(game, steps); }

    Driver game;
};

TEST_F(Promotions, TheStripHoldsOneBannerAnOfferAndSaysWhenItHasNone) {
    ClearStrip();
    AddBanner(Banner::PROMOTION_ID_COIN);
    AddBanner(Banner::PROMOTION_ID_GEM);
    AddBanner(Banner::PROMOTION_ID_COIN);
    AddBanner(Banner::PROMOTION_ID_STARTER, true);
    // Four were added, but the second coin banner does not count, which leaves starter, coin and
    // gem.
    EXPECT_EQ(Strip().GetInChildren<Pager>()->PageCount(), 3);
    EXPECT_EQ(Strip().GetItemIndexByID(Banner::PROMOTION_ID_STARTER, false), 0);
    // With true the gem banner is found at 0, although the starter was just found there with
    // false. Whoever only asks whether a banner exists passes false, as HasBanner does.
    EXPECT_EQ(Strip().GetItemIndexByID(Banner::PROMOTION_ID_GEM, true), 0);

    PlayerData::Instance->ClaimUltimateThankYouReward();
    EXPECT_FALSE(HasBanner(Banner::PROMOTION_ID_STARTER));

    ClearStrip();
    // The strip is empty for a moment within one frame, and the sign for no offers must not come
    // up because of that. The second clearing lasts and has to bring it.
    AddBanner(Banner::PROMOTION_ID_AVATAR);  // in the same frame, as on a new day
    game.Wait(0.5f);
    EXPECT_FALSE(game.Find("NoOffers"));
    ClearStrip();
    game.Wait(0.5f);
    EXPECT_TRUE(game.Find("NoOffers"));
}

TEST_F(Promotions, PagesTurnByThemselvesAndASwipePutsThatOff) {
    const auto interval = float(DesignHelper::GetDesignTimeAutoScrollNextItem());
    const Pager& pager = *Strip().GetInChildren<Pager>();
    ClearStrip();
    AddBanner(Banner::PROMOTION_ID_COIN);
    AddBanner(Banner::PROMOTION_ID_GEM);
    // The two waits lie on either side of the turn: 0.1 seconds before the interval is over, and
    // 0.1 seconds after.
    game.Wait(interval - 0.1f);
    EXPECT_EQ(pager.Page(), 0);
    game.Wait(0.2f);
    EXPECT_EQ(pager.Page(), 1);

    // Brings the second page to about 0.9 seconds before its own turn. The swipe to the right then
    // goes back to page 0.
    game.Wait(interval - 1);
    const Vec2 middle = game.Place("OfferStrip");
    game.DragAt(middle - Vec2{100, 0}, middle + Vec2{140, 0}, 0.2f);
    // If the swipe did not start the interval again, the old one would have run out during this
    // wait. The remaining 0.5 seconds then carry the page past the new interval.
    game.Wait(interval - 0.3f);
    EXPECT_EQ(pager.Page(), 0);
    // The swipe belongs to the strip and must not also turn the tab of the menu.
    EXPECT_TRUE(MenuGUI().CheckActiveTab(TAB_GUI::START_BATTLE));
    game.Wait(0.5f);
    EXPECT_EQ(pager.Page(), 1);
}

TEST_F(Promotions, ABannerCountsDownWithTheShopClosedAndGoesWithItsOffer) {
    // After 23 hours and 2 seconds of a day, a little less than an hour is left. The expected text
    // stops before the last digit of the seconds, so 59 : 58 and 59 : 51 both pass.
    Play("coin_offer 1 50; calendar 23h; wait 2");
    const auto banner = Strip().object().FindBelow("PromotionButtonCoin")->Get<Banner>();
    EXPECT_TRUE(banner->timeText->Text().starts_with("Ends in 59 : 5")) << banner->timeText->Text();
    Play("calendar 1h; wait 0.2");
    EXPECT_FALSE(HasBanner(Banner::PROMOTION_ID_COIN));
    // The stall goes as well, although the shop tab was not opened in this test.
    EXPECT_FALSE(ShopTabGUI::Instance->GetShopItemGroup(SHOP_GROUP::PROMOTION_COIN));
}

TEST_F(Promotions, CoinsAreBoughtFromTheBannerOnceTheGemsSuffice) {
    ClearStrip();
    // One gem below the price of 250, so the first tap on Buy has to end in the confirm dialog and
    // leave the coins alone.
    Player().set_money(249);
    const int coins = Player().coin();
    Play("coin_offer 1 50; tap PromotionButtonCoin; wait 1; tap CoinPromotionSlot; wait 0.5");
    Play("tap ConfirmCoinPromotionSlot/Buy; wait 0.5");
    EXPECT_TRUE(DialogController::Instance->CheckIDialogActive(DIALOG_MENU_GUI::CONFIRM_DIALOG));
    EXPECT_EQ(Player().coin(), coins);

    Player().set_money(250);
    // Going back closes only the confirm dialog. The offer's own dialog is still open beneath it,
    // and its button now succeeds.
    Play("back; wait 0.5; tap ConfirmCoinPromotionSlot/Buy; wait 4");
    EXPECT_EQ(Player().money(), 0);
    EXPECT_EQ(Player().coin(), coins + 10000);
    EXPECT_FALSE(DialogController::Instance->IsDialogActive());
    EXPECT_FALSE(HasBanner(Banner::PROMOTION_ID_COIN));
    EXPECT_FALSE(game.Find("CoinPromotionSlot"));
}

TEST_F(Promotions, AnOfferThatEndsUnderItsDialogCostsNothing) {
    const int gems = Player().money();
    // The day passes while the dialog is open, so Buy is tapped for an offer that no longer
    // exists.
    Play("coin_offer 0 50; tab shop; tap CoinPromotionSlot; calendar 1d; wait 0.5; tap ConfirmCoinPromotionSlot/Buy");
    game.Wait(0.5f);
    EXPECT_EQ(Player().money(), gems);
    EXPECT_FALSE(DialogController::Instance->IsDialogActive());
}

TEST_F(Promotions, TheGemOfferAndThePlainPackOfTheSameProductAreToldApart) {
    const int gems = Player().money();
    IAPManagerController& till = *IAPManagerController::Instance;
    Play("gem_offer 0; tab shop; tap GemPromotionSlot");
    // A cancelled offer must not be remembered. Otherwise the plain pack bought next would be
    // booked as the offer, with 750 gems in place of 500, and the banner would go.
    till.Store->Cancel();
    game.Wait(0.5f);
    till.BuyProduct("cf_gem_1");
    till.Store->Pay();
    // The purchase counts as finished when the profile is on disk and the store has nothing left
    // to confirm. Only then are the gems compared.
    game.WaitUntil([&] { return PlayerData::Instance->WaitForDisk() && till.Store->Unconfirmed().empty(); }, "gems");
    EXPECT_EQ(Player().money(), gems + 500);
    ASSERT_TRUE(HasBanner(Banner::PROMOTION_ID_GEM));

    Play("wait 0.3; tap GemPromotionSlot");
    till.Store->Pay();
    game.Wait(3);
    // The first 500 came from the plain pack. The offer adds 750 and only now takes its banner and
    // slot away.
    EXPECT_EQ(Player().money(), gems + 500 + 750);
    EXPECT_FALSE(HasBanner(Banner::PROMOTION_ID_GEM));
    EXPECT_FALSE(game.Find("GemPromotionSlot"));
}

}  // namespace

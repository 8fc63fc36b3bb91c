// A year of visits to the real menu: whatever the offers' rules have done meanwhile, page and strip show just that.
// YEAR_VISITS=1000 comes more often.
#include <gtest/gtest.h>

#include <map>

#include "MenuTour.h"
#include "Script.h"
#include "engine/core/Random.h"
#include "engine/ui/ScrollView.h"
#include "menu/MenuController.h"
#include "menu/MenuGUIController.h"
#include "profile/ChangeProfile.h"
#include "shop/offers/MenuPromotionManager.h"
#include "shop/page/ShopTabGUI.h"
#include "shop/rules/DailyDeals.h"
#include "shop/rules/IAPManagerController.h"
#include "shop/rules/OffersOnSale.h"
#include "shop/rules/ShopCoinPromotionController.h"
#include "shop/rules/ShopGemPromotionController.h"

namespace {

using ShowingsByOffer = std::map<std::string, int>;

void ExpectSlotsSellWhatTheProfileOffers() {
    // A group that is not on the page gives an empty list, so an offer that is absent needs no
    // special case below.
    const auto slotsOf = [](SHOP_GROUP id) {
        const Ref<ShopItemGroupGUI> group = ShopTabGUI::Instance->GetShopItemGroup(id);
        return group ? group->ShopItems : std::vector<Ref<IShopItemElement>>{};
    };
    // The ids are joined without a separator and compared with a single id. A missing slot gives
    // an empty text and a doubled one gives the id twice, and both differ from what is expected.
    const auto productsOf = [&](SHOP_GROUP id) {
        std::string products;
        for (const auto& slot : slotsOf(id)) products += slot->GetStoreId();
        return products;
    };
    const auto gems = ShopGemPromotionController::OnSale();
    const auto* land = OffersOnSale::LandPack(true);
    const auto* level = OffersOnSale::LevelPack(true);
    EXPECT_EQ(productsOf(SHOP_GROUP::PROMOTION_GEM), gems ? gems->IDInStore : "");
    EXPECT_EQ(productsOf(SHOP_GROUP::PROMOTION_LAND_PACK), land ? land->idstore() : "");
    EXPECT_EQ(productsOf(SHOP_GROUP::PROMOTION_LEVEL_PACK), level ? level->idstore() : "");

    const auto name = [](const DailyDeals::Deal& deal) { return deal.engname() + " " + std::to_string(deal.value()); };
    std::vector<std::string> shown, offered;
    for (const auto& slot : slotsOf(SHOP_GROUP::DAILY_DEAL))
        shown.push_back(name(slot->GetInfomation<DailyDeals::Deal>()));
    for (const DailyDeals::Deal& deal : DailyDeals::OnOffer()) offered.push_back(name(deal));
    // Whole lists are compared, so the order of the deals counts as well as their names and
    // values.
    EXPECT_EQ(shown, offered);
}

// Of each kind that costs money, the player buys every second one that he comes across.
void GoShopping(Driver& game, ShowingsByOffer& met) {
    // The counters in met belong to the caller and run on through the visits. They rise only while
    // the offer is on sale, so the 2nd, 4th and 6th meeting end in a purchase.
    IAPManagerController& till = *IAPManagerController::Instance;
    // The second of waiting lets a purchase finish before the next offer is looked up.
    const auto pay = [&] { till.Store->Pay(), game.Wait(1); };
    if (const auto* pack = OffersOnSale::LandPack(true); pack && ++met["land"] % 2 == 0)
        till.BuyProduct(pack->idstore()), pay();
    if (const auto* pack = OffersOnSale::LevelPack(true); pack && ++met["level"] % 2 == 0)
        till.BuyProduct(pack->idstore()), pay();
    if (ShopGemPromotionController::OnSale() && ++met["gems"] % 2 == 0)
        till.BuyGemPromotion(PlayerData::Instance->PlayerDataFile->currentgempromotionitem()), pay();
}

void ExpectPageAndStripFollowTheProfile(ShowingsByOffer& showings) {
    using enum MenuPromotionController::enumPromotionId;
    // What is on sale is asked once, before the page is looked at. The rows join each offer to its
    // stall and its banner, so a new kind of offer needs a row here, or the count of pages at the
    // end no longer fits.
    const struct {
        const char* name;
        SHOP_GROUP group;
        MenuPromotionController::enumPromotionId banner;
        bool isOnSale;
    } offers[] = {
        {"coins", SHOP_GROUP::PROMOTION_COIN, PROMOTION_ID_COIN, bool(ShopCoinPromotionController::OnSale())},
        {"gems", SHOP_GROUP::PROMOTION_GEM, PROMOTION_ID_GEM, bool(ShopGemPromotionController::OnSale())},
        {"land", SHOP_GROUP::PROMOTION_LAND_PACK, PROMOTION_ID_LANDPACK, bool(OffersOnSale::LandPack(true))},
        {"level", SHOP_GROUP::PROMOTION_LEVEL_PACK, PROMOTION_ID_LEVELPACK, bool(OffersOnSale::LevelPack(true))},
        {"golden", SHOP_GROUP::GOLDEN_AVATAR_SKIN, PROMOTION_ID_AVATAR, bool(OffersOnSale::GoldenAvatar())},
    };
    std::map<SHOP_GROUP, int> groups;
    // Stalls out of sight are switched off, so inactive objects have to be included or they would
    // be missed.
    for (const auto& group : ShopTabGUI::Instance->object().GetAllInChildren<ShopItemGroupGUI>(Inactive::Included)) {
        // The counter goes up inside the check, so a second group with the same id gives 2 and
        // fails.
        EXPECT_EQ(++groups[group->ID], 1) << group->object().Name() << " is doubled";
        EXPECT_FALSE(group->ShopItems.empty()) << group->object().Name() << " is empty";
        // Compares the objects that hang below the group with its own list. A slot taken off the
        // list but left in the tree shows up here.
        EXPECT_EQ(group->object().GetAllInChildren<IShopItemElement>(Inactive::Included).size(),
                  group->ShopItems.size())
            << group->object().Name() << " has kept an old slot";
    }
    EXPECT_EQ(groups[SHOP_GROUP::DAILY_DEAL], 1);
    ExpectSlotsSellWhatTheProfileOffers();

    const MenuPromotionManager& strip = *MenuController::Instance->menuPromotionManager;
    int stalls = 0;
    for (const auto& offer : offers) {
        // Looking up an id that has no group puts a 0 into the map, which reads as no stall.
        const bool hasStall = groups[offer.group] > 0;
        const bool mayLinger = offer.group == SHOP_GROUP::GOLDEN_AVATAR_SKIN;  // into a day that has no skin
        // The leftover is allowed in one direction only: a golden stall may stay without a sale,
        // but a sale without its stall still fails.
        EXPECT_TRUE(hasStall == offer.isOnSale || (hasStall && mayLinger)) << offer.name;
        // The banner is held against the stall and not against the sale, so the two also have to
        // agree while a golden skin lingers.
        EXPECT_EQ(strip.GetItemIndexByID(offer.banner, false) >= 0, hasStall) << offer.name;
        stalls += hasStall;
        showings[offer.name] += offer.isOnSale;
    }
    // As many pages as stalls, so the strip holds no further banner of another kind.
    EXPECT_EQ(strip.object().GetInChildren<Pager>(Inactive::Included)->PageCount(), stalls);
}

}  // namespace

TEST(YearInTheMenu, NoStallOrBannerIsDoubledEmptyOrLeftOver) {
    constexpr int HOUR = 3600, YEAR = 365 * 24 * HOUR;
    const int visits = std::getenv("YEAR_VISITS") ? std::atoi(std::getenv("YEAR_VISITS")) : 16;
    Driver game;
    MenuTour::StartInMenu(game);
    Script::Run(game, "collect 20; fill_deck");
    // The fixed seed gives the same year in each run with the same number of visits, so a failure
    // can be repeated.
    Random chance(5);
    ShowingsByOffer showings, met;
    // Ends at the first visit with a failure, since later ones would mostly repeat it.
    for (int visit = 0; visit < visits && !HasFailure(); ++visit) {
        SCOPED_TRACE("visit " + std::to_string(visit));
        PlayerData& profile = *PlayerData::Instance;
        // Spreads the levels over the year. With 16 visits the first has level 1 and the last has
        // 1 + 15 * 12 / 16 = 12, while the map below runs from 0 to 3.
        ChangeProfile().set_level(1 + visit * 12 / visits);
        ChangeProfile().set_coin(chance.Int(0, 300));
        profile.SetCurrentMap(MINI_MAP(visit * 4 / visits));
        game.Quit();
        // The mean step is YEAR / visits, so the visits together span about a year. With 16 of
        // them a pause lasts up to some 45 days and may also be 0.
        game.MoveCalendar(chance.Int(0, 2 * (YEAR / visits)));
        game.Restart();
        game.Wait(1);
        ExpectPageAndStripFollowTheProfile(showings);

        MenuGUI().SelectShopTab();  // from then on the deals' day ends under the player's eyes, or behind his back
        game.Wait(1);
        GoShopping(game, met);
        // Looks again after the purchases, when sold packs have to be gone or replaced.
        ExpectPageAndStripFollowTheProfile(showings);

        if (visit % 2 == 0) MenuGUI().SelectStartBattleTab();
        // The calendar may also go back by up to 6 hours, and the deals must still have time left
        // afterwards.
        game.MoveCalendar(chance.Int(-6 * HOUR, 30 * HOUR));
        game.Wait(1.5f);
        EXPECT_GT(DailyDeals::SecondsLeft(), 0);
        ExpectPageAndStripFollowTheProfile(showings);
    }
    const userdata::SavedPlayerData& player = *PlayerData::Instance->PlayerDataFile;
    const int landPacks = player.promotionlandpackowneditems_size();
    const int levelPacks = player.promotionlevelpackowneditems_size();
    // Purchases that are not packs are counted as gem offers. Each of the three kinds must have
    // been sold at least once, or the checks after shopping would have had nothing to look at.
    EXPECT_GT(std::min({landPacks, levelPacks, player.listpurchasesuccess_size() - landPacks - levelPacks}), 0);
    // Each visit adds up to three showings, one for each look at the page. An offer that hardly
    // came up would leave its checks empty, so more than 4 are demanded.
    for (const auto& [name, count] : showings) EXPECT_GT(count, 4) << name;
}

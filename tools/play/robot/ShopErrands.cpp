/*
 * Buys wares in the shop by touch and then checks the profile for what was paid and received. An
 * errand picks a random ware that is in stock and passes its filter, and returns false if none is
 * left. It notes what it will compare, hands the ware to Buy, and waits for the expected outcome.
 * Buy opens the shop tab, drags the street until the ware is in view, taps it and confirms.
 * Figures for the comparison must be taken before Buy, since the purchase changes them.
 */
#include "Sight.h"
#include "engine/core/Input.h"
#include "engine/core/Random.h"
#include "robot/Errands.h"
#include "shop/page/ShopTabGUI.h"
#include "shop/rules/DailyDeals.h"
#include "shop/rules/ShopItems.h"

namespace Errands {

using Ware = Ref<IShopItemElement>;

// Filters a copy of the group's list, so the shop's own list keeps its wares. A group that is not
// there counts as empty, and null tells the caller that nothing fits.
template <class Fits>
static Ware AnyWare(SHOP_GROUP id, Random& chance, const Fits& fits) {
    const Ref<ShopItemGroupGUI> group = ShopTabGUI::Instance->GetShopItemGroup(id);
    std::vector<Ware> wares = group ? group->ShopItems : std::vector<Ware>{};
    std::erase_if(wares, [&](const Ware& ware) { return ware->IsOutOfStock() || !fits(*ware); });
    // Relies on Int leaving out its upper bound: three wares need an index from 0 to 2.
    return wares.empty() ? nullptr : wares[size_t(chance.Int(0, int(wares.size())))];
}

static Ware AnyWare(SHOP_GROUP id, Random& chance) {
    return AnyWare(id, chance, [](const IShopItemElement&) { return true; });
}

// Record has to be the kind of record the group's wares carry, with its Price in gems. A price
// equal to the purse passes.
template <class Record>
static bool HasGemsFor(const IShopItemElement& ware) {
    return ware.GetInfomation<Record>().Price <= Player().money();
}

// Along the street, until it stands well inside the screen.
static void WalkTo(Driver& game, const Ware& ware) {
    const Vec2 middle = Input::ScreenSize() / 2;
    // Bounded, so a ware that cannot be brought into view ends in a failure instead of endless
    // dragging.
    for (int drags = 0; drags < 40; ++drags) {
        const float x = Sight::Middle(ware->object()).x;
        // On a screen 1920 wide, middle.x is 960 and the accepted range is 384 to 1824.
        if (x > 0.4f * middle.x && x < 1.9f * middle.x) return;
        game.Press(middle);
        // Drags by the distance still missing, at most 600 at a time. With the middle at 960 and
        // the ware at 2400, -1440 is cut to -600, so the finger goes from 960 to 360 and pulls the
        // street left.
        game.MoveTo({middle.x + std::clamp(middle.x - x, -600.f, 600.f), middle.y}, 0.15f);
        game.Wait(0.3f);  // a finger that has come to rest leaves nothing gliding
        game.Release();
        game.Wait(0.2f);
    }
    throw Driver::Failure("cannot scroll to " + ware->object().Name());
}

// `button`: below the ware, if a touch on the whole of it does not buy.
static void Buy(Driver& game, const Ware& ware, const std::string& button = "") {
    Touch(game, "TabShop");
    WalkTo(game, ware);
    game.Wait(0.5f);
    // Looked up only after the street has come to rest, as the place is a fixed point on the
    // screen. A button given by name must exist below the ware, because the result of Find is used
    // directly.
    const std::optional<Vec2> place = Sight::Reach(button.empty() ? ware->object() : *ware->object().Find(button));
    if (!place) throw Driver::Failure(ware->object().Name() + " takes no touches");
    // The store id decides which button confirms: wares without one go through the shop's own
    // dialog, whether they cost gems, coins or nothing.
    const bool costsMoney = !ware->GetStoreId().empty();
    game.TapAt(*place);
    Touch(game, costsMoney ? "StorePay" : "ConfirmBuyShopItemDialog/Buy");
}

// Both totals must match exactly and at the same moment, so a price taken twice or a pack paid
// short fails the errand.
static void ExpectPurse(Driver& game, int gems, int coins) {
    Expect(game, std::to_string(gems) + " gems and " + std::to_string(coins) + " coins",
           [&] { return Player().money() == gems && Player().coin() == coins; });
}

// A card counts as one plus its pieces, so the sum grows for a new card as well as for pieces of
// an owned one. Two cards with 0 and 4 pieces give 1 + 5 = 6.
static int CardsAndPieces() {
    int sum = 0;
    for (const auto& card : Player().equippedskintypes()) sum += 1 + card.currentownedcardpieces();
    return sum;
}

// ---- the deals of the day ----

static bool TakeADeal(Driver& game, Random& chance, bool isFree) {
    using DailyDeals::Deal;
    const Ware ware = AnyWare(SHOP_GROUP::DAILY_DEAL, chance, [&](const IShopItemElement& ware) {
        const Deal& deal = ware.GetInfomation<Deal>();
        // Both prices are checked together, so a price of 0 in one currency passes by itself.
        return DailyDeals::IsFree(deal) == isFree && !DailyDeals::IsLocked(deal) && !DailyDeals::IsBought(deal) &&
               deal.coinprice() <= Player().coin() && deal.gemprice() <= Player().money();
    });
    if (!ware) return false;
    // A copy, so that the wait below still asks about the deal that was picked, whatever the shop
    // does with its wares after the purchase.
    const Deal deal = ware->GetInfomation<Deal>();
    Buy(game, ware);
    Expect(game, "the deal to be bought", [&] { return DailyDeals::IsBought(deal); });
    return true;
}

bool TakeGift(Driver& game, Random& chance) {
    return TakeADeal(game, chance, true);
}

bool BuyDeal(Driver& game, Random& chance) {
    return TakeADeal(game, chance, false);
}

// ---- for gems ----

bool BuyChest(Driver& game, Random& chance) {
    const Ware ware = AnyWare(SHOP_GROUP::ROYAL_CHEST, chance, HasGemsFor<RoyalChestShopItem>);
    if (!ware) return false;
    const int gems = Player().money(), cards = CardsAndPieces();
    Buy(game, ware);
    // The contents are not known here, so it is enough that gems fell and cards or pieces rose.
    Expect(game, "the chest's cards", [&] { return Player().money() < gems && CardsAndPieces() > cards; });
    return true;
}

template <class Record>
static bool BuyCoinsOf(SHOP_GROUP group, Driver& game, Random& chance) {
    const Ware ware = AnyWare(group, chance, HasGemsFor<Record>);
    if (!ware) return false;
    const Record& pack = ware->GetInfomation<Record>();
    // With 100 gems and 500 coins, a pack of 1000 coins for 60 gems must leave 40 gems and 1500
    // coins.
    const int gems = Player().money() - pack.Price, coins = Player().coin() + pack.CoinValue;
    Buy(game, ware);
    ExpectPurse(game, gems, coins);
    return true;
}

bool BuyCoins(Driver& game, Random& chance) {
    constexpr int ENOUGH = 20000;
    // From 20000 coins on, the errand returns false without looking for a ware.
    return Player().coin() < ENOUGH && BuyCoinsOf<TradingShopItem>(SHOP_GROUP::PREMIUM_TRADING, game, chance);
}

bool BuyCoinOffer(Driver& game, Random& chance) {
    return BuyCoinsOf<CoinPromotionShopItem>(SHOP_GROUP::PROMOTION_COIN, game, chance);
}

bool BuyGoldenCard(Driver& game, Random& chance) {
    const Ware ware = AnyWare(SHOP_GROUP::GOLDEN_AVATAR_SKIN, chance, HasGemsFor<AvatarShopItem>);
    if (!ware) return false;
    const int skins = Player().unlockgoldenskintypes_size();
    Buy(game, ware);
    Expect(game, "the golden skin", [&] { return Player().unlockgoldenskintypes_size() == skins + 1; });
    return true;
}

// ---- from the store ----

static bool BuyGemsOf(Driver& game, const Ware& ware) {
    // Callers pass on the result of AnyWare unchecked, so an empty choice ends here.
    if (!ware) return false;
    // The coins are noted too, because a purchase of gems must leave them as they were.
    const int gems = Player().money() + ware->GetInfomation<InAppPurchaseShopItem>().Value, coins = Player().coin();
    Buy(game, ware);
    ExpectPurse(game, gems, coins);
    return true;
}

bool BuyGems(Driver& game, Random& chance) {
    constexpr int ENOUGH = 2000;
    const auto isMiddling = [](const IShopItemElement& ware) {
        const int gems = ware.GetInfomation<InAppPurchaseShopItem>().Value;
        // Accepts packs of 1000 to 4000 gems. As the purse must be below 2000, it ends at 5999 at
        // most.
        return gems >= ENOUGH / 2 && gems <= 2 * ENOUGH;
    };
    return Player().money() < ENOUGH && BuyGemsOf(game, AnyWare(SHOP_GROUP::PREMIUM, chance, isMiddling));
}

bool BuyGemOffer(Driver& game, Random& chance) {
    return BuyGemsOf(game, AnyWare(SHOP_GROUP::PROMOTION_GEM, chance));
}

bool BuyStickers(Driver& game, Random& chance) {
    const Ware ware = AnyWare(SHOP_GROUP::STICKER, chance);
    if (!ware) return false;
    Buy(game, ware);
    // AnyWare leaves out wares that are out of stock, so this is false before the purchase and
    // turns true only through a change.
    Expect(game, "the stickers", [&] { return ware->IsOutOfStock(); });
    return true;
}

static bool BuyPackOf(SHOP_GROUP group, Driver& game, Random& chance) {
    // Adding both lists lets one check serve land and level packs, as either purchase must make
    // the sum grow by exactly one.
    const auto owned = [] {
        return Player().promotionlandpackowneditems_size() + Player().promotionlevelpackowneditems_size();
    };
    const Ware ware = AnyWare(group, chance);
    if (!ware) return false;
    const int before = owned(), coins = Player().coin();
    Buy(game, ware, "BuyPack");
    Expect(game, "the pack", [&] { return owned() == before + 1 && Player().coin() > coins; });
    return true;
}

bool BuyLandPack(Driver& game, Random& chance) {
    return BuyPackOf(SHOP_GROUP::PROMOTION_LAND_PACK, game, chance);
}

bool BuyLevelPack(Driver& game, Random& chance) {
    return BuyPackOf(SHOP_GROUP::PROMOTION_LEVEL_PACK, game, chance);
}

}  // namespace Errands

/*
 * Draws the day's deals, keeps them in fixed slots of the profile and sells them. BeginDay fills
 * the slots, and screens then work with copies. A purchase first finds the saved record that
 * matches the copy, pays that record's price and marks it as owned; only then are goods granted.
 * Gifts and card pieces are granted here, while a chest is only paid for and its rewards come from
 * a separate roll.
 */
#include "shop/rules/DailyDeals.h"

#include <algorithm>

#include "design/ShopTables.h"
#include "engine/core/Random.h"
#include "foundation/TimeService.h"
#include "online/AnalyticGoogleController.h"
#include "profile/ChangeProfile.h"
#include "profile/Player.h"
#include "quests/rules/DailyQuestController.h"
#include "save/StoredCard.h"
#include "shop/rules/IAPManagerController.h"
#include "shop/rules/Offers.h"

namespace DailyDeals {
namespace {

// Links a deal's shop item id to its index among the profile's slots. An id that is not in the
// table has no place and cannot be offered.
struct Place {
    userdata::SHOP_ITEM_ID id;
    int index;
};
// clang-format off
constexpr Place PLACES[] = {
    {userdata::DAILY_DEAL_FREE_OFFER,           GAME_SETTING::DAILY_DEAL_FREE_OFFER_SLOT_INDEX},
    {userdata::DAILY_DEAL_OFFER_CHEST,          GAME_SETTING::DAILY_DEAL_OFFER_CHEST_SLOT_INDEX},
    {userdata::DAILY_DEAL_OFFER_COMMON_PIECE,   GAME_SETTING::DAILY_DEAL_OFFER_CARD_COMMON_SLOT_INDEX},
    {userdata::DAILY_DEAL_OFFER_RARE_PIECE,     GAME_SETTING::DAILY_DEAL_OFFER_CARD_RARE_SLOT_INDEX},
    {userdata::DAILY_DEAL_OFFER_EPIC_PIECE,     GAME_SETTING::DAILY_DEAL_OFFER_CARD_EPIC_SLOT_INDEX},
    {userdata::DAILY_DEAL_OFFER_IMMORTAL_PIECE, GAME_SETTING::DAILY_DEAL_OFFER_CARD_IMMORTAL_SLOT_INDEX},
};
// clang-format on

const Deal& SavedAt(int place) {
    return Player().dailydealslotdatas(place);
}

// This id has no entry in PLACES, so PlaceOf gives -1 and HasGoods is false. Stored in a slot, it
// simply drops out of OnOffer.
Deal NoDeal() {
    Deal deal;
    deal.set_shopitemid(userdata::DAILY_DEAL_NONE);
    return deal;
}

// A land may have no card of a rarity yet: such a deal only shows the level that it waits for.
bool HasGoods(const Deal& deal) {
    if (PlaceOf(deal) < 0) return false;
    if (deal.type() != userdata::CARD) return true;
    return deal.value() >= 1 && (deal.soldierkind().soldierclass() != userdata::NONE_CLASS || IsLocked(deal));
}

// The profile's record of this offer. Null: another one has taken its place.
const Deal* Saved(const Deal& deal) {
    if (!HasGoods(deal)) return nullptr;
    // The state and the chest type are left out on purpose: buying changes the one and RollChest
    // the other, and a screen's older copy must still match after that.
    const auto terms = [](const Deal& d) {
        return std::tuple(d.shopitemid(), d.type(), d.engname(), d.value(), d.coinprice(), d.gemprice(), d.landid(),
                          d.soldierkind().soldierclass());
    };
    const Deal& saved = SavedAt(PlaceOf(deal));
    return terms(saved) == terms(deal) ? &saved : nullptr;
}

// Whatever is neither a card nor a chest is a gift and costs nothing. A chest is sold for gems if
// it has a gem price, otherwise for coins.
bool Pay(const Deal& deal) {
    IAPManagerController& till = *IAPManagerController::Instance;
    if (deal.type() == userdata::CARD) return till.BuyDailyDealCardPieceItem(deal.coinprice());
    if (deal.type() != userdata::CHEST) return true;
    return deal.gemprice() > 0 ? till.BuyDailyDealOfferChestItemByGem(deal.gemprice())
                               : till.BuyDailyDealOfferChestItemByCoin(deal.coinprice());
}

Outcome Take(const Deal& deal) {
    const Deal* const saved = Saved(deal);
    // All refusals come before the payment, so a second tap on a bought deal costs nothing.
    if (saved == nullptr || saved->state() == Deal::OWNED || IsLocked(*saved)) return Outcome::Gone;
    if (!Pay(*saved)) return Outcome::TooDear;
    ChangePart(*saved).set_state(Deal::OWNED);
    return Outcome::Done;
}

// Gems and coins return at once. What remains is treated as card pieces, which also count towards
// the daily quest and mark the card as news. Chests must not come here.
void AddItemValue(const Deal& deal) {
    PlayerData& profile = *PlayerData::Instance;
    if (deal.type() == userdata::GEMS) return profile.AddGems(deal.value());
    if (deal.type() == userdata::COINS) return profile.AddCoin(deal.value());

    const CharacterSoldierKind card = ReadCard(deal.soldierkind());
    profile.UnlockCharacterCardPiece(card, deal.value());
    profile.IncreaseSyncXp();
    DailyQuestController::Instance->ReportDailyQuestCollectCard(deal.value());
    profile.AddToNotifyUnitList(card, true);
}

}  // namespace

Deal GetNewDailyDealFreeOfferItem(Random& chance) {
    const std::vector<Deal> gifts = DesignHelper::GetDesignAllAvailableDailyDealFreeOfferItems(Player().level());
    int sum = 0;
    for (const Deal& gift : gifts) sum += gift.appearrate();
    // A draw weighted by appearrate. With rates 50, 30 and 20 the number lies between 1 and 100; a
    // 60 leaves 10 after the first gift and -20 after the second, so the second is taken. If all
    // rates are 0, the 1 never falls to 0 and there is no deal.
    int rest = sum > 0 ? chance.Int(1, sum + 1) : 1;
    for (const Deal& gift : gifts) {
        rest -= gift.appearrate();
        if (rest <= 0) return gift;
    }
    return NoDeal();
}

Deal GetNewDailyDealOfferChestItem(Random& chance) {
    const Deal& current = SavedAt(GAME_SETTING::DAILY_DEAL_OFFER_CHEST_SLOT_INDEX);
    const MINI_MAP land = PlayerData::Instance->GetCurrentMap();
    // The name of the present chest is passed along so that it can be left out of the choice. An
    // unusable slot passes no name.
    const std::vector<Deal> chests = DesignHelper::GetDesignAllAvailableDailyDealChestOfferItems(
        HasGoods(current) ? current.name() : "", land, chance);
    if (chests.empty()) return NoDeal();
    Deal chest = chests[size_t(chance.Int(0, int(chests.size())))];
    // The land is one of the terms that Saved compares, so it must be set before the deal is
    // stored and copied.
    chest.set_landid(int(land));
    return chest;
}

std::vector<Deal> GetNewDailyDealCardPieceItems(Random& chance) {
    return DesignHelper::GetDesignAllAvailableDailyDealCardPieceItems(chance);
}

void BeginDay(Random& chance) {
    ChangeProfile().set_timebeginshowdailydealiap(PlayerData::GetDailyDealThreshHold());
    ChangePart(SavedAt(GAME_SETTING::DAILY_DEAL_FREE_OFFER_SLOT_INDEX)) = GetNewDailyDealFreeOfferItem(chance);
    // The new chest is drawn while the slot still holds the old one, whose name the draw needs.
    ChangePart(SavedAt(GAME_SETTING::DAILY_DEAL_OFFER_CHEST_SLOT_INDEX)) = GetNewDailyDealOfferChestItem(chance);
    // Pieces without a place are skipped, since -1 is no valid slot.
    for (const Deal& pieces : GetNewDailyDealCardPieceItems(chance))
        if (PlaceOf(pieces) >= 0) ChangePart(SavedAt(PlaceOf(pieces))) = pieces;
    PlayerData::Instance->SavePlayerData(true, false);
}

int SecondsLeft() {
    // A moment still to come counts as negative, so an end 90 seconds ahead gives -90 and the
    // result is 90. After the end the result stays at 0.
    return std::max(0, -TimeService::GetTotalSecondsFromNow(Player().timebeginshowdailydealiap()));
}

std::vector<Deal> OnOffer() {
    std::vector<Deal> deals;
    std::ranges::copy_if(Player().dailydealslotdatas(), std::back_inserter(deals), HasGoods);
    return deals;
}

int PlaceOf(const Deal& deal) {
    const Place* const place = std::ranges::find(PLACES, deal.shopitemid(), &Place::id);
    return place != std::end(PLACES) ? place->index : -1;
}

bool IsFree(const Deal& deal) {
    return deal.coinprice() <= 0 && deal.gemprice() <= 0;
}

bool IsLocked(const Deal& deal) {
    // The required level itself is enough: with 5 required, level 4 is locked and level 5 is not.
    // Gifts and chests are never locked.
    return deal.type() == userdata::CARD && Player().level() < deal.requirelevel();
}

bool IsBought(const Deal& deal) {
    const Deal* const saved = Saved(deal);
    // The saved state wins over the copy's, which may date from before the purchase. A copy whose
    // offer has been replaced can only answer for itself.
    return (saved != nullptr ? *saved : deal).state() == Deal::OWNED;
}

// Each call rolls anew, so the rewards to grant are those returned by the roll that was shown. The
// profile keeps only the chest's type, written when it differs, and it is not saved here.
RewardItems RollChest(Deal& deal, Random& chance) {
    ChestDesignInfo chest = DesignHelper::GetDesignDailyDealChestOfferRewardItem(chance);
    deal.set_chesttypeid(std::max(0, chest._chest_type_id));
    const Deal* const saved = Saved(deal);  // the menu rolls at every start
    if (saved && saved->chesttypeid() != deal.chesttypeid()) ChangePart(*saved).set_chesttypeid(deal.chesttypeid());
    return std::move(chest._reward_item_list);
}

Outcome Buy(const Deal& deal) {
    // A chest is turned away before any payment, because AddItemValue could not grant it; it has
    // to go through BuyChest.
    const Outcome outcome = deal.type() == userdata::CHEST ? Outcome::Gone : Take(deal);
    if (outcome != Outcome::Done) return outcome;
    AddItemValue(deal);
    // Comes after the goods are added, so that payment, mark and goods are saved together.
    PlayerData::Instance->SavePlayerData(true, true);
    // Slots are reported from 1, so place 0 becomes "Daily_Deal_Slot_1".
    AnalyticGoogleController::LogEventShopItem(deal.name(), "Daily_Deal_Slot_" + std::to_string(PlaceOf(deal) + 1),
                                               true);
    return outcome;
}

// On Done the caller still owes the player the rewards that RollChest returned.
Outcome BuyChest(const Deal& deal) {
    return deal.type() == userdata::CHEST ? Take(deal) : Outcome::Gone;
}

}  // namespace DailyDeals

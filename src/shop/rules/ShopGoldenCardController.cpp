/*
 * Offers one golden card a day from a saved cycle of nine places, one for each day. A periodic
 * check moves on to the next day once 24 hours have passed, and fills that day's place from the
 * cards the player picks most or from the active deck. Cards that cannot be golden, are golden
 * already or stood in an earlier place of the cycle are passed over. Buying goes through
 * IAPManagerController and then saves the profile.
 */
#include "shop/rules/ShopGoldenCardController.h"

#include <algorithm>

#include "cards/rules/Decks.h"
#include "foundation/TimeService.h"
#include "foundation/TutorialSteps.h"
#include "online/AnalyticGoogleController.h"
#include "profile/ChangeProfile.h"
#include "save/StoredCard.h"
#include "shop/rules/IAPManagerController.h"

REGISTER_COMPONENT(ShopGoldenCardController);

namespace {

constexpr float GOLDEN_CHECK_SECONDS = 300;
constexpr int GOLDEN_DAY_HOURS = 24, GOLDEN_CYCLE_DAYS = 9, DAYS_OF_FAVOURITES = 4, CARDS_BEFORE_GOLDEN = 10;

bool IsNeverGolden(const CharacterSoldierKind& card) {
    return card.SoldierRace == SOLDIER_RACE::Spell || card.SoldierRace == SOLDIER_RACE::Titan ||
           card.SoldierClass == SOLDIER_CLASS::Bazooka || card.SoldierClass == SOLDIER_CLASS::Helicopter;
}

// The place is a read-only reference into the saved cycle; ChangePart gives write access to that
// same entry.
void PutIntoCycle(const CharacterSoldierKind& card, const userdata::CharacterSoldierKind& place) {
    userdata::CharacterSoldierKind& entry = ChangePart(place);
    entry.set_soldierrace(static_cast<userdata::SOLDIER_RACE>(card.SoldierRace));
    entry.set_soldierclass(static_cast<userdata::SOLDIER_CLASS>(card.SoldierClass));
}

std::vector<CharacterSoldierKind> FavouriteCards() {
    std::vector<CharacterSoldierKind> cards;
    for (const auto& picked : PlayerData::Instance->GetMostPickSoldiers())
        cards.push_back({SOLDIER_RACE(picked.soldierrace()), SOLDIER_CLASS(picked.soldierclass())});
    return cards;
}

}  // namespace

// The skin is changed only after the payment has succeeded, and before the save, so that one save
// holds both.
bool ShopGoldenCardController::Buy(const AvatarShopItem& offer) {
    if (!IAPManagerController::Instance->BuyGoldenAvatar(offer.Price, offer.Kind)) return false;
    PlayerData::Instance->ChangeDataSoldierSkin(offer.Kind.SoldierRace, offer.Kind.SoldierClass,
                                                SOLDIER_SKIN_TYPE::Golden);
    PlayerData::Instance->SavePlayerData(true, true);
    AnalyticGoogleController::LogEventShopItem(offer.Name, "Golden_Avatar", false);
    return true;
}

void ShopGoldenCardController::TakeGift(const AvatarShopItem& gift) {
    IAPManagerController::Instance->BuyGoldenAvatar(gift.Price, gift.Kind);
    PlayerData::Instance->SavePlayerData(true, true);
}

void ShopGoldenCardController::Describe(Fields& f) {
    f.Operation("InitShopGoldenCardItemTutorial", [this] { InitShopGoldenCardItemTutorial(); });
}

// Clears places holding any card that IsNeverGolden names, not just spells. An empty card is
// written and the entry stays, because places are found by day index.
void ShopGoldenCardController::RecheckShopGoldenForSpell() {
    for (const auto& entry : PlayerData::Instance->PlayerDataFile->shopcardgoldenitems())
        if (IsNeverGolden(ReadCard(entry))) PutIntoCycle({}, entry);
}

void ShopGoldenCardController::ReadTimings() {
    UseTimings("golden card", {}, GOLDEN_CHECK_SECONDS);
}

void ShopGoldenCardController::CheckGoldenCardState() {
    const userdata::SavedPlayerData& player = *PlayerData::Instance->PlayerDataFile;
    if (!IsTutorialPast(TUTORIAL_MAIN_STEP::BATTLE_5)) return;
    if (PlayerData::Instance->GetNumSoldierUnlocked() < CARDS_BEFORE_GOLDEN) return;
    if (TimeService::GetTotalHoursFromNow(player.shopcardgoldenbegincounttime()) < GOLDEN_DAY_HOURS) return;

    // Days run from 0 to 8, so day 8 is followed by 0. A check moves on by one day however long
    // the player was away, and the next 24 hours count from now.
    const int next = player.shopcardgoldencurrentdaycount() + 1;
    ChangeProfile().set_shopcardgoldencurrentdaycount(next < GOLDEN_CYCLE_DAYS ? next : 0);
    ChangeProfile().set_shopcardgoldenbegincounttime(TimeService::GetCurrentTimeStamp());
    // Has to follow the change of day, since it reads the new day from the profile to find the
    // place to fill.
    RefreshCurrentShopCardGolden();
    Publish();
}

// Needs an entry in the saved cycle for the current day.
void ShopGoldenCardController::RefreshCurrentShopCardGolden() {
    const auto& cycle = PlayerData::Instance->PlayerDataFile->shopcardgoldenitems();
    const auto today = cycle.begin() + PlayerData::Instance->PlayerDataFile->shopcardgoldencurrentdaycount();
    const auto isEligible = [&](const CharacterSoldierKind& card) {
        return !IsEmpty(card) && !IsNeverGolden(card) &&
               !PlayerData::Instance->IsUnlockGoldenSkin(card.SoldierRace, card.SoldierClass) &&
               std::none_of(cycle.begin(), today, [&](const auto& entry) { return ReadCard(entry).IsSameCard(card); });
    };
    const auto offerFirstOf = [&](const auto& cards) {
        const auto card = std::ranges::find_if(cards, isEligible);
        if (card != cards.end()) PutIntoCycle(*card, *today);
    };
    // Days 0 to 3 try the favourites first.
    if (today - cycle.begin() < DAYS_OF_FAVOURITES) offerFirstOf(FavouriteCards());
    // The deck is tried only while today's place is empty, so a favourite just put there is not
    // overwritten.
    if (IsEmpty(ReadCard(*today))) offerFirstOf(Decks::Active());
}

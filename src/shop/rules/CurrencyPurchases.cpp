// What the till sells for gems and coins.
#include "design/Progression.h"
#include "profile/ChangeProfile.h"
#include "profile/Payment.h"
#include "save/StoredCard.h"
#include "shop/rules/IAPManagerController.h"

namespace {

// The one way in which gems or coins leave the purse here. A refused payment changes nothing more
// and returns false, so callers must test the result before they grant anything. The save waits
// for the end of the frame, which lets goods added right after the payment go into it.
bool Take(Purse purse, int64_t price) {
    if (Pay(purse, price) != Payment::Done) return false;
    PlayerData::Instance->IncreaseSyncXp();
    PlayerData::Instance->SaveAtEndOfFrame();
    return true;
}

bool TakeGems(int price) {
    return Take(Purse::Gems, price);
}

bool TakeCoins(int64_t price) {
    return Take(Purse::Coins, price);
}

}  // namespace

// The price comes from the design and not from the caller, unlike in the purchases below.
bool IAPManagerController::BuyMap(MINI_MAP mapID) {
    if (!TakeGems(DesignHelper::GetDesignMapMoney(mapID))) return false;
    PlayerData::Instance->AddNewMap(mapID);
    return true;
}

bool IAPManagerController::BuyXpTomeBook(XP_TOME_BOOK levelBook, int price) {
    if (!TakeGems(price)) return false;
    PlayerData::Instance->AddXpTomeBook(levelBook, 1);
    return true;
}

bool IAPManagerController::BuyTrophyTomeBook(TROPHY_TOME_BOOK levelBook, int price) {
    if (!TakeGems(price)) return false;
    PlayerData::Instance->AddTrophyTomeBook(levelBook, 1);
    return true;
}

bool IAPManagerController::BuyGoldenAvatar(int price, const CharacterSoldierKind& goldenKind) {
    const PlayerData& profile = *PlayerData::Instance;
    if (profile.PlayerDataFile->money() < price) return false;
    // A skin that is already owned counts as success without payment, which also keeps a second
    // record of it out of the profile.
    if (profile.IsUnlockGoldenSkin(goldenKind.SoldierRace, goldenKind.SoldierClass)) return true;
    if (!TakeGems(price)) return false;
    WriteCard(goldenKind, *ChangeProfile().add_unlockgoldenskintypes());
    return true;
}

bool IAPManagerController::BuyStickerSet(int price, STICKER_SET stickerSetID) {
    if (!TakeGems(price)) return false;
    PlayerData::Instance->UnlockStickerSet(stickerSetID);
    return true;
}

bool IAPManagerController::BuyFullStamina() {
    const userdata::SavedPlayerData& player = *PlayerData::Instance->PlayerDataFile;
    const int full = player.maxremainstaminaforenterbattle();
    // One gem for each missing point: with 4 of 10 left the price is 6. Stamina above the full
    // amount would make the price negative, so it is held at 0.
    if (!TakeGems(std::max(0, full - player.remainstaminaforenterbattle()))) return false;
    PlayerData::Instance->AddStaminaForEnterBattle(full);
    return true;
}

bool IAPManagerController::BuyTradingCoin(int price, int value) {
    if (!TakeGems(price)) return false;
    PlayerData::Instance->AddCoin(value);
    return true;
}

bool IAPManagerController::BuyTradingTalentStone(int price, int value) {
    if (!TakeGems(price)) return false;
    PlayerData::Instance->AddTalentStone(value);
    return true;
}

bool IAPManagerController::BuySoldierPiece(int price, int numPiece, SOLDIER_RACE soldierRace,
                                           SOLDIER_CLASS soldierClass, bool& isDone) {
    // The price is per piece. Widening comes before the multiplication, because 50,000 times
    // 50,000 is 2,500,000,000 and does not fit a 32-bit int.
    if (!TakeCoins(int64_t{price} * numPiece)) return false;
    // Set only after a successful payment; on false the caller's variable keeps its old value.
    isDone = PlayerData::Instance->UnlockCharacterCardPiece({soldierRace, soldierClass}, numPiece);
    return true;
}

// Takes the payment and nothing else, as do the daily deal purchases below. Granting the goods is
// left to the caller.
bool IAPManagerController::BuyTreasureTomeBook(int price) {
    return TakeGems(price);
}

bool IAPManagerController::BuyDailyDealOfferChestItemByGem(int price) {
    return TakeGems(price);
}

bool IAPManagerController::BuyDailyDealOfferChestItemByCoin(int price) {
    return TakeCoins(price);
}

bool IAPManagerController::BuyDailyDealCardPieceItem(int price) {
    return TakeCoins(price);
}

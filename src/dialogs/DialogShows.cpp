// Which dialog is shown with what.
#include "dialogs/DialogContents.h"
#include "dialogs/DialogController.h"

using enum DIALOG_MENU_GUI;

// No contents go along: AssignData gets an empty std::any, so the dialog can't take its data from
// there.
void DialogController::ShowActivityLog(bool isAnim) {
    DisplayDiaLogByID(ACTIVITY_LOG_DIALOG, isAnim);
}

// Show takes the dialog's id from LevelUp::ID, so the struct alone decides which dialog opens. The
// number is the level reached, not the levels gained.
void DialogController::ShowLevelUp(int levelUp, bool isAnim) {
    Show(LevelUp{levelUp}, isAnim);
}

// The card is copied into the contents, so the caller's reference isn't kept.
void DialogController::ShowCharacterDetailInfoDialog(const CharacterSoldierKind& kind, bool isAnim) {
    Show(CardDetails{kind}, isAnim);
}

// The card is shown as passed, so it must already have its new level.
void DialogController::ShowCardUpgrade(const CharacterSoldierKind& kind, bool isAnim) {
    Show(UpgradedCard{kind}, isAnim);
}

void DialogController::ShowSearchBattleDialog(bool isAnim) {
    DisplayDiaLogByID(SEARCH_BATTLE_DIALOG, isAnim);
}

void DialogController::ShowProfileDialog(bool isAnim) {
    DisplayDiaLogByID(PROFILE_DIALOG, isAnim);
}

void DialogController::ShowSettingDialog(bool isAnim) {
    DisplayDiaLogByID(SETTING_DIALOG, isAnim);
}

void DialogController::ShowUltimateThankYouDialog(bool isAnim) {
    DisplayDiaLogByID(ULTIMATE_THANK_YOU_DIALOG, isAnim);
}

// The flag is ignored: this one is always animated.
void DialogController::ShowRatingGameDialog(bool) {
    DisplayDiaLogByID(RATING_DIALOG, true);
}

void DialogController::ShowRankUpDialog(bool isAnim) {
    DisplayDiaLogByID(RANK_UP, isAnim);
}

// Arena 3 with isNew gives {3, Reached}, without it {3, Asked}. Moved can't be chosen here; it
// takes a Show with a ShownArena of its own.
void DialogController::ShowArenaInfo(int arenaId, bool isNew, bool isAnim) {
    Show(ShownArena{arenaId, isNew ? ShownArena::Reached : ShownArena::Asked}, isAnim);
}

// Only the type is set: chestType stays 0 and rewards empty, which is why nothing is checked for
// emptiness as it is for a chest.
void DialogController::ShowClaimRewardLevelUpDialog(bool isAnim) {
    Show(OpenedChest{.type = ClaimRewardDialogType::REWARD_LEVEL_UP}, isAnim);
}

void DialogController::ShowClaimRewardChestDialog(const OpenedChest& chest, bool isAnim) {
    // Without rewards nothing opens, and the caller isn't told.
    if (!chest.rewards.empty()) Show(chest, isAnim);
}

void DialogController::ShowConfirmNavigationDialog(const std::string& title, const std::string& detail,
                                                   DialogNavigationEnum dialogNavigationEnum, bool isAnim) {
    // The last {} is an empty optional: no size is asked for.
    Show(Question{dialogNavigationEnum, title, detail, {}}, isAnim);
}

void DialogController::ShowConfirmStartBattleCheckChest(const std::string& title, const std::string& detail,
                                                        DialogNavigationEnum dialogNavigationEnum, Vec2 sizeDialog,
                                                        bool isAnim) {
    // The size is always set here, so even a Vec2 of zeros counts as one asked for.
    Show(Question{dialogNavigationEnum, title, detail, sizeDialog}, isAnim);
}

void DialogController::ShowNotEnoughNotify(DialogNavigationEnum dialogConfirmTypeEnum) {
    // Repeated calls stack no second question while one is in front. One that lies beneath another
    // dialog doesn't prevent a new one.
    if (!CheckIDialogActive(CONFIRM_DIALOG)) ShowConfirmNavigationDialog("", "", dialogConfirmTypeEnum, true);
}

// ---- before something is paid for ----

void DialogController::ShowConfirmOpenChestDialog(int slot, const userdata::WinningChestItemData& item,
                                                  const Rewards& rewardItems, const Callback& callback, bool isAnim) {
    // The type of the item picks the variant's alternative: this one has index 5, as OPEN_CHEST
    // has in ShopConfirmItemType. Changing either order breaks that match. Of the purchases here
    // only this one passes a slot.
    Show(Purchase{item, rewardItems, callback, slot}, isAnim);
}

void DialogController::ShowConfirmBuyDailydealShopItemDialog(const userdata::DailyDealShopItem& item,
                                                             const Rewards& rewardItems, const Callback& callback,
                                                             bool isAnim) {
    // The slot is left at its default of 0, which here names no chest.
    Show(Purchase{item, rewardItems, callback}, isAnim);
}

void DialogController::ShowConfirmBuyRoyalChestShopItemDialog(const RoyalChestShopItem& item,
                                                              const Rewards& rewardItems, const Callback& callback,
                                                              bool isAnim) {
    Show(Purchase{item, rewardItems, callback}, isAnim);
}

void DialogController::ShowConfirmBuyCoinShopItemDialog(const TradingShopItem& item, const Callback& callback,
                                                        bool isAnim) {
    // The {} holds the place of the rewards, as Purchase is filled in the order of its fields and
    // the callback comes after them.
    Show(Purchase{item, {}, callback}, isAnim);
}

void DialogController::ShowConfirmBuyCoinPromotionShopItemDialog(const CoinPromotionShopItem& item,
                                                                 const Callback& callback, bool isAnim) {
    Show(Purchase{item, {}, callback}, isAnim);
}

void DialogController::ShowConfirmBuyGoldenAvatarShopItemDialog(const AvatarShopItem& item, const Callback& callback,
                                                                bool isAnim) {
    // AvatarShopItem is alternative 4 of the variant, which matches GOLD_CARD.
    Show(Purchase{item, {}, callback}, isAnim);
}

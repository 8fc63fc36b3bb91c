// Which dialog is shown with what.
#include "dialogs/DialogController.h"
#include "foundation/CharacterSoldierKind.h"
#include "menu/rules/ChestOpening.h"
#include "save/userdata.pb.h"

using enum DIALOG_MENU_GUI;

void DialogController::ShowActivityLog(bool isAnim) {
    DisplayDiaLogByID(ACTIVITY_LOG_DIALOG, isAnim);
}

void DialogController::ShowLevelUp(int levelUp, bool isAnim) {
    DisplayDiaLogByID(LEVEL_UP_DIALOG, isAnim, DialogParameters::Of(levelUp));
}

void DialogController::ShowCharacterDetailInfoDialog(const CharacterSoldierKind& kind, bool isAnim) {
    DisplayDiaLogByID(DETAIL_INFO_DIALOG, isAnim, DialogParameters::Of(kind));
}

void DialogController::ShowCardUpgrade(const CharacterSoldierKind& kind, bool isAnim) {
    DisplayDiaLogByID(CARD_UPGRADE_DIALOG, isAnim, DialogParameters::Of(kind));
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

void DialogController::ShowRatingGameDialog(bool) {
    DisplayDiaLogByID(RATING_DIALOG, true);
}

void DialogController::ShowRankUpDialog(bool isAnim) {
    DisplayDiaLogByID(RANK_UP, isAnim);
}

void DialogController::ShowArenaInfo(int arenaId, bool isNew, bool isAnim) {
    DisplayDiaLogByID(ARENA_INFO, isAnim, DialogParameters::Of(arenaId, isNew));
}

void DialogController::ShowClaimRewardLevelUpDialog(bool isAnim) {
    DisplayDiaLogByID(CLAIM_REWARD_DIALOG, isAnim, DialogParameters::Of(ClaimRewardDialogType::REWARD_LEVEL_UP));
}

void DialogController::ShowClaimRewardChestDialog(int chest_sprite_id, const Rewards& items, bool isAnim) {
    if (items.empty()) return;
    DisplayDiaLogByID(CLAIM_REWARD_DIALOG, isAnim,
                      DialogParameters::Of(ClaimRewardDialogType::REWARD_CHEST, chest_sprite_id, items));
}

void DialogController::ShowClaimRewardChestDialog(int chest_sprite_id, const Rewards& items, int chest_land_id,
                                                  bool isAnim) {
    if (items.empty()) return;
    DisplayDiaLogByID(CLAIM_REWARD_DIALOG, isAnim,
                      DialogParameters::Of(ClaimRewardDialogType::REWARD_CHEST, chest_sprite_id, items, chest_land_id));
}

void DialogController::ShowGrantedChest(int chest_sprite_id, const std::vector<ChestOpening::Reward>& rewards) {
    if (rewards.empty()) return;
    DisplayDiaLogByID(CLAIM_REWARD_DIALOG, true,
                      DialogParameters::Of(ClaimRewardDialogType::GRANTED_CHEST, chest_sprite_id, rewards));
}

void DialogController::ShowConfirmNavigationDialog(const std::string& title, const std::string& detail,
                                                   DialogNavigationEnum dialogNavigationEnum, bool isAnim) {
    DisplayDiaLogByID(CONFIRM_DIALOG, isAnim, DialogParameters::Of(title, detail, dialogNavigationEnum));
}

void DialogController::ShowConfirmStartBattleCheckChest(const std::string& title, const std::string& detail,
                                                        DialogNavigationEnum dialogNavigationEnum, Vec2 sizeDialog,
                                                        bool isAnim) {
    DisplayDiaLogByID(CONFIRM_DIALOG, isAnim, DialogParameters::Of(title, detail, dialogNavigationEnum, sizeDialog));
}

void DialogController::ShowNotEnoughNotify(DialogNavigationEnum dialogConfirmTypeEnum) {
    if (!CheckIDialogActive(CONFIRM_DIALOG)) ShowConfirmNavigationDialog("", "", dialogConfirmTypeEnum, true);
}

void DialogController::ShowConfirmOpenChestDialog(int slot, const userdata::WinningChestItemData& item,
                                                  const Rewards& rewardItems, const Callback& callback, bool isAnim) {
    DisplayDiaLogByID(CONFIRM_BUY_SHOP_ITEM_DIALOG, isAnim,
                      DialogParameters::Of(ShopConfirmItemType::OPEN_CHEST, item, rewardItems, callback, slot));
}

void DialogController::ShowConfirmBuy(ShopConfirmItemType type, std::any item, const Rewards* rewardItems,
                                      const Callback& callback, bool isAnim) {
    DisplayDiaLogByID(CONFIRM_BUY_SHOP_ITEM_DIALOG, isAnim,
                      DialogParameters::Of(type, std::move(item), rewardItems ? *rewardItems : Rewards(), callback));
}

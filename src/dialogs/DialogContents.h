// What each dialog is shown with: dialogs.Show(LevelUp{7}). The dialog is a DialogOf its struct.
#pragma once

#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "dialogs/IDialogGUIPanel.h"
#include "foundation/CharacterSoldierKind.h"
#include "menu/rules/ChestOpening.h"
#include "shop/rules/ShopItems.h"

struct Sprite;

enum class DialogNavigationEnum { GEM, COIN, START_BATTLE_FULL_CHEST };  // where "yes" leads
enum class ShopConfirmItemType { DAILYDEAL, COIN, COIN_PROMOTION, CHEST, GOLD_CARD, OPEN_CHEST, TALENT_RESET };
enum class ClaimRewardDialogType { REWARD_LEVEL_UP, REWARD_CHEST };

struct LevelUp {
    static constexpr auto ID = DIALOG_MENU_GUI::LEVEL_UP_DIALOG;
    int level = 1;  // the new one
};
struct CardDetails {
    static constexpr auto ID = DIALOG_MENU_GUI::DETAIL_INFO_DIALOG;
    CharacterSoldierKind card;
};
struct UpgradedCard {
    static constexpr auto ID = DIALOG_MENU_GUI::CARD_UPGRADE_DIALOG;
    CharacterSoldierKind card;  // at its new level
};
struct ShownArena {
    static constexpr auto ID = DIALOG_MENU_GUI::ARENA_INFO;
    enum Reason { Asked, Reached, Moved };  // Moved: down, or back up to one that was reached before
    int arena = 0;
    Reason reason = Asked;
};
struct OpenedChest {
    static constexpr auto ID = DIALOG_MENU_GUI::CLAIM_REWARD_DIALOG;
    int chestType = 0;
    std::vector<ChestOpening::Reward> rewards{};
    ClaimRewardDialogType type = ClaimRewardDialogType::REWARD_CHEST;
};
struct Calendar {
    static constexpr auto ID = DIALOG_MENU_GUI::DAILY_REWARD_DIALOG;
    bool isHideCloseBtn = false;
};
struct Question {
    static constexpr auto ID = DIALOG_MENU_GUI::CONFIRM_DIALOG;
    DialogNavigationEnum navigation{};
    std::string title{}, detail{};  // before a battle; the others have their own words
    std::optional<Vec2> size{};
};
struct TalentReset {
    CharacterSoldierKind card;
    int price = 0;  // gems
};
struct Purchase {
    static constexpr auto ID = DIALOG_MENU_GUI::CONFIRM_BUY_SHOP_ITEM_DIALOG;
    std::variant<userdata::DailyDealShopItem, TradingShopItem, CoinPromotionShopItem, RoyalChestShopItem,
                 AvatarShopItem, userdata::WinningChestItemData, TalentReset>
        item;  // in the order of ShopConfirmItemType
    std::vector<userdata::RewardItem> rewards{};
    IDialogGUIPanel::Callback callback{};
    int chestSlot = 0;
};

struct TalentTree {
    const Sprite* picture = nullptr;
    int price = 0;
    IDialogGUIPanel::Callback buy;
};

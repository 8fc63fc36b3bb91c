#include "MenuTour.h"

#include "design/Chests.h"
#include "design/ShopTables.h"
#include "dialogs/DialogController.h"
#include "engine/core/Random.h"
#include "engine/core/Settings.h"
#include "engine/scene/Scenes.h"
#include "foundation/StoredSettings.h"
#include "foundation/TutorialSteps.h"
#include "menu/chests/WinningChestController.h"
#include "menu/home/StartBattleTabGUINew.h"
#include "menu/rules/ChestOpening.h"
#include "menu/rules/Payout.h"
#include "menu/rules/WinningChest.h"
#include "profile/ChangeProfile.h"
#include "shop/rules/Catalogue.h"
#include "shop/rules/DailyDeals.h"
#include "shop/rules/Offers.h"

void MenuTour::StartInMenu(Driver& game, const std::function<void()>& prepare) {
    game.options.skipsPopUp = game.options.skipsCalendar = true;
    game.StartIn(SCENE_NAME::MENU);
    Settings::Set(PLAYER_PREF::IsPassedGDPR, 1);
    ChangeProfile().set_currenttutorialstep(TUTORIAL_MAIN_STEP::COMPLETED);
    if (prepare) prepare();  // the scene stands, and starts in the next frame
    game.Wait(1);
}

bool MenuTour::ShowDialog(DIALOG_MENU_GUI id) {
    using enum DIALOG_MENU_GUI;
    DialogController& dialogs = *DialogController::Instance;
    if (!dialogs.GetDialogByID(id)) return false;
    const CharacterSoldierKind card = PlayerData::Instance->GetCard(SOLDIER_RACE::Human, SOLDIER_CLASS::Swordman);
    switch (id) {
        case LEVEL_UP_DIALOG: dialogs.ShowLevelUp(2, true); break;
        case DETAIL_INFO_DIALOG: dialogs.ShowCharacterDetailInfoDialog(card, true); break;
        case CARD_UPGRADE_DIALOG: dialogs.ShowCardUpgrade(card, true); break;
        case ARENA_INFO: dialogs.ShowArenaInfo(0, false, true); break;
        case CONFIRM_DIALOG: dialogs.ShowNotEnoughNotify(DialogNavigationEnum::GEM); break;
        case CLAIM_REWARD_DIALOG: {
            Random random;
            const ChestDesignInfo chest = DesignHelper::GetDesignChestInfo(3, 0, random);
            ChestOpening::Grant({chest._chest_type_id, chest._reward_item_list, 0});
            break;
        }
        case CONFIRM_BUY_SHOP_ITEM_DIALOG: return ShowPurchase(0);
        case ROTATION_UNIT_DIALOG: return false;
        default: dialogs.DisplayDiaLogByID(id, true);
    }
    return true;
}

static void ShowWonChest() {
    WinningChestController& row = *StartBattleTabGUINew::Instance->WinningChestGUIController;
    if (row.IsEmptyChest(0)) {
        PlayerData::Instance->CheckWinningChestReward();
        row.SetWinningChestSlot(Payout::PlaceChest());
    }
    const WinningChest chest(0, Random::Shared());
    DialogController::Instance->ShowConfirmOpenChestDialog({chest.Record(), chest.Design()._reward_item_list}, true);
}

bool MenuTour::ShowPurchase(size_t number) {
    DialogController& dialogs = *DialogController::Instance;
    Random random;
    const auto showDeal = [&](int place) {
        DailyDeals::Deal deal = PlayerData::Instance->PlayerDataFile->dailydealslotdatas(place);
        const RewardItems rewards =
            deal.type() == userdata::CHEST ? DailyDeals::RollChest(deal, random) : RewardItems();
        dialogs.ShowConfirmBuyDailydealShopItemDialog({deal, rewards}, true);
    };
    const std::function<void()> purchases[] = {
        [&] {
            const RoyalChestShopItem chest = DesignHelper::GetDesignAllShopRoyalChestItems(random).back();
            dialogs.ShowConfirmBuyRoyalChestShopItemDialog({chest, chest.RewardItems}, true);
        },
        [&] { dialogs.ShowConfirmBuyCoinShopItemDialog({DesignHelper::GetDesignAllShopCoinItems().back()}, true); },
        [&] {
            dialogs.ShowConfirmBuyCoinPromotionShopItemDialog({DesignHelper::GetDesignCoinPromotionInfo(1, 50)}, true);
        },
        [&] {
            dialogs.ShowConfirmBuyGoldenAvatarShopItemDialog({DesignHelper::GetDesignAllShopAvatarSkinItem().front()},
                                                             true);
        },
        [&] { showDeal(GAME_SETTING::DAILY_DEAL_FREE_OFFER_SLOT_INDEX); },
        [&] { showDeal(GAME_SETTING::DAILY_DEAL_OFFER_CHEST_SLOT_INDEX); },
        [&] { showDeal(GAME_SETTING::DAILY_DEAL_OFFER_CARD_COMMON_SLOT_INDEX); },
        ShowWonChest,
    };
    if (number >= std::size(purchases)) return false;
    purchases[number]();
    return true;
}

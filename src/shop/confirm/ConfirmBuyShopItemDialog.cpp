#include "shop/confirm/ConfirmBuyShopItemDialog.h"

#include "engine/scene/Template.h"
#include "menu/chests/WinningChestController.h"
#include "menu/chests/WinningChestSlotController.h"
#include "menu/home/StartBattleTabGUINew.h"
#include "shop/confirm/ShopConfirmChestSlot.h"
#include "shop/confirm/ShopConfirmCoinSlot.h"
#include "shop/confirm/ShopConfirmDailyDealSlot.h"
#include "shop/confirm/ShopConfirmGoldenAvatarSlot.h"
#include "shop/confirm/WinningConfirmChestSlot.h"
#include "shop/offers/CoinPromotionSlots.h"

REGISTER_COMPONENT(ConfirmBuyShopItemDialog);

void ConfirmBuyShopItemDialog::Describe(Fields& f) {
    IDialogGUIPanel::Describe(f);
    f("ItemPnl", ItemPnl, Needed);
}

template <class Slot>
Slot& ConfirmBuyShopItemDialog::MakeSlot(std::string_view kind) {
    return *Instantiate(Template::Find(kind), ItemPnl)->Get<Slot>();
}

void ConfirmBuyShopItemDialog::AssignData(const DialogParameters& parameters) {
    if (ItemPnl->ChildCount() > 0) ItemPnl->Child(0)->Destroy();
    CurrentType_ = parameters.Get<ShopConfirmItemType>(0);
    const auto& rewards = parameters.Get<DialogController::Rewards>(2);
    const auto& callback = parameters.Get<Callback>(3);
    using enum ShopConfirmItemType;
    switch (CurrentType_) {
        case DAILYDEAL: {
            const auto& deal = parameters.Get<userdata::DailyDealShopItem>(1);
            if (deal.type() == userdata::CHEST)
                return MakeSlot<ShopConfirmChestSlot>("ShopConfirmChestSlot").Initialize(deal, rewards, callback);
            return MakeSlot<ShopConfirmDailyDealSlot>("ShopConfirmDailyDealSlot").Initialize(deal, callback);
        }
        case COIN:
            return MakeSlot<ShopConfirmCoinSlot>("ShopConfirmCoinSlot").Initialize(parameters.Get<TradingShopItem>(1));
        case COIN_PROMOTION:
            return MakeSlot<ShopConfirmCoinPromotionItemSlot>("ConfirmCoinPromotionSlot")
                .Initialize(parameters.Get<CoinPromotionShopItem>(1), {});
        case CHEST:
            return MakeSlot<ShopConfirmChestSlot>("ShopConfirmChestSlot")
                .Initialize(parameters.Get<RoyalChestShopItem>(1), rewards, callback);
        case GOLD_CARD:
            return MakeSlot<ShopConfirmGoldenAvatarSlot>("ShopConfirmGoldenAvatarSlot")
                .Initialize(parameters.Get<AvatarShopItem>(1), callback);
        case OPEN_CHEST: return AskForWinningChest(parameters);
    }
}

void ConfirmBuyShopItemDialog::AskForWinningChest(const DialogParameters& parameters) {
    using enum WinningConfirmChestSlot::enumDialogType;
    const WinningChestController& row = *StartBattleTabGUINew::Instance->WinningChestGUIController;
    const auto& item = parameters.Get<userdata::WinningChestItemData>(1);
    const int index = parameters.Get<int>(4);
    const auto type = row.HasChestUnlocking(item, index)          ? DIALOG_TYPE_BOOST
                      : row.HasAnotherChestUnlocking(item, index) ? DIALOG_TYPE_OPEN_NOW
                                                                  : DIALOG_TYPE_UNLOCK;
    MakeSlot<WinningConfirmChestSlot>("WinningConfirmChestSlot").Initialize(*row.GetChestItemCur(item, index), type);
}

void ConfirmBuyShopItemDialog::ShowDialog(const Callback& callback, bool) {
    Tween::Scale(&object(), 1, 0.1f).From(0).Ease(Ease::InQuint).Then([callback] {
        if (callback) callback();
    });
}

void ConfirmBuyShopItemDialog::HideDialog(const Callback& callback, bool) {
    IDialogGUIPanel::HideDialog(callback, false);
    object().SetActive(false);
}

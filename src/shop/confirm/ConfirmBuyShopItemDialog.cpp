#include "shop/confirm/ConfirmBuyShopItemDialog.h"

#include "engine/scene/Template.h"
#include "menu/chests/WinningChestController.h"
#include "menu/chests/WinningChestSlotController.h"
#include "menu/home/StartBattleTabGUINew.h"
#include "shop/confirm/WinningConfirmChestSlot.h"
#include "shop/offers/CoinPromotionSlots.h"

REGISTER_COMPONENT(ConfirmBuyShopItemDialog);

void ConfirmBuyShopItemDialog::Describe(Fields& f) {
    IDialogGUIPanel::Describe(f);
    f("ItemPnl", ItemPnl, Needed);
}

void ConfirmBuyShopItemDialog::AssignData(const DialogParameters& parameters) {
    if (ItemPnl->ChildCount() > 0) ItemPnl->Child(0)->Destroy();
    CurrentType_ = parameters.Get<ShopConfirmItemType>(0);
    if (CurrentType_ == ShopConfirmItemType::OPEN_CHEST) AskForWinningChest(parameters);
    if (CurrentType_ == ShopConfirmItemType::COIN_PROMOTION)
        Instantiate(Template::Find("ConfirmCoinPromotionSlot"), ItemPnl)
            ->Get<ShopConfirmCoinPromotionItemSlot>()
            ->Initialize(parameters.Get<CoinPromotionShopItem>(1), {});
}

void ConfirmBuyShopItemDialog::AskForWinningChest(const DialogParameters& parameters) {
    using enum WinningConfirmChestSlot::enumDialogType;
    const WinningChestController& row = *StartBattleTabGUINew::Instance->WinningChestGUIController;
    const auto& item = parameters.Get<userdata::WinningChestItemData>(1);
    const int index = parameters.Get<int>(4);
    const auto type = row.HasChestUnlocking(item, index)          ? DIALOG_TYPE_BOOST
                      : row.HasAnotherChestUnlocking(item, index) ? DIALOG_TYPE_OPEN_NOW
                                                                  : DIALOG_TYPE_UNLOCK;
    Instantiate(Template::Find("WinningConfirmChestSlot"), ItemPnl)
        ->Get<WinningConfirmChestSlot>()
        ->Initialize(*row.GetChestItemCur(item, index), type);
}

void ConfirmBuyShopItemDialog::ShowDialog(const Callback& callback, bool) {
    Tween::Scale(&object(), 1, 0.1f).From(0).Ease(Ease::InQuint).Then([callback] {
        if (callback) callback();
    });
}

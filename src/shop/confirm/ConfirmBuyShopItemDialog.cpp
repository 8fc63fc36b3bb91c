/*
 * Asks the player to confirm one purchase, with a slot that suits what is bought. Assign clears
 * the previous slot and visits the item's variant, which picks the matching Ask. That one creates
 * the slot from its template under ItemPnl and hands it the data. The dialog keeps no pointer to
 * the slot: Assign and IsAnswered find it again as the first child of ItemPnl.
 */
#include "shop/confirm/ConfirmBuyShopItemDialog.h"

#include "engine/scene/Template.h"
#include "menu/chests/WinningChestController.h"
#include "menu/chests/WinningChestSlotController.h"
#include "menu/home/StartBattleTabGUINew.h"
#include "shop/confirm/ConfirmTalentResetSlot.h"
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
    // The result of Get is dereferenced at once, so the template named by kind must carry a Slot
    // component.
    return *Instantiate(Template::Find(kind), ItemPnl)->Get<Slot>();
}

void ConfirmBuyShopItemDialog::Assign(const Purchase& purchase) {
    if (ItemPnl->ChildCount() > 0) ItemPnl->Child(0)->Destroy();
    // The type is the variant's index, so ShopConfirmItemType must list its values in the order of
    // the alternatives: the alternative at index 2 gives the value 2.
    CurrentType_ = ShopConfirmItemType(purchase.item.index());
    // The overload is chosen at compile time for each alternative, so a new kind of item needs an
    // Ask that accepts it.
    std::visit([&](const auto& item) { Ask(item, purchase); }, purchase.item);
}

void ConfirmBuyShopItemDialog::Ask(const userdata::DailyDealShopItem& deal, const Purchase& purchase) {
    // A chest among the daily deals gets the same slot as a royal chest, because that one also
    // takes the rewards.
    if (deal.type() == userdata::CHEST)
        return MakeSlot<ShopConfirmChestSlot>("ShopConfirmChestSlot")
            .Initialize(deal, purchase.rewards, purchase.callback);
    MakeSlot<ShopConfirmDailyDealSlot>("ShopConfirmDailyDealSlot").Initialize(deal, purchase.callback);
}

void ConfirmBuyShopItemDialog::Ask(const TradingShopItem& coins, const Purchase&) {
    // The slot gets the item alone; purchase.callback is not passed on.
    MakeSlot<ShopConfirmCoinSlot>("ShopConfirmCoinSlot").Initialize(coins);
}

void ConfirmBuyShopItemDialog::Ask(const CoinPromotionShopItem& coins, const Purchase&) {
    MakeSlot<ShopConfirmCoinPromotionItemSlot>("ConfirmCoinPromotionSlot").Initialize(coins, {});
}

void ConfirmBuyShopItemDialog::Ask(const RoyalChestShopItem& chest, const Purchase& purchase) {
    MakeSlot<ShopConfirmChestSlot>("ShopConfirmChestSlot").Initialize(chest, purchase.rewards, purchase.callback);
}

void ConfirmBuyShopItemDialog::Ask(const AvatarShopItem& card, const Purchase& purchase) {
    MakeSlot<ShopConfirmGoldenAvatarSlot>("ShopConfirmGoldenAvatarSlot").Initialize(card, purchase.callback);
}

void ConfirmBuyShopItemDialog::Ask(const userdata::WinningChestItemData& chest, const Purchase& purchase) {
    using enum WinningConfirmChestSlot::enumDialogType;
    // Needs the battle tab to exist, as the state of the chests is asked from its row.
    const WinningChestController& row = *StartBattleTabGUINew::Instance->WinningChestGUIController;
    const int index = purchase.chestSlot;
    // The order matters: the first test that holds decides, and unlocking is offered only when
    // neither does.
    const auto type = row.HasChestUnlocking(chest, index)          ? DIALOG_TYPE_BOOST
                      : row.HasAnotherChestUnlocking(chest, index) ? DIALOG_TYPE_OPEN_NOW
                                                                   : DIALOG_TYPE_UNLOCK;
    MakeSlot<WinningConfirmChestSlot>("WinningConfirmChestSlot").Initialize(*row.GetChestItemCur(chest, index), type);
}

void ConfirmBuyShopItemDialog::Ask(const TalentReset& reset, const Purchase& purchase) {
    MakeSlot<ConfirmTalentResetSlot>("ConfirmTalentResetSlot").Initialize(reset, purchase.callback);
}

void ConfirmBuyShopItemDialog::ShowDialog(const Callback& callback, bool) {
    // The callback is captured by value, because the tween ends after this method has returned and
    // the reference may be gone by then.
    Tween::Scale(&object(), 1, 0.1f).From(0).Ease(Ease::InQuint).Then([callback] {
        if (callback) callback();
    });
}

bool ConfirmBuyShopItemDialog::IsAnswered() const {
    // An empty panel gives null and so counts as not answered.
    const Ref<Object> slot = ItemPnl->ChildCount() > 0 ? ItemPnl->Child(0) : nullptr;
    return slot && slot->Get<ShopConfirmSlot>()->IsSold();
}

void ConfirmBuyShopItemDialog::HideDialog(const Callback& callback, bool) {
    // The caller's flag is ignored and false is passed on; the object is switched off right after.
    IDialogGUIPanel::HideDialog(callback, false);
    object().SetActive(false);
}

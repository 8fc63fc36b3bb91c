// Asks before something is paid for. It holds one slot, made anew each time, which shows the thing and sells it.
#pragma once

#include "dialogs/DialogContents.h"

class ConfirmBuyShopItemDialog : public DialogOf<Purchase> {
public:
    void Describe(Fields& f) override;
    void Assign(const Purchase& purchase) override;
    void ShowDialog(const Callback& callback, bool isAnim) override;
    void HideDialog(const Callback& callback, bool isAnim) override;  // at once
    bool IsAnswered() const override;

    ShopConfirmItemType GetCurrentShopConfirmType() const { return CurrentType_; }

private:
    template <class Slot>
    Slot& MakeSlot(std::string_view kind);
    void Ask(const userdata::DailyDealShopItem& deal, const Purchase& purchase);
    void Ask(const TradingShopItem& coins, const Purchase&);
    void Ask(const CoinPromotionShopItem& coins, const Purchase&);
    void Ask(const RoyalChestShopItem& chest, const Purchase& purchase);
    void Ask(const AvatarShopItem& card, const Purchase& purchase);
    void Ask(const userdata::WinningChestItemData& chest, const Purchase& purchase);
    void Ask(const TalentReset& reset, const Purchase& purchase);

    Ref<Object> ItemPnl;
    ShopConfirmItemType CurrentType_ = ShopConfirmItemType::OPEN_CHEST;
};

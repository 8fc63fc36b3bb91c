// Hands over the gift of the day, or sells its card pieces. The day's chest has the dialog of all chests.
#pragma once

#include "save/userdata.pb.h"
#include "shop/confirm/ShopConfirmSlot.h"

class DailyDealView;

class ShopConfirmDailyDealSlot : public ShopConfirmSlot {
public:
    userdata::DailyDealShopItem Item;

    void Describe(Fields& f) override;
    void Initialize(const userdata::DailyDealShopItem& parameter, const Callback& callback);

private:
    void Refresh();
    void OnConfirmBuyItem() override;
    void SendGiftToPurse() const;

    Ref<DailyDealView> view_;
};

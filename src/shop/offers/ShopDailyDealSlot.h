// The daily deals on the shop page: their group, which counts the time down, and a slot for each.
#pragma once

#include "design/Chests.h"
#include "foundation/CharacterSoldierKind.h"
#include "shop/page/ShopItemGroupGUI.h"

class Button;
class DailyDealView;
class Image;
class Label;
class RewardView;

class ShopDailyDealGroupController : public PlainShopGroup<SHOP_GROUP::DAILY_DEAL> {
public:
    void Describe(Fields& f) override;
    void Initialize() override;
    void RefreshDailyDealInfo();

private:
    Ref<Label> DescTxt;
};

class ShopDailyDealSlot : public ShopSlotOf<userdata::DailyDealShopItem> {
public:
    void Describe(Fields& f) override;
    void Refresh(bool isFirstTime) override;
    void OnConfirmBuyItem() override;
    void OnTouchEvent();
    void Update(float dt) override;

private:
    void OnInitialize(bool isFirstTime) override;

    Ref<DailyDealView> view_;
    Ref<RewardView> goods_;
    Ref<Label> NameTxt, SoldOutTxt;
    Ref<Object> BottomPnl, OwnedPnl, price_;
    Ref<Button> MainBtn;
    Ref<Image> BGImg;
    CharacterSoldierKind shownCard_;  // with the player's pieces
    RewardItems rewardItems;          // of a chest
};

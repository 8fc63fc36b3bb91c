// Shows what a chest of the shop holds, and sells it: a royal one, or that of the day.
#pragma once

#include <array>
#include <optional>

#include "shop/confirm/ShopConfirmSlot.h"
#include "shop/rules/ShopItems.h"

class Image;
class RewardView;

class ShopConfirmChestSlot : public ShopConfirmSlot {
public:
    using Rewards = std::vector<userdata::RewardItem>;

    void Describe(Fields& f) override;
    void Initialize(const RoyalChestShopItem& chest, const Rewards& rewards, const Callback& callback);
    void Initialize(const userdata::DailyDealShopItem& deal, const Rewards& rewards, const Callback& callback);

private:
    void Refresh();
    void ShowSubName();
    void ShowContents();
    void OnConfirmBuyItem() override;
    bool Pay();  // false: the player has been told why not

    Ref<Label> DescTxt, ChestSubNameTxt, CoinValueTxt, TotalCardValueTxt;
    Ref<Image> ChestIconImg, ChestSubNameBoardBgImg, ChestSubNameCardIconImg;
    std::array<Ref<RewardView>, 4> cardPanels_;  // by rarity
    Color PurpleColor;

    int ChestTypeId = 0, CoinPrice = 0, GemPrice = 0;  // of two prices the coins count
    int landId_ = 0;                                   // whose cards it brings
    Rewards rewardItems;
    std::optional<userdata::DailyDealShopItem> dailyDeal_;
};

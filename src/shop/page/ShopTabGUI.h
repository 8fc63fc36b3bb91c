// The shop page: a street of stalls that scrolls sideways. It shows what the tables and the profile hold; when an offer
// comes and goes is decided in shop/rules.
#pragma once

#include <map>
#include <string_view>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/Routine.h"
#include "foundation/Enums.h"
#include "menu/tabs/TabGUI.h"
#include "shop/page/ShopItemGroupGUI.h"

class AutoDisableLayoutGroup;
class DailyDealCountDownManager;
class Layout;
class ScrollView;

class ShopTabGUI : public TabGUI {
public:
    // The templates of one kind of group. Only timed offers have a button, for the menu's strip.
    struct Stall {
        const Template *group = nullptr, *slot = nullptr, *button = nullptr;
        void Describe(Fields& f);
    };

    static inline Ref<ShopTabGUI> Instance;

    Ref<ScrollView> ShopScrollRect;
    Ref<UiRect> ShopItemContent;
    std::vector<Ref<ShopItemGroupGUI>> ItemGroups;  // the finished ones; not in the order of the page

    void Describe(Fields& f) override;
    void Created() override;
    void LateUpdate(float) override {
        KeepView();
        shopScrollCallback();
    }
    void Destroyed() override;

    void Initialize() override;  // builds the page anew, a step a frame

    // ---- groups ----
    const Stall& StallOf(SHOP_GROUP id) const;
    Ref<ShopItemGroupGUI> GetShopItemGroup(SHOP_GROUP groupID) const;
    Ref<ShopItemGroupGUI> CreateGroup(SHOP_GROUP id);  // last on the page; then fill it and call FinishGroup
    void FinishGroup(Ref<ShopItemGroupGUI> group);
    void RefreshLayout();  // after a group has changed its width
    void RefreshDailyDealData();
    void RefreshDailyDealShopItem();                  // a new day's slots
    bool IapPurchaseSuccess(std::string_view iapId);  // false: no pack on the page is that product
    void OnBtnSwitchOffShopContent();

    // ---- scrolling ----
    void ScrollToPremiumItems() { ScrollToGroup(SHOP_GROUP::PREMIUM); }
    void ScrollToGoldItems() { ScrollToGroup(SHOP_GROUP::PREMIUM_TRADING); }
    void ScrollToTalentStoneItems();
    void ScrollToGroup(SHOP_GROUP id);
    void ScrollHorizontalToItems(float pos);
    Vec2 GetNormalizedPosition(const UiRect& target) const;  // at which it stands in the middle

    // ---- timed offers, as the profile has them ----
    // A group that is on the page already gets a new slot with reInit, and is left alone without.
    void ReInitGoldenAvatarSkinItems();
    void ReInitGoldenAvatarSkinItemTutorial();
    void AddCoinPromotionItem(bool reInit);
    void AddGemPromotionItem(bool reInit);
    void AddPromotionLandPackItem(bool reInit);
    void AddPromotionLevelPackItem(bool reInit);
    void RemoveCoinPromotionItem() { RemoveOffer(SHOP_GROUP::PROMOTION_COIN); }
    void RemoveGemPromotionItem() { RemoveOffer(SHOP_GROUP::PROMOTION_GEM); }
    void RemovePromotionLandPackItem() { RemoveOffer(SHOP_GROUP::PROMOTION_LAND_PACK); }
    void RemovePromotionLevelPackItem() { RemoveOffer(SHOP_GROUP::PROMOTION_LEVEL_PACK); }

protected:
    void OnOpen() override;
    void OnClose() override;

private:
    static constexpr size_t GROUP_IDS = size_t(SHOP_GROUP::PROMOTION_GEM) + 1;

    void Run(Routine routine);
    void Clear();
    Routine Build();
    template <class Record>
    Routine BuildGroup(SHOP_GROUP id, std::vector<Record> wares);
    void RenewRoyalChests(MINI_MAP);
    float PlaceInView(const ShopItemGroupGUI& group) const;
    void RememberView();  // before the first change of a frame
    void KeepView();      // after the last: what the player looks at stays where it is
    void shopScrollCallback();
    void StartScroll(float Vec2::*axis, float target);  // in place of the one that is under way
    Routine Scroll(float Vec2::*axis, float target);

    static DailyDealCountDownManager& DealsCountdown();
    void InitDailyDealItems();
    Routine BuildDailyDeals();

    void InitGoldenAvatarSkinItems();
    void InitPromotionCoin();
    void InitPromotionGem();
    void InitPromotionLandPack(bool isInit);
    void InitPromotionLevelPack();
    template <class Record>
    Ref<ShopOfferGroupGUI> ShowOffer(SHOP_GROUP id, const Record& record, bool isFirstTime = false);
    void ShowButton(ShopOfferGroupGUI& group, bool needFirst);
    void RemoveOffer(SHOP_GROUP id);

    Stall stalls_[GROUP_IDS];
    ListenerKey arenaChanged_ = 0;
    RoutineHandle scroll_;
    std::map<float, SHOP_GROUP> view_;  // the groups in view, by their places
    Ref<UiRect> maskTransform;
    Ref<Object> LeftPadder, RightPadder;  // just outside the window
    Ref<AutoDisableLayoutGroup> ShopAutoDisableLayoutGroup;
    Ref<Layout> layout_;
};

// The daily deals on the shop page.
#include "engine/core/Random.h"
#include "menu/MenuController.h"
#include "shop/offers/ShopOffers.h"
#include "shop/page/ShopTabGUI.h"
#include "shop/rules/DailyDealCountDownManager.h"
#include "shop/rules/DailyDeals.h"

constexpr float OLD_DEALS_LINGER = 0.1f, NEW_DEALS_AFTER = 0.2f;  // seconds

DailyDealCountDownManager& ShopTabGUI::DealsCountdown() {
    return *MenuController::Instance->Offers->DailyDealCountdownManager_GO;
}

void ShopTabGUI::InitDailyDealItems() {
    DealsCountdown().Renewed.Add(this, &ShopTabGUI::RefreshDailyDealShopItem);
    Run(BuildDailyDeals());
}

Routine ShopTabGUI::BuildDailyDeals() {
    // Created before the wait below, so the group takes its place on the page ahead of the
    // sections that Build starts later.
    const Ref<ShopItemGroupGUI> group = CreateGroup(SHOP_GROUP::DAILY_DEAL);
    while (!DailyDealCountDownManager::CatchUp(Random::Shared())) co_await NextFrame{};
    // The routine holds its own list across the frames, so the slots and the check for emptiness
    // go by the same deals.
    const std::vector<DailyDeals::Deal> deals = DailyDeals::OnOffer();
    for (const DailyDeals::Deal& deal : deals) {
        group->AddItem(StallOf(group->ID).slot, deal, this);
        co_await NextFrame{};
    }
    // The group is not in ItemGroups before FinishGroup, so destroying its object is enough here.
    if (deals.empty())
        group->object().Destroy();
    else
        FinishGroup(group);
}

void ShopTabGUI::RefreshDailyDealShopItem() {
    const Ref<ShopItemGroupGUI> group = GetShopItemGroup(SHOP_GROUP::DAILY_DEAL);
    if (!group) return;
    while (!group->ShopItems.empty()) group->RemoveItem(group->ShopItems.back(), OLD_DEALS_LINGER);
    // Old slots vanish after 0.1 s and new ones come after 0.2 s, so the two sets do not stand
    // side by side. The deals are read when the time is up, not when it starts.
    group->object().After(NEW_DEALS_AFTER, [shop = Ref<ShopTabGUI>(this), group] {
        for (const DailyDeals::Deal& deal : DailyDeals::OnOffer())
            group->AddItem(shop->StallOf(group->ID).slot, deal, shop);
        shop->RefreshLayout();
    });
}

// The player's level decides what is locked; a land without a card for a deal's rarity then has no such deal.
void ShopTabGUI::RefreshDailyDealData() {
    const Ref<ShopItemGroupGUI> group = GetShopItemGroup(SHOP_GROUP::DAILY_DEAL);
    if (!group) return;
    // Slots can be refreshed in place only while there is one for each deal: with three slots and
    // four deals they are all made anew.
    if (group->ShopItems.size() != DailyDeals::OnOffer().size()) return RefreshDailyDealShopItem();
    for (const Ref<IShopItemElement>& slot : group->ShopItems) slot->Refresh(false);
}

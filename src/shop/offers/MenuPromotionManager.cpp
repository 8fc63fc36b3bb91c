/*
 * Keeps the strip's buttons in a list that mirrors their order on screen, and turns the pages on a
 * timer. Adding and removing both end in OnButtonsChanged, which fits the page count, the empty
 * background and the timer to the new list. Update then counts down and turns one page, unless the
 * player has just moved the strip by hand.
 */
#include "shop/offers/MenuPromotionManager.h"

#include <algorithm>

#include "engine/draw/Group.h"
#include "foundation/PageDots.h"
#include "profile/PlayerData.h"
#include "shop/rules/Offers.h"

REGISTER_COMPONENT(MenuPromotionManager);

void MenuPromotionManager::Describe(Fields& f) {
    f("listContent", listContent, Needed);
    f("BGPromotion", BGPromotion, Needed);
    f("Page_GC", Page_GC, Needed);
}

void MenuPromotionManager::Start() {
    rewardClaimed_ =
        PlayerData::Instance->ThankYouRewardClaimed.Add(this, &MenuPromotionManager::OnThankYouRewardClaimed);
}

void MenuPromotionManager::Destroyed() {
    // The player data may already be gone when the strip is destroyed.
    if (PlayerData::Instance) PlayerData::Instance->ThankYouRewardClaimed.Remove(rewardClaimed_);
}

void MenuPromotionManager::Update(float dt) {
    // A count at or below 0 means rest: OnButtonsChanged sets -1 for fewer than two pages.
    if (timeCountdownAutoScrollNext <= 0) return;
    timeCountdownAutoScrollNext -= dt;
    // The touch is tested before the end of the count, so a drag in the very frame when a turn is
    // due puts it off for a full interval.
    if (Page_GC->HasJustScrollByTouch() || Page_GC->ScrollSnap_GC->IsDragged()) {
        Page_GC->ClearJustScrollByTouch();
        timeCountdownAutoScrollNext = timeAutoScrollNext;
    } else if (timeCountdownAutoScrollNext <= 0) {
        Page_GC->ForceScrollNextTo(1);
        timeCountdownAutoScrollNext = timeAutoScrollNext;
    }
}

void MenuPromotionManager::AddPromotion(Ref<MenuPromotionController> proItem, bool needFirst) {
    // One button per offer is what lets the other methods find it by id alone.
    if (GetItemIndexByID(proItem->proId, false) >= 0) return proItem->object().Destroy();
    proItem->object().SetParent(listContent);
    // The place among the siblings and the place in listPromotion have to change together, since
    // an index in the list stands for a page.
    if (needFirst) proItem->object().SetSiblingIndex(0);
    listPromotion.insert(needFirst ? listPromotion.begin() : listPromotion.end(), proItem);
    if (needFirst) Page_GC->ScrollSnap_GC->GoTo(0);
    OnButtonsChanged();
}

void MenuPromotionManager::RemovePromotion(enumPromotionId proId) {
    const int index = GetItemIndexByID(proId, false);
    if (index < 0) return;
    // Destroyed before the erase, which drops the list's reference to it.
    listPromotion[size_t(index)]->object().Destroy();
    listPromotion.erase(listPromotion.begin() + index);
    OnButtonsChanged();
}

void MenuPromotionManager::UpdateTimeRemain(enumPromotionId proId, std::string_view text) {
    if (const int index = GetItemIndexByID(proId, false); index >= 0) listPromotion[size_t(index)]->SetTimeRemain(text);
}

int MenuPromotionManager::GetItemIndexByID(enumPromotionId id, bool isContrary) const {
    const auto button = std::ranges::find(listPromotion, id, [](const auto& each) { return each->proId; });
    if (button == listPromotion.end()) return -1;
    // Of three buttons, the first has index 0 from the front and 3 - 0 - 1 = 2 from the back.
    return int(isContrary ? listPromotion.end() - button - 1 : button - listPromotion.begin());
}

void MenuPromotionManager::OnButtonsChanged() {
    constexpr float FADE_SECONDS = 0.1f;
    // A fade still running from an earlier change must not go on over the new state.
    Tween::DropAll(*BGPromotion);
    BGPromotion->object().SetActive(listPromotion.empty());
    if (listPromotion.empty()) BGPromotion->FadeTo(1, FADE_SECONDS).From(0);

    Page_GC->RefreshPage(int(listPromotion.size()));
    timeAutoScrollNext = float(DesignHelper::GetDesignTimeAutoScrollNextItem());
    // Each change starts the wait afresh, so a new page gets its full time.
    timeCountdownAutoScrollNext = listPromotion.size() > 1 ? timeAutoScrollNext : -1;
}

// The strip of offers on the start-battle page: a page for each offer on sale, which turn by themselves.
// It is MenuController::Instance->menuPromotionManager.
#pragma once

#include <string_view>
#include <vector>

#include "engine/core/Event.h"
#include "foundation/VellGameObject.h"
#include "shop/offers/MenuPromotionController.h"

class Group;
class ScrollViewSnapPagingController;

class MenuPromotionManager : public VellGameObject {
public:
    using enumPromotionId = MenuPromotionController::enumPromotionId;

    void Describe(Fields& f) override;
    void Start() override;
    void Destroyed() override;
    void Update(float dt) override;

    // Takes the button over. A second one for the same offer is destroyed.
    void AddPromotion(Ref<MenuPromotionController> proItem, bool needFirst);
    void RemovePromotion(enumPromotionId proId);
    void UpdateTimeRemain(enumPromotionId proId, std::string_view text);
    int GetItemIndexByID(enumPromotionId id, bool isContrary) const;  // contrary: from the back. -1: it has no button

private:
    void OnButtonsChanged();
    void OnThankYouRewardClaimed() { RemovePromotion(MenuPromotionController::PROMOTION_ID_STARTER); }

    Ref<Object> listContent;
    Ref<Group> BGPromotion;  // with its text: seen while nothing is on offer
    std::vector<Ref<MenuPromotionController>> listPromotion;
    Ref<ScrollViewSnapPagingController> Page_GC;
    float timeAutoScrollNext = -1, timeCountdownAutoScrollNext = -1;  // seconds; the count is -1 while pages rest
    ListenerKey rewardClaimed_ = 0;
};

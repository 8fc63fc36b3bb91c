// Runs the timed offers while the menu is open, and carries their news to the shop page and to the strip.
// It is MenuController::Instance->Offers.
#pragma once

#include <functional>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/Routine.h"
#include "shop/offers/MenuPromotionController.h"

class DailyDealCountDownManager;
class LandPackOffer;
class LevelPackOffer;
class ShopCoinPromotionController;
class ShopGemPromotionController;
class ShopGoldenCardController;
class ShopTabGUI;
class TimedOffer;

class ShopOffers : public Component {
public:
    Ref<ShopGemPromotionController> ShopGemPromotionController_GO;
    Ref<ShopCoinPromotionController> ShopCoinPromotionController_GO;
    Ref<LandPackOffer> ShopPromotionLandPackController_GO;
    Ref<LevelPackOffer> ShopPromotionLevelPackController_GO;
    Ref<ShopGoldenCardController> ShopGoldenCardController_GO;
    Ref<DailyDealCountDownManager> DailyDealCountdownManager_GO;  // the shop page starts it

    void Describe(Fields& f) override;
    void Start() override;
    void Destroyed() override;

    void StartPolling();  // one offer a frame

private:
    void Follow(TimedOffer& offer, MenuPromotionController::enumPromotionId button, void (ShopTabGUI::*put)(bool),
                void (ShopTabGUI::*takeAway)());
    void FollowGoldenCard();
    Routine StartOneByOne();
    void OnGemsDelivered(int);

    std::vector<Ref<TimedOffer>> offers_;  // in the order in which they start
    ListenerKey gemsDelivered_ = 0;
};

// A player past the tutorial, a clock that is moved by hand, and the remote settings that our server ships.
#pragma once

#include <gtest/gtest.h>

#include "engine/core/HandClock.h"
#include "foundation/LocalizeService.h"
#include "foundation/TimeService.h"
#include "foundation/TutorialSteps.h"
#include "online/AnalyticGoogleController.h"
#include "online/FirebaseModuleManagerController.h"
#include "online/RemoteConfigController.h"
#include "profile/FreshProfile.h"
#include "shop/rules/IAPManagerController.h"
#include "shop/rules/OrderTerms.h"
#include "shop/rules/ShopGemPromotionController.h"
#include "shop/rules/TimedOffer.h"

// Puts a test into a running shop: the constructor registers the singletons that the offers look
// up, and Watched and DeliverGems stand in for the screen and the till. The members are built
// before the constructor body, which is why the body can already use remote and player. Time
// stands still until Pass moves it, and an offer reacts to the new time when a test polls it, so a
// test passes time first and polls second.
class OfferWorld : public testing::Test {
protected:
    static constexpr int MINUTE = 60, HOUR = 60 * MINUTE, DAY = 24 * HOUR;

    OfferWorld() {
        Object::Create("texts")->Add<LocalizeService>()->Initialize();
        Object::Create("till")->Add<IAPManagerController>();
        const auto backend = Object::Create("backend")->Add<FirebaseModuleManagerController>();
        backend->RemoteConfig_GC = remote;
        backend->Analytic_GC = backend->object().Add<AnalyticGoogleController>();
        // 1440 minutes is the length of a gem offer's showing, one day, as the gem tests rely on;
        // the value is the whole length and not a deduction.
        remote->Activate({{"Promo_Gem_ReduceTimeAvailable", "1440"}});
        player->set_currenttutorialstep(TUTORIAL_MAIN_STEP::COMPLETED);
    }

    // As a screen would see it: from Published to Withdrawn.
    template <class Offer>
    struct Watched {
        Ref<Offer> offer = Object::Create("offer")->Add<Offer>();
        bool isShown = false;
        int showings = 0;

        explicit Watched(Random& chance) {
            offer->chance = &chance;
            // The listeners go on before ReadTimings, so that nothing the offer tells from then on
            // is lost.
            offer->Published.Add([this] { isShown = true, ++showings; });
            offer->Withdrawn.Add([this] { isShown = false; });
            offer->ReadTimings();
        }
        Offer* operator->() const { return offer.get(); }
    };

    // What the till does when the store delivers it. Returns the gems.
    static int DeliverGems(const userdata::GemPromotionItemData ordered) {
        // The gems follow from the item that was ordered, not from whatever is on sale at
        // delivery.
        const int gems = OrderTerms::Of(ordered).gems();
        PlayerData::Instance->AddGems(gems);
        ShopGemPromotionController::MarkBought(ordered);
        PlayerData::Instance->SaveAtEndOfFrame();
        return gems;
    }

    // Moves now and the clock together; Pass(0) leaves the time as it is.
    void Pass(int64_t seconds) { clock.Set(now += seconds); }
    // Nothing is rebuilt here: for the promotions a restart means that these two flags are true
    // again.
    void Restart() {
        PlayerData::Instance->RetriggerCoinPromotion = PlayerData::Instance->RetriggerGemPromotion = true;
    }

    // Stands first among the members, so an error logged while the others are built fails the test
    // too.
    Log::SinkGuard quiet{[](LogLevel level, std::string_view line) { EXPECT_NE(level, LogLevel::Error) << line; }};
    // Must stay above clock, which is initialised from it.
    int64_t now = 1799056800;
    HandClock clock{now};
    FreshProfile player;
    Ref<RemoteConfigController> remote = Object::Create("settings")->Add<RemoteConfigController>();
    Random chance{7};
};

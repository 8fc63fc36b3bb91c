// A quick stroke up or down, anywhere to the right of the tab bar, leads to the next or the previous tab, unless a list
// lies under the finger that can follow it.
#include <algorithm>
#include <cmath>

#include "dialogs/DialogController.h"
#include "dialogs/DialogQueueManagerController.h"
#include "engine/core/Input.h"
#include "engine/core/World.h"
#include "engine/ui/Image.h"
#include "engine/ui/ScrollView.h"
#include "menu/MenuGUIController.h"
#include "menu/MenuLesson.h"

class MenuSwipeTabController : public VellGameObject {
public:
    void Update(float dt) override {
        if (Input::Touches().empty()) return;
        const Touch& touch = Input::Touches().front();
        if (touch.position.x < MenuGUI().LeftTabDeactivePnl->rect().WorldCorners()[2].x) {
            IsTouchDown_ = false;
        } else if (touch.phase == Touch::Began) {
            IsTouchDown_ = !IsCovered(touch.position) && !Pointer::Ignores(touch.position);
            TouchDownPosition_ = touch.position;
            isForList_[0] = IsListBelow(touch.position, {0, -1});  // which the stroke itself may bring to its end
            isForList_[1] = IsListBelow(touch.position, {0, 1});
            TimeSwipe_ = 0;
        } else if (touch.phase == Touch::Ended || touch.phase == Touch::Cancelled) {
            if (IsTouchDown_ && touch.phase == Touch::Ended) Release(touch.position - TouchDownPosition_);
            IsTouchDown_ = false;
        } else if (!PagesAllowSwipe()) {  // a card has been picked up
            IsTouchDown_ = false;
        }
        if (IsTouchDown_) TimeSwipe_ += dt;
    }

private:
    static constexpr float SWIPE_TIME_LIMIT = 0.2f, SWIPE_DISTANCE_LIMIT = 200, STEEPNESS = 2;
    static constexpr double LIST_SECONDS = 0.8;

    void Release(Vec2 way) {
        if (TimeSwipe_ > SWIPE_TIME_LIMIT || std::abs(way.y) < SWIPE_DISTANCE_LIMIT) return;
        if (std::abs(way.y) < STEEPNESS * std::abs(way.x)) return;
        // Who scrolls to a list's end in a hurry strokes once too often.
        const bool isNextInList = World::RealTime() < listUntil_;
        if (isForList_[way.y > 0] || isNextInList) {
            listUntil_ = World::RealTime() + LIST_SECONDS;
            return;
        }
        if (!DialogQueueManagerController::IsFree() || MenuGUI().DialogPnl->IsActive) return;
        if (!PagesAllowSwipe() || MenuLesson::Instance->IsLeading()) return;
        way.y > 0 ? MenuGUI().SelectDownTab() : MenuGUI().SelectUpTab();
    }

    static bool PagesAllowSwipe() {
        return std::ranges::all_of(MenuGUI().TabGUIContents,
                                   [](const Ref<TabGUI>& page) { return page->AllowsSwipe(); });
    }

    // By something that is no part of the menu: a loading screen, a notice.
    static bool IsCovered(Vec2 point) {
        const Ref<Object> top = Pointer::TopAt(point);
        return top && !top->GetInParents<MenuGUIController>();
    }

    static bool IsListBelow(Vec2 point, Vec2 way) {
        for (Ref<Object> object = Pointer::TopAt(point); object; object = object->Parent())
            if (const Ref<ScrollView> list = object->Get<ScrollView>(); list && list->Follows(way)) return true;
        return false;
    }

    float TimeSwipe_ = 0;
    double listUntil_ = 0;
    bool IsTouchDown_ = false, isForList_[2] = {};  // downwards, upwards
    Vec2 TouchDownPosition_;
};
REGISTER_COMPONENT(MenuSwipeTabController);

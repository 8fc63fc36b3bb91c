// A quick stroke up or down, anywhere to the right of the tab bar, leads to the next or the previous tab.
#include <algorithm>
#include <cmath>

#include "dialogs/DialogController.h"
#include "dialogs/DialogQueueManagerController.h"
#include "engine/core/Input.h"
#include "engine/ui/Image.h"
#include "engine/ui/Pointer.h"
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
            IsTouchDown_ = !IsCovered(touch.position);
            TouchDownPosition_ = touch.position;
            TimeSwipe_ = 0;
        } else if (touch.phase == Touch::Ended || touch.phase == Touch::Cancelled) {
            if (IsTouchDown_ && touch.phase == Touch::Ended) Release(touch.position.y - TouchDownPosition_.y);
            IsTouchDown_ = false;
        } else if (!PagesAllowSwipe()) {  // a card has been picked up
            IsTouchDown_ = false;
        }
        if (IsTouchDown_) TimeSwipe_ += dt;
    }

private:
    static constexpr float SWIPE_TIME_LIMIT = 0.2f, SWIPE_DISTANCE_LIMIT = 200;

    void Release(float rise) const {
        if (TimeSwipe_ > SWIPE_TIME_LIMIT || std::abs(rise) < SWIPE_DISTANCE_LIMIT) return;
        if (!DialogQueueManagerController::IsFree() || MenuGUI().DialogPnl->IsActive) return;
        if (!PagesAllowSwipe() || MenuLesson::Instance->IsLeading()) return;
        rise > 0 ? MenuGUI().SelectDownTab() : MenuGUI().SelectUpTab();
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

    float TimeSwipe_ = 0;
    bool IsTouchDown_ = false;
    Vec2 TouchDownPosition_;
};
REGISTER_COMPONENT(MenuSwipeTabController);

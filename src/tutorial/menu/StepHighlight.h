// What every lesson of the menu looks like: all is dimmed and deaf but one element, at which the hand points.
// While a dialog that the element is no part of stands in front (a new level, a question), it steps aside; so it
// does while the element is out of reach, as on a page that such a dialog has led away from.
#pragma once

#include <functional>

#include "engine/core/Routine.h"
#include "foundation/VellGameObject.h"

class Canvas;
class Image;

class StepHighlight : public VellGameObject {
public:
    struct Step {
        Ref<UiRect> element;
        float delay = 0.2f;          // before the dimming
        float handDelay = 0;         // after it
        bool followsPayout = false;  // until then the menu is seen in full light
        bool isAtOnce = false;       // no delay, no fade
        bool isHandTurned = false;
        bool liftsParent = false;
        bool isCard = false;  // the element is a card's highlight: it lights up, and nothing is dimmed
    };

    void Show(const Step& step);
    // Touches stay blocked until `then` has shown the next step, or closed it.
    void Hide(std::function<void()> then);
    void Close();  // the menu is the player's own
    bool IsLeading() const { return isOpen_ && !IsLost(); }
    Ref<UiRect> Target() const { return isPointing_ ? PointedAt() : nullptr; }

    void Describe(Fields& f) override;
    void Update(float dt) override;

private:
    Routine Appear();
    void Lift();
    void Lower();
    Ref<Object> Lifted() const;
    Ref<UiRect> PointedAt() const;
    bool IsBehindDialog() const;
    void WatchReach(float dt);
    bool IsLost() const;

    Ref<Image> FillImg;
    int liftOrder_ = 0;
    Step step_;
    Ref<Canvas> lift_;
    Ref<Component> heldDrag_;
    float secondsOutOfReach_ = 0;
    bool isOpen_ = false, isUp_ = false, isPointing_ = false;
};

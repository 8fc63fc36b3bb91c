// Lets the credits rise through its rectangle, again and again.
#pragma once

#include "engine/core/Routine.h"
#include "foundation/VellGameObject.h"

class CreditAutoScroller : public VellGameObject {
public:
    Ref<UiRect> Content;  // hangs by its upper edge on the lower edge of the scroller
    float Speed = 10;     // units a second

    void Describe(Fields& f) override;

    void Reset() { Content->SetAnchoredY(0); }
    void StartAnim();
    void StopAnim() { AnimRoutine_.Stop(); }

private:
    Routine Scroll();

    RoutineHandle AnimRoutine_;
};

/*
 * A routine lifts Content a little each frame and puts it back at 0 once it has passed out of
 * sight.
 */
#include "dialogs/settings/CreditAutoScroller.h"

#include "engine/core/Stir.h"
#include "engine/core/World.h"

REGISTER_COMPONENT(CreditAutoScroller);

void CreditAutoScroller::Describe(Fields& f) {
    f("Content", Content, Needed);
    f("Speed", Speed);
}

void CreditAutoScroller::StartAnim() {
    // Two routines at once would double the speed.
    StopAnim();
    AnimRoutine_ = StartRoutine(*this, Scroll());
}

Routine CreditAutoScroller::Scroll() {
    while (true) {
        co_await NextFrame{};
        Stir::Note();
        const float risen = Content->AnchoredPosition().y + Speed * World::DeltaTime();
        Content->SetAnchoredY(risen);
        // Content 900 high in a rectangle of 600 starts over beyond 1500.
        if (risen > Content->Size().y + C_RectTransform->Size().y) Reset();
    }
}

/*
 * Moves a hand over the screen to teach a gesture, either a repeated drag or a pulsing tap. Show
 * and Tap both begin with Hide, so that no tween of the last gesture runs into the next, and then
 * make the object active again.
 */
#include "battle/hud/TutorialHand.h"

REGISTER_COMPONENT(TutorialHand);

constexpr float PRESSING_SCALE = 0.7f;

void TutorialHand::Describe(Fields& f) {
    f("hand", hand_, Needed);
}

void TutorialHand::Show(Vec2 from, Vec2 to) {
    Hide();
    object().SetActive(true);
    StartRoutine(*this, Drag(from, to));
}

void TutorialHand::Tap(Vec2 place) {
    Hide();
    object().SetActive(true);
    transform().SetPosition(place);
    transform().SetLocalScale({1, 1, 1});
    hand_->color.a = 0;
    hand_->AlphaTo(1, 0.15f).Ease(Ease::Linear);
    Tween::Scale(&object(), 0.8f, 0.2f).Ease(Ease::OutCubic).Delay(0.15f).Loops(-1, Loop::BackAndForth);
}

void TutorialHand::Hide() {
    // Tap's pulse loops without end, so it has to be dropped here.
    Tween::DropAll(transform());
    Tween::DropAll(*hand_);
    object().SetActive(false);
}

// One round takes 0.2 + 0.4 + 1 + 0.8 = 2.4 seconds, and ends unseen before the jump back.
Routine TutorialHand::Drag(Vec2 from, Vec2 to) {
    const Ref<Object> self = &object();
    while (true) {
        transform().SetPosition(from);
        transform().SetLocalScale({1, 1, 1});
        hand_->color.a = 0;
        hand_->AlphaTo(1, 0.1f).Ease(Ease::Linear);
        co_await Seconds{0.2f};
        Tween::Scale(self, PRESSING_SCALE, 0.2f).Ease(Ease::Linear);
        co_await Seconds{0.4f};
        Tween::Position(self, to, 1).Ease(Ease::OutExpo);
        co_await Seconds{1};
        Tween::Scale(self, 1, 0.4f).Ease(Ease::InCirc);
        hand_->AlphaTo(0, 0.4f).Ease(Ease::InCirc);
        co_await Seconds{0.8f};
    }
}

/*
 * Stands a tip at a subject on the screen, pops its bubble in, and can raise the subject through a
 * temporary canvas. Show first calls Hide, which ends the previous tween and takes the old canvas
 * off, so one tip can go from subject to subject.
 */
#include "tutorial/battle/TutorialTip.h"

#include <algorithm>

#include "engine/core/Input.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"

REGISTER_COMPONENT(TutorialTip);

constexpr float POP_SECONDS = 0.2f, POP_DELAY = 0.2f;
constexpr float POINT_LENGTH = 18, SCREEN_MARGIN = 40;

void TutorialTip::Describe(Fields& f) {
    f("bubble", bubble_, Needed);
    f("point", point_, Needed);
    f("text", text_, Needed);
    f("shift", shift_);
    f("subjectOrder", subjectOrder_);
}

void TutorialTip::Show(std::string_view text, Ref<UiRect> subject, Vec2 offset) {
    Hide();
    object().SetActive(true);
    text_->SetText(text);
    transform().SetPosition(subject->transform().ToWorld(subject->Local().Center()) + offset);
    PlaceBubble(offset.y < 0);
    Tween::Scale(&object(), 1, POP_SECONDS).From(0).Delay(POP_DELAY).Ease(Ease::OutBack);
    if (subjectOrder_ == 0) return;
    lift_ = subject->object().Add<Canvas>();
    lift_->SetOrder(subjectOrder_);
}

// Moved sideways until all of it is on the screen.
void TutorialTip::PlaceBubble(bool isBelow) {
    const float x = transform().Position().x, half = bubble_->Size().x / 2 + SCREEN_MARGIN;
    const float side = isBelow ? -1 : 1;
    // A bubble 400 wide at x = 100 without shift has half = 240 and so moves 140 to the right.
    // std::clamp needs its lower bound not above the upper: bubble and both margins must fit the
    // screen's width.
    bubble_->SetAnchoredPosition({std::clamp(x + shift_, half, Input::ScreenSize().x - half) - x,
                                  side * (POINT_LENGTH + bubble_->Size().y / 2)});
    point_->transform().SetLocalScale({1, side, 1});
}

void TutorialTip::Hide() {
    Tween::DropAll(transform());
    if (lift_) lift_->Remove();
    object().SetActive(false);
}

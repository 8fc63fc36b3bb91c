/*
 * Brings one hand to an element in two ways: it glides in and presses, or it appears with a frame
 * around a button. Both are routines that wait and then start tweens on the same hand, so each
 * call first stops whatever still runs. Bounds are read after a wait, when the layout has its
 * place.
 */
#include "tutorial/menu/MenuPointer.h"

#include "engine/core/Input.h"
#include "engine/core/Stir.h"
#include "engine/draw/Group.h"
#include "engine/ui/Image.h"

REGISTER_COMPONENT(MenuPointer);

constexpr float PRESSED_SCALE = 0.8f;

// In canvas units, as it is seen.
static Rect BoundsOf(const UiRect& element) {
    // Corners 0 and 2 lie opposite each other, with 0 at the smaller x and y; otherwise width and
    // height would come out negative.
    const auto corners = element.WorldCorners();
    return {corners[0].x, corners[0].y, corners[2].x - corners[0].x, corners[2].y - corners[0].y};
}

// Towards a corner: the fingertip is on the target, the hand beside its words.
static Vec2 FingertipOn(const Rect& target, bool topright) {
    // For a target of 200 by 100 the fingertip stands 68 right of and 25 above the middle, or as
    // far to the left and below.
    return target.Center() + Vec2{0.34f * target.width, 0.25f * target.height} * (topright ? 1.0f : -1.0f);
}

// The hand hangs to the lower right of its fingertip; at the screen's edge it comes from above instead.
static float TurnToStayOnScreen(const Rect& target) {
    constexpr float HAND_WIDTH = 160;
    // On a screen 1080 wide the hand turns once its fingertip is beyond x = 920.
    return FingertipOn(target, true).x + HAND_WIDTH > Input::ScreenSize().x ? 150 : 0;
}

void MenuPointer::Describe(Fields& f) {
    f("hand", hand_, Needed);
    f("frame", TutStartBattleFrameHightlightImg_, Needed);
}

void MenuPointer::Update(float) {
    if (hand_->alpha > 0) Stir::Note();
}

void MenuPointer::Stop() {
    // The routine goes first, as it could start further tweens. The press loops without end, so
    // dropping it here is what stops it.
    StopRoutines(*this);
    Tween::DropAll(*hand_);
    Tween::DropAll(hand_->transform());
    Tween::DropAll(*TutStartBattleFrameHightlightImg_);
}

void MenuPointer::DisplayCardTutHandAnimation(bool isDisplay, Ref<UiRect> itemTransform, int rotateAngle,
                                              bool topright) {
    HideCardTutHandAnim();
    if (!isDisplay) return;
    object().SetActive(true);
    StartRoutine(*this, Point(itemTransform, rotateAngle, topright));
}

void MenuPointer::HideCardTutHandAnim() {
    Stop();
    hand_->alpha = 0;
    hand_->transform().SetLocalAngle(0);
    hand_->transform().SetLocalScale({1, 1, 1});
}

Routine MenuPointer::Point(Ref<UiRect> target, int rotateAngle, bool topright) {
    co_await NextFrame{};  // what is laid out in this frame has its place then
    if (!target) co_return;
    const Rect bounds = BoundsOf(*target);
    const Vec2 size{bounds.width, bounds.height};
    // For a target of 200 by 100 the hand sets out 200 right and 100 up from the middle, or 150
    // left and 150 down.
    const Vec2 start = topright ? size : Vec2{-size.x / 2 - 50, -size.y / 2 - 100};
    const Ref<Object> hand = &hand_->object();
    hand->transform.SetPosition(bounds.Center() + start);
    hand->transform.SetLocalAngle(float(rotateAngle) + (topright ? TurnToStayOnScreen(bounds) : 0));
    hand_->FadeTo(1, 0.15f).Ease(Ease::Linear);
    co_await Seconds{0.2f};
    // The target may have gone during the wait, and its bounds are read again below because it may
    // also have moved.
    if (!target) co_return;
    Tween::Position(hand, FingertipOn(BoundsOf(*target), topright), 0.15f).Ease(Ease::Linear);
    co_await Seconds{0.5f};
    Tween::Scale(hand, PRESSED_SCALE, 0.5f).Ease(Ease::Linear).Loops(-1);
}

void MenuPointer::DisplayTutStartBattleAnimation(bool isDisplay, Ref<UiRect> button) {
    constexpr float FADE_OUT_SECONDS = 0.05f;
    // Stop leaves the alpha alone, so that hiding can fade from what is seen now. Angle and scale
    // are left too; the routine sets them afresh next time.
    Stop();
    if (isDisplay) {
        object().SetActive(true);
        StartRoutine(*this, DisplayTutStartBattleAnimationCoroutine(button));
        return;
    }
    hand_->FadeTo(0, FADE_OUT_SECONDS).Ease(Ease::InCubic);
    TutStartBattleFrameHightlightImg_->FadeTo(0, FADE_OUT_SECONDS).Ease(Ease::InCubic);
}

// Counted from the start, the frame begins to fade in at 0.4 s and the hand at 0.65 s; the hand is
// full at 1 s and starts tapping at 1.15 s.
Routine MenuPointer::DisplayTutStartBattleAnimationCoroutine(Ref<UiRect> button) {
    constexpr Vec2 AROUND{44, 44};
    Image& frame = *TutStartBattleFrameHightlightImg_;
    frame.SetAlpha(0);
    hand_->alpha = 0;
    co_await Seconds{0.4f};  // its page may still be sliding in
    const Rect bounds = BoundsOf(*button);
    frame.transform().SetPosition(bounds.Center());
    // The frame is 44 larger each way: a button of 300 by 120 gets one of 344 by 164.
    frame.rect().SetSize(Vec2{bounds.width, bounds.height} + AROUND);
    hand_->transform().SetPosition(FingertipOn(bounds, true));
    hand_->transform().SetLocalAngle(TurnToStayOnScreen(bounds));
    hand_->transform().SetLocalScale({1, 1, 1});
    frame.FadeTo(1, 0.5f).Ease(Ease::OutCubic);
    co_await Seconds{0.25f};
    hand_->FadeTo(1, 0.35f).Ease(Ease::OutCirc);
    co_await Seconds{0.5f};
    Tween::Scale(&hand_->object(), PRESSED_SCALE, 0.25f).Ease(Ease::OutCubic).Loops(-1);
}

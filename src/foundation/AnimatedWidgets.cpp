/*
 * Runs small effects on interface objects through routines, tweens and delayed calls. AutoJump and
 * DotAnimatingText remember the position or text they begin with and put it back when disabled.
 * Delayed calls hold references and test them before use, because the object may be gone by then.
 */
#include "foundation/AnimatedWidgets.h"

#include <cmath>

#include "engine/core/Random.h"
#include "engine/core/Text.h"
#include "foundation/LocalizeService.h"

REGISTER_COMPONENT(AutoShake);
REGISTER_COMPONENT(AutoJump);
REGISTER_COMPONENT(AutoFadingGraphic);
REGISTER_COMPONENT(AutoDisableLayoutGroup);
REGISTER_COMPONENT(DotsAnimation);
REGISTER_COMPONENT(DotAnimatingText);

template <>
struct EnumNames<Loop> {
    static std::span<const EnumName> All() {
        static constexpr EnumName names[] = {{"Restart", static_cast<int>(Loop::Restart)},
                                             {"BackAndForth", static_cast<int>(Loop::BackAndForth)},
                                             {"Incremental", static_cast<int>(Loop::Incremental)}};
        return names;
    }
};

void AutoShake::Describe(Fields& f) {
    f("interval", delayInterval);
    f("smallestAngle", PunchZStartRange);
    f("largestAngle", PunchZEndRange);
    f("duration", PunchDuration);
    f("vibrato", PunchVibrato);
    f("elasticity", PunchElastic);
}

void AutoShake::Enabled() {
    StartRoutine(*this, Shake());
}
void AutoShake::Disabled() {
    StopRoutines(*this);
}

Routine AutoShake::Shake() {
    for (;;) {
        // Each wobble begins upright, so a tilt left from the one before does not add up.
        transform().SetAngle(0);
        const float angle = Random::Shared().Real(PunchZStartRange, PunchZEndRange);
        Tween::PunchRotation(&object(), angle, PunchDuration, PunchVibrato, PunchElastic);
        // Counts from start to start: with an interval of 1.7 and a duration of 1 the object rests
        // for 0.7 seconds.
        co_await Seconds{delayInterval};
    }
}

void AutoJump::Describe(Fields& f) {
    f("speed", UnlockArrowAnimationSpeed);
    f("height", MovePoint);
    f("pause", DelayInterval);
}

void AutoJump::Enabled() {
    // Read at each enabling, so the jump starts from where the object stands now.
    oldPosition_ = transform().LocalPosition();
    const Vec3 top = oldPosition_ + Vec3(0, MovePoint);
    // With height 8 and speed 15 the rise takes 8 / 45, about 0.18 seconds, and the fall 8 / 15,
    // about 0.53. The speed must not be zero.
    jumping_ =
        Sequence()
            .Interval(DelayInterval)
            .Append(
                Tween::LocalMove(&object(), top, MovePoint / (UnlockArrowAnimationSpeed * 3)).Ease(Ease::InOutElastic))
            .Append(
                Tween::LocalMove(&object(), oldPosition_, MovePoint / UnlockArrowAnimationSpeed).Ease(Ease::OutElastic))
            .Start()
            .Loops(-1);
}

void AutoJump::Disabled() {
    // The tween goes first, or it could move the object again after the position is restored.
    jumping_.Drop();
    transform().SetLocalPosition(oldPosition_);
}

void AutoFadingGraphic::Enabled() {
    object().After(1, [graphic = Get<Graphic>()] {
        if (!graphic) return;
        graphic->SetAlpha(0);
        graphic->FadeTo(0, 0.1f).Then([graphic] {
            if (graphic) graphic->object().SetActive(false);
        });
    });
}

void AutoDisableLayoutGroup::Created() {
    group_ = Get<Layout>();
    contentSizeFitter_ = Get<ContentFitter>();
}

// Both parts are optional. They stay on for delayTime seconds, which must be long enough for a
// layout step to run in between.
void AutoDisableLayoutGroup::AutoDisable() {
    if (group_) group_->SetEnabled(true);
    if (contentSizeFitter_) contentSizeFitter_->SetEnabled(true);
    object().After(delayTime, [group = group_, fitter = contentSizeFitter_] {
        if (group) group->SetEnabled(false);
        if (fitter) fitter->SetEnabled(false);
    });
}

void AutoDisableLayoutGroup::InvokeAutoDisable(float time) {
    object().After(time, [self = Ref(this)] {
        if (self) self->AutoDisable();
    });
}

void DotsAnimation::Describe(Fields& f) {
    f("step", Time);
    f("steps", MaxDots);
    f("text", PreDefineText);
    f("autoStart", AutoStart);
    f("label", AnimText, Needed);
}

void DotsAnimation::Start() {
    if (AutoStart) StartAnim();
}

void DotsAnimation::StartAnim() {
    // A second call would otherwise leave two routines writing to the same label.
    StopAnim();
    updateRoutine_ = StartRoutine(*this, AddDots());
}

void DotsAnimation::StopAnim() {
    updateRoutine_.Stop();
}

Routine DotsAnimation::AddDots() {
    std::string text = PreDefineText;
    for (;;) {
        co_await Seconds{Time};
        // With MaxDots 4 the counts 1, 2 and 3 each add a dot, and 4 goes back to the bare text.
        if (++dotsNumber_ < MaxDots) {
            text += '.';
        } else {
            dotsNumber_ = 0;
            text = PreDefineText;
        }
        AnimText->SetText(text);
    }
}

void DotAnimatingText::Describe(Fields& f) {
    f("label", mainText, Needed);
    f("more", ExtendString);
    f("duration", duration);
    f("loop", LoopType);
}

void DotAnimatingText::Enabled() {
    if (!mainText) return;
    cachedString_ = mainText->Text();
    // Persian is written the other way: dots after its text would stand before it.
    if (LocalizeService::Instance &&
        LocalizeService::Instance->GetCurrentGameLanguage().find("fa") != std::string::npos)
        return;

    // The whole text is typed, but what stands there already does not change.
    const long known = long(Text::CountLetters(cachedString_)), more = long(Text::CountLetters(ExtendString));
    // With 7 letters known and 3 more the tween runs from 0 to 10. Up to 7 nothing is added; 8.6
    // rounds to 9 and shows 2 letters. Below the known count the difference is negative, and
    // without the max it would turn into a huge size_t.
    const auto type = [self = Ref(this), known](float letters) {
        if (!self) return;
        const size_t typed = size_t(std::max(0L, std::lround(letters) - known));
        self->mainText->SetText(self->cachedString_ + std::string(Text::FirstLetters(self->ExtendString, typed)));
    };
    typing_ = Tween::Value(0, float(known + more), duration, type).Of(*mainText).Loops(-1, LoopType);
}

void DotAnimatingText::Disabled() {
    // Where Enabled returned early no tween runs, and the label is left alone.
    if (!mainText || !typing_.IsRunning()) return;
    typing_.Drop();
    // Takes away the letters typed so far, so the next Enabled does not cache them as part of the
    // text.
    mainText->SetText(cachedString_);
}

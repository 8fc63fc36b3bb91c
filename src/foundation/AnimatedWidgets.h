// Small movements that scenes hang on interface objects: they begin with the object and end with it.
#pragma once

#include <string>

#include "engine/core/Routine.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "foundation/VellGameObject.h"

// Wobbles again and again: look at me.
class AutoShake : public Component {
public:
    float delayInterval = 1.7f;                       // from one wobble to the next
    float PunchZStartRange = 7, PunchZEndRange = 20;  // degrees, any between the two
    float PunchDuration = 1;
    int PunchVibrato = 2;
    float PunchElastic = 0.3f;

    void Describe(Fields& f) override;
    void Enabled() override;
    void Disabled() override;

private:
    Routine Shake();
};

// Jumps up and falls back: here it is.
class AutoJump : public Component {
public:
    float UnlockArrowAnimationSpeed = 15;
    float MovePoint = 8;  // how high
    float DelayInterval = 0.5f;

    void Describe(Fields& f) override;
    void Enabled() override;
    void Disabled() override;

private:
    Vec3 oldPosition_;
    Tween jumping_;
};

// Is gone a second after it has appeared.
class AutoFadingGraphic : public Component {
public:
    void Enabled() override;
};

// Arranges once when it appears, then leaves everything where it is.
class AutoDisableLayoutGroup : public Component {
public:
    float delayTime = 0.1f;

    void Describe(Fields& f) override { f("delay", delayTime); }
    void Created() override;
    void Enabled() override { AutoDisable(); }

    void AutoDisable();  // after the content has changed
    void InvokeAutoDisable(float time);

private:
    Ref<Layout> group_;
    Ref<ContentFitter> contentSizeFitter_;
};

// "Waiting", "Waiting.", "Waiting..", "Waiting...", over and over.
class DotsAnimation : public VellGameObject {
public:
    float Time = 0.2f;
    int MaxDots = 4;  // the steps of a round: one without dots
    std::string PreDefineText;
    bool AutoStart = false;
    Ref<Label> AnimText;

    void Describe(Fields& f) override;
    void Start() override;

    void StartAnim();
    void StopAnim();

private:
    Routine AddDots();
    RoutineHandle updateRoutine_;
    int dotsNumber_ = 0;
};

// Types some letters after its text, over and over; the text itself stays.
class DotAnimatingText : public Component {
public:
    Ref<Label> mainText;
    std::string ExtendString = "...";
    float duration = 1.5f;
    Loop LoopType = Loop::Restart;

    void Describe(Fields& f) override;
    void Enabled() override;
    void Disabled() override;

private:
    std::string cachedString_;
    Tween typing_;
};

// Previews that throw three dummies into the air.
#include "battle/views/SoldierNames.h"
#include "cards/preview/ClipSpineReviewController.h"
#include "engine/core/Input.h"
#include "engine/ui/UiRect.h"
#include "foundation/GameSetting.h"

namespace {

using Clip = ClipSpineReviewController;

// PlayEffectAirBlow only starts the flights and returns at once; a subclass that must act on a
// landing overrides OnLanded.
class KnockUpClip : public Clip {
protected:
    void PlayEffectAirBlow() {
        struct Jump {
            float height, seconds;
        };
        // Matched to the dummies by list index. The first flies longest and so lands last, which
        // the prism clip relies on. Further dummies stay on the ground, and a shorter list uses
        // fewer rows.
        constexpr Jump JUMPS[] = {{65, 0.4f}, {99, 0.3f}, {70, 0.3f}};
        for (size_t i = 0; i < std::min(std::size(JUMPS), DummySpineList.size()); ++i) {
            const ReviewSkeleton& dummy = DummySpineList[i];
            // Heights are of the screen, whatever the panel's scale.
            const float height = JUMPS[i].height * Input::ScreenSize().y / GAME_SETTING::DEFAULT_HEIGHT /
                                 ParentPnl->transform.LocalScale().y;
            // Holds the dummy by reference, so its entry must keep its address until the flight
            // ends.
            const auto fly = [&dummy, height](float t) {
                // A parabola over the home position: t = 0.25 gives 0.75 of the height, 0.5 all of
                // it, and 1 gives 0, so the dummy lands exactly at home. The tween must stay
                // linear, as the curve is made here.
                dummy.object().transform.SetLocalPosition(dummy.home + Vec3{0, 4 * t * (1 - t) * height});
            };
            Tween::Value(0, 1, JUMPS[i].seconds, fly).Ease(Ease::Linear).Of(dummy.object().transform).Then([this, i] {
                OnLanded(i);
            });
        }
    }
    virtual void OnLanded(size_t) {}
};

class ClipSpineGiantReviewController : public KnockUpClip {
    void OnHit(ReviewSkeleton& unit) override {
        PlayEffectAirBlow();
        Clip::OnHit(unit);
    }
};

// Throws its hook instead of running, pulls itself in, and strikes the stunned.
class ClipSpinePrismReviewController : public KnockUpClip {
    static constexpr float STAND_OFF = 90, HOOK_AT_REST = 60, THROW_SECONDS = 0.2f;
    // An index, so the scene needs at least two dummies.
    static constexpr size_t HOOKED_DUMMY = 1;

    void Describe(Fields& f) override {
        Clip::Describe(f);
        f("HookEffectRectTransform", HookEffectRectTransform, Needed);
        f("HookCGController", HookCGController, Needed);
        f("stunEffects", stunEffects_, Needed);
    }
    void InitAnimationName() override {
        Clip::InitAnimationName();
        // The throw takes the place of the run animation, and AnimationState_Event recognises it
        // by this name.
        runAnimation_ = SOLDIER_ANIMATION_NAME::ATTACK_3;
    }
    void EndPlay() override {
        Clip::EndPlay();
        Tween::DropAll(*HookEffectRectTransform);
        HookCGController->alpha = 0;
        // Ending the routines can cut PullIn short while the flag is set; left so, the next throw
        // would be ignored.
        Is_Play_Hook_Effect = false;
        ClearStuns();
    }
    // There is no run-up and no direct attack: the throw's damage event starts PullIn, which
    // tosses the dummies, and the landing of dummy 0 starts the first attack.
    void PlayDontResetReview() override {
        SetPlayUnitAnimation(UnitSpineList.front(), runAnimation_, false, timeScaleMovePreview_);
        StartCycles(attackSpeed_);
    }
    void AnimationState_Event(ReviewSkeleton& actor, const TrackEntry& entry, std::string_view event) override {
        Clip::AnimationState_Event(actor, entry, event);
        if (event == EVENT_SPINE_ANIMATION_NAME::DEAL_DAMAGE && entry.Name() == runAnimation_ && !Is_Play_Hook_Effect)
            StartRoutine(*this, PullIn());
    }
    void OnHit(ReviewSkeleton& unit) override {
        ClearStuns();
        Clip::OnHit(unit);
    }
    void OnLanded(size_t dummy) override {
        Restart(stunEffects_[dummy]);
        // Dummy 0 is up for 0.4 seconds and the others for 0.3, so all are down and stunned by
        // now. Testing one index keeps it to one attack a throw.
        if (dummy == 0) Attack(UnitSpineList.front(), FirstAttackTimeScale());
    }
    void ClearStuns() {
        for (const Ref<Object>& stun : stunEffects_) stun->SetActive(false);
    }
    void StretchHook(float length, float seconds) {
        HookEffectRectTransform->SizeTo({length, HookEffectRectTransform->Size().y}, seconds).Ease(Ease::Linear);
    }
    Routine PullIn() {
        const ReviewSkeleton &unit = UnitSpineList.front(), &dummy = DummySpineList[HOOKED_DUMMY];
        Is_Play_Hook_Effect = true;
        HookCGController->FadeTo(1, 0.03f);
        HookEffectRectTransform->SetWidth(0);

        // With the unit at x = -200 and the dummy at 150 the length is 350 - 90 + 60 = 320. A
        // dummy too close still gets the resting length.
        StretchHook(std::max(HOOK_AT_REST, dummy.Place().x - unit.Place().x - STAND_OFF + HOOK_AT_REST), THROW_SECONDS);
        co_await Seconds{THROW_SECONDS + 0.2f};

        // A distance of 350, a run speed of 100 and a multiplier of 2 give 350 / 700 = 0.5
        // seconds.
        const float seconds =
            Distance(dummy.Place(), unit.Place()) / (RunSpeed() * (DesignData.Hook_Speed_Multiply + 5));
        // Hook and unit move linearly for the same time, so the tip holds still: in the example
        // above x plus length is -200 + 320 = 120 before and 60 + 60 = 120 after.
        StretchHook(HOOK_AT_REST, seconds);
        Tween::LocalMoveX(&unit.object(), dummy.Place().x - STAND_OFF, seconds).Ease(Ease::Linear);
        co_await Seconds{seconds};

        HookCGController->FadeTo(0, 0.02f);
        PlayEffectAirBlow();
        Is_Play_Hook_Effect = false;
    }

    Ref<UiRect> HookEffectRectTransform;
    Ref<Group> HookCGController;
    std::vector<Ref<Object>> stunEffects_;  // one above each dummy
    bool Is_Play_Hook_Effect = false;
};

REGISTER_COMPONENT(ClipSpineGiantReviewController);
REGISTER_COMPONENT(ClipSpinePrismReviewController);

}  // namespace

// Previews whose hit leaves something on the dummy for a while: its child "Buff". The next cycle waits for its end.
#include "cards/preview/ClipSpineReviewController.h"
#include "cards/preview/PreviewShot.h"

namespace {

using Clip = ClipSpineReviewController;

// The damage event starts a routine that shows the buff, and the flag for finished dummies stays
// down until EndBuff raises it. Derived previews replace the routine or the moment of the hit.
class ClipSpineBuffEffectReviewController : public Clip {
protected:
    static constexpr std::string_view BUFF_NAME = "Buff";

    void OnHit(ReviewSkeleton& unit) override {
        if (const ReviewSkeleton* dummy = TargetOf(unit)) {
            Afflict(*dummy);
            ReleaseTarget(unit);
        } else if (!IsPlayDontResetAnim) {
            HitAllDummies();
            for (const ReviewSkeleton& each : DummySpineList) Afflict(each);
        }
    }
    // An override must finish with EndBuff, or the buff stays visible and the next cycle never
    // begins.
    virtual Routine PlayBuffEffectReview(Ref<SkeletonRenderer> buff) {
        buff->color.a = 1;
        buff->SetAnimation("animation", true);
        co_await Seconds{DesignData.Duration};
        EndBuff(*buff);
    }
    void EndBuff(SkeletonRenderer& buff) {
        buff.color.a = 0;
        IsDummyAnimationComplete_ = true;
    }

private:
    // Null when the dummy has no such child, which callers have to allow for.
    static Ref<SkeletonRenderer> BuffOf(const ReviewSkeleton& dummy) {
        const Ref<Object> buff = dummy.object().Find(BUFF_NAME);
        return buff ? buff->Get<SkeletonRenderer>() : nullptr;
    }
    void Afflict(const ReviewSkeleton& dummy) {
        dummy.Play(DUMMY_ANIMATION_NAME::INJURED, false);
        // A new hit begins the time afresh. Otherwise the earlier routine would hide the buff and
        // report the end in the middle of the later one.
        BuffAnimationCoroutine.Stop();
        // With no buff to play there is nothing to wait for, so the end is reported at once; else
        // the cycle would hang.
        if (SoldierClass == SOLDIER_CLASS::Core || !BuffOf(dummy))
            IsDummyAnimationComplete_ = true;
        else
            BuffAnimationCoroutine = StartRoutine(*this, PlayBuffEffectReview(BuffOf(dummy)));
    }
    // The injured animation may end long before the buff does, so a recovered dummy must not count
    // as the end here.
    void OnDummyRecovered() override {}
    void EndPlay() override {
        // This stops the routines first. A stopped one never reaches EndBuff, so the buffs have to
        // be hidden by hand below.
        Clip::EndPlay();
        for (const ReviewSkeleton& dummy : DummySpineList)
            if (const Ref<SkeletonRenderer> buff = BuffOf(dummy)) buff->color.a = 0;
    }

    RoutineHandle BuffAnimationCoroutine;
};

// Roots: they grow, hold and wither.
class ClipSpineBuffEffectHasEndAnimReviewController : public ClipSpineBuffEffectReviewController {
    void Describe(Fields& f) override {
        Clip::Describe(f);
        f("StartAnimationName", StartAnimationName, Needed);
        f("IdleAnimationName", IdleAnimationName, Needed);
        f("EndAnimationName", EndAnimationName, Needed);
        f("BUFF_END_ANIM_DURATION", BUFF_END_ANIM_DURATION, Needed);
    }
    Routine PlayBuffEffectReview(Ref<SkeletonRenderer> buff) override {
        const float startSeconds = buff->SetAnimation(StartAnimationName, false).Length();
        // The growth stays unseen for a moment, and the full length is waited for after that: a
        // start animation of 0.5 seconds gives way to the idle one after 0.6.
        co_await Seconds{0.1f};
        buff->color.a = 1;
        co_await Seconds{startSeconds};
        buff->SetAnimation(IdleAnimationName, true);
        co_await Seconds{DesignData.StunTime};
        buff->SetAnimation(EndAnimationName, false);
        // This time comes from the preview's fields, not from the length of the animation, so the
        // two have to be kept in step.
        co_await Seconds{BUFF_END_ANIM_DURATION};
        EndBuff(*buff);
    }

    std::string StartAnimationName, IdleAnimationName, EndAnimationName;
    float BUFF_END_ANIM_DURATION = 0;
};

// The hit is felt when the missile arrives.
class ClipSpineVoidReviewController : public ClipSpineBuffEffectReviewController {
    void Describe(Fields& f) override {
        Clip::Describe(f);
        missile_.Describe(f);
    }
    void OnHit(ReviewSkeleton& unit) override {
        // Without a target there is nothing to fly at, and the hit is felt at once.
        if (TargetOf(unit) == nullptr) return ClipSpineBuffEffectReviewController::OnHit(unit);
        missile_.PlayArrowFire(*this, *unit.SkeGraphic);
        StartRoutine(*this, HitOnArrival(size_t(unit.IndexID)));
    }
    Routine HitOnArrival(size_t unit) {
        co_await Seconds{missile_.durationShoot};
        // The target is released only here, so no other unit can take that dummy while the missile
        // flies. EndPlay stops this routine together with the others.
        ClipSpineBuffEffectReviewController::OnHit(UnitSpineList[unit]);
    }

    PreviewWeapon missile_;
};

REGISTER_COMPONENT(ClipSpineBuffEffectReviewController);
REGISTER_COMPONENT(ClipSpineBuffEffectHasEndAnimReviewController);
REGISTER_COMPONENT(ClipSpineVoidReviewController);

}  // namespace

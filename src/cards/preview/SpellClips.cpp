// Previews of spells: the Death that comes and goes, the wave that pushes a dummy, the field that slows one.
#include "cards/preview/ClipSpineReviewController.h"
#include "engine/scene/Template.h"

namespace {

using Clip = ClipSpineReviewController;

class ClipSpineTheDeathReviewController : public Clip {
    void InitAnimationName() override {
        Clip::InitAnimationName();
        // Running and attacking share one animation, so this unit looks the same whichever of them
        // the base asks for.
        attackAnimation_ = runAnimation_ = "anim_attack";
    }
    void PlayDontResetReview() override {
        for (ReviewSkeleton& unit : UnitSpineList) {
            TakeTarget(unit);
            Attack(unit);
        }
        StartCycles(AttackSpeed::Normal);
    }
    // The base is not called: Vanish itself counts the unit as done, 0.6 seconds later, and so
    // holds the cycle open until the unit is gone.
    void OnAttackDone(ReviewSkeleton& unit) override { StartRoutine(*this, Vanish(size_t(unit.IndexID))); }
    // The attack ends without its body; the shadow follows before the next cycle calls it back.
    Routine Vanish(size_t unit) {
        constexpr float SECONDS = 0.3f;
        // The unit is looked up by index after each wait, so no reference into the list is held
        // while the routine sleeps.
        UnitSpineList[unit].fade->FadeTo(0, SECONDS);
        co_await Seconds{SECONDS};
        // Changes pose only once the fade is over, so the jump out of the attack is not seen.
        Stand(UnitSpineList[unit]);
        co_await Seconds{SECONDS};
        ++NumberUnitDoneAnim_;
    }
    // Brings back the units that Vanish has faded out.
    float PauseBetweenCycles() override { return FadeUnitsIn(); }
};

// A spell that moves its dummy; a cycle ends when the dummy has come to rest.
class MovingDummyClip : public Clip {
public:
    MovingDummyClip() { turnSpread_ = 0.5f; }

protected:
    static constexpr float WAVE_MOVE_DURATION = 2, APPEAR_SECONDS = 0.3f;

    void Describe(Fields& f) override {
        Clip::Describe(f);
        f("dummy", dummy_, Needed);
        f("dummyStart", dummyStart_, Needed);
    }
    virtual void ResetDummyPos() {
        // A fade-out from the pause may still be running and would work against the new fade-in.
        // The alpha goes to zero before the move, so the jump back to the start is not seen.
        Tween::DropAll(*dummy_);
        dummy_->alpha = 0;
        dummy_->transform().SetLocalPosition(dummyStart_->transform.LocalPosition());
        dummy_->FadeTo(1, APPEAR_SECONDS).Ease(Ease::Linear);
    }
    // The opening cast, kept apart from TakeTurn because PlayDontResetReview has by then reset the
    // dummy once for all units.
    virtual void CastFirst(ReviewSkeleton& unit) { Attack(unit); }

    Ref<Group> dummy_;
    bool isEffectDone_ = false;

private:
    void PlayDontResetReview() override {
        // Cleared before the reset, since a subclass may start the dummy's movement there and that
        // movement sets the flag when it ends.
        isEffectDone_ = false;
        ResetDummyPos();
        for (ReviewSkeleton& unit : UnitSpineList) CastFirst(unit);
        if (attackSpeed_ != AttackSpeed::VeryFast) StartCycles(attackSpeed_);
    }
    // The spell can outlast the animation that casts it, so both must be finished.
    bool IsCycleOver() const override { return AreUnitsDone() && isEffectDone_; }
    float PauseBetweenCycles() override {
        const float pause = Clip::PauseBetweenCycles();
        // Made ready for the next cycle here; otherwise the old result would let that cycle end
        // before its dummy has moved. The fade takes exactly the pause, so the dummy is out of
        // sight when it is put back.
        isEffectDone_ = false;
        dummy_->FadeTo(0, pause);
        return pause;
    }
    void TakeTurn(ReviewSkeleton& unit) override {
        ResetDummyPos();
        Attack(unit);
    }

    Ref<Object> dummyStart_;
};

class ClipSpineDefendingWaveReviewController : public MovingDummyClip {
    void Describe(Fields& f) override {
        MovingDummyClip::Describe(f);
        f("effectDefendingwavePref", effectDefendingwavePref_, Needed);
        f("waveStart", waveStart_, Needed);
        f("waveEnd", waveEnd_, Needed);
    }
    void OnHit(ReviewSkeleton& unit) override {
        // The wave rolls even when the unit has no target; the base's hit needs one.
        PlayEffectDefendingWave();
        if (TargetOf(unit) != nullptr) Clip::OnHit(unit);
    }
    void EndPlay() override {
        Clip::EndPlay();
        // The wave's movement calls back into this controller, so the wave must not outlive it.
        if (waveEffect_) waveEffect_->Destroy();
    }
    void PlayEffectDefendingWave() {
        // Relies on the reference testing empty once the wave has been destroyed at the end of its
        // way; then a new copy is made. Its fade waits 1.7 seconds and takes 0.3, so it ends as
        // the 2-second movement does.
        if (!waveEffect_) {
            waveEffect_ = Instantiate(effectDefendingwavePref_, Effects());
            waveEffect_->transform.SetLocalPosition(waveStart_->transform.LocalPosition());
            waveEffect_->GetOrAdd<Group>()
                ->FadeTo(0, APPEAR_SECONDS)
                .Ease(Ease::Linear)
                .Delay(WAVE_MOVE_DURATION - APPEAR_SECONDS);
        }
        Restart(waveEffect_);
        // Drops a movement still under way, so two of them never pull at the wave and just one
        // reports the end.
        Tween::DropAll(waveEffect_->transform);
        Tween::LocalMove(waveEffect_, waveEnd_->transform.LocalPosition(), WAVE_MOVE_DURATION)
            .Ease(Ease::Linear)
            .OnStep([this] { PushDummy(); })
            .Then([this] {
                waveEffect_->Destroy();
                isEffectDone_ = true;
            });
    }
    void PushDummy() {
        const Vec3 place = dummy_->transform().LocalPosition();
        // The larger x wins, so the wave pushes the dummy and never pulls it: a dummy at 3 stays
        // there while the wave is at 1 and is at 5 when the wave is. This takes a wave that moves
        // towards larger x, and local positions that can be compared with the dummy's.
        dummy_->transform().SetLocalPosition({std::max(place.x, waveEffect_->transform.LocalPosition().x), place.y});
    }

    Ref<Object> effectDefendingwavePref_, waveStart_, waveEnd_, waveEffect_;
};

class ClipSpineFrozenFieldReviewController : public MovingDummyClip {
    void Describe(Fields& f) override {
        MovingDummyClip::Describe(f);
        f("dummyStartSlow", dummyStartSlow_, Needed);
        f("dummyEndSlow", dummyEndSlow_, Needed);
        f("dummyEnd", dummyEnd_, Needed);
        f("frozenEffect", frozenEffect_, Needed);
    }
    // The animation's events are ignored: this spell strikes no blow. An animation's end just
    // counts the unit as done, and isEffectDone_ then holds the cycle until the walk is over.
    void AnimationState_Event(ReviewSkeleton&, const TrackEntry&, std::string_view) override {}
    void AnimationState_End(ReviewSkeleton&, const TrackEntry&) override { ++NumberUnitDoneAnim_; }
    void CastFirst(ReviewSkeleton& unit) override { SetPlayUnitAnimation(unit, attackAnimation_, true, 1); }
    void ResetDummyPos() override {
        // The base must put the dummy at its start first, because the walk sets out from wherever
        // it stands.
        MovingDummyClip::ResetDummyPos();
        PlayEffectDefendingWave();
    }
    void EndPlay() override {
        Clip::EndPlay();
        // The walk's callbacks use this controller and must not run after it has ended.
        walk_.Drop();
    }
    // The dummy's walk: briskly to the field, slowly through it, briskly away.
    void PlayEffectDefendingWave() {
        const auto walkTo = [this](Ref<Object> mark, float seconds) {
            return Tween::LocalMove(&dummy_->object(), mark->transform.LocalPosition(), seconds).Ease(Ease::Linear);
        };
        // An old walk would set isEffectDone_ in the middle of the new one. It may also have been
        // cut short inside the field, so the effect is switched off too.
        walk_.Drop();
        frozenEffect_->SetActive(false);
        // The dummy waits 0.3 seconds while it fades in, then walks for 0.4, 4 and 0.4: 5.1
        // seconds in all until the walk reports its end.
        walk_ = Sequence()
                    .Interval(APPEAR_SECONDS)
                    .Append(walkTo(dummyStartSlow_, WAVE_MOVE_DURATION / 5))
                    .Call([this] { frozenEffect_->SetActive(true); })
                    .Append(walkTo(dummyEndSlow_, WAVE_MOVE_DURATION * 2))
                    .Call([this] { frozenEffect_->SetActive(false); })
                    .Append(walkTo(dummyEnd_, WAVE_MOVE_DURATION / 5))
                    .Start()
                    .Of(*this)
                    .Then([this] { isEffectDone_ = true; });
    }

    Ref<Object> dummyStartSlow_, dummyEndSlow_, dummyEnd_, frozenEffect_;
    Tween walk_;
};

REGISTER_COMPONENT(ClipSpineTheDeathReviewController);
REGISTER_COMPONENT(ClipSpineDefendingWaveReviewController);
REGISTER_COMPONENT(ClipSpineFrozenFieldReviewController);

}  // namespace

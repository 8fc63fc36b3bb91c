// Previews of those who attack from afar, reload, repeat or blow themselves up.
#include "cards/preview/ClipSpineReviewController.h"
#include "cards/preview/PreviewShot.h"

namespace {

using Clip = ClipSpineReviewController;

// Shoots at the hit event itself, with the flight time its template gives, where AnimationCue fits
// the flight to a later hit.
class ClipSpineHuntressReviewController : public Clip {
    void Describe(Fields& f) override {
        Clip::Describe(f);
        bow_.Describe(f);
    }
    void OnHit(ReviewSkeleton& unit) override {
        // The shot goes first, so it is aimed while the unit is still as it was before
        // Clip::OnHit.
        bow_.PlayArrowFire(*this, *unit.SkeGraphic);
        Clip::OnHit(unit);
    }

    PreviewWeapon bow_;
};

// Shoots like the huntress, from where it was built.
class ClipSpineBallistaTowerReviewController : public ClipSpineHuntressReviewController {
    void InitAnimationName() override {
        // The base goes first, so that it cannot overwrite the name set here.
        Clip::InitAnimationName();
        attackAnimation_ = "anim_attack_preview";
    }
    float RunSpeed() const override { return 0; }
};

// All units draw on one count of bullets. With 2 units and 3 bullets the opening leaves 1; the
// next turn attacks and leaves 0, and the one after that reloads to 3 instead of attacking.
class ClipSpineBazookaReview : public Clip {
    static constexpr std::string_view RELOAD = "anim_reload";
    static constexpr float RELOAD_TIME_SCALE = 3;

    void Describe(Fields& f) override {
        Clip::Describe(f);
        f("effectExplodeGround", effectExplodeGround_, Needed);
    }
    void Initialize() override {
        Clip::Initialize();
        CurrentNumBullet_ = DesignData.MaxNumAmmo;
    }
    void PlayDontResetReview() override {
        // The opening takes a bullet per unit in one go. With more units than bullets the count
        // drops below zero, which TakeTurn treats as empty.
        CurrentNumBullet_ -= int(UnitSpineList.size());
        Clip::PlayDontResetReview();
    }
    void TakeTurn(ReviewSkeleton& unit) override {
        if (CurrentNumBullet_ < 1) {
            // Refilled as the reload begins, so a unit whose turn comes during the animation can
            // already shoot.
            CurrentNumBullet_ = DesignData.MaxNumAmmo;
            return SetPlayUnitAnimation(unit, RELOAD, false, RELOAD_TIME_SCALE);
        }
        --CurrentNumBullet_;
        Attack(unit);
    }
    void OnHit(ReviewSkeleton& unit) override {
        Clip::OnHit(unit);
        if (IsAOEDamage) Restart(effectExplodeGround_);
    }
    void AnimationState_End(ReviewSkeleton& actor, const TrackEntry& entry) override {
        if (entry.Name() != RELOAD) return Clip::AnimationState_End(actor, entry);
        // A reload contains no attack, yet it has used up the unit's turn and must be reported as
        // finished like one.
        OnAttackDone(actor);
        IsDummyAnimationComplete_ = true;  // nobody was hit
    }

    Ref<Object> effectExplodeGround_;
    int CurrentNumBullet_ = 0;
};

// Its units come one after the other and burst; each cycle brings them back.
class ClipSpineBombReviewController : public Clip {
    static constexpr float SECONDS_APART = 0.25f;

    void Describe(Fields& f) override {
        Clip::Describe(f);
        f("particleExplosion", particleExplosion_, Needed);
    }
    void PlayDontResetReview() override {
        for (ReviewSkeleton& unit : UnitSpineList) {
            TakeTarget(unit);
            // The last argument spaces them out by index: units 0, 1 and 2 set off at 0, 0.25 and
            // 0.5 seconds.
            RunUp(unit, 1, float(unit.IndexID) * SECONDS_APART);
        }
        StartCycles(AttackSpeed::Normal);
    }
    // Undoes the zero alpha that OnHit leaves behind, and lasts as long as that fade needs.
    float PauseBetweenCycles() override { return FadeUnitsIn(); }
    void OnHit(ReviewSkeleton& unit) override {
        // One explosion object serves all units, so it is moved to the dummy and started anew for
        // each burst.
        particleExplosion_->transform.SetLocalPosition(DummyCloserPosition_);
        Restart(particleExplosion_);
        // The unit is hidden, not destroyed, because the next cycle uses it again.
        unit.fade->alpha = 0;
        Clip::OnHit(unit);
    }

    Ref<Object> particleExplosion_;
};

class ClipSpineCannonBallReviewController : public Clip {
    void Describe(Fields& f) override {
        Clip::Describe(f);
        f("effectGroundFire", effectGroundFire_, Needed);
    }
    void PlayDontResetReview() override {
        // All units fire together. At the VeryFast speed no cycles are started here, so this
        // volley stands alone.
        for (ReviewSkeleton& unit : UnitSpineList) Attack(unit);
        if (attackSpeed_ != AttackSpeed::VeryFast) StartCycles(attackSpeed_);
    }
    void OnHit(ReviewSkeleton& unit) override {
        effectGroundFire_->transform.SetLocalPosition(DummyCloserPosition_);
        Restart(effectGroundFire_);
        Clip::OnHit(unit);
    }

    Ref<Object> effectGroundFire_;
};

// A turn is a whole series of attacks on one dummy.
class ClipSpineChainAttackReviewController : public Clip {
    void Initialize() override {
        Clip::Initialize();
        // NumberShoots counts the first attack too: 3 shots are one attack and 2 repeats.
        ChainNumber = DesignData.NumberShoots - 1;
        // Sized after the base has set up, since there must be a counter for each unit. Filling
        // them here gives the opening attacks their repeats even if no TakeTurn came before.
        ChainNumberOfUnits_.assign(UnitSpineList.size(), ChainNumber);
    }
    void TakeTurn(ReviewSkeleton& unit) override {
        RepeatsLeft(unit) = ChainNumber;
        Attack(unit);
    }
    void OnHit(ReviewSkeleton& unit) override {
        // The base may change the target on a hit. While repeats are left it is put back, so the
        // whole series strikes the same dummy; the last hit leaves the base's choice alone.
        const int target = unit.TargetID;
        Clip::OnHit(unit);
        if (RepeatsLeft(unit) > 0) unit.TargetID = target;
    }
    void OnAttackDone(ReviewSkeleton& unit) override {
        // The base hears of the end once per series. With 3 shots the counter goes from 2 to 1
        // after the first attack and to 0 after the second; the third reaches the base.
        if (RepeatsLeft(unit) < 1) return Clip::OnAttackDone(unit);
        --RepeatsLeft(unit);
        Attack(unit);
    }
    // Indexes by IndexID, which must therefore run from 0 to below the number of units. Returns a
    // reference because callers count down through it.
    int& RepeatsLeft(const ReviewSkeleton& unit) { return ChainNumberOfUnits_[size_t(unit.IndexID)]; }

    int ChainNumber = 0;  // repeats after the first attack
    std::vector<int> ChainNumberOfUnits_;
};

REGISTER_COMPONENT(ClipSpineHuntressReviewController);
REGISTER_COMPONENT(ClipSpineBallistaTowerReviewController);
REGISTER_COMPONENT(ClipSpineBazookaReview);
REGISTER_COMPONENT(ClipSpineBombReviewController);
REGISTER_COMPONENT(ClipSpineCannonBallReviewController);
REGISTER_COMPONENT(ClipSpineChainAttackReviewController);

}  // namespace

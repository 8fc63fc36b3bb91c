// Previews that add an effect to the moment of the hit.
#include "battle/views/SoldierNames.h"
#include "battle/views/TwoPointBeam.h"
#include "cards/preview/ClipSpineReviewController.h"
#include "engine/scene/Template.h"

namespace {

using Clip = ClipSpineReviewController;

// Both effects start over on each hit, whether or not the damage is AOE, and before the base lets
// the dummies react.
class ClipSpineBalloonReviewController : public Clip {
    void Describe(Fields& f) override {
        Clip::Describe(f);
        f("explodeParticle", explodeParticle_, Needed);
        f("firegroundParticle", firegroundParticle_, Needed);
    }
    void OnHit(ReviewSkeleton& unit) override {
        Restart(explodeParticle_);
        Restart(firegroundParticle_);
        Clip::OnHit(unit);
    }

    Ref<Object> explodeParticle_, firegroundParticle_;
};

// Only AOE damage sets off the effects; a plain hit ends with the base reaction.
class ClipSpineBombShipReview : public Clip {
    void Describe(Fields& f) override {
        Clip::Describe(f);
        f("effectGroundFire", effectGroundFire_, Needed);
        f("effectExplodeGround", effectExplodeGround_, Needed);
    }
    void OnHit(ReviewSkeleton& unit) override {
        Clip::OnHit(unit);
        if (!IsAOEDamage) return;
        // The position is local, so the fire's parent must use the same space as
        // DummyCloserPosition_. The explosion is not moved and plays where the template puts it.
        effectGroundFire_->transform.SetLocalPosition(DummyCloserPosition_);
        Restart(effectGroundFire_);
        Restart(effectExplodeGround_);
    }

    Ref<Object> effectGroundFire_, effectExplodeGround_;
};

// Its fire rains from the hit to the end of the attack.
class ClipSpineHelicopterReview : public Clip {
    void Describe(Fields& f) override {
        Clip::Describe(f);
        f("effectExplodeGround", effectExplodeGround_, Needed);
    }
    void OnHit(ReviewSkeleton& unit) override {
        Clip::OnHit(unit);
        if (IsAOEDamage) effectExplodeGround_->Play();
    }
    void OnAttackDone(ReviewSkeleton& unit) override {
        Clip::OnAttackDone(unit);
        // The fire was started in OnHit and is ended here, so its length follows the attack
        // animation and needs no timer.
        effectExplodeGround_->Stop();
    }
    void EndPlay() override {
        Clip::EndPlay();
        // An attack that is cut short may not get as far as OnAttackDone, so the fire has to be
        // stopped here too.
        effectExplodeGround_->Stop();
    }

    Ref<Effect> effectExplodeGround_;
};

// The fire on the dummies starts over with each hit and is put out whenever the scene is shown or
// hidden.
class ClipSpineBoneArcherReviewController : public Clip {
    void Describe(Fields& f) override {
        Clip::Describe(f);
        f("fireDummyParticles", fireDummyParticles_, Needed);
    }
    void OnHit(ReviewSkeleton& unit) override {
        fireDummyParticles_->Restart();
        Clip::OnHit(unit);
    }
    void DisplayReview(bool isDisplay, Callback callback, bool isAnim, bool isHaveLandImg) override {
        Clip::DisplayReview(isDisplay, std::move(callback), isAnim, isHaveLandImg);
        // Runs as soon as the base call returns, without waiting for the callback, so a fire left
        // from an earlier play does not linger through the fade.
        fireDummyParticles_->Stop();
    }

    Ref<Effect> fireDummyParticles_;
};

// An AOE hit sends a chain of lightning through the dummies and shows the stun group for
// STUN_SECONDS; other hits get the base reaction alone.
class ClipSpineDragonReviewController : public Clip {
    static constexpr float BEAM_SECONDS = 0.5f, STUN_SECONDS = 0.7f;

    void Describe(Fields& f) override {
        Clip::Describe(f);
        f("electricLightEffectPrefab", electricLightEffectPrefab_, Needed);
        f("breathLocalPosition", breathLocalPosition, Needed);
        f("groupStunEffect", groupStunEffect_, Needed);
    }
    void OnHit(ReviewSkeleton& unit) override {
        Clip::OnHit(unit);
        if (!IsAOEDamage) return;
        PlayEffectLighting();
        Restart(groupStunEffect_);
        object().After(STUN_SECONDS, [this] { groupStunEffect_->SetActive(false); });
    }
    // From the mouth to the closest dummy, and on from each dummy to the next.
    void PlayEffectLighting() {
        Vec2 from = breathLocalPosition->transform.Position().xy();
        for (const ReviewSkeleton& dummy : DummySpineList) {
            // The point is 70 units up in the dummy's own space, so it follows the dummy's scale
            // and place.
            const Vec2 to = dummy.object().transform.ToWorld({0, 70});
            const Ref<Object> beam = Instantiate(electricLightEffectPrefab_, Effects());
            beam->SetName(BUFF_EFFECT_PREFAB_NAME::DRAGON_ATTACK_ELECTTRIC_NAME);
            // The exchange puts the beam at the old start and makes this dummy the start of the
            // next one. Three dummies give mouth to first, first to second, second to third. The
            // chain follows list order, not distance.
            beam->transform.SetPosition(std::exchange(from, to));
            beam->Get<TwoPointElectricLight>()->SetWidthPreview();
            beam->Get<TwoPointElectricLight>()->Play(to);
            // Every hit creates one new beam for each dummy, so each must remove itself.
            beam->Destroy(BEAM_SECONDS);
        }
    }

    const Template* electricLightEffectPrefab_ = nullptr;
    Ref<Object> breathLocalPosition, groupStunEffect_;
};

// One blow shakes the dummies several times.
class ClipSpineKnightReviewController : public Clip {
    void Describe(Fields& f) override {
        Clip::Describe(f);
        f("timeInjured", timeInjured_);
        f("delayInjured", delayInjured_);
    }
    // Replaces the base reaction: all dummies flinch, whichever one the unit has as its target.
    // AOE damage gives a single flinch, other damage the repeated ones.
    void OnHit(ReviewSkeleton&) override {
        if (IsAOEDamage) return HitAllDummies();
        StartRoutine(*this, PlayDummyInjuredContinuous());
    }
    Routine PlayDummyInjuredContinuous() {
        for (int strike = 0; strike < timeInjured_; ++strike) {
            // The wait comes before every strike but the first, so the defaults strike at 0, 0.5
            // and 1 second after the hit.
            if (strike > 0) co_await Seconds{delayInjured_};
            HitAllDummies();
        }
        SetPlayDummyAnimation(DUMMY_ANIMATION_NAME::STAND, false, 1);
    }

    // A number of strikes, not a time. At 0 or less no dummy flinches and the routine goes
    // straight to the stand animation.
    int timeInjured_ = 3;
    float delayInjured_ = 0.5f;
};

REGISTER_COMPONENT(ClipSpineBalloonReviewController);
REGISTER_COMPONENT(ClipSpineBombShipReview);
REGISTER_COMPONENT(ClipSpineHelicopterReview);
REGISTER_COMPONENT(ClipSpineBoneArcherReviewController);
REGISTER_COMPONENT(ClipSpineDragonReviewController);
REGISTER_COMPONENT(ClipSpineKnightReviewController);

}  // namespace

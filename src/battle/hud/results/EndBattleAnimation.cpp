/*
 * Plays the banner of the end screen: an appearing animation once, then a looping one.
 * PlayAnimation starts the first; its completion reaches AnimationState_End, which calls the
 * virtual OnAnimationAppreanceEnd, and that sets the loop going. The winning banner extends this
 * last step with fireflies and fireworks. Initialize has to come before PlayAnimation, since it
 * subscribes to the completion.
 */
#include "battle/hud/results/EndBattleAnimation.h"

#include "battle/client/GameManagerController.h"
#include "engine/scene/Template.h"

REGISTER_COMPONENT(EndBattleAnimation);
REGISTER_COMPONENT(WinEndBattleAnimation);

void EndBattleAnimation::Describe(Fields& f) {
    f("skeleton", SkeletonGraphicSpine, Needed);
    f("appearance", AppearanceAimationName);
    f("staying", StayingAimationName);
}

void EndBattleAnimation::Initialize() {
    SkeletonGraphicSpine->skeleton.completed.Add(this, &EndBattleAnimation::AnimationState_End);
    object().SetActive(false);
}

void EndBattleAnimation::PlayAnimation() {
    SkeletonGraphicSpine->SetAnimation(AppearanceAimationName, false).mixDuration = 0;
    SkeletonGraphicSpine->skeleton.Advance(0);  // nobody sees the pose before it
    object().SetActive(true);
}

void EndBattleAnimation::AnimationState_End(const TrackEntry& entry) {
    // The subscription covers the whole skeleton, so completions of other animations are ignored
    // by name.
    if (entry.Name() == AppearanceAimationName) OnAnimationAppreanceEnd();
}

void EndBattleAnimation::OnAnimationAppreanceEnd() {
    GameManagerController::Instance->OuterDelayMethod_GC.AddNewDelayMethod(
        [self = Ref<EndBattleAnimation>(this)] {
            // The call comes 0.02 seconds later and does not belong to the banner, which may be
            // gone by then.
            if (self) self->SkeletonGraphicSpine->SetAnimation(self->StayingAimationName, true);
        },
        0.02f);
}

void WinEndBattleAnimation::Describe(Fields& f) {
    EndBattleAnimation::Describe(f);
    f("fireflies", FireflyParticle, Needed);
    f("firework", WinFireworkParticlePrefab, Needed);
}

void WinEndBattleAnimation::Initialize() {
    EndBattleAnimation::Initialize();
    FireflyParticle->Stop();
}

void WinEndBattleAnimation::OnAnimationAppreanceEnd() {
    EndBattleAnimation::OnAnimationAppreanceEnd();
    FireflyParticle->Play();
    if (IsActive()) StartRoutine(*this, LetOffFireworks());
}

Routine WinEndBattleAnimation::LetOffFireworks() {
    co_await Seconds{0.5f};
    for (Random& chance = Random::Shared();;) {
        const Ref<Object> firework = Instantiate(WinFireworkParticlePrefab, &object());
        firework->transform.SetLocalPosition({chance.Real(-450, 450), chance.Real(-150, 250)});
        firework->Get<Effect>()->Play();
        // Each one lives 3 seconds. At the shortest pause of 0.15 seconds, about twenty exist at
        // once.
        firework->Destroy(3);
        co_await Seconds{chance.Real(0.15f, 0.5f)};
    }
}

/*
 * Creates the smoke and fire pairs of a structure and plays or stops them together. Initialize
 * makes one pair for each place of each group and collects them in EffectList, which the other
 * methods walk through. IsPlaying keeps a running effect from being started again until
 * StopDamageEffect clears it.
 */
#include "battle/client/PillarDamageEffect.h"

#include "engine/core/Random.h"
#include "engine/scene/Template.h"

REGISTER_COMPONENT(FireOnPillarController);
REGISTER_COMPONENT(FireOnPillarGroup);
REGISTER_COMPONENT(PillarDamageEffectController);

constexpr float SMALLEST = 0.75f, LARGEST = 2;

// ---- one pair ----

void FireOnPillarController::Describe(Fields& f) {
    f("smoke", Smoke, Needed);
    f("fire", Fire, Needed);
}

void FireOnPillarController::StopEffect() {
    Smoke->Stop();
}

// Neighbours flicker each in their own time.
static void PlayFromAnywhere(ClipEffect& effect) {
    // The fire sits below the smoke but gets a call of its own, so what lies below is left out
    // here and each clip keeps its own starting point.
    effect.Play(Below::LeftOut);
    // With no current entry there is nothing to shift. A clip of 2 seconds may begin at 1.3, for
    // instance.
    if (TrackEntry* entry = effect.skeleton.Current()) entry->trackTime = Random::Shared().Real(0, entry->Length());
}

void FireOnPillarController::PlaySmokeAndFire() {
    PlayFromAnywhere(*Smoke);
    PlayFromAnywhere(*Fire);
}

void FireOnPillarController::PlaySmokeOnly() {
    PlayFromAnywhere(*Smoke);
    Fire->Stop();
}

void FireOnPillarController::SetSmokeOpacity(float alpha) {
    Smoke->color = {1, 1, 1, alpha};
}

// ---- all pairs of a structure ----

void FireOnPillarGroup::Describe(Fields& f) {
    f("target", Target, Needed);
    f("fire", FirePrefab, Needed);
    f("places", LocalPositionList, Needed);
}

void PillarDamageEffectController::Describe(Fields& f) {
    f("shadow", WallShadow);
}

void PillarDamageEffectController::Initialize() {
    for (const Ref<FireOnPillarGroup>& group : object().GetAll<FireOnPillarGroup>())
        for (const Vec3 place : group->LocalPositionList) {
            // Made as a child of the target, so the place counts from that part and the pair moves
            // along with it.
            const Ref<Object> made = Instantiate(group->FirePrefab, group->Target);
            made->transform.SetLocalPosition(place);
            EffectList.push_back(made->Get<FireOnPillarController>());
            EffectList.back()->Initialize();
        }
}

void PillarDamageEffectController::ShowDamageEffect(bool showAllEffect, bool showSmokeOnly, bool isRandomScale) {
    if (IsPlaying) return;
    const int all = int(EffectList.size());
    // Otherwise at least half of them, rounded down: 7 pairs give a lower bound of 3. They are
    // taken from the front of the list, and the rest stay as they are.
    const int count = showAllEffect ? all : Random::Shared().Int(all / 2, all);
    for (int i = 0; i < count; ++i) {
        FireOnPillarController& effect = *EffectList[size_t(i)];
        if (showSmokeOnly)
            effect.PlaySmokeOnly();
        else
            effect.PlaySmokeAndFire();
        // Drawn even when it is not used. Without isRandomScale a pair keeps the size it had, such
        // as one from SetEffectScale.
        const float scale = Random::Shared().Real(SMALLEST, LARGEST);
        if (isRandomScale) effect.transform().SetLocalScale({scale, scale, scale});
    }
    IsPlaying = true;
}

void PillarDamageEffectController::StopDamageEffect() {
    for (const Ref<FireOnPillarController>& effect : EffectList) effect->StopEffect();
    IsPlaying = false;
}

void PillarDamageEffectController::SetEffectScale(Vec3 scale) {
    for (const Ref<FireOnPillarController>& effect : EffectList) effect->transform().SetLocalScale(scale);
}

void PillarDamageEffectController::SetEffectSmokeAlpha(float alpha) {
    for (const Ref<FireOnPillarController>& effect : EffectList) effect->SetSmokeOpacity(alpha);
}

void PillarDamageEffectController::DisableShadow() {
    // The shadow is optional in the template, unlike the fields marked Needed.
    if (WallShadow) WallShadow->SetActive(false);
}

/*
 * Plays one of two animations on a pooled ring. The healing one runs once and its completion
 * returns the object to the pool; the looping one completes too, but the name check lets it go on.
 */
#include "battle/views/BuffHpController.h"

#include "engine/scene/Pool.h"

REGISTER_COMPONENT(BuffHpController);

constexpr std::string_view HEALING = "anim_healing", BUFF_RING = "anim_buffring";

void BuffHpController::Created() {
    VellGameObject::Created();
    ring_ = Get<SkeletonRenderer>();
    ring_->skeleton.completed.Add(this, &BuffHpController::State_Complete);
}

void BuffHpController::PlayHealingEffect() {
    ring_->SetAnimation(HEALING, false).mixDuration = 0;
}

void BuffHpController::playDuringBuffringEffect() {
    ring_->SetAnimation(BUFF_RING, true);
}

void BuffHpController::State_Complete(const TrackEntry& entry) {
    if (entry.Name() == HEALING) Pool::GiveBack(&object());
}

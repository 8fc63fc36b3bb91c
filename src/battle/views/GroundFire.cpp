/*
 * Lights a pooled fire for a unit, spreads it to the unit's burning range, and stops it when its
 * time is over or the unit is dead.
 */
#include "battle/views/GroundFire.h"

#include "battle/views/ClientSoldier.h"
#include "engine/core/Tween.h"

REGISTER_COMPONENT(GroundFire);

void GroundFire::Light(ClientSoldier& by, Vec2 place, float seconds) {
    constexpr float BEGINS = 0.4f, SPREAD_SECONDS = 0.2f;  // begins: share of its size
    const float reach = by.Design_Data.Burning_Damage_Range;
    const Ref<Object> lit = PlayOnGround("Ground_burning", place, reach * BEGINS);
    if (!lit) return;
    Tween::Scale(lit, {reach, reach, 1}, SPREAD_SECONDS);
    const Ref<GroundFire> fire = lit->Get<GroundFire>();
    fire->seconds = seconds;
    fire->litBy_ = &by;
}

void GroundFire::Update(float dt) {
    // The base class adds dt to the age before comparing, so a limit of dt is reached in this same
    // frame. A limit of 0 would mean endless.
    if (!litBy_ || litBy_->IBattleObjectIsDead()) seconds = dt;
    ParticleSystemAutoDestroy::Update(dt);
}

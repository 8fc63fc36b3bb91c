/*
 * Attacks with a delay: the spot is fixed when the bomb drops, and half a second later the target
 * is hit while the splash goes off at that old spot.
 */
#include "battle/units/Balloon.h"

#include "battle/sim/UnitFactory.h"
#include "battle/units/Strikes.h"

static const UnitKind<Balloon> kindBalloon{SOLDIER_RACE::Human, SOLDIER_CLASS::Balloon};

constexpr float BOMB_DROP_DURATION = 0.5f;

void Balloon::Attack() {
    const Vec3 below = EnemyTarget_->GetPosition();
    Later(BOMB_DROP_DURATION, [this, below] { OnBombExplosion(below); });
}

void Balloon::OnBombExplosion(Vec3 droppedPosition) {
    // A target lost while the bomb falls cancels the splash as well.
    if (EnemyTarget_ == nullptr) return;
    HitTarget();
    Attacker bomb = AsAttacker();
    bomb.isSoldier = false;
    SplashAround(*this, bomb, droppedPosition);
}

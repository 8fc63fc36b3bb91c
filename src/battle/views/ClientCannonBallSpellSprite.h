// The ball of the cannon-ball spell: flies from the castle's cannon to its point, then rolls on with a small flame.
// Where the ground burns, RollingFire says.
#pragma once

#include "battle/client/IFreeGameObject.h"
#include "foundation/VellGameObject.h"

class SkeletonRenderer;

class ClientCannonBallSpellSprite : public VellGameObject, public IFreeGameObject {
public:
    // `direct`: 1 when it rolls to the right, else -1.
    void InitializeSpell(Vec3 position, Vec3 droppedPosition, float time, bool isLongDistance, float direct);
    void Fire();

    void IUpdate(float updateTime) override;
    void IDestroy(float delayTime) override;  // fades first
    bool CanDestroy() const override { return state_ == STATE_SPELL::DONE; }

    void Created() override;

private:
    enum class STATE_SPELL { HIT, ROLL, DONE };
    void UpdatePhaseHit();
    void SetPhaseRoll();
    void UpdatePhaseRoll();

    Ref<SkeletonRenderer> ball_;
    Ref<Object> trail_;
    STATE_SPELL state_ = STATE_SPELL::HIT;
    Vec2 from_, bend_, dropped_;
    float seconds_ = 0, phaseTime_ = 0, direct_ = 1;
};

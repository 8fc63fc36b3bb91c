// A spell: the castle's cannon fires a ball there. It hits all where it lands, then rolls on and sets the ground on
// fire.
#pragma once

#include "battle/sim/ServerSoldier.h"

// How the match lets the ball roll: step by step.
class BallRoll {
public:
    void Skip(float seconds);
    bool Update(float updateTime);  // true: it has made a step
    float Way() const;

private:
    float time_ = 0;  // of its steps alone
    float secondsToStep_ = 0;
};

class CannonBallSpell : public ServerSoldier {
public:
    static constexpr float DURATION_ROLL = 4;  // seconds, as the views show it
    static constexpr float RANGE_ROLL = 3;
    static float SecondsToHit(float toCannon);  // from the arrival on

    void OnDeployCompleted() override { Resume({}); }
    void Resume(const SquadProgress& progress) override;
    void UpdateSoldier(float updateTime) override;
    void UpdateSoldierAttack(float) override {}

private:
    enum class Ball { AWAITED, DROP, ROLL };

    float getTimeToEnemy(Vec3 targetPos) const;
    void OnBallDropped();
    void CheckBallRollColideEnemy(Vec3 ball);
    void UpdateFire(float updateTime);
    void AddGroundBurningEffect(const IServerBattleObject& hit, Vec3 centre);

    Ball ball_ = Ball::AWAITED;
    float timeToDropped_ = 0;  // of the ball's flight, as the views show it
    float lifeTimer_ = 0;      // seconds since the shot
    BallRoll roll_;
};

// A spell that lies where it was dropped and slows down every enemy in it.
#pragma once

#include "battle/sim/ServerSoldier.h"

class FrozenField : public ServerSoldier {
public:
    // Enemies inside at the arrival are chilled at once, without waiting for the first attack
    // round.
    void OnDeployCompleted() override { OnFrozenFieldAddEffect(); }
    void Resume(const SquadProgress& progress) override;
    void UpdateSoldier(float updateTime) override;
    void UpdateSoldierAttack(float updateTime) override;
    bool MustFightAtOnce() const override;

private:
    // Deploying uses up part of the lifetime: 10 seconds with 1 to deploy leave 9.
    virtual float ActiveSeconds() const { return Design_Data.Lifetime - Design_Data.Deploy_Time; }
    virtual float SlowSeconds() const;
    virtual bool CanSlow(const ServerSoldier& enemy) const;
    float SecondsLeft() const { return ActiveSeconds() - timer_; }
    void OnFrozenFieldAddEffect();
    void AddMoveSpeedDownAndAttackEffectToUnit(ServerSoldier& soldier) const;

    // Seconds spent in the attack state; it stands still in any other.
    float timer_ = 0;
};

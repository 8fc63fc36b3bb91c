// The frozen field's sister: opens without a chill, stays longer, and also slows down who is slow already. No card
// brings it, so the factory does not know it.
#pragma once

#include "battle/units/FrozenField.h"

class Portal : public FrozenField {
public:
    Portal() { Race = SOLDIER_RACE::Spell, JobClass = SOLDIER_CLASS::Portal; }
    void OnDeployCompleted() override {}

private:
    float ActiveSeconds() const override { return 30; }
    float SlowSeconds() const override { return Design_Data.Duration; }
    bool CanSlow(const ServerSoldier& enemy) const override {
        return !enemy.IsHaveBuff(BUFF_EFFECT_TYPE::DEBUFF_FROZEN_SLOW);
    }
};

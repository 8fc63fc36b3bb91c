// Hit points that grow back in small equal steps. The views see each step as a short healing effect.
#pragma once

#include "battle/sim/ServerSoldier.h"

class Regeneration {
public:
    explicit Regeneration(int stepsPerSecond) : stepsPerSecond_(stepsPerSecond) {}

    // Heals the record's Regen_hp percent a second of the given hit points.
    void Update(ServerSoldier& soldier, int ofHp, float updateTime) {
        if (soldier.Design_Data.Regen_hp <= 0 || soldier.IBattleObjectIsDead()) return;
        if (secondsSinceStep_ < 1.0f / stepsPerSecond_) {
            secondsSinceStep_ += updateTime;
            return;
        }
        secondsSinceStep_ = 0;
        if (soldier.GetCurrentHP() >= soldier.GetMaxHp()) return;
        soldier.AddHp(static_cast<int>(soldier.Design_Data.Regen_hp / (stepsPerSecond_ * 100) * ofHp));
        soldier.TellBuff(BUFF_EFFECT_TYPE::BUFF_HP, soldier.AsBuffGiver());
    }

private:
    const int stepsPerSecond_;
    float secondsSinceStep_ = 0;
};

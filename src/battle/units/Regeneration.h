// Hit points that grow back in small steps. The views see each as a short healing effect, and count with it.
#pragma once

#include "battle/sim/ServerSoldier.h"

// The record's Regen_hp percent a second, of all hit points or of those that are left.
struct Healing {
    int stepsPerSecond;
    bool isOfCurrentHp;

    int Step(const Ser_Soldier& record, int currentHp, int maxHp) const {
        return static_cast<int>(record.Regen_hp / float(stepsPerSecond * 100) *
                                float(isOfCurrentHp ? currentHp : maxHp));
    }
};
constexpr Healing HEALING_OF_CORE{5, false}, HEALING_OF_PRISM{10, true};

class Regeneration {
public:
    explicit Regeneration(const Healing& healing) : healing_(healing) {}

    void Update(ServerSoldier& soldier, float updateTime) {
        if (soldier.Design_Data.Regen_hp <= 0 || soldier.IBattleObjectIsDead()) return;
        if (secondsSinceStep_ < 1.0f / float(healing_.stepsPerSecond)) {
            secondsSinceStep_ += updateTime;
            return;
        }
        secondsSinceStep_ = 0;
        if (soldier.GetCurrentHP() >= soldier.GetMaxHp()) return;
        soldier.AddHp(healing_.Step(soldier.Design_Data, soldier.GetCurrentHP(), soldier.GetMaxHp()));
        soldier.TellBuff(BUFF_EFFECT_TYPE::BUFF_HP, soldier.AsBuffGiver());
    }

private:
    const Healing healing_;
    float secondsSinceStep_ = 0;
};

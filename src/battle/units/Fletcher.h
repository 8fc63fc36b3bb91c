// Shoots volleys of three arrows, spread over its target and what stands close to it.
#pragma once

#include <array>

#include "battle/units/Archer.h"

class Fletcher : public Archer {
public:
    void Attack() override;

private:
    static constexpr int ARROW_NUMBER = 3;
    // One more than arrows: the last search can add a unit and a building.
    struct Targets {
        std::array<IServerBattleObject*, ARROW_NUMBER + 1> items;
        size_t count = 0;

        void Add(IServerBattleObject* target) { items[count++] = target; }
        bool Contains(const IServerBattleObject* target) const;
    };
    Targets ChooseTargets();
    ServerSoldier* FindNeighbour(const Targets& taken) const;
    ServerPillar* FindNeighbourPillar() const;
    Vec2 Shoot(IServerBattleObject& aimedAt);
    void OnArrowDropped(IServerBattleObject& aimedAt);
};

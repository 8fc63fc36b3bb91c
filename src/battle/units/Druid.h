// Roots enemies: they stand still and burn. Only one that is rooted already takes its full hit.
#pragma once

#include "battle/units/SpellCaster.h"

class Druid : public SpellCaster {
public:
    Druid() : SpellCaster(BUFF_EFFECT_TYPE::DEBUFF_STUNNING) {}
    void Attack() override;

private:
    void DruidAttack(const IServerBattleObject& aimedAt);
    void AddStunningDebuffToUnit(ServerSoldier& soldier) const;
};

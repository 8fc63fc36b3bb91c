// Its curse weakens the attacks of the target and of all around it.
#pragma once

#include "battle/units/SpellCaster.h"

class Shaman : public SpellCaster {
public:
    Shaman() : SpellCaster(BUFF_EFFECT_TYPE::DEBUFF_ATTACK_DOWN) {}
    void Attack() override;
    bool NeverMarches() const override { return true; }

private:
    void ShamanAttack(Vec3 droppedPosition, const IServerBattleObject& aimedAt);
    void AddAttackDownEffectToUnit(ServerSoldier& soldier) const;
};

// Burns a lane: its blasts and fires are rectangles, so it first lines up with its target.
#pragma once

#include "battle/units/Regeneration.h"
#include "battle/units/RestlessShooter.h"

class Core : public RestlessShooter {
public:
    void UpdateSoldier(float updateTime) override;
    void UpdateSoldierFind(float updateTime) override;
    void Attack() override;
    bool MustFightAtOnce() const override { return true; }  // it reaches out from where it stands

private:
    bool IsInRow(const IServerBattleObject& enemy) const;
    Vec3 ChooseWay(const IServerBattleObject& enemy, bool isInReach) const;

    Regeneration regeneration_{HEALING_OF_CORE};
};

// A spell cast on one enemy unit: finishes it off when it is weak, else strikes it once. Without its victim it fades.
#pragma once

#include "battle/units/Suicide.h"

class TheDeath : public SuicideUnit {
public:
    IServerBattleObject* FindTargetEnemy() override;
    // The views hear of every search.
    void StartFindEnemy(bool) override { SuicideUnit::StartFindEnemy(true); }

protected:
    void Suicide() override;
};

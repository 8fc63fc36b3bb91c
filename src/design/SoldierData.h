// The statistics of any unit, spell or tower.
#pragma once

#include <vector>

#include "design/Ser_Soldier.h"
#include "foundation/CharacterSoldierKind.h"

// World units a second: the wave, and whom it shoves.
constexpr float DEFENDING_WAVE_SPEED = 4, PUSHED_SPEED = DEFENDING_WAVE_SPEED * 0.2f;

namespace DesignHelper {

// The record of a unit with the talents that its owner has chosen for its card, or with those that the player of this
// machine has chosen (useTalent false). `level` is the kingdom's in a battle, 1 elsewhere. `kingdomPlayerLevel`
// strengthens titans; -1: nobody's.
Ser_Soldier GetDesignSoldierData(SOLDIER_RACE race, SOLDIER_CLASS soldierClass, int level, int cardUpgradeLevel,
                                 int talentBranchLevel1, int talentBranchLevel2, int talentBranchLevel3, bool useTalent,
                                 int kingdomPlayerLevel);

// The same for a card as its owner has it.
Ser_Soldier GetDesignSoldierData(const CharacterSoldierKind& card, int level = 1, int kingdomPlayerLevel = -1);

// The card whose talents a unit fights with: a minion's is that of who summons it.
SOLDIER_CLASS GetCardOfUnit(SOLDIER_CLASS soldierClass);

// Records before distances are converted: in design pixels.
// What a Treant and a Necromancer summon, with the talents of the parent's record; without one, with those that the
// player of this machine has chosen.
Ser_Soldier GetDesignSoldierClassTreantMinion(int level, const Ser_Soldier& parentData);
Ser_Soldier GetDesignSoldierClassTreantMinion(int level);
Ser_Soldier GetDesignSoldierClassNecromancerMinion(int level, const Ser_Soldier& parentData);
Ser_Soldier GetDesignSoldierClassNecromancerMinion(int level);
Ser_Soldier GetDesignSoldierClassBombShipMinion(int level);
Ser_Soldier GetDesignSoldierClassShaman(int level);

// Design pixels to world units.
void ConvertProperties(Ser_Soldier& data);

int GetDesignWingsRiderFalldownHP(int level);

// Whom the stuns of these units leave alone.
std::vector<SOLDIER_CLASS> GetDesignSoldiersNotAffectBanditStunEffect(int level);
std::vector<SOLDIER_CLASS> GetDesignSoldiersNotAffectBeastStunEffect(int level);
std::vector<SOLDIER_CLASS> GetDesignSoldiersNotAffectPrismStunEffect(int level);

}  // namespace DesignHelper

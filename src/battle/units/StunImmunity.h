// Whom stuns leave alone.
#pragma once

#include <algorithm>
#include <vector>

#include "battle/sim/ServerSoldier.h"

// Titans cannot be stunned, nor can the classes that the giver's table names.
struct StunImmunity {
    std::vector<SOLDIER_CLASS> NotAffectStunEffectList;

    bool IsSoldierNotAffectStunEffect(const ServerSoldier& soldier) const {
        return soldier.Race == SOLDIER_RACE::Titan ||
               std::find(NotAffectStunEffectList.begin(), NotAffectStunEffectList.end(), soldier.JobClass) !=
                   NotAffectStunEffectList.end();
    }
};

// Where shots at a target end: another point of its body each time.
#pragma once

#include "battle/client/IClientBattleObject.h"

bool IsFlying(const BattleTarget& target);     // a soldier in the air
bool IsStructure(const BattleTarget& target);  // a castle or a wall
Vec2 PointOnBody(const BattleTarget& target);

// What a battle tells the daily quests and the achievements: only the deeds of the player's own side.
#pragma once

#include "foundation/CharacterSoldierKind.h"

class ClientKingdom;
class ClientPillar;
class ClientSoldier;

namespace BattleReports {

// The view has its new hit points already.
void Hit(const ClientSoldier& victim, const CharacterSoldierKind& attacker, int power);
void Hit(const ClientPillar& structure, const CharacterSoldierKind& attacker, int power);
void Skill(const ClientSoldier& unit);

// After the tutorial has taken its step: the end of its last battle counts. Saves.
void End(const ClientKingdom& own, const ClientKingdom& enemy, bool isWin);

}  // namespace BattleReports

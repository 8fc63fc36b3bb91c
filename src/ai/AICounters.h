// Which card answers which, and what units are good for.
#pragma once

#include <array>
#include <optional>
#include <string_view>
#include <vector>

#include "design/Cards.h"

NAMED_ENUM(AI_SOLDIER_BATTLE_TYPE, NONE = 0, ATTACK = 1, HIGH_ATTACK = 2, DEFEND = 3, HIGH_DEFEND = 4, SUPPORT = 5);
NAMED_ENUM(AI_SOLDIER_BATTLE_ATTACK_TYPE, MELEE = 0, RANGER = 1);

// Not an empty place of a deck.
inline bool IsCard(const CharacterSoldierKind& kind) {
    return kind.SoldierRace != SOLDIER_RACE::NoneRace && kind.SoldierClass != SOLDIER_CLASS::NoneClass;
}

// The first of this race and class, if there is one.
void TakeOut(Cards& cards, const CharacterSoldierKind& kind);

namespace DesignHelper {

// ---- by land ----

struct ChoiceRule {
    std::array<int, 3> order{};  // in which the answers of a counter row are tried; outside 0 to 2: none
    int lowerLand = 0, sameLand = 0, higherLand = 0;  // percent: where a deck's first cards come from
};
ChoiceRule GetDesignAIChoiceRule(int winCount);

// A row that answers a card: the cards of its three columns; nothing where the designers wrote "none".
using CounterRow = std::array<std::optional<CharacterSoldierKind>, 3>;
const std::vector<CounterRow>& GetDesignAICounterRows(const CharacterSoldierKind& userKind, MINI_MAP land);

// The answer to a player's unit on this land, if there is one.
std::optional<CharacterSoldierKind> GetDesignAICounterSoldiersFollowLand(const CharacterSoldierKind& userKind,
                                                                         MINI_MAP land, int winCount);

// ---- by unit ----

using BattleTypes = std::vector<AI_SOLDIER_BATTLE_TYPE>;
const BattleTypes& GetDesignAISoldierBattleType(SOLDIER_CLASS soldierClass);  // never holds NONE
AI_SOLDIER_BATTLE_TYPE ConvertAISoldierBattleTypeFromDesign(std::string_view attackTypeName);
Cards GetDesignAITypeCharacterKinds(std::string_view typeTextDesign);  // whose row has the word
Cards GetDesignAICounterSoldier(const CharacterSoldierKind& kind);     // best first

// ---- by situation, in percent ----

struct AttackShare {
    float attackPercentage = 0, defendPercentage = 0, upgradeAttackPercentage = 0, upgradeDefendPercentage = 0;
    bool operator==(const AttackShare&) const = default;
};
AttackShare GetDesignAIAttackShare(bool hasMoreStamina, bool hasMoreHealth);

}  // namespace DesignHelper

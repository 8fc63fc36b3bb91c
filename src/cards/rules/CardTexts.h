// The lines that introduce a card, in the player's language and its reading order.
#pragma once

#include <string>

#include "foundation/CharacterSoldierKind.h"

struct SimpleSoldierTalentBranchDesign;

namespace CardTexts {

std::string Level(const CharacterSoldierKind& card);          // "Level 3"
std::string LevelAndName(const CharacterSoldierKind& card);   // "Level 3 KNIGHT", "Level 13 (MAX) KNIGHT"
std::string RaceAndRarity(const CharacterSoldierKind& card);  // "Race: HUMAN - Rarity: EPIC"
const std::string& Rarity(const CharacterSoldierKind& card);
const std::string& Description(const CharacterSoldierKind& card);
std::string AnalyticsName(const CharacterSoldierKind& card);  // English

// Of the option's first effect.
struct Talent {
    std::string name, description;
};
Talent OfTalent(const SimpleSoldierTalentBranchDesign& option);

}  // namespace CardTexts

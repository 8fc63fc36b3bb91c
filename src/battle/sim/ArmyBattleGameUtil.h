// Helpers that the simulation and the views share: formations, and the packed talents of a joining kingdom.
#pragma once

#include <array>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Math.h"
#include "engine/core/Random.h"
#include "foundation/CharacterSoldierKind.h"

struct Ser_Soldier;

namespace ArmyBattleGameUtil {

constexpr size_t SLOTS = 12;  // 8 cards of the deck and 4 titans

// A card's units as match, views and doors build them.
Ser_Soldier RecordInBattle(const CharacterSoldierKind& card, int level, int playerLevel);

// Places of a squad's units around its anchor. A squad whose owner and simulating peer differ is mirrored. Sizes
// without a formation stand anyhow, but in match and views alike.
void GetArrangePositionForTeam(SOLDIER_CLASS soldierClass, bool isHost, bool isHome, std::span<Vec3> positions);
// The same for any unit, also those that others call up.
std::vector<Vec3> PlacesInSquad(SOLDIER_CLASS soldierClass, int size, bool isHost, bool isHome);
void GetArrangePositionBaseOnSize(std::span<Vec3> positions);
void GetArrangePositionCircle(std::span<Vec3> positions, float radius);
// Sines in float differ in their last digit from compiler to compiler, and a battle must not.
Vec2 OnCircle(float radians, float radius);

// "102000": three digits a slot.
std::string PackingTalentDesignInfo(std::span<const TalentBranchIndices> slots);
// Nothing for a text that is too short or holds something else than digits.
std::optional<std::array<TalentBranchIndices, SLOTS>> ExtractTalentDesignInfo(std::string_view packed);

// With ignoreLevel1 from the last branches backwards, as far as the shorter tree goes.
bool CompareTwoTalentTree(std::span<const int> talentTree1, std::span<const int> talentTree2, bool ignoreLevel1);
// In dropRate of 100 cases a number from minValue up to, but without, maxValue; else 0.
int GetCurrencyBonusAccorrdingDropRate(int dropRate, int maxValue, int minValue, Random& random);

}  // namespace ArmyBattleGameUtil

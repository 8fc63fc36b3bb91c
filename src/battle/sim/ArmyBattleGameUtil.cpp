/*
 * Places a squad's units around its anchor, builds a card's battle record, and packs, unpacks and
 * compares talent branches. Places come from a fixed table where one fits, else from a circle or a
 * generator with a constant seed, so that equal input gives equal places.
 * GetArrangePositionForTeam chooses among them and mirrors the result.
 */
#include "battle/sim/ArmyBattleGameUtil.h"

#include <algorithm>
#include <cmath>

#include "design/DesignHelper.h"

namespace ArmyBattleGameUtil {
namespace {

// Eight, and two that talents bring.
constexpr Vec2 SKELETONS[] = {{0.25f, 0.25f}, {0.5f, 0},     {0.25f, -0.25f}, {0, 0},         {-0.1f, 0.4f},
                              {-0.1f, -0.4f}, {-0.4f, 0.2f}, {-0.4f, -0.2f},  {-0.65f, 0.1f}, {-0.65f, -0.3f}};
constexpr Vec2 FIVE_SWORDMEN[] = {{-0.15f, 0}, {-0.15f, -0.3f}, {0.15f, 0}, {0.15f, -0.3f}, {0.45f, -0.15f}};
constexpr Vec2 SIX_SWORDMEN[] = {{-0.15f, 0.3f}, {-0.15f, 0}, {-0.15f, -0.3f},
                                 {0.15f, 0.3f},  {0.15f, 0},  {0.15f, -0.3f}};

constexpr Vec2 TWO_BUSHES[] = {{-0.25f, -0.3f}, {0.25f, -0.3f}};

constexpr Vec2 ONE[] = {{0, -0.15f}};
constexpr Vec2 TWO[] = {{0, 0}, {0, -0.3f}};
constexpr Vec2 THREE[] = {{0.15f, -0.15f}, {-0.15f, 0}, {-0.15f, -0.3f}};
constexpr Vec2 FOUR[] = {{0.15f, 0}, {-0.15f, 0}, {0.15f, -0.3f}, {-0.15f, -0.3f}};
constexpr Vec2 FIVE[] = {{0.15f, 0}, {-0.15f, 0}, {0, -0.15f}, {-0.15f, -0.3f}, {0.15f, -0.3f}};
constexpr std::span<const Vec2> BY_SIZE[] = {ONE, TWO, THREE, FOUR, FIVE};
constexpr uint64_t LOOSE_FORMATION = 37;  // a seed by which nobody stands on another's feet

// Stops at the shorter of the two: eight skeletons take the first eight of ten places, and
// positions beyond the table keep what they held.
void Copy(std::span<const Vec2> places, std::span<Vec3> positions) {
    std::copy_n(places.begin(), std::min(places.size(), positions.size()), positions.begin());
}

}  // namespace

// The card's own race and class overwrite those of the design data; Arrival chooses a squad's way
// by these two.
Ser_Soldier RecordInBattle(const CharacterSoldierKind& card, int level, int playerLevel) {
    Ser_Soldier record = DesignHelper::GetDesignSoldierData(card, level, playerLevel);
    record.Race = card.SoldierRace;
    record.JobClass = card.SoldierClass;
    return record;
}

void GetArrangePositionBaseOnSize(std::span<Vec3> positions) {
    if (positions.empty()) return;
    // Size n uses entry n - 1, so the empty span must have returned before. Six and more go on to
    // the scatter.
    if (positions.size() <= std::size(BY_SIZE)) return Copy(BY_SIZE[positions.size() - 1], positions);
    // A fresh generator for each call repeats the same places. The order of draws, angle before
    // radius, is part of the result.
    Random random(LOOSE_FORMATION);
    for (Vec3& position : positions) {
        // The root spreads units evenly over the disc instead of crowding them at its middle: a
        // draw of 0.25 gives half the full radius, 0.15, which encloses a quarter of the area.
        const float angle = random.Real(0, 2 * PI), radius = 0.3f * std::sqrt(random.Unit());
        position = OnCircle(angle, radius);
    }
}

void GetArrangePositionForTeam(SOLDIER_CLASS soldierClass, bool isHost, bool isHome, std::span<Vec3> positions) {
    const bool isSwordmen = soldierClass == SOLDIER_CLASS::Swordman;
    if (soldierClass == SOLDIER_CLASS::Skeleton)
        Copy(SKELETONS, positions);
    else if (isSwordmen && positions.size() == 5)
        Copy(FIVE_SWORDMEN, positions);
    else if (isSwordmen && positions.size() == 6)
        Copy(SIX_SWORDMEN, positions);
    else if (soldierClass == SOLDIER_CLASS::TreantMinion && positions.size() == 2)
        Copy(TWO_BUSHES, positions);
    else if (soldierClass == SOLDIER_CLASS::BombShipMinion)
        GetArrangePositionCircle(positions, 0.5f);
    else
        GetArrangePositionBaseOnSize(positions);
    // Comes after the choice, so it holds for each formation. Only x flips: (0.45, -0.15) becomes
    // (-0.45, -0.15).
    if (isHost != isHome)
        for (Vec3& position : positions) position.x = -position.x;
}

std::vector<Vec3> PlacesInSquad(SOLDIER_CLASS soldierClass, int size, bool isHost, bool isHome) {
    std::vector<Vec3> places(static_cast<size_t>(size));
    GetArrangePositionForTeam(soldierClass, isHost, isHome, places);
    return places;
}

Vec2 OnCircle(float radians, float radius) {
    return Vec2{float(std::cos(double(radians))), float(std::sin(double(radians)))} * radius;
}

void GetArrangePositionCircle(std::span<Vec3> positions, float radius) {
    for (size_t i = 0; i < positions.size(); ++i)
        positions[i] = OnCircle(2 * PI * float(i) / float(positions.size()), radius);
}

std::string PackingTalentDesignInfo(std::span<const TalentBranchIndices> slots) {
    std::string packed;
    for (const TalentBranchIndices& branches : slots)
        for (const int branch : branches) packed += std::to_string(branch);
    return packed;
}

std::optional<std::array<TalentBranchIndices, SLOTS>> ExtractTalentDesignInfo(std::string_view packed) {
    std::array<TalentBranchIndices, SLOTS> slots;
    // Checked before any indexing: 36 characters are needed, and further ones are ignored.
    // Character 7 goes to slot 2, branch 1.
    if (packed.size() < SLOTS * 3) return std::nullopt;
    for (size_t i = 0; i < SLOTS * 3; ++i) {
        if (packed[i] < '0' || packed[i] > '9') return std::nullopt;
        slots[i / 3][i % 3] = packed[i] - '0';
    }
    return slots;
}

bool CompareTwoTalentTree(std::span<const int> talentTree1, std::span<const int> talentTree2, bool ignoreLevel1) {
    const size_t both = std::min(talentTree1.size(), talentTree2.size());
    // Aligned at the ends, {1, 2, 3} equals {2, 3}. Without the flag the first tree must be the
    // beginning of the second: {1, 2} matches {1, 2, 3}, but not the other way round, as the
    // lengths then differ.
    if (ignoreLevel1) return std::ranges::equal(talentTree1.last(both), talentTree2.last(both));
    return std::ranges::equal(talentTree1, talentTree2.first(both));
}

int GetCurrencyBonusAccorrdingDropRate(int dropRate, int maxValue, int minValue, Random& random) {
    // The draw runs from 1 to 100, so a rate of 30 wins on 1 to 30. Only a win takes a second
    // number from the generator.
    return dropRate < random.Int(1, 101) ? 0 : random.Int(minValue, maxValue);
}

}  // namespace ArmyBattleGameUtil

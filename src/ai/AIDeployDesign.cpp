/*
 * Turns the words of the deploy table into enum values and fetches the areas in which an AI
 * deploys. A rule goes from its row through ValueOf, which looks up the phase, position and place
 * in three word lists. AIPlaces is separate from the rules: it copies its areas from the
 * battlefield's layout when it is built.
 */
#include "ai/AIDeployDesign.h"

#include <span>

#include "ai/AITables.h"
#include "battle/sim/BattlefieldLayout.h"
#include "design/UnitNames.h"

using namespace design;

namespace {

template <class E>
struct Word {
    design::Text word;
    E value;
};

// DEFEND has no word here, since it is what any other phase falls back to. SIDE is missing from
// the positions for the same reason.
constexpr Word<AI_STATE> PHASES[] = {
    {"atk", AI_STATE::ATTACK}, {"allattack", AI_STATE::ALL_ATTACK}, {"dead", AI_STATE::DEAD_WALL}};
constexpr Word<AI_POSITION_TARGET> POSITIONS[] = {
    {"front", AI_POSITION_TARGET::FRONT},   {"near", AI_POSITION_TARGET::NEAR},
    {"behind", AI_POSITION_TARGET::BEHIND}, {"max range", AI_POSITION_TARGET::MAX_RANGE},
    {"direct", AI_POSITION_TARGET::DIRECT}, {"top", AI_POSITION_TARGET::TOP},
    {"down", AI_POSITION_TARGET::BOTTOM}};
constexpr Word<AI_DEPLOY_PLACE> PLACES[] = {
    {"group of melee", AI_DEPLOY_PLACE::GROUP_OF_MELEE},
    {"group of range", AI_DEPLOY_PLACE::GROUP_OF_RANGE},
    {"the wall", AI_DEPLOY_PLACE::THE_WALL},
    {"tanker", AI_DEPLOY_PLACE::TANKER},
    {"farthest unit which atk tower", AI_DEPLOY_PLACE::FARTHEST_UNIT_WHICH_ATK_TOWER},
    {"atk unit", AI_DEPLOY_PLACE::ATK_UNIT},
    {"the castle", AI_DEPLOY_PLACE::THE_CASTLE},
    {"melee enemy", AI_DEPLOY_PLACE::ATK_MELEE_ENEMY},
    {"range enemy", AI_DEPLOY_PLACE::ATK_RANGE_ENEMY},
    {"field", AI_DEPLOY_PLACE::FIELD}};

// Compares the words one by one and gives `otherwise` for an unknown one. A misspelt word in the
// table therefore raises no error but quietly becomes the default.
template <class E>
E ValueOf(design::Text word, std::span<const Word<E>> words, E otherwise) {
    for (const Word<E>& known : words)
        if (known.word == word) return known.value;
    return otherwise;
}

}  // namespace

// The index counts from 0 and is not checked here, so callers keep it below the number of rows.
AIDeployDesign DesignHelper::GetAIDeployDesignDataFromDesign(int rowIndex) {
    const ai_deploy& row = Rows<ai_deploy>()[rowIndex];
    // The enum type is written out because it cannot be deduced from a plain array passed as a
    // span.
    return {ConvertDesignNameToClassName(row.unit), ValueOf<AI_STATE>(row.phase, PHASES, AI_STATE::DEFEND),
            ValueOf<AI_POSITION_TARGET>(row.position, POSITIONS, AI_POSITION_TARGET::SIDE),
            ValueOf<AI_DEPLOY_PLACE>(row.place, PLACES, AI_DEPLOY_PLACE::GROUP_OF_MELEE)};
}

std::vector<AIDeployDesign> DesignHelper::GetDesignAIPositionTarget(const CharacterSoldierKind& kind) {
    std::vector<AIDeployDesign> rules;
    // A card may have several rules, and the result holds them all; it is empty for a card without
    // a row.
    for (int i = 0; i < Rows<ai_deploy>().size(); ++i)
        if (ConvertDesignNameToClassName(Rows<ai_deploy>()[i].unit).IsSameCard(kind))
            rules.push_back(GetAIDeployDesignDataFromDesign(i));
    return rules;
}

using Layout = BattlefieldLayout;

// The names are keys of the layout's table and must match it. In top and bottom the order matters:
// index 0 is the area for ATTACK, index 1 the one for ALL_ATTACK.
AIPlaces::AIPlaces()
    : beforeOwnWall(Layout::Place("ai_before_own_wall")),
      atOwnCastle(Layout::Place("ai_at_own_castle")),
      beforeEnemyWall(Layout::Place("ai_before_enemy_wall")),
      top{Layout::Place("ai_top_attack"), Layout::Place("ai_top_all_attack")},
      bottom{Layout::Place("ai_bottom_attack"), Layout::Place("ai_bottom_all_attack")},
      rangerDefence{Layout::Place("ai_ranger_defence_1"), Layout::Place("ai_ranger_defence_2"),
                    Layout::Place("ai_ranger_defence_3")},
      topBand(Layout::Place("ai_top_band")),
      bottomBand(Layout::Place("ai_bottom_band")) {}

/*
 * Reads the numbers that set an AI's strength, its pace and the search for a match. Many getters
 * pick a row by level through RowOfLevel, which brings levels outside the table back into it;
 * others search for a threshold or a range. Where a value is to vary, the table gives the limits
 * and the caller's Random draws between them, so the order of calls affects later draws.
 */
#include "ai/AILevels.h"

#include <algorithm>

#include "ai/AITables.h"
#include "design/EconomyTables.h"
#include "design/Parameters.h"
#include "foundation/GameSetting.h"

using namespace design;

// Rows that stand for levels from 1 on; levels beyond them take the nearest.
template <class Row>
static const Row& RowOfLevel(int level) {
    // Level 1 is row 0. In a table of 40 rows, level 55 becomes 40 and reads row 39, and level 0
    // reads row 0. The table needs at least one row, as clamp requires that its lower bound not
    // exceed the upper.
    return Rows<Row>()[std::clamp(level, 1, Rows<Row>().size()) - 1];
}

Limits DesignHelper::GetDesignAILimitLevelsBaseOnWinCount(int winCount) {
    const Table<ai_choice_rule>& rules = Rows<ai_choice_rule>();
    // Takes the last row whose threshold is reached, so the rows must ascend. A count below them
    // all gets default Limits; GetDesignAIChoiceRule falls back to row 0 in that case.
    for (int i = rules.size() - 1; i >= 0; --i)
        if (rules[i].min_sequent_lost_battle <= winCount) return {rules[i].ai_level_min, rules[i].ai_level_max};
    return {};
}

// The threshold of the last row: a higher count no longer changes which row is chosen. `otherwise`
// serves an empty table.
int DesignHelper::GetAIWinCountLimit(int otherwise) {
    const Table<ai_choice_rule>& rules = Rows<ai_choice_rule>();
    return rules.size() == 0 ? otherwise : rules[rules.size() - 1].min_sequent_lost_battle;
}

int DesignHelper::GetDesignMaxAILevel() {
    // Rows stand for levels from 1 on, so their number is also the highest level.
    return Rows<ai_level>().size();
}

// The tutorial battle whose waits hold at this step; -1: those of the AI's level.
static int TutorialBattleOf(int step) {
    // A menu step already counts for the battle after it: MENU_1 gives 1, just as BATTLE_2 does.
    switch (step) {
        case TUTORIAL_MAIN_STEP::BATTLE_1: return 0;
        case TUTORIAL_MAIN_STEP::MENU_1:
        case TUTORIAL_MAIN_STEP::BATTLE_2: return 1;
        case TUTORIAL_MAIN_STEP::MENU_2:
        case TUTORIAL_MAIN_STEP::BATTLE_3: return 2;
        case TUTORIAL_MAIN_STEP::MENU_3:
        case TUTORIAL_MAIN_STEP::BATTLE_4: return 3;
        case TUTORIAL_MAIN_STEP::BATTLE_5: return 4;
        case TUTORIAL_MAIN_STEP::BATTLE_6: return 5;
        default: return -1;
    }
}

AIReaction DesignHelper::GetDesignAIReactionSlowLimits(int levelAI, int tutorialStep) {
    const ai_level& row = RowOfLevel<ai_level>(levelAI);
    AIReaction reaction{row.reaction_delay_min, row.reaction_delay_max, row.number_unit_force_deploy,
                        float(row.delay_force)};
    // The tutorial replaces only the two reaction limits; the forced deployment still follows the
    // AI's level. The tutorial's table needs six rows, for the battles 0 to 5.
    if (const int battle = TutorialBattleOf(tutorialStep); battle >= 0) {
        reaction.minReaction = float(Rows<tut_ai_reaction>()[battle].reaction_delay_min);
        reaction.maxReaction = float(Rows<tut_ai_reaction>()[battle].reaction_delay_max);
    }
    return reaction;
}

int DesignHelper::GetDesignAILevelForBattleComponent(int AILevel) {
    return RowOfLevel<level_troop>(AILevel).level_ai_building;
}

int DesignHelper::GetDesignAISoldierCardUpgradeLevelBaseOnAILevel(int aiLevel, const CharacterSoldierKind& kind,
                                                                  Random& chance) {
    const level_troop& row = RowOfLevel<level_troop>(aiLevel);
    // The upper level is drawn only where it is the lower one, too.
    switch (GetDesignSoldierRarityType(kind.SoldierRace, kind.SoldierClass)) {
        case int(SOLDIER_RARITY_TYPE::COMMON): return chance.Int(row.common_min, row.common_max);
        case int(SOLDIER_RARITY_TYPE::RARE): return chance.Int(row.rare_min, row.rare_max);
        case int(SOLDIER_RARITY_TYPE::EPIC): return chance.Int(row.epic_min, row.epic_max);
        case int(SOLDIER_RARITY_TYPE::IMMORTAL): return chance.Int(row.immortal_min, row.immortal_max);
        // Any other rarity gets level 1 without a draw, so the Random does not advance.
        default: return 1;
    }
}

float DesignHelper::GetDesignBeginningWaitingForAWhile(Random& chance) {
    return chance.Real(float(Value(ParameterRow::BEGINNING_DURATION_MIN)),
                       float(Value(ParameterRow::BEGINNING_DURATION_MAX)));
}

float DesignHelper::GetDesignAILimitTimeForBeginning() {
    return float(Value(ParameterRow::TIME_FOR_BEGINNING_CASE));
}

// ---- other ways to choose ----

int DesignHelper::GetDesignAILevelBaseOnUserLevel(int playerLevel) {
    // Levels outside the range give 1 here instead of the nearest row. The row is read without a
    // clamp, so level_troop must have a row for each player level up to the maximum.
    const bool isLevel = playerLevel >= 1 && playerLevel <= GAME_SETTING::MAX_PLAYER_LEVEL;
    return isLevel ? Rows<level_troop>()[playerLevel - 1].level_ai_building : 1;
}

Limits DesignHelper::GetDesignAILimitLevelsBaseOnPlayerLevel(int playerLevel) {
    const Unlock& row = RowOfLevel<Unlock>(playerLevel);
    return {row.Min_AI, row.Max_AI};
}

std::optional<Limits> DesignHelper::GetDesignAILimitLevelsBaseOnCardPower(int cardPower) {
    for (const card_power& row : Rows<card_power>())
        if (row.card_power_min <= cardPower && cardPower <= row.card_power_max)
            return Limits{row.ai_level_min, row.ai_level_max};
    return std::nullopt;
}

AICharacterGroup DesignHelper::GetDesignAIData(int level, int rank, Random& chance) {
    const Group_Division& row = RowOfLevel<Group_Division>(level);
    // Only this one rank takes the high columns; any other value takes the low ones.
    const bool isHigh = rank == DESIGN_UNLOCK_HIGH_RANK;
    const Limits levels{isHigh ? row.High_Min : row.Low_Min, isHigh ? row.High_Max : row.Low_Max};
    // Drawn once and used twice: the level returned and the unlocked cards must belong together,
    // which a second draw would break.
    const int last = levels.Draw(chance);
    return {last, GetDesignAllUnlockCharacterByLevel(last)};
}

int DesignHelper::GetDesignTrophyScore(int playerTrophies, Limits offset, Random& chance) {
    // The offset may be negative, but the score stops at zero: 30 trophies with -50 drawn give 0,
    // not -20.
    return std::max(0, playerTrophies + offset.Draw(chance));
}

FindMatchPercent DesignHelper::GetDesignFindMatchPercent(int playerLevel) {
    const ai_rate_find_match& row = RowOfLevel<ai_rate_find_match>(playerLevel);
    return {row.ai, row.human, row.find_match_min_time, row.find_match_max_time};
}

FindMatchInfo DesignHelper::GetDesignFindMatchInfo() {
    // These settings are the same for all levels, so only the first row is read, and it must
    // exist.
    const find_match& row = Rows<find_match>()[0];
    return {row.time_out, row.max_level, row.max_land};
}

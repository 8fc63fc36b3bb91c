// Checks what designers write for the AI: names, numbers that belong together, and whether answers are any good.
#include <gtest/gtest.h>

#include <map>
#include <set>

#include "ai/AIDeployDesign.h"
#include "ai/AITables.h"
#include "battle/sim/HeadlessBattle.h"
#include "design/DesignHelper.h"

using namespace design;

namespace {

// Rests on the conversion answering NoneRace for a name it cannot place. Spells have a race of
// their own, so they count as cards too.
bool IsCard(Text name) {
    return DesignHelper::ConvertDesignNameToClassName(name).SoldierRace != SOLDIER_RACE::NoneRace;
}

// What the answer wins in stamina: the part of the card that it destroys, less the part that it loses.
float StaminaWon(const CharacterSoldierKind& card, const CharacterSoldierKind& answer) {
    // Fixed seed and empty decks make the duel repeatable, and the archers go so that nothing but
    // the two cards decides it.
    HeadlessBattle battle({.seed = 1, .decks = {}});
    battle.StartFight();
    battle.DismissArchers();
    const auto send = [&](Side side, const CharacterSoldierKind& kind, float x) {
        // A spell has no soldier to place. As the answer it is deployed further down; as the card
        // it would never enter the battle, which is why CheckAnswers skips such rows.
        if (kind.SoldierRace != SOLDIER_RACE::Spell) battle.Place(side, kind.SoldierClass, {x, 0.5f});
    };
    send(Side::Left, card, -1.2f);
    send(Side::Right, answer, 1.2f);
    if (answer.SoldierRace == SOLDIER_RACE::Spell) {
        // Deploying, unlike Place, is paid for from stamina, so the side gets 10 first. The spell
        // is aimed at the spot where the card was placed.
        battle.Kingdom(Side::Right).StaminaManager.SetCurrentStamina(10);
        battle.Deploy(Side::Right, answer, {-1.2f, 0.5f});
    }
    battle.RunFor(20);
    // Turns lost health into stamina. A card of cost 4 whose soldiers keep 150 of 600 health has
    // lost 4 * (1 - 0.25) = 3. If the answer cost 3 and kept two thirds, it lost 1, and the duel
    // is worth 3 - 1 = 2.
    const auto lost = [&](Side side, const CharacterSoldierKind& kind) {
        float left = 0, full = 0;
        for (const auto& team : battle.Kingdom(side).AllTeams())
            for (const auto& soldier : team->AllSoldiers()) {
                // Soldiers of another class on the same side must not blur the share of this card.
                if (soldier->JobClass != kind.SoldierClass) continue;
                full += float(soldier->GetMaxHp());
                // The dead add to the full health but nothing to what is left, and health below
                // zero counts as zero, or the loss could exceed the cost.
                left += soldier->IBattleObjectIsDead() ? 0 : float(std::max(0, soldier->GetCurrentHP()));
            }
        const float cost = float(DesignHelper::GetDesignSoldierData(kind).Cost);
        // A spell is used up by being played, so its whole cost is lost whatever it hits.
        return kind.SoldierRace == SOLDIER_RACE::Spell ? cost : cost * (1 - left / full);
    };
    return lost(Side::Left, card) - lost(Side::Right, answer);
}

// The number of unknown names must match exactly over the whole table: one more misspelt name
// fails, and so does a corrected one until the number here is lowered.
template <class Row>
void CheckGroups(int unknownCards) {
    int unknown = 0;
    for (const Row& row : Rows<Row>()) {
        // Begins empty for each row, so a card may stand in several groups but not twice in one.
        std::set<SOLDIER_CLASS> cards;
        for (const Text name : {row.unit_1, row.unit_2, row.unit_3, row.unit_4}) {
            unknown += !IsCard(name);
            EXPECT_TRUE(cards.insert(DesignHelper::ConvertDesignNameToClassName(name).SoldierClass).second)
                << name << " twice";
        }
    }
    EXPECT_EQ(unknown, unknownCards);
}

// Fights each answerable card against its best choice and asks for a share of good results, not
// for all of them: at 0.75, 20 answers need 15 good ones. The second and third choices are checked
// by name only.
template <class Row>
void CheckAnswers(float leastShareOfGoodOnes) {
    // Rows may repeat a pair, and each duel simulates 20 seconds, so it is fought once. Repeated
    // rows still count in both totals.
    std::map<std::pair<SOLDIER_CLASS, SOLDIER_CLASS>, float> known;
    int good = 0, all = 0;
    for (const Row& row : Rows<Row>()) {
        const CharacterSoldierKind card = DesignHelper::ConvertDesignNameToClassName(row.User_card);
        for (const Text name : {row.User_card, row.best_choice, row.choice_2, row.choice_3})
            EXPECT_TRUE(IsCard(name)) << name;
        // Comes after the name checks, so that rows about spells are still checked for spelling.
        if (card.SoldierRace == SOLDIER_RACE::Spell) continue;
        const CharacterSoldierKind best = DesignHelper::ConvertDesignNameToClassName(row.best_choice);
        const auto [duel, isNew] = known.try_emplace({card.SoldierClass, best.SoldierClass});
        if (isNew) duel->second = StaminaWon(card, best);
        // An even trade, worth exactly 0, is a good answer.
        good += duel->second >= 0;
        ++all;
    }
    EXPECT_GE(float(good), leastShareOfGoodOnes * float(all))
        << TableOf<Row>::columns.size() << " columns, " << all << " answers";
}

}  // namespace

TEST(AITables, GroupsHoldDifferentCards) {
    CheckGroups<fit_unit_land_0>(0);
    CheckGroups<fit_unit_land_1>(0);
    CheckGroups<fit_unit_land_2>(17);  // "Wind Rider": the AI plays a card short
    CheckGroups<fit_unit_land_3>(18);
}

TEST(AITables, TheBestAnswersBeatWhatTheyAnswer) {
    CheckAnswers<land_0_ai>(0.75f);
    CheckAnswers<land_1_ai>(0.85f);
    CheckAnswers<land_2_ai>(0.85f);
    CheckAnswers<land_3_ai>(0.85f);
}

TEST(AITables, NumbersFitTogether) {
    int lastKey = -1000;
    for (const ai_choice_rule& rule : Rows<ai_choice_rule>()) {
        // The exchange hands back the previous key while storing this one, so keys must rise
        // strictly and an equal neighbour fails. The start of -1000 only has to lie below the
        // first key.
        EXPECT_LT(std::exchange(lastKey, rule.min_sequent_lost_battle), rule.min_sequent_lost_battle);
        // Comparing sets demands each of 0, 1 and 2 once, in any order: 0, 0, 2 shrinks to {0, 2}
        // and fails.
        EXPECT_EQ((std::set{rule.best_choice, rule.choice_2, rule.choice_3}), (std::set{0, 1, 2}));
        EXPECT_EQ(rule.ai_lower_land + rule.ai_same_land + rule.ai_higher_land, 100);
        EXPECT_LE(rule.ai_level_min, rule.ai_level_max);
        // The highest level may equal the number of rows: with 10 rows, 10 passes and 11 fails.
        EXPECT_LE(rule.ai_level_max, Rows<ai_level>().size());
    }
    for (const ai_level& level : Rows<ai_level>()) EXPECT_LE(level.reaction_delay_min, level.reaction_delay_max);
    for (const level_troop& level : Rows<level_troop>()) {
        EXPECT_LE(level.common_min, level.common_max);
        EXPECT_LE(level.rare_min, level.rare_max);
        EXPECT_LE(level.epic_min, level.epic_max);
        EXPECT_LE(level.immortal_min, level.immortal_max);
    }
}

TEST(AITables, EveryDeployRuleIsForACardAndStandsOnce) {
    std::set<std::array<Text, 4>> rules;
    for (const ai_deploy& row : Rows<ai_deploy>()) {
        EXPECT_TRUE(IsCard(row.unit)) << row.unit;
        // These four words together are the key of a rule. Two rows may share three of them, but
        // the second row with all four is refused by the set.
        EXPECT_TRUE(rules.insert({row.unit, row.phase, row.position, row.place}).second) << "row " << row.id;
    }
    // Words that match nothing have a meaning of their own.
    EXPECT_EQ(DesignHelper::GetAIDeployDesignDataFromDesign(64).DeployPlace, AI_DEPLOY_PLACE::GROUP_OF_MELEE);
    EXPECT_EQ(DesignHelper::GetDesignAIPositionTarget({SOLDIER_RACE::Titan, SOLDIER_CLASS::NoneClass}).size(), 7u);
}

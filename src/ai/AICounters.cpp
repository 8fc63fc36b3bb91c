/*
 * Answers from the design tables which cards counter a given card and what a unit is good for.
 * Tables that are asked by class are first turned into arrays indexed by SOLDIER_CLASS,
 * CounterRows and UnitTypes, which the getters reach through FromTables; the others are searched
 * row by row in each call. The choice by land combines two sources: the counter rows of the
 * player's card, and a ChoiceRule that says in which order their columns are tried.
 */
#include "ai/AICounters.h"

#include <algorithm>
#include <utility>

#include "ai/AITables.h"
#include "design/UnitNames.h"

using namespace design;
using DesignHelper::ConvertDesignNameToClassName;

namespace {

constexpr size_t CLASSES = EnumNames<SOLDIER_CLASS>::members.size();
constexpr size_t LANDS = 4;  // the last table serves all lands from there on

// The names in the tables, read once.
struct CounterRows {
    std::array<std::array<std::vector<DesignHelper::CounterRow>, CLASSES>, LANDS> ofLand;
    // The race that goes with each class in the tables. A lookup with the same class but another
    // race must find nothing.
    std::array<SOLDIER_RACE, CLASSES> raceOf{};

    CounterRows() {
        Read<land_0_ai>(0);
        Read<land_1_ai>(1);
        Read<land_2_ai>(2);
        Read<land_3_ai>(3);
    }
    template <class Row>
    void Read(size_t land) {
        for (const Row& row : Rows<Row>()) {
            const CharacterSoldierKind user = ConvertDesignNameToClassName(row.User_card);
            // A name that gives no card is skipped before its class is used as an index.
            if (!IsCard(user)) continue;
            raceOf[size_t(user.SoldierClass)] = user.SoldierRace;
            // Rows keep the order of the table, and that order decides which answer is found
            // first.
            ofLand[land][size_t(user.SoldierClass)].push_back(
                {Answer(row.best_choice), Answer(row.choice_2), Answer(row.choice_3)});
        }
    }
    static std::optional<CharacterSoldierKind> Answer(design::Text name) {
        // "none" becomes an empty column. Other names are converted without a check, so whoever
        // uses an answer has to ask IsCard.
        if (name == "none") return std::nullopt;
        return ConvertDesignNameToClassName(name);
    }
};

struct UnitTypes {
    std::array<DesignHelper::BattleTypes, CLASSES> ofClass;

    UnitTypes() {
        std::array<bool, CLASSES> hasRow{};
        for (const Type& row : Rows<Type>()) {
            const auto unit = size_t(ConvertDesignNameToClassName(row.hero).SoldierClass);
            // Only the first row of a class counts; exchange marks the class as seen and tells
            // whether it already was.
            if (std::exchange(hasRow[unit], true)) continue;
            for (const design::Text word : {row.Type_1, row.Type_2, row.Type_3}) {
                const AI_SOLDIER_BATTLE_TYPE type = DesignHelper::ConvertAISoldierBattleTypeFromDesign(word);
                if (type != AI_SOLDIER_BATTLE_TYPE::NONE) ofClass[unit].push_back(type);
            }
        }
    }
};

}  // namespace

// Removes one card at most, so a second copy stays, and the others keep their order. Without a
// match nothing changes.
void TakeOut(Cards& cards, const CharacterSoldierKind& kind) {
    const auto found =
        std::ranges::find_if(cards, [&](const CharacterSoldierKind& card) { return card.IsSameCard(kind); });
    if (found != cards.end()) cards.erase(found);
}

DesignHelper::ChoiceRule DesignHelper::GetDesignAIChoiceRule(int winCount) {
    const Table<ai_choice_rule>& rules = Rows<ai_choice_rule>();
    // Searches from the end for the last row whose threshold has been reached, so the thresholds
    // must ascend. With 0, 3 and 6, a count of 4 passes over 6 and takes 3. A count below them all
    // still gets row 0; an empty table gives the default rule.
    for (int i = rules.size() - 1; i >= 0; --i) {
        const ai_choice_rule& rule = rules[i];
        if (rule.min_sequent_lost_battle <= winCount || i == 0)
            return {{rule.best_choice, rule.choice_2, rule.choice_3},
                    rule.ai_lower_land,
                    rule.ai_same_land,
                    rule.ai_higher_land};
    }
    return {};
}

const std::vector<DesignHelper::CounterRow>& DesignHelper::GetDesignAICounterRows(const CharacterSoldierKind& userKind,
                                                                                  MINI_MAP land) {
    // Static, because the function returns a reference that has to outlive the call.
    static const std::vector<CounterRow> NONE;
    const auto unit = size_t(userKind.SoldierClass);
    if (!IsCard(userKind) || unit >= CLASSES || land < MINI_MAP::HOLLY || land > MINI_MAP::SPACETOWN) return NONE;
    const CounterRows& rows = FromTables<CounterRows>();
    // Lands beyond the last table share it: a land numbered 5 reads min(5, 3) = 3.
    return rows.raceOf[unit] == userKind.SoldierRace ? rows.ofLand[std::min(size_t(land), LANDS - 1)][unit] : NONE;
}

std::optional<CharacterSoldierKind> DesignHelper::GetDesignAICounterSoldiersFollowLand(
    const CharacterSoldierKind& userKind, MINI_MAP land, int winCount) {
    const std::vector<CounterRow>& rows = GetDesignAICounterRows(userKind, land);
    if (rows.empty()) return std::nullopt;
    const ChoiceRule rule = GetDesignAIChoiceRule(winCount);
    // The first row is tried in all its columns before the second row gets its turn. With the
    // order 2, 0, 1 and a row that has only its first column filled, column 2 is passed over and
    // column 0 answers.
    for (const CounterRow& row : rows)
        for (const int column : rule.order)
            if (column >= 0 && column < 3 && row[size_t(column)] && IsCard(*row[size_t(column)]))
                return row[size_t(column)];
    return std::nullopt;
}

// ---- by unit ----

const DesignHelper::BattleTypes& DesignHelper::GetDesignAISoldierBattleType(SOLDIER_CLASS soldierClass) {
    static const BattleTypes NONE;
    const UnitTypes& types = FromTables<UnitTypes>();
    return soldierClass == SOLDIER_CLASS::NoneClass || size_t(soldierClass) >= CLASSES
               ? NONE
               : types.ofClass[size_t(soldierClass)];
}

// The words must match exactly, capitals and spaces included. UnitTypes relies on NONE for
// anything else, to leave out unused columns.
AI_SOLDIER_BATTLE_TYPE DesignHelper::ConvertAISoldierBattleTypeFromDesign(std::string_view attackTypeName) {
    if (attackTypeName == "Attack") return AI_SOLDIER_BATTLE_TYPE::ATTACK;
    if (attackTypeName == "High Attack") return AI_SOLDIER_BATTLE_TYPE::HIGH_ATTACK;
    if (attackTypeName == "Defend") return AI_SOLDIER_BATTLE_TYPE::DEFEND;
    if (attackTypeName == "High Defend") return AI_SOLDIER_BATTLE_TYPE::HIGH_DEFEND;
    if (attackTypeName == "Support") return AI_SOLDIER_BATTLE_TYPE::SUPPORT;
    return AI_SOLDIER_BATTLE_TYPE::NONE;
}

Cards DesignHelper::GetDesignAITypeCharacterKinds(std::string_view typeTextDesign) {
    Cards cards;
    // Looks at all rows, unlike UnitTypes, so a hero with two matching rows is listed twice.
    for (const Type& row : Rows<Type>()) {
        if (row.Type_1 != typeTextDesign && row.Type_2 != typeTextDesign && row.Type_3 != typeTextDesign) continue;
        const CharacterSoldierKind card = ConvertDesignNameToClassName(row.hero);
        if (card.SoldierRace != SOLDIER_RACE::NoneRace) cards.push_back(card);
    }
    return cards;
}

Cards DesignHelper::GetDesignAICounterSoldier(const CharacterSoldierKind& kind) {
    // The first row for this card decides, and later ones are not looked at. No row gives an empty
    // list.
    for (const ai_counter& row : Rows<ai_counter>()) {
        if (!ConvertDesignNameToClassName(row.Unit).IsSameCard(kind)) continue;
        Cards cards;
        // "0" marks an unused place. The rest keep their order from Top1 to Top5.
        for (const design::Text name : {row.Top1, row.Top2, row.Top3, row.Top4, row.Top5})
            if (name != "0") cards.push_back(ConvertDesignNameToClassName(name));
        return cards;
    }
    return {};
}

DesignHelper::AttackShare DesignHelper::GetDesignAIAttackShare(bool hasMoreStamina, bool hasMoreHealth) {
    // The table needs four rows in this order: more of both is 0, only more stamina 1, only more
    // health 2, neither 0 + 2 + 1 = 3.
    const atk_def_percent& row = Rows<atk_def_percent>()[(hasMoreStamina ? 0 : 2) + (hasMoreHealth ? 0 : 1)];
    return {float(row.atk), float(row.def), float(row.atk_upgrade), float(row.def_upgrade)};
}

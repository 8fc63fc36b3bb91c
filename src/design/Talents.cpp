/*
 * Turns the rows of the talent tables into the two branches a card offers at levels 2 and 3, and
 * adds chosen talents to a unit's record. GetDesignSoldierTalent picks the table by race and gets
 * back spans into a tree that Trees has grouped. ApplyAllTalent reads the choices from the
 * SoldierKind inside the record's TalentDesign and passes each talent to ApplyTalent. Trees leaves
 * that SoldierKind at its default, so the choices must be filled in before ApplyAllTalent can
 * apply them.
 */
#include "design/Talents.h"

#include <algorithm>
#include <vector>

#include "design/CardTables.h"
#include "design/RowOfUnit.h"

namespace {

// The trees of one table, by the row at which they begin.
template <class Row>
class Trees {
public:
    // Builds a tree at each row, so that a position from PositionOf is directly an index. A tree
    // gathers up to four rows: in a table of 8 rows the tree at 4 takes rows 4 to 7, the one at 6
    // only rows 6 and 7. The rows of one unit must therefore be adjacent.
    Trees() : trees_(static_cast<size_t>(design::Rows<Row>().size())) {
        const auto& rows = design::Rows<Row>();
        for (int first = 0; first < rows.size(); ++first)
            for (int i = first; i < std::min(first + 4, rows.size()); ++i)
                trees_[static_cast<size_t>(first)].Add(rows[i]);
    }

    // The spans in the result own nothing. They point into trees_, so they are valid only as long
    // as that Trees object lives.
    static std::optional<SimpleSoldierTalentDesign> Of(SOLDIER_CLASS unit) {
        const int first = design::PositionOf<Row>(unit);
        if (first < 0) return std::nullopt;
        const Tree& tree = design::FromTables<Trees>().trees_[static_cast<size_t>(first)];
        return SimpleSoldierTalentDesign{
            {}, {{{tree.level2[0]}, {tree.level2[1]}}}, {{{tree.level3[0]}, {tree.level3[1]}}}};
    }

private:
    struct Tree {
        std::vector<SimpleTalentDesign> level2[2], level3[2];

        void Add(const Row& row) {
            if (row.talent != 2 && row.talent != 3) return;
            // Side 0 is the left branch, at index 0; any other side is the right one, at index 1.
            std::vector<SimpleTalentDesign>& branch = (row.talent == 2 ? level2 : level3)[row.side != 0];
            const auto add = [&](SIMPLE_TALENT_ID kind, auto cell) {
                // A zero cell makes no talent. A row with add_hit_point 40 and add_range 50 gives
                // two: HEALTH 40 and ADD_RANGE 50.
                if (cell != 0) branch.push_back({kind, static_cast<float>(cell)});
            };
            using enum SIMPLE_TALENT_ID;
            add(HEALTH, row.add_hit_point);
            add(DAMAGE, row.add_damage);
            add(REDUCE_ATK_SPEED, row.reduce_atk_speed);
            add(ADD_MOVE_SPEED, row.add_move_speed);
            add(ADD_RANGE, row.add_range);
            add(REDUCE_DEPLOY, row.reduce_deploy);
            add(REDUCE_STAMINA, row.reduce_stamina);
            add(ADD_COUNT, row.add_count);
            add(ADD_SUMMON, row.add_summon);
            add(ADD_AREA_DAMAGE, row.add_area_damage);
        }
    };
    std::vector<Tree> trees_;
};

template <class Row>
std::optional<TalentPrices> PricesOf(SOLDIER_CLASS unit) {
    // Prices come from the single row at the unit's position, where a tree spans four.
    const int position = design::PositionOf<Row>(unit);
    if (position < 0) return std::nullopt;
    const Row& row = design::Rows<Row>()[position];
    return TalentPrices{row.talent_lv_2, row.talent_lv_3, row.reset_price};
}

}  // namespace

namespace DesignHelper {

std::optional<SimpleSoldierTalentDesign> GetDesignSoldierTalent(const CharacterSoldierKind& kind) {
    switch (kind.SoldierRace) {
        case SOLDIER_RACE::Human: return Trees<design::human_talent>::Of(kind.SoldierClass);
        case SOLDIER_RACE::Elf: return Trees<design::elf_talent>::Of(kind.SoldierClass);
        case SOLDIER_RACE::Orc: return Trees<design::orc_talent>::Of(kind.SoldierClass);
        case SOLDIER_RACE::Undead: return Trees<design::undead_talent>::Of(kind.SoldierClass);
        case SOLDIER_RACE::Tower: return Trees<design::tower_talent>::Of(kind.SoldierClass);
        default: return std::nullopt;
    }
}

void ApplyAllTalent(Ser_Soldier& soldierData) {
    if (soldierData.TalentDesign == nullptr) return;
    const SimpleSoldierTalentDesign& tree = *soldierData.TalentDesign;
    // A choice of 0 or less applies nothing, 1 takes the left branch and a higher number the right
    // one.
    const auto apply = [&](int chosen, const auto& branches) {
        if (chosen <= 0) return;
        for (const SimpleTalentDesign& talent : branches[chosen == 1 ? 0 : 1].Talents) ApplyTalent(soldierData, talent);
    };
    // Entry 1 holds the choice for level 2 and entry 2 the one for level 3; entry 0 is not read
    // here.
    apply(tree.SoldierKind.TalentBranchSelectedIndices[1], tree.TalentBranchesAtLevel_2);
    apply(tree.SoldierKind.TalentBranchSelectedIndices[2], tree.TalentBranchesAtLevel_3);
}

// Adds to what the record already holds, so a second call with the same talent counts it twice.
void ApplyTalent(Ser_Soldier& soldierData, const SimpleTalentDesign& talentDesign) {
    const float value = talentDesign.Value;
    // For the integer fields the fraction is cut off: 2.9 counts as 2.
    const int whole = static_cast<int>(value);
    switch (talentDesign.TalentKind) {
        case SIMPLE_TALENT_ID::REDUCE_ATK_SPEED: soldierData.Attack_Speed -= value; break;
        // Speed and range take a hundredth of the value: 50 adds 0.5.
        case SIMPLE_TALENT_ID::ADD_MOVE_SPEED: soldierData.Speed += value / 100; break;
        case SIMPLE_TALENT_ID::ADD_RANGE: soldierData.Range += value / 100; break;
        case SIMPLE_TALENT_ID::REDUCE_DEPLOY: soldierData.Deploy_Time -= value; break;
        case SIMPLE_TALENT_ID::REDUCE_STAMINA: soldierData.Cost -= whole; break;
        case SIMPLE_TALENT_ID::ADD_COUNT: soldierData.Size += whole; break;
        case SIMPLE_TALENT_ID::ADD_SUMMON: soldierData.SubSize += whole; break;
        case SIMPLE_TALENT_ID::ADD_AREA_DAMAGE: soldierData.Area_Damage += whole; break;
        case SIMPLE_TALENT_ID::HEALTH: soldierData.Hp += whole; break;
        case SIMPLE_TALENT_ID::DAMAGE:
            soldierData.MinDamage += whole;
            soldierData.MaxDamage += whole;
            break;
    }
}

std::optional<TalentPrices> GetDesignSoldierTalentUnlockPrice(const CharacterSoldierKind& kind) {
    switch (kind.SoldierRace) {
        case SOLDIER_RACE::Human: return PricesOf<design::human_price>(kind.SoldierClass);
        case SOLDIER_RACE::Elf: return PricesOf<design::elf_price>(kind.SoldierClass);
        case SOLDIER_RACE::Orc: return PricesOf<design::orc_price>(kind.SoldierClass);
        case SOLDIER_RACE::Undead: return PricesOf<design::undead_price>(kind.SoldierClass);
        // Spells have prices here, though GetDesignSoldierTalent gives them no tree.
        case SOLDIER_RACE::Spell: return PricesOf<design::spell_price>(kind.SoldierClass);
        case SOLDIER_RACE::Tower: return PricesOf<design::tower_price>(kind.SoldierClass);
        default: return std::nullopt;
    }
}

}  // namespace DesignHelper

/*
 * Makes the record of one unit from the design tables. Build picks the builder by race;
 * GetDesignSoldierData then sets the state, stores the card's upgrades, turns distances into world
 * units and applies the talents, in that order. Minions can also be made directly, with the
 * talents of a parent's record or with the branches selected for the card that summons them; these
 * shortcuts do not call ConvertProperties.
 */
#include "design/SoldierData.h"

#include <algorithm>
#include <cmath>

#include "design/CardUpgrades.h"
#include "design/Talents.h"
#include "design/UnitBuilders.h"
#include "design/UnitNames.h"
#include "design/UnitTables.h"

namespace DesignHelper {
namespace {

// Summoned units fight with the talents of the card that summons them, which may bring more of them.
void TakeTalents(Ser_Soldier& minion, std::shared_ptr<const SimpleSoldierTalentDesign> parentTalents) {
    // The tree is shared with the parent, not copied, and must be in place before ApplyAllTalent,
    // which is handed nothing but the unit.
    minion.TalentDesign = std::move(parentTalents);
    ApplyAllTalent(minion);
    // A minion of Size 3 whose SubSize is 1 after the talents comes as 4. SubSize keeps its value,
    // so a second pass would add it again.
    if (minion.SubSize >= 1) minion.Size += minion.SubSize;
}

std::shared_ptr<const SimpleSoldierTalentDesign> TalentsOf(const CharacterSoldierKind& card) {
    std::optional<SimpleSoldierTalentDesign> tree = GetDesignSoldierTalent(card);
    if (!tree) return nullptr;
    // The tree is given its card before it becomes const; afterwards several units may share it.
    tree->SoldierKind = card;
    return std::make_shared<const SimpleSoldierTalentDesign>(*tree);
}

Ser_Soldier Build(const CharacterSoldierKind& card, int level) {
    switch (card.SoldierRace) {
        case SOLDIER_RACE::Human:
        case SOLDIER_RACE::Elf:
        case SOLDIER_RACE::Orc:
        case SOLDIER_RACE::Undead: {
            Ser_Soldier unit = design::BuildUnit(card.SoldierRace, card.SoldierClass, level);
            // The card names the minion, but the tree is that of its summoner: TreantMinion looks
            // it up as Treant, with the branches of the card. BombShipMinion is not in this test
            // and leaves Build without talents.
            if (unit.JobClass == SOLDIER_CLASS::TreantMinion || unit.JobClass == SOLDIER_CLASS::NecromancerMinion) {
                CharacterSoldierKind summoner = card;
                summoner.SoldierClass = GetCardOfUnit(card.SoldierClass);
                TakeTalents(unit, TalentsOf(summoner));
            }
            return unit;
        }
        case SOLDIER_RACE::Titan: return design::GetDesignSoldierRaceTitan(card.SoldierClass, level);
        default: return design::BuildSpellOrTower(card.SoldierRace, card.SoldierClass, level);
    }
}

Ser_Soldier BuildAsSaved(SOLDIER_RACE race, SOLDIER_CLASS minion, int level) {
    return Build({race, minion, {}, GetTalentSelectedBranchIndices(race, GetCardOfUnit(minion))}, level);
}

float WholePixels(float pixels) {
    // The fraction goes before the division: 257.9 gives 257 and then 2.57.
    return static_cast<float>(static_cast<int>(std::floor(pixels))) / 100;
}

}  // namespace

Ser_Soldier GetDesignSoldierData(SOLDIER_RACE race, SOLDIER_CLASS soldierClass, int level, int cardUpgradeLevel,
                                 int talentBranchLevel1, int talentBranchLevel2, int talentBranchLevel3, bool useTalent,
                                 int kingdomPlayerLevel) {
    // Without useTalent the three branch arguments are ignored. The selected branches are asked
    // for under the summoner's class, so a minion's are found too.
    const TalentBranchIndices talents =
        useTalent ? TalentBranchIndices{talentBranchLevel1, talentBranchLevel2, talentBranchLevel3}
                  : GetTalentSelectedBranchIndices(race, GetCardOfUnit(soldierClass));
    return GetDesignSoldierData({race, soldierClass, {}, talents, 0, cardUpgradeLevel}, level, kingdomPlayerLevel);
}

Ser_Soldier GetDesignSoldierData(const CharacterSoldierKind& card, int level, int kingdomPlayerLevel) {
    // Levels outside 1 to 10 are pulled to the nearer end: 0 becomes 1 and 12 becomes 10. The
    // minion functions below pass their level on as it is.
    Ser_Soldier unit = Build(card, std::clamp(level, 1, 10));
    unit.State = SOLDIER_STATE::STAND;
    unit.CardUpgradeData = GetDesignSoldierCardUpgradeDataAtLevel(card, card.CardUpgradeLevel, kingdomPlayerLevel);
    // Must run just once: a Range of 250 becomes 2.5, and a second pass would floor that to 2 and
    // leave 0.02. It comes before ApplyAllTalent, which therefore meets distances in world units.
    ConvertProperties(unit);
    unit.TalentDesign = TalentsOf(card);
    ApplyAllTalent(unit);
    return unit;
}

SOLDIER_CLASS GetCardOfUnit(SOLDIER_CLASS soldierClass) {
    switch (soldierClass) {
        case SOLDIER_CLASS::TreantMinion: return SOLDIER_CLASS::Treant;
        case SOLDIER_CLASS::NecromancerMinion: return SOLDIER_CLASS::Necromancer;
        case SOLDIER_CLASS::BombShipMinion: return SOLDIER_CLASS::BombShip;
        default: return soldierClass;
    }
}

Ser_Soldier GetDesignSoldierClassTreantMinion(int level, const Ser_Soldier& parentData) {
    Ser_Soldier minion = design::BuildUnit(SOLDIER_RACE::Elf, SOLDIER_CLASS::TreantMinion, level);
    TakeTalents(minion, parentData.TalentDesign);
    return minion;
}

Ser_Soldier GetDesignSoldierClassNecromancerMinion(int level, const Ser_Soldier& parentData) {
    Ser_Soldier minion = design::BuildUnit(SOLDIER_RACE::Undead, SOLDIER_CLASS::NecromancerMinion, level);
    TakeTalents(minion, parentData.TalentDesign);
    return minion;
}

Ser_Soldier GetDesignSoldierClassTreantMinion(int level) {
    return BuildAsSaved(SOLDIER_RACE::Elf, SOLDIER_CLASS::TreantMinion, level);
}
Ser_Soldier GetDesignSoldierClassNecromancerMinion(int level) {
    return BuildAsSaved(SOLDIER_RACE::Undead, SOLDIER_CLASS::NecromancerMinion, level);
}
Ser_Soldier GetDesignSoldierClassBombShipMinion(int level) {
    return design::BuildUnit(SOLDIER_RACE::Undead, SOLDIER_CLASS::BombShipMinion, level);
}
Ser_Soldier GetDesignSoldierClassShaman(int level) {
    return design::BuildUnit(SOLDIER_RACE::Orc, SOLDIER_CLASS::Shaman, level);
}

void ConvertProperties(Ser_Soldier& data) {
    for (float* distance : {&data.Range, &data.RangeFind, &data.RangeBack, &data.AoeDamageRange,
                            &data.Area_Attack_Radius, &data.Burning_Damage_Range, &data.Burning_Damage_Range_Width,
                            &data.Burning_Damage_Range_Height, &data.Stuning_Damage_Range})
        *distance = WholePixels(*distance);
    // These three keep their fractions: a Speed of 83.5 becomes 0.835.
    for (float* distance : {&data.Speed, &data.RangeBomb, &data.PhysicsBodySizeRadius}) *distance /= 100;
}

int GetDesignWingsRiderFalldownHP(int level) {
    // Levels count from 1 and rows from 0. Nothing clamps the level here or in the three lists
    // below, so callers must pass one that the table has.
    return design::Rows<design::Wings_Rider>()[level - 1].hit_point;
}

std::vector<SOLDIER_CLASS> GetDesignSoldiersNotAffectBanditStunEffect(int level) {
    return GetSoldierClassesFromList(design::Rows<design::Bandit>()[level - 1].stun_not_effect_on);
}
std::vector<SOLDIER_CLASS> GetDesignSoldiersNotAffectBeastStunEffect(int level) {
    return GetSoldierClassesFromList(design::Rows<design::Beast>()[level - 1].skill_not_effect_on);
}
std::vector<SOLDIER_CLASS> GetDesignSoldiersNotAffectPrismStunEffect(int level) {
    return GetSoldierClassesFromList(design::Rows<design::Prism>()[level - 1].stun_not_effect_on);
}

}  // namespace DesignHelper

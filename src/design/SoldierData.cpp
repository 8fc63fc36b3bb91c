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
    minion.TalentDesign = std::move(parentTalents);
    ApplyAllTalent(minion);
    if (minion.SubSize >= 1) minion.Size += minion.SubSize;
}

std::shared_ptr<const SimpleSoldierTalentDesign> TalentsOf(CharacterSoldierKind kind, const TalentBranchIndices& chosen) {
    std::optional<SimpleSoldierTalentDesign> tree = GetDesignSoldierTalent(kind);
    if (!tree) return nullptr;
    kind.TalentBranchSelectedIndices = chosen;
    tree->SoldierKind = kind;
    return std::make_shared<const SimpleSoldierTalentDesign>(*tree);
}

void TakeSavedTalents(Ser_Soldier& minion, SOLDIER_RACE race, SOLDIER_CLASS parent) {
    TakeTalents(minion, TalentsOf({race, parent}, GetSavedTalentChoice(race, parent)));
}

Ser_Soldier Build(SOLDIER_RACE race, SOLDIER_CLASS soldierClass, int level) {
    switch (race) {
        case SOLDIER_RACE::Human:
        case SOLDIER_RACE::Elf:
        case SOLDIER_RACE::Orc:
        case SOLDIER_RACE::Undead: {
            Ser_Soldier unit = design::BuildUnit(race, soldierClass, level);
            if (unit.JobClass == SOLDIER_CLASS::TreantMinion) TakeSavedTalents(unit, race, SOLDIER_CLASS::Treant);
            if (unit.JobClass == SOLDIER_CLASS::NecromancerMinion) TakeSavedTalents(unit, race, SOLDIER_CLASS::Necromancer);
            return unit;
        }
        case SOLDIER_RACE::Titan: return design::BuildTitan(soldierClass, level);
        default: return design::BuildSpellOrTower(race, soldierClass, level);
    }
}

float WholePixels(float pixels) { return static_cast<float>(static_cast<int>(std::floor(pixels))) / 100; }

// What every record gets once its builder is done. Distances are in world units from here on.
void Complete(Ser_Soldier& unit, const CharacterSoldierKind& kind, int cardUpgradeLevel, int kingdomPlayerLevel) {
    unit.State = SOLDIER_STATE::STAND;
    unit.CardUpgradeData = GetDesignSoldierCardUpgradeDataAtLevel(kind, cardUpgradeLevel, kingdomPlayerLevel);
    ConvertProperties(unit);
}

}  // namespace

Ser_Soldier GetDesignSoldierData(SOLDIER_RACE race, SOLDIER_CLASS soldierClass, int level, int cardUpgradeLevel,
                                 int talentBranchLevel1, int talentBranchLevel2, int talentBranchLevel3, bool useTalent,
                                 int kingdomPlayerLevel) {
    Ser_Soldier unit = Build(race, soldierClass, std::clamp(level, 1, 10));
    const CharacterSoldierKind kind{race, soldierClass};
    Complete(unit, kind, cardUpgradeLevel, kingdomPlayerLevel);

    const TalentBranchIndices given{talentBranchLevel1, talentBranchLevel2, talentBranchLevel3};
    unit.TalentDesign = TalentsOf(kind, useTalent ? given : GetSavedTalentChoice(race, soldierClass));
    ApplyAllTalent(unit);
    return unit;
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

Ser_Soldier GetDesignMinionData(SOLDIER_CLASS minionClass, int level, const Ser_Soldier& parentData) {
    Ser_Soldier minion;
    switch (minionClass) {
        case SOLDIER_CLASS::TreantMinion: minion = GetDesignSoldierClassTreantMinion(level, parentData); break;
        case SOLDIER_CLASS::NecromancerMinion: minion = GetDesignSoldierClassNecromancerMinion(level, parentData); break;
        default: minion = design::BuildUnit(SoldierRaceHelperClass::DetermindRace(minionClass), minionClass, level);
    }
    Complete(minion, {minion.Race, minionClass}, 1, -1);
    minion.TalentDesign = nullptr;  // a minion is no card of its own
    return minion;
}

void ConvertProperties(Ser_Soldier& data) {
    for (float* distance : {&data.Range, &data.RangeFind, &data.RangeBack, &data.AoeDamageRange, &data.Area_Attack_Radius,
                            &data.Burning_Damage_Range, &data.Burning_Damage_Range_Width,
                            &data.Burning_Damage_Range_Height, &data.Stuning_Damage_Range})
        *distance = WholePixels(*distance);
    for (float* distance : {&data.Speed, &data.RangeBomb, &data.PhysicsBodySizeRadius}) *distance /= 100;
}

int GetDesignWingsRiderFalldownHP(int level) { return design::Rows<design::Wings_Rider>()[level - 1].hit_point; }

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

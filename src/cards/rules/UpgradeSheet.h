// What an upgrade has done to a card: the values before it, what it added, and the count from the old to the new.
#pragma once

#include "cards/rules/StatTexts.h"

class UpgradeSheet : public StatSheet {
public:
    UpgradeSheet() = default;
    UpgradeSheet(const CharacterSoldierKind& card, Ser_Soldier before, Ser_Soldier after);
    static UpgradeSheet Of(const CharacterSoldierKind& upgradedCard);

    void UpdateGUIInfoValue(float percent);  // 1: the old values, 0: the new ones

    Ser_Soldier designData, designData_lvCustom;  // before and after

private:
    void FillUnitRows();
    void FillDamage();
    void FillSpellRows();
    void CountDamage(float left);
    int SpecialPercent() const { return designData.SpecialDamge + designData.CardUpgradeData.AddSpecialDamge; }
    float SpellDamage() const { return float(designData.MinDamage + designData.CardUpgradeData.AddDamage); }

    CharacterSoldierKind card_;
    // What was added, as it is shown.
    int AddHitPoint_ = 0, AddDamage_ = 0, AddMoveSpeed_ = 0, AddRange_ = 0, AddAreaDamage_ = 0;
    float ReduceAtkSpeed_ = 0, ReduceDeployTime_ = 0, AddSpecialDamage_ = 0, AddRangeback_ = 0;
};

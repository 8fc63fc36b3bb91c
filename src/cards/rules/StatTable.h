// What the detail dialog tells of a card: its values, and beside them what the next upgrade would add.
#pragma once

#include "cards/rules/StatTexts.h"

// The unit at the kingdom's levels 1 to 3.
using UnitLevels = std::array<Ser_Soldier, 3>;
UnitLevels LevelsOf(const CharacterSoldierKind& card);

class StatTable : public StatSheet {
public:
    explicit StatTable(const CharacterSoldierKind& card = {});

    // The bonus column, for a card that has the pieces for its next level. Comes before the values.
    void UpdateAddValueCard(const Ser_Soldier& designData, const Ser_Soldier& designData_lvCustom);
    void HideBonuses();

    void FillAll(const UnitLevels& levels);
    void Refill(const UnitLevels& levels);  // after a talent or an upgrade: what only spells have stays

    bool isSummoner = false;

private:
    void FillUnitRows(const UnitLevels& levels);
    void FillDamage(const Ser_Soldier& unit);
    void FillSpecialDamage(const UnitLevels& levels);
    void FillDamageBonus(const Ser_Soldier& unit, CharacterCardUpgradeData next);
    void SetPanelActiveForCards(SOLDIER_RACE race);

    CharacterSoldierKind card_;
};

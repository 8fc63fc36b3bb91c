/*
 * Turns the records of one unit at three kingdom levels into rows of text with flags for what is
 * shown. The values come mostly from the first record, while the other two tell whether a value
 * grows with the kingdom. The bonus column compares two records of the same unit, before and after
 * an upgrade. It has to be filled first, because FillSpecialDamage reads the bonus flag of the
 * area row.
 */
#include "cards/rules/StatTable.h"

#include "engine/core/Text.h"
#include "foundation/VellUtil.h"

using namespace StatTexts;
using enum Stat;

namespace {

// Of a field or of a text made from the record.
template <class Read>
bool IsUniform(const UnitLevels& levels, Read read) {
    // std::invoke lets the same template take a pointer to a field, a function or a lambda.
    const auto first = std::invoke(read, levels[0]);
    return first == std::invoke(read, levels[1]) && first == std::invoke(read, levels[2]);
}

// A value that grows with the kingdom is marked as its first level's; any other is lit once upgrades have changed it.
std::string Styled(const std::string& value, bool isUniform, bool isUpgraded) {
    // Growth with the kingdom wins over an upgrade when both hold.
    if (!isUniform) return GetRichTextFormatStates(value);
    return isUpgraded ? White(value) : value;
}

// In full once upgrades have changed it, so that the last digits are seen to move.
std::string Amount(int value, bool isUpgraded) {
    return VellUtil::ConvertMoney(value, ',', !isUpgraded);
}

}  // namespace

// Index 0 is kingdom level 1, so an index is one less than its level.
UnitLevels LevelsOf(const CharacterSoldierKind& card) {
    return {RecordOf(card, 1), RecordOf(card, 2), RecordOf(card, 3)};
}

// The fill methods here never set these two flags, so they are set once for every card.
StatTable::StatTable(const CharacterSoldierKind& card) : card_(card) {
    (*this)[Range].isShown = (*this)[SummonNumber].isShown = true;
}

// ---- values ----

void StatTable::FillAll(const UnitLevels& levels) {
    StatTable& table = *this;
    const Ser_Soldier& unit = levels[0];
    FillUnitRows(levels);
    if (IsBomber(unit.JobClass)) table[SingleDamage].isShown = false;
    // Replaces the single number that FillUnitRows has just written, so it must come after that
    // call.
    if (!IsUniform(levels, GetSummmonNumberInt))
        table[SummonNumber].value =
            GetRichTextFormatStates(GetSummmonNumber(unit), GetSummmonNumber(levels[1]), GetSummmonNumber(levels[2]));
    FillSpecialDamage(levels);

    // The new distance already contains the bonus: 1.5 with 0.5 added is told as 20, since
    // getRangeBack multiplies by ten.
    const float addRangeBack = unit.CardUpgradeData.AddRangeBack;
    table[Rangback].isShown = PushesBack(unit);
    table[Rangback].isBonusShown = addRangeBack > 0;
    table[Rangback].value = addRangeBack > 0 ? GetRichTextFormatStates(getRangeBack(unit.RangeBack + addRangeBack))
                                             : getRangeBack(unit.RangeBack);
    table[Target].value = White(GetTargetTypeInfo(unit));
    // Comes last, as it switches the push-back row off again for whatever is not a spell.
    SetPanelActiveForCards(card_.SoldierRace);
}

void StatTable::Refill(const UnitLevels& levels) {
    FillUnitRows(levels);
    SetPanelActiveForCards(card_.SoldierRace);
}

void StatTable::FillUnitRows(const UnitLevels& levels) {
    StatTable& table = *this;
    const Ser_Soldier& unit = levels[0];
    const CharacterCardUpgradeData& up = unit.CardUpgradeData;

    // Upgrades count from 1 on, and a negative sum is held at 0 so that it cannot lower the value.
    const bool isTougher = up.AddHitPoint >= 1;
    const int hitPoints = unit.Hp + std::max(0, up.AddHitPoint);
    table[HitPoints].value = unit.JobClass == SOLDIER_CLASS::WingsRider
                                 ? GetRichTextFormatStates(Amount(hitPoints, true))
                                 : Styled(Amount(hitPoints, isTougher), IsUniform(levels, &Ser_Soldier::Hp), isTougher);

    FillDamage(unit);

    // AddRange counts tenths of a shown unit, so 25 adds 2.5. Without it GetRangeinfo is used,
    // which can answer with the word for melee instead of a number.
    const bool reachesFarther = up.AddRange >= 1;
    table[Range].value =
        Styled(reachesFarther ? Text::Of(GetRangeinfoNumber(unit) + float(up.AddRange) / 10) : GetRangeinfo(unit),
               IsUniform(levels, &Ser_Soldier::Range), reachesFarther);

    // SecondsPerAttack gets the upgrades inside the unit, so no reduction is taken off here. The
    // deploy time below has to subtract its own.
    const bool isQuicker = up.ReduceAtkSpeed > 0, isPaceUniform = IsUniform(levels, &Ser_Soldier::Attack_Speed);
    const float pace = ShownSeconds(SecondsPerAttack(unit));
    table[AtkSpeed].value =
        Styled(isPaceUniform && isQuicker ? Text::Of(pace) : InSeconds(pace), isPaceUniform, isQuicker);

    isSummoner = GetSummmonNumberInt(unit) != 0;
    table[SummonNumber].value = Styled(GetSummmonNumber(unit), IsUniform(levels, GetSummmonNumberInt), false);
    minionName = GetSummmonNameTxt(unit);

    table[DeployTime].value = Styled(InSeconds(unit.Deploy_Time - std::max(0.0f, up.ReduceDeployTime)),
                                     IsUniform(levels, &Ser_Soldier::Deploy_Time), up.ReduceDeployTime > 0);
    table[Count].value = Styled("x " + std::to_string(unit.Size), IsUniform(levels, &Ser_Soldier::Size), false);

    const bool isFaster = up.AddMoveSpeed >= 1;
    // Compares the words and not the speeds: two levels with different speeds are still uniform if
    // both read as the same word. The lambda picks one of the overloads of GetSpeedInfo, which the
    // bare name could not do.
    const bool isSpeedUniform = IsUniform(levels, [](const Ser_Soldier& level) { return GetSpeedInfo(level); });
    table[MoveSpeed].value =
        Styled(GetSpeedInfoCustomAdd(unit, isFaster && !isSpeedUniform ? float(up.AddMoveSpeed) : 0), isSpeedUniform,
               isFaster);
}

// One of the two rows at most.
void StatTable::FillDamage(const Ser_Soldier& unit) {
    // The area row wins if the unit has only area damage or is a Balloon. A split of 0 and 40
    // shows area 40; a split of 30 and 20 shows the single row alone.
    const CharacterCardUpgradeData& up = unit.CardUpgradeData;
    const auto [single, area] = CheckRangeOrSingleDam(unit);
    const bool isBomber = IsBomber(unit.JobClass);
    const auto textOf = [](bool exists, int damage) {
        return exists ? GetRichTextFormatStates(std::to_string(damage)) : "0";
    };

    // Upgrades of area damage come first. Without them a Balloon with 50 damage and AddDamage 10
    // shows 60, and a BombBat likewise adds its plain bonus, because their area damage is their
    // plain damage.
    int areaDamage = area;
    if (up.AddAreaDamage >= 1)
        areaDamage += up.AddAreaDamage;
    else if (isBomber)
        areaDamage = single + up.AddDamage;
    else if (unit.JobClass == SOLDIER_CLASS::BombBat)
        areaDamage += up.AddDamage;

    StatRow &singleRow = (*this)[SingleDamage], &areaRow = (*this)[AreaDamage];
    areaRow.isShown = area >= 1 && (single < 1 || isBomber);
    areaRow.value = textOf(areaRow.isShown, areaDamage);
    singleRow.isShown = single >= 1 && !areaRow.isShown;
    singleRow.value = textOf(single >= 1, single + std::max(0, up.AddDamage));
}

// A spell's share of damage to buildings, or the Death's chance to kill.
void StatTable::FillSpecialDamage(const UnitLevels& levels) {
    // Cards with neither a kill chance nor building damage leave both rows as they are.
    const bool isKiller = shouldShowInstantKill(card_);
    if (!isKiller && !shouldShowBuildingDamage(card_)) return;
    const Ser_Soldier& unit = levels[0];
    const CharacterCardUpgradeData& up = unit.CardUpgradeData;
    const bool isUniform = IsUniform(levels, &Ser_Soldier::SpecialDamge), isUpgraded = up.AddSpecialDamge >= 1;
    // A chance is a plain sum, so 10 with 2 added reads "12%". Building damage has its upgrades
    // worked in by GetBuildingDamage.
    const int value = isKiller ? unit.SpecialDamge + up.AddSpecialDamge : GetBuildingDamage(unit);

    StatRow& row = (*this)[isKiller ? InstantKill : BuildingDamage];
    row.isShown = unit.SpecialDamge >= 1 && unit.Race == SOLDIER_RACE::Spell;
    row.value = Styled(Amount(value, isUpgraded), isUniform, isUpgraded) + (isKiller ? "%" : "");
    // Building damage is a share of the spell's damage, so a bonus on the area row moves this one
    // too, even if the percentage stays the same.
    row.isBonusShown = isUpgraded || (isUniform && (*this)[AreaDamage].isBonusShown);
}

void StatTable::SetPanelActiveForCards(SOLDIER_RACE race) {
    const bool isSpell = race == SOLDIER_RACE::Spell;
    for (const Stat stat : {HitPoints, AtkSpeed, MoveSpeed, DeployTime, Count}) (*this)[stat].isShown = !isSpell;
    (*this)[Target].isShown = isSpell;
    // The flag is only ever cleared here; for a spell it stays as FillAll decided by PushesBack.
    if (!isSpell) (*this)[Rangback].isShown = false;
}

// ---- the bonus column ----

void StatTable::HideBonuses() {
    // Building damage, kill chance and push-back are left out, as their flags are set again while
    // the values are filled. The bonus texts remain and are merely no longer shown.
    for (const Stat stat :
         {Count, Range, AreaDamage, AtkSpeed, DeployTime, MoveSpeed, SingleDamage, SummonNumber, HitPoints})
        (*this)[stat].isBonusShown = false;
}

// A bonus is shown where upgrades add anything at all, even if this one adds nothing.
void StatTable::UpdateAddValueCard(const Ser_Soldier& designData, const Ser_Soldier& designData_lvCustom) {
    // Both records hold sums over all upgrades so far, so the gain is their difference: hit points
    // of 40 and then 55 show 15, and 40 twice shows 0.
    const CharacterCardUpgradeData &now = designData.CardUpgradeData, &next = designData_lvCustom.CardUpgradeData;
    const auto showMore = [&](Stat stat, int CharacterCardUpgradeData::*sum, int per = 1) {
        if (next.*sum >= 1) (*this)[stat].ShowBonus(Green(std::to_string((next.*sum - now.*sum) / per)));
    };
    const auto showLess = [&](Stat stat, float CharacterCardUpgradeData::*sum) {
        if (next.*sum > 0) (*this)[stat].ShowBonus(Green("-" + Text::Of(next.*sum - now.*sum)));
    };
    // The two lambdas only switch bonuses on, so old ones must be cleared first.
    HideBonuses();
    showMore(Range, &CharacterCardUpgradeData::AddRange, 10);
    showMore(HitPoints, &CharacterCardUpgradeData::AddHitPoint);
    showMore(MoveSpeed, &CharacterCardUpgradeData::AddMoveSpeed);
    showLess(AtkSpeed, &CharacterCardUpgradeData::ReduceAtkSpeed);
    showLess(DeployTime, &CharacterCardUpgradeData::ReduceDeployTime);
    FillDamageBonus(designData, next);
    isSummoner = GetSummmonNumberInt(designData) != 0;
}

// Takes `next` by value and copies `now`, because both are altered below for a Balloon and the
// caller's records must stay intact.
void StatTable::FillDamageBonus(const Ser_Soldier& unit, CharacterCardUpgradeData next) {
    StatTable& table = *this;
    CharacterCardUpgradeData now = unit.CardUpgradeData;
    const auto [single, area] = CheckRangeOrSingleDam(unit);
    const bool hasSingle = single + now.AddDamage >= 1, hasArea = area >= 1;
    const bool isBat = unit.JobClass == SOLDIER_CLASS::BombBat, hitsHarder = next.AddDamage >= 1;
    const std::string moreDamage = Green(std::to_string(next.AddDamage - now.AddDamage));

    if (hasSingle && !isBat) {
        table[SingleDamage].ShowBonus(hitsHarder ? moreDamage : "");
        // A Balloon's plain damage is told in the area row, so its gain is carried over: AddDamage
        // of 10 and then 14 becomes an area bonus of 4.
        if (hitsHarder && IsBomber(unit.JobClass)) {
            now.AddAreaDamage = now.AddDamage;
            next.AddAreaDamage = next.AddDamage;
        }
    }
    if (!hasArea) return;

    // A BombBat was kept out of the single row above; its plain gain belongs to the area row, as
    // in FillDamage.
    if (isBat && hitsHarder) {
        table[AreaDamage].ShowBonus(moreDamage);
    } else if (next.AddAreaDamage >= 1) {
        const int more = next.AddAreaDamage - now.AddAreaDamage, percent = unit.SpecialDamge + now.AddSpecialDamge;
        table[AreaDamage].ShowBonus(Green(std::to_string(more)));
        if (shouldShowBuildingDamage(card_)) {
            // The same unit with the next upgrades put in, so that both results are rounded alike.
            // With 40 percent of 100 damage and 20 more to come, 48 less 40 shows 8.
            Ser_Soldier upgraded = unit;
            upgraded.CardUpgradeData = next;
            table[BuildingDamage].ShowBonus(
                Green(std::to_string(GetBuildingDamage(upgraded) - GetBuildingDamage(unit))));
        }
        if (shouldShowInstantKill(card_)) table[InstantKill].ShowBonus(Green(std::to_string(percent)) + "%");
    }
    // For a Balloon this moves the bonus to the area row, the one that FillDamage shows.
    if (hasSingle) {
        table[AreaDamage].isBonusShown = true;
        table[SingleDamage].isBonusShown = false;
    }
}

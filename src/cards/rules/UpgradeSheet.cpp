/*
 * Works out, for a card that has just been upgraded, the text of each stat before the upgrade and
 * the bonus beside it, and can then count the texts up to the new values. Of() makes the two
 * design records, and the constructor fills the rows from them: range first, then damage, then the
 * rows of a spell or of a unit. While filling, it also stores the size of each step in the fields
 * that end in "_". UpdateGUIInfoValue() reads those steps later, so a row whose step is zero is
 * not counted there.
 */
#include "cards/rules/UpgradeSheet.h"

#include "battle/sim/ServerSoldier.h"
#include "engine/core/Text.h"
#include "foundation/LocalizeService.h"

using namespace StatTexts;
using enum Stat;

namespace {

std::string Plain(std::string_view value) {
    return White(value) + Green("");
}
std::string Plain(int value) {
    return Plain(std::to_string(value));
}
std::string More(int amount) {
    return GetRichTextFormatStatesGreen(std::to_string(amount));
}
// For stats where the upgrade takes something off, such as seconds; the minus is put on here, so
// callers pass the amount as a positive number.
std::string Less(float amount) {
    return Green("-" + Text::Of(amount));
}

}  // namespace

// Expects the card with its new level already set. A card at level 5 gives the record of level 4
// as "before" and that of level 5 as "after".
UpgradeSheet UpgradeSheet::Of(const CharacterSoldierKind& upgradedCard) {
    // Lowered on a copy, because the sheet keeps the upgraded card itself in card_.
    CharacterSoldierKind before = upgradedCard;
    --before.CardUpgradeLevel;
    return {upgradedCard, RecordOf(before), RecordOf(upgradedCard)};
}

UpgradeSheet::UpgradeSheet(const CharacterSoldierKind& card, Ser_Soldier before, Ser_Soldier after)
    : designData(std::move(before)), designData_lvCustom(std::move(after)), card_(card) {
    // These refer to the members, not to the parameters, which have been moved from by now.
    const CharacterCardUpgradeData &was = designData.CardUpgradeData, &now = designData_lvCustom.CardUpgradeData;
    const bool isRanged = ServerSoldier::IsRangerType(designData.Race, designData.JobClass);
    // Zero stands for melee here and selects the word instead of a number below.
    const float range = isRanged ? GetRangeinfoNumber(designData) + float(was.AddRange / 10) : 0;
    StatRow& row = (*this)[Range];
    row.isShown = !isRanged || designData.Range != 0;
    row.value = range != 0 ? Text::Of(range) : LocalizeService::Instance->GetText("info_text_melee");
    // The step is stored and shown in one go. Upgrades count range in tenths of the shown number:
    // from 10 to 30 gives a step of 2.
    if (row.isShown && now.AddRange >= 1) row.ShowBonus(More(AddRange_ = (now.AddRange - was.AddRange) / 10));

    // Has to run before FillSpellRows(), which looks at whether the area row got a bonus.
    FillDamage();
    if (card.SoldierRace == SOLDIER_RACE::Spell)
        FillSpellRows();
    else
        FillUnitRows();
}

void UpgradeSheet::FillUnitRows() {
    // Lets the rows be written as sheet[...] rather than (*this)[...].
    UpgradeSheet& sheet = *this;
    const Ser_Soldier& unit = designData;
    const CharacterCardUpgradeData &was = unit.CardUpgradeData, &now = designData_lvCustom.CardUpgradeData;

    // Unlike hit points or deploy time, this takes nothing off for earlier upgrades:
    // SecondsPerAttack() gets the whole record, upgrade data included.
    sheet[AtkSpeed] = {true, InSeconds(ShownSeconds(SecondsPerAttack(unit)))};
    if (now.ReduceAtkSpeed > 0)
        sheet[AtkSpeed].ShowBonus(Less(ReduceAtkSpeed_ = now.ReduceAtkSpeed - was.ReduceAtkSpeed));

    // The record's Hp leaves out what upgrades add, so the old value is the sum of both. With Hp
    // 1000 and additions of 100 before and 150 after, the row shows 1100 and a bonus of 50.
    sheet[HitPoints] = {true, Plain(Money(unit.Hp + was.AddHitPoint))};
    if (now.AddHitPoint >= 1)
        sheet[HitPoints].ShowBonus(
            GetRichTextFormatStatesGreen(Money(AddHitPoint_ = now.AddHitPoint - was.AddHitPoint)));

    sheet[DeployTime] = {true, InSeconds(unit.Deploy_Time - was.ReduceDeployTime)};
    if (now.ReduceDeployTime > 0)
        sheet[DeployTime].ShowBonus(Less(ReduceDeployTime_ = now.ReduceDeployTime - was.ReduceDeployTime));

    sheet[Count] = {unit.Size >= 1, "x " + std::to_string(unit.Size)};

    sheet[MoveSpeed] = {true, GetSpeedInfoCustomAdd(unit, float(was.AddMoveSpeed))};
    if (now.AddMoveSpeed >= 1) sheet[MoveSpeed].ShowBonus(More(AddMoveSpeed_ = now.AddMoveSpeed - was.AddMoveSpeed));

    sheet[SummonNumber] = {GetSummmonNumberInt(unit) > 0, Plain(GetSummmonNumber(unit))};
    minionName = GetSummmonNameTxt(unit);
}

// Chooses between the single and the area row by the unit's base damage, and stores the step in
// the field that belongs to the row it shows, which is how CountDamage() finds it.
void UpgradeSheet::FillDamage() {
    UpgradeSheet& sheet = *this;
    const CharacterCardUpgradeData &was = designData.CardUpgradeData, &now = designData_lvCustom.CardUpgradeData;
    const DamageSplit base = CheckRangeOrSingleDam(designData);
    const int single = base.single + was.AddDamage, area = base.area + was.AddAreaDamage;
    const bool isBat = designData.JobClass == SOLDIER_CLASS::BombBat, isBomber = IsBomber(designData.JobClass);
    const int moreDamage = now.AddDamage - was.AddDamage;

    sheet[SingleDamage].value = sheet[AreaDamage].value = "0";
    if (base.area < 1) {  // whatever the upgrades say: the lancer's add to an area that he does not hit
        if (single < 1 || isBat || isBomber) return;
        sheet[SingleDamage] = {true, Plain(single)};
        if (now.AddDamage >= 1) sheet[SingleDamage].ShowBonus(More(AddDamage_ = moreDamage));
    } else if ((isBat || isBomber) && now.AddDamage >= 1) {
        sheet[AreaDamage] = {true, Plain(isBat ? base.area + was.AddDamage : single)};
        sheet[AreaDamage].ShowBonus(More(AddAreaDamage_ = moreDamage));
    } else {
        sheet[AreaDamage] = {true, Plain(area)};
        if (now.AddAreaDamage >= 1)
            sheet[AreaDamage].ShowBonus(More(AddAreaDamage_ = now.AddAreaDamage - was.AddAreaDamage));
    }
}

void UpgradeSheet::FillSpellRows() {
    UpgradeSheet& sheet = *this;
    const CharacterCardUpgradeData &was = designData.CardUpgradeData, &now = designData_lvCustom.CardUpgradeData;
    const bool isKiller = shouldShowInstantKill(card_);

    if (designData.SpecialDamge >= 1) {
        StatRow& row = sheet[isKiller ? InstantKill : BuildingDamage];
        const std::string unit = isKiller ? "%" : "";
        // The percentage before the upgrade: the base plus what earlier levels added.
        const int percent = SpecialPercent();
        row = {true, std::to_string(isKiller ? percent : GetBuildingDamage(designData)) + unit};
        if (now.AddSpecialDamge >= 1) {
            // The upgrade adds percent, but the step is kept as damage, cut to a whole number: 10
            // more percent of a damage of 255 is 25.5, kept as 25.
            AddSpecialDamage_ = float(int(float(now.AddSpecialDamge - was.AddSpecialDamge) / 100 * SpellDamage()));
            row.ShowBonus(Green("-" + Text::Of(AddSpecialDamage_) + unit));
        } else if (sheet[AreaDamage].isBonusShown) {
            const int more = GetBuildingDamage(designData_lvCustom) - GetBuildingDamage(designData);
            row.ShowBonus(Green("+" + std::to_string(isKiller ? percent : more) + unit));
        }
    }
    if (PushesBack(designData)) {
        sheet[Rangback] = {true, getRangeBack(designData.RangeBack + was.AddRangeBack)};
        if (now.AddRangeBack > 0)
            sheet[Rangback].ShowBonus(Green(Text::Of(AddRangeback_ = now.AddRangeBack - was.AddRangeBack)));
    }
    sheet[Target] = {true, White(GetTargetTypeInfo(designData))};
}

void UpgradeSheet::UpdateGUIInfoValue(float percent) {
    UpgradeSheet& sheet = *this;
    const Ser_Soldier& unit = designData;
    const CharacterCardUpgradeData& now = designData_lvCustom.CardUpgradeData;

    if (AddRange_ >= 1)
        sheet[Range].value =
            std::to_string(int(unit.Range * 10 + float(now.AddRange / 10) - float(AddRange_) * percent));
    // SecondsPerAttack(unit) is already the old value, so this one counts forward: nothing is
    // taken off at 1, the whole step at 0.
    if (ReduceAtkSpeed_ > 0)
        sheet[AtkSpeed].value = InSeconds(ShownSeconds(SecondsPerAttack(unit) - ReduceAtkSpeed_ * (1 - percent)));
    if (AddHitPoint_ >= 1)
        sheet[HitPoints].value = Plain(Money(unit.Hp + now.AddHitPoint - int(float(AddHitPoint_) * percent)));
    if (AddMoveSpeed_ >= 1)
        sheet[MoveSpeed].value = GetSpeedInfoCustomAdd(unit, float(now.AddMoveSpeed) - float(AddMoveSpeed_) * percent);
    if (ReduceDeployTime_ > 0)
        sheet[DeployTime].value = InSeconds(unit.Deploy_Time - (now.ReduceDeployTime - ReduceDeployTime_ * percent));
    if (AddRangeback_ > 0)
        sheet[Rangback].value = getRangeBack(unit.RangeBack + (now.AddRangeBack - AddRangeback_ * percent));
    // The first part is a percentage of the spell's damage, while the step is already an amount of
    // damage and is subtracted as such.
    if (AddSpecialDamage_ > 0)
        sheet[BuildingDamage].value = Text::Of(float(unit.SpecialDamge + now.AddSpecialDamge) / 100 * SpellDamage() -
                                               AddSpecialDamage_ * percent);
    CountDamage(percent);
}

// "left" is the share of the step still to be counted, as percent is in UpdateGUIInfoValue(). The
// base damage comes from the old record and the additions from the new one.
void UpgradeSheet::CountDamage(float left) {
    UpgradeSheet& sheet = *this;
    const CharacterCardUpgradeData& now = designData_lvCustom.CardUpgradeData;
    const auto [single, area] = CheckRangeOrSingleDam(designData);
    const int areaLeft = int(float(AddAreaDamage_) * left);

    if (AddDamage_ >= 1) sheet[SingleDamage].value = Plain(single + now.AddDamage - int(float(AddDamage_) * left));
    // The same split as in FillDamage(): the bat counts from its area damage, the bomber from its
    // single damage, and both add AddDamage.
    if (designData.JobClass == SOLDIER_CLASS::BombBat) {
        sheet[AreaDamage].value = Plain(area + now.AddDamage - areaLeft);
    } else if (IsBomber(designData.JobClass)) {
        sheet[AreaDamage].value = Plain(single + now.AddDamage - areaLeft);
    } else if (AddAreaDamage_ >= 1) {
        // Kept in a variable because the building damage is worked out from the damage at this
        // moment of the count, so both rows move together.
        const int damage = area + now.AddAreaDamage - areaLeft;
        sheet[AreaDamage].value = Plain(damage);
        if (shouldShowBuildingDamage(card_))
            sheet[BuildingDamage].value = std::to_string(GetBuildingDamage(SpecialPercent(), damage));
    }
}

#include "dialogs/profile/KingdomStats.h"

#include "cards/rules/StatTexts.h"
#include "design/SoldierData.h"
#include "design/Structures.h"
#include "engine/core/Text.h"
#include "engine/draw/SkeletonRenderer.h"
#include "engine/ui/Label.h"
#include "foundation/LocalizeService.h"
#include "profile/PlayerData.h"

REGISTER_COMPONENT(KingdomStats);

using StatTexts::GetRichTextFormatStates;
using StatTexts::SecondsPerAttack, StatTexts::ShownSeconds;

void KingdomStats::Defender::Describe(Fields& f) {
    f("HitPointTxt", HitPointTxt, Needed);
    f("DamageTxt", DamageTxt, Needed);
    f("HitSpeedTxt", HitSpeedTxt, Needed);
    f("RangeTxt", RangeTxt, Needed);
}

void KingdomStats::Defender::Show(int hitPoints, int damage, float secondsToHit, std::string_view range) const {
    HitPointTxt->SetText(GetRichTextFormatStates(StatTexts::Money(hitPoints)));
    DamageTxt->SetText(GetRichTextFormatStates(std::to_string(damage)));
    HitSpeedTxt->SetText(GetRichTextFormatStates(Text::Of(secondsToHit)));
    RangeTxt->SetText(range);
}

void KingdomStats::Describe(Fields& f) {
    f("castle", castle_, Needed);
    f("gate", gate_, Needed);
    f("titan", titan_, Needed);
    f("flag", FlagVellAnimation_, Needed);
}

void KingdomStats::Show(int playerLevel) {
    if (playerLevel >= 1 && playerLevel <= GAME_SETTING::MAX_PLAYER_LEVEL)
        FlagVellAnimation_->SetAnimation("lv" + std::to_string(playerLevel), true);

    const auto rangeOf = [](const Ser_Pillar& pillar) { return GetRichTextFormatStates(Text::Of(pillar.Range * 10)); };
    const Ser_Pillar castle = DesignHelper::GetDesignPillarMain(1, playerLevel);
    castle_.Show(castle.MaxHp + castle.AddMainBaseHp, castle.AttackPower + castle.AddMainBaseDamage,
                 ShownSeconds(castle.AttackTime + castle.AttackSpeed), rangeOf(castle));

    const Ser_Pillar gate = DesignHelper::GetDesignPillarWall(1, playerLevel);
    const Ser_Soldier archer = DesignHelper::GetDesignSoldierData({SOLDIER_RACE::NoneRace, SOLDIER_CLASS::BowMan});
    gate_.Show(gate.MaxHp + gate.AddMainTowerHp, gate.AttackPower + gate.AddMainTowerDamage,
               ShownSeconds(SecondsPerAttack(archer)), rangeOf(gate));

    const Ser_Soldier titan = DesignHelper::GetDesignSoldierData(
        PlayerData::Instance->GetCard(SOLDIER_RACE::Titan, SOLDIER_CLASS::NoneClass), 1, playerLevel);
    titan_.Show(titan.Hp + titan.CardUpgradeData.AddHitPoint,
                StatTexts::CheckRangeOrSingleDam(titan).single + titan.CardUpgradeData.AddDamage,
                ShownSeconds(SecondsPerAttack(titan)), LocalizeService::Instance->GetText("info_text_melee"));
}

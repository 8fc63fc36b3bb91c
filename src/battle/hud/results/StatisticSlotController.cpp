/*
 * Fills one row of the statistics from the record of a single unit. Show turns the stored kind
 * into a card once, and takes the picture, the name and the level from it; the other numbers come
 * straight from the record.
 */
#include "battle/hud/results/StatisticSlotController.h"

#include <algorithm>

#include "app/widgets/CardView.h"
#include "engine/core/Text.h"
#include "engine/ui/Label.h"
#include "foundation/LocalizeService.h"
#include "foundation/VellUtil.h"
#include "save/StoredCard.h"

REGISTER_COMPONENT(StatisticSlotController);

void StatisticSlotController::Describe(Fields& f) {
    f("card", card_, Needed);
    f("name", CardNameTxts, Needed);
    f("level", LevelAvatarTxt, Needed);
    f("deployed", CardDeployedTxt, Needed);
    f("kills", CardKillTxt, Needed);
    f("buildingDamage", CardDmgBuildingTxt, Needed);
    f("stamina", CardTotalEneryTxt, Needed);
}

void StatisticSlotController::Show(const userdata::UnitStatisticsInformation& unit) {
    const LocalizeService& texts = *LocalizeService::Instance;
    const CharacterSoldierKind card = ReadCard(unit.kind());
    card_->Show(card);
    // The key is built from the class name in lower case, so each class that can appear here needs
    // a text under "unit_text_" and that name.
    CardNameTxts->SetText(texts.GetText("unit_text_" + Text::Lower(NameOf(card.SoldierClass))));
    const int level = std::max(card.CardUpgradeLevel, 1);  // a weak AI's dear cards are below the first
    LevelAvatarTxt->SetText(texts.Join({texts.GetText("info_text_level"), " ", std::to_string(level)}));
    CardDeployedTxt->SetText(std::to_string(unit.deployednumber()));
    CardKillTxt->SetText(std::to_string(unit.killenemynumber()));
    // The fraction is cut off, not rounded: 1999.9 counts as 1999.
    CardDmgBuildingTxt->SetText(VellUtil::ConvertMoney(int(unit.dmgbuilding()), ',', true));
    CardTotalEneryTxt->SetText(Text::Of(unit.totalenergy()));
}

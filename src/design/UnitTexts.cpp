/*
 * Composes text keys from race names and talent numbers and has LocalizeService look them up.
 */
#include "design/UnitTexts.h"

#include "design/CardTables.h"
#include "engine/core/Text.h"
#include "foundation/LocalizeService.h"
#include "foundation/VellUtil.h"

namespace DesignHelper {

const std::string& GetRaceNameText(SOLDIER_RACE race) {
    // A race without a name puts its number into the key instead.
    const std::string name = NameOf(race).empty() ? std::to_string(int(race)) : Text::Lower(NameOf(race));
    return LocalizeService::Instance->GetText("info_text_" + name);
}

TalentTexts GetDesignTalentNameAndDescription(int talentId) {
    const auto& kinds = design::Rows<design::talent_general>();
    // An unknown id gives the "NONE" defaults of TalentTexts.
    if (talentId < 0 || talentId >= kinds.size()) return {};
    // Keys run one above talent_general_id: 4 reads "Talent_title_5" and "Talent_text_5".
    const std::string number = std::to_string(kinds[talentId].talent_general_id + 1);
    const LocalizeService& texts = *LocalizeService::Instance;
    return {texts.GetText("Talent_title_" + number),
            VellUtil::Replace(texts.GetText("Talent_text_" + number), "[n]", "{0}")};
}

}  // namespace DesignHelper

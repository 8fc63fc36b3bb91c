#include "design/UnitTexts.h"

#include <algorithm>
#include <cctype>

#include "design/CardTables.h"
#include "foundation/LocalizeService.h"
#include "foundation/VellUtil.h"

namespace DesignHelper {

const std::string& GetRaceNameText(SOLDIER_RACE race) {
    std::string key = "info_text_" + std::string(NameOf(race));
    std::ranges::transform(key, key.begin(), [](unsigned char c) { return static_cast<char>(std::tolower(c)); });
    return LocalizeService::Instance->GetText(key);
}

TalentTexts GetDesignTalentNameAndDescription(int talentId) {
    const auto& kinds = design::Rows<design::talent_general>();
    if (talentId < 0 || talentId >= kinds.size()) return {};
    const std::string number = std::to_string(kinds[talentId].talent_general_id + 1);
    const LocalizeService& texts = *LocalizeService::Instance;
    return {texts.GetText("Talent_title_" + number), VellUtil::Replace(texts.GetText("Talent_text_" + number), "[n]", "{0}")};
}

}  // namespace DesignHelper

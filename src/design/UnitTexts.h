// What players read about units, in their language.
#pragma once

#include <string>

#include "foundation/Enums.h"

namespace DesignHelper {

const std::string& GetRaceNameText(SOLDIER_RACE race);

// The title and text of a talent kind; "{0}" stands where the amount goes.
struct TalentTexts {
    std::string name = "NONE", description = "NONE";
};
TalentTexts GetDesignTalentNameAndDescription(int talentId);

}  // namespace DesignHelper

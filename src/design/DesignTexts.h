// Texts and names from the design data.
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/Enums.h"

class Random;

struct TUTORIAL_TEXT_ID {
    enum : int {
        BATTLE1_1,
        BATTLE1_2,
        BATTLE1_3,
        BATTLE1_4,
        BATTLE2_1,
        BATTLE2_2,
        BATTLE3_1,
        BATTLE3_2,
        BATTLE3_3,
        BATTLE3_4,
        BATTLE3_5
    };
};

namespace DesignHelper {

// English texts by exact key; empty when there is none.
std::string_view GetDesignText(std::string_view id);
std::string_view GetSoldierName(std::string_view textID);
std::string_view GetDesignLanguageSoldierName(std::string_view textID);
std::string_view GetSoldierDesc(std::string_view descTextID);
// With its marks "[param1]" and "[param2]". Level 2 and 3 have one, branch 0 stands left, 1 right.
std::string_view GetSoldierTalentDescription(SOLDIER_RACE soldierRace, SOLDIER_CLASS soldierClass, int level,
                                             int branchIndex);
std::string_view GetDesignTutorialText(int textId);
std::string_view GetTutorialText_Welcome();
std::string_view GetTutorialText_Enemy();
std::string_view GetDesignTitleLuckyRefillText();
std::string_view GetDesignDescLuckyRefillText();
void GetDesignLanguage(std::map<std::string, std::string>& texts);  // adds all; of two with one key the first stays

// In the player's language.
std::string GetUnitName(SOLDIER_CLASS soldierClass);
std::string GetAdvicesRandom(Random& chance);
std::string GetDesignRankName(int rankId);

std::string_view GetDesignRandomBotName(int aiLevel);
std::vector<std::string_view> GetDesignAllCreditSpecialThank();

}  // namespace DesignHelper

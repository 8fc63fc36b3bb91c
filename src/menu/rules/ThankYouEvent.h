// A skin for those who know the event's code.
#pragma once

#include <string_view>

#include "foundation/CharacterSoldierKind.h"

namespace ThankYouEvent {

constexpr CharacterSoldierKind REWARD{GAME_SETTING::ULTIMATE_THANKYOU_SOLDIER_RACE,
                                      GAME_SETTING::ULTIMATE_THANKYOU_SOLDIER_CLASS,
                                      GAME_SETTING::ULTIMATE_THANKYOU_SOLDIER_SKIN_TYPE};

bool CheckCode(std::string_view inputCode);  // in any letter case
bool IsClaimed();
bool Claim(std::string_view inputCode);  // once

}  // namespace ThankYouEvent

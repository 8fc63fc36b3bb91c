// Codes of languages. Those of the game's own languages are not always the standard ones: Korean is "kr".
#pragma once

#include <functional>
#include <map>
#include <string>

namespace MapConstants {
using Codes = std::map<std::string, std::string, std::less<>>;
extern const Codes LANG_ISO2_TO_ISO3;
extern const Codes LANG_ISO3_TO_ISO2;
extern const Codes LANG_SYSTEM_TO_ISO2;  // by the name under which a platform reports its language
}  // namespace MapConstants

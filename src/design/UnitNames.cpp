/*
 * Translates the words of the design sheets into enum values and back. A card name is trimmed,
 * matched in any case of letters against DESIGN_NAMES, and yields race and class together; a list
 * of names is cut at semicolons and each piece goes through that same lookup. Target phrases are
 * searched for known words, while a rarity's id is its row number in the rarity table.
 * DetermindRace reads no text: it derives the race from a class's place in the enum.
 */
#include "design/UnitNames.h"

#include <algorithm>
#include <cctype>

#include "design/CardTables.h"

namespace {

using enum SOLDIER_RACE;

struct DesignName {
    std::string_view name;
    SOLDIER_RACE race;
    SOLDIER_CLASS unit;
};
// Names stay in lower case here: SameLetter lowers only the searched text, so an entry spelled
// "Axe" would never match. Name and class may differ: "infantry" gives Gladiator and "rocket"
// gives Bazooka.
constexpr DesignName DESIGN_NAMES[] = {
    {"swordman", Human, SOLDIER_CLASS::Swordman},
    {"gunner", Human, SOLDIER_CLASS::Gunner},
    {"giant", Human, SOLDIER_CLASS::Giant},
    {"cavalry", Human, SOLDIER_CLASS::Cavalry},
    {"priest", Human, SOLDIER_CLASS::Priest},
    {"lancer", Human, SOLDIER_CLASS::Lancer},
    {"balloon", Human, SOLDIER_CLASS::Balloon},
    {"infantry", Human, SOLDIER_CLASS::Gladiator},
    {"helicopter", Human, SOLDIER_CLASS::Helicopter},
    {"bandit", Human, SOLDIER_CLASS::Bandit},
    {"huntress", Elf, SOLDIER_CLASS::Huntress},
    {"centaur", Elf, SOLDIER_CLASS::Centaurus},
    {"treant", Elf, SOLDIER_CLASS::Treant},
    {"druid", Elf, SOLDIER_CLASS::Druid},
    {"grove", Elf, SOLDIER_CLASS::Grove},
    {"angel", Elf, SOLDIER_CLASS::Angel},
    {"sentry", Elf, SOLDIER_CLASS::Sentry},
    {"beast", Orc, SOLDIER_CLASS::Beast},
    {"spearman", Orc, SOLDIER_CLASS::Spearman},
    {"shaman", Orc, SOLDIER_CLASS::Shaman},
    {"rider", Orc, SOLDIER_CLASS::Rider},
    {"axe", Orc, SOLDIER_CLASS::Axe},
    {"horde", Orc, SOLDIER_CLASS::Horde},
    {"wings rider", Orc, SOLDIER_CLASS::WingsRider},
    {"rocket", Orc, SOLDIER_CLASS::Bazooka},
    {"skeleton", Undead, SOLDIER_CLASS::Skeleton},
    {"fletcher", Undead, SOLDIER_CLASS::Fletcher},
    {"necromancer", Undead, SOLDIER_CLASS::Necromancer},
    {"dragon", Undead, SOLDIER_CLASS::Dragon},
    {"boombat", Undead, SOLDIER_CLASS::BombBat},
    {"boomship", Undead, SOLDIER_CLASS::BombShip},
    {"core", Undead, SOLDIER_CLASS::Core},
    {"void", Undead, SOLDIER_CLASS::Void},
    {"prism", Undead, SOLDIER_CLASS::Prism},
    {"titan", Titan, SOLDIER_CLASS::NoneClass},
    {"freeze", Spell, SOLDIER_CLASS::FrozenField},
    {"portal", Spell, SOLDIER_CLASS::Portal},
    {"cannon", Spell, SOLDIER_CLASS::CannonBall},
    {"defending wave", Spell, SOLDIER_CLASS::DefendingWave},
    {"death", Spell, SOLDIER_CLASS::TheDeath},
    {"ballista", Tower, SOLDIER_CLASS::BallistaTower},
};

// The cast keeps std::tolower defined: a plain char may be negative for non-ASCII bytes, and
// tolower takes only unsigned char values and EOF.
bool SameLetter(char a, char b) {
    return std::tolower(static_cast<unsigned char>(a)) == b;
}

// With the ends of both ranges given, texts of different length compare unequal and nothing is
// read past the shorter one.
bool EqualsLowered(std::string_view text, std::string_view lowerCase) {
    return std::equal(text.begin(), text.end(), lowerCase.begin(), lowerCase.end(), SameLetter);
}
bool ContainsLowered(std::string_view text, std::string_view lowerCase) {
    return std::search(text.begin(), text.end(), lowerCase.begin(), lowerCase.end(), SameLetter) != text.end();
}

}  // namespace

SOLDIER_RACE SoldierRaceHelperClass::DetermindRace(SOLDIER_CLASS soldierClass) {
    using enum SOLDIER_CLASS;
    // These ranges rely on the declaration order of SOLDIER_CLASS: a class inserted between
    // Swordman and Gladiator becomes Human with no change here.
    if (soldierClass >= Swordman && soldierClass <= Gladiator) return Human;
    if (soldierClass >= Huntress && soldierClass <= Angel) return Elf;
    if (soldierClass >= Beast && soldierClass <= WingsRider) return Orc;
    if (soldierClass >= Skeleton && soldierClass <= BombShipMinion) return Undead;
    if (soldierClass >= Thornbark && soldierClass <= EmberhornSmall) return Titan;
    switch (soldierClass) {
        case Helicopter:
        case Bandit: return Human;
        case Bazooka: return Orc;
        case Core:
        case Void:
        case Prism: return Undead;
        default: return NoneRace;
    }
}

namespace DesignHelper {

CharacterSoldierKind ConvertDesignNameToClassName(std::string_view designName) {
    const size_t first = designName.find_first_not_of(' ');
    // A blank name must leave here, since substr throws when it starts at npos.
    if (first == designName.npos) return {};
    // Trims spaces but not tabs: in "  axe " the first letter is at 2 and the last at 4, so 4 - 2
    // + 1 = 3 letters remain.
    designName = designName.substr(first, designName.find_last_not_of(' ') - first + 1);
    for (const DesignName& known : DESIGN_NAMES)
        if (EqualsLowered(designName, known.name)) return {known.race, known.unit};
    return {};
}

// Finds the words anywhere in the phrase, so "Towers" counts as tower too.
TargetTypes GetSoldierTypesFromString(std::string_view phrase) {
    TargetTypes types;
    if (ContainsLowered(phrase, "ground")) types.Add(SOLDIER_TYPE::GROUND);
    if (ContainsLowered(phrase, "air")) types.Add(SOLDIER_TYPE::AIR);
    if (ContainsLowered(phrase, "tower")) types.Add(SOLDIER_TYPE::TOWER);
    return types;
}

// Compares the whole word without trimming; whatever is neither air nor tower, even an empty word,
// counts as ground.
SOLDIER_TYPE GetSoldierTypeFromString(std::string_view word) {
    if (EqualsLowered(word, "air")) return SOLDIER_TYPE::AIR;
    if (EqualsLowered(word, "tower")) return SOLDIER_TYPE::TOWER;
    return SOLDIER_TYPE::GROUND;
}

std::vector<std::string_view> GetSoldierStringFromType(const TargetTypes& types) {
    std::vector<std::string_view> words;
    for (const SOLDIER_TYPE type : types) {
        if (type == SOLDIER_TYPE::GROUND) words.push_back("ground");
        if (type == SOLDIER_TYPE::AIR) words.push_back("air");
        if (type == SOLDIER_TYPE::TOWER) words.push_back("tower");
    }
    return words;
}

int GetSoldierRarityIdFromName(std::string_view rarityName) {
    const auto& rarities = design::Rows<design::rarity>();
    // Unlike card names, rarities must match letter for letter.
    for (int id = 0; id < rarities.size(); ++id)
        if (rarities[id].name == rarityName) return id;
    return -1;
}

std::string_view GetSoldierRarityNameFromId(int id) {
    const auto& rarities = design::Rows<design::rarity>();
    return id >= 0 && id < rarities.size() ? rarities[id].name : "";
}

std::vector<SOLDIER_CLASS> GetSoldierClassesFromList(std::string_view designNames) {
    std::vector<SOLDIER_CLASS> classes;
    while (!designNames.empty()) {
        // Without a further semicolon find gives npos, and min turns that into the end of the
        // text.
        const size_t end = std::min(designNames.find(';'), designNames.size());
        const SOLDIER_CLASS unit = ConvertDesignNameToClassName(designNames.substr(0, end)).SoldierClass;
        if (unit > SOLDIER_CLASS::BowMan) classes.push_back(unit);
        // Skips the semicolon too, but never beyond the end, which remove_prefix does not allow:
        // "Beast;Treant" loses 6 letters, then min(7, 6) = 6, and the loop ends.
        designNames.remove_prefix(std::min(end + 1, designNames.size()));
    }
    return classes;
}

}  // namespace DesignHelper

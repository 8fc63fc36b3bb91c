/*
 * Answers economy questions about cards by joining several design tables. A card's race selects a
 * summary table, whose row gives rarity and land; the rarity in turn selects the price table that
 * holds the upgrade costs. The unlock pools are read separately, one row per player level, and
 * their design names are turned into cards by AddCard. The collectable cards are a fixed list,
 * which the GetAll functions filter by looking up each card's rarity or land on every call.
 */
#include "design/Cards.h"

#include <algorithm>

#include "design/CardTables.h"
#include "design/EconomyTables.h"
#include "design/Parameters.h"
#include "design/RowOfUnit.h"
#include "design/SoldierData.h"

namespace {

using enum SOLDIER_RACE;

// What the rarity and land cells of the card's summary row say. The tower's are not consulted.
template <class Summary, class Read>
int FromSummary(SOLDIER_CLASS unit, int unknown, Read read) {
    // A negative position means the class has no row in this race's summary; the caller's unknown
    // is then returned and read is not called.
    const int position = design::PositionOf<Summary>(unit);
    return position < 0 ? unknown : read(design::Rows<Summary>()[position]);
}
template <class Read>
int FromSummary(SOLDIER_RACE race, SOLDIER_CLASS unit, int unknown, Read read) {
    // The unknown value serves only the five races with a summary table. Tower gives 0 and any
    // other race -1, whichever cell is being asked for.
    switch (race) {
        case Human: return FromSummary<design::Summary_human>(unit, unknown, read);
        case Elf: return FromSummary<design::Summary_elf>(unit, unknown, read);
        case Orc: return FromSummary<design::Summary_orc>(unit, unknown, read);
        case Undead: return FromSummary<design::Summary_undead>(unit, unknown, read);
        case Spell: return FromSummary<design::Summary_Spell>(unit, unknown, read);
        case Tower: return 0;
        default: return -1;
    }
}

template <class Result, class Read>
Result FromPrices(const CharacterSoldierKind& kind, Read read) {
    // The price tables are of different types, so read must be a generic lambda that accepts each
    // of them. The rarity is looked up anew from race and class; nothing in kind stores it.
    const int rarity = DesignHelper::GetDesignSoldierRarityType(kind.SoldierRace, kind.SoldierClass);
    const std::string_view name = DesignHelper::GetSoldierRarityNameFromId(rarity);
    if (name == "common") return read(design::Rows<design::upgrade_common_price>());
    if (name == "rare") return read(design::Rows<design::upgrade_rare_price>());
    if (name == "epic") return read(design::Rows<design::upgrade_epic_price>());
    if (name == "immortal") return read(design::Rows<design::upgrade_immortal_price>());
    // A card whose rarity has no price table gets a value-initialised result: 0 for an int, all
    // zeros for the upgrade info.
    return {};
}

void AddCard(Cards& cards, design::Text designName) {
    // A name that converts to NoneClass is dropped, so a pool row can bring fewer than four cards
    // and no gap is left in its place.
    const CharacterSoldierKind card = DesignHelper::ConvertDesignNameToClassName(designName);
    if (card.SoldierClass != SOLDIER_CLASS::NoneClass) cards.push_back(card);
}
void AddPool(Cards& cards, const design::Unlock_Pool& row) {
    for (const design::Text name : {row.Pool_1, row.Pool_2, row.Pool_3, row.Pool_4}) AddCard(cards, name);
}
void AddEmptyCards(Cards& cards) {
    // resize appends three default cards behind those already present, so this must come after the
    // pool's own cards are added.
    cards.resize(cards.size() + 3);
}

template <class Test>
Cards CardsThat(Test test) {
    Cards found;
    // Copies in the order of CHARACTERS, so every filtered list keeps that order.
    std::ranges::copy_if(ALL_AVAILABLE_CHARACTER_CARDS::CHARACTERS, std::back_inserter(found), test);
    return found;
}
Cards CardsOfRarity(SOLDIER_RARITY_TYPE rarity) {
    return CardsThat([&](const CharacterSoldierKind& card) {
        // The enumerators of SOLDIER_RARITY_TYPE have to carry the same numbers that
        // GetSoldierRarityIdFromName returns, as the two are compared as ints.
        return DesignHelper::GetDesignSoldierRarityType(card.SoldierRace, card.SoldierClass) ==
               static_cast<int>(rarity);
    });
}

}  // namespace

namespace DesignHelper {

int GetDesignSoldierRarityType(SOLDIER_RACE soldierRace, SOLDIER_CLASS soldierClass) {
    // The lambda is generic because each race's summary has its own row type; any summary table
    // needs a rarity and an unlock_land column.
    return FromSummary(soldierRace, soldierClass, -1,
                       [](const auto& row) { return GetSoldierRarityIdFromName(row.rarity); });
}

int GetDesignSoldierLandId(SOLDIER_RACE soldierRace, SOLDIER_CLASS soldierClass) {
    return FromSummary(soldierRace, soldierClass, 0,
                       [](const auto& row) { return GetSoldierLandIdFromName(row.unlock_land); });
}

int GetSoldierLandIdFromName(std::string_view landName) {
    const auto& lands = design::Rows<design::land_unlock>();
    // A land's id is its row position in land_unlock, so reordering that table renumbers the
    // lands. An unknown name gives 0, which is also the id of the first row.
    for (int id = 0; id < lands.size(); ++id)
        if (lands[id].name == landName) return id;
    return 0;
}

std::string_view GetSoldierLandNameFromId(int id) {
    const auto& lands = design::Rows<design::land_unlock>();
    // The reverse of GetSoldierLandIdFromName; an id outside the table gives an empty name.
    return id >= 0 && id < lands.size() ? lands[id].name : "";
}

DesignSoldierCardUpgradeInfo GetDesignSoldierUpgradeInfo(const CharacterSoldierKind& kind) {
    return FromPrices<DesignSoldierCardUpgradeInfo>(kind, [&](const auto& levels) {
        // The number of price rows is the highest level, and it is filled in even when there is no
        // next upgrade to describe.
        DesignSoldierCardUpgradeInfo info{levels.size()};
        if (kind.CardUpgradeLevel <= 0 || kind.CardUpgradeLevel >= levels.size()) return info;
        // Levels count from 1 and rows from 0, so the current level is the index of the next
        // level's row. A card at level 3 reads levels[3], the fourth row, which is the price of
        // reaching level 4. With ten rows, a card at level 10 has already returned above with the
        // maximum alone.
        const auto& next = levels[kind.CardUpgradeLevel];
        info._piece_require_next_level = next.piece_require;
        info._unlock_price = next.coin_require;
        info._unlock_bonus_xp = next.xp_gain;
        return info;
    });
}

int GetDesignSoldierMaxLevelCardUpgrade(const CharacterSoldierKind& kind) {
    // 0 for a card whose rarity has no price table.
    return FromPrices<int>(kind, [](const auto& levels) { return levels.size(); });
}

int GetDesignSoldierMaxCardPieces(const CharacterSoldierKind& kind) {
    return FromPrices<int>(kind, [&](const auto& levels) {
        // The same row as in GetDesignSoldierUpgradeInfo, but level 0 is accepted and reads the
        // first row. The level must not be negative. At the highest level nothing more is needed,
        // hence 0.
        return kind.CardUpgradeLevel < levels.size() ? levels[kind.CardUpgradeLevel].piece_require : 0;
    });
}

Cards GetDesignAllUnlockCharacterByLevel(int characterLevel) {
    const auto& levels = design::Rows<design::Unlock_Pool>();
    Cards cards;
    // Stops at the last row when the level is beyond the table; a level of 0 or less gives an
    // empty list. A full pool takes seven places, four cards and three empty ones, so positions in
    // the result matter to whoever slices it.
    for (int i = 0; i < std::min(characterLevel, levels.size()); ++i) {
        if (i == 1) AddCard(cards, levels[i].const_unit);
        AddPool(cards, levels[i]);
        AddEmptyCards(cards);
    }
    return cards;
}

Cards GetDesignUnlockNewCharacterByLevel(int characterLevel) {
    const auto& levels = design::Rows<design::Unlock_Pool>();
    // Needs a level of at least 1, as the row index is level - 1. Past the end the last row is
    // used: with 30 rows, level 50 reads row 29.
    const design::Unlock_Pool& row = levels[std::min(characterLevel, levels.size()) - 1];
    Cards cards;
    if (characterLevel == 1) AddCard(cards, row.const_unit);
    AddPool(cards, row);
    AddEmptyCards(cards);
    return cards;
}

Cards GetDesignBonusCharacterByLevel(int level) {
    const auto& levels = design::Rows<design::Unlock_Pool>();
    Cards cards;
    // Only the first row's const_unit takes part. Those of later rows are had through
    // GetDesignConstBonusCharacterByLevel.
    if (level > 0) AddCard(cards, levels[0].const_unit);
    // No empty cards between the pools here, so each entry is a real card that can be given.
    for (int i = 0; i < std::min(level, levels.size()); ++i) AddPool(cards, levels[i]);
    return cards;
}

int GetDesignNumberBonusCharacterToReward() {
    return design::Value(design::ParameterRow::MAX_REWARD_UNIT_LV_UP);
}

CharacterSoldierKind GetDesignConstBonusCharacterByLevel(int level) {
    const auto& levels = design::Rows<design::Unlock_Pool>();
    // The level must be at least 1. Beyond the table the result is a default card, unlike the
    // pools, which fall back to the last row.
    return level <= levels.size() ? ConvertDesignNameToClassName(levels[level - 1].const_unit) : CharacterSoldierKind{};
}

int GetDesignRequireLevelOfCharacter(SOLDIER_RACE race, SOLDIER_CLASS sClass) {
    const auto& levels = design::Rows<design::Unlock_Pool>();
    for (int i = 0; i < levels.size(); ++i) {
        const design::Unlock_Pool& row = levels[i];
        // The first row that names the card decides, and its index plus one is the level: a card
        // in Pool_3 of row 4 needs level 5. The first row's const_unit is matched in the first
        // pass already, giving level 1.
        for (const design::Text name : {levels[0].const_unit, row.Pool_1, row.Pool_2, row.Pool_3, row.Pool_4})
            if (ConvertDesignNameToClassName(name).IsSameCard({race, sClass})) return i + 1;
    }
    // A card in no pool counts as available from the first level.
    return 1;
}

Cards GetDesignOriginalTeam() {
    // Only the first row of the table is read.
    const design::original_user_team& team = design::Rows<design::original_user_team>()[0];
    Cards cards;
    for (const design::Text name : {team.char_1, team.char_2, team.char_3, team.char_4, team.char_5})
        AddCard(cards, name);
    // Must run before the empty cards are appended, or those would be given a golden skin too.
    for (CharacterSoldierKind& card : cards) card.SoldierSkinType = SOLDIER_SKIN_TYPE::Golden;
    AddEmptyCards(cards);
    return cards;
}

}  // namespace DesignHelper

// The filters below see only these cards. Bandit, FrozenField, Portal and BallistaTower have
// upgrade tables but are not listed, so no GetAll function returns them. The vector is filled at
// program start, so initialisers of globals in other source files must not rely on it.
const Cards ALL_AVAILABLE_CHARACTER_CARDS::CHARACTERS = {
    {Human, SOLDIER_CLASS::Swordman},   {Human, SOLDIER_CLASS::Gunner},
    {Human, SOLDIER_CLASS::Giant},      {Human, SOLDIER_CLASS::Cavalry},
    {Human, SOLDIER_CLASS::Priest},     {Human, SOLDIER_CLASS::Lancer},
    {Human, SOLDIER_CLASS::Balloon},    {Human, SOLDIER_CLASS::Gladiator},
    {Human, SOLDIER_CLASS::Helicopter}, {Elf, SOLDIER_CLASS::Huntress},
    {Elf, SOLDIER_CLASS::Centaurus},    {Elf, SOLDIER_CLASS::Druid},
    {Elf, SOLDIER_CLASS::Treant},       {Elf, SOLDIER_CLASS::Grove},
    {Elf, SOLDIER_CLASS::Angel},        {Orc, SOLDIER_CLASS::Beast},
    {Orc, SOLDIER_CLASS::Spearman},     {Orc, SOLDIER_CLASS::Shaman},
    {Orc, SOLDIER_CLASS::Rider},        {Orc, SOLDIER_CLASS::Axe},
    {Orc, SOLDIER_CLASS::Horde},        {Orc, SOLDIER_CLASS::WingsRider},
    {Orc, SOLDIER_CLASS::Bazooka},      {Undead, SOLDIER_CLASS::Skeleton},
    {Undead, SOLDIER_CLASS::Fletcher},  {Undead, SOLDIER_CLASS::Necromancer},
    {Undead, SOLDIER_CLASS::Dragon},    {Undead, SOLDIER_CLASS::BombBat},
    {Undead, SOLDIER_CLASS::BombShip},  {Spell, SOLDIER_CLASS::DefendingWave},
    {Spell, SOLDIER_CLASS::CannonBall}, {Spell, SOLDIER_CLASS::TheDeath},
};

// Kept apart from GetDesignOriginalTeam, which makes its cards golden whether or not they appear
// here.
const Cards ALL_AVAILABLE_CHARACTER_CARDS::DEFAULT_UNLOCK_GOLDEN_CHARACTERS = {
    {Human, SOLDIER_CLASS::Swordman},  {Elf, SOLDIER_CLASS::Huntress},   {Human, SOLDIER_CLASS::Cavalry},
    {Human, SOLDIER_CLASS::Giant},     {Human, SOLDIER_CLASS::Gunner},   {Human, SOLDIER_CLASS::Balloon},
    {Human, SOLDIER_CLASS::Gladiator}, {Undead, SOLDIER_CLASS::BombBat},
};

// This and the next three differ only in rarity. Each call walks the whole list and looks up every
// card's summary row, so keep the result if it is needed repeatedly.
Cards ALL_AVAILABLE_CHARACTER_CARDS::GetAllCommonCharacter() {
    return CardsOfRarity(SOLDIER_RARITY_TYPE::COMMON);
}
Cards ALL_AVAILABLE_CHARACTER_CARDS::GetAllRareCharacter() {
    return CardsOfRarity(SOLDIER_RARITY_TYPE::RARE);
}
Cards ALL_AVAILABLE_CHARACTER_CARDS::GetAllEpicCharacter() {
    return CardsOfRarity(SOLDIER_RARITY_TYPE::EPIC);
}
Cards ALL_AVAILABLE_CHARACTER_CARDS::GetAllImmotalCharacter() {
    return CardsOfRarity(SOLDIER_RARITY_TYPE::IMMORTAL);
}

Cards ALL_AVAILABLE_CHARACTER_CARDS::GetAllCharacterAtLand(int landId) {
    return CardsThat([&](const CharacterSoldierKind& card) {
        // Land 0 also collects cards whose summary row is missing or names an unknown land, since
        // both lookups fall back to 0.
        return DesignHelper::GetDesignSoldierLandId(card.SoldierRace, card.SoldierClass) == landId;
    });
}

Cards ALL_AVAILABLE_CHARACTER_CARDS::GetAllCharacterAtLandNotInArray(const Cards& checkList, int landId,
                                                                     bool includeHighEnergyCard) {
    Cards cards = GetAllCharacterAtLand(landId);
    std::erase_if(cards, [&](const CharacterSoldierKind& card) {
        // Compares with IsSameCard rather than ==, and stops here for a listed card, so its cost
        // is not looked up.
        if (std::ranges::any_of(checkList, [&](const auto& other) { return other.IsSameCard(card); })) return true;
        // The cost limit is exclusive: a card costing exactly 5 stays, one costing 6 goes. The
        // cost is that of the card as it stands in CHARACTERS, not of a player's upgraded copy.
        return !includeHighEnergyCard && DesignHelper::GetDesignSoldierData(card).Cost > SOLDIER_ENERGY_HIGH;
    });
    return cards;
}

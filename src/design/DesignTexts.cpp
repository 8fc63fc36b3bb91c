/*
 * Looks up texts in two ways. The functions that return a view scan or index a design table and
 * hand out the cell itself, so the caller owns no characters, while those that return a string
 * build a key from a prefix and a lower-case name or a number and pass it to TextOf for the
 * player's language. Find serves all lookups by exact key, and a miss shows as an empty view, not
 * as an error.
 */
#include "design/DesignTexts.h"

#include "design/Ranks.h"
#include "design/TextIds.h"
#include "design/TextTables.h"
#include "design/UnitNames.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Text.h"
#include "foundation/TextOf.h"

namespace {

// Scans from the top, so the first of several rows with one key wins. A missing key and a row
// whose text is empty look the same to the caller.
template <class Row>
std::string_view Find(std::string_view key) {
    for (const Row& row : design::Rows<Row>())
        if (row.text_id == key) return row.text;
    return {};
}

// The word by which the talent texts call a unit; empty for a class of another race.
std::string_view TalentWord(SOLDIER_RACE race, SOLDIER_CLASS unit) {
    // Races outside Human to Undead end here, before the unit's own race is compared.
    if (race < SOLDIER_RACE::Human || race > SOLDIER_RACE::Undead) return {};
    // The talent texts count these two among the elves, too.
    const bool isGuest = race == SOLDIER_RACE::Elf && (unit == SOLDIER_CLASS::Core || unit == SOLDIER_CLASS::Sentry);
    if (!isGuest && SoldierRaceHelperClass::DetermindRace(unit) != race) return {};
    // These words are parts of keys, not display names: each must match the text_id in talent_text
    // letter for letter, blanks and capitals included. A unit that is not listed goes by its
    // NameOf.
    switch (unit) {
        case SOLDIER_CLASS::Gladiator: return "Infantry";
        case SOLDIER_CLASS::Centaurus: return "Centaur";
        case SOLDIER_CLASS::WingsRider: return "Wings Rider";
        case SOLDIER_CLASS::NecromancerMinion: return "Necromancer Minions";
        case SOLDIER_CLASS::BombBat: return "Boombat";
        case SOLDIER_CLASS::BombShip: return "BoomShip";
        case SOLDIER_CLASS::BombShipMinion: return "BoomShip Minions";
        default: return NameOf(unit);
    }
}

}  // namespace

std::string_view DesignHelper::GetDesignText(std::string_view id) {
    return Find<design::parameters_text>(id);
}
std::string_view DesignHelper::GetSoldierName(std::string_view textID) {
    return GetDesignText(textID);
}
std::string_view DesignHelper::GetDesignLanguageSoldierName(std::string_view textID) {
    return GetDesignText(textID);
}
std::string_view DesignHelper::GetSoldierDesc(std::string_view descTextID) {
    return Find<design::desc_unit>(descTextID);
}

std::string_view DesignHelper::GetSoldierTalentDescription(SOLDIER_RACE soldierRace, SOLDIER_CLASS soldierClass,
                                                           int level, int branchIndex) {
    // The key grows from left to right: level 2, branch 0 and Gladiator give "Talent 1 left
    // Infantry", level 3 and branch 1 give "Talent 2 right Infantry". Another level or branch adds
    // nothing, not even a blank. If TalentWord is empty, the shortened key is still looked up.
    std::string key = "Talent";
    if (level == 2) key += " 1";
    if (level == 3) key += " 2";
    if (branchIndex == 0) key += " left ";
    if (branchIndex == 1) key += " right ";
    return Find<design::talent_text>(key.append(TalentWord(soldierRace, soldierClass)));
}

std::string_view DesignHelper::GetDesignTutorialText(int textId) {
    const auto& rows = design::Rows<design::tutorial>();
    // textId is the position of the row, counted from 0, not a key in it.
    return textId >= 0 && textId < rows.size() ? rows[textId].text : std::string_view();
}

std::string_view DesignHelper::GetTutorialText_Welcome() {
    return GetDesignText(LANGUAGE_TEXT_ID::TUT_TEXT_1_ID);
}
std::string_view DesignHelper::GetTutorialText_Enemy() {
    return GetDesignText(LANGUAGE_TEXT_ID::TUT_TEXT_2_ID);
}
std::string_view DesignHelper::GetDesignTitleLuckyRefillText() {
    return GetDesignText(LANGUAGE_TEXT_ID::TITLE_LUCKY_REFILL);
}
std::string_view DesignHelper::GetDesignDescLuckyRefillText() {
    return GetDesignText(LANGUAGE_TEXT_ID::DESC_LUCKY_REFILL);
}

void DesignHelper::GetDesignLanguage(std::map<std::string, std::string>& texts) {
    // emplace never overwrites, so entries that the caller's map already held win too, and they
    // are logged like duplicates within the table.
    for (const design::parameters_text& row : design::Rows<design::parameters_text>())
        if (!texts.emplace(row.text_id, row.text).second) {
            Log::Warning("<>==### row.text_id: " + std::string(row.text_id));
            Log::Warning("<>==### Localization Init Error: a second text with this key");
        }
}

std::string DesignHelper::GetAdvicesRandom(Random& chance) {
    const int count = design::Rows<design::advices>().size();
    // The table serves only for its count; the text comes from TextOf. Tips are numbered from 1,
    // hence the + 1: with 11 rows a draw of 0.5 gives int(5.0) + 1 = 6, so "tips_text_6".
    const int tip = int(chance.Unit() * float(count - 1)) + 1;
    return TextOf("tips_text_" + std::to_string(tip));
}

std::string DesignHelper::GetUnitName(SOLDIER_CLASS soldierClass) {
    return TextOf("unit_text_" + Text::Lower(NameOf(soldierClass)));
}

std::string DesignHelper::GetDesignRankName(int rankId) {
    // Blanks around the name in the table would end up in the key and miss the text. Blanks inside
    // the name stay.
    std::string_view name = GetDesignRankData(rankId).name;
    while (name.ends_with(' ')) name.remove_suffix(1);
    while (name.starts_with(' ')) name.remove_prefix(1);
    return TextOf("ranking_" + Text::Lower(name));
}

std::string_view DesignHelper::GetDesignRandomBotName(int aiLevel) {
    const auto& rows = design::Rows<design::bot_name>();
    // Without a row there is nothing to draw from or to index.
    if (rows.size() == 0) return "Rival";
    const design::bot_name& row = rows[Random::Shared().Int(0, rows.size())];
    // Column 0 is the number of the row, column n the names of level n.
    const design::Column& column =
        design::TableOf<design::bot_name>::columns[aiLevel >= 2 && aiLevel <= 30 ? size_t(aiLevel) : 1];
    // The column is known only at run time, so the cell is reached by its byte offset within the
    // row. This holds only as long as columns 1 to 30 of bot_name are all of type Text.
    return *reinterpret_cast<const design::Text*>(reinterpret_cast<const std::byte*>(&row) + column.offset);
}

std::vector<std::string_view> DesignHelper::GetDesignAllCreditSpecialThank() {
    std::vector<std::string_view> credits;
    for (const design::special_thanks& row : design::Rows<design::special_thanks>()) credits.push_back(row.text);
    return credits;
}

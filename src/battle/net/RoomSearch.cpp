/*
 * Builds the condition for a room search and looks up a country in a list.
 */
#include "battle/net/RoomSearch.h"

#include "engine/core/Text.h"

// Both ends count: "C0", 10 and 3 give "C0 <= 13 AND C0 >= 7".
static std::string Around(const std::string& property, int64_t value, int offset) {
    return property + " <= " + std::to_string(value + offset) + " AND " + property +
           " >= " + std::to_string(value - offset);
}

std::string RoomSearch::Filter(const RemoteConfigController::FindMatchInfos& rules, Seeker seeker, int countOfRooms,
                               int roll) {
    if (countOfRooms < rules.room_count_enable_matching_condition) return "";
    if (roll <= rules.findFollowLevelPercent) return Around("C0", seeker.level, rules.max_level_offset);
    return Around("C1", seeker.trophies, rules.max_trophy_offset);
}

bool RoomSearch::IsCountryRestricted(std::string_view country, std::string_view list) {
    // Commas around both texts make whole entries match: "us" is not found in "aus,de".
    const auto betweenCommas = [](std::string_view text) { return "," + Text::Lower(text) + ","; };
    return !country.empty() && betweenCommas(list).find(betweenCommas(country)) != std::string::npos;
}

/*
 * Pays the login rewards row by row and tells the menu when to show them. The day counter in the
 * profile selects the row, and DailyCountdownManager says whether it is due. Claim checks both,
 * pays, then moves the counter and the date before it saves. EndTurn affects only the showing, not
 * the reward.
 */
#include "quests/rules/LoginCalendar.h"

#include <algorithm>

#include "foundation/TimeService.h"
#include "foundation/TutorialSteps.h"
#include "profile/ChangeProfile.h"
#include "profile/ProfileTimers.h"

namespace LoginCalendar {

int TodayIndex() {
    // The profile counts days from 1 and the table from 0: day 3 is row 2, and a 0 still gives the
    // first row.
    return std::max(0, PlayerData::Instance->GetCurrentDailyRewardCurrentDay() - 1);
}

bool IsAvailable() {
    return DailyCountdownManager::CheckNewDailyBonusAvaible();
}

bool IsTurn() {
    const PlayerData& profile = *PlayerData::Instance;
    return profile.PlayerDataFile->currenttutorialstep() >= TUTORIAL_MAIN_STEP::COMPLETED && IsAvailable() &&
           TimeService::GetCurrentTimeStamp() > profile.calendarRestsUntil;
}

void EndTurn() {
    PlayerData::Instance->calendarRestsUntil = DailyCountdownManager::GetDailyDateThrehold();
}

std::array<int, 5> TrophyBooks(const design::Daily_Reward& day) {
    return {day.Tome_Trophy_1, day.Tome_Trophy_2, day.Tome_Trophy_3, day.Tome_Trophy_4, day.Tome_Trophy_5};
}

bool Claim(int dayIndex) {
    // Also keeps a wrong index from the caller away from the table lookup below.
    if (dayIndex != TodayIndex() || !IsAvailable()) return false;
    PlayerData& profile = *PlayerData::Instance;
    const design::Daily_Reward& day = design::Rows<design::Daily_Reward>()[size_t(dayIndex)];
    if (day.Coin > 0) profile.AddCoin(day.Coin);
    if (day.Gem > 0) profile.AddGems(day.Gem);
    if (day.Talent_Stone > 0) profile.AddTalentStone(day.Talent_Stone);
    for (int level = 0; const int books : TrophyBooks(day)) {
        if (books > 0) profile.AddTrophyTomeBook(TROPHY_TOME_BOOK(level), books);
        // Counts on when a level has no books, because the position is the level: {0, 2, 0, 0, 0}
        // gives two books of level 1.
        ++level;
    }
    ChangeProfile().set_dailycurrentday(profile.PlayerDataFile->dailycurrentday() + 1);
    ChangeProfile().set_dailydatedaybegintimedata(DailyCountdownManager::GetDailyDateThrehold());
    profile.SavePlayerData(true);
    return true;
}

}  // namespace LoginCalendar

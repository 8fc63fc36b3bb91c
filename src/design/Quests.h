// Achievements, daily quests with their chests, and the login calendar, as designed: without anybody's progress.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "design/QuestTables.h"
#include "foundation/CharacterSoldierKind.h"
#include "save/userdata.pb.h"

// One achievement at one of its star levels, 0 to 2. Beyond them it is complete.
struct Achievement {
    int AchievementID = 0;
    std::string AchievementName;
    int StarLevel = 0;
    std::string Description;
    int GemeReward = 0;
    int MaxRequireProcess = 0;
    int ProcessCount = 0;
    bool GotReward = false;
};

namespace DesignHelper {

std::vector<userdata::AchievementData> GetDesignAllAchievementData();    // not begun
Achievement GetDesignAchievementData(int achievementID, int starLevel);  // empty for an unknown one
// Moves a record to another star level. Its progress stays; a complete one keeps its target and reward too.
void UpdateDesignDataAchievement(Achievement& result, int starLevel);

struct AchievementDescription {
    std::string_view descriptionText;  // English, with "[lv1]" to "[lv3]"
    int level1 = 0, level2 = 0, level3 = 0;
};
std::optional<AchievementDescription> GetDesignAchivementDescription(int achievementID);

using DailyQuests = std::vector<userdata::DailyQuestData>;
DailyQuests GetDesignAllDailyQuestData();
std::vector<DailyQuests> GetDesignAllDailyQuestDataFollowDifficulty();  // those that can be drawn
std::vector<userdata::DailyQuestChestData> GetDesignAllDailyQuestChestItems();

std::vector<design::Daily_Reward> GetDesignAllDailyReward();

// Tournaments have no design of their own.
CharacterSoldierKind GetDesignTournamentDailyUltimateCardReward(int id);
int GetMaxTournamentDaily();

}  // namespace DesignHelper

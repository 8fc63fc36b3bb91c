/*
 * Turns the rows of the quest, achievement and calendar tables into the records that the game
 * saves or shows. Quests and quest chests are copied into protobuf messages, whereas an
 * Achievement is filled in place by UpdateDesignDataAchievement, which can be called again when
 * its star level changes. Achievements are found by their position in the table, and an unknown
 * one gives an empty result or leaves the given one untouched.
 */
#include "design/Quests.h"

#include <algorithm>

#include "design/Chests.h"
#include "design/Lookup.h"
#include "engine/core/Log.h"

namespace {

// Must match the lv and Gem columns of the table, which are three each.
constexpr int STAR_LEVELS = 3;

userdata::DailyQuestData NewQuest(const design::daily_quest& row) {
    constexpr std::string_view TARGET_MARK = "[n]";
    std::string description(row.desc);
    // Every mark becomes a format placeholder: "Win [n] battles" turns into "Win {0} battles". The
    // search starts from the beginning each time and still ends, because the replacement does not
    // contain the mark.
    for (size_t mark; (mark = description.find(TARGET_MARK)) != description.npos;)
        description.replace(mark, TARGET_MARK.size(), "{0}");

    userdata::DailyQuestData quest;
    quest.set_id(row.daily_quest_id);
    quest.set_type(row.type);
    quest.set_group(row.quest_group);
    quest.set_name(std::string(row.name));
    quest.set_desc(description);
    quest.set_difficulty(row.difficulty);
    // A row may have a target of 0 and still pay coins; the quest then asks for 1.
    quest.set_requestvalue(std::max(1, row._value));
    quest.set_actpointgain(row.activity_gain);
    quest.set_coingain(row.coin_gain);
    return quest;
}

}  // namespace

namespace DesignHelper {

std::vector<userdata::AchievementData> GetDesignAllAchievementData() {
    std::vector<userdata::AchievementData> achievements;
    for (const design::Achievement& row : design::Rows<design::Achievement>())
        achievements.emplace_back().set_achievementid(row.id);
    return achievements;
}

Achievement GetDesignAchievementData(int achievementID, int starLevel) {
    if (design::RowAt<design::Achievement>(achievementID) == nullptr) return {};
    Achievement achievement;
    achievement.AchievementID = achievementID;
    // The position set above is what the update uses to find the row, so it has to be set first.
    UpdateDesignDataAchievement(achievement, starLevel);
    return achievement;
}

void UpdateDesignDataAchievement(Achievement& result, int starLevel) {
    const auto* row = design::RowAt<design::Achievement>(result.AchievementID);
    if (row == nullptr) return;
    // The row's own id replaces the position by which it was found. A later update finds the same
    // row only if ids equal positions, counted from 0.
    result.AchievementID = row->id;
    result.AchievementName = row->name;
    result.Description = row->desc;
    result.StarLevel = starLevel;
    // Star levels count from 0: level 0 aims at lv1 and level 2 at lv3. From 3 on there is no
    // further target, so the old target and gems stay and the reward counts as taken. A negative
    // level sets only the texts and the level.
    if (starLevel >= STAR_LEVELS) {
        result.GotReward = true;
    } else if (starLevel >= 0) {
        const int targets[] = {row->lv1, row->lv2, row->lv3}, gems[] = {row->Gem_1, row->Gem_2, row->Gem_3};
        result.MaxRequireProcess = targets[starLevel];
        result.GemeReward = gems[starLevel];
    }
}

std::optional<AchievementDescription> GetDesignAchivementDescription(int achievementID) {
    const auto* row = design::RowAt<design::Achievement>(achievementID);
    if (row == nullptr) return std::nullopt;
    return AchievementDescription{row->desc, row->lv1, row->lv2, row->lv3};
}

DailyQuests GetDesignAllDailyQuestData() {
    DailyQuests quests;
    for (const design::daily_quest& row : design::Rows<design::daily_quest>()) quests.push_back(NewQuest(row));
    return quests;
}

std::vector<DailyQuests> GetDesignAllDailyQuestDataFollowDifficulty() {
    std::vector<DailyQuests> byDifficulty;
    for (const design::daily_quest& row : design::Rows<design::daily_quest>()) {
        if (!CanBeDrawn(row)) continue;
        const auto difficulty = static_cast<size_t>(row.difficulty);
        // At most one list is added for each row, so a difficulty may exceed the highest so far by
        // one at most, starting from 0. Difficulties 0, 0, 1 give lists of two and one; after 0 a
        // 2 would make at() throw. Switched-off quests do not count, so each difficulty needs one
        // that can be drawn.
        if (difficulty >= byDifficulty.size()) byDifficulty.emplace_back();
        byDifficulty.at(difficulty).push_back(NewQuest(row));
    }
    return byDifficulty;
}

std::vector<userdata::DailyQuestChestData> GetDesignAllDailyQuestChestItems() {
    std::vector<userdata::DailyQuestChestData> chests;
    // Each chest gets exactly two rewards, in the order of the columns, with no card chosen yet.
    for (const design::daily_quest_treasure& row : design::Rows<design::daily_quest_treasure>()) {
        userdata::DailyQuestChestData& chest = chests.emplace_back();
        chest.set_id(row.id);
        chest.set_chesttypeid(row.chest);
        chest.set_requestactpoint(row.act_point_request);
        *chest.add_rewarditemlist() = NewReward(row.reward_1, row.value_1);
        *chest.add_rewarditemlist() = NewReward(row.reward_2, row.value_2);
    }
    return chests;
}

std::vector<design::Daily_Reward> GetDesignAllDailyReward() {
    const auto& days = design::Rows<design::Daily_Reward>();
    return {days.begin(), days.end()};
}

// The argument is ignored: every call gives this same card.
CharacterSoldierKind GetDesignTournamentDailyUltimateCardReward(int) {
    Log::Info("<>==### We Discard this GetDesignTournamentDailyUltimateCardReward Method");
    return {SOLDIER_RACE::Human, SOLDIER_CLASS::Swordman, SOLDIER_SKIN_TYPE::Ultimate};
}

int GetMaxTournamentDaily() {
    Log::Info("<>==### We Discard this GetMaxTournamentDaily Method");
    return 0;
}

}  // namespace DesignHelper

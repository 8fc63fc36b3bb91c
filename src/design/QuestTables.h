// Daily quests and their chests, achievements, and the login calendar.
#pragma once

#include "design/Tables.h"

namespace design {

DESIGN_TABLE(daily_quest, 1, int daily_quest_id, type, quest_group; Text name, desc;
             int _value, difficulty, activity_gain, coin_gain);
DESIGN_TABLE(daily_quest_treasure, 5, int id, chest, act_point_request, reward_1, value_1, reward_2, value_2);
DESIGN_TABLE(Achievement, 55, int id; Text name, desc; int lv1, lv2, lv3, Gem_1, Gem_2, Gem_3, avatar_hero, ggplay;
             Text ggplayid);
DESIGN_TABLE(Daily_Reward, 1, int ID; Text Day; int Talent_Stone, Coin, Tome_Trophy_1, Tome_Trophy_2, Tome_Trophy_3,
                                                Tome_Trophy_4, Tome_Trophy_5, Gem, Treasure_Chest);

// A quest that asks nothing and pays nothing is switched off.
inline bool CanBeDrawn(const daily_quest& quest) {
    return quest._value > 0 || quest.coin_gain > 0;
}

}  // namespace design

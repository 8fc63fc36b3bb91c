// What a player begins with.
#pragma once

#include "save/userdata.pb.h"

userdata::SavedPlayerData InitSavedPlayerData();

// Records that hold nothing yet.
userdata::DailyDealShopItem InitDailyDealShopItem();
userdata::DailyQuestData InitDailyQuestData();
userdata::DailyQuestChestData InitDailyQuestChestData();
userdata::GemPromotionItemData InitGemPromotionItemData();
userdata::PromotionLandPackShopItem InitPromotionLandPackShopItem();
userdata::PromotionLevelPackShopItem InitPromotionLevelPackShopItem();

// How many records each list holds, always.
struct ProfileSlots {
    static constexpr int DAILY_QUESTS = 13, DAILY_QUEST_CHESTS = 5;
    static constexpr int COIN_PROMOTIONS = 4, GEM_FIRST_PURCHASES = 6;
};

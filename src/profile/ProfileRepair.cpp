#include "profile/ProfileRepair.h"

#include <algorithm>

#include "design/Chests.h"
#include "design/Progression.h"
#include "design/Quests.h"
#include "foundation/GameSetting.h"
#include "foundation/TimeService.h"
#include "profile/NewProfile.h"
#include "profile/PlayerData.h"
#include "save/StoredCard.h"

using google::protobuf::RepeatedField;
using google::protobuf::RepeatedPtrField;

namespace {

class Repairs {
public:
    std::vector<std::string> made;

    void Say(const std::string& what) { made.push_back(what); }

    // For a pair of accessors: reads, and writes when the value lies outside.
    template <class Record, class Value>
    void Range(Record& record, const char* name, Value (Record::*read)() const, void (Record::*write)(Value),
               Value lowest, Value highest) {
        const Value value = (record.*read)(), inside = std::clamp(value, lowest, highest);
        if (value == inside) return;
        (record.*write)(inside);
        Say(std::string(name) + " " + std::to_string(value) + " became " + std::to_string(inside));
    }

    template <class Record>
    void Slots(const char* name, RepeatedPtrField<Record>& list, int count, const Record& empty) {
        if (list.size() == count) return;
        Say(std::string(name) + " held " + std::to_string(list.size()) + " of " + std::to_string(count) + " slots");
        while (list.size() < count) *list.Add() = empty;
        if (list.size() > count) list.DeleteSubrange(count, list.size() - count);
    }
    void Slots(const char* name, RepeatedField<int>& list, int count, int empty) {
        if (list.size() == count) return;
        Say(std::string(name) + " held " + std::to_string(list.size()) + " of " + std::to_string(count) + " entries");
        list.Resize(count, empty);
    }

    void Cards(const char* name, RepeatedPtrField<userdata::CharacterSoldierKind>& cards) {
        for (userdata::CharacterSoldierKind& card : cards) {
            const std::string which = std::string(name) + " " + std::to_string(card.soldierrace()) + "/" +
                                      std::to_string(card.soldierclass());
            TalentBranchIndices talents = getTalentBranchIndices(card);
            for (int& branch : talents)
                if (branch < 0 || branch > 3) branch = 0;
            if (card.talentbranchselectedindices_size() < GAME_SETTING::MAX_LEVEL ||
                talents != getTalentBranchIndices(card)) {
                SetTalentBranchIndices(card, talents);
                Say(which + ": talents put right");
            }
            constexpr int MANY = 1'000'000'000;
            Range(card, (which + " pieces").c_str(), &userdata::CharacterSoldierKind::currentownedcardpieces,
                  &userdata::CharacterSoldierKind::set_currentownedcardpieces, 0, MANY);
            Range(card, (which + " level").c_str(), &userdata::CharacterSoldierKind::cardupgradelevel,
                  &userdata::CharacterSoldierKind::set_cardupgradelevel, 1, GAME_SETTING::CARD_UPGRADE_MAX_LEVEL);
        }
    }
};

// They follow from level and rank. The last level keeps the need of the one before.
void RepairThresholds(userdata::SavedPlayerData& player, Repairs& repairs) {
    userdata::Ser_PlayerDesignData due = DesignHelper::GetDesignPlayerData(player.level(), player.rankid());
    const userdata::Ser_PlayerDesignData& stored = player.design_data();
    if (player.level() == GAME_SETTING::MAX_PLAYER_LEVEL && stored.nextlevelexppoint() > 0)
        due.set_nextlevelexppoint(stored.nextlevelexppoint());
    if (stored.SerializeAsString() == due.SerializeAsString()) return;
    if (player.has_design_data()) repairs.Say("Design_Data did not go with level and rank");
    *player.mutable_design_data() = due;
}

void RepairChestCycle(userdata::SavedPlayerData& player, Repairs& repairs) {
    const int count = player.currentwinningchestcount();
    if (count >= 0 && DesignHelper::GetDesignWinningChestId(player.currentwinningchestcycleid(), count) >= 0) return;
    repairs.Say("chest cycle " + std::to_string(player.currentwinningchestcycleid()) + " has no chest " +
                std::to_string(count));
    const int cycle = DesignHelper::GetDesignWinningCycleId(player.trophyexp());
    player.set_currentwinningchestcount(0);
    player.set_currentwinningchestcycleid(cycle);
    player.set_currentmaxwinningchestincycle(DesignHelper::GetDesignMaxWinningChestInCycle(cycle));
}

}  // namespace

std::vector<std::string> Repair(userdata::SavedPlayerData& player) {
    using Player = userdata::SavedPlayerData;
    Repairs repairs;
#define RANGE(Name, field, lowest, highest) \
    repairs.Range(player, Name, &Player::field, &Player::set_##field, lowest, highest)
    RANGE("Level", level, 1, GAME_SETTING::MAX_PLAYER_LEVEL);
    RANGE("LevelXP", levelxp, int64_t{0}, INT64_MAX / 2);
    RANGE("Money", money, 0, INT32_MAX);
    RANGE("Coin", coin, 0, INT32_MAX);
    RANGE("TalentStone", talentstone, 0, INT32_MAX);
    RANGE("TrophyEXP", trophyexp, 0, INT32_MAX);
    RANGE("RankID", rankid, 0, GAME_SETTING::MAX_RANK_LEVEL - 1);
    RANGE("RankLevel", ranklevel, 0, 2);
    RANGE("ContinuousWinCount", continuouswincount, 0, 118);
    RANGE("CurrentTutorialStep", currenttutorialstep, -1, 100);
    RANGE("WinnerAnnouncerIndex", winnerannouncerindex, 1, INT32_MAX);
    RANGE("DailyCurrentDay", dailycurrentday, 1, INT32_MAX);
    RANGE("ShopCardGoldenCurrentDayCount", shopcardgoldencurrentdaycount, -1,
          GAME_SETTING::SHOP_CARD_GOLDEN_MAX_ITEM_IN_CYCLE - 1);
    RANGE("MaxRemainStaminaForEnterBattle", maxremainstaminaforenterbattle, 0, INT32_MAX);
    RANGE("RemainStaminaForEnterBattle", remainstaminaforenterbattle, 0, player.maxremainstaminaforenterbattle());
#undef RANGE

    for (int i = player.unlockmap_size() - 1; i >= 0; --i) {
        if (player.unlockmap(i) >= 0 && player.unlockmap(i) <= static_cast<int>(MINI_MAP::SPACETOWN)) continue;
        repairs.Say("UnlockMap: no arena " + std::to_string(player.unlockmap(i)));
        player.mutable_unlockmap()->erase(player.mutable_unlockmap()->begin() + i);
    }
    if (player.unlockmap_size() == 0) {
        player.add_unlockmap(static_cast<int>(DesignHelper::GetCurrentMapBaseOnTrophyExp(player.trophyexp())));
        repairs.Say("UnlockMap: empty");
    }
    const int bonusCards = std::min(player.bonussoldierraces_size(), player.bonussoldierclasses_size());
    player.mutable_bonussoldierraces()->Truncate(bonusCards);
    player.mutable_bonussoldierclasses()->Truncate(bonusCards);
    repairs.Cards("card", *player.mutable_equippedskintypes());

    userdata::CharacterSoldierKind noCard;
    WriteCard({}, noCard);
    repairs.Slots("DailyDealSlotDatas", *player.mutable_dailydealslotdatas(), GAME_SETTING::MAX_DAILY_DEAL_SLOT,
                  InitDailyDealShopItem());
    repairs.Slots("CurrentDailyQuestItemData", *player.mutable_currentdailyquestitemdata(), ProfileSlots::DAILY_QUESTS,
                  InitDailyQuestData());
    repairs.Slots("CurrentDailyQuestChests", *player.mutable_currentdailyquestchests(),
                  ProfileSlots::DAILY_QUEST_CHESTS, InitDailyQuestChestData());
    repairs.Slots("CurrentWinningChestItems", *player.mutable_currentwinningchestitems(),
                  GAME_SETTING::MAX_WINNING_CHEST_ITEMS, userdata::WinningChestItemData());
    repairs.Slots("ShopCardGoldenItems", *player.mutable_shopcardgoldenitems(),
                  GAME_SETTING::SHOP_CARD_GOLDEN_MAX_ITEM_IN_CYCLE, noCard);
    repairs.Slots("CoinPromotionLastShowTimes", *player.mutable_coinpromotionlastshowtimes(),
                  ProfileSlots::COIN_PROMOTIONS, TimeService::GetCurrentTimeStamp());
    repairs.Slots("CurrentGemPromotionFirstPurchaseItems", *player.mutable_currentgempromotionfirstpurchaseitems(),
                  ProfileSlots::GEM_FIRST_PURCHASES, -1);
    const std::vector<userdata::AchievementData> achievements = DesignHelper::GetDesignAllAchievementData();
    for (int id = player.playerachievement_size(); id < std::ssize(achievements); ++id)
        *player.add_playerachievement() = achievements[size_t(id)];
    for (userdata::WinningChestItemData& chest : *player.mutable_currentwinningchestitems())
        repairs.Range(chest, "chest slot state", &userdata::WinningChestItemData::state,
                      &userdata::WinningChestItemData::set_state, 0, 5);

    RepairThresholds(player, repairs);
    RepairChestCycle(player, repairs);
    if (!player.has_currentgempromotionitem()) *player.mutable_currentgempromotionitem() = InitGemPromotionItemData();
    if (!player.has_currentpromotionlandpackshopitem())
        *player.mutable_currentpromotionlandpackshopitem() = InitPromotionLandPackShopItem();
    if (!player.has_currentpromotionlevelpackshopitem())
        *player.mutable_currentpromotionlevelpackshopitem() = InitPromotionLevelPackShopItem();
    return std::move(repairs.made);
}

std::vector<std::string> Repair(userdata::PlayerDecks& decks) {
    Repairs repairs;
    repairs.Slots("Decks", *decks.mutable_decks(), PlayerData::SOLDIER_DECK_TOTAL, userdata::SoldierEquippedSlotDeck());
    for (userdata::SoldierEquippedSlotDeck& deck : *decks.mutable_decks()) {
        repairs.Slots("RACES", *deck.mutable_races(), PlayerData::SOLDIER_SLOT_TOTAL, 0);
        repairs.Slots("CLASSES", *deck.mutable_classes(), PlayerData::SOLDIER_SLOT_TOTAL, 0);
        repairs.Slots("SKINS", *deck.mutable_skins(), PlayerData::SOLDIER_SLOT_TOTAL, 0);
        for (int slot = 0; slot < PlayerData::SOLDIER_SLOT_TOTAL; ++slot) {
            const int race = deck.races(slot), soldierClass = deck.classes(slot), skin = deck.skins(slot);
            if (NameOf(SOLDIER_RACE(race)).empty() || NameOf(SOLDIER_CLASS(soldierClass)).empty()) {
                repairs.Say("slot " + std::to_string(slot + 1) + ": unknown card " + std::to_string(race) + "/" +
                            std::to_string(soldierClass) + " left out");
                deck.set_races(slot, 0);
                deck.set_classes(slot, 0);
            }
            if (NameOf(SOLDIER_SKIN_TYPE(skin)).empty()) {
                repairs.Say("slot " + std::to_string(slot + 1) + ": unknown skin " + std::to_string(skin));
                deck.set_skins(slot, 0);
            }
        }
    }
    repairs.Range(decks, "DeckActiveIndex", &userdata::PlayerDecks::deckactiveindex,
                  &userdata::PlayerDecks::set_deckactiveindex, 0, PlayerData::SOLDIER_DECK_TOTAL - 1);
    return std::move(repairs.made);
}

#include "profile/ProfileRepair.h"

#include <algorithm>
#include <cctype>

#include "design/Cards.h"
#include "design/Chests.h"
#include "design/Progression.h"
#include "design/Quests.h"
#include "design/ShopTables.h"
#include "engine/core/Log.h"
#include "foundation/GameSetting.h"
#include "foundation/TimeService.h"
#include "profile/NewProfile.h"
#include "profile/PlayerData.h"
#include "profile/StoredLimits.h"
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
    if (count >= 0 && DesignHelper::GetDesignWinningChestId(player.currentwinningchestcycleid(), count) >= 0)
        return player.set_currentmaxwinningchestincycle(
            DesignHelper::GetDesignMaxWinningChestInCycle(player.currentwinningchestcycleid()));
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
    repairs.made = BringInside(player);
    const auto isOfId = [](unsigned char c) { return std::isalnum(c) || c == '-' || c == '_'; };
    if (!std::ranges::all_of(player.firebaseuserid(), isOfId)) {
        player.clear_firebaseuserid();
        repairs.Say("FirebaseUserID: no account has such an id");
    }
    repairs.Range(player, "RemainStaminaForEnterBattle", &Player::remainstaminaforenterbattle,
                  &Player::set_remainstaminaforenterbattle, 0, player.maxremainstaminaforenterbattle());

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
        if (chest.chestid() < 0) {
            chest.Clear();
            repairs.Say("a slot held no chest that exists");
        }
    if (player.bonuswinningchestitemdata().chestid() < 0) {
        player.clear_bonuswinningchestitemdata();
        repairs.Say("the chest just won does not exist");
    }

    RepairThresholds(player, repairs);
    RepairChestCycle(player, repairs);
    if (!player.has_currentgempromotionitem()) *player.mutable_currentgempromotionitem() = InitGemPromotionItemData();
    if (!player.has_currentpromotionlandpackshopitem())
        *player.mutable_currentpromotionlandpackshopitem() = InitPromotionLandPackShopItem();
    if (!player.has_currentpromotionlevelpackshopitem())
        *player.mutable_currentpromotionlevelpackshopitem() = InitPromotionLevelPackShopItem();
    return std::move(repairs.made);
}

// Of those that can be collected. Null: no card.
static const CharacterSoldierKind* CardOf(SOLDIER_CLASS soldierClass) {
    const auto& cards = ALL_AVAILABLE_CHARACTER_CARDS::CHARACTERS;
    const auto card = std::ranges::find(cards, soldierClass, &CharacterSoldierKind::SoldierClass);
    return card == cards.end() ? nullptr : &*card;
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
            const CharacterSoldierKind* const card = CardOf(SOLDIER_CLASS(soldierClass));
            if (soldierClass != 0 && (!card || int(card->SoldierRace) != race)) {
                repairs.Say("slot " + std::to_string(slot + 1) + ": no card " + std::to_string(race) + "/" +
                            std::to_string(soldierClass) + (card ? ", its race put right" : ", left out"));
                deck.set_races(slot, card ? int(card->SoldierRace) : 0);
                if (!card) deck.set_classes(slot, 0);
            }
            if (NameOf(SOLDIER_SKIN_TYPE(skin)).empty()) {
                repairs.Say("slot " + std::to_string(slot + 1) + ": unknown skin " + std::to_string(skin));
                deck.set_skins(slot, 0);
            }
        }
    }
    for (std::string& repair : BringInside(decks)) repairs.made.push_back(std::move(repair));
    return std::move(repairs.made);
}

void RepairToTables(userdata::SavedPlayerData& player) {
    for (const std::string& repair : Repair(player)) Log::Warning("profile: " + repair);
}

bool IsOfLaterVersion(const userdata::SavedPlayerStuffData* stuff) {
    return stuff != nullptr && stuff->gameversion() > GAME_SETTING::LASTEST_VERSION;
}

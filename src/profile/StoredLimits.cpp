#include "profile/StoredLimits.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "design/ChestTables.h"
#include "design/Chests.h"
#include "design/ShopTables.h"
#include "engine/core/Text.h"
#include "foundation/GameSetting.h"
#include "foundation/OthersWords.h"
#include "save/userdata.pb.h"

using google::protobuf::Descriptor;
using google::protobuf::FieldDescriptor;
using google::protobuf::Message;
using google::protobuf::Reflection;

namespace {

constexpr int64_t MOST = INT32_MAX, MANY = 1'000'000'000, LONG = 1'000'000'000'000'000'000;
constexpr int HOURS_OF_YEAR = 8784;
constexpr size_t LONGEST_TEXT = 500;  // bytes: what is said in battles must fit into a line

template <class E>
int Last() {
    return EnumNames<E>::All().back().value;
}
template <class Row>
int LastRow() {
    return design::Rows<Row>().size() - 1;
}

struct Limits {
    const char* field;
    int64_t lowest, highest;  // of a text: letters
};

// -1 stands for "none" where it is the lowest.
std::vector<Limits> LimitsNow() {
    const int look = LastRow<design::chest_list>(), arena = Last<MINI_MAP>(), chest = DesignHelper::CHEST_COUNT - 1;
    return {
        {"SavedPlayerData.LevelXP", 0, LONG},
        {"SavedPlayerData.Level", 1, GAME_SETTING::MAX_PLAYER_LEVEL},
        {"SavedPlayerData.TrophyEXP", 0, MOST},
        {"SavedPlayerData.TrophyEXPHighest", 0, MOST},
        {"SavedPlayerData.Money", 0, MOST},
        {"SavedPlayerData.Coin", 0, MOST},
        {"SavedPlayerData.TalentStone", 0, MOST},
        {"SavedPlayerData.NumBreakWall", 0, MANY},
        {"SavedPlayerData.NumBreakCastle", 0, MANY},
        {"SavedPlayerData.BonusExp", 0, MANY},
        {"SavedPlayerData.BonusMoney", 0, MANY},
        {"SavedPlayerData.BonusTrophy", -MANY, MANY},
        {"SavedPlayerData.BonusCoin", 0, MANY},
        {"SavedPlayerData.BonusWallBreaks", 0, MANY},
        {"SavedPlayerData.PrevUseXpTomeBook", -1, Last<XP_TOME_BOOK>()},
        {"SavedPlayerData.PrevUseTrophyTomeBook", -1, Last<TROPHY_TOME_BOOK>()},
        {"SavedPlayerData.DailyCurrentDay", 1, MANY},
        {"SavedPlayerData.RankID", 0, GAME_SETTING::MAX_RANK_LEVEL - 1},
        {"SavedPlayerData.RankLevel", 0, 2},
        {"SavedPlayerData.ContinuousWinCount", 0, 118},
        {"SavedPlayerData.ContinuousLoseCount", 0, MANY},
        {"SavedPlayerData.AIRankContinuousWinCount", -MANY, MANY},
        {"SavedPlayerData.CurrentDailyQuestActPoint", 0, MANY},
        {"SavedPlayerData.CurrentTutorialStep", -1, 100},
        {"SavedPlayerData.CurrentTutorialSubStep", 0, MANY},
        {"SavedPlayerData.TotalWin", 0, MANY},
        {"SavedPlayerData.TotalLose", 0, MANY},
        {"SavedPlayerData.LoseCountForRanking", 0, MANY},
        {"SavedPlayerData.TotalPlayedTimeTicks", 0, LONG},
        {"SavedPlayerData.LastTimeFirstWinInDay", 0, LONG},
        {"SavedPlayerData.CurrentCoinPromotionId", -1, LastRow<design::coin_offer>()},
        {"SavedPlayerData.CurrentCoinPromotionRate", 0, 100},
        {"SavedPlayerData.CurrentWinningChestRewardThisDay", 0, MANY},
        {"SavedPlayerData.SelectedMiniMap", 0, arena},
        {"SavedPlayerData.HighestUnlockedMap", 0, arena},
        {"SavedPlayerData.LandMaxUnlocked", 0, arena},
        {"SavedPlayerData.BreakWallChestCurrentStep", 0, MANY},
        {"SavedPlayerData.BreakWallChestMaxStep", 0, MANY},
        {"SavedPlayerData.BreakWallChestRewardId", -1, look},
        {"SavedPlayerData.BreakWallChestRewardedCount", 0, MANY},
        {"SavedPlayerData.MaxRemainStaminaForEnterBattle", 0, MOST},
        {"SavedPlayerData.RemainStaminaForEnterBattle", 0, MOST},
        {"SavedPlayerData.ShopCardGoldenCurrentDayCount", -1, GAME_SETTING::SHOP_CARD_GOLDEN_MAX_ITEM_IN_CYCLE - 1},
        {"SavedPlayerData.LandPackTimeNextShow", 0, HOURS_OF_YEAR},
        {"SavedPlayerData.LevelPackTimeNextShow", 0, HOURS_OF_YEAR},
        {"SavedPlayerData.ChangeNameTimes", 0, MANY},
        {"SavedPlayerData.countShowRate", 0, MANY},
        {"SavedPlayerData.numBattleADay", 0, MANY},
        {"SavedPlayerData.SyncStorageNumberBattles", 0, MANY},
        {"SavedPlayerData.WinnerAnnouncerIndex", 1, MANY},
        {"SavedPlayerData.PlayerName", 0, OthersWords::LONGEST_NAME},

        {"CharacterSoldierKind.SoldierSkinType", 0, Last<SOLDIER_SKIN_TYPE>()},
        {"CharacterSoldierKind.CurrentOwnedCardPieces", 0, MANY},
        {"CharacterSoldierKind.CardUpgradeLevel", 0, GAME_SETTING::CARD_UPGRADE_MAX_LEVEL},
        {"CharacterSolderTrackingInfo.TotalPickToBattle", 0, MANY},
        {"CharacterSolderTrackingInfo.TotalDeploy", 0, MANY},
        {"PlayerUsageUnit.NumberUsage", 0, MANY},
        {"XpTomeBookData.number", 0, MANY},
        {"TrophyTomeBookData.number", 0, MANY},
        {"AchievementData.CurrentLevel", 0, 3},
        {"AchievementData.CurrentProcessCount", 0, MANY},

        {"WinningChestItemData.ChestId", -1, chest},
        {"WinningChestItemData.LandId", 0, arena},
        {"WinningChestItemData.RewardCoin", 0, MANY},
        {"WinningChestItemData.FastBuyPrice", 0, MANY},
        {"WinningChestItemData.State", 0, 5},
        {"WinningChestItemData.TutorialChestId", -1, LastRow<design::turorial_Chest>()},

        {"DailyQuestData.RequestValue", 0, MANY},
        {"DailyQuestData.CurrentValue", 0, MANY},
        {"DailyQuestData.ActPointGain", 0, MANY},
        {"DailyQuestData.CoinGain", 0, MANY},
        {"DailyQuestData.State", 0, 3},
        {"DailyQuestChestData.ChestTypeId", 0, look},
        {"DailyQuestChestData.RequestActPoint", 0, MANY},
        {"DailyQuestChestData.RealRequestActPoint", 0, MANY},
        {"DailyQuestChestData.State", 0, 2},
        {"RewardItem.Value", 0, MANY},
        {"News.What", 0, userdata::News::Kind_MAX},
        {"News.Level", 0, GAME_SETTING::MAX_PLAYER_LEVEL},
        {"News.ChestTypeId", 0, look},

        {"PromotionLandPackShopItem.PromotionId", -1, LastRow<design::promo_land_pack>()},
        {"PromotionLandPackShopItem.ChestTypeId", -1, look},
        {"PromotionLandPackShopItem.RewardCoin", 0, MANY},
        {"PromotionLandPackShopItem.FirstTimeShowDuration", 0, HOURS_OF_YEAR},
        {"PromotionLandPackShopItem.NormalShowDuration", 0, HOURS_OF_YEAR},
        {"PromotionLevelPackShopItem.PromotionId", -1, LastRow<design::promo_exp_offer>()},
        {"PromotionLevelPackShopItem.ChestTypeId", -1, look},
        {"PromotionLevelPackShopItem.RewardCoin", 0, MANY},
        {"PromotionLevelPackShopItem.RewardGem", 0, MANY},
        {"PromotionLevelPackShopItem.HoursDuration", 0, HOURS_OF_YEAR},
        {"PromotionLevelPackShopItem.HoursAvailableAgain", 0, HOURS_OF_YEAR},
        {"DailyDealShopItem.ChestTypeId", 0, look},
        {"DailyDealShopItem.CoinPrice", 0, MANY},
        {"DailyDealShopItem.GemPrice", 0, MANY},
        {"DailyDealShopItem.Value", 0, MANY},
        {"DailyDealShopItem.LandId", 0, arena},
        {"GemPromotionItemData.CycleId", -1, LastRow<design::gem_offer_cycle>()},
        {"GemPromotionItemData.DisplayDuration", -1, HOURS_OF_YEAR},
        {"GemPromotionItemData.WaitingDuration", -1, HOURS_OF_YEAR},
        {"GemPromotionItemData.OfferOffRate", 0, 100},

        {"SavedPlayerStuffData.Level", 0, MANY},
        {"SavedPlayerStuffData.LevelXp", 0, LONG},
        {"SavedPlayerStuffData.SyncXp", 0, LONG},
        {"SavedPlayerStuffData.SyncGameProcessPerBattle", 0, MANY},
        {"PlayerDecks.DeckActiveIndex", 0, 2},
    };
}

class Walk {
public:
    Walk() {
        const auto& file = *userdata::SavedPlayerData::descriptor()->file();
        for (const Limits& limits : LimitsNow()) {
            const std::string name = limits.field;
            const size_t dot = name.find('.');
            const Descriptor* const record = file.FindMessageTypeByName(name.substr(0, dot));
            limits_.emplace(record->FindFieldByName(name.substr(dot + 1)), limits);
        }
    }

    void Through(Message& record, const std::string& path) {
        const Descriptor& type = *record.GetDescriptor();
        for (int i = 0; i < type.field_count(); ++i) Visit(record, type.field(i), path + type.field(i)->name());
    }

    std::vector<std::string> told;

private:
    void Visit(Message& record, const FieldDescriptor* field, const std::string& path) {
        const Reflection& fields = *record.GetReflection();
        if (field->cpp_type() == FieldDescriptor::CPPTYPE_MESSAGE) {
            if (!field->is_repeated()) {
                if (fields.HasField(record, field)) Through(*fields.MutableMessage(&record, field), path + ".");
                return;
            }
            for (int i = 0; i < fields.FieldSize(record, field); ++i)
                Through(*fields.MutableRepeatedMessage(&record, field, i), path + "[" + std::to_string(i) + "].");
        } else if (!field->is_repeated()) {
            BringInside(record, fields, field, path);
        }
    }

    void BringInside(Message& record, const Reflection& fields, const FieldDescriptor* field, const std::string& path) {
        switch (field->cpp_type()) {
            case FieldDescriptor::CPPTYPE_FLOAT:
                if (std::isfinite(fields.GetFloat(record, field))) return;
                fields.SetFloat(&record, field, 0);
                return told.push_back(path + " was no number");
            case FieldDescriptor::CPPTYPE_STRING: {
                const std::string text = fields.GetString(record, field);
                const auto limits = limits_.find(field);
                const size_t letters = limits != limits_.end() ? size_t(limits->second.highest) : LONGEST_TEXT;
                if (text.size() <= LONGEST_TEXT && ::Text::CountLetters(text) <= letters) return;
                std::string shorter = text.substr(0, LONGEST_TEXT - 1);
                ::Text::MakeValid(shorter);
                fields.SetString(&record, field, std::string(::Text::FirstLetters(shorter, letters)));
                return told.push_back(path + " was " + std::to_string(text.size()) + " bytes long");
            }
            default: break;
        }
        const auto limits = limits_.find(field);
        if (limits == limits_.end()) return;
        const auto [name, lowest, highest] = limits->second;
        const int64_t value = Read(record, fields, field);
        if (value >= lowest && value <= highest) return;
        // A kind that nobody knows is near to none.
        const int64_t inside =
            field->cpp_type() == FieldDescriptor::CPPTYPE_ENUM ? 0 : std::clamp(value, lowest, highest);
        Write(record, fields, field, inside);
        told.push_back(path + " " + std::to_string(value) + " became " + std::to_string(inside));
    }

    static int64_t Read(const Message& record, const Reflection& fields, const FieldDescriptor* field) {
        if (field->cpp_type() == FieldDescriptor::CPPTYPE_INT64) return fields.GetInt64(record, field);
        if (field->cpp_type() == FieldDescriptor::CPPTYPE_ENUM) return fields.GetEnumValue(record, field);
        return fields.GetInt32(record, field);
    }
    static void Write(Message& record, const Reflection& fields, const FieldDescriptor* field, int64_t value) {
        if (field->cpp_type() == FieldDescriptor::CPPTYPE_INT64) return fields.SetInt64(&record, field, value);
        if (field->cpp_type() == FieldDescriptor::CPPTYPE_ENUM) return fields.SetEnumValue(&record, field, int(value));
        fields.SetInt32(&record, field, int(value));
    }

    std::map<const FieldDescriptor*, Limits> limits_;
};

}  // namespace

std::vector<std::string> BringInside(Message& record) {
    Walk walk;
    walk.Through(record, "");
    return std::move(walk.told);
}

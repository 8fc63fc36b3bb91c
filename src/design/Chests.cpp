/*
 * Rolls the contents of chests and translates between chest names, ids and table rows.
 * GetDesignChestInfo finds the treasure table by id and its row by land, then Roll draws the coins
 * and passes each rarity's pieces to SplitCard, which appends them to the chest as separate
 * rewards. Random numbers come from the caller's generator, so the order of the draws is part of
 * the outcome. The remaining functions read single cells or rows of the smaller chest tables.
 */
#include "design/Chests.h"

#include <algorithm>

#include "design/ChestTables.h"
#include "design/Lookup.h"
#include "design/Parameters.h"
#include "design/RowNames.h"
#include "design/WareNames.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "save/StoredCard.h"

using namespace DesignHelper;
using userdata::RewardItem;

namespace {

// The bonus is typed in by hand, and everybody sees the sum.
int WithBonus(int drawn, int bonus) {
    // Adding in 64 bits keeps a huge bonus from overflowing before the clamp. 50 with a bonus of
    // -80 gives 1, and 900,000 with 200,000 gives 1,000,000.
    constexpr int64_t MOST = 1'000'000;
    return int(std::clamp<int64_t>(int64_t{drawn} + bonus, 1, MOST));
}

template <class Treasure>
ChestDesignInfo Roll(int id, const Treasure& row, const ChestBonus& bonus, Random& chance) {
    // Two different ids are stored: the treasure table's own and the row's chest_id. The land is
    // the row's, which can be lower than the one asked for.
    ChestDesignInfo chest{id, row.land_id, row.chest_id, static_cast<float>(row.unlock_hour), {}};
    // Both bounds must be positive for the chest to hold coins; a bonus alone doesn't add any.
    if (row.min_coin > 0 && row.max_coin > 0)
        chest._reward_item_list.push_back(
            NewReward(RewardItem::COIN, WithBonus(chance.Int(row.min_coin, row.max_coin), bonus.coins)));

    struct {
        int common = 1, rare = 1, epic = 1, immortal = 1;
    } parts;
    // Decided at compile time for each table, so treasure_1, which lacks these columns, still
    // compiles and keeps the ones above. The values are assigned by position and must follow the
    // order of the struct's members.
    if constexpr (requires { row.split_common; })
        parts = {row.split_common, row.split_rare, row.split_epic, row.split_immortal};
    const auto add = [&](RewardItem::RewardItemID rarity, int pieces, int more, int partCount) {
        // A rarity the row leaves at 0 stays out of the chest whatever its bonus. The bonus is
        // applied before splitting, so the parts share it.
        if (pieces > 0) SplitCard(WithBonus(pieces, more), partCount, rarity, chest, chance);
    };
    add(RewardItem::CHARACTER_PIECE_COMMON, row.common_piece, bonus.common, parts.common);
    add(RewardItem::CHARACTER_PIECE_RARE, row.rare_piece, bonus.rare, parts.rare);
    // Epic and immortal pieces take no bonus, though WithBonus still limits their number.
    add(RewardItem::CHARACTER_PIECE_EPIC, row.epic_piece, 0, parts.epic);
    add(RewardItem::CHARACTER_PIECE_IMMOTAL, row.immortal_piece, 0, parts.immortal);
    return chest;
}

int IdInName(std::string_view name, const char* complaint) {
    // A name with no underscore is quietly taken as no chest; only one with an underscore but no
    // number after it is logged. Both give -1, an id that matches no treasure table.
    if (name.find('_') == name.npos) return -1;
    const std::optional<int> id = design::IdInName(name);
    if (!id) Log::Warning(complaint);
    return id.value_or(-1);
}

TomeChances TomeChancesFrom(int firstRow) {
    TomeChances chances;
    // Reads as many consecutive rows as TomeChances has entries, so the table must reach that far
    // past firstRow.
    for (int& percent : chances) percent = design::Rows<design::treasure_tome_chance>()[firstRow++].chance;
    return chances;
}

float AchievementTreasurePercent(design::AchievementTreasureRow row) {
    return static_cast<float>(design::Rows<design::achievement_treasure>()[static_cast<int>(row)].chance);
}

}  // namespace

int ChestDesignInfo::Coins() const {
    // Takes the first coin reward. Roll adds at most one, at the front.
    for (const RewardItem& reward : _reward_item_list)
        if (reward.id() == RewardItem::COIN) return reward.value();
    return 0;
}

namespace DesignHelper {

RewardItem NewReward(int rewardId, int value) {
    RewardItem reward;
    reward.set_id(rewardId);
    reward.set_value(value);
    // Writes a default card into every reward, coins included, so soldierkind is filled in for all
    // of them.
    WriteCard({}, *reward.mutable_soldierkind());
    return reward;
}

ChestDesignInfo GetDesignChestInfo(int id, int land_id, Random& chance) {
    ChestDesignInfo chest;
    design::ForEachTreasure([&]<class Treasure>(int treasure, Treasure) {
        // Every table is visited, but only the one with the wanted id is read. An unknown id, or a
        // land without a row, leaves the default chest to be returned.
        if (treasure != id) return;
        // Lands above the highest one with chests get that land's row instead of nothing.
        if (const Treasure* row = design::FirstRow(&Treasure::land_id, std::min(land_id, HIGHEST_CHEST_LAND)))
            chest = Roll(id, *row, GetChestBonus(ConvertChestIdToChestName(id)), chance);
    });
    return chest;
}

void SplitCard(int numCard, int numItem, int itemId, ChestDesignInfo& chestInfo, Random& chance) {
    // A part is meant to hold at least a tenth of the pieces. Splitting 50 into 3: smallest is 5,
    // the first draw is from 5 to 25, say 20; the next from 5 to 15, say 10; the last part takes
    // the remaining 20.
    const int smallest = std::max(1, numCard / 10);
    for (int left = numCard, parts = numItem; parts > 0 && left > 0; --parts) {
        // Near the end smallest can exceed left / 2 and even left, so the draw is capped at what
        // remains. It is made in the last pass too, where its result goes unused; moving it would
        // change how much is drawn from chance.
        const int drawn = std::min(chance.Int(smallest, left / 2), left);
        const int part = parts == 1 ? left : drawn;
        chestInfo._reward_item_list.push_back(NewReward(itemId, part));
        // The parts add up to numCard if numItem is at least 1. When the pieces run out early
        // there are fewer rewards than numItem, but none is empty.
        left -= part;
    }
}

int ConvertChestNameToId(std::string_view chestName) {
    return IdInName(chestName, "Get chest id from name error!");
}
int ConvertWinningCycleNameToId(std::string_view chestName) {
    return IdInName(chestName, "Get winning cycle id from name error!");
}
std::string ConvertChestIdToChestName(int id) {
    // Reverses ConvertChestNameToId: id 3 becomes "treasure_4". GetDesignChestInfo looks up
    // bonuses under this name.
    return "treasure_" + std::to_string(id + 1);
}
std::string ConvertWinningCycleIdToChestName(int id) {
    return "cycle_" + std::to_string(id + 1);
}

int GetDesignGetChestFastOpenPriceRatio() {
    return design::Value(design::ParameterRow::OPEN_WINNING_CHEST_MINUTE_PER_GEM);
}

std::string GetRewardChestNameFromID(int id) {
    return LocalizeChestName(GetRewardUnlocalizeChestNameFromID(id));
}
std::string_view GetRewardUnlocalizeChestNameFromID(int id) {
    // The id here belongs to chest_list, the kind of chest, and not to a treasure table. An id
    // without a row gives an empty name.
    const auto* type = design::RowAt<design::chest_list>(id);
    return type != nullptr ? type->name : "";
}
std::string_view GetRewardChestSubNameFromID(int id) {
    const auto* type = design::RowAt<design::chest_list>(id);
    return type != nullptr ? type->text_purchase_board : "";
}

ChestDesignInfo GetDesignBreakWallChestRewardChestID(int land_id, Random& chance) {
    const design::Text name = design::Rows<design::star_chest_rule>()[0].treasure_id;
    // If the cell names no chest, the id is -1 and the result is a default chest with no rewards.
    return GetDesignChestInfo(ConvertChestNameToId(name), land_id, chance);
}
int GetDesignBreakWallMaxStep() {
    return design::Rows<design::star_chest_rule>()[0].star_require;
}

int GetDesignLevelUpChestID(int levelUpRewardId) {
    // Uses the same row lookup as the reward items below, so one levelUpRewardId gives a chest and
    // rewards that belong together.
    return design::NearestRow<design::levelup_treasure>(levelUpRewardId).chest;
}
RewardItems GetDesignLevelUpChestRewardItems(int levelUpRewardId) {
    const auto& row = design::NearestRow<design::levelup_treasure>(levelUpRewardId);
    // Both rewards are returned unconditionally, even if a value is 0.
    return {NewReward(row.reward_1, row.value_1), NewReward(row.reward_2, row.value_2)};
}

TomeChances GetDesignShopXpTreasureBookItems() {
    return TomeChancesFrom(0);
}
TomeChances GetDesignShopTrophyTreasureBookItems() {
    // The trophy book's rows start at index 5 of the table that the XP book reads from index 0.
    return TomeChancesFrom(5);
}
float GetDesignAchievementTreasureTomeBundlePercent() {
    // This and the three below return the cell as it stands, converted to float but not divided by
    // 100.
    return AchievementTreasurePercent(design::AchievementTreasureRow::TOME_BUNDLE);
}
float GetDesignAchievementTreasureAvatarBundlePercent() {
    return AchievementTreasurePercent(design::AchievementTreasureRow::AVATAR_BUNDLE);
}
float GetDesignAchievementTreasureTomeOfXpPercent() {
    return AchievementTreasurePercent(design::AchievementTreasureRow::TOME_OF_XP);
}
float GetDesignAchievementTreasureTomeOfTrophyPercent() {
    return AchievementTreasurePercent(design::AchievementTreasureRow::TOME_OF_TROPHY);
}

}  // namespace DesignHelper

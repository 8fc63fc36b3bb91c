#include "design/Chests.h"

#include <algorithm>
#include <array>

#include "design/Parameters.h"
#include "engine/core/Random.h"
#include "engine/core/Text.h"
#include "foundation/TutorialSteps.h"

using userdata::RewardItem;

namespace {

constexpr int HIGHEST_CHEST_LAND = 3;  // later lands have its chests

void AddReward(ChestDesignInfo& chest, RewardItem::RewardItemID id, int value) {
    RewardItem& reward = chest._reward_item_list.emplace_back();
    reward.set_id(id);
    reward.set_value(value);
    reward.mutable_soldierkind()->set_cardupgradelevel(1);
}

// Cuts the pieces into parts of different sizes: each will go to a card of its own.
void SplitCard(int pieces, int parts, RewardItem::RewardItemID id, ChestDesignInfo& chest) {
    const int smallest = std::max(1, pieces / 10);
    for (; parts > 0 && pieces > 0; --parts) {
        const int part = parts == 1 ? pieces : Random::Shared().Int(smallest, std::max(smallest, pieces / 2));
        AddReward(chest, id, std::min(part, pieces));
        pieces -= part;
    }
}

template <class Treasure>
ChestDesignInfo Roll(int id, int land) {
    ChestDesignInfo chest;
    const auto& rows = design::Rows<Treasure>();
    const auto row = std::find_if(rows.begin(), rows.end(), [&](const Treasure& r) { return r.land_id == land; });
    if (row == rows.end()) return chest;
    chest._id = id;
    chest._land_id = land;
    chest._chest_type_id = row->chest_id;
    chest._unlock_hours = static_cast<float>(row->unlock_hour);
    if (row->min_coin > 0 && row->max_coin > 0)
        AddReward(chest, RewardItem::COIN, Random::Shared().Int(row->min_coin, row->max_coin));
    int common = 1, rare = 1, epic = 1, immortal = 1;
    if constexpr (requires { row->split_common; }) {
        common = row->split_common;
        rare = row->split_rare;
        epic = row->split_epic;
        immortal = row->split_immortal;
    }
    SplitCard(row->common_piece, common, RewardItem::CHARACTER_PIECE_COMMON, chest);
    SplitCard(row->rare_piece, rare, RewardItem::CHARACTER_PIECE_RARE, chest);
    SplitCard(row->epic_piece, epic, RewardItem::CHARACTER_PIECE_EPIC, chest);
    SplitCard(row->immortal_piece, immortal, RewardItem::CHARACTER_PIECE_IMMOTAL, chest);
    return chest;
}

using Roller = ChestDesignInfo (*)(int id, int land);
constexpr Roller ROLLERS[] = {
    Roll<design::treasure_1>,  Roll<design::treasure_2>,  Roll<design::treasure_3>,  Roll<design::treasure_4>,
    Roll<design::treasure_5>,  Roll<design::treasure_6>,  Roll<design::treasure_7>,  Roll<design::treasure_8>,
    Roll<design::treasure_9>,  Roll<design::treasure_10>, Roll<design::treasure_11>, Roll<design::treasure_12>,
    Roll<design::treasure_13>, Roll<design::treasure_14>,
};

constexpr int CHESTS_IN_ROW = 20;

template <class Cycle>
int ChestInCycle(int position) {
    const auto& rows = design::Rows<Cycle>();
    if (position < 0 || position >= rows.size() * CHESTS_IN_ROW) return -1;
    const Cycle& r = rows[position / CHESTS_IN_ROW];
    const std::array<design::Text, CHESTS_IN_ROW> names = {
        r.reward_1,  r.reward_2,  r.reward_3,  r.reward_4,  r.reward_5,  r.reward_6,  r.reward_7,
        r.reward_8,  r.reward_9,  r.reward_10, r.reward_11, r.reward_12, r.reward_13, r.reward_14,
        r.reward_15, r.reward_16, r.reward_17, r.reward_18, r.reward_19, r.reward_20};
    return DesignHelper::ConvertChestNameToId(names[static_cast<size_t>(position % CHESTS_IN_ROW)]);
}

}  // namespace

int ChestDesignInfo::Coins() const {
    for (const RewardItem& reward : _reward_item_list)
        if (reward.id() == RewardItem::COIN) return reward.value();
    return 0;
}

namespace DesignHelper {

ChestDesignInfo GetDesignChestInfo(int id, int land_id) {
    if (id < 0 || id >= static_cast<int>(std::size(ROLLERS))) return {};
    return ROLLERS[id](id, std::min(land_id, HIGHEST_CHEST_LAND));
}

int ConvertChestNameToId(std::string_view chestName) {
    const size_t mark = chestName.find('_');
    return mark == chestName.npos ? -1 : Text::ToInt(chestName.substr(mark + 1), 0) - 1;
}

int GetDesignGetChestFastOpenPriceRatio() {
    return design::Value(design::Parameter::OPEN_WINNING_CHEST_MINUTE_PER_GEM);
}

int GetDesignWinningCycleId(int trophyExp) {
    const auto& cycles = design::Rows<design::general_cycle>();
    for (int i = cycles.size() - 1; i >= 0; --i)
        if (cycles[i].trophy_require <= trophyExp) return ConvertChestNameToId(cycles[i].cycle);
    return -1;
}

int GetDesignMaxWinningChestInCycle(int cycleId) {
    if (cycleId == 0) return CHESTS_IN_ROW * design::Rows<design::cycle_1>().size();
    if (cycleId == 1) return CHESTS_IN_ROW * design::Rows<design::cycle_2>().size();
    return 0;
}

int GetDesignWinningChestId(int currentCycleId, int currentCount) {
    if (currentCycleId == 0) return ChestInCycle<design::cycle_1>(currentCount);
    if (currentCycleId == 1) return ChestInCycle<design::cycle_2>(currentCount);
    return -1;
}

std::optional<int> GetDesignTutorialChestIndex(int tutorialStep) {
    using Step = TUTORIAL_MAIN_STEP;
    constexpr int LAST_STEPS[] = {Step::MENU_1, Step::MENU_2, Step::MENU_3, Step::BATTLE_4, Step::BATTLE_5};
    for (int i = 0; i < static_cast<int>(std::size(LAST_STEPS)); ++i)
        if (tutorialStep <= LAST_STEPS[i]) return i;
    return std::nullopt;
}

ChestDesignInfo GetDesignTutorialChest(int index, int land_id) {
    return GetDesignChestInfo(ConvertChestNameToId(design::Rows<design::turorial_Chest>()[index].treasure_id), land_id);
}

ChestDesignInfo GetDesignBreakWallChestRewardChestID(int land_id) {
    return GetDesignChestInfo(ConvertChestNameToId(design::Rows<design::star_chest_rule>()[0].treasure_id), land_id);
}

int GetDesignBreakWallMaxStep() {
    return design::Rows<design::star_chest_rule>()[0].star_require;
}

}  // namespace DesignHelper

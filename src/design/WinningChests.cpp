// Which chest a victory brings: one of a cycle, or one of the tutorial's.
#include <algorithm>

#include "design/ChestTables.h"
#include "design/Chests.h"
#include "design/Lookup.h"
#include "foundation/TutorialSteps.h"
#include "profile/PlayerData.h"

using namespace DesignHelper;
using design::CHESTS_IN_CYCLE_ROW;
using userdata::RewardItem;

namespace {

template <class Cycle>
std::string_view ChestInCycle(int row, int column) {
    const Cycle* chests = design::RowAt<Cycle>(row);
    if (chests == nullptr || column < 0 || column >= CHESTS_IN_CYCLE_ROW) return {};
    return ChestsOf(*chests)[static_cast<size_t>(column)];
}

using Step = TUTORIAL_MAIN_STEP;
constexpr int LAST_STEP_OF_CHEST[] = {Step::MENU_1, Step::MENU_2, Step::MENU_3, Step::BATTLE_4, Step::BATTLE_5};
constexpr int TUTORIAL_CHESTS = std::size(LAST_STEP_OF_CHEST);
constexpr int CHEST_OF_OWNED_CARD = 1, CHEST_OF_RARE_CARD = 3;

// TUTORIAL_CHESTS: they are all given.
int TutorialChestOfPlayer() {
    const int step = PlayerData::Instance->PlayerDataFile->currenttutorialstep();
    return static_cast<int>(std::ranges::count_if(LAST_STEP_OF_CHEST, [&](int last) { return last < step; }));
}

ChestDesignInfo RollTutorialChest(int tutorialChest, Random& chance) {
    const design::Text name = design::Rows<design::turorial_Chest>()[tutorialChest].treasure_id;
    return GetDesignChestInfo(ConvertWinningCycleNameToId(name), int(PlayerData::Instance->GetCurrentMap()), chance);
}

// Out of the common pieces, and in front of them. A rare first card makes those after it rare too.
void SetPiecesAside(int tutorialChest, RewardItems& rewards) {
    auto common = std::ranges::find(rewards, RewardItem::CHARACTER_PIECE_COMMON, &RewardItem::id);
    if (common == rewards.end()) return;
    const auto& row = design::Rows<design::turorial_Chest>()[tutorialChest];
    const bool isRare = tutorialChest == CHEST_OF_RARE_CARD && row.new_character_1 > 0;

    RewardItems aside;
    for (const int pieces : {row.new_character_4, row.new_character_3, row.new_character_2, row.new_character_1}) {
        if (pieces <= 0) continue;
        aside.push_back(NewReward(isRare ? RewardItem::CHARACTER_PIECE_RARE : common->id(), pieces));
        aside.back().set_neednewcard(tutorialChest != CHEST_OF_OWNED_CARD);
        common->set_value(common->value() - pieces);
    }
    if (common->value() < 1) common = rewards.erase(common);
    rewards.insert(common, aside.begin(), aside.end());
}

}  // namespace

namespace DesignHelper {

int GetDesignWinningCycleId(int trophyExp) {
    const auto* band = design::RowReachedWith<design::general_cycle>(trophyExp);
    return band != nullptr ? ConvertWinningCycleNameToId(band->cycle) : -1;
}

int GetDesignMaxWinningChestInCycle(int cycleId) {
    if (cycleId == 0) return CHESTS_IN_CYCLE_ROW * design::Rows<design::cycle_1>().size();
    if (cycleId == 1) return CHESTS_IN_CYCLE_ROW * design::Rows<design::cycle_2>().size();
    return 0;
}

int GetDesignWinningChestId(int currentCycleId, int currentCount) {
    const int row = currentCount / CHESTS_IN_CYCLE_ROW, column = currentCount % CHESTS_IN_CYCLE_ROW;
    if (currentCycleId == 0) return ConvertWinningCycleNameToId(GetDesignWinningChestCycle1NameIdAtColumn(row, column));
    if (currentCycleId == 1) return ConvertWinningCycleNameToId(GetDesignWinningChestCycle2NameIdAtColumn(row, column));
    return -1;
}

std::string_view GetDesignWinningChestCycle1NameIdAtColumn(int row, int column) {
    return ChestInCycle<design::cycle_1>(row, column);
}
std::string_view GetDesignWinningChestCycle2NameIdAtColumn(int row, int column) {
    return ChestInCycle<design::cycle_2>(row, column);
}

std::optional<ChestDesignInfo> GetDesignTutorialChestInfo(int tutorialChestId, Random& chance) {
    if (tutorialChestId < 0) tutorialChestId = TutorialChestOfPlayer();
    if (tutorialChestId >= TUTORIAL_CHESTS) return std::nullopt;
    ChestDesignInfo chest = RollTutorialChest(tutorialChestId, chance);
    SetPiecesAside(tutorialChestId, chest._reward_item_list);
    return chest;
}

void GetDesignTutorialWinningChest(Random& chance) {
    const int tutorialChest = TutorialChestOfPlayer();
    if (tutorialChest >= TUTORIAL_CHESTS) return;
    const ChestDesignInfo chest = RollTutorialChest(tutorialChest, chance);
    PlayerData::Instance->SetPendingChest(chest, chest._land_id, tutorialChest);
}

}  // namespace DesignHelper

/*
 * Picks and rolls the chest that belongs to a point in the tutorial. The player's saved step is
 * turned into a chest index, that index chooses a design row, and the row's treasure name is
 * rolled for the player's current map. One entry point hands the chest back with pieces split off
 * for particular cards, the other stores the plain roll in the profile as pending.
 */
#include "profile/TutorialChests.h"

#include <algorithm>

#include "design/ChestTables.h"
#include "foundation/TutorialSteps.h"
#include "profile/PlayerData.h"

using namespace DesignHelper;
using userdata::RewardItem;

namespace {

using Step = TUTORIAL_MAIN_STEP;
// Must stay in ascending order, because the number of entries below the player's step serves as
// the chest index. A step equal to MENU_1 gives chest 0, the step after it chest 1.
constexpr int LAST_STEP_OF_CHEST[] = {Step::MENU_1, Step::MENU_2, Step::MENU_3, Step::BATTLE_4, Step::BATTLE_5};
constexpr int TUTORIAL_CHESTS = std::size(LAST_STEP_OF_CHEST);
constexpr int CHEST_OF_OWNED_CARD = 1, CHEST_OF_RARE_CARD = 3;

// TUTORIAL_CHESTS: they are all given.
int TutorialChestOfPlayer() {
    const int step = PlayerData::Instance->PlayerDataFile->currenttutorialstep();
    return static_cast<int>(std::ranges::count_if(LAST_STEP_OF_CHEST, [&](int last) { return last < step; }));
}

// Callers check tutorialChest against TUTORIAL_CHESTS first, as it indexes the design rows
// directly.
ChestDesignInfo RollTutorialChest(int tutorialChest, Random& chance) {
    const design::Text name = design::Rows<design::turorial_Chest>()[tutorialChest].treasure_id;
    return GetDesignChestInfo(ConvertWinningCycleNameToId(name), int(PlayerData::Instance->GetCurrentMap()), chance);
}

// Out of the common pieces, and in front of them. A rare first card makes those after it rare too.
void SetPiecesAside(int tutorialChest, RewardItems& rewards) {
    // A chest without common pieces is left as it was rolled.
    auto common = std::ranges::find(rewards, RewardItem::CHARACTER_PIECE_COMMON, &RewardItem::id);
    if (common == rewards.end()) return;
    const auto& row = design::Rows<design::turorial_Chest>()[tutorialChest];
    const bool isRare = tutorialChest == CHEST_OF_RARE_CARD && row.new_character_1 > 0;

    RewardItems aside;
    for (const int pieces : {row.new_character_4, row.new_character_3, row.new_character_2, row.new_character_1}) {
        if (pieces <= 0) continue;
        aside.push_back(NewReward(isRare ? RewardItem::CHARACTER_PIECE_RARE : common->id(), pieces));
        aside.back().set_neednewcard(tutorialChest != CHEST_OF_OWNED_CARD);
        // The split keeps the total: 20 common pieces with 6 and 4 set aside leave 10.
        common->set_value(common->value() - pieces);
    }
    // Erase before insert: erase returns the next position, so the new rewards land where the
    // common ones stood.
    if (common->value() < 1) common = rewards.erase(common);
    rewards.insert(common, aside.begin(), aside.end());
}

}  // namespace

namespace DesignHelper {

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

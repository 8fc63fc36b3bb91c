/*
 * Follows a new player through the tutorial and checks which character pieces its chests hold. A
 * chest is asked for either with -1, which takes the one of the current step, or by its own
 * number, which works at a later step too. The step in the profile therefore has to be set before
 * a request with -1.
 */
#include "profile/TutorialChests.h"

#include "design/NewPlayer.h"
#include "foundation/TutorialSteps.h"

using namespace DesignHelper;
using userdata::RewardItem;
using TutorialChests = NewPlayer;

TEST_F(TutorialChests, TheTutorialSetsPiecesAside) {
    constexpr int COMMON = RewardItem::CHARACTER_PIECE_COMMON, RARE = RewardItem::CHARACTER_PIECE_RARE;
    using Pieces = std::vector<std::tuple<int, int, bool>>;  // id, how many, of a new card
    const std::pair<int, Pieces> cases[] = {
        {TUTORIAL_MAIN_STEP::MENU_1, {{COMMON, 3, true}, {COMMON, 1, true}}},
        {TUTORIAL_MAIN_STEP::MENU_2, {{COMMON, 1, false}, {COMMON, 3, false}}},
        {TUTORIAL_MAIN_STEP::BATTLE_3, {{COMMON, 1, true}, {COMMON, 3, false}}},
        {TUTORIAL_MAIN_STEP::BATTLE_4, {{RARE, 2, true}, {COMMON, 2, false}}},
    };
    for (const auto& [step, expected] : cases) {
        Player().set_currenttutorialstep(step);
        // value() throws if the step has no chest, so a missing one fails the test here.
        const ChestDesignInfo chest = GetDesignTutorialChestInfo(-1, chance).value();
        Pieces pieces;
        // Coins are left out. The rest is compared in order, so the same pieces in another
        // sequence would fail.
        for (const RewardItem& reward : chest._reward_item_list)
            if (reward.id() != RewardItem::COIN) pieces.emplace_back(reward.id(), reward.value(), reward.neednewcard());
        EXPECT_EQ(pieces, expected) << "step " << step;
    }
    Player().set_currenttutorialstep(TUTORIAL_MAIN_STEP::BATTLE_5);
    GetDesignTutorialWinningChest(chance);
    Player().set_currenttutorialstep(TUTORIAL_MAIN_STEP::BATTLE_6);
    GetDesignTutorialWinningChest(chance);
    EXPECT_EQ(Player().bonuswinningchestitemdata().tutorialchestid(), 4);
    EXPECT_EQ(Player().bonuswinningchestitemdata().chestid(), 1);
    EXPECT_FALSE(GetDesignTutorialChestInfo(-1, chance));
    EXPECT_TRUE(GetDesignTutorialChestInfo(4, chance)) << "a chest in a slot outlives its step";
}

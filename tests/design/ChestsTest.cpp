/*
 * Checks what chests give. Contents are rolled by chance from tables, so tests open a chest many
 * times and check what must hold on each roll: exact sums of pieces by rarity, a limit on the
 * number of parts and a range for coins. Other tests cover the chest chosen for a victory, the
 * bonus from remote settings and the names. A chest's id is one less than the number in its name,
 * so treasure_4 has id 3.
 */
#include "design/Chests.h"

#include <map>

#include <gmock/gmock.h>

#include "EditedTables.h"
#include "NewPlayer.h"
#include "design/ChestTables.h"
#include "engine/core/Log.h"
#include "online/FirebaseModuleManagerController.h"
#include "online/RemoteConfigController.h"
#include "profile/RewardCards.h"

using namespace DesignHelper;
using userdata::RewardItem;
using Chests = NewPlayer;

TEST_F(Chests, PartsAddUpToWhatTheTableGives) {
    struct Case {
        const char* chest;
        int land;
        std::map<int, int> pieces;
        size_t mostRewards;
    };
    const Case cases[] = {
        {"treasure_1", 0, {{RewardItem::CHARACTER_PIECE_COMMON, 4}}, 2},
        {"treasure_2", 2, {{RewardItem::CHARACTER_PIECE_COMMON, 9}, {RewardItem::CHARACTER_PIECE_RARE, 1}}, 5},
        {"treasure_8",
         4,
         {{RewardItem::CHARACTER_PIECE_COMMON, 394},
          {RewardItem::CHARACTER_PIECE_RARE, 65},
          {RewardItem::CHARACTER_PIECE_EPIC, 11}},
         9},
        {"treasure_10", 1, {{RewardItem::CHARACTER_PIECE_IMMOTAL, 1}}, 1},
    };
    for (const Case& c : cases)
        for (int roll = 0; roll < 200; ++roll) {
            const ChestDesignInfo chest = GetDesignChestInfo(ConvertChestNameToId(c.chest), c.land, chance);
            std::map<int, int> pieces;
            for (const RewardItem& reward : chest._reward_item_list) {
                EXPECT_GT(reward.value(), 0) << c.chest;
                // Coins are left out of the sums. The map must then match exactly, so a kind of
                // piece that the case does not list fails too.
                if (reward.id() != RewardItem::COIN) pieces[reward.id()] += reward.value();
            }
            ASSERT_EQ(pieces, c.pieces) << c.chest;
            ASSERT_LE(chest._reward_item_list.size(), c.mostRewards) << c.chest;
        }
    // Id 14 would be treasure_15, which does not exist; the answer is a chest without rewards.
    EXPECT_TRUE(GetDesignChestInfo(14, 0, chance)._reward_item_list.empty());
}

TEST_F(Chests, VictoriesFollowTheCycleOfTheScore) {
    EXPECT_EQ(GetDesignWinningCycleId(399), 0);
    EXPECT_EQ(GetDesignWinningCycleId(400), 1);
    EXPECT_EQ(GetDesignWinningChestId(0, 2), 2);
    // A row holds 20 chests, so 90 = 4 * 20 + 10 is the eleventh chest of the fifth row. A count
    // past the end of the cycle, such as the 240 below, gives -1.
    EXPECT_EQ(GetDesignWinningChestId(1, 90), 7) << "fifth row, eleventh chest";
    EXPECT_EQ(GetDesignWinningChestId(0, 240), -1);
}

// CHEST_ROLLS=100000 rolls longer.
TEST_F(Chests, EveryChestInEveryLandStaysWithinItsTable) {
    const char* wanted = std::getenv("CHEST_ROLLS");
    const int rolls = wanted != nullptr ? std::atoi(wanted) : 1000;
    // Runs once per treasure table, with the row type as template argument. An ASSERT leaves just
    // this lambda, so the other tables are still checked.
    design::ForEachTreasure([&]<class Treasure>(int id, Treasure) {
        for (int land = 0; land < 5; ++land) {
            SCOPED_TRACE(ConvertChestIdToChestName(id) + " in land " + std::to_string(land));
            // Land 4 shares the row of land 3.
            const Treasure& row = design::Rows<Treasure>()[std::min(land, 3)];
            const std::array<int, 4> pieces = {row.common_piece, row.rare_piece, row.epic_piece, row.immortal_piece};
            // A table without split columns gives each rarity in one part at most.
            std::array<int, 4> mostParts = {1, 1, 1, 1};
            if constexpr (requires { row.split_common; })
                mostParts = {row.split_common, row.split_rare, row.split_epic, row.split_immortal};
            for (int roll = 0; roll < rolls; ++roll) {
                const ChestDesignInfo chest = GetDesignChestInfo(id, land, chance);
                ASSERT_GE(chest.Coins(), row.min_coin);
                // max_coin itself is not reached: 10 and 20 would allow 10 to 19. If both are
                // equal, that one amount is allowed.
                ASSERT_LE(chest.Coins(), std::max(row.min_coin, row.max_coin - 1));
                std::array<int, 4> sums{}, parts{};
                for (const RewardItem& reward : chest._reward_item_list) {
                    ASSERT_GT(reward.value(), 0);
                    const std::optional<SOLDIER_RARITY_TYPE> rarity = RarityOfPieces(reward.id());
                    if (!rarity) continue;
                    sums[size_t(*rarity)] += reward.value();
                    ASSERT_LE(++parts[size_t(*rarity)], mostParts[size_t(*rarity)]);
                }
                ASSERT_EQ(sums, pieces);
            }
        }
    });
}

TEST_F(Chests, ACutIntoManyPartsKeepsTheTotal) {
    for (int pieces = 1; pieces < 120; ++pieces)
        for (int parts = 1; parts < 14; ++parts) {
            ChestDesignInfo chest;
            // Covers more parts than pieces as well: 1 piece cut into 13 parts must still add up
            // to 1.
            SplitCard(pieces, parts, RewardItem::CHARACTER_PIECE_RARE, chest, chance);
            int sum = 0;
            for (const RewardItem& part : chest._reward_item_list) sum += part.value();
            ASSERT_EQ(sum, pieces) << parts << " parts";
        }
}

TEST_F(Chests, RemoteSettingsAddOnlyToWhatIsThere) {
    const auto backend = Object::Create("backend")->Add<FirebaseModuleManagerController>();
    backend->RemoteConfig_GC = Object::Create("settings")->Add<RemoteConfigController>();
    backend->RemoteConfig_GC->Activate(
        {{"treasure_2_coin", "1000"}, {"treasure_2_common", "30"}, {"treasure_2_rare", "5"}});
    const auto totals = [&](int id, int land) {
        std::map<int, int> sums;
        for (const RewardItem& reward : GetDesignChestInfo(id, land, chance)._reward_item_list)
            sums[reward.id()] += reward.value();
        return sums;
    };
    // The settings name treasure_2, which is id 1, so id 2 keeps its 9 common pieces. In land 0
    // the table gives 5 common pieces, which makes 35, but no rare one, so the bonus of 5 is not
    // added. Land 2 gives 1 rare piece, which makes 6.
    EXPECT_GT(totals(1, 0)[RewardItem::COIN], 1000);
    EXPECT_EQ(totals(1, 0)[RewardItem::CHARACTER_PIECE_COMMON], 35);
    EXPECT_EQ(totals(1, 0)[RewardItem::CHARACTER_PIECE_RARE], 0);
    EXPECT_EQ(totals(1, 2)[RewardItem::CHARACTER_PIECE_RARE], 6);
    EXPECT_EQ(totals(2, 0)[RewardItem::CHARACTER_PIECE_COMMON], 9);

    // Slips of who has typed them in.
    for (const int slip : {-500, INT32_MIN, INT32_MAX}) {
        const std::string bonus = std::to_string(slip);
        backend->RemoteConfig_GC->Activate({{"treasure_2_coin", bonus}, {"treasure_2_common", bonus}});
        // The sum is held between 1 and 1,000,000. A bonus of -500 would take 5 pieces below zero,
        // and INT32_MAX plus 5 does not fit an int.
        const int expected = slip < 0 ? 1 : 1'000'000;
        EXPECT_EQ(totals(1, 0)[RewardItem::COIN], expected) << slip;
        EXPECT_EQ(totals(1, 0)[RewardItem::CHARACTER_PIECE_COMMON], expected) << slip;
    }
}

TEST_F(Chests, NamesAndNumbers) {
    // The number may have spaces around it and a further part behind it. A name without an
    // underscore gives -1 quietly, while one with an underscore but no number also logs a
    // complaint.
    const std::tuple<const char*, int, int> cases[] = {
        {"treasure_4", 3, 0}, {"treasure_ 12 _old", 11, 0}, {"treasure", -1, 0}, {"treasure_", -1, 1}, {"a_b", -1, 1}};
    for (const auto& [name, id, complaints] : cases) {
        int lines = 0;
        Log::SinkGuard guard([&](LogLevel, std::string_view) { ++lines; });
        EXPECT_EQ(ConvertChestNameToId(name), id) << name;
        EXPECT_EQ(lines, complaints) << name;
    }
    // Golden CHEST is recognised in spite of its capitals and gets the translated text; Odd Chest
    // is not and comes back as it stands.
    const EditedTables tables({{"chest_list", 3, "name", "Golden CHEST"}, {"chest_list", 5, "name", "Odd Chest"}});
    EXPECT_EQ(GetRewardChestNameFromID(3), LocalizeService::Instance->GetText("open_chest_gold"));
    EXPECT_EQ(GetRewardChestNameFromID(5), "Odd Chest");
    EXPECT_EQ(GetRewardChestNameFromID(-1), "");
}

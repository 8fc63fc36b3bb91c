/*
 * Checks that a new set of design tables is taken over whole or not at all. The shipped tables
 * must be accepted as they are. Each case then spoils them in one or two cells, and the set must
 * be refused with one logged line that names the fault, while the tables in use stay as they were.
 */
#include <gmock/gmock.h>

#include "EditedTables.h"
#include "design/Chests.h"
#include "engine/core/Log.h"

TEST(Bundle, TheShippedTablesPassTheCheck) {
    // Without edits the set passes, so the refusals in the next test are due to the edits.
    EXPECT_TRUE(design::ReplaceTables(ShippedWith({})));
}

TEST(Bundle, WhatReadersRelyOnIsCheckedBeforeAnythingChanges) {
    // An edit names a table, a row, a column and the new text. The fault may show elsewhere than
    // in the edited cell: setting coin_gain in row 0 of daily_quest is reported for row 2, and
    // renaming a land in land_unlock is reported as rows that Drop lacks.
    const std::pair<std::vector<CellEdit>, const char*> cases[] = {
        {{{"parameters", 33, "value", "0"}}, "parameters, row 33: must be above 0"},
        {{{"Swordman", 1, "Size", "1000000"}}, "Swordman, row 1: no squad has the size 1000000"},
        {{{"Summary_human", 0, "rarity", "holy"}}, "Summary_human, row 0: no rarity holy"},
        {{{"Rank", 3, "max_trophy", "5"}}, "Rank, row 3: trophies must not fall"},
        {{{"land_unlock", 1, "name", "Ice_berg"}}, "land_unlock, row 1: no land Ice_berg"},
        {{{"land_unlock", 3, "name", "spacetown"}}, "Drop lacks the rows of spacetown"},
        {{{"treasure_14", 2, "land_id", "1"}}, "treasure_14: no row for land 2"},
        {{{"treasure_1", 0, "chest_id", "13"}}, "treasure_1, row 0: chest_list has no row 13"},
        {{{"cycle_2", 24, "reward_20", "treasure_15"}}, "cycle_2, row 24: no chest treasure_15"},
        {{{"turorial_Chest", 4, "treasure_id", "treasure_"}}, "turorial_Chest, row 4: no chest"},
        {{{"general_cycle", 3, "cycle", "cycle_3"}}, "no cycle cycle_3"},
        {{{"general_cycle", 0, "trophy_require", "1"}}, "a new player has no cycle"},
        {{{"daily_quest_treasure", 1, "reward_2", "1004"}}, "no reward 1004"},
        {{{"Achievement", 54, "id", "55"}}, "Achievement, row 54"},
        {{{"daily_quest", 2, "difficulty", "2"}}, "daily_quest, row 2: out of order"},
        {{{"daily_quest", 87, "difficulty", "-1"}}, "daily_quest, row 87: out of order"},
        {{{"daily_quest", 0, "coin_gain", "0"}}, "daily_quest, row 2: out of order"},
        {{{"iap", 88, "name", "coin reserve 2"}}, "iap, row 88: no chest"},
        {{{"iap", 46, "id_store", "none"}}, "iap, row 46: no product"},
        {{{"iap", 54, "price", "-60"}}, "iap, row 54: amount or price"},
        {{{"upgrade_epic_price", 2, "piece_require", "0"}}, "upgrade_epic_price, row 2: asks for no pieces"},
        {{{"upgrade_rare_price", 1, "coin_require", "-50"}}, "upgrade_rare_price, row 1: amount or price"},
        {{{"Drop", 0, "plus_trophy_1", "-25"}}, "Drop, row 0: amount or price"},
        {{{"daily_deal_chest_offer", 2, "cost_gem", "-1"}}, "daily_deal_chest_offer, row 2: amount or price"},
        {{{"daily_deal_piece", 3, "max_land_2", "60000"}}, "daily_deal_piece, row 3: amount or price"},
        {{{"coin_offer", 1, "coin_id", "60"}}, "iap has no id 60"},
        {{{"coin_offer", 1, "max_off_rate", "120"}}, "no discount"},
        {{{"promo_exp_offer", 3, "treasure_id", "treasure_0"}}, "promo_exp_offer, row 3: no chest"},
        {{{"daily_deal_chest_offer", 11, "offer_treasure", "gold"}}, "no chest gold"},
        {{{"gem_offer_cycle", 4, "buy_next_cycle", "10"}}, "leads to the missing row 10"},
        {{{"gem_offer_cycle", 6, "offer_1", "-1"}, {"gem_offer_cycle", 7, "offer_1", "-1"}},
         "row 6: the chain reaches no offer"},
        {{{"gem_offer_cycle", 9, "offer_1", "-1"}}, "row 9: the chain reaches no offer"},
    };
    // Taken by copy, since an edit is added below.
    for (auto [edits, fault] : cases) {
        std::vector<std::string> lines;
        Log::SinkGuard guard([&](LogLevel, std::string_view line) { lines.emplace_back(line); });
        // This edit rides along with the bad one. The step count of 12 expected below shows that
        // it was not applied either.
        edits.push_back({"star_chest_rule", 0, "star_require", "13"});
        EXPECT_FALSE(design::ReplaceTables(ShippedWith(edits))) << fault;
        // Exactly one line is allowed, so a refusal must not bring further complaints with it.
        EXPECT_THAT(lines, testing::ElementsAre(testing::HasSubstr(fault)));
        EXPECT_EQ(DesignHelper::GetDesignBreakWallMaxStep(), 12) << fault;
    }
}

/*
 * Checks that Repair leaves a profile or a set of decks fit to play with. One test damages an
 * encoded record at random and repairs whatever still decodes; the other two write chosen bad
 * values, call Repair once and read the same fields back. Repair works in place, and for a profile
 * it also returns a list, which is empty when there was nothing to mend.
 */
#include "profile/ProfileRepair.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "design/ChestTables.h"
#include "design/Chests.h"
#include "engine/core/Random.h"
#include "profile/NewProfile.h"
#include "save/Record.h"

// Damaged bytes, other versions, other programs: whatever decodes is fit to play with after one repair.
TEST(ProfileRepair, LeavesNothingToRepair) {
    userdata::SavedPlayerData player = InitSavedPlayerData();
    player.set_playerid("somebody");
    // The literal is split because a hex escape takes in the hex digits that follow it: with the
    // "e" attached, \xB6e would be one number too large for a char.
    player.set_playername(
        "Z\xC3\xB6"
        "e");
    const std::string whole = EncodeRecord(player);
    Random chance(3);
    int decoded = 0;
    for (int round = 0; round < 10000; ++round) {
        std::string bytes = whole;
        for (int wounds = chance.Int(1, 6); wounds > 0; --wounds) {
            const size_t place = size_t(chance.Int(0, int(bytes.size())));
            switch (chance.Int(0, 3)) {
                case 0: bytes[place] = char(chance.Int(0, 256)); break;
                case 1: bytes.insert(place, 1, char(chance.Int(0, 256))); break;
                default: bytes.erase(place, size_t(chance.Int(1, 4))); break;
            }
        }
        userdata::SavedPlayerData read;
        if (!DecodeRecord(bytes, read)) continue;
        ++decoded;
        Repair(read);
        // The first call may change whatever it needs to. The second must report nothing, or the
        // result of a repair would itself need mending.
        const std::vector<std::string> left = Repair(read);
        ASSERT_TRUE(left.empty()) << "round " << round << ": " << left.front();
    }
    // Without this count the test would also pass if the decoder refused nearly all the records.
    EXPECT_GT(decoded, 500);
}

// Newer or older tables, a later version, a damaged disk.
TEST(ProfileRepair, WhatTheTablesDoNotHaveBecomesTheNearest) {
    userdata::SavedPlayerData player = InitSavedPlayerData();
    // Ids count from 0, so looks is the first id past the table and looks - 1 the nearest one that
    // exists.
    const int looks = design::Rows<design::chest_list>().size();
    player.set_breakwallchestrewardid(looks);
    player.mutable_currentdailyquestchests(0)->set_chesttypeid(99);
    player.mutable_currentpromotionlandpackshopitem()->set_chesttypeid(99);
    player.mutable_currentwinningchestitems(0)->set_chestid(99);
    player.mutable_currentwinningchestitems(0)->set_state(3);
    // Too high and below zero end differently: 99 becomes the last chest, while -1 stands for no
    // chest, which frees this slot and removes the bonus item altogether.
    player.mutable_currentwinningchestitems(1)->set_chestid(-1);
    player.mutable_currentwinningchestitems(1)->set_state(3);
    player.mutable_bonuswinningchestitemdata()->set_chestid(-1);
    player.mutable_equippedskintypes(0)->set_soldierskintype(userdata::SOLDIER_SKIN_TYPE(3));
    player.set_winnerannouncer(std::string(3000, 'W'));
    player.set_playername(std::string(17, 'N'));
    player.set_firebaseuserid("../a#b");
    Repair(player);
    EXPECT_EQ(player.firebaseuserid(), "");
    EXPECT_EQ(player.breakwallchestrewardid(), looks - 1);
    EXPECT_EQ(player.currentdailyquestchests(0).chesttypeid(), looks - 1);
    EXPECT_EQ(player.currentpromotionlandpackshopitem().chesttypeid(), looks - 1);
    EXPECT_EQ(player.currentwinningchestitems(0).chestid(), DesignHelper::CHEST_COUNT - 1);
    EXPECT_EQ(player.currentwinningchestitems(1).state(), 0) << "no chest: the slot is free";
    EXPECT_FALSE(player.has_bonuswinningchestitemdata());
    EXPECT_EQ(player.equippedskintypes(0).soldierskintype(), userdata::NORMAL) << "nobody gets a skin as a present";
    EXPECT_LT(player.winnerannouncer().size(), 1000u);
    EXPECT_EQ(player.playername(), std::string(16, 'N'));
}

TEST(ProfileRepair, DecksHoldOnlyCardsThatCanFight) {
    userdata::PlayerDecks decks;
    for (int deck = 0; deck < 3; ++deck) {
        userdata::SoldierEquippedSlotDeck& slots = *decks.add_decks();
        // The three lists are read by column. Class 3 turns race 9 into 1, class 12 turns race 7
        // into 2, class 99 empties its slot, and skin 7 falls back to 0.
        for (const int race : {1, 9, 1, 1, 7, 0, 0, 0}) slots.add_races(race);
        for (const int kind : {2, 3, 99, 4, 12, 0, 0, 0}) slots.add_classes(kind);
        for (const int skin : {1, 0, 0, 7, 0, 0, 0, 0}) slots.add_skins(skin);
    }
    Repair(decks);
    using testing::ElementsAre;
    // The last deck is the one examined, which shows that Repair goes beyond the first.
    EXPECT_THAT(decks.decks(2).races(), ElementsAre(1, 1, 0, 1, 2, 0, 0, 0)) << "each with its class";
    EXPECT_THAT(decks.decks(2).classes(), ElementsAre(2, 3, 0, 4, 12, 0, 0, 0));
    EXPECT_THAT(decks.decks(2).skins(), ElementsAre(1, 0, 0, 0, 0, 0, 0, 0));
}

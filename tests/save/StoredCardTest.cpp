/*
 * Checks how stored cards turn into the game's own values: which of the stored talent choices
 * count, and that the game's and the schema's soldier classes agree in number and name.
 */
#include "save/StoredCard.h"

#include <gtest/gtest.h>

// A stored 3 means no choice and counts as 0, so {0, 2, 3} gives {0, 2, 0}. Fewer than three
// entries count as none at all, and of a longer list the first three are used.
TEST(StoredCard, TalentsThatCount) {
    struct Case {
        const char* name;
        std::vector<int> stored;
        TalentBranchIndices chosen;
    };
    // clang-format off
    const Case cases[] = {
        {"chosen", {0, 1, 2}, {0, 1, 2}}, {"reset", {0, 3, 3}, {}},      {"one reset", {0, 2, 3}, {0, 2, 0}},
        {"too short", {0, 1}, {}},        {"longer", {0, 1, 1, 2}, {0, 1, 1}}, {"none", {}, {}},
    };
    // clang-format on
    for (const Case& c : cases) {
        userdata::CharacterSoldierKind stored;
        for (const int branch : c.stored) stored.add_talentbranchselectedindices(branch);
        EXPECT_EQ(ChosenTalents(stored), c.chosen) << c.name;
    }
}

// Files and records carry these by number: both lists must agree, and every name must find its way back.
TEST(StoredCard, EnumsHaveTheNumbersOfTheFiles) {
    for (const EnumName& member : EnumNames<SOLDIER_CLASS>::All()) {
        EXPECT_TRUE(userdata::SOLDIER_CLASS_IsValid(member.value)) << member.name;
        std::string schemaName;
        for (const char letter : member.name) {
            // A capital starts a new word except at the very beginning: FrozenField becomes
            // FROZEN_FIELD.
            if (letter >= 'A' && letter <= 'Z' && !schemaName.empty()) schemaName += '_';
            schemaName += static_cast<char>(std::toupper(letter));
        }
        EXPECT_EQ(userdata::SOLDIER_CLASS_Name(static_cast<userdata::SOLDIER_CLASS>(member.value)), schemaName);
        EXPECT_EQ(FromName<SOLDIER_CLASS>(member.name), static_cast<SOLDIER_CLASS>(member.value));
    }
    // Only the game's own spelling is a name; the schema's is refused.
    EXPECT_FALSE(FromName<SOLDIER_CLASS>("SWORDMAN"));
}

/*
 * Checks the lookups that turn keys, ids and levels into text the player reads. The first three
 * tests call the lookups without setting up a world. The last one needs a language and an
 * initialized LocalizeService in place before it asks for a name, and it clears the world at its
 * end.
 */
#include "design/DesignTexts.h"
#include "engine/core/Random.h"

#include <gtest/gtest.h>

#include <set>

#include "design/TextTables.h"
#include "design/UnitTexts.h"
#include "engine/core/Settings.h"
#include "engine/core/World.h"
#include "foundation/LocalizeService.h"
#include "foundation/StoredSettings.h"

using namespace DesignHelper;

TEST(DesignTexts, KeysMatchExactly) {
    // Keys are compared letter by letter: a capital or a trailing space finds nothing and gives an
    // empty text. The text itself isn't trimmed either, so "Okay. " keeps its last space.
    const std::pair<const char*, const char*> CASES[] = {
        {"gunner", "Sniper"}, {"Gunner", ""}, {"gunner ", ""}, {"okay", "Okay. "}, {"helicopter", ""}};
    for (const auto& [key, text] : CASES) EXPECT_EQ(GetDesignText(key), text) << key;
    EXPECT_NE(GetSoldierDesc("calvary desc"), "");
    EXPECT_EQ(GetSoldierDesc("cavalry desc"), "");
    EXPECT_EQ(GetDesignTutorialText(TUTORIAL_TEXT_ID::BATTLE1_1), "Destroy enemy buildings!");
    // An id without a text gives an empty one instead of throwing, below the range as well as
    // above it.
    EXPECT_EQ(GetDesignTutorialText(11), "");
    EXPECT_EQ(GetDesignTutorialText(-1), "");
}

TEST(DesignTexts, TalentsAreFoundByLevelSideAndUnit) {
    using enum SOLDIER_RACE;
    EXPECT_EQ(GetSoldierTalentDescription(Elf, SOLDIER_CLASS::Huntress, 2, 0), "+ [param2] health.");
    EXPECT_EQ(GetSoldierTalentDescription(Human, SOLDIER_CLASS::Gladiator, 3, 1),
              "Block [param1] damages from range units");
    // From here each call changes one part of the Huntress lookup that succeeded above: the race,
    // the level, then the index of the talent.
    EXPECT_EQ(GetSoldierTalentDescription(Human, SOLDIER_CLASS::Huntress, 2, 0), "");
    EXPECT_EQ(GetSoldierTalentDescription(Elf, SOLDIER_CLASS::Huntress, 1, 0), "");
    EXPECT_EQ(GetSoldierTalentDescription(Elf, SOLDIER_CLASS::Huntress, 2, 2), "");
}

TEST(DesignTexts, OpponentsNamesComeFromTheColumnOfTheirLevel) {
    const auto columnOf = [](int level) {
        std::set<std::string_view> names;
        // The sets are compared as a whole below, so the draws must be many enough that missing a
        // name is very unlikely.
        for (int i = 0; i < 3000; ++i) names.insert(GetDesignRandomBotName(level));
        return names;
    };
    std::set<std::string_view> first, fourth;
    for (const design::bot_name& row : design::Rows<design::bot_name>()) {
        first.insert(row.bot_name_lvl_1);
        fourth.insert(row.bot_name_lvl_4);
        EXPECT_EQ(row.bot_name_lvl_1, row.bot_name_lvl_14);
        EXPECT_EQ(row.bot_name_lvl_4, row.bot_name_lvl_30);
    }
    // Levels outside 1 to 30 draw from the column of level 1, while 30 itself still has its own.
    for (const int level : {1, 0, 31, -5}) EXPECT_EQ(columnOf(level), first) << level;
    EXPECT_EQ(columnOf(30), fourth);
}

TEST(DesignTexts, LocalizedNamesHaveTexts) {
    Settings::Set(PLAYER_PREF::AppLanguage, "en");
    auto texts = Object::Create("texts")->Add<LocalizeService>();
    texts->Initialize();
    for (const EnumName& race : EnumNames<SOLDIER_RACE>::All())
        EXPECT_NE(GetRaceNameText(SOLDIER_RACE(race.value)).substr(0, 5), "info_");
    for (int rank = 0; rank < 9; ++rank) EXPECT_NE(GetDesignRankName(rank).substr(0, 5), "ranki");
    EXPECT_EQ(GetDesignTalentNameAndDescription(8).description, "+{0} health");
    EXPECT_EQ(GetDesignTalentNameAndDescription(13).name, "NONE");
    for (int i = 0; i < 200; ++i) EXPECT_NE(GetAdvicesRandom(Random::Shared()).substr(0, 5), "tips_");
    World::Clear();
}

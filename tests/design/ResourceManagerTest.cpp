/*
 * Asks for the art of every card, rank, chest, talent and arena, and fails with the name or number
 * of the one that has none. The lists come from the tables and enums themselves, so a new entry is
 * covered without a change here. The second test follows units to their skeletons and looks, and
 * titans to their names.
 */
#include "design/ResourceManager.h"

#include <gtest/gtest.h>

#include "design/Cards.h"
#include "design/ChestTables.h"
#include "design/EconomyTables.h"
#include "design/Talents.h"
#include "engine/draw/Atlas.h"
#include "engine/draw/Skeleton.h"

using namespace ResourceManager;

// A drawing that was renamed would leave an empty place on some screen.
TEST(ResourceManager, EveryNameFindsItsPicture) {
    // Own, enemy and locked are asked for in turn; a locked enemy isn't among the cases.
    for (const CharacterSoldierKind& card : ALL_AVAILABLE_CHARACTER_CARDS::CHARACTERS)
        for (const auto& [isEnemy, isLocked] : {std::pair{false, false}, {true, false}, {false, true}})
            EXPECT_TRUE(GetSlotSprite(card.SoldierClass, isEnemy, isLocked, {})) << NameOf(card.SoldierClass);
    for (int rank = 0; rank < design::Rows<design::Rank>().size(); ++rank)
        for (int tier = 0; tier < 3; ++tier)
            EXPECT_TRUE(GetRankMedalFromAtlas(rank, tier) && GetRankMedalDisableFromAtlas(rank, tier)) << rank;
    for (int chest = 0; chest < design::Rows<design::chest_list>().size(); ++chest)
        EXPECT_TRUE(GetChestIconFromAtlas(chest) && GetChestIconGlowFromAtlas(chest) &&
                    GetChestIconDisableFromAtlas(chest))
            << chest;
    for (const EnumName& talent : EnumNames<SIMPLE_TALENT_ID>::All())
        for (const bool isDisabled : {false, true})
            EXPECT_TRUE(GetIconSkillTalent(isDisabled, SIMPLE_TALENT_ID(talent.value))) << talent.name;
    for (const EnumName& arena : EnumNames<MINI_MAP>::All())
        EXPECT_TRUE(GetMiniMapIcon(MINI_MAP(arena.value))) << arena.name;
    // A skin that doesn't exist gives no picture. It doesn't fall back to the plain one.
    EXPECT_FALSE(GetSlotSprite(SOLDIER_CLASS::Giant, false, false, SOLDIER_SKIN_TYPE(7)));
}

TEST(ResourceManager, UnitsFindTheirSkeletonsAndTitansTheirNames) {
    for (const CharacterSoldierKind& card : ALL_AVAILABLE_CHARACTER_CARDS::CHARACTERS) {
        // Spells are cards too, but no skeleton is expected of them.
        if (card.SoldierRace == SOLDIER_RACE::Spell) continue;
        EXPECT_TRUE(SkeletonData::Find(GetSoldierSpineDataAssets(card.SoldierClass, false, {}).skeleton))
            << NameOf(card.SoldierClass);
        // No card is a titan, so each has an empty titan name.
        EXPECT_EQ(GetTitanName(card.SoldierClass), "");
    }
    const auto [skeleton, look] = GetSoldierSpineDataAssets(SOLDIER_CLASS::BombShip, true, SOLDIER_SKIN_TYPE::Golden);
    // The look joins the side and the skin with a plus. Together with the skeleton's name it makes
    // the path of the atlas loaded next.
    EXPECT_EQ(look, "red+golden");
    EXPECT_TRUE(Atlas::Load("art/" + skeleton + "/" + look));
    // The small form shares the name of the full-sized titan.
    EXPECT_EQ(GetTitanName(SOLDIER_CLASS::FrostmawSmall), "frostmaw");
    EXPECT_TRUE(GetSlotSprite(SOLDIER_CLASS::FrostmawSmall, false, false, {}));
}

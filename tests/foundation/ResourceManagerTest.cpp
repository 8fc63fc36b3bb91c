/*
 * Asks for the pictures of cards, ranks, chests, talents and arenas and expects to get each one.
 * The loops run over the design tables and the enums' own names, so a new entry is tested without
 * a change here, and fails until its picture exists.
 */
#include "foundation/ResourceManager.h"

#include <gtest/gtest.h>

#include "design/Cards.h"
#include "design/ChestTables.h"
#include "design/EconomyTables.h"
#include "design/Talents.h"

using namespace ResourceManager;

// A drawing that was renamed would leave an empty place on some screen.
TEST(ResourceManager, EveryNameFindsItsPicture) {
    // Three looks per card: one's own, the enemy's and the locked one.
    for (const CharacterSoldierKind& card : ALL_AVAILABLE_CHARACTER_CARDS::CHARACTERS)
        for (const auto& [isEnemy, isLocked] : {std::pair{false, false}, {true, false}, {false, true}})
            EXPECT_TRUE(GetSlotSprite(card.SoldierClass, isEnemy, isLocked, {})) << NameOf(card.SoldierClass);
    // Each rank has three tiers, and each tier a medal in its normal and its disabled look.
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
    // A skin that does not exist gives an empty result, neither another skin's picture nor an
    // exception.
    EXPECT_FALSE(GetSlotSprite(SOLDIER_CLASS::Giant, false, false, SOLDIER_SKIN_TYPE(7)));
}

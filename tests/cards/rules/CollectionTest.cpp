/*
 * Checks two rules about a player's cards: the order in which sorting by value leaves equal ones,
 * and the skin a card takes into battle before and after the tutorial is completed.
 */
#include "cards/rules/Collection.h"

#include <gtest/gtest.h>

#include "../../profile/FreshProfile.h"
#include "cards/rules/Decks.h"
#include "foundation/TutorialSteps.h"
#include "save/StoredCard.h"

TEST(Collection, EqualCardsEndInTheOrderThatTheExchangesLeave) {
    struct Case {
        std::vector<int> values;  // of A, B, C, ...
        std::string order;
    };
    // Equal cards need not keep their order. With 1, 1, 2 the C changes places with A, which gives
    // CBA, where a stable sort would give CAB.
    const Case CASES[] = {{{3, 5, 5, 2}, "BCAD"}, {{1, 1, 2}, "CBA"}, {{2, 2, 2}, "ABC"}, {{}, ""}};
    for (const Case& c : CASES) {
        std::vector<char> cards;
        for (size_t i = 0; i < c.values.size(); ++i) cards.push_back(char('A' + i));
        SortHighestFirst(cards, [&](char card) { return c.values[size_t(card - 'A')]; });
        EXPECT_EQ(std::string(cards.begin(), cards.end()), c.order);
    }
}

TEST(Decks, UntilTheLessonsAreOverAnOwnedGoldenSkinIsWorn) {
    FreshProfile profile;
    const CharacterSoldierKind card = Decks::Active()[0];
    PlayerData::Instance->ChangeDataSoldierSkin(card.SoldierRace, card.SoldierClass, SOLDIER_SKIN_TYPE::Normal);
    profile->clear_unlockgoldenskintypes();
    const auto skinInBattle = [] {
        Decks::HandOverToBattle();
        return PLAYER_SCENE_DATA::SLOTS[0].skin;
    };
    EXPECT_EQ(skinInBattle(), SOLDIER_SKIN_TYPE::Normal);
    WriteCard(card, *profile->add_unlockgoldenskintypes());
    EXPECT_EQ(skinInBattle(), SOLDIER_SKIN_TYPE::Golden);
    // The golden skin is still owned here, but the Normal one chosen at the start counts again.
    profile->set_currenttutorialstep(TUTORIAL_MAIN_STEP::COMPLETED);
    EXPECT_EQ(skinInBattle(), SOLDIER_SKIN_TYPE::Normal);
}

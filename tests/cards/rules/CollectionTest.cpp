#include "cards/rules/Collection.h"

#include <gtest/gtest.h>

TEST(Collection, EqualCardsEndInTheOrderThatTheExchangesLeave) {
    struct Case {
        std::vector<int> values;  // of A, B, C, ...
        std::string order;
    };
    const Case CASES[] = {{{3, 5, 5, 2}, "BCAD"}, {{1, 1, 2}, "CBA"}, {{2, 2, 2}, "ABC"}, {{}, ""}};
    for (const Case& c : CASES) {
        std::vector<char> cards;
        for (size_t i = 0; i < c.values.size(); ++i) cards.push_back(char('A' + i));
        SortHighestFirst(cards, [&](char card) { return c.values[size_t(card - 'A')]; });
        EXPECT_EQ(std::string(cards.begin(), cards.end()), c.order);
    }
}

#include <gtest/gtest.h>

#include "Visitor.h"

TEST(WholeGame, AMonkeyBreaksNothing) {
    const Visit visit = PlayAsMonkey({}, 600);
    EXPECT_TRUE(visit.IsClean()) << visit.Line();
}

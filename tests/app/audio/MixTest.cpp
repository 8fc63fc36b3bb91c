// "./tool listen --check" hears more of the game, and writes it to a file.
#include <gtest/gtest.h>

#include "Mix.h"

static void ExpectRight(const Mix::Report& report, double slack = 0) {
    for (const Mix::Value& value : report.values)
        EXPECT_TRUE(value.IsRight(slack)) << value.what << " " << value.heard << ", should be " << value.Band();
}

TEST(MixTest, ClipsAreAsLoudAsTheirPlaceAsks) {
    ExpectRight(Mix::Clips());
}

TEST(MixTest, BattleIsBalanced) {
    ExpectRight(Mix::Battle(5), 1);  // one battle is fiercer than another
}

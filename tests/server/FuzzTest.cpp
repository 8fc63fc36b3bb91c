/*
 * Runs the FUZZER command and passes only if it returns 0.
 */
#include <gtest/gtest.h>

#include <cstdlib>

TEST(Core, WithstandsTheFuzzer) {
    EXPECT_EQ(std::system(FUZZER), 0);
}

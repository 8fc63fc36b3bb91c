// What decodes can be played: a part of "./tool play --damage 1", which tools/soak runs whole.
#include <gtest/gtest.h>

#include "server/testing/ServerProcess.h"

TEST(DamagedProfile, CanBePlayed) {
    server::Process game({PLAY_PROGRAM, "--damage", "7"});
    std::string told, line;
    while (!(line = game.ReadLine()).empty()) told += line + "\n";
    EXPECT_EQ(game.End(0), 0) << told;
}

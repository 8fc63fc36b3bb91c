#include "engine/core/Files.h"

#include <gtest/gtest.h>

#include <chrono>

namespace fs = std::filesystem;

TEST(ScratchFolder, BeginsEmptyAndClearsAwayWhatAKilledProcessHasLeft) {
    const fs::path left = fs::temp_directory_path() / "crestfall-scratch-of-a-killed-process";
    Files::Write(left / "data/player", "a stranger");
    const Files::ScratchFolder living;
    const auto yesterday = fs::file_time_type::clock::now() - std::chrono::hours(24);
    fs::last_write_time(left, yesterday);
    fs::last_write_time(living.path.parent_path(), yesterday);

    const Files::ScratchFolder fresh;
    EXPECT_TRUE(fs::is_empty(fresh.path));
    EXPECT_FALSE(fs::exists(left));
    EXPECT_TRUE(fs::exists(living.path));
}

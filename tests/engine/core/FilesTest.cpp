/*
 * Leaves aged folders in the temporary directory and checks which of them a new ScratchFolder
 * removes.
 */
#include "engine/core/Files.h"

#include <gtest/gtest.h>

#include <chrono>

namespace fs = std::filesystem;

TEST(ScratchFolder, BeginsEmptyAndClearsAwayOnlyWhatAKilledProcessHasLeft) {
    const std::string name = "crestfall-scratch-of-a-killed-process";
    const fs::path left = fs::temp_directory_path() / name, kept = left.string() + "-kept";
    Files::Write(left / name / "player", "a stranger");
    Files::Write(kept / name / "player", "copied, to be looked at later");
    const Files::ScratchFolder living;
    const auto yesterday = fs::file_time_type::clock::now() - std::chrono::hours(24);
    // The living folder is aged too, so its age alone must not get it removed.
    for (const fs::path& folder : {left, kept, living.path.parent_path()}) fs::last_write_time(folder, yesterday);

    const Files::ScratchFolder fresh;
    EXPECT_TRUE(fs::is_empty(fresh.path));
    EXPECT_FALSE(fs::exists(left));
    EXPECT_TRUE(fs::exists(living.path));
    // Three: the folder, the one inside it and the file.
    EXPECT_EQ(fs::remove_all(kept), 3u);
}

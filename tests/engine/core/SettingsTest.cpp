/*
 * Saves, reloads and damages the settings file in a scratch folder, and checks what can still be
 * read. Values live in Settings itself and not in the fixture: Set changes them in memory, Save
 * writes them out and Reload replaces them by what the file holds.
 */
#include "engine/core/Settings.h"

#include <gtest/gtest.h>

#include "engine/core/Files.h"
#include "engine/core/Log.h"

namespace fs = std::filesystem;

namespace {
struct SettingsTest : testing::Test {
    // Runs after the members are made, so it reads the new, empty folder and drops what an earlier
    // test has set.
    SettingsTest() { Settings::Reload(); }

    const Files::ScratchFolder scratch;
    const fs::path& folder = scratch.path;
};
}  // namespace

TEST_F(SettingsTest, AreThereAfterARestart) {
    Settings::Set("volume", 7);
    Settings::Set("language", "fa");
    // The last byte begins a two-byte UTF-8 letter that never ends. Save must succeed all the
    // same.
    Settings::Set("broken name", std::string_view("half a letter \xd9"));
    EXPECT_EQ(Settings::Int("volume"), 7);
    EXPECT_TRUE(fs::is_empty(folder)) << "nothing is written before Save";
    EXPECT_TRUE(Settings::Save());
    Settings::Set("volume", 8);
    Settings::Reload();
    EXPECT_EQ(Settings::Int("volume"), 7);
    EXPECT_EQ(Settings::Text("language"), "fa");
    EXPECT_EQ(Settings::Int("language", -1), -1) << "a text is no number";
    EXPECT_EQ(Settings::Int("fps", -1), -1);
}

TEST_F(SettingsTest, AnUnreadableFileIsKept) {
    const Log::SinkGuard quiet([](LogLevel, std::string_view) {});
    // The first is cut off; the second is sound JSON but not an object. Each must be set aside
    // under its own number, so the second does not overwrite the first.
    for (const char* broken : {"{\"volume\": 7", "[1, 2]"}) {
        Files::Write(folder / "settings.json", broken);
        Settings::Reload();
        EXPECT_EQ(Settings::Int("volume", 3), 3);
        Settings::Set("volume", 5);
        EXPECT_TRUE(Settings::Save());
    }
    EXPECT_EQ(Files::Read(folder / "settings.json.unreadable1"), "{\"volume\": 7");
    EXPECT_EQ(Files::Read(folder / "settings.json.unreadable2"), "[1, 2]");
}

TEST_F(SettingsTest, AFailedWriteLeavesTheOldFile) {
    std::string log;
    const Log::SinkGuard guard([&](LogLevel, std::string_view line) { log += line; });
    const fs::path file = folder / "record";
    ASSERT_TRUE(Files::Write(file, "old"));
    fs::create_directory(folder / "record.new");  // stands where the new bytes would go
    EXPECT_FALSE(Files::Write(file, "new"));
    EXPECT_EQ(Files::Read(file), "old");
    EXPECT_NE(log.find("record"), std::string::npos);
}

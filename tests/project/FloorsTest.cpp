// The house's floors: nothing includes upwards, and only the platform knows the library for windows and sound devices.
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "Checkout.h"

namespace fs = std::filesystem;

static int FloorOf(const std::string& path) {
    constexpr const char* RULES[] = {"foundation/", "design/",       "save/", "profile/", "battle/sim/",
                                     "battle/net/", "battle/units/", "ai/",   "online/"};
    if (path.starts_with("engine/")) return 0;
    if (path.find("/rules/") != std::string::npos) return 1;
    for (const char* folder : RULES)
        if (path.starts_with(folder)) return 1;
    return 2;
}

static bool IsPlatform(const std::string& path) {
    return path.starts_with("engine/platform/");
}

static bool MayInclude(const std::string& file, const std::string& included) {
    if (included.starts_with("SDL")) return IsPlatform(file);
    if (IsPlatform(included)) return IsPlatform(file) || FloorOf(file) == 2;  // a headless battle links no window
    return FloorOf(included) <= FloorOf(file);
}

TEST(Project, NothingIncludesUpwards) {
    const fs::path src = fs::path(SOURCES) / "src";
    size_t includes = 0;
    for (const auto& entry : fs::recursive_directory_iterator(src)) {
        if (entry.path().extension() != ".cpp" && entry.path().extension() != ".h") continue;
        const std::string file = fs::relative(entry.path(), src).generic_string();
        std::ifstream in(entry.path());
        int number = 0;
        for (std::string line; std::getline(in, line);) {
            ++number;
            if (!line.starts_with("#include")) continue;
            const size_t begin = line.find_first_of("\"<") + 1, end = line.find_last_of("\">");
            const std::string included = line.substr(begin, end - begin);
            const bool isOurs = fs::exists(src / included);
            if (!isOurs && !included.starts_with("SDL")) continue;
            ++includes;
            EXPECT_TRUE(MayInclude(file, included)) << file << ":" << number << " includes " << included;
        }
    }
    EXPECT_GT(includes, 100u);
}

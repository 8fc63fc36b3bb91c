// The house's floors and rooms: nothing includes upwards, and only the platform knows the library for windows and sound
// devices. Its treasury: only the rules change the profile. And its gate: only that works out whether the screen is
// free.
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <set>

#include "Checkout.h"

namespace fs = std::filesystem;

namespace {

enum Floor { ENGINE, RULES, STAGE };

struct Rung {
    Floor floor;
    std::vector<std::string> rooms;  // with the folders below them, but for those that have a rung of their own
};

// From the bottom. Rooms of one rung may know each other.
const std::vector<Rung> LADDER = {
    {ENGINE, {"engine"}},
    {RULES, {"online/link"}},
    {RULES, {"foundation"}},
    {RULES, {"save"}},
    {RULES, {"design"}},
    {RULES, {"profile"}},
    {RULES, {"online"}},
    {RULES, {"battle/sim", "battle/net", "battle/units"}},
    {RULES, {"ai"}},
    {RULES, {"cards/rules"}},
    {RULES, {"quests/rules"}},
    {RULES, {"menu/rules"}},
    {RULES, {"shop/rules"}},
    {RULES, {"tutorial/rules"}},
    {RULES, {"debug/rules"}},
    {STAGE, {"app"}},
    {STAGE, {"battle/client", "battle/views", "battle/hud", "battle/online"}},
    {STAGE, {"menu", "dialogs"}},  // the frame: what stands around the menu's screens
    {STAGE,
     {"menu/home", "menu/chests", "menu/log", "menu/rankings", "dialogs/account", "dialogs/profile", "dialogs/settings",
      "cards", "quests", "shop"}},
    {STAGE, {"tutorial"}},
    {STAGE, {"debug"}},
    {STAGE, {"startup", "main.cpp"}},
};

using Include = std::pair<std::string, std::string>;

// What still leads upwards. This list only gets shorter.
const std::set<Include> EXCEPTIONS = {
    {"menu/MenuController.cpp", "shop/offers/MenuPromotionManager.h"},
    {"menu/MenuController.cpp", "shop/offers/ShopOffers.h"},
    {"menu/MenuController.cpp", "shop/page/ShopTabGUI.h"},
    {"menu/MenuGUIController.cpp", "shop/page/ShopTabGUI.h"},
};

// Of the nearest folder that has one; none: -1.
int RungOf(const std::string& path) {
    for (fs::path room = path; !room.empty(); room = room.parent_path())
        for (size_t i = 0; i < LADDER.size(); ++i)
            if (std::ranges::count(LADDER[i].rooms, room.generic_string()) > 0) return int(i);
    return -1;
}

bool IsPlatform(const std::string& path) {
    return path.starts_with("engine/platform/");
}

bool MayInclude(const std::string& file, const std::string& included) {
    if (included.starts_with("SDL")) return IsPlatform(file);
    const int rung = RungOf(file);
    if (IsPlatform(included))
        return IsPlatform(file) || LADDER.at(size_t(rung)).floor == STAGE;  // see tests/CMakeLists
    return RungOf(included) <= rung;
}

template <class Visit>
void ForEachLine(const Visit& visit) {
    const fs::path src = fs::path(SOURCES) / "src";
    for (const auto& entry : fs::recursive_directory_iterator(src)) {
        if (entry.path().extension() != ".cpp" && entry.path().extension() != ".h") continue;
        std::ifstream in(entry.path());
        for (std::string line; std::getline(in, line);) visit(fs::relative(entry.path(), src).generic_string(), line);
    }
}

std::vector<Include> AllIncludes() {
    const fs::path src = fs::path(SOURCES) / "src";
    std::vector<Include> includes;
    ForEachLine([&](const std::string& file, const std::string& line) {
        if (!line.starts_with("#include")) return;
        const size_t begin = line.find_first_of("\"<") + 1, end = line.find_last_of("\">");
        const std::string included = line.substr(begin, end - begin);
        const bool isOurs = fs::exists(src / included) || included.ends_with(".pb.h");
        if (isOurs || included.starts_with("SDL")) includes.emplace_back(file, included);
    });
    return includes;
}

TEST(Project, NothingIncludesUpwards) {
    std::set<Include> upwards;
    for (const auto& include : AllIncludes()) {
        EXPECT_GE(RungOf(include.first), 0) << include.first << ": its folder has no place on the ladder";
        if (!MayInclude(include.first, include.second)) upwards.insert(include);
    }
    for (const auto& [file, included] : upwards)
        EXPECT_TRUE(EXCEPTIONS.contains({file, included})) << file << " includes " << included;
    for (const auto& [file, included] : EXCEPTIONS)
        EXPECT_TRUE(upwards.contains({file, included})) << "strike out the exception: " << file << ", " << included;
}

// For all others the compiler takes care of it: what they see is constant.
TEST(Project, OnlyTheRulesChangeTheProfile) {
    size_t found = 0;
    for (const auto& [file, included] : AllIncludes()) {
        if (included != "profile/ChangeProfile.h") continue;
        ++found;
        EXPECT_TRUE(file.starts_with("profile/") || file.find("/rules/") != std::string::npos) << file;
        EXPECT_TRUE(file.ends_with(".cpp")) << file << " hands it on to whoever includes it";
    }
    EXPECT_GT(found, 0u);
}

// So that battles of any mode run side by side.
TEST(Project, TheMatchIsHandedItsSettings) {
    for (const auto& [file, included] : AllIncludes()) {
        const bool isMatch = LADDER[size_t(RungOf(file))].rooms.front() == "battle/sim";
        EXPECT_FALSE(isMatch && included == "foundation/PlayerSceneData.h") << file << ": see BattleSetup";
    }
}

TEST(Project, OnlyTheGateAsksWhetherTheScreenIsFree) {
    constexpr const char* QUESTIONS[] = {"IsOverlayActive(", "->IsSearchingBattle("};
    constexpr const char* MAY_ASK[] = {"app/loading/LoadingController", "dialogs/DialogQueueManagerController"};
    size_t found = 0;
    ForEachLine([&](const std::string& file, const std::string& line) {
        const auto isIn = [&](const char* question) { return line.find(question) != std::string::npos; };
        if (std::ranges::none_of(QUESTIONS, isIn)) return;
        ++found;
        EXPECT_TRUE(std::ranges::any_of(MAY_ASK, [&](const char* name) { return file.starts_with(name); }))
            << file << " asks for itself instead of DialogQueueManagerController:" << line;
    });
    EXPECT_GT(found, 0u);
}

}  // namespace

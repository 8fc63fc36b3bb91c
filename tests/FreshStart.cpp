// Each test begins as a process of its own would: with an empty data folder, and nothing left of the test before.
#include <unistd.h>

#include <csignal>
#include <cstdlib>
#include <optional>
#include <string>
#include <string_view>

#include <gtest/gtest.h>

#include "design/Tables.h"
#include "design/TablesMark.h"
#include "engine/core/Content.h"
#include "engine/core/Files.h"
#include "engine/core/Random.h"
#include "engine/core/Settings.h"
#include "engine/core/World.h"
#include "engine/scene/Pool.h"
#include "foundation/PlayerSceneData.h"
#include "profile/GameDataHelper.h"

namespace {
#if defined(__SANITIZE_ADDRESS__) || defined(__SANITIZE_THREAD__)
constexpr unsigned MOST_SECONDS = 3600;
#else
constexpr unsigned MOST_SECONDS = 300;
#endif
// Of a test; LONGEST_TEST=0 lets it take its time, and so do the long runs.
const char* const asked = std::getenv("LONGEST_TEST");
const unsigned mostSeconds = asked ? unsigned(std::atoi(asked)) : std::getenv("CRESTFALL_SOAK") ? 0 : MOST_SECONDS;

void EndLateTest(int) {
    constexpr std::string_view WHY = "This test took too long. LONGEST_TEST=0 lets it go on.\n";
    (void)!write(STDERR_FILENO, WHY.data(), WHY.size());
    _exit(1);
}

class FreshStart : public testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo&) override {
        folder_.emplace();
        Settings::Reload();
        ForgetHandOvers();
        Random::Shared() = Random(uint64_t(testing::UnitTest::GetInstance()->random_seed()));  // 0 unless shuffled
        std::signal(SIGALRM, EndLateTest);
        alarm(mostSeconds);
    }
    void OnTestEnd(const testing::TestInfo&) override {
        World::Clear();
        Pool::Clear();
        PutTablesBack();
        GameDataHelper::Finish();
        folder_.reset();
        alarm(0);
    }
    // Those that came with the game, whatever the test has published.
    static void PutTablesBack() {
        static const std::string shipped = Content::Read("tables.txt").value();
        if (design::TablesText() != shipped) EXPECT_TRUE(design::ReplaceTables(shipped)) << "a battle has not ended";
    }
    std::optional<Files::ScratchFolder> folder_;
};

const bool isListening = [] {
    testing::UnitTest::GetInstance()->listeners().Append(new FreshStart);
    return true;
}();
}  // namespace

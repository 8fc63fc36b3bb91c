// Each test begins as a process of its own would: with an empty data folder, and nothing left of the test before.
#include <unistd.h>

#include <cstdlib>
#include <optional>

#include <gtest/gtest.h>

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
// Of a test; LONGEST_TEST=0 lets it take its time.
const char* const asked = std::getenv("LONGEST_TEST");
const unsigned mostSeconds = asked ? unsigned(std::atoi(asked)) : MOST_SECONDS;

class FreshStart : public testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo&) override {
        folder_.emplace();
        Settings::Reload();
        ForgetHandOvers();
        Random::Shared() = Random(uint64_t(testing::UnitTest::GetInstance()->random_seed()));  // 0 unless shuffled
        alarm(mostSeconds);
    }
    void OnTestEnd(const testing::TestInfo&) override {
        World::Clear();
        Pool::Clear();
        GameDataHelper::Finish();
        folder_.reset();
        alarm(0);
    }
    std::optional<Files::ScratchFolder> folder_;
};

const bool isListening = [] {
    testing::UnitTest::GetInstance()->listeners().Append(new FreshStart);
    return true;
}();
}  // namespace

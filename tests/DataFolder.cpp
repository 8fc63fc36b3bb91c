// Tests never touch the saved game of whoever runs them.
#include <memory>

#include <gtest/gtest.h>

#include "engine/core/Files.h"

namespace {
struct OwnDataFolder : testing::Environment {
    void SetUp() override { folder = std::make_unique<Files::ScratchFolder>(); }
    void TearDown() override { folder.reset(); }
    std::unique_ptr<Files::ScratchFolder> folder;
};
const testing::Environment* const environment = testing::AddGlobalTestEnvironment(new OwnDataFolder);
}  // namespace

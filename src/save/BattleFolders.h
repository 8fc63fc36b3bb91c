// Recorded battles on disk: folders named 1, 2, 3 ..., each with the command stream, the result and, if they were
// collected, the statistics. A folder appears whole or not at all.
#pragma once

#include <filesystem>
#include <optional>
#include <vector>

#include "save/userdata.pb.h"

class BattleFolders {
public:
    static constexpr int REMAIN_SAVES = 7;

    explicit BattleFolders(std::filesystem::path dataRoot) : root_(std::move(dataRoot)) {}

    // Gives the records their number and returns it; nothing when the disk refuses.
    std::optional<int> Save(userdata::SavedBattleData& commands, userdata::SavedBattleResultData& result,
                            userdata::StatisticsInformation* statistics) const;
    void CleanRedundantBattleDataDirectories() const;  // the newest stay

    std::vector<userdata::SavedBattleResultData> LoadDataBattleResults() const;  // of all battles, unsorted
    std::optional<userdata::SavedBattleData> LoadDataCommandById(int id) const;
    std::optional<userdata::StatisticsInformation> LoadDataStatisticById(int id) const;

private:
    std::vector<int> Numbers() const;
    std::filesystem::path root_;
};

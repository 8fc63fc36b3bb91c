// Recorded battles on disk: folders named 1, 2, 3 ..., each with the command stream, the result and, if they were
// collected, the statistics. A folder appears whole or not at all. The design tables with which they were fought lie
// beside them, once for all battles that share them.
#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "save/userdata.pb.h"

class BattleFolders {
public:
    static constexpr int REMAIN_SAVES = 7;

    explicit BattleFolders(std::filesystem::path dataRoot) : root_(std::move(dataRoot)) {}

    struct Tables {
        std::string mark;  // equal ones have equal marks
        std::string_view text;
    };
    // Gives the records their number and returns it; nothing when the disk refuses.
    std::optional<int> Save(userdata::SavedBattleData& commands, userdata::SavedBattleResultData& result,
                            userdata::StatisticsInformation* statistics, const Tables& tables = {}) const;
    void CleanRedundantBattleDataDirectories() const;  // the newest stay, and the tables that they need

    std::vector<userdata::SavedBattleResultData> LoadDataBattleResults() const;  // of all battles, unsorted
    std::optional<userdata::SavedBattleData> LoadDataCommandById(int id) const;
    std::optional<userdata::StatisticsInformation> LoadDataStatisticById(int id) const;
    std::optional<std::string> LoadTablesById(int id) const;  // an empty text: they are lost

private:
    std::vector<int> Numbers() const;
    std::filesystem::path TablesOf(int id) const;  // empty: it has none
    std::filesystem::path root_;
};

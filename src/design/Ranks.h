// Ranks by trophies: what a player's medal shows.
#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

namespace DesignHelper {

struct RankInfo {
    int rankId = 0;     // row in the table of ranks
    int rankLevel = 0;  // 0 to 2
};
RankInfo GetDesignRankInfoFromTrophyExp(int trophyExp);

struct RankData {
    std::string_view name;  // as typed, some with a blank at the end; GetDesignRankName is for players
    int min_trophy1 = 0, min_trophy2 = 0, min_trophy3 = 0, max_trophy = 0;
};
RankData GetDesignRankData(int rankId);  // of the nearest rank
int GetDesignTotalRank();

// How many results move a player of this level and record a step up or down. Nothing beyond the table's levels.
struct RankSteps {
    int needUpRank = 0, needDropRank = 0;
};
std::optional<RankSteps> GetDesignNeedUpDropRank(int level, uint32_t totalWins, uint32_t totalLoses);

}  // namespace DesignHelper

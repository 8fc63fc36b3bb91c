// Ranks by trophies: what a player's medal shows.
#pragma once

namespace DesignHelper {

struct RankInfo {
    int rankId = 0;     // row in the table of ranks
    int rankLevel = 0;  // 0 to 2
};
RankInfo GetDesignRankInfoFromTrophyExp(int trophyExp);

}  // namespace DesignHelper

/*
 * Places trophies in a rank and one of its three levels, and finds how many steps a record of wins
 * and loses needs to move up or down. Both searches walk their table from the start and stop at
 * the first row that fits, so rows must ascend by max_trophy and by lv_max.
 */
#include "design/Ranks.h"

#include "design/EconomyTables.h"
#include "design/Lookup.h"
#include "foundation/GameSetting.h"

namespace DesignHelper {

// The lowest rank that reaches so far; beyond all of them the highest.
RankInfo GetDesignRankInfoFromTrophyExp(int trophyExp) {
    const auto& ranks = design::Rows<design::Rank>();
    int id = 0;
    while (id < GAME_SETTING::MAX_RANK_LEVEL - 1 && ranks[id].max_trophy < trophyExp) ++id;
    return {id, trophyExp >= ranks[id].min_trophy_3 ? 2 : trophyExp >= ranks[id].min_trophy_2 ? 1 : 0};
}

RankData GetDesignRankData(int rankId) {
    const auto& rank = design::NearestRow<design::Rank>(rankId);
    return {rank.name, rank.min_trophy_1, rank.min_trophy_2, rank.min_trophy_3, rank.max_trophy};
}

int GetDesignTotalRank() {
    return design::Rows<design::Rank>().size();
}

std::optional<RankSteps> GetDesignNeedUpDropRank(int level, uint32_t totalWins, uint32_t totalLoses) {
    const auto& rules = design::Rows<design::rate_down_up_rank>();
    const float battles = static_cast<float>(totalWins) + static_cast<float>(totalLoses);
    for (int i = 0; i < rules.size(); ++i) {
        if (rules[i].lv_max < level) continue;
        const bool isWithin =
            battles > 0 && static_cast<float>(totalWins) / battles * 100 <= static_cast<float>(rules[i].winrate);
        // 3 wins in 4 battles make 75: a winrate of 75 or more keeps row i, a lower one takes the
        // next. No battles take the next too.
        const auto& rule = design::NearestRow<design::rate_down_up_rank>(isWithin ? i : i + 1);
        return RankSteps{rule.up_rank, rule.down_rank};
    }
    return std::nullopt;
}

}  // namespace DesignHelper

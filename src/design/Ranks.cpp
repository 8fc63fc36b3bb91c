#include "design/Ranks.h"

#include "design/EconomyTables.h"

// The lowest rank that reaches so far; beyond all of them the highest.
DesignHelper::RankInfo DesignHelper::GetDesignRankInfoFromTrophyExp(int trophyExp) {
    const auto& ranks = design::Rows<design::Rank>();
    int id = 0;
    while (id < ranks.size() - 1 && ranks[id].max_trophy < trophyExp) ++id;
    return {id, trophyExp >= ranks[id].min_trophy_3 ? 2 : trophyExp >= ranks[id].min_trophy_2 ? 1 : 0};
}

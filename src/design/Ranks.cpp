#include "design/Ranks.h"

#include "design/EconomyTables.h"

// The lowest rank that reaches so far.
DesignHelper::RankInfo DesignHelper::GetDesignRankInfoFromTrophyExp(int trophyExp) {
    for (const design::Rank& rank : design::Rows<design::Rank>())
        if (rank.max_trophy >= trophyExp)
            return {rank.ID, trophyExp >= rank.min_trophy_3 ? 2 : trophyExp >= rank.min_trophy_2 ? 1 : 0};
    return {};
}

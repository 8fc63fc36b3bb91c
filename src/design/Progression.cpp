#include "design/Progression.h"

#include <algorithm>

#include "design/Parameters.h"

namespace DesignHelper {

BattleRewardDesignData GetDesignBattleRewardData(int currentLandId) {
    const auto& rows = design::Rows<design::Drop>();
    const int win = 2 * currentLandId, loss = win + 1;
    if (win < 0 || loss >= rows.size()) return {};
    return {rows[win].plus_coin_1,   rows[loss].plus_coin_1,     rows[win].plus_coin_2,   rows[loss].plus_coin_2,
            rows[win].plus_trophy_1, rows[loss].reduce_trophy_1, rows[win].plus_trophy_2, rows[loss].reduce_trophy_2};
}

userdata::Ser_PlayerDesignData GetDesignPlayerData(int level, int rankId) {
    const auto& levels = design::Rows<design::exp_upgrade>();
    const design::Rank& rank = design::Rows<design::Rank>()[rankId];
    userdata::Ser_PlayerDesignData data;
    data.set_nextlevelexppoint(levels[std::clamp(level, 0, levels.size() - 1)].exp_require_);
    data.set_maxranktrophyxp(rank.max_trophy);
    data.set_minranktrophyxp(rank.min_trophy_1);
    data.set_minranktrophylevel_2(rank.min_trophy_2);
    data.set_minranktrophylevel_3(rank.min_trophy_3);
    return data;
}

int GetDesignMapIdFromName(std::string_view mapName) {
    const auto& lands = design::Rows<design::Land_Name>();
    for (int id = 0; id < lands.size(); ++id)
        if (lands[id].name == mapName) return id;
    return -1;
}

MINI_MAP GetCurrentMapBaseOnTrophyExp(int trophyExp) {
    const auto& lands = design::Rows<design::land_unlock>();
    for (int i = lands.size() - 1; i >= 0; --i)
        if (lands[i].trophy_require <= trophyExp) return MINI_MAP(std::max(0, GetDesignMapIdFromName(lands[i].name)));
    return MINI_MAP::HOLLY;
}

int GetDesignMaxStaminaAtLevel(int level) {
    const auto& levels = design::Rows<design::Unlock>();
    return levels[std::clamp(level, 1, levels.size()) - 1].Max_Energy;
}

int GetDesignStaminaRefillMinutes() {
    return design::Value(design::Parameter::ENERGY_REFILL_RATE_TIME);
}

}  // namespace DesignHelper

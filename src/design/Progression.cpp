/*
 * Turns levels, ranks, lands and trophies into numbers by reading table rows, mostly by position.
 * Two rules cover a position outside a table: what goes through NearestRow gets the first or last
 * row, while what goes through RowAt gets null, which becomes -1, 0, an empty name or nullopt.
 * Levels count from 1 and rows from 0, so most readers subtract one. A land is found from trophies
 * by way of its name, which links land_unlock to Land_Name.
 */
#include "design/Progression.h"

#include "design/Lookup.h"
#include "design/Parameters.h"
#include "foundation/GameSetting.h"

namespace {

// Level 1 is row 0. Level 0 and below give null, and so does a level above the maximum, even if
// the table has a row for it.
const design::exp_upgrade* RowOfLevel(int level) {
    return level <= GAME_SETTING::MAX_PLAYER_LEVEL ? design::RowAt<design::exp_upgrade>(level - 1) : nullptr;
}

// A value that is no land becomes -1, which RowAt answers with null.
const design::Land_Name* RowOfLand(MINI_MAP land) {
    return design::RowAt<design::Land_Name>(DesignHelper::GetDesignMapOrderID(land));
}

}  // namespace

namespace DesignHelper {

BattleRewardDesignData GetDesignBattleRewardData(int currentLandId) {
    const auto& rows = design::Rows<design::Drop>();
    // Land 3 has its victory in row 6 and its defeat in row 7. A land whose pair is not wholly in
    // the table gets the default values of the struct.
    const int win = 2 * currentLandId, loss = win + 1;
    if (win < 0 || loss >= rows.size()) return {};
    // Filled by position: the order must stay that of the struct's fields, victory and defeat in
    // turn. Trophies lost come from the defeat's row, trophies won from the victory's.
    return {rows[win].plus_coin_1,   rows[loss].plus_coin_1,     rows[win].plus_coin_2,   rows[loss].plus_coin_2,
            rows[win].plus_trophy_1, rows[loss].reduce_trophy_1, rows[win].plus_trophy_2, rows[loss].reduce_trophy_2};
}

int GetDesignTrainningBattleRewardCoin(bool isWin) {
    const auto& coins = design::Rows<design::drop_training>()[0];
    return isWin ? coins.win_coin : coins.lose_coin;
}

userdata::Ser_PlayerDesignData GetDesignPlayerData(int level, int rankId) {
    const design::Rank& rank = design::NearestRow<design::Rank>(rankId);
    userdata::Ser_PlayerDesignData data;
    // Without the - 1 this is the row of the next level: at level 5 it reads row 5, which belongs
    // to level 6. At the highest level the last row serves again.
    data.set_nextlevelexppoint(design::NearestRow<design::exp_upgrade>(level).exp_require_);
    data.set_maxranktrophyxp(rank.max_trophy);
    data.set_minranktrophyxp(rank.min_trophy_1);
    data.set_minranktrophylevel_2(rank.min_trophy_2);
    data.set_minranktrophylevel_3(rank.min_trophy_3);
    return data;
}

std::optional<LevelBonus> GetDesignCastleBonusAtLevel(int level) {
    const design::exp_upgrade* row = RowOfLevel(level);
    if (row == nullptr) return std::nullopt;
    return LevelBonus{row->plus_main_base_hp, row->plus_main_base_damage};
}

std::optional<LevelBonus> GetDesignWallBonusAtLevel(int level) {
    const design::exp_upgrade* row = RowOfLevel(level);
    if (row == nullptr) return std::nullopt;
    return LevelBonus{row->plus_main_tower_hp, row->plus_main_tower_damage};
}

int GetDesignMapOrderID(MINI_MAP mapID) {
    // A value without a name is no land; for the others the enum value is also the row in
    // Land_Name.
    return NameOf(mapID).empty() ? -1 : static_cast<int>(mapID);
}

std::string_view GetDesignMapName(MINI_MAP mapID) {
    const design::Land_Name* land = RowOfLand(mapID);
    return land != nullptr ? land->English : "";
}

int GetDesignMapMoney(MINI_MAP mapID) {
    const design::Land_Name* land = RowOfLand(mapID);
    return land != nullptr ? land->price : 0;
}

int GetDesignTotalMiniMap() {
    return design::Rows<design::Land_Name>().size();
}

int GetTroyphyExpUnlockToMap(int mapId) {
    const auto* land = design::RowAt<design::land_unlock>(mapId);
    return land != nullptr ? land->trophy_require : -1;
}

int GetDesignMapIdFromName(std::string_view mapName) {
    const auto& lands = design::Rows<design::Land_Name>();
    for (int id = 0; id < lands.size(); ++id)
        if (lands[id].name == mapName) return id;
    return -1;
}

MINI_MAP GetCurrentMapBaseOnTrophyExp(int trophyExp) {
    const auto* land = design::RowReachedWith<design::land_unlock>(trophyExp);
    // A score below every requirement gives HOLLY. Otherwise the position of the name in Land_Name
    // becomes the enum value, so both tables must spell it alike.
    return land != nullptr ? MINI_MAP(GetDesignMapIdFromName(land->name)) : MINI_MAP::HOLLY;
}

int GetDesignMaxStaminaAtLevel(int level) {
    return design::NearestRow<design::Unlock>(level - 1).Max_Energy;
}

int GetDesignStaminaRefillMinutes() {
    return design::Value(design::ParameterRow::ENERGY_REFILL_RATE_TIME);
}
int GetDesignStaminaRefillPrice() {
    return design::Value(design::ParameterRow::REFILL_ENERGY_PRICE);
}
int GetDesignStaminaCostPerBattle() {
    return design::Value(design::ParameterRow::ENERGY_COST_PER_MATCH);
}

int GetTrophyTomeBookBonus(int level) {
    return design::NearestRow<design::Tome>(level).trophy;
}
float GetXpTomeBookBonus(int level) {
    // The percent become a factor: an xp of 25 gives 1 + 0.25 = 1.25.
    return 1 + static_cast<float>(design::NearestRow<design::Tome>(level).xp) * 0.01f;
}

}  // namespace DesignHelper

// Rows of the table `parameters`, which is read by position.
#pragma once

#include "design/EconomyTables.h"

namespace design {

// Each entry's number is its row in the table, so the order here must follow the table's. An entry
// put in the middle shifts all that come after it.
enum class ParameterRow {
    BATTLE_TIME = 0,
    STAMINA_REGENERATE,
    MAX_STAMINA,
    MAX_STAMINA_LV_2,
    MAX_STAMINA_LV_3,
    RANG_FIND_TROOP_BACK,
    IMPULSE_PARA,
    EXP_BREAK_TOWER,
    EXP_BREAK_BASE,
    TROPHY_RATE,
    MV_SPD_VERY_SLOW,
    MV_SPD_SLOW,
    MV_SPD_NORMAL,
    MV_SPD_FAST,
    MV_SPD_VERY_FAST,
    HP_TANK,
    WIN_NEED_TO_UP_RANK,
    LOSE_NEED_TO_DOWN_RANK,
    BEGINNING_DURATION_MIN,
    BEGINNING_DURATION_MAX,
    MAX_REWARD_UNIT_LV_UP,
    SPEED_DEPLOY_LAND,
    TUT_WALL_HP,
    TUT_CASTLE_HP,
    TIME_FOR_BEGINNING_CASE,
    IMPULSE_ON_AIR_PARA,
    PERCENT_FOR_READY_TEAM,
    PERCENT_SMOKE_APPEAR,
    PERCENT_FIRE_APPEAR,
    PERCENT_FIRE_APPEAR_FOR_CASTLE,
    ENERGY_REFILL_RATE_TIME,
    REFILL_ENERGY_PRICE,
    ENERGY_COST_PER_MATCH,
    OPEN_WINNING_CHEST_MINUTE_PER_GEM,
    MIN_POINT_PER_SOUL,
    MAX_POINT_PER_SOUL,
    TIME_AUTO_SCROLL_NEXT
};
// Catches an entry added or lost before the last one, but not two that changed places.
static_assert(static_cast<int>(ParameterRow::TIME_AUTO_SCROLL_NEXT) == 36);

// Does not check the position: the table must have a row for every entry, up to position 36.
inline int Value(ParameterRow parameter) {
    return Rows<parameters>()[static_cast<int>(parameter)].value;
}

}  // namespace design

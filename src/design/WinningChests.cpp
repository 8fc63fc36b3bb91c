// Which chest a victory brings.
#include "design/ChestTables.h"
#include "design/Chests.h"
#include "design/Lookup.h"

using namespace DesignHelper;
using design::CHESTS_IN_CYCLE_ROW;

namespace {

// One body for both cycles, whose rows are different types. A missing row or a column outside the
// row gives an empty name; the column is checked before the cast, as a negative one would become a
// huge index.
template <class Cycle>
std::string_view ChestInCycle(int row, int column) {
    const Cycle* chests = design::RowAt<Cycle>(row);
    if (chests == nullptr || column < 0 || column >= CHESTS_IN_CYCLE_ROW) return {};
    return ChestsOf(*chests)[static_cast<size_t>(column)];
}

}  // namespace

namespace DesignHelper {

int GetDesignWinningCycleId(int trophyExp) {
    // Gives -1 when the trophies reach no row of the table.
    const auto* band = design::RowReachedWith<design::general_cycle>(trophyExp);
    return band != nullptr ? ConvertWinningCycleNameToId(band->cycle) : -1;
}

// Cycle ids count from 0 but the tables from 1: id 0 is cycle_1.
int GetDesignMaxWinningChestInCycle(int cycleId) {
    if (cycleId == 0) return CHESTS_IN_CYCLE_ROW * design::Rows<design::cycle_1>().size();
    if (cycleId == 1) return CHESTS_IN_CYCLE_ROW * design::Rows<design::cycle_2>().size();
    return 0;
}

int GetDesignWinningChestId(int currentCycleId, int currentCount) {
    // The count starts at 0 and runs along the rows: with 10 chests a row, 23 would mean row 2,
    // column 3. It isn't wrapped here, so a count past the last row finds no chest name.
    const int row = currentCount / CHESTS_IN_CYCLE_ROW, column = currentCount % CHESTS_IN_CYCLE_ROW;
    if (currentCycleId == 0) return ConvertWinningCycleNameToId(GetDesignWinningChestCycle1NameIdAtColumn(row, column));
    if (currentCycleId == 1) return ConvertWinningCycleNameToId(GetDesignWinningChestCycle2NameIdAtColumn(row, column));
    return -1;
}

std::string_view GetDesignWinningChestCycle1NameIdAtColumn(int row, int column) {
    return ChestInCycle<design::cycle_1>(row, column);
}
std::string_view GetDesignWinningChestCycle2NameIdAtColumn(int row, int column) {
    return ChestInCycle<design::cycle_2>(row, column);
}

}  // namespace DesignHelper

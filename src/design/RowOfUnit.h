// Rows that name their unit: found at once, the names are read once for each set of tables.
#pragma once

#include <array>

#include "design/Tables.h"
#include "design/UnitNames.h"

namespace design {

template <class Row>
class UnitIndex {
public:
    UnitIndex() {
        first_.fill(-1);
        const Table<Row>& rows = Rows<Row>();
        for (int i = rows.size() - 1; i >= 0; --i)
            first_[static_cast<size_t>(DesignHelper::ConvertDesignNameToClassName(NameIn(rows[i])).SoldierClass)] = i;
    }
    int Of(SOLDIER_CLASS unit) const {
        const auto index = static_cast<size_t>(unit);
        return index < first_.size() ? first_[index] : -1;
    }

private:
    static Text NameIn(const Row& row) {
        if constexpr (requires { row.character; })
            return row.character;
        else if constexpr (requires { row.name; })
            return row.name;
        else
            return row.ID;
    }
    std::array<int, EnumNames<SOLDIER_CLASS>::members.size()> first_;
};

// The position of the first row that names the unit, or -1.
template <class Row>
int PositionOf(SOLDIER_CLASS unit) {
    return FromTables<UnitIndex<Row>>().Of(unit);
}

}  // namespace design

// The ways in which readers find a row. Null: there is none.
#pragma once

#include <algorithm>

#include "design/Tables.h"

namespace design {

template <class Row>
const Row* RowAt(int position) {
    const Table<Row>& rows = Rows<Row>();
    return position >= 0 && position < rows.size() ? &rows[position] : nullptr;
}

// The nearest row for a position outside the table.
template <class Row>
const Row& NearestRow(int position) {
    const Table<Row>& rows = Rows<Row>();
    return rows[std::clamp(position, 0, rows.size() - 1)];
}

//     FirstRow(&iap::id_store, "cf_gem_0")
template <class Row, class Cell, class Wanted>
const Row* FirstRow(Cell Row::*column, const Wanted& wanted) {
    for (const Row& row : Rows<Row>())
        if (row.*column == wanted) return &row;
    return nullptr;
}

// The last row whose trophy_require the score reaches.
template <class Row>
const Row* RowReachedWith(int trophies) {
    const Table<Row>& rows = Rows<Row>();
    for (int i = rows.size() - 1; i >= 0; --i)
        if (rows[i].trophy_require <= trophies) return &rows[i];
    return nullptr;
}

}  // namespace design

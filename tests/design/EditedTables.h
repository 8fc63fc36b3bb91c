// The shipped tables with some cells changed.
#pragma once

#include <gtest/gtest.h>

#include "design/Tables.h"
#include "engine/core/Content.h"

// The row counts from 0, and the column is the name in the header without its type.
struct CellEdit {
    std::string table;
    int row;
    std::string column, value;
};

inline std::string ShippedWith(const std::vector<CellEdit>& edits) {
    std::string text = Content::Read("tables.txt").value();
    const auto after = [&](char mark, size_t place, long count) {
        while (count-- > 0) place = text.find(mark, place) + 1;
        return place;
    };
    for (const CellEdit& edit : edits) {
        const size_t header = after('\n', text.find("table " + edit.table + " "), 1);
        // The tab put in front lets the first column match like the others and keeps a name from
        // matching the end of a longer one. The tabs before the match are then the column's index:
        // none for the first, two for the third.
        const std::string names = "\t" + text.substr(header, text.find('\n', header) - header);
        const std::string before = names.substr(0, names.find("\t" + edit.column + ":"));
        EXPECT_NE(before, names) << edit.table << " has no " << edit.column;
        // One line break more than the row, because the header line comes first: row 0 is one
        // break after it.
        const size_t cell = after('\t', after('\n', header, edit.row + 1), std::ranges::count(before, '\t'));
        text.replace(cell, text.find_first_of("\t\n", cell) - cell, edit.value);
    }
    return text;
}

// In use while it lives.
struct EditedTables {
    explicit EditedTables(const std::vector<CellEdit>& edits) {
        EXPECT_TRUE(design::ReplaceTables(ShippedWith(edits)));
    }
    ~EditedTables() { EXPECT_TRUE(design::ReplaceTables(ShippedWith({}))) << "a battle still plays with them"; }
};

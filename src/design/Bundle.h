// The tables of a bundle that has been read and is not in use yet, and the check that it must pass.
#pragma once

#include <optional>

#include "design/Tables.h"

namespace design {

struct Bundle {
    struct LoadedTable {
        const TableKind* kind;
        std::unique_ptr<std::byte[]> rows;
        size_t count;
    };
    std::string text;  // the rows point into it
    std::vector<LoadedTable> tables;

    template <class Row>
    const LoadedTable& Of() const {
        return *std::ranges::find(tables, TableOf<Row>::columns.data(),
                                  [](const LoadedTable& table) { return table.kind->columns.data(); });
    }
    template <class Row>
    std::span<const Row> Rows() const {
        const LoadedTable& table = Of<Row>();
        return {reinterpret_cast<const Row*>(table.rows.get()), table.count};
    }
};

// The first thing that readers rely on and that these tables do not keep: "cycle_1, row 3: no chest treasure_17".
std::optional<std::string> FindFault(const Bundle& bundle);

// Why a game of this version would refuse this text, or not read all of it. Nothing changes.
std::optional<std::string> FaultIn(std::string text);

}  // namespace design

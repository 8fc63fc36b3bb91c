// Design tables: what designers may change. A table is a text file in assets/tables/ and a row type here:
//
//     DESIGN_TABLE(Windmill, 1, int id, level; Text name; float turnsPerMinute);
//
//     for (const design::Windmill& row : design::Rows<design::Windmill>()) ...
//
// The columns of the file have the names and types of the fields. The number says how many rows readers take by their
// position: a table with fewer is refused. One that needs none may be missing from a bundle and is empty then.
//
// All tables are replaced at once by a downloaded bundle, between two frames and never while a KeepTables lives. Rows
// and texts of the old tables stay readable.
#pragma once

#include <algorithm>
#include <array>
#include <atomic>
#include <cstddef>
#include <cstdint>
#include <memory>
#include <mutex>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace design {

using Text = std::string_view;

template <class Row>
class Table {
public:
    // Throws std::out_of_range when there is no such row.
    const Row& operator[](int position) const;
    int size() const { return static_cast<int>(rows_.size()); }
    auto begin() const { return rows_.begin(); }
    auto end() const { return rows_.end(); }

private:
    template <class>
    friend struct TableOf;
    std::span<const Row> rows_;
};

template <class Row>
const Table<Row>& Rows();

// What is worked out from the tables and asked for often: made once for each set of tables, when first asked for.
//
//     const RarityNumbers& numbers = design::FromTables<RarityNumbers>();
template <class Derived>
const Derived& FromTables();

// Replaces all tables by those of a bundle: the text that the asset compiler writes to content/tables.txt. Every table,
// column, cell and needed row is checked first. False: a line in the log says what is wrong, and nothing has changed.
bool ReplaceTables(std::string bundle);

// While one lives, ReplaceTables must wait: a battle plays with the numbers with which it began.
class KeepTables {
public:
    KeepTables() { ++count; }
    ~KeepTables() { --count; }
    KeepTables(const KeepTables&) = delete;
    KeepTables& operator=(const KeepTables&) = delete;
    static bool AnyLives() { return count > 0; }

private:
    static inline int count = 0;
};

struct Column {
    enum Type { Int, Float, String } type = Int;
    std::string_view name;
    size_t offset = 0;
};

struct TableKind {
    std::string_view name;
    int neededRows;
    std::span<const Column> columns;
    size_t rowSize;
    void (*show)(const void* rows, size_t count);
};
bool RegisterTable(const TableKind& kind);

uint32_t TablesVersion();  // changes with each replacement; the first call loads the tables that came with the game

// Reads "int id, level; Text name" into columns, placed as the compiler places the fields.
template <size_t count>
consteval std::array<Column, count> ColumnsOf(std::string_view fields, size_t rowSize) {
    std::array<Column, count> columns{};
    size_t offset = 0, found = 0;
    while (!fields.empty()) {
        const size_t end = std::min(fields.find(';'), fields.size());
        std::string_view names = fields.substr(0, end);
        fields.remove_prefix(std::min(end + 1, fields.size()));
        names.remove_prefix(std::min(names.find_first_not_of(" \n"), names.size()));
        const size_t typeEnd = names.find(' ');
        const std::string_view type = names.substr(0, typeEnd);
        const Column::Type kind = type == "int" ? Column::Int : type == "float" ? Column::Float : Column::String;
        if (kind == Column::String && type != "Text") throw "a column is an int, a float or a Text";
        const size_t size = kind == Column::String ? sizeof(Text) : sizeof(int);
        const size_t alignment = kind == Column::String ? alignof(Text) : alignof(int);
        for (names.remove_prefix(typeEnd); !names.empty();) {
            const size_t comma = std::min(names.find(','), names.size());
            const size_t first = names.find_first_not_of(" \n");
            const std::string_view name =
                names.substr(first, std::min(names.find_first_of(" ,", first), comma) - first);
            offset = (offset + alignment - 1) / alignment * alignment;
            columns[found++] = {kind, name, offset};
            offset += size;
            names.remove_prefix(std::min(comma + 1, names.size()));
        }
    }
    if (found != count || rowSize < offset || rowSize >= offset + alignof(Text)) throw "the fields lie otherwise";
    return columns;
}

template <class Row>
struct TableOf {
    static inline Table<Row> table;
    static constexpr auto columns =
        ColumnsOf<std::count_if(Row::fields.begin(), Row::fields.end(), [](char c) { return c == ',' || c == ';'; }) +
                  1>(Row::fields, sizeof(Row));

    static void Show(const void* rows, size_t count) { table.rows_ = {static_cast<const Row*>(rows), count}; }
    static bool Register(std::string_view name, int neededRows) {
        return RegisterTable({name, neededRows, columns, sizeof(Row), Show});
    }
};

#define DESIGN_TABLE(Name, neededRows, ...)                      \
    struct Name {                                                \
        __VA_ARGS__;                                             \
        static constexpr std::string_view fields = #__VA_ARGS__; \
    };                                                           \
    inline const bool registered_##Name = TableOf<Name>::Register(#Name, neededRows)

// A further table with the columns of another.
#define DESIGN_TABLE_LIKE(Other, Name, neededRows) \
    struct Name : Other {};                        \
    inline const bool registered_##Name = TableOf<Name>::Register(#Name, neededRows)

template <class Row>
const Row& Table<Row>::operator[](int position) const {
    if (position < 0 || position >= size())
        throw std::out_of_range("no row " + std::to_string(position) + " in a design table of " +
                                std::to_string(size()));
    return rows_[static_cast<size_t>(position)];
}

template <class Row>
const Table<Row>& Rows() {
    TablesVersion();
    return TableOf<Row>::table;
}

template <class Derived>
const Derived& FromTables() {
    // Older ones stay: somebody may still read them. Battles on several threads may ask for the first time at once.
    struct Made {
        uint32_t version;
        Derived value;
        std::unique_ptr<const Made> older;
    };
    static std::atomic<const Made*> newest = nullptr;
    static std::unique_ptr<const Made> owned;
    static std::recursive_mutex making;
    const uint32_t version = TablesVersion();
    const Made* made = newest.load(std::memory_order_acquire);
    if (made != nullptr && made->version == version) return made->value;
    const std::lock_guard guard(making);
    if (owned == nullptr || owned->version != version) {
        owned.reset(new Made{version, Derived(), std::move(owned)});
        newest.store(owned.get(), std::memory_order_release);
    }
    return owned->value;
}

}  // namespace design

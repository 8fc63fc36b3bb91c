/*
 * Reads a bundle of design tables from one text, checks it whole and puts it in use. Kinds of
 * tables register themselves at start-up, and the first call of TablesVersion loads the shipped
 * bundle. Show passes a text through Read and BundleReader and only then points each kind's table
 * at the new rows, so a damaged bundle changes nothing. Text cells point into the bundle's own
 * text, which is why replaced bundles stay in memory. Nothing here locks, so loading and replacing
 * must not run beside readers on other threads.
 */
#include "design/Tables.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdio>
#include <cstring>
#include <map>

#include "design/BorrowedTables.h"
#include "design/Bundle.h"
#include "design/CardTables.h"
#include "design/ChestTables.h"
#include "design/EconomyTables.h"
#include "design/PlannedTables.h"
#include "design/QuestTables.h"
#include "design/ShopTables.h"
#include "design/TablesMark.h"
#include "design/TextTables.h"
#include "design/UnitTables.h"
#include "engine/core/Content.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"

namespace design {
namespace {

// Static inside a function because RegisterTable runs while globals of other files are being
// initialised, in no fixed order. The map keeps its entries in place, so a TableKind can be
// recognised by its address.
std::map<std::string_view, TableKind>& Kinds() {
    static std::map<std::string_view, TableKind> kinds;
    return kinds;
}

// A type of its own lets TryToShow and FaultIn catch the faults of a bundle and let other errors
// through.
struct Damaged : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// C++ keeps names with a doubled underscore for itself, some columns have one.
bool IsNameOf(const Column& column, std::string_view header) {
    size_t i = 0;
    for (size_t h = 0; h < header.size(); ++h) {
        // Underscores after the first of a run are passed over, so the header a__b matches the
        // field a_b.
        if (h > 0 && header[h] == '_' && header[h - 1] == '_') continue;
        if (i == column.name.size() || column.name[i++] != header[h]) return false;
    }
    return i == column.name.size();
}

template <class Number>
bool ReadNumber(std::string_view cell, std::byte* place) {
    // The whole cell has to be the number: 12x, an empty cell and an overflowing value fail, and
    // isfinite turns away inf and nan, which from_chars accepts for floats. The place is written
    // even on failure, so callers must heed the result.
    Number number{};
    const auto [end, error] = std::from_chars(cell.data(), cell.data() + cell.size(), number);
    std::memcpy(place, &number, sizeof number);
    return error == std::errc() && end == cell.data() + cell.size() && std::isfinite(number);
}

// Walks once through the text: for each table a line with its name and row count, a line of
// name:type headers and the rows; at last a line with end. Each line needs its line break, the
// last one too. The first fault throws.
class BundleReader {
public:
    enum class Unknown { Skipped, Refused };  // tables of a later version
    explicit BundleReader(std::string_view text, Unknown unknown) : rest_(text), unknown_(unknown) {}

    std::vector<Bundle::LoadedTable> ReadAll() {
        std::vector<Bundle::LoadedTable> tables;
        for (;;) {
            table_ = {};
            linesBefore_ = 0;
            std::string_view line = NextLine();
            const std::string_view word = NextCell(line, ' '), name = NextCell(line, ' ');
            if (word == "end") break;
            if (word != "table") Fail("expected a table, found \"" + std::string(word) + "\"");
            const auto kind = Kinds().find(name);
            if (kind == Kinds().end()) {
                if (unknown_ == Unknown::Refused) Fail("no game knows the table " + std::string(name));
                SkipTable(line);
                continue;
            }
            for (const Bundle::LoadedTable& earlier : tables)
                if (earlier.kind == &kind->second) Fail("a second table " + std::string(name));
            tables.push_back(ReadTable(kind->second, line));
        }
        // Kinds that the bundle lacks get an empty entry, so that Show empties them instead of
        // leaving the rows of the bundle before.
        for (const auto& [name, kind] : Kinds()) {
            if (std::ranges::count(tables, &kind, &Bundle::LoadedTable::kind) > 0) continue;
            if (kind.neededRows > 0) throw Damaged("there is no " + std::string(name) + ".tsv");
            tables.push_back({&kind, nullptr, 0});
        }
        return tables;
    }

private:
    // Within a table at the place in its own file, else in the bundle.
    [[noreturn]] void Fail(const std::string& what) const {
        throw Damaged((table_.empty() ? "line " : std::string(table_) + ".tsv:") +
                      std::to_string(lineNumber_ - linesBefore_) + ": " + what);
    }

    std::string_view NextLine() {
        ++lineNumber_;
        const size_t end = rest_.find('\n');
        if (end == rest_.npos) Fail("the end is missing");
        const std::string_view line = rest_.substr(0, end);
        rest_.remove_prefix(end + 1);
        return line;
    }

    // Cuts the first cell off the line. An empty last cell leaves the same empty rest as no cell
    // at all, which is why ReadTable counts tabs.
    static std::string_view NextCell(std::string_view& line, char separator) {
        const size_t end = std::min(line.find(separator), line.size());
        const std::string_view cell = line.substr(0, end);
        line.remove_prefix(std::min(end + 1, line.size()));
        return cell;
    }

    void SkipTable(std::string_view countText) {
        const int rows = ::Text::ToInt(countText, -1);
        if (rows < 0) Fail("how many rows?");
        NextLine();
        for (int i = 0; i < rows; ++i) NextLine();
    }

    // The columns in the order of the file.
    std::vector<Column> ReadHeader(const TableKind& kind) {
        // Indexed by Column::Type, so the order must be that of the enum.
        static constexpr std::string_view TYPES[] = {"int", "float", "text"};
        std::vector<Column> columns;
        for (std::string_view line = NextLine(); !line.empty();) {
            std::string_view type = NextCell(line, '\t');
            const std::string_view name = NextCell(type, ':');
            const auto column = std::find_if(kind.columns.begin(), kind.columns.end(),
                                             [&](const Column& c) { return IsNameOf(c, name); });
            if (column == kind.columns.end()) Fail(std::string(kind.name) + " has no column " + std::string(name));
            if (type != TYPES[column->type]) Fail(std::string(name) + " is no " + std::string(type));
            for (const Column& earlier : columns)
                if (earlier.offset == column->offset) Fail("a second column " + std::string(name));
            columns.push_back(*column);
        }
        // Unknown and repeated columns have been refused above, so an equal count means that none
        // is missing.
        if (columns.size() != kind.columns.size()) Fail(std::string(kind.name) + " lacks a column");
        return columns;
    }

    Bundle::LoadedTable ReadTable(const TableKind& kind, std::string_view countText) {
        table_ = kind.name;
        linesBefore_ = lineNumber_;
        int count = 0;
        std::byte number[sizeof count];
        if (!ReadNumber<int>(countText, number)) Fail("how many rows?");
        std::memcpy(&count, number, sizeof count);
        if (count < kind.neededRows)
            Fail(std::string(kind.name) + " needs " + std::to_string(kind.neededRows) + " rows");
        // Each row takes at least its line break, so a count above the remaining characters can't
        // be true. Checking before the allocation keeps a wrong count from asking for huge memory.
        if (static_cast<size_t>(count) > rest_.size()) Fail("fewer rows than announced");

        const std::vector<Column> columns = ReadHeader(kind);
        auto rows = std::make_unique<std::byte[]>(static_cast<size_t>(count) * kind.rowSize);
        for (int i = 0; i < count; ++i) {
            std::string_view line = NextLine();
            if (std::count(line.begin(), line.end(), '\t') + 1 != static_cast<long>(columns.size()))
                Fail("a row of " + std::string(kind.name) + " has " + std::to_string(columns.size()) + " cells");
            for (const Column& column : columns) {
                const std::string_view cell = NextCell(line, '\t');
                std::byte* place = rows.get() + static_cast<size_t>(i) * kind.rowSize + column.offset;
                bool fits = true;
                switch (column.type) {
                    case Column::Int: fits = ReadNumber<int>(cell, place); break;
                    case Column::Float: fits = ReadNumber<float>(cell, place); break;
                    // Stores a view into the bundle's text, not a copy; the text must live as long
                    // as the rows.
                    case Column::String: std::memcpy(place, &cell, sizeof cell); break;
                }
                if (!fits) Fail(std::string(column.name) + " can't be \"" + std::string(cell) + "\"");
            }
        }
        return {&kind, std::move(rows), static_cast<size_t>(count)};
    }

    std::string_view rest_;
    const Unknown unknown_;
    int lineNumber_ = 0, linesBefore_ = 0;
    std::string_view table_;  // being read
};

// 0 means that nothing has been loaded yet. If loading fails it stays 0, and the next call of
// TablesVersion tries again.
uint32_t version = 0;
const Bundle* inUse = nullptr;

std::unique_ptr<Bundle> Read(std::string bundle, BundleReader::Unknown unknown = BundleReader::Unknown::Skipped) {
    auto set = std::make_unique<Bundle>();
    // The text must reach its final place before it is read, as cells will point into it. Moving a
    // short string afterwards could leave them dangling.
    set->text = std::move(bundle);
    set->tables = BundleReader(set->text, unknown).ReadAll();
    if (const std::optional<std::string> fault = FindFault(*set)) throw Damaged(*fault);
    return set;
}

void Show(std::string bundle) {
    static std::vector<std::unique_ptr<Bundle>> shown;  // older ones stay: somebody may still read them
    auto set = std::ranges::find(shown, bundle, [](const auto& older) -> const std::string& { return older->text; });
    // A text shown before is used again without being read. If Read throws, the tables, inUse and
    // version are as they were.
    if (set == shown.end()) set = shown.insert(set, Read(std::move(bundle)));
    inUse = set->get();
    for (const Bundle::LoadedTable& table : inUse->tables) table.kind->show(table.rows.get(), table.count);
    ++version;
}

bool TryToShow(std::string bundle) {
    // Loads the shipped tables first; otherwise a replacement would raise version above 0 and they
    // would not be loaded any more. It stands outside the try, so a fault in the shipped tables
    // reaches the caller.
    TablesVersion();
    try {
        Show(std::move(bundle));
        return true;
    } catch (const Damaged& damage) {
        Log::Warning(std::string("design bundle left out, ") + damage.what());
        return false;
    }
}

}  // namespace

bool RegisterTable(const TableKind& kind) {
    return Kinds().emplace(kind.name, kind).second;
}

uint32_t TablesVersion() {
    if (version == 0) {
        std::optional<std::string> shipped = Content::Read("tables.txt");
        if (!shipped)
            throw std::runtime_error("no tables.txt in " + Content::Folder().string() + ": build the content first");
        Show(*std::move(shipped));
    }
    return version;
}

std::string_view TablesText() {
    TablesVersion();
    return inUse->text;
}

std::string TablesMark() {
    // FNV-1a over the bytes, printed as 16 digits with leading zeros. The cast gives the same mark
    // whether char is signed or not.
    uint64_t mark = 14695981039346656037u;
    for (const char c : TablesText()) mark = (mark ^ uint8_t(c)) * 1099511628211u;
    char digits[17];
    std::snprintf(digits, sizeof digits, "%016llx", static_cast<unsigned long long>(mark));
    return digits;
}

// Checks a text without putting it in use. Stricter than TryToShow: a table that isn't registered
// is a fault here and is skipped there.
std::optional<std::string> FaultIn(std::string text) {
    try {
        Read(std::move(text), BundleReader::Unknown::Refused);
        return std::nullopt;
    } catch (const Damaged& damage) {
        return damage.what();
    }
}

bool ReplaceTables(std::string bundle) {
    return !KeepTables::AnyLives() && TryToShow(std::move(bundle));
}

std::unique_ptr<BorrowedTables> BorrowedTables::Take(std::string bundle) {
    // Has to be fetched before TryToShow changes inUse. The view stays valid because Show keeps
    // older bundles.
    const std::string_view before = TablesText();
    if (!TryToShow(std::move(bundle))) return nullptr;
    return std::unique_ptr<BorrowedTables>(new BorrowedTables(before));
}

// Shows the earlier text again, which Show finds among the older bundles. Nested borrowings must
// end in reverse order, or the wrong set comes back.
BorrowedTables::~BorrowedTables() {
    --count;
    TryToShow(std::string(before_));
}

}  // namespace design

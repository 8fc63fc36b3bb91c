/*
 * Runs statements on one SQLite file and returns their rows as strings. Prepared compiles each
 * text once and keeps it; Run binds the values, steps through the rows and resets the statement
 * for its next use. Transactions take the write lock at their start, so Lock has nothing to add.
 * Announcements are rows of the table `changes`, written with the transaction that makes them.
 * Each connection remembers in lastChange_ how far it has read that table, and Rollback sets this
 * back.
 */
#include <fcntl.h>
#include <sqlite3.h>
#include <unistd.h>

#include <algorithm>
#include <map>
#include <stdexcept>

#include "server/store/Sql.h"

namespace server {
namespace {

// Between 4096 and twice as many rows stay in `changes`; see Announce.
constexpr int64_t CHANGES_KEPT = 4096;

class Sqlite : public Sql {
public:
    Sqlite(const std::filesystem::path& file, Durability durability) {
        std::filesystem::create_directories(file.parent_path());
        // Only its owner reads it; its journal inherits that.
        if (const int made = ::open(file.c_str(), O_CREAT | O_EXCL | O_CLOEXEC, 0600); made >= 0) ::close(made);
        sqlite3* opened = nullptr;
        const int result = sqlite3_open_v2(file.c_str(), &opened, SQLITE_OPEN_READWRITE | SQLITE_OPEN_NOMUTEX, nullptr);
        // Even a failed open usually leaves a handle, which has the message and must be closed. So
        // it is owned before the result is checked.
        database_.reset(opened);
        Check(result);
        // Another process may hold the lock, such as an operator's command. Waiting up to five
        // seconds replaces an immediate error, for the statements below too.
        sqlite3_busy_timeout(opened, 5000);
        RunScript(durability == Durability::OnDisk ? "PRAGMA synchronous = FULL" : "PRAGMA synchronous = OFF");
        // With a write-ahead log, readers and the writer do not block each other. A negative cache
        // size is in KiB: 32 MiB here.
        RunScript(
            "PRAGMA journal_mode = WAL; PRAGMA cache_size = -32768;"
            "CREATE TABLE IF NOT EXISTS changes (id INTEGER PRIMARY KEY, path TEXT NOT NULL)");
        // PostgreSQL has it, and so have newer versions.
        Check(sqlite3_create_function_v2(
            opened, "octet_length", 1, SQLITE_UTF8 | SQLITE_DETERMINISTIC, nullptr,
            [](sqlite3_context* call, int, sqlite3_value** given) {
                // Bytes of the UTF-8 text, where SQLite's length() would count characters.
                sqlite3_result_int64(call, sqlite3_value_bytes(given[0]));
            },
            nullptr, nullptr, nullptr));
        // A new connection begins behind the newest change, or at 0 in an empty table, and does
        // not report old ones.
        lastChange_ = std::stoll(Run("SELECT coalesce(max(id), 0) FROM changes", {})[0][0]);
    }

    const Dialect& Words() const override {
        // No clause for locked rows is needed, since only one transaction writes at a time.
        static constexpr Dialect WORDS{"TEXT", "BLOB", "INTEGER", ""};
        return WORDS;
    }

    std::vector<Row> Run(std::string_view text, std::initializer_list<Value> values) override {
        // Resets the statement on every way out, exceptions included. One left in the middle would
        // keep its read lock, and it holds pointers to values that end with the call.
        const std::unique_ptr<sqlite3_stmt, Calls<sqlite3_reset>> running(Prepared(text));
        sqlite3_stmt* statement = running.get();
        int position = 0;
        for (const Value& value : values) Check(Bind(statement, ++position, value));

        std::vector<Row> rows;
        int result = 0;
        while ((result = sqlite3_step(statement)) == SQLITE_ROW) {
            // Cells start empty and stay so for NULL. Numbers are turned into text by
            // sqlite3_column_blob, which must come before sqlite3_column_bytes for the size to
            // fit.
            Row& row = rows.emplace_back(size_t(sqlite3_column_count(statement)));
            for (int column = 0; column < int(row.size()); ++column)
                if (const void* cell = sqlite3_column_blob(statement, column))
                    row[column].assign(static_cast<const char*>(cell), size_t(sqlite3_column_bytes(statement, column)));
        }
        if (result != SQLITE_DONE) Check(result);
        return rows;
    }

    void RunScript(const std::string& statements) override {
        Check(sqlite3_exec(database_.get(), statements.c_str(), nullptr, nullptr, nullptr));
    }

    void Begin() override {
        // A plain BEGIN takes the write lock only at the first write, and may then fail at once if
        // another connection has written since the first read.
        Run("BEGIN IMMEDIATE", {});
        // Suppose lastChange_ is 7 and the transaction reads its own change 8. After a rollback
        // another change gets number 8, and would be missed if lastChange_ stayed at 8.
        lastChangeAtBegin_ = lastChange_;
    }
    void Commit() override { Run("COMMIT", {}); }
    void Rollback() noexcept override {
        // The result is ignored: after some errors SQLite has already rolled back by itself.
        sqlite3_exec(database_.get(), "ROLLBACK", nullptr, nullptr, nullptr);
        lastChange_ = lastChangeAtBegin_;  // the numbers of undone changes are given out again
    }
    void Lock(std::string_view) override {}  // a transaction has the whole file
    int64_t Now(int64_t own) override { return own; }

    // Through a table, so that the operator's command is heard from another process.
    void Announce(std::string_view path) override {
        Run("INSERT INTO changes (path) VALUES ($1)", {path});
        const int64_t id = sqlite3_last_insert_rowid(database_.get());
        // Number 8192 removes those up to 4096; number 4096 removes none.
        if (id % CHANGES_KEPT == 0) Run("DELETE FROM changes WHERE id <= $1", {id - CHANGES_KEPT});
    }

    std::vector<std::string> TakeAnnouncements() override {
        std::vector<std::string> paths;
        for (Row& row : Run("SELECT id, path FROM changes WHERE id > $1 ORDER BY id", {lastChange_})) {
            const int64_t id = std::stoll(row[0]);
            // A gap means that rows were deleted before they were read here. After 10, a first row
            // 4097 yields ANYTHING and then its own path.
            if (id != lastChange_ + 1) paths.emplace_back(ANYTHING);
            lastChange_ = id;
            paths.push_back(std::move(row[1]));
        }
        return paths;
    }

private:
    // Makes a deleter for unique_ptr out of a C function, whose result is dropped.
    template <auto function>
    struct Calls {
        void operator()(auto* handle) const { function(handle); }
    };

    void Check(int result) const {
        if (result != SQLITE_OK) throw std::runtime_error(std::string("SQLite: ") + sqlite3_errmsg(database_.get()));
    }

    sqlite3_stmt* Prepared(std::string_view text) {
        if (const auto known = statements_.find(text); known != statements_.end()) return known->second.get();
        std::string numbered(text);
        // SQLite takes $1 for a name and numbers names as they appear, so "SET until = $2 WHERE
        // node = $1" would swap its values. ?1 is a number. A statement cannot contain a dollar
        // sign for another purpose.
        std::ranges::replace(numbered, '$', '?');
        sqlite3_stmt* statement = nullptr;
        Check(
            sqlite3_prepare_v3(database_.get(), numbered.c_str(), -1, SQLITE_PREPARE_PERSISTENT, &statement, nullptr));
        statements_[std::string(text)].reset(statement);
        return statement;
    }

    static int Bind(sqlite3_stmt* statement, int position, const Value& value) {
        if (const auto* number = std::get_if<int64_t>(&value)) return sqlite3_bind_int64(statement, position, *number);
        const auto* text = std::get_if<std::string_view>(&value);
        const std::string_view bytes = text ? *text : std::get<Bytes>(value).bytes;
        const char* first = bytes.empty() ? "" : bytes.data();  // no address would be NULL
        // SQLITE_STATIC means that nothing is copied: the caller's bytes must last until Run
        // resets the statement.
        return text ? sqlite3_bind_text(statement, position, first, int(bytes.size()), SQLITE_STATIC)
                    : sqlite3_bind_blob(statement, position, first, int(bytes.size()), SQLITE_STATIC);
    }

    // Declared before the statements and so destroyed after them: sqlite3_close refuses while one
    // is not finalized.
    std::unique_ptr<sqlite3, Calls<sqlite3_close>> database_;
    std::map<std::string, std::unique_ptr<sqlite3_stmt, Calls<sqlite3_finalize>>, std::less<>> statements_;
    int64_t lastChange_ = 0, lastChangeAtBegin_ = 0;
};

}  // namespace

// The file is not created if it is missing. One that cannot be opened gives neither of the two
// codes below, and counts as undamaged.
bool IsSqliteDamaged(const std::filesystem::path& file) {
    sqlite3* database = nullptr;
    sqlite3_open_v2(file.c_str(), &database, SQLITE_OPEN_READWRITE | SQLITE_OPEN_NOMUTEX, nullptr);
    bool isSound = true;
    const auto hear = [](void* sound, int, char** verdict, char**) {
        *static_cast<bool*>(sound) = std::string_view(verdict[0] ? verdict[0] : "") == "ok";
        return 0;
    };
    // The check stops at the first problem. A sound file gives the single row "ok"; any other text
    // makes `hear` clear isSound.
    const int result = sqlite3_exec(database, "PRAGMA integrity_check(1)", hear, &isSound, nullptr);
    sqlite3_close(database);
    return result == SQLITE_CORRUPT || result == SQLITE_NOTADB || !isSound;
}

Storage SqliteStorage(const std::filesystem::path& folder, Durability durability) {
    // Captures copies, so the storage may outlive the arguments. Up to 256 jobs share one commit,
    // and with it one wait for the disk.
    return {.connect = [=] { return std::make_unique<Sqlite>(folder / SQLITE_FILE, durability); },
            .connections = 1,
            .jobsInTransaction = 256};
}

}  // namespace server

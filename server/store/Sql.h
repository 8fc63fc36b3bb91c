// One connection to a database, and the little in which SQLite and PostgreSQL differ. Used by one thread at a time.
// What fails throws std::runtime_error.
#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <initializer_list>
#include <memory>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace server {

class Sql {
public:
    struct Bytes {
        std::string_view bytes;
    };
    using Value = std::variant<int64_t, std::string_view, Bytes>;
    using Row = std::vector<std::string>;
    struct Dialect {
        std::string_view key, bytes, serial;  // column types: a text ordered by its bytes; any bytes; a row's number
        std::string_view skipLocked;          // ends a SELECT whose rows the transaction takes for itself
        std::string_view needsRoom = "";      // fails on a full disk, also where a row still finds a place
    };

    virtual ~Sql() = default;
    virtual const Dialect& Words() const = 0;

    // Values stand as $1, $2, ... and never become part of the statement, which is prepared once.
    virtual std::vector<Row> Run(std::string_view statement, std::initializer_list<Value> values = {}) = 0;
    virtual void RunScript(const std::string& statements) = 0;

    virtual void Begin() = 0;
    virtual void Commit() = 0;  // durable when it returns
    virtual void Rollback() noexcept = 0;
    virtual void Lock(std::string_view name) = 0;  // against all other connections, until the transaction ends

    virtual int64_t Now(int64_t own) = 0;  // seconds since 1970, by the one clock of all who use this database

    // Told to every connection that asks, this one too, once the transaction is committed.
    virtual void Announce(std::string_view path) = 0;
    virtual std::vector<std::string> TakeAnnouncements() = 0;
    static constexpr std::string_view ANYTHING = "*";  // stands for those that may have been missed
};

struct Storage {
    std::function<std::unique_ptr<Sql>()> connect;
    size_t connections = 1;
    size_t jobsInTransaction = 1;  // more: they share one wait for the disk
};

constexpr const char* SQLITE_FILE = "server.sqlite";
bool IsSqliteDamaged(const std::filesystem::path& file);  // for certain: not merely out of reach

enum class Durability { OnDisk, InMemory };  // InMemory: outlives the process, but not the machine's crash
Storage SqliteStorage(const std::filesystem::path& folder, Durability durability = Durability::OnDisk);
Storage PostgresStorage(const std::string& address);

}  // namespace server

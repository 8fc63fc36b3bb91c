/*
 * Carries statements over one libpq connection and returns their rows as strings. Values travel
 * through Parameters, answers through Checked, and fields through Cell. Statements are prepared
 * once per session; Connect forgets their names along with the listening state, since a new
 * session knows neither. Only Begin replaces a broken connection, for later in a transaction the
 * earlier work would be lost. Announced paths wait in changes_ until Commit has succeeded, then go
 * out as notifications, which TakeAnnouncements collects on connections that listen.
 */
#include <libpq-fe.h>

#include <map>
#include <stdexcept>

#include "server/store/Sql.h"

namespace server {
namespace {

// Numbers of built-in types, the same in every PostgreSQL database.
constexpr Oid BYTEA = 17, BIGINT = 20, TEXT = 25;

class Postgres : public Sql {
public:
    explicit Postgres(std::string address) : address_(std::move(address)) { Connect(); }

    const Dialect& Words() const override {
        // The "C" collation orders keys by bytes, on which the store's path ranges rely. SKIP
        // LOCKED passes over rows that another transaction holds, rather than waiting. The last
        // text makes more rows than 64 kB of memory can hold, so they spill to disk and the
        // statement fails where there is no room.
        static constexpr Dialect WORDS{"TEXT COLLATE \"C\"", "BYTEA", "BIGINT GENERATED ALWAYS AS IDENTITY",
                                       " FOR UPDATE SKIP LOCKED",
                                       "SET LOCAL work_mem = '64kB'; SELECT count(*) FROM generate_series(1, 20000)"};
        return WORDS;
    }

    std::vector<Row> Run(std::string_view text, std::initializer_list<Value> values) override {
        const Parameters given(values);
        const int count = int(values.size());
        auto known = statements_.find(text);
        if (known == statements_.end()) {
            // Entries are not removed singly, so the count is a free name: s0, s1 and so on. After
            // Connect has cleared the map it starts at s0 again, in a session that has none. A
            // statement that fails to prepare is not entered.
            const std::string name = "s" + std::to_string(statements_.size());
            Checked(PQprepare(connection_.get(), name.c_str(), std::string(text).c_str(), count, given.types.data()));
            known = statements_.emplace(text, name).first;
        }
        // The last argument asks for results as text, which is the form that Cell reads.
        const Answer answer = Checked(PQexecPrepared(connection_.get(), known->second.c_str(), count,
                                                     given.firsts.data(), given.sizes.data(), given.forms.data(), 0));
        std::vector<Row> rows(size_t(PQntuples(answer.get())));
        for (int row = 0; row < int(rows.size()); ++row)
            for (int column = 0; column < PQnfields(answer.get()); ++column)
                rows[row].push_back(Cell(answer.get(), row, column));
        return rows;
    }

    void RunScript(const std::string& statements) override { Checked(PQexec(connection_.get(), statements.c_str())); }

    // Trying again is harmless here, as nothing has been done in the transaction yet. If the
    // second attempt fails too, its error goes to the caller.
    void Begin() override {
        const Answer answer(PQexec(connection_.get(), "BEGIN"), PQclear);
        if (PQresultStatus(answer.get()) == PGRES_COMMAND_OK) return;
        Connect();  // the database may have been restarted
        RunScript("BEGIN");
    }
    // Announcing takes a lock that all commits of the database share. Inside of the transaction they would wait for
    // each other's disk writes.
    void Commit() override {
        RunScript("COMMIT");
        try {
            // Each notification is a transaction of its own. The path is removed only after Run,
            // which is given a view of it.
            for (; !changes_.empty(); changes_.pop_back()) Run("SELECT pg_notify('changes', $1)", {changes_.back()});
        } catch (const std::runtime_error&) {
            // An exception from here would make the caller take a committed transaction for a
            // failed one.
            changes_.clear();  // the connection is gone: what is written stays written
        }
    }
    void Rollback() noexcept override {
        changes_.clear();
        PQclear(PQexec(connection_.get(), "ROLLBACK"));
        // A LISTEN issued inside the transaction is undone with it. The next TakeAnnouncements
        // therefore listens again and reports ANYTHING.
        isListening_ = false;
    }
    // The name is hashed to the 64-bit number that advisory locks take. Two names with one hash
    // would merely wait for each other.
    void Lock(std::string_view name) override { Run("SELECT pg_advisory_xact_lock(hashtextextended($1, 0))", {name}); }

    int64_t Now(int64_t) override {
        // clock_timestamp() moves on within a transaction, unlike now(), which stays at its start.
        // The caller's own clock is ignored, so that nodes agree.
        return std::stoll(Run("SELECT extract(epoch FROM clock_timestamp())::bigint", {})[0][0]);
    }

    void Announce(std::string_view path) override { changes_.emplace_back(path); }

    std::vector<std::string> TakeAnnouncements() override {
        if (!isListening_) {
            RunScript("LISTEN changes");
            isListening_ = true;
            // What was announced before listening began cannot be recovered.
            return {std::string(ANYTHING)};
        }
        std::vector<std::string> paths;
        // Reads what has already arrived, without waiting for more.
        PQconsumeInput(connection_.get());
        while (PGnotify* notice = PQnotifies(connection_.get())) {
            paths.emplace_back(notice->extra);
            PQfreemem(notice);
        }
        return paths;
    }

private:
    using Answer = std::unique_ptr<PGresult, decltype(&PQclear)>;

    // Numbers go as text, texts and bytes as they are.
    struct Parameters {
        explicit Parameters(std::initializer_list<Value> values) {
            // `firsts` points into these strings. Without the reservation a growing vector would
            // move them, and pointers to short ones would dangle.
            numbers.reserve(values.size());
            for (const Value& value : values) {
                if (const auto* number = std::get_if<int64_t>(&value))
                    Add(BIGINT, numbers.emplace_back(std::to_string(*number)));
                else if (const auto* text = std::get_if<std::string_view>(&value))
                    Add(TEXT, *text);
                else
                    Add(BYTEA, std::get<Bytes>(value).bytes);
            }
        }
        void Add(Oid type, std::string_view bytes) {
            types.push_back(type);
            // libpq takes a null pointer for SQL's NULL, so an empty text needs an address.
            firsts.push_back(bytes.empty() ? "" : bytes.data());
            sizes.push_back(int(bytes.size()));
            // 1 is binary, where the size counts; 0 is text, which ends at its zero, as the
            // strings in `numbers` do.
            forms.push_back(type != BIGINT);
        }
        std::vector<std::string> numbers;
        std::vector<Oid> types;
        std::vector<const char*> firsts;
        std::vector<int> sizes, forms;
    };

    void Connect() {
        // The parser's own complaint would quote the address, and with it the password.
        PQconninfoOption* parsed = PQconninfoParse(address_.c_str(), nullptr);
        if (parsed == nullptr) throw std::runtime_error("PostgreSQL: the address cannot be read");
        PQconninfoFree(parsed);

        // The 1 in the call below lets the address stand under dbname. Later entries override
        // earlier ones: the address may set its own timeouts, but not another encoding.
        const char* keys[] = {"connect_timeout", "tcp_user_timeout", "dbname", "client_encoding", nullptr};
        const char* values[] = {"5", "15000", address_.c_str(), "UTF8", nullptr};
        connection_.reset(PQconnectdbParams(keys, values, 1));
        statements_.clear();
        isListening_ = false;
        if (PQstatus(connection_.get()) != CONNECTION_OK) Fail();
        // Notices, such as that a table exists already, would otherwise be printed to stderr by
        // libpq.
        RunScript("SET client_min_messages = error; SET statement_timeout = '30s'");
    }

    [[noreturn]] void Fail() const {
        const std::string_view said = PQerrorMessage(connection_.get());
        // Only the first line, without details or hints that may follow; the whole text if there
        // is no line break.
        throw std::runtime_error("PostgreSQL: " + std::string(said.substr(0, said.find('\n'))));
    }

    Answer Checked(PGresult* result) const {
        // Owned before the status is read, so that it is freed when Fail throws. A null result
        // counts as a fatal error.
        Answer answer(result, PQclear);
        const ExecStatusType status = PQresultStatus(result);
        if (status != PGRES_COMMAND_OK && status != PGRES_TUPLES_OK) Fail();
        return answer;
    }

    // A NULL comes out as an empty string. Bytes arrive escaped, as "\x4142" for "AB", and are
    // decoded; their size is needed because they may contain zeros.
    static std::string Cell(const PGresult* answer, int row, int column) {
        const char* text = PQgetvalue(answer, row, column);
        if (PQftype(answer, column) != BYTEA) return text;
        size_t size = 0;
        const std::unique_ptr<unsigned char, decltype(&PQfreemem)> bytes(
            PQunescapeBytea(reinterpret_cast<const unsigned char*>(text), &size), PQfreemem);
        if (bytes == nullptr) throw std::bad_alloc();
        return {reinterpret_cast<const char*>(bytes.get()), size};
    }

    const std::string address_;
    std::unique_ptr<PGconn, decltype(&PQfinish)> connection_{nullptr, PQfinish};
    std::map<std::string, std::string, std::less<>> statements_;  // their names, by their texts
    // Paths announced in the running transaction.
    std::vector<std::string> changes_;
    bool isListening_ = false;
};

}  // namespace

Storage PostgresStorage(const std::string& address) {
    // It gathers the commits of several connections by itself, and short transactions cannot lock each other for long.
    return {
        .connect = [address] { return std::make_unique<Postgres>(address); }, .connections = 6, .jobsInTransaction = 1};
}

}  // namespace server

/*
 * Keeps accounts, JSON records, files, settings, events and rooms in one database, through an Sql
 * that hides whether it is SQLite or PostgreSQL. The constructor brings the tables up to date in a
 * transaction of its own. The other methods issue bare statements, so a caller joins several into
 * one unit inside InTransaction. Rows arrive as strings, which small helpers turn into values.
 * Times are seconds and come in as arguments. Changed records are also announced, which other
 * connections hear of after the commit.
 */
#include "server/store/Store.h"

#include <algorithm>
#include <stdexcept>

namespace server {
namespace {

// Each step brings the tables one version on. One that has shipped is never changed.
constexpr std::string_view SCHEMA_STEPS[] = {R"(
CREATE TABLE devices (id {key} PRIMARY KEY, secret TEXT NOT NULL, user_id TEXT NOT NULL DEFAULT '',
    session {key}, session_until BIGINT, social_token TEXT, social_until BIGINT, social_name TEXT);
CREATE INDEX devices_by_session ON devices (session);
CREATE TABLE users (id {key} PRIMARY KEY, name TEXT NOT NULL, is_anonymous BIGINT NOT NULL);
CREATE TABLE identities (name {key} PRIMARY KEY, password TEXT NOT NULL, user_id TEXT NOT NULL);
CREATE TABLE allowances (name {key} PRIMARY KEY, used BIGINT NOT NULL, until BIGINT NOT NULL);
CREATE TABLE records (path {key} PRIMARY KEY, score BIGINT, json TEXT NOT NULL);
CREATE INDEX records_by_score ON records (score, path) WHERE score IS NOT NULL;
CREATE TABLE files (path {key} PRIMARY KEY, written BIGINT NOT NULL, bytes {bytes} NOT NULL);
CREATE TABLE settings (name {key} PRIMARY KEY, value TEXT NOT NULL);
CREATE TABLE events (id {serial} PRIMARY KEY, at BIGINT NOT NULL, device TEXT NOT NULL, name TEXT NOT NULL,
    parameter TEXT NOT NULL, value TEXT NOT NULL);
CREATE INDEX events_by_time ON events (at);
CREATE TABLE rooms (id {key} PRIMARY KEY, pool {key} NOT NULL, lobby {key} NOT NULL, node {key} NOT NULL,
    address TEXT NOT NULL, c0 BIGINT NOT NULL, c1 BIGINT NOT NULL, is_open BIGINT NOT NULL, until BIGINT NOT NULL);
CREATE INDEX open_rooms ON rooms (pool, lobby) WHERE is_open = 1;
)",
                                             R"(
ALTER TABLE rooms ADD COLUMN held_until BIGINT NOT NULL DEFAULT 0;
CREATE TABLE known_devices (identity {key} NOT NULL, device {key} NOT NULL, PRIMARY KEY (identity, device));
INSERT INTO known_devices SELECT name, devices.id FROM identities JOIN devices ON devices.user_id = identities.user_id
    WHERE password <> '' AND identities.user_id <> '';
)",
                                             R"(
ALTER TABLE devices ADD COLUMN good_names BIGINT NOT NULL DEFAULT 0;
ALTER TABLE devices ADD COLUMN pledge TEXT NOT NULL DEFAULT '';
)",
                                             R"(
ALTER TABLE rooms ADD COLUMN origin TEXT NOT NULL DEFAULT '';
ALTER TABLE rooms ADD COLUMN is_for_neighbours BIGINT NOT NULL DEFAULT 0;
)",
                                             R"(
ALTER TABLE rooms ADD COLUMN held_for TEXT NOT NULL DEFAULT '';
ALTER TABLE devices ADD COLUMN pledged_in TEXT NOT NULL DEFAULT '';
)",
                                             R"(
CREATE INDEX identities_by_user ON identities (user_id);
)",
                                             R"(
CREATE TABLE played_on (user_id {key} NOT NULL, device {key} NOT NULL, PRIMARY KEY (user_id, device));
INSERT INTO played_on SELECT user_id, id FROM devices WHERE user_id <> '';
INSERT INTO played_on SELECT user_id, device FROM known_devices JOIN identities ON identity = name WHERE user_id <> ''
    ON CONFLICT DO NOTHING;
)"};

// The tolerance of Use for windows that seem to end too late.
constexpr int64_t CLOCKS_DIFFER_BY = 3600;  // seconds, those of nodes

// "id {key} PRIMARY KEY" becomes "id TEXT PRIMARY KEY" for SQLite and gets the "C" collation for
// PostgreSQL. The search goes on at the place of the replacement, which works because no type
// contains a mark.
std::string InDialect(std::string_view step, const Sql::Dialect& words) {
    std::string script(step);
    const std::pair<std::string_view, std::string_view> types[] = {
        {"{key}", words.key}, {"{bytes}", words.bytes}, {"{serial}", words.serial}};
    for (const auto& [mark, type] : types)
        for (size_t at = 0; (at = script.find(mark, at)) != std::string::npos;) script.replace(at, mark.size(), type);
    return script;
}

// The statement must select two columns, the key first. Their strings are moved out of the rows.
Store::Pairs PairsOf(std::vector<Sql::Row> rows) {
    Store::Pairs pairs;
    pairs.reserve(rows.size());
    for (Sql::Row& row : rows) pairs.emplace_back(std::move(row[0]), std::move(row[1]));
    return pairs;
}

// Expects id, secret and user_id in this order, as both callers select them.
std::optional<Store::Device> DeviceOf(const std::optional<Sql::Row>& row) {
    if (!row) return std::nullopt;
    return Store::Device{row->at(0), row->at(1), row->at(2)};
}

}  // namespace

Store::Store(std::unique_ptr<Sql> sql) : sql_(std::move(sql)) {
    InTransaction([this] {
        // Of several nodes that start together, one does the steps; the others wait here and then
        // count them as done.
        Lock("schema");
        sql_->RunScript("CREATE TABLE IF NOT EXISTS schema_steps (step BIGINT PRIMARY KEY)");
        // The number of rows is the version. With 5 recorded, steps 5 and 6 are run. Since all of
        // it is one transaction, a step that fails leaves the tables and the count as they were.
        const size_t done = std::stoul(*Cell("SELECT count(*) FROM schema_steps", {}));
        if (done > std::size(SCHEMA_STEPS)) throw std::runtime_error("the database belongs to a newer server");
        for (size_t step = done; step < std::size(SCHEMA_STEPS); ++step) {
            sql_->RunScript(InDialect(SCHEMA_STEPS[step], sql_->Words()));
            sql_->Run("INSERT INTO schema_steps VALUES ($1)", {int64_t(step)});
        }
    });
}

void Store::InTransaction(const std::function<void()>& work) {
    // Outside of the try, since there is nothing to roll back when it fails. A failed Commit is
    // rolled back, and the exception goes on to the caller. `work` must not call InTransaction
    // itself: SQLite refuses a BEGIN within a transaction.
    sql_->Begin();
    try {
        work();
        sql_->Commit();
    } catch (...) {
        sql_->Rollback();
        throw;
    }
}

// Further rows are dropped, so this suits statements that find one row at most, or where only
// existence matters.
std::optional<Sql::Row> Store::First(std::string_view statement, std::initializer_list<Sql::Value> values) {
    std::vector<Sql::Row> rows = sql_->Run(statement, values);
    if (rows.empty()) return std::nullopt;
    return std::move(rows.front());
}

// The first column of the first row. nullopt means that there is no row; a NULL in the column
// comes as an empty string.
std::optional<std::string> Store::Cell(std::string_view statement, std::initializer_list<Sql::Value> values) {
    std::optional<Sql::Row> row = First(statement, values);
    if (!row) return std::nullopt;
    return std::move(row->front());
}

// ---- accounts

std::optional<Store::Device> Store::FindDevice(std::string_view id) {
    return DeviceOf(First("SELECT id, secret, user_id FROM devices WHERE id = $1", {id}));
}

// A session ends in the second `until`: with 100 it is found at 99, but not at 100. A device that
// has had no session holds NULL and does not match.
std::optional<Store::Device> Store::DeviceOfSession(std::string_view session, int64_t now) {
    return DeviceOf(
        First("SELECT id, secret, user_id FROM devices WHERE session = $1 AND session_until > $2", {session, now}));
}

void Store::AddDevice(std::string_view id, std::string_view secret) {
    // A known id keeps the secret it has.
    sql_->Run("INSERT INTO devices (id, secret) VALUES ($1, $2) ON CONFLICT DO NOTHING", {id, secret});
}

// Replaces the previous session, so a device has one at a time. An empty user detaches the device,
// but what played_on has noted remains.
void Store::SetSession(std::string_view device, std::string_view session, int64_t until, std::string_view user) {
    sql_->Run("UPDATE devices SET session = $2, session_until = $3, user_id = $4 WHERE id = $1",
              {device, session, until, user});
    if (!user.empty()) sql_->Run("INSERT INTO played_on VALUES ($1, $2) ON CONFLICT DO NOTHING", {user, device});
}

// All devices on which the user has played, also those that belong to somebody else by now.
std::vector<std::string> Store::DevicesOf(std::string_view user) {
    std::vector<std::string> devices;
    for (Sql::Row& row : sql_->Run("SELECT device FROM played_on WHERE user_id = $1", {user}))
        devices.push_back(std::move(row[0]));
    return devices;
}

void Store::SetSocialToken(std::string_view device, std::string_view token, int64_t until, std::string_view name) {
    sql_->Run("UPDATE devices SET social_token = $2, social_until = $3, social_name = $4 WHERE id = $1",
              {device, token, until, name});
}

// The token counts only together with the device it was given to, and only before its end.
std::optional<std::string> Store::NameOfSocialToken(std::string_view device, std::string_view token, int64_t now) {
    return Cell("SELECT social_name FROM devices WHERE id = $1 AND social_token = $2 AND social_until > $3",
                {device, token, now});
}

// A device that is not known gets a default Trust, the same as no trust earned yet. SetTrust
// changes nothing for such a device.
Store::Trust Store::TrustIn(std::string_view device) {
    const auto row = First("SELECT good_names, pledge, pledged_in FROM devices WHERE id = $1", {device});
    return row ? Trust{std::stoll(row->at(0)), row->at(1), row->at(2)} : Trust{};
}

void Store::SetTrust(std::string_view device, const Trust& trust) {
    sql_->Run("UPDATE devices SET good_names = $2, pledge = $3, pledged_in = $4 WHERE id = $1",
              {device, trust.goodNames, trust.pledge, trust.room});
}

std::optional<Store::User> Store::FindUser(std::string_view id) {
    const auto row = First("SELECT name, is_anonymous FROM users WHERE id = $1", {id});
    if (!row) return std::nullopt;
    // Numbers come back as text, hence the comparison with "1".
    return User{std::string(id), row->at(0), row->at(1) == "1"};
}

void Store::PutUser(const User& user) {
    sql_->Run("INSERT INTO users VALUES ($1, $2, $3) ON CONFLICT (id) DO UPDATE SET name = $2, is_anonymous = $3",
              {user.id, user.name, int64_t(user.isAnonymous)});
}

std::optional<Store::Identity> Store::FindIdentity(std::string_view name) {
    const auto row = First("SELECT password, user_id FROM identities WHERE name = $1", {name});
    if (!row) return std::nullopt;
    return Identity{std::string(name), row->at(0), row->at(1)};
}

// For LIKE, whatever letters it holds.
static std::string PatternOf(std::string_view part) {
    // "50%_a" becomes "%50!%!_a%": found anywhere, with its own signs taken literally. Statements
    // that use it must say ESCAPE '!'.
    std::string pattern = "%";
    for (const char letter : part) {
        if (letter == '%' || letter == '_' || letter == '!') pattern += '!';
        pattern += letter;
    }
    return pattern + "%";
}

// Leaves out identities without a password or without a user. The password is not read, so that
// field is empty in the result. The part is put in lower case and the names are compared as
// stored.
std::vector<Store::Identity> Store::IdentitiesLike(std::string_view part, int64_t count) {
    std::vector<Identity> identities;
    for (Sql::Row& row : sql_->Run("SELECT name, user_id FROM identities WHERE password <> '' AND user_id <> '' AND "
                                   "name LIKE lower($1) ESCAPE '!' ORDER BY name LIMIT $2",
                                   {PatternOf(part), count}))
        identities.push_back({std::move(row[0]), "", std::move(row[1])});
    return identities;
}

void Store::PutIdentity(const Identity& identity) {
    sql_->Run("INSERT INTO identities VALUES ($1, $2, $3) ON CONFLICT (name) DO UPDATE SET password = $2, user_id = $3",
              {identity.name, identity.password, identity.user});
}

// Tells whether the user would still have an identity besides this one.
bool Store::HasOtherIdentity(std::string_view user, std::string_view identity) {
    return First("SELECT 1 FROM identities WHERE user_id = $1 AND name <> $2", {user, identity}).has_value();
}

bool Store::IsKnownDevice(std::string_view identity, std::string_view device) {
    return First("SELECT 1 FROM known_devices WHERE identity = $1 AND device = $2", {identity, device}).has_value();
}

void Store::AddKnownDevice(std::string_view identity, std::string_view device) {
    sql_->Run("INSERT INTO known_devices VALUES ($1, $2) ON CONFLICT DO NOTHING", {identity, device});
}

// Counts what is used within a window of `seconds` and returns the sum; whether that is too much
// is for the caller to judge. The window starts with the first use and is not prolonged. One use
// at 1000 for 60 seconds ends at 1060; another at 1030 makes 2 with the same end; one at 1060
// finds the row expired and starts again at 1.
int64_t Store::Use(std::string_view allowance, int64_t amount, int64_t seconds, int64_t now) {
    // One that ends later than it can was used while a clock was ahead.
    sql_->Run("DELETE FROM allowances WHERE name = $1 AND (until <= $2 OR until > $3)",
              {allowance, now, now + seconds + CLOCKS_DIFFER_BY});
    // A negative amount gives back. It creates no row, and where the sum would fall below zero it
    // changes nothing; both cases answer 0.
    if (amount < 0)
        return std::stoll(
            Cell("UPDATE allowances SET used = used + $2 WHERE name = $1 AND used + $2 >= 0 RETURNING used",
                 {allowance, amount})
                .value_or("0"));
    // The table's name before `used` is needed: PostgreSQL would find the bare word ambiguous
    // between the old row and the new one. `until` is left out of the update, which keeps the
    // window's end.
    return std::stoll(
        *Cell("INSERT INTO allowances VALUES ($1, $2, $3) ON CONFLICT (name) DO UPDATE SET used = allowances.used + $2 "
              "RETURNING used",
              {allowance, amount, now + seconds}));
}

void Store::ForgetMeetings() {
    // These allowances share the table with others and are told apart by how their names begin.
    sql_->Run("DELETE FROM allowances WHERE name LIKE 'meetings%'", {});
}

// ---- the JSON database

std::optional<std::string> Store::Record(std::string_view path) {
    return Cell("SELECT json FROM records WHERE path = $1", {path});
}

int64_t Store::RecordBytes(std::string_view path) {
    // The database measures the text, so a large record need not be fetched. A missing one has 0
    // bytes.
    return std::stoll(Cell("SELECT octet_length(json) FROM records WHERE path = $1", {path}).value_or("0"));
}

// Searches the JSON text itself: "ann" becomes %"PlayerName":"%ann%","Score":%. It therefore finds
// only records in which Score directly follows PlayerName, without spaces. Both sides are in lower
// case, so capitals do not matter. Equal scores are ordered by path.
Store::Pairs Store::BestPlayers(std::string_view part, int64_t count) {
    return PairsOf(
        sql_->Run("SELECT path, json FROM records WHERE score IS NOT NULL AND lower(json) LIKE lower($1) "
                  "ESCAPE '!' ORDER BY score DESC, path LIMIT $2",
                  {"%\"PlayerName\":\"" + PatternOf(part) + "\",\"Score\":%", count}));
}

// Without a score, a new record gets NULL and stays out of the rankings, while an existing one
// keeps the score it has, since only its json is updated.
void Store::PutRecord(std::string_view path, std::string_view json, std::optional<int64_t> score) {
    if (score)
        sql_->Run("INSERT INTO records VALUES ($1, $2, $3) ON CONFLICT (path) DO UPDATE SET score = $2, json = $3",
                  {path, *score, json});
    else
        sql_->Run("INSERT INTO records VALUES ($1, NULL, $2) ON CONFLICT (path) DO UPDATE SET json = $2", {path, json});
    // Part of the same transaction: if that is rolled back, nobody is told.
    sql_->Announce(path);
}

void Store::DeleteRecord(std::string_view path) {
    // RETURNING gives a row only if there was a record, so deleting a missing one is not
    // announced.
    if (First("DELETE FROM records WHERE path = $1 RETURNING path", {path})) sql_->Announce(path);
}

// Both ends come back in ascending order. Of the scores 10, 20, 30 and 40 with a count of 2,
// Lowest gives 10 and 20; Highest picks 40 and 30 inside and turns them to 30 and 40 outside.
// Records without a score are not greater than or equal to anything, and stay out.
Store::Pairs Store::RecordsByScore(int64_t atLeast, End end, int64_t count) {
    if (end == End::Lowest)
        return PairsOf(sql_->Run("SELECT path, json FROM records WHERE score >= $1 ORDER BY score, path LIMIT $2",
                                 {atLeast, count}));
    return PairsOf(
        sql_->Run("SELECT path, json FROM (SELECT path, json, score FROM records WHERE score >= $1 "
                  "ORDER BY score DESC, path LIMIT $2) AS best ORDER BY score, path",
                  {atLeast, count}));
}

// ---- files, settings, events

std::optional<std::string> Store::File(std::string_view path) {
    return Cell("SELECT bytes FROM files WHERE path = $1", {path});
}

void Store::PutFile(std::string_view path, std::string_view bytes, int64_t now) {
    // Sql::Bytes has the content sent as bytes. As a plain string_view it would be declared to be
    // text, which cannot hold zeros in PostgreSQL.
    sql_->Run("INSERT INTO files VALUES ($1, $2, $3) ON CONFLICT (path) DO UPDATE SET written = $2, bytes = $3",
              {path, now, Sql::Bytes{bytes}});
}

std::vector<Store::FileFacts> Store::NewestFiles(std::string_view folder, int64_t count) {
    // For "USER_REPORT/" this is "USER_REPORT0", as 0 follows the slash in ASCII. Since keys are
    // ordered by bytes, what lies between the two begins with the folder's name. The folder must
    // not be empty, and should end with its slash, or siblings with longer names count too.
    std::string beyond(folder);
    ++beyond.back();
    std::vector<FileFacts> files;
    for (const Sql::Row& row : sql_->Run("SELECT path, length(bytes), written FROM files WHERE path > $1 AND path < $2 "
                                         "ORDER BY written DESC, path LIMIT $3",
                                         {folder, beyond, count}))
        files.push_back({row[0], std::stoll(row[1]), std::stoll(row[2])});
    return files;
}

Store::Pairs Store::Settings() {
    return PairsOf(sql_->Run("SELECT name, value FROM settings ORDER BY name"));
}

void Store::PutSetting(std::string_view key, std::string_view value) {
    sql_->Run("INSERT INTO settings VALUES ($1, $2) ON CONFLICT (name) DO UPDATE SET value = $2", {key, value});
}

void Store::DeleteSetting(std::string_view key) {
    sql_->Run("DELETE FROM settings WHERE name = $1", {key});
}

void Store::AddEvent(const Event& event) {
    sql_->Run("INSERT INTO events (at, device, name, parameter, value) VALUES ($1, $2, $3, $4, $5)",
              {event.at, event.device, event.name, event.parameter, event.value});
}

// An empty name stands for all events. The order is that of insertion, by id, not that of the
// times noted in them.
std::vector<Store::Event> Store::NewestEvents(std::string_view name, int64_t count) {
    std::vector<Event> events;
    for (const Sql::Row& row : sql_->Run("SELECT at, device, name, parameter, value FROM events "
                                         "WHERE $1 = '' OR name = $1 ORDER BY id DESC LIMIT $2",
                                         {name, count}))
        events.push_back({std::stoll(row[0]), row[1], row[2], row[3], row[4]});
    return events;
}

// ---- rooms

void Store::AddRoom(const Room& room, int64_t until) {
    // Values go by position: the columns of the first step, then those that later steps have
    // added, in their order. The room starts open (1), with nobody holding a seat (0 and ''). A
    // step that adds a column to rooms has to be matched here, because SQLite insists on the full
    // number.
    sql_->Run("INSERT INTO rooms VALUES ($1, $2, $3, $4, $5, $6, $7, 1, $8, 0, $9, $10, '')",
              {room.id, room.pool, room.lobby, room.node, room.address, room.c0, room.c1, until, room.origin,
               int64_t(room.isForNeighbours)});
}

// Finds a room and holds its seat in one statement, so two players cannot get the same one. It
// must be open, not expired, not held by another, and within both ranges. Rooms of another origin
// qualify only if neither side is for neighbours, that is, if the two flags add up to 0. A hold
// that nobody releases lapses at heldUntil. The result has only the fields named below; the others
// keep their defaults.
std::optional<Store::Room> Store::TakeSeat(const Room& own, const Filter& filter, int64_t now, int64_t heldUntil) {
    const auto row = First(
        "UPDATE rooms SET held_until = $8, held_for = $11 WHERE id = (SELECT id FROM rooms WHERE is_open = 1 AND "
        "pool = $1 AND lobby = $2 AND until > $3 AND held_until <= $3 AND c0 BETWEEN $4 AND $5 AND "
        "c1 BETWEEN $6 AND $7 AND (origin = $9 OR is_for_neighbours + $10 = 0) LIMIT 1" +
            std::string(sql_->Words().skipLocked) + ") RETURNING id, node, address",
        {own.pool, own.lobby, now, filter.c0.least, filter.c0.most, filter.c1.least, filter.c1.most, heldUntil,
         own.origin, int64_t(own.isForNeighbours), own.device});
    if (!row) return std::nullopt;
    return Room{row->at(0), own.pool, own.lobby, row->at(1), row->at(2)};
}

void Store::ReleaseSeat(std::string_view id) {
    // held_for stays, but means nothing while held_until is 0.
    sql_->Run("UPDATE rooms SET held_until = 0 WHERE id = $1", {id});
}

void Store::SetRoomOpen(std::string_view id, bool isOpen) {
    // Opening and closing both end a hold, since either settles what it was waiting for.
    sql_->Run("UPDATE rooms SET is_open = $2, held_until = 0 WHERE id = $1", {id, int64_t(isOpen)});
}

// Tells for whom a seat was held, so that the caller can deal with them. The hold may have lapsed
// by then: its end is returned, not compared with the time. No room or no hold gives an empty
// Hold.
Store::Hold Store::DeleteRoom(std::string_view id) {
    const auto row = First("DELETE FROM rooms WHERE id = $1 RETURNING held_for, held_until", {id});
    const int64_t until = row ? std::stoll(row->at(1)) : 0;
    return until > 0 ? Hold{row->at(0), until} : Hold{};
}

// A node has to repeat this before `until` passes. Otherwise TakeSeat and CountRooms pass over its
// rooms, and ForgetExpired deletes them an hour later.
void Store::RenewRooms(std::string_view node, int64_t until) {
    sql_->Run("UPDATE rooms SET until = $2 WHERE node = $1", {node, until});
}

// Stops at 1000, so that the cost stays bounded in a large pool; 1000 means that many or more.
// Rooms for neighbours are not counted.
int64_t Store::CountRooms(std::string_view pool, int64_t now) {
    return std::stoll(
        *Cell("SELECT count(*) FROM (SELECT 1 FROM rooms WHERE pool = $1 AND until > $2 AND is_for_neighbours = 0 "
              "LIMIT 1000) AS some_rooms",
              {pool, now}));
}

// Throws unless the database can really write. Deleting and inserting changes a row at every call,
// where a mere SELECT could succeed on a full disk. Each node has its own row, so they do not wait
// for each other.
void Store::Probe(std::string_view node) {
    const std::string name = "probe: " + std::string(node);
    sql_->RunScript(std::string(sql_->Words().needsRoom));
    sql_->Run("DELETE FROM allowances WHERE name = $1", {name});
    sql_->Run("INSERT INTO allowances VALUES ($1, 0, 0)", {name});
}

void Store::ForgetExpired(int64_t now, int64_t keptSeconds, int64_t keptEvents) {
    constexpr int64_t GRACE = 3600;  // a node that was only cut off renews its rooms
    // Keeps nodes from deleting the same rows at once. It is held until the transaction ends, so
    // this belongs inside InTransaction.
    Lock("expiry");
    sql_->Run("DELETE FROM rooms WHERE until < $1", {now - GRACE});
    // The same hour also covers nodes whose clocks differ.
    sql_->Run("DELETE FROM allowances WHERE until < $1", {now - GRACE});
    sql_->Run("DELETE FROM events WHERE at < $1", {now - keptSeconds});
    // A second limit besides age: with 5000 as the highest id and 1000 kept, those up to 4000 go.
    // In an empty table max(id) is NULL and nothing is deleted.
    sql_->Run("DELETE FROM events WHERE id <= (SELECT max(id) FROM events) - $1", {keptEvents});
    // The range covers what begins with "USER_REPORT/", as in NewestFiles. Other files do not
    // expire.
    sql_->Run("DELETE FROM files WHERE path > 'USER_REPORT/' AND path < 'USER_REPORT0' AND written < $1",
              {now - keptSeconds});
}

}  // namespace server

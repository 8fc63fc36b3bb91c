// All that the server keeps, on either database. Every operation is part of the transaction of InTransaction.
// Times are seconds since 1970.
#pragma once

#include <limits>
#include <optional>

#include "server/store/Sql.h"

namespace server {

class Store {
public:
    explicit Store(std::unique_ptr<Sql> sql);  // makes the tables that are missing

    void InTransaction(const std::function<void()>& work);  // all or nothing
    void Lock(std::string_view name) { sql_->Lock(name); }
    int64_t Now(int64_t own) { return sql_->Now(own); }  // by the clock that all who share the store go by

    using Pairs = std::vector<std::pair<std::string, std::string>>;

    // Accounts. Secrets, sessions, tokens and passwords are hashes.
    struct Device {
        std::string id, secret, user;
    };
    std::optional<Device> FindDevice(std::string_view id);
    std::optional<Device> DeviceOfSession(std::string_view session, int64_t now);
    void AddDevice(std::string_view id, std::string_view secret);  // not over one that is there
    void SetSession(std::string_view device, std::string_view session, int64_t until, std::string_view user);
    void SetSocialToken(std::string_view device, std::string_view token, int64_t until, std::string_view name);
    std::optional<std::string> NameOfSocialToken(std::string_view device, std::string_view token, int64_t now);

    // How a device has treated those whom it has met, see Pledges.h.
    struct Trust {
        int64_t goodNames = 0;
        std::string pledge, room;  // what he has pledged, and where
    };
    Trust TrustIn(std::string_view device);
    void SetTrust(std::string_view device, const Trust& trust);

    struct User {
        std::string id, name;
        bool isAnonymous = false;
    };
    std::optional<User> FindUser(std::string_view id);
    void PutUser(const User& user);

    struct Identity {
        std::string name, password, user;  // the name begins with its kind: "email:a@b.c"
    };
    std::optional<Identity> FindIdentity(std::string_view name);
    std::vector<Identity> IdentitiesLike(std::string_view part, int64_t count);
    void PutIdentity(const Identity& identity);
    bool HasOtherIdentity(std::string_view user, std::string_view identity);
    // Devices on which its password was right before.
    bool IsKnownDevice(std::string_view identity, std::string_view device);
    void AddKnownDevice(std::string_view identity, std::string_view device);

    // Adds to what was used since the first use, and says the sum. After `seconds` it counts from nothing again. What
    // is given back later than that is no credit.
    int64_t Use(std::string_view allowance, int64_t amount, int64_t seconds, int64_t now);
    std::vector<std::string> DevicesOf(std::string_view user);  // on which he has played

    void ForgetMeetings();  // the allowances for them, of all addresses

    // The JSON database. Changes are announced.
    std::optional<std::string> Record(std::string_view path);
    int64_t RecordBytes(std::string_view path);  // 0: there is none
    void PutRecord(std::string_view path, std::string_view json, std::optional<int64_t> score = {});
    void DeleteRecord(std::string_view path);
    enum class End { Lowest, Highest };
    // Paths and JSON, ascending. Of equal scores those with the smallest paths are taken, from either end.
    Pairs RecordsByScore(int64_t atLeast, End end, int64_t count);
    Pairs BestPlayers(std::string_view part, int64_t count);  // whose names hold it, as JSON writes it; descending
    std::vector<std::string> TakeChangedPaths() { return sql_->TakeAnnouncements(); }

    // Files. A folder ends with "/".
    struct FileFacts {
        std::string path;
        int64_t size, written;
    };
    std::optional<std::string> File(std::string_view path);
    void PutFile(std::string_view path, std::string_view bytes, int64_t now);
    std::vector<FileFacts> NewestFiles(std::string_view folder, int64_t count);

    Pairs Settings();
    void PutSetting(std::string_view key, std::string_view value);
    void DeleteSetting(std::string_view key);

    struct Event {
        int64_t at;
        std::string device, name, parameter, value;
    };
    void AddEvent(const Event& event);
    std::vector<Event> NewestEvents(std::string_view name, int64_t count);  // no name: all

    // Rooms meet within one pool. A node renews its own; those of a dead node expire.
    struct Room {
        std::string id, pool, lobby, node, address;
        int64_t c0 = 0, c1 = 0;
        std::string origin = "";
        bool isForNeighbours = false;  // of one origin
        std::string device = "";       // of who looks for one
    };
    struct Range {
        int64_t least = std::numeric_limits<int64_t>::min(), most = std::numeric_limits<int64_t>::max();
    };
    struct Filter {
        Range c0, c1;
    };
    void AddRoom(const Room& room, int64_t until);
    // Nobody else finds it until then: by that time its node has seen the seeker, and says itself whether it is open.
    std::optional<Room> TakeSeat(const Room& own, const Filter& filter, int64_t now, int64_t heldUntil);
    void ReleaseSeat(std::string_view id);
    void SetRoomOpen(std::string_view id, bool isOpen);
    struct Hold {
        std::string device;  // whom the room waits for; empty: for none, or it has arrived
        int64_t until = 0;
    };
    Hold DeleteRoom(std::string_view id);  // says who has not arrived
    void RenewRooms(std::string_view node, int64_t until);
    int64_t CountRooms(std::string_view pool, int64_t now);  // to 1000

    // Rooms and allowances; old events and reports, and all events but the newest.
    void ForgetExpired(int64_t now, int64_t keptSeconds, int64_t keptEvents);
    void Probe(std::string_view node);  // writes a row of this node; throws if the store takes nothing

private:
    std::optional<Sql::Row> First(std::string_view statement, std::initializer_list<Sql::Value> values);
    std::optional<std::string> Cell(std::string_view statement, std::initializer_list<Sql::Value> values);
    std::unique_ptr<Sql> sql_;
};

}  // namespace server

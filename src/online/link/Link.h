// The game's client of our server: accounts, the JSON database, files, remote settings, functions and analytics.
//
// Main thread only. Every request ends exactly once (done, failed or timed out), at the beginning of a later frame,
// and the answers come in the order of the requests. Any callback may be empty; none is called once the link is gone.
// The link connects and reconnects by itself. A request waits for an attempt that is under way; between two attempts it
// fails with Error::Unreachable. What the server says is checked for its form, not its sense: JSON may be anything.
#pragma once

#include <cstdint>
#include <filesystem>
#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "engine/core/Event.h"
#include "online/link/Route.h"

namespace online {

struct User {
    std::string id, name;
    bool isAnonymous = false;
    bool operator==(const User& other) const { return id == other.id; }
};

struct Credential {
    enum class Kind {
        Anonymous,  // a new user, or the anonymous one who is signed in
        Device,     // this device's own identity
        Social,     // `secret` is a token from LogInSocial
        Email,      // `name` is the address, `secret` the password
        NewEmail,   // the same, for an account that is made now
    };
    Kind kind = Kind::Anonymous;
    std::string name = {}, secret = {};
};
constexpr size_t SHORTEST_NAME = 3, LONGEST_NAME = 64, SHORTEST_PASSWORD = 8, LONGEST_PASSWORD = 256;  // bytes

struct SocialLogin {
    std::string token, name;
};

// Children of a group: the one with a key, or those of "LEADERBOARDS" in the order of their "Score".
struct Query {
    std::string group;
    std::string equalToKey = {};
    std::string orderByChild = {};
    std::optional<int64_t> startAt = {};
    int first = 0, last = 0;  // one of them, at most 1000
};
struct Child {
    std::string key, json;
};

using Json = std::optional<std::string>;  // nothing: the place is empty
using Form = std::vector<std::pair<std::string, std::string>>;

class Link {
public:
    static inline Link* Current = nullptr;  // the game's own one, from the service ServerConnection; null without it
    bool readsOurClock = false;             // its server runs inside the game

    // `deviceId`: 8 to 64 letters, digits, "-" and "_". The device's secret is drawn once and kept in `folder`.
    Link(std::shared_ptr<Route> route, std::string deviceId, const std::filesystem::path& folder);
    ~Link();
    void Update();  // once a frame: time-outs and reconnecting, by World::RealTime

    enum class Reach { Unknown, Reachable, Unreachable };  // Unknown: the first attempt is under way, for 4 s at most
    Reach Reachability() const;
    bool IsReachable() const { return Reachability() == Reach::Reachable; }
    bool MayBeReachable() const { return Reachability() != Reach::Unreachable; }
    const std::string& WhyUnreachable() const;  // one line
    Event<> ReachabilityChanged;

    // The device's secret was lost or damaged: under this id, the server will never answer again.
    Event<> SecretRefused;
    void BecomeDevice(std::string newId);

    // The server remembers who is signed in on this device: he is known from the moment that it is first reachable.
    const std::optional<User>& CurrentUser() const;
    Event<> UserChanged;    // to another one or to nobody; before the answer of the request that did it
    Event<> UserForgotten;  // by the server: nobody has signed out here
    void SignIn(const Credential& credential, Answer<User> done);
    void LinkCredential(const Credential& credential, Answer<User> done);  // to the current user
    void RefreshSession(Done done);
    void SignOut();  // at once, also without the server
    // The accounts that stand for a social network. The token is good for a day, on this device.
    void LogInSocial(const std::string& name, const std::string& password, bool isNew, Answer<SocialLogin> done);

    // A path is "GROUP/key"; the key is the user's id or, for the operator's notices, the device's as well.
    void Write(const std::string& path, const std::string& json, Done done);  // done: it is on the server's disk
    // Only if `seen` still lies there (empty: nothing does), else Error::Changed.
    void Replace(const std::string& path, const std::string& seen, const std::string& json, Done done);
    void Read(const std::string& path, Answer<Json> done);
    void Find(const Query& query, Answer<std::vector<Child>> done);  // ascending; equal scores by key
    // The present value, then each change, also those missed while the line was broken. A refusal is told as well; the
    // listener stays and is tried again when the user changes.
    using ListenerId = uint32_t;
    ListenerId Listen(const std::string& path, Answer<Json> heard);
    void StopListening(ListenerId listener);

    // "USERS/<user id>/<name>", "USER_REPORT/<name>" (upload only), "DESIGNS/<version>/<name>" (download only).
    void Upload(const std::string& path, std::string bytes, Answer<std::string> address);
    void Download(const std::string& path, size_t mostBytes, Answer<std::string> bytes);  // NotFound, TooLarge

    void FetchSettings(Answer<std::map<std::string, std::string>> done);

    // Sent in batches, and kept for a while when the server is away.
    void LogEvent(const std::string& name, const std::string& parameter, const std::string& value);
    void SetUserProperty(const std::string& name, const std::string& value);

    // A `url` that begins with "/" goes to our server, with the session as the header "auth": "/getservertimeweb",
    // "/country", "/health", "/deleteBan?uid=", "/deleteGift?uid=", "/deleteResetTrophy?uid=",
    // "/removeLeaderboard?uid=". Any other goes out without the session, by https unless it stays on this machine.
    void Get(const std::string& url, HttpDone done, float seconds = 10);
    void Post(const std::string& url, const Form& form, HttpDone done, float seconds = 10);

private:
    friend class RoomClient;
    const struct Access& GetAccess() const;
    class Inside;
    std::shared_ptr<Inside> inside_;
};

std::string UrlEncoded(std::string_view text);  // a blank becomes "%20"

}  // namespace online

/*
 * Keeps JSON records under rights: GROUPS says for each group who reads it, who writes it and how
 * large a record may be, and RequireRight applies that to the path a caller names. Write checks a
 * record step by step and hands it to Put, which also gives the store the score of a leaderboard
 * record; Read and Find fill the reply. A refusal leaves these functions as an exception, except
 * in MayRead, which turns it into a Status. Records of the leaderboard are rebuilt before they are
 * kept, the others are kept as sent.
 */
#include "server/Database.h"

#include <nlohmann/json.hpp>

#include "server/Secrets.h"

namespace server::database {
namespace {

using Json = nlohmann::json;
using limits::KB;

// Is turns each of these into a question to the Caller. Operator is answered with no for every
// caller, so what is marked with it cannot be done through Read, Write or Find.
enum class Who { Everybody, Owner, Concerned, Operator };
struct Group {
    std::string_view name;
    Who reads, writes;
    // Compared with the size of the JSON as it was sent. It is 0 where no caller may write.
    size_t mostBytes;
};
// clang-format off
constexpr Group GROUPS[] = {
    {"USER_DATA",             Who::Owner,     Who::Owner,    512 * KB},
    {"USERS",                 Who::Owner,     Who::Owner,    4 * KB},
    {"LEADERBOARDS",          Who::Everybody, Who::Owner,    512},
    {"LEADERBOARDS_ANTIHACK", Who::Operator,  Who::Owner,    512},
    {"BANNED_USER",           Who::Concerned, Who::Operator, 0},
    {"FORCE_SET_TROPHY",      Who::Concerned, Who::Operator, 0},
    {"GIFT_USER",             Who::Concerned, Who::Operator, 0},
};
// clang-format on

bool Is(Who who, const Caller& caller, std::string_view key) {
    switch (who) {
        case Who::Everybody: return true;
        case Who::Owner: return caller.IsUser(key);
        case Who::Concerned: return caller.IsConcernedBy(key);
        case Who::Operator: break;  // he has the store itself
    }
    return false;
}

// `right` is a pointer to a member, so that one function serves both `reads` and `writes`. An
// unknown group or a bad key is Malformed before any right is looked at.
const Group& RequireRight(Who Group::*right, const Caller& caller, std::string_view path) {
    const auto [name, key] = Split(path, '/');
    const auto group = std::ranges::find(GROUPS, name, &Group::name);
    Require(group != std::end(GROUPS) && IsKey(key), Error::Malformed, "there is no such place");
    Require(Is(group->*right, caller, key), Error::Denied, "this place is not yours");
    return *group;
}

// Reads JSON without building anything, and gives up where it is too deep.
class DepthCheck {
public:
    // The object around everything has depth 1: in {"a":[{}]} the array has 2 and the inner object
    // 3. Returning false stops the parser at once.
    bool start_object(size_t) { return ++depth_ <= limits::JSON_DEPTH; }
    // An array counts as a level like an object, but may not be the outermost value; the plain
    // values below ask the same of depth_.
    bool start_array(size_t size) { return depth_ > 0 && start_object(size); }
    bool end_object() { return --depth_, true; }
    bool end_array() { return end_object(); }
    bool key(std::string&) { return true; }
    bool null() { return depth_ > 0; }
    bool boolean(bool) { return null(); }
    bool number_integer(int64_t) { return null(); }
    bool number_unsigned(uint64_t) { return null(); }
    bool number_float(double, const std::string&) { return null(); }
    bool string(std::string&) { return null(); }
    bool binary(Json::binary_t&) { return false; }
    bool parse_error(size_t, const std::string&, const Json::exception&) { return false; }

private:
    size_t depth_ = 0;
};

// Broken JSON gives false here and throws nothing, because DepthCheck answers a parse error with
// false.
bool IsShallowObject(std::string_view json) {
    DepthCheck check;
    // The parser takes a zero byte for the end.
    return json.find('\0') == std::string_view::npos && Json::sax_parse(json, &check);
}

bool IsWithin(const Json& number, int64_t most) {
    return number.is_number_unsigned() && number.get<uint64_t>() <= uint64_t(most);
}

// Everybody is shown this record. It is written anew, so that nothing else can hide in its text.
std::string SoundScore(std::string_view json, std::string_view user) {
    // Must be an object already, which Write has checked: on other values the [] below would
    // throw. A missing name becomes null there and then fails the checks. Of two fields with the
    // same name the parser keeps the last, so the value checked is the value written.
    Json record = Json::parse(json, nullptr, false);
    const Json name = record["PlayerName"], score = record["Score"], purchases = record.value("CountIAP", Json(0u));
    Require(record["UserID"] == std::string(user) && name.is_string() && IsWithin(purchases, INT32_MAX) &&
                IsName(name.get<std::string>(), limits::PLAYER_NAME_BYTES),
            Error::Malformed, "this is no record of the leaderboard");
    Require(IsWithin(score, limits::HIGHEST_SCORE), Error::Malformed, "the game has no such score");
    // Gives, for example, {"UserID":"u1","PlayerName":"Ann","Score":7,"CountIAP":0}, where the 0
    // also stands for a missing CountIAP. The name goes through dump() so that quotes in it are
    // escaped.
    return R"({"UserID":")" + std::string(user) + R"(","PlayerName":)" + name.dump() + R"(,"Score":)" + score.dump() +
           R"(,"CountIAP":)" + purchases.dump() + "}";
}

// Asks for no right of its own: only the leaderboard passes the first line, and GROUPS lets
// everybody read that. If its `reads` changes, this must change too.
Store::Pairs ByScore(Store& store, const wire::Query& query) {
    Require(query.group() + "/" == LEADERBOARDS, Error::Denied, "this group is not listed");
    // Exactly one of the two must be above zero: first 0 and last 50 asks for 50 from the highest
    // end, while 10 and 50 together are refused, as are 0 and 0.
    Require(query.order_by_child() == "Score" && (query.first() > 0) != (query.last() > 0), Error::Malformed,
            "the leaderboard is ordered by Score, and read from one end");
    const int count = std::max(query.first(), query.last());
    Require(size_t(count) <= limits::CHILDREN, Error::TooLarge, "these are too many children");
    Store::Pairs children = store.RecordsByScore(query.has_start_at() ? query.start_at() : INT64_MIN,
                                                 query.first() > 0 ? Store::End::Lowest : Store::End::Highest, count);
    // The store gives whole paths; the caller gets bare keys, as in the other branch of Find.
    for (auto& [path, json] : children) path.erase(0, LEADERBOARDS.size());
    return children;
}

}  // namespace

// The cheap checks come first: the size is known to be within bounds before the text is parsed.
void Write(Store& store, Call& call) {
    const wire::Record& record = call.request.write();
    const std::string &path = record.path(), &json = record.json();
    const Group& group = RequireRight(&Group::writes, call.caller, path);
    Require(json.size() <= group.mostBytes, Error::TooLarge, "this record is too large");
    Require(IsShallowObject(json), Error::Malformed, "a record is a JSON object, and not a deep one");
    if (record.has_seen()) {
        // The lock is taken before the record is read, so that the comparison is made with what
        // lies there once the lock is held. A missing record is compared as an empty text.
        store.Lock(path);
        Require(Sha256(store.Record(path).value_or("")) == record.seen(), Error::Changed, "another record lies there");
    }
    // Only the difference counts: 300 bytes over a record of 200 are 100, and a smaller record
    // gives a negative number. This must come before Put, while the old size can still be asked.
    if (!call.caller.origin.empty())
        call.PayForKeeping(store, limits::KEPT_OF_ORIGIN, int64_t(json.size()) - store.RecordBytes(path));
    // The constant ends in a slash, so LEADERBOARDS_ANTIHACK does not match and is kept as sent.
    if (!path.starts_with(LEADERBOARDS)) return Put(store, path, json);
    // A ban may lie on either id, so both are looked up.
    for (const std::string& id : {call.caller.user, call.caller.device})
        Require(!IsBanned(store, id, call.now), Error::Denied, "who is banned has no place in the rankings");
    Put(store, path, SoundScore(json, call.caller.user));
}

// A ban ends at FreeTime itself: with 1000 there, 999 is still banned and 1000 is not. No record,
// or one without a whole number there, counts as no ban.
bool IsBanned(Store& store, std::string_view id, int64_t now) {
    const std::string ban = store.Record(std::string(BANS) + std::string(id)).value_or("");
    return NumberIn(ban, "FreeTime").value_or(0) > now;
}

void Read(Store& store, Call& call) {
    RequireRight(&Group::reads, call.caller, call.request.read());
    ReadInto(call.reply, store, call.request.read());
}

void Find(Store& store, Call& call) {
    const wire::Query& query = call.request.find();
    if (query.equal_to_key().empty()) return call.AnswerWith(ByScore(store, query));
    const std::string path = query.group() + "/" + query.equal_to_key();
    RequireRight(&Group::reads, call.caller, path);
    // When nothing lies there, the reply is left as it was and no error is raised.
    if (const auto json = store.Record(path)) call.AnswerWith({{query.equal_to_key(), *json}});
}

// Gives 0 for an unknown group too, and looks neither at the key nor at any right.
size_t MostBytesAt(std::string_view path) {
    const auto group = std::ranges::find(GROUPS, Split(path, '/').first, &Group::name);
    return group == std::end(GROUPS) ? 0 : group->mostBytes;
}

// Asks about the right only; whether a record lies there is not looked up.
Status MayRead(const Caller& caller, std::string_view path) {
    try {
        RequireRight(&Group::reads, caller, path);
        return {};
    } catch (const Refusal& refusal) {
        return refusal;
    }
}

// Checks no right: Read does that before it calls this. A missing record leaves the value unset.
void ReadInto(wire::Reply& reply, Store& store, std::string_view path) {
    if (auto json = store.Record(path)) reply.set_value(*std::move(json));
}

// Text that is no JSON is no error: the parser is told not to throw, and find then comes to the
// end as for a missing name. 1.5 and "5" give nothing.
std::optional<int64_t> NumberIn(std::string_view json, const char* name) {
    const Json record = Json::parse(json, nullptr, false);
    const auto number = record.find(name);
    if (number == record.end() || !number->is_number_integer()) return std::nullopt;
    return number->get<int64_t>();
}

std::optional<std::string> TextIn(std::string_view json, const char* name) {
    const Json record = Json::parse(json, nullptr, false);
    const auto text = record.find(name);
    if (text == record.end() || !text->is_string()) return std::nullopt;
    return text->get<std::string>();
}

// Only a leaderboard record carries a score to the store, 0 if it has none; the others pass an
// empty optional.
void Put(Store& store, std::string_view path, std::string_view json) {
    store.PutRecord(path, json,
                    path.starts_with(LEADERBOARDS) ? NumberIn(json, "Score").value_or(0) : std::optional<int64_t>());
}

}  // namespace server::database

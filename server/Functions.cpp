/*
 * Answers plain HTTP calls and tells whether the store is well. The time and the country are
 * answered at once; a clean-up goes to the workers, where Clean deletes one record that concerns
 * the holder of the session. Health lets all who ask meanwhile share one look at the store, and
 * relies on Tick for its clock and for giving up. Outcomes from the store become HTTP replies
 * through ReplyOf.
 */
#include "server/Functions.h"

#include <utility>

#include "server/Accounts.h"
#include "server/Database.h"
#include "server/Workers.h"

namespace server {
namespace {

struct CleanUp {
    std::string_view path, group;
};
// A path that is not listed here is answered with 404. Each group ends in a slash, so Clean only
// has to append the id.
constexpr CleanUp CLEAN_UPS[] = {
    {"/deleteBan", database::BANS},
    {"/deleteGift", database::GIFTS},
    {"/deleteResetTrophy", database::TROPHIES},
    {"/removeLeaderboard", database::LEADERBOARDS},
};

// An id needs no decoding: all its letters stand for themselves.
std::string FieldOf(std::string_view query, std::string_view name) {
    // For "uid=7&gift=a" and the name "gift", the first round skips uid and the second returns
    // "a". If a name comes twice, the first counts; a missing field looks the same as an empty
    // one.
    while (!query.empty()) {
        const auto [field, rest] = Split(query, '&');
        if (const auto [key, value] = Split(field, '='); key == name) return std::string(value);
        query = rest;
    }
    return {};
}

// The session says who calls. `uid` only chooses between his two ids.
void Clean(Store& store, std::string_view group, const std::string& session, const std::string& query, int64_t now) {
    const Caller caller = accounts::CallerOfSession(store, session, now);
    std::string uid = FieldOf(query, "uid");
    if (uid.empty()) uid = caller.user.empty() ? caller.device : caller.user;
    Require(caller.IsConcernedBy(uid), Error::Denied, "this id is not yours");
    const std::string path = std::string(group) + uid;
    // Locked before reading, so that the checks below and the deletion concern the same record.
    store.Lock(path);
    const std::string record = store.Record(path).value_or("");
    Require(group != database::BANS || !database::IsBanned(store, uid, now), Error::Denied, "this ban has not run out");
    // He may say which gift he has taken: a newer one stays.
    const std::string gift = FieldOf(query, "gift");
    // If he names gift "a" and "b" lies there, nothing is deleted, and the call still succeeds.
    if (gift.empty() || database::TextIn(record, "gift_uid") == gift) store.DeleteRecord(path);
}

// Only Denied becomes 403; all other failures become 503.
HttpReply ReplyOf(const Status& outcome) {
    if (outcome.Ok()) return {200, "ok"};
    return {outcome.error == Error::Denied ? 403 : 503, outcome.message};
}

}  // namespace

void CallFunction(Workers& workers, const HttpCall& call, HttpReplied replied) {
    const auto [path, query] = Split(call.target, '?');
    const auto reply = [replied](const Status& outcome) { replied(ReplyOf(outcome)); };

    if (path == "/getservertimeweb") return replied({200, std::to_string(call.now)});
    if (path == "/country")
        return replied({200, R"({"status":"success","countryCode":")" + std::string(call.country) + "\"}"});

    const auto cleanUp = std::ranges::find(CLEAN_UPS, path, &CleanUp::path);
    if (cleanUp == std::end(CLEAN_UPS)) return replied({404, "there is no such function"});
    if (call.auth.empty()) return replied({401, "the header \"auth\" must carry your session"});
    // Holds its own copies of the session and the query, since it may run after this function has
    // returned.
    const auto clean = [group = cleanUp->group, session = std::string(call.auth), query = std::string(query),
                        now = call.now](Store& store) { Clean(store, group, session, query, now); };
    const std::string& address = call.origin->name;
    workers.InStore({std::hash<std::string_view>()(call.auth),
                     address.empty() ? "functions" : address,
                     {call.origin, &call.origin->services}},
                    clean, reply);
}

void Health::Ask(HttpReplied replied) {
    if (seconds_ < wasWellUntil_) return replied({200, "ok"});
    // Only the first who waits sets the time, so later ones cannot put off the moment when Tick
    // gives up.
    if (asking_.empty()) askedAt_ = seconds_;
    asking_.push_back(std::move(replied));
    // One look at a time. This stays true even after Tick has sent the waiting ones away, so a
    // slow store is not asked again until it has answered.
    if (std::exchange(isLooking_, true)) return;
    const auto seen = [this](const Status& outcome) {
        isLooking_ = false;
        // A good outcome at 10.0 answers everybody until 11.0 without the store; after a bad one
        // the next to ask causes a new look.
        wasWellUntil_ = outcome.Ok() ? seconds_ + 1 : 0;
        Tell(ReplyOf(outcome));
    };
    workers_.InStore(
        {},
        [node = node_](Store& store) {
            // What is found does not matter, only that the store can be asked without failing.
            store.FindUser("");
            store.Probe(node);
        },
        seen);
}

void Health::Tick(double seconds) {
    constexpr double PATIENCE = 2;
    seconds_ = seconds;
    // Asked at 10, they still wait at 12 and get 503 at the first tick after that. The look itself
    // goes on, and its outcome goes to whoever waits by then.
    if (!asking_.empty() && seconds > askedAt_ + PATIENCE) Tell({503, "the store does not answer"});
}

void Health::Tell(const HttpReply& reply) {
    // The list is emptied before the first reply, so one that asks again joins a new list and not
    // the one being walked.
    for (const HttpReplied& replied : std::exchange(asking_, {})) replied(reply);
}

}  // namespace server

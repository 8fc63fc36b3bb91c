/*
 * Keeps one line to the server alive and sends requests through it in a single numbered queue.
 * Link's methods build a message and hand it to Ask with a function that reads the reply; answers
 * come in the order of the requests, so the next one belongs to the front of the queue. The
 * server's welcome turns Connecting into Connected. Lose fails what is queued and begins a pause,
 * after which Update connects again. One deadline serves all states, so Update must be called
 * regularly. Callbacks may destroy the Link, hence the inner object that can outlive it.
 */
#include "online/link/Link.h"

#include <algorithm>
#include <deque>
#include <fstream>

#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "online/link/Access.h"
#include "server/Checks.h"
#include "server/Limits.h"
#include "server/Secrets.h"

namespace fs = std::filesystem;
namespace limits = server::limits;

namespace online {
namespace {

using wire::ToServer;
using Replied = std::function<void(const Status&, const wire::Reply&)>;

constexpr double SECONDS_TO_CONNECT = 4, SECONDS_TO_ANSWER = 10, SECONDS_TO_DOWNLOAD = 30, QUIET_SECONDS = 15;
constexpr double FIRST_PAUSE = 0.5, LONGEST_PAUSE = 16, SLOWEST_BYTES_A_SECOND = 32'000;
// Requests that may be out without an answer, events kept while they can't be sent, and the
// largest list that is parsed.
constexpr size_t IN_FLIGHT = 32, EVENTS_KEPT = 500, LIST_BYTES = 600'000;

// One callback that fails does not keep the others from being called.
template <class Callback, class... Values>
void Tell(Callback callback, const Values&... values) {
    // The callback is a copy, so a listener that stops itself while it is being called does not
    // destroy the function that runs.
    try {
        if (callback) callback(values...);
    } catch (...) {
        LogFailure("answer of the server");
    }
}

Replied Plain(Done done) {
    return [done = std::move(done)](const Status& status, const wire::Reply&) { Tell(done, status); };
}

// `read` makes the value of a reply, or nothing when the reply has none.
template <class Value, class Read>
Replied Giving(Answer<Value> done, Read read) {
    // A failure goes on as it is, and a reply without a usable value becomes ServerFault, so the
    // caller gets either an error or a value.
    return [done = std::move(done), read](const Status& status, const wire::Reply& reply) {
        if (!status.Ok()) return Tell(done, Result<Value>{status});
        std::optional<Value> value = read(reply);
        Tell(done, value ? Result<Value>{{}, *std::move(value)}
                         : Result<Value>{{Error::ServerFault, "the server's answer makes no sense"}});
    };
}

Json ValueIn(const wire::Reply& reply) {
    return reply.has_value() ? Json(reply.value()) : std::nullopt;
}

std::optional<User> UserIn(const wire::Reply& reply) {
    const wire::Standing& standing = reply.standing();
    // A standing without a proper key means that nobody is signed in.
    if (!server::IsKey(standing.user())) return std::nullopt;
    return User{standing.user(), ShortLine(standing.name(), LONGEST_NAME), standing.is_anonymous()};
}

template <class List>
std::optional<List> ListIn(const wire::Reply& reply) {
    wire::Pairs pairs;
    // The size is checked before parsing, so an oversized list costs no work.
    if (reply.pairs().size() > LIST_BYTES || !pairs.ParseFromString(reply.pairs()) ||
        size_t(pairs.pairs_size()) > limits::CHILDREN)
        return std::nullopt;
    List list;
    // Insertion with a position works for a vector and a map alike, which lets both callers share
    // this.
    for (const wire::Pair& pair : pairs.pairs()) list.insert(list.end(), {pair.key(), pair.value()});
    return list;
}

void Fill(wire::Credential& sent, const Credential& credential) {
    // The kinds are cast by number, so the two enums must agree; a shift in this one stops the
    // build.
    static_assert(int(Credential::Kind::NewEmail) == wire::Credential::NEW_EMAIL);
    sent.set_kind(wire::Credential::Kind(credential.kind));
    sent.set_name(credential.name);
    sent.set_secret(credential.secret);
}

}  // namespace

class Link::Inside : public std::enable_shared_from_this<Inside> {
public:
    Inside(Link& link, Access given, fs::path folder)
        : access(std::move(given)), link_(&link), folder_(std::move(folder)) {}

    void Connect() {
        state_ = State::Connecting;
        // The game waits for the first attempt. A line that is too slow for that is given its time later.
        deadline_ = World::RealTime() + (reach == Reach::Unknown ? SECONDS_TO_CONNECT : SECONDS_TO_ANSWER);
        // The events hold a bare `this`, which is possible because the wire belongs to this
        // object, and Lose and End drop it.
        wire_ = access.route->Open("", {.opened = [this](const std::string& realm) { Greet(realm); },
                                        .received = [this](const std::string& bytes) { Received(bytes); },
                                        .closed =
                                            [this](const std::string& why) {
                                                Lose({Error::Unreachable, why});
                                            }});
    }

    // What was asked for last, a save perhaps, still goes out.
    void End() {
        // Events become requests first, then the whole queue goes out, past the limit of
        // IN_FLIGHT, since no answer will make room any more. Before the welcome nothing can be
        // sent.
        if (state_ == State::Connected) {
            SendEvents();
            for (; sent_ < requests_.size(); ++sent_) wire_->Send(std::move(requests_[sent_].bytes));
        }
        // From here on, posted actions and HTTP answers find no link and are dropped.
        link_ = nullptr;
        wire_.reset();
    }

    void Update() {
        // A callback may destroy the Link, which holds the other pointer to this object; without
        // this one the rest of the method would run on freed memory.
        const auto keep = shared_from_this();
        access.route->Update();
        const double now = World::RealTime();
        // Events wait for a line and go out at most about once a second, many in one message.
        if (state_ == State::Connected && !events_.empty() && now >= nextEvents_) SendEvents();
        if (now < deadline_) return;
        if (state_ == State::Pausing) return Connect();
        // A quiet line is tested with a ping. That ping is now the first request, so the deadline
        // becomes its own, and the next time it passes the line is lost.
        if (state_ == State::Connected && requests_.empty()) return Ask(Ping(), {});
        Lose({Error::TimedOut, "the server does not answer"});
    }

    void Ask(ToServer message, Replied replied) {
        // During a pause requests fail instead of piling up, and through Post, not within this
        // call. While connecting they are queued and go out after the welcome.
        if (state_ == State::Pausing)
            return Post([replied, why = whyUnreachable] {
                Tell(replied, Status{Error::Unreachable, why}, wire::Reply());
            });
        // The number is set after this measurement, and the 16 bytes leave room for it.
        if (message.ByteSizeLong() > limits::MESSAGE_BYTES - 16)  // a ping keeps its place among the answers
            return Ask(Ping(), [replied](const Status&, const wire::Reply& reply) {
                Tell(replied, Status{Error::TooLarge, "this is more than the server takes"}, reply);
            });
        message.set_number(++lastNumber_);
        std::string bytes = message.SerializeAsString();
        // A message of 320,000 bytes gets 10 + 320,000 / 32,000 = 20 seconds.
        const double seconds = message.has_download()
                                   ? SECONDS_TO_DOWNLOAD
                                   : SECONDS_TO_ANSWER + double(bytes.size()) / SLOWEST_BYTES_A_SECOND;
        requests_.push_back({lastNumber_, std::move(bytes), seconds, std::move(replied)});
        if (state_ != State::Connected) return;
        // Until now the deadline was that of the quiet. With more requests it belongs to the first
        // of them and must not be put off by new ones.
        if (requests_.size() == 1) WaitForNext();
        SendMore();
    }

    void SignOut() {
        // Written before the server is asked, so that a sign-out survives a broken line or the end
        // of the game: Greet finds the mark and repeats it. Without a realm no server has been met
        // yet, and there is no name for the mark.
        if (!realm_.empty()) std::ofstream{SignOutMark()};
        ForgetSignIn();
        // While this is above 0, TakeStanding leaves the user alone, so an answer to an earlier
        // request can't sign the player in again.
        ++signOuts_;
        // The user is gone at once, whether or not the server can be reached.
        if (std::exchange(user, std::nullopt)) Post([this] { link_->UserChanged(); });
        ToServer message;
        message.mutable_sign_out();
        Ask(message, [this](const Status& status, const wire::Reply&) {
            --signOuts_;
            if (status.Ok())
                ForgetSignOut();
            else if (state_ == State::Connected)
                Lose(status);  // the next greeting says it again
        });
    }

    ListenerId Listen(const std::string& path, Answer<Json> heard) {
        listeners_[++lastListener_] = {path, std::move(heard)};
        Subscribe(lastListener_);
        return lastListener_;
    }

    void StopListening(ListenerId id) {
        // Erased before the server is told, so a change that is already on its way finds no
        // listener in Hear. An unknown id sends nothing.
        if (listeners_.erase(id) == 0) return;
        ToServer message;
        message.set_stop_listening(id);
        Ask(message, {});
    }

    void AddEvent(std::string_view name, std::string_view parameter, std::string_view value) {
        // With 500 waiting, the oldest makes room for the new one.
        if (events_.size() >= EVENTS_KEPT) events_.pop_front();
        wire::Events::Event& event = events_.emplace_back();
        event.set_name(ShortLine(name));
        event.set_parameter(ShortLine(parameter));
        event.set_value(ShortLine(value));
    }

    // A call of our own server waits for the requests before it, and with them for the session.
    void Fetch(HttpRequest request, HttpDone done) {
        const bool isOurs = request.url.starts_with('/');
        if (!isOurs || (state_ == State::Connected && requests_.empty())) return FetchNow(request, done);
        Ask(Ping(), [this, request, done](const Status& status, const wire::Reply&) {
            status.Ok() ? FetchNow(request, done) : Tell(done, HttpAnswer{status});
        });
    }

    void BecomeDevice(std::string newId) {
        access.BecomeDevice(std::move(newId), folder_);
        // Ends the pause, so the next Update greets the server with the new identity.
        if (state_ == State::Pausing) deadline_ = 0;
    }

    Access access;
    Reach reach = Reach::Unknown;
    std::string whyUnreachable;
    std::optional<User> user;

private:
    enum class State { Connecting, Connected, Pausing };
    struct Request {
        uint32_t number;
        std::string bytes;  // until it is sent
        // Counted from when the request becomes the first in the queue, not from when it was
        // asked.
        double seconds;
        Replied replied;
    };
    struct Listener {
        std::string path;
        Answer<Json> heard;
        // Empty until something has been heard; a present but null value means that the server has
        // said there is nothing at the path.
        std::optional<Json> last = {};
        // Keeps RenewListeners from asking a second time while the first request is still queued
        // or unanswered.
        bool isAsking = false;
    };

    static ToServer Ping() {
        ToServer message;
        message.mutable_ping();
        return message;
    }

    void Post(std::function<void()> action) {
        World::Post([weak = weak_from_this(), action = std::move(action)] {
            if (const auto self = weak.lock(); self && self->link_) action();
        });
    }

    fs::path MarkOfServer(const std::string& name) const {
        // The realm is part of the name, so a mark made for one server is not taken for another's.
        return folder_ / (name + server::HashOfToken(realm_).substr(0, 12));
    }
    // Lies on the disk until the server has heard of the sign-out.
    fs::path SignOutMark() const { return MarkOfServer("signed-out-"); }
    void ForgetSignOut() const {
        std::error_code none;
        // With two sign-outs under way, the first answer leaves the mark and the second removes
        // it.
        if (signOuts_ == 0) fs::remove(SignOutMark(), none);
    }

    // Lies there while somebody with an account is signed in. Says whether it did.
    bool ForgetSignIn() const {
        std::error_code none;
        return fs::remove(MarkOfServer("signed-in-"), none);
    }

    void Greet(const std::string& realm) {
        realm_ = realm;
        // Goes straight to the wire without a number. Requests have to wait for the welcome, which
        // Received recognises by its standing.
        ToServer greeting = access.Greeting(realm);
        std::error_code none;
        greeting.mutable_hello()->set_signs_out(fs::exists(SignOutMark(), none));
        wire_->Send(greeting.SerializeAsString());
    }

    void Received(const std::string& bytes) {
        const auto keep = shared_from_this();
        wire::ToGame message;
        if (!message.ParseFromString(bytes)) return Lose({Error::Unreachable, "this is no server of our game"});
        if (message.has_farewell()) {
            const Status why = StatusOf(message.farewell());
            // The handler may call BecomeDevice; since Lose has begun a pause, that leads to a new
            // attempt without waiting it out.
            if (why.error == Error::WrongPassword) Post([this] { link_->SecretRefused(); });
            return Lose({Error::Unreachable, why.message});
        }
        if (state_ == State::Connecting && message.reply().has_standing()) return Welcomed(message.reply());
        if (state_ == State::Connected && message.has_change()) {
            const wire::Change& change = message.change();
            return Hear(change.listener(), change.has_json() ? Json(change.json()) : std::nullopt);
        }
        // Since sent_ is never more than the queue holds, the test for 0 also guards front() on an
        // empty queue. It catches whatever else arrives before the welcome.
        if (sent_ == 0 || message.reply().number() != requests_.front().number)
            return Lose({Error::Unreachable, "the server answers what was not asked"});
        Answered(message.reply());
    }

    void Welcomed(const wire::Reply& reply) {
        state_ = State::Connected;
        pause_ = FIRST_PAUSE;
        reach = Reach::Reachable;
        whyUnreachable.clear();
        // The greeting has carried the sign-out, so its mark has done its work, unless a newer one
        // is still unanswered.
        ForgetSignOut();
        const bool isAnotherUser = TakeStanding(reply);
        // The queue that grew while connecting goes out first, then the listeners that are not in
        // it already.
        WaitForNext();
        SendMore();
        RenewListeners();
        link_->ReachabilityChanged();
        // A handler of the event before may have destroyed the Link.
        if (link_ && isAnotherUser) link_->UserChanged();
    }

    void Answered(const wire::Reply& reply) {
        const Replied replied = std::move(requests_.front().replied);
        // Taken off before anybody is called, because the callback may ask again and change the
        // queue.
        requests_.pop_front();
        --sent_;
        WaitForNext();
        SendMore();
        // The new user is in place and announced before the callback runs, so whoever asked for a
        // sign-in finds it done.
        if (reply.has_standing() && TakeStanding(reply)) {
            RenewListeners();
            link_->UserChanged();
        }
        if (link_) Tell(replied, reply.has_failure() ? StatusOf(reply.failure()) : Status{}, reply);
    }

    // Says whether the user is another one.
    bool TakeStanding(const wire::Reply& reply) {
        // Kept even during a sign-out, since it belongs to the line's present session; a malformed
        // one counts as none.
        session_ = server::IsKey(reply.standing().session()) ? reply.standing().session() : "";
        if (signOuts_ > 0) return false;
        const std::optional<User> before = std::exchange(user, UserIn(reply));
        // The mark outlives the game. If it was there and the server now names no user, the
        // account was lost without a sign-out, as SignOut removes the mark itself.
        if (user && !user->isAnonymous)
            std::ofstream{MarkOfServer("signed-in-")};
        else if (ForgetSignIn() && !user)
            Post([this] { link_->UserForgotten(); });
        return before != user;
    }

    void WaitForNext() {
        deadline_ = World::RealTime() + (requests_.empty() ? QUIET_SECONDS : requests_.front().seconds);
    }

    void SendMore() {
        // Of 40 requests 32 go out, and the 33rd follows when the first is answered.
        for (; sent_ < std::min(requests_.size(), IN_FLIGHT); ++sent_) wire_->Send(std::move(requests_[sent_].bytes));
    }

    // Answers come in order, so one that is overdue ends all: the line is made anew.
    void Lose(const Status& why) {
        wire_.reset();
        sent_ = 0;
        state_ = State::Pausing;
        // Lies between 1 and 1.2475 and is fixed for a device, so the first pause lasts 0.5 to
        // about 0.62 seconds.
        const double spread = 1 + double(std::hash<std::string>()(access.deviceId) % 100) / 400;  // not all at once
        deadline_ = World::RealTime() + pause_ * spread;
        // The pauses grow as 0.5, 1, 2, 4, 8 and 16 seconds, until a welcome sets them back.
        pause_ = std::min(2 * pause_, LONGEST_PAUSE);
        whyUnreachable = why.message;
        // Told only when the state changes, not after each failed attempt.
        if (std::exchange(reach, Reach::Unreachable) != Reach::Unreachable)
            Post([this] { link_->ReachabilityChanged(); });
        // Nothing is sent again by itself: the bytes of sent requests are gone, and the server may
        // have carried them out. Those who asked decide.
        for (Request& request : std::exchange(requests_, {}))
            Post([why, replied = std::move(request.replied)] { Tell(replied, why, wire::Reply()); });
    }

    void Subscribe(ListenerId id) {
        Listener& listener = listeners_.at(id);
        listener.isAsking = true;
        ToServer message;
        message.mutable_listen()->set_listener(id);
        message.mutable_listen()->set_path(listener.path);
        Ask(message, [this, id](const Status& status, const wire::Reply& reply) {
            // Looked up again by its id, because the listener may have been stopped while the
            // request was out.
            const auto found = listeners_.find(id);
            if (found == listeners_.end()) return;
            Listener& listener = found->second;
            listener.isAsking = false;
            if (status.Ok()) return Hear(id, ValueIn(reply));
            if (status.error == Error::Unreachable || status.error == Error::TimedOut) return;  // it is renewed
            // Forgets the last value, so that the same value is told again once the error is over.
            listener.last.reset();
            // The new line renews the listener, which would otherwise stay without a subscription.
            if (status.error == Error::ServerFault && state_ == State::Connected) Lose(status);
            Tell(listener.heard, Result<Json>{status});
        });
    }

    void RenewListeners() {
        for (const auto& [id, listener] : listeners_)
            if (!listener.isAsking) Subscribe(id);
    }

    void Hear(ListenerId id, const Json& value) {
        const auto found = listeners_.find(id);
        // A renewed listener is sent its value anew; if that is what it heard last, it isn't
        // called again.
        if (found == listeners_.end() || (found->second.last && *found->second.last == value)) return;
        found->second.last.emplace(value);
        Tell(found->second.heard, Result<Json>{{}, value});
    }

    void SendEvents() {
        nextEvents_ = World::RealTime() + 1;
        while (!events_.empty()) {
            wire::Events batch;
            // A full store of events is split, so that no batch exceeds what the server takes at
            // once.
            for (; !events_.empty() && size_t(batch.events_size()) < limits::EVENTS_AT_ONCE; events_.pop_front())
                *batch.add_events() = std::move(events_.front());
            ToServer message;
            message.set_events(batch.SerializeAsString());
            Ask(std::move(message), {});
        }
    }

    void FetchNow(HttpRequest request, const HttpDone& done) {
        // The session goes along to our own server alone, not to addresses elsewhere.
        if (request.url.starts_with('/')) request.auth = session_;
        access.route->Fetch(std::move(request), [weak = weak_from_this(), done](const HttpAnswer& answer) {
            if (const auto self = weak.lock(); self && self->link_) Tell(done, answer);
        });
    }

    Link* link_;  // none once it has ended, perhaps inside one of its callbacks
    const fs::path folder_;
    std::unique_ptr<Wire> wire_;
    State state_ = State::Connecting;
    double deadline_ = 0;  // of the attempt, the next answer, the quiet or the pause
    double pause_ = FIRST_PAUSE, nextEvents_ = 0;
    std::string realm_, session_;
    int signOuts_ = 0;  // that the server has not answered yet

    std::deque<Request> requests_;
    // So many from the front of requests_ are on their way, and their bytes have been moved out.
    size_t sent_ = 0;
    uint32_t lastNumber_ = 0;
    std::map<ListenerId, Listener> listeners_;
    ListenerId lastListener_ = 0;
    std::deque<wire::Events::Event> events_;
};

Link::Link(std::shared_ptr<Route> route, std::string deviceId, const fs::path& folder)
    : inside_(std::make_shared<Inside>(*this, Access(std::move(route), std::move(deviceId), folder), folder)) {
    // Not done in the constructor of Inside, where weak_from_this would still be empty.
    inside_->Connect();
}

Link::~Link() {
    if (Current == this) Current = nullptr;
    inside_->End();
}

void Link::Update() {
    inside_->Update();
}

const Access& Link::GetAccess() const {
    return inside_->access;
}

void Link::BecomeDevice(std::string newId) {
    inside_->BecomeDevice(std::move(newId));
}

Link::Reach Link::Reachability() const {
    return inside_->reach;
}

const std::string& Link::WhyUnreachable() const {
    return inside_->whyUnreachable;
}

const std::optional<User>& Link::CurrentUser() const {
    return inside_->user;
}

void Link::SignIn(const Credential& credential, Answer<User> done) {
    ToServer message;
    Fill(*message.mutable_sign_in(), credential);
    inside_->Ask(message, Giving(std::move(done), UserIn));
}

void Link::LinkCredential(const Credential& credential, Answer<User> done) {
    ToServer message;
    Fill(*message.mutable_link_credential(), credential);
    inside_->Ask(message, Giving(std::move(done), UserIn));
}

void Link::RefreshSession(Done done) {
    ToServer message;
    message.mutable_refresh_session();
    inside_->Ask(message, Plain(std::move(done)));
}

void Link::SignOut() {
    inside_->SignOut();
}

void Link::LogInSocial(const std::string& name, const std::string& password, bool isNew, Answer<SocialLogin> done) {
    ToServer message;
    message.mutable_log_in_social()->set_name(name);
    message.mutable_log_in_social()->set_password(password);
    message.mutable_log_in_social()->set_is_new(isNew);
    inside_->Ask(
        message, Giving(std::move(done), [name](const wire::Reply& reply) {
            // The id must be a proper key; anything else reaches the caller as ServerFault.
            return server::IsKey(reply.value()) ? std::optional(SocialLogin{reply.value(), name}) : std::nullopt;
        }));
}

static ToServer WriteOf(const std::string& path, const std::string& json) {
    ToServer message;
    message.mutable_write()->set_path(path);
    message.mutable_write()->set_json(json);
    return message;
}

void Link::Write(const std::string& path, const std::string& json, Done done) {
    inside_->Ask(WriteOf(path, json), Plain(std::move(done)));
}

void Link::Replace(const std::string& path, const std::string& seen, const std::string& json, Done done) {
    ToServer message = WriteOf(path, json);
    // The old text does not travel, just its hash, however long it is.
    message.mutable_write()->set_seen(server::Sha256(seen));
    inside_->Ask(std::move(message), Plain(std::move(done)));
}

void Link::Read(const std::string& path, Answer<Json> done) {
    ToServer message;
    message.set_read(path);
    // Wrapped once more, so that a path without a value is a valid answer and not a ServerFault.
    const auto read = [](const wire::Reply& reply) { return std::make_optional<Json>(ValueIn(reply)); };
    inside_->Ask(message, Giving(std::move(done), read));
}

void Link::Find(const Query& query, Answer<std::vector<Child>> done) {
    ToServer message;
    wire::Query& sent = *message.mutable_find();
    sent.set_group(query.group);
    sent.set_equal_to_key(query.equalToKey);
    sent.set_order_by_child(query.orderByChild);
    // Without a start the field stays unset, which is not the same as an empty start.
    if (query.startAt) sent.set_start_at(*query.startAt);
    sent.set_first(query.first);
    sent.set_last(query.last);
    inside_->Ask(message, Giving(std::move(done), ListIn<std::vector<Child>>));
}

Link::ListenerId Link::Listen(const std::string& path, Answer<Json> heard) {
    return inside_->Listen(path, std::move(heard));
}

void Link::StopListening(ListenerId listener) {
    inside_->StopListening(listener);
}

void Link::Upload(const std::string& path, std::string bytes, Answer<std::string> address) {
    ToServer message;
    message.mutable_upload()->set_key(path);
    message.mutable_upload()->set_value(std::move(bytes));
    const auto read = [](const wire::Reply& reply) { return std::optional(ShortLine(reply.value())); };
    inside_->Ask(std::move(message), Giving(std::move(address), read));
}

void Link::Download(const std::string& path, size_t mostBytes, Answer<std::string> bytes) {
    ToServer message;
    message.mutable_download()->set_path(path);
    message.mutable_download()->set_most_bytes(mostBytes);
    inside_->Ask(message, Giving(std::move(bytes), [mostBytes](const wire::Reply& reply) {
                     // A server that sends more than was allowed gets its answer turned into
                     // ServerFault.
                     return reply.value().size() <= mostBytes ? ValueIn(reply) : std::nullopt;
                 }));
}

void Link::FetchSettings(Answer<std::map<std::string, std::string>> done) {
    ToServer message;
    message.mutable_fetch_settings();
    inside_->Ask(message, Giving(std::move(done), ListIn<std::map<std::string, std::string>>));
}

void Link::LogEvent(const std::string& name, const std::string& parameter, const std::string& value) {
    inside_->AddEvent(name, parameter, value);
}

void Link::SetUserProperty(const std::string& name, const std::string& value) {
    // Travels as an event of this name, with the property's name in the place of the parameter.
    inside_->AddEvent("user_property", name, value);
}

void Link::Get(const std::string& url, HttpDone done, float seconds) {
    inside_->Fetch({url, "", "", seconds}, std::move(done));
}

void Link::Post(const std::string& url, const Form& form, HttpDone done, float seconds) {
    std::string fields;
    for (const auto& [name, value] : form)
        fields += (fields.empty() ? "" : "&") + UrlEncoded(name) + "=" + UrlEncoded(value);
    inside_->Fetch({url, "", fields, seconds}, std::move(done));
}

std::string UrlEncoded(std::string_view text) {
    constexpr char DIGITS[] = "0123456789ABCDEF";
    std::string encoded;
    // The casts matter where char is signed: byte 0xC3 gives 12 and 3, hence "%C3", where a
    // negative value would miss the table.
    for (const char letter : text) {
        if (server::IsKey({&letter, 1}) || letter == '.' || letter == '~')
            encoded += letter;
        else
            encoded += {'%', DIGITS[uint8_t(letter) / 16], DIGITS[uint8_t(letter) % 16]};
    }
    return encoded;
}

}  // namespace online

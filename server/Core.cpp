#include "server/Core.h"

#include <unordered_map>
#include <unordered_set>

#include "server/Accounts.h"
#include "server/Database.h"
#include "server/Listeners.h"
#include "server/Rooms.h"
#include "server/Shelves.h"

namespace server {
namespace {

using wire::ToServer;
using Handler = void (*)(Store&, Call&);

constexpr double SECONDS_BETWEEN_ROUNDS = 0.25;

// The requests that are one piece of work in the store.
Handler HandlerOf(ToServer::KindCase kind) {
    switch (kind) {
        case ToServer::kHello: return accounts::Greet;
        case ToServer::kSignIn: return accounts::SignIn;
        case ToServer::kLinkCredential: return accounts::LinkCredential;
        case ToServer::kLogInSocial: return accounts::LogInSocial;
        case ToServer::kRefreshSession: return accounts::RefreshSession;
        case ToServer::kSignOut: return accounts::SignOut;
        case ToServer::kWrite: return database::Write;
        case ToServer::kRead: return database::Read;
        case ToServer::kFind: return database::Find;
        case ToServer::kUpload: return shelves::Upload;
        case ToServer::kDownload: return shelves::Download;
        case ToServer::kFetchSettings: return shelves::FetchSettings;
        case ToServer::kEvents: return shelves::AddEvents;
        default: return nullptr;
    }
}

double PatienceWith(const Line& line) {
    switch (line.purpose) {
        case Line::Purpose::Unknown: return limits::SECONDS_TO_GREET;
        case Line::Purpose::Services: return limits::SILENT_SECONDS;
        case Line::Purpose::Rooms: break;
    }
    return limits::SILENT_SECONDS_IN_ROOMS;
}

}  // namespace

class Core::Inside {
public:
    explicit Inside(Options given)
        : options(std::move(given)),
          workers(options.storage, options.hasThreads, options.wake),
          listeners(workers),
          health(workers),
          rooms(workers, options.address, options.now, options.crowd) {}

    ~Inside() { Finish(std::chrono::years(1)); }

    bool Finish(Workers::Seconds patience) {
        if (!workers.Finish(patience)) return false;
        rooms.CloseAll();
        return workers.Finish(patience);
    }

    Line& Open(Peer& peer, std::string origin) {
        Line& line = **lines_.insert(std::make_shared<Line>()).first;
        line.peer = &peer;
        line.turn = {++opened_, origin.empty() ? "line " + std::to_string(opened_) : origin};
        line.caller.origin = std::move(origin);
        line.lastHeard = seconds_;
        return line;
    }

    void Close(Line& line) {
        line.peer = nullptr;
        rooms.Leave(line);
        listeners.RemoveAll(line);
        lines_.erase(line.shared_from_this());
    }

    void Receive(Line& line, std::string_view bytes) {
        if (line.peer == nullptr) return;
        line.lastHeard = seconds_;
        const bool isInRooms = line.purpose == Line::Purpose::Rooms;
        if (bytes.size() > (isInRooms ? limits::PACKET_BYTES : limits::MESSAGE_BYTES))
            return line.Drop({Error::TooLarge, "this message is too large"});
        if (!line.budget.Spend(isInRooms ? limits::PACKETS : limits::REQUESTS, bytes.size(), seconds_))
            return line.Drop({Error::TooMany, "you send too much"});
        ToServer request;
        if (!request.ParseFromArray(bytes.data(), int(bytes.size())))
            return line.Drop({Error::Malformed, "this is no message"});
        isInRooms ? ReceiveInRooms(line, request) : Enqueue(line, std::move(request));
    }

    void Tick(double seconds) {
        seconds_ = seconds;
        health.Tick(seconds);
        if (seconds < nextRound_) return;
        nextRound_ = seconds + SECONDS_BETWEEN_ROUNDS;
        for (const auto& line : lines_)
            if (seconds - line->lastHeard > PatienceWith(*line)) line->Drop({Error::TimedOut, "you have been silent"});
        BoundUnreadBytes();
        rooms.Tick(seconds);
        listeners.LookForChanges();
        if (seconds >= nextExpiry_) Expire();
    }

    std::string TakeFigures() {
        const auto [jobs, slowest] = workers.TakeFigures();
        const auto inRooms = std::ranges::count(lines_, Line::Purpose::Rooms, &Line::purpose);
        return std::to_string(lines_.size()) + " lines, " + std::to_string(inRooms) + " of them for rooms; " +
               std::to_string(rooms.Count()) + " rooms; " + std::to_string(jobs) +
               " jobs under way, slowest answer of the store " + std::to_string(int(1000 * slowest.count())) + " ms";
    }

    const Options options;
    Workers workers;
    Listeners listeners;
    Health health;
    Rooms rooms;

private:
    using LinePointer = std::shared_ptr<Line>;

    // A line may leave some megabytes unread, but not every line of an address.
    void BoundUnreadBytes() {
        std::unordered_map<std::string_view, size_t> unread;
        for (const LinePointer& line : lines_) {
            const size_t bytes = line->peer && !line->caller.origin.empty() ? line->peer->UnreadBytes() : 0;
            if (bytes == 0 || (unread[line->caller.origin] += bytes) <= mostUnread_) continue;
            line->Drop({Error::TooLarge, "your address does not read what is sent"});
        }
    }

    // A clock that has leapt says nothing about how old things are.
    void Expire() {
        nextExpiry_ = seconds_ + 10 * limits::MINUTE;
        const int64_t now = options.now(), start = now - int64_t(seconds_);
        if (std::abs(start - start_) > limits::DAY) return;
        start_ = start;
        workers.InStore({}, [now](Store& store) { store.ForgetExpired(store.Now(now), limits::KEPT_SECONDS); });
    }

    void ReceiveInRooms(Line& line, ToServer& request) {
        if (request.room().has_search()) line.budget.Spend(limits::PACKETS, limits::SEARCH_BYTES, seconds_);
        if (request.has_room()) return rooms.Handle(line, request.room());
        wire::ToGame message;
        if (request.has_packet()) {
            message.set_allocated_packet(request.release_packet());
            return rooms.PassOn(line, message.SerializeAsString());
        }
        if (!request.has_ping()) return line.Drop({Error::Denied, "this line is for rooms"});
        message.mutable_reply()->set_number(request.number());
        line.Send(message);
    }

    // A line's requests are done one after the other: each sees what the one before has done.
    void Enqueue(Line& line, ToServer request) {
        if (request.has_hello() == line.hasGreeted)
            return line.Drop({Error::Denied, "a line begins with one greeting"});
        if (line.calls.size() >= limits::WAITING_REQUESTS) return line.Drop({Error::TooMany, "you send too much"});
        line.hasGreeted = true;
        line.calls.push_back(std::make_shared<Call>());
        line.calls.back()->request = std::move(request);
        if (line.calls.size() == 1) BeginNext(line);
    }

    void BeginNext(Line& line) {
        while (!line.calls.empty()) {
            const std::optional<Status> outcome = Begin(line, line.calls.front());
            if (!outcome) return;
            Answer(line, *outcome);
        }
    }

    // Says how it has ended, unless it is under way.
    std::optional<Status> Begin(Line& line, const std::shared_ptr<Call>& call) {
        call->caller = line.caller;
        call->now = options.now();
        call->crowd = options.crowd;
        const ToServer& request = call->request;
        if (!request.has_hello() && line.purpose != Line::Purpose::Services)
            return Status{Error::Denied, "this line is not for that"};
        if (request.has_ping()) return Status{};
        if (request.has_stop_listening()) {
            listeners.Remove(line, request.stop_listening());
            return Status{};
        }
        if (request.has_listen()) return Listen(line, call);
        if (!request.hello().rooms_version().empty()) return GreetForRooms(line, call);

        const Handler handler = HandlerOf(request.kind_case());
        if (handler == nullptr) return Status{Error::Malformed, "there is no such request"};
        accounts::HasPassword(request) ? DoWithPassword(line, call, handler) : Do(line, call, handler);
        return std::nullopt;
    }

    std::optional<Status> Listen(Line& line, const std::shared_ptr<Call>& call) {
        if (Status added = listeners.Add(line, call->request.listen()); !added.Ok()) return added;
        const auto read = [call](Store& store) {
            database::ReadInto(call->reply, store, call->request.listen().path());
        };
        workers.InStore({Listeners::LANE, line.turn.who}, read, Ending(line));
        return std::nullopt;
    }

    std::optional<Status> GreetForRooms(Line& line, const std::shared_ptr<Call>& call) {
        const std::string& version = call->request.hello().rooms_version();
        if (!IsFileName(version)) return Status{Error::Malformed, "this is no version"};
        line.pool = rooms.PoolOf(version);
        call->reply.set_region(options.region);
        const auto greet = [call, pool = line.pool](Store& store) {
            accounts::Greet(store, *call);
            call->reply.set_count_of_rooms(uint32_t(store.CountRooms(pool, store.Now(call->now))));
        };
        workers.InStore(line.turn, greet, Ending(line));
        return std::nullopt;
    }

    void Do(Line& line, const std::shared_ptr<Call>& call, Handler handler) {
        workers.InStore(
            line.turn, [call, handler](Store& store) { handler(store, *call); }, Ending(line));
    }

    void DoWithPassword(Line& line, const std::shared_ptr<Call>& call, Handler handler) {
        const auto hash = [this, call, handler](Line& line) {
            workers.Aside(
                line.turn, [call, cost = options.passwordCost] { accounts::WorkOnPassword(*call, cost); },
                GoingOn(line, [this, call, handler](Line& line) { Do(line, call, handler); }));
        };
        workers.InStore(
            line.turn, [call](Store& store) { accounts::CountPassword(store, *call); }, GoingOn(line, hash));
    }

    Workers::Then Ending(Line& line) {
        return [this, line = line.shared_from_this()](const Status& outcome) {
            Answer(*line, outcome);
            BeginNext(*line);
        };
    }

    Workers::Then GoingOn(Line& line, std::function<void(Line&)> next) {
        return [this, line = line.shared_from_this(), next](const Status& outcome) {
            outcome.Ok() ? next(*line) : Ending (*line)(outcome);
        };
    }

    void Answer(Line& line, const Status& outcome) {
        const std::shared_ptr<Call> call = std::move(line.calls.front());
        line.calls.pop_front();
        const ToServer& request = call->request;
        if (request.has_hello()) {
            if (!outcome.Ok()) return line.Drop(outcome);
            line.purpose = line.pool.empty() ? Line::Purpose::Services : Line::Purpose::Rooms;
            line.budget = {};
            // Who searches again at once has a new line, and still his pledge back before he gives the next.
            if (line.purpose == Line::Purpose::Rooms) line.turn.lane = std::hash<std::string>()(call->caller.device);
        }
        wire::ToGame message;
        if (outcome.Ok()) {
            line.caller = std::move(call->caller);
            *message.mutable_reply() = std::move(call->reply);
        } else {
            Describe(outcome, *message.mutable_reply()->mutable_failure());
        }
        message.mutable_reply()->set_number(request.number());
        std::string bytes = message.SerializeAsString();
        if (bytes.size() > limits::REQUESTS.ofMessage) line.budget.Spend(limits::REQUESTS, bytes.size(), seconds_);
        line.Send(std::move(bytes));
        if (request.has_write()) listeners.LookForChanges();
    }

    std::unordered_set<LinePointer> lines_;
    size_t opened_ = 0;
    double seconds_ = 0, nextRound_ = 0, nextExpiry_ = limits::MINUTE;
    int64_t start_ = options.now();
    const size_t mostUnread_ = limits::UNREAD_BYTES_OF_ORIGIN * size_t(options.crowd);
};

Core::Core(Options options) : inside_(std::make_unique<Inside>(std::move(options))) {}
Core::~Core() = default;

Line& Core::Open(Peer& peer, std::string origin) {
    return inside_->Open(peer, std::move(origin));
}

void Core::Receive(Line& line, std::string_view message) {
    inside_->Receive(line, message);
}

void Core::Close(Line& line) {
    inside_->Close(line);
}

void Core::Get(const std::string& origin, std::string_view target, std::string_view auth, HttpReplied replied) {
    if (target == "/health" && inside_->rooms.IsRetired()) return replied({503, "this node is about to stop"});
    if (target == "/health") return inside_->health.Ask(std::move(replied));
    const auto reply = [&listeners = inside_->listeners, hasSession = !auth.empty(),
                        replied = std::move(replied)](const HttpReply& answer) {
        replied(answer);
        if (hasSession) listeners.LookForChanges();
    };
    const Options& options = inside_->options;
    CallFunction(inside_->workers, {origin, target, auth, options.country, options.now()}, reply);
}

void Core::Pump() {
    inside_->workers.Pump();
}

void Core::Tick(double seconds) {
    inside_->Tick(seconds);
}

void Core::LookForChanges() {
    inside_->listeners.LookForChanges();
}

void Core::Retire() {
    inside_->rooms.Retire();
}

bool Core::HasBattles() const {
    return inside_->rooms.HasBattles();
}

bool Core::Finish(double seconds) {
    return inside_->Finish(Workers::Seconds(seconds));
}

std::string Core::TakeFigures() {
    return inside_->TakeFigures();
}

}  // namespace server

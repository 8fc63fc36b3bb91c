/*
 * Takes messages from lines, decides what each line may ask, and sends the answers. On a line for
 * services, Receive parses a request, Enqueue queues it, Begin hands it to the workers, and Answer
 * replies before BeginNext takes the next, so a line has one request under way at a time. A line
 * for rooms leaves this queue after its greeting, and its messages go straight to Rooms. Tick
 * drives what depends on time. Core passes its calls on to Inside, whose lines are shared with
 * work under way and so outlive their closing.
 */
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
using Handler = std::function<void(Store&, Call&)>;

// Tick may come more often: health is looked after each time, the rest at most four times a
// second.
constexpr double SECONDS_BETWEEN_ROUNDS = 0.25;
constexpr size_t SPARED_BYTES = 16 * limits::KB;  // no line is lost for so little: a battle needs less

// The requests that are one piece of work in the store.
Handler HandlerOf(ToServer::KindCase kind) {
    // Begin deals with pings, listening and greetings for rooms before it asks here. A kind
    // without a handler gives null, which it answers as malformed.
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

// Once nobody hears the answer, nothing else is worth the work.
bool LeavesSomething(const ToServer& request) {
    // Close and Begin let a request that is not named here go undone once its line is closed. One
    // that must take effect even without an answer belongs in this list.
    return request.has_hello() || request.has_sign_out() || request.has_write() || request.has_upload() ||
           request.has_events();
}

// An estimate from the request alone, made before the work. BeginNext charges it and Answer
// corrects it to the real size.
size_t MostBytesOfAnswer(const ToServer& request) {
    constexpr size_t LITTLE = limits::KB;
    switch (request.kind_case()) {
        case ToServer::kRead: return database::MostBytesAt(request.read()) + LITTLE;
        case ToServer::kListen: return database::MostBytesAt(request.listen().path()) + LITTLE;
        // Half a KB for each entry asked for: 40 entries give 20 KB, unless the bound of the group
        // is higher. The 0 keeps a negative count from becoming a huge size_t.
        case ToServer::kFind:
            return std::max(database::MostBytesAt(request.find().group()),
                            size_t(std::max({0, request.find().first(), request.find().last()})) * LITTLE / 2);
        case ToServer::kDownload: return std::min<size_t>(request.download().most_bytes(), limits::BUNDLE_BYTES);
        default: return LITTLE;
    }
}

// A line has no purpose until its greeting has succeeded, so a new one gets the time to greet.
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
          origins(options.crowd, [this](const Origin& origin) { return workers.KeepsOthersWaiting(origin); }),
          workers(options.storage, options.hasThreads, options.wake),
          listeners(workers),
          health(workers, options.address),
          rooms(workers, options.address, options.now, options.crowd) {}

    // Work under way calls back into this object and its lines, so the destructor waits as good as
    // without limit.
    ~Inside() { Finish(std::chrono::years(1)); }

    bool Finish(Workers::Seconds patience) {
        // Requests that wait for their account must go on first, or the workers would not get them
        // and could not finish them.
        origins.LetAllGoOn();
        if (!workers.Finish(patience)) return false;
        rooms.CloseAll();
        // Waits again for what closing the rooms has given the workers. Each of the two waits has
        // the full patience; false means that time ran out.
        return workers.Finish(patience);
    }

    Line& Open(Peer& peer, const std::string& address) {
        // The set owns the line until Close. The reference stays valid that long, as a rehash does
        // not move what the pointer leads to.
        Line& line = **lines_.insert(std::make_shared<Line>()).first;
        line.peer = &peer;
        line.origin = origins.Find(address);
        line.turn = {++opened_, address.empty() ? "line " + std::to_string(opened_) : address, AccountOf(line)};
        line.caller.origin = address;
        line.lastHeard = seconds_;
        return line;
    }

    void Close(Line& line) {
        // Cleared first: from here on Receive ignores the line and LookAfterLines does not ask for
        // its bytes.
        line.peer = nullptr;
        line.GetAccount().HasFinished(line);
        // Calls may be under way on another thread, which looks at this flag before it starts the
        // work.
        for (const auto& call : line.calls) call->isInVain = !LeavesSomething(call->request);
        rooms.Leave(line);
        listeners.RemoveAll(line);
        // Last, as the set may hold the last pointer to the line. A call under way has its own,
        // and its ending still runs.
        lines_.erase(line.shared_from_this());
    }

    bool MayRead(Line& line) {
        const bool isAmidMessage = line.peer != nullptr && line.peer->UnfinishedBytes() > 0;
        // Remembered, so that LookAfterLines does not take for the peer's silence what the server
        // itself causes by not reading.
        line.isKeptWaiting = IsBehind(line) || !line.GetAccount().MayRead(line, isAmidMessage);
        return !line.isKeptWaiting;
    }

    // For a line that MayRead has turned away. If its own queue is too long, Answer calls back
    // once it has shrunk; otherwise the account does, once it allows reading.
    void AwaitTurn(Line& line, std::function<void()> again) {
        if (IsBehind(line))
            line.readOn = std::move(again);
        else
            line.GetAccount().AwaitReading(std::move(again));
    }

    void Receive(Line& line, std::string_view bytes) {
        if (line.peer == nullptr) return;
        line.lastHeard = seconds_;
        const bool isInRooms = line.purpose == Line::Purpose::Rooms;
        if (bytes.size() > (isInRooms ? limits::PACKET_BYTES : limits::MESSAGE_BYTES))
            return line.Drop({Error::TooLarge, "this message is too large"});
        line.GetAccount().HasFinished(line);
        // Charged before parsing, so that a malformed message costs as much as a good one. The
        // fixed part gives even the smallest message a price.
        line.GetAccount().Charge(Account::BytesIn, double(bytes.size()) + limits::MESSAGE_BYTES_MORE);
        ToServer request;
        if (!request.ParseFromArray(bytes.data(), int(bytes.size())))
            return line.Drop({Error::Malformed, "this is no message"});
        isInRooms ? ReceiveInRooms(line, request) : Enqueue(line, std::move(request), bytes.size());
    }

    void Tick(double seconds) {
        // The clock of this class, by which silence is measured: set before anything else looks at
        // it.
        seconds_ = seconds;
        health.Tick(seconds);
        if (seconds < nextRound_) return;
        // Counted from now and not from the round that was due, so a long pause is followed by one
        // round and not by many.
        nextRound_ = seconds + SECONDS_BETWEEN_ROUNDS;
        LookAfterLines();
        origins.Tick(seconds);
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

    // Members are built in this order and destroyed in reverse. Listeners, health and rooms are
    // given the workers and must stay below them. The callback of origins reaches workers too, so
    // it must not be called while the members are being built.
    const Options options;
    Origins origins;
    Workers workers;
    Listeners listeners;
    Health health;
    Rooms rooms;

private:
    using LinePointer = std::shared_ptr<Line>;

    // Battles do not wait for what the profiles of their neighbours have used up.
    static std::shared_ptr<Account> AccountOf(const Line& line) {
        const bool isInRooms = line.purpose == Line::Purpose::Rooms;
        // This pointer leads to an account inside the origin and keeps the whole origin alive.
        return {line.origin, isInRooms ? &line.origin->rooms : &line.origin->services};
    }

    // With a limit of 4, four waiting requests still allow reading and the fifth stops it.
    static bool IsBehind(const Line& line) { return line.calls.size() > limits::REQUESTS_READ_AHEAD; }

    void LookAfterLines() {
        // The sums are made anew in each round: emptied here, then filled by CountBytesOf line by
        // line. A line is thus judged by its own bytes and those of the lines before it.
        origins.ForgetLineBytes();
        // Drop is called while the set is walked, so it must not lead to Close at once: erasing
        // the current line would invalidate the iterator.
        for (const LinePointer& line : lines_) {
            // A line that is not being read cannot be heard, so its time of silence starts once
            // reading goes on.
            if (line->isKeptWaiting) line->lastHeard = seconds_;
            if (seconds_ - line->lastHeard > PatienceWith(*line))
                line->Drop({Error::TimedOut, "you have been silent"});
            else if (line->peer != nullptr && !line->origin->IsThisMachine())
                CountBytesOf(*line);
        }
    }

    // Nobody can keep others from sending to him, so who does not read it loses lines in the end.
    void CountBytesOf(Line& line) {
        // Three reasons can end a line: a message that takes too long, a packet for rooms that
        // grows beyond its size, or too much held for its address. The last spares a line with no
        // more than SPARED_BYTES and takes one that itself holds more.
        const size_t unfinished = line.peer->UnfinishedBytes(), unread = line.peer->UnreadBytes();
        line.origin->HoldUnfinished(unfinished);
        line.origin->HoldUnread(unread);
        if (line.GetAccount().IsLate(line))
            line.Drop({Error::TimedOut, "your message does not end"});
        else if (line.purpose == Line::Purpose::Rooms && unfinished > limits::PACKET_BYTES)
            line.Drop({Error::TooLarge, "this message is too large"});
        else if (unfinished + unread > SPARED_BYTES && line.origin->BytesOfLines() > 2 * origins.BytesOfEach())
            line.Drop({Error::TooLarge, "your address does not read what is sent"});
    }

    // A clock that has leapt says nothing about how old things are.
    void Expire() {
        nextExpiry_ = seconds_ + 10 * limits::MINUTE;
        // The wall clock less the seconds ticked gives the moment of the start, which stays the
        // same while both clocks run alike. If it has moved by more than a day, nothing is
        // forgotten and start_ keeps its value, so expiry rests until the clocks agree again.
        // Small drifts are followed.
        const int64_t now = options.now(), start = now - int64_t(seconds_);
        if (std::abs(start - start_) > limits::DAY) return;
        start_ = start;
        workers.InStore({}, [now](Store& store) {
            store.ForgetExpired(store.Now(now), limits::KEPT_SECONDS, limits::EVENTS_KEPT);
        });
    }

    void ReceiveInRooms(Line& line, ToServer& request) {
        if (request.has_room()) return rooms.Handle(line, request.room());
        wire::ToGame message;
        if (request.has_packet()) {
            // The packet changes its owner without being copied: the request gives it up and the
            // message frees it.
            message.set_allocated_packet(request.release_packet());
            return rooms.PassOn(line, message.SerializeAsString());
        }
        if (!request.has_ping()) return line.Drop({Error::Denied, "this line is for rooms"});
        message.mutable_reply()->set_number(request.number());
        line.Send(message);
    }

    // A line's requests are done one after the other: each sees what the one before has done.
    void Enqueue(Line& line, ToServer request, size_t bytes) {
        // One comparison for two cases: a first message that is no greeting, and a greeting that
        // is not the first.
        if (request.has_hello() == line.hasGreeted)
            return line.Drop({Error::Denied, "a line begins with one greeting"});
        if (line.calls.size() >= limits::WAITING_REQUESTS) return line.Drop({Error::TooMany, "you send too much"});
        line.hasGreeted = true;
        line.calls.push_back(std::make_shared<Call>());
        line.calls.back()->request = std::move(request);
        line.calls.back()->bytes = bytes;
        // Answer gives this back.
        line.origin->HoldRequest(int64_t(bytes));
        // With others before it, the request is begun by the ending of the call ahead.
        if (line.calls.size() == 1) BeginNext(line);
    }

    // Goes on through requests that end at once, such as a ping, and returns at the first that is
    // under way; its ending comes back here. While the account allows nothing, the request stays
    // at the front and the captured pointer keeps the line alive.
    void BeginNext(Line& line) {
        while (!line.calls.empty()) {
            Call& call = *line.calls.front();
            Account& account = line.origin->services;
            call.answerBytes = MostBytesOfAnswer(call.request);
            if (!account.MayBegin(call.answerBytes))
                return account.AwaitBeginning([this, line = line.shared_from_this()] { BeginNext(*line); });
            // The most that the answer may need is charged and held now, and settled in Answer.
            // Calls that run side by side thus cannot each count on the same allowance.
            account.Charge(Account::BytesOut, double(call.answerBytes));
            line.origin->HoldAnswer(int64_t(call.answerBytes));
            const std::optional<Status> outcome = Begin(line, line.calls.front());
            if (!outcome) return;
            Answer(line, *outcome);
        }
    }

    // Says how it has ended, unless it is under way.
    std::optional<Status> Begin(Line& line, const std::shared_ptr<Call>& call) {
        // Copied just before the work, so the call sees what the one before it has changed. The
        // line's own caller stays as it is unless this call succeeds.
        call->caller = line.caller;
        call->now = options.now();
        call->crowd = options.crowd;
        const ToServer& request = call->request;
        if (!line.IsHeard() && !LeavesSomething(request)) return Status{Error::Cancelled, "the line is closed"};
        // Requests may have been queued behind a greeting before its outcome was known. If it was
        // for rooms, they end here.
        if (!request.has_hello() && line.purpose != Line::Purpose::Services)
            return Status{Error::Denied, "this line is not for that"};
        if (request.has_ping()) return Status{};
        if (request.has_stop_listening()) {
            listeners.Remove(line, request.stop_listening());
            return Status{};
        }
        if (request.has_listen()) return Listen(line, call);
        // For a request of another kind hello() is protobuf's empty default, so this does not
        // hold.
        if (!request.hello().rooms_version().empty()) return GreetForRooms(line, call);

        const Handler handler = HandlerOf(request.kind_case());
        if (handler == nullptr) return Status{Error::Malformed, "there is no such request"};
        // A password takes two more steps first. Either way the call is now under way, and its
        // ending will answer.
        accounts::HasPassword(request) ? DoWithPassword(line, call, handler) : Do(line, call, handler, line.turn.lane);
        return std::nullopt;
    }

    std::optional<Status> Listen(Line& line, const std::shared_ptr<Call>& call) {
        // Added before the first reading: in the other order, a change between the two could go
        // unnoticed.
        if (Status added = listeners.Add(line, call->request.listen()); !added.Ok()) return added;
        const auto read = [](Store& store, Call& call) {
            database::ReadInto(call.reply, store, call.request.listen().path());
        };
        Do(line, call, read, Listeners::LANE);
        return std::nullopt;
    }

    std::optional<Status> GreetForRooms(Line& line, const std::shared_ptr<Call>& call) {
        const std::string& version = call->request.hello().rooms_version();
        if (!IsFileName(version)) return Status{Error::Malformed, "this is no version"};
        // Answer knows a greeting for rooms by this pool, so it must not be empty. It is set
        // before the device is proved, but a failed greeting ends the line.
        line.pool = rooms.PoolOf(version);
        call->reply.set_region(options.region);
        // The pool is copied, as the work runs later and must not reach into the line.
        const auto greet = [pool = line.pool](Store& store, Call& call) {
            accounts::Greet(store, call);
            call.reply.set_count_of_rooms(uint32_t(store.CountRooms(pool, store.Now(call.now))));
        };
        Do(line, call, greet, line.turn.lane);
        return std::nullopt;
    }

    void Do(Line& line, const std::shared_ptr<Call>& call, const Handler& handler, size_t lane) {
        const auto work = [call, handler](Store& store) {
            // The line may have closed while the call waited. The answer then stays empty, and
            // Answer writes one.
            if (call->isInVain) return;
            handler(store, *call);
            call->WriteAnswer();
        };
        // The work holds the call and not the line; the line is touched again in Ending.
        workers.InStore({lane, line.turn.who, line.turn.account}, work, Ending(line));
    }

    // Counts the guess in the store, hashes aside from it, then runs the handler in the store. The
    // steps are written from last to first, as each is handed the next. When one fails, GoingOn
    // leaves out the rest and goes to Ending.
    void DoWithPassword(Line& line, const std::shared_ptr<Call>& call, Handler handler) {
        const auto hash = [this, call, handler](Line& line) {
            workers.Aside(
                line.turn,
                [call, cost = options.passwordCost] {
                    if (!call->isInVain) accounts::WorkOnPassword(*call, cost);
                },
                GoingOn(line, [this, call, handler](Line& line) { Do(line, call, handler, line.turn.lane); }));
        };
        workers.InStore(
            line.turn, [call](Store& store) { accounts::CountPassword(store, *call); }, GoingOn(line, hash));
    }

    Workers::Then Ending(Line& line) {
        // The line may be closed and gone from lines_ by the time this runs, so it is held by a
        // shared pointer. Answer must come first: it removes the finished call, and BeginNext
        // takes whatever is then at the front.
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
        // Moved out before the pop, since the rest of this method still needs the call.
        const std::shared_ptr<Call> call = std::move(line.calls.front());
        line.calls.pop_front();
        // Emptied before it is called, because reading on may end in AwaitTurn, which sets it
        // anew.
        if (line.readOn && !IsBehind(line)) std::exchange(line.readOn, {})();
        const ToServer& request = call->request;
        line.origin->HoldRequest(-int64_t(call->bytes));
        line.origin->HoldAnswer(-int64_t(call->answerBytes));
        if (request.has_hello()) {
            // A line whose greeting fails is dropped, and what was queued behind it is not begun
            // as on a greeted line.
            if (!outcome.Ok()) return line.Drop(outcome);
            line.purpose = line.pool.empty() ? Line::Purpose::Services : Line::Purpose::Rooms;
            // Chosen anew after the purpose is set, as AccountOf goes by it.
            line.turn.account = AccountOf(line);
            if (line.purpose == Line::Purpose::Rooms) {
                line.turn.who += ", in battles";
                // Who searches again at once has a new line, and still his pledge back before he gives the next.
                line.turn.lane = std::hash<std::string>()(call->caller.device);
            }
        }
        // A handler that succeeded has written its answer on the thread of the work. Pings and the
        // like have none yet, and a failure replaces what is there.
        if (!outcome.Ok() || call->answer.empty()) call->WriteAnswer(outcome);
        if (outcome.Ok()) line.caller = std::move(call->caller);
        // Settles the estimate: with 1000 bytes charged before and 200 sent, this charges -800.
        // Both sizes become double first, as the difference of two size_t would wrap around. The
        // answer is moved away after this, so its size must be read here.
        line.origin->services.Charge(Account::BytesOut, double(call->answer.size()) - double(call->answerBytes));
        line.Send(std::move(call->answer));
        // Whoever listens hears of a write at once and not in the next round.
        if (request.has_write()) listeners.LookForChanges();
    }

    std::unordered_set<LinePointer> lines_;
    // Counts on when lines close, so that the number of a closed line is not given to another.
    size_t opened_ = 0;
    double seconds_ = 0, nextRound_ = 0, nextExpiry_ = limits::MINUTE;
    int64_t start_ = options.now();
};

Core::Core(Options options) : inside_(std::make_unique<Inside>(std::move(options))) {}
// Defined here, where Inside is a complete type, as unique_ptr needs it to delete.
Core::~Core() = default;

std::shared_ptr<Origin> Core::OriginOf(const std::string& address) {
    return inside_->origins.Find(address);
}

bool Core::Admits(Origin& origin) {
    return inside_->origins.Admits(origin);
}

Line& Core::Open(Peer& peer, const std::string& address) {
    return inside_->Open(peer, address);
}

void Core::HasRead(Line& line, size_t bytes) {
    // Counts between two rounds as well; the next round starts the sum again from what the lines
    // then hold.
    line.origin->HoldUnfinished(bytes);
}

bool Core::MayRead(Line& line) {
    return inside_->MayRead(line);
}

void Core::AwaitTurn(Line& line, std::function<void()> again) {
    inside_->AwaitTurn(line, std::move(again));
}

void Core::Receive(Line& line, std::string_view message) {
    inside_->Receive(line, message);
}

void Core::Close(Line& line) {
    inside_->Close(line);
}

void Core::Get(const std::string& address, std::string_view target, std::string_view auth, HttpReplied replied) {
    if (target == "/health" && inside_->rooms.IsRetired()) return replied({503, "this node is about to stop"});
    if (target == "/health") return inside_->health.Ask(std::move(replied));
    const std::shared_ptr<Origin> origin = OriginOf(address);
    const bool hasSession = !auth.empty();
    // A call with a session waits until its address may begin another, then runs through Get again
    // from the start. The two views are copied into strings, as what they point to may be gone by
    // then.
    if (hasSession && !origin->services.MayBegin(limits::KB))
        return origin->services.AwaitBeginning(
            [=, this, target = std::string(target), auth = std::string(auth)] { Get(address, target, auth, replied); });
    const auto reply = [&listeners = inside_->listeners, hasSession,
                        replied = std::move(replied)](const HttpReply& answer) {
        replied(answer);
        // A function called with a session may have written to the store, so listeners are served
        // after the reply.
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

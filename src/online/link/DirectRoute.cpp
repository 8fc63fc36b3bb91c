/*
 * Runs a whole server inside the game's process and plays the network between the two. Messages
 * and HTTP calls pass through Travel, which delivers them on the spot or keeps them in due_ until
 * their time has come; Update works that map off and then gives the server its turn. A line has
 * two objects: the game owns one end, and the core speaks to the other, which holds the game's
 * events weakly. What the game hears from this server is posted to World. The trouble settings are
 * read anew at each step, so a change takes effect at once.
 */
#include "online/link/DirectRoute.h"

#include <map>
#include <set>

#include "engine/core/Files.h"
#include "engine/core/Random.h"
#include "engine/core/World.h"
#include "online/link/SocketRoute.h"
#include "server/Core.h"
#include "server/Database.h"
#include "server/Operator.h"

namespace online {

struct LocalServer::Inside {
    Inside(const std::filesystem::path& folder, bool isStepped, std::function<int64_t()> clock)
        : now(std::move(clock)),
          storage(server::SqliteStorage(folder, isStepped ? server::Durability::InMemory : server::Durability::OnDisk)),
          core({.storage = storage,
                .now = now,
                .hasThreads = !isStepped,
                .passwordCost = isStepped ? server::PasswordCost::Least : server::PasswordCost::Full}) {}

    // A frame that leaps ahead is no silence of the game, and a game that starts again counts from 0.
    void Update() {
        // A step from 10 to 13 seconds adds 0.25, and one from 10 back to 0 adds nothing, so the
        // core's time does not run backwards.
        seconds += std::clamp(World::RealTime() - std::exchange(lastUpdate, World::RealTime()), 0.0, 0.25);
        core.Tick(seconds);
        core.Pump();
    }

    // The operator's own way into the store, as if from another process.
    template <class Work>
    auto AsOperator(Work work) {
        // The second connection is made at its first use and then kept. Its writes go past the
        // core, which is therefore told to look for changes before it is pumped.
        if (!store) store.emplace(storage.connect());
        const auto result = work(*store);
        core.LookForChanges();
        core.Pump();
        return result;
    }

    void Change(const std::function<void(server::Store&)>& change) {
        // The `true` after the comma gives AsOperator a result to keep, since it can't store a
        // void one.
        AsOperator([&](server::Store& store) { return store.InTransaction([&] { change(store); }), true; });
    }

    // The core is built from the clock and the storage, so both have to be declared before it.
    const std::function<int64_t()> now;
    const server::Storage storage;
    server::Core core;
    std::optional<server::Store> store;
    double seconds = 0, lastUpdate = World::RealTime();
};

// A store that is damaged costs what it holds, and no more. Its journal goes first: a new store would take it in.
static const std::filesystem::path& WithSoundStore(const std::filesystem::path& folder) {
    const std::filesystem::path file = folder / server::SQLITE_FILE, journal = file.string() + "-wal";
    if (!Files::IsAbsent(file) && server::IsSqliteDamaged(file)) {
        if (!Files::IsAbsent(journal)) Files::SetAside(journal);
        Files::SetAside(file);
    }
    return folder;
}

// The damaged files are moved away while the arguments are evaluated, before Inside opens the
// storage in the same folder.
LocalServer::LocalServer(const std::filesystem::path& folder, Pace pace, std::function<int64_t()> clock)
    : inside_(std::make_unique<Inside>(WithSoundStore(folder), pace == Pace::Stepped, std::move(clock))) {}

LocalServer::~LocalServer() = default;

Result<std::string> LocalServer::Operate(const std::vector<std::string>& words) {
    try {
        // A refusal is thrown out of the work and becomes the status of the result; other
        // exceptions pass on to the caller.
        return {{}, inside_->AsOperator([&](server::Store& store) {
                    return server::Operate(store, server::Arguments(words), inside_->now());
                })};
    } catch (const server::Refusal& refusal) {
        return {refusal};
    }
}

std::optional<std::string> LocalServer::Value(const std::string& path) {
    return inside_->AsOperator([&](server::Store& store) { return store.Record(path); });
}

void LocalServer::SetValue(const std::string& path, const std::string& json) {
    inside_->Change([&](server::Store& store) { server::database::Put(store, path, json); });
}

std::optional<std::string> LocalServer::File(const std::string& path) {
    return inside_->AsOperator([&](server::Store& store) { return store.File(path); });
}

void LocalServer::SetFile(const std::string& path, const std::string& bytes) {
    inside_->Change([&](server::Store& store) { store.PutFile(path, bytes, inside_->now()); });
}

class DirectRoute::Lines : public std::enable_shared_from_this<Lines> {
public:
    Lines(std::shared_ptr<LocalServer> server, Trouble& trouble)
        : server_(std::move(server)), core_(server_->inside_->core), trouble_(trouble) {}
    // The server may be shared with other routes and live on, so the lines of this one are closed
    // at its core. Members of open_ have an atCore; CloseAtCore takes away both together.
    ~Lines() {
        for (const auto& line : open_) core_.Close(*line->atCore);
    }

    std::unique_ptr<Wire> Open(Wire::Events events) {
        const auto line = std::make_shared<Line>(*this);
        auto end = std::make_unique<GamesEnd>(weak_from_this(), line, std::move(events));
        line->events = end->events;
        if (trouble_.isGone) {
            // The game still gets an end that it owns, and learns through its events that the line
            // is closed.
            line->TellClosed("the server is gone");
        } else {
            line->atCore = &core_.Open(*line, "");
            open_.insert(line);
            Travel(line->toGame,
                   [line] { line->Tell([](Wire::Events& to) { to.opened(std::string(THIS_MACHINE)); }); });
        }
        return end;
    }

    void Fetch(HttpRequest request, HttpDone done) {
        if (!request.url.starts_with('/')) return FetchFromOutside(network_, request, std::move(done));
        // The answer and the timeout share one callback, and the first of them empties it. An
        // answer after 2 seconds leaves the timeout in due_, where it later finds nothing to call.
        const auto end = [done = std::make_shared<HttpDone>(std::move(done))](const HttpAnswer& answer) {
            if (*done) World::Post([done = std::exchange(*done, {}), answer] { done(answer); });
        };
        if (trouble_.isGone) return end({{Error::Unreachable, "the server is gone"}});
        if (!request.form.empty()) return end(HttpAnswer::Of(405, ""));
        // An HTTP call uses up one of the failures too, just as a request on a line does.
        if (TakeFailure()) return end(HttpAnswer::Of(503, ""));
        due_.emplace(World::RealTime() + request.seconds, [end] { end({{Error::TimedOut, "no answer came"}}); });

        // The core may reply when this route is gone, hence the weak pointer.
        const auto replied = [weak = weak_from_this(), end](server::HttpReply reply) {
            const auto self = weak.lock();
            if (!self) return;
            if (self->trouble_.tamper) self->trouble_.tamper(reply.body);
            self->Travel(self->httpToGame_, [end, reply] { end(HttpAnswer::Of(reply.status, reply.body)); });
        };
        Travel(httpToServer_, [this, request, replied] {
            core_.Get("", request.url, request.auth, replied);
            core_.Pump();
        });
    }

    void Update() {
        // A step is taken out of due_ before it runs, because it may add steps of its own. The
        // server comes last, so it works in the same update on what has just arrived.
        if (trouble_.isGone) Break();
        while (!due_.empty() && due_.begin()->first <= World::RealTime()) due_.extract(due_.begin()).mapped()();
        server_->inside_->Update();
    }

    void Break() {
        // Begins anew at the front each time, since CloseAtCore erases the line from the set. The
        // copy of the pointer keeps the line alive meanwhile.
        while (!open_.empty()) {
            const std::shared_ptr<Line> line = *open_.begin();
            line->TellClosed("the line broke");
            CloseAtCore(line);
        }
    }

private:
    // One direction of a line. The latest arrival planned and the number of items still in due_
    // are what Travel needs to keep the order.
    struct Way {
        double lastArrival = 0;
        int underWay = 0;
    };

    struct Line final : server::Peer, std::enable_shared_from_this<Line> {
        explicit Line(Lines& lines) : lines(lines) {}

        void Send(std::string message) override {
            // Comes before the tampering, because the answer must still parse for its number to be
            // found.
            if (!failing.empty()) FailIfDue(message);
            if (lines.trouble_.tamper) lines.trouble_.tamper(message);
            lines.Travel(toGame, [self = shared_from_this(), message] {
                self->Tell([message](Wire::Events& to) { to.received(message); });
            });
        }
        size_t UnreadBytes() const override { return 0; }
        void Close(const std::string& why) override {
            lines.Travel(toGame, [self = shared_from_this(), why] { self->TellClosed(why); });
            // The core is in the middle of calling this line, so the closing waits for the loop in
            // Update, where time 0 is due at once. It does not go through Travel, which would lose
            // it while the server is silent.
            lines.due_.emplace(0, [self = shared_from_this()] { self->lines.CloseAtCore(self); });
        }

        void Tell(std::function<void(Wire::Events&)> event) {
            // Looks for the events only on delivery: if the game has dropped its end by then, it
            // hears nothing more.
            World::Post([events = events, event = std::move(event)] {
                if (const auto heard = events.lock()) event(*heard);
            });
        }
        void TellClosed(const std::string& why) {
            // Tell copies the weak pointer before the reset, so this last event still arrives and
            // later ones do not.
            Tell([why](Wire::Events& to) { to.closed(why); });
            events.reset();
        }

        // A request that is to fail reaches the server as a ping, so that its answer keeps its place.
        void MakeFail(std::string& message) {
            wire::ToServer request;
            // The greeting, which has number 0, and pings pass unharmed and use up no failure.
            if (!request.ParseFromString(message) || request.number() == 0 || request.has_ping()) return;
            lines.TakeFailure();
            // Request 7 travels as ping 7; when reply 7 comes back, FailIfDue finds the number
            // here and puts a failure into it.
            failing.insert(request.number());
            request.mutable_ping();
            message = request.SerializeAsString();
        }
        void FailIfDue(std::string& message) {
            wire::ToGame answer;
            if (!answer.ParseFromString(message) || failing.erase(answer.reply().number()) == 0) return;
            server::Describe({Error::ServerFault, "the request has failed"},
                             *answer.mutable_reply()->mutable_failure());
            message = answer.SerializeAsString();
        }

        Lines& lines;
        // Null until the core has opened the line, and again once it is closed there.
        server::Line* atCore = nullptr;
        std::weak_ptr<Wire::Events> events;
        Way toServer, toGame;
        std::set<uint32_t> failing;
    };

    struct GamesEnd : Wire {
        GamesEnd(std::weak_ptr<Lines> lines, std::shared_ptr<Line> line, Events events)
            : lines(std::move(lines)), line(std::move(line)), events(std::make_shared<Events>(std::move(events))) {}
        ~GamesEnd() override {
            // The step holds a bare pointer to the lines, since it lies in their own due_; a
            // shared one would keep them alive from within.
            if (const auto all = lines.lock())
                all->Travel(line->toServer, [all = all.get(), line = line] { all->CloseAtCore(line); });
        }
        void Send(std::string message) override {
            if (const auto all = lines.lock()) all->ToCore(line, std::move(message));
        }

        const std::weak_ptr<Lines> lines;
        const std::shared_ptr<Line> line;
        const std::shared_ptr<Events> events;
    };

    void ToCore(const std::shared_ptr<Line>& line, std::string message) {
        if (trouble_.isGone) return Break();
        if (trouble_.failures > 0) line->MakeFail(message);
        Travel(line->toServer, [this, line, message = std::move(message)] {
            // The line may have been closed while the message was under way.
            if (line->atCore != nullptr) core_.Receive(*line->atCore, message);
            core_.Pump();
        });
    }

    void CloseAtCore(const std::shared_ptr<Line>& line) {
        // Both ends and Break may close the same line; whoever comes second finds it erased and
        // does nothing.
        if (open_.erase(line) == 0) return;
        core_.Close(*std::exchange(line->atCore, nullptr));
        core_.Pump();
    }

    bool TakeFailure() { return trouble_.failures > 0 && trouble_.failures-- > 0; }

    // `arrive` keeps the way alive.
    void Travel(Way& way, std::function<void()> arrive) {
        if (trouble_.isSilent) return;
        const double seconds = trouble_.delay + (trouble_.jitter > 0 ? chance_.Real(0, trouble_.jitter) : 0);
        // Without delay the call is direct, but not while earlier items are under way, or it would
        // overtake them.
        if (seconds <= 0 && way.underWay == 0) return arrive();
        // An item due at 5.3 holds back a later one that drew 5.2: both get 5.3, and a multimap
        // keeps equal keys in the order they were added.
        way.lastArrival = std::max(way.lastArrival, World::RealTime() + seconds);
        ++way.underWay;
        due_.emplace(way.lastArrival, [&way, arrive = std::move(arrive)] {
            --way.underWay;
            arrive();
        });
    }

    const std::shared_ptr<LocalServer> server_;
    server::Core& core_;
    // Refers to the public member of DirectRoute, which is declared before lines_ and so outlives
    // the route's own hold on them.
    Trouble& trouble_;
    std::set<std::shared_ptr<Line>> open_;
    std::multimap<double, std::function<void()>> due_;
    Way httpToServer_, httpToGame_;
    Random chance_{1};
    Network network_;
};

DirectRoute::DirectRoute(std::shared_ptr<LocalServer> server)
    : lines_(std::make_shared<Lines>(std::move(server), trouble)) {}

DirectRoute::~DirectRoute() = default;

void DirectRoute::Break() {
    lines_->Break();
}

std::unique_ptr<Wire> DirectRoute::Open(const std::string&, Wire::Events events) {
    // The node's name does not matter here, as there is one server to reach.
    return lines_->Open(std::move(events));
}

void DirectRoute::Fetch(HttpRequest request, HttpDone done) {
    lines_->Fetch(std::move(request), std::move(done));
}

void DirectRoute::Update() {
    lines_->Update();
}

}  // namespace online

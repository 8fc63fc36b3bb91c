// The real server in a process of its own, loaded from this one over the loopback address.
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sched.h>
#include <sys/epoll.h>
#include <sys/prctl.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <atomic>
#include <cstring>
#include <list>
#include <thread>

#include "Bench.h"
#include "engine/core/Files.h"
#include "engine/core/Random.h"
#include "online/link/sockets/Network.h"
#include "server/store/Store.h"
#include "server/testing/RawClient.h"
#include "server/testing/ServerProcess.h"

using namespace server;

namespace {

using Clients = std::list<RawClient>;

// Seconds on a clock that never goes back, so the difference of two calls is a duration.
double Now() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

void Require(bool holds, const char* what) {
    if (!holds) throw std::runtime_error(what);
}

// Raises the soft limit of open files to the hard one. Child processes inherit it, so this has to
// run before the relay or the server is started: a fight needs 10,000 sockets here and half as
// many in each of the two.
void AllowManyConnections() {
    rlimit files{};
    getrlimit(RLIMIT_NOFILE, &files);
    files.rlim_cur = files.rlim_max;
    setrlimit(RLIMIT_NOFILE, &files);
}

// A server with all its threads on one core.
class OneCore {
    // Notes the cores that the calling thread may use, then ties it to the one it is on. A process
    // started meanwhile inherits that single core.
    struct Pinned {
        Pinned() {
            sched_getaffinity(0, sizeof all, &all);
            cpu_set_t one{};
            CPU_SET(sched_getcpu(), &one);
            sched_setaffinity(0, sizeof one, &one);
        }
        cpu_set_t all{};
    };
    // Must stay above `process`: members are built in this order, so the thread is already pinned
    // when the server starts. The constructor's body then gives this thread its cores back, while
    // the server keeps its one.
    const Pinned whileItStarts_;

public:
    explicit OneCore(const std::filesystem::path& data) : process({"--data", data}) {
        sched_setaffinity(0, sizeof whileItStarts_.all, &whileItStarts_.all);
    }
    const ServerProcess process;
};

// All ask, then all are answered: the server has as many requests at once as there are clients.
template <class Ask>
std::vector<wire::ToGame> AskAll(Clients& clients, Ask ask) {
    // `ask` gets the client's place in the list, from 0, and the answers come back in the same
    // order, so callers can match them by index.
    size_t number = 0;
    for (RawClient& client : clients) client.Send(ask(number++));
    std::vector<wire::ToGame> answers;
    for (RawClient& client : clients) {
        // A line that gives no message throws in value(). A refusal throws too, since refusals
        // would otherwise be counted as fast work.
        answers.push_back(client.Receive().value());
        Require(!answers.back().reply().has_failure() && !answers.back().has_farewell(), "the server has refused");
    }
    return answers;
}

// Devices are numbered from `firstNumber`, so callers on the same server must pass ranges that do
// not overlap if the devices are to be new. All connections are asked to upgrade before the first
// answer is awaited.
Clients NewDevices(uint16_t port, size_t count, size_t firstNumber, const std::string& roomsVersion = "") {
    Clients clients;
    while (clients.size() < count) clients.emplace_back(port).AskToUpgrade();
    for (RawClient& client : clients) Require(client.IsUpgraded(), "the server has no room");
    AskAll(clients,
           [&](size_t n) { return Greeting("device-number-" + std::to_string(firstNumber + n), roomsVersion); });
    return clients;
}

struct Rate {
    double bySecond, byProcessorSecond;
};

// `round` says how many it has done.
template <class Round>
Rate RateOf(const ServerProcess& server, Round round) {
    // Runs whole rounds until 3 seconds are over. The last one ends late, so the division is by
    // the time really taken: 600 in 3.1 s are 194 a second, and if the server used 1.5 s of
    // processor time, 400 a processor second.
    const double start = Now(), processor = ProcessorSeconds(server.Id());
    size_t done = 0;
    while (Now() < start + 3) done += round(done);
    return {double(done) / (Now() - start), double(done) / (ProcessorSeconds(server.Id()) - processor)};
}

// Each from the connection on: handshake, a new device, a new user.
Rate SignIns() {
    const Files::ScratchFolder scratch;
    const OneCore server(scratch.path);
    return RateOf(server.process, [&](size_t done) {
        // The count so far is the first device number: the rounds take 0 to 199, then 200 to 399,
        // so no device comes twice. The connections of a round are closed at its end.
        Clients clients = NewDevices(server.process.port, 200, done);
        return AskAll(clients, [](size_t) { return AnonymousSignIn(); }).size();
    });
}

// A profile of 3,000 bytes is 11 kB of JSON. Each player listens to his record, as the game does.
class Savers {
public:
    // Signs everybody in first, since the answers name the users. AskAll keeps the order, so
    // paths_[n] belongs to client n, both for listening here and for saving later.
    Savers(uint16_t port, size_t count, size_t firstNumber) : clients_(NewDevices(port, count, firstNumber)) {
        for (const wire::ToGame& answer : AskAll(clients_, [](size_t) { return AnonymousSignIn(); }))
            paths_.push_back("USER_DATA/" + answer.reply().standing().user());
        AskAll(clients_, [&](size_t n) {
            wire::ToServer message;
            message.mutable_listen()->set_path(paths_[n]);
            return message;
        });
        // With the "0" that `bytes_` starts with, this makes 3,000 numbers. They are made once, so
        // that the rounds do not pay for them.
        for (int i = 1; i < 3000; ++i) bytes_ += "," + std::to_string(Random::Shared().Int(0, 256));
    }

    // Only sends. An AwaitAnswers has to follow each Save, or the next one would take an old reply
    // for its own. A new level makes each record differ from the last.
    void Save(size_t level) {
        const std::string json = R"({"Level":)" + std::to_string(level) + R"(,"MainDataRaw":[)" + bytes_ + "]}";
        size_t number = 0;
        for (RawClient& client : clients_) client.Send(Writing(paths_[number++], json));
    }
    size_t AwaitAnswers() {
        for (RawClient& client : clients_) {
            // A player who listens can also get messages that are no reply; they are read and
            // dropped until the reply comes.
            wire::ToGame answer;
            while (!answer.has_reply()) answer = client.Receive().value();
            Require(!answer.reply().has_failure(), "the server has refused a save");
        }
        return clients_.size();
    }

private:
    Clients clients_;
    std::vector<std::string> paths_;
    std::string bytes_ = "0";
};

Rate Saves() {
    const Files::ScratchFolder scratch;
    const OneCore server(scratch.path);
    Savers savers(server.process.port, 200, 0);
    // The comma sends all saves first, then waits, and hands on the 200 that AwaitAnswers returns.
    return RateOf(server.process, [&](size_t done) { return savers.Save(done), savers.AwaitAnswers(); });
}

// On nodes that share a database, which waits for its disk.
template <size_t nodes>
double SavesOnNodes() {
    const Cluster cluster(Cluster::Disk::Real);
    std::list<ServerProcess> servers;
    std::list<Savers> savers;
    // There are 60 players however many nodes there are, so `nodes` must divide 60. Three nodes
    // get 20 each, with device numbers from 0, 60 and 120, which keeps them apart in the database
    // they share.
    while (savers.size() < nodes) {
        servers.emplace_back(std::vector<std::string>{"--database", cluster.address});
        savers.emplace_back(servers.back().port, 60 / nodes, 60 * savers.size());
    }
    // Every node has its saves before any answer is awaited, so the nodes work at the same time.
    // Only `bySecond` is used, as the processor time would be that of the first node alone.
    return RateOf(servers.front(),
                  [&](size_t done) {
                      for (Savers& some : savers) some.Save(done);
                      for (Savers& some : savers) some.AwaitAnswers();
                      return 60;
                  })
        .bySecond;
}

struct Leaderboard {
    double topMs, rankMs;
};

Leaderboard WithAMillionEntries() {
    const Files::ScratchFolder scratch;
    Random chance(1);
    Store store(SqliteStorage(scratch.path, Durability::InMemory).connect());
    // One transaction for all entries, to spare a commit for each. The server starts after it and
    // finds them in the folder.
    store.InTransaction([&] {
        for (int i = 0; i < 1'000'000; ++i) {
            // Counting from 1,000,000 keeps all names equally long. Entry 7 is the user ending in
            // 1000007, whom `own` reads below.
            const std::string user = "user-00000000000000000" + std::to_string(1'000'000 + i);
            const int score = chance.Int(0, 20'000);
            store.PutRecord("LEADERBOARDS/" + user,
                            R"({"UserID":")" + user + R"(","PlayerName":"Somebody","Score":)" + std::to_string(score) +
                                R"(,"CountIAP":0})",
                            score);
        }
    });
    const ServerProcess server({"--data", scratch.path});
    Clients clients = NewDevices(server.port, 1, 0);
    wire::ToServer top, own, above;
    top.mutable_find()->set_group("LEADERBOARDS");
    top.mutable_find()->set_order_by_child("Score");
    // Copied before the limit is set, so that `above` has the group and the order but not the last
    // 20.
    above = top;
    top.mutable_find()->set_last(20);
    above.mutable_find()->set_first(1000);
    own.set_read("LEADERBOARDS/user-000000000000000001000007");
    // An empty or failed answer would come quickly and look good, so one that is too short ends
    // the bench.
    const auto ask = [&](const wire::ToServer& message, size_t leastBytes) {
        Require(clients.front().Ask(message).ByteSizeLong() > leastBytes, "the leaderboard has not come");
    };
    return {Median(51, [&] { ask(top, 2000); }), Median(21, [&] {
                // A rank takes two questions: the player's own record, then the entries from a
                // score upwards. The score changes each time, so the same answer is seldom asked
                // for twice. About 50 entries share each score, so even from 19,000 some 50,000
                // follow and the 1,000 asked for are always there.
                above.mutable_find()->set_start_at(chance.Int(0, 19'000));
                ask(own, 50);
                ask(above, 100'000);
            })};
}

// ---- battles

constexpr size_t BATTLES = 2500, PACKET_BYTES = 200;
// 50,000 in all. A battle has two players, so each of them sends 10 a second.
constexpr double PACKETS_A_SECOND = 20.0 * BATTLES;

// The least that passing bytes on can cost: one read and one write. Neighbours in the order of coming are a pair.
class BareRelay {
public:
    BareRelay() {
        // The door is open before the fork, so clients can connect as soon as the constructor is
        // done, even if the child has not yet come to accept. The child stays in Serve, which
        // never returns; the parent closes its own copy of the door.
        const int door = socket(AF_INET, SOCK_STREAM, 0);
        const sockaddr_in place{AF_INET, htons(port), {htonl(INADDR_LOOPBACK)}, {}};
        Require(bind(door, reinterpret_cast<const sockaddr*>(&place), sizeof place) == 0 && listen(door, 4096) == 0 &&
                    (id = fork()) >= 0,
                "the bare relay cannot start");
        if (id == 0) Serve(door);
        close(door);
    }
    ~BareRelay() {
        // The child is waited for after the kill, so that no dead process stays behind.
        kill(id, SIGKILL);
        waitpid(id, nullptr, 0);
    }

    const uint16_t port = FreePort();
    pid_t id = 0;

private:
    [[noreturn]] static void Serve(int door) {
        // Ends the relay with its parent, even if the destructor never runs.
        prctl(PR_SET_PDEATHSIG, SIGKILL);
        const int poll = epoll_create1(0), on = 1;
        for (size_t battle = 0; battle < BATTLES; ++battle) {
            // Braces evaluate from left to right, so two successive connections make a battle.
            // Nothing is passed on until all 5,000 have come.
            const int pair[2] = {accept(door, nullptr, nullptr), accept(door, nullptr, nullptr)};
            for (const int side : {0, 1}) {
                setsockopt(pair[side], IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
                // One 64-bit value holds both ends: the socket to read from in the upper half, its
                // partner in the lower half. The loop below needs no table to find where the bytes
                // go.
                epoll_event event{EPOLLIN, {.u64 = uint64_t(pair[side]) << 32 | uint64_t(pair[1 - side])}};
                epoll_ctl(poll, EPOLL_CTL_ADD, pair[side], &event);
            }
        }
        epoll_event events[128];
        for (char bytes[4096];;)
            for (const epoll_event& event : std::span(events, std::max(0, epoll_wait(poll, events, 128, -1)))) {
                const ssize_t size = recv(int(event.data.u64 >> 32), bytes, sizeof bytes, 0);
                // The first line that closes ends the whole relay. _exit leaves out the exit
                // handlers that came over from the parent with the fork.
                if (size <= 0) _exit(0);
                send(int(event.data.u64), bytes, size_t(size), MSG_NOSIGNAL);
            }
    }
};

struct Relayed {
    double processorSecondsOfPacket, p99Ms;
};

// Each packet ends with the moment at which it was sent, and arrives with `arrivingBytes` in all.
Relayed Relay(const Clients& players, pid_t relay, std::string frame, size_t arrivingBytes) {
    // Sending and receiving share this one thread and one clock, so a delay is simply the time of
    // arrival minus the time in the packet.
    const int poll = epoll_create1(EPOLL_CLOEXEC);
    std::vector<int> sockets;
    for (const RawClient& player : players) {
        epoll_event event{EPOLLIN, {.fd = sockets.emplace_back(player.socket)}};
        epoll_ctl(poll, EPOLL_CTL_ADD, player.socket, &event);
    }
    // Two seconds of traffic, 100,000 packets.
    constexpr size_t PACKETS = size_t(2 * PACKETS_A_SECOND);
    std::vector<double> delays;
    delays.reserve(PACKETS);
    // A multiple of the packet's length, so that even a full buffer ends where a packet ends.
    std::vector<char> bytes(16 * arrivingBytes);
    const double start = Now(), processor = ProcessorSeconds(relay);
    for (size_t sent = 0; delays.size() < PACKETS;) {
        Require(Now() < start + 20, "packets were lost");
        // Sends what the clock asks for, but at most 100 before it reads again, or packets that
        // have arrived would wait and seem slow. After 10 ms 500 are due; with 300 sent, it goes
        // up to 400 and then looks at the sockets.
        const size_t due = std::min({PACKETS, size_t((Now() - start) * PACKETS_A_SECOND), sent + 100});
        for (; sent < due; ++sent) {
            const double now = Now();
            // Overwrites the last 8 bytes of the frame, which belong to the filling of the packet.
            // The receiver reads the same 8 bytes from the end, so the length stays as it was.
            std::memcpy(&frame[frame.size() - sizeof now], &now, sizeof now);
            send(sockets[sent % sockets.size()], frame.data(), frame.size(), MSG_NOSIGNAL);
        }
        epoll_event events[256];
        // Waits a millisecond at most, so that the next packets go out in time.
        for (const epoll_event& event : std::span(events, std::max(0, epoll_wait(poll, events, 256, 1)))) {
            const ssize_t size = recv(event.data.fd, bytes.data(), bytes.size(), 0);
            Require(size > 0 && size_t(size) % arrivingBytes == 0, "a player has lost his line");
            // One read can bring several packets, each with its own time at its end.
            for (size_t end = arrivingBytes; end <= size_t(size); end += arrivingBytes) {
                double sentAt = 0;
                std::memcpy(&sentAt, &bytes[end - sizeof sentAt], sizeof sentAt);
                delays.push_back(Now() - sentAt);
            }
        }
    }
    close(poll);
    std::ranges::sort(delays);
    // Place 99,000 of the 100,000 sorted delays is the 99th percentile, turned from seconds into
    // milliseconds.
    return {(ProcessorSeconds(relay) - processor) / PACKETS, 1000 * delays[PACKETS * 99 / 100]};
}

struct Battles {
    double ratio, p99Ms, bareP99Ms, connectionKb, microseconds;
};

Battles Fight() {
    AllowManyConnections();
    // Forked before any client or server exists, so that the child inherits none of their sockets.
    const BareRelay bare;
    Clients barePlayers, players;
    while (barePlayers.size() < 2 * BATTLES) barePlayers.emplace_back(bare.port);

    const Files::ScratchFolder scratch;
    const ServerProcess server({"--data", scratch.path});
    NewDevices(server.port, 1, 0);
    // Taken once a first device has been served, so that what the server sets up for its first
    // client is not charged to the connections.
    const double kilobytes = ResidentKilobytes(server.Id());
    wire::ToServer ping;
    ping.mutable_ping();
    // Each turn adds 250 battles, so BATTLES must stay a multiple of 250, or there would be more
    // players than on the bare relay.
    for (double lastPing = Now(); players.size() < 2 * BATTLES;) {
        Clients creators = NewDevices(server.port, 250, players.size(), "v1");
        Clients joiners = NewDevices(server.port, 250, players.size() + 250, "v1");
        // All creators have their answers before the first joiner asks, so joiner n finds lobby n
        // with creator n waiting in it.
        for (Clients* side : {&creators, &joiners})
            AskAll(*side, [](size_t n) { return Creating("lobby" + std::to_string(n)); });
        // The news that the other has entered comes as a message of its own. It has to be read
        // here, or it would be taken for the answer to a ping or for a packet.
        for (RawClient& creator : creators) Require(creator.Receive()->room().has_other_entered(), "nobody has joined");
        players.splice(players.end(), creators);
        players.splice(players.end(), joiners);
        // While the rest are still coming, those already here are pinged about every 3 seconds, so
        // that their lines do not stay silent for long.
        if (Now() - lastPing < 3) continue;
        AskAll(players, [&](size_t) { return ping; });
        lastPing = Now();
    }

    wire::ToServer packet;
    packet.set_packet(std::string(PACKET_BYTES, 'x'));
    const std::string frame = RawClient::Frame(packet.SerializeAsString());
    std::vector<double> ratios, delays, bareDelays, microseconds;
    for (int turn = 0; turn < 5; ++turn) {  // by turns, so that both meet the same machine
        // The server's frames come without the 4 bytes of mask that a client's frame carries,
        // while the bare relay returns each frame just as it was sent.
        const Relayed ours = Relay(players, server.Id(), frame, frame.size() - 4);
        const Relayed least = Relay(barePlayers, bare.id, frame, frame.size());
        // 6 us a packet against 2 us on the bare relay would be a ratio of 3.
        ratios.push_back(ours.processorSecondsOfPacket / least.processorSecondsOfPacket);
        microseconds.push_back(ours.processorSecondsOfPacket * 1e6);
        delays.push_back(ours.p99Ms);
        bareDelays.push_back(least.p99Ms);
    }
    // What the server has grown by, shared among its 5,000 connections.
    return {Middle(ratios), Middle(delays), Middle(bareDelays),
            (ResidentKilobytes(server.Id()) - kilobytes) / double(players.size()), Middle(microseconds)};
}

double KilobytesOfTlsConnection() {
    constexpr size_t COUNT = 1000;
    AllowManyConnections();
    const Files::ScratchFolder scratch;
    const ServerProcess server({"--data", scratch.path, "--tls"});
    // Declared before the network and the wires, so it outlives them: their callbacks count into
    // it. It is atomic because they may run on another thread.
    std::atomic<size_t> events = 0;
    const auto count = [&](const std::string&) { ++events; };
    online::Network network;
    std::vector<std::unique_ptr<online::Wire>> wires;
    const auto await = [&](size_t wanted) {
        for (const double start = Now(); events < wanted; std::this_thread::yield())
            Require(Now() < start + 20, "no answer");
    };
    const auto open = [&](size_t wanted) {
        while (wires.size() < wanted) {
            // Each wire brings two events, one after opening and one after the greeting. The tenth
            // thus waits for 19, greets and waits for 20, and no two wires are opened at once.
            wires.push_back(network.Open(*online::Address::Parse(server.address), {count, count, [](auto&) {}}));
            await(2 * wires.size() - 1);
            wires.back()->Send(Greeting("one-device", "v1").SerializeAsString());
            await(2 * wires.size());
        }
        return ResidentKilobytes(server.Id());
    };
    // The first 10 connections bear what is set up only once; only the growth over the next 1,000
    // is divided.
    const double before = open(10);
    return (open(10 + COUNT) - before) / COUNT;
}

template <auto measure>
const auto& Once() {
    // There is one static for each function given as `measure`, so the benches that share a
    // measurement run it once, whichever of them comes first.
    static const auto figures = measure();
    return figures;
}

}  // namespace

// clang-format off
BENCH(server_sign_ins_per_s, "1/s")           { return Once<SignIns>().bySecond; }
BENCH(server_sign_ins_per_processor_s, "1/s") { return Once<SignIns>().byProcessorSecond; }
BENCH(server_saves_per_s, "1/s")              { return Once<Saves>().bySecond; }
BENCH(server_saves_per_processor_s, "1/s")    { return Once<Saves>().byProcessorSecond; }
BENCH(server_saves_on_1_node_per_s, "1/s")    { return SavesOnNodes<1>(); }
BENCH(server_saves_on_2_nodes_per_s, "1/s")   { return SavesOnNodes<2>(); }
BENCH(server_saves_on_3_nodes_per_s, "1/s")   { return SavesOnNodes<3>(); }
BENCH(server_top_ms, "ms")                    { return Once<WithAMillionEntries>().topMs; }
BENCH(server_rank_ms, "ms")                   { return Once<WithAMillionEntries>().rankMs; }
BENCH(server_relay_ratio, "x")                { return Once<Fight>().ratio; }
BENCH(server_relay_us, "us")                  { return Once<Fight>().microseconds; }
BENCH(server_battles_p99_ms, "ms")            { return Once<Fight>().p99Ms; }
BENCH(server_battles_bare_p99_ms, "ms")       { return Once<Fight>().bareP99Ms; }
BENCH(server_connection_kb, "kB")             { return Once<Fight>().connectionKb; }
BENCH(server_connection_tls_kb, "kB")         { return KilobytesOfTlsConnection(); }
// clang-format on

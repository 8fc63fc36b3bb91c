// How players fare while strangers ask the real server for more than their share.
#include <poll.h>
#include <sys/socket.h>

#include <cstring>
#include <list>

#include "Bench.h"
#include "engine/core/Files.h"
#include "server/store/Sql.h"
#include "server/testing/Besiegers.h"
#include "server/testing/ServerProcess.h"

using namespace server;

namespace {

enum class On { Sqlite, Postgres };

double Now() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

// The order of the members matters: the server's arguments need the folder or the cluster, so both
// are built first, and the server ends before the store it uses is taken away.
struct Besieged {
    explicit Besieged(On on)
        : cluster(on == On::Postgres ? std::make_unique<Cluster>(Cluster::Disk::Real) : nullptr),
          server(cluster ? std::vector<std::string>{"--database", cluster->address}
                         : std::vector<std::string>{"--data", scratch.path}) {}
    // Opens the same store that the server works on, for a second connection beside the server's
    // own.
    Storage StorageOfServer() const {
        return cluster ? PostgresStorage(cluster->address) : SqliteStorage(scratch.path);
    }

    const Files::ScratchFolder scratch;
    const std::unique_ptr<Cluster> cluster;
    const ServerProcess server;
};

// Twelve battles, each player with an address of his own.
class Battles {
public:
    // Players 0 and 1 meet in lobby0, 22 and 23 in lobby11. When the second of a pair has entered,
    // the first is sent a message about it, which is read here, or Fight would take it for a
    // packet.
    explicit Battles(uint16_t port) {
        for (int i = 0; i < 24; ++i) {
            RawClient& player = players_.emplace_back(port, "127.0.1." + std::to_string(i + 1));
            player.Upgrade();
            player.Ask(Greeting("player-number-" + std::to_string(i), "v1"));
            player.Ask(Creating("lobby" + std::to_string(i / 2)));
            if (i % 2 == 1) std::prev(players_.end(), 2)->Receive();
        }
        wire::ToServer packet;
        packet.set_packet(std::string(300, 'x'));
        frame_ = RawClient::Frame(packet.SerializeAsString());
    }

    // Milliseconds that each packet has taken. Who loses his line ends it all.
    std::vector<double> Fight(double seconds) {
        std::vector<pollfd> sockets;
        for (const RawClient& player : players_) sockets.push_back({player.socket, POLLIN, 0});
        std::vector<double> delays;
        size_t sent = 0;
        // Sends for `seconds`, then goes on reading until as many packets have arrived as were
        // sent, for at most 30 seconds more. A lost packet thus ends in an exception and not in a
        // better figure.
        for (const double start = Now(); Now() < start + seconds || delays.size() < sent;) {
            if (Now() > start + seconds + 30) throw std::runtime_error("packets were lost");
            // Ten packets a second for each of the 24 players, in turn: half a second after the
            // start, 120 must have gone out. A late turn catches up at once.
            for (; Now() < start + seconds && double(sent) < (Now() - start) * 10 * double(sockets.size()); ++sent) {
                const double now = Now();
                std::memcpy(&frame_[frame_.size() - sizeof now], &now, sizeof now);
                send(sockets[sent % sockets.size()].fd, frame_.data(), frame_.size(), MSG_NOSIGNAL);
            }
            // At most a millisecond, so that sending keeps its pace when nothing arrives.
            poll(sockets.data(), sockets.size(), 1);
            // Hang-ups and errors are passed on too: Take then reads nothing and throws.
            for (const pollfd& socket : sockets)
                if (socket.revents != 0) Take(socket.fd, delays);
        }
        std::ranges::sort(delays);
        return delays;
    }

private:
    void Take(int socket, std::vector<double>& delays) {
        const size_t arriving = frame_.size() - 4;  // without a mask
        char bytes[65'536];
        // Reads at most a whole number of packets, so that a full buffer never cuts one in two. If
        // a packet had 300 bytes, that would be 218 of them, 65,400 bytes.
        const ssize_t size = recv(socket, bytes, sizeof bytes / arriving * arriving, 0);
        if (size <= 0 || size_t(size) % arriving != 0) throw std::runtime_error("a player has lost his line");
        for (size_t end = arriving; end <= size_t(size); end += arriving) {
            double sentAt = 0;
            std::memcpy(&sentAt, &bytes[end - sizeof sentAt], sizeof sentAt);
            delays.push_back(1000 * (Now() - sentAt));
        }
    }

    std::list<RawClient> players_;
    std::string frame_;
};

// All in milliseconds. `slowPacket` is the 95th percentile, the others are medians.
struct Figures {
    double packet, slowPacket, save, signIn;
};

template <On on, int addresses>
Figures BesiegedByReaders() {
    const Besieged besieged(on);
    const uint16_t port = besieged.server.port;
    Besiegers besiegers(port, Besiegers::Way::AskAndLeave, addresses, 20);
    Battles battles(port);
    // Only now, so that the players could connect and enter their lobbies undisturbed.
    besiegers.Begin();
    std::vector<double> saves, signIns;
    // Saves and signs in beside the battles. Until it is joined, only this thread touches `saves`
    // and `signIns`, so they need no lock. They are declared before it, so they outlive it even if
    // Fight throws and the jthread is stopped on the way out.
    std::jthread others([&](std::stop_token stop) {
        RawClient saver(port, "127.0.2.1");
        saver.Upgrade();
        saver.Ask(Greeting("somebody-who-saves"));
        const std::string path = "USER_DATA/" + saver.Ask(AnonymousSignIn()).reply().standing().user();
        const std::string json = R"({"a":")" + std::string(11'000, 'x') + "\"}";
        while (!stop.stop_requested()) {
            saves.push_back(Milliseconds([&] { saver.Ask(Writing(path, json)); }));
            // Times a newcomer's whole way: connecting, upgrading, greeting and signing in. The
            // names go round after 100, so the 101st is newcomer-0 again.
            signIns.push_back(Milliseconds([&] {
                RawClient newcomer(port, "127.0.2.2");
                newcomer.Upgrade();
                newcomer.Ask(Greeting("newcomer-" + std::to_string(signIns.size() % 100)));
                newcomer.Ask(AnonymousSignIn());
            }));
            std::this_thread::sleep_for(std::chrono::milliseconds(100));
        }
    });
    const std::vector<double> delays = battles.Fight(10);
    // Both lists may be read only after the join. The round under way is finished first.
    others.request_stop();
    others.join();
    // Fight returns its delays sorted. Of 2,400, place 1,200 is the median and place 2,280 the
    // 95th percentile.
    return {delays[delays.size() / 2], delays[delays.size() * 95 / 100], Middle(saves), Middle(signIns)};
}

// The most that the server holds while its store hangs.
template <On on, int addresses>
double MegabytesBesiegedByWriters() {
    const Besieged besieged(on);
    Besiegers besiegers(besieged.server.port, Besiegers::Way::WriteWithoutEnd, addresses, addresses == 1 ? 95 : 30);
    // A connection from outside takes an exclusive lock and keeps it, so that the server's writes
    // have to wait. It does so before the siege begins, so that none of the besiegers' writes gets
    // through first.
    const auto hanging = besieged.StorageOfServer().connect();
    hanging->RunScript(on == On::Postgres ? "BEGIN; LOCK TABLE records" : "BEGIN EXCLUSIVE");
    besiegers.Begin();
    double most = 0;
    // Looks every 50 ms for 14 seconds and keeps the highest value; a shorter peak between two
    // looks can be missed.
    for (const double end = Now() + 14; Now() < end; std::this_thread::sleep_for(std::chrono::milliseconds(50)))
        most = std::max(most, ResidentKilobytes(besieged.server.Id()) / 1000);
    // Frees the store before the besiegers and the server are taken down.
    hanging->RunScript("COMMIT");
    return most;
}

// Of a newcomer, while 60 addresses sign in again and again.
double MillisecondsForPassword() {
    const Besieged besieged(On::Sqlite);
    Besiegers besiegers(besieged.server.port, Besiegers::Way::SignIn, 60, 2);
    besiegers.Begin();
    // The siege gets 20 seconds to build up before the first newcomer is timed.
    std::this_thread::sleep_for(std::chrono::seconds(20));
    int count = 0;
    return Median(5, [&] {
        // Each round has a new name and a new address, so no newcomer bears what an earlier one
        // has used up.
        const std::string name = "newcomer" + std::to_string(++count);
        RawClient newcomer(besieged.server.port, "127.0.2." + std::to_string(count));
        newcomer.Upgrade();
        newcomer.Ask(Greeting(name));
        newcomer.Ask(LoggingIn(name, true));
    });
}

template <On on, int addresses>
const Figures& Readers() {
    // One siege for each pair of store and number of addresses: the four benches of a single
    // address on Sqlite read the same figures.
    static const Figures figures = BesiegedByReaders<on, addresses>();
    return figures;
}

}  // namespace

// clang-format off
BENCH(server_besieged_packet_ms, "ms")                { return Readers<On::Sqlite, 1>().packet; }
BENCH(server_besieged_packet_p95_ms, "ms")            { return Readers<On::Sqlite, 1>().slowPacket; }
BENCH(server_besieged_save_ms, "ms")                  { return Readers<On::Sqlite, 1>().save; }
BENCH(server_besieged_sign_in_ms, "ms")               { return Readers<On::Sqlite, 1>().signIn; }
BENCH(server_besieged_password_ms, "ms")              { return MillisecondsForPassword(); }
BENCH(server_besieged_by_20_packet_ms, "ms")          { return Readers<On::Sqlite, 20>().packet; }
BENCH(server_besieged_postgres_packet_ms, "ms")       { return Readers<On::Postgres, 1>().packet; }
BENCH(server_besieged_postgres_packet_p95_ms, "ms")   { return Readers<On::Postgres, 1>().slowPacket; }
BENCH(server_besieged_postgres_save_ms, "ms")         { return Readers<On::Postgres, 1>().save; }
BENCH(server_besieged_postgres_sign_in_ms, "ms")      { return Readers<On::Postgres, 1>().signIn; }
BENCH(server_besieged_postgres_by_20_packet_ms, "ms") { return Readers<On::Postgres, 20>().packet; }
// Each of these four runs a siege of its own, since each yields only one figure.
BENCH(server_besieged_memory_mb, "MB")                { return MegabytesBesiegedByWriters<On::Sqlite, 1>(); }
BENCH(server_besieged_by_20_memory_mb, "MB")          { return MegabytesBesiegedByWriters<On::Sqlite, 20>(); }
BENCH(server_besieged_postgres_memory_mb, "MB")       { return MegabytesBesiegedByWriters<On::Postgres, 1>(); }
BENCH(server_besieged_postgres_by_20_memory_mb, "MB") { return MegabytesBesiegedByWriters<On::Postgres, 20>(); }
// clang-format on

// The real program besieged by strangers: how do its players fare? On loopback addresses, of which the server counts
// all but the first as other people's. CRESTFALL_SOAK=1 makes each siege last as long as on a bad day.
#include <gtest/gtest.h>
#include <sys/socket.h>

#include <atomic>
#include <fstream>
#include <list>
#include <thread>

#include "engine/core/Files.h"
#include "online/link/sockets/Address.h"
#include "server/Checks.h"
#include "server/store/Sql.h"
#include "server/testing/Besiegers.h"
#include "server/testing/ServerProcess.h"

namespace server {
namespace {

using std::chrono::milliseconds;

double Now() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

wire::ToServer Room(const std::function<void(wire::RoomRequest&)>& fill) {
    wire::ToServer message;
    fill(*message.mutable_room());
    return message;
}
const wire::ToServer LEAVE = Room([](auto& room) { room.mutable_leave(); });

// With orCreate the server is to open a room if it finds none to join; without it the answer is
// none_open.
wire::ToServer Searching(bool orCreate) {
    wire::ToServer message = Creating("lobby");
    message.mutable_room()->mutable_search()->set_or_create(orCreate);
    return message;
}

// He looks for an opponent as the game does.
class Player {
public:
    Player(uint16_t port, std::string name, std::string from) : name_(std::move(name)), from_(std::move(from)) {
        Open(port);
    }

    // Says whether he has found somebody who means it, before the AI took over.
    bool FindsOpponent() {
        // Twelve seconds to find a room; GoesOn moves the end to three seconds after he enters an
        // empty one.
        aiComesAt_ = Now() + 12;
        while (Now() < aiComesAt_) {
            std::optional<wire::ToGame> message;
            try {
                // Throws after 300 ms without a message, as set in Open. The ping keeps the line
                // in use, and the loop gets to look at the clock again.
                message = line_->Receive();
            } catch (const std::runtime_error&) {  // silence
                wire::ToServer ping;
                ping.mutable_ping();
                line_->Send(ping);
                continue;
            }
            if (!message || message->has_farewell()) return false;
            // The other's packet proves that he means it. The answer lets the guest succeed too:
            // he sends first on joining, the host replies, and both return true.
            if (message->has_packet()) return line_->Send(Packet());
            // The first reply on a line answers the greeting, and then his request goes out, once.
            // Later replies, such as those to pings, change nothing.
            if (message->has_reply() && !std::exchange(isWelcome_, true)) line_->Send(first_);
            if (message->has_room() && !GoesOn(message->room())) return false;
        }
        return false;
    }

private:
    static wire::ToServer Packet() {
        wire::ToServer message;
        message.set_packet("found");
        return message;
    }

    // Also used to move to another node: the old line is dropped, and with isWelcome_ false the
    // next reply sends first_ again.
    void Open(uint16_t port) {
        line_ = std::make_unique<RawClient>(port, from_);
        const timeval pause{0, 300'000};
        setsockopt(line_->socket, SOL_SOCKET, SO_RCVTIMEO, &pause, sizeof pause);
        line_->Upgrade();
        line_->Send(Greeting(name_, "v1"));
        isWelcome_ = false;
    }

    // Answers a notice; false ends the search. A player on the west node may hear elsewhere,
    // naming a room on the east one: he opens a line there, enters after the greeting, hears
    // joined with another in it, shuts the room and sends his packet.
    bool GoesOn(const wire::RoomNotice& notice) {
        if (notice.has_none_open()) return line_->Send(Searching(true));
        // Error::TooMany ends his search. After another refusal he tries again, since a room can
        // fill up or vanish between search and entry.
        if (notice.has_refused())
            return notice.refused().error() != uint32_t(Error::TooMany) && line_->Send(Searching(true));
        if (notice.has_elsewhere()) {
            first_ = Room([&](auto& room) { room.mutable_enter()->set_room(notice.elsewhere().room()); });
            Open(online::Address::Parse(notice.elsewhere().node())->port);
        } else if (notice.has_joined() && notice.joined().has_other()) {
            // Tested before the plain joined below, which means he is alone.
            isGuest_ = true;
            SetOpen(false);
            line_->Send(Packet());
        } else if (notice.has_other_entered()) {
            SetOpen(false);
        } else if (notice.has_other_left()) {
            // A guest who is abandoned gives up. A host leaves his room, which he has shut, and
            // searches again when the left notice comes.
            return !isGuest_ && line_->Send(LEAVE);
        } else if (notice.has_left()) {
            line_->Send(Searching(false));
        } else if (notice.has_joined()) {
            aiComesAt_ = Now() + 3;
        }
        return true;
    }

    void SetOpen(bool isOpen) {
        line_->Send(Room([&](auto& room) { room.set_visible(isOpen); }));
        line_->Send(Room([&](auto& room) { room.set_open(isOpen); }));
    }

    const std::string name_, from_;
    std::unique_ptr<RawClient> line_;
    wire::ToServer first_ = Searching(false);
    bool isWelcome_ = false, isGuest_ = false;
    double aiComesAt_ = 0;
};

// A line that does one thing over and over, and is made anew whenever the server drops it.
class Stranger {
public:
    using Deed = bool (*)(RawClient& line);  // false: the line is lost

    // The greeting is copied into the thread, which outlives this call. A runtime error just leads
    // to a new line. Destroying the stranger asks the thread to stop and waits for it, which takes
    // until the current deed is done.
    Stranger(uint16_t port, const wire::ToServer& greeting, Deed deed)
        : thread_([=](std::stop_token stop) {
              while (!stop.stop_requested()) {
                  try {
                      // One address for them all, so whatever the server allows an address they
                      // share.
                      RawClient line(port, "127.0.0.9");
                      line.Upgrade();
                      line.Ask(greeting);
                      while (!stop.stop_requested() && deed(line)) {
                      }
                  } catch (const std::runtime_error&) {
                  }
              }
          }) {}

private:
    std::jthread thread_;
};

// Throws away what has come in without waiting for more, so the server's answers do not pile up
// unread. False once LEAVE can no longer be sent, which makes the stranger dial again.
bool PausesAfter(RawClient& line, int pause) {
    std::this_thread::sleep_for(milliseconds(pause));
    char bytes[4096];
    while (recv(line.socket, bytes, sizeof bytes, MSG_DONTWAIT) > 0) {
    }
    return line.Send(LEAVE);
}

bool SearchesAndLeaves(RawClient& line) {
    return line.Send(Searching(false)) && line.Send(LEAVE) && PausesAfter(line, 20);
}

bool Floods(RawClient& line) {
    return line.Send(Searching(true)) && PausesAfter(line, 6);
}

bool EntersAndLeaves(RawClient& line) {
    return line.Ask(Searching(false)).has_room() && PausesAfter(line, 5);
}

bool OpensAndVanishes(RawClient& line) {
    return line.Send(Searching(true)) && PausesAfter(line, 5);
}

bool Flickers(RawClient& line) {
    line.Send(Creating("another-lobby"));
    // Hides the room at i = 0, shows it at 1, and so on: 100 messages each way, ending visible.
    for (int i = 0; i < 200; ++i) line.Send(Room([&](auto& room) { room.set_visible(i % 2 == 1); }));
    return PausesAfter(line, 1000);
}

// The room stands open for 300 ms, time enough for players to walk into it and be left.
bool LuresAndLeaves(RawClient& line) {
    return line.Send(Searching(true)) && PausesAfter(line, 300);
}

using Nodes = std::vector<uint16_t>;

// One stranger for each node, deed and time: two nodes and three deeds give 6, one node and two
// deeds 8 times give 16. The siege lasts as long as the returned list.
std::list<Stranger> Besiege(const Nodes& nodes, std::initializer_list<Stranger::Deed> deeds, int times = 1) {
    static int count = 0;
    std::list<Stranger> strangers;
    for (int i = 0; i < times; ++i)
        for (const uint16_t node : nodes)
            for (const Stranger::Deed deed : deeds)
                strangers.emplace_back(node, Greeting("stranger-" + std::to_string(++count), "v1"), deed);
    return strangers;
}

int CountThoseWhoMeet(const Nodes& nodes, int players = 40) {
    static int count = 0;
    std::atomic<int> met = 0;
    std::vector<std::jthread> threads;
    for (int i = 0; i < players; ++i) {
        threads.emplace_back([&, i, name = "player-" + std::to_string(++count)] {
            // Players alternate between the nodes, so with two nodes a pair may have to meet
            // across them. Host and guest both count: 40 means 20 pairs.
            met += Player(nodes[i % nodes.size()], name, "127.0.1." + std::to_string(i)).FindsOpponent();
        });
        std::this_thread::sleep_for(milliseconds(std::getenv("CRESTFALL_SOAK") ? 500 : 50));
    }
    // Joins the threads, so met is final when it is read.
    threads.clear();
    return met;
}

TEST(Siege, PlayersMeetOnSqlite) {
    const Files::ScratchFolder scratch;
    const ServerProcess server({"--data", scratch.path});
    {
        const auto strangers = Besiege({server.port}, {SearchesAndLeaves, EntersAndLeaves, Flickers});
        EXPECT_EQ(CountThoseWhoMeet({server.port}), 40);
    }
    // Who waits in a room like a player can cost others their match, but only as many as his address vouches for.
    const auto strangers = Besiege({server.port}, {OpensAndVanishes, LuresAndLeaves}, 10);
    EXPECT_GE(CountThoseWhoMeet({server.port}), 36);
}

TEST(Siege, PlayersMeetAndSignInOnTwoNodes) {
    const Cluster cluster;
    const ServerProcess east({"--database", cluster.address}), west({"--database", cluster.address});
    {
        const auto strangers = Besiege({east.port, west.port}, {SearchesAndLeaves, EntersAndLeaves, Flickers});
        EXPECT_EQ(CountThoseWhoMeet({east.port, west.port}), 40);
    }
    // 16 lines against the east node, where the newcomers must still get a line, a greeting and a
    // sign-in within a second.
    const auto strangers = Besiege({east.port}, {Floods, Flickers}, 8);
    for (int newcomer = 0; newcomer < 10; ++newcomer) {
        const double start = Now();
        RawClient line(east.port, "127.0.2.1");
        line.Upgrade();
        line.Ask(Greeting("newcomer-" + std::to_string(newcomer)));
        EXPECT_TRUE(line.Ask(AnonymousSignIn()).reply().has_standing());
        EXPECT_LT(Now() - start, 1);
    }
}

TEST(Siege, WhoSearchesAgainAtOnceHasHisPledgeBack) {
    const Cluster cluster;
    const ServerProcess server({"--database", cluster.address});
    // 30 players open and leave a room 9 times, each from an address of his own and so with an
    // allowance of his own.
    const auto changesHisMind = [&](const std::string& name, const std::string& from) {
        for (int time = 0; time < 9; ++time) {
            RawClient line(server.port, from);
            line.Upgrade();
            line.Ask(Greeting(name, name));
            EXPECT_TRUE(line.Ask(Searching(true)).room().joined().is_created());
            line.Ask(LEAVE);
        }
    };
    std::vector<std::jthread> players;
    for (int i = 0; i < 30; ++i)
        players.emplace_back(changesHisMind, "player-in-two-minds-" + std::to_string(i),
                             "127.0.3." + std::to_string(i));
    players.clear();
    const auto store = PostgresStorage(cluster.address).connect();
    const auto count = [&] {
        return store->Run("SELECT count(*) FROM allowances WHERE name LIKE 'meetings: 127.0.3.%' AND used > 0")[0][0];
    };
    // The answer to LEAVE may come before the allowance is back in the table, so it gets 5 s.
    for (const double end = Now() + 5; count() != "0" && Now() < end;) std::this_thread::sleep_for(milliseconds(10));
    EXPECT_EQ(count(), "0");
}

TEST(Siege, AWrongNameTakesAsMuchWorkAsAWrongPassword) {
    const Files::ScratchFolder scratch;
    const ServerProcess server({"--data", scratch.path});
    RawClient owner(server.port, "127.0.2.1");
    owner.Upgrade();
    owner.Ask(Greeting("the-owners-device"));
    owner.Ask(LoggingIn("Owner", true));
    const auto workFor = [&](const std::string& name) {
        // Measures the server's processor time, not the clock, so other load on the machine
        // matters little. Ask returns after the answer, so the work falls between the two
        // readings.
        const double before = ProcessorSeconds(server.Id());
        EXPECT_EQ(owner.Ask(LoggingIn(name, false)).reply().has_value(), name == "Owner");
        return ProcessorSeconds(server.Id()) - before;
    };
    EXPECT_GT(workFor("Nobody"), workFor("Owner") / 2) << "the time tells which names there are";
}

TEST(Siege, ABattleGoesOnBesideAnAddressThatAsksForTooMuch) {
    const Files::ScratchFolder scratch;
    ServerProcess server({"--data", scratch.path});
    Besiegers besiegers(server.port, Besiegers::Way::AskAndLeave, 1, 20);
    RawClient host(server.port, "127.0.1.1"), guest(server.port, "127.0.1.2");
    for (RawClient* player : {&host, &guest}) {
        player->Upgrade();
        player->Ask(Greeting(player == &host ? "the-hosts-device" : "the-guests-device", "v1"));
        player->Ask(Creating("lobby"));
    }
    host.Receive();
    wire::ToServer packet;
    packet.set_packet("a blow");
    besiegers.Begin();
    std::vector<double> delays;
    for (int i = 0; i < 75; ++i) {
        const double start = Now();
        host.Send(packet);
        ASSERT_TRUE(guest.Receive().value().has_packet());
        delays.push_back(Now() - start);
        std::this_thread::sleep_for(milliseconds(20));
    }
    std::ranges::sort(delays);
    // The middle of 75 sorted delays, at index 37, so a few slow rounds do no harm.
    EXPECT_LT(delays[delays.size() / 2], 0.05);
    EXPECT_EQ(server.End(SIGTERM), 0) << "it works on for nobody who is gone";
}

TEST(Siege, WhatWaitsForAStoreThatHangsFillsNoMemory) {
    const Files::ScratchFolder scratch;
    const ServerProcess server({"--data", scratch.path});
    Besiegers first(server.port, Besiegers::Way::WriteWithoutEnd, 1, 60);
    Besiegers others(server.port, Besiegers::Way::WriteWithoutEnd, 20, 3);
    std::list<RawClient> neighbours;
    // They get their lines and greetings before the store is locked; after that their pings have
    // to be answered while it hangs.
    while (neighbours.size() < 28) {
        RawClient& neighbour = neighbours.emplace_back(server.port, "127.0.5.1");
        neighbour.Upgrade();
        neighbour.Ask(Greeting("neighbour-number-" + std::to_string(neighbours.size()), "v1"));
    }
    const auto hanging = SqliteStorage(scratch.path).connect();
    // Locks the database file against the server until hanging is destroyed, which is before the
    // server is stopped.
    hanging->RunScript("BEGIN EXCLUSIVE");
    first.Begin();
    std::this_thread::sleep_for(milliseconds(500));
    others.Begin();  // now the first holds far more than his share
    double most = 0;
    wire::ToServer ping;
    ping.mutable_ping();
    for (const double end = Now() + 2; Now() < end; std::this_thread::sleep_for(milliseconds(20))) {
        // Looks at the memory again and again, because the peak counts, not the state at the end.
        most = std::max(most, ResidentKilobytes(server.Id()));
        for (RawClient& neighbour : neighbours)
            ASSERT_TRUE(neighbour.Ask(ping).has_reply()) << "a battle behind the same address has lost its line";
    }
    if (IS_MEMORY_OWN) EXPECT_LT(most, 150'000);
}

TEST(Siege, PasswordsLeaveRoomInASmallContainer) {
    const Files::ScratchFolder scratch;
    const ServerProcess server({"--data", scratch.path});
    Besiegers stranger(server.port, Besiegers::Way::SignIn, 1, 12);
    stranger.Begin();
    double most = 0;
    for (const double end = Now() + 2; Now() < end; std::this_thread::sleep_for(milliseconds(5)))
        most = std::max(most, ResidentKilobytes(server.Id()));
    // Without this floor the ceiling below would hold even if no password had been worked on.
    EXPECT_GT(most, 64'000) << "none was checked";
    if (IS_MEMORY_OWN) EXPECT_LT(most, 320'000);
}

TEST(Siege, AnAddressThatReadsNothingHoldsLittleMemory) {
    const Files::ScratchFolder scratch;
    const std::string data = scratch.path / "data", tables = scratch.path / "tables";
    std::filesystem::create_directory(tables);
    // The temporary stream is closed at the end of this statement, so publish reads a complete
    // file.
    std::ofstream(tables + "/large.tsv") << std::string(2'900'000, 'x') << "\n";
    ASSERT_EQ(ServerProcess::Operate({"publish", tables, "--version", "9", "--data", data}), 0);
    const ServerProcess server({"--data", data});
    wire::ToServer download;
    download.mutable_download()->set_path("DESIGNS/9/gdab");
    download.mutable_download()->set_most_bytes(5'000'000);

    // Taken before the lines exist, so their own cost counts as growth. If 90 answers of 2.9 MB
    // were held in full, that would be 261 MB, against the 80 MB allowed.
    const double before = ResidentKilobytes(server.Id());
    std::list<RawClient> lines;
    while (lines.size() < 90) {
        RawClient& line = lines.emplace_back(server.port, "127.0.0.9");
        line.Upgrade();
        line.Ask(Greeting("stranger-" + std::to_string(lines.size())));
    }
    for (RawClient& line : lines) line.Send(download);
    // Waits for the growth to fall to the limit and says whether it did in time. The pings keep
    // the lines from looking idle, while nothing is read from them.
    const auto settlesAt = [&](double kilobytes, double seconds) {
        wire::ToServer ping;
        ping.mutable_ping();
        const double end = Now() + seconds;
        while (ResidentKilobytes(server.Id()) - before > kilobytes && Now() < end) {
            for (RawClient& line : lines) line.Send(ping);
            std::this_thread::sleep_for(milliseconds(500));
        }
        return Now() < end;
    };
    EXPECT_TRUE(settlesAt(80'000, 6));
    if (std::getenv("CRESTFALL_SOAK") == nullptr) return;
    EXPECT_TRUE(settlesAt(15'000, 20)) << "who takes nothing for 10 s is gone";
}

}  // namespace
}  // namespace server

// The real program over real sockets.
#include <gmock/gmock.h>

#include <atomic>

#include "Checkout.h"
#include "Seekers.h"
#include "engine/core/Files.h"
#include "engine/core/Random.h"
#include "online/link/sockets/Address.h"
#include "server/Limits.h"
#include "server/store/Sql.h"
#include "server/testing/RawClient.h"
#include "server/testing/ServerProcess.h"

namespace online {
namespace {

using server::RawClient;
using server::ServerProcess;
using testing::HasSubstr;
using testing::StartsWith;

struct Program : Seekers {
    // Says the gift that reaches a listener when the command line gives one.
    std::string HearGift(Device& device, const std::string& storeOption, const std::string& store) {
        // The listener is not stopped and may be called after this function has returned, so it
        // shares ownership of what it writes to. The outer optional says that something was heard,
        // the inner one that there is a gift. Waiting for the first answer before the command is
        // given makes sure that the gift travels to a listener who is already there.
        const auto heard = std::make_shared<std::optional<Json>>();
        device->Listen("GIFT_USER/" + device.id, [heard](const Result<Json>& value) { heard->emplace(value.value); });
        Until([&] { return heard->has_value(); });
        EXPECT_EQ(ServerProcess::Operate({"gift", device.id, "--gems", "7", storeOption, store}), 0);
        Until([&] { return (*heard)->has_value(); });
        return ***heard;
    }

    // The servers that one test starts after each other share this folder, so a later one finds
    // what an earlier one has stored.
    const std::string data = scratch.path / "data";
};

TEST_F(Program, ServesOverTlsHearsTheOperatorAndEndsOnASignal) {
    ServerProcess server({"--data", data, "--tls"});
    Device &ann = NewUser(server.address), &bob = NewDevice(server.address);
    EXPECT_EQ(Get(ann, "/health").body, "ok");
    EXPECT_THAT(HearGift(ann, "--data", data), HasSubstr(R"("add_gem":7)"));
    EXPECT_TRUE(Get(ann, "/deleteGift?uid=" + ann.id).Ok());
    EXPECT_TRUE(Ask(bob, &Link::LogInSocial, "Bob", "long enough", true).Ok());

    // The file has exactly the greatest size allowed, so this also shows that the limit itself
    // still passes.
    const std::string path = "USERS/" + ann.User() + "/large", large(server::limits::FILE_BYTES, 'x');
    EXPECT_TRUE(Ask(ann, &Link::Upload, path, large).Ok());
    EXPECT_TRUE(Ask(ann, &Link::Download, path, large.size()).value == large);
    Seeker &first = NewSeeker(ann), &second = NewSeeker(bob);
    Pair(first, second);
    kill(server.Id(), SIGHUP);  // its terminal is closed
    ExpectToTalk(second, first);

    EXPECT_EQ(server.End(SIGTERM), 0);
    Until([&] { return !ann->IsReachable() && first.HasHeard("disconnected"); });
    // The same port and the same store let the devices come back by themselves. The address names
    // the certificate, so a new one would both change the address and shut out the games that know
    // the old one.
    const ServerProcess again({"--data", data, "--tls", "--port", std::to_string(server.port)});
    EXPECT_EQ(again.address, server.address) << "it keeps its certificate";
    Until([&] { return ann->IsReachable(); });
    EXPECT_TRUE(Ask(ann, &Link::Download, path, large.size()).Ok());
}

TEST_F(Program, ItsAddressIsOneThatPlayersCanUse) {
    const std::pair<std::string, std::string> NAMES[] = {{"localhost", "localhost:PORT"},
                                                         {"localhost:443", "localhost:443"},
                                                         {"::1", "[::1]:PORT"},
                                                         {"[::1]:443", "[::1]:443"}};
    for (const auto& [name, address] : NAMES) {
        const ServerProcess server({"--data", data, "--host", name});
        // Where the port is left open, only the part before it is compared, such as "localhost:".
        // Without PORT in the text, find gives npos, and the whole address has to agree.
        EXPECT_EQ(server.address.substr(0, address.find("PORT")), address.substr(0, address.find("PORT")));
    }
    for (const char* none : {"https://example.org", "example.org/", "a b", "example.org:x", ""})
        EXPECT_EQ(ServerProcess::Operate({"--data", data, "--host", none}), 2) << none;
}

// It holds no game, and has to know all tables that the games read.
TEST_F(Program, PublishesOnlyTablesThatGamesTake) {
    const std::filesystem::path tables = scratch.path / "tables";
    std::filesystem::copy(std::string(SOURCES) + "/assets/tables", tables);
    const auto publish = [&] { return ServerProcess::Operate({"publish", tables, "--data", data}); };
    // One file is changed, the set is offered, and the file is put back, so that the cases do not
    // add up. A file that was not there reads as empty and is removed again. The last publish
    // shows that the folder is whole once more.
    const auto isRefusedWith = [&](const char* name, const std::function<std::string(std::string)>& change) {
        const std::filesystem::path file = tables / name;
        const std::string whole = Files::Read(file).value_or("");
        Files::Write(file, change(whole));
        const bool isRefused = publish() != 0;
        whole.empty() ? void(std::filesystem::remove(file)) : void(Files::Write(file, whole));
        return isRefused;
    };
    EXPECT_EQ(publish(), 0);
    // The character after the first line break is the first one of the first row, so the header
    // stays right and only a value is wrong. The next case keeps the header alone.
    EXPECT_TRUE(isRefusedWith("ai_level.tsv", [](std::string text) {
        text[text.find('\n') + 1] = 'x';
        return text;
    }));
    EXPECT_TRUE(isRefusedWith("Battlefield.tsv", [](const auto& text) { return text.substr(0, text.find('\n') + 1); }));
    EXPECT_TRUE(isRefusedWith("ai_levels.tsv", [](const auto&) { return "id:int\n1\n"; })) << "nobody reads it";
    EXPECT_EQ(publish(), 0);
}

TEST_F(Program, AServerThatCannotProveItselfIsRefusedInOneLine) {
    const ServerProcess tls({"--data", data, "--tls"}), plain({"--data", data});
    // The part after the slash is the certificate that the server must show. Having one demands
    // TLS, so the plain server fails for not speaking it and the other for showing a different
    // certificate. Without that part a loopback address is spoken to in the clear, and the TLS
    // server is not reached either.
    const std::string place = "127.0.0.1:" + std::to_string(tls.port), wrong = "/" + std::string(64, 'a');
    EXPECT_EQ(NewDevice(place + wrong)->WhyUnreachable(), place + ": its certificate is not one that we trust");
    EXPECT_EQ(NewDevice(plain.address + wrong)->WhyUnreachable(), plain.address + ": it does not speak TLS");
    EXPECT_FALSE(NewDevice(place)->IsReachable());
    EXPECT_THAT(NewDevice("127.0.0.1:" + std::to_string(server::FreePort()))->WhyUnreachable(), HasSubstr("refused"));

    Device& device = NewDevice();
    EXPECT_THAT(Get(device, "https://" + place + "/health").message, HasSubstr("certificate")) << "no root signed it";
    EXPECT_EQ(Get(device, "http://" + plain.address + "/deleteGift").status, 401) << "a stranger gets no session";
    // A plain address that is not on this machine is refused as malformed, so nothing is sent
    // there in the clear.
    EXPECT_EQ(Get(device, "http://example.org/").error, Error::Malformed);
    const auto post = [&](auto done) { device->Post("http://" + plain.address + "/form", {{"a", "b c"}}, done); };
    EXPECT_EQ(Await<HttpAnswer>(post).status, 405);
}

TEST_F(Program, ACertificateThatTheSystemTrustsHoldsForItsNameOnly) {
    const std::string chain = scratch.path / "chain.pem", key = scratch.path / "key.pem";
    const std::string make =
        "openssl req -x509 -newkey ec -pkeyopt ec_paramgen_curve:P-256 -noenc -subj /CN=test "
        "-addext subjectAltName=DNS:localhost 2>/dev/null -out " +
        chain + " -keyout " + key;
    ASSERT_EQ(std::system(make.c_str()), 0);
    const ServerProcess server({"--data", data, "--certificate", chain, "--key", key});
    const std::string rest = ":" + std::to_string(server.port) + "/health";
    // The game reaches the server before the system has been told to trust the certificate, so its
    // own link does not depend on the system's roots.
    Device& device = NewDevice(server.address);
    EXPECT_TRUE(device->IsReachable());
    setenv("SSL_CERT_FILE", chain.c_str(), 1);
    EXPECT_EQ(Get(device, "https://localhost" + rest).body, "ok");
    EXPECT_THAT(Get(device, "https://127.0.0.1" + rest).message, HasSubstr("certificate"));
    unsetenv("SSL_CERT_FILE");
}

TEST(Addresses, OnlyTheLoopbackAddressIsSpokenToInTheClear) {
    const std::string fingerprint(64, 'f');
    for (const char* plain : {"localhost", "127.0.0.9:1", "[::1]:7717"})
        EXPECT_FALSE(Address::Parse(plain)->isTls) << plain;
    // The second name merely begins like a loopback address and belongs to somebody's domain, so
    // the whole host has to be compared. A fingerprint asks for TLS even on localhost.
    for (const std::string& tls :
         std::vector<std::string>{"example.org", "127.0.0.1.example.org", "localhost/" + fingerprint})
        EXPECT_TRUE(Address::Parse(tls)->isTls) << tls;
    // Ports run from 1 to 65535, so both neighbours of that range are tried. The line break
    // matters because a host goes into the text of a request, where it could begin a header of its
    // own.
    for (const char* none :
         {"", ":1", "a:0", "a:65536", "a:b", "a b", "a/abc", "[::1", "[::1]x1", "https://a", "a\r\nb"})
        EXPECT_EQ(RouteTo(none).error, Error::Malformed) << none;
    // An empty path becomes "/" in front of the query, and the fragment is cut off, since it is
    // meant for the client and is not sent.
    EXPECT_EQ(Url::Parse("https://example.org?a=b#c")->target, "/?a=b");
    EXPECT_FALSE(Url::Parse("https://example.org/a b\r\nauth: c"));
}

TEST_F(Program, WhatIsNoGameIsShownTheDoorWhileOthersPlayOn) {
    const ServerProcess server({"--data", data});
    Device& bystander = NewUser(server.address);
    // These two stop in the middle of a request and of a message and stay open during all that
    // follows. They must not hold up the others.
    RawClient halfRequest(server.port), halfMessage(server.port);
    halfRequest.SendBytes("GET /hea");
    halfMessage.Upgrade();
    halfMessage.SendBytes(RawClient::Frame(std::string(999, 'x')).substr(0, 99));

    // The last request never reaches the blank line that ends its headers. The server has to
    // answer when they grow too long and not wait for an end that does not come.
    const std::pair<std::string, const char*> REQUESTS[] = {
        {"\x16\x03\x01 nonsense\r\n\r\n", "HTTP/1.1 400"},
        {"GET /../../etc/passwd HTTP/1.1\r\n\r\n", "HTTP/1.1 404"},
        {"DELETE /health HTTP/1.1\r\n\r\n", "HTTP/1.1 405"},
        {"GET /health HTTP/1.1\r\nauth: " + std::string(4100, 'a'), "HTTP/1.1 431"},
    };
    for (const auto& [request, answer] : REQUESTS) {
        RawClient client(server.port);
        client.SendBytes(request);
        EXPECT_THAT(client.ReceiveUntilClosed(), StartsWith(answer));
    }

    // Each of these would go on for ever.
    const auto many = [](const std::string& frame) {
        std::string frames;
        while (frames.size() < 60'000) frames += frame;
        return frames;
    };
    const std::string opening = RawClient::Frame("x", 0x02);
    const std::pair<std::string, std::string> ENDLESS[] = {
        {"\x82\xff\x7f\xff\xff\xff\xff\xff\xff\xff", many("x")},          // huge
        {opening, many(RawClient::Frame(std::string(9999, 'x'), 0x00))},  // never finished
        {opening, many(RawClient::Frame("", 0x00))},                      // never growing
        {"", many(RawClient::Frame(std::string(125, 'x'), 0x8a))},        // only control frames
    };
    for (const auto& [first, more] : ENDLESS) {
        RawClient client(server.port);
        client.Upgrade();
        client.SendBytes(first);
        // Sending fails once the server has hung up. If it did not, a thousand pieces of 60,000
        // bytes, 60 MB, would go through.
        int sent = 0;
        while (sent < 1000 && client.SendBytes(more)) ++sent;
        EXPECT_LT(sent, 1000);
    }
    EXPECT_TRUE(Ask(bystander, &Link::Write, "USERS/" + bystander.User(), "{}").Ok());

    if (std::getenv("CRESTFALL_SOAK") == nullptr) return;  // their time is up after ten seconds
    halfRequest.ReceiveUntilClosed();
    EXPECT_EQ(Error(halfMessage.Receive().value().farewell().error()), Error::TimedOut);
}

TEST_F(Program, ACrowdBehindOneAddressMayOpenMoreLines) {
    for (const size_t crowd : {1, 2}) {
        const ServerProcess server({"--data", data, "--crowd", std::to_string(crowd)});
        std::list<RawClient> lines;
        // The lines stay in the list, because one that ended would free its place. The first
        // refused line is in the list as well, hence the 1 that is added: a crowd of 2 gives twice
        // the limit and one more.
        while (lines.size() < 250 && lines.emplace_back(server.port, "127.0.0.9").Upgrade()) {
        }
        EXPECT_EQ(lines.size(), crowd * server::limits::LINES_OF_ORIGIN + 1);
    }
}

TEST_F(Program, ItsOwnMachineIsNoStrangerUnderAnyAddress) {
    const ServerProcess server({"--data", data, "--listen", "127.0.0.5"});
    // The caller from the server's own address gets all 150 lines. The other one is just as local
    // by its number but counts as a stranger and is stopped earlier.
    for (const std::string from : {"127.0.0.5", "127.0.0.9"}) {
        std::list<RawClient> lines;
        while (lines.size() < 150 && lines.emplace_back(server.port, from, "127.0.0.5").Upgrade()) {
        }
        EXPECT_EQ(lines.size() == 150, from == "127.0.0.5");
    }
}

TEST_F(Program, AReaderThatNeverReadsIsDropped) {
    const ServerProcess server({"--data", data});
    Device& writer = NewUser(server.address);
    const std::string path = "USER_DATA/" + writer.User();
    // The reader signs in with this address and so becomes the same user as the writer, which lets
    // him listen to the writer's own data.
    Ask(writer, &Link::LinkCredential, Credential{Credential::Kind::Email, "a@example.org", "long enough"});

    RawClient reader(server.port);
    reader.Upgrade();
    reader.Ask(server::Greeting("never-reads"));
    wire::ToServer message;
    message.mutable_sign_in()->set_kind(wire::Credential::EMAIL);
    message.mutable_sign_in()->set_name("a@example.org");
    message.mutable_sign_in()->set_secret("long enough");
    reader.Ask(message);
    message.mutable_listen()->set_path(path);
    // The listeners all hang on one path, so a single save has to be sent to the reader once for
    // each of them. That makes much output out of little input.
    for (uint32_t listener = 0; listener < server::limits::LISTENERS; ++listener) {
        message.mutable_listen()->set_listener(listener);
        reader.Ask(message);
    }

    constexpr int SAVES = 8;  // 64 MB for the reader
    const double before = server::ResidentKilobytes(server.Id());
    for (int save = 0; save < SAVES; ++save)
        EXPECT_TRUE(Ask(writer, &Link::Write, path, R"({"a":")" + std::string(500'000, char('a' + save)) + "\"}").Ok());
    // Eight saves of half a megabyte are 4 MB for each listener. If the server kept everything for
    // a reader who takes nothing, it would grow by the whole amount; less than half of that is
    // allowed, so it has to give the reader up.
    if (server::IS_MEMORY_OWN) EXPECT_LT(server::ResidentKilobytes(server.Id()) - before, 30'000);
    EXPECT_LT(reader.ReceiveUntilClosed().size(), 20'000'000u);
}

// CRESTFALL_SOAK=1 makes it 200 kills.
TEST_F(Program, WhatWasConfirmedSurvivesAKill) {
    const int kills = std::getenv("CRESTFALL_SOAK") != nullptr ? 200 : 4;
    // Each thread touches only the element of its own device, and all threads are joined before
    // the next round reads them, so no lock is needed.
    std::array<int, 8> confirmed{};  // the last save of each device
    std::array<std::string, 8> users;
    Random chance(7);
    for (int round = 0; round <= kills; ++round) {
        ServerProcess server({"--data", data});
        std::atomic<size_t> saving = 0;
        const auto play = [&](size_t device) {
            RawClient client(server.port);
            client.Upgrade();
            client.Ask(server::Greeting("device-number-" + std::to_string(device)));
            const std::string user = client.Ask(server::AnonymousSignIn()).reply().standing().user();
            wire::ToServer read;
            read.set_read("USER_DATA/" + user);
            int kept = 0;
            std::sscanf(client.Ask(read).reply().value().c_str(), R"({"save":%d)", &kept);
            // The kill may fall between the storing of a save and its answer, so one more than was
            // confirmed is right: after 41, both 41 and 42 may be found. A lower number would be a
            // confirmed save that was lost.
            EXPECT_TRUE(kept == confirmed[device] || kept == confirmed[device] + 1) << kept << " " << confirmed[device];
            EXPECT_TRUE(round == 0 || user == users[device]);
            users[device] = user;
            for (confirmed[device] = kept;; ++confirmed[device]) {
                const std::string json =
                    R"({"save":)" + std::to_string(confirmed[device] + 1) + std::string(9000, ' ') + "}";
                const wire::ToGame answer = client.Ask(server::Writing(read.read(), json));
                // Each device is counted once, at its first answer. This comes before the check
                // for failure, so a device whose first save fails is counted too, and the wait
                // below cannot hang.
                if (confirmed[device] == kept) ++saving;
                if (!answer.has_reply() || answer.reply().has_failure()) return;
            }
        };
        std::vector<std::jthread> devices;
        for (size_t device = 0; device < confirmed.size(); ++device) devices.emplace_back(play, device);
        while (saving < devices.size()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        // By now each device has had an answer, and the kill falls at a chance moment of up to 40
        // milliseconds later, while they go on saving.
        std::this_thread::sleep_for(std::chrono::microseconds(chance.Int(0, 40'000)));
        EXPECT_EQ(server.End(SIGKILL), 128 + SIGKILL);
    }
    EXPECT_GT(confirmed[0], kills);
}

TEST_F(Program, TwoNodesServeTheSamePlayers) {
    const server::Cluster cluster;
    // Both nodes share one database, and the two devices sign in to the same user through
    // different ones. What is written on the east node must therefore reach a listener on the west
    // node.
    ServerProcess east({"--database", cluster.address, "--tls"}), west({"--database", cluster.address, "--tls"});
    Device &ann = NewDevice(east.address), &bob = NewDevice(west.address);
    Ask(ann, &Link::SignIn, Credential{Credential::Kind::NewEmail, "a@example.org", "long enough"});
    Ask(bob, &Link::SignIn, Credential{Credential::Kind::Email, "a@example.org", "long enough"});
    const std::string path = "USER_DATA/" + ann.User();
    Json heard;
    bob->Listen(path, [&](const Result<Json>& value) { heard = value.value; });
    EXPECT_THAT(HearGift(bob, "--database", cluster.address), HasSubstr(R"("add_gem":7)"));
    Ask(ann, &Link::Write, path, R"({"Level":3})");
    Until([&] { return heard == R"({"Level":3})"; });

    for (int round = 0; round < 10; ++round) {  // in the same instant
        Seeker &first = NewSeeker(NewDevice(east.address)), &second = NewSeeker(NewDevice(west.address));
        // A version of its own for each round keeps the pair from being matched with anybody left
        // from an earlier one.
        first.version = second.version = "round" + std::to_string(round);
        first.Search();
        second.Search();
        Until([&] { return first.IsPaired() && second.IsPaired(); });
        ExpectToTalk(first, second);
        seekers.clear();
    }

    Seeker &onTheDeadNode = NewSeeker(ann), &survivor = NewSeeker(bob);
    onTheDeadNode.Search();
    Until([&] { return onTheDeadNode.HasHeard("joined"); });
    east.End(SIGKILL);
    survivor.Search();
    Until([&] { return survivor.HasHeard("joined"); });
    // The room of the killed node is still in the store, so the survivor is first sent to it. He
    // has to notice that its master is gone and open a room of his own instead of waiting there.
    EXPECT_EQ(survivor.heard, "master gone created joined ");
}

TEST_F(Program, TwoWhomTheServersEndHasPartedMeetAgain) {
    // The loop goes beyond the number of meetings that an address is allowed, with one store
    // throughout. Had the server's own end been charged to the players, by a signal or by a kill,
    // the last rounds would fail.
    for (int64_t end = 0; end < server::limits::MEETINGS_OF_ORIGIN.most + 2; ++end) {
        ServerProcess server({"--data", data});
        RawClient ann(server.port, "127.0.0.5"), bob(server.port, "127.0.0.6");
        for (RawClient* line : {&ann, &bob}) {
            line->Upgrade();
            line->Ask(server::Greeting(line == &ann ? "anns-device" : "bobs-device", "v1"));
        }
        ann.Ask(server::Creating("lobby"));
        EXPECT_TRUE(bob.Ask(server::Creating("lobby")).room().joined().has_other()) << end;
        server.End(end % 2 ? SIGKILL : SIGTERM);
    }
}

TEST_F(Program, ANodeThatStopsLetsItsBattlesEnd) {
    ServerProcess server({"--data", data, "--patience", "60"});
    Device &ann = NewDevice(server.address), &bob = NewDevice(server.address);
    Seeker &first = NewSeeker(ann), &second = NewSeeker(bob), &third = NewSeeker(NewDevice(server.address));
    Pair(first, second);
    kill(server.Id(), SIGTERM);
    // While it waits for its battles the node reports 503, which tells others to send nobody here.
    // The pair can still talk, but a new search is refused.
    Until([&] { return Get(ann, "/health").status == 503; });
    ExpectToTalk(second, first);
    third.Search();
    Until([&] { return third.HasHeard("refused"); });
    // The node may end as soon as the last room is empty. It must not sit out the rest of its
    // patience.
    first.client.LeaveRoom();
    second.client.LeaveRoom();
    EXPECT_EQ(server.End(0), 0);
}

TEST_F(Program, AStoreThatHangsIsSeenAndNotWaitedForForEver) {
    const server::Cluster cluster;
    ServerProcess server({"--database", cluster.address});
    Device& device = NewDevice(server.address);
    EXPECT_EQ(Get(device, "/health").status, 200);
    const auto hanging = server::PostgresStorage(cluster.address).connect();
    // The transaction is left open, so the lock stays for as long as this connection lives, and
    // the server's queries on that table wait.
    hanging->RunScript("BEGIN; LOCK TABLE users");
    Until([&] { return Get(device, "/health").status == 503; });
    // The server must end even though its store does not answer, and the exit code 1 instead of 0
    // says that it did not end in good order.
    EXPECT_EQ(server.End(SIGTERM), 1);
}

}  // namespace
}  // namespace online

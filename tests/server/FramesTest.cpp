// The real program, and strangers whose frames no game would send. CRESTFALL_SOAK=1 makes it 5,000 lines each.
#include <gtest/gtest.h>
#include <sys/socket.h>

#include <list>
#include <thread>

#include "engine/core/Files.h"
#include "server/Limits.h"
#include "server/testing/RawClient.h"
#include "server/testing/ServerProcess.h"
#include "server/testing/WildFrames.h"

namespace server {
namespace {

struct Frames : testing::TestWithParam<bool> {
    Frames() : server({"--data", folder.path, isTls ? "--tls" : "--crowd=1"}), player(NewLine()) {
        player->Ask(Greeting("an-honest-player"));
        // Counted with the honest player already connected, so his line belongs to the baseline.
        filesBefore = OpenFiles(server.Id());
    }

    std::unique_ptr<RawClient> NewLine(const std::string& from = "127.0.0.1") {
        auto line = std::make_unique<RawClient>(server.port, from, "127.0.0.1", isTls);
        return line->Upgrade() ? std::move(line) : nullptr;
    }

    bool IsServed() { return player->Ask(ping).has_reply(); }

    // All lines that an address may have are free for it again.
    void ExpectNothingIsLeftOf(const std::string& address) {
        // Closing takes the server a moment, so it gets up to about 5 seconds (500 x 10 ms).
        for (int i = 0; i < 500 && OpenFiles(server.Id()) > filesBefore; ++i)
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
        EXPECT_LE(OpenFiles(server.Id()), filesBefore);
        // A refused line comes back null, ends the loop and stays at the back of the list. So if
        // the server still counted old lines, the limit would be reached early and the last entry
        // would be null.
        std::list<std::unique_ptr<RawClient>> lines;
        while (lines.size() < limits::LINES_OF_ORIGIN && lines.emplace_back(NewLine(address))) {
        }
        EXPECT_TRUE(lines.back()) << lines.size();
    }

    // Declared in the order they depend on: the server is started with isTls and folder, and
    // player connects to the server.
    const bool isTls = GetParam();
    const Files::ScratchFolder folder;
    const ServerProcess server;
    const std::unique_ptr<RawClient> player;
    wire::ToServer ping = [] {
        wire::ToServer message;
        message.mutable_ping();
        return message;
    }();
    size_t filesBefore = 0;
};

// The server refuses the first frame of each, and is still saying goodbye when it finds the others.
TEST_P(Frames, BehindARefusalDoNoHarm) {
    const std::string refused = RawClient::Frame(std::string(1528, 'x'));  // as much as is read at once
    // The first is a message in three parts: 0x02 opens it, 0x00 goes on, 0x80 ends it. The second
    // is a whole frame without the mask that WebSocket demands of clients.
    const std::string REST[] = {RawClient::Frame("a", 0x02) + RawClient::Frame("a", 0x00) + RawClient::Frame("b", 0x80),
                                RawClient::Frame("no mask", 0x82, false)};
    for (int kind = 0; kind < 2; ++kind) {
        const std::string from = "127.0.0." + std::to_string(8 + kind);
        std::list<std::unique_ptr<RawClient>> lines;
        for (size_t i = 0; i < limits::LINES_OF_ORIGIN - 10; ++i) {
            RawClient& line = *lines.emplace_back(NewLine(from));
            if (isTls) line.SendBytes(refused), line.SendBytes(REST[kind]);
            if (!isTls) line.SendBytes(refused + REST[kind]);
            ASSERT_TRUE(IsServed()) << "kind " << kind;
        }
        lines.clear();
        ExpectNothingIsLeftOf(from);
    }
}

TEST_P(Frames, OfAnyKindDoNoHarm) {
    const unsigned lines = std::getenv("CRESTFALL_SOAK") != nullptr ? 5000 : 150;
    double warm = 0;
    std::string from;
    for (unsigned i = 0; i < lines; ++i) {
        // Ninety lines share an address before the next is taken: with 150 lines, 0 to 89 come
        // from one and 90 to 149 from another.
        from = "127.0.9." + std::to_string(i / 90 % 250);
        const std::string device = "device-number-" + std::to_string(i);
        const auto line = NewLine(from);
        ASSERT_TRUE(line) << "line " << i;
        WildFrames frames(
            i, true,
            {Greeting(device).SerializeAsString(), Greeting(device, "v1").SerializeAsString(),
             AnonymousSignIn().SerializeAsString(), ping.SerializeAsString(), Creating("lobby").SerializeAsString()});
        if (frames.OneIn(3)) line->Ask(Greeting(device));
        // A failed send ends the loop early, since the server may have closed the line by then.
        for (size_t packets = 1 + frames.Below(5); packets > 0 && line->SendBytes(frames.NextPacket()); --packets)
            if (frames.OneIn(3)) std::this_thread::sleep_for(std::chrono::microseconds(frames.Below(400)));
        // Only the sending half is closed: the server sees the end but can still write.
        if (frames.OneIn(4)) shutdown(line->socket, SHUT_WR);
        ASSERT_TRUE(IsServed()) << "line " << i;
        // Measured after a third of the lines (number 50 of 150), so that what is set up once at
        // the start is not taken for growth.
        if (i == lines / 3) warm = ResidentKilobytes(server.Id());
    }
    ExpectNothingIsLeftOf(from);
    if (IS_MEMORY_OWN) EXPECT_LT(ResidentKilobytes(server.Id()) - warm, 10'000);
    if (lines > 150) std::printf("memory: %.0f kB, then %.0f\n", warm, ResidentKilobytes(server.Id()));
}

INSTANTIATE_TEST_SUITE_P(, Frames, testing::Bool(),
                         [](const auto& isTls) { return isTls.param ? "OverTls" : "InTheClear"; });

}  // namespace
}  // namespace server

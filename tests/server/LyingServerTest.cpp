// Two real games in a duel. What the server says to one of them is bent on its way, again and again: its line is lost,
// it comes back, and the battle goes on, with the other one or the AI. CRESTFALL_SOAK=1 makes it thirty duels.
#include <gtest/gtest.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>

#include "engine/core/Files.h"
#include "online/link/sockets/Network.h"
#include "server/testing/LyingRelay.h"
#include "server/testing/RawClient.h"
#include "server/testing/ServerProcess.h"

namespace server {

TEST(LyingServer, EndsNoGame) {
    const int duels = std::getenv("CRESTFALL_SOAK") != nullptr ? 30 : 1;
    const Files::ScratchFolder folder;
    const std::string store = folder.path / "server";
    ASSERT_EQ(ServerProcess::Operate({"set", "Find_match_bot_low_level", "0", "--data", store}), 0);
    const ServerProcess realm({"--data", store});
    const LyingRelay liar(realm.port, LyingRelay::UNTIL_BATTLE);

    const auto play = [&](int side, uint16_t port) {
        std::string script = "beside 127.0.0.1:" + std::to_string(port) + " " + (folder.path / "frames").string() +
                             " " + std::to_string(side) + "; wait 0.5; pace 8";
        for (int i = 0; i < duels; ++i)
            script += "; tap FightBtn; fight 40; decide lose; wait 3; home";  // a win would bring chests, and questions
        return std::vector<std::string>{PLAY_PROGRAM, "--seed", std::to_string(side + 1), "--do", script};
    };
    Process deceived(play(0, liar.port)), other(play(1, realm.port));

    std::vector<double> kilobytes;
    std::vector<size_t> files;
    while (const double now = ResidentKilobytes(deceived.Id())) {  // until it has ended
        kilobytes.push_back(now);
        files.push_back(OpenFiles(deceived.Id()));
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
    }
    EXPECT_EQ(deceived.End(0), 0);
    EXPECT_EQ(other.End(0), 0);
    EXPECT_GE(liar.Lies(), duels);
    if (duels == 1) return;
    const auto mostIn = [](const auto& all, size_t quarter) {
        return *std::max_element(all.begin() + all.size() * quarter / 4, all.begin() + all.size() * (quarter + 1) / 4);
    };
    for (size_t quarter = 0; quarter < 4; ++quarter)
        std::printf("%d lies; most memory %.0f kB, most files %zu\n", liar.Lies(), mostIn(kilobytes, quarter),
                    mostIn(files, quarter));
    EXPECT_LE(mostIn(files, 3), mostIn(files, 1));
    EXPECT_LT(mostIn(kilobytes, 3), mostIn(kilobytes, 1) + 10'000);
}

// The same without the game around its sockets: it hangs up at any moment, too. CRESTFALL_SOAK=1: 5,000 lines.
TEST(LyingServer, LeavesNothingOfALineBehind) {
    const int lines = std::getenv("CRESTFALL_SOAK") != nullptr ? 5000 : 200;
    const Files::ScratchFolder folder;
    const ServerProcess realm({"--data", folder.path});
    const LyingRelay liar(realm.port, 0);
    std::atomic<int> opened = 0, closed = 0;
    online::Network network;
    const auto open = [&](uint16_t port) {
        return network.Open({"127.0.0.1", port, false}, {.opened = [&](const std::string&) { ++opened; },
                                                         .received = [](const std::string&) {},
                                                         .closed = [&](const std::string&) { ++closed; }});
    };
    const auto until = [](const auto& holds) {
        for (int i = 0; i < 5000 && !holds(); ++i) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        return holds();
    };
    open(realm.port);
    ASSERT_TRUE(until([&] { return closed == 1; }));
    const size_t before = OpenFiles(getpid());
    const double kilobytes = ResidentKilobytes(getpid());
    for (int i = 0; i < lines; ++i) {
        const std::unique_ptr<online::Wire> wire = open(liar.port);
        wire->Send(Greeting("device-number-" + std::to_string(i)).SerializeAsString());
        for (int wait = i % 20; wait > 0 && closed < i + 2; --wait)
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    EXPECT_TRUE(until([&] { return closed == lines + 1; })) << closed << " of " << lines;
    EXPECT_TRUE(until([&] { return OpenFiles(getpid()) <= before; }));
    EXPECT_GT(liar.Lies(), lines / 10);
    EXPECT_LT(ResidentKilobytes(getpid()) - kilobytes, 15'000);
    std::printf("%d lies; %.0f kB, then %.0f\n", liar.Lies(), kilobytes, ResidentKilobytes(getpid()));
    opened = 0;
    const auto honest = open(realm.port);
    EXPECT_TRUE(until([&] { return opened == 1; }));
}

}  // namespace server

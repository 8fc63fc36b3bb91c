// Two real games in a duel. What the server says to one of them is bent on its way, again and again: its line is lost,
// it comes back, and the battle goes on, with the other one or the AI. CRESTFALL_SOAK=1 makes it a hundred duels.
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

using LyingServer = testing::TestWithParam<bool>;
// Each test below runs twice, with false and with true, and hands the value on to the relay, so
// that both kinds of line are bent.
INSTANTIATE_TEST_SUITE_P(, LyingServer, testing::Bool(),
                         [](const auto& isTls) { return isTls.param ? "OverTls" : "InTheClear"; });

TEST_P(LyingServer, EndsNoGame) {
    const int duels = std::getenv("CRESTFALL_SOAK") != nullptr ? 100 : 1;
    const Files::ScratchFolder folder;
    const std::string store = folder.path / "server";
    ASSERT_EQ(ServerProcess::Operate({"set", "Find_match_bot_low_level", "0", "--data", store}), 0);
    const ServerProcess realm({"--data", store});
    const LyingRelay liar(realm.port, LyingRelay::UNTIL_BATTLE, GetParam());

    const auto play = [&](int side, const std::string& address) {
        std::string script = "beside " + address + " " + (folder.path / "frames").string() + " " +
                             std::to_string(side) + "; wait 0.5; pace 8";
        // All duels are fought by one process from one script: for a hundred, the part from the
        // tap to "home" is repeated a hundred times. What a single duel leaves behind can then add
        // up and be seen.
        for (int i = 0; i < duels; ++i)
            script += "; tap FightBtn; fight 40; decide lose; wait 3; home";  // a win would bring chests, and questions
        return std::vector<std::string>{PLAY_PROGRAM, "--seed", std::to_string(side + 1), "--do", script};
    };
    Process deceived(play(0, liar.address)), other(play(1, realm.address));

    std::vector<double> kilobytes;
    std::vector<size_t> files;
    // The size of a process that has ended reads as zero and ends the loop. The samples must be
    // taken before End is called, for afterwards there is nothing left to measure.
    while (const double now = ResidentKilobytes(deceived.Id())) {  // until it has ended
        kilobytes.push_back(now);
        files.push_back(OpenFiles(deceived.Id()));
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
    }
    EXPECT_EQ(deceived.End(0), 0);
    EXPECT_EQ(other.End(0), 0);
    EXPECT_GE(liar.Lies(), duels);
    if (duels == 1) return;
    // Of 1000 samples, quarter 3 covers those from 750 up to 999. At least four samples are
    // needed, or a quarter would be empty and have no greatest element.
    const auto mostIn = [](const auto& all, size_t quarter) {
        return *std::max_element(all.begin() + all.size() * quarter / 4, all.begin() + all.size() * (quarter + 1) / 4);
    };
    for (size_t quarter = 0; quarter < 4; ++quarter)
        std::printf("%d lies; most memory %.0f kB, most files %zu\n", liar.Lies(), mostIn(kilobytes, quarter),
                    mostIn(files, quarter));
    // The last quarter is held against the second and not the first, in which the game is still
    // starting up. Open files may not grow at all, while memory is allowed 10,000 kB for ordinary
    // fluctuation.
    EXPECT_LE(mostIn(files, 3), mostIn(files, 1));
    EXPECT_LT(mostIn(kilobytes, 3), mostIn(kilobytes, 1) + 10'000);
}

// The same without the game around its sockets: it hangs up at any moment, too. CRESTFALL_SOAK=1: 5,000 lines.
TEST_P(LyingServer, LeavesNothingOfALineBehind) {
    const int lines = std::getenv("CRESTFALL_SOAK") != nullptr ? 5000 : 200;
    const Files::ScratchFolder folder;
    const ServerProcess realm({"--data", folder.path});
    const LyingRelay liar(realm.port, 0, GetParam());
    std::atomic<int> opened = 0, closed = 0;
    online::Network network;
    const auto open = [&](const std::string& address) {
        return network.Open(online::Address::Parse(address).value(), {.opened = [&](const std::string&) { ++opened; },
                                                                      .received = [](const std::string&) {},
                                                                      .closed = [&](const std::string&) { ++closed; }});
    };
    // The condition is asked once more after the last pause, so after about five seconds the
    // caller learns whether it holds and not merely that time is up.
    const auto until = [](const auto& holds) {
        for (int i = 0; i < 5000 && !holds(); ++i) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        return holds();
    };
    // The returned wire is dropped at once, which hangs up. This first line lets the network set
    // up what it keeps for good before files and memory are measured. It also counts as closed, so
    // line i is finished when closed is i + 2, and all are at lines + 1.
    open(realm.address);
    ASSERT_TRUE(until([&] { return closed == 1; }));
    const size_t before = OpenFiles(getpid());
    const double kilobytes = ResidentKilobytes(getpid());
    for (int i = 0; i < lines; ++i) {
        const std::unique_ptr<online::Wire> wire = open(liar.address);
        wire->Send(Greeting("device-number-" + std::to_string(i)).SerializeAsString());
        // Odd lines wait until they have been lied to or closed, even ones do not. Together with
        // the pause of 0 to 19 milliseconds this spreads the hang-up, which comes when the wire
        // goes out of scope, over many moments of a line's life.
        if (i % 2 == 1) until([&, lies = liar.Lies()] { return liar.Lies() > lies || closed == i + 2; });
        for (int wait = i % 20; wait > 0 && closed < i + 2; --wait)
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    EXPECT_TRUE(until([&] { return closed == lines + 1; })) << closed << " of " << lines;
    EXPECT_TRUE(until([&] { return OpenFiles(getpid()) <= before; }));
    // With 200 lines more than 20 lies must have been told; otherwise the lines would have come
    // and gone without testing anything.
    EXPECT_GT(liar.Lies(), lines / 10);
    if (IS_MEMORY_OWN) EXPECT_LT(ResidentKilobytes(getpid()) - kilobytes, 15'000);
    std::printf("%d lies; %.0f kB, then %.0f\n", liar.Lies(), kilobytes, ResidentKilobytes(getpid()));
    opened = 0;
    // This wire has to be kept in a variable, since a dropped one would hang up before it could
    // open. It shows that the network still works after all the broken lines.
    const auto honest = open(realm.address);
    EXPECT_TRUE(until([&] { return opened == 1; }));
}

}  // namespace server

/*
 * Plays out how two or three game clients find each other, talk and part through the server, while
 * the test decides how time passes and what befalls their lines. A test lets seekers search,
 * waits, and compares the words their callbacks wrote down with the history it expects. Take
 * empties that history, so what a later check sees depends on where the last Take stood. Trouble
 * set on a device's route strikes those who play on that device.
 */
#include "Seekers.h"
#include "engine/core/Random.h"
#include "online/link/online.pb.h"

namespace online {
namespace {

using To = RoomClient::To;

struct Rooms : Seekers {
    Device &annsDevice = NewDevice(), &bobsDevice = NewDevice();
    Seeker &ann = NewSeeker(annsDevice), &bob = NewSeeker(bobsDevice);
};

TEST_F(Rooms, TwoWhoSearchInTheSameInstantMeetAndAThirdDoesNotJoinThem) {
    ann.Search();
    bob.Search();
    Until([&] { return ann.HasHeard("master"); });
    EXPECT_FALSE(ann.client.JoinRandomRoom("lobby", "")) << "one is under way";
    Wait(0.2);
    EXPECT_EQ(ann.Take(), "master none created joined entered ");
    // He too found none, but asking to create put him into her room: joined without created.
    EXPECT_EQ(bob.Take(), "master none joined ");
    EXPECT_EQ(bob.client.LocalPlayer()->number, 2);

    Seeker& third = NewSeeker(NewDevice());
    third.Search();
    Wait(0.2);
    EXPECT_EQ(third.Take(), "master none created joined ");
    EXPECT_EQ(third.client.CountOfRooms(), 1);
}

TEST_F(Rooms, OnlyARoomThatFitsIsFound) {
    const struct {
        const char *version, *filter, *heard;
    } CASES[] = {
        {"v1", "C0 <= 15 AND C0 >= 13", "master none created joined "},
        {"v1", "C1 <= 639 AND C1 >= -100", "master none created joined "},
        {"v2", "", "master none created joined "},
        {"v1", "C0 <= 15 AND C1 >= 9", "master none refused "},
        {"v1", "C0 <= 15 AND C0 >= 9 OR 1=1", "master none refused "},
        {"v1", "1=1; DROP TABLE rooms", "master none refused "},
        {"v1", "C0 <= 12 AND C0 >= 12", "master joined "},
    };
    // Her room has C0 = 12, her level, and C1 = 640. So C0 >= 13 and C1 <= 639 both pass her by,
    // and the seeker opens a room of his own. The case that fits comes last because it takes the
    // second seat.
    ann.Search();
    for (const auto& c : CASES) {
        Wait(0.1);
        Seeker& seeker = NewSeeker(bobsDevice);
        seeker.version = c.version;
        seeker.filter = c.filter;
        seeker.Search();
        Wait(0.2);
        EXPECT_EQ(seeker.heard, c.heard) << c.filter;
        // Ends his client, so that a room he made is gone before the next one looks: it would be
        // of level 12 too.
        seekers.pop_back();
    }
}

TEST_F(Rooms, ARoomThatWasLeftOrHiddenIsNotFound) {
    ann.Search();
    Wait(0.2);
    ann.client.SetVisible(false);
    bob.Search();
    Wait(0.2);
    EXPECT_TRUE(bob.HasHeard("created"));
    bob.client.LeaveRoom();
    Wait(0.1);
    bob.Take();
    bob.client.JoinRandomRoom("lobby", "");
    bob.client.LeaveRoom();  // before the answer
    Wait(0.2);
    // Just the return to master: the answer to the search he gave up must not reach him. His
    // isSearching is spent, so master starts no new one.
    EXPECT_EQ(bob.Take(), "master ");

    ann.client.SetVisible(true);
    bob.client.JoinRandomRoom("lobby", "");
    Wait(0.2);
    EXPECT_TRUE(ann.IsPaired());
}

TEST_F(Rooms, CallsKeepTheirOrderOnABadLineAndWaitWhileASceneLoads) {
    annsDevice.Direct().trouble = {.delay = 0.1f, .jitter = 0.1f, .tamper = {}};
    Pair(ann, bob);
    ann.client.Call(To::All, "found");
    // From here Bob's calls are held until HoldCalls(false), and even Ann's departure waits its
    // turn behind them.
    ann.client.LeadToScene("Battle");
    bob.client.Call(To::Other, "early");
    std::string lines;
    for (int i = 0; i < 100; ++i, Step()) {
        ann.client.Call(To::Other, "line", 0, std::to_string(i));
        lines += "line" + std::to_string(i) + " ";
    }
    EXPECT_NEAR(ann.client.Ping(), 320, 120);
    ann.client.HoldCalls(false);
    Step();
    EXPECT_EQ(ann.Take(), "found early ");
    ann.client.SetScore(1, -1);
    ann.client.Disconnect();
    Wait(1);
    EXPECT_EQ(bob.Take(), "found scene:Battle ");
    bob.client.HoldCalls(false);
    Step();
    EXPECT_EQ(bob.Take(), lines + "left:-1 ");
}

TEST_F(Rooms, ASeatIsKeptForFiveSeconds) {
    Pair(ann, bob);
    bobsDevice.Direct().Break();
    // Within the 5 s that OnCreatedRoom asks for; the 6 s further down are beyond them, and then
    // rejoining ends in gone.
    Wait(4);
    EXPECT_EQ(bob.Take(), "timeout-in-room disconnected ");
    ASSERT_TRUE(bob.client.ReconnectAndRejoin());
    Wait(0.2);
    EXPECT_EQ(ann.Take(), "left:0 entered ");
    EXPECT_EQ(bob.Take(), "joined ");
    ExpectToTalk(ann, bob);

    bobsDevice.Direct().Break();
    Wait(6);
    bob.client.ReconnectAndRejoin();
    Wait(0.2);
    EXPECT_TRUE(bob.HasHeard("gone"));
}

struct OverheardRoute final : DirectRoute {
    struct Tapped final : Wire {
        Tapped(std::unique_ptr<Wire> inner, wire::ToServer& last) : inner(std::move(inner)), last(last) {}
        void Send(std::string message) override {
            // Read first, because the move below gives the message away.
            last.ParseFromString(message);
            inner->Send(std::move(message));
        }
        const std::unique_ptr<Wire> inner;
        wire::ToServer& last;
    };
    using DirectRoute::DirectRoute;
    std::unique_ptr<Wire> Open(const std::string& node, Wire::Events events) override {
        return std::make_unique<Tapped>(DirectRoute::Open(node, std::move(events)), last);
    }
    wire::ToServer last;
};

// The server lets off whom somebody leaves who does not blame him.
TEST_F(Rooms, WhoGoesBlamesTheOtherUnlessTheBattleIsDecided) {
    const auto route = std::make_shared<OverheardRoute>(SharedServer());
    annsDevice.route = route;
    Restart(annsDevice);
    // A score of 0 is an undecided battle, and leaving it blames the other; -1 and 1 are decided
    // and blame nobody.
    for (const int score : {0, -1, 1}) {
        Seeker& leaver = NewSeeker(annsDevice);
        Pair(leaver, bob);
        leaver.client.SetScore(1, score);
        leaver.client.Disconnect();
        // No step comes between, so Disconnect itself must send the leave, and as its last
        // message.
        ASSERT_TRUE(route->last.room().has_leave());
        EXPECT_EQ(route->last.room().leave().blames(), score == 0);
        bob.client.Disconnect();
        // Reaching master used up his wish to search; without this he would not look in the next
        // round.
        bob.isSearching = true;
        Wait(0.1);
    }
}

TEST_F(Rooms, BothNoticeALineThatHasGoneSilent) {
    Pair(ann, bob);
    Wait(30);
    EXPECT_EQ(ann.heard + bob.heard, "");
    // The line is not broken here, it merely falls silent, and the silence alone must give it
    // away.
    bobsDevice.Direct().trouble.isSilent = true;
    Wait(5.2);
    EXPECT_EQ(bob.Take(), "timeout-in-room disconnected ");
    bob.client.ReconnectAndRejoin();
    Wait(5.2);
    EXPECT_EQ(bob.Take(), "unreachable disconnected ");
    EXPECT_EQ(ann.Take(), "left:0 ");
}

TEST_F(Rooms, ALyingServerLeavesNobodyWaitingForEver) {
    using State = RoomClient::State;
    Random chance(3);
    annsDevice.Direct().trouble.tamper = [&](std::string& bytes) {
        if (chance.Int(0, 5) == 0) bytes[chance.Int(0, int(bytes.size()))] ^= char(1 << chance.Int(0, 8));
    };
    int paired = 0;
    for (int round = 0; round < 200; ++round) {
        for (Seeker* seeker : {round % 2 == 0 ? &ann : &bob, round % 2 == 0 ? &bob : &ann}) {
            seeker->isSearching = true;
            seeker->client.Disconnect();
            seeker->Search();
        }
        Wait(0.2);
        paired += ann.IsPaired();
        bob.client.Call(To::All, "line");
        bob.client.SetScore(2, 1);
        bob.client.LeaveRoom();
        Wait(11);
        EXPECT_LE(ann.client.Players().size(), 2u);
        EXPECT_TRUE(ann.client.GetState() != State::Connecting && ann.client.GetState() != State::Joining) << ann.heard;
        ann.Take();
    }
    // More than 20 pairs show that play survives the damage, fewer than 200 that the damage did
    // get in the way.
    EXPECT_GT(paired, 20);
    EXPECT_LT(paired, 200);
}

}  // namespace
}  // namespace online

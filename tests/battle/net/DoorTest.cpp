// Whatever a peer sends or a file holds, the battle goes on or is refused as a whole.
#include <gtest/gtest.h>

#include <cstdlib>

#include "TwoPeers.h"
#include "design/DesignHelper.h"
#include "design/EditedTables.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "save/BattleFolders.h"

namespace {

// 11 hosts, 22 is the guest.
struct Door : testing::Test {
    // Every line whose level is not Info. The tests take an empty list to mean that nothing was
    // refused.
    std::vector<std::string> logged;
    // Declared after logged, which its callback fills, and therefore destroyed before it.
    const Log::SinkGuard sink{[this](LogLevel level, std::string_view line) {
        if (level != LogLevel::Info) logged.emplace_back(line);
    }};

    // Puts a blank before each value: "1 3" with 22 and Ben gives "1 3 22 Ben". An empty value
    // leaves two blanks in a row.
    static std::string Line(std::string start, const std::vector<std::string>& values) {
        for (const std::string& value : values) start += " " + value;
        return start;
    }
    // The guest's, with one value changed.
    static std::vector<std::string> Join(size_t index = 0, std::string value = "22") {
        KingdomJoin join = TwoPeers::PlayerOf("Ben", DeckOf("Swordman"));
        join.clientID = "22";
        std::vector<std::string> values = join.Write(true);
        // With the default arguments 22 is written over 22, so Join() is the guest's join without
        // a change.
        values[index] = value;
        return values;
    }
    // A line as a host sends it to his guest: a 3 for a whole batch, then its text. Neither the
    // number nor the values are checked here, so that the tests can build what no real peer would
    // send.
    static std::string Batch(int id, const std::vector<std::string>& values, int frame = 1) {
        PipeCommand batch{frame, {}};
        batch.CommandListInFrame.Add(COMMAND_ID(id), std::vector<Parameter>(values.begin(), values.end()));
        std::string line = "3 ";
        CommandText::AppendBatch(line, batch);
        return line;
    }
    // Goes straight to the host's match, past the door and the line, so the guest has the points
    // without having earned them.
    static void GivePoints(TwoPeers& peers, int points) {
        peers.first.network.HostGameManager()->GetKingdom("22")->UpgradeManager.AddUpgradePoint(points);
    }
    // Why the host has refused the guest's line; empty if he has not.
    std::string Refusal(TwoPeers& peers, const std::string& line) {
        // The log is cleared first, so logged[0] belongs to this line. An admitted line takes
        // effect, so calls in a row build on each other: the same line may pass once and be
        // refused the next time.
        logged.clear();
        peers.first.network.OnReceiveMessageFromServer(line, NetworkServerController::Sender::Other);
        return logged.empty() ? "" : Reason(logged[0]);
    }
    // Without what has come and what was expected.
    static std::string Reason(const std::string& logged) {
        // Takes what stands between the first bracket and the next colon or closing bracket: "(not
        // his card: 3)" gives "not his card". Without a bracket find returns npos, and npos + 1 is
        // 0, so the reason starts at the beginning of the line.
        const size_t from = logged.find('(') + 1;
        return logged.substr(from, logged.find_first_of(":)", from) - from);
    }
    // A guest's order as text: kind 1, command 5, client 22 and a 0, then race, class, level, card
    // level, the place and another 0. The default place has a positive x and so lies on the
    // guest's own ground.
    static std::string Deploy(SOLDIER_CLASS card, Vec2 place = {1, 0}, int level = 1, int cardLevel = 1) {
        return Line("1 5 22 0", {std::to_string(int(RaceOf(card))), std::to_string(int(card)), std::to_string(level),
                                 std::to_string(cardLevel), Text::Of(place.x), Text::Of(place.y), "0"});
    }
    // It is logged, and neither recorded nor shown nor passed on.
    void ExpectTurnedAway(HeadlessPeer& peer, const std::vector<std::string>& seen, const std::string& line) {
        logged.clear();
        // Both counts are taken before the line comes in. seen is a reference to the caller's
        // list, so its size afterwards includes whatever the line has caused.
        const size_t recorded = peer.pipe.Record().CommandCount(), shown = seen.size();
        peer.network.OnReceiveMessageFromServer(line, NetworkServerController::Sender::Other);
        // Some lines are over 70,000 characters long, and the start is enough to tell them apart
        // in a message.
        const std::string start = line.substr(0, 80);
        EXPECT_EQ(logged.size(), 1u) << start;
        EXPECT_EQ(peer.pipe.Record().CommandCount(), recorded) << start;
        EXPECT_EQ(seen.size(), shown) << start;
        EXPECT_EQ(peer.pipe.TakeBatch(), nullptr) << start;
    }
};

// Appended to a line, it blows up the length without adding a value.
const std::string BLANKS(70'000, ' ');

}  // namespace

// All lines go to the same running match, one after the other. This works because a refused line
// has to leave the match as it was, so none of them can spoil the next.
TEST_F(Door, TheHostTurnsAwayWhatNoHonestGuestSends) {
    TwoPeers peers({11, 20}, {22, 30});
    // Seven seconds take both peers through the joins and the start screen into the fight, so no
    // line is refused just for coming too early.
    peers.RunFor(7);
    // Empties the pipe of what the start has left there, since ExpectTurnedAway demands an empty
    // one after each line.
    peers.first.pipe.TakeBatch();
    for (const std::string& line : std::vector<std::string>{"",
                                                            " ",
                                                            "x",
                                                            "9 1",
                                                            "-1",
                                                            "1",
                                                            "1 5",
                                                            "0 22",
                                                            "0 a b",
                                                            "1 9 22 x y",
                                                            "1 4 22 x",  // damaged
                                                            "1 8 22" + BLANKS,
                                                            "1 8 22 " + std::string(5000, 'x'),  // long
                                                            "1 16 22",
                                                            "1 99 22",
                                                            "1 0 22",
                                                            "1 8 11",
                                                            "1 5 11 0 1 2 1 1 0 0 0",  // not his to say
                                                            "2 5 16 11 0 22 3",
                                                            Batch(16, {"11", "0", "22", "3"}),
                                                            "1 1 22 Ben",
                                                            "1 2 22",
                                                            Line("1 3", Join()),  // a second time
                                                            "1 5 22 0 1 2 1 1 nan 0 0",
                                                            "1 5 22 0 1 2 1 1 inf 0 0",
                                                            "1 5 22 0 1 2 1 1 0 -1e9 0",
                                                            "1 5 22 0 6 45 1 1 0 0 0",
                                                            "1 5 22 0 99 99 1 1 0 0 0",
                                                            "1 5 22 0 1 2 9 1 0 0 0",
                                                            "1 5 22 0 1 2 1 99 0 0 0",
                                                            "1 5 22 0 0 1 1 1 0 0 0",
                                                            "1 5 22 0 4 27 1 1 0 0 0"})  // a wall archer, minions
        ExpectTurnedAway(peers.first, peers.seenByFirst, line);
}

TEST_F(Door, AJoinMayCallItsCardsByName) {
    // Values 10 and 11 of a join are the race and the class of the first card. Each name gets a
    // match of its own, because a second join of the same guest would be refused.
    for (const auto& [index, name] : {std::pair{10, "Human"}, {11, "Swordman"}}) {
        TwoPeers peers({11, 20}, {22, 30});
        peers.line.first->Deliver(peers.first.network);
        EXPECT_EQ(Refusal(peers, Line("1 3", Join(size_t(index), name))), "") << name;
    }
}

// Joins with one wrong value, and orders that need a join first, are turned away while the host
// waits. None of them may use up the guest's place: the good join that follows still has to count.
TEST_F(Door, AGuestJoinsAsAGuestAtLevelOneAndWaitsForTheStart) {
    TwoPeers peers({11, 20}, {22, 30});
    peers.line.first->Deliver(peers.first.network);  // it hosts, and nobody has joined
    for (const std::string& line :
         {Line("1 3", Join(1, "3")), Line("1 3", Join(1, "4")), Line("1 3", Join(2, "True")),
          Line("1 3", Join(7, "77")), Line("1 3", Join(11, "200")), Line("1 3", Join(12, "14")),
          Line("1 3", Join(46, "9")), std::string("1 1 22 Ben"), std::string("1 2 22"), std::string("1 8 22"),
          std::string("1 5 22 0 1 2 1 1 1 0 0")})
        ExpectTurnedAway(peers.first, peers.seenByFirst, line);

    logged.clear();
    peers.first.network.OnReceiveMessageFromServer(Line("1 3", Join(11, "Giant")),
                                                   NetworkServerController::Sender::Other);
    // Only the host steps. The admitted join has to be carried out before the guest's kingdom can
    // be looked at.
    for (int frame = 0; frame < 20; ++frame) peers.first.Step(BATTLE_FRAME);
    EXPECT_TRUE(logged.empty());
    EXPECT_EQ(peers.first.network.HostGameManager()->GetKingdom("22")->EquippedKinds[0].SoldierClass,
              SOLDIER_CLASS::Giant)
        << "a card may go by its name";
}

// The same strictness in the other direction, from host to guest.
TEST_F(Door, TheGuestTurnsAwayWhatNoHonestHostTells) {
    TwoPeers peers({11, 20}, {22, 30});
    peers.RunFor(7);
    // Among them are a line that makes sense only towards a host, command numbers that do not
    // exist, a frame at the end of the int range, joins at the wrong time, and single values that
    // do not fit, such as a squad of level 10.
    for (const std::string& line : std::vector<std::string>{
             "2 1 20" + BLANKS, "1 8 22", "3 x", Batch(0, {}), Batch(200, {}), Batch(20, {"11", "0", "0"}, INT32_MAX),
             Batch(12, {"Ann", "Ben"}), Batch(3, Join()), Batch(3, Join(0, "33")), Batch(16, {"33", "0", "22", "3"}),
             Batch(16, {"11", "0", "22", "9999"}), Batch(42, {"11", "0", "x", "1", "2", "1", "1", "0", "0", "0"}),
             Batch(42, {"11", "0", "5", "1", "2", "10", "1", "0", "0", "0"}),
             Batch(21, {"11", "0", "0", "22", "1", "-1", "-1", "0", "0", "False"})})
        ExpectTurnedAway(peers.second, peers.seenBySecond, line);
}

TEST_F(Door, WhoIsForgottenIsNotHeard) {
    TwoPeers peers({11, 20}, {22, 30});
    peers.RunFor(7);
    peers.first.network.ForgetConnection();
    // Given so that the upgrade cannot fail for want of points. If the level stays at 1, it is
    // because the host no longer listens.
    GivePoints(peers, 1000);
    peers.second.Upgrade();
    peers.RunFor(3);  // with two of his stamina reports
    EXPECT_EQ(peers.first.network.HostGameManager()->GetKingdom("22")->Level, 1);
}

TEST_F(Door, AGuestDeploysOnlyWhatHeHasWhereHeMay) {
    using enum SOLDIER_CLASS;
    // The deck has the Swordman at card level 3, so 3 passes and 4 does not. He may stand at x = 0
    // but not at -0.1, while FrozenField may go as far as -6. The last case is an upgrade without
    // the points for it.
    const std::pair<std::string, std::string> cases[] = {
        {Deploy(Swordman, {0, 0}, 1, 3), ""},
        {Deploy(FrozenField, {-6, 0}), ""},
        {Deploy(Giant), "not his card"},
        {Deploy(ThornbarkSmall), "not his card"},
        {Deploy(Swordman, {1, 0}, 2), "not his level"},
        {Deploy(Swordman, {1, 0}, 1, 4), "not his level"},
        {Deploy(Swordman, {-0.1f, 0}), "not his ground"},
        {Deploy(Swordman, {9, 0}), "not his ground"},
        {Deploy(Swordman, {1, 4}), "not his ground"},
        {"1 8 22", "too few points"},
    };
    for (const auto& [line, refusal] : cases) {
        // A new match for each case, so that no card has been played or paid for by the case
        // before it.
        TwoPeers peers({11, 20}, {22, 30}, DeckOf("Swordman:3 FrozenField"));
        peers.RunFor(7);
        EXPECT_EQ(Refusal(peers, line), refusal) << line;
    }

    TwoPeers peers({11, 20}, {22, 30});
    peers.RunFor(7);
    // With the host's wall down the guest may go further forward. The new border lies between
    // -3.6, which is still refused, and -3.4, which passes.
    peers.first.network.HostGameManager()->GetKingdom("11")->GetWallPillar().State = PILLAR_STATE::DEATH;
    EXPECT_EQ(Refusal(peers, Deploy(Swordman, {-3.6f, 0})), "not his ground");
    EXPECT_EQ(Refusal(peers, Deploy(Swordman, {-3.4f, 0})), "");
}

TEST_F(Door, AGuestCannotCutAnArrivalShort) {
    TwoPeers peers({11, 20}, {22, 30});
    peers.RunFor(7);
    ASSERT_TRUE(peers.second.Deploy(peers.second.Player().cards[0], {1, 0.5f}));
    peers.RunFor(0.4f);
    // The first squad a player deploys gets the number 2.
    const ServerTeamSoldier* const squad =
        peers.first.network.HostGameManager()->GetKingdom("22")->GetTeamSoldierFromKingdom(2);
    ASSERT_NE(squad, nullptr);
    // The guest reports the end of the arrival after 0.4 seconds, far too early. The line itself
    // is admitted, but the host goes by his own clock.
    EXPECT_EQ(Refusal(peers, "1 4 22 2"), "") << "honest guests report it as well, only later";
    // Time enough for the report to be worked through, while the arrival is not over yet. A second
    // later the squad marches by itself.
    peers.RunFor(0.3f);
    EXPECT_EQ(squad->State(), TEAM_STATE::DEPLOY);
    peers.RunFor(1);
    EXPECT_EQ(squad->State(), TEAM_STATE::MARCHING);
}

// All in one frame, before the match has executed any of it.
TEST_F(Door, AGuestSpendsOnlyWhatHeHasEarned) {
    using enum SOLDIER_CLASS;
    const Ser_OverallParameters overall = DesignHelper::GetDesignOverall(1);
    // What he has played during a silence comes all at once, too.
    for (const int silence : {12, 0}) {
        TwoPeers peers({11, 20}, {22, 30});
        // Long enough to fill the stamina, so the sum below can start from the maximum.
        peers.RunFor(40);
        // Only the host steps, so his clock goes on while he hears nothing from the guest.
        for (int frame = 0; frame < silence * 60; ++frame) peers.first.Step(BATTLE_FRAME);
        // Adds up what the host lets the guest spend. The bound of 100 in the loop ends it even if
        // nothing is ever refused.
        int spent = 0;
        const int cost = DesignHelper::GetDesignSoldierData(peers.second.Player().cards[0]).Cost;
        while (spent < 100 && Refusal(peers, Deploy(Swordman)).empty()) spent += cost;
        // What the guest may have earned during the silence. If a round brought 1 every 2 seconds,
        // 12 seconds would give 6; without a silence it is 0.
        const float unheard = float(silence * overall.StaminaOneRound) / overall.StaminaRegenerate;
        // The integer division rounds down to whole squads: with 17 to spend and a cost of 3, five
        // squads pass and spent is 15.
        EXPECT_EQ(spent, int(float(overall.MaxStamina) + PeerAccount::STAMINA_MARGIN + unheard) / cost * cost);
        EXPECT_EQ(Refusal(peers, Deploy(Swordman)), "he cannot pay");
    }

    TwoPeers peers({11, 20}, {22, 30});
    peers.RunFor(40);

    // Two points short are still let pass. The second upgrade is refused although the match has
    // not yet executed the first, so the door itself must have charged for it.
    peers.first.network.HostGameManager()->GetKingdom("22")->UpgradeManager.CurrentPointUpgrade =
        overall.PointToNextUpgrade - 2;
    EXPECT_EQ(Refusal(peers, "1 8 22"), "");
    EXPECT_EQ(Refusal(peers, "1 8 22"), "too few points");
    // Gives the match time to carry out the level-up, after which the orders have to name level 2.
    peers.RunFor(15);
    // The level-up has brought one ThornbarkSmall and not Thornbark itself. Once the small one is
    // played, a second is refused.
    EXPECT_EQ(Refusal(peers, Deploy(Thornbark, {1, 0}, 2)), "not his card");
    EXPECT_EQ(Refusal(peers, Deploy(ThornbarkSmall, {1, 0}, 2)), "");
    EXPECT_EQ(Refusal(peers, Deploy(ThornbarkSmall, {1, 0}, 2)), "not his card");
}

TEST_F(Door, AGuestPlaysFromHisHand) {
    using enum SOLDIER_CLASS;
    // Gunner is ninth in this deck, behind the eight cards that go through the hand.
    TwoPeers peers({11, 20}, {22, 30}, DeckOf("Swordman Skeleton Grove Horde Huntress Angel Giant Axe Gunner Rider"));
    peers.RunFor(7);
    EXPECT_EQ(Refusal(peers, Deploy(Gunner)), "not his card") << "it lies where titans come";
    // A played card comes back after four others. Swordman is refused right after his own play and
    // again after Skeleton, Grove and Horde; with Huntress as the fourth he is back in the hand.
    const std::pair<SOLDIER_CLASS, std::string> plays[] = {
        {Swordman, ""}, {Swordman, "not in his hand"}, {Skeleton, ""}, {Grove, ""},
        {Horde, ""},    {Swordman, "not in his hand"}, {Huntress, ""}, {Swordman, ""}};
    for (const auto& [card, refusal] : plays) {
        // Twelve seconds bring in stamina for the next card, so that the hand is the one reason
        // left to refuse it.
        peers.RunFor(12);
        EXPECT_EQ(Refusal(peers, Deploy(card)), refusal) << NameOf(card);
    }
}

TEST_F(Door, AGuestWaitsForTheEndOfTheStartScreen) {
    TwoPeers peers({11, 20}, {22, 30});
    const auto host = [&] { return peers.first.network.HostGameManager(); };
    while (host() == nullptr || !host()->AreAllReady()) peers.RunFor(0.02f);
    EXPECT_EQ(Refusal(peers, "1 2 22"), "");
    EXPECT_EQ(Refusal(peers, Deploy(SOLDIER_CLASS::Swordman)), "before the fight");
    // The stamina starts to run between 4.5 and 5.5 seconds after both are ready. The line the
    // guest has sent ahead of time must not bring this forward.
    peers.RunFor(4.5f);
    EXPECT_FALSE(host()->GetKingdom("22")->StaminaManager.Running);
    peers.RunFor(1);
    EXPECT_TRUE(host()->GetKingdom("22")->StaminaManager.Running);
}

// Of 600 requests in close succession 3 to 6 are answered: enough for a guest who needs the state
// again, too few to keep the host busy with nothing else.
TEST_F(Door, WhoAsksForTheWholeStateAgainAndAgainIsAnsweredNowAndThen) {
    TwoPeers peers({11, 20}, {22, 30});
    peers.RunFor(7);
    int answers = 0;
    peers.first.onCommand = [&](int32_t, const Command& command) {
        answers += command.CommandID == COMMAND_ID::CLIENT_SET_GAME_STATE_DATA;
    };
    for (int frame = 0; frame < 600; ++frame) {
        peers.line.second->OnPhotonSendMessage("4 22");
        peers.RunFor(0.02f);
    }
    EXPECT_GE(answers, 3);
    EXPECT_LE(answers, 6);
}

// Values that fit, from a host who plays by rules of his own. After the first of these the guest goes on without him.
TEST_F(Door, AHostCannotDeployStrikeOrWinAsHeLikes) {
    using enum SOLDIER_CLASS;
    // Command 42 tells of a deployment: client, a 0, the squad's number, race, class, both levels
    // and the place.
    const auto squad = [](SOLDIER_CLASS card, int id) {
        return Batch(42, {"11", "0", std::to_string(id), std::to_string(int(RaceOf(card))), std::to_string(int(card)),
                          "1", "1", "-1", "0", "0"});
    };
    // Command 19 tells of a blow at a building of the guest: its power, the race and class of the
    // striker, the hit points left and those of the whole building. Power, rest and total have to
    // agree with each other and with the squads on the field.
    const auto blow = [](const char* power, const char* left, const char* all, const char* building = "0",
                         SOLDIER_CLASS by = Swordman) {
        return Batch(
            19, {"22", building, power, "True", std::to_string(int(RaceOf(by))), std::to_string(int(by)), left, all});
    };
    // The -10 in second place goes with units that a squad has called, not with a card. Number 3
    // fits because the Necromancer before them has taken 2.
    const auto minions = [](const char* level, const char* cardLevel, const char* x) {
        return Batch(42, {"11", "-10", "3", "4", "27", level, cardLevel, x, "0", "0"});
    };
    // resize fills up with empty values. Fifty of these commands are few, but they are refused for
    // their size, just as thousands of small ones are refused for their number.
    std::vector<std::string> longTarget = {"11", "0", "0", "0", "0", "0", "0", "22", "-1", "-1", "0"};
    longTarget.resize(4000);
    const std::string death = Batch(25, {"11", "0", "0", "5", "True", "0", "1", "-1", "0", "100"});
    const std::string damage = Batch(50, {"11", "2", "0", "1400"});
    // Each list is told in order and ends in a refusal for the reason beside it, so the lines
    // before the last offence have to pass. A second death or damage report is refused because the
    // first has already used up what it tells of. A power of 0 that leaves 1387 of 1400 takes 13
    // too many, and a power of 100 that leaves 1400 takes nothing; both are refused for the same
    // reason.
    const std::pair<std::vector<std::string>, std::string> cases[] = {
        {{squad(Giant, 2), squad(Giant, 3), squad(Giant, 4)}, "he cannot pay"},
        {{squad(Axe, 2)}, "not his card"},
        {{squad(Swordman, 1)}, "an old number"},
        {{Batch(42, {"11", "-10", "2", "4", "27", "1", "1", "-1", "0", "0"})}, "nobody has called them"},
        {{Batch(10, {"11", "2"})}, "too few points"},
        {{blow("-100000000", "900", "1400")}, "damaged"},
        {{blow("100000000", "900", "1400")}, "damaged"},
        {{squad(Necromancer, 2), minions("3", "13", "-1")}, "not their level"},
        {{squad(Necromancer, 2), minions("1", "1", "6")}, "behind the wall"},
        // Neither what comes behind it nor the fall itself counts any more.
        {{squad(Swordman, 2), blow("1400", "0", "1400"), Batch(15, {"22", "0"}), Batch(16, {"22", "0", "11", "2"})},
         "through the wall"},
        {{squad(Swordman, 2), blow("1200", "0", "1200", "1")}, "no squad strikes so hard"},
        {{squad(DefendingWave, 2), blow("20", "1180", "1200", "1", DefendingWave)}, "no squad strikes so hard"},
        {{squad(Swordman, 2), blow("0", "1387", "1400")}, "not what the blow takes"},
        {{squad(Swordman, 2), blow("100", "1400", "1400")}, "not what the blow takes"},
        {{squad(Swordman, 2), blow("0", "1700", "1700")}, "not its hit points"},
        {{death, death}, "he has fallen already"},
        {{Batch(25, {"11", "0", "0", "5", "True", "1", "2", "-1", "0", "100"})}, "nobody's blow"},
        {{death, Batch(49, {"22", "2", "0", "-1"}), Batch(49, {"22", "2", "0", "-1"})}, "nobody has fallen"},
        {{damage, damage}, "more than the blow"},
        {{squad(Swordman, 2), damage, blow("1", "1399", "1400")}, "more than the blow"},
        {{Batch(42, {"22", "0", "2", "1", "2", "1", "1", "1", "0", "0"})}, "nobody has asked"},
        {{Batch(11, {"22", "False"})}, "no level-up has to wait"},
        {{Batch(53, std::vector<std::string>(43, "1"))}, "damaged"},
        {std::vector(5100, Batch(54, {"11", "22", "0", "0", "0"})), "more than a battle has to tell"},
        {std::vector(300, Batch(33, std::vector<std::string>(35, "1"))), "more than a battle has to tell"},
        {std::vector(50, Batch(30, longTarget)), "more than a battle has to tell"},
        {{Batch(15, {"22", "0"})}, "the building stands"},
        {{Batch(16, {"22", "0", "11", "3"})}, "the castle stands"},
        {{Batch(44, {"x"})}, "nobody has asked"}};
    for (const auto& [lines, refusal] : cases) {
        // A refusal ends the guest's trust in this host for good, so each case needs a new pair.
        TwoPeers peers({11, 20}, {22, 30}, DeckOf("Swordman Giant Necromancer DefendingWave"));
        peers.RunFor(7);
        logged.clear();
        for (const std::string& line : lines)
            peers.second.network.OnReceiveMessageFromServer(line, NetworkServerController::Sender::Other);
        ASSERT_FALSE(logged.empty()) << refusal;
        // The first line logged is the one that counts, whatever is told after it.
        EXPECT_EQ(Reason(logged[0]), refusal) << logged[0];
        // Not even a castle reported as fallen may end the guest's battle.
        EXPECT_FALSE(peers.second.End());
    }
}

// A join in the guest's name but with another deck, told before the start, must not replace the
// cards he has chosen.
TEST_F(Door, AHostCannotDealUsOtherCards) {
    TwoPeers peers({11, 20}, {22, 30});
    peers.line.second->Deliver(peers.second.network);
    ExpectTurnedAway(peers.second, peers.seenBySecond, Batch(3, Join()));
    peers.RunFor(7);
    EXPECT_TRUE(peers.second.HasStarted()) << "with his own";
}

// He goes on to talk, but hears nothing from us, or stands still.
TEST_F(Door, AHostCannotHoldUsUp) {
    const auto deploy = [](TwoPeers& peers) {
        ASSERT_TRUE(peers.second.Deploy(peers.second.Player().cards[0], {1, 0.5f}));
    };
    // First lets the host deploy four giants, numbered 2 to 5, and tells a command 24 for each.
    // After that the upgrade at the end is one that the host has to answer.
    const auto rise = [](TwoPeers& peers) {
        for (const char* const giant : {"2", "3", "4", "5"}) {
            ASSERT_TRUE(peers.first.Deploy(peers.first.Player().cards[2], {-1, 0.5f}));
            peers.RunFor(17);
            peers.line.first->OnPhotonSendMessage(Batch(24, {"11", giant, "0"}));
        }
        peers.RunFor(0.1f);
        peers.second.Upgrade();
    };
    // Asks without having the points. No answer is due, so the silence must not be held against
    // the host.
    const auto riseTooEarly = [](TwoPeers& peers) { peers.second.Upgrade(); };
    // isFrozen stops the host's own steps. lie is the reason expected in the log, and null means
    // that nothing may be logged.
    struct Case {
        void (*ask)(TwoPeers&);
        bool isFrozen;
        const char* lie;
    };
    const Case cases[] = {{deploy, true, "time stands still"},
                          {deploy, false, "no answer"},
                          {rise, false, "no answer"},
                          {riseTooEarly, false, nullptr}};
    for (const auto& [ask, isFrozen, lie] : cases) {
        TwoPeers peers({11, 20}, {22, 30});
        peers.RunFor(10);
        ask(peers);
        // Lines are delivered to the guest but not to the host, so the host cannot answer what he
        // has been asked. Unless he is frozen, his battle goes on and he keeps telling of it.
        const auto wait = [&, isFrozen = isFrozen](int seconds) {
            logged.clear();
            for (int frame = 0; frame < seconds * 60; ++frame) {
                if (!isFrozen) peers.first.Step(BATTLE_FRAME);
                // Every 300 frames, or 5 seconds, something arrives, so the line does not look
                // dead and its silence cannot be the reason for a refusal.
                if (frame % 300 == 0) peers.line.first->OnPhotonSendMessage("x");
                peers.line.second->Deliver(peers.second.network);
                peers.second.Step(BATTLE_FRAME);
            }
            // The x lines are refused too. Their entries are taken out, so that what remains is
            // the verdict on the host.
            std::erase_if(logged, [](const std::string& line) { return line.find("(no kind)") != line.npos; });
        };
        // Nothing may be logged in the first 24 seconds, and the verdict has to be there after 26,
        // so the guest's patience ends between the two.
        wait(24);
        EXPECT_TRUE(logged.empty()) << logged[0];
        wait(2);
        ASSERT_EQ(logged.empty(), lie == nullptr);
        if (lie != nullptr) EXPECT_EQ(Reason(logged[0]), lie) << logged[0];
    }
}

// Two who only defend may fight for long, though.
TEST_F(Door, AHostWhoseCastleNeverFallsIsNotFoughtForEver) {
    TwoPeers peers({11, 20}, {22, 30});
    peers.RunFor(14 * 60);
    ASSERT_TRUE(peers.second.Deploy(peers.second.Player().cards[2], {1, 0.5f}));
    peers.RunFor(14 * 60);
    EXPECT_TRUE(logged.empty()) << logged[0];
    // Up to here 28 minutes have passed without a complaint, with one deployment halfway. The
    // refusal has to come within the next three.
    peers.RunFor(3 * 60);
    ASSERT_FALSE(logged.empty());
    EXPECT_EQ(Reason(logged[0]), "a battle without an end");
}

TEST_F(Door, ASquadMayHaveFelledAWallWhileTheLineWasSilentButOnlyOnce) {
    TwoPeers peers({11, 20}, {22, 30});
    peers.RunFor(7);
    const CharacterSoldierKind& swordman = peers.second.Player().cards[0];
    const Ser_Soldier record = DesignHelper::GetDesignSoldierData(swordman);
    ASSERT_TRUE(peers.second.Deploy(swordman, {1, 0.5f}));
    // The guest steps alone for 12 seconds and hears nothing. What is told below happened during
    // that time, and each batch carries the frame in which it did.
    for (int frame = 0; frame < 12 * 60; ++frame) peers.second.Step(BATTLE_FRAME);
    logged.clear();
    const auto tell = [&](const std::string& line) {
        peers.second.network.OnReceiveMessageFromServer(line, NetworkServerController::Sender::Other);
    };
    tell(Batch(42, {"22", "0", "2", "1", "2", "1", "1", "1", "0.5", "0"}, 430));
    // What the whole squad deals when each of its units strikes once at full damage.
    const int blow = record.MaxDamage * record.Size;
    // Ten equal blows take down a wall of ten times their size. They lie 65 frames apart: with
    // left = 9 the frame is 565, then 630, and with left = 0 it is 1150. All arrive at once, so
    // the guest has to judge by these frames and not by the time of arrival.
    for (int left = 9; left >= 0; --left)
        tell(Batch(
            19,
            {"11", "1", std::to_string(blow), "True", "1", "2", std::to_string(blow * left), std::to_string(blow * 10)},
            430 + 720 - 65 * left));
    // The fall carries the frame of the last blow, 1150. It passes once, and the same line told
    // again is refused.
    const std::string fall = Batch(15, {"11", "1"}, 430 + 720);
    tell(fall);
    EXPECT_TRUE(logged.empty()) << logged[0];
    tell(fall);
    ASSERT_FALSE(logged.empty());
    EXPECT_EQ(Reason(logged[0]), "it has fallen already");
}

// An achievement counts what the host says that our units do.
TEST_F(Door, AHostCannotGiveDeeds) {
    using enum SOLDIER_CLASS;
    // A blow without power that leaves all 1200 hit points. It takes nothing from the building, so
    // it can be repeated without contradicting the hit points told before.
    const std::string bomb = Batch(19, {"11", "1", "0", "False", "1", std::to_string(int(Balloon)), "1200", "1200"});
    const std::tuple<SOLDIER_CLASS, std::string, std::string> cases[] = {
        {Treant, Batch(26, {"22", "2", "0", "1", "1"}), "nobody can call so often"},
        {Necromancer, Batch(26, {"22", "2", "0", "1", "1"}), "nobody can call so often"},
        {Balloon, bomb, "nobody can bomb so often"}};
    for (const auto& [card, deed, refusal] : cases) {
        TwoPeers peers({11, 20}, {22, 30}, DeckOf("Treant Necromancer Balloon"));
        peers.RunFor(12);
        const auto kind = std::ranges::find(peers.second.Player().cards, card, &CharacterSoldierKind::SoldierClass);
        ASSERT_TRUE(peers.second.Deploy(*kind, {1, 0.5f}));
        peers.RunFor(1);
        logged.clear();
        // Counts the lines sent, including the refused one, so 3 means that two have passed. If
        // none is refused the loop stops at 10 and the assertion below fails.
        int admitted = 0;
        while (logged.empty() && ++admitted < 10)
            peers.second.network.OnReceiveMessageFromServer(deed, NetworkServerController::Sender::Other);
        ASSERT_FALSE(logged.empty()) << NameOf(card);
        EXPECT_EQ(Reason(logged[0]), refusal) << logged[0];
        EXPECT_LE(admitted, 3);
    }
}

TEST_F(Door, EachUnitOfASquadMayCall) {
    // Comes before the peers, so that they find the changed table from their first frame on and
    // are gone before it is changed back.
    const EditedTables twoTreants({{"Treant", 0, "size", "2"}});
    TwoPeers peers({11, 20}, {22, 30}, DeckOf("Treant"));
    peers.RunFor(12);
    ASSERT_TRUE(peers.second.Deploy(peers.second.Player().cards[0], {1, 0.5f}));
    peers.RunFor(40);
    // More than 8 squads show that units have really been called. Otherwise the empty log below
    // would say nothing about the limit on calls.
    EXPECT_GT(peers.first.network.HostGameManager()->GetKingdom("22")->TeamCount, 8) << "they have called";
    EXPECT_TRUE(logged.empty()) << logged[0];
}

TEST_F(Door, EachFallenShipLetsOutOneFlockOfBats) {
    TwoPeers peers({11, 20}, {22, 30}, DeckOf("BombShip"));
    peers.RunFor(12);
    ASSERT_TRUE(peers.second.Deploy(peers.second.Player().cards[0], {1, 0.5f}));
    peers.RunFor(1);
    const ServerKingdom& guest = *peers.first.network.HostGameManager()->GetKingdom("22");
    // Brings the ship down in the host's match without a blow, so the bats come out and reach the
    // guest by the ordinary way.
    guest.TeamSoldiers.back()->Soldiers.front()->SetCurrentHp(0);
    peers.RunFor(1);
    // The flock is the newest squad, and the guest has accepted it without a complaint.
    ASSERT_EQ(guest.TeamSoldiers.back()->TeamClass, SOLDIER_CLASS::BombShipMinion);
    EXPECT_TRUE(logged.empty()) << logged[0];
    // Tells the guest of a second flock though no other ship has fallen. The one ship has already
    // been used up by the first.
    peers.second.network.OnReceiveMessageFromServer(
        Batch(42, {"22", "-10", "9", "4", "31", "1", "1", "1", "0", "0"}, 1000),
        NetworkServerController::Sender::Other);
    ASSERT_FALSE(logged.empty());
    EXPECT_NE(logged[0].find("nobody has called them"), std::string::npos) << logged[0];
}

// Honest lines with one value replaced, repeated, out of their order or blown up. FUZZ_ROUNDS makes it longer.
TEST_F(Door, Fuzzed) {
    // Chosen near the edges of what is accepted: the ids of both players, small numbers, the ends
    // of the 32-bit range, words in place of numbers, nan, and a number too long for an integer.
    const std::vector<std::string> lies = {"",
                                           "0",
                                           "1",
                                           "-1",
                                           "2",
                                           "3",
                                           "4",
                                           "13",
                                           "11",
                                           "22",
                                           "27",
                                           "49",
                                           "255",
                                           "True",
                                           "2147483647",
                                           "-2147483648",
                                           "x",
                                           "9",
                                           "nan",
                                           "1e38",
                                           "-8.5",
                                           "9999",
                                           "999999999999999999999999999999999999"};
    const char* const wanted = std::getenv("FUZZ_ROUNDS");
    for (int round = 0; round < (wanted != nullptr ? std::atoi(wanted) : 6); ++round) {
        // The round is the seed, so a round that fails can be repeated.
        Random random{uint64_t(round)};
        const auto anyOf = [&](const auto& list) { return list[size_t(random.Int(0, int(list.size())))]; };
        TwoPeers peers({11, 20}, {22, 30}, RandomDeck(random));
        struct Said {
            int id;
            std::vector<std::string> values;
        };
        // Both lists start with the join, so there is something to draw from before the first real
        // command has been recorded.
        std::vector<Said> inputs = {{3, Join()}}, effects = inputs;
        peers.second.onCommand = nullptr;
        // Collects what is really said in this match, as raw material for the lies. Commands up to
        // UPDATE_STAMINA_PROCESS are later sent to the host, the others to the guest.
        peers.first.onCommand = [&](int32_t, const Command& command) {
            Said said{int(command.CommandID), {}};
            for (size_t i = 0; i < command.Count(); ++i) said.values.push_back(command.Text(i));
            (said.id <= int(COMMAND_ID::UPDATE_STAMINA_PROCESS) ? inputs : effects).push_back(said);
        };
        // Even rounds start in the middle of the fight, odd ones while the two are still joining.
        if (round % 2 == 0) peers.RunFor(7);  // else from before the joins on
        for (int i = 0; i < 1500; ++i) {
            const bool isForHost = i % 2 == 0;
            Said said = anyOf(isForHost ? inputs : effects);
            // Int leaves out its upper end, so none, one or two values are replaced. One line in
            // ten then gets another command number, and one in twenty another count of values, up
            // to 4097.
            for (int changes = random.Int(0, 3); changes > 0 && !said.values.empty(); --changes)
                said.values[size_t(random.Int(0, int(said.values.size())))] = anyOf(lies);
            if (random.Int(0, 10) == 0) said.id = random.Int(0, 60);
            if (random.Int(0, 20) == 0) said.values.resize(size_t(anyOf(std::vector{0, 1, 3, 59, 4097})));
            // Even numbers go to the host as orders. Of the odd ones, which go to the guest, one
            // in four is a single command and the rest are batches.
            std::string line = isForHost    ? Line("1 " + std::to_string(said.id), said.values)
                               : i % 8 == 1 ? Line("2 1 " + std::to_string(said.id), said.values)
                                            : Batch(said.id, said.values);
            // The line cannot be empty here, since each form begins with its kind.
            if (random.Int(0, 10) == 0) line[size_t(random.Int(0, int(line.size())))] = char(random.Int(0, 256));
            if (random.Int(0, 200) == 0) line += BLANKS;
            (isForHost ? peers.line.second : peers.line.first)->OnPhotonSendMessage(line);
            // Real play goes on between the lies, with the stamina filled up so that a deployment
            // is not held back by its cost.
            if (i % 100 == 0 && peers.second.HasStarted()) {
                peers.second.Stamina().SetCurrentStamina(10);
                peers.second.Deploy(peers.second.Player().cards[size_t(random.Int(0, 8))], {1, 0.5f});
            }
            if (i % 10 == 0) peers.RunFor(0.1f);
        }
        const HostServerGameManager& match = *peers.first.network.HostGameManager();
        // After 1500 lines the match must still be whole, with its two kingdoms.
        match.CheckLinks();
        ASSERT_EQ(match.ServerKingdoms.size(), 2u);
        EXPECT_EQ(match.GetKingdom("11")->Level, 1) << "nobody has asked in the host's name";
        // The host deploys nothing in this test, so he must still have the two squads he began
        // with.
        EXPECT_EQ(match.GetKingdom("11")->TeamCount, 2);
    }
}

TEST_F(Door, ARecordMustPlayFromTheJoinsToTheEnd) {
    const Files::ScratchFolder scratch;
    const BattleFolders folders(scratch.path);
    TwoPeers peers({11, 20}, {22, 30});
    peers.RunFor(7);
    peers.second.Deploy(peers.second.Player().cards[0], {1, 0.5f});
    peers.RunFor(3);
    PipeCommandController& pipe = peers.second.pipe;
    // The battle is left after about ten seconds, so the ids and the result are set by hand: the
    // guest gives up and the host wins with 3.
    pipe.SetClientIDsToData("22", "11", false, 0, 0);
    BattleSide givesUp, wins;
    givesUp.clientID = "22";
    wins.clientID = "11";
    wins.scores = 3;
    pipe.SetBattleResultData(givesUp, wins);
    pipe.SaveBattleData(folders, nullptr);
    pipe.WaitForSave();
    // Read back from the folder, so the check covers what was stored and not what is still in
    // memory.
    ASSERT_TRUE(pipe.LoadPipeList(folders, 1));
    // The whole record has to pass first, or the refusals below would prove nothing.
    EXPECT_EQ(CheckRecord(pipe.BattleData), "");

    using Record = userdata::SavedBattleData;
    // Makes a damage that changes the first match in the first batch that has one, and then stops.
    // If no batch has it, the record stays whole, and the check below fails instead of passing
    // unnoticed.
    const auto replace = [](std::string from, std::string to) {
        return [=](Record& record) {
            for (std::string& batch : *record.mutable_battledata())
                if (const size_t at = batch.find(from); at != batch.npos)
                    return void(batch.replace(at, from.size(), to));
        };
    };
    // Frames far outside the battle, the wrong role, a broken end and a broken join, a squad whose
    // level goes from 1 to 10, and an empty record. Each damage alone has to be enough for a
    // refusal.
    const std::pair<const char*, std::function<void(Record&)>> damages[] = {
        {"a frame far off", [](Record& record) { record.set_battledataindex(3, 1e20f); }},
        {"the last one", [](Record& record) { record.set_battledataindex(record.battledata_size() - 1, 1e9f); }},
        {"the other role", [](Record& record) { record.set_ishost(true); }},
        {"no end", replace("{\"C\":16,", "{\"C\";16,")},
        {"a join", replace("\"False\",\"Ben\"", "\"Fakse\",\"Ben\"")},
        {"a level", replace("{\"C\":42,\"P\":[\"22\",\"0\",\"2\",\"1\",\"2\",\"1\"",
                            "{\"C\":42,\"P\":[\"22\",\"0\",\"2\",\"1\",\"2\",\"10\"")},
        {"nothing", [](Record& record) { record.Clear(); }}};
    for (const auto& [name, damage] : damages) {
        // Works on a copy, so that the damages do not add up.
        Record record = pipe.BattleData;
        damage(record);
        EXPECT_NE(CheckRecord(record), "") << name;
    }
}

// Two who play by the rules: whatever their devices and the line between them do, neither door may refuse anything.
#include <gtest/gtest.h>

#include <cstdlib>
#include <deque>

#include "TwoPeers.h"
#include "design/DesignHelper.h"
#include "engine/core/Log.h"
#include "engine/core/LostTime.h"
#include "tools/play/HandPlayer.h"

namespace {

// A game that leaves out frames, stands still while its player is away, and hears from the other one in gusts.
struct Device {
    HeadlessPeer& peer;
    InProcessConnection& line;
    float lostFrames, longestSilence;
    float leaves = 0, returns = 0;  // seconds
    double lostTime = 0;
    int silentFrames = 0;

    void Step(float now, Random& random) {
        --silentFrames;
        if ((now >= leaves && now < returns) || random.Real(0, 1) < lostFrames) {
            lostTime += BATTLE_FRAME;
            return;
        }
        LostTime::seconds = lostTime;
        if (silentFrames < 0) {
            line.Deliver(peer.network);
            silentFrames = random.Int(0, random.Int(0, 200) == 0 ? int(longestSilence * 60) + 1 : 15);
        }
        peer.Step(BATTLE_FRAME);
    }
};

}  // namespace

// DUELS=2000 plays so many, FIRST=14831 begins with that one.
TEST(HonestDuel, NoMoveIsRefusedAndNobodyIsTakenForALiar) {
    const char *const wanted = std::getenv("DUELS"), *const from = std::getenv("FIRST");
    const int duels = wanted != nullptr ? std::atoi(wanted) : 24, first = from != nullptr ? std::atoi(from) : 0;
    int ended = 0;
    for (int duel = first; duel < first + duels; ++duel) {
        std::vector<std::string> refused;
        const Log::SinkGuard sink([&](LogLevel level, std::string_view line) {
            if (level != LogLevel::Info) refused.emplace_back(line);
        });
        Random random{uint64_t(duel)};
        LostTime::seconds = 0;
        const KingdomJoin ann = HandPlayer::Anybody(random), ben = HandPlayer::Anybody(random);
        TwoPeers peers({11, 20}, ann, {22, 30}, ben);
        peers.first.onCommand = peers.second.onCommand = nullptr;
        constexpr float LOST[] = {0, 0.17f, 0.4f}, SILENCE[] = {0.1f, 1.5f, 11.9f};
        Device devices[] = {{peers.first, *peers.line.first, LOST[duel % 3], SILENCE[duel / 3 % 3]},
                            {peers.second, *peers.line.second, LOST[duel / 9 % 3], SILENCE[duel / 3 % 3]}};
        // Around the start. Nobody waits for a line that is silent for as long as well.
        for (Device& device : devices) {
            device.leaves = random.Real(0, 8);
            if (device.longestSilence < 2) device.returns = device.leaves + random.Real(0, 6);
        }
        HandPlayer players[] = {{peers.first, uint64_t(duel) + 1}, {peers.second, uint64_t(duel) + 2}};
        for (int frame = 0; frame < 600 * 60 && !(peers.first.End() && peers.second.End()); ++frame) {
            for (Device& device : devices) device.Step(float(frame) / 60, random);
            if (frame % 20 == 0)
                for (HandPlayer& player : players) player.Step();
        }
        ended += peers.second.End().has_value();
        EXPECT_TRUE(refused.empty()) << "duel " << duel << ": " << refused.size() << ", first " << refused[0];
    }
    EXPECT_GT(ended, duels / 2);
}

// Two squads of one card meet at any places: 1 if the host's has won, -1 if the guest's has.
static int SidesLeft(SOLDIER_CLASS card, uint64_t seed, bool areSwapped) {
    Deck deck;
    deck[0] = {RaceOf(card), card};
    TwoPeers peers({11, 20}, {22, 30}, deck);
    peers.first.onCommand = peers.second.onCommand = nullptr;
    peers.line.first->framesUnderWay = peers.line.second->framesUnderWay = 5;  // 83 ms
    Random random(seed);
    peers.RunFor(7);
    const int cost = DesignHelper::GetDesignSoldierData(deck[0]).Cost;
    while (peers.second.Stamina().GetCurrentStamina() < float(cost)) peers.RunFor(0.2f);
    struct Move {
        Vec2 place;
        int frame;
    } moves[2];
    for (Move& move : moves)
        move = {BattlefieldLayout::Get().NearestDeployPlace({random.Real(-3.5f, -0.3f), random.Real(-2, 3)}, true),
                random.Int(0, 120)};
    if (areSwapped) std::swap(moves[0], moves[1]);
    moves[1].place.x *= -1;
    const HostServerGameManager& match = *peers.first.network.HostGameManager();
    const auto stands = [&](const char* side) {
        return match.GetKingdom(side)->GetTeamSoldierFromKingdom(2) != nullptr;
    };
    for (int frame = 0; frame < 60 * 60; ++frame) {
        if (frame == moves[0].frame) peers.first.Deploy(deck[0], moves[0].place);
        if (frame == moves[1].frame) peers.second.Deploy(deck[0], moves[1].place);
        peers.RunFor(0.017f);
        if (frame > 150 && !(stands("11") && stands("22"))) break;
    }
    return int(stands("11")) - int(stands("22"));
}

// FAIR_DUELS=400 plays so many with each card.
TEST(HonestDuel, NeitherSideWinsByItsSeat) {
    const char* const wanted = std::getenv("FAIR_DUELS");
    std::vector<SOLDIER_CLASS> cards = {SOLDIER_CLASS::Gunner, SOLDIER_CLASS::Huntress, SOLDIER_CLASS::Core};
    if (wanted != nullptr) {
        cards.clear();
        for (const EnumName& card : EnumNames<SOLDIER_CLASS>::All()) {
            const SOLDIER_RACE race = RaceOf(SOLDIER_CLASS(card.value));
            const bool fights = race >= SOLDIER_RACE::Human && race <= SOLDIER_RACE::Undead;
            if (fights && !card.name.ends_with("Minion") && card.name != "BowMan")
                cards.push_back(SOLDIER_CLASS(card.value));
        }
    }
    const int duels = wanted != nullptr ? std::atoi(wanted) : 100;
    for (const SOLDIER_CLASS card : cards) {
        int host = 0, guest = 0;
        for (int duel = 0; duel < duels; ++duel) {
            const int left = SidesLeft(card, uint64_t(duel / 2), duel % 2 == 1);
            host += left > 0, guest += left < 0;
        }
        if (wanted != nullptr) std::printf("%s: host %d, guest %d\n", std::string(NameOf(card)).c_str(), host, guest);
        EXPECT_LT(std::max(host, guest), 0.6f * float(host + guest)) << NameOf(card) << ": " << host << " to " << guest;
    }
}

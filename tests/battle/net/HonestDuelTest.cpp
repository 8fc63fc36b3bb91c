// Two who play by the rules: whatever their devices and the line between them do, neither door may refuse anything.
#include <gtest/gtest.h>

#include <cstdlib>
#include <deque>

#include "TwoPeers.h"
#include "battle/units/TitanSpawnController.h"
#include "engine/core/Log.h"
#include "engine/core/LostTime.h"

namespace {

// Of any progress, in any arena.
KingdomJoin AnyPlayer(Random& random) {
    KingdomJoin player = TwoPeers::PlayerOf("Any", RandomDeck(random));
    player.playerLevel = random.Int(1, GAME_SETTING::MAX_PLAYER_LEVEL + 1);
    player.miniMap = MINI_MAP(random.Int(0, int(EnumNames<MINI_MAP>::All().size())));
    Deck& deck = player.cards;
    for (size_t i = 0; i < 8; ++i) {
        deck[i].CardUpgradeLevel = random.Int(1, GAME_SETTING::CARD_UPGRADE_MAX_LEVEL + 1);
        for (size_t talent = 1; talent < 3; ++talent) deck[i].TalentBranchSelectedIndices[talent] = random.Int(0, 3);
    }
    return player;
}

// Four cards in the hand; a played one goes behind those that wait.
class Player {
public:
    Player(HeadlessPeer& peer, uint64_t seed) : peer_(peer), random_(seed) {
        for (const CharacterSoldierKind& card : peer.Player().cards)
            if (card.SoldierClass != SOLDIER_CLASS::NoneClass) cards_.push_back(card);
    }
    void Step(const HostServerGameManager& match) {
        const ServerKingdom* const own = match.GetKingdom(peer_.Player().clientID);
        if (!peer_.HasStarted() || peer_.End() || own == nullptr) return;
        if (peer_.Level() != level_) {
            level_ = peer_.Level();
            const SOLDIER_CLASS titan = TitanSpawnController::GetTitanSoldierClass(peer_.Player().miniMap, level_);
            cards_.insert(cards_.begin() + 4, {.SoldierRace = SOLDIER_RACE::Titan, .SoldierClass = titan});
        }
        if (!isRising_ && level_ < GAME_SETTING::MAX_LEVEL && own->UpgradeManager.ReadyToUpgradeOnlyPoint()) {
            isRising_ = true;
            return peer_.Upgrade();
        }
        isRising_ = isRising_ && own->Level == level_;
        const auto played = cards_.begin() + random_.Int(0, 4);
        const Vec2 place =
            BattlefieldLayout::Get().NearestDeployPlace({random_.Real(-3.5f, 0), random_.Real(-2, 3)}, true);
        if (!peer_.Deploy(*played, {peer_.Player().isHost ? place.x : -place.x, place.y})) return;
        const CharacterSoldierKind card = *played;
        *played = cards_[4];
        cards_.erase(cards_.begin() + 4);
        if (card.SoldierRace != SOLDIER_RACE::Titan) cards_.push_back(card);
    }

private:
    HeadlessPeer& peer_;
    Random random_;
    std::deque<CharacterSoldierKind> cards_;
    int level_ = 1;
    bool isRising_ = false;
};

// A game that leaves out frames, and hears from the other one in gusts.
struct Device {
    HeadlessPeer& peer;
    InProcessConnection& line;
    float lostFrames, longestSilence;
    double lostTime = 0;
    int silentFrames = 0;

    void Step(Random& random) {
        if (--silentFrames < 0) {
            line.Deliver(peer.network);
            silentFrames = random.Int(0, random.Int(0, 200) == 0 ? int(longestSilence * 60) + 1 : 15);
        }
        LostTime::seconds = lostTime;
        if (random.Real(0, 1) < lostFrames)
            lostTime += BATTLE_FRAME;
        else
            peer.Step(BATTLE_FRAME);
    }
};

}  // namespace

// DUELS=2000 plays so many.
TEST(HonestDuel, NoMoveIsRefusedAndNobodyIsTakenForALiar) {
    const char* const wanted = std::getenv("DUELS");
    const int duels = wanted != nullptr ? std::atoi(wanted) : 24;
    int ended = 0;
    for (int duel = 0; duel < duels; ++duel) {
        std::vector<std::string> refused;
        const Log::SinkGuard sink([&](LogLevel level, std::string_view line) {
            if (level != LogLevel::Info) refused.emplace_back(line);
        });
        Random random{uint64_t(duel)};
        LostTime::seconds = 0;
        const KingdomJoin ann = AnyPlayer(random), ben = AnyPlayer(random);
        TwoPeers peers({11, 20}, ann, {22, 30}, ben);
        peers.first.onCommand = peers.second.onCommand = nullptr;
        constexpr float LOST[] = {0, 0.17f, 0.4f}, SILENCE[] = {0.1f, 1.5f, 11.9f};
        Device devices[] = {{peers.first, *peers.line.first, LOST[duel % 3], SILENCE[duel / 3 % 3]},
                            {peers.second, *peers.line.second, LOST[duel / 9 % 3], SILENCE[duel / 3 % 3]}};
        Player players[] = {{peers.first, uint64_t(duel) + 1}, {peers.second, uint64_t(duel) + 2}};
        for (int frame = 0; frame < 300 * 60 && !(peers.first.End() && peers.second.End()); ++frame) {
            for (Device& device : devices) device.Step(random);
            if (frame % 20 == 0 && peers.first.network.HostGameManager() != nullptr)
                for (Player& player : players) player.Step(*peers.first.network.HostGameManager());
        }
        ended += peers.second.End().has_value();
        EXPECT_TRUE(refused.empty()) << "duel " << duel << ": " << refused.size() << ", first " << refused[0];
    }
    EXPECT_GT(ended, duels / 2);
}

// A whole battle on one machine without a window: the left player's machine runs the match, the right side's inputs are
// executed at once, as those of an AI.
//
//     HeadlessBattle battle({.seed = 7, .decks = {DeckOf("Swordman Huntress"), DeckOf("Axe")}});
//     battle.StartFight();
//     battle.Deploy(Side::Left, battle.Card(Side::Left, 0), {-2, 0.5f});
//     battle.RunFor(20);
#pragma once

#include <array>
#include <memory>
#include <string_view>

#include "battle/sim/HeadlessPeer.h"

enum class Side { Left, Right };
constexpr float BATTLE_FRAME = 1.0f / 60;

using Deck = std::array<CharacterSoldierKind, ArmyBattleGameUtil::SLOTS>;
// Class names, each with its card level if it is not 1: "Swordman Axe:5". A name that no unit has is a
// std::invalid_argument.
Deck DeckOf(std::string_view names, int cardLevel = 1);
Deck RandomDeck(Random& random);  // eight different cards
SOLDIER_RACE RaceOf(SOLDIER_CLASS soldierClass);

class HeadlessBattle {
public:
    struct Settings {
        uint64_t seed = 1;
        std::array<Deck, 2> decks;
        std::array<int, 2> playerLevels{1, 1};
        GAME_MODE mode = GAME_MODE::ONLINE;
        bool hasRightSide = true;  // false: an AI joins by itself
    };
    static constexpr std::string_view CLIENT_IDS[] = {"1", "2"};

    explicit HeadlessBattle(const Settings& settings);
    ~HeadlessBattle();

    void Step(float updateTime = BATTLE_FRAME);
    void StartFight();  // steps until both sides fight
    void RunFor(float seconds);
    // Until a castle falls; false when the time is over first.
    bool RunToEnd(float seconds = 15 * 60);

    // False: the side cannot pay. Spells and titans go the same way.
    bool Deploy(Side side, const CharacterSoldierKind& card, Vec2 position, int targetTeamId = -1,
                int targetSoldierId = -1);
    // Puts a squad on the field at once, without arrival and without paying; for duels.
    ServerTeamSoldier& Place(Side side, SOLDIER_CLASS soldierClass, Vec2 position, int level = 1, int cardLevel = 1);
    void DismissArchers();  // of both walls
    bool CanUpgrade(Side side) const;
    void Upgrade(Side side);

    HostServerGameManager& Match() const { return *peer.network.HostGameManager(); }
    ServerKingdom& Kingdom(Side side) const {
        return side == Side::Left ? *Match().GetKingdom(CLIENT_IDS[0]) : *Match().GetOtherKingdom(CLIENT_IDS[0]);
    }
    const CharacterSoldierKind& Card(Side side, size_t slot) const { return settings_.decks[size_t(side)][slot]; }
    float Stamina(Side side) const;
    bool IsOver() const { return peer.End().has_value(); }
    double Seconds() const { return seconds_; }  // since the start, arrival screens included

private:
    Settings settings_;
    double seconds_ = 0;

public:
    HeadlessPeer peer;  // of the left player; also what the right side is shown
};

// Plays whatever it can pay at a sensible place: for tests and figures, not an opponent.
class CarelessPlayer {
public:
    CarelessPlayer(Side side, uint64_t seed) : side_(side), random_(seed) {}
    void Step(HeadlessBattle& battle);

private:
    Side side_;
    Random random_;
    int framesToWait_ = 0;
};

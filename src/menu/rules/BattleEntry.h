// Where the next battle is fought, for what, and against whom.
#pragma once

#include <string>

class Random;
struct BattleSetup;
struct KingdomJoin;

namespace BattleEntry {

enum class Kind {
    Ranked,    // in any arena reached; in one that was never played, if there is one
    Offline,   // in any arena reached
    Friendly,  // in the current arena, without rewards
    Training,  // the same
    Lesson,    // in the current arena
};
BattleSetup Prepare(Kind kind, Random& chance);  // with the deck and the seed that were handed over

// What the battle button leads to, by the player's lessons.
enum class Road { Lesson, Practice, Search };
Road CurrentRoad();

// Whether a search gets an AI for an opponent without asking the server. `roll`: 1 to 100.
constexpr bool MeetsAI(int aiPercent, int roll) {
    return aiPercent >= roll;
}

KingdomJoin JoinOfPlayer(const BattleSetup& battle, const std::string& clientID, bool isHost);
// Whether a battle will take him in: it looks at him as at a stranger.
bool CanJoin();

void CountBattle();  // once for each, a training at its end: the picks of its cards, achievements, quests

}  // namespace BattleEntry

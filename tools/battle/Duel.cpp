/*
 * Fights out two decks on an open field and prints the fight as lines of text. PlayDuel starts a
 * battle with empty decks, clears away the archers and only then places the cards in two columns
 * that face each other. From there on the battle reports through its commands: Describe turns
 * those that a player would see into a sentence, and the rest give an empty line that isn't
 * printed. The end is found by looking at the squads of both sides, since a duel doesn't need a
 * fallen castle.
 */
#include "Duel.h"

#include <cstdio>

#include "battle/sim/HeadlessBattle.h"

namespace {

constexpr float HALF_DISTANCE = 1.2f, ROW_HEIGHT = 0.5f;
constexpr double LONGEST = 120;  // seconds

// "right Skeleton 3": the unit whose three ids begin at this parameter.
std::string UnitAt(const HeadlessBattle& battle, const Command& command, size_t first) {
    // The three ids are the player, the team and the soldier. A team id that none of the player's
    // teams has leaves the kind as building, and then no soldier number is added.
    const Side side = command.Is(first, HeadlessBattle::CLIENT_IDS[0]) ? Side::Left : Side::Right;
    std::string kind = "building";
    for (const std::unique_ptr<ServerTeamSoldier>& team : battle.Kingdom(side).AllTeams())
        if (team->TeamID == command.Int(first + 1)) kind = NameOf(team->TeamClass);
    const std::string name = (side == Side::Left ? "left " : "right ") + kind;
    return kind == "building" ? name : name + " " + command.Text(first + 2);
}

// What a player would see; empty for the rest.
std::string Describe(const HeadlessBattle& battle, const Command& command) {
    // The first argument is never read: its type alone tells which enum the parameter holds, and
    // so lets the compiler deduce E.
    const auto nameOf = [&]<class E>(E, size_t index) { return std::string(NameOf(command.Enum<E>(index))); };
    switch (command.CommandID) {
        case COMMAND_ID::CLIENT_SET_SOILDER_ATTACK_STATE: {
            // The target's building stands between its side and its squad.
            const Side side = command.Is(3, HeadlessBattle::CLIENT_IDS[0]) ? Side::Left : Side::Right;
            const ServerSoldier* const target =
                battle.Kingdom(side).GetSoldierFromKingdom(command.Int(5), command.Int(6));
            return UnitAt(battle, command, 0) + " attacks " +
                   (target != nullptr ? std::string(NameOf(target->JobClass)) + " " + command.Text(6) : "a building");
        }
        case COMMAND_ID::CLIENT_SET_SOLDIER_INJURE_STATE:
            return UnitAt(battle, command, 0) + " loses " + command.Text(3) + " to " + nameOf(SOLDIER_CLASS{}, 6) +
                   ", has " + command.Text(8) + " of " + command.Text(9);
        case COMMAND_ID::CLIENT_SET_SOLDIER_DEATH_STATE: return UnitAt(battle, command, 0) + " dies";
        case COMMAND_ID::CLIENT_SET_SOLDIER_SKILL_STATE: return UnitAt(battle, command, 0) + " uses its skill";
        case COMMAND_ID::CLIENT_SET_SOLDIER_BUFF_EFFECT:
            return UnitAt(battle, command, 0) + " gets " + nameOf(BUFF_EFFECT_TYPE{}, 3) + " from " +
                   nameOf(SOLDIER_CLASS{}, 5);
        case COMMAND_ID::CLIENT_SET_SOLDIER_REMOVE_BUFF_EFFECT:
            return UnitAt(battle, command, 0) + " is rid of " + nameOf(BUFF_EFFECT_TYPE{}, 3);
        case COMMAND_ID::CLIENT_SET_POSITION_PUSH_BACK:
            return UnitAt(battle, command, 0) + " is pushed to " + command.Text(3) + " " + command.Text(4);
        case COMMAND_ID::CLIENT_SET_TEAM_START_DEPLOY: return nameOf(SOLDIER_CLASS{}, 4) + " squad comes";
        case COMMAND_ID::CLIENT_SET_PILLAR_INJURE_STATE:
            return "a building loses " + command.Text(2) + " to " + nameOf(SOLDIER_CLASS{}, 5);
        default: return {};
    }
}

void PlaceAll(HeadlessBattle& battle, Side side, const Deck& deck) {
    size_t squads = 0;
    for (const CharacterSoldierKind& card : deck) {
        if (card.SoldierClass == SOLDIER_CLASS::NoneClass) continue;
        // The integer division spreads the squads out from the middle: numbers 0, 1, 2 and 3 get
        // the rows 0, -0.5, 0.5 and -1. Squads are counted instead of cards, so an empty card
        // leaves no gap.
        const float row = static_cast<float>((squads + 1) / 2) * (squads % 2 == 0 ? ROW_HEIGHT : -ROW_HEIGHT);
        const Vec2 position{side == Side::Left ? -HALF_DISTANCE : HALF_DISTANCE, row};
        battle.Place(side, card.SoldierClass, position, 1, card.CardUpgradeLevel);
        ++squads;
    }
}

// With those that the cards called.
bool AreDead(const HeadlessBattle& battle, Side side) {
    // Squads on walls don't count, and a side that has no others counts as dead, so an empty deck
    // leaves nothing to fight.
    for (const std::unique_ptr<ServerTeamSoldier>& squad : battle.Kingdom(side).AllTeams())
        if (!squad->standsOnWall && squad->State() != TEAM_STATE::DEATH) return false;
    return true;
}

void PrintSurvivors(const char* name, const HeadlessBattle& battle, Side side) {
    std::printf("%s:", name);
    for (const std::unique_ptr<ServerTeamSoldier>& squad : battle.Kingdom(side).AllTeams())
        for (const std::unique_ptr<ServerSoldier>& soldier : squad->AllSoldiers())
            if (!squad->standsOnWall && !soldier->IBattleObjectIsDead())
                std::printf(" %s %d/%d", std::string(NameOf(soldier->JobClass)).c_str(), soldier->GetCurrentHP(),
                            soldier->GetMaxHp());
    std::puts(AreDead(battle, side) ? " nobody is left" : "");
}

}  // namespace

void PlayDuel(const std::string& left, const std::string& right, uint64_t seed) {
    HeadlessBattle battle({.seed = seed, .decks = {}});
    battle.StartFight();
    battle.DismissArchers();
    battle.RunFor(0.2f);  // what has happened so far is told
    const double start = battle.Seconds();
    // The listener is set before the cards are placed, so that their arrival is printed too, with
    // times counted from start.
    battle.peer.onCommand = [&](int32_t, const Command& command) {
        const std::string line = Describe(battle, command);
        if (!line.empty()) std::printf("%6.2f %s\n", battle.Seconds() - start, line.c_str());
    };
    PlaceAll(battle, Side::Left, DeckOf(left));
    PlaceAll(battle, Side::Right, DeckOf(right));
    const auto isFought = [&] {
        return !AreDead(battle, Side::Left) && !AreDead(battle, Side::Right) && !battle.IsOver() &&
               battle.Seconds() - start < LONGEST;
    };
    // The inner loop stops as soon as one side is dead, but a squad may still arrive in the next
    // 0.2 seconds; then the outer condition holds again and the fight goes on. Once the battle is
    // over or 120 seconds have passed, it stays false.
    do {
        while (isFought()) battle.Step();
        battle.RunFor(0.2f);  // who falls may call others
    } while (isFought());
    PrintSurvivors("left", battle, Side::Left);
    PrintSurvivors("right", battle, Side::Right);
}

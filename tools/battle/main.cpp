// ./tool battle: whole battles without a window.
#include <algorithm>
#include <atomic>
#include <chrono>
#include <cstdio>
#include <fstream>
#include <iostream>
#include <map>
#include <sstream>
#include <thread>

#include "AISides.h"
#include "Duel.h"
#include "battle/net/CommandText.h"
#include "battle/sim/HeadlessBattle.h"
#include "design/DesignHelper.h"
#include "engine/core/CommandLine.h"
#include "engine/core/Log.h"
#include "save/BattleFolders.h"

namespace {

// One line of a script. The seconds count from the start of the fight, not from the zero of the
// battle's own clock.
struct Order {
    float seconds = 0;
    Side side{};
    CharacterSoldierKind card;  // none: level up
    Vec2 position;
};

// From the command line script is a path, but Replay fills it with the orders themselves; Play
// only asks whether it is empty. Level 0 leaves the cards as they were drawn, and a land below 0
// is left to chance.
struct Options {
    uint64_t seed = 1;
    std::string left, right, script, save, replay, folder;
    int battle = 0, count = 1, level = 0;
    float minutes = 15;
    int land = -1;
    bool stream = false, events = false, cards = false, check = false, duel = false, thoughts = false;
};

// Gives the orders sorted by time, because Play walks them with one index and stops at the first
// that isn't due. A line that doesn't begin with a number is passed over, which covers blank lines
// and remarks; after a number, a wrong side or a lacking place throws.
std::vector<Order> ReadScript(const std::string& script) {
    std::vector<Order> orders;
    std::istringstream lines(script);
    for (std::string line; std::getline(lines, line);) {
        std::istringstream words(line.substr(0, line.find('#')));
        Order order;
        std::string side, card;
        if (!(words >> order.seconds)) continue;
        if (!(words >> side >> card) || (side != "left" && side != "right"))
            throw std::invalid_argument("not an order: " + line);
        order.side = side == "left" ? Side::Left : Side::Right;
        if (card != "upgrade") {
            // The card is read as a deck of one, so a script can give it a level as well, such as
            // Huntress:5.
            order.card = DeckOf(card)[0];
            if (!(words >> order.position.x >> order.position.y)) throw std::invalid_argument("no place in: " + line);
        }
        orders.push_back(order);
    }
    // Stable, so that orders for the same second stay as the file has them: the one written first
    // is played first and has the first call on the stamina.
    std::stable_sort(orders.begin(), orders.end(),
                     [](const Order& a, const Order& b) { return a.seconds < b.seconds; });
    return orders;
}

// Writes a deck in the form that --left and --right take, such as "Huntress:5 Giant:1 ", so that a
// saved deck can be read again. Empty places are left out.
std::string NamesOf(const Deck& deck) {
    std::string names;
    for (const CharacterSoldierKind& card : deck)
        if (card.SoldierClass != SOLDIER_CLASS::NoneClass)
            names += std::string(NameOf(card.SoldierClass)) + ":" + std::to_string(card.CardUpgradeLevel) + " ";
    return names;
}

struct Statistics {
    int deployed = 0, killed = 0, buildingDamage = 0;
};

bool IsEvent(COMMAND_ID id) {
    switch (id) {
        case COMMAND_ID::CLIENT_SET_TEAM_START_DEPLOY:
        case COMMAND_ID::CLIENT_SET_TEAM_DEATH_STATE:
        case COMMAND_ID::CLIENT_SET_TEAM_FIGHTING_STATE:
        case COMMAND_ID::CLIENT_SET_PILLAR_DESTROYED:
        case COMMAND_ID::CLIENT_SET_PILLAR_MAIN_DESTROYED:
        case COMMAND_ID::CLIENT_SET_UPGRADE: return true;
        default: return false;
    }
}

// What one battle leaves behind, so that the sums over many can be made after all have been
// played. Without a winner the time ran out, and the score stays 0.
struct Outcome {
    std::array<Deck, 2> decks;
    std::array<Statistics, 2> statistics;
    std::map<SOLDIER_CLASS, Statistics> cards;  // of both sides
    std::optional<Side> winner;
    int score = 0;
    double seconds = 0;
    std::string hash;
};

// The levels are set after the draw and take no random number, so a seed gives the same cards with
// and without --level. A level above a card's top is cut to that top.
Deck RandomDeck(Random& chance, int level) {
    Deck deck = RandomDeck(chance);
    if (level > 0)
        for (CharacterSoldierKind& card : deck)
            card.CardUpgradeLevel = std::min(level, DesignHelper::GetDesignSoldierMaxLevelCardUpgrade(card));
    return deck;
}

// The generator, the battle and its players are local to a call, which PlayMany relies on when it
// runs several at once. The steps have an order: decks before the battle, the listener before the
// fight, the AIs after its start.
Outcome Play(const Options& options, uint64_t seed, const std::vector<Order>& script) {
    Random chance(seed);
    Outcome outcome;
    AISides ai(options.left, options.right, options.land, chance);
    // A list in braces is evaluated from left to right, so the left deck takes its random numbers
    // before the right one and a seed keeps giving the same pair.
    outcome.decks = {ai.IsLeft()            ? ai.DeckOf(Side::Left)
                     : options.left.empty() ? RandomDeck(chance, options.level)
                                            : DeckOf(options.left),
                     ai.IsRight()            ? ai.DeckOf(Side::Right)
                     : options.right.empty() ? RandomDeck(chance, options.level)
                                             : DeckOf(options.right)};
    std::array<int, 2> castles = ai.CastleLevels();
    // A side without an AI has castle level 1 from CastleLevels, and 1 it stays without --level.
    // An AI's castle can be raised by the option but not lowered.
    for (int& level : castles) level = std::max(level, std::min(options.level, GAME_SETTING::MAX_PLAYER_LEVEL));
    HeadlessBattle battle({.seed = seed, .decks = outcome.decks, .playerLevels = castles});
    // Kills and damage come with a player and a team number but without the card, so the class is
    // noted when the squad is deployed. The player is part of the key to keep equal team numbers
    // of the two sides apart.
    std::map<std::pair<std::string, int>, SOLDIER_CLASS> squads;
    battle.peer.onCommand = [&](int32_t frame, const Command& command) {
        Statistics& side = outcome.statistics[command.Is(0, HeadlessBattle::CLIENT_IDS[0]) ? 0 : 1];
        const auto count = [&](int team, int Statistics::*number, int amount) {
            side.*number += amount;
            outcome.cards[squads[{command.Text(0), team}]].*number += amount;
        };
        // The class has to be stored before count runs, because count looks it up; the other way
        // round the deployment would be added to a default class.
        if (command.CommandID == COMMAND_ID::CLIENT_SET_TEAM_START_DEPLOY) {
            squads[{command.Text(0), command.Int(2)}] = command.Enum<SOLDIER_CLASS>(4);
            count(command.Int(2), &Statistics::deployed, 1);
        } else if (command.CommandID == COMMAND_ID::CLIENT_STATISTICS_KILL_SOLDIER) {
            count(command.Int(1), &Statistics::killed, 1);
        } else if (command.CommandID == COMMAND_ID::CLIENT_STATISTICS_DMG_BUILDING) {
            count(command.Int(1), &Statistics::buildingDamage, command.Int(3));
        }
        if (options.stream || (options.events && IsEvent(command.CommandID)))
            std::printf("%6d %s\n", frame, CommandText::Readable(command).c_str());
    };
    battle.StartFight();
    // Both exist in any case but act only when their Step is called, which the loop leaves out for
    // AI sides and scripts.
    CarelessPlayer left(Side::Left, seed), right(Side::Right, seed + 1);
    const double start = battle.Seconds(), end = start + options.minutes * 60;
    ai.Join(battle, seed, options.thoughts);
    size_t next = 0;
    while (!battle.IsOver() && battle.Seconds() < end) {
        // A script keeps the careless players out on both sides, even if its file has no orders.
        // AIs go on playing beside it.
        if (options.script.empty()) {
            if (!ai.IsLeft()) left.Step(battle);
            if (!ai.IsRight()) right.Step(battle);
        }
        // Several orders may fall due in one frame, and all of them are played before the step.
        // One that lacks stamina is reported and dropped, not tried again.
        for (; next < script.size() && script[next].seconds <= battle.Seconds() - start; ++next) {
            const Order& order = script[next];
            if (order.card.SoldierClass == SOLDIER_CLASS::NoneClass)
                battle.Upgrade(order.side);
            else if (!battle.Deploy(order.side, order.card, order.position))
                std::fprintf(stderr, "%.1f s: not enough stamina for %s\n", double(order.seconds),
                             std::string(NameOf(order.card.SoldierClass)).c_str());
        }
        // The AIs come after the step, so they see what this frame has changed.
        battle.Step();
        ai.Step();
        if (options.check) battle.Match().CheckLinks();
    }
    outcome.seconds = battle.Seconds() - start;
    // Room for the 16 hex digits of a 64-bit number and the closing zero. Leading zeros are kept,
    // so the text has one fixed length, and Replay compares it as text.
    char hash[17];
    std::snprintf(hash, sizeof hash, "%016llx", static_cast<unsigned long long>(battle.Match().StateHash()));
    outcome.hash = hash;
    if (battle.IsOver()) {
        outcome.winner = battle.peer.End()->winner == HeadlessBattle::CLIENT_IDS[0] ? Side::Left : Side::Right;
        outcome.score = battle.peer.End()->winnerScore;
    }
    return outcome;
}

void Print(const Outcome& outcome) {
    const char* const result = !outcome.winner ? "draw" : *outcome.winner == Side::Left ? "left wins" : "right wins";
    // The fraction is cut off before the division: 125.7 seconds are printed as 2:05.
    std::printf("%s after %d:%02d, %d stars; end %s\n", result, int(outcome.seconds) / 60, int(outcome.seconds) % 60,
                outcome.score, outcome.hash.c_str());
    for (size_t side = 0; side < 2; ++side) {
        const Statistics& sums = outcome.statistics[side];
        std::printf("  %-5s %3d squads, %3d kills, %5d damage to buildings; %s\n", side == 0 ? "left" : "right",
                    sums.deployed, sums.killed, sums.buildingDamage, NamesOf(outcome.decks[side]).c_str());
    }
}

// A card is as good as the battles that its decks win.
void PrintCards(const std::vector<Outcome>& outcomes) {
    struct Sums : Statistics {
        int battles = 0, wins = 0;
    };
    std::map<SOLDIER_CLASS, Sums> cards;
    for (const Outcome& outcome : outcomes) {
        for (const auto& [card, statistics] : outcome.cards) {
            cards[card].deployed += statistics.deployed;
            cards[card].killed += statistics.killed;
            cards[card].buildingDamage += statistics.buildingDamage;
        }
        // Each deck counts as a battle for its cards, so a card that both sides hold once gets two
        // battles and, if somebody wins, one win: 50 percent. A draw has no winner, which equals
        // neither side, and so adds a battle without a win.
        for (size_t side = 0; side < 2; ++side)
            for (const CharacterSoldierKind& card : outcome.decks[side]) {
                ++cards[card.SoldierClass].battles;
                cards[card.SoldierClass].wins += outcome.winner == Side(side);
            }
    }
    std::printf("%-18s %4s %8s %7s %7s %18s\n", "card", "cost", "battles", "won", "kills", "building damage");
    for (const auto& [card, sums] : cards) {
        // Without this the two averages below would divide by 0. A card that came into play from
        // no deck still has 0 battles, hence the other test in the output.
        if (card == SOLDIER_CLASS::NoneClass || sums.deployed == 0) continue;
        const int cost = DesignHelper::GetDesignSoldierData(RaceOf(card), card, 1, 1, 0, 0, 0, true, -1).Cost;
        std::printf("%-18s %4d %8d %6.0f%% %7.1f %18.0f\n", std::string(NameOf(card)).c_str(), cost, sums.battles,
                    sums.battles > 0 ? 100.0 * sums.wins / sums.battles : 0, double(sums.killed) / sums.deployed,
                    double(sums.buildingDamage) / sums.deployed);
    }
    std::puts("kills and damage: each time the card was played");
}

void PlayMany(const Options& options, const std::vector<Order>& script) {
    // All places exist before the threads start, so each thread writes into its own without a lock
    // and the vector doesn't grow meanwhile.
    std::vector<Outcome> outcomes(size_t(options.count));
    std::atomic<size_t> next = 0;
    const auto begin = std::chrono::steady_clock::now();
    {
        // The threads are joined at the end of this block, so the time is taken after the last
        // battle and the outcomes are complete before they are read.
        std::vector<std::jthread> workers;
        for (unsigned i = 0; i < std::max(1u, std::thread::hardware_concurrency()); ++i)
            workers.emplace_back([&] {
                // Each number is handed out once: --seed 10 with --count 3 plays the seeds 10, 11
                // and 12, and the outcomes keep that order whichever thread is first.
                for (size_t n; (n = next++) < outcomes.size();) outcomes[n] = Play(options, options.seed + n, script);
            });
    }
    const double taken = std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count();

    int wins[2] = {};
    double seconds = 0;
    std::vector<double> lengths;
    for (const Outcome& outcome : outcomes) {
        if (outcome.winner) ++wins[int(*outcome.winner)];
        seconds += outcome.seconds;
        lengths.push_back(outcome.seconds);
    }
    // Sorted for the quarters: of 8 battles the lengths at places 2, 4 and 6 are printed. This
    // needs at least one battle, and main turns smaller counts away.
    std::sort(lengths.begin(), lengths.end());
    std::printf("%d battles: left wins %d, right %d, draws %d; half last %.0f to %.0f s, the middle one %.0f s\n",
                options.count, wins[0], wins[1], options.count - wins[0] - wins[1], lengths[lengths.size() / 4],
                lengths[lengths.size() * 3 / 4], lengths[lengths.size() / 2]);
    std::printf("%.1f hours of battle in %.1f s\n", seconds / 3600, taken);
    if (options.cards) PrintCards(outcomes);
    std::printf("left %d right %d draw %d\n", wins[0], wins[1], options.count - wins[0] - wins[1]);
}

// What it takes to play the battle again, then the hash of its end.
void Save(const Options& options, const Outcome& outcome, const std::string& script) {
    // The decks are written as they were played, with names and levels, so cards that came by
    // chance are fixed in the file.
    std::ofstream file(options.save);
    file << "seed " << options.seed << "\nleft " << NamesOf(outcome.decks[0]) << "\nright " << NamesOf(outcome.decks[1])
         << "\nminutes " << options.minutes << "\n";
    std::istringstream lines(script);
    for (std::string line; std::getline(lines, line);) file << "order " << line << "\n";
    file << "end " << outcome.hash << "\n";
}

// Works on a copy of the options, because the words of the file overwrite them. The orders are
// gathered into one script again, and unknown words are passed over.
int Replay(Options options) {
    std::ifstream file(options.replay);
    std::string hash;
    for (std::string word, rest; file >> word && std::getline(file >> std::ws, rest);) {
        if (word == "seed")
            options.seed = std::stoull(rest);
        else if (word == "left")
            options.left = rest;
        else if (word == "right")
            options.right = rest;
        else if (word == "minutes")
            options.minutes = std::stof(rest);
        else if (word == "order")
            options.script += rest + "\n";
        else if (word == "end")
            hash = rest;
    }
    // A file that can't be opened gives no words and so ends here as well.
    if (hash.empty()) throw std::invalid_argument("not a saved battle: " + options.replay);
    const Outcome outcome = Play(options, options.seed, ReadScript(options.script));
    Print(outcome);
    std::puts(hash == outcome.hash ? "ends as it was saved" : ("ends differently: saved with " + hash).c_str());
    return hash == outcome.hash ? 0 : 1;
}

int PrintRecorded(const Options& options) {
    const auto recorded = BattleFolders(options.folder).LoadDataCommandById(options.battle);
    if (!recorded) throw std::invalid_argument("no battle " + std::to_string(options.battle) + " in " + options.folder);
    PipeCommand batch;
    for (const std::string& text : recorded->battledata()) {
        if (!CommandText::GetDataFromNetwork(text, batch)) throw std::invalid_argument("a damaged batch");
        for (const Command command : batch.CommandListInFrame)
            std::printf("%6d %s\n", batch.FrameIndex, CommandText::Readable(command).c_str());
    }
    return 0;
}

// The defaults in brackets are mere text; the real ones are the initial values in Options, so a
// change has to be made in both.
void Describe(CommandLine& line, Options& options) {
    line.Option("--left", options.left,
                "a deck: \"Swordman Huntress:5 Giant\", a card level after the colon; left out: by chance. "
                "Or ai:30, an AI of this level (1 to 60); two of them play the same eight cards, each at its own "
                "levels; ai:30:P1 (P2, P3, P4, none) is another kind of AI");
    line.Option("--right", options.right, "the same for the other side");
    line.Option("--level", options.level, "of castles, and of cards that come by chance, each up to its top (1)");
    line.Option("--seed", options.seed, "the same seed plays the same battle (1)");
    line.Flag("--duel", options.duel, "only these cards, at once: what the units do and who is left");
    line.Option("--script", options.script,
                "a file of deploys, instead of players who put cards anywhere; a line is "
                "SECONDS left|right CARD X Y, or SECONDS left|right upgrade; # begins a remark");
    line.Flag("--stream", options.stream, "prints every command, one a line; two runs compare with diff");
    line.Flag("--events", options.events, "prints deploys, deaths and falls only");
    line.Option("--count,--battles", options.count, "with the seeds from --seed on, on all cores, summed up");
    line.Option("--land", options.land, "where the AIs' cards come from (0 to 4; by chance)");
    line.Flag("--thoughts", options.thoughts, "what the AIs see, choose and do");
    line.Flag("--cards", options.cards, "with --count: what each card achieved");
    line.Flag("--check", options.check, "walks over the whole match after each step, stops at a broken link");
    line.Option("--minutes", options.minutes, "a draw after this time of battle (15)");
    line.Option("--save", options.save, "writes the battle into this file, with the hash of its end");
    line.Option("--replay", options.replay, "plays such a file again and compares");
    line.Option("--folder", options.folder, "with --battle: prints the commands of a battle that the game recorded");
    line.Option("--battle", options.battle, "its number");
}

}  // namespace

int main(int argc, char** argv) {
    Options options;
    CommandLine line("./tool battle", "Plays a battle without a window and prints how it went.");
    Describe(line, options);
    if (argc == 1) return std::fputs(line.Help().c_str(), stdout), 0;
    if (const auto exitCode = line.Parse(argc, argv)) return *exitCode;
    // Messages of level Info are dropped and the others go to stderr, so log lines don't mix with
    // the results on stdout.
    const Log::SinkGuard quiet([](LogLevel level, std::string_view said) {
        if (level != LogLevel::Info) std::cerr << said << '\n';
    });
    try {
        // The first mode that fits wins: --folder, then --replay, then --duel. The first two take
        // their battle from files, so the checks on count and decks come after them.
        if (!options.folder.empty()) return PrintRecorded(options);
        if (!options.replay.empty()) return Replay(options);
        if (options.count < 1) throw std::invalid_argument("--count takes a number from 1 on");
        if (options.duel && (options.left.empty() || options.right.empty()))
            throw std::invalid_argument("a duel needs --left and --right");
        if (options.duel) return PlayDuel(options.left, options.right, options.seed), 0;
        std::string script;
        if (!options.script.empty()) {
            std::ifstream file(options.script);
            if (!file) throw std::invalid_argument("cannot read " + options.script);
            // With the zero character as the end of a line, a text file is read whole.
            std::getline(file, script, '\0');
        }
        const std::vector<Order> orders = ReadScript(script);
        BattlefieldLayout::Get();  // the tables load once, before there are threads
        if (options.count > 1) return PlayMany(options, orders), 0;
        const Outcome outcome = Play(options, options.seed, orders);
        Print(outcome);
        if (!options.save.empty()) Save(options, outcome, script);
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 2;
    }
}

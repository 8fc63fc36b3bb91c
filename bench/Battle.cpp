/*
 * Measures the battle simulation and the commands that it exchanges. Some benchmarks step a
 * HeadlessBattle by hand, with the network tick inside the clock and the delayed methods outside
 * it, and divide by the units on the field; another plays whole battles. The rest push commands
 * through the pipe or turn a batch into text and back. Random choices come from fixed seeds, so a
 * run repeats the same setup.
 */
#include <cassert>

#include "Bench.h"
#include "battle/net/CommandText.h"
#include "battle/sim/HeadlessBattle.h"

namespace {

// Gives the pillars of both sides 2,000,000,000 hit points, close to the largest 32-bit int, so
// that no fall of a building ends the battle during a measurement.
void MakeBuildingsEndless(HeadlessBattle& battle) {
    for (const Side side : {Side::Left, Side::Right})
        for (const std::unique_ptr<ServerPillar>& pillar : battle.Kingdom(side).Pillars)
            pillar->SetPillarProperties(PILLAR_STATE::LIVE, 2'000'000'000, 0, 0);
}

// Counts soldiers, not squads: it is the divisor that turns the time of a tick into time for each
// unit.
int Units(const HeadlessBattle& battle) {
    int units = 0;
    for (const Side side : {Side::Left, Side::Right})
        for (const ServerTeamSoldier* team : battle.Kingdom(side).TeamSoldiers) units += int(team->Soldiers.size());
    return units;
}

// Units and buildings that never fall; half of the units fight, half are on a way that they don't finish.
struct EndlessFight {
    HeadlessBattle battle{{}};

    explicit EndlessFight(int units) {
        battle.StartFight();
        MakeBuildingsEndless(battle);
        Random random(1);
        constexpr SOLDIER_CLASS KINDS[] = {SOLDIER_CLASS::Gladiator, SOLDIER_CLASS::Giant, SOLDIER_CLASS::Rider,
                                           SOLDIER_CLASS::Gunner, SOLDIER_CLASS::Angel};
        // The count grows by the soldiers of a squad, not by one a round, so the last squad may
        // carry it past the wanted number. Side and role come from the count before the squad is
        // placed: 0 gives a fighter on the left, 3 a walker on the right.
        for (int placed = 0; placed < units;) {
            const Side side = placed % 2 == 0 ? Side::Left : Side::Right;
            const float direction = side == Side::Left ? -1.0f : 1.0f;
            const bool fights = placed % 4 < 2;
            // Fighters stand 0.2 from the middle line, close to their enemies; walkers start 2.5
            // to 3.5 away from it.
            const Vec2 place{direction * (fights ? 0.2f : random.Real(2.5f, 3.5f)), random.Real(-2, 2.4f)};
            ServerTeamSoldier& squad = battle.Place(side, KINDS[random.Int(0, 5)], place);
            for (ServerSoldier* soldier : squad.Soldiers) {
                soldier->Design_Data.Hp = 2'000'000'000;
                soldier->SetCurrentHp(2'000'000'000);
                // Almost no speed keeps the walkers on their way for the whole measurement. Both
                // the design value and the current one are set.
                if (!fights) soldier->Design_Data.Speed = soldier->Speed = 0.001f;
                ++placed;
            }
            if (!fights) squad.SetFightState(false);
        }
        // Lets the fight get going, so that the first ticks after placing aren't among the
        // samples.
        battle.RunFor(3);
    }
};

// A host tick with its commands queued, for each unit.
double UnitStepNanoseconds(int units) {
    EndlessFight fight(units);
    constexpr int STEPS = 60;
    std::vector<double> all;
    for (int round = 0; round < 30; ++round) {
        double milliseconds = 0;
        for (int i = 0; i < STEPS; ++i) {
            milliseconds +=
                Milliseconds([&] { fight.battle.peer.network.UpdateNetworkServerController(BATTLE_FRAME); });
            // The delayed methods have to go on with the battle, but their time isn't part of this
            // figure.
            fight.battle.peer.delays.UpdateDelayMethod(BATTLE_FRAME);
        }
        // One sample is the mean of 60 ticks, in nanoseconds for each unit: 3.6 ms over 60 ticks
        // with 60 units give 3.6e6 / 3600 = 1000.
        all.push_back(milliseconds * 1e6 / (STEPS * Units(fight.battle)));
    }
    // A battle that had ended would make the samples meaningless. The check exists only in builds
    // with assertions.
    assert(!fight.battle.IsOver());
    return Middle(std::move(all));
}

// The same with every kind there is, spells and titans too. Who falls is replaced between the ticks.
double AllKindsStepNanoseconds(int units) {
    std::vector<SOLDIER_CLASS> kinds;
    // Kinds without a race are left out; the others all go into the draw.
    for (const EnumName& kind : EnumNames<SOLDIER_CLASS>::All())
        if (RaceOf(SOLDIER_CLASS(kind.value)) != SOLDIER_RACE::NoneRace) kinds.push_back(SOLDIER_CLASS(kind.value));
    HeadlessBattle battle({});
    battle.StartFight();
    MakeBuildingsEndless(battle);
    Random random(1);
    std::vector<double> all;
    for (int i = 0; i < 3600; ++i) {
        // Before each tick both sides are filled up again until they have half of the wanted
        // number as targets, 30 a side for 60. This keeps the load steady although units do fall
        // here.
        for (const Side side : {Side::Left, Side::Right})
            while (int(battle.Kingdom(side).Targets().size()) < units / 2) {
                const float x = random.Real(0, 4);
                const Vec2 place{side == Side::Left ? -x : x, random.Real(-2, 2.4f)};
                battle.Place(side, kinds[size_t(random.Int(0, int(kinds.size())))], place);
            }
        // Counted before the tick, because units can fall during it and the time was spent on
        // those that stood at its start.
        const int standing = Units(battle);
        all.push_back(Milliseconds([&] { battle.peer.network.UpdateNetworkServerController(BATTLE_FRAME); }) * 1e6 /
                      standing);
        battle.peer.delays.UpdateDelayMethod(BATTLE_FRAME);
    }
    return Middle(std::move(all));
}

// The seed is fixed, so the writing and the reading benchmark work on the same 5,000 commands.
PipeCommand BusyBatch() {
    PipeCommand batch;
    Random random(2);
    for (int i = 0; i < 5000; ++i)
        batch.CommandListInFrame.Add(COMMAND_ID::CLIENT_SET_SOLDIER_TARGET,
                                     {"481516", i % 90, i % 5, random.Real(-8, 8), random.Real(-2, 2),
                                      random.Real(-0.3f, 0.3f), random.Real(-0.3f, 0.3f), "234211", i % 70, i % 3, -1});
    return batch;
}

}  // namespace

// Whole battles between two full decks, played as fast as one core can.
BENCH(battle_realtime_factor, "x") {
    double battleSeconds = 0;
    const double milliseconds = Milliseconds([&] {
        for (uint64_t seed = 1; seed <= 40; ++seed) {
            Random chance(seed);
            const Deck left = RandomDeck(chance), right = RandomDeck(chance);
            HeadlessBattle battle({.seed = seed, .decks = {left, right}});
            battle.StartFight();
            CarelessPlayer one(Side::Left, seed), two(Side::Right, seed + 1);
            // The limit of 900 battle seconds keeps a battle that finds no end from holding up the
            // benchmark.
            while (!battle.IsOver() && battle.Seconds() < 900) {
                one.Step(battle);
                two.Step(battle);
                battle.Step();
            }
            battleSeconds += battle.Seconds();
        }
    });
    // Battle time over real time, both in milliseconds: 8,000 battle seconds played in 4,000 ms
    // give a factor of 2,000. Building the battles is part of the real time.
    return battleSeconds * 1000 / milliseconds;
}

BENCH(battle_unit_step_ns_60, "ns") {
    return UnitStepNanoseconds(60);
}
BENCH(battle_unit_step_ns_400, "ns") {
    return UnitStepNanoseconds(400);
}

BENCH(battle_all_kinds_step_ns_60, "ns") {
    return AllKindsStepNanoseconds(60);
}
BENCH(battle_all_kinds_step_ns_400, "ns") {
    return AllKindsStepNanoseconds(400);
}

// Of 600 host ticks with 60 units, after some seconds of fight.
BENCH(battle_allocations, "") {
    EndlessFight fight(60);
    size_t allocations = 0;
    for (int i = 0; i < 600; ++i) {
        // Read anew in each round, so the allocations of the delayed methods below stay out. The
        // result is the sum over all 600 ticks, not a mean.
        const size_t before = Allocations();
        fight.battle.peer.network.UpdateNetworkServerController(BATTLE_FRAME);
        allocations += Allocations() - before;
        fight.battle.peer.delays.UpdateDelayMethod(BATTLE_FRAME);
    }
    return double(allocations);
}

// Queued, taken, recorded.
BENCH(commands_per_second, "") {
    constexpr int COMMANDS = 1'000'000, IN_BATCH = 50;
    const double milliseconds = Median(5, [] {
        PipeCommandController pipe;
        // The frame number moves on by 50 with each batch, so 20,000 batches carry the million
        // commands.
        for (int i = 0; i < COMMANDS; i += IN_BATCH) {
            for (int c = 0; c < IN_BATCH; ++c)
                pipe.AddCommand(i, COMMAND_ID::CLIENT_SET_SOLDIER_TARGET,
                                {"481516", 12, 3, 1.5f, -0.25f, 0.1f, 0.2f, "234211", 4, 1, -1});
            std::unique_ptr<PipeCommand> batch = pipe.TakeBatch();
            for (const Command command : batch->CommandListInFrame) pipe.AddCommandToBattleData(i, command);
            // The batch is moved away here, so this has to come after the loop that records its
            // commands.
            pipe.GiveBack(std::move(batch));
        }
    });
    return COMMANDS * 1000.0 / milliseconds;
}

BENCH(batch_write_mb_s, "MB/s") {
    const PipeCommand batch = BusyBatch();
    std::string text;
    const double milliseconds = Median(30, [&] {
        // Without this the text would grow by a batch a round, and the size read below would be
        // that of thirty batches instead of one.
        text.clear();
        CommandText::AppendBatch(text, batch);
    });
    // Bytes for each millisecond, divided by 1,000, are megabytes a second: 600,000 bytes in 2 ms
    // give 300.
    return double(text.size()) / 1000 / milliseconds;
}

BENCH(batch_read_mb_s, "MB/s") {
    std::string text;
    CommandText::AppendBatch(text, BusyBatch());
    PipeCommand read;
    const double milliseconds = Median(30, [&] { CommandText::GetDataFromNetwork(text, read); });
    return double(text.size()) / 1000 / milliseconds;
}

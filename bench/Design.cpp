/*
 * Measures the design data: how long it takes to work out one unit's record, averaged over all the
 * cards, and how long to read the tables file and replace the tables from it.
 */
#include "Bench.h"
#include "design/DesignHelper.h"
#include "design/Tables.h"
#include "engine/core/Content.h"

// One record, over all collectable cards with upgrades and talents.
BENCH(unit_record_us, "us") {
    const Cards& cards = ALL_AVAILABLE_CHARACTER_CARDS::CHARACTERS;
    constexpr int ROUNDS = 200;
    // Sums a value of each record, so that the compiler can't drop the calls as unused.
    int strength = 0;
    const double milliseconds = Median(20, [&] {
        for (int round = 0; round < ROUNDS; ++round)
            for (const CharacterSoldierKind& card : cards)
                strength +=
                    DesignHelper::GetDesignSoldierData(card.SoldierRace, card.SoldierClass, 1, 5, 0, 1, 2, true, -1).Hp;
    });
    // With 100 cards a round makes 20,000 records, so 40 ms are 2 microseconds for each.
    return strength > 0 ? milliseconds * 1000 / (ROUNDS * static_cast<double>(cards.size())) : 0;
}

BENCH(tables_load_ms, "ms") {
    return Median(20, [] { design::ReplaceTables(Content::Read("tables.txt").value()); });
}

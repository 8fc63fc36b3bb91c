/*
 * Measures how long one look-up of a text by its key takes, in nanoseconds. A first pass checks
 * whether look-ups allocate memory, and the figure comes from the median of nine more. The outcome
 * is -1 when that first pass allocated or the look-ups gave no letters.
 */
#include "Bench.h"
#include "engine/core/World.h"
#include "foundation/LocalizeService.h"

BENCH(text_lookup_ns, "ns") {
    const Ref<LocalizeService> texts = Object::Create("texts")->Add<LocalizeService>();
    texts->Initialize();
    constexpr const char* KEYS[] = {"battle_win", "unit_text_huntress", "info_text_level", "dailyquest_title_id_42",
                                    "YES",        "tips_text_3"};
    constexpr int TIMES = 100'000;
    size_t letters = 0;
    const auto readAll = [&] {
        for (int i = 0; i < TIMES; ++i)
            for (const char* key : KEYS) letters += texts->GetText(key).size();
    };
    const size_t before = Allocations();
    readAll();
    const bool allocates = Allocations() != before;
    // With 6 ms for a pass, its 600,000 look-ups take 10 ns each.
    const double milliseconds = Median(9, readAll);
    World::Clear();
    // A look-up that takes memory is no figure to be proud of.
    return allocates || letters == 0 ? -1 : milliseconds * 1e6 / TIMES / double(std::size(KEYS));
}

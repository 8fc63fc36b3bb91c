/*
 * Reads typed rows from the shipped tables and then offers ReplaceTables edited copies of their
 * text. A bundle is taken whole or not at all: when it is refused, the rows in use stay and one
 * line is logged. KeepTables holds off a replacement for as long as it lives. The tables are
 * shared by the whole process, so the test that does replace them puts the shipped ones back at
 * its end.
 */
#include "design/Tables.h"

#include <gtest/gtest.h>

#include "design/EconomyTables.h"
#include "design/UnitTables.h"
#include "engine/core/Content.h"
#include "engine/core/Log.h"

namespace {

std::string Shipped() {
    return Content::Read("tables.txt").value();
}

// Changes the first match only, so the old text has to be specific enough to find the right cell.
// If it isn't found, the expectation fails and replace then throws, which ends the test.
std::string With(std::string text, std::string_view old, std::string_view fresh) {
    const size_t place = text.find(old);
    EXPECT_NE(place, text.npos) << old;
    return text.replace(place, old.size(), fresh);
}

TEST(Tables, HoldWhatDesignersTyped) {
    EXPECT_EQ(design::Rows<design::Giant>()[1].Hit_Point, 1760);
    EXPECT_EQ(design::Rows<design::Giant>()[1].Hit_Speed, -0.45f);
    EXPECT_EQ(design::Rows<design::Angel>()[0].damage_per_second, 78.57143f);
    // Cells aren't trimmed: the trailing space here and the leading one below belong to the
    // values.
    EXPECT_EQ(design::Rows<design::Rank>()[1].name, "bronze ");
    EXPECT_EQ(design::Rows<design::Cannonball>()[0].effetct_on_tower_base, 30);
    EXPECT_EQ(design::Rows<design::parameters>()[30].description,
              " this is amount of time to refill 1 energy (minutes )");
    // Giant has 3 rows, so 3 is the first index past the end. A negative index throws as well.
    EXPECT_THROW(design::Rows<design::Giant>()[3], std::out_of_range);
    EXPECT_THROW(design::Rows<design::Giant>()[-1], std::out_of_range);
}

TEST(Tables, ADamagedBundleChangesNothing) {
    struct Case {
        const char* name;
        std::string bundle;
    };
    // Differs from the shipped text by this one cell, so the check for 1600 in the loop would
    // notice if part of a damaged copy had been taken.
    const std::string good = With(Shipped(), "\t1600\t90\t", "\t1601\t90\t");
    // Each case breaks one thing and leaves the rest readable. Some would pass a careless reader:
    // nan is a float to many parsers, a count of 36 still finds 36 good rows, and a count of
    // 2000000000 must be refused without making room for that many.
    const Case cases[] = {
        {"empty", ""},
        {"cut off", good.substr(0, good.size() / 2)},
        {"cut at the end", good.substr(0, good.size() - 4)},
        {"a word for a number", With(good, "\t1601\t90\t", "\tmany\t90\t")},
        {"a number too large", With(good, "\t1601\t90\t", "\t99999999999\t90\t")},
        {"a fraction for a whole number", With(good, "\t1601\t90\t", "\t1601.5\t90\t")},
        {"no number at all", With(good, "\t-0.45\t", "\tnan\t")},
        {"a word for the titans' time", With(good, "titan_time_spawn\t50", "titan_time_spawn\tsoon")},
        {"a cell too few", With(good, "\t1601\t90\t", "\t1601\t")},
        {"a column of another type", With(good, "Hit_Speed:float", "Hit_Speed:int")},
        {"a column of another name", With(good, "Hit_Speed:float", "Hit_speed:float")},
        {"a table of another name", With(good, "table Giant 3", "table Giants 3")},
        {"a missing table", With(good, "table Giant 3", "table Cannon_Ball 3")},
        {"too few rows", With(good, "table parameters 37", "table parameters 36")},
        {"rows without end", With(good, "table Giant 3", "table Giant 2000000000")},
    };
    for (const Case& c : cases) {
        // Counted anew for each case; the guard ends with the loop's body, so no lines of another
        // case get in.
        int lines = 0;
        Log::SinkGuard guard([&](LogLevel, std::string_view) { ++lines; });
        EXPECT_FALSE(design::ReplaceTables(c.bundle)) << c.name;
        EXPECT_EQ(lines, 1) << c.name;
        EXPECT_EQ(design::Rows<design::Giant>()[0].Hit_Point, 1600) << c.name;
    }
}

// A value worked out from several rows: 1600 + 1760 = 3360. After the replacement FromTables has
// to give 3361 and not the earlier sum.
struct GiantSum {
    int hitPoints = design::Rows<design::Giant>()[0].Hit_Point + design::Rows<design::Giant>()[1].Hit_Point;
};

TEST(Tables, ABundleReplacesAllButNotDuringABattle) {
    // Taken before any replacement and read again after one, to show that references to old rows
    // don't dangle.
    const design::Giant& old = design::Rows<design::Giant>()[0];
    EXPECT_EQ(design::FromTables<GiantSum>().hitPoints, 3360);
    // A table with an unknown name is skipped, so a newer bundle can still be read. A known table
    // that is missing is refused, as tested above.
    const std::string fresh = With(With(Shipped(), "\t1600\t90\t", "\t1601\t90\t"), "table Giant 3",
                                   "table of_a_later_version 2\nid:int\n1\n2\ntable Giant 3");
    {
        const design::KeepTables battle;
        // The same bundle is accepted a few lines below, so it is the battle alone that stops it
        // here.
        EXPECT_FALSE(design::ReplaceTables(fresh));
        EXPECT_EQ(design::Rows<design::Giant>()[0].Hit_Point, 1600);
    }
    EXPECT_TRUE(design::ReplaceTables(fresh));
    EXPECT_EQ(design::Rows<design::Giant>()[0].Hit_Point, 1601);
    EXPECT_EQ(design::FromTables<GiantSum>().hitPoints, 3361);
    EXPECT_EQ(old.Target, "tower") << "rows taken before stay readable";
    EXPECT_TRUE(design::ReplaceTables(Shipped()));
}

}  // namespace

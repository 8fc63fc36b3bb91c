// The same cases on both databases.
#include <gmock/gmock.h>

#include <future>

#include "engine/core/Files.h"
#include "server/store/Store.h"
#include "server/testing/ServerProcess.h"

namespace server {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Key;

// Ends a quoted text early and holds placeholders as both databases write them, $1 and ?1. The
// \x00 is a backslash and three characters, no zero byte, so the string is not cut short.
const std::string NASTY = "'); DROP TABLE records; -- \" $1 ?1 \\x00 \xc3\xa4";

void Accounts(Store& store) {
    store.AddDevice("d", "first");
    store.AddDevice("d", "second");
    EXPECT_EQ(store.FindDevice("d")->secret, "first");
    EXPECT_FALSE(store.DeviceOfSession("", 0));
    store.SetSession("d", "old", 100, "");
    // A device has one session, so the new one ends the old. The end is exclusive: 100 still holds
    // at 99 and no longer at 100.
    store.SetSession("d", "new", 100, "u");
    EXPECT_FALSE(store.DeviceOfSession("old", 0));
    EXPECT_EQ(store.DeviceOfSession("new", 99)->user, "u");
    EXPECT_FALSE(store.DeviceOfSession("new", 100));
    store.SetSocialToken("d", "token", 100, NASTY);
    EXPECT_EQ(store.NameOfSocialToken("d", "token", 99), NASTY);

    store.PutUser({"u", "", true});
    EXPECT_TRUE(store.FindUser("u")->isAnonymous);
    store.PutUser({"u", NASTY, false});
    EXPECT_EQ(store.FindUser("u")->name, NASTY);
    store.PutIdentity({NASTY, "hash", ""});
    store.PutIdentity({NASTY, "hash", "u"});
    EXPECT_EQ(store.FindIdentity(NASTY)->user, "u");

    // The count runs for 10 from its first use at 100: 2, then 2 + 3 = 5 at 109. At 110 it starts
    // afresh, where -1 gives 0 and the next use 1.
    EXPECT_EQ(store.Use(NASTY, 2, 10, 100), 2);
    EXPECT_EQ(store.Use(NASTY, 3, 10, 109), 5);
    EXPECT_EQ(store.Use(NASTY, -1, 10, 110), 0) << "what is given back too late is no credit";
    EXPECT_EQ(store.Use(NASTY, 1, 10, 110), 1);
    store.Use("meetings: somewhere", 4, 10, 100);
    store.ForgetMeetings();
    EXPECT_EQ(store.Use("meetings: somewhere", 1, 10, 100), 1);
}

void Records(Store& store) {
    for (const auto& [path, score] : {std::pair{"L/a", 5}, {"L/B", 5}, {"L/c", 40}, {"L/d", 1}})
        store.PutRecord(path, "{}", score);
    store.PutRecord("L/d", "{}", 6);
    store.PutRecord("U/x", NASTY);
    EXPECT_EQ(store.Record("U/x"), NASTY);
    EXPECT_EQ(store.RecordBytes("U/x"), int64_t(std::string_view(NASTY).size()));
    // Of the scores from 5 up, which are 5, 5, 6 and 40, the three lowest are kept. L/B stands
    // before L/a because capitals come first in byte order.
    EXPECT_THAT(store.RecordsByScore(5, Store::End::Lowest, 3), ElementsAre(Key("L/B"), Key("L/a"), Key("L/d")));
    store.DeleteRecord("L/d");
    // L/a has 5 as well and is left out: a tie goes to the path that is first in byte order,
    // although the highest are asked for.
    EXPECT_THAT(store.RecordsByScore(INT64_MIN, Store::End::Highest, 2), ElementsAre(Key("L/B"), Key("L/c")));
}

void Shelves(Store& store) {
    std::string everyByte;
    for (int byte = 0; byte < 256; ++byte) everyByte += char(byte);
    store.PutFile("USER_REPORT/old", "", 10);
    store.PutFile("USER_REPORT/new", everyByte, 500);
    // The path begins like USER_REPORT without being in that folder, so it must be missing from
    // the lists below and outlive ForgetExpired.
    store.PutFile("USER_REPORTS/other", "x", 10);
    store.AddEvent({10, "d", "a", "", ""});
    store.AddEvent({500, "d", "b", "p", NASTY});
    EXPECT_EQ(store.File("USER_REPORT/old"), "");
    EXPECT_EQ(store.File("USER_REPORT/new"), everyByte);
    EXPECT_EQ(store.NewestFiles("USER_REPORT/", 9).size(), 2u);
    EXPECT_EQ(store.NewestFiles("USER_REPORT/", 1).at(0).size, 256);
    EXPECT_EQ(store.NewestEvents("", 1).at(0).value, NASTY);
    EXPECT_EQ(store.NewestEvents("a", 9).size(), 1u);

    store.AddEvent({500, "d", "c", "", ""});
    // With 600 as the present and 200 as the age allowed, the file of 10 goes and that of 500
    // stays. Both events of 500 are young enough, so it is the limit of 1 that leaves a single
    // one.
    store.ForgetExpired(600, 200, 1);
    EXPECT_FALSE(store.File("USER_REPORT/old"));
    EXPECT_TRUE(store.File("USER_REPORT/new") && store.File("USER_REPORTS/other"));
    EXPECT_EQ(store.NewestEvents("", 9).size(), 1u);

    store.PutSetting("k", "1");
    store.PutSetting("k", NASTY);
    EXPECT_THAT(store.Settings(), ElementsAre(testing::Pair("k", NASTY)));
    store.DeleteSetting("k");
    EXPECT_THAT(store.Settings(), IsEmpty());
}

void Rooms(Store& store) {
    const Store::Room seeker{"", "pool", "lobby", "", ""};
    store.AddRoom({"r", "pool", "lobby", "node", "there", 12, 640}, 100);
    EXPECT_FALSE(store.TakeSeat({"", "other", "lobby", "", ""}, {}, 0, 0));
    EXPECT_FALSE(store.TakeSeat(seeker, {.c0 = {13, 20}, .c1 = {}}, 0, 0));
    EXPECT_FALSE(store.TakeSeat(seeker, {}, 100, 100)) << "its node has died";
    store.RenewRooms("node", 200);
    // The bounds include both ends, so 640 to 640 finds the room. The seat is held until 103:
    // refused at 102, free again at 103.
    EXPECT_EQ(store.TakeSeat(seeker, {.c0 = {}, .c1 = {640, 640}}, 100, 103)->address, "there");
    EXPECT_FALSE(store.TakeSeat(seeker, {}, 102, 105)) << "it has one seat";
    EXPECT_TRUE(store.TakeSeat(seeker, {}, 103, 106)) << "he has not come";
    store.ReleaseSeat("r");
    EXPECT_TRUE(store.TakeSeat(seeker, {}, 103, 106)) << "he has called it off";
    EXPECT_EQ(store.CountRooms("pool", 100), 1);
    // At 110 the hold until 106 has run out, so only the closed room can be the reason for the
    // refusal.
    store.SetRoomOpen("r", false);
    EXPECT_FALSE(store.TakeSeat(seeker, {}, 110, 113));
    store.SetRoomOpen("r", true);
    Store::Room known = seeker;
    known.device = "d";
    EXPECT_TRUE(store.TakeSeat(known, {}, 110, 113));
    EXPECT_EQ(store.DeleteRoom("r").device, "d") << "he is on his way";
    EXPECT_EQ(store.DeleteRoom("r").device, "");
    EXPECT_EQ(store.CountRooms("pool", 100), 0);
}

void OnlyWhatIsCommittedIsSeenAndAnnounced(Store& store, Store& other) {
    std::vector<std::string> changed;
    const auto look = [&] { other.InTransaction([&] { changed = other.TakeChangedPaths(); }); };
    // Takes away what earlier cases have changed, so that it does not count here.
    look();
    const auto failing = [&] {
        other.PutRecord("U/undone", "{}");
        other.TakeChangedPaths();
        throw std::runtime_error("no");
    };
    EXPECT_THROW(other.InTransaction(failing), std::runtime_error);
    look();
    store.InTransaction([&] { store.PutRecord("U/done", "{}"); });
    // The news may take a while to arrive. The comma makes each round look first and test then, so
    // the loop stops at the first find.
    for (int tries = 0; tries < 5000 && (look(), changed.empty());) ++tries;
    EXPECT_THAT(changed, ElementsAre("U/done"));
    EXPECT_FALSE(other.Record("U/undone"));
}

void NoSeatIsTakenTwice(Store& store, Store& other) {
    constexpr int ROOMS = 60;
    store.InTransaction([&] {
        for (int i = 0; i < ROOMS; ++i) store.AddRoom({std::to_string(i), "pool", "race", "node", ""}, 100);
    });
    const auto takeAll = [](Store* store) {
        // Starts at -1 because the round that finds nothing is counted too: 60 seats make 61
        // rounds. Time stands at 0, before the holds end at 1, so no seat comes free again.
        int taken = -1;
        for (bool isFound = true; isFound; ++taken)
            store->InTransaction([&] {
                isFound = store->TakeSeat({"", "pool", "race", "", ""}, {}, 0, 1).has_value();
            });
        return taken;
    };
    // Forced onto a thread of its own; by default it might wait until get(), and the two would not
    // race.
    std::future<int> others = std::async(std::launch::async, takeAll, &other);
    const int own = takeAll(&store);
    EXPECT_EQ(own + others.get(), ROOMS);
}

void RunAllCases(const Storage& storage) {
    Store store(storage.connect()), other(storage.connect());
    for (const auto oneCase : {Accounts, Records, Shelves, Rooms}) store.InTransaction([&] { oneCase(store); });
    OnlyWhatIsCommittedIsSeenAndAnnounced(store, other);
    NoSeatIsTakenTwice(store, other);
}

TEST(Store, OnSqlite) {
    const Files::ScratchFolder scratch;
    RunAllCases(SqliteStorage(scratch.path, Durability::InMemory));
}

TEST(Store, OnPostgres) {
    const Cluster cluster;
    const Storage storage = PostgresStorage(cluster.address);
    RunAllCases(storage);

    // A connection that was cut comes back by itself, and says that it may have missed changes.
    Store store(storage.connect());
    // Empties the list first, so that ANYTHING below can only come from the cut.
    store.InTransaction([&] { store.TakeChangedPaths(); });
    // The 5000 lets it wait up to five seconds for each other backend to be gone, so the next
    // transaction meets a connection already cut.
    storage.connect()->Run(
        "SELECT pg_terminate_backend(pid, 5000) FROM pg_stat_activity WHERE pid <> pg_backend_pid() AND datname = "
        "'postgres'");
    store.InTransaction([&] { EXPECT_THAT(store.TakeChangedPaths(), Contains(Sql::ANYTHING)); });
}

}  // namespace
}  // namespace server

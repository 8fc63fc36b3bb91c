// What a stranger may try at the core. Each is refused with its reason, and others play on.
#include <gmock/gmock.h>

#include <future>

#include "Devices.h"
#include "RawCallers.h"
#include "server/Origins.h"
#include "server/Workers.h"
#include "server/store/Store.h"
#include "server/testing/ServerProcess.h"

namespace online {
namespace {

namespace limits = server::limits;
using Attacks = Devices;

TEST_F(Attacks, EveryPlaceIsClosedToWhomItDoesNotBelong) {
    Device &owner = NewUser(), &stranger = NewUser(), &nobody = NewDevice();
    const std::string id = owner.User(), record = Score(id, "5");
    // Each row gives what the owner of a group's record may do and whether others may read it.
    // Others may write in none of these groups, so there is no column for that. stranger, who is
    // signed in, and nobody, who is only a device, are held to the same answers.
    const struct {
        const char* group;
        bool ownerReads, ownerWrites, othersRead;
    } RIGHTS[] = {
        {"USER_DATA", true, true, false},    {"USERS", true, true, false},
        {"LEADERBOARDS", true, true, true},  {"LEADERBOARDS_ANTIHACK", false, true, false},
        {"BANNED_USER", true, false, false}, {"FORCE_SET_TROPHY", true, false, false},
        {"GIFT_USER", true, false, false},
    };
    const auto as = [](bool may) { return may ? Error::None : Error::Denied; };
    for (const auto& right : RIGHTS) {
        const std::string path = right.group + ("/" + id);
        SCOPED_TRACE(path);
        Server().SetValue(path, record);
        for (Device* device : {&owner, &stranger, &nobody}) {
            const Error reading = as(device == &owner ? right.ownerReads : right.othersRead);
            EXPECT_EQ(Ask(*device, &Link::Read, path).error, reading);
            EXPECT_EQ(Ask(*device, &Link::Find, Query{right.group, id}).error, reading);
            Link::ListenerId listener = 0;
            EXPECT_EQ(Await<Result<Json>>([&](auto heard) { listener = (*device)->Listen(path, heard); }).error,
                      reading);
            (*device)->StopListening(listener);
            EXPECT_EQ(Ask(*device, &Link::Write, path, record).error, as(device == &owner && right.ownerWrites));
            // Without an id the query spans the group, so the owner has no privilege here: in
            // USERS he finds his own record by id above, yet is denied this list.
            EXPECT_EQ(Ask(*device, &Link::Find, Query{right.group, "", "Score", {}, 5}).error, as(right.othersRead));
        }
    }
    for (const char* function : {"/deleteBan", "/deleteGift", "/deleteResetTrophy", "/removeLeaderboard"})
        EXPECT_EQ(Get(stranger, function + ("?uid=" + id)).status, 403) << function;
    // All writes above carried this same record, so a difference here would mean that one of the
    // four requests had deleted something.
    for (const auto& right : RIGHTS) EXPECT_EQ(Server().Value(right.group + ("/" + id)), record) << right.group;

    const std::string file = "USERS/" + id + "/save";
    ASSERT_TRUE(Ask(owner, &Link::Upload, file, "mine").Ok());
    // Sent by the device that is not signed in, which is then among those refused below: a report
    // can be neither fetched nor replaced by its own sender.
    ASSERT_TRUE(Ask(nobody, &Link::Upload, "USER_REPORT/1", "help").Ok());
    for (Device* device : {&stranger, &nobody}) {
        for (const std::string& path : {file, std::string("USER_REPORT/1")}) {
            EXPECT_EQ(Ask(*device, &Link::Download, path, 99).error, Error::Denied) << path;
            EXPECT_EQ(Ask(*device, &Link::Upload, path, "x").error, Error::Denied) << path;
        }
        EXPECT_EQ(Ask(*device, &Link::Upload, "DESIGNS/3/gdab", "x").error, Error::Denied);
    }
}

TEST_F(Attacks, WhoIsBannedLeavesTheRankings) {
    Device &user = NewUser(), &other = NewUser();
    const auto submit = [&](Device& device) {
        return Ask(device, &Link::Write, "LEADERBOARDS/" + device.User(), Score(device.User(), "9")).error;
    };
    // The ban is tried by user and by device id, and lifted at the end of each round so that the
    // second begins like the first.
    for (const std::string& id : {user.User(), user.id}) {
        EXPECT_EQ(submit(user), Error::None);
        EXPECT_EQ(submit(other), Error::None);
        ASSERT_TRUE(Server().Operate({"ban", id}).Ok());
        EXPECT_FALSE(Server().Value("LEADERBOARDS/" + user.User()));
        EXPECT_EQ(submit(user), Error::Denied);
        EXPECT_TRUE(Server().Value("LEADERBOARDS/" + other.User()));
        Server().Operate({"ban", id, "--lift"});
    }

    ASSERT_TRUE(Server().Operate({"ban", user.User()}).Ok());
    // submit asks for the user anew at each call, so after signing out and in again it writes
    // under whichever user the device has then.
    const auto comesBack = [&] {
        user->SignOut();
        EXPECT_TRUE(Ask(user, &Link::SignIn, Credential{}).Ok());
        return submit(user);
    };
    // Kept before comesBack can change who is signed in: the ban was laid on this user, and
    // lifting it must name him, after which the device is free as well.
    const std::string banned = user.User();
    EXPECT_EQ(comesBack(), Error::Denied) << "it holds for his device, whoever he is there";
    Server().Operate({"ban", banned, "--lift"});
    EXPECT_EQ(comesBack(), Error::None);
}

TEST_F(Attacks, WhoHasSignedOutHearsNoMore) {
    Device& device = NewUser();
    const std::string path = "USER_DATA/" + device.User();
    bool hasHeard = false;
    device->Listen(path, [&](const Result<Json>& value) { hasHeard |= value.value.has_value(); });
    Step();
    device->SignOut();
    Server().SetValue(path, "{}");
    Wait(1);
    EXPECT_FALSE(hasHeard);
}

TEST_F(Attacks, AStolenDeviceIdIsWorthNothing) {
    Device& owner = NewUser();
    // thief gives a genuine device id from a folder other than the owner's and fails on the
    // secret. poser gives a user's id, which is not even accepted as a device's.
    Link thief(std::make_shared<DirectRoute>(SharedServer()), owner.id, scratch.path / "thief");
    Link poser(std::make_shared<DirectRoute>(SharedServer()), owner.User(), scratch.path / "poser");
    Wait(0.1);
    EXPECT_EQ(thief.WhyUnreachable(), "this device is known by another secret");
    EXPECT_EQ(poser.WhyUnreachable(), "this is no device's id");
    EXPECT_TRUE(Get(owner, "/deleteGift").Ok());
}

TEST_F(Attacks, PathsAndRecordsThatAreNoneAreRefused) {
    Device& device = NewUser();
    const std::string id = device.User();
    // Each key is tried as record, group, third field of a query, file name and folder, since each
    // of these places must refuse it by itself. The NUL is appended as a string of length one
    // because a literal would end there, and the last key is 65 characters long.
    for (const std::string& key : std::vector<std::string>{"", "..", "../" + id, id + "/../x", id + "'", "\" OR 1=1 --",
                                                           id + std::string(1, '\0'), "\xff", std::string(65, 'a')}) {
        SCOPED_TRACE(key);
        EXPECT_EQ(Ask(device, &Link::Read, "LEADERBOARDS/" + key).error, Error::Malformed);
        EXPECT_EQ(Ask(device, &Link::Write, key + "/" + id, "{}").error, Error::Malformed);
        EXPECT_EQ(Ask(device, &Link::Find, Query{"LEADERBOARDS", "", key, {}, 5}).error, Error::Malformed);
        EXPECT_EQ(Ask(device, &Link::Upload, "USERS/" + id + "/" + key, "x").error, Error::Malformed);
        EXPECT_EQ(Ask(device, &Link::Download, "DESIGNS/" + key + "/gdab", 9).error, Error::Malformed);
    }
    EXPECT_EQ(Ask(device, &Link::Download, "SERVER/certificate.pem", 9999).error, Error::Malformed);

    // Size and form are refused apart. The nested brackets are balanced and come to 400,000
    // characters, so Malformed there is for their depth; 600,000 characters in a plain string are
    // TooLarge. The score may be 10000000 but not 10000001, and 1e3 is refused although JSON
    // allows it. The row with a NUL is given its length, 4, to keep the bytes behind it.
    const struct {
        const char* group;
        std::string json;
        Error error;
    } RECORDS[] = {
        {"USER_DATA", "{\"a\":", Error::Malformed},
        {"USER_DATA", "[1]", Error::Malformed},
        {"USER_DATA", std::string("{}\0x", 4), Error::Malformed},
        {"USER_DATA", "{\"a\":\"\xff\"}", Error::Malformed},
        {"USER_DATA", "{\"a\":" + std::string(200'000, '[') + std::string(200'000, ']') + "}", Error::Malformed},
        {"USER_DATA", "{\"a\":\"" + std::string(600'000, 'a') + "\"}", Error::TooLarge},
        {"USER_DATA", std::string(2'000'000, ' '), Error::TooLarge},
        {"LEADERBOARDS", "{}", Error::Malformed},
        {"LEADERBOARDS", Score("somebody", "5"), Error::Malformed},
        {"LEADERBOARDS", Score(id, "10000001"), Error::Malformed},
        {"LEADERBOARDS", Score(id, "-1"), Error::Malformed},
        {"LEADERBOARDS", Score(id, "1e3"), Error::Malformed},
        {"LEADERBOARDS", Score(id, "5", "two\\nlines"), Error::Malformed},
        {"LEADERBOARDS", Score(id, "5", "turned\u202earound"), Error::Malformed},
        {"LEADERBOARDS", Score(id, "10000000", "'); DROP TABLE records; --"), Error::None},
    };
    for (const auto& r : RECORDS)
        EXPECT_EQ(Ask(device, &Link::Write, r.group + ("/" + id), r.json).error, r.error) << r.json.substr(0, 99);
    // Reads back the last row, the only one that is accepted, character for character. A row added
    // behind it would have to be an accepted LEADERBOARDS record too.
    EXPECT_EQ(Server().Value("LEADERBOARDS/" + id), std::end(RECORDS)[-1].json);
    EXPECT_EQ(Ask(device, &Link::LogInSocial, "' OR '1'='1", "' OR '1'='1", false).error, Error::WrongPassword);
}

TEST_F(Attacks, FilesReportsAndListenersAreCounted) {
    Device& device = NewUser();
    // Tries the names 0, 1, 2 and so on until one is refused, and returns how many passed: with a
    // limit of 3, name 3 is refused and the answer is 3. It gives up at 99, where error is still
    // None and the check fails, so a limit must be below 99.
    const auto timesAllowed = [](const std::function<Error(const std::string&)>& attempt) {
        size_t times = 0;
        Error error{};
        while (times < 99 && (error = attempt(std::to_string(times))) == Error::None) ++times;
        EXPECT_EQ(error, Error::TooMany);
        return times;
    };
    const auto upload = [&](const std::string& folder) {
        return [&, folder](const std::string& name) { return Ask(device, &Link::Upload, folder + name, "x").error; };
    };
    EXPECT_EQ(timesAllowed(upload("USERS/" + device.User() + "/")), limits::FILES_OF_USER);
    EXPECT_EQ(upload("USERS/" + device.User() + "/")("0"), Error::None) << "replacing one is no more";
    EXPECT_EQ(timesAllowed(upload("USER_REPORT/")), size_t(limits::REPORTS_OF_DEVICE.most));
    EXPECT_EQ(
        timesAllowed([&](const std::string& key) { return Ask(device, &Link::Listen, "LEADERBOARDS/" + key).error; }),
        limits::LISTENERS);
}

using RawAttacks = RawCallers;

TEST_F(RawAttacks, AnEndedSessionOpensNothingAndTheStoreHoldsNoSecret) {
    const auto caller = Greeted();
    const std::string first = caller->last.reply().standing().session();
    EXPECT_EQ(Get("/deleteGift", first), 200);
    wire::ToServer signOut;
    signOut.mutable_sign_out();
    caller->Ask(signOut);
    // The reply to signing out carries a new session, so the line goes on with second while first
    // is dead: 403 for a session that has ended, 401 for none at all.
    const std::string second = caller->last.reply().standing().session();
    EXPECT_EQ(Get("/deleteGift", first), 403);
    EXPECT_EQ(Get("/deleteGift", ""), 401);
    EXPECT_EQ(Get("/deleteGift", second), 200);
    now += limits::SESSION_SECONDS;
    EXPECT_EQ(Get("/deleteGift", second), 403);

    caller->Ask(LogIn("Annabel", "my own password", true));
    // SQLite may hold recent writes in the -wal file until they are moved to the main one, so both
    // are searched together.
    const std::string kept =
        *Files::Read(scratch.path / "server.sqlite") + *Files::Read(scratch.path / "server.sqlite-wal");
    // Shows that the login did reach the text searched; without it the absence of the secrets
    // below would prove nothing.
    EXPECT_NE(kept.find("Annabel"), std::string::npos);
    for (const std::string& secret :
         {second, caller->last.reply().value(), std::string("my own password"), std::string(32, 's')})
        EXPECT_EQ(kept.find(secret), std::string::npos) << secret;
}

TEST_F(RawAttacks, GuessingIsStoppedWithoutLockingTheOwnerOut) {
    const auto owner = Greeted("192.0.2.1");
    owner->Ask(LogIn("Ann", "my own password", true));
    // Every guess comes on a new line from the same address, so it is the address that runs out,
    // and then even the right password is refused there. The owner's sixty logins from elsewhere
    // are not held up.
    for (int i = 0; i < 5; ++i) EXPECT_EQ(Greeted("192.0.2.2")->Ask(LogIn("Ann", "guess")), Error::WrongPassword);
    EXPECT_EQ(Greeted("192.0.2.2")->Ask(LogIn("Ann", "my own password")), Error::TooMany);
    for (int i = 0; i < 60; ++i) ASSERT_EQ(owner->Ask(LogIn("Ann", "my own password")), Error::None);

    // Thirty addresses with five guesses each make 150 against one name. Afterwards the device
    // that has logged in before still gets in, and so does a first attempt from an address not yet
    // used, while a second attempt from a new device at the owner's address is refused even with
    // the right password.
    for (int place = 10; place < 40; ++place)
        for (int i = 0; i < 5; ++i) Greeted("192.0.2." + std::to_string(place))->Ask(LogIn("Ann", "guess"));
    EXPECT_EQ(owner->Ask(LogIn("Ann", "my own password")), Error::None) << "from the device that knows it";
    const auto newDevice = Greeted("192.0.2.1");
    EXPECT_EQ(newDevice->Ask(LogIn("Ann", "guess")), Error::WrongPassword) << "the first from a place counts apart";
    EXPECT_EQ(newDevice->Ask(LogIn("Ann", "my own password")), Error::TooMany);
    EXPECT_EQ(Greeted("192.0.2.50")->Ask(LogIn("Ann", "my own password")), Error::None);
    now += limits::HOUR;

    const auto sprayer = Greeted("192.0.2.3");
    // One address with fifty different names: no name is tried twice, so a count by name could not
    // stop this.
    for (int i = 0; i < 50; ++i) sprayer->Ask(LogIn("Name" + std::to_string(i), "guess"));
    EXPECT_EQ(sprayer->Ask(LogIn("Another", "guess")), Error::TooMany);
    now += 15 * limits::MINUTE;
    EXPECT_EQ(Greeted("192.0.2.2")->Ask(LogIn("Ann", "my own password")), Error::None);
}

TEST_F(RawAttacks, WhoBreaksTheProtocolLosesHisLineAlone) {
    const auto bystander = Greeted();
    wire::ToServer ping, packet, older = server::Greeting("device-of-old");
    ping.mutable_ping();
    packet.set_packet(std::string(limits::PACKET_BYTES, 'x'));
    older.mutable_hello()->set_protocol(0);
    EXPECT_EQ(Caller(core, "").Ask(ping), Error::Denied);
    EXPECT_EQ(Caller(core, "").Ask(older), Error::Denied);
    EXPECT_EQ(Greeted()->Ask(server::Greeting("a-second-device")), Error::Denied);
    EXPECT_EQ(Greeted("", "v1")->Ask(server::AnonymousSignIn()), Error::Denied);
    EXPECT_EQ(Greeted("", "v1")->Ask(packet), Error::TooLarge);
    const Caller mute(core, "");
    core.Tick(limits::SECONDS_TO_GREET + 1);
    EXPECT_TRUE(mute.isDropped);
    EXPECT_EQ(bystander->Ask(server::AnonymousSignIn()), Error::None);
}

TEST_F(RawAttacks, WhoHasToWaitForHisNeighboursIsNotSilent) {
    const auto player = Greeted("192.0.2.1", "v1"), neighbour = Greeted("192.0.2.1", "v1");
    wire::ToServer packet;
    packet.set_packet(std::string(120'000, 'x'));
    // Two hundred packets of 120,000 bytes, 24 MB in all, use up what the shared address may send,
    // so the core stops reading from player too. The time he is not read must not count as his
    // silence, or he would be dropped for his neighbour's traffic.
    for (int i = 0; i < 200; ++i) neighbour->Ask(packet);
    EXPECT_FALSE(core.MayRead(player->line));
    core.Tick(limits::SILENT_SECONDS_IN_ROOMS + 1);
    EXPECT_FALSE(player->isDropped);
    EXPECT_TRUE(neighbour->isDropped) << "he could have spoken";
}

TEST_F(RawAttacks, WhoIsAmidALongMessageKeepsOnlyOthersLikeHimWaiting) {
    const auto quiet = Greeted("192.0.2.1"), slow = Greeted("192.0.2.1"), next = Greeted("192.0.2.1");
    slow->unfinished = next->unfinished = 6 * limits::MB;
    core.Tick(seconds += 1);
    EXPECT_TRUE(core.MayRead(quiet->line));
    // The order of these calls matters: slow asks first and gets the turn, so next, with a long
    // message of his own, must wait, while quiet, who has none, is let through before and after.
    EXPECT_TRUE(core.MayRead(slow->line)) << "nobody waits for one who says nothing";
    EXPECT_TRUE(core.MayRead(quiet->line));
    EXPECT_FALSE(core.MayRead(next->line)) << "one after the other";
    // One second at a time, next asks again for his turn while slow never finishes. Once
    // SECONDS_TO_FINISH have gone by slow is dropped, and the waiting of next is not held against
    // him.
    for (const double end = seconds + limits::SECONDS_TO_FINISH + 2; seconds < end; core.Tick(seconds += 1))
        core.AwaitTurn(next->line, [] {});
    EXPECT_TRUE(slow->isDropped);
    EXPECT_FALSE(quiet->isDropped || next->isDropped);
}

// An answer of half a megabyte, asked for over and over.
struct Households : RawCallers {
    struct Reader {
        std::unique_ptr<Caller> line;
        wire::ToServer read;
    };
    Reader NewReader(const std::string& address) {
        Reader reader{Greeted(address), {}};
        reader.line->Ask(server::AnonymousSignIn());
        reader.read.set_read("USER_DATA/" + reader.line->last.reply().standing().user());
        reader.line->Ask(server::Writing(reader.read.read(), R"({"a":")" + std::string(500'000, 'x') + "\"}"));
        return reader;
    }
    // last is cleared before each question, or an earlier reply would be counted again when the
    // core holds the new one back. Such a question stays open and may be answered later.
    int TimesAnswered(Reader& reader, int times) {
        int answered = 0;
        for (int i = 0; i < times; ++i) {
            reader.line->last.Clear();
            reader.line->Ask(reader.read);
            answered += reader.line->last.has_reply();
        }
        return answered;
    }
};

TEST_F(Households, AllLinesOfAnAddressDrawOnOneAndWhoHasUsedItUpWaits) {
    Reader first = NewReader("192.0.2.1"), second = NewReader("192.0.2.1"), bystander = NewReader("192.0.2.2"),
           local = NewReader("");
    // At half a megabyte an answer, the bounds below mean between 10.5 and 19.5 MB before the
    // address has to wait.
    const int answered = TimesAnswered(first, 100);
    EXPECT_GT(answered, 20) << "a household starts its games";
    EXPECT_LT(answered, 40);
    EXPECT_EQ(TimesAnswered(second, 1), 0) << "also on another line";
    EXPECT_EQ(TimesAnswered(bystander, 10), 10);
    EXPECT_EQ(TimesAnswered(local, 200), 200);

    first.line.reset();
    EXPECT_EQ(TimesAnswered(second, 1), 0) << "and after the line has closed";
    core.Tick(seconds += 1);
    core.Pump();
    EXPECT_TRUE(second.line->last.has_reply()) << "he has waited, and nobody has worked for the line that is gone";
    EXPECT_FALSE(second.line->isDropped);
    core.Tick(seconds += 30);
    EXPECT_EQ(TimesAnswered(second, 20), 20);
}

// Accounts by themselves, with a store that is busy for others or not.
TEST(Origins, OnlyWhoKeepsOthersWaitingForTheStoreHasToWait) {
    std::vector<std::string> log;
    const Log::SinkGuard guard([&](LogLevel, std::string_view line) { log.emplace_back(line); });
    bool areOthersWaiting = false;
    server::Origins origins(1, [&](const server::Origin&) { return areOthersWaiting; });
    const std::shared_ptr<server::Origin> school = origins.Find("192.0.2.1");
    school->services.Charge(server::Account::StoreSeconds, 60);
    EXPECT_TRUE(school->services.MayBegin(0));
    areOthersWaiting = true;
    EXPECT_FALSE(school->services.MayBegin(0));
    origins.Tick(1);
    EXPECT_TRUE(school->services.MayBegin(0)) << "it owes nothing for the time when nobody waited";
    school->services.Charge(server::Account::StoreSeconds, 60);
    // From 1 to 100 is 99 seconds, and the same charge of 60 is still not worked off, because
    // others were waiting all along.
    origins.Tick(100);
    EXPECT_FALSE(school->services.MayBegin(0)) << "but for all of the time when others did";
    school->services.Charge(server::Account::BytesIn, 999 * limits::MB);
    for (int i = 0; i < 3; ++i) EXPECT_FALSE(school->services.MayBegin(0));
    // Five refusals, but two lines: one when the store was the cause and one when it was the bytes
    // sent, not one for each refusal.
    EXPECT_THAT(log, testing::ElementsAre(testing::HasSubstr("store"), testing::HasSubstr("sends")));
}

TEST(Workers, APasswordIsCheckedByTurnsOfAddresses) {
    server::Origins origins(1, [](const server::Origin&) { return false; });
    server::Workers workers({}, true, {});
    std::string order;
    std::promise<void> allHaveAsked;
    const auto ask = [&](const std::string& address, const std::function<void()>& work) {
        const auto origin = origins.Find(address);
        workers.Aside({0, address, {origin, &origin->services}}, work, {});
    };
    // Holds the worker until all have queued; otherwise the jobs could run as they came and the
    // order would show nothing. The owner asks last but stands first, since the turn goes to the
    // other address before a second job of the same one.
    ask("192.0.2.1", [&] { allHaveAsked.get_future().wait(); });
    for (int i = 0; i < 5; ++i) ask("192.0.2.1", [&] { order += "stranger "; });
    ask("192.0.2.2", [&] { order += "owner "; });
    allHaveAsked.set_value();
    // The jobs write order on another thread, so they must be through before it is read.
    workers.Finish();
    EXPECT_THAT(order, testing::StartsWith("owner stranger"));
}

TEST_F(Households, AnAddressAddsSoMuchADay) {
    int kept = 0;
    // A new device each round, so only the address is the same. Writing the record a second time
    // replaces it and adds nothing to the day's sum, and the cap of 150 ends the loop if no
    // refusal comes.
    for (Error refusal{}; refusal != Error::TooMany && kept < 150; kept += refusal == Error::None) {
        Reader player{Greeted("192.0.2.1"), {}};
        player.line->Ask(server::AnonymousSignIn());
        const std::string path = "USER_DATA/" + player.line->last.reply().standing().user();
        const std::string json = R"({"a":")" + std::string(500'000, 'x') + "\"}";
        refusal = player.line->Ask(server::Writing(path, json));
        if (refusal == Error::None) EXPECT_EQ(player.line->Ask(server::Writing(path, json)), Error::None) << "no more";
        core.Tick(seconds += 5);
    }
    EXPECT_EQ(kept, int(limits::KEPT_OF_ORIGIN.most / 500'000));

    wire::Events events;
    for (int i = 0; i < 100; ++i) events.add_events()->set_value(std::string(250, 'x'));
    wire::ToServer message;
    message.set_events(events.SerializeAsString());
    int times = 0;
    while (times < 200 && Greeted("192.0.2.1")->Ask(message) == Error::None) ++times;
    EXPECT_NEAR(times, double(limits::EVENT_BYTES_OF_ORIGIN.most) / 32'000, 5);
    EXPECT_EQ(Greeted("192.0.2.2")->Ask(message), Error::None);
}

TEST_F(RawAttacks, WhatWasUsedWhileTheClockWasAheadIsForgotten) {
    const auto owner = Greeted("192.0.2.1");
    owner->Ask(LogIn("Ann", "my own password", true));
    now += 400 * limits::DAY;
    for (int i = 0; i < 6; ++i) Greeted("192.0.2.2")->Ask(LogIn("Ann", "guess"));
    EXPECT_EQ(Greeted("192.0.2.2")->Ask(LogIn("Ann", "my own password")), Error::TooMany);
    // The guesses were counted 400 days ahead of this time. If they still held, the address would
    // be shut out until the clock got there again.
    now -= 400 * limits::DAY;
    EXPECT_EQ(Greeted("192.0.2.2")->Ask(LogIn("Ann", "my own password")), Error::None);
}

TEST_F(RawAttacks, WhatIsOldIsDeletedButNotWhenTheClockLeaps) {
    constexpr int64_t LONG = 100 * limits::DAY;
    wire::ToServer report;
    report.mutable_upload()->set_key("USER_REPORT/1");
    Greeted()->Ask(report);
    server::Store store(server::SqliteStorage(scratch.path).connect());
    now += LONG;
    // now has leapt 100 days but the seconds given to Tick have not, so the file stays. Below,
    // with the clock set back and then both moved on by 100 days, it is deleted. The second Store
    // reads the same folder to see this.
    core.Tick(1000);
    EXPECT_TRUE(store.File("USER_REPORT/1"));
    now -= LONG;
    core.Tick(2000);
    now += LONG;
    core.Tick(2000 + LONG);
    EXPECT_FALSE(store.File("USER_REPORT/1"));
}

TEST_F(RawAttacks, NobodyFillsTheNodeWithEmptyRooms) {
    const auto ann = Greeted("", "v1"), bob = Greeted("", "v1");
    wire::ToServer stay, leave;
    stay.mutable_room()->mutable_time_to_live()->set_empty_room(60);
    stay.mutable_room()->mutable_time_to_live()->set_leaver(60);
    leave.mutable_room()->mutable_leave();
    const auto countRooms = [&] { return Greeted("", "v1")->last.reply().count_of_rooms(); };
    // In rounds 0 to 5 ann is alone, and her room is gone by the count although she asked for 60
    // seconds. In rounds 6, 7 and 8 bob joins, so the room outlives their leaving. Three rounds
    // take 27 seconds, so all three rooms would still be there if a device could leave more than
    // one behind.
    for (int round = 0; round < 9; ++round) {
        ann->Ask(server::Creating("lobby"));
        ann->Ask(stay);
        if (round > 5) bob->Ask(server::Creating("lobby"));
        ann->Ask(leave);
        bob->Ask(leave);
        core.Tick(seconds += 9);
        EXPECT_EQ(countRooms(), round > 5) << "only where two have met, and one for each device";
    }
    EXPECT_THAT(core.TakeFigures(), testing::StartsWith("2 lines, 2 of them for rooms; 1 rooms; 0 jobs under way"));
}

TEST_F(RawAttacks, ADeviceSearchesTenTimesAMinute) {
    const auto seeker = Greeted("192.0.2.1", "v1");
    wire::ToServer look = server::Creating("lobby"), leave;
    look.mutable_room()->mutable_search()->set_or_create(false);
    leave.mutable_room()->mutable_leave();
    const auto search = [&] {
        seeker->Ask(look);
        const Error refusal = seeker->Ask(server::Creating("lobby"));
        seeker->Ask(leave);
        return refusal;
    };
    int searches = 0;
    while (searches < 99 && search() == Error::None) ++searches;
    EXPECT_EQ(searches, 10);
    core.Tick(limits::SILENT_SECONDS_IN_ROOMS);
    EXPECT_EQ(search(), Error::None);
}

TEST_F(RawAttacks, AWrongClockKeepsNobodyApart) {
    const server::Cluster cluster;
    const auto node = [&](const std::string& address, int64_t ahead) {
        return server::Core::Options{.storage = server::PostgresStorage(cluster.address),
                                     .now = [this, ahead] { return now + ahead; },
                                     .hasThreads = false,
                                     .address = address};
    };
    // Both cores share one database, and east's clock runs 20 seconds ahead. It must still count
    // west's room as living and send the seeker to that node instead of opening a second lobby.
    server::Core west(node("west:1", 0)), east(node("east:1", 20));
    Caller host(west, ""), seeker(east, "");
    host.Ask(server::Greeting("the-hosts-device", "v1"));
    host.Ask(server::Creating("lobby"));
    seeker.Ask(server::Greeting("the-seekers-device", "v1"));
    EXPECT_EQ(seeker.last.reply().count_of_rooms(), 1u);
    seeker.Ask(server::Creating("lobby"));
    EXPECT_EQ(seeker.last.room().elsewhere().node(), "west:1");
}

TEST_F(RawAttacks, NobodyTakesAnothersSeatOrGivesHimAScore) {
    const auto ann = Greeted("", "v1"), bob = Greeted("", "v1"), thief = Greeted("", "v1");
    ann->Ask(server::Creating("lobby"));
    bob->Ask(server::Creating("lobby"));
    wire::ToServer enter, score, leave;
    enter.mutable_room()->mutable_enter()->set_room(bob->last.room().joined().room());
    for (const int seat : {0, 1, 2}) {
        enter.mutable_room()->mutable_enter()->set_own_seat(seat);
        EXPECT_EQ(thief->Ask(enter), Error::Denied);
    }
    EXPECT_EQ(ann->Ask(server::Creating("lobby")), Error::TooMany);

    // bob claims -1 for number 1; when ann leaves, her score is still 0, so his word was not taken
    // for hers.
    score.mutable_room()->mutable_score()->set_number(1);
    score.mutable_room()->mutable_score()->set_score(-1);
    bob->Ask(score);
    leave.mutable_room()->mutable_leave();
    ann->Ask(leave);
    ASSERT_TRUE(bob->last.room().has_other_left());
    EXPECT_EQ(bob->last.room().other_left().score(), 0);
}

}  // namespace
}  // namespace online

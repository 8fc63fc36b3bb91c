// The link and the server's core together, as the game's services use them.
#include <gmock/gmock.h>
#include <zlib.h>

#include "Checkout.h"
#include "Devices.h"
#include "engine/core/Content.h"

namespace online {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using Kind = Credential::Kind;
using Accounts = Devices;
using Database = Devices;
using BadLine = Devices;
using Operator = Devices;

TEST_F(Accounts, ASocialAccountCarriesItsUserToAnotherDevice) {
    Device &first = NewDevice(), &second = NewDevice();
    const std::string token = Ask(first, &Link::LogInSocial, "Ann", "long enough", true).value.token;
    // The other device tries the token before its owner has used it, so the refusal can only come
    // from the token being bound to the device that asked for it, and not from its being spent.
    // The owner's own sign-in afterwards shows that the failed try has not spoilt it.
    EXPECT_EQ(Ask(second, &Link::SignIn, Credential{Kind::Social, "", token}).error, Error::Denied) << "not his token";
    const User ann = Ask(first, &Link::SignIn, Credential{Kind::Social, "", token}).value;
    EXPECT_EQ(ann.name, "Ann");
    EXPECT_FALSE(ann.isAnonymous);

    // With isNew an account is to be made, without it an old one is entered. "aNN" collides with
    // "Ann", so names are compared without regard to case. A name that nobody has gives the same
    // WrongPassword as a wrong password, so the answer does not tell which names exist. Even with
    // the right password the second device gets NameTaken when it asks for a new "Ann"; only the
    // device that made her may repeat that.
    const struct {
        const char *name, *password;
        bool isNew;
        Error error;
    } CASES[] = {
        {"aNN", "another one", true, Error::NameTaken},       {"Bo", "long enough", true, Error::BadName},
        {"Bob\n", "long enough", true, Error::BadName},       {"Bob", "short", true, Error::WeakPassword},
        {"Ann", "not that one", false, Error::WrongPassword}, {"Bob", "long enough", false, Error::WrongPassword},
        {"Ann", "long enough", true, Error::NameTaken},       {"nn\u202eA", "long enough", true, Error::BadName}};
    for (const auto& c : CASES)
        EXPECT_EQ(Ask(second, &Link::LogInSocial, c.name, c.password, c.isNew).error, c.error) << c.name;

    // He has not heard that his account was made, and asks for it again.
    const std::string again = Ask(first, &Link::LogInSocial, "ann", "long enough", true).value.token;
    // The repeated request has to lead to the same user and not to a second one. It counts as a
    // repetition only with the same password: the next line changes the password and gets
    // NameTaken from the very same device.
    EXPECT_EQ(Ask(first, &Link::SignIn, Credential{Kind::Social, "", again}).value, ann);
    EXPECT_EQ(Ask(first, &Link::LogInSocial, "ann", "another one", true).error, Error::NameTaken);

    const std::string own = Ask(second, &Link::LogInSocial, "ann", "long enough", false).value.token;
    EXPECT_EQ(Ask(second, &Link::SignIn, Credential{Kind::Social, "", own}).value, ann);
    // The same token has just worked on the same device, so nothing but these two days can be the
    // cause of the refusal.
    now += 2 * 86'400;
    EXPECT_EQ(Ask(second, &Link::SignIn, Credential{Kind::Social, "", own}).error, Error::Denied) << "it has run out";
}

TEST_F(Accounts, ALinkedCredentialLeadsToTheSameUser) {
    Device &first = NewUser(), &second = NewUser();
    const Credential email{Kind::Email, "ann@example.org", "long enough"};
    // An empty credential from a device that has an anonymous user already gives back that user.
    // If it made a new one, a game would lose its progress with each start.
    EXPECT_EQ(Ask(first, &Link::SignIn, Credential{}).value.id, first.User()) << "the anonymous user stays";
    const std::string ann = first.User();
    EXPECT_FALSE(Ask(first, &Link::LinkCredential, email).value.isAnonymous);
    // Linking and signing in treat a taken address differently: linking would give one address two
    // users and is refused, while signing in with it moves the second device over to the first
    // one's user.
    EXPECT_EQ(Ask(second, &Link::LinkCredential, email).error, Error::NameTaken);
    EXPECT_EQ(Ask(second, &Link::SignIn, email).value.id, ann);

    // The device credential leads to a user of its own here, and from then on it is taken. So when
    // the second device is back with the user of the e-mail address, it cannot link itself to her,
    // and the last check shows that the refused link has left the device with its old user.
    const User ofDevice = Ask(second, &Link::SignIn, Credential{Kind::Device}).value;
    EXPECT_NE(ofDevice.id, ann);
    Ask(second, &Link::SignIn, email);
    EXPECT_EQ(Ask(second, &Link::LinkCredential, Credential{Kind::Device}).error, Error::NameTaken);
    EXPECT_EQ(Ask(second, &Link::SignIn, Credential{Kind::Device}).value, ofDevice);
}

TEST_F(Accounts, WhoTakesANameInPlaceOfHisDeviceStandsInTheRankingsOnce) {
    Device& device = NewDevice();
    std::vector<std::string> users;
    // One device becomes three users in turn, and each of them writes a score. The first two can
    // be reached from this device only, so their entries have gone by the time the third has
    // written his; otherwise one player would stand in the rankings three times.
    for (const Credential& credential :
         {Credential{}, Credential{Kind::Device}, Credential{Kind::NewEmail, "ann@example.org", "long enough"}}) {
        users.push_back(Ask(device, &Link::SignIn, credential).value.id);
        EXPECT_TRUE(Ask(device, &Link::Write, "LEADERBOARDS/" + users.back(), Score(users.back(), "5")).Ok());
    }
    EXPECT_FALSE(Server().Value("LEADERBOARDS/" + users[0]));
    EXPECT_FALSE(Server().Value("LEADERBOARDS/" + users[1]));
    Ask(device, &Link::SignIn, Credential{Kind::Device});
    EXPECT_TRUE(Server().Value("LEADERBOARDS/" + users[2])) << "he can be this one elsewhere";

    // This user's entry was removed above, when he had no name. Now he writes it again and gets an
    // address of his own before the device turns to somebody else, and this time the entry has to
    // stay. The two halves differ only in that link.
    EXPECT_TRUE(Ask(device, &Link::Write, "LEADERBOARDS/" + users[1], Score(users[1], "5")).Ok());
    Ask(device, &Link::LinkCredential, Credential{Kind::Email, "ann@example.com", "long enough"});
    Ask(device, &Link::SignIn, Credential{Kind::NewEmail, "bob@example.org", "long enough"});
    EXPECT_TRUE(Server().Value("LEADERBOARDS/" + users[1])) << "and this one, too, since it has a name";
}

TEST_F(Accounts, SigningInIsRememberedAndSoIsSigningOutWithoutTheServer) {
    Device& device = NewUser();
    const std::string user = device.User();
    Restart(device);
    EXPECT_EQ(device.User(), user);

    // The server is out of reach before the user signs out, so the sign-out can't be told to it at
    // once. It has to hold on the device immediately and to outlast both the return of the line
    // and a restart, or else the old user would be back.
    device.Direct().trouble.isGone = true;
    device->SignOut();
    EXPECT_FALSE(device->CurrentUser());
    Wait(1);
    device.Direct().trouble.isGone = false;
    Restart(device);
    EXPECT_FALSE(device->CurrentUser());

    // A sign-out that was kept for later must be dropped once it has been delivered. If it were
    // said again at this restart, it would end the new user's session.
    Ask(device, &Link::SignIn, Credential{});
    Restart(device);
    EXPECT_TRUE(device->CurrentUser()) << "the sign-out is said only once";
}

TEST_F(Database, TheLeaderboardComesInAscendingOrderFromEitherEnd) {
    // The scores are texts but have to be ordered as numbers: b 7, a 50, c 50, d 900. As texts,
    // "7" would come after "50", and the last three would be c, b, d. The two fifties are written
    // with c first, so "ac" in the answers shows that equal scores are ordered by key.
    for (const auto& [key, score] : {std::pair{"c", "50"}, {"a", "50"}, {"d", "900"}, {"b", "7"}})
        Server().SetValue(std::string("LEADERBOARDS/") + key, Score(key, score));
    Device& device = NewDevice();
    const auto keys = [&](const Query& query) {
        std::string found;
        for (const Child& child : Ask(device, &Link::Find, query).value) found += child.key;
        return found;
    };
    EXPECT_EQ(keys({.group = "LEADERBOARDS", .orderByChild = "Score", .last = 3}), "acd");
    // The lower bound includes its own value: b with 7 is skipped, and the two with exactly 50
    // fill the answer before d has its turn.
    EXPECT_EQ(keys({.group = "LEADERBOARDS", .orderByChild = "Score", .startAt = 50, .first = 2}), "ac");
    EXPECT_EQ(keys({.group = "LEADERBOARDS", .equalToKey = "d"}), "d");
    // Finding nothing is a success with an empty list and not a NotFound, so a caller need not
    // tell a missing group from a failure.
    const auto none = Ask(device, &Link::Find, Query{.group = "GIFT_USER", .equalToKey = device.id});
    EXPECT_TRUE(none.Ok() && none.value.empty());
}

TEST_F(Database, AListenerHearsEachValueOnceThroughABrokenLine) {
    Device& device = NewDevice();
    const std::string path = "BANNED_USER/" + device.id;
    std::vector<std::string> heard;
    const auto listener =
        device->Listen(path, [&](const Result<Json>& value) { heard.push_back(value.value.value_or("none")); });
    Step();
    Server().SetValue(path, R"({"a":1})");
    Step();
    // After a mere break nothing has changed on the server. The link has to listen again on its
    // new line, which brings the value {"a":1} a second time, and it must not pass that on.
    device.Direct().Break();
    Wait(2);
    device.Direct().trouble.isGone = true;
    Step();
    // This value is set while the listener is cut off, so no message about it can arrive. It can
    // be heard only because the link asks for the present value when it is back. The wait of 20
    // afterwards leaves time for that after failed attempts.
    Server().SetValue(path, R"({"a":2})");
    Wait(5);
    device.Direct().trouble.isGone = false;
    Wait(20);
    device->StopListening(listener);
    Server().SetValue(path, R"({"a":3})");
    Wait(1);
    EXPECT_THAT(heard, ElementsAre("none", R"({"a":1})", R"({"a":2})"));
}

TEST_F(Database, OnlyTheRecordThatTheWriterHasSeenIsReplaced) {
    Device& device = NewUser();
    const std::string path = "USER_DATA/" + device.User();
    const auto replace = [&](const char* seen, const char* json) {
        return Ask(device, &Link::Replace, path, seen, json).error;
    };
    // The writer names what he believes to lie there, and the server compares before it writes.
    // Someone who has seen {"a":0} is refused where nothing lies, and after {"a":1} has been
    // stored only a writer who names just that gets {"a":2} in. A refused write leaves the record
    // as it was.
    EXPECT_EQ(replace(R"({"a":0})", R"({"a":1})"), Error::Changed) << "nothing lies there";
    EXPECT_EQ(replace("", R"({"a":1})"), Error::None);
    EXPECT_EQ(replace("", R"({"a":2})"), Error::Changed);
    EXPECT_EQ(Server().Value(path), R"({"a":1})");
    EXPECT_EQ(replace(R"({"a":1})", R"({"a":2})"), Error::None);
}

TEST_F(Database, FilesComeBackAsTheyWent) {
    Device& device = NewUser();
    // The length has to be given, since the text holds a zero byte and would otherwise end after
    // the "a". The apostrophe ends the escape before it: a "b" straight after \xff would be read
    // as one more hexadecimal digit.
    const std::string path = "USERS/" + device.User() + "/save.bin", bytes("a\0\xff'b", 5);
    EXPECT_EQ(Ask(device, &Link::Download, path, 100).error, Error::NotFound);
    EXPECT_THAT(Ask(device, &Link::Upload, path, bytes).value, HasSubstr(path));
    // The limit is the largest size that is still accepted: five bytes pass with a limit of 5 and
    // fail with 4.
    EXPECT_EQ(Ask(device, &Link::Download, path, 5).value, bytes);
    EXPECT_EQ(Ask(device, &Link::Download, path, 4).error, Error::TooLarge);
}

TEST_F(BadLine, EveryRequestEndsOnceAndInItsOrder) {
    // The first of fifty requests may end differently from the other 49. That matters for the
    // failing server alone, which spoils one request and then recovers; in the other cases both
    // expectations are the same.
    const struct {
        const char* name;
        void (*trouble)(DirectRoute::Trouble&);
        Error first, others;
    } CASES[] = {
        {"slow", [](auto& t) { t.delay = 0.3f, t.jitter = 0.5f; }, Error::None, Error::None},
        {"failing", [](auto& t) { t.failures = 1; }, Error::ServerFault, Error::None},
        {"gone", [](auto& t) { t.isGone = true; }, Error::Unreachable, Error::Unreachable},
        {"silent", [](auto& t) { t.isSilent = true; }, Error::TimedOut, Error::TimedOut},
        {"babbling", [](auto& t) { t.tamper = [](std::string& b) { b = "\xff"; }; }, Error::Unreachable,
         Error::Unreachable},
    };
    for (const auto& c : CASES) {
        Device& device = NewUser();
        c.trouble(device.Direct().trouble);
        int ended = 0;
        for (int i = 0; i < 50; ++i)
            device->Write("USERS/" + device.User(), "{}", [&, i](const Status& status) {
                // One comparison checks two rules. If an answer came out of order or came twice,
                // the count would no longer agree with the number of the request.
                EXPECT_EQ(ended++, i) << c.name;
                EXPECT_EQ(status.error, i == 0 ? c.first : c.others) << c.name;
            });
        // Nothing may be answered from inside Write, not even when the line is known to be gone. A
        // caller can therefore finish its own work before its callback runs.
        EXPECT_EQ(ended, 0) << c.name;
        Wait(12);
        EXPECT_EQ(ended, 50) << c.name;
        // A server that answers with a fault is still reachable. Only the troubles that end all
        // fifty requests count as a lost line.
        EXPECT_EQ(device->IsReachable(), c.others == Error::None) << c.name;

        // The same link has to recover by itself when the trouble is over; it is neither restarted
        // nor made anew.
        device.Direct().trouble = {};
        Wait(25);
        EXPECT_TRUE(Ask(device, &Link::Write, "USERS/" + device.User(), "{}").Ok()) << c.name;
    }
}

TEST_F(BadLine, AQuietLineStaysOpenAndADeadOneIsNoticed) {
    Device& device = NewDevice();
    int changes = 0;
    device->ReachabilityChanged.Add([&] { ++changes; });
    // Long silence without requests is normal for a player who only looks at a screen and must not
    // be reported as a loss. When the server really falls silent, 26 are enough to notice it, and
    // the change is reported once.
    Wait(130);
    EXPECT_EQ(changes, 0);
    device.Direct().trouble.isSilent = true;
    Wait(26);
    EXPECT_EQ(changes, 1);
    EXPECT_FALSE(device->IsReachable());
}

TEST_F(BadLine, TheLinkMayEndInsideAnAnswer) {
    Device& device = NewUser();
    const std::string path = "USERS/" + device.User();
    // The callback destroys the very link that is calling it, so the link may not touch itself
    // after a callback returns. The write behind it has been sent already and takes effect on the
    // server, but its callback must die with the link.
    device->Read(path, [&](const auto&) { device.link.reset(); });
    device->Write(path, "{}", [](const Status&) { ADD_FAILURE() << "called after the end"; });
    Wait(1);
    EXPECT_EQ(Server().Value(path), "{}");
}

TEST_F(Operator, NoticesAreDeletedByWhomTheyConcern) {
    Device& device = NewUser();
    const std::string id = device.id, gift = "GIFT_USER/" + id;
    ASSERT_TRUE(Server().Operate({"gift", id, "--coins", "5"}).Ok());
    // Only one gift can wait for a device. A second one is refused, because storing it would wipe
    // out the five coins that the player has not yet taken.
    EXPECT_EQ(Server().Operate({"gift", id, "--gems", "1"}).error, Error::Denied) << "the first still waits";
    // A deletion that names another gift succeeds and removes nothing. So a late or repeated
    // request for an old gift cannot take away the one that came after it.
    EXPECT_TRUE(Get(device, "/deleteGift?uid=" + id + "&gift=an-older-one").Ok());
    EXPECT_THAT(Server().Value(gift).value_or(""), HasSubstr(R"("add_coin":5,"add_gem":0)"));
    EXPECT_TRUE(Get(device, "/deleteGift?uid=" + id).Ok());
    EXPECT_FALSE(Server().Value(gift));

    Server().Operate({"ban", device.User(), "--hours", "1", "--reason", "rude"});
    // The player may remove the notice of his own ban, but only when it is over: within the hour
    // he gets 403, and after 3600 seconds the same request succeeds.
    EXPECT_EQ(Get(device, "/deleteBan?uid=" + device.User()).status, 403);
    now += 3600;
    EXPECT_EQ(Get(device, "/deleteBan?uid=" + device.User()).status, 200);
    EXPECT_FALSE(Server().Value("BANNED_USER/" + device.User()));
    EXPECT_EQ(Get(device, "/getservertimeweb").body, std::to_string(now));
}

TEST_F(Operator, FindsAPlayerByNameAndGivesHimANewPassword) {
    Device& device = NewDevice();
    const auto signIn = [&](const std::string& password) {
        return Ask(device, &Link::SignIn, Credential{Credential::Kind::Email, "Ann@example.org", password}).error;
    };
    Ask(device, &Link::SignIn, Credential{Credential::Kind::NewEmail, "ann@example.org", "long forgotten"});
    const std::string id = device.User();
    Ask(device, &Link::Write, "LEADERBOARDS/" + id, Score(id, "70", "Ann 100%"));
    // A player is found by the name in the rankings as well as by a part of his e-mail address,
    // whatever the case of the letters. The % has to be taken as it is written, and so has the _
    // below: as wildcards of SQL's LIKE they would let "A_n" find Ann.
    for (const std::string words : {"", "ann 100%", "example.org"})
        EXPECT_THAT(Server().Operate({"players", words}).value, HasSubstr(id)) << words;
    EXPECT_EQ(Server().Operate({"players", "A_n"}).value, "");

    const std::string said = Server().Operate({"password", "ann@example.org"}).value;
    EXPECT_EQ(signIn("long forgotten"), Error::WrongPassword);
    // The new password is the last word of what the operator is told. Twelve characters are taken
    // after the last space, which leaves out whatever follows them.
    EXPECT_EQ(signIn(said.substr(said.rfind(' ') + 1, 12)), Error::None);
    EXPECT_EQ(device.User(), id);
    EXPECT_EQ(Server().Operate({"password", "nobody"}).error, Error::NotFound);
}

TEST_F(Operator, AMistypedCommandChangesNothing) {
    // Each line has one mistake, such as an unknown option, an option without its value, a name
    // that climbs out of its folder, or a comma inside a number. The first matters most: if
    // "--days" were merely ignored, somebody would be banned for a time that the operator did not
    // mean. The check after the loop would find that.
    const std::vector<std::string> MISTYPED[] = {{"ban", "somebody", "--days", "3"},
                                                 {"ban", "somebody", "--hours"},
                                                 {"ban", "../somebody"},
                                                 {"trophies", "somebody", "-1"},
                                                 {"gift", "somebody"},
                                                 {"publish", "no-such-folder"},
                                                 {"unban", "somebody"},
                                                 {"set", "key"},
                                                 {"set", "Low_levels", "3"},
                                                 {"set", "Find_match_wait", "abc"},
                                                 {"set", "Promo_Gem_UpdateDuration", "2,5"}};
    for (const auto& words : MISTYPED) EXPECT_FALSE(Server().Operate(words).Ok()) << words.back();
    EXPECT_FALSE(Server().Value("BANNED_USER/somebody"));
}

TEST_F(Operator, TablesThatEveryGameWouldRefuseAreNotPublished) {
    const Files::ScratchFolder folder;
    const std::filesystem::path tables = folder.path / "tables", drop = tables / "Drop.tsv";
    std::filesystem::copy(std::string(SOURCES) + "/assets/tables", tables);
    // The cut table ends right before the row that starts with 2, line break included. What is
    // left is still well formed, so it can't be refused for its syntax, only for the rows that it
    // lacks.
    const std::string whole = Files::Read(drop).value(), cut = whole.substr(0, whole.find("\n2\t") + 1);
    Files::Write(drop, cut);
    EXPECT_THAT(Server().Operate({"publish", tables}).message, HasSubstr("Drop"));
    // A refused set must leave nothing behind, not even the tables that were in order. The same
    // place is filled as soon as the whole table is back.
    EXPECT_FALSE(Server().File("DESIGNS/3/gdab"));
    Files::Write(drop, whole);
    EXPECT_TRUE(Server().Operate({"publish", tables}).Ok());
    EXPECT_TRUE(Server().File("DESIGNS/3/gdab"));
}

TEST_F(Operator, SettingsAndTablesGoOutAndReportsAndEventsComeIn) {
    Device& device = NewDevice();
    Server().Operate({"set", "trophies_min", "-40"});
    auto settings = Ask(device, &Link::FetchSettings).value;
    EXPECT_EQ(settings["trophies_min"], "-40");
    // A game gets the settings that the operator has left alone together with those he has set, so
    // it needs no second source for the rest.
    EXPECT_EQ(settings["Promo_Gem_ReduceTimeAvailable"], "1440");

    Server().Operate({"publish", std::string(SOURCES) + "/assets/tables", "--version", "3"});
    // The comparison is made inside EXPECT_TRUE because EXPECT_EQ would print both files, up to
    // three million bytes each, if they differed.
    EXPECT_TRUE(Ask(device, &Link::Download, "DESIGNS/3/gdab", 3'000'000).value == Content::Read("tables.txt"));

    const std::string text = R"({"META":"help \u001b[2J"})";
    // compress takes the room in the buffer through size and puts the length that it really used
    // there, so the upload has to be cut to it. The 100 bytes are ample for a text this short.
    std::string report(100, '\0');
    uLongf size = report.size();
    compress(reinterpret_cast<Bytef*>(report.data()), &size, reinterpret_cast<const Bytef*>(text.data()), text.size());
    Ask(device, &Link::Upload, "USER_REPORT/7_123", report.substr(0, size));
    EXPECT_THAT(Server().Operate({"reports"}).value, HasSubstr("7_123"));
    EXPECT_THAT(Server().Operate({"reports", "7_123"}).value, HasSubstr(R"(help \u001b[2J)"));

    device->LogEvent("battle", "result", "won\x1b");
    Wait(1.1);
    EXPECT_THAT(Server().Operate({"events", "battle"}).value, HasSubstr(device.id + "\tbattle\tresult\twon \n"));
}

}  // namespace
}  // namespace online

/*
 * Carries out the operator's commands on the store. Operate finds the command in COMMANDS, checks
 * how many words it got, and runs its function within one transaction. The function takes the
 * options it knows out of the shared Arguments; one that is left over throws, and so undoes what
 * was written. A command must therefore take its options on every path on which they are allowed.
 * What it returns is the text to print.
 */
#include "server/Operator.h"

#include <zlib.h>

#include <ctime>
#include <fstream>
#include <nlohmann/json.hpp>
#include <set>

#include "design/Bundle.h"
#include "foundation/GameSetting.h"
#include "online/RemoteConfigConstant.h"
#include "server/Accounts.h"
#include "server/Database.h"
#include "server/Secrets.h"
#include "server/Shelves.h"

namespace fs = std::filesystem;

namespace server {
namespace {

using Json = nlohmann::ordered_json;

// What a command works with. The arguments are held by reference, so that options can be taken out
// of them even through a const Order.
struct Order {
    Store& store;
    Arguments& arguments;
    int64_t now;

    // Word 0 is the command itself. One that was not given reads as empty, so optional words need
    // no check of the count.
    std::string Word(size_t position) const {
        return position < arguments.words.size() ? arguments.words[position] : "";
    }
};

// Both bounds are allowed. What WholeNumber does not accept is refused with the same message as a
// number out of range.
int64_t NumberOf(const std::string& text, std::string_view what, int64_t least, int64_t most) {
    const std::optional<int64_t> number = WholeNumber(text);
    Require(number && *number >= least && *number <= most, Error::Malformed,
            std::string(what) + " takes a number from " + std::to_string(least) + " to " + std::to_string(most));
    return *number;
}

std::string Moment(int64_t seconds) {
    const std::time_t time = seconds;
    std::tm parts{};
    char text[32];
    // strftime returns how much it wrote, and that becomes the length of the string. A year of
    // four digits makes 23 characters, which fit; 0 gives 1970-01-01 00:00:00 UTC.
    return {text, std::strftime(text, sizeof text, "%Y-%m-%d %H:%M:%S UTC", gmtime_r(&time, &parts))};
}

// The id becomes part of a path, so it is checked before anything is done with it. The lock comes
// ahead of whatever the caller reads or writes there.
std::string NoticePath(const Order& order, std::string_view group) {
    Require(IsKey(order.Word(1)), Error::Malformed, "this is no id of a user or a device");
    const std::string path = std::string(group) + order.Word(1);
    order.store.Lock(path);
    return path;
}

// Writes the notice even for an id that the store does not know, and says so, since it may be
// mistyped.
std::string Leave(const Order& order, const std::string& path, const Json& notice, const std::string& said) {
    order.store.PutRecord(path, notice.dump());
    const std::string id = order.Word(1);
    const bool isKnown = order.store.FindUser(id) || order.store.FindDevice(id);
    return id + " " + said + (isKnown ? "\n" : " (nobody of this id has been here yet)\n");
}

// A ban of a user also holds for the devices on which he has played, but not longer than one that they have already.
std::string Ban(const Order& order) {
    const std::string path = NoticePath(order, database::BANS), id = order.Word(1);
    const auto placeOf = [](const std::string& device) { return std::string(database::BANS) + device; };
    const std::vector<std::string> devices = order.store.DevicesOf(id);
    // A device whose notice is the same text as the user's earlier one is taken to have it from
    // that ban, and loses it. A device with another end or reason keeps its own.
    if (const auto earlier = order.store.Record(path))
        for (const std::string& device : devices)
            if (order.store.Record(placeOf(device)) == earlier) order.store.DeleteRecord(placeOf(device));
    // Returns before --hours and --reason are taken, so either of them beside --lift makes Operate
    // refuse the whole command.
    if (order.arguments.TakeFlag("--lift")) {
        order.store.DeleteRecord(path);
        return id + " is not banned\n";
    }
    const int64_t hours = order.arguments.TakeNumber("--hours", 24, 0, 1'000'000);
    // 1'000'000 hours are 3'600'000'000 seconds, more than 32 signed bits hold. The end therefore
    // stops at 2'147'397'247, a day below their limit.
    const int64_t end = std::min<int64_t>(order.now + hours * limits::HOUR, INT32_MAX - limits::DAY);  // in any zone
    const std::string reason = order.arguments.Take("--reason").value_or("");
    Require(IsText(reason, 500), Error::Malformed, "a reason is one short line");
    const Json notice{{"FreeTime", end}, {"Reason", reason}};
    for (const std::string& device : devices)
        if (!database::IsBanned(order.store, device, end)) order.store.PutRecord(placeOf(device), notice.dump());
    std::set<std::string> banned(devices.begin(), devices.end());
    banned.insert(id);
    // The id may be that of a user or of a device, so each one is tried as both: its own
    // leaderboard entry goes, and so does that of the user whom the store has for such a device.
    for (const std::string& one : banned)
        for (const std::string& user : {one, order.store.FindDevice(one).value_or(Store::Device{}).user})
            order.store.DeleteRecord(std::string(database::LEADERBOARDS) + user);
    return Leave(order, path, notice, "is banned until " + Moment(end));
}

// Drawn here: a password on the command line would be seen by others.
std::string Password(const Order& order) {
    const std::string password = RandomToken(6);
    return accounts::SetPassword(order.store, order.Word(1), password) + " has a new password: " + password + "\n";
}

std::string Players(const Order& order) {
    const int64_t count = order.arguments.TakeNumber("--count", 50, 1, 100'000);
    // Spells the name as JSON text does, then cuts off the outer quotes: a"b becomes a\"b. Bytes
    // that are not UTF-8 are replaced, where dump would otherwise throw.
    const std::string part = order.Word(1), quoted = Json(part).dump(-1, ' ', false, Json::error_handler_t::replace);
    std::string said;
    for (const auto& [path, json] : order.store.BestPlayers(quoted.substr(1, quoted.size() - 2), count))
        said += path.substr(database::LEADERBOARDS.size()) + "\t" +
                std::to_string(database::NumberIn(json, "Score").value_or(0)) + " trophies\t" +
                database::TextIn(json, "PlayerName").value_or("") + "\n";
    // With a name, the matching sign-in names follow. They have the same limit to themselves, so
    // --count 50 may print up to 100 lines.
    if (part.empty()) return said;
    for (const Store::Identity& identity : order.store.IdentitiesLike(part, count))
        said += identity.user + "\tsigns in as\t" + identity.name + "\n";
    return said;
}

std::string Gift(const Order& order) {
    const std::string path = NoticePath(order, database::GIFTS);
    const int64_t coins = order.arguments.TakeNumber("--coins", 0, 0, 100'000'000);
    const int64_t gems = order.arguments.TakeNumber("--gems", 0, 0, 100'000'000);
    Require(coins + gems > 0, Error::Malformed, "a gift needs --coins or --gems");
    // The flag is taken first. Were the record asked first, --replace would stay untaken when no
    // gift waits, and Operate would refuse the command.
    Require(order.arguments.TakeFlag("--replace") || !order.store.Record(path), Error::Denied,
            "an earlier gift still waits for this player; --replace takes it back");
    // Each gift has a fresh gift_uid, so two gifts of the same amounts still differ.
    return Leave(order, path, {{"add_coin", coins}, {"add_gem", gems}, {"gift_uid", RandomToken(8)}},
                 "gets " + std::to_string(coins) + " coins and " + std::to_string(gems) + " gems at the next start");
}

std::string Trophies(const Order& order) {
    const int64_t score = NumberOf(order.Word(2), "trophies", 0, limits::HIGHEST_SCORE);
    // Unlike a gift, this does not ask whether an earlier notice still waits.
    return Leave(order, NoticePath(order, database::TROPHIES), {{"UserID", order.Word(1)}, {"Score", score}},
                 "will have " + std::to_string(score) + " trophies");
}

// Whether it removes, changes or does neither, it ends with the list of settings as they stand
// after that.
std::string Set(const Order& order) {
    const std::string key = order.Word(1), value = order.Word(2);
    if (order.arguments.TakeFlag("--remove")) {
        // The key is not looked up in KEYS here, so a setting that has left that list can still be
        // removed.
        order.store.DeleteSetting(key);
    } else if (!key.empty()) {
        // The command counts as a word too, so 3 means that key and value were both given. A key
        // alone is refused, not taken for an empty value.
        Require(order.arguments.words.size() == 3 && IsKey(key) && IsText(value, limits::SETTING_BYTES),
                Error::Malformed, "a setting is a key and one line of text");
        Require(std::ranges::count(RemoteConfigConstant::KEYS, key) > 0, Error::NotFound,
                "no game asks for this key; RemoteConfigConstant.h has them all");
        order.store.PutSetting(key, value);
    }
    std::string said;
    for (const auto& [name, text] : shelves::Settings(order.store)) said += name + " = " + text + "\n";
    return said;
}

// In the form of the tables that come with the game.
std::string BundleOf(const fs::path& folder) {
    // A folder is listed in no fixed order. The set sorts the paths, so the same files always give
    // the same bundle and checksum.
    std::set<fs::path> files;
    std::error_code unreadable;
    // A folder that cannot be opened yields no entries, and is then reported as one without
    // tables.
    for (const fs::directory_entry& entry : fs::directory_iterator(folder, unreadable))
        if (entry.path().extension() == ".tsv") files.insert(entry.path());
    Require(!files.empty(), Error::NotFound, folder.string() + " holds no tables (.tsv)");
    std::string bundle;
    for (const fs::path& file : files) {
        std::ifstream in(file, std::ios::binary);
        const std::string text{std::istreambuf_iterator<char>(in), {}};
        // Without that last newline, the next heading or the final "end" would run on in the same
        // line as the last row.
        Require(text.ends_with('\n'), Error::Malformed, file.string() + ": the last line has no end");
        // The number in the heading leaves out one line: a file of four lines gets 3. As the text
        // ends with a newline, it cannot fall below 0.
        bundle +=
            "table " + file.stem().string() + " " + std::to_string(std::ranges::count(text, '\n') - 1) + "\n" + text;
    }
    return bundle + "end\n";
}

std::string Publish(const Order& order) {
    const int64_t number = order.arguments.TakeNumber("--version", GAME_SETTING::LASTEST_VERSION, 1, INT32_MAX);
    const std::string version = std::to_string(number), bundle = BundleOf(order.Word(1));
    Require(bundle.size() <= limits::BUNDLE_BYTES, Error::TooLarge, "these tables are more than the game takes");
    const bool isKnown = number == GAME_SETTING::LASTEST_VERSION;  // tables of other versions have other columns
    // Only tables for the version that this program is built with are checked; others are stored
    // as they are, and the output says so.
    if (isKnown)
        if (const auto fault = design::FaultIn(bundle))
            throw Refusal{{Error::Malformed, "every game would refuse these tables: " + *fault}};
    const std::string path = std::string(shelves::DESIGNS) + version + "/gdab", size = std::to_string(bundle.size());
    order.store.PutFile(path, bundle, order.now);
    // Size and checksum are taken from the very bytes stored above. Both files are written in one
    // transaction, so that they change together.
    order.store.PutFile(path + ".manifest", Json{{"size", bundle.size()}, {"sha256", Sha256(bundle)}}.dump(),
                        order.now);
    return "published " + size + " bytes of tables for version " + version +
           (isKnown ? "\n" : ", unchecked: its games refuse what does not fit them\n");
}

// A stranger has written it: it is unpacked within bounds, and nothing in it reaches the terminal unescaped.
std::string Readable(const std::string& report) {
    // Room for 4 MB, 16 times the 256 KB of a report. What unpacks to more makes uncompress fail
    // instead of taking more memory.
    std::string text(16 * limits::REPORT_BYTES, '\0');
    uLongf size = text.size();
    const bool isUnpacked = uncompress(reinterpret_cast<Bytef*>(text.data()), &size,
                                       reinterpret_cast<const Bytef*>(report.data()), report.size()) == Z_OK;
    // On success, size is now the unpacked length. The zeros behind it have to go, or they would
    // spoil the parsing.
    text.resize(size);
    // Keeps the outer object and its direct members, and drops what lies deeper:
    // {"a":1,"b":{"c":2}} becomes {"a":1,"b":{}}. Deep nesting thus never gets to dump, which
    // calls itself for each level.
    const auto isFlat = [](int depth, Json::parse_event_t, Json&) { return depth <= 1; };
    // The last argument turns exceptions off: broken JSON gives a discarded value, which is no
    // object and is refused below.
    const Json record = Json::parse(text, isFlat, false);
    Require(isUnpacked && record.is_object(), Error::Malformed, "this report cannot be read");
    return record.dump(2, ' ', true) + "\n";
}

std::string Reports(const Order& order) {
    // One report is printed whole. --count is not taken here, so it is refused beside a name.
    if (!order.Word(1).empty()) {
        const auto report = order.store.File(std::string(shelves::REPORTS) + order.Word(1));
        Require(report.has_value(), Error::NotFound, "there is no such report");
        return Readable(*report);
    }
    std::string said;
    // The printed names lack the REPORTS prefix, which is the form that this command takes as
    // NAME.
    for (const auto& file :
         order.store.NewestFiles(shelves::REPORTS, order.arguments.TakeNumber("--count", 50, 1, 100'000)))
        said += Moment(file.written) + "\t" + file.path.substr(shelves::REPORTS.size()) + "\t" +
                std::to_string(file.size) + " bytes\n";
    return said;
}

// All lines are gathered in one string before any is printed, up to 1'000'000 of them.
std::string Events(const Order& order) {
    std::string said;
    for (const auto& event :
         order.store.NewestEvents(order.Word(1), order.arguments.TakeNumber("--count", 50, 1, 1'000'000)))
        said += Moment(event.at) + "\t" + event.device + "\t" + event.name + "\t" + event.parameter + "\t" +
                event.value + "\n";
    return said;
}

// A row of the table below. The counts of words leave out the command's name, and Operate checks
// them before run is called.
struct Command {
    std::string_view name;
    size_t leastWords, mostWords;
    std::string (*run)(const Order&);
    std::string_view usage, purpose;
};
// clang-format off
constexpr Command COMMANDS[] = {
    {"ban",      1, 1, Ban,      "ID [--hours 24] [--reason TEXT] [--lift]", "keeps a player out for a while"},
    {"players",  0, 1, Players,  "[NAME] [--count 50]",                      "lists the best, or who has such a name"},
    {"password", 1, 1, Password, "NAME",                                     "a new one for a player who has forgotten his"},
    {"gift",     1, 1, Gift,     "ID [--coins N] [--gems N] [--replace]",    "leaves him a gift"},
    {"trophies", 2, 2, Trophies, "ID N",                                     "sets his trophies"},
    {"set",      0, 2, Set,      "[KEY VALUE | KEY --remove]",               "changes and lists remote settings"},
    {"publish",  1, 1, Publish,  "FOLDER [--version N]",                     "new design tables for all players"},
    {"reports",  0, 1, Reports,  "[NAME] [--count 50]",                      "lists the newest reports, or prints one"},
    {"events",   0, 1, Events,   "[NAME] [--count 50]",                      "lists the newest analytics events"},
};
// clang-format on

}  // namespace

// Takes the option away, so that RequireAllTaken finds only what no command asked for. Asking a
// second time finds nothing.
std::optional<std::string> Arguments::Take(std::string_view option) {
    const auto found = options.find(option);
    if (found == options.end()) return std::nullopt;
    return options.extract(found).mapped();
}

// The bounds hold for a number that was given; the default is returned unchecked.
int64_t Arguments::TakeNumber(std::string_view option, int64_t otherwise, int64_t least, int64_t most) {
    const std::optional<std::string> text = Take(option);
    return text ? NumberOf(*text, option, least, most) : otherwise;
}

void Arguments::RequireAllTaken() const {
    if (!options.empty()) throw Refusal{{Error::Malformed, options.begin()->first + " means nothing here"}};
}

std::string Operate(Store& store, Arguments arguments, int64_t now) {
    const Order order{store, arguments, now};
    // Without any words, Word(0) is empty and matches no command, so the subtraction below never
    // starts from 0.
    const auto command = std::ranges::find(COMMANDS, order.Word(0), &Command::name);
    Require(command != std::end(COMMANDS), Error::NotFound, "there is no such command");
    const size_t words = arguments.words.size() - 1;
    Require(words >= command->leastWords && words <= command->mostWords, Error::Malformed,
            "usage: " + std::string(command->name) + " " + std::string(command->usage));
    std::string said;
    store.InTransaction([&] {
        said = command->run(order);
        arguments.RequireAllTaken();  // a mistyped option undoes it all
    });
    return said;
}

bool IsCommand(std::string_view word) {
    return std::ranges::count(COMMANDS, word, &Command::name) > 0;
}

std::string CommandsHelp() {
    std::string help;
    for (const Command& command : COMMANDS) {
        std::string line = "  " + std::string(command.name) + " " + std::string(command.usage);
        // Pads the usage to a column of 50, but would also cut a longer one. The longest now, that
        // of ban, takes 46.
        line.resize(50, ' ');
        help += line + std::string(command.purpose) + "\n";
    }
    return help;
}

}  // namespace server

/*
 * Takes a profile that the game itself has stored, spoils single fields of it and plays a short
 * game on the result to see whether it fails. Damages walks the protobuf records by reflection and
 * turns every edge value into a named closure, and a batch of such closures is applied to a fresh
 * copy of the sound records. FaultOf plays one batch in a forked process and brings the failure
 * text back through a pipe. Halve splits a failing batch until single damages are left.
 * PlayWithDamagedProfiles shares the batches out to a few worker processes and adds up their exit
 * statuses.
 */
#include "Damage.h"

#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <limits>
#include <span>
#include <thread>

#include "MenuTour.h"
#include "Script.h"
#include "battle/client/GameManagerController.h"
#include "battle/client/KingdomManagerClient.h"
#include "menu/Matchmaking.h"
#include "menu/MenuController.h"
#include "menu/MenuGUIController.h"
#include "profile/GameDataHelper.h"
#include "profile/PlayerData.h"
#include "save/Record.h"

using google::protobuf::FieldDescriptor;
using google::protobuf::Message;
using google::protobuf::Reflection;

namespace {

// The most damages tried in one game. A batch that passes costs a single game; one that fails
// costs more games the larger it is, because it has to be halved down.
constexpr size_t AT_ONCE = 50;
// Handed to alarm() in the game's process, so a game that hangs is ended by SIGALRM and counts as
// a fault instead of blocking its worker.
constexpr unsigned SECONDS_FOR_A_GAME = 120;

// The three records as they lie on the disk.
struct Records {
    userdata::SavedPlayerData player;
    userdata::SavedPlayerStuffData stuff;
    userdata::PlayerDecks decks;

    // The one place that pairs a file name with its record. Reading and writing both go through
    // it, so a record added here is loaded and stored alike.
    template <class Visit>
    void Each(Visit visit) {
        visit(GameDataHelper::DATA_PLAYER_SAVE_GAME, player);
        visit(GameDataHelper::DATA_PLAYER_STUFF_SAVE_GAME, stuff);
        visit(GameDataHelper::DATA_PLAYER_DECKS_SAVE_GAME, decks);
    }
    void ReadFrom(const std::filesystem::path& folder) {
        Each([&](const char* name, Message& record) {
            if (!DecodeRecord(Files::Read(folder / name).value_or(""), record)) throw Driver::Failure("no profile");
        });
    }
    void WriteTo(const std::filesystem::path& folder) {
        Each([&](const char* name, Message& record) { Files::Write(folder / name, EncodeRecord(record)); });
    }
};

// The name is printed when the damage is found guilty. The act works on whichever Records it is
// given, so one Damage can be applied to many copies.
struct Damage {
    std::string name;
    std::function<void(Records&)> act;
};

using Way = std::function<Message*(Records&)>;  // to the message that is damaged; null: an earlier damage has taken it
using Act = std::function<void(Message&, const Reflection&)>;

class Damages {
public:
    std::vector<Damage> all;

    // Walks the fields of one message and appends their damages to the list, going down into
    // nested messages. The record passed in serves as a pattern to see which fields and elements
    // exist, while the closures keep the way and not a pointer into it. They find their target
    // anew in the records they are applied to.
    void Collect(Message& record, const std::string& name, const Way& way) {
        const Reflection& fields = *record.GetReflection();
        for (int i = 0; i < record.GetDescriptor()->field_count(); ++i) {
            const FieldDescriptor* const field = record.GetDescriptor()->field(i);
            const std::string path = name + "." + field->name();
            const auto add = [&](const std::string& what, Act act) {
                // The way and the act are captured by value because the closure outlives this
                // call. A null target makes the damage do nothing, which happens when an earlier
                // damage of the same batch has emptied the list above it.
                all.push_back({path + " " + what, [way, act](Records& records) {
                                   if (Message* const target = way(records)) act(*target, *target->GetReflection());
                               }});
            };
            if (IsLookedAtBefore(path)) continue;
            if (field->is_repeated())
                CollectList(record, fields, field, path, way, add);
            else if (field->cpp_type() == FieldDescriptor::CPPTYPE_MESSAGE)
                CollectMessage(record, fields, field, path, way, add);
            else
                CollectValue(field, add);
        }
    }

private:
    // These decide whether there is a profile to play with at all, and would hide the others.
    static bool IsLookedAtBefore(const std::string& path) {
        return path == "player.PlayerID" || path == "player.Level" || path == "stuff.GameVersion";
    }

    static void CollectValue(const FieldDescriptor* field, const auto& add) {
        constexpr int LEAST = std::numeric_limits<int>::min(), MOST = std::numeric_limits<int>::max();
        switch (field->cpp_type()) {
            case FieldDescriptor::CPPTYPE_INT32:
                for (const int value : {-1, 0, 1, 99, LEAST, MOST})
                    add(std::to_string(value), [=](Message& m, const Reflection& r) { r.SetInt32(&m, field, value); });
                return;
            case FieldDescriptor::CPPTYPE_ENUM:
                // SetEnumValue takes a plain number, so numbers that the enum does not name can be
                // tried as well.
                for (const int value : {-1, 0, 99})
                    add(std::to_string(value),
                        [=](Message& m, const Reflection& r) { r.SetEnumValue(&m, field, value); });
                return;
            case FieldDescriptor::CPPTYPE_INT64:
                for (const int64_t value : {int64_t{-1}, int64_t{0}, std::numeric_limits<int64_t>::min(),
                                            std::numeric_limits<int64_t>::max()})
                    add(std::to_string(value), [=](Message& m, const Reflection& r) { r.SetInt64(&m, field, value); });
                return;
            case FieldDescriptor::CPPTYPE_FLOAT:
                for (const float value : {-1.0f, 0.0f, 1e30f, std::numeric_limits<float>::quiet_NaN()})
                    add(std::to_string(value), [=](Message& m, const Reflection& r) { r.SetFloat(&m, field, value); });
                return;
            case FieldDescriptor::CPPTYPE_BOOL:
                // Reads the flag when the damage is applied, so it yields the opposite of what the
                // profile holds at that moment.
                return add("turned",
                           [=](Message& m, const Reflection& r) { r.SetBool(&m, field, !r.GetBool(m, field)); });
            case FieldDescriptor::CPPTYPE_STRING:
                // Empty, very long, and a text with a placeholder, a line break, a tag and a final
                // byte that is not complete UTF-8. The sizes keep the names apart: 0, 5000 and 11.
                for (const std::string& text : {std::string(), std::string(5000, 'W'), std::string("{0} |_\n<b>\xD8")})
                    add("text of " + std::to_string(text.size()),
                        [=](Message& m, const Reflection& r) { r.SetString(&m, field, text); });
                return;
            // Other kinds, such as double and the unsigned numbers, get no damage.
            default: return;
        }
    }

    void CollectMessage(Message& record, const Reflection& fields, const FieldDescriptor* field,
                        const std::string& path, const Way& way, const auto& add) {
        add("missing", [=](Message& m, const Reflection& r) { r.ClearField(&m, field); });
        // MutableMessage creates the part if the pattern lacks it, so its fields are reached too;
        // for this reason the walk ends only for message types that do not contain themselves. The
        // same call in the way means that a damage below a part cleared earlier in the batch
        // brings that part back with default values.
        Collect(*fields.MutableMessage(&record, field), path, [=](Records& records) {
            Message* const outer = way(records);
            return outer ? outer->GetReflection()->MutableMessage(outer, field) : nullptr;
        });
    }

    // Only the first element: the others are its equals.
    void CollectList(Message& record, const Reflection& fields, const FieldDescriptor* field, const std::string& path,
                     const Way& way, const auto& add) {
        if (path != "decks.Decks")  // that is no record of decks at all
            add("emptied", [=](Message& m, const Reflection& r) { r.ClearField(&m, field); });
        // Without a first element there is nothing to change or descend into, so a list that is
        // empty in the sound profile gets at most the emptying.
        if (fields.FieldSize(record, field) == 0) return;
        add("without its last", [=](Message& m, const Reflection& r) {
            // Asked again at the time of use: in a batch, the emptying of this list comes before
            // this damage, and RemoveLast needs an element.
            if (r.FieldSize(m, field) > 0) r.RemoveLast(&m, field);
        });
        if (field->cpp_type() == FieldDescriptor::CPPTYPE_INT32)
            for (const int value : {-1, 99, std::numeric_limits<int>::max()})
                add("[0] " + std::to_string(value), [=](Message& m, const Reflection& r) {
                    if (r.FieldSize(m, field) > 0) r.SetRepeatedInt32(&m, field, 0, value);
                    // The value is appended as well as put first, so 5, 6 becomes -1, 6, -1. A
                    // list emptied before still ends up with the bad value.
                    r.AddInt32(&m, field, value);
                });
        if (field->cpp_type() != FieldDescriptor::CPPTYPE_MESSAGE) return;
        add("twice as long", [=](Message& m, const Reflection& r) {
            // The size is taken once, before anything is added. Three elements become six, and the
            // loop does not run on over its own copies.
            for (int i = 0, size = r.FieldSize(m, field); i < size; ++i) {
                const std::unique_ptr<Message> copy(r.GetRepeatedMessage(m, field, i).New());
                copy->CopyFrom(r.GetRepeatedMessage(m, field, i));
                r.AddMessage(&m, field)->CopyFrom(*copy);
            }
        });
        Collect(*fields.MutableRepeatedMessage(&record, field, 0), path + "[0]", [=](Records& records) -> Message* {
            Message* const outer = way(records);
            // MutableRepeatedMessage needs an existing element, and an earlier damage may have
            // removed it.
            if (!outer || outer->GetReflection()->FieldSize(*outer, field) == 0) return nullptr;
            return outer->GetReflection()->MutableRepeatedMessage(outer, field, 0);
        });
    }
};

// Every page, then a battle. A lesson, an update or a ban that the profile asks for is no fault.
void Visit(Driver& game) {
    // Failures come out of this function as exceptions, either from a wait that runs out or from
    // an error line that Driver::Step finds in the log.
    MenuTour::StartInMenu(game);
    // The profile can lead somewhere other than the menu. That is accepted, and the three seconds
    // only give errors time to show.
    if (!MenuController::Instance) return game.Wait(3);
    for (int tab = 0; tab < int(MenuGUI().TabGUIContents.size()); ++tab) {
        MenuGUI().SelectTab(tab, false);
        game.Wait(0.7f);
    }
    for (const DIALOG_MENU_GUI id : {DIALOG_MENU_GUI::PROFILE_DIALOG, DIALOG_MENU_GUI::SETTING_DIALOG}) {
        MenuTour::ShowDialog(id);
        game.Wait(0.5f);
    }
    Matchmaking::Instance->ConnectToServerToPlayOffline(0, 1);
    // A reference, so that the test below looks at the instance afresh on every frame; a copy
    // taken here could stay null.
    const auto& battle = GameManagerController::Instance;
    game.WaitUntil([&] { return battle && battle->Client_GC->EnemyKingdom(); }, "both kingdoms");
    game.Wait(3);
}

// The game's last word, when it fails.
std::optional<std::string> FaultOf(DriverOptions options, const Records& sound, std::span<const Damage> damages) {
    int words[2];
    if (pipe(words) != 0) throw Driver::Failure("no pipe");
    const pid_t game = fork();
    if (game == 0) {
        alarm(SECONDS_FOR_A_GAME);
        std::string fault;
        try {
            const Files::ScratchFolder folder;
            Records records = sound;
            for (const Damage& damage : damages) damage.act(records);
            records.WriteTo(folder.path);
            options.data = options.pictures = folder.path;
            Driver driver(options);
            Visit(driver);
        } catch (const std::exception& failure) {
            fault = failure.what();
        }
        // At most 2000 bytes are sent, which keeps a long log line from flooding the report.
        [[maybe_unused]] const ssize_t said = write(words[1], fault.data(), std::min<size_t>(fault.size(), 2000));
        // Leaves without running exit handlers or flushing the stdio buffers inherited from the
        // parent, which would otherwise be printed twice.
        _exit(fault.empty() ? 0 : 1);
    }
    // The parent must give up its own writing end, or the read below would never see the end of
    // the pipe.
    close(words[1]);
    std::string fault;
    char block[512];
    for (ssize_t size; (size = read(words[0], block, sizeof block)) > 0;) fault.append(block, size_t(size));
    close(words[0]);
    int status = 0;
    waitpid(game, &status, 0);
    // A crash or the alarm leaves no message of its own, so the signal's number stands for it.
    if (WIFSIGNALED(status)) fault += " ended by signal " + std::to_string(WTERMSIG(status));
    if (status == 0) return std::nullopt;
    return fault;
}

// Returns the number of faults found in the batch. Five damages that fail together are tried again
// as two and three, and so on down to one. If neither half fails alone, the batch counts as one
// fault. The span must not be empty; the caller starts inside its list, and a half of two or more
// damages holds at least one.
int Halve(const DriverOptions& options, const Records& sound, std::span<const Damage> damages) {
    const std::optional<std::string> fault = FaultOf(options, sound, damages);
    if (!fault) return 0;
    if (damages.size() == 1) {
        std::printf("%s: %s\n", damages[0].name.c_str(), fault->c_str());
        // A worker ends with _exit, which flushes nothing, so the line must go out now.
        std::fflush(stdout);
        return 1;
    }
    const int faults = Halve(options, sound, damages.first(damages.size() / 2)) +
                       Halve(options, sound, damages.subspan(damages.size() / 2));
    if (faults > 0) return faults;
    std::printf("only together, %s to %s: %s\n", damages.front().name.c_str(), damages.back().name.c_str(),
                fault->c_str());
    return 1;
}

// A rich kingdom, as the game itself has stored it.
Records SoundProfile(DriverOptions options) {
    const Files::ScratchFolder folder;
    options.data = folder.path;
    // Played in a child so that the game's global state does not stay in this process, from which
    // the later games are forked.
    const pid_t game = fork();
    if (game == 0) {
        Driver driver(options);
        Script::Run(driver, "menu; collect 32; veteran 1284; chest; wait 3; books 2 1; all_offers; quit");
        // Neither the driver's nor the folder's destructor runs in the child. What the parent is
        // to read must be on the disk by the end of the script.
        _exit(0);
    }
    int status = 1;
    waitpid(game, &status, 0);
    Records records;
    records.ReadFrom(folder.path);
    return records;
}

}  // namespace

int PlayWithDamagedProfiles(const DriverOptions& options, int step) {
    const Records sound = SoundProfile(options);
    Damages damages;
    Records form = sound;  // gets the parts that the profile lacks
    const auto collect = [&](const char* name, auto Records::*record) {
        damages.Collect(form.*record, name, [record](Records& records) { return &(records.*record); });
    };
    collect("player", &Records::player);
    collect("stuff", &Records::stuff);
    collect("decks", &Records::decks);

    std::vector<Damage> chosen;
    // Takes the first damage and then every step-th: with 100 damages and a step of 3, numbers 0,
    // 3 and so on to 99, which makes 34. The step must be at least 1, or the index would not move.
    for (size_t i = 0; i < damages.all.size(); i += size_t(step)) chosen.push_back(damages.all[i]);
    std::printf("%zu of %zu damages\n", chosen.size(), damages.all.size());
    // Flushed before the forks, so that no worker inherits the line and prints it again.
    std::fflush(stdout);

    // Processes, not threads: a game is a process.
    const size_t players = std::clamp<size_t>(std::thread::hardware_concurrency() / 2, 1, 4);
    std::vector<pid_t> processes;
    for (size_t player = 0; player < players; ++player) {
        const pid_t process = fork();
        if (process == 0) {
            int faults = 0;
            // Batches are dealt in turn. With four workers, worker 1 takes those starting at 50,
            // 250, 450, and the last batch may be shorter than the rest.
            for (size_t first = player * AT_ONCE; first < chosen.size(); first += players * AT_ONCE)
                faults +=
                    Halve(options, sound, std::span(chosen).subspan(first, std::min(AT_ONCE, chosen.size() - first)));
            // An exit status keeps only eight bits, so 256 faults would read as none. The cap also
            // means that a worker reports no more than 100.
            _exit(std::min(faults, 100));
        }
        processes.push_back(process);
    }
    int faults = 0;
    for (const pid_t process : processes) {
        int status = 0;
        waitpid(process, &status, 0);
        // A worker that was itself ended by a signal counts as one fault.
        faults += WIFEXITED(status) ? WEXITSTATUS(status) : 1;
    }
    std::printf("%d faults\n", faults);
    return faults;
}

// The real game without a window, played by a script.
#include <algorithm>
#include <cstdio>

#include "Checkout.h"
#include "Damage.h"
#include "Script.h"
#include "Visitor.h"
#include "engine/core/CommandLine.h"
#include "foundation/LocalizeService.h"

namespace fs = std::filesystem;

// Each script has a game of its own.
static bool Play(const DriverOptions& options, const std::function<void(Driver&)>& play) try {
    // If the constructor or a step throws, the game is already destroyed when the handler below
    // prints the message.
    Driver game(options);
    play(game);
    return true;
} catch (const std::exception& failure) {
    std::fprintf(stderr, "%s\n", failure.what());
    return false;
}

// The errands come out on one line, as in "Fight 3, Train 2", and the last key of the map gets the
// line break. The result is the exit code: 0 only for a visit without errors and without getting
// stuck.
static int Tell(const Visit& visit) {
    for (const auto& [errand, times] : visit.errands)
        std::printf("%s %d%s", errand.c_str(), times, errand == visit.errands.rbegin()->first ? "\n" : ", ");
    std::printf("%s\n", visit.Line().c_str());
    return visit.IsClean() ? 0 : 1;
}

static std::vector<std::string> PictureScripts() {
    std::vector<std::string> files;
    for (const auto& entry : fs::directory_iterator(fs::path(SOURCES) / "tests/play/pictures"))
        files.push_back(entry.path());
    // A directory is listed in no fixed order; sorting makes every run take the scripts in the
    // same one.
    std::ranges::sort(files);
    return files;
}

// One way of playing is chosen per run, and the order of the checks decides: robot, damage,
// monkey, --do, then files. The exit code is 0 when all went well, 1 after a failure and 2 when
// there was nothing to play.
int main(int argc, char** argv) {
    DriverOptions options;
    std::vector<std::string> files;
    std::string steps, data, pictures;
    int monkey = 0, days = 30, damage = 0;
    bool isRobot = false;
    // Returns false for a language that LocalizeConfig does not have, so that the option can be
    // refused.
    const auto takeLanguage = [&](const std::string& code) {
        options.language = code;
        return LocalizeConfig().IsAvailable(code);
    };
    CommandLine line("./tool play", "Plays the real game without a window.\n\n" + Script::Help());
    line.Option("scripts", files, "files of steps");
    line.Option("--do", steps, "steps: \"start Menu; wait 5; picture menu\"");
    line.Flag("--robot", isRobot, "a new player takes the lessons, then comes back daily");
    line.Option("--days", days, "of the robot: 30");
    line.Option("--monkey", monkey, "so many random taps, drags, back keys, jumps of the calendar and restarts");
    line.Option("--damage", damage, "with profiles that hold nonsense: 1 tries all of it, 5 each fifth");
    line.Option("--data", data, "the data folder; an empty one otherwise");
    line.Option("--pictures", pictures, "where pictures go; without a script: those of every screen");
    line.Option("--size", options.size, "of the screen: 1920x1080");
    line.Option("--notch", options.notch, "keeps the sides free, as on some phones: 80x1 the left one");
    line.Option("--language", takeLanguage, "en kr de fr ru fa");
    line.Option("--seed", options.seed, "of all chance");
    line.Flag("--log", options.showsLog, "tells what the game logs");
    line.Flag("--go-on", options.mayLogErrors, "an error that the game logs fails no step");
    // A value here means that the run ends before any game is made.
    if (const auto exitCode = line.Parse(argc, argv)) return *exitCode;

    options.data = data;
    // Set only when given, so that the default of DriverOptions stays in place otherwise.
    if (!pictures.empty()) options.pictures = pictures;
    // At least one day is played, so --days 0 counts as 1.
    if (isRobot) return Tell(PlayAsRobot(options, std::max(days, 1)));
    // The comparison turns the result into an exit code: anything above 0 becomes 1.
    if (damage > 0) return PlayWithDamagedProfiles(options, damage) > 0;
    if (monkey > 0) return Tell(PlayAsMonkey(options, monkey));
    if (!steps.empty()) return Play(options, [&](Driver& game) { Script::Run(game, steps, "--do"); }) ? 0 : 1;
    // Scripts that are named win over the picture scripts, which step in only when --pictures
    // stands alone.
    if (files.empty() && !pictures.empty()) files = PictureScripts();
    if (files.empty()) return std::fprintf(stderr, "%s", line.Help().c_str()), 2;
    int failed = 0;
    // A failed script does not stop the ones after it. Three failures still give exit code 1,
    // because only failed > 0 is returned.
    for (const std::string& file : files) failed += !Play(options, [&](Driver& game) { Script::RunFile(game, file); });
    return failed > 0;
}

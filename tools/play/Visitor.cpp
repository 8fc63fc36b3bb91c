/*
 * Carries a game through a long visit and counts its faults in a Visit that the caller owns and
 * must keep alive. Recent actions are noted so that a fault can be printed with what led up to it.
 * Each time the game is left, its new errors are counted and the stored profile is checked;
 * StartAgain then starts it anew.
 */
#include "Visitor.h"

#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>

#include "Checkout.h"
#include "engine/core/Heap.h"
#include "engine/scene/Scenes.h"
#include "foundation/PlayerSceneData.h"
#include "foundation/StoredSettings.h"

static bool PassesProfileTool(const std::string& folder) {
    posix_spawn_file_actions_t quiet;
    posix_spawn_file_actions_init(&quiet);
    posix_spawn_file_actions_addopen(&quiet, STDOUT_FILENO, "/dev/null", O_WRONLY, 0);
    const char* words[] = {PROFILE_TOOL, folder.c_str(), nullptr};
    pid_t child = 0;
    // Starts as a failure, so a tool that cannot be launched does not pass. After waitpid, 0 means
    // that it ended normally with exit code 0.
    int status = 1;
    if (posix_spawn(&child, PROFILE_TOOL, &quiet, nullptr, const_cast<char**>(words), environ) == 0)
        waitpid(child, &status, 0);
    posix_spawn_file_actions_destroy(&quiet);
    return status == 0;
}

static DriverOptions ForALongVisit(DriverOptions options) {
    // Errors must not fail a step here, as CountErrors collects them and the visit goes on.
    options.mayLogErrors = true;
    options.composesEvery = 45;
    return options;
}

std::string Visit::Line() const {
    return "days " + std::to_string(days) + " battles " + std::to_string(battles) + " errors " +
           std::to_string(errors) + " stuck " + std::to_string(stuck);
}

Visitor::Visitor(const DriverOptions& options, Visit& visit)
    : game(ForALongVisit(options)), chance(options.seed), visit(visit) {
    Heap::KeepEverything();
    sceneListener_ = Scenes::Loaded.Add([this](const std::string& scene) {
        // The bare name would mean the constructor's parameter, which this lambda does not
        // capture, hence this->visit. The comparison adds 1 for a battle scene and 0 for others.
        this->visit.battles += scene == SCENE_NAME::GAMEPLAY || scene == SCENE_NAME::TUT_GAMEPLAY;
        PLAYER_SCENE_DATA::setup.seed = uint64_t(chance.Int(1, 1 << 30));  // the next battle is another one
    });
}

Visitor::~Visitor() {
    // The listener holds this, so it is removed before the members go.
    Scenes::Loaded.Remove(sceneListener_);
}

void Visitor::Note(const std::string& action) {
    lastActions_.push_back(Scenes::Current() + ": " + action);
    if (lastActions_.size() > 8) lastActions_.pop_front();
}

void Visitor::Tell(const std::string& fault) {
    // The same fault is printed only once, though the counts in visit rise each time.
    if (!told_.insert(fault).second) return;
    std::printf("%s\n", fault.c_str());
    for (const std::string& action : lastActions_) std::printf("    after %s\n", action.c_str());
    std::fflush(stdout);
}

void Visitor::CountErrors() {
    // errorsCounted_ goes on across restarts, so it relies on game.Errors() only ever growing.
    const std::vector<std::string> errors = game.Errors();
    while (errorsCounted_ < errors.size()) Error(errors[errorsCounted_++]);
}

void Visitor::Error(const std::string& what) {
    ++visit.errors;
    Tell("error: " + what);
}

void Visitor::Stuck(const std::string& where) {
    const std::string name = "stuck-" + std::to_string(game.options.seed) + "-" + std::to_string(++visit.stuck);
    Tell("stuck: " + where + ", see " + game.Picture(name).string());
    StartAgain(false);
}

void Visitor::Leave(bool isKilled) {
    Note(isKilled ? "kill" : "quit");
    isKilled ? game.Kill() : game.Quit();
    // Counted after the game has closed, so that errors logged while it quits are included.
    CountErrors();
    if (!PassesProfileTool(Files::DataFolder())) Error("the stored profile does not pass ./tool profile");
}

void Visitor::StartAgain(bool isKilled) {
    Leave(isKilled);
    game.Start();
}

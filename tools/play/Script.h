// Scripts for the driver: a step on each line, or several with ";" between them; "#" begins a remark; words with blanks
// stand in double quotes. A step is added in any file of steps/:
//
//     PLAY_STEP(coins, "N: puts so many coins into the purse") { PlayerData::Instance->AddCoin(words.Int(0)); }
#pragma once

#include <string>
#include <vector>

#include "Driver.h"

namespace online {
class LocalServer;
}

// What follows the name of a step. A word that is missing or cannot be read fails the step.
struct Words {
    std::vector<std::string> all;

    size_t Count() const { return all.size(); }
    const std::string& operator[](size_t index) const;
    int Int(size_t index) const;
    float Seconds(size_t index) const;  // "2.5", "10m", "3h", "-1d"
};

namespace Script {
// A step that fails leaves the picture "failed" and throws a Driver::Failure that names its line.
void Run(Driver& game, const std::string& script, const std::string& name = "script");
void RunFile(Driver& game, const std::filesystem::path& file);
std::string Help();
online::LocalServer& OwnServer();  // fails the step when the game plays on another one
bool AddStep(const char* name, const char* help, void (*step)(Driver&, const Words&));
}  // namespace Script

#define PLAY_STEP(name, help)                                                                    \
    static void Step_##name(Driver& game, const Words& words);                                   \
    [[maybe_unused]] static const bool added_##name = Script::AddStep(#name, help, Step_##name); \
    static void Step_##name(Driver& game, const Words& words)

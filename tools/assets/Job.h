// The asset compiler turns the text sources in assets/ into what the game loads. Each kind of source has a planner that
// lists its jobs; a job runs again only when one of its inputs has changed.
#pragma once

#include <filesystem>
#include <functional>
#include <stdexcept>
#include <string>
#include <vector>

namespace fs = std::filesystem;

struct Job {
    std::string name;               // for progress and errors: "unit swordman"
    std::vector<fs::path> inputs;   // files whose content decides whether the job must run
    std::string recipe;             // whatever else decides: options, and a number that grows with its code
    std::vector<fs::path> outputs;  // below the content folder
    std::function<void(const fs::path& content)> run;  // writes the outputs below the folder that it is given
    int weight = 1;                                    // heavy ones start first
};

// A broken source: shown as "file:line: what is wrong".
struct SourceError : std::runtime_error {
    SourceError(const fs::path& file, int line, const std::string& what)
        : std::runtime_error(file.string() + (line > 0 ? ":" + std::to_string(line) : "") + ": " + what) {}
};

using Planner = std::vector<Job> (*)(const fs::path& assets);
bool RegisterPlanner(Planner planner);
// In the .cpp of a kind of source:  REGISTER_PLANNER(PlanSounds)
#define REGISTER_PLANNER(function) [[maybe_unused]] static const bool registered##function = RegisterPlanner(function)

std::string ReadFile(const fs::path& file);
void WriteFile(const fs::path& file, std::string_view bytes);                       // makes its folder
std::vector<fs::path> FilesIn(const fs::path& folder, std::string_view extension);  // sorted, sub-folders included

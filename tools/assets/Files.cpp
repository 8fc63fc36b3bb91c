// Sources that the game reads as they are: texts.
#include "Job.h"

// Plans a copy job for each .txt file in texts. Its path relative to assets is also its place in
// the content, so texts/a.txt stays texts/a.txt.
static std::vector<Job> PlanPlainFiles(const fs::path& assets) {
    std::vector<Job> jobs;
    for (const fs::path& file : FilesIn(assets / "texts", ".txt")) {
        const fs::path output = fs::relative(file, assets);
        jobs.push_back({output.string(), {file}, "copy", {output},
                        [file, output](const fs::path& content) { WriteFile(content / output, ReadFile(file)); }});
    }
    return jobs;
}
REGISTER_PLANNER(PlanPlainFiles);

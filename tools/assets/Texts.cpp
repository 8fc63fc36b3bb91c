// Texts, which the game reads as they are. The first block of a file is also one of its own: what is shown while the
// rest still loads.
#include "Job.h"

static std::vector<Job> PlanTexts(const fs::path& assets) {
    std::vector<Job> jobs;
    for (const fs::path& file : FilesIn(assets / "texts", ".txt")) {
        const std::string language = file.stem().string().substr(std::string("lang_").size());
        const fs::path all = "localize/lang_" + language + ".txt", first = "localize/lang_preload_" + language + ".txt";
        jobs.push_back({"texts " + language, {file}, "texts 1", {all, first}, [=](const fs::path& content) {
                            const std::string texts = ReadFile(file);
                            WriteFile(content / all, texts);
                            WriteFile(content / first, texts.substr(0, texts.find("\n\n")));
                        }});
    }
    return jobs;
}
REGISTER_PLANNER(PlanTexts);

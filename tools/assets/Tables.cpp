// All design tables go into one file, which also is the form of a downloaded bundle.
#include <algorithm>

#include "Job.h"
#include "design/Bundle.h"

namespace {

std::vector<Job> PlanTables(const fs::path& assets) {
    Job job;
    job.name = "tables";
    job.inputs = FilesIn(assets / "tables", ".tsv");
    job.recipe = "tables 1";
    // The cache key covers what is in the inputs but not their names. As the names go into the
    // bundle, they must be in the recipe, or a renamed table would keep its old result.
    for (const fs::path& file : job.inputs) job.recipe += " " + file.stem().string();
    job.outputs = {"tables.txt"};
    job.run = [files = job.inputs](const fs::path& content) {
        std::string bundle;
        for (const fs::path& file : files) {
            const std::string text = ReadFile(file);
            if (text.empty() || text.back() != '\n') throw SourceError(file, 0, "the last line has no end");
            // The first line is not counted as a row: four line ends make three rows. This relies
            // on the check above, since an unended last line would be missed.
            const auto rows = std::count(text.begin(), text.end(), '\n') - 1;
            bundle += "table " + file.stem().string() + " " + std::to_string(rows) + "\n" + text;
        }
        bundle += "end\n";
        if (const auto fault = files.empty() ? std::nullopt : design::FaultIn(bundle))
            throw std::runtime_error("tables: " + *fault);
        WriteFile(content / "tables.txt", bundle);
    };
    return {job};
}
REGISTER_PLANNER(PlanTables);

}  // namespace

// Builds every scene and template once, without waking it: each field, name, reference and operation in them must fit.
#include <gtest/gtest.h>

#include "engine/core/Content.h"
#include "engine/core/Log.h"
#include "engine/core/WorldState.h"
#include "engine/scene/Build.h"

namespace fs = std::filesystem;

// Loads each plan, builds its objects and buries them again, while a log sink gathers every line
// that is not mere information. Nothing may have been gathered in the end.
TEST(Project, AllScenesAndTemplatesFit) {
    std::string errors;
    const Log::SinkGuard guard([&](LogLevel level, std::string_view line) {
        if (level != LogLevel::Info) errors += std::string(line) + "\n";
    });
    for (const char* folder : {"templates", "scenes"}) {
        if (!fs::exists(Content::Folder() / folder)) continue;
        for (const auto& entry : fs::directory_iterator(Content::Folder() / folder)) {
            if (entry.path().extension() != ".plan") continue;
            const std::optional<Plan> plan = LoadPlan(std::string(folder) + "/" + entry.path().filename().string());
            ASSERT_TRUE(plan) << entry.path();
            for (Object* top : Build(*plan, Roots::Listed)) State().Bury(*top);
            // Finishes the burials before the next plan is built.
            State().EndDying();
        }
    }
    // Compared as text, so one run shows the complaints of all plans together.
    EXPECT_EQ(errors, "");
}

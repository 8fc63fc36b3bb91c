// The fonts come from their Debian packages and go into the content as they are.
#include <fontconfig/fontconfig.h>

#include "Job.h"

namespace {

// Finds each font of the table through Fontconfig while planning, and plans a job that copies its
// file to a fixed name. A missing font stops the planning with an error.
struct Face {
    const char* pattern;
    const char* file;
};
constexpr Face FACES[] = {
    {"Open Sans:weight=205", "fonts/latin.ttf"},  // ExtraBold
    {"BM JUA", "fonts/korean.ttf"},
    {"Noto Sans Arabic:bold", "fonts/persian.ttf"},
};

// Both strings belong to the found pattern, so the path is copied out before the pattern is
// destroyed.
fs::path Installed(const Face& face) {
    FcPattern* wanted = FcNameParse(reinterpret_cast<const FcChar8*>(face.pattern));
    FcConfigSubstitute(nullptr, wanted, FcMatchPattern);
    FcDefaultSubstitute(wanted);
    FcResult result;
    FcPattern* found = FcFontMatch(nullptr, wanted, &result);
    FcChar8 *file = nullptr, *family = nullptr;
    if (found) {
        FcPatternGetString(found, FC_FILE, 0, &file);
        FcPatternGetString(found, FC_FAMILY, 0, &family);
    }
    // Fontconfig always finds something: another family means that the right one is not installed.
    const std::string name = std::string(face.pattern).substr(0, std::string(face.pattern).find(':'));
    const bool isRight = file && family && std::string(reinterpret_cast<char*>(family)).starts_with(name);
    const fs::path path = isRight ? reinterpret_cast<char*>(file) : "";
    if (found) FcPatternDestroy(found);
    FcPatternDestroy(wanted);
    if (path.empty()) throw std::runtime_error("the font " + name + " is not installed; see tools/packages");
    return path;
}

std::vector<Job> PlanFonts(const fs::path&) {
    std::vector<Job> jobs;
    for (const Face& face : FACES) {
        const fs::path source = Installed(face);
        jobs.push_back({std::string("font ") + face.file, {source}, "1", {face.file}, [=](const fs::path& content) {
                            WriteFile(content / face.file, ReadFile(source));
                        }});
    }
    // Releases Fontconfig's data after the last search. The jobs hold their own copies of the
    // paths and don't need it.
    FcFini();
    return jobs;
}

}  // namespace

REGISTER_PLANNER(PlanFonts);

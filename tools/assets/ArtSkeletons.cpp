// Skeletons: rigs, key frames and the sprites that hang on the bones, in every look.
#include "ArtRigs.h"

namespace {

// These grow when the results of the code change.
constexpr int SKELETON_VERSION = 5, DRAWING_VERSION = 4;

// The ring on the ground that tells whose unit it is.
std::string RingOf(double halfWidth) {
    const auto ellipse = [](double radius, const char* style) {
        return "<ellipse rx=\"" + std::to_string(radius) + "\" ry=\"" + std::to_string(radius * 0.26) + "\" " + style + "/>";
    };
    return "<g id=\"team_ring\">" + ellipse(halfWidth, "class=\"team\" fill-opacity=\".84\"") + ellipse(halfWidth - 3.5, "class=\"ink\" fill-opacity=\".41\"") + "</g>";
}

struct Kind {
    const char* folder;
    double unit, pixelsPerUnit;
    std::vector<std::string> looks;
};

std::vector<std::string> Combined(const std::vector<std::string>& first, const std::vector<std::string>& second) {
    std::vector<std::string> all;
    for (const std::string& a : first)
        for (const std::string& b : second) all.push_back(b.empty() ? a : a + "+" + b);
    return all;
}

std::vector<Job> PlanSkeletons(const fs::path& assets) {
    if (!fs::exists(assets / "art")) return {};
    if (!fs::exists(assets / "art")) return {};
    const ArtLibrary& library = Library(assets);
    const std::vector<std::string> teams{"blue", "red"};
    const Kind kinds[] = {{"units", UNIT, 1.1, Combined(teams, {"", "golden", "ultimate"})},
                          {"effects", UNIT, 1.1, teams},
                          {"props", BUILDING, 1.2, Combined(teams, {"", "ice", "marsh", "volcano", "sky"})},
                          {"ui/skeletons", 1, 1, teams}};
    std::vector<Job> jobs;
    for (const Kind& kind : kinds)
        for (const fs::path& path : FilesIn(library.art / kind.folder, ".svg")) {
            const SvgFile file = ReadSvg(path);
            if (!file.attributes.count("data-rig") && std::string(kind.folder) != "units") continue;
            library.Check(file);
            const std::string name = path.stem().string(), rigName = file.Attribute("data-rig", "humanoid");
            std::vector<fs::path> sources{path};
            const Json rig = ReadRig(library.art, rigName, sources);
            ReadAnimations(library.art, name, rig, sources);
            const fs::path skeleton = fs::path("art") / name / "skeleton";
            const double unit = kind.unit, ring = rig.value("shadow", 40.0);
            jobs.push_back({"skeleton " + name, sources, "skeleton " + std::to_string(SKELETON_VERSION), {skeleton},
                            [art = library.art, name, rigName, unit, path, skeleton](const fs::path& content) {
                                std::vector<fs::path> files;
                                const Json rig = ReadRig(art, rigName, files);
                                WriteFile(content / skeleton, CompileSkeleton(rig, ReadAnimations(art, name, rig, files), unit, path));
                            }});
            std::string body = std::to_string(ring);
            for (const SvgPiece& piece : file.pieces) body += piece.text;
            for (const std::string& look : kind.looks) {
                const fs::path atlas = fs::path("art") / name / (look + ".atlas");
                jobs.push_back({"drawing " + name + " " + look, {}, library.Recipe(look, body) + " " + std::to_string(DRAWING_VERSION), {atlas},
                                [&library, file, look, kind, atlas, ring](const fs::path& content) {
                                    AtlasWriter writer;
                                    const auto add = [&](const std::string& id, const std::string& text) {
                                        writer.Add(PaintSprite(library, file.path, look, id, text, kind.unit, kind.pixelsPerUnit));
                                    };
                                    if (ring > 0) add("team_ring", RingOf(ring));
                                    for (const SvgPiece& piece : file.pieces)
                                        if (!piece.id.empty()) add(piece.id, piece.text);
                                    writer.Write(content / atlas);
                                }, 3});
            }
        }
    return jobs;
}
REGISTER_PLANNER(PlanSkeletons);

}  // namespace

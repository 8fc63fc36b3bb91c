// Skeletons: rigs, key frames and the sprites that hang on the bones, in every look.
#include <sstream>

#include "ArtRigs.h"
#include "engine/draw/AtlasFile.h"

namespace {

// These grow when the results of the code change.
constexpr int SKELETON_VERSION = 5, DRAWING_VERSION = 4;

// The ring on the ground that tells whose unit it is: a bright rim round a dark, half transparent inside.
std::string RingOf(double halfWidth) {
    // Each ellipse takes two half arcs, as one arc can't end where it starts. A halfWidth of 40
    // gives a rim between radii of 40 and 36.5 across, and 10.4 and 9.49 down. It has to be more
    // than 3.5 to leave an inside.
    const auto ellipse = [](double radius) {
        const std::string x = std::to_string(radius), y = std::to_string(radius * 0.26);
        return "M-" + x + ",0 a" + x + "," + y + " 0 1 0 " + std::to_string(2 * radius) + ",0 a" + x + "," + y +
               " 0 1 0 -" + std::to_string(2 * radius) + ",0z ";
    };
    const double inside = halfWidth - 3.5;
    // The evenodd rule cuts the inner ellipse out of the rim, so the half transparent inside has
    // no rim colour beneath it.
    return "<g id=\"team_ring\"><path class=\"team\" fill-opacity=\".95\" fill-rule=\"evenodd\" d=\"" +
           ellipse(halfWidth) + ellipse(inside) + "\"/><path class=\"team2\" fill-opacity=\".7\" d=\"" +
           ellipse(inside) + "\"/></g>";
}

// What the drawings of a folder share. The same unit goes into the skeleton and the sprites, which
// keeps bones and pictures at one scale.
struct Kind {
    const char* folder;
    double unit, pixelsPerUnit;
    const char* looks;  // where the drawing's data-looks says nothing
};
constexpr Kind KINDS[] = {
    {"units", UNIT, 1.1, "skin"}, {"effects", UNIT, 1.1, ""}, {"props", BUILDING, 1.2, ""}, {"ui/skeletons", 1, 1, ""}};

// "arena level": both teams in every arena and at every level. "one": one for all.
std::vector<std::string> LooksOf(const SvgFile& file, const Kind& kind) {
    // Each list begins with an empty choice, so the look without the addition is kept as well.
    static const std::map<std::string, std::vector<std::string>> CHOICES{
        {"skin", {"", "+golden", "+ultimate"}},
        {"arena", {"", "+ice", "+marsh", "+volcano", "+sky"}},
        {"level", {"", "+lv2", "+lv3"}}};
    const std::string wanted = file.Attribute("data-looks", kind.looks);
    if (wanted == "one") return {"blue"};
    std::vector<std::string> looks{"blue", "red"};
    std::istringstream words(wanted);
    for (std::string word; words >> word;) {
        const auto choices = CHOICES.find(word);
        if (choices == CHOICES.end()) throw SourceError(file.path, 1, "data-looks: \"" + word + "\" is no choice");
        // Each word multiplies the list: "arena level" makes 2 looks into 10 and then 30, from
        // blue, blue+lv2, blue+lv3 and blue+ice up to red+sky+lv3. With no words, blue and red
        // remain.
        std::vector<std::string> more;
        for (const std::string& look : looks)
            for (const std::string& choice : choices->second) more.push_back(look + choice);
        looks = more;
    }
    return looks;
}

// Fills the atlas of one look. A ring of 0 adds no team_ring, and pieces without an id don't
// become sprites.
AtlasWriter Draw(const ArtLibrary& library, const SvgFile& file, const Kind& kind, double ring,
                 const std::string& look) {
    AtlasWriter writer;
    const auto add = [&](const std::string& id, const std::string& text) {
        writer.Add(PaintSprite(library, file.path, look, id, text, kind.unit, kind.pixelsPerUnit));
    };
    if (ring > 0) add("team_ring", RingOf(ring));
    for (const SvgPiece& piece : file.pieces)
        if (!piece.id.empty()) add(piece.id, piece.text);
    return writer;
}

// Plans two jobs for each drawing, one for the skeleton and one for the sprites of all its looks,
// so that a change of the key frames doesn't by itself alter the recipe of the sprites.
std::vector<Job> PlanSkeletons(const fs::path& assets) {
    if (!fs::exists(assets / "art")) return {};
    const ArtLibrary& library = Library(assets);
    std::vector<Job> jobs;
    for (const Kind& kind : KINDS)
        for (const fs::path& path : FilesIn(library.art / kind.folder, ".svg")) {
            const SvgFile file = ReadSvg(path);
            // Units may leave out data-rig and then get the humanoid rig. In the other folders a
            // drawing without it is passed over, as happens to a field_ file in props that names
            // no rig.
            if (!file.attributes.count("data-rig") && std::string(kind.folder) != "units") continue;
            library.Check(file);
            const std::string name = path.stem().string(), rigName = file.Attribute("data-rig", "humanoid");
            std::vector<fs::path> sources{path};
            const Json rig = ReadRig(library.art, rigName, sources);
            // Called for the files that it adds to the sources; the result is dropped, and the job
            // reads rig and animations again when it runs.
            ReadAnimations(library.art, name, rig, sources);
            const fs::path skeleton = fs::path("art") / name / "skeleton";
            const double unit = kind.unit, ring = rig.value("shadow", 40.0);
            jobs.push_back({"skeleton " + name,
                            sources,
                            "skeleton " + std::to_string(SKELETON_VERSION),
                            {skeleton},
                            [art = library.art, name, rigName, unit, path, skeleton](const fs::path& content) {
                                std::vector<fs::path> files;
                                const Json rig = ReadRig(art, rigName, files);
                                WriteFile(content / skeleton,
                                          CompileSkeleton(rig, ReadAnimations(art, name, rig, files), unit, path));
                            }});
            // The ring isn't in the drawing's file, so its text joins the recipe here. A new
            // shadow width in the rig thereby changes the recipe too.
            std::string body = RingOf(ring);
            for (const SvgPiece& piece : file.pieces) body += piece.text;
            const std::vector<std::string> looks = LooksOf(file, kind);
            const fs::path folder = fs::path("art") / name;
            std::string recipe = std::to_string(DRAWING_VERSION);
            std::vector<fs::path> outputs{folder / AtlasHeader::PIXELS};
            for (const std::string& look : looks) {
                recipe += "\n" + library.Recipe(look, body);
                outputs.push_back(folder / (look + ".atlas"));
            }
            jobs.push_back(
                {"drawing " + name,
                 {},
                 recipe,
                 outputs,
                 [&library, file, looks, kind, folder, ring](const fs::path& content) {
                     // One store takes the pixels of every look, so it must be written after the
                     // last atlas has added to it.
                     PixelStore pixels;
                     for (const std::string& look : looks)
                         Draw(library, file, kind, ring, look).Write(content / folder / (look + ".atlas"), &pixels);
                     WriteFile(content / folder / AtlasHeader::PIXELS, pixels.Bytes());
                 },
                 int(3 * looks.size())});
        }
    return jobs;
}
REGISTER_PLANNER(PlanSkeletons);

}  // namespace

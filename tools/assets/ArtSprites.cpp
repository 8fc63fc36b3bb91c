// Single sprites: the interface, and what particles and scenery are made of. A sprite is a <g id="NAME" data-box="x y w
// h"> around its middle; data-slice makes it a frame that stretches in nine slices; data-also asks for more versions of
// it.
#include <algorithm>
#include <cmath>

#include "Art.h"

namespace {

// Turns the drawings of the interface and the single sprites into atlases, and writes the index
// that tells which atlas holds a sprite. SpritesOf reads a file into a list of pictures with all
// their versions, PlanDrawnSprites groups these into atlases with a job each, and Paint makes the
// pictures when a job runs. PlanSprites passes one SpriteIndex through all planners of sprites and
// takes its text last, when every name is in it.
constexpr int VERSION = 1;  // grows when this file's results change

// What data-also can name. The filters are in parts/ui.svg.
struct Version {
    // The name becomes the ending of the sprite's name. An empty filter or look leaves that of the
    // sprite as it is.
    const char *name, *filter;
    const char* look = "";
    double reach = 0;  // how far beyond the box it shines
    double pixelsPerUnit = 1;
};
// The version available is the same picture under a second name, and disable and dark differ in
// nothing but their names.
constexpr Version VERSIONS[] = {{"available", ""},           {"disable", "ui_locked"}, {"dark", "ui_locked"},
                                {"glow", "ui_halo", "", 30}, {"red", "", "red"},       {"large", "", "", 0, 2}};

// One picture to paint. Once SpritesOf has checked it, box holds four numbers and slices either
// none or four, which Paint relies on.
struct SpriteSource {
    std::string name, body;
    std::vector<double> box, slices;
    std::string look;
    double reach = 0;
    double pixelsPerUnit = 1;  // less for what has no sharp lines, more for what is shown enlarged
};

std::vector<SpriteSource> SpritesOf(const SvgFile& file) {
    const std::string look = file.Attribute("data-skin", "blue");  // an arena's picture brings its own
    std::vector<SpriteSource> sprites;
    for (const SvgPiece& piece : file.pieces) {
        const auto box = piece.attributes.find("data-box");
        // Pieces without an id or a box aren't sprites of their own, but other sprites can still
        // draw on them.
        if (piece.id.empty() || box == piece.attributes.end()) continue;
        const auto attribute = [&](const char* name) {
            const auto found = piece.attributes.find(name);
            return found == piece.attributes.end() ? std::string() : found->second;
        };
        std::string used;  // a sprite may show another one of its file
        // The closing quote in the search keeps "#coin" from matching "#coin_big". Only the
        // piece's own text is searched, so references inside the pieces found here aren't
        // followed. They go into defs to be at hand without being drawn themselves.
        for (const SvgPiece& other : file.pieces)
            if (piece.text.find("href=\"#" + other.id + "\"") != std::string::npos) used += other.text;
        if (!used.empty()) used = "<defs>" + used + "</defs>";
        SpriteSource sprite{piece.id, used + piece.text, Numbers(box->second), Numbers(attribute("data-slice")), look};
        // Only the presence of data-soft counts, not its value.
        if (piece.attributes.contains("data-soft")) sprite.pixelsPerUnit = 0.5;
        if (sprite.box.size() != 4)
            throw SourceError(file.path, piece.line, piece.id + ": data-box needs x, y, width and height");
        if (!sprite.slices.empty() && sprite.slices.size() != 4)
            throw SourceError(file.path, piece.line, piece.id + ": data-slice needs left, top, right and bottom");
        sprites.push_back(sprite);
        std::istringstream also(attribute("data-also"));
        for (std::string word; also >> word;) {
            const auto version = std::find_if(std::begin(VERSIONS), std::end(VERSIONS),
                                              [&](const Version& v) { return word == v.name; });
            if (version == std::end(VERSIONS))
                throw SourceError(file.path, piece.line, piece.id + ": there is no version \"" + word + "\"");
            // Each version starts from the plain sprite, not from the version before: "glow red"
            // gives one that glows and one that is red. The factor for pixels is multiplied, so a
            // soft sprite's large version has 0.5 * 2 = 1 pixel a unit.
            SpriteSource other = sprite;
            other.name += "_" + word;
            other.reach = version->reach;
            other.pixelsPerUnit *= version->pixelsPerUnit;
            if (*version->look) other.look = version->look;
            if (*version->filter)
                other.body = "<g filter=\"url(#" + std::string(version->filter) + ")\">" + sprite.body + "</g>";
            sprites.push_back(other);
        }
    }
    return sprites;
}

// Exactly the box, so that all versions of a sprite take the same place.
AtlasWriter::Entry Paint(const ArtLibrary& library, const SvgFile& file, const std::string& shared,
                         const SpriteSource& sprite) {
    constexpr double BLEED = 40;  // filters take the picture's edge for the end of a shape
    // A box of "-50 -20 100 40" with a reach of 30 gives left = -80, top = -50 and a size of 160
    // by 100. The view is 40 wider on every side, and the cut takes that off again.
    const double left = sprite.box[0] - sprite.reach, top = sprite.box[1] - sprite.reach;
    const int width = int(std::ceil(sprite.box[2] + 2 * sprite.reach)),
              height = int(std::ceil(sprite.box[3] + 2 * sprite.reach));
    const Box view{left - BLEED, top - BLEED, width + 2 * BLEED, height + 2 * BLEED};
    const std::string text = library.Document(sprite.look, shared + sprite.body, view);
    AtlasWriter::Entry entry;
    entry.name = sprite.name;
    const auto pixels = [&](double units) { return int(units * sprite.pixelsPerUnit); };
    entry.picture = SvgPainter(text, file.path)
                        .Paint(view, sprite.pixelsPerUnit)
                        .Cut(pixels(BLEED), pixels(BLEED), pixels(width), pixels(height));
    entry.unitsPerPixel = 1 / sprite.pixelsPerUnit;
    // The pivot is the drawing's origin, measured from the left and the bottom edge: 80 and -50 +
    // 100 = 50 in the example above.
    entry.pivotX = -left;
    entry.pivotY = top + height;
    // The source has left, top, right, bottom, while the atlas entry takes left, bottom, right,
    // top: "10 20 30 40" becomes 10, 40, 30, 20.
    if (!sprite.slices.empty()) entry.slices = {sprite.slices[0], sprite.slices[3], sprite.slices[2], sprite.slices[1]};
    entry.hasFullEdges = !sprite.slices.empty() || sprite.pixelsPerUnit < 1;
    return entry;
}

// Both folders write to art/ui, so the names of their files must differ from each other.
void PlanDrawnSprites(const ArtLibrary& library, std::vector<Job>& jobs, SpriteIndex& index) {
    for (const char* folder : {"ui", "sprites"})
        for (const fs::path& path : FilesIn(library.art / folder, ".svg")) {
            const SvgFile file = ReadSvg(path);
            const std::vector<SpriteSource> sprites = SpritesOf(file);
            if (sprites.empty()) continue;
            library.Check(file);
            // Pieces without an id, such as gradients, go before every sprite of the file and into
            // every recipe; a change of one therefore repaints all its atlases.
            std::string shared;
            for (const SvgPiece& piece : file.pieces)
                if (piece.id.empty()) shared += piece.text;
            // Backgrounds and other large pictures are loaded one by one.
            std::map<std::string, std::vector<SpriteSource>> atlases;
            for (const SpriteSource& sprite : sprites) {
                // The area is in units: 500 by 400 still goes into the file's common atlas, 500 by
                // 401 gets one named after the sprite.
                const bool isLarge = sprite.box[2] * sprite.box[3] > 200'000 || sprite.pixelsPerUnit > 1;
                atlases[isLarge ? sprite.name : path.stem().string()].push_back(sprite);
            }
            for (const auto& [name, group] : atlases) {
                std::string recipe = std::to_string(VERSION);
                for (const SpriteSource& sprite : group)
                    recipe += sprite.name + " " + library.Recipe(sprite.look, shared + sprite.body) + "\n";
                const fs::path atlas = fs::path("art/ui") / (name + ".atlas");
                jobs.push_back({"sprites " + name,
                                {},
                                recipe,
                                {atlas},
                                [&library, file, group = group, shared, atlas](const fs::path& content) {
                                    AtlasWriter writer;
                                    for (const SpriteSource& sprite : group)
                                        writer.Add(Paint(library, file, shared, sprite));
                                    writer.Write(content / atlas);
                                },
                                5});
                // Names are entered while planning, so a duplicate stops the work before anything
                // is painted.
                for (const SpriteSource& sprite : group) index.Add(sprite.name, atlas, path);
            }
        }
}

std::vector<Job> PlanSprites(const fs::path& assets) {
    if (!fs::exists(assets / "art")) return {};
    const ArtLibrary& library = Library(assets);
    std::vector<Job> jobs;
    SpriteIndex index;
    PlanDrawnSprites(library, jobs, index);
    PlanPortraits(library, jobs, index);
    PlanScenery(library, jobs, index);
    // Has to follow the three planners above. The text serves as the job's recipe too, so the
    // index is rewritten when a name or a place changes.
    const std::string text = index.Text();
    jobs.push_back({"index of sprites", {}, text, {"art/sprites.txt"}, [text](const fs::path& content) {
                        WriteFile(content / "art/sprites.txt", text);
                    }});
    return jobs;
}
REGISTER_PLANNER(PlanSprites);

}  // namespace

// Sprite names are unique over all atlases. The error gives the file of the newcomer and the atlas
// that already has the name.
void SpriteIndex::Add(const std::string& name, const fs::path& atlas, const fs::path& source) {
    // Drops the extension: "art/ui/hud.atlas" is kept as "art/ui/hud".
    const std::string file = atlas.parent_path() / atlas.stem();
    const auto [place, isNew] = atlasOf_.emplace(name, file);
    if (!isNew) throw SourceError(source, 0, "the sprite \"" + name + "\" is also in " + place->second);
}

// One line for each sprite, its name and its atlas with a space between.
std::string SpriteIndex::Text() const {
    std::string text;
    for (const auto& [name, atlas] : atlasOf_) text += name + " " + atlas + "\n";
    return text;
}

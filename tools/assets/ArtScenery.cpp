// Battlefields in halves, and the fences of the walls.
#include <algorithm>
#include <cmath>

#include "ArtRigs.h"

namespace {

// Plans the jobs that paint the battlefields and fences, and enters their sprites in the index.
// PlanScenery sorts the pieces of each field into a back and a front layer and has ThingsOf split
// them; the painting waits for the job's function, where PaintField joins the parts with LayOver
// and Half cuts the finished layer in two. The recipes are made of looks and drawing text, so a
// change of SEAM, BLEED or VIEW shows in them only through a higher VERSION.
constexpr int VERSION = 4;   // grows when this file's results change
constexpr double SEAM = 34;  // half of the width in which the right half fades in over the left one
// Painted round VIEW and cut off at the end, so that filters meet the edge of the canvas outside
// what is kept.
constexpr double BLEED = 60;
// All that a 4:3 screen sees, and a little more for when it shakes.
constexpr Box VIEW{-45, -210, 2010, 1500};
// MIDDLE_X is 1005, already counted from the picture's left edge, while MIDDLE_Y is still in the
// field's own coordinates. That is why Half adds VIEW.y to a height but no VIEW.x to a width.
constexpr double MIDDLE_X = 960 - VIEW.x, MIDDLE_Y = 540;  // the origin of the world in a layer's picture

// The fence is part of the walls' names and need not match the field: marshland has walls named
// orc. An arena with a null fence gets no walls.
struct Arena {
    const char *field, *look, *fence;
};
constexpr Arena ARENAS[] = {{"grassland", "normal", "grassland"},
                            {"iceberg", "ice", "iceberg"},
                            {"marshland", "marsh", "orc"},
                            {"volcano", "volcano", "volcano"},
                            {"spacetown", "sky", nullptr}};

// The half of a field's layer, already faded where the other arena may show.
AtlasWriter::Entry Half(const Picture& layer, const std::string& name, bool isRight) {
    // The left half ends at 1005 + 34 and the right one starts at 1005 - 34, so both are 1039
    // pixels wide and share 68 columns.
    const int from = isRight ? int(MIDDLE_X - SEAM) : 0, end = isRight ? layer.width : int(MIDDLE_X + SEAM);
    Picture half = layer.Cut(from, 0, end - from, layer.height);
    if (isRight)
        for (int y = 0; y < half.height; ++y)
            for (int x = 0; x < int(2 * SEAM); ++x) {
                // Taken at the middle of the pixel, so it rises from 0.5 / 68 to 67.5 / 68. Alpha
                // and colours are scaled alike because the colours are already multiplied by
                // alpha: at x = 33 a channel of 200 becomes 99.
                const double inside = (x + 0.5) / (2 * SEAM);
                uint32_t faded = 0;
                for (int c = 0; c < 32; c += 8) faded |= uint32_t((half.At(x, y) >> c & 255) * inside + 0.5) << c;
                half.At(x, y) = faded;
            }
    AtlasWriter::Entry entry;
    int x, y;
    entry.name = name;
    entry.picture = Trimmed(half, x, y);
    entry.unitsPerPixel = 1 / 1.08;
    // Trimming moves the corner by x and y, which the pivot has to make up for. With nothing
    // trimmed, the right half has it 1005 - 971 = 34 pixels from its left edge, about 31.5 units.
    entry.pivotX = (MIDDLE_X - from - x) * entry.unitsPerPixel;
    // Measured from the bottom edge: at full height that edge lies at -210 + 1500 = 1290, which is
    // 750 pixels below the middle, about 694.4 units.
    entry.pivotY = (VIEW.y + y + entry.picture.height - MIDDLE_Y) * entry.unitsPerPixel;
    return entry;
}

// A field in parts that are painted one by one. Every filter takes buffers as large as its picture: the hundreds of
// trees and stones cost ten times as much on a picture of the whole field as each on one of its own size.
std::vector<std::string> ThingsOf(const SvgPiece& layer) {
    // An opacity or a filter on a group works on its children together, so a piece with attributes
    // other than id and class stays whole.
    const bool onlyGroups = std::ranges::all_of(
        layer.attributes, [](const auto& attribute) { return attribute.first == "id" || attribute.first == "class"; });
    if (!onlyGroups) return {layer.text};
    // Repeated for each part, so that the children keep the class of their group. The closing tag
    // added below needs the piece to be a g element.
    const std::string opening = layer.text.substr(0, layer.text.find('>') + 1);
    std::vector<std::string> things;
    bool wasPart = true;
    for (const std::string& child : layer.children) {
        const bool isPart = child.starts_with("<use");  // other shapes stay with the gradients between them
        // Use, path, path, use becomes three parts, still in painting order. Because wasPart
        // starts as true, the first child opens a part and back() has something to return.
        if (isPart || wasPart) things.push_back(opening);
        things.back() += child;
        wasPart = isPart;
    }
    for (std::string& thing : things) thing += "</g>";
    return things;
}

// Expects colours multiplied by alpha in both pictures. It doesn't clip: the caller must make sure
// that the picture fits into the canvas at this place.
void LayOver(Picture& canvas, const Picture& picture, int left, int top) {
    for (int y = 0; y < picture.height; ++y)
        for (int x = 0; x < picture.width; ++x) {
            const uint32_t over = picture.At(x, y), clear = 255 - (over >> 24);
            if (over == 0) continue;
            uint32_t& under = canvas.At(left + x, top + y);
            // A pixel with alpha 128 and a channel of 100 over a channel of 200 gives 100 + (200 *
            // 127 + 127) / 255 = 200. The limit of 255 keeps a sum from spilling into the next
            // channel.
            uint32_t mixed = 0;
            for (int c = 0; c < 32; c += 8)
                mixed |= std::min(255u, (over >> c & 255) + ((under >> c & 255) * clear + 127) / 255) << c;
            under = mixed;
        }
}

// Measures each thing in a tiny document first, then paints just the box that it needs. The order
// of things is the order of painting, so later ones cover earlier ones.
Picture PaintField(const ArtLibrary& library, const fs::path& source, const char* look,
                   const std::vector<std::string>& things) {
    const Box wide{VIEW.x - BLEED, VIEW.y - BLEED, VIEW.width + 2 * BLEED, VIEW.height + 2 * BLEED};
    Picture canvas(int(wide.width), int(wide.height));
    for (const std::string& thing : things) {
        const std::string body = "<g id=\"the-thing\">" + thing + "</g>";
        const std::string probe = library.Document(look, body, {0, 0, 8, 8});
        const Box ink = SvgPainter(probe, source).InkOf("the-thing");
        const double reach = ReachOf(probe);
        // Whole numbers put the small picture's pixels exactly on those of the canvas, and the
        // limits keep it inside, as LayOver needs. Ink from 100.4 with a reach of 12 gives left =
        // 88, which is column 88 + 105 = 193.
        const double left = std::max(wide.x, std::floor(ink.x - reach)),
                     top = std::max(wide.y, std::floor(ink.y - reach));
        const Box view{left, top, std::min(wide.x + wide.width, std::ceil(ink.x + ink.width + reach)) - left,
                       std::min(wide.y + wide.height, std::ceil(ink.y + ink.height + reach)) - top};
        // A thing wholly outside the canvas is left with no size after the limits.
        if (view.width <= 0 || view.height <= 0) continue;
        LayOver(canvas, SvgPainter(library.Document(look, body, view), source).Paint(view, 1), int(left - wide.x),
                int(top - wide.y));
    }
    return canvas.Cut(int(BLEED), int(BLEED), int(VIEW.width), int(VIEW.height));
}

}  // namespace

// The functions of the jobs copy the locals they need but hold the library by reference, so it has
// to outlive the jobs.
void PlanScenery(const ArtLibrary& library, std::vector<Job>& jobs, SpriteIndex& index) {
    for (const Arena& arena : ARENAS) {
        const fs::path path = library.art / "props" / ("field_" + std::string(arena.field) + ".svg");
        const SvgFile file = ReadSvg(path);
        library.Check(file);
        for (const bool isFront : {false, true}) {
            std::string body;
            std::vector<std::string> things;
            for (const SvgPiece& piece : file.pieces) {
                if ((piece.id == "front") != isFront) continue;
                body += piece.text;
                std::ranges::move(ThingsOf(piece), std::back_inserter(things));
            }
            const std::string name = "field_" + std::string(arena.field) + (isFront ? "_front" : "");
            const fs::path left = fs::path("art/fields") / (name + "_left.atlas"),
                           right = fs::path("art/fields") / (name + "_right.atlas");
            // One job writes both halves, so the layer is painted once. It lists no source files:
            // the recipe holds the text that the picture is made from.
            jobs.push_back({name,
                            {},
                            library.Recipe(arena.look, body) + std::to_string(VERSION),
                            {left, right},
                            [&library, arena, path, things, name, left, right](const fs::path& content) {
                                const Picture layer = PaintField(library, path, arena.look, things);
                                for (const bool isRight : {false, true}) {
                                    AtlasWriter writer;
                                    writer.Add(Half(layer, name + (isRight ? "_right" : "_left"), isRight));
                                    writer.Write(content / (isRight ? right : left));
                                }
                            },
                            100});
            index.Add(name + "_left", left, path);
            index.Add(name + "_right", right, path);
        }
    }

    // "wall_iceberg_castle_red_lv02": a fence is named by whom it keeps out, and painted in the colour of whose it is.
    const fs::path source = library.art / "parts" / "places.svg";
    for (const Arena& arena : ARENAS) {
        if (arena.fence == nullptr) continue;
        for (const char* team : {"blue", "red"}) {
            const std::string stem = "wall_" + std::string(arena.fence) + "_castle_" + team;
            const fs::path atlas = fs::path("art/fields") / (stem + ".atlas");
            const std::string body = "<g id=\"fence\"><use href=\"#fence_long\"/></g>";
            const std::string look = std::string(team == std::string_view("red") ? "blue+" : "red+") + arena.look;
            // The three levels share one atlas, so a single recipe covers them with both level
            // words. Level 1 is painted in the plain look.
            jobs.push_back({stem,
                            {},
                            library.Recipe(look + "+lv2+lv3", body) + std::to_string(VERSION),
                            {atlas},
                            [&library, source, stem, body, look, atlas](const fs::path& content) {
                                AtlasWriter writer;
                                for (const int level : {1, 2, 3}) {
                                    AtlasWriter::Entry fence = PaintSprite(
                                        library, source, level == 1 ? look : look + "+lv" + std::to_string(level),
                                        "fence", body, BUILDING, 1.2);
                                    fence.name = stem + "_lv0" + std::to_string(level);
                                    writer.Add(std::move(fence));
                                }
                                writer.Write(content / atlas);
                            },
                            3});
            for (const int level : {1, 2, 3}) index.Add(stem + "_lv0" + std::to_string(level), atlas, source);
        }
    }
}

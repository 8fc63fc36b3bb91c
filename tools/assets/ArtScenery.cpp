// Battlefields in halves, and the fences of the walls.
#include <cmath>

#include "ArtRigs.h"

namespace {

constexpr int VERSION = 3;   // grows when this file's results change
constexpr double SEAM = 34;  // half of the width in which the right half fades in over the left one
constexpr double BLEED = 60;
// All that a 4:3 screen sees, and a little more for when it shakes.
constexpr Box VIEW{-45, -210, 2010, 1500};
constexpr double MIDDLE_X = 960 - VIEW.x, MIDDLE_Y = 540;  // the origin of the world in a layer's picture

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
    const int from = isRight ? int(MIDDLE_X - SEAM) : 0, end = isRight ? layer.width : int(MIDDLE_X + SEAM);
    Picture half = layer.Cut(from, 0, end - from, layer.height);
    if (isRight)
        for (int y = 0; y < half.height; ++y)
            for (int x = 0; x < int(2 * SEAM); ++x) {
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
    entry.pivotX = (MIDDLE_X - from - x) * entry.unitsPerPixel;
    entry.pivotY = (VIEW.y + y + entry.picture.height - MIDDLE_Y) * entry.unitsPerPixel;
    return entry;
}

}  // namespace

void PlanScenery(const ArtLibrary& library, std::vector<Job>& jobs, SpriteIndex& index) {
    for (const Arena& arena : ARENAS) {
        const fs::path path = library.art / "props" / ("field_" + std::string(arena.field) + ".svg");
        const SvgFile file = ReadSvg(path);
        library.Check(file);
        for (const bool isFront : {false, true}) {
            std::string body;
            for (const SvgPiece& piece : file.pieces)
                if ((piece.id == "front") == isFront) body += piece.text;
            const std::string name = "field_" + std::string(arena.field) + (isFront ? "_front" : "");
            const fs::path left = fs::path("art/fields") / (name + "_left.atlas"),
                           right = fs::path("art/fields") / (name + "_right.atlas");
            jobs.push_back(
                {name,
                 {},
                 library.Recipe(arena.look, body) + std::to_string(VERSION),
                 {left, right},
                 [&library, arena, path, body, name, left, right](const fs::path& content) {
                     const Box wide{VIEW.x - BLEED, VIEW.y - BLEED, VIEW.width + 2 * BLEED, VIEW.height + 2 * BLEED};
                     const Picture layer = SvgPainter(library.Document(arena.look, body, wide), path)
                                               .Paint(wide, 1)
                                               .Cut(int(BLEED), int(BLEED), int(VIEW.width), int(VIEW.height));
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

// Card pictures: the unit itself before the sky of its race, cut by the box in its data-portrait.
#include <cmath>

#include "ArtRigs.h"

namespace {

// Ends up in each card's recipe, so a new number changes all of them even when no drawing changed.
constexpr int VERSION = 1;  // grows when this file's results change
// The window of a card, in its units.
constexpr Box WINDOW{24, 26, 172, 196};
constexpr const char* SKY = "<use href=\"#card_sky\"/>";
constexpr double PIXELS = 1.25;  // a unit of the card: cards are shown large in dialogs
// The window of 172 by 196 units becomes a canvas of 430 by 490 pixels, which Smaller averages
// down to 215 by 245.
constexpr int FINE = 2;          // drawn so much larger first

struct Look {
    const char *ending, *look;
    const char* lockedEnding = nullptr;  // the same picture in grey
};
// Two of the six looks have a grey twin, so a unit's card makes six jobs and eight atlases.
constexpr Look LOOKS[] = {{"_blue", "blue", "_locked"},
                          {"_blue_gold", "blue+golden"},
                          {"_blue_ultimate", "blue+ultimate", "_locked_ultimate"},
                          {"_red", "red"},
                          {"_red_gold", "red+golden"},
                          {"_red_ultimate", "red+ultimate"}};

struct Matrix {  // x' = a*x + c*y + e
    double a = 1, b = 0, c = 0, d = 1, e = 0, f = 0;
    // The right-hand matrix acts on a point first, so a parent's place stands to the left of its
    // child's.
    Matrix operator*(const Matrix& o) const {
        return {a * o.a + c * o.b, b * o.a + d * o.b,     a * o.c + c * o.d,
                b * o.c + d * o.d, a * o.e + c * o.f + e, b * o.e + d * o.f + f};
    }
};

struct PosedBone {
    Matrix place;
    double alpha;
};

// The first moment of an animation: every value is that of its first key.
std::map<std::string, PosedBone> FirstPose(const Json& rig, const Json& clip) {
    std::map<std::string, PosedBone> pose;
    const auto hidden = rig.value("hidden", std::vector<std::string>{});
    // Parents must come before their children in the rig, because the parent's pose is looked up
    // while the child is being placed.
    for (const Json& bone : rig["bones"]) {
        const std::string name = bone[0];
        const Json keys = clip["bones"].value(name, Json::object());
        // Takes the value of the first key whatever its time; a channel that the clip lacks gives
        // the neutral value instead.
        const auto first = [&](const char* value, double otherwise) {
            return keys.contains(value) ? double(keys[value][0][1]) : otherwise;
        };
        // Keys add to the bone's rest angle and position but multiply its scale: a rest angle of
        // 10 with a first "rot" of 20 stands at 30 degrees.
        const double angle = (double(bone[4]) + first("rot", 0)) * M_PI / 180,
                     scale = bone.size() > 5 ? double(bone[5]) : 1;
        const double sx = scale * first("sx", 1), sy = scale * first("sy", 1);
        // An alpha key replaces the resting alpha, so a hidden bone shows as soon as its animation
        // gives it one above 0.
        PosedBone posed{{std::cos(angle) * sx, std::sin(angle) * sx, -std::sin(angle) * sy, std::cos(angle) * sy,
                         double(bone[2]) + first("x", 0), double(bone[3]) + first("y", 0)},
                        first("alpha", std::count(hidden.begin(), hidden.end(), name) ? 0 : 1)};
        if (!bone[1].is_null()) {
            const PosedBone& parent = pose.at(bone[1]);
            posed.place = parent.place * posed.place;
            posed.alpha *= parent.alpha;
        }
        pose[name] = posed;
    }
    return pose;
}

// All that a card shows of the animations, as text: whatever else changes in them leaves it alone.
std::string StancesOf(const fs::path& art, const std::string& unit, const std::string& rigName) {
    std::vector<fs::path> files;
    const Json rig = ReadRig(art, rigName, files), clips = ReadAnimations(art, unit, rig, files);
    // The order belongs to the text because it decides which piece covers which.
    std::string text = rig["order"].dump();
    for (const char* stance : {"anim_stand", "anim_stand_air"}) {
        // A missing stance is only left out here; ReadFigure raises the error when the card really
        // needs it.
        if (!clips.contains(stance)) continue;
        for (const auto& [bone, posed] : FirstPose(rig, clips[stance])) {
            const Matrix& m = posed.place;
            text += bone;
            for (const double value : {m.a, m.b, m.c, m.d, m.e, m.f, posed.alpha}) text += ' ' + std::to_string(value);
        }
    }
    return text;
}

using Pixel = std::array<float, 4>;

Pixel PixelAt(const Picture& picture, int x, int y) {
    // Beyond its edges a picture counts as fully transparent, which lets Lay blend the outermost
    // pixels softly into the canvas.
    if (x < 0 || y < 0 || x >= picture.width || y >= picture.height) return {};
    const uint32_t p = picture.At(x, y);
    return {float(p & 255), float(p >> 8 & 255), float(p >> 16 & 255), float(p >> 24)};
}

// Lays the picture over the canvas, moved from its own pixels to those of the canvas.
void Lay(Picture& canvas, const Picture& picture, const Matrix& move, double alpha) {
    // The way back from canvas to picture divides by this, so a piece squeezed to almost nothing
    // is not drawn.
    const double det = move.a * move.d - move.b * move.c;
    if (std::abs(det) < 1e-6 || picture.pixels.empty()) return;
    // The box around the four moved corners limits the work to canvas pixels that the turned
    // picture can touch.
    double left = 1e9, top = 1e9, right = -1e9, bottom = -1e9;
    for (const double x : {0.0, double(picture.width)})
        for (const double y : {0.0, double(picture.height)}) {
            const double cx = move.a * x + move.c * y + move.e, cy = move.b * x + move.d * y + move.f;
            left = std::min(left, cx), right = std::max(right, cx), top = std::min(top, cy),
            bottom = std::max(bottom, cy);
        }
    for (int y = std::max(0, int(top)); y < std::min(canvas.height, int(bottom) + 1); ++y)
        for (int x = std::max(0, int(left)); x < std::min(canvas.width, int(right) + 1); ++x) {
            // Goes from each canvas pixel back into the picture, so turning or enlarging leaves no
            // holes. The halves compare pixel centres: with a plain shift of 4, canvas pixel 10
            // gives 10.5 - 4 - 0.5 = 6, exactly pixel 6.
            const double dx = x + 0.5 - move.e, dy = y + 0.5 - move.f;
            const double u = (move.d * dx - move.c * dy) / det - 0.5, v = (move.a * dy - move.b * dx) / det - 0.5;
            // A cast would round -0.3 to 0; floor gives -1 with a fraction of 0.7, so the edge
            // fades out as it should.
            const int iu = int(std::floor(u)), iv = int(std::floor(v));
            const float fu = float(u - iu), fv = float(v - iv);
            const Pixel p00 = PixelAt(picture, iu, iv), p10 = PixelAt(picture, iu + 1, iv),
                        p01 = PixelAt(picture, iu, iv + 1), p11 = PixelAt(picture, iu + 1, iv + 1);
            Pixel over, under = PixelAt(canvas, x, y);
            for (size_t i = 0; i < 4; ++i)
                over[i] = float(alpha) *
                          ((p00[i] * (1 - fu) + p10[i] * fu) * (1 - fv) + (p01[i] * (1 - fu) + p11[i] * fu) * fv);
            uint32_t packed = 0;
            // Colours are premultiplied, so the upper one is added as it is and only the lower one
            // is weakened by the upper alpha. The limit of 255 keeps a rounding excess from
            // spilling into the next channel's byte.
            for (size_t i = 0; i < 4; ++i)
                packed |= uint32_t(std::min(255.0f, over[i] + under[i] * (1 - over[3] / 255) + 0.5f)) << (8 * i);
            canvas.At(x, y) = packed;
        }
}

// Holds the library by reference, so the library must outlive it.
struct Figure {
    const ArtLibrary& library;
    SvgFile file;
    Json rig;
    std::map<std::string, PosedBone> pose;
};

Figure ReadFigure(const ArtLibrary& library, const std::string& name, const char* animation) {
    std::vector<fs::path> files;
    Figure figure{library, ReadSvg(library.art / "units" / (name + ".svg")), {}, {}};
    figure.rig = ReadRig(library.art, figure.file.Attribute("data-rig", "humanoid"), files);
    const Json clips = ReadAnimations(library.art, name, figure.rig, files);
    if (!clips.contains(animation))
        throw SourceError(figure.file.path, 0, "its card needs the animation " + std::string(animation));
    figure.pose = FirstPose(figure.rig, clips[animation]);
    return figure;
}

void LayFigure(Picture& canvas, const Figure& figure, const std::string& look, const Box& view, double scale) {
    // Later slots are painted over earlier ones, so the rig's order runs from back to front.
    for (const std::string slot : figure.rig["order"]) {
        const auto piece = std::find_if(figure.file.pieces.begin(), figure.file.pieces.end(),
                                        [&](const SvgPiece& p) { return p.id == slot; });
        const PosedBone& bone = figure.pose.at(slot);
        // A unit need not draw every slot of its rig; slots without a piece and invisible bones
        // are passed over.
        if (piece == figure.file.pieces.end() || bone.alpha <= 0) continue;
        // Painted upright at the canvas scale and only then moved by its bone, so an unturned
        // piece at scale 1 keeps its full sharpness.
        const AtlasWriter::Entry part =
            PaintSprite(figure.library, figure.file.path, look, slot, piece->text, 1, scale);
        const Matrix toCanvas{scale, 0, 0, scale, -view.x * scale, -view.y * scale};
        // The pivot is measured from the lower left corner but rows count from the top. At scale
        // 5, a picture 100 pixels high with pivotY 5 has its top at 5 - 20 = -15 and its bottom at
        // 5, with the origin between them.
        const Matrix fromPixels{1 / scale, 0, 0, 1 / scale, -part.pivotX, part.pivotY - part.picture.height / scale};
        // Read from right to left: picture pixels to the piece's units, those to the posed rig,
        // and the rig to canvas pixels.
        Lay(canvas, part.picture, toCanvas * bone.place * fromPixels, bone.alpha);
    }
}

Picture Smaller(const Picture& picture) {
    Picture small(picture.width / FINE, picture.height / FINE);
    for (int y = 0; y < small.height; ++y)
        for (int x = 0; x < small.width; ++x) {
            // Averages each block of FINE by FINE pixels. As colours are premultiplied,
            // transparent pixels in a block do not darken its edge.
            Pixel sum{};
            for (int i = 0; i < FINE * FINE; ++i) {
                const Pixel p = PixelAt(picture, x * FINE + i % FINE, y * FINE + i / FINE);
                for (size_t c = 0; c < 4; ++c) sum[c] += p[c] / (FINE * FINE);
            }
            for (size_t c = 0; c < 4; ++c) small.At(x, y) |= uint32_t(sum[c] + 0.5f) << (8 * c);
        }
    return small;
}

// The same as the filter ui_locked.
void Lock(Picture& picture) {
    for (uint32_t& p : picture.pixels) {
        // The weights add up to 1, so grey stays within the range of the colours and is no greater
        // than alpha in a premultiplied pixel.
        const double grey = 0.213 * (p & 255) + 0.715 * (p >> 8 & 255) + 0.072 * (p >> 16 & 255);
        // Factors below 1 keep the pixel validly premultiplied. Opaque white becomes 140, 140,
        // 158: dimmed, with a touch of blue.
        p = (p & 0xff000000u) | uint32_t(grey * 0.55) | uint32_t(grey * 0.55) << 8 | uint32_t(grey * 0.62) << 16;
    }
}

// Corners as round as those of the window.
void RoundCorners(Picture& picture, double radius) {
    for (int y = 0; y < picture.height; ++y)
        for (int x = 0; x < picture.width; ++x) {
            // How far the pixel's centre lies beyond the centre of the nearest corner's circle; 0
            // between the corners. Along a straight side only one of dx and dy counts, and it is
            // at most radius - 0.5, so inside is 1 and the side stays whole.
            const double dx = std::max({radius - x - 0.5, x + 0.5 - (picture.width - radius), 0.0});
            const double dy = std::max({radius - y - 0.5, y + 0.5 - (picture.height - radius), 0.0});
            const double inside = std::clamp(radius - std::hypot(dx, dy) + 0.5, 0.0, 1.0);
            if (inside >= 1) continue;
            uint32_t faded = 0;
            // Alpha and colours fade together, as premultiplied pixels require.
            for (int c = 0; c < 32; c += 8) faded |= uint32_t((picture.At(x, y) >> c & 255) * inside) << c;
            picture.At(x, y) = faded;
        }
}

Picture Portrait(const ArtLibrary& library, const std::string& unit, const std::string& race, const Look& look) {
    Picture canvas =
        SvgPainter(library.Document(race, SKY, WINDOW), library.art / "parts").Paint(WINDOW, PIXELS * FINE);

    const SvgFile file = ReadSvg(library.art / "units" / (unit + ".svg"));
    const std::vector<double> cut = Numbers(file.Attribute("data-portrait", "-57 -158 115 131"));
    Box view{cut[0], cut[1], cut[2], cut[3]};
    // Only the width of the cut sets the scale: 172 / 115 * 2.5 is about 3.74 canvas pixels per
    // unit. At that scale 131 units fill the 490 rows; a cut of other proportions shows more or
    // less at its lower end.
    const double scale = WINDOW.width / view.width * PIXELS * FINE;
    const std::string pet = file.Attribute("data-pet");
    if (!pet.empty()) {  // the rider sits on the bone "seat" of his mount
        const Figure mount = ReadFigure(library, pet, "anim_stand");
        // The mount goes first so that the rider covers it.
        LayFigure(canvas, mount, look.look, view, scale);
        // Moving the view back by the seat moves the rider onto it. With the seat at y = -60, a
        // view from -158 becomes one from -98, and the rider's origin lands where the seat was
        // painted. The seat's turn and scale are not passed on.
        view.x -= mount.pose.at("seat").place.e;
        view.y -= mount.pose.at("seat").place.f;
    }
    LayFigure(canvas, ReadFigure(library, unit, pet.empty() ? "anim_stand" : "anim_stand_air"), look.look, view, scale);
    return Smaller(canvas);
}

fs::path AtlasOfCard(const std::string& name) {
    return fs::path("art") / "cards" / (name + ".atlas");
}

void WriteCard(const fs::path& content, const std::string& name, Picture picture) {
    // Works on this function's own copy, so the caller can still turn its square-cornered picture
    // grey for the second card.
    RoundCorners(picture, 13 * PIXELS);
    AtlasWriter::Entry entry;
    entry.name = name;
    entry.picture = std::move(picture);
    // At 0.8 units per pixel, 215 by 245 pixels measure 172 by 196 units again, and the pivot lies
    // in the middle.
    entry.unitsPerPixel = 1 / PIXELS;
    entry.pivotX = WINDOW.width / 2;
    entry.pivotY = WINDOW.height / 2;
    AtlasWriter writer;
    writer.Add(std::move(entry));
    writer.Write(content / AtlasOfCard(name));
}

}  // namespace

void PlanPortraits(const ArtLibrary& library, std::vector<Job>& jobs, SpriteIndex& index) {
    const fs::path list = library.art / "units" / "cards.json";
    const Json cards = ReadJson(list);
    for (const auto& [unit, card] : cards.items()) {
        if (!card.is_array()) continue;
        const std::string base = card[0], race = card[1];
        std::string body;
        // Follows data-pet from rider to mount, so a change to the mount's drawing or stance also
        // changes the recipe of the rider's card.
        for (std::string name = unit; !name.empty();) {
            const SvgFile file = ReadSvg(library.art / "units" / (name + ".svg"));
            for (const SvgPiece& piece : file.pieces) body += piece.text;
            // The cut is an attribute of the root and so not in any piece's text, yet it changes
            // the picture.
            body += file.Attribute("data-portrait");
            body += StancesOf(library.art, name, file.Attribute("data-rig", "humanoid"));
            name = file.Attribute("data-pet");
        }
        for (const Look& look : LOOKS) {
            std::vector<std::string> names{base + look.ending};
            if (look.lockedEnding) names.push_back(base + look.lockedEnding);
            std::vector<fs::path> atlases;
            // Names are claimed while planning, so two cards with the same base name fail before
            // anything is painted.
            for (const std::string& name : names) index.Add(name, atlases.emplace_back(AtlasOfCard(name)), list);
            jobs.push_back({"card " + names[0],
                            {},
                            library.Recipe(look.look, body) + library.Recipe(race, SKY) + std::to_string(VERSION),
                            atlases,
                            [&library, unit = unit, race, look, names](const fs::path& content) {
                                // Runs after this loop has gone on: unit, race, look and names are
                                // therefore copies, while the library is a reference and must live
                                // until the jobs are done.
                                Picture picture = Portrait(library, unit, race, look);
                                WriteCard(content, names[0], picture);
                                if (!look.lockedEnding) return;
                                // Greys the picture that was just written in colour, which saves
                                // painting the figure twice.
                                Lock(picture);
                                WriteCard(content, names[1], picture);
                            },
                            2});
        }
    }
}

// What all kinds of drawings share: sources, looks, turning vectors into pixels, and the picture file.
#pragma once

#include <array>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "Job.h"

// Premultiplied RGBA, rows from the top.
struct Picture {
    int width = 0, height = 0;
    std::vector<uint32_t> pixels;

    Picture() = default;
    Picture(int width, int height) : width(width), height(height), pixels(size_t(width) * height) {}
    uint32_t& At(int x, int y) { return pixels[size_t(y) * width + x]; }
    uint32_t At(int x, int y) const { return pixels[size_t(y) * width + x]; }
    Picture Cut(int x, int y, int w, int h) const;
};

struct Box {
    double x = 0, y = 0, width = 0, height = 0;
};

// A direct child of an SVG file's root.
struct SvgPiece {
    std::string id, text;
    std::map<std::string, std::string> attributes;
    int line = 0;
    std::vector<std::string> children;  // as texts
};

struct SvgFile {
    fs::path path;
    std::map<std::string, std::string> attributes;  // of the root
    std::vector<SvgPiece> pieces;
    std::string Attribute(const std::string& name, const std::string& otherwise = "") const;
};
SvgFile ReadSvg(const fs::path& path);
std::vector<double> Numbers(const std::string& text);

// All parts and palettes of assets/art, read once a run.
class ArtLibrary {
public:
    explicit ArtLibrary(const fs::path& art);
    const fs::path art;

    // What decides how a piece of SVG looks: its text and all that it refers to, as a text for Job::recipe.
    std::string Recipe(const std::string& look, const std::string& body) const;
    // A whole document. A look is a list of small palettes laid over the basic one: "red+golden".
    std::string Document(const std::string& look, const std::string& body, const Box& view) const;
    // Names that the file refers to must exist.
    void Check(const SvgFile& file) const;

private:
    struct Part {
        std::string text;
        std::vector<std::string> refers;
        uint64_t hash;
    };
    std::set<size_t> PartsOf(const std::string& body) const;
    const std::string& Palette(const std::string& name) const;

    std::vector<Part> parts_;
    std::map<std::string, size_t> partOf_;  // id, also of what lies inside a part
    std::map<std::string, std::string> palettes_;
};
const ArtLibrary& Library(const fs::path& assets);

// librsvg fills every filter's buffers over the whole document: keep documents as small as what they show.
class SvgPainter {
public:
    SvgPainter(const std::string& document, const fs::path& source);
    ~SvgPainter();
    Picture Paint(const Box& view, double scale) const;  // the view that the document was made with
    Box InkOf(const std::string& id) const;              // without what filters add

private:
    struct Handle;
    std::unique_ptr<Handle> handle_;
    fs::path source_;
};

// Pixels that several atlas files share: equal ones lie there once.
class PixelStore {
public:
    std::pair<uint32_t, uint32_t> Add(uint64_t hash, const Picture& picture);  // where they begin, and their bytes
    const std::string& Bytes() const { return bytes_; }

private:
    std::string bytes_;
    std::map<uint64_t, std::pair<uint32_t, uint32_t>> places_;
};

// Collects sprites and writes an atlas file.
class AtlasWriter {
public:
    struct Entry {
        std::string name;
        Picture picture;
        double unitsPerPixel = 1;
        double pivotX = 0, pivotY = 0;   // in units, from the lower left corner
        std::array<double, 4> slices{};  // left, bottom, right, top
        bool hasFullEdges = false;       // frames and backgrounds: nothing may shine in at the sides
    };
    void Add(Entry entry) { entries_.push_back(std::move(entry)); }
    void Write(const fs::path& file, PixelStore* shared = nullptr) const;

private:
    std::vector<Entry> entries_;
};

// Cuts off transparent edges; x and y say how much went on the left and at the top.
Picture Trimmed(const Picture& picture, int& x, int& y);
uint64_t HashOf(std::string_view bytes);
// How far beyond its outline a piece may paint: what is sunk in the ground or lit from inside reaches far.
double ReachOf(const std::string& piece);

// A piece of SVG with that id as a sprite around its origin, as large as what is seen of it. A unit of drawing is so
// many design pixels, and so many pixels of the picture.
AtlasWriter::Entry PaintSprite(const ArtLibrary& library, const fs::path& source, const std::string& look,
                               const std::string& name, std::string body, double unit, double pixelsPerUnit);

// Which atlas holds a sprite that the game asks for by its name alone.
class SpriteIndex {
public:
    void Add(const std::string& name, const fs::path& atlas,
             const fs::path& source);  // an error when the name is taken
    std::string Text() const;

private:
    std::map<std::string, std::string> atlasOf_;
};
void PlanPortraits(const ArtLibrary& library, std::vector<Job>& jobs, SpriteIndex& index);
void PlanScenery(const ArtLibrary& library, std::vector<Job>& jobs, SpriteIndex& index);

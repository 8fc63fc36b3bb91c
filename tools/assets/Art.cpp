/*
 * Turns pieces of SVG drawings into trimmed sprites and packs them into atlas files. ArtLibrary
 * loads the shared parts and palettes and wraps a body, together with the styles and parts it
 * needs, into a complete document, which SvgPainter then measures or renders through librsvg.
 * PaintSprite uses both twice, first to find the ink and then to paint just that area on whole
 * pixels. AtlasWriter lays out the header, the sprite table, the names and the pixels, which
 * PixelStore compresses and keeps once for equal pictures.
 */
#include "Art.h"

#include <librsvg/rsvg.h>
#include <libxml/parser.h>
#include <libxml/tree.h>
#include <zstd.h>

#include <malloc.h>

#include <algorithm>
#include <cmath>
#include <cstring>
#include <mutex>
#include <sstream>

#include "engine/draw/AtlasFile.h"

namespace {

// Frees the tree on every way out of ReadSvg, the throw included; xmlFreeDoc accepts null. It must
// not be copied, or the tree would be freed twice.
struct XmlDocument {
    xmlDocPtr doc;
    ~XmlDocument() { xmlFreeDoc(doc); }
};

std::map<std::string, std::string> AttributesOf(xmlNodePtr node) {
    std::map<std::string, std::string> attributes;
    for (xmlAttrPtr a = node->properties; a != nullptr; a = a->next) {
        // libxml hands out a copy that has to be freed, and null for an empty value. The name
        // comes without its prefix, so xlink:href is stored as href.
        xmlChar* value = xmlNodeListGetString(node->doc, a->children, 1);
        attributes[reinterpret_cast<const char*>(a->name)] = value ? reinterpret_cast<const char*>(value) : "";
        xmlFree(value);
    }
    return attributes;
}

std::string TextOf(xmlNodePtr node) {
    xmlBufferPtr buffer = xmlBufferCreate();
    // Without formatting, so no spaces are added. libxml writes attributes in double quotes
    // whatever the source used, and the searches for ids and references below rely on that.
    xmlNodeDump(buffer, node->doc, node, 0, 0);
    std::string text(reinterpret_cast<const char*>(xmlBufferContent(buffer)), size_t(xmlBufferLength(buffer)));
    xmlBufferFree(buffer);
    return text;
}

// href="#name" and url(#name)
std::vector<std::string> ReferencesIn(const std::string& text) {
    std::vector<std::string> names;
    for (size_t at = text.find('#'); at != std::string::npos; at = text.find('#', at + 1)) {
        // In href="#eye" the five characters before the quote are href=, so eye is a reference; in
        // fill="#fff" they are fill=, and the colour is passed over. The test at > 5 keeps at - 6
        // from going below zero.
        const bool refers =
            at > 0 && ((text[at - 1] == '"' && at > 5 && text.compare(at - 6, 5, "href=") == 0) || text[at - 1] == '(');
        if (!refers) continue;
        const size_t end = text.find_first_of("\")", at + 1);
        names.push_back(text.substr(at + 1, end - at - 1));
    }
    return names;
}

std::vector<std::string> IdsIn(const std::string& text) {
    std::vector<std::string> ids;
    for (size_t at = text.find(" id=\""); at != std::string::npos; at = text.find(" id=\"", at + 5))
        ids.push_back(text.substr(at + 5, text.find('"', at + 5) - at - 5));
    return ids;
}

std::string Number(double value) {
    std::ostringstream text;
    // The classic locale gives a decimal point on any system, as SVG needs. The stream writes six
    // significant digits: 1234.5678 becomes 1234.57.
    text.imbue(std::locale::classic());
    text << value;
    return text.str();
}

}  // namespace

uint64_t HashOf(std::string_view bytes) {
    uint64_t hash = 0xcbf29ce484222325ull;
    size_t i = 0;
    // Takes eight bytes at a time and the rest singly: 19 bytes are two words and three bytes.
    // memcpy is used because the bytes need not be aligned. Recipes and pixel hashes hold these
    // values, so another formula would change them.
    for (; i + 8 <= bytes.size(); i += 8) {
        uint64_t word;
        std::memcpy(&word, bytes.data() + i, 8);
        hash = (hash ^ word) * 0x9e3779b97f4a7c15ull;
        hash ^= hash >> 32;
    }
    for (; i < bytes.size(); ++i) hash = (hash ^ uint8_t(bytes[i])) * 0x100000001b3ull;
    return hash ^ (hash >> 29);
}

std::vector<double> Numbers(const std::string& text) {
    std::vector<double> numbers;
    std::istringstream in(text);
    in.imbue(std::locale::classic());
    for (double number; in >> number;) numbers.push_back(number);
    return numbers;
}

std::string SvgFile::Attribute(const std::string& name, const std::string& otherwise) const {
    const auto found = attributes.find(name);
    return found == attributes.end() ? otherwise : found->second;
}

SvgFile ReadSvg(const fs::path& path) {
    const std::string text = ReadFile(path);
    const XmlDocument document{xmlReadMemory(text.data(), int(text.size()), path.c_str(), nullptr,
                                             XML_PARSE_NONET | XML_PARSE_NOERROR | XML_PARSE_NOWARNING)};
    if (document.doc == nullptr) {
        const xmlError* error = xmlGetLastError();
        std::string what = error && error->message ? error->message : "no XML";
        while (!what.empty() && what.back() == '\n') what.pop_back();
        throw SourceError(path, error ? error->line : 0, what);
    }
    SvgFile file{path, {}, {}};
    xmlNodePtr root = xmlDocGetRootElement(document.doc);
    file.attributes = AttributesOf(root);
    for (xmlNodePtr node = root->children; node != nullptr; node = node->next) {
        if (node->type != XML_ELEMENT_NODE) continue;
        SvgPiece piece;
        piece.attributes = AttributesOf(node);
        piece.id = piece.attributes["id"];
        piece.line = int(xmlGetLineNo(node));
        piece.text = TextOf(node);
        for (xmlNodePtr child = node->children; child != nullptr; child = child->next)
            if (child->type == XML_ELEMENT_NODE) piece.children.push_back(TextOf(child));
        file.pieces.push_back(std::move(piece));
    }
    return file;
}

ArtLibrary::ArtLibrary(const fs::path& art) : art(art) {
    // librsvg takes and gives back many big buffers; fetching each from the system costs more than drawing.
    mallopt(M_MMAP_THRESHOLD, 32 << 20);  // the most that is allowed
    // Up to 1 GiB of free memory stays with the process instead of going back after each drawing.
    // Both settings hold for the whole process.
    mallopt(M_TRIM_THRESHOLD, 1 << 30);
    auto add = [this](const SvgFile& file) {
        for (const SvgPiece& piece : file.pieces) {
            // The index is that of the piece pushed on the next line, so this has to come first.
            // emplace keeps an id's first owner, and shade.svg is loaded before the parts, so its
            // ids win over equal ones.
            for (const std::string& id : IdsIn(piece.text)) partOf_.emplace(id, parts_.size());
            parts_.push_back({piece.text, ReferencesIn(piece.text), HashOf(piece.text)});
        }
    };
    add(ReadSvg(art / "shade.svg"));
    std::vector<SvgFile> files;
    for (const fs::path& path : FilesIn(art / "parts", ".svg")) add(files.emplace_back(ReadSvg(path)));
    for (const fs::path& path : FilesIn(art, ".css")) palettes_[path.stem().string()] = ReadFile(path);
    for (const SvgFile& file : files) Check(file);
}

const std::string& ArtLibrary::Palette(const std::string& name) const {
    const auto found = palettes_.find(name);
    if (found == palettes_.end()) throw SourceError(art / (name + ".css"), 0, "no such palette");
    return found->second;
}

std::set<size_t> ArtLibrary::PartsOf(const std::string& body) const {
    std::set<size_t> needed;
    std::vector<std::string> open = ReferencesIn(body);
    // Follows references until nothing new turns up. A part is opened only when insert says it is
    // new, so two parts that refer to each other end the loop too. Names that belong to no part,
    // such as the body's own ids, are passed over.
    while (!open.empty()) {
        const std::string name = std::move(open.back());
        open.pop_back();
        const auto part = partOf_.find(name);
        if (part != partOf_.end() && needed.insert(part->second).second)
            open.insert(open.end(), parts_[part->second].refers.begin(), parts_[part->second].refers.end());
    }
    // The filters are named by the palette's classes, so they belong to everything.
    for (const char* filter : {"vol", "thin", "big", "giant", "ui", "land"}) needed.insert(partOf_.at(filter));
    return needed;
}

static std::vector<std::string> PalettesOf(const std::string& look) {
    std::vector<std::string> names{"palette"};
    std::istringstream in(look);
    // blue+gold gives palette and palette-gold, since blue, normal and common add nothing to the
    // base palette. That one comes first, so that equal style rules in the later ones override it.
    for (std::string part; std::getline(in, part, '+');)
        if (part != "blue" && part != "normal" && part != "common") names.push_back("palette-" + part);
    return names;
}

// Two equal recipes mean equal input to Document apart from the view, up to hash collisions. Only
// the palettes and parts in use go in, so a change to another part leaves this recipe as it was.
std::string ArtLibrary::Recipe(const std::string& look, const std::string& body) const {
    std::string recipe = look + " " + std::to_string(AtlasHeader::MAGIC) + " " + std::to_string(HashOf(body));
    for (const std::string& palette : PalettesOf(look)) recipe += " " + std::to_string(HashOf(Palette(palette)));
    for (const size_t part : PartsOf(body)) recipe += " " + std::to_string(parts_[part].hash);
    return recipe;
}

std::string ArtLibrary::Document(const std::string& look, const std::string& body, const Box& view) const {
    // Width and height repeat the view's size, so one unit is one pixel at scale 1. Visible
    // overflow keeps what lies outside the view from being cut off.
    std::string text =
        "<svg xmlns=\"http://www.w3.org/2000/svg\" xmlns:xlink=\"http://www.w3.org/1999/xlink\" overflow=\"visible\" "
        "viewBox=\"" +
        Number(view.x) + " " + Number(view.y) + " " + Number(view.width) + " " + Number(view.height) + "\" width=\"" +
        Number(view.width) + "\" height=\"" + Number(view.height) + "\"><style>";
    for (const std::string& palette : PalettesOf(look)) text += Palette(palette);
    text += "</style><defs>";
    for (const size_t part : PartsOf(body)) text += parts_[part].text;
    return text + "</defs>" + body + "</svg>";
}

void ArtLibrary::Check(const SvgFile& file) const {
    std::set<std::string> own;
    for (const SvgPiece& piece : file.pieces)
        for (const std::string& id : IdsIn(piece.text)) own.insert(id);
    for (const SvgPiece& piece : file.pieces)
        for (const std::string& name : ReferencesIn(piece.text))
            if (!partOf_.count(name) && !own.count(name))
                throw SourceError(file.path, piece.line, "there is no part \"" + name + "\"");
}

const ArtLibrary& Library(const fs::path& assets) {
    // Loaded once, at the first call, whose folder then holds for the whole run; a different one
    // passed later has no effect.
    static const ArtLibrary library(assets / "art");
    return library;
}

struct SvgPainter::Handle {
    RsvgHandle* svg;
    double width, height, x, y;
};

SvgPainter::SvgPainter(const std::string& document, const fs::path& source) : source_(source) {
    GError* error = nullptr;
    GInputStream* stream = g_memory_input_stream_new_from_data(document.data(), gssize(document.size()), nullptr);
    RsvgHandle* svg = rsvg_handle_new_from_stream_sync(stream, nullptr, RSVG_HANDLE_FLAG_UNLIMITED, nullptr, &error);
    g_object_unref(stream);
    if (svg == nullptr) {
        const std::string what = error->message;
        g_error_free(error);
        throw SourceError(source, 0, what);
    }
    gboolean has;
    RsvgRectangle view{};
    rsvg_handle_get_intrinsic_dimensions(svg, nullptr, nullptr, nullptr, nullptr, &has, &view);
    handle_.reset(new Handle{svg, view.width, view.height, view.x, view.y});
}

SvgPainter::~SvgPainter() {
    g_object_unref(handle_->svg);
}

Box SvgPainter::InkOf(const std::string& id) const {
    // A viewport of the view's own size makes one pixel one unit. librsvg measures from the
    // viewport's corner, so the view's origin is added at the end: ink at 5 in a view that begins
    // at -20 lies at -15.
    const RsvgRectangle viewport{0, 0, handle_->width, handle_->height};
    RsvgRectangle ink{};
    GError* error = nullptr;
    if (!rsvg_handle_get_geometry_for_layer(handle_->svg, ("#" + id).c_str(), &viewport, &ink, nullptr, &error)) {
        const std::string what = error->message;
        g_error_free(error);
        throw SourceError(source_, 0, id + ": " + what);
    }
    return {ink.x + handle_->x, ink.y + handle_->y, ink.width, ink.height};
}

Picture SvgPainter::Paint(const Box& view, double scale) const {
    Picture picture(std::max(1, int(std::lround(view.width * scale))),
                    std::max(1, int(std::lround(view.height * scale))));
    // cairo draws straight into the picture's own memory, so the surface must be finished before
    // the pixels are read and must not outlive them.
    cairo_surface_t* surface =
        cairo_image_surface_create_for_data(reinterpret_cast<unsigned char*>(picture.pixels.data()),
                                            CAIRO_FORMAT_ARGB32, picture.width, picture.height, picture.width * 4);
    cairo_t* cairo = cairo_create(surface);
    const RsvgRectangle viewport{0, 0, double(picture.width), double(picture.height)};
    GError* error = nullptr;
    const bool drawn = rsvg_handle_render_document(handle_->svg, cairo, &viewport, &error);
    cairo_destroy(cairo);
    cairo_surface_finish(surface);
    cairo_surface_destroy(surface);
    if (!drawn) {
        const std::string what = error->message;
        g_error_free(error);
        throw SourceError(source_, 0, what);
    }
    // Swaps red and blue and leaves alpha and green: 0xff112233 becomes 0xff332211.
    for (uint32_t& p : picture.pixels)
        p = (p & 0xff00ff00u) | (p >> 16 & 0xff) | (p & 0xff) << 16;  // ARGB to ABGR words
    return picture;
}

Picture Picture::Cut(int x, int y, int w, int h) const {
    Picture cut(w, h);
    for (int row = 0; row < h; ++row)
        std::copy_n(&pixels[size_t(y + row) * width + x], w, &cut.pixels[size_t(row) * w]);
    return cut;
}

Picture Trimmed(const Picture& picture, int& x, int& y) {
    int left = picture.width, top = picture.height, right = -1, bottom = -1;
    for (int row = 0; row < picture.height; ++row)
        for (int column = 0; column < picture.width; ++column)
            if (picture.At(column, row) >> 24 > 2) {  // a trace that no eye sees would enlarge the sprite
                left = std::min(left, column);
                right = std::max(right, column);
                top = std::min(top, row);
                bottom = std::max(bottom, row);
            }
    // right keeps its -1 only when no pixel was visible. Otherwise both ends are inclusive, so
    // columns 4 to 9 make a width of 6.
    if (right < 0) {
        x = y = 0;
        return {};
    }
    x = left;
    y = top;
    return picture.Cut(left, top, right - left + 1, bottom - top + 1);
}

std::pair<uint32_t, uint32_t> PixelStore::Add(uint64_t hash, const Picture& picture) {
    const auto [place, isNew] = places_.try_emplace(hash);
    if (!isNew) return place->second;
    const size_t size = picture.pixels.size() * 4;
    // Sized for the worst case, then cut to what was really written. The place is noted before the
    // bytes are appended: after a first picture of 500 packed bytes the second begins at 500.
    std::string packed(ZSTD_compressBound(size), 0);
    packed.resize(ZSTD_compress(packed.data(), packed.size(), picture.pixels.data(), size, 12));
    place->second = {uint32_t(bytes_.size()), uint32_t(packed.size())};
    bytes_ += packed;
    return place->second;
}

void AtlasWriter::Write(const fs::path& file, PixelStore* shared) const {
    AtlasHeader header;
    header.hasOwnPixels = shared == nullptr;
    std::vector<AtlasSprite> sprites;
    std::string names;
    PixelStore own;
    for (const Entry& entry : entries_) {
        const Picture& picture = entry.picture;
        if (picture.pixels.empty()) continue;
        AtlasSprite sprite;
        // Pictures of 2 by 8 and 4 by 4 pixels can have the same bytes, so the size is mixed in to
        // keep them apart.
        sprite.pixelHash = HashOf({reinterpret_cast<const char*>(picture.pixels.data()), picture.pixels.size() * 4}) ^
                           (uint64_t(picture.width) << 48 | uint64_t(picture.height) << 32);
        sprite.name = uint32_t(names.size());
        names += entry.name + '\0';
        std::tie(sprite.pixels, sprite.packedBytes) = (shared ? *shared : own).Add(sprite.pixelHash, picture);
        sprite.width = uint16_t(picture.width);
        sprite.height = uint16_t(picture.height);
        sprite.unitsPerPixel = float(entry.unitsPerPixel);
        sprite.pivotX = float(entry.pivotX);
        sprite.pivotY = float(entry.pivotY);
        std::tie(sprite.sliceLeft, sprite.sliceBottom, sprite.sliceRight, sprite.sliceTop) =
            std::tuple(float(entry.slices[0]), float(entry.slices[1]), float(entry.slices[2]), float(entry.slices[3]));
        sprite.hasFullEdges = entry.hasFullEdges;
        sprites.push_back(sprite);
    }
    header.sprites = uint32_t(sprites.size());
    header.nameBytes = uint32_t(names.size());
    // Own pixels follow the table and the names in the same file, so their offsets are moved by
    // all that stands before them: with a head of 200 bytes, 500 becomes 700. Offsets into a
    // shared store stay relative to that store.
    const size_t head = sizeof header + sprites.size() * sizeof(AtlasSprite) + names.size();
    if (shared == nullptr)
        for (AtlasSprite& sprite : sprites) sprite.pixels += uint32_t(head);
    std::string bytes(reinterpret_cast<const char*>(&header), sizeof header);
    bytes.append(reinterpret_cast<const char*>(sprites.data()), sprites.size() * sizeof(AtlasSprite));
    WriteFile(file, bytes + names + own.Bytes());
}

double ReachOf(const std::string& piece) {
    // The widest reach is tested first. The closing quote or bracket after blur keeps longer names
    // from matching, while haze matches any name that begins with it.
    return piece.find("#haze") != std::string::npos                                                  ? 190
           : piece.find("#blur\"") != std::string::npos || piece.find("#blur)") != std::string::npos ? 90
                                                                                                     : 60;
}

AtlasWriter::Entry PaintSprite(const ArtLibrary& library, const fs::path& source, const std::string& look,
                               const std::string& name, std::string body, double unit, double pixelsPerUnit) {
    // Parts may be called like bones: the document must not hold both names.
    const std::string own = " id=\"" + name + "\"";
    // The body must contain the id in just this form, or replace throws out_of_range.
    body.replace(body.find(own), own.size(), " id=\"the-slot\"");
    const Box ink = SvgPainter(library.Document(look, body, {0, 0, 8, 8}), source).InkOf("the-slot");
    if (ink.width <= 0 && ink.height <= 0) return {};
    // On whole pixels, with the pivot on a corner of one: equal parts give equal pixels.
    const double reach = ReachOf(body);
    // With ink from 10.3, a reach of 60 and 2 pixels per unit the left edge is floor(-99.4), that
    // is -100 pixels or -50 units.
    const double left = std::floor((ink.x - reach) * pixelsPerUnit), top = std::floor((ink.y - reach) * pixelsPerUnit);
    const double right = std::ceil((ink.x + ink.width + reach) * pixelsPerUnit),
                 bottom = std::ceil((ink.y + ink.height + reach) * pixelsPerUnit);
    const Box view{left / pixelsPerUnit, top / pixelsPerUnit, (right - left) / pixelsPerUnit,
                   (bottom - top) / pixelsPerUnit};
    int x, y;
    AtlasWriter::Entry entry;
    entry.name = name;
    entry.picture = Trimmed(SvgPainter(library.Document(look, body, view), source).Paint(view, pixelsPerUnit), x, y);
    entry.unitsPerPixel = unit / pixelsPerUnit;
    // The pivot is the drawing's origin, measured from the lower left corner of the trimmed
    // picture. With left -100 and x 7 it lies 93 pixels in; with top -80, y 5 and a height of 100
    // it lies 25 pixels up.
    entry.pivotX = -(left + x) * entry.unitsPerPixel;
    entry.pivotY = (top + y + entry.picture.height) * entry.unitsPerPixel;
    return entry;
}

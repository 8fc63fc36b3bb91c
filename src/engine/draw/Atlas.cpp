/*
 * Finds drawings by name, reads them from packed atlas files and puts their pixels into shared
 * texture pages. Load builds an atlas once and keeps it in a map; scenery gets its pixels there,
 * while drawings of the interface start without them, marked by a texture number from AWAY
 * downwards. BringBack reads such a drawing at the moment it is needed, and LoadWanted brings
 * those a scene lists in small batches ahead of time. When a scene has loaded, DropUnused lets go
 * of scenery that nobody holds. Files are read on other threads as well, but pages are filled by
 * the thread that calls Load, LoadWanted or BringBack.
 */
#include "engine/draw/Atlas.h"

#include <zstd.h>

#include <algorithm>
#include <cmath>
#include <cstring>
#include <deque>
#include <future>
#include <optional>
#include <unordered_set>
#include <utility>
#include <vector>

#include "engine/core/Content.h"
#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/draw/AtlasPages.h"
#include "engine/scene/Scenes.h"

using Pixels = std::unique_ptr<uint32_t[]>;

// Callers hold pointers to the Sprite part, so what Show and Leave write to texture and uv reaches
// them without a new search.
struct Atlas::Drawing : Sprite {
    AtlasSprite source;
    // A plain pointer, since the atlas owns its drawings; a shared one would make a ring that is
    // never freed.
    const Atlas* atlas = nullptr;
    AtlasPages::Spot spot;  // no page: its pixels are away
    int number = 0;         // among those of the interface
};

namespace {

// Null, and logged once, when they cannot be read.
Pixels ReadPixels(const std::string& file, const AtlasSprite& sprite) {
    const size_t size = size_t(sprite.width) * sprite.height * 4;
    const std::optional<std::string> packed = Content::Read(file, sprite.pixels, sprite.packedBytes);
    Pixels pixels = std::make_unique_for_overwrite<uint32_t[]>(size / 4);
    // ZSTD reports errors as huge sizes, so the one comparison catches both broken data and a
    // wrong length.
    if (packed && ZSTD_decompress(pixels.get(), size, packed->data(), packed->size()) == size) return pixels;
    Log::Once(LogLevel::Error, "broken drawings: " + file);
    return nullptr;
}

// A file as it was read.
struct Contents {
    std::vector<AtlasSprite> sprites;
    std::string names, pixelFile;
    std::vector<Pixels> pixels;  // of each sprite, or of none

    bool Read(const std::string& name) {
        constexpr size_t USUAL_HEAD = 16 * 1024;
        const std::string file = name + ".atlas";
        // One short read is enough for a head of up to 16 KB. A longer one is read again in full,
        // once the header has told its length.
        std::optional<std::string> bytes = Content::Read(file, 0, USUAL_HEAD);
        AtlasHeader header;
        if (!bytes || bytes->size() < sizeof header) return false;
        std::memcpy(&header, bytes->data(), sizeof header);
        const size_t table = size_t(header.sprites) * sizeof(AtlasSprite);
        if (header.magic != AtlasHeader::MAGIC) return false;
        const size_t head = sizeof header + table + header.nameBytes;
        if (bytes->size() < head) bytes = Content::Read(file, 0, head);
        if (!bytes || bytes->size() < head) return false;
        sprites.resize(header.sprites);
        std::memcpy(sprites.data(), bytes->data() + sizeof header, table);
        names = bytes->substr(sizeof header + table, header.nameBytes);
        // For "art/ui/shop" the pixels lie in "art/ui/shop.atlas" itself or in the shared file of
        // the folder "art/ui/". A name without a slash gives an empty folder, as npos + 1 is 0.
        pixelFile = header.hasOwnPixels ? file : name.substr(0, name.rfind('/') + 1) + AtlasHeader::PIXELS;
        return true;
    }
};

std::optional<Contents> ReadContents(const std::string& name, bool hasPixels) {
    Contents contents;
    if (!contents.Read(name)) {
        Log::Once(LogLevel::Error, "there are no drawings, or broken ones: " + name);
        return std::nullopt;
    }
    if (hasPixels)
        for (const AtlasSprite& sprite : contents.sprites)
            contents.pixels.push_back(ReadPixels(contents.pixelFile, sprite));
    return contents;
}

struct Reading {
    // Comes from std::async, so destroying it waits until the reading is done.
    std::future<std::optional<Contents>> contents;
    double since = World::RealTime();
};
std::unordered_map<std::string, Reading> beingRead;
// The map's own share counts as one, which DropUnused relies on to see whether anybody else holds
// an atlas.
std::unordered_map<std::string, std::shared_ptr<Atlas>> atlases;
std::deque<std::string> wantedSoon;  // names of sprites, see PrepareScene

// The folder decides how a drawing lives: those of the interface are numbered, stay known for good
// and can be put away; the others come with their pixels and go with their atlas.
bool IsOfInterface(std::string_view atlas) {
    return atlas.starts_with("art/ui/") || atlas.starts_with("art/cards/");
}
AtlasPages::Kind KindOf(std::string_view atlas) {
    return IsOfInterface(atlas) ? AtlasPages::Kind::Interface : AtlasPages::Kind::Scenery;
}

// A magenta chequer.
const Sprite& Placeholder() {
    static const Sprite sprite = [] {
        constexpr int SIDE = 64;
        std::vector<uint8_t> pixels;
        for (int y = 0; y < SIDE; ++y)
            for (int x = 0; x < SIDE; ++x) {
                const uint8_t light = (x / 16 + y / 16) % 2 ? 255 : 60;
                pixels.insert(pixels.end(), {light, 0, light, 255});
            }
        return Sprite{Textures::Create(SIDE, SIDE, pixels.data()), {0, 0, 1, 1}, {SIDE, SIDE}, {SIDE / 2, SIDE / 2}};
    }();
    return sprite;
}

// Which atlas holds a drawing: lines of "name atlas", written by the asset compiler.
const std::unordered_map<std::string, std::string>& SpriteIndex() {
    static const auto index = [] {
        std::unordered_map<std::string, std::string> atlasOf;
        const std::string text = Content::Read("art/sprites.txt").value_or("");
        // For "coin art/ui/shop" the space is at 4 and the line ends at 16, which gives the name
        // "coin" and 11 letters of atlas. Each line, the last one too, has to end with a newline.
        // Of two lines with the same name the first counts.
        for (size_t at = 0; at < text.size();) {
            const size_t space = text.find(' ', at), end = text.find('\n', at);
            atlasOf.emplace(text.substr(at, space - at), text.substr(space + 1, end - space - 1));
            at = end + 1;
        }
        return atlasOf;
    }();
    return index;
}

}  // namespace

// Those of the interface, which stay for good.
std::vector<Atlas::Drawing*>& Atlas::Numbered() {
    static std::vector<Drawing*> drawings;
    return drawings;
}

// Without pixels they are read, unless they lie in a texture already.
void Atlas::Show(Drawing& drawing, const uint32_t* pixels) const {
    const AtlasSprite& source = drawing.source;
    const AtlasPages::Kind kind = KindOf(name_);
    // Pixels that are on a page already are shared instead of being placed a second time.
    drawing.spot = AtlasPages::Find(source, kind);
    if (!drawing.spot.page) {
        Pixels read;
        if (pixels == nullptr && Textures::AreSeen()) read = ReadPixels(pixelFile_, source);
        if (pixels == nullptr) pixels = read.get();
        // The placeholder lends its texture and uv alone, so the drawing keeps its size and pivot.
        // The spot stays empty, and LoadWanted may still bring the true pixels later.
        if (pixels == nullptr && Textures::AreSeen()) {
            drawing.texture = Placeholder().texture;
            drawing.uv = Placeholder().uv;
            return;
        }
        drawing.spot = AtlasPages::Place(source, pixels, kind);
    }
    const AtlasPage& page = *drawing.spot.page;
    const float width = float(page.width), height = float(page.height);
    drawing.texture = page.texture;
    // Left, bottom or top edge, width and height as parts of the page: 128 pixels at x = 256 on a
    // page 1024 wide become 0.25 and 0.125.
    drawing.uv = {float(drawing.spot.x) / width, float(drawing.spot.y) / height, float(source.width) / width,
                  float(source.height) / height};
}

std::shared_ptr<const Atlas> Atlas::Load(std::string_view name) {
    // Being static, this is added once, by the first call.
    [[maybe_unused]] static const ListenerKey followsScenes = Scenes::Loaded.Add([](const std::string& scene) {
        DropUnused();
        PrepareScene(scene);
    });
    const std::string key(name);
    if (const auto known = atlases.find(key); known != atlases.end()) return known->second;

    auto prepared = beingRead.extract(key);
    // Taking the entry out of beingRead and calling get waits for a reading that is still under
    // way. One that failed is not remembered, so the next call reads the file again.
    const std::optional<Contents> contents = prepared ? prepared.mapped().contents.get() : ReadContents(key, false);
    if (!contents) return nullptr;
    const auto atlas = std::make_shared<Atlas>();
    atlas->name_ = key;
    atlas->pixelFile_ = contents->pixelFile;
    for (size_t i = 0; i < contents->sprites.size(); ++i) {
        const AtlasSprite& from = contents->sprites[i];
        const auto drawing = std::make_shared<Drawing>();
        drawing->source = from;
        drawing->atlas = atlas.get();
        drawing->size = Vec2{float(from.width), float(from.height)} * from.unitsPerPixel;
        drawing->pivot = {from.pivotX, from.pivotY};
        drawing->sliceLeft = from.sliceLeft;
        drawing->sliceBottom = from.sliceBottom;
        drawing->sliceRight = from.sliceRight;
        drawing->sliceTop = from.sliceTop;
        if (IsOfInterface(key)) {
            // The number must be set before Leave, which builds the texture mark from it.
            drawing->number = int(Numbered().size());
            Numbered().push_back(drawing.get());
            Leave(*drawing);
        } else {
            atlas->Show(*drawing, contents->pixels.empty() ? nullptr : contents->pixels[i].get());
        }
        // The offset leads into one block of names, each of which ends with a zero.
        atlas->drawings_[contents->names.data() + from.name] = drawing;
    }
    atlases[key] = atlas;
    return atlas;
}

void Atlas::Prepare(std::string_view name) {
    const std::string key(name);
    // Numbers and pointers of a loaded atlas stay as they are; a second reading would be wasted.
    if (atlases.contains(key) || beingRead.contains(key)) return;
    beingRead[key] = {std::async(std::launch::async, ReadContents, key, Textures::AreSeen())};
}

void Atlas::PrepareScene(std::string_view scene) {
    // The first call adds LoadWanted to the input stage; the comma makes the initializer true, and
    // static keeps it to one time.
    [[maybe_unused]] static const bool loadsWanted =
        (World::AddStage(World::Stage::Input, [](float) { LoadWanted(); }), true);
    if (!Textures::AreSeen()) return;
    const std::string text = Content::Read("scenes/" + std::string(scene) + ".sprites").value_or("");
    for (size_t at = 0, end; (end = text.find('\n', at)) != std::string::npos; at = end + 1)
        wantedSoon.push_back(text.substr(at, end - at));
}

// None for scenery.
std::shared_ptr<Atlas::Drawing> Atlas::DrawingOf(const std::string& sprite) {
    const auto place = SpriteIndex().find(sprite);
    if (place == SpriteIndex().end() || !IsOfInterface(place->second)) return nullptr;
    const std::shared_ptr<const Atlas> atlas = Load(place->second);
    const auto found = atlas ? atlas->drawings_.find(sprite) : decltype(atlas->drawings_.end()){};
    return atlas && found != atlas->drawings_.end() ? found->second : nullptr;
}

// In every frame: what was read since the last goes into the graphics memory, and the next few are begun. Unpacked they
// are large, so there are never many at a time.
void Atlas::LoadWanted() {
    AtlasPages::KeepRoom();
    constexpr size_t BYTES_AT_A_TIME = 2'000'000;
    using Batch = std::vector<std::pair<std::shared_ptr<Drawing>, Pixels>>;
    // At most one batch is under way; while it is, later frames begin no other.
    static std::future<Batch> reading;
    if (reading.valid()) {
        // Waiting for 0 seconds merely asks, so the frame is not held up.
        if (reading.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return;
        // BringBack may have shown a drawing in the meantime, and one that could not be read has
        // no pixels; both are passed over. After get the future is no longer valid, which frees
        // the way for the next batch.
        for (const auto& [drawing, pixels] : reading.get())
            if (!drawing->spot.page && pixels) drawing->atlas->Show(*drawing, pixels.get());
    }
    Batch next;
    // The sum is checked before a drawing is added, so the last may go beyond the limit: two of
    // 600 by 800 make 1,920,000 bytes each and go together, a third waits. Names that are skipped
    // leave the queue too.
    for (size_t bytes = 0; bytes < BYTES_AT_A_TIME && !wantedSoon.empty(); wantedSoon.pop_front()) {
        const std::shared_ptr<Drawing> drawing = DrawingOf(wantedSoon.front());
        if (!drawing || drawing->spot.page) continue;
        bytes += size_t(drawing->source.width) * drawing->source.height * 4;
        next.emplace_back(drawing, nullptr);
    }
    if (next.empty()) return;
    // This thread touches the batch's own pixels and reads the file name and source, which Load
    // has set for good; the pages are left to LoadWanted. The pixels have a single owner, so the
    // batch is moved in and out.
    reading = std::async(std::launch::async, [batch = std::move(next)]() mutable {
        for (auto& [drawing, pixels] : batch) pixels = ReadPixels(drawing->atlas->pixelFile_, drawing->source);
        return std::move(batch);
    });
}

void Atlas::PaintAll() {
    beingRead.clear();
    AtlasPages::ForgetAll();
    for (const auto& [name, atlas] : atlases)
        for (const auto& [spriteName, drawing] : atlas->drawings_) {
            // After ForgetAll, Find knows just what this loop has repainted, so pixels shared by
            // several drawings are read once. Drawings that are away stay away.
            if (!drawing->spot.page || AtlasPages::Find(drawing->source, KindOf(name)).page) continue;
            if (const Pixels pixels = ReadPixels(atlas->pixelFile_, drawing->source))
                AtlasPages::Repaint(drawing->source, pixels.get(), drawing->spot, KindOf(name));
        }
}

// The scene that is loaded may load the one that needs it. A game that starts again counts from 0.
constexpr double TO_BE_NEEDED = 5;

void Atlas::DropUnused() {
    // A reading begun at 100 is dropped when the clock has started again and stands at 2, as the
    // distance is 98; one begun 3 seconds ago is kept.
    std::erase_if(beingRead,
                  [](const auto& entry) { return std::abs(World::RealTime() - entry.second.since) > TO_BE_NEEDED; });
    // Atlases of the interface must stay even when nobody holds them, since Numbered keeps plain
    // pointers to their drawings.
    std::erase_if(atlases,
                  [](const auto& entry) { return entry.second.use_count() == 1 && !IsOfInterface(entry.first); });
    // Comes last, when the dropped atlases have given up their spots.
    AtlasPages::ForgetUnused();
}

void Atlas::PutAway() {
    // Otherwise LoadWanted would go on to fetch names queued earlier.
    wantedSoon.clear();
    for (const auto& [name, atlas] : atlases)
        if (IsOfInterface(name))
            for (const auto& [sprite, drawing] : atlas->drawings_) Leave(*drawing);
    AtlasPages::ForgetUnused();
}

void Atlas::PutAway(std::string_view sprite) {
    const std::shared_ptr<Drawing> drawing = DrawingOf(std::string(sprite));
    // Small drawings and scenery are left as they are.
    if (drawing && AtlasPages::IsLarge(drawing->source)) Leave(*drawing);
}

void Atlas::Leave(Drawing& drawing) {
    // Every texture at or below AWAY thus means that the pixels are away, and the distance tells
    // whose: number 3 gives AWAY - 3, from which BringBack gets 3 again. To be used for drawings
    // of the interface alone, as others have no number of their own.
    drawing.texture = AWAY - drawing.number;
    drawing.spot = {};
}

void Atlas::BringBack(const Sprite& sprite) {
    // The sprite must carry such a mark, or the index is out of range.
    Drawing& drawing = *Numbered()[size_t(AWAY - sprite.texture)];
    // A copy may still carry the mark when its drawing is back; then nothing is read and the copy
    // just catches up.
    if (drawing.texture <= AWAY) drawing.atlas->Show(drawing, nullptr);
    auto& back = const_cast<Sprite&>(sprite);  // which may be a copy
    back.texture = drawing.texture;
    back.uv = drawing.uv;
}

void Atlas::MakeRoom() {
    AtlasPages::MakeRoom();
}

size_t Atlas::Bytes() {
    return AtlasPages::Bytes();
}

// The pointer is good for as long as the atlas is held.
const Sprite* Atlas::Find(std::string_view name) const {
    const auto found = drawings_.find(std::string(name));
    return found == drawings_.end() ? nullptr : found->second.get();
}

std::shared_ptr<const Sprite> HoldSprite(std::string_view name) {
    if (const auto place = SpriteIndex().find(std::string(name)); place != SpriteIndex().end()) {
        const std::shared_ptr<const Atlas> atlas = Atlas::Load(place->second);
        // The result points to the sprite but shares the atlas, so holding one drawing keeps
        // DropUnused from taking its atlas.
        if (const Sprite* sprite = atlas ? atlas->Find(name) : nullptr) return {atlas, sprite};
    }
    Log::Once(LogLevel::Error, "there is no drawing called " + std::string(name));
    // Owns nothing, as the placeholder is static; callers get a sprite in any case, never null.
    return {std::shared_ptr<const Atlas>(), &Placeholder()};
}

void PrepareSprite(std::string_view name) {
    if (const auto place = SpriteIndex().find(std::string(name)); place != SpriteIndex().end())
        Atlas::Prepare(place->second);
}

const Sprite& FindSprite(std::string_view name) {
    // The set compares pointers, so asking again adds nothing. Each entry keeps its whole atlas
    // loaded, which is what makes the returned reference good for ever; HoldSprite suits drawings
    // that should go again.
    static std::unordered_set<std::shared_ptr<const Sprite>> found;  // what was once found stays
    return **found.insert(HoldSprite(name)).first;
}

// Asks the index alone and loads nothing, so the atlas itself may still turn out to be unreadable.
bool HasSprite(std::string_view name) {
    return SpriteIndex().count(std::string(name)) > 0;
}

#include "engine/draw/Atlas.h"

#include <zstd.h>

#include <cmath>
#include <cstring>
#include <future>
#include <optional>
#include <span>
#include <unordered_set>
#include <utility>

#include "engine/core/Content.h"
#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/draw/AtlasFile.h"
#include "engine/draw/Textures.h"
#include "engine/scene/Scenes.h"

namespace {
constexpr int PAGE = 2048;
constexpr int LARGEST = 1000;  // on a page; larger ones get a texture of their own
constexpr int GAP = 2;
size_t textureBytes = 0;

struct Spot {
    std::weak_ptr<AtlasPage> page;
    int x, y;
};
std::unordered_map<uint64_t, Spot> spots;  // by the hash of their pixels
}  // namespace

class AtlasPage {
public:
    AtlasPage(int width, int height) : texture(Textures::Create(width, height, nullptr)), width(width), height(height) {
        textureBytes += size_t(width) * size_t(height) * 4;
    }
    ~AtlasPage() {
        Textures::Release(texture);
        textureBytes -= size_t(width) * size_t(height) * 4;
    }
    AtlasPage(const AtlasPage&) = delete;
    AtlasPage& operator=(const AtlasPage&) = delete;

    // Like bricks dropped from above: each goes where it comes to lie lowest.
    bool FindRoom(int w, int h, int& x, int& y) const {
        const int columns = Columns(w);
        int best = height;
        for (int at = 0; at + columns <= int(filled_.size()); ++at) {
            int top = 0;
            for (int i = at; i < at + columns && top < best; ++i) top = std::max(top, filled_[size_t(i)]);
            if (top >= best) continue;
            best = top;
            x = at * COLUMN + 1;
        }
        y = best + 1;
        return best + h + GAP <= height;
    }

    bool TakeRoom(int w, int h, int& x, int& y) {
        if (!FindRoom(w, h, x, y)) return false;
        std::fill_n(filled_.begin() + x / COLUMN, Columns(w), y - 1 + h + GAP);
        return true;
    }

    const TextureId texture;
    const int width, height;

private:
    static constexpr int COLUMN = 4;
    static int Columns(int w) { return (w + GAP + COLUMN - 1) / COLUMN; }
    std::vector<int> filled_ =
        std::vector<int>(size_t(width / COLUMN), 0);  // up to where, from the top, for each column
};

namespace {

// What stays for good and what goes with its scene lie on different pages, or one icon would hold a whole page.
std::vector<std::weak_ptr<AtlasPage>> lastingPages, passingPages;
std::shared_ptr<AtlasPage> sparePage;  // has no drawing yet that would hold it
std::unordered_map<std::string, std::shared_ptr<const Atlas>> atlases;

bool IsLasting(std::string_view atlas) {
    return atlas.starts_with("art/ui/") || atlas.starts_with("art/cards/");
}

bool IsLarge(const AtlasSprite& sprite) {
    return sprite.width > LARGEST || sprite.height > LARGEST;
}

// The picture with its outermost pixels once more around it.
std::vector<uint32_t> WithWiderEdges(const uint32_t* pixels, int width, int height) {
    std::vector<uint32_t> wide(size_t(width + 2) * size_t(height + 2));
    for (int y = 0; y < height + 2; ++y)
        for (int x = 0; x < width + 2; ++x)
            wide[size_t(y * (width + 2) + x)] =
                pixels[std::clamp(y - 1, 0, height - 1) * width + std::clamp(x - 1, 0, width - 1)];
    return wide;
}

void Paint(const AtlasPage& page, const AtlasSprite& sprite, const uint32_t* pixels, int x, int y) {
    const int width = sprite.width, height = sprite.height;
    if (!IsLarge(sprite) && sprite.hasFullEdges) {
        const std::vector<uint32_t> wide = WithWiderEdges(pixels, width, height);
        Textures::Update(page.texture, x - 1, y - 1, width + 2, height + 2,
                         reinterpret_cast<const uint8_t*>(wide.data()));
    } else {
        Textures::Update(page.texture, x, y, width, height, reinterpret_cast<const uint8_t*>(pixels));
    }
}

// Without pixels it is only given its place.
std::shared_ptr<AtlasPage> Place(const AtlasSprite& sprite, const uint32_t* pixels, bool isLasting, int& x, int& y) {
    auto& sharedPages = isLasting ? lastingPages : passingPages;
    const int width = sprite.width, height = sprite.height;
    if (const auto known = spots.find(sprite.pixelHash); known != spots.end())
        if (auto page = known->second.page.lock()) {
            x = known->second.x;
            y = known->second.y;
            return page;
        }
    std::shared_ptr<AtlasPage> page;
    if (IsLarge(sprite)) {
        page = std::make_shared<AtlasPage>(width, height);
        x = y = 0;
    } else {
        for (const std::weak_ptr<AtlasPage>& shared : sharedPages) {
            page = shared.lock();
            if (page && page->TakeRoom(width, height, x, y)) break;
            page = nullptr;
        }
        if (!page) {
            page = std::make_shared<AtlasPage>(PAGE, PAGE);
            page->TakeRoom(width, height, x, y);
            sharedPages.push_back(page);
        }
    }
    if (pixels) Paint(*page, sprite, pixels, x, y);
    spots[sprite.pixelHash] = {page, x, y};
    return page;
}

struct Contents {
    AtlasHeader header;
    std::vector<AtlasSprite> sprites;
    std::string names;
    std::unique_ptr<uint32_t[]> pixels;  // none when nobody sees them yet

    const uint32_t* PixelsOf(const AtlasSprite& sprite) const { return pixels ? &pixels[sprite.pixels / 4] : nullptr; }

    bool Read(const std::string& bytes, bool hasPixels) {
        if (bytes.size() < sizeof header) return false;
        std::memcpy(&header, bytes.data(), sizeof header);
        const size_t table = size_t(header.sprites) * sizeof(AtlasSprite);
        if (header.magic != AtlasHeader::MAGIC ||
            bytes.size() != sizeof header + table + header.nameBytes + header.packedBytes)
            return false;
        sprites.resize(header.sprites);
        std::memcpy(sprites.data(), bytes.data() + sizeof header, table);
        names = bytes.substr(sizeof header + table, header.nameBytes);
        if (!hasPixels) return true;
        pixels = std::make_unique_for_overwrite<uint32_t[]>(header.pixelBytes / 4);
        const size_t unpacked = ZSTD_decompress(pixels.get(), header.pixelBytes,
                                                bytes.data() + bytes.size() - header.packedBytes, header.packedBytes);
        return unpacked == header.pixelBytes;
    }
};

std::optional<Contents> ReadContents(const std::string& name, bool hasPixels) {
    Contents contents;
    const std::optional<std::string> bytes = Content::Read(name + ".atlas");
    if (bytes && contents.Read(*bytes, hasPixels)) return contents;
    Log::Once(LogLevel::Error, (bytes ? "broken drawings: " : "there are no drawings: ") + name);
    return std::nullopt;
}

struct Reading {
    std::future<std::optional<Contents>> contents;
    double since = World::RealTime();
};
std::unordered_map<std::string, Reading> beingRead;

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

std::shared_ptr<const Atlas> Atlas::Load(std::string_view name) {
    [[maybe_unused]] static const ListenerKey dropsWithScene =
        Scenes::Loaded.Add([](const std::string&) { DropUnused(); });
    const std::string key(name);
    if (const auto known = atlases.find(key); known != atlases.end()) return known->second;

    auto prepared = beingRead.extract(key);
    const std::optional<Contents> contents =
        prepared ? prepared.mapped().contents.get() : ReadContents(key, Textures::AreSeen());
    if (!contents) return nullptr;
    const bool isLasting = IsLasting(name);
    auto atlas = std::make_shared<Atlas>();
    for (const AtlasSprite& from : contents->sprites) {
        int x, y;
        const std::shared_ptr<AtlasPage> page = Place(from, contents->PixelsOf(from), isLasting, x, y);
        Sprite& sprite = atlas->sprites_[contents->names.data() + from.name];
        sprite.texture = page->texture;
        sprite.uv = {float(x) / float(page->width), float(y) / float(page->height),
                     float(from.width) / float(page->width), float(from.height) / float(page->height)};
        sprite.size = Vec2{float(from.width), float(from.height)} * from.unitsPerPixel;
        sprite.pivot = {from.pivotX, from.pivotY};
        sprite.sliceLeft = from.sliceLeft;
        sprite.sliceBottom = from.sliceBottom;
        sprite.sliceRight = from.sliceRight;
        sprite.sliceTop = from.sliceTop;
        if (std::find(atlas->pages_.begin(), atlas->pages_.end(), page) == atlas->pages_.end())
            atlas->pages_.push_back(page);
    }
    atlases[key] = atlas;
    return atlas;
}

void Atlas::Prepare(std::string_view name) {
    const std::string key(name);
    if (atlases.contains(key) || beingRead.contains(key)) return;
    beingRead[key] = {std::async(std::launch::async, ReadContents, key, Textures::AreSeen())};
}

void Atlas::PaintAll() {
    beingRead.clear();
    // What no atlas holds any more stays blank, and must not be found by the next that needs it.
    const auto blank = std::exchange(spots, {});
    for (const auto& [name, atlas] : atlases) {
        const std::optional<Contents> contents = ReadContents(name, true);
        if (!contents) continue;
        for (const AtlasSprite& sprite : contents->sprites) {
            const auto spot = blank.find(sprite.pixelHash);
            const auto page = spot != blank.end() ? spot->second.page.lock() : nullptr;
            if (!page) continue;
            Paint(*page, sprite, contents->PixelsOf(sprite), spot->second.x, spot->second.y);
            spots.insert(*spot);
        }
    }
}

void Atlas::DropUnused() {
    // The scene that is loaded may load the one that needs it. A game that starts again counts from 0.
    constexpr double TO_BE_NEEDED = 5;
    std::erase_if(beingRead,
                  [](const auto& entry) { return std::abs(World::RealTime() - entry.second.since) > TO_BE_NEEDED; });
    std::erase_if(atlases, [](const auto& entry) { return entry.second.use_count() == 1 && !IsLasting(entry.first); });
    std::erase_if(spots, [](const auto& entry) { return entry.second.page.expired(); });
    for (auto* pages : {&lastingPages, &passingPages})
        std::erase_if(*pages, [](const auto& page) { return page.expired(); });
}

void Atlas::MakeRoom() {
    int x, y;
    for (const std::weak_ptr<AtlasPage>& shared : lastingPages)
        if (const auto page = shared.lock(); page && page->FindRoom(LARGEST, LARGEST, x, y)) return;
    sparePage = std::make_shared<AtlasPage>(PAGE, PAGE);
    lastingPages.push_back(sparePage);
}

size_t Atlas::Bytes() {
    return textureBytes;
}

const Sprite* Atlas::Find(std::string_view name) const {
    const auto found = sprites_.find(std::string(name));
    return found == sprites_.end() ? nullptr : &found->second;
}

std::shared_ptr<const Sprite> HoldSprite(std::string_view name) {
    if (const auto place = SpriteIndex().find(std::string(name)); place != SpriteIndex().end()) {
        const std::shared_ptr<const Atlas> atlas = Atlas::Load(place->second);
        if (const Sprite* sprite = atlas ? atlas->Find(name) : nullptr) return {atlas, sprite};
    }
    Log::Once(LogLevel::Error, "there is no drawing called " + std::string(name));
    return {std::shared_ptr<const Atlas>(), &Placeholder()};
}

void PrepareSprite(std::string_view name) {
    if (const auto place = SpriteIndex().find(std::string(name)); place != SpriteIndex().end())
        Atlas::Prepare(place->second);
}

const Sprite& FindSprite(std::string_view name) {
    static std::unordered_set<std::shared_ptr<const Sprite>> found;  // what was once found stays
    return **found.insert(HoldSprite(name)).first;
}

bool HasSprite(std::string_view name) {
    return SpriteIndex().count(std::string(name)) > 0;
}

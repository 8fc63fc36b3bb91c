#include "engine/draw/AtlasPages.h"

#include <algorithm>
#include <cstddef>
#include <unordered_map>
#include <utility>
#include <vector>

namespace {

// Half as high as wide: a page that becomes necessary in the middle of a battle is made in half of the time.
constexpr int PAGE_WIDTH = 2048, PAGE_HEIGHT = 1024;
constexpr int SCREEN_FILLING = 1000;  // higher or wider
constexpr int HIGHEST = 768;          // on a common page: a higher one would seldom find room, and begin a new page
constexpr int LATER = 512;            // wide and high: those that are made while a battle runs
// Pixels that are kept free on the pages of each kind: a portrait comes, or a castle rises a level.
constexpr int ROOM[] = {200'000, 800'000};
constexpr int GAP = 2, COLUMN = 4;

size_t textureBytes = 0;

struct Known {
    std::weak_ptr<AtlasPage> page;
    int x, y;
};
struct Pages {
    std::vector<std::weak_ptr<AtlasPage>> shared;
    std::vector<std::shared_ptr<AtlasPage>> spare;  // have no drawing yet that would hold them
    std::unordered_map<uint64_t, Known> spots;      // by the hash of their pixels

    void Add(int width, int height) {
        shared.push_back(spare.emplace_back(std::make_shared<AtlasPage>(width, height)));
    }
    int FreePixels() const {
        int free = 0;
        for (const std::weak_ptr<AtlasPage>& page : shared)
            if (const auto held = page.lock()) free += held->FreePixels();
        return free;
    }
};
Pages pages[2];
bool isSettled = false;
bool hasTakenRoom = false;  // since KeepRoom has looked

int ColumnsOf(int width) {
    return (width + GAP + COLUMN - 1) / COLUMN;
}

// A page begins with anything, and smoothing reads a pixel beyond the edge: there lies a transparent one, or the
// outermost once more.
std::vector<uint32_t> Framed(const AtlasSprite& sprite, const uint32_t* pixels) {
    const int width = sprite.width, height = sprite.height;
    std::vector<uint32_t> framed(size_t(width + 2) * size_t(height + 2));
    const auto row = [&](int y) { return framed.begin() + std::ptrdiff_t(y) * (width + 2); };
    for (int y = 1; y <= height; ++y) {
        std::copy_n(pixels + std::ptrdiff_t(y - 1) * width, width, row(y) + 1);
        if (!sprite.hasFullEdges) continue;
        row(y)[0] = row(y)[1];
        row(y)[width + 1] = row(y)[width];
    }
    if (sprite.hasFullEdges) {
        std::copy_n(row(1), width + 2, row(0));
        std::copy_n(row(height), width + 2, row(height + 1));
    }
    return framed;
}

void Paint(const AtlasPage& page, const AtlasSprite& sprite, const uint32_t* pixels, int x, int y) {
    const int width = sprite.width, height = sprite.height;
    if (x == 0) return Textures::Update(page.texture, x, y, width, height, reinterpret_cast<const uint8_t*>(pixels));
    Textures::Update(page.texture, x - 1, y - 1, width + 2, height + 2,
                     reinterpret_cast<const uint8_t*>(Framed(sprite, pixels).data()));
}

AtlasPages::Spot TakeSpot(const AtlasSprite& sprite, Pages& on) {
    AtlasPages::Spot spot;
    if (AtlasPages::IsLarge(sprite)) {
        // What fills a screen needs no frame: its edges are that of the field.
        spot.x = spot.y = sprite.width > SCREEN_FILLING || sprite.height > SCREEN_FILLING ? 0 : 1;
        spot.page = std::make_shared<AtlasPage>(sprite.width + 2 * spot.x, sprite.height + 2 * spot.y);
        return spot;
    }
    hasTakenRoom = true;
    for (const std::weak_ptr<AtlasPage>& shared : on.shared) {
        spot.page = shared.lock();
        if (spot.page && spot.page->TakeRoom(sprite.width, sprite.height, spot.x, spot.y)) return spot;
    }
    const bool isLow = isSettled && sprite.width + GAP < LATER && sprite.height + GAP < LATER;
    spot.page =
        isLow ? std::make_shared<AtlasPage>(LATER, LATER) : std::make_shared<AtlasPage>(PAGE_WIDTH, PAGE_HEIGHT);
    spot.page->TakeRoom(sprite.width, sprite.height, spot.x, spot.y);
    on.shared.push_back(spot.page);
    return spot;
}

}  // namespace

AtlasPage::AtlasPage(int width, int height)
    : texture(Textures::Create(width, height, nullptr)),
      width(width),
      height(height),
      filled_(size_t(width / COLUMN), 0) {
    textureBytes += size_t(width) * size_t(height) * 4;
}

AtlasPage::~AtlasPage() {
    Textures::Release(texture);
    textureBytes -= size_t(width) * size_t(height) * 4;
}

// Like bricks dropped from above: each goes where it comes to lie lowest.
bool AtlasPage::FindRoom(int w, int h, int& x, int& y) const {
    const int columns = ColumnsOf(w);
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

bool AtlasPage::TakeRoom(int w, int h, int& x, int& y) {
    if (!FindRoom(w, h, x, y)) return false;
    std::fill_n(filled_.begin() + x / COLUMN, ColumnsOf(w), y - 1 + h + GAP);
    return true;
}

int AtlasPage::FreePixels() const {
    return (height - *std::ranges::max_element(filled_)) * width;
}

namespace AtlasPages {

bool IsLarge(const AtlasSprite& sprite) {
    constexpr int LARGEST_AREA = 600 * 500;
    return sprite.width > SCREEN_FILLING || sprite.height > HIGHEST || sprite.width * sprite.height > LARGEST_AREA;
}

Spot Find(const AtlasSprite& sprite, Kind kind) {
    const auto& spots = pages[size_t(kind)].spots;
    const auto known = spots.find(sprite.pixelHash);
    auto page = known != spots.end() ? known->second.page.lock() : nullptr;
    return page ? Spot{std::move(page), known->second.x, known->second.y} : Spot{};
}

Spot Place(const AtlasSprite& sprite, const uint32_t* pixels, Kind kind) {
    Pages& on = pages[size_t(kind)];
    Spot spot = TakeSpot(sprite, on);
    if (pixels) Paint(*spot.page, sprite, pixels, spot.x, spot.y);
    on.spots[sprite.pixelHash] = {spot.page, spot.x, spot.y};
    return spot;
}

void MakeRoom() {
    for (const size_t kind : {0, 1})
        while (pages[kind].FreePixels() < ROOM[kind]) pages[kind].Add(LATER, LATER);
    isSettled = true;
}

void KeepRoom() {
    if (!isSettled || !std::exchange(hasTakenRoom, false)) return;
    for (const size_t kind : {0, 1}) {
        if (pages[kind].FreePixels() >= ROOM[kind]) continue;
        pages[kind].Add(LATER, LATER);
        hasTakenRoom = true;  // the next frame may add another
        return;
    }
}

void ForgetUnused() {
    isSettled = false;
    for (Pages& on : pages) {
        on.spare.clear();
        std::erase_if(on.spots, [](const auto& entry) { return entry.second.page.expired(); });
        std::erase_if(on.shared, [](const auto& page) { return page.expired(); });
    }
}

size_t Bytes() {
    return textureBytes;
}

void ForgetAll() {
    for (Pages& on : pages) on.spots.clear();
}

void Repaint(const AtlasSprite& sprite, const uint32_t* pixels, const Spot& spot, Kind kind) {
    Paint(*spot.page, sprite, pixels, spot.x, spot.y);
    pages[size_t(kind)].spots[sprite.pixelHash] = {spot.page, spot.x, spot.y};
}

}  // namespace AtlasPages

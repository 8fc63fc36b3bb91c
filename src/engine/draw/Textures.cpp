#include "engine/draw/Textures.h"

#include <algorithm>
#include <cassert>
#include <vector>

namespace {
Textures::Device* device = nullptr;
// Never destroyed: atlases give their textures back while the program ends.
std::vector<Vec2>& sizes = *new std::vector<Vec2>{{1, 1}};  // by id; the first is plain white
std::vector<TextureId>& released = *new std::vector<TextureId>;
}  // namespace

namespace Textures {

void SetDevice(Device* newDevice) {
    device = newDevice;
    // A new screen knows the textures of the one before, but not what was in them.
    for (size_t id = 1; device && id < sizes.size(); ++id) {
        if (sizes[id].x <= 0) continue;
        device->CreateTexture(TextureId(id), int(sizes[id].x), int(sizes[id].y));
        Clear(TextureId(id));
    }
}

bool HasDevice() {
    return device != nullptr;
}
bool AreSeen() {
    return device != nullptr && device->IsSeen();
}

TextureId Create(int width, int height, const uint8_t* pixels) {
    const bool isNew = released.empty();
    const TextureId id = isNew ? TextureId(sizes.size()) : released.back();
    if (device) device->CreateTexture(id, width, height);  // throws when there is no room: then the id stays free
    isNew ? void(sizes.emplace_back()) : released.pop_back();
    sizes[size_t(id)] = {float(width), float(height)};
    if (pixels) Update(id, 0, 0, width, height, pixels);
    return id;
}

void Clear(TextureId id) {
    constexpr int STRIP = 32;
    const int width = int(Size(id).x), height = int(Size(id).y);
    const std::vector<uint8_t> clear(size_t(width) * STRIP * 4);
    for (int y = 0; y < height; y += STRIP) Update(id, 0, y, width, std::min(STRIP, height - y), clear.data());
}

void Update(TextureId id, int x, int y, int width, int height, const uint8_t* pixels) {
    assert(id > 0 && x >= 0 && y >= 0 && float(x + width) <= Size(id).x && float(y + height) <= Size(id).y);
    if (device) device->UpdateTexture(id, x, y, width, height, pixels);
}

void Release(TextureId id) {
    assert(id > 0 && Size(id).x > 0);
    if (device) device->ReleaseTexture(id);
    sizes[size_t(id)] = {};
    released.push_back(id);
}

Vec2 Size(TextureId id) {
    return sizes.at(size_t(id));
}

}  // namespace Textures

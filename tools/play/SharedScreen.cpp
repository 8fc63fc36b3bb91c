/*
 * Keeps one offscreen Screen for the process, and before that a texture device that holds pixels
 * in plain memory. MayNeedSharedScreen sets the plain device only if there is none yet.
 * SharedScreen makes the real screen, moves the waiting pixels to it and has the atlas painted;
 * asked again for the same size, it returns the screen it has.
 */
#include "SharedScreen.h"

#include <cstdlib>
#include <cstring>
#include <memory>
#include <unordered_map>

#include "engine/draw/Atlas.h"
#include "engine/draw/Textures.h"

namespace {

class PlainMemory final : public Textures::Device {
public:
    void CreateTexture(TextureId id, int width, int height) override {
        // What nobody writes to costs nothing.
        textures_[id] = {width, height, Bytes(std::calloc(size_t(width) * size_t(height), 4))};
    }
    void UpdateTexture(TextureId id, int x, int y, int width, int height, const uint8_t* pixels) override {
        const Texture& texture = textures_.at(id);
        // Rows are copied one by one because the pixels are packed at the width of the patch, but
        // the texture steps by its own. In a texture 100 wide, a patch at 10, 2 begins at byte 4 *
        // (2 * 100 + 10) = 840.
        for (int row = 0; row < height; ++row)
            std::memcpy(
                static_cast<uint8_t*>(texture.bytes.get()) + 4 * (size_t(y + row) * size_t(texture.width) + size_t(x)),
                pixels + 4 * size_t(row) * size_t(width), 4 * size_t(width));
    }
    void ReleaseTexture(TextureId id) override { textures_.erase(id); }
    bool IsSeen() const override { return false; }

    void MoveToScreen() const {
        for (const auto& [id, texture] : textures_)
            Textures::Update(id, 0, 0, texture.width, texture.height, static_cast<uint8_t*>(texture.bytes.get()));
    }

private:
    struct Free {
        void operator()(void* bytes) const { std::free(bytes); }
    };
    using Bytes = std::unique_ptr<void, Free>;
    struct Texture {
        int width, height;
        Bytes bytes;
    };
    std::unordered_map<TextureId, Texture> textures_;
};

// Never destroyed: drawings are given back while the program ends.
auto& screen = *new std::unique_ptr<Screen>;
auto& waiting = *new std::unique_ptr<PlainMemory>;

}  // namespace

void MayNeedSharedScreen() {
    if (Textures::HasDevice()) return;
    screen.reset();
    waiting = std::make_unique<PlainMemory>();
    Textures::SetDevice(waiting.get());
}

Screen& SharedScreen(Vec2 size) {
    MayNeedSharedScreen();
    if (screen && screen->Pixels() == size) return *screen;
    screen.reset();
    screen = std::make_unique<Screen>(Screen::Offscreen, size);
    // The new screen must exist before the pixels move, and the plain memory may go only after
    // they have.
    if (waiting) waiting->MoveToScreen();
    waiting.reset();
    Atlas::PaintAll();
    return *screen;
}

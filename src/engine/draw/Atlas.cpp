#include "engine/draw/Atlas.h"

#include <string>

#include "engine/core/Log.h"
#include "engine/draw/Textures.h"

namespace {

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

}  // namespace

const Sprite& FindSprite(std::string_view name) {
    Log::Once(LogLevel::Error, "there is no drawing called " + std::string(name));
    return Placeholder();
}

bool HasSprite(std::string_view) { return false; }

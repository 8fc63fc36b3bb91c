// Drawings by name, and atlases: the sprites of one file, loaded when something first needs them. All small sprites lie
// together in a few big textures, so that a whole battle is drawn in a few strokes.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/draw/DrawList.h"

// A drawing of the interface. It may be kept for good: its pixels come into the graphics memory when it is first drawn,
// leave that with the screen that needed them, and come back. A missing one is a placeholder that is seen, and logged
// once.
const Sprite& FindSprite(std::string_view name);
// The same for scenery, which is large: it stays only while somebody holds it.
std::shared_ptr<const Sprite> HoldSprite(std::string_view name);
void PrepareSprite(std::string_view name);  // see Atlas::Prepare
bool HasSprite(std::string_view name);

class Atlas {
public:
    // By its file's name below the content folder: "art/swordman/red". Null, and logged once, when it is missing.
    static std::shared_ptr<const Atlas> Load(std::string_view name);
    // Reads it on another thread, so that it costs no frame when it is loaded a little later.
    static void Prepare(std::string_view name);
    // The same for all of the interface that the scene's file names, a few a frame; they come into the graphics memory,
    // too. Happens by itself when the scene is there, but may begin earlier.
    static void PrepareScene(std::string_view scene);
    static void PaintAll();    // for a screen that came after them
    static void DropUnused();  // forgets the atlases that nobody holds: whenever a scene has been loaded
    static void PutAway();     // the pixels of the whole interface: a great screen ends, and most was only seen there
    static void PutAway(std::string_view sprite);  // one that will not be seen for long; small ones stay
    static void MakeRoom();  // a new texture takes longer than a frame has: makes one now, if it may soon be needed
    static size_t Bytes();   // of all textures

    const Sprite* Find(std::string_view name) const;  // null when it has none

    // From here down, a sprite's texture is the number of one whose pixels are away. So a copy knows it, too.
    static constexpr TextureId AWAY = -2;
    static void BringBack(const Sprite& sprite);

private:
    struct Drawing;
    static void LoadWanted();
    static std::shared_ptr<Drawing> DrawingOf(const std::string& sprite);
    static std::vector<Drawing*>& Numbered();
    static void Leave(Drawing& drawing);
    void Show(Drawing& drawing, const uint32_t* pixels) const;

    std::string name_, pixelFile_;
    std::unordered_map<std::string, std::shared_ptr<Drawing>> drawings_;
};

// Whoever reads a sprite's texture asks for it like this.
inline const Sprite& Shown(const Sprite& sprite) {
    if (sprite.texture <= Atlas::AWAY) Atlas::BringBack(sprite);
    return sprite;
}

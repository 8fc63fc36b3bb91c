// Drawings by name, and atlases: the sprites of one file, loaded when something first needs them. All small sprites lie
// together in a few big textures, so that a whole battle is drawn in a few strokes.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/draw/DrawList.h"

// A drawing of the interface. Lives as long as the program. A missing one is a placeholder that is seen, and logged
// once.
const Sprite& FindSprite(std::string_view name);
// The same for scenery, which is large: it stays only while somebody holds it.
std::shared_ptr<const Sprite> HoldSprite(std::string_view name);
void PrepareSprite(std::string_view name);  // see Atlas::Prepare
bool HasSprite(std::string_view name);

class AtlasPage;

class Atlas {
public:
    // By its file's name below the content folder: "art/swordman/red". Null, and logged once, when it is missing.
    static std::shared_ptr<const Atlas> Load(std::string_view name);
    // Reads it on another thread, so that it costs no frame when it is loaded a little later.
    static void Prepare(std::string_view name);
    static void PaintAll();    // for a screen that came after them
    static void DropUnused();  // forgets the atlases that nobody holds: whenever a scene has been loaded
    // A new texture takes longer than a frame has: makes one now, if the next drawings of the interface might need it.
    static void MakeRoom();
    static size_t Bytes();  // of all textures

    const Sprite* Find(std::string_view name) const;  // null when it has none

private:
    std::unordered_map<std::string, Sprite> sprites_;
    std::vector<std::shared_ptr<AtlasPage>> pages_;
};

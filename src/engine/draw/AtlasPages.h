// The textures that drawings lie on: all small ones together in a few big pages. Only Atlas uses this.
#pragma once

#include <memory>

#include "engine/draw/AtlasFile.h"
#include "engine/draw/Textures.h"

class AtlasPage {
public:
    AtlasPage(int width, int height);
    ~AtlasPage();
    AtlasPage(const AtlasPage&) = delete;
    AtlasPage& operator=(const AtlasPage&) = delete;

    bool FindRoom(int w, int h, int& x, int& y) const;
    bool TakeRoom(int w, int h, int& x, int& y);
    int FreePixels() const;  // below all that lies there

    const TextureId texture;
    const int width, height;

private:
    std::vector<int> filled_;  // up to where, from the top, for each column
};

namespace AtlasPages {
// They come and go at different times: on common pages, one icon would hold a whole page of scenery.
enum class Kind { Interface, Scenery };

struct Spot {
    std::shared_ptr<AtlasPage> page;  // stays as long as somebody holds it
    int x = 0, y = 0;
};
bool IsLarge(const AtlasSprite& sprite);  // has a texture of its own, which also goes by itself
// Where the same pixels lie already, if they do.
Spot Find(const AtlasSprite& sprite, Kind kind);
// Without pixels a drawing is only given its place.
Spot Place(const AtlasSprite& sprite, const uint32_t* pixels, Kind kind);
void MakeRoom();      // for what comes unannounced: a screen is there, with all that it needs at once
void KeepRoom();      // in each frame from then on: a new page takes long, so a little is added before it lacks
void ForgetUnused();  // a new screen begins
size_t Bytes();

// For a screen that comes after the drawings: all are blank, until each is painted where it lies.
void ForgetAll();
void Repaint(const AtlasSprite& sprite, const uint32_t* pixels, const Spot& spot, Kind kind);
}  // namespace AtlasPages

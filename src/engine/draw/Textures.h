// Pictures in the graphics memory. Without a screen they have a size and nothing else. Main thread only.
#pragma once

#include "engine/draw/DrawList.h"

namespace Textures {
// Pixels: premultiplied RGBA, first row at the top. None: it begins with anything, and making it costs little.
TextureId Create(int width, int height, const uint8_t* pixels);
void Clear(TextureId id);  // to transparent
void Update(TextureId id, int x, int y, int width, int height, const uint8_t* pixels);
void Release(TextureId id);
Vec2 Size(TextureId id);

// What the platform puts behind it. It has to be there before the first texture is made.
class Device {
public:
    virtual ~Device() = default;
    virtual void CreateTexture(TextureId id, int width, int height) = 0;  // what it holds is not said
    virtual void UpdateTexture(TextureId id, int x, int y, int width, int height, const uint8_t* pixels) = 0;
    virtual void ReleaseTexture(TextureId id) = 0;
    virtual bool IsSeen() const { return true; }  // false: drawings that can be read again may be left out
};
void SetDevice(Device* device);
bool HasDevice();
bool AreSeen();
}  // namespace Textures

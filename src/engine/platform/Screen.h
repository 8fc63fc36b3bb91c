// The window, or a picture without one, and the renderer that fills it.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/draw/Batches.h"
#include "engine/draw/DrawList.h"
#include "engine/draw/Textures.h"

struct SDL_Renderer;
struct SDL_Texture;
struct SDL_Window;

// Opaque pixels, three bytes each, first row at the top.
struct Bitmap {
    int width = 0, height = 0;
    std::vector<uint8_t> pixels;

    Bitmap() = default;
    Bitmap(int width, int height) : width(width), height(height), pixels(size_t(width) * size_t(height) * 3) {}
    uint8_t* At(int x, int y) { return &pixels[(size_t(y) * size_t(width) + size_t(x)) * 3]; }
    const uint8_t* At(int x, int y) const { return const_cast<Bitmap*>(this)->At(x, y); }
    bool Save(const std::string& pngFile) const;  // says whether that went well
};

class Screen : private Textures::Device {
public:
    enum Kind { Window, Offscreen };
    // Throws with one clear line when there is no display or no way to draw on it.
    Screen(Kind kind, Vec2 pixels, const std::string& title = "Crestfall");
    ~Screen() override;
    Screen(const Screen&) = delete;

    Vec2 Pixels() const;  // zero while the window is minimised
    void Draw(const DrawList& list);
    void Present();
    // What was drawn since the last Present.
    Bitmap Read() const;

    SDL_Window* window() const { return window_; }

private:
    void CreateTexture(TextureId id, int width, int height) override;
    void UpdateTexture(TextureId id, int x, int y, int width, int height, const uint8_t* pixels) override;
    void ReleaseTexture(TextureId id) override;
    void SetColor(Color color);
    void LeaveBands(const DrawList& list);
    void DrawPass(const DrawList& list, int pass);
    SDL_Texture* GroupsTexture(int pass, Vec2 pixels);

    const bool isOffscreen_;
    SDL_Window* window_ = nullptr;
    SDL_Renderer* renderer_ = nullptr;
    std::vector<SDL_Texture*> textures_;  // by id
    SDL_Texture* groups_[DrawList::PASSES] = {};
    Batches batches_;
    int picturesToClear_ = 0;  // since a texture was released
};

#include "engine/platform/Screen.h"

#include <SDL.h>
#include <png.h>

#include <algorithm>
#include <cmath>
#include <stdexcept>
#include <utility>

#include "engine/core/Heap.h"
#include "engine/platform/QuietErrors.h"

namespace {

SDL_BlendMode Premultiplied() {
    static const SDL_BlendMode mode =
        SDL_ComposeCustomBlendMode(SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD,
                                   SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD);
    return mode;
}

// Keeps of what is there as much as the mask is opaque.
SDL_BlendMode Masking() {
    static const SDL_BlendMode mode =
        SDL_ComposeCustomBlendMode(SDL_BLENDFACTOR_ZERO, SDL_BLENDFACTOR_SRC_ALPHA, SDL_BLENDOPERATION_ADD,
                                   SDL_BLENDFACTOR_ZERO, SDL_BLENDFACTOR_SRC_ALPHA, SDL_BLENDOPERATION_ADD);
    return mode;
}

[[noreturn]] void Fail(const std::string& what) {
    throw std::runtime_error(what + " (" + SDL_GetError() + ")");
}

constexpr Vec2 USUAL_SIZE{1600, 900};

// The room that a window and its frame have on the desktop. None is known before the window is shown.
SDL_Rect RoomInside(SDL_Window* window) {
    SDL_Rect room{0, 0, int(USUAL_SIZE.x), int(USUAL_SIZE.y)};
    SDL_GetDisplayUsableBounds(window ? SDL_GetWindowDisplayIndex(window) : 0, &room);
    int top = 0, left = 0, bottom = 0, right = 0;
    if (window) SDL_GetWindowBordersSize(window, &top, &left, &bottom, &right);
    // Twice, because some desktops put the frame to where the window is sent.
    return {room.x + left, room.y + top, room.w - 2 * (left + right), room.h - 2 * (top + bottom)};
}

// In the same shape, but no larger than there is room for. Nothing was asked for: two thirds of the room.
Vec2 FitInto(const SDL_Rect& room, Vec2 pixels) {
    constexpr float PART = 2.0f / 3;
    const auto fit = [&](Vec2 shape) { return std::min(float(room.w) / shape.x, float(room.h) / shape.y); };
    if (pixels.x > 0) return pixels * std::min(1.0f, fit(pixels));
    const float area = float(room.w) * float(room.h) * PART;
    return USUAL_SIZE * std::min(fit(USUAL_SIZE), std::sqrt(area / (USUAL_SIZE.x * USUAL_SIZE.y)));
}

// What a title bar takes is known only now.
void FitOnDesktop(SDL_Window* window, Vec2 pixels) {
    constexpr Uint32 LONGEST_WAIT = 200;  // milliseconds for the desktop to frame the window
    const Uint32 start = SDL_GetTicks();
    for (int top = 0; top == 0 && SDL_GetTicks() - start < LONGEST_WAIT; SDL_Delay(5)) {
        SDL_PumpEvents();
        if (SDL_GetWindowBordersSize(window, &top, nullptr, nullptr, nullptr) != 0) break;
    }
    const SDL_Rect room = RoomInside(window);
    const Vec2 size = FitInto(room, pixels);
    SDL_SetWindowSize(window, int(size.x), int(size.y));
    SDL_SetWindowPosition(window, room.x + (room.w - int(size.x)) / 2, room.y + (room.h - int(size.y)) / 2);
}

}  // namespace

Screen::Screen(Kind kind, Vec2 pixels, const std::string& title) : isOffscreen_(kind == Offscreen) {
    SDL_SetHint(SDL_HINT_RENDER_SCALE_QUALITY, "linear");
    SDL_SetHint(SDL_HINT_RENDER_BATCHING, "1");
    SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0");
    SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");  // until the game asks for more
    if (kind == Offscreen) {
        SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
        SDL_SetHint(SDL_HINT_RENDER_DRIVER, "opengles2");
    }
    const auto begin = [] {
        const QuietErrors quiet;
        return SDL_InitSubSystem(SDL_INIT_VIDEO) == 0;
    };
    if (!begin()) Fail("There is no display to open a window on.");
    // Without a display SDL quietly falls back on drivers that show nothing.
    const std::string driver = SDL_GetCurrentVideoDriver();
    if (kind == Window && (driver == "dummy" || driver == "offscreen"))
        throw std::runtime_error(
            "There is no display to open a window on. Start the game on a desktop, or set DISPLAY.");
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);  // what is drawn later lies over the rest
    const Vec2 first = kind == Window ? FitInto(RoomInside(nullptr), pixels) : pixels.x > 0 ? pixels : USUAL_SIZE;
    window_ =
        SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, int(first.x), int(first.y),
                         kind == Offscreen ? SDL_WINDOW_HIDDEN : SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    if (window_ == nullptr) Fail("The window could not be opened.");
    if (kind == Window) FitOnDesktop(window_, pixels);
    renderer_ = SDL_CreateRenderer(
        window_, -1,
        SDL_RENDERER_ACCELERATED | SDL_RENDERER_TARGETTEXTURE | (kind == Window ? SDL_RENDERER_PRESENTVSYNC : 0));
    if (renderer_ == nullptr) Fail("This display cannot be drawn on: OpenGL is missing.");
    // Below that nothing can be read or hit. Before the renderer came, SDL would forget it.
    if (kind == Window) SDL_SetWindowMinimumSize(window_, 640, 360);
    SDL_SetRenderDrawBlendMode(renderer_, Premultiplied());
    textures_.push_back(nullptr);
    Heap::PrepareForDrawing();
    Textures::SetDevice(this);
}

Screen::~Screen() {
    Textures::SetDevice(nullptr);
    SDL_DestroyRenderer(renderer_);  // its textures go with it
    SDL_DestroyWindow(window_);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

Vec2 Screen::Pixels() const {
    int width = 0, height = 0;
    if (SDL_GetWindowFlags(window_) & SDL_WINDOW_MINIMIZED) return {};
    SDL_GetRendererOutputSize(renderer_, &width, &height);
    return {float(width), float(height)};
}

void Screen::CreateTexture(TextureId id, int width, int height) {
    if (size_t(id) >= textures_.size()) textures_.resize(size_t(id) + 1);
    SDL_Texture* texture =
        SDL_CreateTexture(renderer_, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_STATIC, width, height);
    if (texture == nullptr)
        Fail("The graphics memory has no room for a picture of " + std::to_string(width) + " x " +
             std::to_string(height) + ".");
    SDL_SetTextureBlendMode(texture, Premultiplied());
    textures_[size_t(id)] = texture;
}

void Screen::UpdateTexture(TextureId id, int x, int y, int width, int height, const uint8_t* pixels) {
    const SDL_Rect area{x, y, width, height};
    SDL_UpdateTexture(textures_[size_t(id)], &area, pixels, width * 4);
}

void Screen::ReleaseTexture(TextureId id) {
    SDL_DestroyTexture(textures_[size_t(id)]);
    textures_[size_t(id)] = nullptr;
    picturesToClear_ = 3;
}

SDL_Texture* Screen::GroupsTexture(int pass, Vec2 pixels) {
    SDL_Texture*& texture = groups_[pass];
    int width = 0, height = 0;
    if (texture) SDL_QueryTexture(texture, nullptr, nullptr, &width, &height);
    if (width == int(pixels.x) && height == int(pixels.y)) return texture;
    if (texture) SDL_DestroyTexture(texture);
    texture =
        SDL_CreateTexture(renderer_, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_TARGET, int(pixels.x), int(pixels.y));
    SDL_SetTextureBlendMode(texture, Premultiplied());
    return texture;
}

void Screen::Draw(const DrawList& list) {
    // A driver may keep a released texture until the queue that last drew with it is filled again, and each pass has
    // a few.
    const bool clearsAll = picturesToClear_ > 0;
    picturesToClear_ -= clearsAll;
    for (int pass = DrawList::PASSES - 1; pass >= 0; --pass) {
        // Made with the first picture: not in the frame in which something first fades.
        SDL_Texture* target = pass > 0 ? GroupsTexture(pass, list.Pixels()) : nullptr;
        if (pass > 0 && list.Commands(pass).empty() && !clearsAll) continue;
        SDL_SetRenderTarget(renderer_, target);
        const bool hasBands = pass == 0 && list.Pixels() != Pixels();
        SetColor(pass > 0 ? Color{0, 0, 0, 0} : hasBands ? Color::Hex(0x0D0F2E) : list.background);
        SDL_RenderClear(renderer_);
        if (hasBands) LeaveBands(list);
        DrawPass(list, pass);
    }
    SDL_RenderSetViewport(renderer_, nullptr);
}

void Screen::SetColor(Color color) {
    const auto byte = [](float part) { return Uint8(part * 255); };
    SDL_SetRenderDrawColor(renderer_, byte(color.r), byte(color.g), byte(color.b), byte(color.a));
}

// The window is longer than its picture, which stands in the middle.
void Screen::LeaveBands(const DrawList& list) {
    const Vec2 size = list.Pixels(), margin = (Pixels() - size) / 2;
    const SDL_Rect area{int(margin.x), int(margin.y), int(size.x), int(size.y)};
    SDL_RenderSetViewport(renderer_, &area);
    SetColor(list.background);
    SDL_RenderFillRect(renderer_, nullptr);
}

void Screen::DrawPass(const DrawList& list, int pass) {
    const DrawList::Area whole{0, 0, int(list.Pixels().x), int(list.Pixels().y)};
    DrawList::Area clip = whole;
    for (const DrawList::Command& command : batches_.Arrange(list, pass)) {
        if (command.clip != clip) {
            clip = command.clip;
            const SDL_Rect area{clip.left, clip.top, clip.right - clip.left, clip.bottom - clip.top};
            SDL_RenderSetClipRect(renderer_, clip == whole ? nullptr : &area);
        }
        SDL_Texture* texture = command.texture < 0 ? groups_[-command.texture] : textures_[size_t(command.texture)];
        if (command.isMask && texture) SDL_SetTextureBlendMode(texture, Masking());
        const Vertex* vertices = list.Vertices().data() + command.firstVertex;
        SDL_RenderGeometryRaw(renderer_, texture, &vertices->position.x, sizeof(Vertex),
                              reinterpret_cast<const SDL_Color*>(&vertices->r), sizeof(Vertex), &vertices->uv.x,
                              sizeof(Vertex), int(command.vertexCount), list.Indices().data() + command.firstIndex,
                              int(command.indexCount), sizeof(int));
        if (command.isMask && texture) SDL_SetTextureBlendMode(texture, Premultiplied());
    }
    SDL_RenderSetClipRect(renderer_, nullptr);
}

void Screen::Present() {
    SDL_RenderPresent(renderer_);
    if (!isOffscreen_) return;
    // No display sets the pace: the driver would go on collecting frames that are not drawn yet. Reading waits for
    // them.
    const SDL_Rect onePixel{0, 0, 1, 1};
    uint8_t pixel[4];
    SDL_RenderReadPixels(renderer_, &onePixel, SDL_PIXELFORMAT_RGBA32, pixel, sizeof pixel);
}

Bitmap Screen::Read() const {
    const Vec2 size = Pixels();
    Bitmap image(int(size.x), int(size.y));
    SDL_RenderReadPixels(renderer_, nullptr, SDL_PIXELFORMAT_RGB24, image.pixels.data(), image.width * 3);
    return image;
}

bool Bitmap::Save(const std::string& pngFile) const {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = png_uint_32(width);
    image.height = png_uint_32(height);
    image.format = PNG_FORMAT_RGB;
    image.flags = PNG_IMAGE_FLAG_FAST;  // our flat art also becomes half as large this way
    return png_image_write_to_file(&image, pngFile.c_str(), false, pixels.data(), 0, nullptr);
}

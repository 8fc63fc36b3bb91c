// What a frame's picture consists of. Components add to it; only the platform turns it into pixels.
#pragma once

#include <cstdint>
#include <cstring>
#include <span>
#include <vector>

#include "engine/core/Math.h"

using TextureId = int;  // 0: plain white

// Colours are premultiplied; an alpha of 0 with colour glows. So glowing and normal sprites share a batch.
struct Vertex {
    Vec2 position;
    uint8_t r = 255, g = 255, b = 255, a = 255;
    Vec2 uv;

    // Rounding may carry uv past the edge, which the renderer refuses.
    void Set(Vec2 where, uint32_t packedColor, Vec2 onTexture) {
        position = where;
        std::memcpy(&r, &packedColor, sizeof packedColor);
        uv = {Clamp01(onTexture.x), Clamp01(onTexture.y)};
    }
};

// An upright picture in an area whose y goes up.
inline void SetQuad(Vertex* corners, const Affine& toPixels, Rect area, Rect uv, uint32_t packedColor) {
    corners[0].Set(toPixels * Vec2{area.x, area.yMax()}, packedColor, {uv.x, uv.y});
    corners[1].Set(toPixels * Vec2{area.xMax(), area.yMax()}, packedColor, {uv.xMax(), uv.y});
    corners[2].Set(toPixels * Vec2{area.xMax(), area.y}, packedColor, {uv.xMax(), uv.yMax()});
    corners[3].Set(toPixels * Vec2{area.x, area.y}, packedColor, {uv.x, uv.yMax()});
}

// A piece of an atlas, drawn around its pivot. Units are design pixels.
struct Sprite {
    TextureId texture = 0;
    Rect uv{0, 0, 1, 1};  // y goes down, as in the picture file
    Vec2 size;            // as drawn, in design pixels
    Vec2 pivot;           // from the lower left corner of the piece, in design pixels
    float sliceLeft = 0, sliceBottom = 0, sliceRight = 0, sliceTop = 0;  // nine-slice borders
};

class DrawList {
public:
    // Empties the list for a picture of this size. Everything keeps its memory.
    void Begin(Vec2 pixels);
    Color background{0, 0, 0, 1};  // where nothing is drawn

    // What is added is placed in the units of the innermost view: the canvas for the UI, the world for the field.
    void PushView(const Affine& toPixels);
    void PopView() { views_.pop_back(); }
    const Affine& View() const { return views_.back(); }
    // Everything added is multiplied by these, innermost and outer ones: for what fades or is tinted as a whole.
    void PushTint(Color tint);
    void PopTint() { tints_.pop_back(); }
    const Color& Tint() const { return tints_.back(); }

    void Add(const Sprite& sprite, const Affine& place, Color tint = {}, bool glow = false);
    // Only a piece of it: from and to are fractions of its size, lower left to upper right.
    void AddPart(const Sprite& sprite, const Affine& place, Vec2 from, Vec2 to, Color tint = {}, bool glow = false);
    // Stretched to the size, its borders kept. The place is that of the lower left corner.
    void AddSliced(const Sprite& sprite, const Affine& place, Vec2 size, Color tint = {});
    void AddRect(Rect rect, const Affine& place, Color color);
    void AddLine(Vec2 from, Vec2 to, float width, Color color);
    // Room for so many quads of one texture, to be filled in place: four vertices each, around the quad, in pixels of
    // the picture (see View), uv within 0 to 1. For particles and text.
    Vertex* AddQuads(TextureId texture, size_t count) { return AddQuads(texture, count, false); }
    // The tint as the four bytes of a vertex, with all that was pushed.
    uint32_t Packed(Color tint, bool glow = false) const;

    // In units of the view; nested ones are cut to what is left of the outer.
    void PushClip(Rect rect);
    void PopClip() { clips_.pop_back(); }
    // All until End is drawn into a shared texture first and then as one picture with this alpha, or under a mask that
    // is stretched over an area of the view; outside of the area nothing is seen.
    void BeginGroup(float alpha, const Sprite* mask = nullptr, Rect maskArea = {});
    void EndGroup();

    // What is open now. Going back closes all that was opened since: a painter that failed harms no other.
    struct Level {
        size_t views, tints, clips, groups;
    };
    Level Now() const { return {views_.size(), tints_.size(), clips_.size(), groups_.size()}; }
    void GoBack(const Level& level);

    // An area of pixels, y down.
    struct Area {
        int left = 0, top = 0, right = 0, bottom = 0;
        bool IsEmpty() const { return left >= right || top >= bottom; }
        bool operator==(const Area&) const = default;
        Area CutTo(const Area& other) const;
    };
    struct Command {
        TextureId texture;  // below 0: the shared texture of that pass, -1 that of pass 1
        bool isMask;        // its alpha multiplies what is there
        uint32_t firstVertex, vertexCount;
        uint32_t firstIndex, indexCount;  // they count from firstVertex
        Area clip;
    };
    // Pass 0 is the picture, pass 1 the shared texture with its groups, pass 2 that of groups within groups. The
    // deepest is drawn first, so that the target changes once for each pass in use.
    static constexpr int PASSES = 3;
    const std::vector<Vertex>& Vertices() const { return vertices_; }
    const std::vector<int>& Indices() const { return indices_; }
    const std::vector<Command>& Commands(int pass) const { return commands_[pass]; }
    Vec2 Pixels() const { return pixels_; }

private:
    struct Group {
        float alpha;
        Sprite mask;
        Area maskArea;
        bool hasMask, isFlat;  // flat: no pass deeper is left, its parts fade one by one
        size_t firstCommand;
    };
    struct Triangles {
        Vertex* vertices;
        int* indices;
        int first;  // what the index of the first vertex is
    };
    Triangles AddTriangles(TextureId texture, size_t vertexCount, size_t indexCount, bool isMask = false);
    Vertex* AddQuads(TextureId texture, size_t count, bool isMask);
    void AddQuad(TextureId texture, const Affine& toPixels, Rect area, Rect uv, uint32_t color);
    void AddPixelQuad(TextureId texture, const Area& area, Rect uv, uint32_t color, bool isMask = false);
    bool FindSlot(int pass, int width, int height, int& x, int& y);

    Vec2 pixels_;
    std::vector<Vertex> vertices_;
    std::vector<int> indices_;
    std::vector<Command> commands_[PASSES];
    std::vector<Affine> views_;
    std::vector<Color> tints_;
    std::vector<Area> clips_;
    std::vector<Group> groups_;
    int pass_ = 0;
    struct Shelf {
        int x, y, height;
    } shelves_[PASSES] = {};
};

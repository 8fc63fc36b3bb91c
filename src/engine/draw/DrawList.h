// What a frame's picture consists of. Components add to it; only the platform turns it into pixels.
#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/core/Math.h"

using TextureId = int;  // 0: plain white

// Colours are premultiplied; an alpha of 0 with colour glows. So glowing and normal sprites share a batch.
struct Vertex {
    Vec2 position;
    uint8_t r = 255, g = 255, b = 255, a = 255;
    Vec2 uv;
};

// A piece of an atlas, drawn around its pivot. Units are design pixels.
struct Sprite {
    TextureId texture = 0;
    Rect uv{0, 0, 1, 1};
    Vec2 size;              // as drawn, in design pixels
    Vec2 pivot;             // from the lower left corner of the piece, in design pixels
    float sliceLeft = 0, sliceBottom = 0, sliceRight = 0, sliceTop = 0;  // nine-slice borders
};

class DrawList {
public:
    void Clear();
    void Add(const Sprite& sprite, const Affine& place, Color tint = {}, bool glow = false);
    void AddSliced(const Sprite& sprite, const Affine& place, Vec2 size, Color tint = {});
    void AddMesh(TextureId texture, std::span<const Vertex> vertices, std::span<const uint16_t> indices, const Affine& place);
    void AddRect(Rect rect, const Affine& place, Color color);
    void AddLine(Vec2 from, Vec2 to, float width, Color color);

    // In screen units; nested ones are cut to what is left of the outer.
    void PushClip(Rect rect);
    void PopClip();
    // All until End is drawn into a shared texture first and then as one picture with this alpha, or under a mask.
    void BeginGroup(float alpha, const Sprite* mask = nullptr, Rect maskArea = {});
    void EndGroup();

    struct Command {
        enum Kind { Triangles, Clip, NoClip, GroupBegin, GroupEnd } kind;
        TextureId texture;
        uint32_t firstIndex, indexCount;
        Rect clip;
        float alpha;
    };
    const std::vector<Vertex>& Vertices() const { return vertices_; }
    const std::vector<uint32_t>& Indices() const { return indices_; }
    const std::vector<Command>& Commands() const { return commands_; }

private:
    std::vector<Vertex> vertices_;
    std::vector<uint32_t> indices_;
    std::vector<Command> commands_;
    std::vector<Rect> clips_;
};

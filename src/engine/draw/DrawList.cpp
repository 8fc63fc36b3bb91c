/*
 * Turns sprites, rectangles and lines into vertices, indices and commands, with the top of the
 * view, tint and clip stacks applied as they are added. AddTriangles is where commands begin or
 * grow; the other shapes reach it through AddQuads. A group is collected in the next higher pass,
 * and EndGroup moves it to a free slot of a shared texture and puts one quad in its place into the
 * pass below. Begin must come first, as it lays the bottom entry of each stack.
 */
#include "engine/draw/DrawList.h"

#include "engine/draw/Atlas.h"

namespace {

struct Bytes {
    uint8_t r, g, b, a;
};

// Rounds to the nearest: 0.5 becomes 128.
uint8_t ToByte(float value) {
    return uint8_t(Clamp01(value) * 255 + 0.5f);
}

uint8_t Scaled(uint8_t value, float factor) {
    return uint8_t(float(value) * factor + 0.5f);
}

// The pixels that a box of the view touches.
DrawList::Area Around(const Affine& view, Rect rect) {
    // The view may turn or mirror the box, so each corner counts; a turned box yields the upright
    // one around it.
    const Vec2 corners[] = {view * Vec2{rect.x, rect.y}, view * Vec2{rect.xMax(), rect.y},
                            view * Vec2{rect.x, rect.yMax()}, view * Vec2{rect.xMax(), rect.yMax()}};
    Vec2 low = corners[0], high = corners[0];
    for (const Vec2 corner : corners) {
        low = {std::min(low.x, corner.x), std::min(low.y, corner.y)};
        high = {std::max(high.x, corner.x), std::max(high.y, corner.y)};
    }
    // Far-off and broken values stay within what an int can hold.
    const auto whole = [](float value) { return int(std::clamp(value, -1e6f, 1e6f)); };
    // Each edge goes to the nearest pixel border, so a pixel belongs to the area when its centre
    // lies inside: 10.4 becomes 10, and 10.6 becomes 11. Boxes that share an edge thus neither
    // overlap nor leave a gap.
    return {whole(std::floor(low.x + 0.5f)), whole(std::floor(low.y + 0.5f)), whole(std::floor(high.x + 0.5f)),
            whole(std::floor(high.y + 0.5f))};
}

}  // namespace

// Areas that lie apart give a right below left or a bottom below top, and further cuts cannot undo
// that.
DrawList::Area DrawList::Area::CutTo(const Area& other) const {
    return {std::max(left, other.left), std::max(top, other.top), std::min(right, other.right),
            std::min(bottom, other.bottom)};
}

void DrawList::Begin(Vec2 pixels) {
    pixels_ = pixels;
    background = {0, 0, 0, 1};
    vertices_.clear();
    indices_.clear();
    for (auto& commands : commands_) commands.clear();
    for (Shelf& shelf : shelves_) shelf = {};
    // One entry lies at the bottom of each stack, so back() is valid before anything is pushed.
    views_.assign(1, Affine{});
    tints_.assign(1, Color{});
    clips_.assign(1, Area{0, 0, int(pixels.x), int(pixels.y)});
    groups_.clear();
    pass_ = 0;
}

void DrawList::PushView(const Affine& toPixels) {
    views_.push_back(toPixels);
}

void DrawList::PushTint(Color tint) {
    tints_.push_back(tints_.back() * tint);
}

// The colour is premultiplied: white at half alpha gives 128 in all four bytes. With glow the
// alpha byte is 0, so in premultiplied blending it covers nothing and only adds light. A result of
// 0 leaves no trace, and the callers skip it.
uint32_t DrawList::Packed(Color tint, bool glow) const {
    const Color color = tint * tints_.back();
    const float alpha = Clamp01(color.a);
    const Bytes bytes{ToByte(color.r * alpha), ToByte(color.g * alpha), ToByte(color.b * alpha),
                      glow ? uint8_t(0) : ToByte(alpha)};
    uint32_t packed;
    std::memcpy(&packed, &bytes, sizeof packed);
    return packed;
}

// Extends the last command when texture, mask and clip agree. The pointers it returns last until
// the next call, since the vectors may move when they grow.
DrawList::Triangles DrawList::AddTriangles(TextureId texture, size_t vertexCount, size_t indexCount, bool isMask) {
    auto& commands = commands_[pass_];
    const Area& clip = clips_.back();
    const uint32_t firstVertex = uint32_t(vertices_.size()), firstIndex = uint32_t(indices_.size());
    // EndGroup fades and moves whole commands, so the first of a group must not be joined to one
    // from before it.
    const bool startsGroup = !groups_.empty() && groups_.back().firstCommand == commands.size();
    // A command's indices must lie in one run. When a group in another pass has added some in
    // between, the last command here cannot grow any more.
    if (commands.empty() || startsGroup || commands.back().texture != texture || commands.back().isMask != isMask ||
        commands.back().clip != clip || commands.back().firstIndex + commands.back().indexCount != firstIndex)
        commands.push_back({texture, isMask, firstVertex, 0, firstIndex, 0, clip});
    Command& command = commands.back();
    command.vertexCount += uint32_t(vertexCount);
    command.indexCount += uint32_t(indexCount);
    vertices_.resize(firstVertex + vertexCount);
    indices_.resize(firstIndex + indexCount);
    // Indices count from the command's first vertex, so the caller adds this offset: 4 for the
    // second quad of a command.
    return {vertices_.data() + firstVertex, indices_.data() + firstIndex, int(firstVertex - command.firstVertex)};
}

Vertex* DrawList::AddQuads(TextureId texture, size_t count, bool isMask) {
    if (count == 0) return nullptr;
    const Triangles added = AddTriangles(texture, count * 4, count * 6, isMask);
    int* index = added.indices;
    // Two triangles share the diagonal from corner 0 to corner 2; a second quad gets 4 5 6 and 4 6
    // 7.
    for (int corner = added.first, end = added.first + int(count) * 4; corner < end; corner += 4)
        for (const int next : {0, 1, 2, 0, 2, 3}) *index++ = corner + next;
    return added.vertices;
}

void DrawList::AddQuad(TextureId texture, const Affine& toPixels, Rect area, Rect uv, uint32_t color) {
    SetQuad(AddQuads(texture, 1), toPixels, area, uv, color);
}

void DrawList::Add(const Sprite& sprite, const Affine& place, Color tint, bool glow) {
    const uint32_t color = Packed(tint, glow);
    if (color == 0) return;
    // Has to come before the texture is read: while the pixels are away, the sprite holds a number
    // in its place.
    Shown(sprite);
    AddQuad(sprite.texture, View() * place, {-sprite.pivot.x, -sprite.pivot.y, sprite.size.x, sprite.size.y}, sprite.uv,
            color);
}

// Takes from and to as shares of the sprite, counted from its lower left corner, and cuts area and
// uv alike, so the part stays where it lies in the whole picture.
void DrawList::AddPart(const Sprite& sprite, const Affine& place, Vec2 from, Vec2 to, Color tint, bool glow) {
    const uint32_t color = Packed(tint, glow);
    if (color == 0 || from.x >= to.x || from.y >= to.y) return;
    Shown(sprite);
    const Vec2 size = sprite.size, share = to - from;
    const Rect area{from.x * size.x - sprite.pivot.x, from.y * size.y - sprite.pivot.y, share.x * size.x,
                    share.y * size.y};
    // The rows of a texture run downwards, so the upper edge of the part sets where uv begins: the
    // lowest quarter, with to.y at 0.25, starts at 0.75 of the height.
    const Rect uv{sprite.uv.x + from.x * sprite.uv.width, sprite.uv.y + (1 - to.y) * sprite.uv.height,
                  share.x * sprite.uv.width, share.y * sprite.uv.height};
    AddQuad(sprite.texture, View() * place, area, uv, color);
}

// Cuts the sprite into three by three cells: the corners keep their size, the sides stretch along
// one direction and the middle along both. A sprite without size is left out, as its uv is divided
// by that size.
void DrawList::AddSliced(const Sprite& sprite, const Affine& place, Vec2 size, Color tint) {
    const uint32_t color = Packed(tint, false);
    if (color == 0 || sprite.size.x <= 0 || sprite.size.y <= 0) return;
    Shown(sprite);
    const Affine toPixels = View() * place;
    // Borders that do not fit shrink together.
    const float fitX = std::min(1.0f, size.x / std::max(1e-3f, sprite.sliceLeft + sprite.sliceRight));
    const float fitY = std::min(1.0f, size.y / std::max(1e-3f, sprite.sliceBottom + sprite.sliceTop));
    // With borders of 20 and 20 and a width of 30, fitX is 0.75: both borders shrink to 15, and
    // the middle column is empty and skipped below.
    const float x[] = {0, sprite.sliceLeft * fitX, size.x - sprite.sliceRight * fitX, size.x};
    const float y[] = {0, sprite.sliceBottom * fitY, size.y - sprite.sliceTop * fitY, size.y};
    const float perX = sprite.uv.width / sprite.size.x, perY = sprite.uv.height / sprite.size.y;
    const float u[] = {sprite.uv.x, sprite.uv.x + sprite.sliceLeft * perX, sprite.uv.xMax() - sprite.sliceRight * perX,
                       sprite.uv.xMax()};
    // Runs downwards while y runs upwards, so row 0 is the lower border.
    const float v[] = {sprite.uv.yMax(), sprite.uv.yMax() - sprite.sliceBottom * perY,
                       sprite.uv.y + sprite.sliceTop * perY, sprite.uv.y};
    for (int row = 0; row < 3; ++row) {
        if (y[row + 1] <= y[row]) continue;
        for (int column = 0; column < 3; ++column) {
            if (x[column + 1] <= x[column]) continue;
            AddQuad(sprite.texture, toPixels, {x[column], y[row], x[column + 1] - x[column], y[row + 1] - y[row]},
                    {u[column], v[row + 1], u[column + 1] - u[column], v[row] - v[row + 1]}, color);
        }
    }
}

void DrawList::AddRect(Rect rect, const Affine& place, Color color) {
    const uint32_t packed = Packed(color, false);
    if (packed != 0) AddQuad(0, View() * place, rect, {0, 0, 1, 1}, packed);
}

void DrawList::AddLine(Vec2 from, Vec2 to, float width, Color color) {
    const uint32_t packed = Packed(color, false);
    const Vec2 along = (to - from).Normalized();
    // Without length there is no direction to set the width across, so nothing is drawn.
    if (packed == 0 || along == Vec2{}) return;
    const Vec2 side = Vec2{-along.y, along.x} * (width / 2);
    Vertex* v = AddQuads(0, 1);
    v[0].Set(View() * (from + side), packed, {});
    v[1].Set(View() * (to + side), packed, {});
    v[2].Set(View() * (to - side), packed, {});
    v[3].Set(View() * (from - side), packed, {});
}

void DrawList::PushClip(Rect rect) {
    // Cut to the clip around it, so an inner clip can never show more than the outer one.
    clips_.push_back(Around(View(), rect).CutTo(clips_.back()));
}

void DrawList::BeginGroup(float alpha, const Sprite* mask, Rect maskArea) {
    // The last pass has none above it to collect in; there a group stays among the others and is
    // faded in place.
    const bool isFlat = pass_ + 1 == PASSES;
    if (!isFlat) ++pass_;
    // What fades from outside fades the whole, not each part of it.
    const Color outer = tints_.back();
    // The outer alpha moves into the group and is taken out of the tint, or it would count twice.
    // With 0.5 outside and 0.5 for the group, the parts are drawn in full and the whole is shown
    // at 0.25.
    tints_.push_back(outer.WithAlpha(1));
    groups_.push_back({alpha * outer.a, mask ? Shown(*mask) : Sprite{}, mask ? Around(View(), maskArea) : Area{},
                       mask != nullptr, isFlat, commands_[pass_].size()});
}

// The clip on top is still used here, so what was pushed inside the group must be popped before.
// The reference to commands stays with the group's own pass, though pass_ has gone back to the one
// that receives the result.
void DrawList::EndGroup() {
    const Group group = groups_.back();
    groups_.pop_back();
    tints_.pop_back();
    auto& commands = commands_[pass_];
    if (!group.isFlat) --pass_;
    if (commands.size() == group.firstCommand) return;

    const auto eachVertex = [&](auto&& change) {
        for (size_t i = group.firstCommand; i < commands.size(); ++i)
            for (uint32_t k = 0; k < commands[i].vertexCount; ++k) change(vertices_[commands[i].firstVertex + k]);
    };
    // Without a place in the shared texture its parts fade one by one, and a mask cuts sharply.
    const auto fadeOneByOne = [&] {
        // Premultiplied colours fade by scaling all four bytes, alpha included.
        eachVertex([&](Vertex& v) {
            v.r = Scaled(v.r, group.alpha);
            v.g = Scaled(v.g, group.alpha);
            v.b = Scaled(v.b, group.alpha);
            v.a = Scaled(v.a, group.alpha);
        });
        if (!group.hasMask) return;
        for (size_t i = group.firstCommand; i < commands.size(); ++i)
            commands[i].clip = commands[i].clip.CutTo(group.maskArea);
    };
    if (group.isFlat) return fadeOneByOne();

    Vec2 low = vertices_[commands[group.firstCommand].firstVertex].position, high = low;
    eachVertex([&](const Vertex& v) {
        low = {std::min(low.x, v.position.x), std::min(low.y, v.position.y)};
        high = {std::max(high.x, v.position.x), std::max(high.y, v.position.y)};
    });
    // A pixel is added on each side for smoothed edges, and what the clip hides gets no room in
    // the shared texture.
    Area bounds = Around({}, {low.x - 1, low.y - 1, high.x - low.x + 2, high.y - low.y + 2}).CutTo(clips_.back());
    if (group.hasMask) bounds = bounds.CutTo(group.maskArea);
    if (bounds.IsEmpty()) return commands.resize(group.firstCommand);

    int slotX, slotY;
    const int width = bounds.right - bounds.left, height = bounds.bottom - bounds.top;
    if (!FindSlot(pass_ + 1, width, height, slotX, slotY)) {
        // The shared texture is full: straight into the picture.
        fadeOneByOne();
        auto& outer = commands_[pass_];
        // The commands change their pass, while the vertices and indices they point to stay where
        // they are.
        outer.insert(outer.end(), commands.begin() + long(group.firstCommand), commands.end());
        return commands.resize(group.firstCommand);
    }

    // From the place on the screen to the slot: with bounds.left at 300 and slotX at 0, a vertex
    // at 310 goes to 10. Only positions move, as uv refer to other textures.
    const int moveX = slotX - bounds.left, moveY = slotY - bounds.top;
    const Area slot{slotX, slotY, slotX + width, slotY + height};
    eachVertex([&](Vertex& v) { v.position += {float(moveX), float(moveY)}; });
    for (size_t i = group.firstCommand; i < commands.size(); ++i) {
        Area& clip = commands[i].clip;
        // The clip has to travel along, and the cut to the slot keeps the group from painting over
        // its neighbours.
        clip = Area{clip.left + moveX, clip.top + moveY, clip.right + moveX, clip.bottom + moveY}.CutTo(slot);
    }
    if (group.hasMask) {
        const Area& area = group.maskArea;
        // No division by zero: bounds were cut to this area and are not empty.
        const float perX = group.mask.uv.width / float(area.right - area.left),
                    perY = group.mask.uv.height / float(area.bottom - area.top);
        clips_.push_back(slot);
        // Back in the group's pass for one quad, so that the mask comes after all the parts it
        // applies to. Its uv take just the piece of the mask that falls on bounds.
        ++pass_;
        AddPixelQuad(group.mask.texture, slot,
                     {group.mask.uv.x + perX * float(bounds.left - area.left),
                      group.mask.uv.y + perY * float(bounds.top - area.top), perX * float(width), perY * float(height)},
                     ~0u, true);
        --pass_;
        clips_.pop_back();
    }
    uint32_t color;
    // The same value in all four bytes is premultiplied white at that alpha, so the finished group
    // fades as one picture.
    std::memset(&color, ToByte(group.alpha), sizeof color);
    // A negative number names the shared texture of a pass, so a group that closes into pass 0 is
    // read from -1.
    AddPixelQuad(
        -(pass_ + 1), bounds,
        {float(slotX) / pixels_.x, float(slotY) / pixels_.y, float(width) / pixels_.x, float(height) / pixels_.y},
        color);
}

// Open groups are ended before the stacks are shortened, because EndGroup pops a tint and reads
// the clip.
void DrawList::GoBack(const Level& level) {
    while (groups_.size() > level.groups) EndGroup();
    views_.resize(level.views);
    tints_.resize(level.tints);
    clips_.resize(level.clips);
}

// Takes pixels and a packed colour as they are, without view or tint; the clip on top still
// applies.
void DrawList::AddPixelQuad(TextureId texture, const Area& area, Rect uv, uint32_t color, bool isMask) {
    Vertex* v = AddQuads(texture, 1, isMask);
    const float left = float(area.left), right = float(area.right), top = float(area.top), bottom = float(area.bottom);
    v[0].Set({left, top}, color, {uv.x, uv.y});
    v[1].Set({right, top}, color, {uv.xMax(), uv.y});
    v[2].Set({right, bottom}, color, {uv.xMax(), uv.yMax()});
    v[3].Set({left, bottom}, color, {uv.x, uv.yMax()});
}

// Shelves from top to bottom; a pixel between neighbours keeps them apart when they are smoothed.
bool DrawList::FindSlot(int pass, int width, int height, int& x, int& y) {
    Shelf& shelf = shelves_[pass];
    // On a picture 1920 wide, a slot of 1800 leaves x at 1801, so one of 200 begins a new shelf
    // below the tallest so far. An empty shelf is not left, since a new one would offer no more
    // width.
    if (shelf.x > 0 && shelf.x + width > int(pixels_.x)) shelf = {0, shelf.y + shelf.height + 1, 0};
    if (width > int(pixels_.x) || shelf.y + height > int(pixels_.y)) return false;
    x = shelf.x;
    y = shelf.y;
    shelf.x += width + 1;
    shelf.height = std::max(shelf.height, height);
    return true;
}

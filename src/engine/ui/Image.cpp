/*
 * Draws a sprite, or a plain coloured area when there is none, into the element's rectangle. A
 * name is looked up when the sprite is first needed, and a new name starts that over. Draw fits
 * the area, then chooses by case: sprites with slices, fills that turn around the middle, or a
 * stretched part. The helpers work from the corner of the fitted area, with places running from 0
 * to its size.
 */
#include "engine/ui/Image.h"

#include "engine/draw/Atlas.h"

REGISTER_COMPONENT(Image);

std::span<const EnumName> EnumNames<Fill>::All() {
    static constexpr EnumName NAMES[] = {{"None", 0},    {"FromLeft", 1},  {"FromRight", 2},    {"FromBottom", 3},
                                         {"FromTop", 4}, {"Clockwise", 5}, {"Anticlockwise", 6}};
    return NAMES;
}

std::span<const EnumName> EnumNames<ImageFit>::All() {
    static constexpr EnumName NAMES[] = {{"Stretch", 0}, {"Inside", 1}, {"Cover", 2}};
    return NAMES;
}

void Image::Describe(Fields& f) {
    Graphic::Describe(f);
    std::string name = name_;
    f("sprite", name);
    // A sprite set by pointer leaves name_ empty, so an unchanged empty name returns early in
    // SetSprite and the pointer stays.
    SetSprite(name);
    f("scale", scale_);
    f("fit", fit);
    f("glows", glows);
    f("fill", fill);
    f("amount", amount_);
}

void Image::Created() {
    Graphic::Created();
    if (scale_ > 0) SetNativeSize(scale_);
}

void Image::SetSprite(std::string_view name) {
    if (name == name_) return;
    name_ = name;
    sprite_ = nullptr;
    isFound_ = name.empty();
}

// Just the pointer is kept, so the sprite must live as long as it is shown here.
void Image::SetSprite(const Sprite* sprite) {
    name_.clear();
    sprite_ = sprite;
    isFound_ = true;
}

const Sprite* Image::GetSprite() const {
    if (!isFound_) {
        sprite_ = &FindSprite(name_);
        isFound_ = true;
    }
    return sprite_;
}

Vec2 Image::ContentSize() const {
    return GetSprite() ? GetSprite()->size : Vec2{};
}

void Image::SetNativeSize(float scale) {
    const Sprite* sprite = GetSprite();
    if (!sprite || sprite->size.x <= 0 || sprite->size.y <= 0) return;
    // From sprite units to a fraction: a pivot at 16 of 64 becomes 0.25.
    rect().SetPivot({sprite->pivot.x / sprite->size.x, sprite->pivot.y / sprite->size.y});
    rect().SetSize(sprite->size * scale);
}

void Image::Draw(DrawList& list, const Affine& place) {
    if (color.a <= 0 || (fill != Fill::None && amount_ <= 0)) return;
    const Sprite* found = GetSprite();
    Rect area = rect().Local();
    if (area.width <= 0 || area.height <= 0) return;

    Sprite plain;
    plain.size = {area.width, area.height};
    const Sprite& sprite = found ? Shown(*found) : plain;
    if (fit != ImageFit::Stretch && sprite.size.x > 0 && sprite.size.y > 0) {
        const float x = area.width / sprite.size.x, y = area.height / sprite.size.y;
        // A 100 x 100 sprite in a 200 x 100 area: Inside takes 1 and leaves 50 free left and
        // right, Cover takes 2 and reaches 50 past the area above and below.
        const float scale = fit == ImageFit::Inside ? std::min(x, y) : std::max(x, y);
        const Vec2 size = sprite.size * scale, center = area.Center();
        area = {center.x - size.x / 2, center.y - size.y / 2, size.x, size.y};
    }
    const Vec2 size{area.width, area.height};
    const Affine corner = place * Affine{1, 0, 0, 1, area.x, area.y};

    if (sprite.sliceLeft + sprite.sliceRight + sprite.sliceBottom + sprite.sliceTop > 0)
        return DrawSliced(list, sprite, corner, size);
    if (fill == Fill::Clockwise || fill == Fill::Anticlockwise) return DrawTurning(list, sprite, corner, size);

    Sprite stretched = sprite;
    stretched.size = size;
    stretched.pivot = {};
    switch (fill) {
        case Fill::FromLeft: list.AddPart(stretched, corner, {0, 0}, {amount_, 1}, color, glows); break;
        case Fill::FromRight: list.AddPart(stretched, corner, {1 - amount_, 0}, {1, 1}, color, glows); break;
        case Fill::FromBottom: list.AddPart(stretched, corner, {0, 0}, {1, amount_}, color, glows); break;
        case Fill::FromTop: list.AddPart(stretched, corner, {0, 1 - amount_}, {1, 1}, color, glows); break;
        default: list.Add(stretched, corner, color, glows); break;
    }
}

// A bar keeps its round ends while it fills. Shorter than both ends together, it is cut.
void Image::DrawSliced(DrawList& list, const Sprite& sprite, const Affine& corner, Vec2 size) const {
    const bool isWide = fill == Fill::FromLeft || fill == Fill::FromRight,
               isHigh = fill == Fill::FromBottom || fill == Fill::FromTop;
    const Vec2 shown{isWide ? size.x * amount_ : size.x, isHigh ? size.y * amount_ : size.y};
    // A bar 200 wide with ends of 20 each: at 0.5 both shown and drawn are 100. At 0.1 shown is 20
    // but drawn stays 40, so the ends keep their form and the clip cuts them.
    const Vec2 drawn{isWide ? std::min(size.x, std::max(shown.x, sprite.sliceLeft + sprite.sliceRight)) : size.x,
                     isHigh ? std::min(size.y, std::max(shown.y, sprite.sliceBottom + sprite.sliceTop)) : size.y};
    const Vec2 from{fill == Fill::FromRight ? size.x - shown.x : 0, fill == Fill::FromTop ? size.y - shown.y : 0};
    // From the right at 0.1, that bar is drawn from 160 and seen from 180.
    const Vec2 at{fill == Fill::FromRight ? size.x - drawn.x : 0, fill == Fill::FromTop ? size.y - drawn.y : 0};
    const Affine place = corner * Affine{1, 0, 0, 1, at.x, at.y};
    // An exact comparison works, since drawn is a plain copy of shown unless a limit applied.
    if (drawn == shown) return list.AddSliced(sprite, place, drawn, color);
    // The view is popped before drawing because place already holds the corner, which would
    // otherwise count twice.
    list.PushView(list.View() * corner);
    list.PushClip({from.x, from.y, shown.x, shown.y});
    list.PopView();
    list.AddSliced(sprite, place, drawn, color);
    list.PopClip();
}

// A fan around the middle, from the top to where the amount ends.
void Image::DrawTurning(DrawList& list, const Sprite& sprite, const Affine& corner, Vec2 size) const {
    // The corners and the top, as turns from the top and places on the unit square.
    static constexpr struct {
        float turn;
        Vec2 at;
    } STOPS[] = {{0, {0.5f, 1}},   {0.125f, {1, 1}}, {0.375f, {1, 0}},
                 {0.625f, {0, 0}}, {0.875f, {0, 1}}, {1, {0.5f, 1}}};
    const float angle = amount_ * 2 * PI;
    const Vec2 way{std::sin(angle), std::cos(angle)};
    // Stretches the direction until it meets the edge of the unit square: an amount of 0.25 points
    // to (1, 0) and ends at (1, 0.5).
    const Vec2 end = Vec2{0.5f, 0.5f} + way * (0.5f / std::max(std::abs(way.x), std::abs(way.y)));

    // An amount of 1 takes the six stops; less takes at most five and the end. Either way six
    // places suffice.
    Vec2 rim[7];
    size_t count = 0;
    for (const auto& stop : STOPS)
        if (stop.turn <= amount_) rim[count++] = stop.at;
    if (amount_ < 1) rim[count++] = end;

    const uint32_t packed = list.Packed(color, glows);
    // One quad between neighbouring rim points, two for an amount of 0.25. There is at least one,
    // because Draw turns away amounts of 0 and less. The loop below must fill four vertices for
    // each.
    Vertex* v = list.AddQuads(sprite.texture, count - 1);
    const Affine toPixels = list.View() * corner;
    const auto set = [&](Vec2 at) {
        // Mirrors place and texture alike, so the fan runs the other way but the picture is not
        // reversed.
        if (fill == Fill::Anticlockwise) at.x = 1 - at.x;
        (v++)->Set(toPixels * Vec2{at.x * size.x, at.y * size.y}, packed,
                   {sprite.uv.x + at.x * sprite.uv.width, sprite.uv.y + (1 - at.y) * sprite.uv.height});
    };
    // The last rim point is given twice, which folds the quad into a triangle.
    for (size_t i = 0; i + 1 < count; ++i) {
        set({0.5f, 0.5f});
        set(rim[i]);
        set(rim[i + 1]);
        set(rim[i + 1]);
    }
}

Tween Image::FillTo(float amount, float seconds) {
    return Tween::Value(
        this, [this] { return amount_; }, amount, seconds, [this](float value) { SetAmount(value); });
}

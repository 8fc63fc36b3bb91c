// A picture in a rectangle. Without a sprite it is a plain coloured box.
#pragma once

#include <string>

#include "engine/ui/Graphic.h"

enum class Fill {
    None,
    FromLeft,
    FromRight,
    FromBottom,
    FromTop,
    Clockwise,
    Anticlockwise
};  // turning ones begin at the top
template <>
struct EnumNames<Fill> {
    static std::span<const EnumName> All();
};

// What becomes of its proportions: lost; kept, and all of it seen; kept, and all of the rectangle covered.
enum class ImageFit { Stretch, Inside, Cover };
template <>
struct EnumNames<ImageFit> {
    static std::span<const EnumName> All();
};

class Image : public Graphic {
public:
    void Describe(Fields& f) override;
    void Created() override;
    void Draw(DrawList& list, const Affine& place) override;
    Vec2 ContentSize() const override;

    // By the name in the art; sprites with borders stretch in nine slices. Empty: no picture.
    void SetSprite(std::string_view name);
    const std::string& SpriteName() const { return name_; }
    void SetSprite(const Sprite* sprite);  // one that has no name; it must outlive the image
    const Sprite* GetSprite() const;
    // As large as it was drawn, times this, and placed by its own pivot. Scene data: "scale: 0.8".
    void SetNativeSize(float scale = 1);

    ImageFit fit = ImageFit::Stretch;
    bool glows = false;  // adds its light to what is below
    Fill fill = Fill::None;
    float Amount() const { return amount_; }
    void SetAmount(float amount) { amount_ = Clamp01(amount); }  // the part of it that is seen

    Tween FillTo(float amount, float seconds);

private:
    void DrawSliced(DrawList& list, const Sprite& sprite, const Affine& corner, Vec2 size) const;
    void DrawTurning(DrawList& list, const Sprite& sprite, const Affine& corner, Vec2 size) const;

    std::string name_;
    float scale_ = 0;  // 0: the rectangle has a size of its own
    mutable const Sprite* sprite_ = nullptr;
    mutable bool isFound_ = true;
    float amount_ = 1;
};

// Text in a rectangle. Colours within it: <color=#RRGGBB>, <color=yellow>, </color>. Names and words of other people
// are shown with "plain": whatever they hold, it is only letters.
#pragma once

#include <string>

#include "engine/draw/Text.h"
#include "engine/ui/Graphic.h"

class Label : public Graphic {
public:
    static constexpr float OUTLINE_BY_SIZE = -1;  // what is usual for letters of that size on pictures

    Label();
    void Describe(Fields& f) override;
    void Draw(DrawList& list, const Affine& place) override;
    Vec2 ContentSize() const override;

    const std::string& Text() const { return text_; }
    void SetText(std::string_view text);  // an equal one costs nothing
    const TextStyle& Style() const { return style_; }
    void SetStyle(const TextStyle& style);

    // Letter after letter; a mark is never seen by half.
    Tween TypeTo(std::string text, float seconds);
    const TextBlock& Block() const;  // laid out as it will be drawn

private:
    TextStyle DrawnStyle() const;

    std::string text_;
    TextStyle style_;
    float typed_ = 1;  // the part of the letters that is seen
    mutable TextBlock block_;
    mutable TextBlock measured_;  // without the limits of the rectangle, for those who ask for the size
};

// Text laid out in a box. Setting what is already there costs nothing. Colours within it: <color=#RRGGBB>,
// <color=yellow>,
// </color>. Right-to-left text arrives in display order (see DisplayOrder) and is not shaped again.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/draw/DrawList.h"

enum class AlignX { Left, Center, Right };
enum class AlignY { Top, Middle, Bottom };

struct TextStyle {
    float size = 28;  // of the letters, in canvas units
    Color color;
    float outline = 0;  // its width
    Color outlineColor = Color::Hex(0x1c1233);
    Vec2 shadow;  // where it falls; zero: none
    Color shadowColor{0, 0, 0, 0.5f};
    AlignX alignX = AlignX::Center;
    AlignY alignY = AlignY::Middle;
    bool wraps = true;   // at the box's width, when it has one
    float smallest = 0;  // letters shrink to this when the box is too small; 0: they do not
    float lineHeight = 1;
    float spacing = 0;     // more room after each letter, as a share of the size; joined scripts keep theirs
    bool isPlain = false;  // for what people have written: no colour marks, and Persian is turned here

    bool operator==(const TextStyle&) const = default;
};

class TextBlock {
public:
    // A box side of 0 is as long as the text needs.
    void Set(std::string_view text, const TextStyle& style, Vec2 box = {});
    const std::string& Text() const { return text_; }
    const TextStyle& Style() const { return style_; }

    // The place is that of the box's lower left corner; in the world it ends with DESIGN_PIXEL.
    void Draw(DrawList& list, const Affine& place, Color tint = {}) const;

    Vec2 Size() const { return size_; }      // of the text itself
    Rect Bounds() const { return bounds_; }  // of the text within the box, from its lower left corner
    size_t LineCount() const { return lines_.size(); }

    // Typed text: only the first so many letters are seen. Colour marks are no letters.
    void ShowLetters(size_t count) { shown_ = count; }
    size_t LetterCount() const { return letters_.size(); }

    // For a text cursor: the foot of the gap before a byte of the text, and the byte whose gap is nearest to a point.
    Vec2 GapBefore(size_t byte) const;
    size_t GapNear(Vec2 point) const;
    bool ReadsFromTheRight() const;  // what was typed so; for texts in display order it is false

private:
    struct Letter {
        char32_t code;
        uint32_t byte;
        Color color;     // over the style's own
        bool isColored;  // by a mark
        float advance;   // in sizes
        Vec2 pen;        // on the base line, from the box's lower left corner
    };
    struct Line {
        size_t first, end;
        float width;  // in sizes
        Vec2 start;
    };
    struct Quad {
        TextureId texture;
        Rect uv;
        Rect area;  // canvas units, y up
        uint32_t letter;
    };
    void Read();
    bool Break(float widest);  // true when a word had to be cut
    void Place();
    void MakeQuads(float pixelsPerUnit) const;
    void DrawQuads(DrawList& list, const Affine& toPixels, const std::vector<Quad>& quads, Vec2 shift, const Color* all,
                   Color tint) const;

    std::string text_;
    TextStyle style_;
    Vec2 box_, size_;
    Rect bounds_;
    float letterSize_ = 0;
    std::vector<Letter> letters_;
    std::vector<Line> lines_;
    size_t shown_ = size_t(-1);

    // The letters' pictures for one size on the screen, made when it is drawn.
    mutable std::vector<Quad> fills_, outlines_;
    mutable float quadsFor_ = 0;
    mutable float lastScale_ = 0, restingScale_ = 0;  // at which it was last drawn, and last stood still
    mutable uint32_t generation_ = 0;
};

// Persian and other right-to-left text as it is seen: letters joined, order turned, colour marks kept around their
// words. Text without such letters comes back as it is.
std::string DisplayOrder(std::string_view text);

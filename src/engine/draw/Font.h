// Letters of the game's fonts: Latin and Cyrillic first, then Korean, then Persian. Their measures are the same with
// and without a screen; their pictures lie on shared pages, made when a letter is first drawn in a size.
#pragma once

#include <string_view>

#include "engine/draw/DrawList.h"

namespace Font {
// In units of the letters' size: above and below the base line, and from line to line.
constexpr float ASCENT = 1.02f, DESCENT = 0.28f, LINE = ASCENT + DESCENT;
float Advance(char32_t letter);
bool Has(char32_t letter);  // else a box is drawn

struct Glyph {
    TextureId texture = 0;  // 0: nothing to draw
    Rect uv;
    Vec2 offset, size;  // pixels: from the pen on the base line to the upper left corner, y down
};
// With an outline: the letter grown by so many pixels. Good until the generation changes.
Glyph Find(char32_t letter, int pixelSize, float outlinePixels = 0);
uint32_t Generation();
void PutAway();   // all letters leave the graphics memory; each comes back when it is drawn again
void MakeRoom();  // for the letters to come, while a long frame does no harm

// Takes the first letter off; broken bytes read as U+FFFD.
char32_t NextLetter(std::string_view& utf8);
}  // namespace Font

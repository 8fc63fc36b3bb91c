/*
 * Renders letters with FreeType and keeps their pictures on shared texture pages, each made when
 * it is first asked for. Find looks in the cache and, on a miss, lets Draw render the letter and
 * Store copy it onto a shelf, a row for letters of similar height. Once the pages are used up,
 * StartAnew drops all pictures and raises the generation, so whoever keeps a Glyph has to compare
 * generations and ask again. Advance uses unscaled measures of the faces and needs no page. One
 * Library without locks holds all state, so calls must not overlap.
 */
#include "engine/draw/Font.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_STROKER_H

#include <algorithm>
#include <array>
#include <cstring>
#include <string>
#include <unordered_map>
#include <utility>

#include "engine/core/Content.h"
#include "engine/core/Log.h"
#include "engine/draw/Textures.h"

namespace {

constexpr const char* FILES[] = {"fonts/latin.ttf", "fonts/korean.ttf", "fonts/persian.ttf"};
constexpr int GLYPH_PAGE = 1024;
constexpr size_t MOST_PAGES = 6;

constexpr int SHELF_STEP = 6;  // letters whose heights differ by less share their shelves

struct Shelf {
    TextureId texture = 0;
    // x starts at the page's end, so a height seen for the first time counts as full and gets a
    // real shelf in Store.
    int x = GLYPH_PAGE, y = 0;  // where its next letter goes
};

struct Library {
    FT_Library library = nullptr;
    FT_Stroker stroker = nullptr;
    std::vector<FT_Face> faces;
    // StartAnew keeps these, because widths do not depend on the pages.
    std::unordered_map<char32_t, float> advances;
    std::unordered_map<uint64_t, Font::Glyph> glyphs;
    std::vector<TextureId> pages;
    size_t openPage = 0;  // where the next shelf goes, and how far down
    int openY = 1;
    std::unordered_map<int, Shelf> shelves;  // the open one of each height
    uint32_t generation = 1;

    Library() {
        FT_Init_FreeType(&library);
        FT_Stroker_New(library, &stroker);
        for (const char* name : FILES) {
            FT_Face face = nullptr;  // reads what it needs, when it needs it
            if (FT_New_Face(library, (Content::Folder() / name).c_str(), 0, &face) != 0) {
                Log::Once(LogLevel::Error,
                          std::string(name) + ": the font is missing or broken, its letters stay empty");
                continue;
            }
            faces.push_back(face);
        }
    }

    // The first face that has the letter; else the first, which draws a box.
    FT_Face FaceOf(char32_t letter) const {
        for (FT_Face face : faces)
            if (Draws(face, letter)) return face;
        return faces.empty() ? nullptr : faces.front();
    }

    // The Korean face knows many Chinese and Japanese letters, and has nothing but empty pictures for them.
    static bool Draws(FT_Face face, char32_t letter) {
        constexpr char32_t FIRST_EAST_ASIAN = 0x2E80, WIDE_SPACE = 0x3000;
        if (FT_Get_Char_Index(face, letter) == 0) return false;
        if (letter < FIRST_EAST_ASIAN || letter == WIDE_SPACE) return true;
        return FT_Load_Char(face, letter, FT_LOAD_NO_SCALE) == 0 && face->glyph->outline.n_points > 0;
    }

    // Every text asks for its letters again.
    void StartAnew() {
        for (const TextureId page : std::exchange(pages, {})) Textures::Release(page);
        shelves.clear();
        glyphs.clear();
        openPage = 0;
        openY = 1;
        ++generation;
    }

    Font::Glyph Draw(char32_t letter, int pixelSize, float outline);
    Font::Glyph Store(const FT_Bitmap& bitmap);
    Shelf NewShelf(int height);
    void AddPage() {
        pages.push_back(Textures::Create(GLYPH_PAGE, GLYPH_PAGE, nullptr));
        Textures::Clear(pages.back());
    }
};

Library& Fonts() {
    static Library fonts;
    return fonts;
}

// Korean syllables are denser than other letters, and their face draws them lower than its digits.
float ScaleOf(char32_t letter) {
    return letter >= 0xAC00 && letter <= 0xD7A3 ? 1.18f : 1.0f;
}

Font::Glyph Library::Draw(char32_t letter, int pixelSize, float outline) {
    const FT_Face face = FaceOf(letter);
    if (face == nullptr) return {};
    FT_Set_Pixel_Sizes(face, 0, FT_UInt(float(pixelSize) * ScaleOf(letter) + 0.5f));
    FT_Glyph glyph = nullptr;
    // Not hinted: that would close the gap below the dot of a small "i".
    if (FT_Load_Char(face, letter, FT_LOAD_NO_BITMAP | FT_LOAD_NO_HINTING) != 0 ||
        FT_Get_Glyph(face->glyph, &glyph) != 0)
        return {};
    if (outline > 0) {
        FT_Stroker_Set(stroker, FT_Fixed(outline * 64), FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
        FT_Glyph_StrokeBorder(&glyph, stroker, 0, 1);
    }
    Font::Glyph result;
    if (FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, nullptr, 1) == 0) {
        const auto* drawn = reinterpret_cast<FT_BitmapGlyph>(glyph);
        result = Store(drawn->bitmap);
        result.offset = {float(drawn->left), float(-drawn->top)};
    }
    // On success FT_Glyph_To_Bitmap has put the bitmap in place of the outline, so this one call
    // frees whichever is there.
    FT_Done_Glyph(glyph);
    return result;
}

Shelf Library::NewShelf(int height) {
    if (openY + height > GLYPH_PAGE) {
        ++openPage;
        openY = 1;
    }
    if (openPage == MOST_PAGES) StartAnew();  // rare: many sizes of many letters
    if (openPage == pages.size()) AddPage();
    return {pages[openPage], 1, std::exchange(openY, openY + height)};
}

Font::Glyph Library::Store(const FT_Bitmap& bitmap) {
    const int width = int(bitmap.width), height = int(bitmap.rows);
    // Always 1 to 6 rows more than the letter needs: 23 gives 24, 24 gives 30. So a free row stays
    // below each letter.
    const int shelfHeight = (height / SHELF_STEP + 1) * SHELF_STEP;
    if (width == 0 || height == 0 || width + 2 > GLYPH_PAGE || shelfHeight + 1 > GLYPH_PAGE) return {};
    if (shelves[shelfHeight].x + width + 1 > GLYPH_PAGE) shelves.insert_or_assign(shelfHeight, NewShelf(shelfHeight));
    // NewShelf may empty the map through StartAnew, so the reference is taken only after it.
    Shelf& shelf = shelves[shelfHeight];
    std::vector<uint8_t> pixels(size_t(width) * size_t(height) * 4);
    // The coverage goes into all four bytes, which is white with premultiplied alpha. Rows lie
    // pitch bytes apart, which may be more than the width.
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            std::memset(&pixels[size_t(y * width + x) * 4], bitmap.buffer[y * bitmap.pitch + x], 4);
    Textures::Update(shelf.texture, shelf.x, shelf.y, width, height, pixels.data());
    const Rect uv{float(shelf.x) / GLYPH_PAGE, float(shelf.y) / GLYPH_PAGE, float(width) / GLYPH_PAGE,
                  float(height) / GLYPH_PAGE};
    shelf.x += width + 1;
    return {shelf.texture, uv, {}, {float(width), float(height)}};
}

}  // namespace

namespace Font {

bool Has(char32_t letter) {
    return std::ranges::any_of(Fonts().faces, [=](FT_Face face) { return Library::Draws(face, letter); });
}

// In units of the letter size: 600 of 1000 units per em give 0.6, which is also what stands in
// when no face can load the letter.
float Advance(char32_t letter) {
    Library& fonts = Fonts();
    const auto known = fonts.advances.find(letter);
    if (known != fonts.advances.end()) return known->second;
    float advance = 0.6f;
    if (const FT_Face face = fonts.FaceOf(letter))
        if (FT_Load_Char(face, letter, FT_LOAD_NO_SCALE) == 0)
            advance = ScaleOf(letter) * float(face->glyph->metrics.horiAdvance) / float(face->units_per_EM);
    return fonts.advances[letter] = advance;
}

Glyph Find(char32_t letter, int pixelSize, float outlinePixels) {
    Library& fonts = Fonts();
    // Outlines in quarter pixels: finer steps cannot be told apart.
    const uint64_t quarters = uint64_t(outlinePixels * 4 + 0.5f);
    // The letter takes the low 24 bits, the size the next 16 and the outline those above, so sizes
    // must stay below 65536. An outline of 1.3 pixels becomes 5 quarters and is drawn as 1.25.
    const uint64_t key = uint64_t(letter) | uint64_t(pixelSize) << 24 | quarters << 40;
    const auto known = fonts.glyphs.find(key);
    if (known != fonts.glyphs.end()) return known->second;
    const Glyph glyph = fonts.Draw(letter, pixelSize, float(quarters) / 4);
    // Looked up afresh, since Draw may have emptied the map.
    return fonts.glyphs[key] = glyph;
}

void PutAway() {
    Fonts().StartAnew();
}

// Adds the next page ahead of need once the last one is filled past row 341; NewShelf then finds
// it ready. Before the first letter there is no page, and nothing happens.
void MakeRoom() {
    Library& fonts = Fonts();
    const bool isOnLastPage = fonts.openPage + 1 == fonts.pages.size();
    if (isOnLastPage && fonts.openY > GLYPH_PAGE / 3 && fonts.pages.size() < MOST_PAGES) fonts.AddPage();
}

uint32_t Generation() {
    return Fonts().generation;
}

// The view must not be empty, since at least one byte is taken off. With the bytes C3 A9, C3
// announces two bytes and keeps 3, then 3 << 6 | 0x29 gives U+00E9.
char32_t NextLetter(std::string_view& utf8) {
    // Past the end it reads 0, which is no continuation byte, so a letter cut short ends as a
    // broken one.
    const auto byte = [&](size_t i) { return i < utf8.size() ? uint8_t(utf8[i]) : uint8_t(0); };
    const uint8_t first = byte(0);
    const size_t length = first < 0x80                    ? 1
                          : first >= 0xF0 && first < 0xF5 ? 4
                          : first >= 0xE0                 ? 3
                          : first >= 0xC2                 ? 2
                                                          : 1;
    char32_t letter = length == 1 ? first : first & (0x7F >> length);
    for (size_t i = 1; i < length; ++i) {
        if ((byte(i) & 0xC0) != 0x80) {
            // The byte that does not fit stays in the view and may begin the next letter.
            utf8.remove_prefix(i);
            return 0xFFFD;
        }
        letter = letter << 6 | (byte(i) & 0x3F);
    }
    utf8.remove_prefix(length);
    return length == 1 && first >= 0x80 ? char32_t(0xFFFD) : letter;
}

}  // namespace Font

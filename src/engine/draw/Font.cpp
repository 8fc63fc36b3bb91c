#include "engine/draw/Font.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_STROKER_H

#include <array>
#include <cstring>
#include <string>
#include <unordered_map>

#include "engine/core/Content.h"
#include "engine/core/Log.h"
#include "engine/draw/Textures.h"

namespace {

constexpr const char* FILES[] = {"fonts/latin.ttf", "fonts/korean.ttf", "fonts/persian.ttf"};
constexpr int GLYPH_PAGE = 1024;
constexpr size_t MOST_PAGES = 6;

struct Page {
    TextureId texture;
    int x = 1, y = 1, height = 0;  // the open shelf
};

struct Library {
    FT_Library library = nullptr;
    FT_Stroker stroker = nullptr;
    std::vector<std::string> files;  // FreeType reads from them as long as the faces live
    std::vector<FT_Face> faces;
    std::unordered_map<char32_t, float> advances;
    std::unordered_map<uint64_t, Font::Glyph> glyphs;
    std::vector<Page> pages;
    uint32_t generation = 1;

    Library() {
        FT_Init_FreeType(&library);
        FT_Stroker_New(library, &stroker);
        files.reserve(std::size(FILES));
        for (const char* name : FILES) {
            std::optional<std::string> bytes = Content::Read(name);
            FT_Face face = nullptr;
            if (bytes) files.push_back(std::move(*bytes));
            if (!bytes || FT_New_Memory_Face(library, reinterpret_cast<const FT_Byte*>(files.back().data()),
                                             FT_Long(files.back().size()), 0, &face) != 0) {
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
            if (FT_Get_Char_Index(face, letter) != 0) return face;
        return faces.empty() ? nullptr : faces.front();
    }

    Font::Glyph Draw(char32_t letter, int pixelSize, float outline);
    Font::Glyph Store(const FT_Bitmap& bitmap);
};

Library& Fonts() {
    static Library fonts;
    return fonts;
}

Font::Glyph Library::Draw(char32_t letter, int pixelSize, float outline) {
    const FT_Face face = FaceOf(letter);
    if (face == nullptr) return {};
    FT_Set_Pixel_Sizes(face, 0, FT_UInt(pixelSize));
    FT_Glyph glyph = nullptr;
    if (FT_Load_Char(face, letter, FT_LOAD_NO_BITMAP | FT_LOAD_TARGET_LIGHT) != 0 ||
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
    FT_Done_Glyph(glyph);
    return result;
}

Font::Glyph Library::Store(const FT_Bitmap& bitmap) {
    const int width = int(bitmap.width), height = int(bitmap.rows);
    if (width == 0 || height == 0 || width + 2 > GLYPH_PAGE || height + 2 > GLYPH_PAGE) return {};
    const auto fits = [&](Page& page) {
        if (page.x + width + 1 > GLYPH_PAGE) page = {page.texture, 1, page.y + page.height + 1, 0};
        return page.y + height + 1 <= GLYPH_PAGE;
    };
    if (pages.empty() || !fits(pages.back())) {
        if (pages.size() == MOST_PAGES) {
            // Rare: many sizes of many letters. All start anew, and every text asks for its letters again.
            for (const Page& page : pages) Textures::Release(page.texture);
            pages.clear();
            glyphs.clear();
            ++generation;
        }
        pages.push_back({Textures::Create(GLYPH_PAGE, GLYPH_PAGE, nullptr)});
    }
    Page& page = pages.back();
    std::vector<uint8_t> pixels(size_t(width) * size_t(height) * 4);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            std::memset(&pixels[size_t(y * width + x) * 4], bitmap.buffer[y * bitmap.pitch + x], 4);
    Textures::Update(page.texture, page.x, page.y, width, height, pixels.data());
    const Font::Glyph glyph{
        page.texture,
        {float(page.x) / GLYPH_PAGE, float(page.y) / GLYPH_PAGE, float(width) / GLYPH_PAGE, float(height) / GLYPH_PAGE},
        {},
        {float(width), float(height)}};
    page.x += width + 1;
    page.height = std::max(page.height, height);
    return glyph;
}

}  // namespace

namespace Font {

bool Has(char32_t letter) {
    const FT_Face face = Fonts().FaceOf(letter);
    return face != nullptr && FT_Get_Char_Index(face, letter) != 0;
}

float Advance(char32_t letter) {
    Library& fonts = Fonts();
    const auto known = fonts.advances.find(letter);
    if (known != fonts.advances.end()) return known->second;
    float advance = 0.6f;
    if (const FT_Face face = fonts.FaceOf(letter))
        if (FT_Load_Char(face, letter, FT_LOAD_NO_SCALE) == 0)
            advance = float(face->glyph->metrics.horiAdvance) / float(face->units_per_EM);
    return fonts.advances[letter] = advance;
}

Glyph Find(char32_t letter, int pixelSize, float outlinePixels) {
    Library& fonts = Fonts();
    // Outlines in quarter pixels: finer steps cannot be told apart.
    const uint64_t quarters = uint64_t(outlinePixels * 4 + 0.5f);
    const uint64_t key = uint64_t(letter) | uint64_t(pixelSize) << 24 | quarters << 40;
    const auto known = fonts.glyphs.find(key);
    if (known != fonts.glyphs.end()) return known->second;
    const Glyph glyph = fonts.Draw(letter, pixelSize, float(quarters) / 4);
    return fonts.glyphs[key] = glyph;
}

uint32_t Generation() {
    return Fonts().generation;
}

char32_t NextLetter(std::string_view& utf8) {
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
            utf8.remove_prefix(i);
            return 0xFFFD;
        }
        letter = letter << 6 | (byte(i) & 0x3F);
    }
    utf8.remove_prefix(length);
    return length == 1 && first >= 0x80 ? char32_t(0xFFFD) : letter;
}

}  // namespace Font

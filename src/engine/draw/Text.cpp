/*
 * Lays out text, draws it and finds the gaps between its letters for a cursor. Set reads the text
 * into letters, breaks them into lines, shrinks them if need be and gives each letter its place;
 * Draw makes the quads later, when it knows the scale on the screen, and keeps them until that
 * scale or the font's pages change. Text that reads from the right is put into display order with
 * FriBidi, and each letter remembers the byte it came from, so that gaps can be given as places in
 * the original text.
 */
#include "engine/draw/Text.h"

#include <fribidi.h>

#include <optional>

#include "engine/core/Text.h"
#include "engine/draw/Font.h"

namespace {

constexpr std::string_view COLOR_OPENS = "<color=", COLOR_CLOSES = "</color>";

// The length of the colour mark that the text begins with; 0 when it begins with none.
size_t MarkLength(std::string_view text) {
    if (text.starts_with(COLOR_CLOSES)) return COLOR_CLOSES.size();
    if (!text.starts_with(COLOR_OPENS)) return 0;
    const size_t end = text.find('>');
    // A mark whose colour can't be read counts as none, so it is shown as ordinary letters. The
    // position of '>' plus one is the length, as the mark starts at 0.
    const bool isColor = end != text.npos && Text::ToColor(text.substr(COLOR_OPENS.size(), end - COLOR_OPENS.size()));
    return isColor ? end + 1 : 0;
}

bool IsRightToLeft(char32_t c) {
    // Hebrew, Arabic and their neighbours, then their presentation forms. The last range stops
    // before 0xFEFF, the byte order mark.
    return (c >= 0x590 && c < 0x900) || (c >= 0xFB1D && c < 0xFE00) || (c >= 0xFE70 && c < 0xFEFF);
}

// Letters that are joined already: a text of the game, in display order.
bool IsJoined(char32_t c) {
    // Starts later than the range above, because the Hebrew forms before 0xFB50 are no sign of
    // joining.
    return (c >= 0xFB50 && c < 0xFE00) || (c >= 0xFE70 && c < 0xFEFF);
}

// Also what stands between such words, but no number.
bool RunsToTheLeft(char32_t c) {
    // Western, Arabic-Indic and extended Arabic-Indic digits. The latter two lie inside the
    // right-to-left range but are still written from left to right.
    const bool isDigit = (c >= '0' && c <= '9') || (c >= 0x660 && c < 0x66A) || (c >= 0x6F0 && c < 0x6FA);
    return !isDigit && (c < 'A' || IsRightToLeft(c));
}

// By somebody whose script reads from the right.
bool IsTyped(std::string_view text) {
    bool isTurned = false;
    while (!text.empty()) {
        const char32_t letter = Font::NextLetter(text);
        // One joined letter is enough: the whole text is then taken to be in display order and
        // must not be turned again.
        if (IsJoined(letter)) return false;
        isTurned |= IsRightToLeft(letter);
    }
    return isTurned;
}

bool DiffersInColorOnly(const TextStyle& a, const TextStyle& b) {
    // Evens out the colours and compares the rest, so whatever else the style's comparison covers
    // counts as a change of layout.
    TextStyle same = a;
    same.color = b.color;
    same.outlineColor = b.outlineColor;
    same.shadowColor = b.shadowColor;
    return same == b;
}

void AppendUtf8(std::string& out, char32_t c) {
    if (c < 0x80) {
        out += char(c);
    } else if (c < 0x800) {
        // For example 0x5D0 has the upper bits 0x17 and the lower six 0x10, which gives the bytes
        // D7 90.
        out += {char(0xC0 | c >> 6), char(0x80 | (c & 63))};
    } else if (c < 0x10000) {
        out += {char(0xE0 | c >> 12), char(0x80 | (c >> 6 & 63)), char(0x80 | (c & 63))};
    } else {
        out += {char(0xF0 | c >> 18), char(0x80 | (c >> 12 & 63)), char(0x80 | (c >> 6 & 63)), char(0x80 | (c & 63))};
    }
}

}  // namespace

void TextBlock::Set(std::string_view text, const TextStyle& style, Vec2 box) {
    // Draw takes the style's colours afresh each time, so lines and quads can stay. A letter size
    // of 0 means that nothing has been laid out yet.
    if (text == text_ && box == box_ && letterSize_ > 0 && DiffersInColorOnly(style_, style)) {
        style_ = style;
        return;
    }
    text_ = text;
    style_ = style;
    box_ = box;
    // Makes the next Draw build new quads, even at an unchanged scale.
    quadsFor_ = 0;
    Read();

    letterSize_ = style.size;
    for (;;) {
        // Advances are measured in letter sizes, so the box is divided by the size instead. That
        // is why Read runs once while the lines are broken anew for each size tried.
        const bool cutsWords = Break(style.wraps && box.x > 0 ? box.x / letterSize_ : 1e9f);
        float widest = 0;
        for (const Line& line : lines_) widest = std::max(widest, line.width);
        const float lines = float(lines_.size()) - 1;
        // The first line takes a full LINE and each further one LINE times lineHeight: three lines
        // at 1.2 make 3.4.
        size_ = Vec2{widest, Font::LINE * (1 + lines * style.lineHeight)} * letterSize_;
        // A cut word counts as not fitting, so the text shrinks before it is split. The small
        // allowance keeps rounding from costing a step.
        const bool fits =
            !cutsWords && (box.x <= 0 || size_.x <= box.x * 1.001f) && (box.y <= 0 || size_.y <= box.y * 1.001f);
        if (fits || style.smallest <= 0 || letterSize_ <= style.smallest) break;
        // From 40 with a smallest of 30 it tries 38, 36.1, 34.3, 32.6, 31.0 and at last exactly
        // 30, where the loop ends whether the text fits or not.
        letterSize_ = std::max(style.smallest, letterSize_ * 0.95f);
    }
    Place();
}

static std::string Turned(std::string_view text, std::vector<uint32_t>* bytes);

void TextBlock::Read() {
    letters_.clear();
    std::vector<Color> colors;
    std::string turned;
    std::vector<uint32_t> places;
    const bool isTyped = style_.isPlain && IsTyped(text_);
    if (isTyped) turned = Turned(text_, &places);
    const std::string_view shown = isTyped ? turned : text_;
    size_t next = 0;
    for (std::string_view rest = shown; !rest.empty();) {
        if (const size_t mark = style_.isPlain ? 0 : MarkLength(rest)) {
            // Marks nest: an opening one covers those before it until it is closed. A closing mark
            // without an opening one is dropped.
            if (rest.starts_with(COLOR_OPENS))
                colors.push_back(*Text::ToColor(rest.substr(COLOR_OPENS.size(), mark - COLOR_OPENS.size() - 1)));
            else if (!colors.empty())
                colors.pop_back();
            rest.remove_prefix(mark);
            continue;
        }
        // Taken before NextLetter shortens the rest. In typed text the places count on for every
        // letter, also for a '\r' that is skipped below, or the two would fall out of step.
        const uint32_t byte = isTyped ? places[next++] : uint32_t(shown.size() - rest.size());
        const char32_t code = Font::NextLetter(rest);
        if (code == '\r') continue;
        // Joined letters must touch, so spacing is left out after letters that read from the
        // right.
        const float advance = code == '\n' ? 0 : Font::Advance(code) + (IsRightToLeft(code) ? 0 : style_.spacing);
        letters_.push_back({code, byte, colors.empty() ? Color{} : colors.back(), !colors.empty(), advance, {}});
    }
}

// Fills lines_ for a width given in letter sizes and tells whether a word had to be cut.
bool TextBlock::Break(float widest) {
    lines_.clear();
    bool cutsWords = false;
    const auto widthOf = [&](size_t first, size_t end) {
        float width = 0;
        for (size_t i = first; i < end; ++i) width += letters_[i].advance;
        return width;
    };
    const auto isSpace = [&](size_t i) { return letters_[i].code == ' '; };
    const auto add = [&](size_t first, size_t end) { lines_.push_back({first, end, widthOf(first, end), {}}); };

    // Runs once more at the very end, so an empty text has one empty line and "a\n" has two. Draw
    // and GapNear count on there being at least one.
    for (size_t first = 0; first <= letters_.size();) {
        size_t end = first;
        bool turned = false;
        for (; end < letters_.size() && letters_[end].code != '\n'; ++end) turned |= IsRightToLeft(letters_[end].code);
        const size_t next = end + 1;
        // Text in display order that reads from the right has its first words at the end.
        while (turned && end - first > 1 && widthOf(first, end) > widest) {
            // Takes letters from the end as long as they fit. "cc bb aa" with room for 4 gets "b
            // aa", moves on past the space and leaves the line "aa"; then follow "bb" and "cc".
            size_t begin = end;
            float width = 0;
            while (begin > first && width + letters_[begin - 1].advance <= widest) width += letters_[--begin].advance;
            size_t word = begin;
            while (word < end && !isSpace(word)) ++word;
            // The line already begins at a word when a space stands right before it.
            const bool isWhole = begin > first && isSpace(begin - 1);
            if (!isWhole && word < end) begin = word + 1;
            cutsWords |= !isWhole && word == end;
            // At least one letter for each line, or a box narrower than a letter would never let
            // the loop end.
            begin = std::min(begin, end - 1);
            add(begin, end);
            end = begin;
            while (end > first && isSpace(end - 1)) --end;
        }
        while (!turned && end - first > 1 && widthOf(first, end) > widest) {
            size_t stop = first;
            float width = 0;
            while (stop < end && width + letters_[stop].advance <= widest) width += letters_[stop++].advance;
            // Goes back to the last space. "aa bb cc" with room for 4 stops inside "bb", so the
            // line is "aa"; with room for 5 it stops on the space itself and keeps "aa bb".
            size_t word = stop;
            while (word > first && !isSpace(word)) --word;
            if (word > first) stop = word;
            cutsWords |= word == first;
            // Again at least one letter, so that the loop moves on.
            stop = std::max(stop, first + 1);
            // Spaces at a break belong to neither line; their width would push centred text aside.
            size_t last = stop;
            while (last > first && isSpace(last - 1)) --last;
            add(first, last);
            first = stop;
            while (first < end && isSpace(first)) ++first;
        }
        add(first, end);
        first = next;
    }
    return cutsWords;
}

void TextBlock::Place() {
    // A side of the box that isn't given is as long as the text itself, so alignment changes
    // nothing there.
    const Vec2 box{box_.x > 0 ? box_.x : size_.x, box_.y > 0 ? box_.y : size_.y};
    const float shareX = style_.alignX == AlignX::Left ? 0 : style_.alignX == AlignX::Center ? 0.5f : 1;
    const float shareY = style_.alignY == AlignY::Bottom ? 0 : style_.alignY == AlignY::Middle ? 0.5f : 1;
    bounds_ = {(box.x - size_.x) * shareX, (box.y - size_.y) * shareY, size_.x, size_.y};
    // With y up the first line hangs from the top edge, its base line one ascent below.
    float baseLine = bounds_.yMax() - Font::ASCENT * letterSize_;
    // What reads from the right begins there, in a block that stays where it is.
    const auto isOfThose = [](const Letter& letter) { return IsRightToLeft(letter.code); };
    const bool isTurned = style_.alignX == AlignX::Left && std::ranges::any_of(letters_, isOfThose);
    for (Line& line : lines_) {
        const float width = line.width * letterSize_;
        // Such lines end together at the right edge of the widest one, not of the box: with a
        // widest of 120, a line of 80 begins at 40.
        Vec2 pen{isTurned ? size_.x - width : (box.x - width) * shareX, baseLine};
        // Kept for empty lines too, where a cursor has no letter to stand at.
        line.start = pen;
        for (size_t i = line.first; i < line.end; ++i) {
            letters_[i].pen = pen;
            pen.x += letters_[i].advance * letterSize_;
        }
        baseLine -= Font::LINE * style_.lineHeight * letterSize_;
    }
}

void TextBlock::MakeQuads(float pixelsPerUnit) const {
    // Letters of size 20 at 1.5 pixels a unit are fetched at 30 pixels, and each of those pixels
    // is then 0.667 units wide.
    const int pixelSize = std::clamp(int(letterSize_ * pixelsPerUnit + 0.5f), 4, 300);
    const float perPixel = letterSize_ / float(pixelSize);
    const auto fill = [&](std::vector<Quad>& quads, float outline) {
        quads.clear();
        for (const Line& line : lines_)
            for (size_t i = line.first; i < line.end; ++i) {
                const Letter& letter = letters_[i];
                // The outline is given in units and wanted in pixels: 2 units become 3 in the
                // example above.
                const Font::Glyph glyph = Font::Find(letter.code, pixelSize, outline / perPixel);
                // Letters without a picture get no quad, so each quad has to carry the index of
                // its letter.
                if (glyph.texture == 0) continue;
                // On whole pixels of the line, so that equal letters look equal.
                const float x = line.start.x + std::round((letter.pen.x - line.start.x) / perPixel) * perPixel;
                const float top = letter.pen.y - glyph.offset.y * perPixel, height = glyph.size.y * perPixel;
                quads.push_back({glyph.texture,
                                 glyph.uv,
                                 {x + glyph.offset.x * perPixel, top - height, glyph.size.x * perPixel, height},
                                 uint32_t(i)});
            }
    };
    // The pages may be emptied while the letters are fetched; then all of them are fetched again.
    for (int attempt = 0; attempt < 2; ++attempt) {
        // Noted before the fetching. If the pages are emptied in the second attempt as well, the
        // number is out of date and the next Draw tries again.
        generation_ = Font::Generation();
        fill(fills_, 0);
        outlines_.clear();
        if (style_.outline > 0) fill(outlines_, style_.outline);
        if (generation_ == Font::Generation()) break;
    }
    // Holds the scale asked for, not the clamped pixel size, since Draw compares it with scales.
    quadsFor_ = pixelsPerUnit;
}

void TextBlock::Draw(DrawList& list, const Affine& place, Color tint) const {
    Affine toPixels = list.View() * place;
    // The root of the area's growth: one measure that turning and mirroring leave alone.
    const float scale = std::sqrt(std::abs(toPixels.Determinant()));
    if (scale <= 0) return;
    // A scale counts as resting when two draws in a row have it, or when it is the first. It is
    // noted even while the text is invisible.
    if (lastScale_ == 0 || scale == lastScale_) restingScale_ = scale;
    lastScale_ = scale;
    if (letters_.empty() || tint.a <= 0) return;
    // New pictures only for a clearly different size: a text that swells a little keeps those that it has, and one that
    // pops up or shrinks away those of its size at rest.
    const float wanted = std::max(scale, restingScale_);
    // Quads made for a scale of 2 serve from 1.6 to 2.5.
    if (generation_ != Font::Generation() || quadsFor_ <= 0 || wanted > quadsFor_ * 1.25f || wanted < quadsFor_ * 0.8f)
        MakeQuads(wanted);
    // Upright text begins on a whole pixel and stays sharp.
    if (toPixels.b == 0 && toPixels.c == 0 && std::abs(scale - quadsFor_) < 1e-3f) {
        // Moves the text by half a pixel at most. This helps only when the letters were made for
        // just this scale, hence the test.
        const Vec2 start = toPixels * lines_.front().start;
        toPixels.tx += std::round(start.x) - start.x;
        toPixels.ty += std::round(start.y) - start.y;
    }
    // Half transparent letters would show the outline that lies under them.
    const float alpha = tint.a * list.Tint().a;
    // The list's own tint counts too: it may make the letters half transparent although the tint
    // given here is full.
    const bool asOne = style_.outline > 0 && alpha > 0 && alpha < 1;
    if (asOne) {
        list.BeginGroup(tint.a);
        tint.a = 1;
    }
    // The shadow is cast by the outline where there is one, as that is the wider shape. It is
    // drawn first and the fill last, each over the one before.
    const std::vector<Quad>& under = style_.outline > 0 ? outlines_ : fills_;
    if (style_.shadow != Vec2{}) DrawQuads(list, toPixels, under, style_.shadow, &style_.shadowColor, tint);
    if (style_.outline > 0) DrawQuads(list, toPixels, outlines_, {}, &style_.outlineColor, tint);
    DrawQuads(list, toPixels, fills_, {}, nullptr, tint);
    if (asOne) list.EndGroup();
}

void TextBlock::DrawQuads(DrawList& list, const Affine& toPixels, const std::vector<Quad>& quads, Vec2 shift,
                          const Color* all, Color tint) const {
    // Shadow and outline fade with the text's colour, while the fill has that alpha in its own
    // colour already.
    const float alpha = all ? style_.color.a : 1;
    for (size_t first = 0, end; first < quads.size(); first = end) {
        // Quads in a row with the same texture go into one call. The run also ends at the first
        // letter that is not to be shown yet.
        for (end = first;
             end < quads.size() && quads[end].texture == quads[first].texture && quads[end].letter < shown_;)
            ++end;
        // A quad matches its own texture, so an empty run can only mean that the letter is still
        // hidden.
        if (end == first) return;
        Vertex* v = list.AddQuads(quads[first].texture, end - first);
        for (size_t i = first; i < end; ++i, v += 4) {
            const Quad& quad = quads[i];
            const Letter& letter = letters_[quad.letter];
            // A marked letter keeps its colour but fades with the text: 0.5 in the mark and 0.5 in
            // the style make 0.25.
            const Color own = letter.isColored ? letter.color.WithAlpha(letter.color.a * style_.color.a) : style_.color;
            const uint32_t color = list.Packed((all ? all->WithAlpha(all->a * alpha) : own) * tint);
            SetQuad(v, toPixels, {quad.area.x + shift.x, quad.area.y + shift.y, quad.area.width, quad.area.height},
                    quad.uv, color);
        }
    }
}

bool TextBlock::ReadsFromTheRight() const {
    // The same test as in Read, so it tells whether the letters were turned there.
    return style_.isPlain && IsTyped(text_);
}

Vec2 TextBlock::GapBefore(size_t byte) const {
    if (ReadsFromTheRight()) {
        const Letter *before = nullptr, *first = nullptr;
        for (const Line& line : lines_)
            for (size_t i = line.first; i < line.end; ++i) {
                const Letter& letter = letters_[i];
                // Display order mixes up the bytes, so all letters are searched for the nearest
                // one before the gap and for the first of the text.
                if (letter.byte < byte && (!before || letter.byte > before->byte)) before = &letter;
                if (!first || letter.byte < first->byte) first = &letter;
            }
        if (!first) return {};
        const Letter& beside = before ? *before : *first;
        // Behind a letter that reads from the right is its left side, behind a digit its right.
        // Before the first letter it is the other way round.
        const bool isOnItsLeft = RunsToTheLeft(beside.code) == (before != nullptr);
        return beside.pen + Vec2{isOnItsLeft ? 0 : beside.advance * letterSize_, 0};
    }
    // Here the bytes rise with the letters, so the first one at or after the byte stands right
    // behind the gap.
    size_t next = 0;
    while (next < letters_.size() && letters_[next].byte < byte) ++next;
    for (const Line& line : lines_)
        if (next >= line.first && next < line.end) return letters_[next].pen;
    // Behind the last letter of a line.
    for (const Line& line : lines_)
        if (next >= line.first && next <= line.end + 1) return line.start + Vec2{line.width * letterSize_, 0};
    return {};
}

size_t TextBlock::GapNear(Vec2 point) const {
    const float line = Font::LINE * style_.lineHeight * letterSize_;
    // Rows count from the top down; a point above or below the text is taken to the first or last
    // line.
    const int row = int((bounds_.yMax() - point.y) / line);
    const Line& chosen = lines_[size_t(std::clamp(row, 0, int(lines_.size()) - 1))];
    const bool isTyped = ReadsFromTheRight();
    const auto gapBeside = [&](const Letter& letter, bool isOnItsLeft) {
        // The side on which the letter begins gives its own byte, the other side the byte behind
        // it. NextLetter steps over the whole letter: one of two bytes at 4 gives 6.
        if (RunsToTheLeft(letter.code) != isOnItsLeft) return size_t(letter.byte);
        std::string_view rest = std::string_view(text_).substr(letter.byte);
        Font::NextLetter(rest);
        return text_.size() - rest.size();
    };
    // The middle of a letter decides: with its pen at 10 and a width of 8, a point at 13 falls
    // before it and one at 15 goes on to the next.
    for (size_t i = chosen.first; i < chosen.end; ++i)
        if (point.x < letters_[i].pen.x + letters_[i].advance * letterSize_ / 2)
            return isTyped ? gapBeside(letters_[i], true) : letters_[i].byte;
    if (isTyped && chosen.end > chosen.first) return gapBeside(letters_[chosen.end - 1], false);
    // Right of the whole line: the gap before the line break or space that ended it, or the end of
    // the text.
    return chosen.end < letters_.size() ? letters_[chosen.end].byte : text_.size();
}

// `bytes`: where each letter of the result stands in a plain text.
static std::string Turned(std::string_view text, std::vector<uint32_t>* bytes) {
    // Marks stand for one letter while the order is turned: their place decides which letters they colour.
    std::vector<FriBidiChar> letters;
    std::vector<uint32_t> places;
    std::vector<int> colorOf;  // index of the opening mark, -1: none
    std::vector<std::string_view> marks;
    std::vector<int> open;
    bool turned = false;
    for (std::string_view rest = text; !rest.empty();) {
        // With `bytes` the text is plain, and what looks like a mark is kept as letters.
        if (const size_t mark = bytes ? 0 : MarkLength(rest)) {
            if (rest.starts_with(COLOR_OPENS)) {
                open.push_back(int(marks.size()));
                marks.push_back(rest.substr(0, mark));
            } else if (!open.empty()) {
                open.pop_back();
            }
            rest.remove_prefix(mark);
            continue;
        }
        places.push_back(uint32_t(text.size() - rest.size()));
        letters.push_back(Font::NextLetter(rest));
        // Letters, places and colours share one index, which leads back to the source after the
        // turning.
        colorOf.push_back(open.empty() ? -1 : open.back());
        turned |= IsRightToLeft(letters.back());
    }
    if (bytes) bytes->clear();
    if (!turned) {
        if (bytes) *bytes = std::move(places);
        return std::string(text);
    }

    std::string out;
    int color = -1;
    // Marks are written only where the colour changes, and the old one is closed first. Nested
    // colours thus come out side by side, with the outer one opened again after the inner.
    const auto colorTo = [&](int next) {
        if (next == color) return;
        if (color >= 0) out += COLOR_CLOSES;
        if (next >= 0) out += marks[size_t(next)];
        color = next;
    };
    // Each paragraph by itself, so that the lines stay in their order.
    for (size_t first = 0; first <= letters.size();) {
        size_t end = first;
        while (end < letters.size() && letters[end] != '\n') ++end;
        const FriBidiStrIndex length = FriBidiStrIndex(end - first);
        if (length > 0) {
            // A copy, as shaping and reordering write over it.
            std::vector<FriBidiChar> seen(letters.begin() + long(first), letters.begin() + long(end));
            std::vector<FriBidiCharType> types(seen.size());
            std::vector<FriBidiBracketType> brackets(seen.size());
            std::vector<FriBidiLevel> levels(seen.size());
            std::vector<FriBidiJoiningType> joins(seen.size());
            std::vector<FriBidiStrIndex> order(seen.size());
            // Starts as 0, 1, 2 and is reordered along with the letters, so that order[i] tells
            // where the i-th letter shown stood before.
            for (FriBidiStrIndex i = 0; i < length; ++i) order[size_t(i)] = i;
            fribidi_get_bidi_types(seen.data(), length, types.data());
            fribidi_get_bracket_types(seen.data(), length, types.data(), brackets.data());
            // One such letter makes a sentence that reads from the right, even when it begins with a name or a number.
            const bool isTurned = std::any_of(seen.begin(), seen.end(), [](FriBidiChar c) { return IsRightToLeft(c); });
            FriBidiParType base = isTurned ? FRIBIDI_PAR_RTL : FRIBIDI_PAR_ON;
            [[maybe_unused]] const FriBidiLevel highest =
                fribidi_get_par_embedding_levels_ex(types.data(), brackets.data(), length, &base, levels.data());
            // Joining depends on the neighbours in reading order, so the letters are shaped before
            // they are reordered.
            fribidi_get_joining_types(seen.data(), length, joins.data());
            fribidi_join_arabic(types.data(), length, levels.data(), joins.data());
            fribidi_shape(FRIBIDI_FLAGS_DEFAULT | FRIBIDI_FLAGS_ARABIC, levels.data(), length, joins.data(),
                          seen.data());
            // Small marks stay before their letter: they have no width and are drawn over what comes next.
            [[maybe_unused]] const FriBidiLevel ordered = fribidi_reorder_line(
                FRIBIDI_FLAG_REMOVE_SPECIALS, types.data(), length, 0, base, levels.data(), seen.data(), order.data());
            for (size_t i = 0; i < seen.size(); ++i) {
                // Left over where two letters became one, or only there to keep two apart.
                constexpr FriBidiChar NON_JOINER = 0x200C;
                if (seen[i] == FRIBIDI_CHAR_FILL || seen[i] == NON_JOINER) continue;
                // The order counts within the paragraph, so its beginning is added.
                colorTo(colorOf[first + size_t(order[i])]);
                AppendUtf8(out, seen[i]);
                if (bytes) bytes->push_back(places[first + size_t(order[i])]);
            }
        }
        if (end < letters.size()) {
            out += '\n';
            // The line break has a place of its own, because Read takes one for each letter of the
            // result.
            if (bytes) bytes->push_back(places[end]);
        }
        first = end + 1;
    }
    colorTo(-1);
    return out;
}

std::string DisplayOrder(std::string_view text) {
    // Without `bytes`, colour marks are understood and set again round the turned letters. Joined
    // letters in the result keep IsTyped from having it turned a second time.
    return Turned(text, nullptr);
}

/*
 * Keeps a text with its style and has a TextBlock lay it out for the rectangle when it is drawn or
 * asked for. Changes to text or style report through UiRect::ContentChanged, so that layouts can
 * follow. A second block measures the text without the rectangle's limits, which leaves the drawn
 * one undisturbed.
 */
#include "engine/ui/Label.h"

REGISTER_COMPONENT(Label);

template <>
struct EnumNames<AlignX> {
    static std::span<const EnumName> All() {
        static constexpr EnumName NAMES[] = {{"Left", 0}, {"Center", 1}, {"Right", 2}};
        return NAMES;
    }
};
template <>
struct EnumNames<AlignY> {
    static std::span<const EnumName> All() {
        static constexpr EnumName NAMES[] = {{"Top", 0}, {"Middle", 1}, {"Bottom", 2}};
        return NAMES;
    }
};

Label::Label() {
    takesTouches = false;
    style_.outline = OUTLINE_BY_SIZE;
}

void Label::Describe(Fields& f) {
    Graphic::Describe(f);
    f("text", text_);
    f("size", style_.size);
    f("smallest", style_.smallest);
    f("outline", style_.outline);
    f("outlineColor", style_.outlineColor);
    f("shadow", style_.shadow);
    f("shadowColor", style_.shadowColor);
    f("alignX", style_.alignX);
    f("alignY", style_.alignY);
    f("wraps", style_.wraps);
    f("lineHeight", style_.lineHeight);
    f("spacing", style_.spacing);
    f("plain", style_.isPlain);
}

void Label::SetText(std::string_view text) {
    // Set even for an equal text, so a label that was partly typed shows whole again.
    typed_ = 1;
    if (text == text_) return;
    text_ = text;
    UiRect::ContentChanged();
}

void Label::SetStyle(const TextStyle& style) {
    if (style == style_) return;
    style_ = style;
    UiRect::ContentChanged();
}

// The colour goes in opaque; Draw applies its alpha to the whole block, coloured marks included.
// An outline by size grows with the letters: size 20 gives 1.5 + 0.9 = 2.4.
TextStyle Label::DrawnStyle() const {
    TextStyle style = style_;
    style.color = color.WithAlpha(1);  // marks have colours of their own
    if (style.outline == OUTLINE_BY_SIZE) style.outline = 1.5f + 0.045f * style.size;
    return style;
}

const TextBlock& Label::Block() const {
    block_.Set(text_, DrawnStyle(), rect().Size());
    return block_;
}

// As wide as the text wants to be; a label that wraps keeps its width and grows in height.
Vec2 Label::ContentSize() const {
    // Zero stands for no limit, in height and, without wrapping, in width.
    measured_.Set(text_, DrawnStyle(), {style_.wraps ? rect().Size().x : 0, 0});
    return measured_.Size();
}

void Label::Draw(DrawList& list, const Affine& place) {
    // Also without anything to show: the block learns its size on the screen.
    const Rect area = rect().Local();
    Block();
    // Rounds down: half of 9 letters shows 4. The largest size_t means all of them.
    block_.ShowLetters(typed_ < 1 ? size_t(typed_ * float(block_.LetterCount())) : size_t(-1));
    block_.Draw(list, place * Affine{1, 0, 0, 1, area.x, area.y}, {1, 1, 1, color.a});
}

Tween Label::TypeTo(std::string text, float seconds) {
    return Tween::Value(
        this, [] { return 0.0f; }, 1, seconds,
        [this, text = std::move(text)](float part) {
            // SetText resets typed_ to 1, so the part must be set after it. The whole text is laid
            // out from the start, and letters keep their places while they appear.
            SetText(text);
            typed_ = part;
        });
}

/*
 * Edits a UTF-8 string and mirrors it in a label. While the field has the focus, UpdateSelected
 * events bring the typed keys to Take, which moves cursor_ or builds a new string and hands it to
 * SetText. SetText stores it, refreshes label, placeholder and cursor, and then tells the
 * listeners. cursor_ is a byte offset that has to stand between letters, not within one. Focus and
 * Leave are a pair: selection, text input and the active sprite are turned on by the first and
 * taken back by the second.
 */
#include "engine/ui/InputField.h"

#include "engine/core/Text.h"
#include "engine/core/World.h"
#include "engine/draw/Font.h"

REGISTER_COMPONENT(InputField);

namespace {
constexpr float BLINK_SECONDS = 0.5f;

// In UTF-8 the bytes after a letter's first one have the top bits 10: "é" is C3 A9, and A9 & C0
// gives 80.
bool IsInsideLetter(char byte) {
    return (static_cast<unsigned char>(byte) & 0xC0) == 0x80;
}

// Goes one byte back, then on over inner bytes: in "aé" it leads from 3 to 1. At 0 it stays there.
size_t Before(std::string_view text, size_t at) {
    if (at > 0) --at;
    while (at > 0 && IsInsideLetter(text[at])) --at;
    return at;
}
size_t After(std::string_view text, size_t at) {
    if (at < text.size()) ++at;
    while (at < text.size() && IsInsideLetter(text[at])) ++at;
    return at;
}
}  // namespace

void InputField::Describe(Fields& f) {
    f("text", text_);
    f("interactable", interactable);
    f("onlyDigits", onlyDigits);
    f("onlyDrawn", onlyDrawn);
    f("isSecret", isSecret);
    f("wraps", wraps);
    f("givesBack", givesBack);
    f("longest", longest);
    f("label", label_, Needed);
    f("placeholder", placeholder_);
    f("activeSprite", activeSprite_);
    f("onChange", onChange_);
    f("onEnd", onEnd_);
}

void InputField::Created() {
    rect();
    if (!label_) return;
    TextStyle style = label_->Style();
    // Plain, so that a colour mark typed by the player shows as letters and the label's bytes go
    // on matching cursor_.
    style.isPlain = true;
    style.wraps = wraps;
    label_->SetStyle(style);
    const Ref<Object> cursor = Object::Create("Cursor", &label_->object());
    cursorImage_ = cursor->Add<Image>();
    cursorImage_->takesTouches = false;
    cursorImage_->color = label_->color;
    // ShowCursor sets positions that count from the label's lower left corner. The pivot then
    // leaves a fifth of the cursor's height below that point.
    cursorImage_->rect().SetAnchor(Anchor::BottomLeft);
    cursorImage_->rect().SetPivot({0.5f, 0.2f});
    cursorImage_->rect().SetSize({3, style.size * 1.2f});
    cursor->SetActive(false);
    ShowText();
}

void InputField::Disabled() {
    Leave();
}

bool InputField::Handles(PointerKind kind) const {
    return kind == PointerKind::Click || kind == PointerKind::Select || kind == PointerKind::Deselect ||
           kind == PointerKind::UpdateSelected;
}

void InputField::OnPointer(PointerEvent& event) {
    switch (event.kind) {
        case PointerKind::Click:
            if (!interactable) return;
            Focus();
            if (label_) {
                const Rect area = label_->rect().Local();
                // GapNear is given a point measured from the lower left corner of the label's
                // rectangle, while ToLocal counts from the label's own origin.
                cursor_ = label_->Block().GapNear(label_->transform().ToLocal(event.position) - Vec2{area.x, area.y});
                // Stars take one byte each, so the gap found is a number of letters. It is turned
                // into bytes of the real text: gap 1 in "éa" is byte 2.
                if (isSecret) cursor_ = ::Text::FirstLetters(text_, cursor_).size();
            }
            ShowCursor();
            break;
        case PointerKind::Deselect: Leave(); break;
        case PointerKind::UpdateSelected:
            // The focus is tested for each key, since Enter or Escape may end it midway; keys
            // after that are dropped.
            for (const Typing& typing : Input::Typed())
                if (hasFocus_) Take(typing);
            break;
        default: break;
    }
}

void InputField::Focus() {
    if (hasFocus_ || !IsActive()) return;
    hasFocus_ = true;
    textBefore_ = text_;
    cursor_ = text_.size();
    Pointer::Select(&object());
    Input::AskForText(true);
    if (const Ref<Image> image = Get<Image>(); image && !activeSprite_.empty()) {
        normalSprite_ = image->SpriteName();
        image->SetSprite(activeSprite_);
    }
    ShowCursor();
}

void InputField::Leave() {
    if (!hasFocus_) return;
    // Cleared first, so that a Deselect arriving during the calls below stops at the test above
    // and the end is told once.
    hasFocus_ = false;
    Input::AskForText(false);
    // If another object has been selected meanwhile, its selection must stay.
    if (Pointer::Selected() == &object()) Pointer::Select(nullptr);
    if (const Ref<Image> image = Get<Image>(); image && !activeSprite_.empty()) image->SetSprite(normalSprite_);
    ShowCursor();
    CallAll(onEnd_);
    ended(text_);
}

void InputField::Cancel() {
    if (!hasFocus_) return;
    // Comes before Leave, so that the end listeners receive the restored text.
    SetText(textBefore_);
    Leave();
}

void InputField::Update(float) {
    if (!hasFocus_) return;
    blink_ += World::UnscaledDelta();
    // Seen in the first half of each second: a blink_ of 1.7 leaves 0.7, which hides it.
    if (cursorImage_) cursorImage_->SetEnabled(std::fmod(blink_, 2 * BLINK_SECONDS) < BLINK_SECONDS);
}

void InputField::Take(const Typing& typing) {
    switch (typing.key) {
        case Typing::Text: Insert(typing.text); break;
        case Typing::Backspace:
        case Typing::Delete: {
            const size_t from = typing.key == Typing::Backspace ? Before(text_, cursor_) : cursor_;
            const size_t to = typing.key == Typing::Backspace ? cursor_ : After(text_, cursor_);
            std::string text = text_;
            text.erase(from, to - from);
            cursor_ = from;
            SetText(text);
            break;
        }
        case Typing::Left:
        case Typing::Right: {
            // Where text reads from the right, Left leads to later bytes and Right to earlier
            // ones.
            const bool isForward = (typing.key == Typing::Left) == (label_ && label_->Block().ReadsFromTheRight());
            cursor_ = isForward ? After(text_, cursor_) : Before(text_, cursor_);
            break;
        }
        case Typing::Home: cursor_ = 0; break;
        case Typing::End: cursor_ = text_.size(); break;
        case Typing::Enter:
            submitted(text_);
            Leave();
            break;
        case Typing::Tab: tabbed(); break;
        case Typing::Escape: givesBack ? Cancel() : Leave(); break;
    }
    ShowCursor();
}

void InputField::Insert(std::string_view typed) {
    std::string taken;
    for (size_t at = 0; at < typed.size();) {
        const size_t next = After(typed, at);
        const bool isControl = static_cast<unsigned char>(typed[at]) < ' ';
        const bool isDigit = typed[at] >= '0' && typed[at] <= '9';
        std::string_view letter = typed.substr(at, next - at);
        const bool isDrawn = !onlyDrawn || Font::Has(Font::NextLetter(letter));
        // With longest at 5 and three letters present, typing "abc" takes "a" and "b"; for "c" the
        // sum is 5 and no longer below the limit. Letters are refused one by one, so the rest of a
        // long insertion still gets in. SetText applies none of these limits.
        if (!isControl && isDrawn && (isDigit || !onlyDigits) &&
            (longest == 0 || int(::Text::CountLetters(text_) + ::Text::CountLetters(taken)) < longest))
            taken += typed.substr(at, next - at);
        at = next;
    }
    if (taken.empty()) return;
    std::string text = text_;
    text.insert(cursor_, taken);
    // Moved before SetText, because that call already places the cursor through ShowText.
    cursor_ += taken.size();
    SetText(text);
}

void InputField::SetText(std::string_view text) {
    // An equal text reaches no listener, so one that writes the same text back does not start a
    // loop.
    if (text == text_) return;
    text_ = text;
    // The new text may be shorter or have other letters here: the cursor is pulled to the end,
    // then back to the start of a letter.
    cursor_ = std::min(cursor_, text_.size());
    while (cursor_ > 0 && cursor_ < text_.size() && IsInsideLetter(text_[cursor_])) --cursor_;
    ShowText();
    CallAll(onChange_);
    changed(text_);
}

void InputField::ShowText() {
    if (label_) label_->SetText(isSecret ? std::string(::Text::CountLetters(text_), '*') : text_);
    if (placeholder_) placeholder_->SetActive(text_.empty());
    ShowCursor();
}

void InputField::ShowCursor() {
    if (!cursorImage_) return;
    cursorImage_->object().SetActive(hasFocus_);
    if (!hasFocus_) return;
    blink_ = 0;
    // The label holds stars when secret, so the bytes before the cursor are counted as letters:
    // byte 2 of "éa" is gap 1.
    const size_t shown = isSecret ? ::Text::CountLetters(std::string_view(text_).substr(0, cursor_)) : cursor_;
    cursorImage_->rect().SetAnchoredPosition(label_->Block().GapBefore(shown));
}

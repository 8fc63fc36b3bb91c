/*
 * Fits labels to their texts in two ways. The two controllers look at their label again and again,
 * count its letters and pick a scale or a font size from a list of levels. The helper for titles
 * goes over its labels a single time at the start.
 */
#include "app/localization/TextFitting.h"

#include <algorithm>

#include "engine/core/Text.h"

constexpr float LOOK_AGAIN_SECONDS = 0.33f;

// The first level that is long enough; the last for everything longer.
template <class Value>
static const Value& LevelFor(size_t letters, const std::vector<int>& lengths, const std::vector<Value>& values) {
    // With lengths 10 and 20, a text of 15 letters gets the second value and one of 25 the last.
    // If there are fewer values than lengths, the last value serves for the rest. The values must
    // not be empty, which the callers check.
    const auto level =
        std::find_if(lengths.begin(), lengths.end(), [letters](int length) { return size_t(length) >= letters; });
    return level == lengths.end() ? values.back()
                                  : values[std::min(size_t(level - lengths.begin()), values.size() - 1)];
}

static size_t LettersWithoutMarks(std::string_view text) {
    std::string plain;
    bool isMark = false;
    for (const char c : text) {
        if (c == '<') isMark = true;
        if (!isMark) plain += c;
        // Cleared only after the character was judged, so the closing bracket is left out as well:
        // "<b>Hi</b>" counts 2. An opening bracket that is never closed hides all that follows.
        if (c == '>') isMark = false;
    }
    return Text::CountLetters(plain);
}

void UITextAutoScaleFontScaleController::Describe(Fields& f) {
    f("TextCharNumberLevels", TextCharNumberLevels, Needed);
    f("TextFontScaleLevels", TextFontScaleLevels, Needed);
    f("UIText", UIText);
}

void UITextAutoScaleFontScaleController::Start() {
    if (!UIText) UIText = Get<Label>();
    StartRoutine(*this, KeepFitting());
}

void UITextAutoScaleFontScaleController::UpdateTextScale() {
    if (!UIText || TextFontScaleLevels.empty()) return;
    UIText->transform().SetLocalScale(
        LevelFor(LettersWithoutMarks(UIText->Text()), TextCharNumberLevels, TextFontScaleLevels));
}

Routine UITextAutoScaleFontScaleController::KeepFitting() {
    for (;;) {
        UpdateTextScale();
        // The label is asked at intervals, so a text set by anyone is fitted within about a third
        // of a second, without a call from the one who set it.
        co_await Seconds{LOOK_AGAIN_SECONDS};
    }
}

void UITextAutoScaleFontSizeController::Describe(Fields& f) {
    f("TextCharNumberLevels", TextCharNumberLevels, Needed);
    f("TextFontSizeLevels", TextFontSizeLevels, Needed);
    f("RelationTxt", RelationTxt);
    f("UIText", UIText);
}

void UITextAutoScaleFontSizeController::Start() {
    if (!UIText) UIText = Get<Label>();
    StartRoutine(*this, KeepFitting());
}

void UITextAutoScaleFontSizeController::UpdateTextSize() {
    if (!UIText || TextFontSizeLevels.empty()) return;
    // The text of one label can decide the size of another, which keeps a pair alike.
    const std::string& text = (RelationTxt ? RelationTxt : UIText)->Text();
    TextStyle style = UIText->Style();
    style.size = float(LevelFor(Text::CountLetters(text), TextCharNumberLevels, TextFontSizeLevels));
    UIText->SetStyle(style);
}

Routine UITextAutoScaleFontSizeController::KeepFitting() {
    for (;;) {
        UpdateTextSize();
        co_await Seconds{LOOK_AGAIN_SECONDS};
    }
}

void LetterSpacingHelper::Start() {
    for (const Ref<Label>& label : object().GetAllInChildren<Label>(Inactive::Included)) {
        AddLetterSpacingEffect(*label);
        // Capitals come to every label found, also to those whose spacing is left alone.
        label->SetText(Text::Upper(label->Text()));
    }
}

void LetterSpacingHelper::AddLetterSpacingEffect(Label& label) const {
    TextStyle style = label.Style();
    // A label with a spacing of its own keeps its whole style, so a second pass does not alter one
    // that was spaced before.
    if (style.spacing != 0 || label.object().HasTag(exceptTab_)) return;
    style.spacing = Spacing / 100;
    // Only a label that already has a shadow gets the common one; none is added.
    if (style.shadow != Vec2{}) {
        style.shadow = ShadowDistance;
        style.shadowColor = ShadowColor;
    }
    label.SetStyle(style);
}

REGISTER_COMPONENT(UITextAutoScaleFontScaleController);
REGISTER_COMPONENT(UITextAutoScaleFontSizeController);
REGISTER_COMPONENT(LetterSpacingHelper);

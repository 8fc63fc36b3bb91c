// How fixed layouts cope with texts of very different length: levels by the number of letters, and one look for titles.
#pragma once

#include <vector>

#include "engine/core/Routine.h"
#include "engine/ui/Label.h"

// The scale of a text. Colour marks do not count.
class UITextAutoScaleFontScaleController : public Component {
public:
    std::vector<int> TextCharNumberLevels;  // rising; each is the longest text of its level
    std::vector<Vec3> TextFontScaleLevels;
    Ref<Label> UIText;  // none: the one beside it

    void Describe(Fields& f) override;
    void Start() override;
    void UpdateTextScale();

private:
    Routine KeepFitting();
};

// The size of its letters. Everything counts, marks too.
class UITextAutoScaleFontSizeController : public Component {
public:
    std::vector<int> TextCharNumberLevels, TextFontSizeLevels;
    Ref<Label> RelationTxt;  // measured in place of the fitted one
    Ref<Label> UIText;

    void Describe(Fields& f) override;
    void Start() override;

private:
    void UpdateTextSize();
    Routine KeepFitting();
};

// Titles: capitals, spaced, their shadow after the spacing. Works once, on all labels below.
class LetterSpacingHelper : public Component {
public:
    float Spacing = 8;  // hundredths of the letters' size
    Color ShadowColor{0, 0, 0, 1};
    Vec2 ShadowDistance{0, -2};

    void Describe(Fields& f) override { f("ExceptTab", exceptTab_); }
    void Start() override;
    void AddLetterSpacingEffect(Label& label) const;

private:
    std::string exceptTab_ = "NotAutoAddSpacingLetterComponent";  // the tag of those that are left out
};

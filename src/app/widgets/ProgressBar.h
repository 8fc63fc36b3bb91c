// How far something has come. Template "ProgressBar"; with "fullSprite: bar_green" it changes colour at the end.
#pragma once

#include "engine/core/Object.h"

class Image;
class Label;

class ProgressBar : public Component {
public:
    void Describe(Fields& f) override;

    // Both take that many seconds to get there.
    void Show(int value, int goal, float seconds = 0);                    // "7/10"
    void ShowPart(float part, std::string_view text, float seconds = 0);  // 0 to 1, with any words

private:
    Ref<Image> fill_;
    Ref<Label> caption_;
    std::string usualSprite_, fullSprite_;
};

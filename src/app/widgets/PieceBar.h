// A card's level, and its pieces against those that the next upgrade takes. Template "PieceBar".
#pragma once

#include "engine/core/Object.h"
#include "engine/core/Tween.h"

struct CharacterSoldierKind;
class Label;
class ProgressBar;

class PieceBar : public Component {
public:
    void Describe(Fields& f) override;

    void Show(const CharacterSoldierKind& card, float seconds = 0);  // the bar takes that long to get there
    bool IsReady() const { return isReady_; }                        // green, and the arrow bounces

private:
    void SetReady(bool isReady);

    Ref<ProgressBar> bar_;
    Ref<Label> level_;
    Ref<Object> arrow_;
    float arrowSpeed_ = 20;
    bool isReady_ = false;
    Tween bounce_;
};

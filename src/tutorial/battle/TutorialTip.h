// A speech bubble that points at what it speaks of, and lifts that above the dimmed screen.
#pragma once

#include <string_view>

#include "foundation/VellGameObject.h"

class Canvas;
class Label;

class TutorialTip : public VellGameObject {
public:
    // The bubble's point stands at the subject's middle plus the offset; a negative y hangs the bubble below it.
    void Show(std::string_view text, Ref<UiRect> subject, Vec2 offset);
    void Hide();
    bool IsShown() const { return object().IsActiveSelf(); }

    void Describe(Fields& f) override;

private:
    void PlaceBubble(bool isBelow);

    Ref<UiRect> bubble_, point_;
    Ref<Label> text_;
    float shift_ = 0;       // of the bubble to the right, off what else has to be seen
    int subjectOrder_ = 0;  // 0: the subject stays where it is drawn
    Ref<Canvas> lift_;
};

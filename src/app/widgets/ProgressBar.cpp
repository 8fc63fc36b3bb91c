/*
 * Sets a bar's caption, sprite and fill, at once or over some seconds. Show turns two whole
 * numbers into a share and a text for ShowPart.
 */
#include "app/widgets/ProgressBar.h"

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/OutOf.h"
#include "foundation/VellUtil.h"

REGISTER_COMPONENT(ProgressBar);

void ProgressBar::Describe(Fields& f) {
    f("fill", fill_, Needed);
    f("caption", caption_, Needed);
    f("fullSprite", fullSprite_);
}

void ProgressBar::Show(int value, int goal, float seconds) {
    // A goal of zero or less counts as full, which also avoids the division.
    ShowPart(goal > 0 ? float(value) / float(goal) : 1,
             OutOf(VellUtil::ConvertMoney(value, ',', true), VellUtil::ConvertMoney(goal, ',', true)), seconds);
}

void ProgressBar::ShowPart(float part, std::string_view text, float seconds) {
    caption_->SetText(text);
    // Remembered before the first swap; later the fill may already carry the full sprite.
    if (usualSprite_.empty()) usualSprite_ = fill_->SpriteName();
    if (!fullSprite_.empty()) fill_->SetSprite(part >= 1 ? fullSprite_ : usualSprite_);
    Tween::DropAll(*fill_);
    if (seconds > 0)
        fill_->FillTo(Clamp01(part), seconds);
    else
        fill_->SetAmount(part);
}

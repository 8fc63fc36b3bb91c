/*
 * Shows a notice for one use. The expected order is Initialize, PrepareDialog, which parks it out
 * of view, then ShowDialog; the button leads to HideDialog, which destroys the object. Showing and
 * hiding share motion_, so that one can cut the other short.
 */
#include "battle/hud/PopUpDialogController.h"

#include <utility>

#include "engine/core/Text.h"
#include "foundation/Panels.h"

REGISTER_COMPONENT(PopUpDialogController);

// Together they make up the whole: of 0.35 seconds, the background takes 0.105 and the box 0.245.
constexpr float BACKGROUND_SHARE = 0.3f, BOX_SHARE = 0.7f;  // of the animation

void PopUpDialogController::Describe(Fields& f) {
    f("BgImg", BgImg, Needed);
    f("ContentRectTransform", ContentRectTransform, Needed);
    f("ContentTxt", ContentTxt, Needed);
    f("AnimDuration", AnimDuration);
    f.Operation("OnBtnOkPress", [this] { OnBtnOkPress(); });
}

void PopUpDialogController::Initialize(std::string_view contentText, Callback btnOkPressCallback) {
    ContentTxt->SetText(Text::Upper(contentText));
    BtnOkPressCallback_ = std::move(btnOkPressCallback);
}

void PopUpDialogController::PrepareDialog() {
    SetLocalY(object(), -PARKED_Y);
}

void PopUpDialogController::ShowDialog(bool isAnim, const Callback& callback) {
    SetLocalY(object(), 0);
    if (!isAnim) return;
    // Keeps the alpha set in the template as the target of the fade, and starts from clear.
    const float alpha = std::exchange(BgImg->color.a, 0);
    ContentRectTransform->transform().SetLocalScale({0, 0, 0});
    motion_ =
        Sequence()
            .Append(BgImg->FadeTo(alpha, BACKGROUND_SHARE * AnimDuration).Ease(Ease::Linear))
            .Append(Tween::Scale(&ContentRectTransform->object(), 1, BOX_SHARE * AnimDuration).Ease(Ease::OutBack))
            .Start()
            .Then(callback);
}

void PopUpDialogController::HideDialog(bool isAnim, const Callback& callback) {
    if (!isAnim) return DestroyVellGameObject();
    // If the box is still growing, its tween would work against the shrinking one.
    motion_.Drop();
    motion_ =
        Sequence()
            .Append(Tween::Scale(&ContentRectTransform->object(), 0, BOX_SHARE * AnimDuration).Ease(Ease::InQuart))
            .Append(BgImg->FadeTo(0, BACKGROUND_SHARE * AnimDuration).Ease(Ease::Linear))
            .Start()
            .Then([this, callback] {
                // The callback was captured by value: it may come from BtnOkPressCallback_, a
                // member of the object that goes here.
                DestroyVellGameObject();
                if (callback) callback();
            });
}

void PopUpDialogController::OnBtnOkPress() {
    // Later presses during the closing animation are ignored, so the callback runs once.
    if (!std::exchange(isAnswered_, true)) HideDialog(true, BtnOkPressCallback_);
}

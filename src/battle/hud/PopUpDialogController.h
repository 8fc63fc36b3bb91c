// A notice with one button, made from the template "PopUpDialog" for one showing: somebody has left the battle.
#pragma once

#include <functional>
#include <string_view>

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/VellGameObject.h"

class PopUpDialogController : public VellGameObject {
public:
    using Callback = std::function<void()>;

    void Describe(Fields& f) override;

    void Initialize(std::string_view contentText, Callback btnOkPressCallback);
    void PrepareDialog();
    // The callbacks run only after an animation. Hidden, it is destroyed.
    void ShowDialog(bool isAnim, const Callback& callback);
    void HideDialog(bool isAnim, const Callback& callback);
    void OnBtnOkPress();

private:
    Ref<Image> BgImg;
    Ref<UiRect> ContentRectTransform;
    Ref<Label> ContentTxt;
    float AnimDuration = 0.35f;
    Callback BtnOkPressCallback_;
    Tween motion_;
    bool isAnswered_ = false;
};

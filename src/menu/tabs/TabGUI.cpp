#include "menu/tabs/TabGUI.h"

#include <utility>

#include "foundation/Panels.h"
#include "menu/MenuController.h"

REGISTER_COMPONENT(ClansTabGUI);

constexpr float FADE_IN_SECONDS = 0.4f, SLIDE_IN_SECONDS = 0.392f;

void TabGUI::Describe(Fields& f) {
    f("TabID", TabID, Needed);
    f("TabPnl", TabPnl, Needed);
    f("AnimationOpenSpeed", AnimationOpenSpeed);
}

void TabGUI::Created() {
    VellGameObject::Created();
    CanvasGroupTab = object().GetOrAdd<Group>();
}

void TabGUI::Initialize() {
    SetActiveTabGUI(false);
    AnimTime = 0.5f;
}

void TabGUI::Initialize(float animTime) {
    Initialize();
    AnimTime = animTime;
}

void TabGUI::SetActiveTabGUI(bool isActive, float alpha) {
    IsActive = isActive;
    CanvasGroupTab->alpha = alpha >= 0 ? alpha : isActive ? 1.0f : 0.0f;
    if (isActive)
        object().SetActive(true);
    else if (IsInit && CanBeTurnedOff && TabID != TAB_GUI::SHOP)  // the shop's timers run on
        object().SetActive(false);
    SetLocalY(TabPnl->object(), isActive ? 0 : DEACTIVE_HIDE_POSITION);
}

void TabGUI::Open(const Callback& callback, bool isAnim) {
    std::exchange(fade_, {}).Complete();
    std::exchange(move_, {}).Complete();
    OnPrepareOpen();
    SetActiveTabGUI(true, isAnim ? 0 : 1);
    if (isAnim) {
        C_RectTransform->SetAnchoredPosition({0, HiddenY()});
        fade_ = CanvasGroupTab->FadeTo(1, FADE_IN_SECONDS).Ease(easeFade);
        move_ = SlideTo(0, SLIDE_IN_SECONDS).Then([this, callback] {
            CanvasGroupTab->alpha = 1;
            OnOpen();
            if (callback) callback();
        });
    } else {
        transform().SetLocalPosition({});
        if (callback) callback();
    }
    if (MenuController::Instance) MenuController::Instance->SwitchOffInActiveMenuTab(TabID);
    OnEndOpen();
}

void TabGUI::Close(const Callback& callback, bool isAnim) {
    std::exchange(fade_, {}).Drop();
    std::exchange(move_, {}).Complete();
    if (!isAnim) {
        SetActiveTabGUI(false, 1);
        if (callback) callback();
        return;
    }
    CanvasGroupTab->alpha = 1;
    fade_ = CanvasGroupTab->FadeTo(0, AnimationOpenSpeed * 2 / 3).Ease(easeFade);
    move_ = SlideTo(HiddenY(), AnimationOpenSpeed).Then([this, callback] {
        SetActiveTabGUI(false, 1);
        OnClose();
        if (callback) callback();
    });
}

Tween TabGUI::SlideTo(float y, float seconds) {
    return Tween::LocalMoveY(&object(), y, seconds).Ease(easeMove);
}

float TabGUI::HiddenY() const {
    return SlideStartY(*C_RectTransform);
}

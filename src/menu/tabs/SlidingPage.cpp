/*
 * Slides a panel in and out by moving TabPnl between a start height and 0 while its group, if
 * there is one, fades. Open and Close first finish the previous slide, and SetActiveTabGUI sets
 * the resting state at either end. After an animated slide the end of the tween runs OnOpen or
 * OnClose and then the callback; without animation the callback runs at once and neither hook is
 * called.
 */
#include "menu/tabs/SlidingPage.h"

#include <utility>

#include "engine/ui/Pointer.h"

void SlidingPage::Describe(Fields& f) {
    f("TabPnl", TabPnl, Needed);
    f("AnimationOpenSpeed", AnimationOpenSpeed);
    f("AnimationCloseSpeed", AnimationCloseSpeed);
}

void SlidingPage::Created() {
    VellGameObject::Created();
    CanvasGroupTab = Get<Group>();
}

void SlidingPage::Initialize(float animTime) {
    // Initialize() resets AnimTime to 0.5, so the caller's value has to be stored after it.
    Initialize();
    AnimTime = animTime;
}

void SlidingPage::SetActiveTabGUI(bool isActive, float alpha) {
    IsActive = isActive;
    if (CanvasGroupTab) {
        CanvasGroupTab->alpha = alpha >= 0 ? alpha : isActive ? 1.0f : 0.0f;
        CanvasGroupTab->blocksTouches = isActive;
    }
    if (isActive || IsSwitchedOffWhenClosed()) object().SetActive(isActive);
    TabPnl->SetAnchoredPosition({0, isActive ? 0 : DEACTIVE_HIDE_POSITION});
}

void SlidingPage::Open(const Callback& callback, bool isAnim) {
    // slide_ is emptied before the old slide completes, so whatever that completion runs no longer
    // finds it there.
    std::exchange(slide_, {}).Complete();
    object().SetActive(true);
    OnPrepareOpen();
    SetActiveTabGUI(true, isAnim ? 0 : 1);
    if (isAnim)
        slide_ = Slide(SlideStartY(*C_RectTransform), 0, 1, AnimationOpenSpeed).Then([this, callback] {
            OnOpen();
            if (callback) callback();
        });
    else if (callback)
        callback();
}

void SlidingPage::Close(const Callback& callback, bool isAnim) {
    std::exchange(slide_, {}).Complete();
    if (!isAnim) {
        SetActiveTabGUI(false, 1);
        if (callback) callback();
        return;
    }
    if (CanvasGroupTab) CanvasGroupTab->blocksTouches = false;  // what it uncovers is there at once
    slide_ = Slide(0, SlideStartY(*C_RectTransform), 0, AnimationCloseSpeed).Then([this, callback] {
        SetActiveTabGUI(false, 1);
        OnClose();
        if (callback) callback();
    });
}

Tween SlidingPage::Slide(float fromY, float toY, float toAlpha, float seconds) {
    Pointer::TellMoving(object(), SLIDE_SHARE * seconds);
    TabPnl->SetAnchoredPosition({0, fromY});
    Sequence both;
    // With 0.4 seconds the move takes 0.392 and the fade the full 0.4, so the panel is at rest
    // just before the sequence ends.
    both.Append(TabPnl->MoveTo({0, toY}, 0.98f * seconds).Ease(easeMove));
    if (CanvasGroupTab) both.Join(CanvasGroupTab->FadeTo(toAlpha, seconds).Ease(easeFade));
    return both.Start();
}

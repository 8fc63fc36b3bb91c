/*
 * Opens and closes a panel by moving TabPnl and fading its group in one tween, which
 * TweenSequence_ holds. Open and Close drop the previous tween before they set up a new state.
 * Open activates the object ahead of the slide, while Close settles the closed state only when the
 * slide has ended, or at once without animation.
 */
#include "menu/tabs/StartBattleContentGUI.h"

#include "foundation/Panels.h"

void StartBattleContentGUI::Describe(Fields& f) {
    f("ContentID", ContentID);
    f("TabPnl", TabPnl, Needed);
    f("AnimationOpenSpeed", AnimationOpenSpeed);
    f("AnimationCloseSpeed", AnimationCloseSpeed);
}

void StartBattleContentGUI::Created() {
    VellGameObject::Created();
    CanvasGroupTab = Get<Group>();
}

void StartBattleContentGUI::Initialize(float animTime) {
    Initialize();
    AnimTime = animTime;
}

void StartBattleContentGUI::SetActiveTabGUI(bool isActive) {
    IsActive = isActive;
    SetLocalY(TabPnl->object(), isActive ? 0 : DEACTIVE_HIDE_POSITION);
    // Until IsInit is set, a closed panel stays active and is out of sight only through its parked
    // position.
    if (isActive || IsInit) object().SetActive(isActive);
}

void StartBattleContentGUI::Open(const Callback& callback, bool isAnim) {
    object().SetActive(true);
    TweenSequence_.Drop();
    OnPrepareOpen();
    SetActiveTabGUI(true);
    if (!isAnim) {
        SetAlpha(1);
        TabPnl->SetAnchoredPosition({});
        if (callback) callback();
        return;
    }
    // SetActiveTabGUI has just put the panel at its resting place; this and the start height set
    // in Slide take it back before the tween runs.
    SetAlpha(0);
    TweenSequence_ = Slide(SlideStartY(*C_RectTransform), 0, 1, AnimationOpenSpeed).Then([this, callback] {
        OnOpen();
        if (callback) callback();
    });
}

void StartBattleContentGUI::Close(const Callback& callback, bool isAnim) {
    TweenSequence_.Drop();
    if (!isAnim) {
        SetActiveTabGUI(false);
        if (callback) callback();
        return;
    }
    // The fade starts from full alpha and the move from 0, even if an opening was cut short
    // halfway.
    SetAlpha(1);
    TweenSequence_ = Slide(0, SlideStartY(*C_RectTransform), 0, AnimationCloseSpeed).Then([this, callback] {
        SetActiveTabGUI(false);
        // The fade has ended at 0, so the alpha is restored once the panel is parked.
        SetAlpha(1);
        OnClose();
        if (callback) callback();
    });
}

Tween StartBattleContentGUI::Slide(float fromY, float toY, float toAlpha, float seconds) {
    TabPnl->SetAnchoredPosition({0, fromY});
    Sequence both;
    both.Append(TabPnl->MoveTo({0, toY}, 0.98f * seconds).Ease(Ease::OutQuart));
    if (CanvasGroupTab) both.Join(CanvasGroupTab->FadeTo(toAlpha, seconds).Ease(Ease::OutQuart));
    return both.Start();
}

void StartBattleContentGUI::SetAlpha(float alpha) {
    if (CanvasGroupTab) CanvasGroupTab->alpha = alpha;
}

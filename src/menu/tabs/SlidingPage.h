// What slides into the menu from below, and out again: its pages, and the panels that lie on them.
#pragma once

#include <functional>

#include "engine/core/Tween.h"
#include "engine/draw/Group.h"
#include "foundation/Panels.h"
#include "foundation/VellGameObject.h"

class SlidingPage : public VellGameObject {
public:
    using Callback = std::function<void()>;
    static constexpr float DEACTIVE_HIDE_POSITION = PARKED_Y;

    Ref<UiRect> TabPnl;         // what slides; parked far off while the page is closed
    Ref<Group> CanvasGroupTab;  // without one it does not fade
    bool IsActive = false;
    bool IsInit = false;  // until it is set, a closed page is not switched off: its routines go on
    float AnimTime = 0.5f, AnimationOpenSpeed = 0.4f, AnimationCloseSpeed = 0.4f;
    Ease easeMove = Ease::OutQuart, easeFade = Ease::OutQuart;

    void Describe(Fields& f) override;
    void Created() override;

    // Runs once more on the living page when the language changes. An override calls this first.
    virtual void Initialize() { AnimTime = 0.5f; }
    void Initialize(float animTime);

    // Both first complete a slide that is on its way.
    virtual void Open(const Callback& callback, bool isAnim);
    virtual void Close(const Callback& callback, bool isAnim);
    void SetActiveTabGUI(bool isActive, float alpha = -1);  // -1: all or nothing

protected:
    virtual bool IsSwitchedOffWhenClosed() const { return IsInit; }
    virtual void OnPrepareOpen() {}  // before anything is shown
    virtual void OnOpen() {}         // it has slid in
    virtual void OnClose() {}        // it has slid out, which a change of tabs does not wait for

private:
    Tween Slide(float fromY, float toY, float toAlpha, float seconds);

    Tween slide_;
};

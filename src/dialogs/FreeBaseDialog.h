// A pop-up of the menu that slides in from below: signing in, verification.
#pragma once

#include <functional>

#include "dialogs/Popup.h"
#include "engine/draw/Group.h"
#include "engine/ui/Image.h"

class FreeBaseDialog : public Popup {
public:
    using Callback = std::function<void()>;

    Ref<Group> CanvasGroupComponent;
    Ref<Image> DeactivePnl;  // swallows touches while a subclass waits; parked by every show and hide
    Vec3 OriginPosition;
    float AnimationOpenSpeed = 0.2f;

    void Describe(Fields& f) override;
    void Cancel() override { HideDialog({}, true); }
    void Withdraw() override { HideDialog({}, false); }

    virtual void Initialize();
    virtual void PrepareShowDialog();  // takes the menu's blocking panel away, until it hides
    virtual void ShowDialog(const Callback& callback, bool isAnim);
    virtual void HideDialog(const Callback& callback, bool isAnim);
    void SetActiveDialogGUI(bool isActive);  // it is parked, never switched off
    bool IsActive() const { return IsInSight(); }

private:
    void OnGone() override {}
    void ParkBlocker();

    Tween ShowSequence_;
    bool PreMenuDeactiveDialogActivate_ = false;
};

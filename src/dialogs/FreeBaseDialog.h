// A dialog of the menu that stands outside the stack and slides in by itself: signing in, verification.
#pragma once

#include <functional>

#include "engine/draw/Group.h"
#include "engine/ui/Image.h"
#include "foundation/VellGameObject.h"

class FreeBaseDialog : public VellGameObject {
public:
    using Callback = std::function<void()>;

    Ref<Group> CanvasGroupComponent;
    Ref<Image> DeactivePnl;  // swallows touches while a subclass waits; parked by every show and hide
    bool IsActive = false;
    Vec3 OriginPosition;
    float AnimationOpenSpeed = 0.2f;

    void Describe(Fields& f) override;

    virtual void Initialize();
    virtual void PrepareShowDialog();  // takes the menu's blocking panel away, until it hides
    virtual void ShowDialog(const Callback& callback, bool isAnim);
    virtual void HideDialog(const Callback& callback, bool isAnim);
    void SetActiveDialogGUI(bool isActive);  // it is parked, never switched off

private:
    void ParkBlocker();

    Tween ShowSequence_;
    bool PreMenuDeactiveDialogActivate_ = false;
};

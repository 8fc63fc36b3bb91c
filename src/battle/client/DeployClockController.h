// The clock over a squad that is being deployed: pops in, fills while it pulses, and bursts when the squad arrives.
#pragma once

#include <functional>

#include "engine/ui/Image.h"
#include "foundation/VellGameObject.h"

class Group;

class DeployClockController : public VellGameObject {
public:
    void Initialize(bool isHome);
    void Display(bool isSeen);
    void Hide(std::function<void()> whenHidden, bool isAnim);
    bool IsReadyToRun() const { return isReadyToRun_; }  // it has popped in
    void SetDeployClockProcess(float part);

    void Describe(Fields& f) override;

private:
    Vec3 FullScale(float times = 1) const { return {mirror_ * times, times, times}; }

    Ref<Group> group_;
    Ref<Image> blueDisc_, redDisc_, disc_;
    bool isReadyToRun_ = false, hasPulsed_ = false;
    Tween pulse_;
    float mirror_ = 1;  // a guest's field is mirrored; the clock is not
};

// The clock over a squad that is being deployed.
#pragma once

#include <functional>

#include "foundation/VellGameObject.h"

class DeployClockController : public VellGameObject {
public:
    void Initialize(bool isHome);
    void Display(std::function<void()> whenShown, bool isAnim);
    void Hide(std::function<void()> whenHidden, bool isAnim);
    bool IsReadyToRun() const;
    void SetDeployClockProcess(float part);
};

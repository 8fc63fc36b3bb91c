// The long-lived services, each on a scene object of its own. Start-up initialises them one after another and waits for
// `isInitDone`, which may come frames later.
#pragma once

#include "engine/core/Object.h"

class GameService : public Component {
public:
    bool isInitDone = false;

    virtual void Initialize() { isInitDone = true; }
    // Builds the state anew from the current profile, where a service has any.
    virtual void ResetAndInit() { isInitDone = true; }
};

// Keeps the stored frame rate, tells of scene changes, and gives pictures back when memory runs short.
#pragma once

#include <string>

#include "engine/core/Event.h"
#include "foundation/GameService.h"

class CleanUpService : public SingleService<CleanUpService> {
public:
    void Start() override;
    void LowMemory() override { OnLowMemory(); }
    void Destroyed() override;

    static int TargetFrameRate();
    static void SetFrameRate(int fps);
    static void OnLowMemory();
    static void UnloadAssets();

private:
    ListenerKey loaded_ = 0, unloaded_ = 0;
};

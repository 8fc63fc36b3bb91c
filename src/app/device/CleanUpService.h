// Keeps the stored frame rate, fits the touch to the screen, tells of scene changes, and gives memory back: now and
// then, and when it runs short.
#pragma once

#include <string>

#include "engine/core/Event.h"
#include "foundation/GameService.h"

class CleanUpService : public SingleService<CleanUpService> {
public:
    void Describe(Fields& f) override { f("GCDuration", GCDuration); }
    void Start() override;
    void Update(float dt) override;
    void LowMemory() override { OnLowMemory(); }
    void Destroyed() override;

    static int TargetFrameRate();
    static void SetFrameRate(int fps);
    static void OnLowMemory();
    static void UnloadAssets();

private:
    float GCDuration = 10, timeCounterGC = 0;
    ListenerKey loaded_ = 0, unloaded_ = 0;
};

/*
 * Sets up frame rate, drag threshold and scene listeners at the start, then gives memory back by
 * two paths. Update does the light one on a timer; a loaded scene and a low-memory call both end
 * in UnloadAssets, which also drops unused pictures and sounds.
 */
#include "app/device/CleanUpService.h"

#include <algorithm>

#include "engine/audio/Clip.h"
#include "engine/core/Device.h"
#include "engine/core/Heap.h"
#include "engine/core/Settings.h"
#include "engine/draw/Atlas.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/Pointer.h"
#include "foundation/StoredSettings.h"

REGISTER_COMPONENT(CleanUpService);

constexpr int FRAMES_A_SECOND = 60;  // the engine knows no other

// A finger trembles over more of a small screen.
static void CalcCorrectDragThreshold() {
    // At 320 dpi a threshold of 10 becomes 20; at 120 dpi it stays 10, as the result never falls
    // below the old value. It builds on the current threshold, so a second call would enlarge it
    // again.
    constexpr float ORDINARY_DPI = 160;
    const int ordinary = Pointer::DragThreshold();
    const int threshold = std::max(ordinary, int(Device::Get().Dpi() * float(ordinary) / ORDINARY_DPI));
    Pointer::SetDragThreshold(threshold);
    Log::Info("[Drag Thres Hold] - current value:" + std::to_string(threshold));
}

void CleanUpService::Start() {
    SetFrameRate(FRAMES_A_SECOND);
    CalcCorrectDragThreshold();
    loaded_ = Scenes::Loaded.Add([](const std::string& name) {
        Log::Info("[SCENE LOADED] " + name);
        UnloadAssets();
    });
    unloaded_ = Scenes::Unloaded.Add([](const std::string& name) { Log::Info("[UNLOAD SCENE] " + name); });
}

void CleanUpService::Update(float dt) {
    if ((timeCounterGC += dt) < GCDuration) return;
    timeCounterGC = 0;
    Log::Info("[GCSchedule] GConly");
    Heap::GiveBackExcess();
}

void CleanUpService::Destroyed() {
    // The keys from Start are needed here, or the events would keep calling these listeners.
    Scenes::Loaded.Remove(loaded_);
    Scenes::Unloaded.Remove(unloaded_);
    SingleService::Destroyed();
}

int CleanUpService::TargetFrameRate() {
    const int stored = Settings::Int(PLAYER_PREF::KEY_FPS_SAVED, -1);
    // The default of -1 marks a missing entry, so a stored 0 is returned as it is.
    return stored >= 0 ? stored : FRAMES_A_SECOND;
}

void CleanUpService::SetFrameRate(int fps) {
    Settings::Set(PLAYER_PREF::KEY_FPS_SAVED, fps);
}

void CleanUpService::OnLowMemory() {
    Log::Info("[OnLowMemory] Unload Asset");
    UnloadAssets();
}

void CleanUpService::UnloadAssets() {
    // The heap comes last, so that what the two drops have freed can go back with the rest.
    Atlas::DropUnused();
    Clip::DropUnused();
    Heap::GiveBack();
}

// Scenes by the name of their file: assets/scenes/NAME.yaml. They change at the end of a frame. The old scene's objects
// end first, while what survives scene loads still lives; then all created and enabled hooks of the new one run, then
// the Loaded notice, and in the next frame the start hooks.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/core/Event.h"

enum class SceneMode { Replace, OnTop };

// A scene that is being read in the background.
class SceneLoad {
public:
    float Progress() const;       // 0 to 1; stops at 0.9 while it is held
    bool IsDone() const;          // its objects are there, or it cannot be loaded
    void Hold(bool held = true);  // keeps a scene that is ready from taking over
    void Cancel();                // it never will

private:
    friend struct SceneChange;
    struct State;
    std::shared_ptr<State> state_;
};

namespace Scenes {
void Load(std::string_view name, SceneMode mode = SceneMode::Replace);
SceneLoad LoadInBackground(std::string_view name, SceneMode mode = SceneMode::Replace);
void Unload(std::string_view name);  // one that lies on top of others

const std::string& Current();  // the last one that replaced all others; empty at first
bool IsLoaded(std::string_view name);

extern Event<const std::string&> Loaded, Unloaded;
}  // namespace Scenes

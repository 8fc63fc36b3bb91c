/*
 * Collects requests to load and unload scenes and carries them out together when the world reaches
 * its SceneChange stage. Begin queues a state that the caller's SceneLoad handle shares; Run first
 * ends the unloaded scenes, then enters the loads that are ready, in the order they were asked
 * for. Enter takes the plan, clears the old scenes if it replaces them, builds the objects and
 * sends the notices.
 */
#include "engine/scene/Scenes.h"

#include <future>
#include <utility>
#include <vector>

#include "engine/core/Content.h"
#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/core/WorldState.h"
#include "engine/scene/Build.h"

Event<const std::string&> Scenes::Loaded, Scenes::Unloaded;

struct SceneLoad::State {
    std::string name;
    SceneMode mode;
    std::future<std::optional<Plan>> plan;
    // done means entered, failed or cancelled.
    bool held = false, done = false;
    // Reading is given a fixed number of frames, and is then waited for: the game plays the same on a busy machine.
    int framesToRead = 0;

    bool IsRead() const { return framesToRead == 0; }
};

struct SceneChange {
    struct Present {
        std::string name;
        std::vector<Ref<Object>> roots;
    };
    std::vector<Present> scenes;
    std::vector<std::shared_ptr<SceneLoad::State>> loads;
    std::vector<std::string> unloads;
    std::string current;

    static SceneChange& Get() {
        static SceneChange change;
        return change;
    }

    SceneLoad Begin(std::string_view name, SceneMode mode, std::launch how) {
        SceneLoad load;
        load.state_ = std::make_shared<SceneLoad::State>();
        load.state_->name = name;
        load.state_->mode = mode;
        // Two runs count this down and the third may enter the scene. Zero lets a plain Load enter
        // at the next run.
        load.state_->framesToRead = how == std::launch::async ? 2 : 0;
        // The task owns its file name, because the view passed in may be gone by the time it runs.
        load.state_->plan =
            std::async(how, [file = "scenes/" + std::string(name) + ".plan"] { return LoadPlan(file); });
        loads.push_back(load.state_);
        return load;
    }

    void Run() {
        // The list is emptied first, so what a notice asks to unload waits for the next run.
        for (const std::string& name : std::exchange(unloads, {})) End(name);
        // Dropping the last hold on an unfinished background read waits for that read to end.
        std::erase_if(loads, [](const auto& load) { return load->done; });
        // A scene that waits does not hold up those that were asked for later. Notices may ask for more. Of those that
        // replace all others, one a frame: its start hooks run, and may cancel the next.
        for (size_t i = 0; i < loads.size();) {
            // Holds the state while Enter works, even if the caller has let go of its handle and
            // the queue entry is erased.
            const std::shared_ptr<SceneLoad::State> load = loads[i];
            if (load->held || load->done || !load->IsRead()) {
                // Counts down for held scenes too, so a released one can enter at once.
                if (!load->IsRead()) --load->framesToRead;
                ++i;
                continue;
            }
            // Out of the queue before Enter, whose notices may add loads. The index then already
            // points at the next one.
            loads.erase(loads.begin() + std::ptrdiff_t(i));
            Enter(*load);
            if (load->mode == SceneMode::Replace) return;
        }
    }

private:
    void End(const std::string& name) {
        for (size_t i = 0; i < scenes.size(); ++i) {
            if (scenes[i].name != name) continue;
            // Taken out of the list before the notice, so IsLoaded no longer finds it.
            const Present old = std::move(scenes[i]);
            scenes.erase(scenes.begin() + std::ptrdiff_t(i));
            for (const Ref<Object>& root : old.roots)
                if (root) root->Destroy();
            State().EndDying();
            return Scenes::Unloaded(old.name);
        }
    }

    void Enter(SceneLoad::State& load) {
        // For a plain Load the reading happens here; a background one is waited for if need be.
        // Afterwards the future is no longer valid, which Progress reports as 1.
        const std::optional<Plan> plan = load.plan.get();
        // Decided before anything is torn down: if the new scene cannot be read, the old one
        // stays.
        if (!plan) {
            Log::Error("scene \"" + load.name + "\" cannot be loaded");
            load.done = true;
            return;
        }
        if (load.mode == SceneMode::Replace) {
            const std::vector<Present> old = std::exchange(scenes, {});
            State().BuryScenes();
            State().EndDying();
            current = load.name;
            for (const Present& scene : old) Scenes::Unloaded(scene.name);
        }
        const std::vector<Object*> roots = Build(*plan, Roots::Listed);
        // Listed before Place, so code that runs during it finds the scene loaded.
        scenes.push_back({load.name, {roots.begin(), roots.end()}});
        State().Place(roots, nullptr);
        load.done = true;
        Scenes::Loaded(load.name);
    }
};

float SceneLoad::Progress() const {
    return state_ == nullptr || !state_->plan.valid() ? 1 : state_->IsRead() ? 0.9f : 0.4f;
}
bool SceneLoad::IsDone() const {
    return state_ == nullptr || state_->done;
}
void SceneLoad::Hold(bool held) {
    if (state_ != nullptr) state_->held = held;
}

void SceneLoad::Cancel() {
    // Only marks it; the next run drops it from the queue. Once the scene has been entered, this
    // changes nothing.
    if (state_ != nullptr) state_->done = true;
}

void Scenes::Load(std::string_view name, SceneMode mode) {
    SceneChange::Get().Begin(name, mode, std::launch::deferred);
}
SceneLoad Scenes::LoadInBackground(std::string_view name, SceneMode mode) {
    return SceneChange::Get().Begin(name, mode, std::launch::async);
}
void Scenes::Unload(std::string_view name) {
    SceneChange::Get().unloads.emplace_back(name);
}
const std::string& Scenes::Current() {
    return SceneChange::Get().current;
}
bool Scenes::IsLoaded(std::string_view name) {
    const auto& scenes = SceneChange::Get().scenes;
    return std::any_of(scenes.begin(), scenes.end(), [&](const auto& scene) { return scene.name == name; });
}

// Initialising this constant hooks Run into the frame; without it requests would just pile up.
static const bool registered = [] {
    World::AddStage(World::Stage::SceneChange, [](float) { SceneChange::Get().Run(); });
    State().onClear.push_back([] { SceneChange::Get() = {}; });
    return true;
}();

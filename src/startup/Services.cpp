/*
 * Starts the game from the logo scene, or loads the service scene alone, steps the world once and
 * initialises the services in a plain loop, with no frames between them.
 */
#include "startup/Services.h"

#include "engine/core/World.h"
#include "engine/scene/Scenes.h"
#include "foundation/StoredSettings.h"
#include "startup/FirstInitSingleton.h"

void StartGame() {
    Scenes::Load(SCENE_NAME::LOGO_SCENE);
}

void StartServices() {
    Scenes::Load(SCENE_NAME::INIT_SINGLETON);
    World::Step();
    World::FindComponent<FirstInitSingleton>()->object().Destroy();  // before it starts
    for (const Ref<GameService>& service : FirstInitSingleton::ListGameServices())
        if (!service->isInitDone) service->Initialize();
}

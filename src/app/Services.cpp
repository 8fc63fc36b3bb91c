#include "app/Services.h"

#include "engine/core/World.h"
#include "engine/scene/Scenes.h"
#include "foundation/GameService.h"
#include "foundation/StoredSettings.h"

void StartServices() {
    Scenes::Load(SCENE_NAME::INIT_SINGLETON);
    World::Step();
    const std::vector<Object*> roots = World::Roots();
    for (const Object* root : roots)
        for (const Ref<GameService>& service : root->GetAllInChildren<GameService>())
            if (!service->isInitDone) service->Initialize();
}

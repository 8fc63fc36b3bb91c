#include "app/Services.h"

#include "app/audio/AudioController.h"
#include "engine/core/World.h"
#include "engine/scene/Scenes.h"
#include "foundation/GameService.h"
#include "foundation/StoredSettings.h"
#include "profile/PlayerData.h"

void StartServices() {
    Scenes::Load(SCENE_NAME::INIT_SINGLETON);
    World::Step();
    const std::vector<Object*> roots = World::Roots();
    for (const Object* root : roots)
        for (const Ref<GameService>& service : root->GetAllInChildren<GameService>())
            if (!service->isInitDone) service->Initialize();
    AudioController::Instance->IsSoundMute = [] { return PlayerData::Instance && PlayerData::Instance->PlayerDataFile->issoundmute(); };
    AudioController::Instance->IsMusicMute = [] { return PlayerData::Instance && PlayerData::Instance->PlayerDataFile->ismusicmute(); };
}

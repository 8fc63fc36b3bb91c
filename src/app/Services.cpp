#include "app/Services.h"

#include "engine/core/World.h"
#include "engine/scene/Scenes.h"
#include "foundation/GameService.h"
#include "foundation/PlayerSceneData.h"
#include "foundation/StoredSettings.h"
#include "foundation/TutorialSteps.h"
#include "profile/PlayerData.h"

// Until players can choose their cards, three more make a new player's deck worth a battle. The profile keeps its own.
static void FillFirstDeck() {
    if (PLAYER_SCENE_DATA::SLOTS != PLAYER_SCENE_DATA::FIRST_DECK) return;
    PLAYER_SCENE_DATA::SLOTS[5] = {SOLDIER_RACE::Human, SOLDIER_CLASS::Priest, {}, 0};
    PLAYER_SCENE_DATA::SLOTS[6] = {SOLDIER_RACE::Human, SOLDIER_CLASS::Balloon, {}, 0};
    PLAYER_SCENE_DATA::SLOTS[7] = {SOLDIER_RACE::Elf, SOLDIER_CLASS::Treant, {}, 0};
}

void StartServices() {
    Scenes::Load(SCENE_NAME::INIT_SINGLETON);
    World::Step();
    const std::vector<Object*> roots = World::Roots();
    for (const Object* root : roots)
        for (const Ref<GameService>& service : root->GetAllInChildren<GameService>())
            if (!service->isInitDone) service->Initialize();
    FillFirstDeck();
}

void StartGame() {
    StartServices();
    // Who begins with a battle has left the lessons out.
    PlayerData::Instance->PlayerDataFile->set_currenttutorialstep(TUTORIAL_MAIN_STEP::COMPLETED);
    Scenes::Load(SCENE_NAME::GAMEPLAY);
}

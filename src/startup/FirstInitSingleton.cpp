/*
 * Fades a backdrop in, then initialises the game services of the loaded scenes one at a time,
 * waiting for each to report that it is done before the next begins. After that it waits a limited
 * time for the server's clock, loads the splash scene and calls StartVertify. The list of services
 * is a public static method, so that other start-up code can walk them in the same order.
 */
#include "startup/FirstInitSingleton.h"

#include "app/audio/AudioController.h"
#include "dialogs/system/LoadingSystemService.h"
#include "engine/core/World.h"
#include "engine/draw/Group.h"
#include "engine/scene/Scenes.h"
#include "foundation/LocalizeService.h"
#include "foundation/StoredSettings.h"
#include "foundation/TimeService.h"
#include "online/VertifyFirebaseController.h"

REGISTER_COMPONENT(FirstInitSingleton);

void FirstInitSingleton::Describe(Fields& f) {
    f("Back_GC", Back_GC, Needed);
    f("TimeOutServerGetTime", TimeOutServerGetTime);
}

void FirstInitSingleton::Start() {
    Back_GC->alpha = 0;
    Back_GC->object().SetActive(true);
    StartRoutine(*this, InitializeServices());
}

std::vector<Ref<GameService>> FirstInitSingleton::ListGameServices() {
    std::vector<Ref<GameService>> services;
    for (const Object* root : World::Roots())
        for (const Ref<GameService>& service : root->GetAllInChildren<GameService>()) services.push_back(service);
    return services;
}

Routine FirstInitSingleton::InitializeServices() {
    co_await NextFrame{};
    AudioController::Instance->PlayIntroSound();
    Back_GC->FadeTo(1, 0.5f).Ease(Ease::Linear);

    const std::vector<Ref<GameService>> services = ListGameServices();
    for (const Ref<GameService>& service : services) {
        if (!service->isInitDone) service->Initialize();
        // At least one frame passes for each service, even for one that was done already.
        do co_await NextFrame{};
        while (!service->isInitDone);
    }

    LoadingSystemService::Instance->ShowMiniLoading(TimeOutServerGetTime,
                                                    LocalizeService::Instance->GetText("Get Server Time"), false);
    // Ends with the server's time or after TimeOutServerGetTime seconds of added frame times,
    // whichever comes first.
    for (float waited = 0; !TimeService::HasServerTime() && waited < TimeOutServerGetTime; waited += World::DeltaTime())
        co_await NextFrame{};
    LoadingSystemService::Instance->HideMiniLoading();
    Scenes::Load(SCENE_NAME::SPLASH);
    VertifyFirebaseController::Instance->StartVertify();
}

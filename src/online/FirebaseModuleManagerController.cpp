#include "online/FirebaseModuleManagerController.h"

#include "engine/core/Log.h"
#include "foundation/EventSystemService.h"
#include "foundation/NativeService.h"
#include "online/AnalyticGoogleController.h"
#include "online/RemoteConfigController.h"

REGISTER_COMPONENT(FirebaseModuleManagerController);

void FirebaseModuleManagerController::Describe(Fields& f) {
    f("Analytic_GC", Analytic_GC);
    f("RemoteConfig_GC", RemoteConfig_GC);
}

void FirebaseModuleManagerController::Initialize() {
    if (NativeService::NetworkConnectivity())
        initFirebaseCallback();
    else
        Log::Error("[FirebaseModule Initialize] not network");
    isInitDone = true;
}

void FirebaseModuleManagerController::initFirebaseCallback() {
    if (std::exchange(isInited, true)) return;
    Analytic_GC->Initialize();
    RemoteConfig_GC->Initialize();
    EventSystemService::Instance->DispatchAll(FIREBASE_READY);
}

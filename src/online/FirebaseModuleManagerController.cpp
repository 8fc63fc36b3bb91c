#include "online/FirebaseModuleManagerController.h"

#include "engine/core/Log.h"
#include "foundation/EventSystemService.h"
#include "foundation/NativeService.h"
#include "online/AnalyticGoogleController.h"
#include "online/AuthenticationController.h"
#include "online/CloudSave.h"
#include "online/FirebaseStorageController.h"
#include "online/RealtimeDatabaseController.h"
#include "online/RemoteConfigController.h"
#include "online/ServerConnection.h"
#include "online/link/Link.h"

REGISTER_COMPONENT(FirebaseModuleManagerController);

void FirebaseModuleManagerController::Describe(Fields& f) {
    f("Analytic_GC", Analytic_GC, Needed);
    f("RemoteConfig_GC", RemoteConfig_GC, Needed);
    f("RealtimeDatabase_GC", RealtimeDatabase_GC, Needed);
    f("Storage_GC", Storage_GC, Needed);
    f("Authentication_GC", Authentication_GC, Needed);
}

void FirebaseModuleManagerController::Initialize() {
    StartRoutine(*this, StartWhenDecided());
}

static bool IsServerThere() {
    return online::Link::Current && online::Link::Current->MayBeReachable() && NativeService::NetworkConnectivity();
}

Routine FirebaseModuleManagerController::StartWhenDecided() {
    co_await Until{ServerConnection::IsDecided};
    isInitDone = true;
    if (!IsServerThere()) Log::Warning("[FirebaseModule Initialize] not network");
    co_await Until{IsServerThere};
    initFirebaseCallback();
}

void FirebaseModuleManagerController::initFirebaseCallback() {
    if (std::exchange(isInited, true)) return;
    // First, because a remembered player is reported as soon as sign-in starts.
    if (CloudSave::Instance) CloudSave::Instance->InitFirebaseListener();
    Analytic_GC->Initialize();
    RemoteConfig_GC->Initialize();
    RealtimeDatabase_GC->Initialize();
    Storage_GC->Initialize();
    Authentication_GC->Initialize();
    EventSystemService::Instance->DispatchAll(FIREBASE_READY);
}

// Who is signed in stays known: the last save still goes to the cloud.
void FirebaseModuleManagerController::Quitting() {
    Authentication_GC->RemoveListener();
}

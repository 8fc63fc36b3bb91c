// Starts the services around the game, and is the way to them. Until the server is first reached they answer at once,
// with their built-in values or with nothing.
#pragma once

#include "engine/core/Routine.h"
#include "foundation/GameService.h"

class AnalyticGoogleController;
class AuthenticationController;
class FirebaseStorageController;
class RealtimeDatabaseController;
class RemoteConfigController;

class FirebaseModuleManagerController : public SingleService<FirebaseModuleManagerController> {
public:
    static constexpr const char* FIREBASE_READY = "FIREBASE_READY";  // on the event bus, once all have started

    Ref<AnalyticGoogleController> Analytic_GC;
    Ref<RemoteConfigController> RemoteConfig_GC;
    Ref<RealtimeDatabaseController> RealtimeDatabase_GC;
    Ref<FirebaseStorageController> Storage_GC;
    Ref<AuthenticationController> Authentication_GC;

    void Describe(Fields& f) override;
    void Initialize() override;  // done once it is known whether the server answers
    void Quitting() override;

private:
    Routine StartWhenDecided();
    void initFirebaseCallback();

    bool isInited = false;
};

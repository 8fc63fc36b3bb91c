// The splash screen: gets the profile ready, loads the menu or the first lesson, and stays over that until the player
// has given consent. It is shown again whenever the game begins anew.
#pragma once

#include "engine/core/Object.h"
#include "engine/core/Routine.h"
#include "engine/scene/Scenes.h"

class Group;
class LoadingFace;

class SplashManagerController : public Component {
public:
    static inline Ref<SplashManagerController> Instance;  // while it is on screen

    void Describe(Fields& f) override;
    void Start() override;

    void SupportTouch();

private:
    Routine LoadStages();
    void RunStage(int percent, void (SplashManagerController::*work)());
    void ListenToCloud();
    void LoadProfile();
    void LoadDecks();
    void RefreshSignIn();
    void BeginNextScene();
    void AskForNotices();
    Routine PassConsentGate();

    Ref<Group> CanvasGroup_CP, Back_GC;
    Ref<LoadingFace> face_;
    SceneLoad next_;
    bool isShowedGDPR = false;
};

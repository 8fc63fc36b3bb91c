// Every change of scene after start-up: behind a loading screen, which stays until the new scene has settled.
#pragma once

#include <string>
#include <string_view>

#include "engine/core/Event.h"
#include "engine/core/Routine.h"
#include "engine/scene/Scenes.h"
#include "foundation/GameService.h"

class Group;
class Label;
class LoadingFace;

class LoadingController : public SingleService<LoadingController> {
public:
    bool ScenePrepareDone = true;           // false from the load of a battle until that is ready to start
    Event<std::string_view> LoadingInRoom;  // this scene, which the other player is to load, too
    Event<> Restarting;
    Event<> MenuCovered;  // the menu is there, and nobody sees it yet

    void Describe(Fields& f) override;
    void Initialize() override;

    // Takes the place of a load that is on its way. With the room service the other player loads the scene, too.
    void LoadingScene(std::string_view sceneName, bool usingRoomService = false, std::string_view additionalDesc = "");
    void LoadingSceneImmediate(std::string_view sceneName);
    // From now on, over a battle that has been loaded and opens behind it. False: it is gone already.
    bool StayFor(float seconds);
    bool IsOverlayActive() const;
    Ref<Object> splash;  // the splash screen counts as one, as long as it lasts

    void RestartGame();  // from the splash screen; what has changed in the profile is kept

private:
    void SetEnableCanvasGroup(bool enable, float addDuration);
    Routine Load();
    Routine CountUpOverMenu();
    void CountUpTo(int percent);
    void Hide(float addDuration);

    Ref<Group> CanvasGroup_CP;
    Ref<LoadingFace> face_;
    Ref<Label> AdditionalText;
    float FADE_ANIM_DURATION = 0.1f;
    std::string loadSceneName_;
    int CurrentPercent_ = 0;
    float secondsToStay_ = 0;
    SceneLoad load_;
};

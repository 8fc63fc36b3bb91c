/*
 * Takes the player from scene to scene behind a cover that fades in and out. LoadingScene clears
 * away what an earlier request left and starts Load, which swaps the scenes once the cover is
 * opaque. The menu then gets a timed count to 100, while other scenes may ask for more time
 * through StayFor. Both ways end in Hide. Routines and number tweens belong to this object, so
 * that the next request can stop them together.
 */
#include "app/loading/LoadingController.h"

#include "app/loading/LoadingFace.h"
#include "engine/core/Random.h"
#include "engine/core/World.h"
#include "engine/draw/Atlas.h"
#include "engine/draw/Group.h"
#include "engine/ui/Image.h"
#include "foundation/LocalizeService.h"
#include "foundation/StoredSettings.h"
#include "profile/PlayerData.h"

REGISTER_COMPONENT(LoadingController);

void LoadingController::Describe(Fields& f) {
    f("CanvasGroup_CP", CanvasGroup_CP, Needed);
    f("face", face_, Needed);
    f("AdditionalText", AdditionalText, Needed);
    f("FADE_ANIM_DURATION", FADE_ANIM_DURATION);
}

void LoadingController::Initialize() {
    // Both services must exist by now, as neither is checked for null.
    LocalizeService::Instance->LanguageChosen.Add(this, &LoadingController::RestartGame);
    PlayerData::Instance->WasReset.Add(this, &LoadingController::RestartGame);
    SingleService::Initialize();
}

bool LoadingController::IsOverlayActive() const {
    // The cover stays active until its fade-out has ended, so this is still true while it fades.
    return splash || CanvasGroup_CP->object().IsActive();
}

void LoadingController::SetEnableCanvasGroup(bool enable, float addDuration) {
    AdditionalText->SetText("");
    Tween::DropAll(*CanvasGroup_CP);
    // A cover that was away starts from clear; one caught in the middle of a fade goes on from the
    // alpha it has.
    if (!CanvasGroup_CP->object().IsActive()) CanvasGroup_CP->alpha = 0;
    CanvasGroup_CP->object().SetActive(true);
    CanvasGroup_CP->FadeTo(enable ? 1 : 0, FADE_ANIM_DURATION + addDuration).Unscaled().Then([this, enable] {
        CanvasGroup_CP->object().SetActive(enable);
        if (enable || Scenes::Current() == SCENE_NAME::MENU) return;
        // A battle needs the room.
        for (const Ref<Image>& image : CanvasGroup_CP->object().GetAllInChildren<Image>(Inactive::Included))
            Atlas::PutAway(image->SpriteName());
    });
}

void LoadingController::LoadingScene(std::string_view sceneName, bool usingRoomService,
                                     std::string_view additionalDesc) {
    // All three are needed: a routine, a tween or a load left over would go on working on the same
    // screen as the new request.
    StopRoutines(*this);
    Tween::DropAll(*this);
    load_.Cancel();
    loadSceneName_ = sceneName;
    secondsToStay_ = 0;
    ScenePrepareDone =
        sceneName != SCENE_NAME::GAMEPLAY && sceneName != SCENE_NAME::TUT_GAMEPLAY && sceneName != SCENE_NAME::REPLAY;
    // This empties the additional text, so the description can only be set after it.
    SetEnableCanvasGroup(true, 0);
    if (!additionalDesc.empty()) AdditionalText->SetText(LocalizeService::Instance->GetText(additionalDesc));
    face_->Begin(LocalizeService::Instance->GetText(usingRoomService ? "Load And Wait" : "LOADING"));
    if (usingRoomService) LoadingInRoom(sceneName);
    StartRoutine(*this, Load());
}

void LoadingController::LoadingSceneImmediate(std::string_view sceneName) {
    loadSceneName_ = sceneName;
    Scenes::Load(sceneName);
}

void LoadingController::RestartGame() {
    Restarting();
    LoadingScene(SCENE_NAME::SPLASH);
}

Routine LoadingController::Load() {
    if (loadSceneName_ == SCENE_NAME::MENU) Atlas::PrepareScene(loadSceneName_);
    load_ = Scenes::LoadInBackground(loadSceneName_);
    load_.Hold();
    // The old scene stays until it is covered.
    while (load_.Progress() < 0.9f || CanvasGroup_CP->alpha < 1) {
        face_->ShowPercent(std::min(int(100 * load_.Progress()), 85));
        co_await NextFrame{};
    }
    load_.Hold(false);
    while (!load_.IsDone()) co_await NextFrame{};

    if (loadSceneName_ == SCENE_NAME::MENU) {
        StartRoutine(*this, CountUpOverMenu());
        co_return;
    }
    face_->ShowPercent(100);
    co_await NextFrame{};  // what has been loaded says how long it needs
    for (; secondsToStay_ > 0; secondsToStay_ -= World::DeltaTime()) co_await NextFrame{};
    Hide(0);
}

bool LoadingController::StayFor(float seconds) {
    // The countdown in Load ends at or below zero. With 0.01 seconds left and a frame of 0.016 it
    // stands at -0.006, and a call after that gets false.
    const bool isGoing = std::exchange(secondsToStay_, seconds) < 0;
    return !isGoing && CanvasGroup_CP->object().IsActive();
}

// The pages build their contents meanwhile, and what a battle has brought is paid out in step with this.
Routine LoadingController::CountUpOverMenu() {
    constexpr float FIRST_STEP = 2.2f, FINAL_STEP = 3.5f;
    // Load shows 85 at most, so starting here the number does not fall back.
    CurrentPercent_ = Random::Shared().Int(85, 92);
    face_->ShowPercent(CurrentPercent_);
    face_->EndIn(FINAL_STEP);
    co_await Seconds{FIRST_STEP};
    MenuCovered();
    CountUpTo(Random::Shared().Int(93, 97));
    // The two waits add up to FINAL_STEP, the time given to the face, so the bar is full when the
    // cover begins to fade.
    co_await Seconds{FINAL_STEP - FIRST_STEP};
    CountUpTo(100);
    Hide(0.4f);
}

// One a frame.
void LoadingController::CountUpTo(int percent) {
    // The target is stored at once, and the next count starts from it. From 88 to 95 takes seven
    // frames' time.
    const float from = float(std::exchange(CurrentPercent_, percent));
    Tween::Value(from, float(percent), (float(percent) - from) * FRAME_SECONDS,
                 [this](float value) { face_->ShowPercent(int(value)); })
        .Ease(Ease::Linear)
        .Of(*this);
}

void LoadingController::Hide(float addDuration) {
    face_->End();
    SetEnableCanvasGroup(false, addDuration);
}

/*
 * Keeps one shared camera's size in step with the screen; while one is held, further components
 * leave it alone.
 */
#include "battle/client/CameraFixSize.h"

#include "engine/core/Input.h"

REGISTER_COMPONENT(CameraFixSize);

static float AspectRatio() {
    return Input::ScreenSize().x / Input::ScreenSize().y;
}

float CameraFixSize::GetCameraAspectRatio() {
    return mainCamera ? AspectRatio() : 0;
}

void CameraFixSize::Describe(Fields& f) {
    f("designWidth", DEFINE_SCREEN_WIDTH);
}

void CameraFixSize::Created() {
    if (mainCamera) return;
    mainCamera = Get<Camera>();
    Update(0);
}

void CameraFixSize::Update(float) {
    // Half the visible height, at 100 design pixels to a world unit: a screen of 1334 by 750 gives
    // 3.75.
    if (mainCamera && &mainCamera->object() == &object())
        mainCamera->size = DEFINE_SCREEN_WIDTH / AspectRatio() / 2 / 100;
}

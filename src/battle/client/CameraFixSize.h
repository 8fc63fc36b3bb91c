// Fits the camera so that every screen shows the same width of the world; the height follows the screen's shape, which
// a window may change at any time.
#pragma once

#include "engine/draw/Camera.h"

class CameraFixSize : public Component {
public:
    float DEFINE_SCREEN_WIDTH = 1334;  // design pixels

    static float GetCameraAspectRatio();  // width to height; 0 while no camera is fitted
    // So low that what stands at the field's upper or lower edge would be hidden.
    static bool IsScreenVeryWide() { return GetCameraAspectRatio() > 2.16f; }

    void Describe(Fields& f) override;
    void Created() override;
    void Update(float) override;

private:
    static inline Ref<Camera> mainCamera;
};

/*
 * Keeps a list of the living cameras, from which Main picks, and derives the conversions to and
 * from the viewport from the one matrix that WorldToScreen builds.
 */
#include "engine/draw/Camera.h"

#include "engine/core/Input.h"

REGISTER_COMPONENT(Camera);

namespace {
std::vector<Camera*>& cameras = *new std::vector<Camera*>;  // never destroyed: some may end with the program
}

Camera::Camera() {
    cameras.push_back(this);
}

Camera::~Camera() {
    std::erase(cameras, this);
}

Ref<Camera> Camera::Main() {
    for (auto camera = cameras.rbegin(); camera != cameras.rend(); ++camera)
        if ((*camera)->IsActive()) return *camera;
    return nullptr;
}

void Camera::Describe(Fields& f) {
    f("size", size);
    f("background", background);
}

Affine Camera::WorldToScreen() const {
    const Vec2 screen = Input::ScreenSize();
    // With size 5.4 and a canvas 1080 high, a world unit is 100 canvas units, and the camera's own
    // position lands in the middle. The lower bound keeps a size of zero from dividing by zero.
    const float perUnit = screen.y / (2 * std::max(size, 1e-3f));
    const Affine stand = Affine::Placed(transform().Position().xy(), transform().Angle(), {1, 1});
    return Affine{perUnit, 0, 0, perUnit, screen.x / 2, screen.y / 2} * stand.Inverse();
}

Vec2 Camera::ToViewport(Vec3 world) const {
    const Vec2 point = ToScreen(world), screen = Input::ScreenSize();
    return {point.x / screen.x, point.y / screen.y};
}

Vec3 Camera::FromViewport(Vec2 viewport, float z) const {
    const Vec2 screen = Input::ScreenSize();
    return ToWorld({viewport.x * screen.x, viewport.y * screen.y}, z);
}

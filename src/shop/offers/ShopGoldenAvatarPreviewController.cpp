/*
 * Poses one unit in a skin and scales it to fit a box. Initialized chooses the skeleton, starts
 * the standing loop and shows or hides the rider. FitIntoRoom comes last, because the pose and the
 * rider's visibility both enter the height.
 */
#include "shop/offers/ShopGoldenAvatarPreviewController.h"

#include <algorithm>

#include "engine/core/Text.h"
#include "engine/draw/SkeletonRenderer.h"

REGISTER_COMPONENT(ShopGoldenAvatarPreviewController);

void ShopGoldenAvatarPreviewController::Describe(Fields& f) {
    f("SkeletonAnimation", SkeletonAnimation_, Needed);
    f("rider", rider_, Needed);
    f("look", look_);
    f("room", room_);
    f("largestScale", largestScale_);
}

void ShopGoldenAvatarPreviewController::Initialized(SOLDIER_CLASS unit) {
    const std::string drawing = Text::Lower(NameOf(unit));
    const bool isMounted = unit == SOLDIER_CLASS::WingsRider;  // on a skeleton of its own
    SkeletonAnimation_->Show(isMounted ? drawing + "_pet" : drawing, look_);
    SkeletonAnimation_->SetAnimation("anim_stand", true).mixDuration = 0;
    rider_->object().SetActive(isMounted);
    if (isMounted) {
        rider_->Show(drawing, look_);
        rider_->SetAnimation("anim_stand_air", true);
    }
    FitIntoRoom();
}

void ShopGoldenAvatarPreviewController::FitIntoRoom() {
    constexpr float RIDER_HEIGHT = 60;
    Skeleton& skeleton = SkeletonAnimation_->skeleton;
    // Applies the animation just set without moving time on, so that the bounds belong to the
    // standing pose.
    skeleton.Advance(0);
    const Rect body = skeleton.Bounds({});
    const float top = body.y + body.height + (rider_->object().IsActiveSelf() ? RIDER_HEIGHT : 0);
    // The tightest limit wins: in a room of 260 by 300, a body 200 wide with its top at 400 gives
    // min(1.3, 1.3, 0.75) = 0.75.
    const float scale = std::min({largestScale_, room_.x / body.width, room_.y / top});
    SkeletonAnimation_->transform().SetLocalScale({scale, scale, 1});
}

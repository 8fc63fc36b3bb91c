/*
 * Animates a clock whose fill is set from outside. Initialize must come first, as it picks the
 * disc that is filled and the sign that undoes mirroring. Display then grows the clock and marks
 * it ready at the end; the first fill starts an endless pulse, which Hide stops.
 */
#include "battle/client/DeployClockController.h"

#include "battle/sim/Arrival.h"
#include "engine/draw/Group.h"

REGISTER_COMPONENT(DeployClockController);

constexpr float DISPLAY_ANIM_DURATION = Arrival::CLOCK_APPEARS;
constexpr float FADE_IN_SECONDS = 0.425f, PULSE_SECONDS = 0.4f;
constexpr float PULSE_SCALE = 1.2f, BURST_SCALE = 2;

void DeployClockController::Describe(Fields& f) {
    f("group", group_, Needed);
    f("blue", blueDisc_, Needed);
    f("red", redDisc_, Needed);
}

void DeployClockController::Initialize(bool isHome) {
    disc_ = isHome ? blueDisc_ : redDisc_;
    blueDisc_->object().SetActive(isHome);
    redDisc_->object().SetActive(!isHome);
    // Under a parent scaled by -1, the clock's own -1 gives +1 again.
    mirror_ = object().Parent()->transform.Scale().x < 0 ? -1.0f : 1.0f;
    disc_->SetAmount(0);
    isReadyToRun_ = hasPulsed_ = false;
    Hide(nullptr, false);
}

void DeployClockController::Display(bool isSeen) {
    transform().SetLocalScale({mirror_, 0.15f, 0.15f});
    // Unseen, it stays transparent, yet the scaling below still runs and makes it ready.
    if (isSeen) group_->FadeTo(1, FADE_IN_SECONDS).Ease(Ease::Linear);
    Tween::Scale(&object(), FullScale(), DISPLAY_ANIM_DURATION).Ease(Ease::OutBack).Then([this] {
        isReadyToRun_ = true;
    });
}

void DeployClockController::SetDeployClockProcess(float part) {
    disc_->SetAmount(part);
    if (hasPulsed_) return;
    hasPulsed_ = true;
    pulse_ =
        Tween::Scale(&object(), FullScale(PULSE_SCALE), PULSE_SECONDS).Ease(Ease::Linear).Loops(-1, Loop::BackAndForth);
}

void DeployClockController::Hide(std::function<void()> whenHidden, bool isAnim) {
    // The pulse never ends by itself and would fight the burst over the same scale.
    pulse_.Drop();
    if (!isAnim) {
        group_->alpha = 0;
        if (whenHidden) whenHidden();
        return;
    }
    group_->FadeTo(0, DISPLAY_ANIM_DURATION).Ease(Ease::Linear);
    Tween::Scale(&object(), FullScale(BURST_SCALE), DISPLAY_ANIM_DURATION)
        .Ease(Ease::InBack)
        .Then([whenHidden = std::move(whenHidden)] {
            if (whenHidden) whenHidden();
        });
}

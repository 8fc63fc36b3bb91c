/*
 * Flies one reusable icon from a start point to a target and reports its arrival. StartEffect and
 * StartEffectNoTrail both go through Begin, which marks the piece as busy and keeps the callback,
 * and then start their own routine. Both routines end with Arrive, which runs the callback and
 * starts the shrinking, and with Initialized, which makes the piece idle again. SetDropType
 * belongs before StartEffectNoTrail, which reads the type for the target, the turning and the
 * size.
 */
#include "battle/hud/UpgradePointItemController.h"

#include "app/device/ParticleTrimming.h"
#include "battle/hud/BattleLesson.h"
#include "engine/core/Random.h"

REGISTER_COMPONENT(UpgradePointItemController);

constexpr float SCATTER = 10, REWARD_SCATTER = 20;  // canvas units, for each that came before
constexpr float BOUNCE_HEIGHT = 10;
constexpr float JITTER = 0.05f, JITTER_SECONDS = 0.05f;
constexpr float LANDING_SCALE = 0.8f, LANDING_SECONDS = 0.1f;
constexpr float REWARD_WAITS = 0.15f;
constexpr float HALF_A_TURN = 0.22f, EDGE_ON = 0.15f;  // of coins and gems: seconds, width
constexpr Color EXP_TINT = Color::Hex(0xa0caea);
constexpr float TINT_SECONDS = 0.15f, UNTINT_SECONDS = 0.35f;

void UpgradePointItemController::Describe(Fields& f) {
    f("icon", icon_, Needed);
    f("trail", trail_);
    f("wait", BeginDropTime);
    f("drop", DropTime);
    f("bounce", EndDropTime);
    f("move", MoveTime);
    f("land", EndMoveTime);
}

// Also the last step of both flights: IsIdle turns true only here, once the shrinking has had its
// time.
void UpgradePointItemController::Initialized() {
    isIdle_ = true;
    transform().SetLocalScale({0, 0, 0});
    if (trail_) trail_->Stop();
    object().SetActive(false);
}

void UpgradePointItemController::Begin(Vec2 beginPos, std::function<void()> whenThere) {
    object().SetActive(true);
    transform().SetPosition(beginPos);
    whenThere_ = std::move(whenThere);
    isIdle_ = false;
}

// The callback is cleared after its call, so that an idle piece keeps nothing alive that the
// callback had captured. Both routines wait EndMoveTime afterwards, which is just as long as this
// shrinking.
void UpgradePointItemController::Arrive() {
    if (whenThere_) whenThere_();
    whenThere_ = nullptr;
    Tween::Scale(&object(), 0, EndMoveTime).Ease(Ease::OutSine);
}

void UpgradePointItemController::StartEffect(Vec2 beginPos, Vec2 targetPos, int count,
                                             std::function<void()> whenThere) {
    Begin(beginPos, std::move(whenThere));
    StartRoutine(*this, FlySoul(targetPos, count));
}

Routine UpgradePointItemController::FlySoul(Vec2 target, int count) {
    co_await Seconds{BeginDropTime};
    if (trail_) ExtensionHelper::PlayOptimize(trail_);
    const Ref<Object> self = &object();
    const Vec3 from = transform().Position();
    // With the default DropTime of 0.2, the first piece (count 0) falls for 0.2 seconds and the
    // fourth (count 3) for 0.4. The fourth also lands up to 30 units to either side, while the
    // first drops straight down.
    const float dropSeconds = DropTime * (1 + float(count) / 3);
    Tween::Scale(self, 1, DropTime * 2 / 3);
    Tween::PositionX(self, from.x + SCATTER * float(Random::Shared().Int(-count, count)), dropSeconds)
        .Ease(Ease::Linear);
    Tween::PositionY(self, from.y + Random::Shared().Real(-SCATTER, SCATTER), dropSeconds).Ease(Ease::OutQuint);
    co_await Seconds{dropSeconds};

    Tween::PositionY(self, transform().Position().y + BOUNCE_HEIGHT, EndDropTime).Ease(Ease::OutSine);
    transform().SetLocalScale(Vec3{1, 1, 1} * (1 - JITTER));
    // With the default bounce of 0.5 seconds, ten loops of 0.05 seconds fill it.
    Tween::Scale(self, 1 + JITTER, JITTER_SECONDS)
        .Ease(Ease::Linear)
        .Loops(int(EndDropTime / JITTER_SECONDS), Loop::BackAndForth);
    co_await Seconds{EndDropTime};
    while (BattleLesson::Current && BattleLesson::Current->ExplainsSoul(C_RectTransform)) co_await NextFrame{};

    // The scale may still be trembling here, and would fight with the landing. By default the
    // shrinking starts after 0.2 - 0.1 = 0.1 seconds, so it ends together with the flight;
    // MoveTime should not be less than LANDING_SECONDS.
    Tween::DropAll(transform());
    Tween::Scale(self, LANDING_SCALE, LANDING_SECONDS).Ease(Ease::OutSine).Delay(MoveTime - LANDING_SECONDS);
    Tween::Position(self, target, MoveTime);
    co_await Seconds{MoveTime};

    Arrive();
    co_await Seconds{EndMoveTime};
    Initialized();
}

// ---- in the menu ----

void UpgradePointItemController::SetDropType(DropType dropType) {
    dropType_ = dropType;
    icon_->SetSprite(dropType == DropType::Coin ? "coin_icon" : dropType == DropType::Gem ? "gem" : "xp");
}

void UpgradePointItemController::StartEffectNoTrail(Vec2 beginPos, Vec2 targetPos, Times times, int count,
                                                    std::function<void()> whenThere, Ref<Image> target) {
    Begin(beginPos, std::move(whenThere));
    // Only experience keeps the target. For coins and gems it is cleared, so that a reused piece
    // does not tint the target of an earlier flight.
    target_ = dropType_ == DropType::Exp ? target : nullptr;
    Tween::DropAll(icon_->transform());
    icon_->transform().SetLocalScale({1, 1, 1});
    // The turn narrows the icon's own transform, while the flight scales the whole piece. The
    // random delay keeps the pieces of one burst from turning in step.
    if (dropType_ != DropType::Exp)
        Tween::Scale(&icon_->object(), {EDGE_ON, 1, 1}, HALF_A_TURN)
            .Ease(Ease::InSine)
            .Delay(Random::Shared().Real(0, HALF_A_TURN))
            .Loops(-1, Loop::BackAndForth);
    StartRoutine(*this, FlyReward(targetPos, times, count));
}

Routine UpgradePointItemController::FlyReward(Vec2 target, Times times, int count) {
    co_await Seconds{REWARD_WAITS};
    const Ref<Object> self = &object();
    // A whole division: up to count 3 nothing is scattered, while count 8 gives a reach of 2,
    // which is at most 40 units along each axis.
    const int reach = count / 4;
    const Vec2 scatter = {float(Random::Shared().Int(-reach, reach)), float(Random::Shared().Int(-reach, reach))};
    const float scale = dropType_ == DropType::Coin ? 0.6f : dropType_ == DropType::Gem ? 0.8f : 1;
    Tween::Scale(self, scale, times.drop / 3);
    Tween::Position(self, transform().Position().xy() + scatter * REWARD_SCATTER, times.drop).Ease(Ease::OutQuint);
    // It flies on while it still falls.
    co_await Seconds{times.drop / 2};
    Tween::DropAll(transform());
    // Dropping the tweens could leave the scale just short of its end, so it is set outright.
    transform().SetLocalScale({scale, scale, 1});
    Tween::Position(self, target, times.move);
    co_await Seconds{times.move};
    Arrive();
    if (target_) {
        Tween::DropAll(*target_);
        target_->ColorTo(EXP_TINT, TINT_SECONDS);
    }
    co_await Seconds{EndMoveTime};
    // Not to the colour that it had: another piece may have tinted it by then.
    if (target_) target_->ColorTo({}, UNTINT_SECONDS);
    // The turning has no end of its own, and must stop before the piece is free again.
    Tween::DropAll(icon_->transform());
    Initialized();
}

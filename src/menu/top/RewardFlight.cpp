/*
 * Sends pooled pieces from a point to an icon and times the sound and flashing that go with their
 * arrival. The pool fills by one piece per frame from Start on, and a flight takes the idle ones
 * among its first slots. Each flight also starts a routine whose timers report the first landing,
 * which ends the wait of the panel's count-ups, and later stop the effects.
 */
#include "menu/top/RewardFlight.h"

#include <algorithm>

#include "app/audio/AudioController.h"
#include "engine/scene/Template.h"

REGISTER_COMPONENT(RewardFlight);

constexpr float SETS_OFF_SECONDS = 0.15f;  // the first piece of a flight

void RewardFlight::Describe(Fields& f) {
    f("piece", piece_, Needed);
    f("CoimImgFlashing", CoimImgFlashing, Needed);
    f("GemImgFlashing", GemImgFlashing, Needed);
    f("UpgradePointMaxPoolItem", UpgradePointMaxPoolItem);
    f("TotalTimeDrop", TotalTimeDrop_);
    f("TotalTimeFly", TotalTimeFly_);
    f("ShakePunchDuration", ShakePunchDuration);
    f("FlashDuration", FlashDuration);
    f("WaitMultiplyFirstPieceFinish", WaitMultiplyFirstPieceFinish);
    f("WaitMultiplyStopSoundEffect", WaitMultiplyStopSoundEffect);
}

Routine RewardFlight::InitUpgradePointItemPoolCoroutine() {
    // One piece per frame spreads the cost of creating them; a flight may therefore meet a
    // half-filled pool.
    while (int(UpgradePointItemPool.size()) < UpgradePointMaxPoolItem) {
        UpgradePointItemPool.push_back(Instantiate(piece_, &object())->Get<UpgradePointItemController>());
        UpgradePointItemPool.back()->Initialized();
        co_await NextFrame{};
    }
}

int RewardFlight::PiecesFor(int amount, DropType dropType) {
    struct Level {
        int little, large;
    };
    constexpr Level DropLevelExp{20, 100}, DropLevelCoin{10000, 100000}, DropLevelGem{500, 2500};
    const Level level = dropType == DropType::Exp    ? DropLevelExp
                        : dropType == DropType::Coin ? DropLevelCoin
                                                     : DropLevelGem;
    // For coins, 10000 or less gives 10 pieces, 100000 or more gives 30, and anything between
    // gives 20.
    return amount <= level.little ? 10 : amount >= level.large ? 30 : 20;
}

void RewardFlight::PlayUpgradePointItemEffect(int pieces, Vec2 beginPos, Ref<Object> target, DropType dropType) {
    const int made = int(UpgradePointItemPool.size());
    // While the pool is still filling, its newest piece is left out: 30 wanted with 12 made gives
    // 11. Once it is full, all of it may fly.
    if (pieces >= made) pieces = made < UpgradePointMaxPoolItem ? made - 1 : made;
    // No flight is recorded here, so a count-up does not wait for one.
    if (pieces < 1) return;
    numUpgradePointItem = pieces;
    dropType_ = dropType;
    for (const Ref<UpgradePointItemController>& piece : UpgradePointItemPool) piece->SetDropType(dropType);

    // The icon gives a little under every piece that lands.
    const auto bump = [target] {
        // Ends the previous punch first, so that quick landings do not add up and leave the icon
        // at a wrong scale.
        Tween::CompleteAll(target->transform);
        Tween::PunchScale(target, {0.18f, 0.18f, 0}, 0.18f, 1, 0);
    };
    int count = 0;
    for (int slot = 0; slot < pieces; ++slot) {
        UpgradePointItemController& piece = *UpgradePointItemPool[size_t(slot)];
        if (!piece.IsIdle()) continue;
        // Departures are spread by slot: with 10 pieces over 1 second, slot 3 leaves after 0.3.
        // Busy pieces are skipped, and count numbers only those really sent.
        const float timeDrop = TotalTimeDrop_ / float(pieces) * float(slot);
        piece.StartEffectNoTrail(beginPos, target->transform.Position().xy(), {timeDrop, TotalTimeFly_}, count++, bump,
                                 target->Get<Image>());
    }
    StartRoutine(*this, checkFirstPieceTouchPanel());
}

Routine RewardFlight::checkFirstPieceTouchPanel() {
    // The flag is reset only if no other flight is under way; overlapping flights share it, so the
    // first landing among them ends the wait for all.
    if (firstPiecesOnTheWay_++ == 0) isFirstPieceFinish = false;
    co_await Seconds{SETS_OFF_SECONDS};
    // With the default values the landing is reported 0.525 seconds after this point, before the
    // whole flight time of 0.75 has passed.
    object().After(TotalTimeFly_ * WaitMultiplyFirstPieceFinish, [this] { FirstPieceFinish(); });
    object().After(SoundSeconds(), [this] { StopSoundEffectCoroutine(); });
}

// From when the first piece sets off.
float RewardFlight::SoundSeconds() const {
    if (numUpgradePointItem >= 3) return TotalTimeFly_ * WaitMultiplyStopSoundEffect;
    const bool isCoin = dropType_ == DropType::Coin;
    // Short flights get a shorter sound: by default two coins give 0.525 * 1.75, about 0.92
    // seconds. Each factor is above 1, so the stop comes after the start in FirstPieceFinish.
    const float longer = numUpgradePointItem == 2 ? (isCoin ? 1.75f : 1.375f) : (isCoin ? 1.375f : 1.25f);
    return TotalTimeFly_ * WaitMultiplyFirstPieceFinish * longer;
}

void RewardFlight::FirstPieceFinish() {
    --firstPiecesOnTheWay_;
    isFirstPieceFinish = true;
    if (dropType_ == DropType::Exp) return;
    // The handles are about to be overwritten, and a loop still running under the old ones could
    // no longer be stopped.
    StopSoundEffectCoroutine();
    soundEffectCoroutine_ = StartRoutine(*this, PlaySoundEffectGain(dropType_));
    shakeCoroutine_ = StartRoutine(*this, Flash(dropType_ == DropType::Coin ? CoimImgFlashing : GemImgFlashing));
}

Routine RewardFlight::PlaySoundEffectGain(DropType dropType) {
    const bool isCoin = dropType == DropType::Coin;
    for (;;) {
        // Fewer than five coins tick more slowly. The loop has no end of its own;
        // StopSoundEffectCoroutine ends it.
        co_await Seconds{isCoin && numUpgradePointItem < 5 ? 0.15f : 0.05f};
        const AudioClipDefines& clips = *AudioClipDefines::Instance;
        AudioController::Instance->PlaySound(isCoin ? clips.COIN_FLY : clips.GEM_FLY, 0.475f);
        co_await NextFrame{};
    }
}

Routine RewardFlight::Flash(Ref<Image> overlay) {
    overlay->object().SetActive(true);
    for (;;) {
        co_await Seconds{ShakePunchDuration};
        overlay->FadeTo(0, FlashDuration).From(1).Ease(Ease::InQuart);
        co_await NextFrame{};
    }
}

void RewardFlight::StopSoundEffectCoroutine() {
    soundEffectCoroutine_.Stop();
    shakeCoroutine_.Stop();
    // The flashing routine never hides its overlay itself. Both are hidden, as the type may have
    // changed since it started.
    CoimImgFlashing->object().SetActive(false);
    GemImgFlashing->object().SetActive(false);
}

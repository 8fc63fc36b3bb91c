// The coins, gems and stars that fly into the top panel, with the ticking and flashing of their arrival.
#pragma once

#include <vector>

#include "battle/hud/UpgradePointItemController.h"

class RewardFlight : public Component {
public:
    using DropType = UpgradePointItemController::DropType;

    void Describe(Fields& f) override;
    void Start() override { StartRoutine(*this, InitUpgradePointItemPoolCoroutine()); }

    static int PiecesFor(int amount, DropType dropType);  // few, some or many

    // Those still on their way take the new look, and are missing from the new flight.
    void PlayUpgradePointItemEffect(int pieces, Vec2 beginPos, Ref<Object> target, DropType dropType);
    bool IsFirstPieceAwaited() const { return firstPiecesOnTheWay_ > 0 && !isFirstPieceFinish; }
    float TotalTimeFly() const { return TotalTimeFly_; }

private:
    Routine InitUpgradePointItemPoolCoroutine();
    Routine checkFirstPieceTouchPanel();
    void FirstPieceFinish();
    float SoundSeconds() const;
    Routine PlaySoundEffectGain(DropType dropType);
    Routine Flash(Ref<Image> overlay);
    void StopSoundEffectCoroutine();

    const Template* piece_ = nullptr;
    Ref<Image> CoimImgFlashing, GemImgFlashing;
    int UpgradePointMaxPoolItem = 30;
    float TotalTimeDrop_ = 1, TotalTimeFly_ = 0.75f;
    float ShakePunchDuration = 0.5f, FlashDuration = 0.1f;
    float WaitMultiplyFirstPieceFinish = 0.7f, WaitMultiplyStopSoundEffect = 1.75f;

    std::vector<Ref<UpgradePointItemController>> UpgradePointItemPool;
    DropType dropType_ = DropType::Exp;  // of the latest flight
    int numUpgradePointItem = 0, firstPiecesOnTheWay_ = 0;
    bool isFirstPieceFinish = false;
    RoutineHandle soundEffectCoroutine_, shakeCoroutine_;
};

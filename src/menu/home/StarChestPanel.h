// The star chest on the start-battle page: how full it is, or when the next one comes. A tap opens the full one.
#pragma once

#include "engine/core/Object.h"
#include "engine/core/Routine.h"

class BreakWallChestCountdownManager;
class Button;
class Effect;
class Group;
class Image;
class Label;

class StarChestPanel : public Component {
public:
    Ref<Image> BreakWallChestProgressImg;
    Ref<Effect> BreakWallChestProgressParticle;
    bool CanUpdateStarChest = false;  // every second. Off while stars are counted that have not landed yet

    void Describe(Fields& f) override;
    void Initialize(BreakWallChestCountdownManager& clock);

    void Refresh();
    void RefreshBreakWallChestInfo();
    void RefreshBreakWallChestGift();
    void IncreaseStarNumber(int number);  // counts up over the last so many
    void StopSparks();

private:
    void OnSecondPassed();
    void ShowStars(int stars);
    void OnBtnBreakWallChestRewardGift();
    void RefreshBreakWallShaking();
    Routine StartEffShaking();

    Ref<Label> BreakWallChestProgressTxt;
    Ref<Image> BreakWallChestRewardImg, frame_;
    Ref<Button> BreakWallChestRewardBtn;
    Ref<Group> BreakWallChestRewardNotificationCanvasGroup;
    RoutineHandle EffectChestReady;
};

// The bar that act points fill, with a chest at the end of each stretch. The profile has the points, and the chests are
// ready, before the bar counts up: the count is only show.
#pragma once

#include "engine/core/Object.h"
#include "engine/core/Routine.h"

class Image;
class Label;

// One stretch, and the node at its end.
class DailyQuestProgressItemController : public Component {
public:
    void Describe(Fields& f) override;
    void Refresh(int currentActPoint, int from, int to);

private:
    Ref<Image> BarFillImg;
    Ref<Object> NodeActiveImg;
    Ref<Label> RequireActPointTxt;
    Color DisableTextColor{152 / 255.f, 131 / 255.f, 113 / 255.f, 1};
};

class DailyQuestChestItemController : public Component {
public:
    void Describe(Fields& f) override;
    void Enabled() override { StartShakingIfReady(); }

    void RefreshChest(int index, int currentActPoint);  // the chest's place in the profile, and how far the bar is
    void OnButtonOpenChest();

private:
    void StartShakingIfReady();
    Routine StartEffShaking();

    int index_ = 0;
    Ref<Image> chest_;
    Ref<Object> ActivePnl, OpenedPnl;
    Ref<DailyQuestProgressItemController> ProgressItemController;
    RoutineHandle shaking_;
};

class DailyQuestChestController : public Component {
public:
    void Describe(Fields& f) override;
    void Update(float dt) override;

    void Initialized();
    void RefreshItems();
    void AddActionPoint(int actionPoint);  // that the profile has got

private:
    void ActionPointMovingEffect(float dt);

    Ref<Label> ActPointTxt;
    std::vector<Ref<DailyQuestChestItemController>> DailyQuestChestItems;
    bool OnActionPointMovingEffect = false;
    int BeginActionPointAtMoving = 0, counted_ = 0;
    float ActionPointMovingDuration = 0.5f, ActionPointMovingCurrentDuration = 0, ActionPointMovingOffset = 0;
};

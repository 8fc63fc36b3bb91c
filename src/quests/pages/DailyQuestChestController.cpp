/*
 * Draws a row of chests along a bar of points and lets a ready chest be opened. The bar's
 * controller passes one point count to each chest item, which picks its look from that count and
 * the profile's chest state, then hands its own stretch to the progress item. After a gain the
 * count shown runs from the old total to the new one, frame by frame, while the label shows the
 * new total at once. Initialized must run first, as it unlocks the chests and stops a count still
 * under way.
 */
#include "quests/pages/DailyQuestChestController.h"

#include "app/audio/AudioController.h"
#include "design/ResourceManager.h"
#include "engine/core/Random.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "menu/rules/ChestOpening.h"
#include "profile/PlayerData.h"
#include "quests/rules/DailyQuestController.h"

REGISTER_COMPONENT(DailyQuestProgressItemController);
REGISTER_COMPONENT(DailyQuestChestItemController);
REGISTER_COMPONENT(DailyQuestChestController);

using Chest = DailyQuestController::Chest;

constexpr float CHEST_SCALE = 0.74f;

// ---- a stretch ----

void DailyQuestProgressItemController::Describe(Fields& f) {
    f("BarFillImg", BarFillImg, Needed);
    f("NodeActiveImg", NodeActiveImg, Needed);
    f("RequireActPointTxt", RequireActPointTxt, Needed);
    f("DisableTextColor", DisableTextColor);
}

void DailyQuestProgressItemController::Refresh(int currentActPoint, int from, int to) {
    const bool isReached = currentActPoint >= to;
    // The share of this stretch alone: from 40 to 60 with 50 points gives 0.5. Short of the
    // stretch it is negative and past it above 1, and it goes to the image like that. The max
    // keeps an empty stretch from dividing by zero.
    BarFillImg->SetAmount(float(currentActPoint - from) / float(std::max(1, to - from)));
    NodeActiveImg->SetActive(isReached);
    RequireActPointTxt->SetText(std::to_string(to));
    RequireActPointTxt->color = isReached ? Color{} : DisableTextColor;
}

// ---- a chest ----

void DailyQuestChestItemController::Describe(Fields& f) {
    f("chest", chest_, Needed);
    f("ActivePnl", ActivePnl, Needed);
    f("OpenedPnl", OpenedPnl, Needed);
    f("ProgressItemController", ProgressItemController, Needed);
    f.Operation("OnButtonOpenChest", [this] { OnButtonOpenChest(); });
}

void DailyQuestChestItemController::RefreshChest(int index, int currentActPoint) {
    index_ = index;
    const Chest& chest = DailyQuestController::ChestAt(index);
    const int goal = chest.realrequestactpoint(), type = chest.chesttypeid();
    // Both must hold: the profile may already call the chest ready while the bar is still counting
    // towards it, and the glow waits for the bar.
    const bool isReady = chest.state() == Chest::READY && currentActPoint >= goal;
    const bool isOpened = chest.state() == Chest::OPENED;
    // requestactpoint is the length of the stretch and realrequestactpoint its end on the whole
    // bar: a goal of 60 with a length of 20 starts at 40.
    ProgressItemController->Refresh(currentActPoint, goal - chest.requestactpoint(), goal);
    chest_->SetSprite(isReady    ? ResourceManager::GetChestIconGlowFromAtlas(type)
                      : isOpened ? ResourceManager::GetChestIconDisableFromAtlas(type)
                                 : ResourceManager::GetChestIconFromAtlas(type));
    chest_->SetNativeSize(CHEST_SCALE);  // the glow lies around the chest: fitted into a box, a ready one would shrink
    ActivePnl->SetActive(isReady);
    OpenedPnl->SetActive(isOpened);
    StartShakingIfReady();
}

void DailyQuestChestItemController::StartShakingIfReady() {
    // Runs on enabling and on each refresh, which during a count means every frame. The check for
    // a running routine keeps the shake from starting over each time, and a chest that is inactive
    // now gets its shake from Enabled later.
    if (!ActivePnl->IsActiveSelf())
        shaking_.Stop();
    else if (IsActive() && !shaking_.IsRunning())
        shaking_ = StartRoutine(*this, StartEffShaking());
}

Routine DailyQuestChestItemController::StartEffShaking() {
    while (true) {
        // Ends the last shake and straightens the chest before the next one, so that no leftover
        // offset or tilt adds up. A shake lasts at most 1.5 seconds and the wait is 1.7, so there
        // is a short rest between two.
        Tween::CompleteAll(chest_->transform());
        chest_->transform().SetLocalAngle(0);
        const float seconds = Random::Shared().Real(1, 1.5f);
        Tween::ShakePosition(&chest_->object(), seconds, {10, 10, 0});
        Tween::ShakeRotation(&chest_->object(), seconds, float(Random::Shared().Int(7, 12)));
        co_await Seconds{1.7f};
    }
}

void DailyQuestChestItemController::OnButtonOpenChest() {
    AudioController::Instance->PlayButtonSound();
    // Nothing is granted unless the controller accepts the opening, so a tap on a chest that can't
    // be opened only makes the sound.
    if (!DailyQuestController::Instance->OpenChest(index_)) return;
    const Chest& chest = DailyQuestController::ChestAt(index_);
    ChestOpening::Grant({chest.chesttypeid(),
                         {chest.rewarditemlist().begin(), chest.rewarditemlist().end()},
                         int(PlayerData::Instance->GetCurrentMap())});
}

// ---- the bar ----

void DailyQuestChestController::Describe(Fields& f) {
    f("ActPointTxt", ActPointTxt, Needed);
    f("DailyQuestChestItems", DailyQuestChestItems, Needed);
}

void DailyQuestChestController::Initialized() {
    OnActionPointMovingEffect = false;
    // Comes before the refresh, which reads the chest states that this may change.
    DailyQuestController::Instance->UnlockChests();
    RefreshItems();
}

void DailyQuestChestController::RefreshItems() {
    const int total = DailyQuestController::ActPoints();
    ActPointTxt->SetText(std::to_string(total));
    // While the count runs, the chests see the starting points plus those counted so far;
    // otherwise they see the profile's total.
    for (int i = 0; const Ref<DailyQuestChestItemController>& chest : DailyQuestChestItems)
        chest->RefreshChest(i++, OnActionPointMovingEffect ? BeginActionPointAtMoving + counted_ : total);
}

void DailyQuestChestController::AddActionPoint(int actionPoint) {
    // A second gain during a count joins it instead of starting anew. With 50 points after a gain
    // of 10, the count goes from 40 with an offset of 10; 20 more make the offset 30, and it ends
    // at 70. The clock goes to 0.1 to leave time for the larger way.
    if (std::exchange(OnActionPointMovingEffect, true)) {
        ActionPointMovingCurrentDuration = 0.1f;
        ActionPointMovingOffset += float(actionPoint);
    } else {
        // The profile already includes the gain, so the old total is found by taking it off again.
        BeginActionPointAtMoving = DailyQuestController::ActPoints() - actionPoint;
        ActionPointMovingCurrentDuration = 0;
        ActionPointMovingOffset = float(actionPoint);
        counted_ = 0;
    }
    RefreshItems();
    Tween::CompleteAll(ActPointTxt->transform());
    Tween::PunchScale(&ActPointTxt->object(), {0.4f, 0.4f, 0}, 0.4f, 4);
}

void DailyQuestChestController::Update(float dt) {
    if (OnActionPointMovingEffect) ActionPointMovingEffect(dt);
}

// It never counts back, not even when a second claim has set its clock back.
void DailyQuestChestController::ActionPointMovingEffect(float dt) {
    // Tested before the clock moves on, so the frame that passes the end still shows the full
    // offset, and the frame after it switches to the profile's total.
    OnActionPointMovingEffect = ActionPointMovingCurrentDuration <= ActionPointMovingDuration;
    ActionPointMovingCurrentDuration += dt;
    const float part = Clamp01(ActionPointMovingCurrentDuration / ActionPointMovingDuration);
    counted_ = std::max(counted_, int(ActionPointMovingOffset * ApplyEase(Ease::InOutQuart, part)));
    RefreshItems();
}

// One place in the row of chests: the chest flies in, counts down and is opened. Template "ChestSlot".
#pragma once

#include <functional>
#include <optional>

#include "engine/core/Routine.h"
#include "foundation/VellGameObject.h"
#include "menu/rules/WinningChest.h"

class Image;
class Label;
class PriceButton;
class WinningChestController;

class WinningChestSlotController : public VellGameObject {
public:
    using Answer = std::function<void(bool isDone)>;  // not called while the menu's touches are locked

    int SlotIndex = 0;

    void Describe(Fields& f) override;
    void Update(float dt) override;

    void SetSlotData(WinningChestController& parent, bool isRuntime);  // from the profile; at run time it flies in
    void SetEmptySlot();
    WinningChestSlotState State() const { return CurrentState_; }
    const ::WinningChest& Chest() const { return chest_.value(); }
    int GetChestTypeId() const { return chest_ ? chest_->Design()._chest_type_id : -1; }

    void OnButtonBeginOpen(const Answer& callback = {});
    void OnButtonFastOpen(const Answer& callback, bool useCurrentTime, int shownPrice);
    void OnButtonOpen();
    void OnButtonConfirm();

    void SetFlagNew(bool isShaking);

private:
    void SetState(WinningChestSlotState newState);
    void ShowLook();
    void ShowTime();
    void FlyIn();
    void Reveal();
    void OnTouch();
    void StopEffectShaking();
    Routine Shake();

    Ref<Image> BackgroundImg, ChestIconImg;
    Ref<Object> emptyLook_, waitingLook_, TimeWaitingPanel, readyLook_;
    Ref<Label> TimeTxt, TimeWaitting;
    Ref<PriceButton> FastBuyButton;
    Ref<Effect> landing_;
    Ref<WinningChestController> Parent_;
    std::optional<::WinningChest> chest_;
    WinningChestSlotState CurrentState_{};
    float CurrentTimeCountForUpdate_ = 0;
    RoutineHandle EffectShakeCoroutin;
};

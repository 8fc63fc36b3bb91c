// Opens a chest before the player, a reward for each tap. It only reveals: all of it was granted before.
#pragma once

#include "dialogs/DialogContents.h"
#include "engine/ui/Pointer.h"

class Label;
class RewardInfoPanel;
class RewardItemController;
class SkeletonRenderer;
struct TrackEntry;

enum class ClaimRewardDialogState {
    IDLE,
    START,
    PRE_OPEN_CHEST,
    FIRST_OPEN_CHEST,
    CLAIM_REWARD,
    OPEN_WAIT,
    OPEN_AGAIN,
    EFFECT_DONE,
    EFFECT_DONE_PLAY,
    DONE
};

class ClaimRewardDialogController : public DialogOf<OpenedChest>, public PointerHandler {
public:
    void Describe(Fields& f) override;
    void Created() override;
    void Update(float dt) override;

    void Assign(const OpenedChest& chest) override;
    void PrepareShowDialog() override;
    void HideDialog(const Callback& callback, bool isAnim) override;
    bool HasToldAll() const override { return !IsActive || Current_state_ >= ClaimRewardDialogState::EFFECT_DONE_PLAY; }
    bool IsReadyToSkip() const override { return false; }

    bool Handles(PointerKind kind) const override { return kind == PointerKind::Down; }
    void OnPointer(PointerEvent&) override { OnBtnOpenClick(); }
    ClaimRewardDialogState State() const { return Current_state_; }

private:
    void OnBtnOpenClick();
    void SetState(ClaimRewardDialogState state);
    void DropChest();
    void OpenFirst();
    void OpenAgain();
    void BeginCounting();
    void UpdateStateClaimReward(float dt);
    void LayOutRewards();
    void TakeNextReward();
    void LetRewardFly();
    void ShelveReward();
    int GetRemainItemCount() const;
    void AnimationState_OnEvent(const TrackEntry& entry, std::string_view event);

    Ref<SkeletonRenderer> chest_;
    Ref<Object> RewardItemPnl, RewardedPnl, RewardedPnl2, RewardedTitleTxt, TapToOpenTxt, closeHint_;
    Ref<Object> ChestEffect, rewardLight_, counter_;
    Ref<Label> ItemCountTxt;
    Ref<Effect> ChestOpenEffect;
    Ref<RewardInfoPanel> info_;

    ClaimRewardDialogState Current_state_ = ClaimRewardDialogState::IDLE;
    std::vector<Ref<RewardItemController>> Reward_item_list_;
    Ref<RewardItemController> Current_claim_reward_item_;
    int Current_Add_Value_ = 0, Current_Add_Value_Offset_ = 0;  // still to count, and by how much a step
    float current_claim_reward_delay_time_ = 0;
};

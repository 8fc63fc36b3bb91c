// One reward on its way out of a chest: it flies, turns, and then waits in a row. Template "ChestReward".
#pragma once

#include "engine/core/Tween.h"
#include "foundation/VellGameObject.h"
#include "menu/rules/ChestOpening.h"

class Group;
class RewardView;

enum class RewardItemState { IDLE, BEGIN_EFFECT, EFFECT, EFFECT_DONE, END_EFFECT };

class RewardItemController : public VellGameObject {
public:
    void Describe(Fields& f) override;

    void Initialized(const ChestOpening::Reward& reward);
    void PlayAppearEffect(Vec2 target, float seconds);
    void FinishEffect() { flight_.Complete(); }

    RewardItemState GetState() const { return Current_state_; }
    bool IsOpenning() const { return Current_state_ != RewardItemState::IDLE; }
    const ChestOpening::Reward& GetRewardItem() const { return ItemData_; }
    bool IsNewCard() const { return ItemData_.before < 0; }

private:
    Ref<RewardView> view_;
    Ref<Group> group_;
    Ref<Object> newMark_;
    ChestOpening::Reward ItemData_;
    RewardItemState Current_state_ = RewardItemState::IDLE;
    Tween flight_;
};

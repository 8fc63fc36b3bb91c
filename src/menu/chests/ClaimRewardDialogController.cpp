#include "menu/chests/ClaimRewardDialogController.h"

#include "app/audio/AudioController.h"
#include "design/ResourceManager.h"
#include "dialogs/DialogController.h"
#include "engine/core/Random.h"
#include "engine/draw/SkeletonRenderer.h"
#include "engine/scene/Template.h"
#include "engine/ui/Label.h"
#include "foundation/VellUtil.h"
#include "menu/MenuGUIController.h"
#include "menu/MenuLesson.h"
#include "menu/chests/RewardInfoPanel.h"
#include "menu/chests/RewardItemController.h"
#include "menu/rules/MenuEntry.h"

REGISTER_COMPONENT(ClaimRewardDialogController);

using enum ClaimRewardDialogState;

constexpr float COUNT_STEP_SECONDS = 0.05f, COUNT_SECONDS = 0.3f, FLIGHT_SECONDS = 0.7f;
constexpr float CHEST_SCALE = 2.4f, FADE_SECONDS = 0.2f;
constexpr size_t REWARDS_IN_A_ROW = 5;
constexpr float UPPER_ROW_Y = -46, LONE_ROW_Y = -170, LONE_ROW_SCALE = 1.36f;
constexpr Vec2 COUNTER_PLACE{230, 150};

static const AudioClipDefines& Clips() {
    return *AudioClipDefines::Instance;
}

void ClaimRewardDialogController::Describe(Fields& f) {
    IDialogGUIPanel::Describe(f);
    f("chest", chest_, Needed);
    f("RewardItemPnl", RewardItemPnl, Needed);
    f("RewardedPnl", RewardedPnl, Needed);
    f("RewardedPnl2", RewardedPnl2, Needed);
    f("RewardedTitleTxt", RewardedTitleTxt, Needed);
    f("TapToOpenTxt", TapToOpenTxt, Needed);
    f("closeHint", closeHint_, Needed);
    f("ChestEffect", ChestEffect, Needed);
    f("ChestOpenEffect", ChestOpenEffect, Needed);
    f("rewardLight", rewardLight_, Needed);
    f("counter", counter_, Needed);
    f("ItemCountTxt", ItemCountTxt, Needed);
    f("info", info_, Needed);
}

void ClaimRewardDialogController::Created() {
    IDialogGUIPanel::Created();
    chest_->skeleton.keyed.Add(this, &ClaimRewardDialogController::AnimationState_OnEvent);
}

void ClaimRewardDialogController::Assign(const OpenedChest& chest) {
    for (const Ref<RewardItemController>& view : std::exchange(Reward_item_list_, {})) view->object().Destroy();
    if (chest.type == ClaimRewardDialogType::REWARD_LEVEL_UP) return;
    for (const ChestOpening::Reward& reward : chest.rewards) {
        Reward_item_list_.push_back(
            Instantiate(Template::Find("ChestReward"), RewardItemPnl)->Get<RewardItemController>());
        Reward_item_list_.back()->Initialized(reward);
    }
    const bool hasTwoRows = chest.rewards.size() > REWARDS_IN_A_ROW;
    RewardedPnl2->SetActive(hasTwoRows);
    const float zoom = hasTwoRows ? 1 : LONE_ROW_SCALE;
    RewardedPnl->transform.SetLocalScale({zoom, zoom, 1});
    RewardedPnl->Get<UiRect>()->SetAnchoredY(hasTwoRows ? UPPER_ROW_Y : LONE_ROW_Y);
    chest_->Show(ResourceManager::ChestName(chest.chestType), "blue");
}

void ClaimRewardDialogController::PrepareShowDialog() {
    for (const Ref<Object>& part : {RewardedTitleTxt, TapToOpenTxt, closeHint_, counter_, ChestEffect, rewardLight_})
        part->SetActive(false);
    info_->Hide();
    chest_->SetAnimation("01_idle", true);
    CanvasGroupComponent->FadeTo(1, FADE_SECONDS).From(0);
    SetState(START);
}

void ClaimRewardDialogController::HideDialog(const Callback& callback, bool isAnim) {
    IDialogGUIPanel::HideDialog(callback, isAnim);
    Current_state_ = IDLE;
    Tween::DropAll(chest_->transform());
    for (const Ref<RewardItemController>& view : std::exchange(Reward_item_list_, {})) view->object().Destroy(0.2f);
    MenuGUI().lockedTouch = false;
    MenuGUI().RefreshTopGUI();
}

void ClaimRewardDialogController::Update(float dt) {
    const Ref<RewardItemController>& current = Current_claim_reward_item_;
    if (Current_state_ == CLAIM_REWARD)
        UpdateStateClaimReward(dt);
    else if (Current_state_ == OPEN_AGAIN ||
             (Current_state_ == FIRST_OPEN_CHEST && current->GetState() == RewardItemState::EFFECT_DONE))
        SetState(CLAIM_REWARD);
}

void ClaimRewardDialogController::OnBtnOpenClick() {
    if (!VellUtil::CheckInternetConnection() && !MenuEntry::IsMenuLesson()) return;
    switch (Current_state_) {
        case PRE_OPEN_CHEST: return SetState(Reward_item_list_.empty() ? DONE : FIRST_OPEN_CHEST);
        case CLAIM_REWARD:
            Current_claim_reward_item_->FinishEffect();
            Current_Add_Value_Offset_ = Current_Add_Value_;
            return;
        case OPEN_WAIT: return SetState(OPEN_AGAIN);
        case EFFECT_DONE: return SetState(EFFECT_DONE_PLAY);
        case DONE:
            MenuGUI().HideDialog(!MenuEntry::IsMenuLesson());  // a lesson dims the menu at once
            return MenuLesson::Instance->ChestClosed();
        case IDLE:
        case START:
        case FIRST_OPEN_CHEST:
        case OPEN_AGAIN:
        case EFFECT_DONE_PLAY: return;
    }
}

void ClaimRewardDialogController::SetState(ClaimRewardDialogState state) {
    Current_state_ = state;
    TapToOpenTxt->SetActive(state == PRE_OPEN_CHEST);
    closeHint_->SetActive(state == OPEN_WAIT || state == EFFECT_DONE || state == DONE);
    switch (state) {
        case START: return DropChest();
        case PRE_OPEN_CHEST:
            counter_->SetActive(true);
            counter_->transform.SetLocalPosition(COUNTER_PLACE);
            return ItemCountTxt->SetText(std::to_string(GetRemainItemCount()));
        case FIRST_OPEN_CHEST: return OpenFirst();
        case CLAIM_REWARD: return BeginCounting();
        case OPEN_AGAIN: return OpenAgain();
        case EFFECT_DONE: MenuGUI().RefreshCardTabNotify(); return counter_->SetActive(false);
        case EFFECT_DONE_PLAY: return LayOutRewards();
        case IDLE:
        case OPEN_WAIT:
        case DONE: return;
    }
}

void ClaimRewardDialogController::DropChest() {
    const Ref<Object> chest = &chest_->object();
    Tween::DropAll(chest->transform);
    chest->transform.SetLocalPosition({});
    chest->transform.SetLocalScale({0, 0, 1});
    Tween::Scale(chest, CHEST_SCALE, 0.2f).Delay(0.3f);
    Tween::LocalMoveY(chest, -200, 0.3f).Ease(Ease::InOutBack).Delay(0.5f).Then([this] { SetState(PRE_OPEN_CHEST); });
}

void ClaimRewardDialogController::OpenFirst() {
    AudioController::Instance->PlaySound(Clips().EFFECT_OPEN_CHEST, 1);
    chest_->SetAnimation("02_jump", false);
    chest_->skeleton.QueueAnimation("03_open_idle", true);
    Tween::LocalMove(counter_, COUNTER_PLACE + Vec2{70, 80}, 0.2f).Ease(Ease::OutQuart);
    TakeNextReward();
}

void ClaimRewardDialogController::AnimationState_OnEvent(const TrackEntry&, std::string_view event) {
    if (event != "open_treasure" || Current_state_ != FIRST_OPEN_CHEST) return;
    ChestEffect->SetActive(true);
    LetRewardFly();
}

void ClaimRewardDialogController::OpenAgain() {
    ShelveReward();
    chest_->SetAnimation("04_zoom", false);
    chest_->skeleton.QueueAnimation("03_open_idle", true);
    TakeNextReward();
    LetRewardFly();
}

void ClaimRewardDialogController::TakeNextReward() {
    Current_claim_reward_item_ =
        *std::ranges::find_if(Reward_item_list_, [](const auto& view) { return !view->IsOpenning(); });
    Current_claim_reward_item_->transform().SetPosition(chest_->transform().Position());
}

void ClaimRewardDialogController::LetRewardFly() {
    Current_claim_reward_item_->PlayAppearEffect({}, FLIGHT_SECONDS);
    if (Current_claim_reward_item_->IsNewCard()) AudioController::Instance->PlayUnlockSound();
    ItemCountTxt->SetText(std::to_string(GetRemainItemCount()));
    Tween::PunchScale(counter_, {0.3f, 0.3f}, 0.2f, 1);
    ChestOpenEffect->Play();
    rewardLight_->SetActive(true);
    Tween::Scale(rewardLight_, 1, FLIGHT_SECONDS).From(0).Ease(Ease::OutQuint);
}

void ClaimRewardDialogController::BeginCounting() {
    const ChestOpening::Reward& reward = Current_claim_reward_item_->GetRewardItem();
    Current_Add_Value_ = reward.item.value();
    Current_Add_Value_Offset_ = std::max(1, int(float(Current_Add_Value_) * COUNT_STEP_SECONDS / COUNT_SECONDS));
    current_claim_reward_delay_time_ = 0;
    info_->SetRewardInfo(reward);
}

void ClaimRewardDialogController::UpdateStateClaimReward(float dt) {
    if ((current_claim_reward_delay_time_ += dt) < COUNT_STEP_SECONDS) return;
    current_claim_reward_delay_time_ = 0;
    Current_Add_Value_ -= std::min(Current_Add_Value_Offset_, Current_Add_Value_);
    AudioController::Instance->PlaySound(Clips().EFFECT_NUMBER_INCREASE, 1);
    info_->ShowCounted(Current_claim_reward_item_->GetRewardItem().item.value() - Current_Add_Value_,
                       Current_Add_Value_ > 0);
    if (Current_Add_Value_ == 0) SetState(GetRemainItemCount() > 0 ? OPEN_WAIT : EFFECT_DONE);
}

// It waits unseen in its row until all are shown together.
void ClaimRewardDialogController::ShelveReward() {
    AudioController::Instance->PlaySound(Clips().EFFECT_STAR_REWARD, 0.5f);
    info_->Hide();
    rewardLight_->SetActive(false);
    RewardItemController& view = *Current_claim_reward_item_;
    view.FinishEffect();
    view.object().SetParent(RewardedPnl->ChildCount() < REWARDS_IN_A_ROW ? RewardedPnl : RewardedPnl2);
    view.transform().SetLocalScale({0, 0, 1});
}

void ClaimRewardDialogController::LayOutRewards() {
    ShelveReward();
    ChestEffect->SetActive(false);
    chest_->SetAnimation("05_final", false);
    Tween::LocalMoveY(&chest_->object(), 350, 0.3f);
    Tween::Scale(&chest_->object(), CHEST_SCALE * 0.65f, 0.3f);
    RewardedTitleTxt->SetActive(true);
    Tween last;
    for (size_t i = 0; i < Reward_item_list_.size(); ++i)
        last = Tween::Scale(&Reward_item_list_[i]->object(), 0.78f, 0.15f).Ease(Ease::InOutQuad).Delay(0.2f * float(i));
    last.Ease(Ease::OutQuad).Then([this] {
        if (Current_state_ == EFFECT_DONE_PLAY) SetState(DONE);
    });
}

int ClaimRewardDialogController::GetRemainItemCount() const {
    return int(std::ranges::count_if(Reward_item_list_, [](const auto& view) { return !view->IsOpenning(); }));
}

/*
 * Runs a dialog in which a typed code unlocks a reward. AssignData fills it in and locks the claim
 * button, and the end of editing checks the code and unlocks the button if it is right. The claim
 * hands the text over once more, and only on success does the reward panel slide in and the
 * fireworks begin. HideDialog stops the effects and the review and empties the field.
 */
#include "shop/offers/UltimateThankYouDialogController.h"

#include "app/audio/AudioController.h"
#include "cards/preview/ClipReviewController.h"
#include "design/DesignTexts.h"
#include "design/ResourceManager.h"
#include "engine/core/Random.h"
#include "engine/scene/Template.h"
#include "engine/ui/Button.h"
#include "engine/ui/InputField.h"
#include "foundation/NativeService.h"
#include "foundation/Panels.h"
#include "menu/rules/ThankYouEvent.h"

REGISTER_COMPONENT(UltimateThankYouDialogController);

using ThankYouEvent::REWARD;

// The size of the pool, and so the most fireworks that can burn at once.
constexpr size_t FIREWORKS = 10;
constexpr float REWARD_PARKED_Y = -1000;
constexpr Color USUAL_CODE{1, 1, 1, 1}, WRONG_CODE{1, 0, 0, 1};

void UltimateThankYouDialogController::Describe(Fields& f) {
    IDialogGUIPanel::Describe(f);
    f("IsNeed", IsNeed);
    f("NameTxt", NameTxt, Needed);
    f("rewardName", rewardName_, Needed);
    f("InputTxt", InputTxt, Needed);
    f("codeLetters", codeLetters_, Needed);
    f("JoinBtn", JoinBtn, Needed);
    f("ClaimBtn", ClaimBtn, Needed);
    f("RewardDialog", RewardDialog, Needed);
    f("RewardSlotImg", RewardSlotImg, Needed);
    f("LightColumnEffect", LightColumnEffect, Needed);
    f("buttonBurst", buttonBurst_, Needed);
    f("firework", firework_, Needed);
    f("FireworkGroup", FireworkGroup, Needed);
    f("ReviewController", ReviewController, Needed);
    // Takes back the red of a wrong code as soon as the text changes.
    f.Operation("OnInputFieldValueChange", [this] { codeLetters_->color = USUAL_CODE; });
    f.Operation("OnInputFieldEndEdit", [this] { OnInputFieldEndEdit(); });
    f.Operation("OnButtonClaimReward", [this] { OnButtonClaimReward(); });
    f.Operation("OnJoinBtnTouch", [] { NativeService::Open(OutsideLink::Fans); });
}

void UltimateThankYouDialogController::Initialize() {
    // Tops the pool up to ten, so a second call adds nothing. With IsNeed false the pool stays
    // empty.
    while (IsNeed && FirewordEffects_.size() < FIREWORKS)
        FirewordEffects_.push_back(Instantiate(firework_, FireworkGroup)->Get<Effect>());
}

void UltimateThankYouDialogController::AssignData(const std::any&) {
    NameTxt->SetText(DesignHelper::GetUnitName(REWARD.SoldierClass));
    rewardName_->SetText(NameTxt->Text());
    RewardSlotImg->SetSprite(
        ResourceManager::GetLargeSlotSprite(REWARD.SoldierClass, REWARD.SoldierSkinType, false, false));
    RewardDialog->SetActive(false);
    ClaimBtn->SetInteractable(false);
    codeLetters_->color = USUAL_CODE;
    ReviewController->DisplayReview(REWARD);
}

void UltimateThankYouDialogController::ShowDialog(const Callback& callback, bool isAnim) {
    IDialogGUIPanel::ShowDialog(callback, isAnim);
    LightColumnEffect->Play();
}

void UltimateThankYouDialogController::HideDialog(const Callback& callback, bool isAnim) {
    IDialogGUIPanel::HideDialog(callback, isAnim);
    LightColumnEffect->Stop();
    StopFireworkEffect();
    ReviewController->StopReview();
    InputTxt->SetText("");
}

void UltimateThankYouDialogController::OnInputFieldEndEdit() {
    // Once the dialog is inactive or the reward is claimed, the end of editing changes neither the
    // buttons nor the colour.
    if (!object().IsActive() || ThankYouEvent::IsClaimed()) return;
    const bool isRight = ThankYouEvent::CheckCode(InputTxt->Text());
    ClaimBtn->SetInteractable(isRight);
    if (isRight) {
        JoinBtn->SetInteractable(false);
        buttonBurst_->Restart();
    } else {
        codeLetters_->color = WRONG_CODE;
    }
}

void UltimateThankYouDialogController::OnButtonClaimReward() {
    // Claim gets the text as it stands now, which may differ from the text checked earlier. If it
    // returns false, the dialog stays as it is.
    if (!ThankYouEvent::Claim(InputTxt->Text())) return;
    AudioController::Instance->PlayRankUpSound();
    RewardDialog->SetActive(true);
    // Parks the panel anew for each claim, since the tween starts from wherever the panel stands.
    SetLocalY(*RewardDialog, REWARD_PARKED_Y);
    Tween::LocalMoveY(RewardDialog, 0, 0.35f).Ease(Ease::OutBack);
    StartFireworkEffect();
}

void UltimateThankYouDialogController::StartFireworkEffect() {
    // Ends the former routine first, so that two loops never draw on the same pool.
    StopFireworkEffect();
    fireworks_ = StartRoutine(*this, UpdateFirework());
}

Routine UltimateThankYouDialogController::UpdateFirework() {
    Random& chance = Random::Shared();
    // Has no end of its own: it runs until StopFireworkEffect stops it through the handle.
    while (true) {
        for (size_t i = 0; i < FirewordEffects_.size(); ++i) {
            Effect& firework = *FirewordEffects_[i];
            // A firework still burning is passed over without a wait. Launches are 0.75 seconds
            // apart, so a pass that launches all ten takes 7.5 seconds.
            if (firework.IsAlive()) continue;
            firework.transform().SetLocalPosition({chance.Real(-500, 500), chance.Real(-300, 300), 0});
            firework.Restart();
            co_await Seconds{0.75f};
        }
        // Needed even after a pass without a launch: with all fireworks burning, or an empty pool,
        // the loop would otherwise spin forever within one frame.
        co_await Seconds{1};
    }
}

// Shows the skin of the thank-you event, and gives it to who types the code.
#pragma once

#include "dialogs/IDialogGUIPanel.h"
#include "engine/core/Routine.h"

class Button;
class ClipReviewController;
class Image;
class InputField;
class Label;

class UltimateThankYouDialogController : public IDialogGUIPanel {
public:
    void Describe(Fields& f) override;

    void Initialize() override;
    void AssignData(const std::any&) override;
    void ShowDialog(const Callback& callback, bool isAnim) override;
    void HideDialog(const Callback& callback, bool isAnim) override;

private:
    void OnInputFieldEndEdit();
    void OnButtonClaimReward();
    void StartFireworkEffect();
    // Also called when no routine has been started, as when the dialog is hidden without a claim.
    void StopFireworkEffect() { fireworks_.Stop(); }
    Routine UpdateFirework();

    // rewardName_ repeats the text of NameTxt on the reward's side. codeLetters_ is held for its
    // colour, while the code itself is read from InputTxt.
    Ref<Label> NameTxt, rewardName_, codeLetters_;
    Ref<InputField> InputTxt;
    Ref<Button> JoinBtn, ClaimBtn;
    Ref<Object> RewardDialog, FireworkGroup;
    Ref<Image> RewardSlotImg;
    Ref<Effect> LightColumnEffect, buttonBurst_;
    Ref<ClipReviewController> ReviewController;
    const Template* firework_ = nullptr;
    // Copies of firework_, made in Initialize and used again: UpdateFirework restarts those that
    // have burnt out.
    std::vector<Ref<Effect>> FirewordEffects_;
    RoutineHandle fireworks_;
    // False builds no pool, and a claim then shows its panel without fireworks.
    bool IsNeed = true;
};

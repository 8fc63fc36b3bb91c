// A whole talent tree for talent stones: its button, and the question before it is bought.
#pragma once

#include "dialogs/DialogContents.h"

class Button;
class Image;
class Label;
class TalentDetailGUIController;

enum class TALENT_BRANCH_BUTTON_STATE { NORMAL, SELECTED, LOCKED };

// Initialize has to set the panel before the button can be tapped, as the purchase goes straight
// to it.
class TalentBranchGUIButton : public VellGameObject {
public:
    void Describe(Fields& f) override;
    void Initialize(TalentDetailGUIController& talentGUIController);
    // Stores the number only; the text follows when RefreshButton runs in the LOCKED state.
    void AssignData(int unlockPrice) { Price_ = unlockPrice; }
    TALENT_BRANCH_BUTTON_STATE State() const { return State_; }
    void SetState(TALENT_BRANCH_BUTTON_STATE state);
    void RefreshButton();
    void OnBuyNewTreeTalent();

private:
    std::vector<int> TalentBranches;  // the tree that it buys
    Ref<Button> GUIButton;
    Ref<Image> BgImg;
    Ref<Object> SelectedImg, BuyImg;
    Ref<Label> PriceTxt;
    std::string NormalSprite, SelectedSprite, DisableSprite;
    // Starts as NORMAL, the first value. Set it through SetState, which also redraws.
    TALENT_BRANCH_BUTTON_STATE State_{};
    Ref<TalentDetailGUIController> TalentGUIController_;
    int Price_ = 0;
};

// Each Assign brings a new picture, price and callback, so one dialog can serve many trees.
class ConfirmUnlockTalentTreeDialog : public DialogOf<TalentTree> {
public:
    void Describe(Fields& f) override;
    void Assign(const TalentTree& tree) override;
    void HideDialog(const Callback& callback, bool isAnim) override;
    void OnBtnBuyTouch();
    void OnBtnCancelTouch();

private:
    Ref<Image> TalentTreeIconImg;
    Ref<Label> BtnPriceTxt;
    // Empty after a purchase or a hide; the buy button then merely closes the dialog.
    Callback BoughtCallback_;
};

// A card's talent tree beside the detail dialog: two levels with a left and a right option each.
#pragma once

#include "cards/rules/TalentChoice.h"
#include "design/Talents.h"
#include "foundation/VellGameObject.h"

class Button;
class CharacterDetailDialogController;
class Image;
class InfoSpellDetail;
class PriceButton;

// The icon of one option.
class IconTalentDetailGUIController : public Component {
public:
    void Describe(Fields& f) override;
    void ShowIconDisable(SIMPLE_TALENT_ID kind) { ShowIcon(kind, true, false); }
    void ShowIconReadyForChoose(SIMPLE_TALENT_ID kind) { ShowIcon(kind, false, true); }
    void ShowIconAlreadyChoosed(SIMPLE_TALENT_ID kind) { ShowIcon(kind, false, false); }

private:
    // Private, so the three looks above are the only pairs of flags that can be asked for;
    // disabled and ready at once is not among them.
    void ShowIcon(SIMPLE_TALENT_ID kind, bool isDisable, bool isReady);

    Ref<Image> IconSkill, ShadowFillOverIcon, GlowSightIcon;
};

// Call Initialize before anything else, then AssignData for each card. The remaining calls work on
// the card that was assigned last.
class TalentDetailGUIController : public VellGameObject {
public:
    using Callback = std::function<void()>;

    void Describe(Fields& f) override;
    void Initialize(CharacterDetailDialogController& parentDialog);
    void AssignData(const CharacterSoldierKind& kind);
    void RefreshTalentTreeGUI();  // from the profile
    void Show(bool isAnim, Callback callback);
    void Hide(bool isAnim, Callback callback);

    void ShowInfoDetailSpell(TalentOption option);
    void TurnOffInfoDetailSpell();
    // Only Done means that the tree has changed and been drawn again; the caller has to deal with
    // the other answers.
    Payment Choose(TalentOption option, int shownPrice);
    void OnBtnResetAllTalent();
    void OnBtnTalentBranch3Unlock(bool isLeft);
    void OnUnlockNewTalentTree(int price, const TalentBranchIndices& talentTree);
    void OnBackBtnTouch();

private:
    Object& ViewOf(TalentOption option) const;
    SimpleSoldierTalentBranchDesign DesignOf(TalentOption option) const;
    SIMPLE_TALENT_ID KindOf(TalentOption option) const;
    void ShowOption(TalentOption option);
    void UpdateUpgradeSkillTree();
    void ShowChangedTree();

    std::vector<Ref<Object>> options_;  // level 2 left and right, then level 3
    Ref<Button> ResetTalentButton;
    Ref<PriceButton> PriceResetButton;
    Ref<Object> DeativePanel;
    Ref<InfoSpellDetail> InfoDetailSpellPanel;
    std::string TalentDescriptionBGActiveSprite, TalentDescriptionBGDeActiveSprite;

    // Null until Initialize. The back button and each change of the tree go through it.
    Ref<CharacterDetailDialogController> ParentDialogController_;
    CharacterSoldierKind SoldierKind_;
    std::optional<SimpleSoldierTalentDesign> TalentDesign_;
    // Empty when the card has no talent design or no prices; then no option opens and no reset is
    // offered.
    std::optional<TalentPrices> prices_;
    // A copy of the profile's entries, as fresh as the last RefreshTalentTreeGUI. Index 1 is the
    // choice at level 2, index 2 the one at level 3.
    TalentBranchIndices CurrentTalentTree_{};
};

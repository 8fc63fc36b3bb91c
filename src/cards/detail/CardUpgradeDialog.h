// The moment after an upgrade: the card takes in its pieces, steps aside, and its numbers grow. It only shows what
// the profile already holds.
#pragma once

#include "cards/detail/RevealDialog.h"
#include "cards/rules/CardUpgrade.h"
#include "cards/rules/UpgradeSheet.h"
#include "dialogs/DialogContents.h"

class Animator;
class CardView;
class Effect;
class Label;
class ProgressBar;
class StatTiles;

class CardUpgradeDialog : public DialogOf<UpgradedCard, RevealDialog> {
public:
    CardUpgradeDialog() : DialogOf(4, false) {}

    void ShowWhenClosed(const XpGain& gain) { gain_ = gain; }

    void Describe(Fields& f) override;
    void Assign(const UpgradedCard& news) override;
    void PrepareShowDialog() override;
    void ShowDialog(const Callback& callback, bool isAnim) override;
    void ShowDialogNoneAnim();  // instead of it: all that the reveal leads to, at once
    void HideDialog(const Callback& callback, bool isAnim) override;
    void OnTouchSkip() override;

private:
    Routine RevealCard();
    Tween EnterGroup(int state) override;
    void ShowHeldPieces();
    void UpdateGUIBarPieceCard(float currentPiece, int maxPiece);
    void UpdateGUIInfoValue(float percent);
    void Finish() override;

    Ref<Group> ContentCanvasGroup, AvatarCanvasGroup, AvatarParticalCanvasGroup;
    Ref<CardView> card_;
    Ref<Object> AvatarNameAndBarTransform;
    Ref<Label> AvatarLevelUpgrade;
    Ref<ProgressBar> bar_;
    Ref<StatTiles> stats_;
    Ref<Effect> burst_;
    Ref<Animator> flash_;

    CharacterSoldierKind kind_;
    int spentPieces_ = 0;
    UpgradeSheet sheet_;
    std::optional<XpGain> gain_;
};

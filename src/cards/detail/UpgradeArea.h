// The detail dialog's bar of pieces and its upgrade button, with the price and the experience that it brings.
#pragma once

#include "foundation/CharacterSoldierKind.h"
#include "foundation/VellGameObject.h"

class Button;
class Group;
class Label;
class PriceButton;
class ProgressBar;

class UpgradeArea : public VellGameObject {
public:
    void Describe(Fields& f) override;
    void Show(const CharacterSoldierKind& card);  // nothing, of a card that the player does not own

    Ref<Button> InstantBuyBtn;
    Ref<PriceButton> price;

private:
    Ref<Object> UnlockPnl, IconLockProcessImg, IconUnlockProcessImg, GlowMaterial, notFoundNote_;
    Ref<ProgressBar> bar_;
    Ref<Label> UpgradeBonusXp;
    Ref<Group> UpgradeBonusXpCanvasGroup;
};

/*
 * Shows how far a card is from its next level and whether the upgrade can be bought now.
 * Everything follows from three facts worked out first: the card is owned, it is at the top level,
 * and it has enough pieces. Buying itself is left to whoever listens to the public button.
 */
#include "cards/detail/UpgradeArea.h"

#include "app/widgets/PriceButton.h"
#include "app/widgets/ProgressBar.h"
#include "design/Cards.h"
#include "engine/draw/Group.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "foundation/OutOf.h"
#include "profile/PlayerData.h"

REGISTER_COMPONENT(UpgradeArea);

void UpgradeArea::Describe(Fields& f) {
    f("UnlockPnl", UnlockPnl, Needed);
    f("notFoundNote", notFoundNote_, Needed);
    f("bar", bar_, Needed);
    f("IconLockProcessImg", IconLockProcessImg, Needed);
    f("IconUnlockProcessImg", IconUnlockProcessImg, Needed);
    f("InstantBuyBtn", InstantBuyBtn, Needed);
    f("price", price, Needed);
    f("GlowMaterial", GlowMaterial, Needed);
    f("UpgradeBonusXp", UpgradeBonusXp, Needed);
    f("UpgradeBonusXpCanvasGroup", UpgradeBonusXpCanvasGroup, Needed);
}

void UpgradeArea::Show(const CharacterSoldierKind& card) {
    const DesignSoldierCardUpgradeInfo step = DesignHelper::GetDesignSoldierUpgradeInfo(card);
    const int held = card.CurrentOwnedCardPieces, needed = step._piece_require_next_level;
    const bool isOwned = PlayerData::Instance->IsUnlockCard(card), isAtTop = card.CardUpgradeLevel >= step._max_level;
    const bool isReady = isOwned && !isAtTop && held >= needed;

    UnlockPnl->SetActive(isOwned);
    notFoundNote_->SetActive(!isOwned);
    // No need for pieces means a full bar and avoids dividing by zero. With 5 of 20 the bar stands
    // at 0.25; 30 of 20 is held at 1, while the text still gives both numbers.
    bar_->ShowPart(needed > 0 ? Clamp01(float(held) / float(needed)) : 1,
                   isAtTop ? std::to_string(held) : OutOf(held, needed));
    // At the top level neither icon shows, as there is no step left to wait for.
    IconLockProcessImg->SetActive(!isAtTop && !isReady);
    IconUnlockProcessImg->SetActive(isReady);

    InstantBuyBtn->object().SetActive(!isAtTop);
    // Short of pieces or not owned, the button stays visible with its price but cannot be pressed.
    InstantBuyBtn->SetInteractable(isReady);
    price->ShowCoins(step._unlock_price);
    GlowMaterial->SetActive(isReady);
    UpgradeBonusXpCanvasGroup->alpha = isReady ? 1 : 0;
    UpgradeBonusXp->SetText(isReady ? "+" + std::to_string(step._unlock_bonus_xp) : "");
}

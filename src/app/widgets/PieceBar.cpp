/*
 * Shows a card's level and how far its pieces reach towards the next upgrade. Show works out the
 * share for the bar and passes readiness to SetReady, which runs the arrow's bounce.
 */
#include "app/widgets/PieceBar.h"

#include "app/widgets/ProgressBar.h"
#include "design/Cards.h"
#include "engine/ui/Label.h"
#include "foundation/LocalizeService.h"
#include "foundation/OutOf.h"
#include "foundation/VellUtil.h"

REGISTER_COMPONENT(PieceBar);

void PieceBar::Describe(Fields& f) {
    f("bar", bar_, Needed);
    f("level", level_, Needed);
    f("arrow", arrow_, Needed);
    f("UnlockArrowAnimationSpeed", arrowSpeed_);
}

void PieceBar::Show(const CharacterSoldierKind& card, float seconds) {
    const bool isAtTop = card.CardUpgradeLevel >= DesignHelper::GetDesignSoldierMaxLevelCardUpgrade(card);
    const int needed = DesignHelper::GetDesignSoldierMaxCardPieces(card);
    level_->SetText(std::to_string(card.CardUpgradeLevel));
    SetReady(!isAtTop && card.CurrentOwnedCardPieces >= needed);
    // At the top level the bar stays empty and says MAX, however many pieces are owned.
    if (isAtTop)
        bar_->ShowPart(0, LocalizeService::Instance->GetText("MAX"), seconds);
    else
        bar_->ShowPart(float(card.CurrentOwnedCardPieces) / float(std::max(1, needed)),
                       OutOf(VellUtil::ConvertMoney(card.CurrentOwnedCardPieces, ',', true), std::to_string(needed)),
                       seconds);
}

void PieceBar::SetReady(bool isReady) {
    // Repeated calls with the same state leave a running bounce undisturbed.
    if (isReady == isReady_) return;
    isReady_ = isReady;
    bounce_.Drop();
    // A dropped bounce may leave the arrow in mid-air, so it goes back to its origin first.
    arrow_->transform.SetLocalPosition({});
    arrow_->SetActive(isReady);
    if (!isReady) return;

    constexpr float HEIGHT = 15;
    // At speed 20 the arrow rises in 15 / 60 = 0.25 seconds and falls in 15 / 20 = 0.75.
    bounce_ = Sequence()
                  .Interval(0.2f)
                  .Append(Tween::LocalMoveY(arrow_, HEIGHT, HEIGHT / (arrowSpeed_ * 3)).Ease(Ease::InOutElastic))
                  .Append(Tween::LocalMoveY(arrow_, 0, HEIGHT / arrowSpeed_).Ease(Ease::OutElastic))
                  .Start()
                  .Loops(-1);
}

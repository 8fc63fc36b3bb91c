/*
 * Plays the reveal of an upgraded card: Assign fills the widgets, PrepareShowDialog hides them,
 * and ShowDialog starts the routine RevealCard, which ends by handing over to the groups of stat
 * tiles that EnterGroup brings in. ShowDialogNoneAnim sets the same end state without the routine.
 * The tweens of the entrance are tagged with the dialog, so that HideDialog can complete them
 * together. An experience gain left by ShowWhenClosed is kept until the dialog closes and is then
 * passed to the menu once.
 */
#include "cards/detail/CardUpgradeDialog.h"

#include "app/audio/AudioController.h"
#include "app/widgets/CardView.h"
#include "app/widgets/ProgressBar.h"
#include "cards/detail/StatTiles.h"
#include "cards/rules/CardTexts.h"
#include "design/Cards.h"
#include "dialogs/DialogController.h"
#include "engine/draw/Animator.h"
#include "engine/draw/Effect.h"
#include "engine/draw/Group.h"
#include "engine/ui/Label.h"
#include "foundation/OutOf.h"
#include "menu/MenuGUIController.h"
#include "online/AnalyticGoogleController.h"

REGISTER_COMPONENT(CardUpgradeDialog);

constexpr Vec3 AVATAR_START{0, -55}, AvatarPositionMoveNext{-635, 0};
constexpr float AvatarNameAndBarScaleNext = 0.58f, RAYS_SCALE = 1.5f;
constexpr float QUICK = 0.15f;  // seconds of each step of the card's entrance

void CardUpgradeDialog::Describe(Fields& f) {
    RevealDialog::Describe(f);
    f("ContentCanvasGroup", ContentCanvasGroup, Needed);
    f("AvatarCanvasGroup", AvatarCanvasGroup, Needed);
    f("AvatarParticalCanvasGroup", AvatarParticalCanvasGroup, Needed);
    f("AvatarNameAndBarTransform", AvatarNameAndBarTransform, Needed);
    f("AvatarLevelUpgrade", AvatarLevelUpgrade, Needed);
    f("card", card_, Needed);
    f("bar", bar_, Needed);
    f("stats", stats_, Needed);
    f("burst", burst_, Needed);
    f("flash", flash_, Needed);
}

void CardUpgradeDialog::Assign(const UpgradedCard& news) {
    kind_ = news.card;
    CharacterSoldierKind before = kind_;
    before.CardUpgradeLevel = std::max(0, kind_.CardUpgradeLevel - 1);
    // The card arrives with its new level, so what was spent is looked up one level lower: for a
    // card now at level 5, the pieces that level 4 asks for. The level is held at 0 or above for
    // the lookup.
    spentPieces_ = DesignHelper::GetDesignSoldierMaxCardPieces(before);
    sheet_ = UpgradeSheet::Of(kind_);

    card_->Show(kind_);
    AvatarLevelUpgrade->SetText(CardTexts::Level(kind_));
    UpdateGUIBarPieceCard(float(spentPieces_), spentPieces_);
    stats_->Show(sheet_);
    AnalyticGoogleController::LogEventHeroLevelUp(CardTexts::AnalyticsName(kind_), kind_.CardUpgradeLevel);
}

void CardUpgradeDialog::PrepareShowDialog() {
    RevealDialog::PrepareShowDialog();
    ContentCanvasGroup->alpha = AvatarCanvasGroup->alpha = AvatarParticalCanvasGroup->alpha = 0;
    for (const EnumName& stat : EnumNames<Stat>::All()) {
        const Ref<Group> tile = stats_->Tile(Stat(stat.value));
        tile->alpha = 0;
        // The bonus has an alpha of its own inside the tile. Finish fades it, so it has to be made
        // visible again for the next showing, while the tile around it starts hidden.
        tile->object().Find("Bonus")->Get<Group>()->alpha = 1;
    }
    AvatarCanvasGroup->transform().SetLocalPosition(AVATAR_START);
    AvatarNameAndBarTransform->transform.SetLocalScale({1, 1, 1});
    AvatarParticalCanvasGroup->transform().SetLocalScale({});
    burst_->Clear();
}

void CardUpgradeDialog::ShowDialog(const Callback& callback, bool isAnim) {
    RevealDialog::ShowDialog(callback, isAnim);
    StartRoutine(*this, RevealCard());
    AudioController::Instance->PlaySound(AudioClipDefines::Instance->EFFECT_UPGRADE_CARD_SKILL, 1);
}

void CardUpgradeDialog::ShowDialogNoneAnim() {
    ContentCanvasGroup->alpha = AvatarCanvasGroup->alpha = AvatarParticalCanvasGroup->alpha = 1;
    AvatarCanvasGroup->transform().SetLocalPosition(AvatarPositionMoveNext);
    AvatarNameAndBarTransform->transform.SetLocalScale(Vec3{1, 1, 1} * AvatarNameAndBarScaleNext);
    AvatarParticalCanvasGroup->transform().SetLocalScale(Vec3{1, 1, 1} * RAYS_SCALE);
    ShowHeldPieces();
    UpdateGUIInfoValue(0);
    // Each entrance is built and completed on the spot, which leaves its tiles at full alpha and
    // scale. Finish comes after them, as it does at the end of a reveal.
    for (int state = 1; state <= 4; ++state) EnterGroup(state).Complete();
    Finish();
}

void CardUpgradeDialog::HideDialog(const Callback& callback, bool isAnim) {
    RevealDialog::HideDialog(callback, isAnim);
    // The reveal's tweens jump to their ends before the content is hidden; a fade still running
    // would bring the content back into view.
    Tween::CompleteAll(*this);
    ContentCanvasGroup->alpha = 0;

    // Taking the gain out of the member means that a second call finds nothing and does not count
    // it twice. With 40 points before and a gain of 25, the menu is given 40, 65 and 25.
    const std::optional<XpGain> gain = std::exchange(gain_, std::nullopt);
    if (gain)
        MenuGUI().ProcessGainXP(gain->isLevelUp, gain->levelBefore, gain->xpBefore, gain->xpBefore + gain->amount,
                                gain->amount, true);
    if (DialogController::Instance->IsCharacterDetailInfoActive()) DialogController::Instance->HideDialog({}, true);
    if (gain) MenuGUI().AnimateExpFromCardToPanel(gain->amount);
}

// Each step waits for its tween rather than for a time, so that a tap can cut it short.
Routine CardUpgradeDialog::RevealCard() {
    Tween step;
    // Holds a reference to step, not a copy, so the one condition serves each wait: it looks at
    // whichever tween was assigned last. Assign step before waiting, or the wait ends at once on
    // the tween already finished.
    const auto isStepDone = [&step] { return !step.IsRunning(); };
    const Ref<Object> avatar = &AvatarCanvasGroup->object(), rays = &AvatarParticalCanvasGroup->object();

    ContentCanvasGroup->FadeTo(1, QUICK).Ease(Ease::OutQuart).Of(*this);
    step = AvatarCanvasGroup->FadeTo(1, QUICK).Ease(Ease::OutQuart).Delay(0.25f).Of(*this);
    co_await Until{isStepDone};

    AvatarParticalCanvasGroup->FadeTo(1, QUICK).Ease(Ease::InQuad).Of(*this);
    Tween::Scale(rays, RAYS_SCALE, 0.1f).Ease(Ease::InQuad).Of(*this);
    co_await NextFrame{};
    // Counts the spent pieces down against the old level's need: with 20 of them, the bar goes
    // from 20 of 20 to 0 of 20.
    step =
        Tween::Value(float(spentPieces_), 0, QUICK, [this](float left) { UpdateGUIBarPieceCard(left, spentPieces_); })
            .Ease(Ease::OutQuart)
            .Of(*this);
    co_await Until{isStepDone};

    burst_->Restart();
    flash_->Play("Flash");
    step = Tween::PunchScale(&card_->object(), {0.15f, 0.15f, 0.15f}, QUICK, 1, 0).Ease(Ease::OutCirc).Of(*this);
    co_await NextFrame{};
    // From here the bar shows the pieces still held, measured against the need of the new level.
    ShowHeldPieces();
    co_await Until{isStepDone};

    Tween::LocalMove(avatar, AvatarPositionMoveNext, 1).Ease(Ease::OutCirc).Delay(0.5f).Of(*this);
    step =
        Tween::Scale(AvatarNameAndBarTransform, AvatarNameAndBarScaleNext, 1).Ease(Ease::OutCirc).Delay(0.5f).Of(*this);
    co_await Until{isStepDone};

    // The value runs downwards: 1 is the state before the numbers grow and 0 the final one. This
    // is not waited for; the 0.75 seconds of delay let the first tiles come in before their
    // numbers move.
    Tween::Value(1, 0, 0.2f, [this](float left) { UpdateGUIInfoValue(left); })
        .Ease(Ease::OutQuart)
        .Delay(0.75f)
        .Of(*this);
    ShowPartlyInfoGroup(1);
}

Tween CardUpgradeDialog::EnterGroup(int state) {
    using enum Stat;
    // Row 0 belongs to state 1, so state must lie between 1 and 4. State 2, for instance, brings
    // in range, attack speed and Rangback.
    static const std::vector<Stat> GROUPS[] = {{HitPoints, SingleDamage, AreaDamage, BuildingDamage, InstantKill},
                                               {Range, AtkSpeed, Rangback},
                                               {DeployTime, Count},
                                               {MoveSpeed, SummonNumber, Target}};
    Sequence entrance;
    for (const Stat stat : GROUPS[state - 1]) {
        const Ref<Group> tile = stats_->Tile(stat);
        // Both tweens of each tile are inserted at time 0, so the whole group comes in together,
        // however many tiles it has.
        entrance.Insert(0, tile->FadeTo(1, animationSpeed).Ease(Ease::OutQuart));
        entrance.Insert(0, Tween::Scale(&tile->object(), 1, animationSpeed).From(0.8f).Ease(Ease::OutBack));
    }
    return entrance.Start();
}

void CardUpgradeDialog::OnTouchSkip() {
    // While currentState is 0 the tap goes to the running tweens and not to the base class, which
    // takes over once the groups of tiles have their turn.
    if (currentState == 0) return Tween::CompleteGroup("");
    RevealDialog::OnTouchSkip();
}

void CardUpgradeDialog::ShowHeldPieces() {
    UpdateGUIBarPieceCard(float(kind_.CurrentOwnedCardPieces), DesignHelper::GetDesignSoldierMaxCardPieces(kind_));
}

void CardUpgradeDialog::UpdateGUIBarPieceCard(float currentPiece, int maxPiece) {
    // The text is rounded but the bar is not: 2.6 of 10 reads as 3 with the bar at 0.26. More
    // pieces than needed, such as 14 of 10, keep their number in the text while the bar stops at
    // full.
    const int64_t held = std::lround(currentPiece);
    if (maxPiece <= 0) return bar_->ShowPart(1, std::to_string(held));  // the highest level
    bar_->ShowPart(Clamp01(currentPiece / float(maxPiece)), OutOf(held, maxPiece));
}

void CardUpgradeDialog::Finish() {
    RevealDialog::Finish();
    for (const EnumName& stat : EnumNames<Stat>::All()) FadeBonus(stats_->Tile(Stat(stat.value))->object());
}

void CardUpgradeDialog::UpdateGUIInfoValue(float percent) {
    // The last step, at 0, is silent, and so is ShowDialogNoneAnim, which passes 0 directly.
    if (percent > 0) AudioController::Instance->PlaySound(AudioClipDefines::Instance->EFFECT_NUMBER_INCREASE, 1);
    sheet_.UpdateGUIInfoValue(percent);
    stats_->Show(sheet_);
}

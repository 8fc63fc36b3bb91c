/*
 * Shows one card of the deck or the collection and plays its movements. The slot itself stays
 * where the layout put it; only TransformContent is moved, scaled, turned and faded, and at rest
 * it has position zero, scale one and no tilt. move_, scale_, fade_ and cardRot each hold one
 * running animation, and whoever starts another drops the old one first. While the content is in
 * flight, chosen or carried, SetHeight lifts it above the page, and ComeToRest undoes everything
 * at once. The badges follow marks in the profile, and stopping a badge removes its mark as well.
 */
#include "cards/collection/EquippmentSlotGUI.h"

#include "app/audio/AudioController.h"
#include "app/widgets/CardView.h"
#include "app/widgets/PieceBar.h"
#include "cards/rules/Decks.h"
#include "design/Cards.h"
#include "dialogs/DialogController.h"
#include "engine/core/Random.h"
#include "engine/draw/Group.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "foundation/TutorialSteps.h"
#include "menu/MenuGUIController.h"
#include "profile/PlayerData.h"

REGISTER_COMPONENT(EquippmentSlotGUI);

constexpr float PRESSED_SCALE = 0.96f, CHOSEN_SCALE = 1.16f, CARRIED_SCALE = 1.1f, OVER_TARGET_SCALE = 0.74f;
constexpr float SWING_SECONDS = 0.077f, SWING_DEGREES = 1;

void EquippmentSlotGUI::Describe(Fields& f) {
    f("IsOnScrollView", IsOnScrollView);
    f("TransformContent", TransformContent, Needed);
    f("CanvasGroupSlot", CanvasGroupSlot, Needed);
    f("view", view_, Needed);
    f("pieces", pieces_, Needed);
    f("ChosenImg", ChosenImg, Needed);
    f("shadow", shadow_, Needed);
    f("sparkles", sparkles_, Needed);
    f("NewCardNotify", NewCardNotify, Needed);
    f("UpgradeAvailableNotify", UpgradeAvailableNotify, Needed);
    f("TutorialHighlight", TutorialHighlight);
    f("punchScale", punchScale);
    f("punchDuration", punchDuration);
    f("elascity", elascity);
    f("vibration", vibration);
    f("delayInterval", delayInterval);
    f.Operation("OnBtnInfoPressed", [this] { OnBtnInfoPressed(); });
}

void EquippmentSlotGUI::Created() {
    VellGameObject::Created();
    // The highlight is not among the needed fields and may be missing, and PlayerData may not
    // exist yet. Once the main tutorial is completed, the highlight is destroyed, not just hidden.
    if (TutorialHighlight && PlayerData::Instance &&
        PlayerData::Instance->PlayerDataFile->currenttutorialstep() >= TUTORIAL_MAIN_STEP::COMPLETED)
        TutorialHighlight->object().Destroy();
}

void EquippmentSlotGUI::AssignData(const CharacterSoldierKind& card) {
    // Badges belong to the card, not to the view, so a view that is given another card loses them.
    // Only the objects are hidden here: the marks in the profile stay, unlike in
    // StopNewCardEffect. The comparison has to come before card_ is overwritten.
    if (!card.IsSameCard(card_)) {
        NewCardNotify->SetActive(false);
        UpgradeAvailableNotify->SetActive(false);
    }
    card_ = card;
    TransformContent->SetActive(!IsEmpty(card));
    // An empty slot hides its content but does not clear view_, which still holds the card shown
    // before.
    if (IsEmpty(card)) return;
    view_->Show(card);
    // The same card may come back after an upgrade with too few pieces for the next one. The badge
    // is only taken away here; showing it is left to ShowNewUpgradableCardEffect.
    if (!IsReadyForUpgrade()) UpgradeAvailableNotify->SetActive(false);
}

void EquippmentSlotGUI::ChangeSkin(SOLDIER_SKIN_TYPE skinType) {
    card_.SoldierSkinType = skinType;
    // Compares card_ with itself, so a change of skin keeps the badges.
    AssignData(card_);
}

int EquippmentSlotGUI::CostNumber() const {
    return view_->Cost();
}

int EquippmentSlotGUI::Rarity() const {
    return DesignHelper::GetDesignSoldierRarityType(card_.SoldierRace, card_.SoldierClass);
}

bool EquippmentSlotGUI::IsReadyForUpgrade() const {
    return pieces_->IsReady();
}

void EquippmentSlotGUI::OnBtnInfoPressed() {
    AudioController::Instance->PlayButtonSound();
    MenuGUI().DialogPnl->Show(CardDetails{card_});
    // Having looked at the details counts as having seen the news, so both marks go.
    StopNewCardEffect();
    StopNewUpgradableCardEffect();
}

void EquippmentSlotGUI::SetUseCardHighLight(bool isHighLight) {
    isChosen_ = isHighLight;
    if (isHighLight) StopNewCardEffect();
    // A card that is away keeps its present height. If it is flying, the end of MoveContent reads
    // isChosen_ and sets the right one.
    if (!IsAway()) SetHeight(isHighLight ? Height::Chosen : Height::Flat);
    ScaleContent(isHighLight ? CHOSEN_SCALE : 1, 0.16f, isHighLight ? Ease::OutBack : Ease::OutQuad);
}

void EquippmentSlotGUI::HighLight(bool isHighLight, bool isAnim) {
    // A fade still running would otherwise overwrite the alpha set below.
    Tween::DropAll(*ChosenImg);
    if (isAnim)
        ChosenImg->FadeTo(isHighLight ? 1 : 0, EquipAnimTime * 0.5f).Ease(Ease::OutExpo);
    else
        ChosenImg->SetAlpha(isHighLight ? 1 : 0);
}

void EquippmentSlotGUI::MakeCardTouchDownEffect() {
    ScaleContent(PRESSED_SCALE, 0.2f, Ease::OutQuint);
}

void EquippmentSlotGUI::Raise(float height) {
    // Remembered for two readers: MakeCardNormal, which lowers only a raised card, and the end of
    // the movement, which keeps the card above the page.
    isRaised_ = true;
    MoveContent({0, height}, 0.25f, Ease::OutQuint);
}

void EquippmentSlotGUI::MakeCardNormal(bool isAnim) {
    // A chosen card goes back to 1.16, not to 1, after a press.
    ScaleContent(isChosen_ ? CHOSEN_SCALE : 1, 0.1f, Ease::OutQuad);
    // Only a raised card is moved. A release during a flight therefore does not cut that flight
    // short.
    if (std::exchange(isRaised_, false)) MoveContent({}, 0.25f, Ease::OutQuint);
    if (isAnim) return;
    // Without animation both movements jump to their ends, including one that was already under
    // way.
    scale_.Complete();
    move_.Complete();
}

void EquippmentSlotGUI::ShowShakeCardEffect() {
    // Repeated calls leave a running swing alone instead of starting it over.
    if (cardRot.IsRunning()) return;
    const float first = Random::Shared().Int(0, 10) > 0 ? -SWING_DEGREES : SWING_DEGREES;
    // With first at -1 the card starts at +1 degree, reaches -1 after 0.077 seconds and is back
    // after 0.154. The random sign lets cards that start together swing in opposite directions.
    cardRot = Tween::Rotate(TransformContent, first, SWING_SECONDS)
                  .From(-first)
                  .Ease(Ease::Linear)
                  .Loops(-1, Loop::BackAndForth);
}

void EquippmentSlotGUI::StopShakeCardEffect() {
    cardRot.Drop();
    // Dropping the swing leaves the card at whatever angle it had, so it is set upright here.
    TransformContent->transform.SetLocalAngle(0);
}

// The card already belongs to this slot; its content is put back where it came from and flies
// home. ComeToRest must run before PlaceContent, since it sets the position to zero.
void EquippmentSlotGUI::PlayEquipFromScrollViewAnim(Vec2 from) {
    ComeToRest();
    PlaceContent(from);
    MoveContent({}, FLIGHT_SECONDS, Ease::InOutCubic);
    if (IsOnScrollView) return;
    // Growing and shrinking take 60 and 40 percent of FLIGHT_SECONDS, so together they last as
    // long as the flight. The sparkles and the small bounce thus fall on the landing. Cards of the
    // collection only fly.
    scale_ = Sequence()
                 .Append(Tween::Scale(TransformContent, 1.2f, FLIGHT_SECONDS * 0.6f))
                 .Append(Tween::Scale(TransformContent, 0.94f, FLIGHT_SECONDS * 0.4f).Ease(Ease::InQuad))
                 .Call([this] { sparkles_->Restart(Below::Included); })
                 .Append(Tween::Scale(TransformContent, 1, 0.18f).Ease(Ease::OutBack))
                 .Start();
}

void EquippmentSlotGUI::PlaySwapAnimation(Vec2 from) {
    // Changes the position alone, without ComeToRest, so the card keeps its scale and its swing.
    PlaceContent(from);
    MoveContent({}, EquipAnimTime * 0.5f, Ease::OutQuint);
}

void EquippmentSlotGUI::Carry(Vec2 to, float tilt) {
    // Called on each frame of a drag; the hidden shadow marks the first call. FlyHome and
    // ComeToRest hide it again, which readies the card for the next drag. The old movement is
    // dropped here because it would pull against PlaceContent.
    if (!shadow_->IsActiveSelf()) {
        shadow_->SetActive(true);
        isRaised_ = false;
        move_.Drop();
        cardRot.Drop();
        SetHeight(Height::Carried);
        ScaleContent(CARRIED_SCALE, 0.12f, Ease::OutQuad);
    }
    PlaceContent(to);
    TransformContent->transform.SetLocalAngle(tilt);
}

void EquippmentSlotGUI::SetOverTarget(bool isOver) {
    ScaleContent(isOver ? OVER_TARGET_SCALE : CARRIED_SCALE, 0.12f, Ease::OutQuad);
}

void EquippmentSlotGUI::FlyHome() {
    // The swing is stopped along with the shadow because that also takes away the tilt left by
    // Carry.
    shadow_->SetActive(false);
    StopShakeCardEffect();
    MoveContent({}, FLIGHT_SECONDS, Ease::OutQuad);
    ScaleContent(1, FLIGHT_SECONDS, Ease::OutQuad);
}

void EquippmentSlotGUI::FadeOutSlot(float seconds) {
    fade_.Drop();
    // The card stays invisible afterwards until ComeToRest or DealIn brings its alpha back.
    fade_ = CanvasGroupSlot->FadeTo(0, seconds).Ease(Ease::Linear);
}

void EquippmentSlotGUI::DealIn(float delay, float seconds) {
    // Drops earlier animations and resets the content, so the starting pose has to be set after
    // it. That pose takes effect at once, with alpha 0, so the card is not seen while it waits out
    // its delay.
    ComeToRest();
    TransformContent->transform.SetLocalPosition({-450, 50, 0});
    TransformContent->transform.SetLocalScale({1.35f, 1.35f, 1});
    CanvasGroupSlot->alpha = 0;
    MoveContent({}, seconds, Ease::OutBack).Delay(delay);
    ScaleContent(1, seconds, Ease::Linear).Delay(delay);
    fade_ = CanvasGroupSlot->FadeTo(1, seconds).Ease(Ease::Linear).Delay(delay);
}

void EquippmentSlotGUI::MoveIn() {
    constexpr float PAGE_SLIDES = 0.35f;
    // The card grows from nothing once the page has slid in; the sparkles hang on the start of the
    // growth, not on this call.
    ScaleContent(1, 0.4f, Ease::OutBack).From(0).Delay(PAGE_SLIDES).OnStart([this] {
        sparkles_->Restart(Below::Included);
    });
}

void EquippmentSlotGUI::ComeToRest() {
    for (const Tween& tween : {move_, scale_, fade_}) tween.Drop();
    // Lowered together, so that a movement started later ends flat instead of above the page.
    isChosen_ = isRaised_ = false;
    if (!TransformContent) return;  // the scene ends
    StopShakeCardEffect();
    HighLight(false, false);
    shadow_->SetActive(false);
    sparkles_->Clear(Below::Included);
    CanvasGroupSlot->alpha = 1;
    TransformContent->transform.SetLocalPosition({});
    TransformContent->transform.SetLocalScale({1, 1, 1});
    SetHeight(Height::Flat);
}

bool EquippmentSlotGUI::IsAway() const {
    // A carried card has no running movement but stands off its place, hence the second test.
    return move_.IsRunning() || TransformContent->transform.LocalPosition().xy() != Vec2{};
}

// Above the page no mask cuts it, and it passes in front of all other cards.
void EquippmentSlotGUI::SetHeight(Height height) {
    // A card that has not left the page yet needs no canvas. Once made, the canvas is kept and
    // only switched off when the card lies flat.
    if (!layer_ && height == Height::Flat) return;
    if (!layer_) layer_ = TransformContent->GetOrAdd<Canvas>();
    layer_->SetOrder(int(height));
    layer_->SetEnabled(height != Height::Flat);
}

Tween EquippmentSlotGUI::MoveContent(Vec2 to, float seconds, Ease ease) {
    move_.Drop();
    SetHeight(Height::Flying);
    // The height is chosen on arrival, not at the start, so a card that is chosen or let go during
    // the flight lands at the right one. The tween is returned so that a caller can add a delay.
    return move_ = Tween::LocalMove(TransformContent, {to.x, to.y, 0}, seconds).Ease(ease).Then([this] {
        SetHeight(isChosen_ || isRaised_ ? Height::Chosen : Height::Flat);
    });
}

Tween EquippmentSlotGUI::ScaleContent(float to, float seconds, Ease ease) {
    scale_.Drop();
    return scale_ = Tween::Scale(TransformContent, to, seconds).Ease(ease);
}

void EquippmentSlotGUI::PlaceContent(Vec2 position) {
    // The position comes in the page's terms and is converted through the slot, whose own place is
    // the zero of TransformContent.
    const Vec2 local = transform().ToLocal(position);
    TransformContent->transform.SetLocalPosition({local.x, local.y, 0});
}

// A badge that begins to move anew, from its own size.
static void ShowBadge(Object& badge) {
    Tween::DropAll(badge.transform);
    badge.transform.SetLocalScale({1, 1, 1});
    badge.SetActive(true);
}

static void HideBadge(Object& badge) {
    // The badge animations loop without end and would go on after the badge is hidden.
    Tween::DropAll(badge.transform);
    badge.SetActive(false);
}

void EquippmentSlotGUI::ShowNewCardEffect() {
    ShowBadge(*NewCardNotify);
    Tween::PunchScale(NewCardNotify, punchScale, punchDuration, vibration, elascity).Delay(delayInterval).Loops(-1);
}

void EquippmentSlotGUI::StopNewCardEffect() {
    // The mark goes even if this view shows no badge, so the card is not announced again when the
    // page next opens.
    PlayerData::Instance->RemoveNewUnit(card_.SoldierRace, card_.SoldierClass);
    HideBadge(*NewCardNotify);
}

void EquippmentSlotGUI::ShowNewUpgradableCardEffect() {
    // The new badge takes precedence, and an upgrade badge already shown keeps its rhythm instead
    // of starting over.
    if (NewCardNotify->IsActiveSelf() || UpgradeAvailableNotify->IsActiveSelf() || !IsReadyForUpgrade()) return;
    ShowBadge(*UpgradeAvailableNotify);
    Tween::Scale(UpgradeAvailableNotify, 1.2f, 0.75f).Ease(Ease::Linear).Loops(-1, Loop::BackAndForth);
}

void EquippmentSlotGUI::StopNewUpgradableCardEffect() {
    PlayerData::Instance->RemoveNewUpgradableUnit(card_.SoldierRace, card_.SoldierClass);
    HideBadge(*UpgradeAvailableNotify);
}
